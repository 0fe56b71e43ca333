"""The one-shots of the game, each a short program. LEVELS says how loud a role is."""
import numpy as np
from instruments import celesta, harp, kalimba, marimba, reed
from landings import body, crumbs, drop, poke, tick
from tone import (TAU, clock, glide, grains, high, low, mix, modes, noise, random, room, slide, soft, sweep, swell)

LEVELS = dict(launch=-23, touch=-22, coin=-22, jam=-20, volley=-20.5, reward=-18, event=-17, prize=-14.5, paid=-12, voice=-12.5, paw=-10, heap=-9, basket=-15, blow=-11, hit=-14, big=-14, boss=-18, fold=-13.3, story=-17)
CUES = {}


def cue(role, name=None):
    def keep(make):
        CUES[name or make.__name__] = (role, make)
        return make
    return keep


def numbered(role, name, total, make):
    """What comes many times in a row has several clips; the game plays them in turn."""
    for i in range(total):
        cue(role, f"{name}_{i}")(lambda rng, i=i: make(rng, i))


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


@cue("launch")
def launch_fork(rng): return leap(rng, 0.9, 2093, 0.05)


@cue("launch")
def launch_spatula(rng): return leap(rng, 1.25, 1318, 0.03)


@cue("launch")
def launch_knife(rng): return leap(rng, 0.95, 2637, 0.08)


@cue("launch")
def launch_kunai(rng): return mix(0.34, (0, leap(rng, 0.8, 3136, 0.04)), (0.04, whoosh(rng, 1500, 3400, 1800, 0.1), 0.5))


@cue("launch")
def launch_machete(rng): return leap(rng, 1.5, 1568, 0.11)


@cue("launch")
def launch_chainsaw(rng):
    t = clock(0.3)
    chain = low(np.sign(np.sin(TAU * np.cumsum(np.interp(t, [0, 0.12, 0.3], [62, 105, 70])) / 44100)), 900)
    return mix(0.36, (0, leap(rng, 1.6, 1046, 0.03)), (0, chain * swell(0.3, 0.08), 0.16))


@cue("launch")
def launch_trident(rng): return mix(0.5, (0, leap(rng, 1.7, 1046, 0.14)), (0, twang(rng, 1568, 0.12), 0.12))


# The hand: clicks, windows, switches ---------------------------------------------------------------

@cue("touch")
def click(rng):
    key = modes(1046, [1, 2.4], [1, 0.25], [0.010, 0.005], 0.07, rng)
    return mix(0.08, (0, key, 0.7), (0, tick(rng, 2400, 0.008), 0.3))


@cue("touch")
def clink(rng):
    """Two pieces of cutlery meet in the air."""
    return mix(0.4, (0, metal(rng, 1500, 0.04), 0.7), (0.012, metal(rng, 1900, 0.03), 0.4), (0, tick(rng, 3200, 0.006), 0.4))


@cue("touch")
def toggle_on(rng): return phrase(marimba, [79, 84], 0.055, 0.6, seconds=0.4)


@cue("touch")
def toggle_off(rng): return phrase(marimba, [84, 79], 0.055, 0.5, seconds=0.4)


@cue("touch")
def window_open(rng):
    paper = whoosh(rng, 700, 2400, 1500, 0.16, 0.8)
    return mix(0.55, (0, paper, 0.6), (0.05, phrase(marimba, [72, 79], 0.05, 0.55), 0.55))


# Gold, jam, purchases ------------------------------------------------------------------------------

def metal(rng, base, decay=0.018):
    """A small piece of metal falls on others: so many partials that no note can be named."""
    ratios = [1, 1.19, 1.43, 1.71, 2.13, 2.47, 2.93]
    return modes(base, ratios, [0.7, 1, 0.8, 0.9, 0.6, 0.5, 0.3], decay / np.sqrt(ratios), decay * 8, rng, 0.7)


def coin(rng, base):
    """Two edges meet. Hundreds of them arrive, at steps that climb: so they are short and have no note."""
    return mix(0.2, (0, metal(rng, base), 0.6), (0.03, metal(rng, base * 1.13, 0.024), 0.8), (0, tick(rng, 2600, 0.01), 0.5))


numbered("coin", "coin", 8, lambda rng, i: coin(rng, (1150, 1010, 1270, 1090, 1340, 1210, 950, 1430)[i]))


@cue("paid")
def purchase(rng):
    """A handful of coins in the till, and its drawer."""
    return mix(0.45, (0, body(rng, 620), 0.35), (0.01, metal(rng, 2900, 0.03), 0.9), (0.055, metal(rng, 3400, 0.03), 0.8), (0.1, metal(rng, 3900, 0.05), 0.9))


def jam_glass(rng, base, ring=1.0):
    """A thick jar that is full: like coins it climbs by semitones, so it has no note."""
    return modes(base, [1, 1.34, 1.83, 2.61, 3.4], [1, 0.9, 0.7, 0.5, 0.3], ring * np.array([0.04, 0.045, 0.03, 0.02, 0.012]), 0.35 * ring, rng)


def jar(rng, base):
    """Jam in the jar and a node bought: a lid that pops, and the thick glass under it, held by a full hand: it doesn't ring."""
    return mix(0.14, (0, drop(rng, base * 0.42, base * 0.8, 0.032), 0.8), (0.004, jam_glass(rng, base, 0.35), 0.4), (0, tick(rng, base * 2.1, 0.012), 0.9))


numbered("jam", "jar", 8, lambda rng, i: jar(rng, (940, 790, 1060, 860, 1190, 730, 1000, 830)[i]))


@cue("reward")
def jar_burst(rng):
    return mix(0.4, (0, drop(rng, 380, 900, 0.05), 0.8), (0, crumbs(rng, 0.05, 500, 3800), 0.5), (0.008, jam_glass(rng, 760), 0.6))


@cue("reward")
def golden_blip(rng): return phrase(celesta, [88, 93], 0.06, 0.7, seconds=0.9)


@cue("prize")
def unlock(rng):
    lock = mix(0.2, (0, tick(rng, 2200), 0.7), (0.05, tick(rng, 1500), 0.9))
    return room(mix(2.0, (0, lock, 0.5), (0.07, phrase(kalimba, [67, 72, 76, 79, (84, 88)], 0.075, 0.75), 0.5), (0, phrase(celesta, [96, 100, 103], 0.09, 0.8), 0.7)), 0.8, 0.18)


# Blows --------------------------------------------------------------------------------------------

@cue("blow")
def heavy_hit(rng):
    thump = glide(slide(150, 44, 0.35, 0.4)) * np.exp(-clock(0.35) / 0.085)
    slap = low(noise(0.06, rng), 2600) * np.exp(-clock(0.06) / 0.011)
    clang = modes(3000, [1, 1.043, 1.1, 1.17], [1, 0.9, 0.8, 0.6], [0.09, 0.08, 0.07, 0.05], 0.38, rng)  # where nothing else is
    return soft(mix(0.4, (0, thump, 0.5), (0, body(rng, 380), 1.2), (0, slap, 0.5), (0, tick(rng, 2700, 0.03), 3), (0, clang, 0.6)), 1.5)


@cue("boss")
def boss_kill(rng):
    """The great fruit falls: the blow, the flood, and a warm major chord that opens."""
    blow = glide(slide(120, 36, 0.9, 0.4)) * np.exp(-clock(0.9) / 0.24)
    flood = sweep(noise(0.9, rng), slide(3200, 380, 0.9, 0.7), 0.7, steps=16) * np.exp(-clock(0.9) / 0.2)
    debris = crumbs(rng, 0.8, 160, 2200)
    chord = phrase(harp, [48, 55, 60, 64, 67, 72, 76, 79], 0.045, 0.75)
    return room(mix(2.4, (0, blow, 1.0), (0, body(rng, 360), 1.2), (0.004, flood, 0.8), (0.03, debris, 0.6), (0.1, chord, 0.42), (0.05, phrase(celesta, [96, 100, 103], 0.08, 0.9), 0.6)), 1.0, 0.2)


# Moments ------------------------------------------------------------------------------------------

@cue("event")
def hot_time(rng): return phrase(kalimba, [72], 0, 0.8, seconds=1.0)


@cue("event")
def honey_start(rng):
    """A spoon is pulled from the honey, and a major chord tumbles after it."""
    pull = glide(slide(180, 620, 0.28, 1.6)) * swell(0.28, 0.24)
    run = phrase(marimba, [67, 72, 76, 79, 84, (76, 88)], 0.06, 0.85)
    return room(mix(1.6, (0, pull, 0.35), (0.22, run, 0.9), (0.52, phrase(celesta, [(91, 96)], 0, 0.5), 0.25)), 0.7, 0.2)


@cue("event")
def crepe_stamp(rng):
    """A hot pan takes the batter: a soft slap, a sizzle, an accordion's breath."""
    slap = mix(0.3, (0, glide(slide(190, 70, 0.2, 0.5)) * np.exp(-clock(0.2) / 0.05)), (0, low(noise(0.08, rng), 1800) * np.exp(-clock(0.08) / 0.015), 0.7))
    sizzle = high(grains(0.8, 900, lambda u: noise(0.004, rng) * rng.uniform(0, 1), rng, lambda u: (1 - u) ** 1.5), 3500)
    return room(mix(1.4, (0, slap, 1), (0.03, sizzle, 0.35), (0.06, phrase(reed, [(65, 69, 72, 76)], 0, 0.7, 0.5), 0.55)), 0.6, 0.15)


@cue("reward")
def flip_tick(rng): return mix(0.45, (0, metal(rng, 820, 0.05), 0.8), (0, tick(rng, 2400, 0.008), 0.4))


@cue("event")
def flip_launch(rng):
    blade = modes(1174, [1, 2.7, 5.3], [1, 0.4, 0.2], [0.25, 0.12, 0.05], 0.9, rng)
    return mix(1.0, (0, whoosh(rng, 400, 3200, 1800, 0.3), 0.9), (0.02, blade, 0.16), (0, drop(rng, 220, 520, 0.12), 0.6))


@cue("reward")
def flip_window(rng): return phrase(kalimba, [(76, 83)], 0, 0.6, seconds=0.6)


@cue("reward")
def flip_fade(rng): return room(mix(0.9, (0, phrase(kalimba, [74, 69, 62], 0.1, 0.5))), 0.7, 0.25)


@cue("prize")
def ticket_machine(rng):
    """Paper ratchets out of a slot, then a small bell."""
    ratchet = mix(0.3, *[(i * 0.032, tick(rng, 1700 + 60 * i, 0.014), 0.8) for i in range(7)])
    return mix(0.9, (0, ratchet, 0.9), (0.03, whoosh(rng, 900, 1600, 1200, 0.2), 0.25), (0.12, phrase(celesta, [98, 103], 0.07, 0.9), 0.9))


BABBLE = [  # syllables: when, how high, how it bends, how long, and the vowel
    [(0, 620, 0.2, 0.12, 900), (0.15, 740, -0.12, 0.1, 1300), (0.28, 660, 0.1, 0.14, 800), (0.46, 780, -0.25, 0.2, 1100)],
    [(0, 720, -0.15, 0.1, 1200), (0.13, 640, 0.15, 0.16, 850), (0.34, 700, -0.2, 0.22, 1000)],
    [(0, 600, 0.1, 0.09, 850), (0.11, 680, 0.1, 0.09, 1000), (0.22, 770, -0.1, 0.12, 1350), (0.38, 690, 0.05, 0.1, 900), (0.5, 640, -0.2, 0.18, 800)],
    [(0, 660, 0.3, 0.18, 950), (0.24, 800, -0.15, 0.11, 1250), (0.39, 720, -0.3, 0.2, 900)],
]


def hamster_talk(rng, syllables):
    """A few round syllables, said with a full mouth."""
    def syllable(f, bend, seconds, vowel):
        t = clock(seconds)
        pitch = f * (1 + bend * t / seconds) * (1 + 0.015 * np.sin(TAU * 27 * t))
        throat = sum(glide(pitch * k, k) / k for k in range(1, 9))
        mouth = sweep(throat, slide(vowel, vowel * 1.5, seconds), 2.2, steps=6) + 0.35 * sweep(throat, slide(vowel * 2.6, vowel * 2.2, seconds), 4, steps=6)
        return mouth * swell(seconds, seconds * 0.3, 1)
    return mix(0.72, *[(at, syllable(*how), 0.85) for at, *how in syllables])


numbered("voice", "hamster_talk", len(BABBLE), lambda rng, i: hamster_talk(rng, BABBLE[i]))


@cue("reward")
def gacha_ticket_in(rng): return mix(0.22, (0, whoosh(rng, 1200, 2600, 3200, 0.07), 0.8), (0.055, tick(rng, 1900, 0.012), 1.0), (0.055, phrase(marimba, [84], 0, 0.4, seconds=0.15), 0.35))


@cue("reward")
def gacha_handle_turn(rng):
    teeth = mix(0.42, *[(0.03 + i * 0.045, tick(rng, 900 + 90 * (i % 2), 0.02), 1) for i in range(8)])
    return mix(0.5, (0, teeth, 1), (0, low(noise(0.42, rng), 500) * swell(0.42, 0.15), 0.4))


@cue("hit")
def gacha_thunk(rng):
    return mix(0.4, (0, glide(slide(170, 82, 0.2, 0.5)) * np.exp(-clock(0.2) / 0.045), 0.6), (0, body(rng, 440), 0.7), (0, tick(rng, 1300, 0.02), 0.8),
               (0.05, modes(520, [1, 1.6], [1, 0.4], [0.03, 0.02], 0.2, rng), 0.25))


@cue("reward")
def garden_tally(rng): return phrase(kalimba, [72], 0, 0.8, seconds=0.7)


@cue("reward")
def garden_tally_land(rng): return room(mix(1.0, (0, phrase(kalimba, [(72, 79, 84)], 0, 0.75), 0.9), (0, poke(rng), 0.2)), 0.6, 0.2)


@cue("reward")
def garden_ripen_gold(rng): return room(phrase(celesta, [84, 88, 91], 0.07, 0.6, seconds=1.1), 0.8, 0.3)


@cue("reward")
def sugar_zone(rng): return room(phrase(celesta, [84, 91], 0.07, 0.6, seconds=0.9), 0.8, 0.25)


@cue("reward")
def frost_zone(rng):
    return room(mix(0.9, (0, crumbs(rng, 0.3, 300, 5200), 0.5), (0, phrase(celesta, [81, 88], 0.07, 0.6), 0.7)), 0.9, 0.3)


def fizz(rng, base):
    """A bubble rises and bursts, with a few small ones after it."""
    def bubble(u):
        f = rng.uniform(1400, 3600)
        return drop(rng, f, f * 1.4, 0.012) * rng.uniform(0.3, 1)
    return mix(0.15, (0, drop(rng, base, base * 1.9, 0.035), 0.7), (0.008, grains(0.1, 260, bubble, rng, lambda u: 1 - u), 0.6))


numbered("jam", "fizz", 6, lambda rng, i: fizz(rng, (500, 640, 430, 570, 720, 470)[i]))


def relic(name, notes, instrument, shine):
    @cue("event", name)
    def make(rng):
        return room(mix(0.9 + 0.11 * len(notes) + shine, (0, phrase(instrument, notes, 0.075, 0.75, 1.2), 0.9),
                        (0.075 * len(notes), phrase(celesta, [96, 91, 100, 96][:int(shine * 3)], 0.08, 0.4) if shine else np.zeros(9), 0.2)),
                    0.6 + shine * 0.7, 0.2 + 0.05 * shine)


relic("relic_0", [72, 79], marimba, 0)
relic("relic_1", [72, 76, 79], kalimba, 0)
relic("relic_2", [67, 72, 76, 84], kalimba, 0.4)
relic("relic_3", [60, 67, 72, 76, 79, 86], harp, 0.8)
relic("relic_4", [48, 55, 60, 64, 67, 72, 76, 79, (84, 88)], harp, 1.4)


@cue("prize")
def boon_pick(rng): return mix(0.6, (0, whoosh(rng, 1600, 2800, 1400, 0.1), 0.4), (0.01, phrase(marimba, [72], 0, 0.85), 0.8), (0.03, phrase(celesta, [96], 0, 0.7), 0.6))


@cue("prize")
def boon_land_0(rng): return mix(0.6, (0, poke(rng), 0.4), (0, phrase(marimba, [(67, 79)], 0, 0.7)), (0.01, phrase(celesta, [98], 0, 0.8), 0.5))


@cue("prize")
def boon_land_1(rng): return room(mix(0.9, (0, poke(rng), 0.5), (0, phrase(marimba, [(67, 74)], 0, 0.8)), (0.03, phrase(celesta, [98, 103], 0.06, 0.8), 0.5)), 0.6, 0.2)


@cue("prize")
def boon_land_2(rng):
    return room(mix(1.6, (0, glide(slide(150, 65, 0.3, 0.5)) * np.exp(-clock(0.3) / 0.09), 0.7),
                    (0, phrase(harp, [55, 62, 67, 74, 79, 86], 0.03, 0.8, 1.2), 0.8), (0.05, phrase(celesta, [98, 103, 105], 0.07, 0.8), 0.5)), 0.9, 0.25)


# The hamster, and the toys of the void ---------------------------------------------------------------

@cue("touch")
def hamster_lift(rng): return mix(0.3, (0, drop(rng, 420, 900, 0.14), 0.8), (0.02, whoosh(rng, 700, 1500, 1000, 0.12), 0.3))


@cue("touch")
def hamster_release(rng): return mix(0.3, (0, drop(rng, 880, 420, 0.16), 0.8))


@cue("touch")
def hamster_land(rng): return mix(0.25, (0, low(poke(rng), 700), 1), (0.01, drop(rng, 300, 420, 0.05), 0.4))


@cue("paw")
def hamster_step(rng):
    """Two paws, one right behind the other, on wood. At times nothing else is heard."""
    def paw(f):
        return mix(0.08, (0, modes(f, [1, 1.58, 2.3], [1, 0.7, 0.4], [0.016, 0.012, 0.009], 0.08, rng), 0.8), (0, tick(rng, 1900, 0.03), 1.2))
    return soft(mix(0.13, (0, paw(560), 1), (0.045, paw(640), 0.9)), 2)


@cue("event")
def rift_open(rng):
    tear = sweep(noise(0.9, rng), slide(300, 2400, 0.9), 2.5) * swell(0.9, 0.6)
    return room(mix(1.6, (0, tear, 0.7), (0.45, phrase(celesta, [74, 81, 88], 0.1, 0.5), 0.6), (0.5, phrase(harp, [(50, 57)], 0, 0.6, 1), 0.5)), 1.2, 0.35)


@cue("event")
def rift_click(rng): return room(mix(0.8, (0, drop(rng, 900, 250, 0.12), 0.7), (0.02, phrase(kalimba, [(74, 81)], 0, 0.8), 0.8)), 0.8, 0.3)


@cue("event")
def toy_fork_fall(rng): return glide(slide(1400, 320, 0.8, 1.4)) * swell(0.8, 0.6) * 0.5 + whoosh(rng, 500, 900, 2200, 0.8) * 0.6


@cue("big")
def toy_fork_hit(rng):
    prongs = modes(392, [1, 2.0, 2.99, 4.4], [1, 0.5, 0.35, 0.2], [0.5, 0.35, 0.2, 0.1], 1.6, rng)
    return room(mix(1.6, (0, glide(slide(120, 38, 0.6, 0.4)) * np.exp(-clock(0.6) / 0.16), 0.8), (0, body(rng), 1.0), (0, prongs, 0.22), (0.01, crumbs(rng, 0.4, 300, 1500), 0.6)), 0.7, 0.15)


@cue("event")
def toy_grab_start(rng): return mix(0.6, (0, whoosh(rng, 300, 900, 500, 0.5), 0.9), (0.08, drop(rng, 180, 300, 0.25), 0.5))


@cue("reward")
def toy_grab(rng): return mix(0.16, (0, drop(rng, 300, 620, 0.06), 0.9), (0.004, tick(rng, 2400), 0.3))


@cue("reward")
def toy_release(rng): return mix(0.45, (0, whoosh(rng, 1400, 900, 400, 0.25), 0.8), (0, drop(rng, 620, 260, 0.14), 0.5))


@cue("big")
def toy_slam(rng): return mix(0.7, (0, glide(slide(140, 45, 0.5, 0.4)) * np.exp(-clock(0.5) / 0.12), 0.8), (0, body(rng), 1.0), (0, low(noise(0.1, rng), 1500) * np.exp(-clock(0.1) / 0.02), 0.8), (0.01, crumbs(rng, 0.2, 400, 2600), 0.4))


@cue("event")
def toy_magnet(rng):
    t = clock(0.7)
    hum = glide(110 * (1 + 0.5 * t / 0.7)) + 0.5 * glide(220 * (1 + 0.5 * t / 0.7)) + 0.3 * glide(331 * (1 + 0.5 * t / 0.7))
    return mix(0.9, (0, tick(rng, 1500, 0.02), 0.7), (0, hum * swell(0.7, 0.12) * (0.7 + 0.3 * np.sin(TAU * 14 * t)), 0.45), (0.05, phrase(kalimba, [69], 0, 0.5), 0.4))


@cue("event")
def toy_magnet_end(rng): return glide(slide(760, 300, 0.5)) * swell(0.5, 0.06) * 0.7


# The basket game in the last story picture ------------------------------------------------------------

@cue("touch")
def basket_alert(rng): return phrase(marimba, [79, 86], 0.06, 0.8, seconds=0.4)


@cue("heap")
def basket_pop(rng): return soft(mix(0.25, (0, drop(rng, 420, 980, 0.09), 1.2), (0, body(rng, 520), 0.5), (0, crumbs(rng, 0.12, 500, 2200), 0.6)), 1.5)


@cue("basket")
def basket_jump(rng): return mix(0.22, (0, drop(rng, 320, 760, 0.2), 0.8), (0, whoosh(rng, 1300, 2900, 1900, 0.2), 1.4))


@cue("heap")
def basket_knock(rng): return soft(mix(0.2, (0, modes(660, [1, 1.6, 2.7], [1, 0.4, 0.2], [0.04, 0.03, 0.02], 0.2, rng)), (0, tick(rng, 2600, 0.02), 0.8)), 1.5)


@cue("basket")
def basket_land(rng): return mix(0.35, (0, crumbs(rng, 0.14, 500, 2400), 1.2), (0, low(poke(rng), 600), 0.7), (0, tick(rng, 2600, 0.06), 0.8))


@cue("touch")
def basket_catch(rng): return mix(0.35, (0, low(poke(rng), 900), 0.6), (0, phrase(marimba, [72], 0, 0.7), 0.8))


@cue("touch")
def basket_sign(rng): return mix(0.6, (0, modes(300, [1, 1.7], [1, 0.4], [0.04, 0.02], 0.2, rng), 0.8), (0.07, phrase(marimba, [67, 74], 0.08, 0.6), 0.7))


def wicker(rng, seconds, f, turns):
    """A basket that is too full creaks."""
    pitch = f * (1 + 0.12 * np.sin(TAU * turns * clock(seconds)))
    creak = sum(glide(pitch * k, k) / k ** 0.7 for k in range(1, 7)) * (0.55 + 0.45 * np.sin(TAU * 46 * clock(seconds)))
    return soft(mix(seconds, (0, creak * swell(seconds, seconds * 0.25, 1), 0.5), (0, crumbs(rng, seconds, 240, 2400, fall=0.5), 0.8)), 1.5)


@cue("basket")
def basket_wobble(rng): return wicker(rng, 0.18, 430, 9)


@cue("basket")
def basket_wobble_start(rng): return wicker(rng, 0.4, 480, 7)


@cue("hit")
def basket_topple(rng): return mix(0.9, *[(0.5 * (i / 12) ** 1.3, poke(rng), rng.uniform(0.5, 1)) for i in range(13)], (0, whoosh(rng, 900, 500, 300, 0.5), 0.4))


@cue("hit")
def basket_scatter(rng):
    """A fruit bounces off the others."""
    return soft(mix(0.2, (0, drop(rng, 760, 430, 0.07), 0.9), (0, modes(620, [1, 1.6], [1, 0.5], [0.03, 0.02], 0.16, rng), 0.5), (0, tick(rng, 2600, 0.08), 2.6)), 1.5)


@cue("basket")
def basket_bury(rng): return mix(0.5, (0, low(poke(rng), 600), 1), (0.02, crumbs(rng, 0.3, 350, 1300), 0.7))
