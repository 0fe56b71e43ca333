// Places along the edges of the field, in whole texels of the fruit.
uniform vec4 _FruitTexel;  // origin of the ground's texels, and how many there are to a unit

vec4 field;  // left, bottom, right, top: set it first

vec2 FieldTexel() {
    float texels = _FruitTexel.z > 0.0 ? _FruitTexel.z : 36.0;
    return floor((world - _FruitTexel.xy) * texels) + 0.5;
}
float Whole() { return field.z - field.x + field.w - field.y; }  // the way from the middle of the top down one side

// How far a texel lies on that way, and how deep in the field.
vec2 Along(vec2 at) {
    vec2 low = at - field.xy, high = field.zw - at;
    float half_ = 0.5 * (field.z - field.x), fromMiddle = abs(at.x - 0.5 * (field.x + field.z)), side = min(low.x, high.x);
    if (high.y <= min(side, low.y)) return vec2(fromMiddle, high.y);
    if (side <= low.y) return vec2(half_ + high.y, side);
    return vec2(2.0 * half_ + field.w - field.y - fromMiddle, low.y);
}
float Depth(vec2 at) {
    vec2 low = at - field.xy, high = field.zw - at;
    return min(min(low.x, low.y), min(high.x, high.y));
}
