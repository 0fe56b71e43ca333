// What bends the fruit and what lies over it.

#if STYLE == JELLY
vec2 Pushed(vec4 ring) {
    vec2 away = place - ring.xy;
    float square = dot(away, away) + 0.0001, perFar = inversesqrt(square);
    return away * perFar * max(0.0, 1.0 - 2.2 * abs(square * perFar - ring.z)) * ring.w;
}
#endif

// By how many texels the skin is displaced here.
vec2 Bent() {
    // A kill presses a dent into it, which swings back.
    vec2 away = place - _KillPinch.xy;
    float near = max(0.0, 1.0 - dot(away, away) * perAxis.z);
    vec2 bent = -away * grid.x * _KillPinch.z * near * near;
#if STYLE == JELLY
    bent -= Pushed(ring0) + Pushed(ring1) + Pushed(ring2) + Pushed(ring3);  // rings run through it
#endif
    return bent;
}

// The player may want the field dark, and the story hushes it.
vec3 Lit(vec3 color) { return color * mix(vec3(1), vec3(0.6, 0.6, 0.68), _DarkField) * (1.0 - _HomewardHushField); }

// In the zone of an open rift everything loses its colour.
vec3 InRift(vec3 color) {
    vec2 away = abs(place - _RiftZone.xy) * perAxis.xy;
    float within = _RiftZoneP.x - away.x - away.y;
    if (_RiftZoneP.w < 0.5 || within < 0.0 || Dither(floor(spot)) < _RiftZoneP.y) return color;
    return within < 0.03 ? vec3(0.93, 0.925, 0.91) : dot(color, vec3(0.3, 0.59, 0.11)) * vec3(0.62, 0.6, 0.68);
}
