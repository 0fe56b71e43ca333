// How far a wipe has come, by the laws of game/surfaces/WipeLaws.cpp.
#define SHATTERS (CHOICE == 1 || CHOICE == 2 || CHOICE == 3 || CHOICE == 4 || CHOICE == 7 || CHOICE == 9 || CHOICE == 14 || CHOICE == 15)

float EaseOut(float u) { float c = 1.0 - clamp(u, 0.0, 1.0); return 1.0 - c * c; }
float EaseInOut(float u) { float c = clamp(u, 0.0, 1.0); return c * c * (3.0 - 2.0 * c); }

float KillFront(float t, float most) {
#if SHATTERS
    return clamp((t - 0.11) * 15.0, 0.0, most);
#elif CHOICE == 5 || CHOICE == 12
    return most * EaseOut(t / 0.5);
#elif CHOICE == 6
    return most * EaseOut(t / 0.55);
#elif CHOICE == 10
    return clamp((t / 0.9 - 0.03) * most, 0.0, most);
#elif CHOICE == 11 || CHOICE == 13
    return most * EaseInOut(t / 0.75);
#elif CHOICE == 17
    return most * EaseInOut(t / 0.55);
#elif CHOICE == 18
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
#if CHOICE == 5 || CHOICE == 12
    return WipeFront(t - 0.18, most);
#elif CHOICE == 11 || CHOICE == 13
    return WipeFront(t - 0.2, most);
#elif CHOICE == 17
    return WipeFront(t - 0.12, most);
#elif CHOICE == 18
    return WipeFront(t - 0.05, most);
#elif SHATTERS
    return WipeFront(t, most);
#else
    return WipeFront(t - 0.14, most);
#endif
}
