"""The band: every instrument plays one note and gives back a mono sound.

An instrument takes the MIDI note, how long it is held in seconds, how hard it is
played (0 to 1) and a generator for the small differences between two strokes.
"""
import numpy as np
from tone import (RATE, TAU, attack, band, clock, count, glide, high, hz, low, mix, modes, noise, slide)


def partials(f, levels, decays, seconds, stretch=0.0, phase=0.0, hold=None, damp=0.08):
    """Harmonics that die each at its own pace; after `hold` seconds a hand damps them."""
    t = clock(seconds)
    out = np.zeros(len(t))
    for k, (level, decay) in enumerate(zip(levels, decays), 1):
        g = f * k * np.sqrt(1 + stretch * k * k)
        if g > 15000 or level < 1e-4:
            continue
        n = min(len(t), count(decay * 8))
        out[:n] += level * np.sin(TAU * g * t[:n] + phase * k) * np.exp(-t[:n] / decay)
    if hold is not None:
        out *= np.exp(-np.maximum(t - hold, 0) / damp)
    return out


# Plucked and struck -----------------------------------------------------------------------

def marimba(note, held, force, rng):
    f = hz(note)
    long = 0.75 * (220 / f) ** 0.55
    wood = modes(f, [1, 3.93, 9.6], [1, 0.34 * force, 0.16 * force], [long, long * 0.25, 0.035], long * 5 + 0.1, rng, 0.02)
    mallet = low(noise(0.03, rng), 1200 + 2200 * force) * np.exp(-clock(0.03) / 0.005)
    return attack(mix(long * 5 + 0.1, (0, wood), (0, mallet, 0.35)), 0.0015) * force


def kalimba(note, held, force, rng):
    f = hz(note)
    long = 0.9 * (300 / f) ** 0.4
    tine = modes(f, [1, 2.0, 5.42, 8.1], [1, 0.10, 0.13 * force, 0.04], [long, long * 0.4, 0.06, 0.03], long * 4.5, rng, 0.02)
    thumb = band(noise(0.02, rng), 1800, 1.5) * np.exp(-clock(0.02) / 0.004)
    return attack(mix(long * 4.5, (0, tine), (0, thumb, 0.25 * force)), 0.001) * force


def nylon(note, held, force, rng):
    """A soft guitar: the finger near the rosette, a wooden body under it."""
    f = hz(note)
    k = np.arange(1, 22)
    where = rng.uniform(0.17, 0.22)
    levels = np.abs(np.sin(np.pi * k * where)) / k ** (1.85 - 0.55 * force)
    decays = 1.5 * (196 / f) ** 0.45 / (1 + 0.13 * (k - 1) ** 1.3)
    seconds = min(held + 0.5, decays[0] * 5)
    string = partials(f * 2 ** (rng.uniform(-0.025, 0.025) / 12), levels * 1.7, decays, seconds, 4e-5, rng.uniform(0, 0.3), held)
    body = modes(104, [1, 1.95, 2.7], [1, 0.6, 0.3], [0.05, 0.035, 0.02], 0.2)
    nail = band(noise(0.012, rng), 2600, 0.8) * np.exp(-clock(0.012) / 0.002)
    return attack(mix(seconds, (0, string), (0, body, 0.10 * force), (0, nail, 0.10 * force)), 0.002) * force


def harp(note, held, force, rng):
    f = hz(note)
    k = np.arange(1, 14)
    levels = np.abs(np.sin(np.pi * k * 0.31)) / k ** 2.1
    decays = 2.1 * (262 / f) ** 0.5 / (1 + 0.3 * (k - 1) ** 1.3)
    return attack(partials(f, levels * 1.6, decays, min(held + 1.2, decays[0] * 5), 2e-5, 0.2, held, 0.25), 0.003) * force


def celesta(note, held, force, rng):
    f = hz(note)
    long = 0.95 * (600 / f) ** 0.5
    return attack(modes(f, [1, 2.0, 4.02, 6.9], [1, 0.12, 0.2 * force, 0.04], [long, long * 0.5, 0.12, 0.03], long * 5, rng, 0.01), 0.0015) * force


def pizzicato(note, held, force, rng):
    f = hz(note)
    k = np.arange(1, 16)
    levels = 1 / k ** 1.7
    decays = 0.24 * (262 / f) ** 0.4 / (1 + 0.25 * (k - 1))
    string = partials(f, levels, decays, 0.9, 0, 0.4) + 0.6 * partials(f * 1.004, levels, decays, 0.9, 0, 0.9)
    return attack(low(string, 3200), 0.002) * force * 0.75


def piano(note, held, force, rng):
    """A felted upright: few overtones, two strings for each key, a soft hammer."""
    f = hz(note)
    k = np.arange(1, 16)
    levels = np.exp(-(k - 1) * (0.95 - 0.35 * force)) * np.where(k % 7 == 0, 0.2, 1)
    decays = 2.6 * (196 / f) ** 0.5 / (1 + 0.35 * (k - 1))
    seconds = min(held + 0.6, 7)
    strings = sum(partials(f * 2 ** (cents / 1200), levels, decays, seconds, 3e-4, phase, held, 0.12)
                  for cents, phase in ((-1.1, 0.0), (1.3, 0.5)))
    felt = low(noise(0.05, rng), 420) * np.exp(-clock(0.05) / 0.012)
    return attack(mix(seconds, (0, strings, 0.55), (0, felt, 0.5 * force)), 0.004) * force


def rhodes(note, held, force, rng):
    """An electric piano: a bell that turns into a round tone."""
    f = hz(note)
    seconds = min(held + 0.35, 6)
    t = clock(seconds)
    long = 1.9 * (262 / f) ** 0.35
    round_ = np.sin(TAU * f * t + (0.25 + 0.75 * force) * np.exp(-t / (long * 0.35)) * np.sin(TAU * f * t))
    bell = np.sin(TAU * f * 4.0 * t + 1.2 * np.exp(-t / 0.05) * np.sin(TAU * f * 7 * t)) * np.exp(-t / 0.11)
    tone = (round_ * np.exp(-t / long) + 0.13 * force * bell) * np.exp(-np.maximum(t - held, 0) / 0.09)
    return attack(tone, 0.003) * force * 0.8


# Bowed and blown --------------------------------------------------------------------------

def pad(note, held, force, rng):
    """Slow, soft strings far behind the rest."""
    f = hz(note)
    seconds = held + 1.6
    t = clock(seconds)
    out = np.zeros(len(t))
    for cents in (-7, -2, 3, 8):
        g = f * 2 ** (cents / 1200)
        start = rng.uniform(0, TAU)
        for k in range(1, 7):
            out += np.sin(TAU * g * k * t + start * k) / k ** 2.1
    rise = min(0.9, held * 0.5)
    shape = np.clip(t / rise, 0, 1) ** 1.5 * np.clip((seconds - t) / 1.5, 0, 1) ** 1.5
    return out * shape * force * 0.2


def strings(note, held, force, rng):
    f = hz(note)
    seconds = held + 0.7
    t = clock(seconds)
    out = np.zeros(len(t))
    for cents in (-9, -4, 0, 5, 10):
        speed = rng.uniform(4.8, 5.8)
        shake = 0.0028 * np.clip((t - 0.25) / 0.5, 0, 1) * np.sin(TAU * speed * t + rng.uniform(0, 6))
        phase = TAU * np.cumsum(f * 2 ** (cents / 1200) * (1 + shake)) / RATE + rng.uniform(0, TAU)
        for k in range(1, 11):
            if f * k < 7000:
                out += np.sin(phase * k) / k ** 1.65
    rise = min(0.28, held * 0.4)
    shape = np.clip(t / rise, 0, 1) ** 1.3 * np.clip((seconds - t) / 0.65, 0, 1) ** 1.6
    return out * shape * force * 0.17


def ocarina(note, held, force, rng):
    """A round clay flute; the breath is heard a little."""
    f = hz(note)
    seconds = held + 0.12
    t = clock(seconds)
    shake = 0.0045 * np.clip((t - 0.22) / 0.35, 0, 1) * np.sin(TAU * 5.1 * t)
    scoop = -0.018 * np.exp(-t / 0.025)
    phase = TAU * np.cumsum(f * (1 + shake + scoop)) / RATE
    tone = np.sin(phase) + 0.13 * np.sin(2 * phase) + 0.06 * np.sin(3 * phase)
    breath = band(noise(seconds, rng), f * 2, 3) * (0.05 + 0.25 * np.exp(-t / 0.03))
    shape = np.clip(t / 0.04, 0, 1) * np.clip((seconds - t) / 0.1, 0, 1) * (0.82 + 0.18 * np.exp(-t / 0.3))
    return (tone + breath[:len(t)]) * shape * force * 0.6


def reed(note, held, force, rng):
    """A small accordion: two reeds that beat against each other."""
    f = hz(note)
    seconds = held + 0.09
    t = clock(seconds)
    out = np.zeros(len(t))
    for cents in (-5, 6):
        for k in range(1, 12):
            if f * k < 6500:
                out += np.sin(TAU * f * 2 ** (cents / 1200) * k * t + k) / k ** 1.6 * (1.0 if k % 2 else 0.6)
    shape = np.clip(t / 0.045, 0, 1) * np.clip((seconds - t) / 0.085, 0, 1)
    return out * shape * force * 0.22


# Below ------------------------------------------------------------------------------------

def upright(note, held, force, rng):
    """A double bass, plucked with the side of the finger."""
    f = hz(note)
    k = np.arange(1, 12)
    levels = np.exp(-(k - 1) * 0.72) * np.where(k == 2, 1.25, 1)
    decays = 1.1 * (55 / f) ** 0.3 / (1 + 0.4 * (k - 1))
    seconds = min(held + 0.25, 3.5)
    string = partials(f, levels, decays, seconds, 1e-4, 0.3, held, 0.05)
    finger = low(noise(0.03, rng), 700) * np.exp(-clock(0.03) / 0.007)
    return attack(mix(seconds, (0, string), (0, finger, 0.35)), 0.005) * force


def tuba(note, held, force, rng):
    f = hz(note)
    seconds = held + 0.08
    t = clock(seconds)
    bright = 1 + 0.8 * np.exp(-t / 0.06)
    tone = np.sin(TAU * f * t + 0.55 * bright * np.sin(TAU * f * t) * force) + 0.25 * np.sin(TAU * 2 * f * t)
    return tone * np.clip(t / 0.02, 0, 1) * np.clip((seconds - t) / 0.07, 0, 1) * np.exp(-t / 1.2) * force * 0.8


# Percussion: the note chooses nothing --------------------------------------------------------

def kick(note, held, force, rng):
    t = clock(0.32)
    return attack(glide(46 + 74 * np.exp(-t / 0.028)) * np.exp(-t / 0.1), 0.002) * force


def brush(note, held, force, rng):
    """A wire brush that strokes the skin and lifts."""
    seconds = 0.24
    t = clock(seconds)
    wire = low(high(noise(seconds, rng), 1400), 7000)
    return wire * np.clip(t / 0.03, 0, 1) * np.exp(-t / 0.055) * force * 1.3


def tap(note, held, force, rng):
    """The brush falls on the skin."""
    skin = glide(slide(230, 175, 0.12)) * np.exp(-clock(0.12) / 0.03)
    wire = low(high(noise(0.16, rng), 1100), 6500) * np.exp(-clock(0.16) / 0.035)
    return attack(mix(0.17, (0, skin, 0.5), (0, wire, 1.1)), 0.001) * force


def hat(note, held, force, rng):
    return attack(high(noise(0.06, rng), 7500) * np.exp(-clock(0.06) / 0.013), 0.001) * force


def shaker(note, held, force, rng):
    t = clock(0.11)
    return low(high(noise(0.11, rng), 5200), 10500) * np.clip(t / 0.022, 0, 1) ** 2 * np.exp(-t / 0.028) * force


def wood(note, held, force, rng):
    return attack(modes(880, [1, 1.52, 2.6], [1, 0.4, 0.15], [0.028, 0.016, 0.008], 0.16, rng, 0.1), 0.001) * force


def snap(note, held, force, rng):
    burst = band(noise(0.12, rng), 2100, 1.3) * np.exp(-clock(0.12) / 0.018)
    return mix(0.14, (0, burst, 0.4), (0.011, burst, 1.0)) * force


def clap(note, held, force, rng):
    burst = band(noise(0.18, rng), 1300, 0.9) * np.exp(-clock(0.18) / 0.03)
    return mix(0.22, (0, burst, 0.4), (0.009, burst, 0.5), (0.02, burst, 1.0)) * force


def tambourine(note, held, force, rng):
    jingle = modes(6200, [1, 1.13, 1.31, 1.52, 1.77], [1, 0.9, 0.8, 0.6, 0.4], [0.05, 0.04, 0.045, 0.03, 0.025], 0.25, rng, 0.3)
    return mix(0.26, (0, jingle, 0.25), (0.004, hat(note, held, 1, rng), 0.7)) * force
