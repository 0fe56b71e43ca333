"""How loud something is to an ear, how high it peaks, and what a phone's small speaker leaves of it.

Sounds are (channels, n) at any rate. Loudness follows ITU-R BS.1770: weighted, in blocks of 0.4 s, without the quiet ones.
"""
import numpy as np

PHONE = 300                           # hertz; a phone's speaker gives next to nothing below


def weigh(x, rate, phone=False):
    """What the ear makes of it: a shelf of 4 dB from 1.7 kHz on, and no deep bass."""
    size = 1 << int(np.ceil(np.log2(x.shape[-1] + rate // 4)))
    z = np.exp(-2j * np.pi * np.fft.rfftfreq(size))
    weight = 1

    def section(b, a):
        return np.polyval(b[::-1], z) / np.polyval(a[::-1], z)
    f, gain, q = 1681.974, 3.999844, 0.707175
    k, high = np.tan(np.pi * f / rate), 10 ** (gain / 20)
    middle = high ** 0.499667
    weight = section([high + middle * k / q + k * k, 2 * (k * k - high), high - middle * k / q + k * k], [1 + k / q + k * k, 2 * (k * k - 1), 1 - k / q + k * k])
    f, q = 38.13547, 0.500327
    k = np.tan(np.pi * f / rate)
    a0 = 1 + k / q + k * k
    weight = weight * section([1, -2, 1], [1, 2 * (k * k - 1) / a0, (1 - k / q + k * k) / a0])
    if phone:
        weight = weight * small_speaker(np.fft.rfftfreq(size, 1 / rate))
    return np.fft.irfft(np.fft.rfft(x, size) * weight, size)[..., :x.shape[-1]]


def small_speaker(f):
    s = 1j * np.maximum(f, 1e-6) / PHONE
    return s ** 4 / ((s * s + 1.8478 * s + 1) * (s * s + 0.7654 * s + 1))


def blocks(x, rate, phone=False):
    """The power of each 0.4 s, a tenth of a second apart."""
    power = np.concatenate([[0.0], np.cumsum((weigh(np.atleast_2d(x), rate, phone) ** 2).sum(axis=0))])
    size, step = int(0.4 * rate), int(0.1 * rate)
    if len(power) <= size:
        return np.array([power[-1] / size])
    return (power[size:] - power[:-size])[::step] / size


def decibels(power):
    return -0.691 + 10 * np.log10(np.maximum(power, 1e-12))


def loudness(x, rate, phone=False):
    """LUFS of the whole."""
    parts = blocks(x, rate, phone)
    parts = parts[decibels(parts) > -70]
    if len(parts) == 0:
        return -120.0
    return float(decibels(parts[decibels(parts) > decibels(parts.mean()) - 10].mean()))


def loudest(x, rate, phone=False):
    """LUFS of its loudest 0.4 s."""
    return float(decibels(blocks(x, rate, phone).max()))


def true_peak(x):
    """The highest point of the curve between the samples, in decibels of full scale."""
    x = np.atleast_2d(x)
    highest, size = np.abs(x).max(), 1 << 14
    for start in range(0, x.shape[1], size - 512):
        part = x[:, start:start + size]
        if part.shape[1] < 1024 or np.abs(part).max() < highest * 0.7:
            continue
        between = np.fft.irfft(np.fft.rfft(part * np.minimum(1, np.minimum(np.arange(part.shape[1]), np.arange(part.shape[1])[::-1]) / 128)), part.shape[1] * 4) * 4
        highest = max(highest, np.abs(between).max())
    return 20 * np.log10(max(highest, 1e-6))


def octaves(x, rate, edges=(0, 125, 250, 500, 1000, 2000, 4000, 8000, 24000)):
    """The share of each octave in its energy, in percent."""
    power = (np.abs(np.fft.rfft(np.atleast_2d(x))) ** 2).sum(axis=0)
    f = np.fft.rfftfreq(np.atleast_2d(x).shape[1], 1 / rate)
    shares = np.array([power[(f >= a) & (f < b)].sum() for a, b in zip(edges, edges[1:])])
    return 100 * shares / max(shares.sum(), 1e-20)
