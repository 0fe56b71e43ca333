"""The one-shots of the game, each a short program. LEVELS says how loud a role is."""
import numpy as np
from instruments import celesta, harp, kalimba, marimba, nylon, piano, rhodes
from landings import bar, crumbs, drop, poke, tick
from tone import (TAU, attack, band, clock, count, curve, glide, grains, high, hz, low, mix, modes,
                  noise, random, release, room, slide, soft, sweep, swell)

LEVELS = dict(hop=-23, touch=-22, reward=-18, event=-17, hit=-14, big=-14, story=-17)
CUES = {}


def cue(role, name=None):
    def keep(make):
        CUES[name or make.__name__] = (role, make)
        return make
    return keep


def phrase(instrument, notes, gap, force=0.8, held=0.4, seconds=None, seed="phrase"):
    """Notes one after the other; a tuple sounds together."""
    rng = random(seed, instrument.__name__, str(notes))
    parts = []
    for i, chord in enumerate(notes):
        for note in chord if isinstance(chord, tuple) else (chord,):
            parts.append((i * gap, instrument(note, held, force, rng)))
    return mix(seconds or max(at + len(x) / 44100 for at, x in parts), *parts)


# The hop: each tier whirrs in its own way ------------------------------------------------------

def whoosh(rng, start, peak, end, seconds, q=1.2):
    t = clock(seconds)
    path = np.interp(t / seconds, [0, 0.35, 1], [start, peak, end])
    return sweep(noise(seconds, rng), path, q, steps=14) * swell(seconds, seconds * 0.3, 1.5)


def twang(rng, f, decay=0.05):
    """The prongs ring for a blink as the piece leaves the fruit."""
    return modes(f, [1, 2.7, 5.2], [1, 0.3, 0.1], [decay, decay / 2, decay / 4], decay * 6, rng, 0.1)


def leap(rng, size, ring, decay):
    spring = glide(slide(210 / size, 460 / size, 0.09, 0.6)) * np.exp(-clock(0.09) / 0.03)
    air = whoosh(rng, 500 / size, 2100 / size, 800 / size, 0.15 + 0.03 * size)
    return mix(0.34, (0, spring, 0.5), (0.005, air, 0.8), (0, twang(rng, ring, decay), 0.16))


@cue("hop")
def hop_fork(rng): return leap(rng, 0.9, 2093, 0.05)


@cue("hop")
def hop_spatula(rng): return leap(rng, 1.25, 1318, 0.03)


@cue("hop")
def hop_knife(rng): return leap(rng, 0.95, 2637, 0.08)


@cue("hop")
def hop_kunai(rng): return mix(0.34, (0, leap(rng, 0.8, 3136, 0.04)), (0.04, whoosh(rng, 1500, 3400, 1800, 0.1), 0.5))


@cue("hop")
def hop_machete(rng): return leap(rng, 1.5, 1568, 0.11)


@cue("hop")
def hop_chainsaw(rng):
    t = clock(0.3)
    chain = low(np.sign(np.sin(TAU * np.cumsum(np.interp(t, [0, 0.12, 0.3], [62, 105, 70])) / 44100)), 900)
    return mix(0.36, (0, leap(rng, 1.6, 1046, 0.03)), (0, chain * swell(0.3, 0.08), 0.16))


@cue("hop")
def hop_trident(rng): return mix(0.5, (0, leap(rng, 1.7, 1046, 0.14)), (0, twang(rng, 1568, 0.12), 0.12))


# The hand: clicks, windows, switches ---------------------------------------------------------------

@cue("touch")
def click(rng):
    key = modes(1046, [1, 2.4], [1, 0.25], [0.010, 0.005], 0.07, rng)
    return mix(0.08, (0, key, 0.7), (0, tick(rng, 2400, 0.008), 0.3))


@cue("touch")
def toggle_on(rng): return phrase(marimba, [79, 84], 0.055, 0.6, seconds=0.4)


@cue("touch")
def toggle_off(rng): return phrase(marimba, [84, 79], 0.055, 0.5, seconds=0.4)


@cue("touch")
def window_open(rng):
    paper = whoosh(rng, 700, 2400, 1500, 0.16, 0.8)
    return mix(0.55, (0, paper, 0.6), (0.05, phrase(marimba, [72, 79], 0.05, 0.55), 0.55))


# Gold, jam, purchases ------------------------------------------------------------------------------

@cue("reward")
def coin(rng):
    """Two edges of gold; it climbs when many arrive, so it is short and never shrill."""
    first = modes(1318.5, [1, 2.0, 3.01, 4.2], [1, 0.35, 0.2, 0.08], [0.035, 0.02, 0.014, 0.006], 0.16)
    second = modes(1568, [1, 2.0, 3.01, 4.2], [1, 0.3, 0.16, 0.06], [0.10, 0.05, 0.03, 0.012], 0.45)
    return mix(0.45, (0, first, 0.6), (0.038, second, 0.9), (0, tick(rng, 5200, 0.006), 0.15))


@cue("reward")
def jar(rng):
    """Jam in the jar and a node bought: a wooden key with a drop in it."""
    return mix(0.7, (0, marimba(76, 0.3, 0.8, rng), 0.9), (0, celesta(88, 0.3, 0.5, rng), 0.14), (0.004, drop(rng, 500, 900, 0.05), 0.25))


@cue("reward")
def recall(rng): return mix(0.5, (0, whoosh(rng, 2200, 900, 500, 0.14), 0.4), (0.03, marimba(74, 0.2, 0.7, rng), 0.8))


@cue("reward")
def jar_burst(rng):
    return mix(0.4, (0, drop(rng, 380, 900, 0.05), 0.8), (0, crumbs(rng, 0.05, 500, 3800), 0.5), (0.008, kalimba(79, 0.2, 0.7, rng), 0.5))


@cue("reward")
def harvest_pop(rng): return mix(0.3, (0, drop(rng, 420, 880, 0.05), 0.9), (0.006, marimba(79, 0.2, 0.5, rng), 0.4))


@cue("reward")
def seed_land(rng): return mix(0.2, (0, modes(1760, [1, 1.6], [1, 0.3], [0.012, 0.006], 0.1, rng), 0.6), (0.045, modes(1975, [1, 1.6], [1, 0.3], [0.008, 0.004], 0.08, rng), 0.25), (0, low(poke(rng), 700), 0.4))


@cue("reward")
def golden_blip(rng): return phrase(celesta, [88, 93], 0.06, 0.7, seconds=0.9)


@cue("reward")
def unlock(rng):
    lock = mix(0.2, (0, tick(rng, 2200), 0.7), (0.05, tick(rng, 1500), 0.9))
    return room(mix(2.0, (0, lock, 0.5), (0.07, phrase(kalimba, [67, 72, 76, 79, (84, 88)], 0.075, 0.75), 0.8)), 0.8, 0.18)


# Blows --------------------------------------------------------------------------------------------

@cue("hit")
def kill(rng):
    thump = glide(slide(160, 50, 0.4, 0.45)) * np.exp(-clock(0.4) / 0.1)
    splash = sweep(noise(0.3, rng), slide(2400, 500, 0.3), 0.8, steps=10) * np.exp(-clock(0.3) / 0.06)
    return mix(0.8, (0, thump, 1), (0.003, splash, 0.7), (0.02, phrase(marimba, [(60, 67, 76)], 0, 0.6), 0.25))


@cue("hit")
def heavy_hit(rng):
    thump = glide(slide(150, 44, 0.35, 0.4)) * np.exp(-clock(0.35) / 0.085)
    slap = low(noise(0.06, rng), 2600) * np.exp(-clock(0.06) / 0.011)
    return soft(mix(0.4, (0, thump, 1), (0, slap, 0.7), (0, low(poke(rng), 900), 0.5)), 1.5)


@cue("big")
def boss_kill(rng):
    """The great fruit falls: the blow, the flood, and a warm major chord that opens."""
    blow = glide(slide(120, 36, 0.9, 0.4)) * np.exp(-clock(0.9) / 0.24)
    flood = sweep(noise(0.9, rng), slide(3200, 380, 0.9, 0.7), 0.7, steps=16) * np.exp(-clock(0.9) / 0.2)
    debris = crumbs(rng, 0.8, 160, 2200)
    chord = phrase(harp, [48, 55, 60, 64, 67, 72, 76, 79], 0.045, 0.75)
    return room(mix(2.4, (0, blow, 1.3), (0.004, flood, 0.8), (0.03, debris, 0.6), (0.1, chord, 0.42)), 1.0, 0.2)
