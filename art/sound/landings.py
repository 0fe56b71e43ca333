"""Landings and kills: one kit of sounds for each surface that a fork can fall on.

Below every surface lies the same fruit: a soft, wet poke. The surface adds its own voice.
A tonal surface sounds on notes of the music's scale, and the game plays a little tune
across the field with it.
"""
import json
import numpy as np
import master
from tone import TAU, band, clock, count, glide, grains, high, hz, low, mix, modes, noise, place, random, slide, soft, sweep

SCALE = [60, 62, 64, 67, 69, 72, 74, 76, 79, 81, 84, 86, 88]      # C major without F and B
ROOTS = [60, 61, 62, 63, 65, 67, 69, 71, 74, 76, 79]               # of tonal clips: the game plays those within two steps of a note, most often the lowest
IMPACTS, CLUSTERS, KILLS = 8, [2, 4, 8], 3
PLAIN_VARIANTS, TONAL_VARIANTS = 3, 8                             # of each cluster: the game never bends those that ring
IMPACT = -21                                                      # decibels
ALONE = dict(raw=5)                                             # where few forks land, each must be heard over the music
ENVELOPE_TIMES = [0, 0.005, 0.01, 0.02, 0.04, 0.08, 0.16, 0.32, 0.64, 1.28]


# What a surface is made of -----------------------------------------------------------------

def poke(rng, weight=1.0):
    """The fruit itself: a soft thump and a little juice. It has no deep bass: hundreds of them would drone."""
    thump = glide(slide(rng.uniform(360, 430), 165, 0.07, 0.6)) * np.exp(-clock(0.07) / 0.013)
    juice = sweep(noise(0.07, rng), slide(rng.uniform(1500, 2100), 650, 0.07), 1.6, steps=6)
    juice *= np.exp(-clock(0.07) / 0.014)
    return mix(0.1, (0, thump, 0.7 * weight), (0.002, juice, 1.1 * weight))


def body(rng, f=420):
    """What a phone can play of a heavy blow: something wooden gives way, and cracks."""
    wood = modes(f, [1, 1.47, 2.09], [1, 0.7, 0.4], [0.055, 0.04, 0.025], 0.3, rng, 0.5)
    return mix(0.32, (0, wood), (0, tick(rng, 2600, 0.025), 2.2))


def drop(rng, start, end, seconds):
    """A drop or a bubble: a sine that slides while it dies."""
    t = clock(seconds)
    return glide(slide(start, end, seconds, 0.7)) * np.exp(-t / (seconds * 0.28)) * np.clip(t / 0.001, 0, 1)


def crumbs(rng, seconds, density, centre, q=2.0, fall=2.0):
    """Something brittle breaks: tiny clicks that thin out."""
    def one(u):
        t = clock(0.006)
        f = centre * 2 ** rng.uniform(-0.9, 0.9)
        return np.sin(TAU * f * t + rng.uniform(0, 6)) * np.exp(-t / rng.uniform(0.0006, 0.0018)) * rng.uniform(0.2, 1)
    out = grains(seconds, density, one, rng, lambda u: (1 - u) ** fall)
    return band(out, centre, 0.5)


def bar(rng, note, ratios, levels, decays, seconds):
    return modes(hz(note), ratios, levels, decays, seconds, rng, 0.02)


def tick(rng, centre, seconds=0.012):
    return band(noise(seconds, rng), centre, 1.2) * np.exp(-clock(seconds) / (seconds / 5))


def raw(rng, note):
    """The first that a player hears, one fork at a time: the skin snaps where the music has nothing."""
    wet = drop(rng, rng.uniform(420, 520), rng.uniform(250, 300), 0.06)
    snap = mix(0.09, (0, tick(rng, rng.uniform(1900, 2300), 0.06), 1), (0.012, tick(rng, rng.uniform(2500, 2900), 0.045), 0.6))
    return soft(mix(0.16, (0, poke(rng)), (0.008, wet, 0.25), (0.002, snap, 1.1), (0.004, crumbs(rng, 0.05, 600, 2200), 0.4)), 2.5)


def tanghulu(rng, note):
    """Sugar cracks over something juicy."""
    shell = low(crumbs(rng, 0.06, 700, 2300), 4200)
    plate = modes(rng.uniform(680, 820), [1, 1.62, 2.5], [1, 0.6, 0.3], [0.016, 0.011, 0.007], 0.12, rng)
    return mix(0.2, (0, shell, 1.0), (0, plate, 0.5), (0.004, poke(rng), 0.9))


def frozen(rng, note):
    ice = bar(rng, note + 12, [1, 2.32, 4.25], [1, 0.45, 0.25], [0.09, 0.04, 0.02], 0.4)
    return mix(0.4, (0, crumbs(rng, 0.06, 800, 5200), 0.9), (0.001, ice, 0.42), (0.004, poke(rng), 0.4))


def glass(rng, note):
    cup = bar(rng, note + 12, [1, 2.76, 5.4], [1, 0.35, 0.12], [0.16, 0.06, 0.02], 0.55)
    return mix(0.55, (0, tick(rng, 6000), 0.5), (0, cup, 0.6), (0.002, poke(rng), 0.25))


def wax(rng, note):
    knock = modes(rng.uniform(300, 350), [1, 1.9], [1, 0.3], [0.022, 0.012], 0.12, rng)
    return mix(0.14, (0, low(poke(rng), 900), 0.9), (0, low(knock, 1100), 0.55))


def gilded(rng, note):
    leaf = bar(rng, note + 12, [1, 2.0, 3.01, 4.9], [1, 0.5, 0.3, 0.2], [0.15, 0.09, 0.05, 0.03], 0.5)
    return mix(0.5, (0, tick(rng, 4500), 0.5), (0, leaf, 0.45), (0.002, poke(rng), 0.4))


def pixel(rng, note):
    t = clock(0.11)
    square = sum(np.sin(TAU * hz(note) * k * t) / k for k in (1, 3, 5, 7)) * np.where(t < 0.03, 1, 0.55)
    return mix(0.16, (0, low(square, 4200) * np.exp(-t / 0.035), 0.5), (0, low(poke(rng), 1800), 0.35))


def stone(rng, note):
    clack = modes(rng.uniform(760, 900), [1, 1.57, 2.41, 3.6], [1, 0.7, 0.45, 0.3], [0.014, 0.01, 0.008, 0.005], 0.1, rng)
    return mix(0.16, (0, clack, 0.7), (0, tick(rng, 2600), 0.6), (0.002, poke(rng), 0.6),
               (0.02, crumbs(rng, 0.08, 250, 1800), 0.3))


def food(rng, note):
    crust = crumbs(rng, 0.09, 700, 2600, fall=1.4)
    return mix(0.2, (0, crust, 1.5), (0.003, low(poke(rng), 1200), 0.8))


def crystal(rng, note):
    prism = bar(rng, note + 12, [1, 2.0, 4.1], [1, 0.25, 0.14], [0.28, 0.13, 0.05], 0.9)
    return mix(0.9, (0, tick(rng, 7000), 0.35), (0, prism, 0.6), (0.002, poke(rng), 0.2))


def cosmic(rng, note):
    t = clock(0.9)
    star = np.sin(TAU * hz(note + 12) * t + 0.9 * np.exp(-t / 0.08) * np.sin(TAU * hz(note + 12) * 3 * t))
    echo = star * np.exp(-t / 0.09)
    return mix(1.0, (0, echo, 0.6), (0.11, echo, 0.22), (0.22, echo, 0.09), (0.001, low(poke(rng), 700), 0.35))


def jelly(rng, note):
    t = clock(0.3)
    f = hz(note) * (1 + 0.06 * np.exp(-t / 0.05) * np.cos(TAU * 17 * t))
    wobble = glide(f) * np.exp(-t / 0.06) + 0.25 * glide(2 * f) * np.exp(-t / 0.03)
    return mix(0.32, (0, wobble, 0.75), (0, poke(rng), 0.45))


def nacre(rng, note):
    shell = bar(rng, note + 12, [1, 3.9, 8.8], [1, 0.25, 0.1], [0.08, 0.025, 0.01], 0.35)
    return mix(0.36, (0, tick(rng, 3600), 0.45), (0, shell, 0.6), (0.002, poke(rng), 0.35))


def soda(rng, note):
    def bubble(u):
        f = rng.uniform(1500, 4200)
        return drop(rng, f, f * 1.35, 0.014) * rng.uniform(0.2, 1)
    fizz = grains(0.24, 260, bubble, rng, lambda u: (1 - u) ** 1.5)
    pop = drop(rng, rng.uniform(330, 400), rng.uniform(680, 820), 0.05)
    return mix(0.28, (0, pop, 0.7), (0.012, fizz, 0.3), (0, poke(rng), 0.45))


def stained(rng, note):
    pane = bar(rng, note + 12, [1, 2.9, 5.1], [1, 0.4, 0.15], [0.07, 0.03, 0.012], 0.3)
    return mix(0.3, (0, tick(rng, 3000), 0.6), (0, low(pane, 3800), 0.65), (0.002, poke(rng), 0.4))


def lava(rng, note):
    gulp = drop(rng, rng.uniform(190, 230), rng.uniform(330, 400), 0.1)
    return mix(0.3, (0, gulp, 0.8), (0, low(poke(rng), 900), 0.6), (0.01, crumbs(rng, 0.2, 160, 1700), 0.45))


def popit(rng, note):
    pop = drop(rng, rng.uniform(500, 620), rng.uniform(950, 1200), 0.035)
    back = drop(rng, rng.uniform(700, 800), rng.uniform(420, 480), 0.03)
    return mix(0.12, (0, pop, 0.9), (0.03, back, 0.3), (0, low(poke(rng), 600), 0.35))


def knit(rng, note):
    wool = low(high(noise(0.1, rng), 500), 2400) * np.exp(-clock(0.1) / 0.025)
    return mix(0.16, (0, low(poke(rng), 500), 1.0), (0.004, wool, 0.35))


def crepe(rng, note):
    flap = sweep(noise(0.09, rng), slide(1500, 500, 0.09), 0.9, steps=6) * np.exp(-clock(0.09) / 0.022)
    return mix(0.14, (0, flap, 0.9), (0.004, low(poke(rng), 700), 0.7))


TONAL = dict(frozen=frozen, glass=glass, gilded=gilded, pixel=pixel, crystal=crystal, cosmic=cosmic,
             jelly=jelly, nacre=nacre, stained=stained)
PLAIN = dict(raw=raw, tanghulu=tanghulu, wax=wax, stone=stone, food=food, soda=soda, lava=lava,
             popit=popit, knit=knit, crepe=crepe)
SURFACES = {**PLAIN, **TONAL}


# The clips of a kit ------------------------------------------------------------------------

def impact(name, make, index, note):
    return make(random("landing", name, index), note)


def cluster(name, make, size, variant):
    """Several landings in the time of one blink."""
    rng = random("cluster", name, size, variant)
    low_end = rng.integers(0, 5)
    out = np.zeros(count(0.07 + 1.0))
    for i in range(size):
        note = SCALE[low_end + (i * 2 + rng.integers(0, 2)) % 8]
        place(out, make(rng, note), i / size * 0.06 + rng.uniform(0, 0.008), rng.uniform(0.6, 1) * (1 if i == 0 else 0.8))
    return out


def kill(name, make, variant):
    """The fruit bursts: a deep soft thump, a splash of juice, and its surface flying apart."""
    rng = random("kill", name, variant)
    thump = glide(slide(165, 48, 0.4, 0.45)) * np.exp(-clock(0.4) / 0.11)
    splash = sweep(noise(0.35, rng), slide(2600, 500, 0.35), 0.8, steps=12) * np.exp(-clock(0.35) / 0.07)
    parts = [(0, thump, 0.7), (0, body(rng, 400 + 40 * variant), 0.9), (0.004, splash, 0.8)]
    for i in range(11):
        at = 0.012 + 0.36 * (i / 11) ** 1.4 + rng.uniform(0, 0.015)
        parts.append((at, make(rng, SCALE[(variant + i * 2) % 10]), 0.62 * (1 - i / 14)))
    for i in range(7):
        f = rng.uniform(500, 1400)
        parts.append((0.07 + rng.uniform(0, 0.33), drop(rng, f, f * rng.uniform(0.55, 1.5), 0.05), rng.uniform(0.05, 0.2)))
    chord = [(60, 67, 76), (57, 64, 72), (62, 69, 76)][variant]
    for i, note in enumerate(chord):
        parts.append((0.02 + 0.035 * i, bar(rng, note, [1, 4, 9.8], [1, 0.18, 0.05], [0.2, 0.05, 0.02], 0.7), 0.2))
    return mix(1.1, *parts)


def layer(name, make, variant):
    """A crepe tears. Ten of them may in a second: each is short and has no note."""
    rng = random("kill", name, variant)
    f = (400, 330, 480)[variant]
    thump = glide(slide(f * 0.6, f * 0.25, 0.12, 0.5)) * np.exp(-clock(0.12) / 0.03)
    tear = sweep(noise(0.16, rng), slide(f * 3, f * 8, 0.16), 1.1, steps=8) * np.exp(-clock(0.16) / 0.04)
    return mix(0.26, (0, thump, 0.6), (0, body(rng, f), 0.6), (0.004, tear, 1.1), (0.05, make(rng, 60), 0.6), (0.1, make(rng, 60), 0.4))


def trimmed(x):
    """Ends where nothing is heard any more."""
    loud = np.nonzero(np.abs(x) > np.abs(x).max() * 0.002)[0]
    return x[:loud[-1] + count(0.01)]


def envelope(x):
    """The highest peak between each time point and the next."""
    marks = [count(t) if t else 0 for t in ENVELOPE_TIMES] + [len(x)]
    peaks = [float(np.abs(x[a:max(b, a + 1)]).max()) if a < len(x) else 0.0 for a, b in zip(marks, marks[1:])]
    return [round(p, 3) for p in peaks]


def build(name, write):
    """Makes every clip of one surface and returns its row of the kit table."""
    make = SURFACES[name]
    tonal = name in TONAL
    roots = ROOTS if tonal else SCALE[1:1 + IMPACTS]
    variants = TONAL_VARIANTS if tonal else PLAIN_VARIANTS
    folder = "Sfx/V16/" + name + "/"

    def finish(clip, x, level):
        x = master.effect(trimmed(x), level)
        write(folder + clip, x, 3)
        return envelope(x)

    row = dict(id=name, tonal=tonal, root=roots[0], notes=SCALE[:10] if tonal else [], roots=roots if tonal else [],
               clusterSizes=CLUSTERS, impacts=len(roots), clusterVariants=variants, kills=KILLS, landGain=1.0, killGain=1.0)
    row["impactEnv"] = sum((finish(f"impact_{i:02}", impact(name, make, i, root), IMPACT + ALONE.get(name, 0)) for i, root in enumerate(roots)), [])
    row["clusterEnv"] = sum((finish(f"cluster_{size:02}_{v}", cluster(name, make, size, v), -19)
                             for size in CLUSTERS for v in range(variants)), [])
    burst = layer if name == "crepe" else kill
    row["killEnv"] = sum((finish(f"kill_{i}", burst(name, make, i), -15) for i in range(KILLS)), [])
    return row


def save_table(rows):
    """Writes the kits; those that weren't made now keep their rows."""
    path = master.ASSETS / "Sfx/V16/kit.json"
    kept = {row["id"]: row for row in json.loads(path.read_text())["mats"]} if path.exists() else {}
    kept.update((row["id"], row) for row in rows)
    rows = [kept[name] for name in SURFACES if name in kept]
    table = dict(keyRoot=60, envTimes=ENVELOPE_TIMES, mats=rows)
    lines = ",\n".join("  " + json.dumps(row) for row in rows)
    text = f'{{"keyRoot": 60, "envTimes": {json.dumps(ENVELOPE_TIMES)}, "mats": [\n{lines}\n]}}\n'
    assert json.loads(text) == table
    path.write_text(text)
