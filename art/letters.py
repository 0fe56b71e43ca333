"""The stamp face: chunky capitals, digits and signs for stamped numbers, drawn as small patterns and doubled.

Written as assets/Fonts/Stamp.bdf, which the engine reads like any other font. Small letters look like capitals.
"""

import os

from pixels import ASSETS

EM, ASCENT, DESCENT = 16, 11, 3

# Five rows each; a square becomes two by two pixels.
PATTERNS = """
A .##. #..# #### #..# #..#
B ###. #..# ###. #..# ###.
C .### #... #... #... .###
D ###. #..# #..# #..# ###.
E #### #... ###. #... ####
F #### #... ###. #... #...
G .### #... #.## #..# .###
H #..# #..# #### #..# #..#
I # # # # #
J ..## ...# ...# #..# .##.
K #..# #.#. ##.. #.#. #..#
L #... #... #... #... ####
M #...# ##.## #.#.# #...# #...#
N #..# ##.# #.## #..# #..#
O .##. #..# #..# #..# .##.
P ###. #..# ###. #... #...
Q .##. #..# #..# #.#. .#.#
R ###. #..# ###. #.#. #..#
S .### #... .##. ...# ###.
T ##### ..#.. ..#.. ..#.. ..#..
U #..# #..# #..# #..# .##.
V #...# #...# #...# .#.#. ..#..
W #...# #...# #.#.# ##.## #...#
X #...# .#.#. ..#.. .#.#. #...#
Y #...# .#.#. ..#.. ..#.. ..#..
Z #### ...# .##. #... ####
0 .##. #..# #..# #..# .##.
1 .#. ##. .#. .#. ###
2 ###. ...# .##. #... ####
3 ###. ...# .##. ...# ###.
4 #..# #..# #### ...# ...#
5 #### #... ###. ...# ###.
6 .##. #... ###. #..# .##.
7 #### ...# ..#. .#.. .#..
8 .##. #..# .##. #..# .##.
9 .##. #..# .### ...# .##.
! # # # . #
? ###. ...# .##. .... .#..
. . . . . #
, . . . # #
: . # . # .
; . # . # #
' # # . . .
" #.# #.# ... ... ...
+ ... .#. ### .#. ...
- ... ... ### ... ...
− ... ... ### ... ...
– ... ... ### ... ...
× ... ... #.# .#. #.#
* ... #.# .#. #.# ...
/ ..# ..# .#. #.. #..
% ##..# ##.#. ..#.. .#.## #..##
= ... ### ... ### ...
( .# #. #. #. .#
) #. .# .# .# #.
[ ## #. #. #. ##
] ## .# .# .# ##
< ..# .#. #.. .#. ..#
> #.. .#. ..# .#. #..
& .##. #... .##. #.## .##.
# .#.#. ##### .#.#. ##### .#.#.
_ ... ... ... ... ###
· . . # . .
… ..... ..... ..... ..... #.#.#
∞ ..... ##.## #.#.# ##.## .....
"""


SQUARE = "×*∞&%"  # too small for rounding
STEMMED = "BDPR"  # their left corners are sharp, so that a D is no O
ZERO_STROKE = [(5, 2), (5, 3), (4, 4), (3, 5), (2, 6), (2, 7)]  # for the same reason


def doubled(letter, rows):
    """Two by two pixels for each square; corners are rounded off, diagonal steps filled."""
    width, height = len(rows[0]), len(rows)

    def ink(x, y):
        return 0 <= x < width and 0 <= y < height and rows[y][x] == "#"

    picture = [[ink(x // 2, y // 2) for x in range(2 * width)] for y in range(2 * height)]
    for y in range(height if letter not in SQUARE else 0):
        for x in range(width):
            if not ink(x, y):
                continue
            for dx in (-1, 1):
                for dy in (-1, 1):
                    # Where two strokes meet, not at the end of one.
                    corner = not ink(x + dx, y) and not ink(x, y + dy) and not ink(x + dx, y + dy)
                    if corner and not (letter in STEMMED and dx < 0) and ink(x - dx, y) and ink(x, y - dy):
                        picture[2 * y + (dy > 0)][2 * x + (dx > 0)] = False
                    # A diagonal step is filled.
                    if ink(x + dx, y + dy) and not ink(x + dx, y) and not ink(x, y + dy):
                        picture[2 * y + (dy > 0)][2 * (x + dx) + (dx < 0)] = True
    for x, y in ZERO_STROKE if letter == "0" else []:
        picture[y][x] = True
    return picture


def glyph(code, letter, rows):
    picture = doubled(letter, rows)
    width, height = len(picture[0]), len(picture)
    lines = []
    for row in picture:
        bits = "".join("1" if p else "0" for p in row).ljust((width + 7) // 8 * 8, "0")
        lines.append(f"{int(bits, 2):0{len(bits) // 4}X}")
    return "\n".join([f"STARTCHAR U{code:04X}", f"ENCODING {code}", f"SWIDTH {(width + 1) * 1000 // EM} 0", f"DWIDTH {width + 1} 0",
                      f"BBX {width} {height} 0 0", "BITMAP", *lines, "ENDCHAR"])


def make():
    glyphs = {32: "STARTCHAR space\nENCODING 32\nSWIDTH 312 0\nDWIDTH 5 0\nBBX 0 0 0 0\nBITMAP\nENDCHAR"}
    for line in PATTERNS.strip().splitlines():
        letter, *rows = line.split()
        glyphs[ord(letter)] = glyph(ord(letter), letter, rows)
        if letter.isalpha():
            glyphs[ord(letter.lower())] = glyph(ord(letter.lower()), letter, rows)
    head = f"""STARTFONT 2.1
FONT -marrowvane-stamp-bold-r-normal--{EM}-{EM * 10}-72-72-p-0-iso10646-1
SIZE {EM} 72 72
FONTBOUNDINGBOX 10 {ASCENT + DESCENT} 0 -{DESCENT}
STARTPROPERTIES 4
PIXEL_SIZE {EM}
FONT_ASCENT {ASCENT}
FONT_DESCENT {DESCENT}
CHARSET_REGISTRY "ISO10646"
ENDPROPERTIES
CHARS {len(glyphs)}
"""
    os.makedirs(ASSETS + "/Fonts", exist_ok=True)
    with open(ASSETS + "/Fonts/Stamp.bdf", "w") as file:
        file.write(head + "\n".join(glyphs[code] for code in sorted(glyphs)) + "\nENDFONT\n")
