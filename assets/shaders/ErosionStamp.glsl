// Marrowvane/ErosionStamp, Materials/ErosionStamp
// Tears and cracks for the mask of the fruit's skin. Pass 1 lets the glow of fresh tears fade.
//! blend _SrcBlend _DstBlend
//! channels _ChannelMask
//! pass 1 blend subtract
uniform vec4 _ChannelMask;
uniform float _SrcBlend, _DstBlend;
uniform float _Decay;

vec4 Fragment() {
#if PASS == 1
    return vec4(0, 0, _Decay, 0);
#else
    return color * texture(_MainTex, uv).r;
#endif
}
