// Marrowvane/AscendFabric, Materials/AscendFabric
// A piece of the frozen screen, pulled into the jam pot like cloth into a whirlpool. Places are pixels from the upper left.
uniform sampler2D _IdTex, _PotTex;
uniform vec4 _WH, _S, _PotRect, _Ell, _Jam, _Rect, _Shadow;
uniform float _Rho, _Kappa, _Well, _WellR, _Dim, _Over, _Mode, _MyId;

// Where the cloth lay that is seen here, and how much it is gathered.
vec2 SourceOf(vec2 at, out float gathered) {
    vec2 from = at - _S.xy;
    float r = max(length(from), 0.5);
    gathered = sqrt(r * r + _Rho * _Rho) * (1.0 + _Well * exp(-r / _WellR)) / r;
    float turn = -_Kappa * log(gathered), c = cos(turn), s = sin(turn);
    return _S.xy + vec2(c * from.x - s * from.y, s * from.x + c * from.y) * gathered;
}

// The piece's own colour there; clear where it has no cloth.
vec4 Cloth(vec2 source) {
    vec2 at = vec2(source.x, _WH.y - source.y) / _WH.xy;
    if (any(lessThan(at, vec2(0))) || any(greaterThanEqual(at, vec2(1)))) return vec4(0);
    vec4 picture = texture(_MainTex, at);
    if (_Mode < 0.5) return vec4(picture.rgb, 1);
    vec2 inside = source - _Rect.xy;
    if (any(lessThan(inside, vec2(0))) || any(greaterThanEqual(inside, _Rect.zw))) return vec4(0);
    if (_Mode < 1.5) return picture;
    vec3 id = floor(texture(_IdTex, at).rgb * 255.0 + 0.5);
    if (abs((_Mode < 2.5 ? id.r + id.g * 256.0 : id.b) - _MyId) > 0.5) return vec4(0);
    return _Mode < 2.5 ? vec4(picture.rgb / max(picture.a, 0.004), picture.a) : picture;
}

// Above the pot lies only what has come over its rim, and it thins out, texel by texel, as it goes under.
bool SeenOverPot(vec2 at, vec2 source) {
    vec2 place = (at - _PotRect.xy) / _PotRect.zw, size = vec2(textureSize(_PotTex, 0));
    vec4 pot = texture(_PotTex, vec2(place.x, 1.0 - place.y));
    if (pot.r < 0.5 || pot.b > 0.5) return false;
    if (length((source - _Ell.xy) / _Ell.zw) < 1.15) return false;
    vec2 texel = floor(place * size);
    float depth = 1.0 - length(((texel + 0.5) / size * _PotRect.zw + _PotRect.xy - _Ell.xy) / _Ell.zw);
    float threshold = fract(dot(texel, vec2(0.5, 0.25)) + 0.125);
    return depth < 0.12 + 0.4 * threshold;
}

vec4 Fragment() {
    vec2 at = vec2(world.x, _WH.y - world.y);
    float gathered;
    if (_Shadow.z > 0.0) return vec4(0, 0, 0, Cloth(SourceOf(at - _Shadow.xy, gathered)).a * _Shadow.z);

    vec2 source = SourceOf(at, gathered);
    vec4 cloth = Cloth(source);
    if (cloth.a == 0.0 || (_Over > 0.5 && !SeenOverPot(at, source))) return vec4(0);

    // Folds run towards the sink. They deepen as the cloth is gathered.
    vec2 from = source - _S.xy;
    float folds = sin(atan(from.y, from.x) * 13.0) + 0.6 * sin(atan(from.y, from.x) * 29.0 + 1.0);
    float depth = clamp((gathered - 1.0) * 0.5, 0.0, 1.0);
    cloth.rgb *= 1.0 + 0.16 * depth * floor(folds * 1.5 + 0.5) / 1.5;
    // It soaks up jam on its way.
    float near = length((at - _S.xy) / _Ell.zw);
    cloth.rgb = mix(cloth.rgb, _Jam.rgb, depth * 0.7 * clamp(1.6 - near, 0.0, 1.0));
    return vec4(cloth.rgb * (1.0 - _Dim), cloth.a);
}
