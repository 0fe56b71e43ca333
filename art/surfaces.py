"""The relief of every surface that can cover a fruit: 256 x 256 texels each, without a seam, all on one sheet.

The fruit's own colours are mixed in by the surface shader; this sheet says how the surface shapes them. Per texel:
red    by how many shades it is lighter or darker (128 is none, 16 a shade)
green  how far the nearest seam between two pieces is, in texels: along these it breaks
blue   a number of the piece, for whatever differs from piece to piece
alpha  a highlight: 0 none, 1 soft, 2 bright (times 100, over 55)
"""

import os

import numpy
from PIL import Image

from pixels import ASSETS

SIZE = 256
Y, X = numpy.mgrid[0:SIZE, 0:SIZE].astype(float)


def wrapped(delta):
    return (delta + SIZE / 2) % SIZE - SIZE / 2


def noise(cells, seed):
    """Smooth hills and valleys, 0 to 1, `cells` of them across."""
    grid = numpy.random.default_rng(seed).random((cells, cells))
    def axis(values):
        at = values * cells / SIZE
        low = numpy.floor(at).astype(int)
        t = at - low
        return low % cells, (low + 1) % cells, t * t * (3 - 2 * t)
    x0, x1, tx = axis(X)
    y0, y1, ty = axis(Y)
    top = grid[y0, x0] * (1 - tx) + grid[y0, x1] * tx
    bottom = grid[y1, x0] * (1 - tx) + grid[y1, x1] * tx
    return top * (1 - ty) + bottom * ty


def hills(cells, seed, octaves=3):
    total = sum(noise(cells * 2**i, seed + i) / 2**i for i in range(octaves))
    return (total - total.min()) / (total.max() - total.min())


def share(values, part):
    """The height below which that part of the tile lies."""
    return numpy.quantile(values, part)


def blurred(values, radius):
    """Rounds corners off."""
    frequency = numpy.fft.fftfreq(SIZE)
    soft = numpy.exp(-2 * (numpy.pi * radius) ** 2 * (frequency[:, None] ** 2 + frequency ** 2))
    return numpy.fft.ifft2(numpy.fft.fft2(values) * soft).real


class Pieces:
    """The tile in irregular pieces: which one, how far its seam is, and where its middle lies."""

    def __init__(self, size, seed, even=2, points=None):
        chance = numpy.random.default_rng(seed)
        count = max(4, round((SIZE / size) ** 2 * 1.15))
        points = chance.random((count, 2)) * SIZE if points is None else numpy.array(points, float)
        for _ in range(even):
            self.measure(points)
            for i in range(len(points)):
                mine = self.piece == i
                if mine.any():
                    points[i] += [wrapped(X - points[i, 0])[mine].mean(), wrapped(Y - points[i, 1])[mine].mean()]
            points %= SIZE
        self.measure(points)
        self.points = points
        number = chance.permutation(len(points)) * 97 % 256
        self.number = number[self.piece]
        self.dx, self.dy = wrapped(X - points[self.piece, 0]), wrapped(Y - points[self.piece, 1])
        # The distance to the nearest line that lies half way to another middle.
        self.edge = numpy.full((SIZE, SIZE), 99.0)
        for i, (x, y) in enumerate(points):
            ox, oy = wrapped(x - X) + self.dx, wrapped(y - Y) + self.dy  # from the own middle to this one
            far = numpy.hypot(ox, oy)
            other = (self.piece != i) & (far > 0.01)
            to = (ox * (ox / 2 - self.dx) + oy * (oy / 2 - self.dy)) / numpy.where(far > 0.01, far, 1)
            self.edge = numpy.where(other, numpy.minimum(self.edge, to), self.edge)
        # Towards which side the nearest seam lies.
        gy, gx = numpy.gradient(numpy.pad(self.edge, 1, "wrap"))
        self.lit = (gx + gy)[1:-1, 1:-1]  # above 0 where the edge faces the light

    def measure(self, points):
        nearest = numpy.full((SIZE, SIZE), 1e9)
        self.piece = numpy.zeros((SIZE, SIZE), int)
        for i, (x, y) in enumerate(points):
            far = wrapped(X - x) ** 2 + wrapped(Y - y) ** 2
            closer = far < nearest
            nearest = numpy.where(closer, far, nearest)
            self.piece[closer] = i


class Relief:
    def __init__(self, pieces):
        self.shade = numpy.zeros((SIZE, SIZE), int)
        self.shine = numpy.zeros((SIZE, SIZE), int)
        self.edge, self.number = pieces.edge, pieces.number

    def mark(self, x, y, text, values, shine=None):
        """A small drawing by rows of letters: each letter a shade, or with `shine` a highlight."""
        for row, letters in enumerate(text.strip("\n").split("\n")):
            for column, letter in enumerate(letters):
                if letter in values:
                    at = (int(y) + row) % SIZE, (int(x) + column) % SIZE
                    self.shade[at] = values[letter]
                if shine and letter in shine:
                    self.shine[(int(y) + row) % SIZE, (int(x) + column) % SIZE] = shine[letter]

    def sheet(self):
        return numpy.dstack([numpy.clip(128 + 16 * self.shade, 0, 255), numpy.clip(self.edge * 4, 0, 255),
                             self.number, 55 + 100 * numpy.clip(self.shine, 0, 2)]).astype(numpy.uint8)


def places(across, down, stray, seed, gap=0):
    """Staggered places over the tile, led astray."""
    chance = numpy.random.default_rng(seed)
    for row in range(SIZE // down):
        for column in range(SIZE // across):
            if chance.random() >= gap:
                yield (column * across + (row % 2) * across // 2 + chance.integers(-stray, stray + 1),
                       row * down + chance.integers(-stray, stray + 1))


# --- Fresh, and food ---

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
    brown = hills(5, 21)
    relief.shade[brown > share(brown, 0.7)] = -1
    lane = (X + Y + 3 * noise(16, 5)) % 64
    relief.shade[(lane > 20) & (lane < 32)] = -2
    relief.shade[(lane > 22) & (lane < 30)] = -3
    char = noise(64, 8)
    relief.shade[(lane > 22) & (lane < 30) & (char > 0.75)] = -2
    for x, y in places(64, 64, 20, 9, 0.3):
        relief.mark(x, y, "..hh.\n.h...\nh....", {"h": 1}, {"h": 1})
    return relief


# --- Hard and brittle ---

def tanghulu():
    """Lacquered in thick drops of sugar."""
    pieces = Pieces(38, 31, 3)
    relief = Relief(pieces)
    drop = blurred(pieces.edge, 3)
    gy, gx = numpy.gradient(drop)
    lit = gx + gy
    relief.shade[(drop < 5) & (lit < -0.25)] = -1
    relief.shade[(drop < 4.6) & (drop > 3) & (lit > 0.3)] = 1
    relief.shade[drop < 3] = -1
    around = numpy.arctan2(pieces.dy, pieces.dx)
    ring = (drop > 6.4) & (drop < 8.6) & (pieces.number % 3 > 0)
    relief.shine[ring & (numpy.abs(around + 2.45) < 0.42)] = 2
    relief.shine[ring & (drop < 7.8) & (numpy.abs(around + 1.65) < 0.1)] = 2
    relief.shade[(drop > 5.6) & (drop < 9.4) & (pieces.number % 3 > 0) & (numpy.abs(around + 2.45) < 0.62)] = 1
    relief.shade[(drop > 6.4) & (drop < 7.6) & (numpy.abs(around - 0.7) < 0.5)] = 1
    return relief


def frozen():
    """Frost creeps over the ice, and here and there a crystal has grown."""
    pieces = Pieces(22, 41)
    relief = Relief(pieces)
    frost = hills(4, 43, 5)
    relief.shade[frost > share(frost, 0.5)] = 1
    relief.shade[frost > share(frost, 0.72)] = 2
    sheets = Pieces(70, 46, 1)
    relief.shade[(sheets.edge < 0.8)] = 3
    relief.shade[(sheets.edge >= 0.8) & (sheets.edge < 1.8) & (sheets.lit > 0)] = -1
    chance = numpy.random.default_rng(44)
    for x, y in places(128, 64, 22, 45):
        turn = chance.random() * numpy.pi / 3
        length = chance.integers(9, 15)
        for arm in range(6):
            angle = turn + arm * numpy.pi / 3
            for step in range(length):
                cx, cy = x + numpy.cos(angle) * step, y + numpy.sin(angle) * step
                relief.shade[int(round(cy)) % SIZE, int(round(cx)) % SIZE] = 4
                if step % 4 == 3:
                    for side in (-1, 1):
                        for twig in range(1, max(2, (length - step) // 2)):
                            tx, ty = cx + numpy.cos(angle + side * numpy.pi / 3) * twig, cy + numpy.sin(angle + side * numpy.pi / 3) * twig
                            relief.shade[int(round(ty)) % SIZE, int(round(tx)) % SIZE] = 4
        relief.mark(x, y, "h", {"h": 4}, {"h": 2})
    return relief


def glass():
    """Bands of light across a clear pane."""
    pieces = Pieces(28, 51)
    relief = Relief(pieces)
    lane = (X + Y) % 256
    for start, width in ((10, 40), (58, 12), (150, 22)):
        band = (lane >= start) & (lane < start + width)
        relief.shade[band] = 1
        relief.shine[band & (lane < start + 1)] = 1
    return relief


def wax():
    """Combs, some of them closed, some with honey."""
    points = [(column * 21.333 + row % 2 * 10.667, row * 18.2857) for row in range(14) for column in range(12)]
    cells = Pieces(20, 61, 0, points)
    relief = Relief(cells)
    inner = (cells.edge >= 1.1) & (cells.edge < 2.2)
    relief.shade[cells.edge < 1.1] = 1
    relief.shade[inner & (cells.lit > 0)] = -1
    relief.shade[inner & (cells.lit <= 0)] = 2
    closed, honey = cells.number % 7 < 2, cells.number % 7 == 4
    relief.shade[(cells.edge >= 2.2) & closed] = 1
    relief.shade[(cells.edge >= 2.2) & honey] = -1
    relief.shine[honey & (numpy.abs(cells.dx + 3) < 1.6) & (numpy.abs(cells.dy + 3) < 1.1)] = 2
    relief.edge = numpy.minimum(cells.edge + 3, Pieces(34, 62).edge)
    return relief


def stone():
    """Hewn slabs."""
    slabs = Pieces(52, 71, 2)
    relief = Relief(slabs)
    grain = noise(64, 72) + noise(128, 73) * 0.6
    relief.shade = slabs.number % 3 // 2
    relief.shade[grain < share(grain, 0.08)] = -1
    relief.shade[grain > share(grain, 0.93)] = 1
    relief.shade[(slabs.edge < 2.4) & (slabs.lit > 0)] = 2
    relief.shade[(slabs.edge < 2.4) & (slabs.lit <= 0)] = -1
    relief.shade[slabs.edge < 1.1] = -2
    return relief


def crystal():
    """Cut in large facets."""
    gems = Pieces(62, 81, 3)
    relief = Relief(gems)
    around = numpy.floor((numpy.arctan2(gems.dy, gems.dx) + numpy.pi) / (numpy.pi / 3) + (gems.number % 7) / 7) % 6
    relief.shade = numpy.array([1, 1, 1, 0, -1, 0])[around.astype(int)]
    relief.shade[gems.edge > 13] = 0
    relief.shade[(gems.edge > 12) & (gems.edge <= 13)] = 1
    relief.shade[gems.edge < 0.8] = 2
    relief.shine[(gems.edge > 12) & (gems.edge <= 13) & (around == 1)] = 2
    for x, y in gems.points[::2]:
        relief.mark(x - 12, y - 10, "..h..\n..h..\nhhHhh\n..h..\n..h..", {"h": 2, "H": 3}, {"h": 1, "H": 2})
    relief.edge = numpy.minimum(gems.edge, Pieces(20, 82).edge)
    return relief


def stained():
    panes = Pieces(42, 91, 2)
    relief = Relief(panes)
    relief.shade = panes.number % 3 // 2
    lane = (X + Y) % 128
    relief.shade[(lane > 30) & (lane < 60)] += 1
    relief.shade[(panes.edge < 2.6) & (panes.lit > 0)] = 2
    relief.shade[panes.edge < 1.6] = -7
    relief.shade[(panes.edge < 0.7) & (panes.lit > 0)] = -6
    relief.edge = numpy.minimum(panes.edge, Pieces(14, 92).edge)
    return relief


def lava():
    """Crust over the glow. Here the seams are the rifts in it."""
    plates = Pieces(40, 101, 1)
    relief = Relief(plates)
    grain = noise(32, 102) + noise(64, 103)
    relief.shade[grain < share(grain, 0.2)] = -1
    relief.shade[grain > share(grain, 0.88)] = 1
    relief.shade[(plates.edge < 7) & (plates.lit > 0)] += 1
    relief.shade[(plates.edge < 7) & (plates.lit <= 0)] -= 1
    ragged = plates.edge + 2.2 * (noise(64, 105) - 0.5)
    relief.edge = numpy.maximum(0, ragged - 3.4 * noise(8, 104) + 0.6)
    return relief


# --- Precious ---

def gilded():
    """Leaf that was laid on in squares and has crinkled."""
    folds = Pieces(40, 111, 0)
    relief = Relief(folds)
    relief.shade = numpy.array([0, 1, 0, 0, 1, 0, 0])[folds.number % 7]
    crease = (folds.edge < 0.7) & (hills(6, 114, 2) > 0.45)
    relief.shade[crease] = 1
    relief.shine[crease & (folds.number % 3 == 0)] = 2
    seam_x, seam_y = (X + 3 * noise(16, 112)) % 64, (Y + 3 * noise(16, 113)) % 64
    relief.shade[(seam_x < 1.2) | (seam_y < 1.2)] = -1
    relief.shade[((seam_x >= 1.2) & (seam_x < 2.2) | (seam_y >= 1.2) & (seam_y < 2.2)) & (noise(32, 115) > 0.4)] = 2
    return relief


def nacre():
    relief = Relief(Pieces(30, 121))
    flow = (hills(3, 122, 2) * 14 + (X + Y) * 4 / 256) % 4
    relief.shade = numpy.array([0, 1, 0, -1])[flow.astype(int)]
    relief.shade[(flow % 1) < 0.12] = 1
    relief.number = (flow * 64).astype(int)
    return relief


def cosmic():
    relief = Relief(Pieces(40, 131))
    cloud = hills(3, 132, 4)
    relief.shade = numpy.digitize(cloud, [share(cloud, q) for q in (0.3, 0.55, 0.75, 0.88, 0.96)]) - 2
    chance = numpy.random.default_rng(133)
    for _ in range(170):
        x, y = chance.integers(0, SIZE, 2)
        relief.mark(x, y, "h", {"h": 3}, {"h": 1 + (chance.random() < 0.3)})
    for x, y in places(64, 64, 24, 134, 0.2):
        relief.mark(x, y, "..h..\n..h..\nhhHhh\n..h..\n..h..", {"h": 2, "H": 4}, {"h": 1, "H": 2})
    relief.number = chance.integers(0, 256, (SIZE, SIZE))
    return relief


# --- Soft ---

def bubble(relief, x, y, radius, rim=1, light=2):
    far = numpy.hypot(wrapped(X - x), wrapped(Y - y))
    ring = numpy.abs(far - radius) < 0.6
    relief.shade[far < radius] = 0
    relief.shade[ring] = rim
    lower = ring & (wrapped(X - x) + wrapped(Y - y) > radius * 0.5)
    relief.shade[lower] = light
    relief.shine[(numpy.abs(wrapped(X - x + radius * 0.4)) < 0.3 + radius / 7) & (numpy.abs(wrapped(Y - y + radius * 0.45)) < 0.6)] = 2


def jelly():
    """Light plays inside."""
    relief = Relief(Pieces(36, 141))
    waves = numpy.abs(hills(4, 142, 2) - 0.5)
    relief.shade[waves < share(waves, 0.13)] = 1
    relief.shine[waves < share(waves, 0.035)] = 1
    for i, (x, y) in enumerate(places(64, 64, 16, 144, 0.2)):
        bubble(relief, x, y, 3 + i % 3 * 1.5)
    return relief


def soda():
    relief = Relief(Pieces(30, 151))
    chance = numpy.random.default_rng(152)
    taken = []
    for radius, count in ((9, 9), (6, 18), (4, 34), (2.5, 60)):
        for _ in range(count):
            for _ in range(30):
                x, y = chance.random(2) * SIZE
                if all(numpy.hypot(wrapped(x - a), wrapped(y - b)) > radius + r + 5 for a, b, r in taken):
                    taken.append((x, y, radius))
                    bubble(relief, x, y, radius)
                    break
    return relief


def popit():
    """Domes in rows, one every 16 texels."""
    dx, dy = X % 16 - 7.5, Y % 16 - 7.5
    far = numpy.hypot(dx, dy)
    relief = Relief(Pieces(16, 161, 0, [(x + 7.5, y + 7.5) for y in range(0, 256, 16) for x in range(0, 256, 16)]))
    light = -dx - dy
    dome = far < 6.3
    relief.shade[dome] = numpy.digitize(light[dome], [-5.5, 5.5]) - 1
    relief.shade[(far >= 6.3) & (far < 7.4) & (light < 1)] = -2
    relief.shade[(far >= 6.3) & (far < 7.4) & (light >= 1)] = 1
    relief.shine[(numpy.abs(dx + 2) < 1.1) & (numpy.abs(dy + 3.5) < 0.6)] = 2
    relief.shine[(numpy.abs(dx + 3.5) < 0.6) & (numpy.abs(dy + 2.5) < 0.6)] = 2
    relief.edge = far
    return relief


STITCH = """
a.....bb
aa...bbb
caa.bbbd
ccaabbdd
.ccabdd.
..ccdd..
"""


def knit():
    """Stitches 8 wide and 8 tall: two strands that meet at the bottom."""
    relief = Relief(Pieces(8, 171, 0, [(x + 4, y + 4) for y in range(0, 256, 8) for x in range(0, 256, 8)]))
    x, y = X % 8, Y % 8
    left = x < 4
    along = numpy.where(left, y - x * 1.0, y - (7 - x) * 1.0)  # how far down the strand
    strand = along % 8
    relief.shade = numpy.where(strand < 1, -3, numpy.where(strand < 3, 1, numpy.where(strand < 6, 0, -1)))
    relief.shade = numpy.where(~left, relief.shade - (strand >= 1), relief.shade)
    relief.shade[(x == 0)] -= 1
    return relief


def crepe():
    """The lace that a hot pan leaves."""
    relief = Relief(Pieces(40, 181))
    density = hills(3, 182, 2)
    chance = numpy.random.default_rng(183)
    for _ in range(420):
        x, y = chance.integers(0, SIZE, 2)
        here = density[y, x]
        if chance.random() > here * 1.3:
            continue
        radius = 1.5 + chance.random() * 5 * here
        far = numpy.hypot(wrapped(X - x), wrapped(Y - y) * 1.15) + 1.2 * (noise(64, 184) - 0.5)
        ring = numpy.abs(far - radius) < 0.75
        relief.shade[ring] = numpy.maximum(relief.shade[ring] - 1, -2)
        relief.shade[(far < radius - 0.75) & (relief.shade == 0)] = 1
    return relief


def pixel():
    relief = Relief(Pieces(4, 7, 0, [(2, 2)]))
    x, y = X % 4, Y % 4
    relief.edge = numpy.minimum(numpy.minimum(x, 3 - x), numpy.minimum(y, 3 - y))
    relief.shade[(x == 3) | (y == 3)] = -1
    relief.shade[(x == 0) & (y < 3) | (y == 0) & (x < 3)] = 1
    relief.number = numpy.random.default_rng(8).integers(0, 256, (64, 64)).repeat(4, 0).repeat(4, 1)
    return relief


# In the order of the styles' numbers.
STYLES = (raw, tanghulu, frozen, glass, wax, gilded, pixel, stone, food, crystal,
          cosmic, jelly, nacre, soda, stained, lava, popit, knit, crepe)
COLUMNS = 5


def make():
    rows = -(-len(STYLES) // COLUMNS)
    sheet = numpy.zeros((rows * SIZE, COLUMNS * SIZE, 4), numpy.uint8)
    for i, style in enumerate(STYLES):
        # Counted from the bottom, as textures are.
        row, column = rows - 1 - i // COLUMNS, i % COLUMNS
        sheet[row * SIZE:(row + 1) * SIZE, column * SIZE:(column + 1) * SIZE] = style().sheet()
    os.makedirs(ASSETS + "/Art/Surface", exist_ok=True)
    Image.fromarray(sheet, "RGBA").save(ASSETS + "/Art/Surface/relief.png", optimize=True)


if __name__ == "__main__":
    make()
