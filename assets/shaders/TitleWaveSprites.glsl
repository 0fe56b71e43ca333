// TitleWaveSprites
// The title's sea. A band of fruit is one picture that repeats sideways and drifts; what leaps out of the middle band is cut
// off at its surface.
//! choose _Tiled 2 _TILED
//! blend _SrcBlend _DstBlend
uniform float _SrcBlend;  // = 5
uniform float _DstBlend;  // = 10
uniform float _Tiled;               // 1: draws a band, 0: a sprite
uniform float _ClipWave;            // 1: the middle band hides it
uniform vec4 _WaveFrame;            // its place in the world, pixels a unit
uniform vec4 _TileOffsetPeriod;     // how far it has drifted, its width
uniform vec4 _WaveShape1;           // crest, valley, the valley's place and width
uniform vec4 _WaveShape2;           // period, height, shift, pattern: 0 basin, 1 double, 2 ripple
uniform vec4 _WaveMotion;           // how far it has drifted, depth, pile, width

// The place in pixels of the title.
vec2 Here() { return vec2(192, 108) + (world - _WaveFrame.xy) * vec2(_WaveFrame.z, -_WaveFrame.z); }

#if CHOICE == 1

vec4 Fragment() {
    vec2 here = Here();
    vec4 fruit = texture(_MainTex, vec2((here.x - _TileOffsetPeriod.x) / _TileOffsetPeriod.y, 1.0 - here.y / 216.0));
    if (fruit.a == 0.0) discard;
    return fruit;
}

#else

const float Tau = 6.28318530718;

// As TitleFruitWaveMath::SurfaceY.
float SurfaceY(float x) {
    float period = _WaveShape2.x;
    float u = mod(x - _WaveShape1.z - _WaveShape2.z, period) / period * Tau;
    float narrow = period / (max(0.001, _WaveShape1.w * _WaveMotion.w) * Tau), k = narrow * narrow, rest = exp(-4.0 * k);
    float trough = (exp(2.0 * k * (cos(u) - 1.0)) - rest) / (1.0 - rest);
    float depth = _WaveShape2.w == 1.0 ? 0.08 * sin(u) + 0.5 * cos(2.0 * u) + 0.5
                : _WaveShape2.w == 2.0 ? trough + 0.12 * (sin(3.0 * u) + cos(5.0 * u) - 1.0)
                : trough;
    float swell = cos(mod(x - _WaveShape2.z - 42.0, period) / period * Tau);
    float y = _WaveShape1.x + _WaveMotion.y * _WaveShape2.y * depth * (_WaveShape1.y - _WaveShape1.x) - 3.0 * swell - _WaveMotion.z;
    if (y > 190.0) return 190.0 + 2.0 * (1.0 - exp(-0.5 * (y - 190.0)));
    if (y < 114.0) return 114.0 - 2.0 * (1.0 - exp(-0.5 * (114.0 - y)));
    return y;
}

vec4 Fragment() {
    vec2 here = Here();
    if (_ClipWave > 0.0 && here.y > SurfaceY(here.x - _WaveMotion.x)) return vec4(0);
    return texture(_MainTex, uv) * color;
}

#endif
