// Marrowvane/GardenZone, Materials/GardenZone
// A patch of sugar or frost on the field, texel by texel: a pale wash, grains or ice flowers in it, a rim that glitters, a ring
// that runs out as it opens, and loose texels as it ends. Drawn into a picture of one pixel a texel.
//! blend 1 0
uniform vec4 _FruitTexel;  // origin of the field's texels, and how many there are to a unit
uniform vec4 _Zone;        // middle and half its size, in texels
uniform vec4 _ZoneAnim;    // gone, 0 to 1; age in seconds; the ring's texels outwards, and its strength
uniform vec4 _ZoneKind;    // 0 sugar, 1 frost; a number of its own; strength of the wash

float Grain(vec2 at) { return fract(sin(dot(at, vec2(12.9898, 78.233)) + _ZoneKind.y) * 43758.5453); }

vec4 Fragment() {
    float texels = _FruitTexel.z > 0.0 ? _FruitTexel.z : 36.0;
    vec2 off = floor((world - _FruitTexel.xy) * texels) + 0.5 - _Zone.xy, half_ = max(_Zone.zw, vec2(0.01));
    float far = length(off / half_), rim = (far - 1.0) * min(half_.x, half_.y);  // about as many texels outside
    bool frost = _ZoneKind.x > 0.5;
    vec3 light = frost ? vec3(0.86, 0.97, 1.0) : vec3(1.0, 0.97, 0.88), tint = frost ? vec3(0.62, 0.86, 1.0) : vec3(1.0, 0.8, 0.55);

    float ring = abs(rim - _ZoneAnim.z) < 0.6 ? _ZoneAnim.w * 0.7 : 0.0;
    float alpha = ring;
    vec3 rgb = light;
    float grain = Grain(off);
    if (rim <= 0.0) {
        alpha = max(alpha, _ZoneKind.z * 5.0);
        rgb = tint;
        // The rim, in dashes that wander.
        float turn = atan(off.y / half_.y, off.x / half_.x) * 3.8197 + _ZoneAnim.y * (frost ? -0.6 : 0.8);
        if (rim > -1.2) alpha = fract(turn) < 0.62 ? 0.9 : 0.35, rgb = light;
        else if (rim > -2.4) alpha = 0.4;
        else if (frost) {
            // Six-pointed flowers on a loose grid.
            vec2 cell = floor(off / 17.0), inside = off - (cell + 0.5) * 17.0 - floor(vec2(Grain(cell), Grain(cell + 7.0)) * 7.0 - 3.0);
            float arm = min(abs(inside.x), min(abs(inside.x * 0.5 + inside.y * 0.866), abs(inside.x * 0.5 - inside.y * 0.866)));
            if (Grain(cell + 3.0) < 0.6 && arm < 0.55 && length(inside) < 4.5) alpha = 0.75, rgb = light;
            else if (grain > 0.985) alpha = 0.6, rgb = light;
        } else if (grain > 0.93) {
            float glitter = sin(_ZoneAnim.y * 5.0 + grain * 900.0);
            alpha = glitter > 0.55 ? 1.0 : 0.55;
            rgb = light;
        }
    }
    // It ends texel by texel, the rim last.
    if (Grain(off + 31.0) * 0.75 + 0.25 * far < _ZoneAnim.x * 1.05) alpha = 0.0;
    return vec4(rgb, alpha);
}
