"""From written music to a loop.

A track is bars of chords and a few parts that play over them. All of it is laid on a
circle: a tail that rings past the last bar is heard in the first one, and the room
answers around the circle too, so the loop has no seam by construction.

Melodies are written as  e5/1.5 g5/.5 r/2 | ...  with lengths in beats; a bar that doesn't
add up is refused.
"""
import re
import numpy as np
import master
from tone import RATE, biquad, count, random, release

DRUM = 0                          # the note of what has no pitch
STEPS = dict(c=0, d=2, e=4, f=5, g=7, a=9, b=11)
QUALITIES = {                     # the colour tones above the root, lowest first
    "": (0, 4, 7), "6": (0, 4, 7, 9), "maj7": (0, 4, 7, 11), "maj9": (0, 4, 7, 11, 14),
    "m": (0, 3, 7), "m7": (0, 3, 7, 10), "m9": (0, 3, 7, 10, 14), "m11": (0, 3, 10, 14, 17),
    "7": (0, 4, 7, 10), "9": (0, 4, 7, 10, 14), "13": (0, 4, 10, 14, 21), "sus": (0, 5, 7, 10), "9sus": (0, 5, 10, 14),
    "add9": (0, 4, 7, 14), "69": (0, 4, 7, 9, 14), "dim7": (0, 3, 6, 9), "m7b5": (0, 3, 6, 10), "m6": (0, 3, 7, 9),
    "7b9": (0, 4, 7, 10, 13), "lyd": (0, 4, 7, 11, 18),
}


def pitch(name):
    """c4 is 60; fs4 and ef4 are its sharp and flat neighbours."""
    letter, sign, octave = re.fullmatch(r"([a-g])(s|f|)(\d)", name).groups()
    return 12 * (int(octave) + 1) + STEPS[letter] + (sign == "s") - (sign == "f")


class Chord:
    def __init__(self, text):
        body, _, bass = text.partition("/")
        letter, sign, quality = re.fullmatch(r"([A-G])(#|b|)(.*)", body).groups()
        self.name = text
        self.root = (STEPS[letter.lower()] + (sign == "#") - (sign == "b")) % 12
        self.tones = [(self.root + step) % 12 for step in QUALITIES[quality]]
        self.bass = STEPS[bass[0].lower()] if bass else self.root
        self.fifth = (self.root + (6 if "b5" in quality or "dim" in quality else 7)) % 12

    def voicing(self, centre, size, last=None):
        """Close to the last voicing, without the root where the bass has it."""
        tones = self.tones[1:] if len(self.tones) > size else self.tones
        tones = tones[:size]
        best = None
        for turn in range(len(tones)):
            for shift in (-12, 0, 12):
                order = tones[turn:] + tones[:turn]
                notes, floor = [], centre - 7 + shift
                for tone in order:
                    floor += (tone - floor) % 12
                    notes.append(floor)
                    floor += 1
                target = last if last and len(last) == len(notes) else [centre - 4 + 4 * i for i in range(len(notes))]
                far = sum(abs(a - b) for a, b in zip(notes, target)) + 0.7 * abs(np.mean(notes) - centre) * len(notes)
                far += sum(25 for i, a in enumerate(notes) for b in notes[i:] if b - a in (1, 13))
                far += sum(5 for a, b in zip(notes, notes[1:]) if b - a == 2 and a < 53)
                if best is None or far < best[0]:
                    best = (far, notes)
        return best[1]


def changes(text, beats=4):
    """'Cmaj9 | F G': the chords of a bar share it equally; [(beat, length, Chord)]."""
    out = []
    for i, bar in enumerate(bars(text)):
        names = bar.split()
        share = beats / len(names)
        out += [(i * beats + j * share, share, Chord(name)) for j, name in enumerate(names)]
    return out


def bars(text):
    return [bar.strip() for bar in text.replace("\n", "|").split("|") if bar.strip()]


def melody(text, beats=4):
    """[(beat, length, note)]; notes joined by + sound together."""
    out = []
    for i, bar in enumerate(bars(text)):
        at = 0.0
        for word in bar.split():
            name, _, length = word.partition("/")
            length = float(length or 1)
            if name != "r":
                out += [(i * beats + at, length, pitch(one)) for one in name.split("+")]
            at += length
        if abs(at - beats) > 1e-6:
            raise ValueError(f"bar {i + 1} has {at} beats: {bar}")
    return out


def smooth(n):
    """The nearest number without large prime factors: transforms of such lengths are fast."""
    def rest(m):
        for p in (2, 3, 5, 7):
            while m % p == 0:
                m //= p
        return m
    return next(m for d in range(n) for m in (n - d, n + d) if rest(m) == 1)


class Track:
    """A loop that is being recorded."""

    def __init__(self, name, tempo, length, swing=0.0):
        self.name, self.swing = name, swing
        self.size = smooth(count(length * 60 / tempo))
        self.beat = self.size / RATE / length
        self.dry = np.zeros((2, self.size))
        self.wet = np.zeros((2, self.size))
        self.cache = {}
        self.notes = []

    def when(self, beat):
        """Seconds of a beat; the second eighth of each beat comes a little late."""
        whole, part = divmod(beat, 1)
        bent = part + self.swing * (1 - abs(2 * part - 1)) * 0.5
        return (whole + bent) * self.beat

    def play(self, instrument, notes, level, pan=0.0, send=0.25, force=0.7, echo=0.0, loose=0.006, legato=0.95):
        """Plays [(beat, length, note[, force])]; one note of the part is `level` decibels loud.

        The force only colours the tone. Each stroke differs a little in time and strength. An echo answers from
        side to side, three quarters of a beat later each time.
        """
        rng = random(self.name, instrument.__name__, len(notes), pan)
        middle = sorted(note[2] for note in notes)[len(notes) // 2]
        example = instrument(middle, 0.5, force, random("example"))
        gain = 10 ** ((level - master.loudness(example)) / 20)
        if level > -12:
            self.notes += [(beat, min(length, 1.0), note, instrument.__name__) for beat, length, note, *_ in notes if note != DRUM]
        for beat, length, note, *own in notes:
            accent = 1.0 if beat % 2 < 0.01 else 0.93 if beat % 1 < 0.01 else 0.84
            hard = (own[0] if own else accent) * force * rng.uniform(0.92, 1.08)
            hard = round(float(np.clip(hard, 0.05, 1.1)) * 14) / 14
            held = round(length * self.beat * legato, 2)
            key = (instrument, note, held, hard, int(rng.integers(0, 3)))
            if key not in self.cache:
                x = instrument(note, held, hard, random(instrument.__name__, note, key[4]))
                self.cache[key] = release(x, min(0.01, len(x) / RATE / 4))
            at = self.when(beat) + rng.normal(0, loose)
            self.add(self.cache[key], at, gain, pan, send)
            for turn in (1, 2, 3) if echo else ():
                self.add(self.cache[key], at + turn * 0.75 * self.beat, gain * echo ** turn, 0.6 * (-1) ** turn, send)

    def rubs(self):
        """Notes that sound together a semitone apart for half a beat or more: what an ear stumbles over."""
        ordered = sorted(self.notes)
        for i, (beat, length, note, who) in enumerate(ordered):
            for other, long, tone, whose in ordered[i + 1:]:
                if other >= beat + length - 0.49:
                    break
                if abs(tone - note) in (1, 13) and min(beat + length, other + long) - other >= 0.5:
                    yield f"beat {other:g}: {who} {note} against {whose} {tone}"

    def add(self, x, second, gain=1.0, pan=0.0, send=0.25):
        start = int(round(second * RATE)) % self.size
        angle = (pan + 1) * np.pi / 4
        sides = np.array([[np.cos(angle)], [np.sin(angle)]]) * np.sqrt(2) * gain
        done = 0
        while done < len(x):
            n = min(len(x) - done, self.size - start)
            part = x[done:done + n] * sides
            self.dry[:, start:start + n] += part
            self.wet[:, start:start + n] += part * send
            done, start = done + n, 0

    def finish(self, hall=1.6, dark=4200, air=11000, presence=0.6, level=-23.0, match=1.0):
        """The hall answers around the circle; then tone, loudness and a soft ceiling."""
        for rub in self.rubs():
            print(f"{self.name}, {rub}")
        f = np.fft.rfftfreq(self.size, 1 / RATE)
        tail = min(count(hall * 1.2), self.size)
        t = np.arange(tail) / RATE
        out = []
        for side, (dry, wet) in enumerate(zip(self.dry, self.wet)):
            answer = np.zeros(self.size)
            rng = random(self.name, "hall", side)
            answer[:tail] = rng.standard_normal(tail) * np.exp(-t * 6.9 / hall) * np.clip((t - 0.012) / 0.03, 0, 1)
            answer /= np.sqrt(np.sum(answer ** 2))
            room = np.fft.rfft(answer) * biquad("low", dark, 0.6)(f) * biquad("high", 180)(f)
            total = np.fft.rfft(dry) + np.fft.rfft(wet) * room
            total *= 1 + presence * biquad("high", 1500)(f)
            out.append(np.fft.irfft(total * biquad("high", 32)(f) * biquad("low", air, 0.6)(f), self.size))
        x = np.array(out)
        for _ in range(2):                                   # the ceiling takes a little; give it back
            x = x * 10 ** ((level - 20 * np.log10(match) - master.programme(x)) / 20)
            x = master.limit(x, 0.84, loop=True)
        return x


# Ways to accompany ------------------------------------------------------------------------------

SCALE = (0, 2, 4, 5, 7, 9, 11)


def neighbour(note):
    """The step of the scale just below."""
    note -= 1
    while note % 12 not in SCALE:
        note -= 1
    return note


def walk(chords, pattern, lowest=36):
    """A bass line. The pattern is [(beat in the chord, length, what)]: r root, 5 fifth, o octave,
    n the step below the next root."""
    out = []
    for i, (beat, length, chord) in enumerate(chords):
        root = lowest + (chord.bass - lowest) % 12
        following = lowest + (chords[(i + 1) % len(chords)][2].bass - lowest) % 12
        fifth = root + (chord.fifth - chord.bass) % 12
        notes = {"r": root, "5": fifth if fifth < lowest + 14 else fifth - 12, "o": root + 12, "n": neighbour(following)}
        out += [(beat + at, min(hold, length - at), notes[what]) for at, hold, what in pattern if at < length - 1e-6]
    return out


def comp(chords, pattern, centre=62, size=3, beats=4):
    """Chords in a rhythm; the pattern is [(beat, length, force)] for each bar."""
    out, last = [], None
    for beat, length, chord in chords:
        last = chord.voicing(centre, size, last)
        for at, hold, force in pattern:
            when = beat - beat % beats + at
            if beat - 1e-6 <= when < beat + length - 1e-6:
                out += [(when, min(hold, beat + length - when), note, force) for note in last]
    return out


def arpeggio(chords, order, step=0.5, centre=62, size=4, hold=1.0):
    """Broken chords; the order counts the tones of the voicing from below, None rests."""
    out, last = [], None
    for beat, length, chord in chords:
        last = chord.voicing(centre, size, last)
        for i in range(int(round(length / step))):
            which = order[i % len(order)]
            if which is not None:
                note = last[which % len(last)] + 12 * (which // len(last))
                out.append((beat + i * step, min(hold, length - i * step), note, 1.0 if i == 0 else 0.82))
    return out


def beats(pattern, length):
    """A drum pattern for one or more bars: 'x' strong, 'o' soft, '.' none, sixteen characters a bar."""
    marks = pattern.replace(" ", "")
    out = []
    for i in range(int(length * 4)):
        mark = marks[i % len(marks)]
        if mark != ".":
            out.append((i / 4, 0.25, DRUM, 1.0 if mark == "x" else 0.6))
    return out


def shifted(notes, beat=0, up=0):
    return [(b + beat, length, note + up, *rest) for b, length, note, *rest in notes]
