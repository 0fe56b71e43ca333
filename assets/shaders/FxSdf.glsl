// Marrowvane/FxSdf, Materials/FxSdf
// Bits of whatever covers a fruit, drawn texel by texel on the field. game/field/effects/DebrisBits.h names the shapes and says
// what the code in a particle's depth means.

//! shared
uniform vec4 _FruitTexel;       // origin of the field's texels, and how many there are to a unit
// What is the same all over a bit is reckoned at its corners, and one wave serves all shapes: each pixel pays for all of them.
flat VARYING vec3 bit;          // shape, radius in texels, and a number that each shape takes for what it needs
flat VARYING vec4 turned;       // cosine and sine of its turn, and of what runs around it
flat VARYING vec2 wave;         // along its height: where it begins, and how fast it goes
flat VARYING vec2 middle;       // in texels
float Texels() { return _FruitTexel.z > 0.0 ? _FruitTexel.z : 36.0; }

//! vertex
// Two jumps, the second one a third as high.
float Bounce(float t) {
    float u = t < 0.62 ? t / 0.62 : (t - 0.62) / 0.38;
    return 4.0 * u * (1.0 - u) * (t < 0.62 ? 1.0 : 0.3);
}

// How far each shape reaches from its middle: times the radius, plus texels. Every pixel beyond costs as much as one within.
const vec2 Reaches[21] = vec2[](vec2(0), vec2(1, 0), vec2(1.9, 0), vec2(99), vec2(1.15, 0), vec2(1.13, 0), vec2(1.2, 0.6), vec2(1.1, 0),
    vec2(0.98, 0), vec2(1.2, 0.3), vec2(1.15, 0), vec2(0.5, 0.25), vec2(1, 0.6), vec2(1.1, 0), vec2(0.85, 0), vec2(1, 0), vec2(1, 0), vec2(1, 0),
    vec2(1, 1.5), vec2(0, 0.5), vec2(1.07, 0.3));
float Reach(int shape, float radius, float stretch) {
    vec2 reach = Reaches[clamp(shape, 0, 20)];
    float length_ = shape == 1 ? max(radius, 0.6) * (1.0 + 1.6 * stretch) : radius;
    float texels = floor(reach.x * length_ + reach.y + 0.01) + 0.51;
    return min(texels, radius * (1.2 + stretch) + 1.5);
}

vec3 Gold(float light) { return light < 0.35 ? vec3(0.72, 0.45, 0.14) : light < 0.75 ? vec3(0.91, 0.66, 0.17) : vec3(1.0, 0.95, 0.64); }

void Vertex() {
#ifdef PARTICLES
    int code = int(centre.z * 1048576.0 + 0.5);
    int shape = code & 31, flags = code >> 5 & 15, turn = code >> 14 & 3, flutter = code >> 21 & 3;
    float stretch = float(code >> 9 & 31) / 20.0, spin = float(code >> 16 & 31) / 2.0;
    float seconds = age / perLife;

    vec2 at = centre.xy;
    if ((flags & 8) != 0) at.y += (0.14 + 0.26 * random.x) * Bounce(age);
    if (flutter != 0) at += vec2((flutter == 2 ? 0.07 : 0.045) * sin(seconds * 6.0 + random.x * 6.28), -0.22 * seconds * seconds);

    float radius = size.x * Texels();
    if ((flags & 2) != 0) radius *= 0.45 + 0.55 * sqrt(age);
    else if (shape != 11 && shape != 19) radius *= min(1.0, (1.0 - age) * 4.0);

    float angle = 0.0;
    if (turn == 1) angle = random.y * 6.28 + (random.z < 0.5 ? -1.0 : 1.0) * spin * seconds;
    if (turn == 2) angle = atan(velocity.y, velocity.x) - 1.5708;
    if (turn == 3) angle = (random.y - 0.5) * 0.9;

    // A square of an even size stands between the texels.
    vec2 place = (at - _FruitTexel.xy) * Texels();
    bool even = shape == 11 && mod(floor(radius + 0.5), 2.0) < 0.5;
    middle = even ? floor(place + 0.5) : floor(place) + 0.5;
    float reach = Reach(shape, radius, stretch), own = random.z * 6.28, form = stretch;
    if ((flags & 4) != 0) reach = sin(seconds * 40.0) < -0.3 ? 0.0 : reach;  // blinks
    else if ((flags & 2) != 0) color.a *= 1.0 - age;

    vec2 around = vec2(0);
    wave = vec2(own, 0);
    if (shape == 5) around = vec2(sin(own), cos(own));
    if (shape == 6) wave.y = 3.0;
    if (shape == 7) {
        float flip = cos(seconds * 8.0 + own);
        form = max(abs(flip), 0.3);
        color.rgb *= Gold(0.5 + 0.5 * flip);
    }
    if (shape == 12) {
        form = radius * (0.4 + 0.6 * age);
        color.a *= 1.0 - age * age;
    }
    if (shape == 13) form = 0.16 * sin(seconds * 22.0 + own);
    if (shape == 14) wave = vec2(seconds * 5.0 + own, 2.0);
    if (shape == 16) {
        around = vec2(cos(4.0 * angle), sin(4.0 * angle));
        color.a *= 1.0 - age;
    }
    if (shape == 19) {
        color.rgb = min(color.rgb * (0.85 + 0.35 * sin(seconds * 30.0 + own)), vec3(1));
        color.a *= min(1.0, (1.0 - age) * 3.0);
    }
    bit = vec3(float(shape), radius, form);
    turned = vec4(cos(angle), sin(angle), around);
    world = (middle + (corner * 2.0 - 1.0) * reach) / Texels() + _FruitTexel.xy;
#endif
}

//! fragment
// Adds the angles of two directions.
vec2 Both(vec2 a, vec2 b) { return vec2(a.x * b.x - a.y * b.y, a.x * b.y + a.y * b.x); }

vec4 Fragment() {
    int shape = int(bit.x + 0.5);
    float radius = max(bit.y, 0.01), form = bit.z;
    vec2 off = floor((world - _FruitTexel.xy) * Texels()) + 0.5 - middle;  // from its middle, in whole texels
    vec2 p = vec2(turned.x * off.x + turned.y * off.y, turned.x * off.y - turned.y * off.x), q = p / radius;
    float far = length(q), sway = sin(wave.x + wave.y * q.y);
    vec2 way = off * inversesqrt(max(dot(off, off), 0.01)), twice = Both(way, way), fourfold = Both(twice, twice);
    vec3 rgb = color.rgb;
    float alpha = color.a;
    // Light comes from the upper left.
    float lit = dot(off, vec2(-0.7, 0.7)) / max(radius, 1.0), shade = lit > 0.4 ? 1.22 : lit < -0.4 ? 0.72 : 1.0;
    bool on = false;

    if (shape == 1) on = length(p * vec2(1.0 + 0.4 * form, 1.0 / (1.0 + 1.6 * form))) <= max(radius, 0.6);  // drop
    else if (shape == 2) on = max(abs(q.x) * 0.95 + q.y * 0.45, -q.y * 1.15) < 0.85;                           // chunk
    else if (shape == 3) {                                                                                    // shard
        on = q.y > -0.85 && abs(q.x) < max((1.0 - q.y) * 0.42, 0.3 / radius);
        shade = q.x < 0.0 ? 1.2 : 0.82;
    } else if (shape == 4) {                                                                                  // frost
        float edge = abs(q.x) * 1.7 + abs(q.y);
        on = edge < 1.15;
        shade = edge > 0.75 ? 1.1 : 0.86;
    } else if (shape == 5) {                                                                                  // puff
        float rim = length(off / radius * vec2(1.0, 1.35)) + 0.12 * dot(Both(fourfold, way), turned.zw);
        on = rim < 0.78 || (rim < 1.0 && mod(floor(off.x) + floor(off.y), 2.0) < 0.5);
        shade = 1.0;
    } else if (shape == 6) on = abs(p.x - 0.3 * radius * sway) < 0.6 && abs(q.y) < 1.15;                     // thread
    else if (shape == 7) {                                                                                    // gold leaf
        on = abs(q.x) / form + abs(q.y) < 1.1;
        shade = 1.0;
    } else if (shape == 8) on = max(abs(q.x), abs(q.y)) < 0.9 && abs(q.x) + abs(q.y) < 1.25;                    // stone
    else if (shape == 9) {                                                                                    // prism
        on = abs(q.x) < max(0.5, 0.5 / radius) && abs(q.y) + abs(q.x) * 0.8 < 1.2;
        shade = q.x < -0.12 ? 1.2 : q.x > 0.2 ? 0.78 : 1.0;
    } else if (shape == 10) {                                                                                 // star
        on = min(abs(off.x), abs(off.y)) < 0.6 && length(off) < radius * 1.15 || length(off) < radius * 0.45;
        shade = 1.0;
    } else if (shape == 11) {                                                                                 // square
        on = max(abs(off.x), abs(off.y)) < floor(radius + 0.5) * 0.5;
        shade = 1.0;
    } else if (shape == 12) {                                                                                 // ring
        on = abs(length(off) - form) < 0.6;
        shade = 1.0;
    } else if (shape == 13) on = length(q * (1.0 + form * vec2(1.0, -1.0))) < 0.92;                           // blob
    else if (shape == 14) {                                                                                   // pearl
        on = far < 0.85;
        rgb *= mix(vec3(1.0, 0.82, 0.9), vec3(0.76, 0.92, 1.0), 0.5 + 0.5 * sway);
        shade = lit > 0.3 ? 1.2 : 1.0;
    } else if (shape == 15) on = far < 1.0 && length(q - vec2(0.5, 0.1)) > 0.62;                              // flake
    else if (shape == 16) {                                                                                   // flash
        float ray = dot(fourfold, turned.zw);
        on = far < 0.4 + 0.6 * ray * ray * ray * ray * ray * ray;
        shade = 1.0;
    } else if (shape == 17) {                                                                                 // glow: a beam of light
        vec2 beam = off / radius;
        on = abs(beam.x) < 0.3 + 0.12 * beam.y && abs(beam.y) < 1.0;
        shade = 1.0;
        alpha *= 1.0 - abs(beam.y);
    } else if (shape == 18) {                                                                                 // bubble
        float rim = length(off) - max(radius, 1.0);
        on = rim < 0.5;
        shade = 1.0;
        if (rim < -0.5) alpha *= lit > 0.3 && lit < 0.7 ? 1.0 : 0.3;
    } else if (shape == 19) {                                                                                 // ember
        on = max(abs(off.x), abs(off.y)) < 0.5;
        shade = 1.0;
    } else if (shape == 20) on = abs(p.x) < max(radius * 0.36, 0.55) && abs(q.y) < 1.0;                        // sprinkle

    return on ? vec4(min(rgb * shade, vec3(1)), alpha) : vec4(0);
}
