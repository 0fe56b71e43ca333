"""What the game plays for each picture, and which part of the screen is kept."""

# Sweeps over the cutlery until it stands all over the field. Screens of 3200 × 1800 show it large: the field alone fills the picture.
FIELD = 3200, 1800


def sweeps(*ways):
    return "wait 0.5\n" + "\n".join(f"sweep {way} 0.3\nwait 0.7" for way in ways) + "\n"


SPREAD = sweeps("1300 700 1900 1100", "1900 700 1300 1100", "1300 900 1900 900", "1500 600 1700 1300", "1200 800 2000 1000", "2000 700 1100 1200")

SHOTS = {
    # The first boss falls: a strawberry tears through the pineapple, and forks fly.
    "boss": {
        "save": {"level": 9, "cutlery": (20, 11, 7)}, "screen": FIELD, "cut": (670, 356), "seed": 20,
        "script": SPREAD + "bring fruit\nwait 0.97" + "".join(f"\nsweep {x} 600 {x + 100} 1600 0.08" for x in (1900, 1700, 1500, 1300)),
    },
    # The whole table is sucked into the pot, and the shop with it.
    "pot": {
        "save": {"level": 32, "cutlery": (20, 16, 14, 12, 10, 10, 8), "jam": 500}, "profile": "phone", "screen": (1920, 1080),
        "script": "wait 1\nsweep 400 300 1200 800 0.5\nwait 0.4\nsweep 1200 300 900 1050 0.5\nwait 1\nbring ascension\nwait 3.75",
    },
    # Late play: all seven tools on stained glass, and a great sword in the air.
    "glass": {
        "save": {"level": 51, "cutlery": (6, 5, 5, 4, 4, 3, 3), "tree": (("first_bite", 1), ("flip", 1), ("minions", 1), ("minion_more", 2))},
        "screen": FIELD, "cut": (520, 225), "seed": 5,
        "script": SPREAD + "move 100 1700\nwait 5\nbring flip\nwait 1\nbring flip\nwait 0.5" + "\nbring flip\nwait 0.13" * 7,
    },
    # The hamster on the hill of fruit, and the golden window that it looks at.
    "planets": {"screen": (2880, 1620), "cut": (570, 275), "name": (520, 70, 5), "script": "wait 0.5\nbring planets\nwait 3"},
}
