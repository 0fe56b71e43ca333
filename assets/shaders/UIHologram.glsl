// Marrowvane/UIHologram, Materials/UIHologram
// The hamster as light: its shades in blue, every other row dimmer, a bright rim. Rows count from the top of its cell.
uniform float _HoloMix;         // = 0.8
uniform float _HoloBody;        // = 0.78
uniform float _HoloRim;         // = 0.92
uniform float _HoloScanDim;     // = 0.75
uniform float _HoloScanAlpha;   // = 0.8
uniform float _HoloScanPeriod;  // = 2
uniform float _HoloReveal;      // = 999
uniform float _HoloRollRow;     // = -999
uniform float _HoloGlitchRow, _HoloGlitchRows, _HoloGlitchShift;

const vec3 Deep = vec3(0.02, 0.1, 0.35), Middle = vec3(0.0, 0.5, 0.95), Light = vec3(0.5, 1.0, 1.0), Bright = vec3(0.9, 1.0, 1.0);

float Solid(vec2 at) { return texture(_MainTex, at).a; }

vec4 Fragment() {
    vec2 texel = TexelSize(), at = uv;
    float row = floor((1.0 - uv.y) / texel.y);
    if (row >= _HoloGlitchRow && row < _HoloGlitchRow + _HoloGlitchRows) at.x -= _HoloGlitchShift * texel.x;
    vec4 picture = texture(_MainTex, at) * color;
    if (picture.a < 0.01 || row > _HoloReveal) return vec4(0);

    float shade = pow(dot(picture.rgb, vec3(0.299, 0.587, 0.114)), 1.4);  // fur is bright
    vec3 light = shade < 0.5 ? mix(Deep, Middle, shade * 2.0) : mix(Middle, Light, shade * 2.0 - 1.0);
    vec3 c = mix(picture.rgb, light, _HoloMix);
    float alpha = _HoloBody;

    float inside = Solid(at + vec2(texel.x, 0)) * Solid(at - vec2(texel.x, 0)) * Solid(at + vec2(0, texel.y)) * Solid(at - vec2(0, texel.y));
    if (inside < 0.5) c = mix(c, Light, 0.8), alpha = _HoloRim;
    else if (mod(row, _HoloScanPeriod) < 1.0) c *= _HoloScanDim, alpha *= _HoloScanAlpha;

    // The rolling band, and the row that is just being built.
    if ((row >= _HoloRollRow && row < _HoloRollRow + 2.0) || row == _HoloReveal) c = mix(c, Bright, 0.6), alpha = 1.0;
    return vec4(c, alpha * picture.a);
}
