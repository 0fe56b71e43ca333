// Where two shades meet, each texel changes over at its own moment: from 0 to 1 in sixteen steps, none of them beside its neighbour.
float Dither(vec2 texel) {
    const float order[16] = float[16](0., 8., 2., 10., 12., 4., 14., 6., 3., 11., 1., 9., 15., 7., 13., 5.);
    ivec2 cell = ivec2(mod(texel, 4.0));
    return (order[cell.y * 4 + cell.x] + 0.5) / 16.0;
}
