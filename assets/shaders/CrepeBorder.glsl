// Marrowvane/CrepeBorder, Materials/CrepeBorder
// The edge of the crepe, all around the field: thin layers with a lace of scallops. The syrup between them ends where the
// time has run out.
//! blend 1 0
uniform vec4 _BorderRect;  // the field in the fruit's texels: left, bottom, right, top
uniform vec4 _BorderAnim;  // seconds since the entry, the share that is left, liveliness from 0 to 2, the share that has grown in
uniform float _Cyc;        // whether the syrup's colours wander

#include "FieldEdge.glsl"

const vec3 Ink = vec3(92, 52, 80) / 255.0, Plum = vec3(158, 107, 140) / 255.0, Shade = vec3(240, 204, 189) / 255.0;
const vec3 Cream = vec3(255, 242, 219) / 255.0, Light = vec3(255, 251, 242) / 255.0;
const float Thick = 6.0, Scallop = 12.0, Stripe = 13.0;

vec3 Syrup(float along) {
    int step_ = int(mod(floor(along / Stripe) + _Cyc * floor(_BorderAnim.x * 2.0), 5.0));
    return (step_ == 0 ? vec3(240, 112, 150) : step_ == 1 ? vec3(168, 130, 226) : step_ == 2 ? vec3(250, 156, 88) : step_ == 3 ? vec3(108, 196, 150) : vec3(242, 196, 72)) / 255.0;
}
float Dither2(vec2 cell) { return fract(cell.x * 0.5 + cell.y * cell.y * 0.75); }
float Dither(vec2 at) { return Dither2(floor(at * 0.5)) * 0.25 + Dither2(floor(at)) + 0.03; }

vec4 Fragment() {
    field = _BorderRect;
    vec2 at = FieldTexel();
    float depth = Depth(at);
    if (depth < 0.0 || depth > Thick + 5.0) return vec4(0);

    // It swells as it comes, and its lace sways.
    vec2 along = Along(at);
    float sway = round(0.6 * _BorderAnim.z * sin(along.x * 0.05 - _BorderAnim.x * 5.0));
    float across = (mod(along.x, Scallop) + 0.5) / Scallop * 2.0 - 1.0;
    float edge = floor((Thick + round(3.2 * sqrt(max(0.0, 1.0 - across * across))) + sway) * _BorderAnim.w);
    float row = floor(along.y);
    if (row > edge || _BorderAnim.y * 12.0 < Dither(at)) return vec4(0);
    if (row == edge) return vec4(Ink, 1);

    if (row < 1.0) return vec4(Plum, 1);
    if (row < 2.0) return vec4(Cream, 1);
    if (row < 5.0) {
        float rest = Whole() * _BorderAnim.y - along.x;
        if (rest < 0.0) return vec4(row < 3.0 ? Shade * 0.82 : Shade * 0.92, 1);  // eaten
        if (rest < 2.0) return vec4(Light, 1);
        vec3 syrup = Syrup(along.x);
        return vec4(mix(syrup, Light, row < 3.0 ? 0.55 : row < 4.0 ? 0.15 : 0.0) + 0.15 * max(0.0, _BorderAnim.z - 1.0), 1);
    }
    if (row < 6.0) return vec4(Shade, 1);
    return vec4(abs(across) > 0.8 ? Shade : row == edge - 1.0 ? Cream : Light, 1);
}
