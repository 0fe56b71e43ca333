"""The small fruit that helps: a berry with eyes, hands and feet as parts of its own."""

from pixels import Picture

BODY = """
......gg.gg......
...hg.hgggg.gg...
..hhgghhggggggg..
.sshhghghgghgfrr.
ssssshsgrgrfrrrrd
sswsrrrrrrrrwrrrd
ssrrrrrrrrrrrrrdd
ssrrrrrrrrrrrrrdd
srrrrrrrrrrrrrrdd
srrrrriiiirrrrrdd
.rrrrrrttrrrrrdd.
.rwrrrrrrrrrwrdd.
..rrrrrrrrrrrdd..
...rrrwrrrrddd...
....rrrrrddd.....
......rrdd.......
"""

EYES = """
.ii....ii.
iwii..iwii
iiii..iiii
.ii....ii.
"""

# Closed in its sleep: skin over the eyes, with two lashes.
LIDS = """
.rr....rr.
rrrr..rrrr
irrirrirri
.ii....ii.
"""

KEY = {"h": "green.3", "g": "green.2", "f": "green.1", "s": "red.3", "r": "red.2", "d": "red.1", "w": "gold.3", "i": "ink", "t": "rose.3"}


FOOT = """
.oooo.
orsrdo
orrrdo
.oooo.
"""

HAND = """
.ooo.
osrro
orrdo
orddo
.ooo.
"""

LIMB = {"o": "ink", "r": "red.1", "s": "red.2", "d": "red.0"}


def rimmed(part):
    """With a pale rim around the dark one: it walks on red fruit too."""
    large = Picture(part.width + 2, part.height + 2)
    return large.stamp(part, 1, 1).outline("cream.3")


def make():
    rimmed(Picture(19, 18).rows(BODY, KEY, 1, 1).outline()).save("Art/Minion/body", ppu=36)
    Picture(10, 4).rows(EYES, {"i": "ink", "w": "cream.4"}).save("Art/Minion/eyes", ppu=36)
    Picture(10, 4).rows(LIDS, {"i": "ink", "r": "red.2"}).save("Art/Minion/lids", ppu=36)
    rimmed(Picture(6, 4).rows(FOOT, LIMB)).save("Art/Minion/foot", ppu=36)
    rimmed(Picture(5, 5).rows(HAND, KEY | {"o": "ink"})).save("Art/Minion/hand", ppu=36)
