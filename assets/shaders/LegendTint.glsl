// Marrowvane/LegendTint
// One colour over the whole view: it darkens or brightens by its blend factors.
//! blend _SrcBlend _DstBlend
uniform vec4 _TintColor;  // = 1, 1, 1, 1
uniform float _SrcBlend;  // = 5
uniform float _DstBlend;  // = 10

vec4 Fragment() { return vec4(_TintColor.rgb, 1); }
