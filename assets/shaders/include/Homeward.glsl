// On the way home the void hides what stands on the field, in thirds, and gives it back within a hole that widens.
uniform float _HomewardFieldFade;  // 1: hidden
uniform vec4 _HomewardReveal;      // the hole in the world: centre, radius (0: none), how much wider than high

float HomewardAlpha() {
    vec2 away = (world - _HomewardReveal.xy) / vec2(max(_HomewardReveal.w, 0.001), 1.0);
    if (_HomewardReveal.z > 0.0 && length(away) >= _HomewardReveal.z) return 0.0;
    return ceil((1.0 - _HomewardFieldFade) * 3.0 - 0.0001) / 3.0;
}
