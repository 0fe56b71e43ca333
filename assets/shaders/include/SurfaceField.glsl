// What bends the fruit and what lies over it.

// By how many texels the skin is displaced here.
vec2 Bent() {
    // A kill presses a dent into it, which swings back.
    vec2 away = place - _KillPinch.xy;
    float near = max(0.0, 1.0 - dot(away, away) / max(_KillPinch.w * _KillPinch.w, 0.0001));
    vec2 bent = -away * front.z * _KillPinch.z * near * near;
#if STYLE == JELLY
    // Rings run through jelly.
    for (int i = 0; i < int(ripples); ++i) {
        float age = (_Time.x - _SurfImp[i].z) / 0.9;
        vec2 from = place - _SurfImp[i].xy;
        float far = length(from) + 0.001, ring = 1.0 - abs(far - 4.5 * age) * 2.2;
        if (ring > 0.0 && age >= 0.0 && age < 1.0) bent -= from / far * ring * _SurfImp[i].w * (1.0 - age) * 5.0;
    }
#endif
    return bent;
}

// The player may want the field dark, and the story hushes it.
vec3 Lit(vec3 color) { return color * mix(vec3(1), vec3(0.6, 0.6, 0.68), _DarkField) * (1.0 - _HomewardHushField); }

// In the zone of an open rift everything loses its colour.
vec3 InRift(vec3 color) {
    vec2 away = abs(place - _RiftZone.xy) / max(_RiftZone.zw, 0.001);
    float within = _RiftZoneP.x - away.x - away.y;
    if (_RiftZoneP.w < 0.5 || within < 0.0 || Dither(floor(spot)) < _RiftZoneP.y) return color;
    return within < 0.03 ? vec3(0.93, 0.925, 0.91) : dot(color, vec3(0.3, 0.59, 0.11)) * vec3(0.62, 0.6, 0.68);
}
