// Marrowvane/SurfaceTexelView, Materials/SurfaceTexelView
// Shows the fruit that was drawn texel by texel: whole, or in sheets that hold every so many rows.
//! choose _TexelSheets 3
//! blend 1 0
//! shared
#if CHOICE == 0
#define PICTURE _MainTex
#elif CHOICE == 1
uniform sampler2D _TexelSheetsTex;
#define PICTURE _TexelSheetsTex
#else
uniform sampler2DArray _TexelSheetsTex;
#endif
uniform vec4 _TileWorld, _TexelRect;
uniform float _TexN, _TexelSheets, _TexelSheetShift;
VARYING vec2 texel;  // columns and rows from the picture's corner

//! vertex
void Vertex() { texel = (world - _TileWorld.xy) * _TileWorld.z * _TexN - _TexelRect.xy; }

//! fragment
vec4 Fragment() {
    ivec2 at = ivec2(texel);
#if CHOICE < 2
    return texelFetch(PICTURE, at, 0);
#else
    int shift = int(_TexelSheetShift);
    return texelFetch(_TexelSheetsTex, ivec3(at.x, at.y >> shift, at.y & ((1 << shift) - 1)), 0);
#endif
}
