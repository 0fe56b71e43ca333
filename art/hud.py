"""Small things that are counted, and the hand that points."""

from pixels import Picture

BRASS = {"o": "ink", "l": "gold.4", "h": "gold.3", "m": "gold.2", "d": "gold.1"}
PAPER = {"o": "ink", "r": "rose.3", "s": "rose.4", "q": "rose.2", "g": "cream.4"}
GLASS = {"o": "ink", "c": "cream.4", "k": "red.3", "K": "red.1", "w": "rose.4", "j": "rose.2", "J": "rose.1", "p": "cream.3",
         "q": "cream.1"}
HULL = {"o": "ink", "l": "brown.4", "m": "brown.3", "d": "brown.2"}
GLOVE = {"o": "ink", "w": "cream.4", "s": "cream.2", "r": "red.2", "d": "red.1", "l": "red.3", "g": "gold.3"}

COIN = """
...oooo...
.oollhhoo.
.olhhhhmo.
olhhdlhmdo
olhhdlhmdo
ohhhdlmmdo
ohhmdlmmdo
.ohmmmmdo.
.oommddoo.
...oooo...
"""

# On the field, where a pixel is a texel.
SMALL_COIN = """
..ooo..
.olhho.
olhdhmo
ohhdhmo
ohhdmdo
.ommdo.
..ooo..
"""

JAM = """
...ooooooo...
..ockckckco..
.okckckckcKo.
.ocKcKcKcKco.
..ooooooooo..
.owjjjjjjjJo.
owwjjjjjjjjJo
owjpppppppjJo
owjppjjpppjJo
owjpjjjjppjJo
owjpqjjqqpjJo
ojjqqqqqqqjJo
ojjjjjjjjjJJo
.ojjjjjjJJJo.
..ooooooooo..
"""

TICKET = """
.oooooooooooooo.
orrrorrrrrrrrrro
orssorsssssssrro
orsrrsrrgrrrssro
oosrosrrgrrrsrqo
..orrsgggggrsqo.
..oroqrgggrrqqo.
oorrrqrgrgrrqrqo
orqqoqrrrrrrqqqo
orqqoqqqqqqqqqqo
oqqqoqqqqqqqqqqo
.oooooooooooooo.
"""

SEED = """
...oo...
..olmo..
.ollmmo.
.olmmdo.
olmmmddo
olmmmddo
.ommddo.
..oooo..
"""

HAND = """
.....oo........
....owso.......
....owso.......
....owso.......
....owsooo.....
....owsowsoo...
.oo.owsowsoso..
owsoowwwwwwsso.
owwsowwwwwwwso.
.owwwwwwwwwwso.
..owwwwwwwwwso.
..owwwwwwwwsso.
...owwwwwwsso..
...olrrrrrrdo..
...olrrrrrrdo..
....oooooooo...
"""

# The finger bends: its tip stays on the point.
PRESSED = """
.....oo........
....owso.......
....owsooo.....
....owsowsoo...
.oo.owsowsoso..
owsoowwwwwwsso.
owwsowwwwwwwso.
.owwwwwwwwwwso.
..owwwwwwwwwso.
..owwwwwwwwsso.
...owwwwwwsso..
...olrrrrrrdo..
...olrrrrrrdo..
....oooooooo...
"""

# Two fingers hold something from above; it begins at their tips.
LIFTING = """
....oooooooo...
...olrrrrrrdo..
...olrrrrrrdo..
...owwwwwwsso..
..owwwwwwwwsso.
..owwwwwwwwwso.
.owwwwwwwwwwso.
.owwwwwwwwwwso.
.owwsowwsowsso.
.owwsowwsosso..
..owsowwsoooo..
..owwowso......
...owwso.......
....ooo........
"""

# What flashes around the fingertip while it rests on something that can be pressed.
SPARKS = ("", "..g.....g\n...g...g.", ".g.......g\n..g.....g.\n...........\ng.........g", "g.........g\n...........\n...........\n...........")


def coin():
    return Picture(10, 10).rows(COIN, BRASS)


def ticket():
    return Picture(16, 12).rows(TICKET, PAPER)


def cursor(rows, sparks=""):
    """Three pixels a texel; the fingertip is pixel (19, 5)."""
    hand = Picture(16, 16).rows(rows, GLOVE)
    return (hand.rows(sparks, GLOVE) if sparks else hand).enlarged(3)


def make():
    Picture(7, 7).rows(SMALL_COIN, BRASS).save("Art/Hud/coin", ppu=36)
    Picture(13, 15).rows(JAM, GLASS).save("Art/Hud/jam", ppu=36)
    ticket().save("Art/Hud/ticket", ppu=36)
    Picture(8, 8).rows(SEED, HULL).save("Art/Hud/seed", ppu=36)
    for frame, sparks in enumerate(SPARKS):
        cursor(HAND, sparks).save(f"Cursors/cursor_normal_{frame}")
    cursor(PRESSED).save("Cursors/cursor_pressed_0")
    cursor(LIFTING).save("Cursors/cursor_lifting")
