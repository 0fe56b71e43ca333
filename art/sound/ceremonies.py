"""The long sounds that are cut to a picture. Every time below is a moment of that picture.

The ascension: the hamster dives into the pot, the field is sucked after it, the pot bursts,
and a curtain of jam jars falls. The transcend: the tree and the world fold into one point,
and the void opens around it.
"""
import numpy as np
import measure
from cues import cue, phrase, whoosh
from instruments import celesta, harp, kalimba, marimba, pad
from landings import body, crumbs, drop, poke, tick
from score import Track, melody, shifted
from tone import (RATE, TAU, attack, clock, count, glide, grains, hz, low, mix, modes, noise, random, room, slide, sweep, swell)
from tracks import THEME, THEME_HOME


def boom(rng, start, seconds, weight=1.0):
    deep = glide(slide(start, 34, seconds, 0.4)) * np.exp(-clock(seconds) / (seconds / 4.5))
    slap = low(noise(0.12, rng), 1600) * np.exp(-clock(0.12) / 0.022)
    return mix(seconds, (0, deep, weight * 0.8), (0, body(rng, start * 3), weight * 0.7), (0, slap, 0.6))


def boiling(rng, seconds, rise=2.0):
    def bubble(u):
        f = rng.uniform(170, 420) * (1 + u * rise / 2)
        return drop(rng, f, f * rng.uniform(1.4, 2.1), rng.uniform(0.04, 0.09)) * rng.uniform(0.2, 1) * (0.2 + u)
    return grains(seconds, 46, bubble, rng, lambda u: 0.15 + 0.85 * u)


def riser(seconds, start, end, power=2.0):
    """A chord that climbs and grows."""
    t = clock(seconds)
    tone = sum(glide(slide(start * ratio, end * ratio, seconds, 1.7), i) / (i + 1.5) for i, ratio in enumerate((1, 1.5, 2, 3)))
    return tone * (t / seconds) ** power * np.clip((seconds - t) / 0.02, 0, 1)


def jars(rng, seconds, many, shape):
    """Glass jars that touch each other, on the notes of the scale."""
    notes = [79, 81, 84, 86, 88, 91, 93]

    def one(u):
        f = hz(rng.choice(notes)) * 2 ** rng.uniform(-0.01, 0.01)
        return attack(modes(f, [1, 2.76, 5.4], [1, 0.35, 0.12], [0.09, 0.04, 0.015], 0.45, rng), 0.001) * rng.uniform(0.15, 1)
    return grains(seconds, many, one, rng, shape)


# The ascension ----------------------------------------------------------------------------------------

@cue("event")
def ascend_intro(rng):
    """0.1 the hamster starts; 0.74 it is gone in the pot; from 1.65 the jam boils."""
    start = phrase(marimba, [79, 84], 0.07, 0.8, seconds=0.5)
    dive = mix(0.4, (0, drop(rng, 520, 170, 0.12), 1.0), (0.03, low(poke(rng), 900), 0.8), (0.08, drop(rng, 240, 620, 0.07), 0.5))
    return room(mix(2.55, (0.1, start, 0.6), (0.5, glide(slide(700, 380, 0.22)) * swell(0.22, 0.05), 0.3), (0.72, dive, 1.0),
                    (0.85, boiling(rng, 1.7), 0.7), (0.9, riser(1.65, 98, 147), 0.28)), 0.5, 0.12)


@cue("event")
def ascend_suck(rng):
    """2.9 seconds into the pot, ending at once."""
    seconds = 2.9
    path = slide(260, 2600, seconds, 1.8)
    wind = sweep(noise(seconds, rng), path, 2.2, steps=60) * (clock(seconds) / seconds) ** 1.6
    flutter = 0.75 + 0.25 * np.sin(TAU * np.cumsum(slide(5, 24, seconds)) / RATE)
    return mix(3.15, (0, wind * flutter, 1.1), (0, riser(seconds, 98, 392, 1.8), 0.5), (0, boiling(rng, seconds), 0.5),
               (2.86, drop(rng, 700, 130, 0.2), 0.9))


@cue("big")
def ascend_burst(rng):
    """A breath of dark; the pot swells at 0.3 and bursts at 0.55."""
    strain = riser(0.52, 147, 294, 1.5)
    chord = phrase(harp, [48, 55, 60, 64, 67, 72, 76, 79, 84], 0.03, 0.85, 1.5)
    return room(mix(2.9, (0.03, strain, 0.35), (0.55, boom(rng, 130, 1.2, 1.2), 1.0), (0.55, whoosh(rng, 600, 3000, 500, 0.8, 0.7), 0.9),
                    (0.56, jars(rng, 1.1, 60, lambda u: (1 - u) ** 1.5), 0.28), (0.58, chord, 0.5)), 1.2, 0.25, wide=True)


def curtain(rng, pace):
    """Jars rain down, stand for a blink in front of the new run, and fall away."""
    fall = jars(rng, 1.0 * pace, 110 / pace, lambda u: 0.3 + 0.7 * u)
    away = jars(rng, 1.1 * pace, 70 / pace, lambda u: (1 - u) ** 1.4)
    chime = phrase(kalimba, [67, 72, 76, 84], 0.06 * pace, 0.8)
    return room(mix(2.5 * pace + 0.4, (0, whoosh(rng, 2400, 1200, 420, 1.0 * pace), 0.7), (0, fall, 0.3), (0.95 * pace, boom(rng, 110, 0.6, 0.7), 0.7),
                    (1.0 * pace, chime, 0.7), (1.15 * pace, away, 0.2), (1.1 * pace, whoosh(rng, 500, 1100, 300, 1.0 * pace), 0.4)), 1.0, 0.22, wide=True)


@cue("event")
def ascend_curtain(rng): return curtain(rng, 1.0)


@cue("event")
def ascend_curtain_fast(rng): return curtain(rng, 0.75)


# The transcend ------------------------------------------------------------------------------------------

FOLD = -2                             # decibels of each of its parts, next to the bloom


def even(x, level):
    """At the same loudness over its whole length, as a phone plays it."""
    return x * 10 ** ((level - measure.decibels((measure.weigh(x, RATE, True) ** 2).mean())) / 20)


@cue("event")
def transcend_hold(rng):
    """A second and a half of held breath."""
    shimmer = phrase(celesta, [74, 81, 86, 74, 81, 88, 93], 0.2, 0.5, 0.2, 1.5)
    return mix(1.55, (0, riser(1.5, 73.4, 146.8, 1.1), 0.7), (0, sweep(noise(1.5, rng), slide(300, 1900, 1.5), 2.5) * (clock(1.5) / 1.5) ** 1.5, 0.5), (0.1, shimmer, 0.2))


def folding(rng, seconds, note):
    """One sheet folds: it groans up to its chord, its edges rustle, and it snaps shut. All of it where a phone can play."""
    u = clock(seconds) / seconds
    groan = sum(glide(slide(hz(note + step) / 1.5, hz(note + step), seconds, 1.6), i) / (1 + 0.4 * i) for i, step in enumerate((0, 7, 12, 19, 24)))
    wind = sweep(noise(seconds, rng), slide(600, 3000, seconds, 1.4), 1.3, steps=20)
    rustle = grains(seconds, 130, lambda v: tick(rng, rng.uniform(1200, 3600), 0.03) * rng.uniform(0.2, 1), rng, lambda v: 0.3 + 0.7 * v)
    grows = np.clip(u / 0.06, 0, 1) * (0.75 + 0.25 * u) * np.clip((1 - u) * seconds / 0.03, 0, 1)
    return mix(seconds, (0, groan * grows, 0.3), (0, wind * grows, 1.3), (0, rustle, 0.5))


def fold(rng, beats, bloom):
    """Beats: the flash, the tree, the world, the fall, the point; then the void blooms."""
    at = np.cumsum([0, *beats])
    total = at[-1] + bloom + 1.2
    parts = [(0, boom(rng, 150, 0.5, 0.9), 1.1), (0, phrase(celesta, [(86, 93)], 0, 0.8), 0.45)]
    for i, note in enumerate((62, 69, 74)):
        parts.append((at[i + 1], even(folding(rng, beats[i + 1], note), FOLD)))
        parts.append((at[i + 2], boom(rng, 120 - 12 * i, 0.7, 0.8), 0.5))
    point = glide(slide(1760, 440, beats[4], 0.6)) + 0.5 * glide(slide(2640, 660, beats[4], 0.6))
    parts.append((at[4], even(point * swell(beats[4], beats[4] * 0.1, 0.6), FOLD)))
    sky = sum(pad(note, bloom, 0.8, rng)[:count(bloom + 1.2)] for note in (50, 57, 62, 69, 76))
    parts.append((at[5], sky, 1.1))
    parts.append((at[5] + bloom * 0.12, phrase(celesta, [74, 81, 86, 88, 93, 98], bloom * 0.1, 0.5), 0.3))
    return room(mix(total, *parts), 2.2, 0.35, wide=True)


@cue("fold")
def transcend_in(rng): return fold(rng, (0.12, 0.9, 1.0, 1.1, 0.5), 2.4)


@cue("fold")
def transcend_in_fast(rng): return fold(rng, (0.08, 0.3, 0.35, 0.45, 0.1), 0.9)


def fridge(size, stops, starts):
    """Hums a G, which lies in or over every chord of the theme; its motor shudders when it stops and when it starts again."""
    t = np.arange(size) / RATE

    def tone(f):                                           # whole turns in the loop, which then closes
        return np.sin(TAU * round(f * size / RATE) / size * np.arange(size))
    hum = sum(level * tone(98 * k) * (1 + 0.3 * tone(0.11 * k)) for k, level in ((1, 0.4), (2, 0.5), (3, 0.35), (4, 1), (5, 0.12), (6, 0.45), (8, 0.4), (12, 0.12)))
    runs = np.clip(np.maximum(stops - t, t - starts) / 0.9, 0, 1)
    return hum * runs * (1 + 3 * runs * (1 - runs) * np.sin(TAU * 11 * t))


def void_loop():
    """The kitchen with everybody gone: the fridge hums, a glass rings somewhere, and the theme goes by at half its speed."""
    track = Track("void", 46, 20 * 4)
    for bar, theme in (1, THEME), (10, THEME_HOME):
        track.play(marimba, shifted(melody(theme), bar * 4), 0, -0.2, 1, 0.6)
    glass = modes(hz(91), [1, 2.76, 5.4], [1, 0.3, 0.1], [0.5, 0.16, 0.05], 3, random("far glass"))
    for beat, side in (2.5, 0.7), (37.5, 0.5), (74, 0.8):
        track.add(glass, beat * track.beat, 0.25, side, 1)
    track.dry *= 0.45                                      # all of it is far away; only the fridge stands near
    track.dry += 0.085 * fridge(track.size, 41 * track.beat, 70 * track.beat)
    return track.finish(2.5, 3800, level=-22.8)


@cue("event")
def transcend_ohold(rng):
    return mix(1.3, (0, riser(1.2, 146.8, 293.7, 1.1), 0.6), (0, sweep(noise(1.2, rng), slide(500, 2400, 1.2), 2.5) * (clock(1.2) / 1.2) ** 1.5, 0.5))


@cue("event")
def transcend_out(rng):
    """The void closes to a point at 0.43; the tree unfolds from it until 1.7."""
    close = whoosh(rng, 3000, 1200, 300, 0.43)
    leaves = phrase(marimba, [62, 67, 69, 74, 79, 81, 86], 0.13, 0.7)
    return room(mix(2.6, (0, close, 0.9), (0.4, boom(rng, 110, 0.6, 0.7), 0.8), (0.46, whoosh(rng, 400, 1900, 900, 1.1, 0.8), 0.6), (0.5, leaves, 0.65)), 1.0, 0.25)


@cue("reward")
def transcend_fill(rng):
    """Fills for 1.2 seconds; short purchases enter at a half."""
    t = clock(1.2)
    steps = np.floor(t / 0.1)
    tone = glide(hz(62 + steps * 1.0) * 1.0) * (0.6 + 0.4 * np.exp(-(t % 0.1) / 0.04))
    return mix(1.25, (0, low(tone, 1800) * np.clip(t / 0.05, 0, 1) * (0.4 + 0.6 * t / 1.2), 0.6), (0, whoosh(rng, 500, 900, 2200, 1.2, 2.0), 0.4))


@cue("reward")
def transcend_buy(rng): return room(mix(1.6, (0, phrase(kalimba, [62, 69, 74, 81], 0.06, 0.8), 0.8), (0.2, phrase(celesta, [86, 93], 0.08, 0.6), 0.35)), 1.4, 0.3)


@cue("big")
def transcend_gate(rng):
    """The gate breaks: stone, a deep bell, and light."""
    bell = modes(146.8, [0.5, 1, 1.19, 2.0, 2.74, 4.1], [0.4, 1, 0.3, 0.6, 0.3, 0.2], [2.2, 1.6, 0.9, 0.7, 0.3, 0.15], 3.2, rng)
    return room(mix(3.2, (0, boom(rng, 140, 1.2, 1.2), 1), (0, crumbs(rng, 1.2, 260, 1300), 0.9), (0.02, bell, 0.35), (0.4, phrase(celesta, [74, 81, 86, 93, 98], 0.09, 0.6), 0.3)), 1.8, 0.3)


@cue("reward")
def transcend_pick(rng): return room(phrase(kalimba, [74], 0, 0.7, seconds=0.6), 1.0, 0.3)


@cue("reward")
def transcend_dust(rng):
    motes = grains(0.5, 60, lambda u: modes(hz(rng.choice([86, 88, 91, 93, 98])), [1], [1], [0.03], 0.2) * rng.uniform(0.2, 1), rng, lambda u: 1 - u)
    return room(mix(0.9, (0, motes, 0.5), (0, phrase(celesta, [(81, 86)], 0, 0.7), 0.7)), 1.2, 0.3)


@cue("reward")
def transcend_seg(rng): return room(mix(0.8, (0, tick(rng, 2600), 0.4), (0, phrase(celesta, [81], 0, 0.7), 0.8), (0, phrase(kalimba, [69], 0, 0.5), 0.5)), 1.0, 0.25)
