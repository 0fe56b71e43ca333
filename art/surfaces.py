#!/usr/bin/python3
"""The relief of every surface that can cover a fruit: 256 x 256 texels each, all on one sheet.

The fruit's own colours are mixed in by the surface shader; this sheet says how the surface shapes them. Per texel:
red    by how many shades it is lighter or darker (128 is none, 16 a shade); of gold, stone and wax, 0 and 16 are open down to the fruit
green  how far the nearest seam between two pieces is, in quarters of a texel: along these it breaks
blue   a number of the piece, for whatever differs from piece to piece
alpha  a highlight: 55 none, 155 soft, 255 bright

Side by side each tile hangs half its height lower than the one before, so that the eye finds no rows. Everything here
goes on without a seam in that sense.
"""

import os
import sys

import numpy
from PIL import Image

from pixels import ASSETS

SIZE, DROP = 256, 128
Y, X = numpy.mgrid[0:SIZE, 0:SIZE].astype(float)


# --- The tile and its neighbours ---

def folded(x, y):
    """Where on the tile a place beside it lies."""
    column = numpy.floor_divide(x, SIZE)
    return (x - column * SIZE).astype(int), ((y - column * DROP) % SIZE).astype(int)


def moved(values, dx, dy):
    x, y = folded(X + dx, Y + dy)
    return values[y, x]


def copies(x, y, reach):
    """A place and its images that lie on the tile or at most that far from it."""
    for column in (-1, 0, 1, 2):
        for row in (-2, -1, 0, 1, 2):
            at = x + column * SIZE, y + column * DROP + row * SIZE
            if -reach <= at[0] < SIZE + reach and -reach <= at[1] < SIZE + reach:
                yield at


def slope(values):
    """Above 0 where a raised surface faces the light at the upper left."""
    return (moved(values, 1, 0) - moved(values, -1, 0) + moved(values, 0, 1) - moved(values, 0, -1)) / 2


def blurred(values, radius):
    """Rounds corners off."""
    wide = numpy.hstack([values, numpy.roll(values, DROP, 0)])
    fy, fx = numpy.fft.fftfreq(SIZE), numpy.fft.fftfreq(2 * SIZE)
    soft = numpy.exp(-2 * (numpy.pi * radius) ** 2 * (fy[:, None] ** 2 + fx ** 2))
    return numpy.fft.ifft2(numpy.fft.fft2(wide) * soft).real[:, :SIZE]


# --- Chance with a shape ---

def noise(cells, seed):
    """Smooth hills and valleys, 0 to 1; an even number of them across."""
    grid = numpy.random.default_rng(seed).random((cells, cells))
    x, y = X * cells / SIZE, Y * cells / SIZE
    left, top = numpy.floor(x).astype(int), numpy.floor(y).astype(int)
    def at(i, j):
        column = i // cells
        return grid[(j - column * cells // 2) % cells, i % cells]
    tx, ty = x - left, y - top
    tx, ty = tx * tx * (3 - 2 * tx), ty * ty * (3 - 2 * ty)
    return ((at(left, top) * (1 - tx) + at(left + 1, top) * tx) * (1 - ty)
            + (at(left, top + 1) * (1 - tx) + at(left + 1, top + 1) * tx) * ty)


def hills(size, seed, octaves=3):
    """Round ones of about that many texels, with smaller ones on them."""
    chance = numpy.random.default_rng(seed)
    total = 0
    for octave in range(octaves):
        part = blurred(chance.standard_normal((SIZE, SIZE)), size / 5 / 2**octave)
        total = total + part / part.std() / 2**octave
    return (total - total.min()) / (total.max() - total.min())


def share(values, part):
    """The height below which that part of the tile lies."""
    return numpy.quantile(values, part)


BAYER = (numpy.array([[0, 8, 2, 10], [12, 4, 14, 6], [3, 11, 1, 9], [15, 7, 13, 5]]) + 0.5) / 16


def dithered(values, soft=0.35):
    """Whole steps whose borders are mixed from both sides, over `soft` of a step."""
    low = numpy.floor(values)
    return low + ((values - low - 0.5) / soft + 0.5 > numpy.tile(BAYER, (SIZE // 4, SIZE // 4)))


def places(across, down, stray, seed, gap=0):
    """Staggered places over the tile, led astray."""
    chance = numpy.random.default_rng(seed)
    for row in range(SIZE // down):
        for column in range(SIZE // across):
            if chance.random() >= gap:
                yield (column * across + (row % 2) * across // 2 + chance.integers(-stray, stray + 1),
                       row * down + chance.integers(-stray, stray + 1))


class Pieces:
    """The tile in irregular pieces: which one, how far its seam is, and where its middle lies."""

    def __init__(self, size, seed, even=2, points=None):
        chance = numpy.random.default_rng(seed)
        count = max(4, round((SIZE / size) ** 2 * 1.15))
        self.reach = int(size * 2.6) + 6
        self.points = chance.random((count, 2)) * SIZE if points is None else numpy.array(points, float)
        for _ in range(even):
            self.measure()
            for i in range(len(self.points)):
                mine = self.piece == i
                if mine.any():
                    self.points[i] += [self.dx[mine].mean(), self.dy[mine].mean()]
        self.measure()
        self.number = (chance.permutation(len(self.points)) * 97 % 256)[self.piece]
        # The distance to the nearest line that lies half way to another middle.
        self.edge = numpy.full((SIZE, SIZE), 99.0)
        for _, here, dx, dy in self.images():
            ox, oy = self.dx[here] - dx, self.dy[here] - dy  # from the own middle to this one
            far = numpy.hypot(ox, oy)
            line = far / 2 - (self.dx[here] * ox + self.dy[here] * oy) / numpy.maximum(far, 0.01)
            self.edge[here] = numpy.where(far > 0.5, numpy.minimum(self.edge[here], line), self.edge[here])
        self.lit = slope(self.edge)  # above 0 where the edge faces the light

    def images(self):
        """Every middle near the tile: its piece, the window around it, and the way from it to each texel there."""
        for i, (px, py) in enumerate(self.points):
            for x, y in copies(*folded_place(px, py), self.reach):
                here = (slice(max(0, int(y) - self.reach), max(0, int(y) + self.reach)),
                        slice(max(0, int(x) - self.reach), max(0, int(x) + self.reach)))
                yield i, here, X[here] - x, Y[here] - y

    def measure(self):
        nearest = numpy.full((SIZE, SIZE), 1e9)
        self.piece = numpy.zeros((SIZE, SIZE), int)
        self.dx, self.dy = numpy.zeros((SIZE, SIZE)), numpy.zeros((SIZE, SIZE))
        for i, here, dx, dy in self.images():
            far = dx * dx + dy * dy
            closer = far < nearest[here]
            for values, new in ((nearest, far), (self.piece, i), (self.dx, dx), (self.dy, dy)):
                values[here] = numpy.where(closer, new, values[here])


def folded_place(x, y):
    column = numpy.floor(x / SIZE)
    return x - column * SIZE, (y - column * DROP) % SIZE


class Relief:
    def __init__(self, pieces):
        self.shade = numpy.zeros((SIZE, SIZE))
        self.shine = numpy.zeros((SIZE, SIZE), int)
        self.edge, self.number = pieces.edge, pieces.number

    def bare(self, where):
        """There the fruit itself shows, at its upper left in the shadow of what lies around it."""
        self.shade[where] = -8
        self.shade[where & ~(moved(where, -1, -1) & moved(where, -1, 0) & moved(where, 0, -1))] = -7
        self.shine[where] = 0

    def mark(self, x, y, text, shades, shine=None):
        """A small drawing by rows of letters: each letter a shade, or with `shine` a highlight."""
        for row, letters in enumerate(text.strip("\n").split("\n")):
            for column, letter in enumerate(letters):
                cx, cy = folded(numpy.float64(round(x) + column), numpy.float64(round(y) + row))
                if letter in shades:
                    self.shade[cy, cx] = shades[letter]
                if shine and letter in shine:
                    self.shine[cy, cx] = shine[letter]

    def bubble(self, x, y, radius, body=0, rim=1, light=2):
        for cx, cy in copies(x, y, radius + 2):
            dx, dy = X - cx, Y - cy
            far = numpy.hypot(dx, dy)
            ring = numpy.abs(far - radius) < 0.6
            self.shade[far < radius - 0.6] = body
            self.shine[far < radius - 0.6] = 0
            self.shade[ring] = rim
            self.shade[ring & (dx + dy > radius * 0.5)] = light
            self.shine[(numpy.abs(dx + radius * 0.4) < 0.3 + radius / 7) & (numpy.abs(dy + radius * 0.45) < 0.3 + radius / 14)] = 2

    def sheet(self):
        return numpy.dstack([numpy.clip(128 + 16 * self.shade, 0, 255), numpy.clip(self.edge * 4, 0, 255),
                             self.number, 55 + 100 * numpy.clip(self.shine, 0, 2)]).astype(numpy.uint8)


STAR = "..h..\n..h..\nhhHhh\n..h..\n..h.."

# --- Fresh, and from the grill ---

DROPS = ("""
..dd...
.dhhll.
.dhlll.
.dllll.
..lllw.
s.lwws.
.sssss.
""", """
.dd..
dhll.
dlll.
.lwls
.sss.
""", """
.d..
dhl.
.lws
..s.
""")


def raw():
    """Washed: drops of water stand on the skin."""
    relief = Relief(Pieces(36, 1))
    for i, (x, y) in enumerate(places(64, 32, 12, 3, 0.2)):
        relief.mark(x, y, DROPS[i % 3], {"d": -1, "l": 1, "w": 2, "s": -2, "h": 1}, {"h": 2, "w": 1})
    return relief


def food():
    """Seared in stripes."""
    relief = Relief(Pieces(30, 2))
    relief.shade = numpy.minimum(0, dithered(0.9 - 2.2 * hills(64, 21)))
    lane = (X + Y + 3 * noise(16, 5)) % 64
    relief.shade[(lane > 20) & (lane < 32)] = -2
    relief.shade[(lane > 22) & (lane < 30)] = -3
    relief.shade[(lane > 22) & (lane < 30) & (noise(64, 8) > 0.75)] = -2
    for x, y in places(64, 64, 20, 9, 0.3):
        relief.mark(x, y, "..hh.\n.h...\nh....", {"h": 1}, {"h": 1})
    return relief


# --- Hard and brittle ---

def tanghulu():
    """Lacquered in thick drops of sugar."""
    pieces = Pieces(38, 31, 3)
    relief = Relief(pieces)
    drop = blurred(pieces.edge, 3)
    lit = slope(drop)
    relief.shade[(drop < 5) & (lit < -0.25)] = -1
    relief.shade[(drop < 4.6) & (drop > 3) & (lit > 0.3)] = 1
    relief.shade[drop < 3] = -1
    around = numpy.arctan2(pieces.dy, pieces.dx)
    glossy = pieces.number % 4 > 0
    ring = (drop > 6.4) & (drop < 8.6) & glossy
    relief.shade[(drop > 5.6) & (drop < 9.4) & glossy & (numpy.abs(around + 2.45) < 0.62)] = 1
    relief.shade[(drop > 6.4) & (drop < 7.6) & (numpy.abs(around - 0.7) < 0.5)] = 1
    relief.shine[ring & (numpy.abs(around + 2.45) < 0.42)] = 2
    relief.shine[ring & (drop < 7.8) & (numpy.abs(around + 1.65) < 0.1)] = 2
    return relief


def frozen():
    """Sheets of ice; frost creeps from their seams, and here and there a crystal has grown."""
    sheets = Pieces(104, 46, 2)
    relief = Relief(Pieces(22, 41))
    creep = hills(34, 43, 3)
    relief.shade = numpy.clip(dithered(2.3 - sheets.edge / (3 + 13 * creep), 0.5), 0, 2)
    lane = (sheets.dx + sheets.dy) % 512
    relief.shade[(relief.shade == 0) & (((lane > 4) & (lane < 12)) | ((lane > 15) & (lane < 18))) & (sheets.number % 2 == 0)] = 1
    relief.shade[sheets.edge < 0.8] = 3
    relief.shade[(sheets.edge >= 0.8) & (sheets.edge < 1.8) & (sheets.lit > 0)] = -1
    chance = numpy.random.default_rng(44)
    for x, y in places(128, 64, 22, 45, 0.25):
        turn, length = chance.random() * numpy.pi / 3, chance.integers(7, 13)
        for angle in turn + numpy.arange(6) * numpy.pi / 3:
            for step in range(length):
                cx, cy = x + numpy.cos(angle) * step, y + numpy.sin(angle) * step
                relief.mark(cx, cy, "h", {"h": 4})
                if step % 4 == 3:
                    for side in (angle - numpy.pi / 3, angle + numpy.pi / 3):
                        for twig in range(1, max(2, (length - step) // 2)):
                            relief.mark(cx + numpy.cos(side) * twig, cy + numpy.sin(side) * twig, "h", {"h": 4})
        relief.mark(x, y, "h", {"h": 4}, {"h": 2})
    return relief


def glass():
    """Panes that catch the light."""
    relief = Relief(Pieces(28, 51))
    x, y = X % 128, Y % 128
    lane = x + y
    for low, high, far in ((52, 78, 6), (88, 96, 12), (176, 190, 10)):
        stroke = (lane >= low) & (lane < high) & (numpy.minimum(x, y) >= far) & (numpy.maximum(x, y) < 128 - far)
        relief.shade[stroke] = 1
        relief.shine[stroke & (lane == low)] = 1
    relief.shade[(x < 2) | (y < 2)] = 2
    relief.shade[(x >= 126) | (y >= 126)] = -1
    relief.shine[(x < 1) & (y > 1) & (y < 40) | (y < 1) & (x > 1) & (x < 40)] = 1
    return relief


def wax():
    """Combs, some of them closed, some full of the fruit's juice."""
    points = [(column * SIZE / 14 + row % 2 * SIZE / 28, row * 16) for row in range(16) for column in range(14)]
    cells = Pieces(18, 61, 0, points)
    relief = Relief(cells)
    inner = (cells.edge >= 1.1) & (cells.edge < 2.2)
    # They are filled side by side, and closed around that.
    full = hills(80, 63, 2)[tuple(folded(*cells.points.T)[::-1])]
    closed, juice = (full > share(full, 0.5))[cells.piece], (full > share(full, 0.72))[cells.piece]
    relief.shade[cells.edge < 1.1] = 1
    relief.shade[inner & (cells.lit > 0)] = -1
    relief.shade[inner & (cells.lit <= 0)] = 2
    relief.shade[(cells.edge >= 2.2) & closed] = 1
    relief.bare((cells.edge >= 1.1) & juice)
    relief.shine[juice & (numpy.abs(cells.dx + 2.5) < 1.6) & (numpy.abs(cells.dy + 2.5) < 1.1)] = 2
    relief.edge = numpy.minimum(cells.edge + 3, Pieces(34, 62).edge)
    return relief


def stone():
    """Hewn slabs."""
    slabs = Pieces(52, 71, 2)
    relief = Relief(slabs)
    grain = noise(64, 72) + noise(128, 73) * 0.6
    relief.shade = slabs.number % 3 // 2 * 1.0
    relief.shade[grain < share(grain, 0.08)] = -1
    relief.shade[grain > share(grain, 0.93)] = 1
    relief.shade[(slabs.edge < 2.4) & (slabs.lit > 0)] = 2
    relief.shade[(slabs.edge < 2.4) & (slabs.lit <= 0)] = -1
    relief.shade[slabs.edge < 1.1] = -2
    # Out of the joints the fruit comes, most where the slabs are chipped.
    chipped = slabs.edge - 13 * hills(40, 74, 3) ** 2
    relief.shade[(chipped < 2) & (slabs.lit > 0)] = 2
    relief.bare(chipped < 0.8)
    return relief


def crystal():
    """Cut in large facets."""
    gems = Pieces(66, 81, 3)
    relief = Relief(gems)
    around = numpy.floor((numpy.arctan2(gems.dy, gems.dx) + numpy.pi) / (numpy.pi / 3) + (gems.number % 7) / 7) % 6
    relief.shade = numpy.array([1, 2, 1, 0, -1, 0])[around.astype(int)] * 1.0
    table = gems.edge > 13
    relief.shade[table] = 0
    relief.shade[(gems.edge > 12) & ~table] = 2
    relief.shade[gems.edge < 0.8] = 2
    relief.shine[(gems.edge > 12) & ~table & (around == 1)] = 2
    for x, y in gems.points[::2]:
        relief.mark(x - 12, y - 10, STAR, {"h": 2, "H": 3}, {"h": 1, "H": 2})
    relief.edge = numpy.minimum(gems.edge, Pieces(20, 82).edge)
    return relief


def stained():
    panes = Pieces(42, 91, 2)
    relief = Relief(panes)
    relief.shade = panes.number % 3 // 2 * 1.0
    lane = (X + Y) % 128
    relief.shade[(lane > 30) & (lane < 60)] += 1
    relief.shade[(panes.edge < 2.6) & (panes.lit > 0)] = 2
    relief.shade[panes.edge < 1.6] = -7
    relief.shade[(panes.edge < 0.7) & (panes.lit > 0)] = -6
    relief.edge = numpy.minimum(panes.edge, Pieces(14, 92).edge)
    return relief


def lava():
    """Crust over the glow. Here the seams are the rifts in it."""
    plates = Pieces(46, 101, 1)
    relief = Relief(plates)
    grain = noise(32, 102) + noise(64, 103)
    relief.shade[grain < share(grain, 0.2)] = -1
    relief.shade[grain > share(grain, 0.88)] = 1
    relief.shade[(plates.edge < 7) & (plates.lit > 0)] += 1
    relief.shade[(plates.edge < 7) & (plates.lit <= 0)] -= 1
    ragged = plates.edge + 2.2 * (noise(64, 105) - 0.5)
    relief.edge = numpy.maximum(0, ragged - 2.6 * noise(8, 104) ** 1.5 + 0.7)
    return relief


# --- Precious ---

def gilded():
    """Polished leaf, laid on in squares."""
    relief = Relief(Pieces(40, 111, 0))
    bent = X + 3 * noise(16, 113), Y + 3 * noise(16, 114)
    x, y = bent[0] % 64, bent[1] % 64
    # Every leaf lies a little differently, so that each mirrors the light at another place.
    leaf = (bent[0] // 64 % 4 + 4 * (bent[1] // 64 % 4)).astype(int)
    aside, across = numpy.random.default_rng(112).random(16), (x + y) / 128
    relief.shade = dithered(1.35 - 5 * numpy.abs(across - 0.25 - 0.4 * aside[leaf]), 0.5).clip(0, 1) - (across > 0.9)
    worn = noise(32, 115) > 0.35
    relief.shade[((x < 1) | (y < 1)) & worn] = -1
    relief.shade[((x >= 1) & (x < 2) | (y >= 1) & (y < 2)) & worn] = 2
    for x, y in places(64, 64, 20, 116, 0.3):
        relief.mark(x, y, STAR, {"h": 2, "H": 3}, {"h": 1, "H": 2})
    # Some leaves have come off, most of them in part.
    holds = hills(64, 117, 3) + 0.5 * numpy.random.default_rng(118).random(16)[leaf]
    gone = blurred(holds < share(holds, 0.33), 1.5) > 0.5
    relief.shade[~gone & moved(gone, -1, -1)] = 2
    relief.bare(gone)
    return relief


def nacre():
    """Thin layers, one behind the other."""
    relief = Relief(Pieces(30, 121))
    flow = hills(100, 122, 2) * 9 % 4
    relief.shade[(flow % 1) < 0.16] = 1
    relief.shade[(flow % 1) > 0.9] = -1
    relief.number = (flow * 64).astype(int)
    return relief


def cosmic():
    """Stars; the clouds between them are the shader's, and drift. Here are their ragged borders."""
    relief = Relief(Pieces(40, 131))
    relief.shade = 1.6 * (hills(30, 132, 3) - 0.5)
    chance = numpy.random.default_rng(133)
    relief.number = chance.integers(0, 256, (SIZE, SIZE))
    for _ in range(150):
        relief.mark(*chance.integers(0, SIZE, 2), "h", {}, {"h": 1 + (chance.random() < 0.3)})
    for x, y in places(64, 64, 24, 134, 0.4):
        relief.mark(x, y, STAR, {}, {"h": 1, "H": 2})
    return relief


# --- Soft ---

def jelly():
    """Cut in cubes: dark where two meet, glossy at the corner, and the light comes out at the far side."""
    x, y = X % 64 - 31.5, Y % 64 - 31.5
    corner = numpy.hypot(numpy.maximum(numpy.abs(x) - 18, 0), numpy.maximum(numpy.abs(y) - 18, 0))
    inside = numpy.minimum(13.5 - corner, 99)
    relief = Relief(Pieces(36, 141))
    relief.shade[(inside < 6) & (x + y > 14)] = 1
    relief.shade[(inside < 3.4) & (x + y > 0)] = 2
    relief.shade[(inside < 3) & (x + y <= 0)] = 1
    relief.shade[inside < 1] = -1
    relief.shade[inside < 0] = -2
    gloss = (inside > 4.4) & (inside < 7.4) & (x < 0) & (y < 0)
    relief.shine[gloss & (x - y < 22) & (x - y > -14)] = 2
    relief.shine[gloss & (x - y >= 26) & (x - y < 31)] = 2
    chance = numpy.random.default_rng(144)
    for bx in range(32, SIZE, 64):
        for by in range(32, SIZE, 64):
            for _ in range(chance.integers(0, 3)):
                relief.bubble(bx + chance.integers(-8, 14), by + chance.integers(-8, 14), 1.8 + chance.random() * 2)
    return relief


def soda():
    relief = Relief(Pieces(30, 151))
    chance = numpy.random.default_rng(152)
    taken = []
    for radius, count in ((9, 8), (6, 18), (4, 34), (2.5, 60)):
        for _ in range(count):
            for _ in range(30):
                x, y = chance.random(2) * SIZE
                if all(numpy.hypot(x - a, y - b) > radius + r + 5 for cx, cy, r in taken for a, b in copies(cx, cy, 30)):
                    taken.append((x, y, radius))
                    relief.bubble(x, y, radius, 1 if radius > 5 else 0, 2, 3)
                    break
    return relief


def popit():
    """Domes in rows, one every 16 texels."""
    dx, dy = X % 16 - 7.5, Y % 16 - 7.5
    far, light = numpy.hypot(dx, dy), -dx - dy
    relief = Relief(Pieces(16, 161, 0, [(x + 7.5, y + 7.5) for y in range(0, SIZE, 16) for x in range(0, SIZE, 16)]))
    dome, rim = far < 6.3, (far >= 6.3) & (far < 7.4)
    relief.shade[dome] = numpy.digitize(light[dome], [-5.5, 5.5]) - 1
    relief.shade[rim & (light < 1)] = -2
    relief.shade[rim & (light >= 1)] = 1
    relief.shine[(numpy.abs(dx + 2) < 1.1) & (numpy.abs(dy + 3.5) < 0.6)] = 2
    relief.shine[(numpy.abs(dx + 3.5) < 0.6) & (numpy.abs(dy + 2.5) < 0.6)] = 2
    relief.edge = far
    return relief


def knit():
    """Stitches 8 wide and 8 tall: two strands that meet at the bottom."""
    relief = Relief(Pieces(8, 171, 0, [(x + 4, y + 4) for y in range(0, SIZE, 8) for x in range(0, SIZE, 8)]))
    x, y = X % 8, Y % 8
    left = x < 4
    strand = numpy.where(left, y - x, y - (7 - x)) % 8  # how far down the strand
    relief.shade = numpy.where(strand < 1, -3, numpy.where(strand < 3, 1, numpy.where(strand < 6, 0, -1))) * 1.0
    relief.shade[~left & (strand >= 1)] -= 1
    relief.shade[x == 0] -= 1
    # The cloth lies in soft folds, stitch by stitch.
    fold = hills(120, 172, 2)[4::8, 4::8].repeat(8, 0).repeat(8, 1)
    relief.shade[fold > share(fold, 0.72)] += 1
    relief.shade[fold < share(fold, 0.22)] -= 1
    return relief


def crepe():
    """The lace that a hot pan leaves."""
    relief = Relief(Pieces(40, 181))
    density, ragged = hills(80, 182, 2), 1.2 * (noise(64, 184) - 0.5)
    chance = numpy.random.default_rng(183)
    for _ in range(620):
        x, y = chance.integers(0, SIZE, 2)
        here = density[y, x]
        radius = 1.5 + chance.random() * 5.5 * here
        if chance.random() > here * 1.3:
            continue
        for cx, cy in copies(x, y, 10):
            far = numpy.hypot(X - cx, (Y - cy) * 1.15) + ragged
            ring = numpy.abs(far - radius) < 0.75
            relief.shade[ring] = numpy.maximum(relief.shade[ring] - 1, -2)
            relief.shade[(far < radius - 0.75) & (relief.shade == 0)] = 1
    return relief


def pixel():
    """Blocks of four by four."""
    relief = Relief(Pieces(40, 7))
    x, y = X % 4, Y % 4
    relief.shade[(x == 3) | (y == 3)] = -1
    relief.number = numpy.random.default_rng(8).integers(0, 256, (64, 64)).repeat(4, 0).repeat(4, 1)
    return relief


# In the order of the styles' numbers.
STYLES = (raw, tanghulu, frozen, glass, wax, gilded, pixel, stone, food, crystal,
          cosmic, jelly, nacre, soda, stained, lava, popit, knit, crepe)
COLUMNS = 5


def make(only=()):
    """All of them, or some by name into the sheet that is there."""
    file = ASSETS + "/Art/Surface/relief.png"
    rows = -(-len(STYLES) // COLUMNS)
    sheet = numpy.array(Image.open(file)) if only else numpy.zeros((rows * SIZE, COLUMNS * SIZE, 4), numpy.uint8)
    for i, style in enumerate(STYLES):
        if only and style.__name__ not in only:
            continue
        # Counted from the bottom, as textures are.
        row, column = rows - 1 - i // COLUMNS, i % COLUMNS
        sheet[row * SIZE:(row + 1) * SIZE, column * SIZE:(column + 1) * SIZE] = style().sheet()
    os.makedirs(os.path.dirname(file), exist_ok=True)
    Image.fromarray(sheet, "RGBA").save(file, optimize=True)


if __name__ == "__main__":
    make(sys.argv[1:])
