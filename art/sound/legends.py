"""The layers of the six legendary boons and the slam of the crepe tower."""
import numpy as np
from ceremonies import boom, riser
from cues import cue, numbered, phrase, whoosh
from instruments import celesta, harp, kalimba, marimba, reed
from landings import body, crumbs, drop, poke, tick
from tone import (TAU, band, clock, glide, grains, high, low, mix, modes, noise, room, slide, soft, swell)

BOON, SLAM = "V17/", "V19/slam_"


# Frenzy: two heartbeats, then the field sees red ------------------------------------------------------------

def heart(rng, f, weight):
    return mix(0.5, (0, glide(slide(f, f * 0.55, 0.3, 0.5)) * np.exp(-clock(0.3) / 0.08), weight * 0.7), (0, body(rng, f * 3.4), weight * 0.8))


cue("hit", BOON + "frenzy_beat")(lambda rng: heart(rng, 92, 1))
cue("big", BOON + "frenzy_beat2")(lambda rng: heart(rng, 104, 1.2))
cue("event", BOON + "frenzy_tail")(lambda rng: room(mix(1.0, (0, whoosh(rng, 900, 500, 160, 0.9), 0.8), (0, phrase(harp, [(45, 57)], 0, 0.5, 0.6), 0.4)), 0.8, 0.2))


@cue("event", BOON + "frenzy_rage")
def rage(rng):
    t = clock(0.8)
    growl = soft(sum(glide(np.full(len(t), f) * (1 + 0.03 * np.sin(TAU * 23 * t))) for f in (110, 165, 220)), 1.6)
    return mix(0.9, (0, low(growl, 1300) * swell(0.8, 0.1), 0.5), (0, whoosh(rng, 300, 1400, 500, 0.8), 0.8))


# The giant: it grows in three steps and comes down 0.33 s into its sound ---------------------------------------

cue("event", BOON + "giant_riser")(lambda rng: mix(0.95, (0, riser(0.9, 98, 392, 1.4), 0.6), (0, whoosh(rng, 300, 700, 1600, 0.9), 0.5)))
cue("reward", BOON + "giant_ping")(lambda rng: phrase(celesta, [72], 0, 0.7, seconds=0.6))
numbered("event", BOON + "giant_grow", 3, lambda rng, i: mix(0.6, (0, drop(rng, 150 + 50 * i, 320 + 90 * i, 0.18), 0.9), (0, phrase(marimba, [(60, 67, 72)[i]], 0, 0.8), 0.7)))


@cue("big", BOON + "giant_slam")
def giant_slam(rng):
    fall = glide(slide(900, 160, 0.33, 1.5)) * (clock(0.33) / 0.33) ** 1.5
    return room(mix(2.2, (0, fall, 0.2), (0, whoosh(rng, 400, 1800, 900, 0.33), 0.4), (0.326, boom(rng, 135, 1.4, 1.4), 1.2),
                    (0.33, crumbs(rng, 0.9, 220, 1200), 0.8), (0.335, phrase(harp, [(36, 48, 55, 60)], 0, 0.8, 1), 0.35)), 1.0, 0.2)


# Jackpot: tickets burst from the card and land one by one ---------------------------------------------------------

@cue("event", BOON + "jackpot_burst")
def jackpot_burst(rng):
    paper = grains(0.7, 90, lambda u: band(noise(0.03, rng), rng.uniform(1500, 4200), 1.5) * swell(0.03, 0.006) * rng.uniform(0.2, 1), rng, lambda u: 1 - u)
    return mix(1.3, (0, drop(rng, 260, 760, 0.09), 0.8), (0, paper, 0.7), (0.02, phrase(kalimba, [72, 76, 79, 84, 88], 0.045, 0.8), 0.7))


cue("reward", BOON + "jackpot_arrive")(lambda rng: mix(0.6, (0, tick(rng, 2000), 0.5), (0, phrase(kalimba, [72], 0, 0.75), 0.9)))
cue("event", BOON + "jackpot_end")(lambda rng: room(mix(1.8, (0, phrase(harp, [60, 64, 67, 72, 76, 79, 84], 0.04, 0.8, 1), 0.8), (0.28, phrase(celesta, [88, 91, 96], 0.07, 0.6), 0.4)), 0.9, 0.25))


# Legion: a horn calls, cutlery rains in three waves -----------------------------------------------------------------

@cue("event", BOON + "legion_call")
def legion_call(rng): return room(mix(1.3, (0, phrase(reed, [60, 67], 0.13, 0.9, 0.14), 0.7), (0.26, phrase(reed, [(64, 72)], 0, 0.9, 0.6), 0.7)), 1.0, 0.25)


@cue("event", BOON + "legion_shower")
def legion_shower(rng):
    return mix(2.3, (0, grains(2.2, 34, lambda u: modes(rng.uniform(1500, 3600), [1, 2.7], [1, 0.3], [0.04, 0.02], 0.3, rng) * rng.uniform(0.1, 0.7), rng, lambda u: np.sin(np.pi * u)), 0.6),
               (0, whoosh(rng, 500, 1500, 700, 2.2), 0.4))


numbered("big", BOON + "legion_drum", 3, lambda rng, i: mix(0.9, (0, glide(slide(150 + 15 * i, 62 + 6 * i, 0.7, 0.4)) * np.exp(-clock(0.7) / 0.15), 0.8), (0, body(rng, 350 + 45 * i), 0.9), (0, low(noise(0.08, rng), 1200) * np.exp(-clock(0.08) / 0.02), 0.6)))
cue("hit", BOON + "legion_land")(lambda rng: mix(0.8, *[(rng.uniform(0, 0.16), poke(rng), rng.uniform(0.5, 1)) for _ in range(7)], (0, crumbs(rng, 0.25, 300, 2600), 0.5)))
cue("event", BOON + "legion_end")(lambda rng: room(mix(1.4, (0, phrase(harp, [(48, 60, 67, 72, 76)], 0, 0.9, 0.8), 0.8), (0, phrase(reed, [(60, 67, 76)], 0, 0.8, 0.5), 0.4)), 0.9, 0.2))


# Portal: a key flies, sticks, turns (its click 0.08 s into the sound) and opens -------------------------------------------

cue("event", BOON + "portal_fly")(lambda rng: mix(0.85, (0, whoosh(rng, 600, 2600, 1300, 0.8), 0.8), (0.05, phrase(celesta, [79, 84, 88, 91], 0.12, 0.5), 0.3)))
cue("hit", BOON + "portal_stick")(lambda rng: mix(0.5, (0, poke(rng), 1), (0, modes(880, [1, 2.76], [1, 0.4], [0.08, 0.03], 0.4, rng), 0.3)))
cue("event", BOON + "portal_click")(lambda rng: mix(0.4, (0, tick(rng, 1100, 0.014), 0.35), (0.035, tick(rng, 1300, 0.014), 0.35), (0.076, mix(0.3, (0, tick(rng, 1900, 0.02), 1), (0, modes(640, [1, 1.6], [1, 0.5], [0.03, 0.02], 0.2, rng), 0.8)), 1.2)))
cue("event", BOON + "portal_open")(lambda rng: room(mix(1.5, (0, whoosh(rng, 300, 1500, 2600, 0.7), 0.7), (0.03, phrase(harp, [53, 60, 64, 69, 72, 76], 0.05, 0.8, 1), 0.8)), 1.2, 0.3))


# Thunder: a god clears its throat, four strikes ------------------------------------------------------------------------------

def rumble(rng, seconds):
    return low(noise(seconds, rng), 140, 0.9) * (0.6 + 0.4 * low(noise(seconds, rng), 9) * 8) * np.exp(-clock(seconds) / (seconds / 3))


def strike(rng, f):
    crack = high(noise(0.25, rng), 900) * np.exp(-clock(0.25) / 0.03)
    return mix(1.0, (0, crack, 0.9), (0.004, boom(rng, f, 0.8, 1), 0.9), (0.02, crumbs(rng, 0.35, 300, 2400), 0.6))


cue("event", BOON + "thunder_god")(lambda rng: room(mix(1.0, (0, riser(0.5, 73, 147, 1.2), 0.5), (0, phrase(harp, [(38, 50, 57)], 0, 0.8, 0.8), 0.6)), 1.2, 0.3))
cue("big", BOON + "thunder_crack1")(lambda rng: strike(rng, 150))
cue("event", BOON + "thunder_rumble")(lambda rng: rumble(rng, 2.2))
cue("big", BOON + "thunder_strike")(lambda rng: strike(rng, 130))
numbered("reward", BOON + "thunder_spark", 4, lambda rng, i: high(grains(0.4, 260, lambda u: noise(0.004, rng) * rng.uniform(0.1, 1), rng, lambda u: (1 - u) ** 1.5), 1800 + 400 * i))


# The crepe tower: slabs land, a cherry, a breath, and all of it hits the bar ------------------------------------------------------

def flop(rng, f):
    cloth = low(noise(0.11, rng), 2100) * np.exp(-clock(0.11) / 0.02)
    return mix(0.3, (0, glide(slide(f, f * 0.55, 0.16, 0.5)) * np.exp(-clock(0.16) / 0.035), 0.7), (0, body(rng, f * 2), 0.5), (0, cloth, 0.6))


# Some twenty sheets land and peel within a second each.
numbered("volley", SLAM + "land", 3, lambda rng, i: flop(rng, 190 + 22 * i))
numbered("volley", SLAM + "peel", 8, lambda rng, i: mix(0.55, (0, flop(rng, 200 + 10 * i), 1), (0, phrase(marimba, [(60, 62, 64, 67, 69, 72, 74, 76)[i]], 0, 0.85), 0.55)))
cue("launch", SLAM + "swish")(lambda rng: whoosh(rng, 900, 2400, 1500, 0.1))
cue("reward", SLAM + "ding")(lambda rng: phrase(celesta, [(84, 88)], 0, 0.9, seconds=0.9))
cue("reward", SLAM + "twinkle")(lambda rng: phrase(celesta, [91, 96, 100], 0.05, 0.6, seconds=0.7))
cue("event", SLAM + "squash")(lambda rng: mix(0.2, (0, glide(slide(520, 300, 0.13)) * swell(0.13, 0.05), 0.8), (0, whoosh(rng, 500, 800, 400, 0.13), 0.6)))
cue("event", SLAM + "launch")(lambda rng: mix(0.4, (0, drop(rng, 200, 760, 0.16), 0.9), (0, whoosh(rng, 600, 2800, 1600, 0.26), 0.9)))
cue("big", SLAM + "impact")(lambda rng: room(mix(1.1, (0, boom(rng, 130, 0.8, 1.2), 1), (0, whoosh(rng, 2200, 900, 300, 0.4), 0.8), (0, phrase(marimba, [(48, 60, 64)], 0, 0.9), 0.4)), 0.6, 0.12))
cue("reward", SLAM + "berry")(lambda rng: mix(0.5, (0, drop(rng, 520, 1100, 0.09), 0.8), (0.03, glide(slide(600, 1300, 0.3)) * swell(0.3, 0.05), 0.25)))
cue("event", SLAM + "break")(lambda rng: mix(0.6, (0, crumbs(rng, 0.3, 500, 2600), 0.9), (0, poke(rng), 1), (0, phrase(kalimba, [(72, 79)], 0, 0.8), 0.5)))
cue("big", SLAM + "final")(lambda rng: room(mix(1.8, (0, boom(rng, 140, 0.9, 1.1), 1), (0.01, phrase(harp, [48, 55, 60, 64, 67, 72, 76, 84], 0.02, 0.9, 1), 0.5)), 0.9, 0.2))
cue("reward", SLAM + "flutter")(lambda rng: mix(1.0, (0, grains(0.9, 26, lambda u: low(noise(0.07, rng), 2600) * swell(0.07, 0.02) * rng.uniform(0.3, 1), rng, lambda u: 1 - u * 0.8), 0.9)))
