"""From a finished sound to a file: loudness, peaks, and Ogg Vorbis."""
import pathlib
import subprocess
import numpy as np
import measure
from tone import RATE, attack, biquad, count, release, respond

ASSETS = pathlib.Path(__file__).resolve().parents[2] / "assets"
CEILING = 0.89
MOST_LOST = 6.0                       # decibels below 300 Hz, which phones can't play


def heard(x):
    """What the ear weighs: less bass, a little more presence."""
    def response(f):
        presence = 1 + 0.58 * biquad("high", 1600)(f)
        return biquad("high", 60)(f) * presence
    return respond(x, response)


def energy(x, window):
    """Mean weighted power in a sliding window, channels summed."""
    w = np.atleast_2d(heard(x)) ** 2
    w = w.sum(axis=0)
    n = count(window)
    if len(w) < n:
        w = np.pad(w, (0, n - len(w)))
    total = np.concatenate([[0.0], np.cumsum(w)])
    return (total[n:] - total[:-n]) / n


def loudness(x):
    """Of a short sound: its loudest eighth of a second, in decibels."""
    return 10 * np.log10(max(energy(x, 0.125).max(), 1e-12))


def programme(x):
    """Of music: the mean of all that isn't much quieter than the rest."""
    parts = energy(x, 0.4)[::count(0.1)]
    parts = parts[parts > 1e-7]
    parts = parts[parts > parts.mean() * 0.1]
    return 10 * np.log10(parts.mean())


def limit(x, ceiling=CEILING, loop=False):
    """Turns the gain down smoothly before a peak and up after it."""
    x = np.atleast_2d(x)
    peak = np.abs(x).max(axis=0)
    need = np.minimum(1, ceiling / np.maximum(peak, 1e-9))
    if need.min() >= 1:
        return x
    reach = count(0.004)
    pad = reach * 4
    need = np.pad(need, pad, mode="wrap" if loop else "edge")
    step = 1
    lowest = need.copy()
    while step < 2 * reach:                       # the least gain within reach on both sides
        lowest[:-step] = np.minimum(lowest[:-step], lowest[step:])
        step *= 2
    shift = step // 2
    lowest = np.roll(lowest, shift)
    kernel = np.hanning(2 * reach + 1)
    kernel /= kernel.sum()
    size = 1 << int(np.ceil(np.log2(len(lowest) + len(kernel))))
    smooth = np.fft.irfft(np.fft.rfft(lowest, size) * np.fft.rfft(kernel, size), size)
    smooth = smooth[reach:reach + len(lowest)][pad:-pad]
    return np.clip(x * smooth, -ceiling, ceiling)


def lost_on_phone(x, rate=RATE):
    """Decibels that a phone's speaker takes from a short sound."""
    return measure.loudest(x, rate) - measure.loudest(x, rate, True)


def lightened(x):
    """With as much less bass as it takes to be heard on a phone: there it is only in the way."""
    for kept in (1, 0.7, 0.5, 0.35, 0.25, 0.15, 0.08):
        light = respond(x, lambda f: kept + (1 - kept) * biquad("high", 300)(f))
        if lost_on_phone(light) < MOST_LOST - 1:
            break
    return light


def effect(x, level):
    """A one-shot at its loudness, with silent ends."""
    x = lightened(respond(np.asarray(x, float), biquad("high", 30)))
    x = release(attack(x, 0.0006), min(0.03, x.shape[-1] / RATE / 4))
    still = np.zeros(x.shape[:-1] + (160,))                # room for the coder's ripples
    x = np.concatenate([still, x, still], axis=-1)
    x = x * 10 ** ((level - loudness(x)) / 20)
    x = limit(x)
    return x[0] if len(x) == 1 else x


def write(path, x, quality, gain=0):
    """Writes assets/PATH.ogg; the same sound gives the same bytes. The game plays it louder by the gain, in decibels."""
    x = np.atleast_2d(x)
    raw = np.round(np.clip(x, -1, 1) * 32767).astype("<i2").T.tobytes()
    target = ASSETS / (path + ".ogg")
    target.parent.mkdir(parents=True, exist_ok=True)
    subprocess.run(["oggenc", "-Q", "-r", "-B", "16", "-C", str(len(x)), "-R", str(RATE),
                    "-q", str(quality), "--serial", "1", *(["-c", f"REPLAYGAIN_TRACK_GAIN={gain:+.2f} dB"] if gain else []), "-o", str(target), "-"],
                   input=raw, check=True)


def seam(x):
    """The click at the loop point, next to the sharpest of the ordinary sounds in the half second around it."""
    near = count(0.25)
    sharp = respond(np.concatenate([x[:, -near:], x[:, :near]], axis=1), biquad("high", 2500))
    burst = np.sqrt(np.convolve((sharp ** 2).sum(axis=0), np.ones(96) / 96, "same"))
    at = slice(near - 96, near + 96)
    click = burst[at].max()
    burst[at] = 0
    return click / max(burst[2000:-2000].max(), 1e-4)


def write_loop(path, x, quality, gain=0):
    """The coder's noise can leave a small step where the loop closes: bend the start towards the end by it."""
    best, bent = None, x
    for _ in range(6):
        write(path, bent, quality, gain)
        heard = read(ASSETS / (path + ".ogg"))
        if best is None or seam(heard) < best[0]:
            best = seam(heard), bent
        if best[0] < 0.7:
            return
        onward = 3 * heard[:, -1] - 3 * heard[:, -2] + heard[:, -3]
        fade = np.exp(-np.arange(x.shape[1]) / 300)
        bent = bent + np.outer(onward - heard[:, 0], fade)
    write(path, best[1], quality, gain)


def read(path):
    """The samples of a written clip, (channels, n)."""
    head = subprocess.run(["ogginfo", str(path)], capture_output=True, text=True, check=True).stdout
    channels = int(head.split("Channels:")[1].split()[0])
    raw = subprocess.run(["oggdec", "-Q", "-R", "-b", "16", "-o", "-", str(path)],
                         capture_output=True, check=True).stdout
    return np.frombuffer(raw, "<i2").reshape(-1, channels).T / 32768
