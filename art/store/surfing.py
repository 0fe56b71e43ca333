"""The hamster surfs over a strawberry full of forks."""

import math
import os

import numpy
from PIL import Image

from pixels import ASSETS, Picture, colour

WIDTH, HEIGHT, TEXEL = 128, 72, 15
HAMSTER = 87, 27                        # the middle of its cell
FORKS = (14, 41), (38, 33), (114, 37)   # that stand in the fruit
WAKE = (73, 48), (67, 43), (61, 40), (54, 40), (59, 43), (55, 45), (50, 51)
DROPS = (50, 38), (56, 35), (47, 43), (63, 35)


def asset(name):
    return Image.open(os.path.join(ASSETS, "Art", name + ".png")).convert("RGBA")


def write_name(picture, x, y, texel):
    logo = asset("Title/logo")
    logo = logo.resize((logo.width * texel, logo.height * texel), Image.NEAREST)
    picture.paste(logo, (x, y), logo)


def forged(shape):
    """In steel that the light meets from the left, and in a dark line of one pixel."""
    wide = numpy.pad(numpy.array(shape), ((1, 1), (1, 1), (0, 0)))
    solid = wide[..., 3] > 127
    left, right = numpy.roll(solid, 1, 1), numpy.roll(solid, -1, 1)
    near = numpy.roll(solid, 1, 0) | numpy.roll(solid, -1, 0) | left | right
    for where, name in ((solid, "steel.3"), (solid & ~right, "steel.2"), (solid & ~left, "steel.4"), (near & ~solid, "ink")):
        wide[where] = (*colour(name), 255)
    return Image.fromarray(wide)


def sky(p):
    """The title's evening; its rays come from behind the hamster."""
    x, y = HAMSTER
    angle, distance = numpy.arctan2(p.y - y, p.x - x) + 0.1, numpy.hypot(p.x - x, p.y - y)
    ray = (angle / (2 * math.pi) * 14) % 1 < 0.45
    level = numpy.clip(2 + 2 * ray - distance // 24, 0, 4)
    for step, shade in enumerate(("#211c30", "#33223a", "#4c2c40", "#7a4448", "#b06a4c")):
        p.fill(level == step, shade)


def strawberry(p):
    """So large that only its back is seen."""
    cx, cy, rx, ry = 74, 128, 104, 82
    berry = p.ellipse(cx, cy, rx, ry)
    depth = numpy.hypot((p.x - cx) / rx, (p.y - cy) / ry)
    light = (p.x - cx) / rx + (p.y - cy) / ry * 0.4
    p.fill(berry, "red.2")
    p.fill(berry & (light > 0.12), "red.1")
    p.fill(berry & (depth > 0.955) & (light < 0.05), "red.3")
    p.fill(berry & (depth > 0.985) & (light < -0.42), "red.4")
    # Golden seeds in dimples, in rows around it.
    for row, count in ((0, 9), (1, 8), (2, 7)):
        for i in range(-count, count + 1):
            turn, far = (i + row % 2 / 2) * 0.17, 0.88 - 0.125 * row
            x, y = int(cx + rx * far * math.sin(turn)), int(cy - ry * far * math.cos(turn))
            if 0 <= x < WIDTH - 6 and y < HEIGHT - 6:
                p.rows("..ddd..\n.dsssl.\n.dsssl.\n.dsssl.\n..dsl..\n...l...", {"d": "red.0", "s": "gold.3", "l": "red.3"}, x, y)
    p.fill(p.rim(berry), "ink")


def enlarged(sprite):
    return sprite.resize((sprite.width * TEXEL, sprite.height * TEXEL), Image.NEAREST)


def paint():
    p = Picture(WIDTH, HEIGHT)
    sky(p)
    strawberry(p)
    wake = p.polygon(*WAKE)
    for x, y in DROPS:
        wake |= (p.x >= x) & (p.x < x + 2) & (p.y >= y) & (p.y < y + 2)
    p.fill(wake, "red.3").fill(wake & ~numpy.roll(wake, 1, 0), "red.4").fill(p.rim(wake), "ink")
    fork = forged(asset("Story/fork"))
    fork = fork.crop((0, 0, fork.width, fork.height - 4))  # the rest is in the fruit
    for x, y in FORKS:
        p.fill(p.ellipse(x + 4, y + fork.height - 1, 6.9, 1.9), "red.0")
    picture = p.image()
    for x, y in FORKS:
        picture.paste(fork, (x, y), fork)
    picture = enlarged(picture.convert("RGB"))

    surfer = asset("Title/surfboard")
    hamster = asset("Title/surf").crop((3 * 64, 0, 4 * 64, 64))
    surfer.paste(hamster, (0, 0), hamster)
    surfer = enlarged(surfer).rotate(7, Image.BICUBIC)
    picture.paste(surfer, ((HAMSTER[0] - 32) * TEXEL, (HAMSTER[1] - 32) * TEXEL), surfer)
    write_name(picture, 50, 30, 4)
    return picture
