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


def make():
    body = Picture(19, 18).rows(BODY, KEY, 1, 1)
    body.outline().save("Art/Minion/body", ppu=36)
    Picture(10, 4).rows(EYES, {"i": "ink", "w": "cream.4"}).save("Art/Minion/eyes", ppu=36)
    Picture(10, 4).rows(LIDS, {"i": "ink", "r": "red.2"}).save("Art/Minion/lids", ppu=36)
    Picture(6, 4).rows(".oooo.\norsrdo\norrrdo\n.oooo.", {"o": "ink", "r": "red.1", "s": "red.2", "d": "red.0"}).save("Art/Minion/foot", ppu=36)
    Picture(5, 5).rows(".ooo.\nosrro\norrdo\norddo\n.ooo.", {"o": "ink", "r": "red.2", "s": "red.3", "d": "red.1"}).save("Art/Minion/hand", ppu=36)
