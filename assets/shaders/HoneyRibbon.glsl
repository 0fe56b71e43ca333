// Marrowvane/HoneyRibbon, Materials/HoneyRibbon
// Honey runs along the edges of the field, from the middle of the top down both sides, and drips from the top. It ends
// where the time has run out.
//! blend 1 0
uniform vec4 _RibbonRect;  // the field in these texels: left, bottom, right, top
uniform vec4 _RibbonAnim;  // seconds since the catch, the share that is left, the share that has run in, the glint's place or −1
uniform float _CrepeOn;    // inside the crepe's border
uniform float _Motion;

const vec3 Ink = vec3(58, 26, 6) / 255.0, Deep = vec3(204, 108, 12) / 255.0, Mid = vec3(248, 174, 30) / 255.0;
const vec3 Light = vec3(255, 212, 84) / 255.0, Shine = vec3(255, 246, 196) / 255.0;
const float Longest = 24.0, Border = 6.0;

#include "FieldEdge.glsl"
float Chance(float seed) { return fract(sin(seed * 12.9898) * 43758.5453); }

bool Honey(vec2 at) {
    at = clamp(at, field.xy + 0.5, field.zw - 0.5);
    vec2 along = Along(at);
    float rest = Whole() * _RibbonAnim.y * _RibbonAnim.z - along.x, time = _RibbonAnim.x * _Motion;
    if (rest < 0.0) return false;
    // Its body swells and thins; it ends in a drop.
    float thick = 4.5 + 1.4 * sin(along.x * 0.06 - time * 1.7) + sin(along.x * 0.17 + time * 1.1);
    thick += 3.0 * clamp(1.0 - abs(rest - 5.0) / 6.0, 0.0, 1.0);
    thick *= sqrt(clamp(rest / 5.0, 0.0, 1.0));
    if (along.y < thick) return true;

    // A drip in each stretch of the top.
    const float Stretch = 15.0;
    float cell = floor(at.x / Stretch), chance = Chance(cell);
    float beside = abs(at.x - 0.5 - floor(cell * Stretch + 4.0 + 7.0 * Chance(cell + 0.5)));
    float drop = field.w - at.y;
    float length_ = 5.0 + (Longest - 9.0) * chance * chance * smoothstep(0.0, 1.0, _RibbonAnim.x / (0.8 + 2.5 * chance)) + 1.2 * sin(time * 1.3 + cell);
    length_ = floor(length_ * clamp(rest / 12.0, 0.0, 1.0));
    float wide = drop > length_ - 4.0 && length_ > 8.0 ? 2.0 : 1.0;  // a bulb hangs at its end
    return drop < length_ - (beside > wide - 0.5 ? 1.0 : 0.0) && beside <= wide;
}

vec4 Fragment() {
    vec2 at = FieldTexel();
    field = _RibbonRect + _CrepeOn * Border * vec4(1, 1, -1, -1);
    float depth = Depth(at);
    if (depth < 0.0 || (depth > 12.0 && field.w - at.y > Longest + 2.0)) return vec4(0);

    if (!Honey(at)) {
        bool rim = Honey(at + vec2(0, 1)) || Honey(at - vec2(0, 1)) || Honey(at + vec2(1, 0)) || Honey(at - vec2(1, 0));
        return rim ? vec4(Ink, 1) : vec4(0);
    }
    // Light comes from the upper left.
    bool dark = !Honey(at + vec2(1, -1)), lit = !Honey(at + vec2(-1, 1)) || !Honey(at + vec2(-2, 0));
    vec3 honey = dark ? Deep : lit ? Light : Mid;
    vec2 along = Along(at);
    if (!dark && abs(along.y - 2.5) < 0.6 && Chance(floor(along.x / 9.0)) > 0.45) honey = Light;
    if (!dark && _RibbonAnim.w >= 0.0 && abs(along.x / Whole() - _RibbonAnim.w - 0.004 * along.y) < 0.012) honey = Shine;
    return vec4(honey, 1);
}
