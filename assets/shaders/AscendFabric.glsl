// Marrowvane/AscendFabric, Materials/AscendFabric
// Pieces of the frozen screen, pulled into the jam pot like cloth into a whirlpool. They are drawn as nets whose corners know
// where they lay. Places are pixels from the upper left. Pass 1 draws the bare ground.
//! choose _Mode 4
//! shared
uniform vec4 _WH, _S, _Ell, _GlowPlace;
// What changes little from corner to corner of a net: how far the cloth is gathered, how wet it is, and the glow on it.
VARYING float gathered, wet, glow;
VARYING vec2 eighth;  // eight times the way from the sink, as an angle

vec2 FromTop(vec2 at) { return vec2(at.x, _WH.y - at.y); }
float GlowAt(vec2 at) { return max(0.0, 1.0 - distance(at, _GlowPlace.xy) / _GlowPlace.z); }

vec2 Doubled(vec2 angle) { return vec2(angle.x * angle.x - angle.y * angle.y, 2.0 * angle.x * angle.y); }

//! vertex
void Vertex() {
    vec2 at = FromTop(world);
    eighth = Doubled(Doubled(Doubled(normalize(FromTop(uv * _WH.xy) - _S.xy + 0.001))));
    float wasAsWide = distance(FromTop(uv * _WH.xy), _S.xy) / max(distance(at, _S.xy), 0.5);
    gathered = clamp((wasAsWide - 1.0) * 0.5, 0.0, 1.0);
    wet = gathered * 0.7 * clamp(1.6 - length((at - _S.xy) / _Ell.zw), 0.0, 1.0);
    glow = GlowAt(at);
}

//! fragment
#define FIELD 0
#define PANEL 1
#define CUTLERY 2
#define INTERFACE 3

uniform sampler2D _IdTex;
uniform vec4 _Jam, _Rect;
uniform vec4 _Ground, _Glow, _Dark, _Except;
uniform float _Bright;

// What lies around the pot is lit here, where it has fewer pixels than the screen. The glow reaches as far as its place's z.
vec3 Lit(vec3 c, vec2 at, float glow) {
    vec2 inside = at - _Except.xy;
    if (all(greaterThanEqual(inside, vec2(0))) && all(lessThan(inside, _Except.zw))) return c;
    c += _Glow.rgb * (_Glow.a * glow);
    return mix(c, _Dark.rgb, _Dark.a);
}

// The piece's own colour there; clear where it has no cloth.
vec4 Cloth() {
    bool within = all(greaterThanEqual(uv, vec2(0))) && all(lessThan(uv, vec2(1)));
    vec4 picture = texture(_MainTex, uv);
#if CHOICE == FIELD
    return within ? vec4(picture.rgb, 1) : vec4(0);
#else
#if CHOICE == CUTLERY
    vec2 other = abs(texture(_IdTex, uv).rg - color.rg);
    within = within && max(other.x, other.y) < 0.002;
    picture.rgb *= 1.0 / max(picture.a, 0.004);
#else
    // What has no number is known by its place.
    vec2 inside = FromTop(uv * _WH.xy) - _Rect.xy;
    bool placed = all(greaterThanEqual(inside, vec2(0))) && all(lessThan(inside, _Rect.zw));
#if CHOICE == INTERFACE
    vec4 id = texture(_IdTex, uv);
    within = within && id.a > 0.5 && abs(id.b - color.r) < 0.002 && (placed || color.r > 0.0);
#else
    within = within && placed;
#endif
#endif
    return within ? picture : vec4(0);
#endif
}

vec4 Fragment() {
    vec2 at = FromTop(world);
#if PASS == 1
    return vec4(Lit(_Ground.rgb, at, GlowAt(at)), 1);
#endif
    vec4 cloth = Cloth();
    if (color.a < 0.9) return vec4(Lit(vec3(0), at, glow), cloth.a * color.a);  // its shadow
    // Folds run towards the sink and deepen as the cloth is gathered.
    float folds = 0.9 * (eighth.x * 0.8 + eighth.y * 0.6) + 0.7 * Doubled(Doubled(eighth)).y;
    cloth.rgb *= 1.0 + 0.16 * gathered * floor(folds * 1.5 + 0.5) / 1.5;
    // It soaks up jam on its way.
    cloth.rgb = mix(cloth.rgb, _Jam.rgb, wet);
    return vec4(Lit(cloth.rgb * _Bright, at, glow), cloth.a);
}
