// Marrowvane/AscendFabric, Materials/AscendFabric
// A piece of the frozen screen, pulled into the jam pot like cloth into a whirlpool. It is drawn as a net, which is bent corner
// by corner. Places are pixels from the upper left. Pass 0 draws what is seen around the pot, pass 1 what is seen above it, and
// pass 2 a shadow.
//! choose _Mode 4
//! shared
uniform vec4 _WH, _S, _Shadow;
uniform float _Rho, _Kappa, _Well, _WellR;
VARYING vec2 source;     // where the cloth lay that is seen here
VARYING float gathered;  // how many times as wide it was

// The place from which the whirl has pulled what is seen at `at`, and how much it is gathered there.
vec3 Unwound(vec2 at) {
    vec2 from = at - _S.xy;
    float r = max(length(from), 0.5), wide = sqrt(r * r + _Rho * _Rho) * (1.0 + _Well * exp(-r / _WellR)) / r;
    float turn = -_Kappa * log(wide), c = cos(turn), s = sin(turn);
    return vec3(_S.xy + vec2(c * from.x - s * from.y, s * from.x + c * from.y) * wide, wide);
}

//! vertex
void Vertex() {
    vec3 place = Unwound(vec2(world.x, _WH.y - world.y) - _Shadow.xy);
    source = place.xy;
    gathered = place.z;
}

//! fragment
#define FIELD 0
#define PANEL 1
#define CUTLERY 2
#define INTERFACE 3

uniform sampler2D _IdTex, _PotTex;
uniform vec4 _PotRect, _Ell, _Jam, _Rect;
uniform float _MyId;

// The piece's own colour there; clear where it has no cloth.
vec4 Cloth() {
    vec2 at = vec2(source.x, _WH.y - source.y) / _WH.xy;
    bool within = all(greaterThanEqual(at, vec2(0))) && all(lessThan(at, vec2(1)));
    vec4 picture = texture(_MainTex, at);
#if CHOICE == FIELD
    return within ? vec4(picture.rgb, 1) : vec4(0);
#else
    vec2 inside = source - _Rect.xy;
    within = within && all(greaterThanEqual(inside, vec2(0))) && all(lessThan(inside, _Rect.zw));
#if CHOICE == CUTLERY
    vec2 id = texture(_IdTex, at).rg * 255.0;
    within = within && abs(id.r + id.g * 256.0 - _MyId) < 0.5;
    picture.rgb /= max(picture.a, 0.004);
#elif CHOICE == INTERFACE
    within = within && abs(texture(_IdTex, at).b * 255.0 - _MyId) < 0.5;
#endif
    return within ? picture : vec4(0);
#endif
}

#if PASS == 1
vec2 PlaceOnPot(vec2 at) { return (at - _PotRect.xy) / _PotRect.zw; }

vec4 PotAt(vec2 place) {
    bool within = all(greaterThanEqual(place, vec2(0))) && all(lessThan(place, vec2(1)));
    return within ? texture(_PotTex, vec2(place.x, 1.0 - place.y)) : vec4(0);
}

// Above the pot lies only what has come over its far rim, and it thins out as it goes under. Each of the pot's texels shows
// wholly the one or the other.
bool SeenOverPot(vec2 at) {
    vec2 place = PlaceOnPot(at), size = vec2(textureSize(_PotTex, 0)), texel = floor(place * size);
    vec4 pot = PotAt(place);
    vec2 middle = (texel + 0.5) / size * _PotRect.zw + _PotRect.xy;
    float depth = 1.0 - length((middle - _Ell.xy) / _Ell.zw), threshold = fract(dot(texel, vec2(0.5, 0.25)) + 0.125);
    bool behindJam = middle.y < _Ell.y + 0.35 * _Ell.w;
    return pot.r > 0.5 && pot.b < 0.5 && behindJam && depth < 0.12 + 0.4 * threshold && PotAt(PlaceOnPot(Unwound(middle).xy)).r < 0.5;
}
#endif

vec2 Doubled(vec2 angle) { return vec2(angle.x * angle.x - angle.y * angle.y, 2.0 * angle.x * angle.y); }

vec4 Fragment() {
    vec4 cloth = Cloth();
#if PASS == 2
    return vec4(0, 0, 0, cloth.a * _Shadow.z);
#else
    vec2 at = vec2(world.x, _WH.y - world.y);
#if PASS == 1
    if (!SeenOverPot(at)) return vec4(0);
#endif
    // Folds run towards the sink and deepen as the cloth is gathered.
    float depth = clamp((gathered - 1.0) * 0.5, 0.0, 1.0);
    vec2 eighth = Doubled(Doubled(Doubled(normalize(source - _S.xy + 0.001))));
    float folds = 0.9 * (eighth.x * 0.8 + eighth.y * 0.6) + 0.7 * Doubled(Doubled(eighth)).y;
    cloth.rgb *= 1.0 + 0.16 * depth * floor(folds * 1.5 + 0.5) / 1.5;
    // It soaks up jam on its way.
    cloth.rgb = mix(cloth.rgb, _Jam.rgb, depth * 0.7 * clamp(1.6 - length((at - _S.xy) / _Ell.zw), 0.0, 1.0));
    return cloth;
#endif
}
