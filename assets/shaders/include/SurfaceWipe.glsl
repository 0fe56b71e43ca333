// How far a wipe has come, by the laws of game/field/surfaces/WipeLaws.cpp.
#define SHATTERS (STYLE == TANGHULU || STYLE == FROZEN || STYLE == GLASS || STYLE == WAX || STYLE == STONE || STYLE == CRYSTAL || STYLE == STAINED || STYLE == LAVA)
const float ShatterDelay = 0.11, ShatterSpeed = 15.0, ShatterSeconds = 1.2, ShatterHurry = 0.3;

float EaseOut(float u) { float c = 1.0 - clamp(u, 0.0, 1.0); return 1.0 - c * c; }
float EaseInOut(float u) { float c = clamp(u, 0.0, 1.0); return c * c * (3.0 - 2.0 * c); }

float KillFront(float t, float most) {
#if SHATTERS
    return clamp((t - ShatterDelay) * ShatterSpeed, 0.0, most);
#elif STYLE == GILDED || STYLE == NACRE
    return most * EaseOut(t / 0.5);
#elif STYLE == PIXEL
    return most * EaseOut(t / 0.55);
#elif STYLE == COSMIC
    return clamp((t / 0.9 - 0.03) * most, 0.0, most);
#elif STYLE == JELLY || STYLE == SODA
    return most * EaseInOut(t / 0.75);
#elif STYLE == KNIT
    return most * EaseInOut(t / 0.55);
#elif STYLE == CREPE
    return most * EaseOut(t / 0.32);
#else
    return most * EaseOut(t / 0.45);
#endif
}

// −1 while nothing is wiped away; a closing front (mode 2) keeps what lies within it.
float WipeFront(float t, float most) {
    if (t <= 0.0) return _WipeMode > 1.5 && t == 0.0 ? most : -1.0;
    if (_WipeMode < 0.5) return KillFront(t, most);
    if (_WipeMode < 1.5) return most * EaseOut(t / 0.3);
    float left = 1.0 - clamp(t / 0.4, 0.0, 1.0);
    return most * left * left;
}

// Where the front stood a moment ago: between the two, the old skin still curls, melts or unravels.
float WipeLag(float t, float most) {
    if (_WipeMode > 0.5) return WipeFront(t, most);
#if STYLE == GILDED || STYLE == NACRE
    return WipeFront(t - 0.18, most);
#elif STYLE == JELLY || STYLE == SODA
    return WipeFront(t - 0.2, most);
#elif STYLE == KNIT
    return WipeFront(t - 0.12, most);
#elif STYLE == CREPE
    return WipeFront(t - 0.05, most);
#elif SHATTERS
    return WipeFront(t, most);
#else
    return WipeFront(t - 0.14, most);
#endif
}
