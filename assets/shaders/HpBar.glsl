// Marrowvane/HpBar, Materials/HpBar
// The fruit's flesh in the bar of hit points. The mask tells of each texel: red, already bitten off; green, how cracked;
// blue, how bright; alpha, whether anything is there.
uniform vec4 _Accent;  // = 0.3, 0.11, 0.13, 1
uniform vec4 _Fx;      // the flash of a big bite, the pulse of a fruit that is nearly gone
uniform float _Zone;   // the share at the right end that was gone before the first hit

uniform float _HomewardHushUi;  // the interface fades on the way home

const vec3 Peel[4] = vec3[4](vec3(0.596, 0.0, 0.161), vec3(0.871, 0.224, 0.318), vec3(0.949, 0.408, 0.451), vec3(0.984, 0.714, 0.706));
const vec3 Flesh[4] = vec3[4](vec3(0.78, 0.596, 0.545), vec3(0.914, 0.753, 0.71), vec3(0.969, 0.835, 0.8), vec3(1.0, 0.914, 0.89));

// Dark below, a line of light on top.
int Shade(int row) { return row == 10 ? 3 : row >= 8 ? 2 : row >= 2 ? 1 : 0; }

bool Seed(ivec2 at) {
    int column = at.x % 14;
    return (column == 3 && (at.y == 5 || at.y == 6)) || (column == 10 && (at.y == 3 || at.y == 4));
}

vec4 Gone(ivec2 at, int width) {
    int first = width - int(floor(_Zone * float(width) + 0.5));
    if (at.x < first) return vec4(0);
    vec3 ink = at.x == first ? vec3(0.408, 0.369, 0.392) : (at.x + at.y) % 4 == 0 ? vec3(0.227, 0.204, 0.243) : vec3(0.094, 0.082, 0.106);
    return vec4(ink, 1);
}

vec4 Shown() {
    ivec2 size = textureSize(_MainTex, 0), at = min(ivec2(uv * vec2(size)), size - 1);
    vec4 mask = texelFetch(_MainTex, at, 0);
    if (mask.a < 0.5) return Gone(at, size.x) * color;

    int shade = Shade(at.y);
    vec3 ink = Flesh[shade];
    if (mask.r < 0.5) {
        vec4 next = texelFetch(_MainTex, ivec2(min(at.x + 1, size.x - 1), at.y), 0);
        bool cut = at.x + 1 < size.x && (next.a < 0.5 || next.r > 0.5);
        ink = cut ? Flesh[min(shade + 1, 3)] : Peel[shade];
        if (!cut && Seed(at)) ink = mix(ink, _Accent.rgb, _Accent.a);
        ink = mix(ink, Peel[3], _Fx.y);
    }
    if (mask.g > 0.0) ink = mix(ink, vec3(0.149, 0.06, 0.1), mask.g * 0.8);
    ink = mix(ink, vec3(1), max(mask.b * 0.85, _Fx.x * 0.7));
    return vec4(ink, 1) * color;
}

vec4 Fragment() { return Shown() * vec4(1, 1, 1, 1.0 - _HomewardHushUi); }
