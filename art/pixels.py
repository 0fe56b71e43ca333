"""Pixel pictures made from shapes, light and rows of text, all in one palette."""

import json
import os

import numpy
from PIL import Image

HERE = os.path.dirname(os.path.abspath(__file__))
ASSETS = os.path.join(HERE, "..", "assets")


def read_palette():
    shades = {}
    with open(os.path.join(HERE, "palette.txt"), encoding="utf-8") as lines:
        for line in lines:
            words = line.split("#")[0].split()
            if words:
                shades[words[0]] = [tuple(bytes.fromhex(word)) for word in words[1:]]
    return shades


PALETTE = read_palette()


def colour(name):
    """The colour behind "red.2"; a bare name is its first shade, a # colour is itself."""
    if name.startswith("#"):
        return tuple(bytes.fromhex(name[1:]))
    ramp, _, shade = name.partition(".")
    return PALETTE[ramp][int(shade or 0)]


def ramp(name, count=5):
    return [f"{name}.{shade}" for shade in range(count)]


class Picture:
    """Rows of opaque or clear pixels, the top row first."""

    def __init__(self, width, height, fill=None):
        self.width, self.height = width, height
        self.rgb = numpy.zeros((height, width, 3), numpy.uint8)
        self.solid = numpy.zeros((height, width), bool)
        # The middle of every pixel, for the shapes.
        self.y, self.x = numpy.mgrid[0:height, 0:width].astype(float)
        if fill:
            self.fill(numpy.ones_like(self.solid), fill)

    # Shapes answer which pixels they cover.

    def ellipse(self, cx, cy, rx, ry):
        return ((self.x - cx) / rx) ** 2 + ((self.y - cy) / ry) ** 2 <= 1

    def polygon(self, *points):
        inside = numpy.zeros_like(self.solid)
        for (x0, y0), (x1, y1) in zip(points, points[1:] + points[:1]):
            if y0 != y1:
                crosses = (y0 > self.y) != (y1 > self.y)
                inside ^= crosses & (self.x < (x1 - x0) * (self.y - y0) / (y1 - y0) + x0)
        return inside

    def blob(self, *points):
        """A closed curve through the points."""
        curve = []
        count = len(points)
        for i in range(count):
            a, b, c, d = (numpy.array(points[(i + k) % count], float) for k in (-1, 0, 1, 2))
            for t in numpy.arange(0, 1, 1 / 12):
                curve.append(tuple(0.5 * (2 * b + (c - a) * t + (2 * a - 5 * b + 4 * c - d) * t**2
                                          + (3 * b - a - 3 * c + d) * t**3)))
        return self.polygon(*curve)

    def line(self, x0, y0, x1, y1, thickness=1.0):
        length = (x1 - x0) ** 2 + (y1 - y0) ** 2 or 1
        t = numpy.clip(((self.x - x0) * (x1 - x0) + (self.y - y0) * (y1 - y0)) / length, 0, 1)
        return numpy.hypot(self.x - x0 - t * (x1 - x0), self.y - y0 - t * (y1 - y0)) <= thickness / 2

    # Painting.

    def fill(self, where, name):
        self.rgb[where] = colour(name)
        self.solid |= where
        return self

    def round(self, where, centre, radius, shades, steps=(-0.2, 0.25, 0.68, 0.92)):
        """Lights a shape like a ball from the upper left, in whole shades."""
        dx, dy = (self.x - centre[0]) / radius[0], (self.y - centre[1]) / radius[1]
        light = -0.5 * dx - 0.6 * dy + 0.62 * numpy.sqrt(numpy.clip(1 - dx**2 - dy**2, 0, None))
        level = numpy.digitize(light, steps)
        for shade, name in enumerate(shades):
            self.fill(where & (level == shade), name)
        return self

    def dots(self, name, places):
        """Single pixels: "3,4 5,6"; a run reads "3-6,4"."""
        for place in places.split():
            columns, row = place.split(",")
            first, _, last = columns.partition("-")
            for column in range(int(first), int(last or first) + 1):
                self.rgb[int(row), column] = colour(name)
                self.solid[int(row), column] = True
        return self

    def rows(self, text, key, x=0, y=0):
        """Letters by the key; a dot or a blank leaves the pixel, "_" clears it."""
        for row, letters in enumerate(text.strip("\n").split("\n")):
            for column, letter in enumerate(letters):
                if letter == "_":
                    self.solid[y + row, x + column] = False
                elif letter not in " .":
                    self.rgb[y + row, x + column] = colour(key[letter])
                    self.solid[y + row, x + column] = True
        return self

    def clear(self, where):
        self.solid &= ~where
        return self

    def stamp(self, other, x, y):
        for row in range(other.height):
            for column in range(other.width):
                if other.solid[row, column] and 0 <= y + row < self.height and 0 <= x + column < self.width:
                    self.rgb[y + row, x + column] = other.rgb[row, column]
                    self.solid[y + row, x + column] = True
        return self

    def rim(self, shape=None):
        """The clear pixels that touch a shape, by default all that is painted."""
        shape = self.solid if shape is None else shape
        near = numpy.zeros_like(shape)
        near[1:] |= shape[:-1]
        near[:-1] |= shape[1:]
        near[:, 1:] |= shape[:, :-1]
        near[:, :-1] |= shape[:, 1:]
        return near & ~shape

    def outline(self, name="ink"):
        return self.fill(self.rim(), name)

    # Other views of the same picture.

    def part(self, x, y, width, height):
        piece = Picture(width, height)
        piece.rgb[:] = self.rgb[y:y + height, x:x + width]
        piece.solid[:] = self.solid[y:y + height, x:x + width]
        return piece

    def mirrored(self):
        twin = Picture(self.width, self.height)
        twin.rgb[:], twin.solid[:] = self.rgb[:, ::-1], self.solid[:, ::-1]
        return twin

    def trimmed(self):
        rows, columns = numpy.where(self.solid.any(1))[0], numpy.where(self.solid.any(0))[0]
        return self.part(columns[0], rows[0], columns[-1] - columns[0] + 1, rows[-1] - rows[0] + 1)

    def enlarged(self, times):
        large = Picture(self.width * times, self.height * times)
        large.rgb[:] = self.rgb.repeat(times, 0).repeat(times, 1)
        large.solid[:] = self.solid.repeat(times, 0).repeat(times, 1)
        return large

    def image(self):
        alpha = numpy.where(self.solid, 255, 0).astype(numpy.uint8)
        rgb = numpy.where(self.solid[..., None], self.rgb, 0).astype(numpy.uint8)
        return Image.fromarray(numpy.dstack([rgb, alpha]), "RGBA")

    def save(self, name, **sprite):
        """Writes assets/<name>.png; what the sprite has of its own (ppu, pivot, border) is kept for its folder's list."""
        path = os.path.join(ASSETS, name + ".png")
        os.makedirs(os.path.dirname(path), exist_ok=True)
        self.image().save(path, optimize=True)
        if sprite:
            folder, _, file = name.rpartition("/")
            SPRITES.setdefault(folder, []).append({"name": file} | sprite)
        return self


SPRITES = {}


def write_sprites():
    """One list in each folder for the sprites that aren't plain pictures."""
    for folder, sprites in SPRITES.items():
        with open(os.path.join(ASSETS, folder, "sprites.json"), "w", encoding="utf-8") as out:
            lines = ",\n".join("  " + json.dumps(sprite) for sprite in sprites)
            out.write('{"sprites": [\n' + lines + "\n]}\n")


def sheet(cells):
    """Cells of one size side by side."""
    strip = Picture(sum(cell.width for cell in cells), cells[0].height)
    x = 0
    for cell in cells:
        strip.stamp(cell, x, 0)
        x += cell.width
    return strip
