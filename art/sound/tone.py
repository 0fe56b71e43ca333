"""The raw material of every sound: time, noise, filters, struck bodies, rooms.

A sound is a numpy array, mono (n,) or stereo (2, n), at RATE samples a second.
Everything is written over whole arrays; nothing loops over samples.
"""
import numpy as np

RATE = 44100
TAU = 2 * np.pi


def hz(note):
    """Frequency of a MIDI note number; 69 is the A of 440."""
    return 440.0 * 2 ** ((np.asarray(note, float) - 69) / 12)


def count(seconds):
    return max(int(round(seconds * RATE)), 1)


def clock(seconds):
    return np.arange(count(seconds)) / RATE


def random(*seed):
    """A generator of its own for each sound, so that one can change without the others."""
    text = "/".join(str(part) for part in seed)
    return np.random.default_rng(list(text.encode()))


# Envelopes ------------------------------------------------------------------------------

def attack(x, seconds):
    """Rises in a quarter of a cosine, so that no start clicks."""
    n = min(count(seconds), x.shape[-1])
    x = x.copy()
    x[..., :n] *= np.sin(np.linspace(0, np.pi / 2, n)) ** 2
    return x


def release(x, seconds):
    n = min(count(seconds), x.shape[-1])
    x = x.copy()
    x[..., -n:] *= np.cos(np.linspace(0, np.pi / 2, n)) ** 2
    return x


def swell(seconds, peak, power=2.0):
    """Rises to its peak second and falls to the end; both sides curved."""
    t = clock(seconds)
    up = np.clip(t / peak, 0, 1)
    down = np.clip((seconds - t) / (seconds - peak), 0, 1)
    return np.minimum(up, down) ** power


# Oscillators ----------------------------------------------------------------------------

def glide(frequencies, phase=0.0):
    """A sine that follows an array of frequencies."""
    return np.sin(phase + TAU * np.cumsum(frequencies) / RATE)


def slide(start, end, seconds, bend=1.0):
    """Frequencies from start to end on a musical (exponential) scale; bend > 1 moves late."""
    u = np.linspace(0, 1, count(seconds)) ** bend
    return start * (end / start) ** u


def modes(base, ratios, levels, decays, seconds, rng=None, detune=0.0):
    """A struck body: each mode a dying sine. A decay is the time to fall to 1/e."""
    t = clock(seconds)
    out = np.zeros(len(t))
    for ratio, level, decay in zip(ratios, levels, decays):
        f = base * ratio
        if rng is not None and detune:
            f *= 2 ** (rng.uniform(-detune, detune) / 12)
        if f < RATE * 0.45:
            phase = 0.0 if rng is None else rng.uniform(0, 0.6)
            n = min(len(t), count(decay * 9))
            out[:n] += level * np.sin(phase + TAU * f * t[:n]) * np.exp(-t[:n] / decay)
    return out


def noise(seconds, rng):
    return rng.standard_normal(count(seconds)) * 0.33


# Filters --------------------------------------------------------------------------------

def respond(x, response, tail=0.25):
    """Runs x through a filter given by its complex response at each frequency."""
    n = x.shape[-1]
    size = 1 << int(np.ceil(np.log2(n + count(tail))))
    spectrum = np.fft.rfft(x, size)
    return np.fft.irfft(spectrum * response(np.fft.rfftfreq(size, 1 / RATE)), size)[..., :n]


def biquad(kind, cutoff, q=0.7071):
    """The response of an analogue second-order filter, exact for our purposes below 15 kHz."""
    def response(f):
        s = 1j * np.maximum(f, 1e-6) / cutoff
        bottom = s * s + s / q + 1
        top = {"low": 1.0, "high": s * s, "band": s / q}[kind]
        return top / bottom
    return response


def low(x, cutoff, q=0.7071):
    return respond(x, biquad("low", cutoff, q))


def high(x, cutoff, q=0.7071):
    return respond(x, biquad("high", cutoff, q))


def band(x, centre, q=1.0):
    return respond(x, biquad("band", centre, q))


def sweep(x, centres, q=1.0, kind="band", steps=24):
    """A moving filter: neighbouring still ones, faded into each other."""
    n = len(x)
    marks = np.linspace(0, n - 1, steps)
    out = np.zeros(n)
    index = np.arange(n)
    for i, mark in enumerate(marks):
        weight = np.clip(1 - np.abs(index - mark) / (n / (steps - 1)), 0, 1)
        inside = np.nonzero(weight)[0]
        a, b = inside[0], inside[-1] + 1
        lead = max(0, a - 2000)
        part = respond(x[lead:b], biquad(kind, centres[int(mark)], q), 0.05)
        out[a:b] += part[a - lead:] * weight[a:b]
    return out


# Putting sounds together ----------------------------------------------------------------

def place(out, x, at, gain=1.0):
    """Adds x into out at a second; what reaches past the end is cut."""
    start = int(round(at * RATE))
    n = min(x.shape[-1], out.shape[-1] - start)
    if n > 0 and start >= 0:
        out[..., start:start + n] += x[..., :n] * gain


def mix(seconds, *parts):
    """Parts are (second, sound) or (second, sound, gain). What rings on at the end fades out."""
    out = np.zeros(count(seconds))
    for at, x, *gain in parts:
        place(out, release(x, min(0.02, len(x) / RATE / 4)), at, gain[0] if gain else 1.0)
    return release(out, min(0.2, seconds * 0.2))


def soft(x, drive=1.0):
    """Rounds peaks as a warm amplifier does."""
    return np.tanh(x * drive) / drive


def room(x, seconds=0.6, level=0.2, seed="room", dark=5000, wide=False):
    """A small room around a mono sound; with `wide` the answer is a stereo sound."""
    tail = count(seconds)
    t = np.arange(tail) / RATE
    size = x.shape[-1] + tail
    fft = 1 << int(np.ceil(np.log2(size)))
    sides = []
    for side in ("left", "right") if wide else ("middle",):
        answer = random(seed, side).standard_normal(tail) * np.exp(-t * 6.9 / seconds)
        answer *= np.clip(t / 0.012, 0, 1)
        answer = low(answer, dark)
        answer /= np.sqrt(np.sum(answer ** 2))
        wet = np.fft.irfft(np.fft.rfft(x, fft) * np.fft.rfft(answer, fft), fft)[:size]
        dry = np.zeros(size)
        dry[:x.shape[-1]] = x
        sides.append(dry + wet * level)
    return np.array(sides) if wide else sides[0]


def grains(seconds, density, make, rng, shape=None):
    """Many small sounds at random times; `shape` gives their chance over time from 0 to 1."""
    out = np.zeros(count(seconds))
    for _ in range(int(density * seconds)):
        u = rng.uniform()
        if shape is None or rng.uniform() < shape(u):
            place(out, make(u), u * seconds)
    return out
