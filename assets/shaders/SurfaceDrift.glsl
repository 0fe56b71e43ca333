// Marrowvane/SurfaceDrift, Materials/SurfaceDrift
// Mixes a picture of the fruit into another, pixel by pixel. Beyond its edges it is mirrored.
//! choose _Sheets 2
//! channels _ChannelMask
uniform vec4 _ChannelMask;  // = 1, 1, 1, 0
uniform vec4 _From;         // the picture's size; where the other begins in it
uniform float _Share;
#if CHOICE == 1
uniform sampler2DArray _SheetsTex;
uniform float _Sheet;
#endif

vec4 Fragment() {
    vec2 at = mod(floor(gl_FragCoord.xy) + _From.zw, 2.0 * _From.xy);
    ivec2 from = ivec2(min(at, 2.0 * _From.xy - 1.0 - at));
#if CHOICE == 1
    return vec4(texelFetch(_SheetsTex, ivec3(from, int(_Sheet)), 0).rgb, _Share);
#else
    return vec4(texelFetch(_MainTex, from, 0).rgb, _Share);
#endif
}
