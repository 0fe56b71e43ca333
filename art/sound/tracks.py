"""The six pieces of music. They share one key family, C major with its A minor, and one theme.

The game plays them at these gains, which level masters of different loudness; so each is
mastered against its own.
"""
from instruments import (brush, celesta, clap, harp, hat, kalimba, kick, marimba, nylon, ocarina, pad, piano,
                         pizzicato, reed, rhodes, shaker, snap, strings, tambourine, tap, tuba, upright, wood)
from score import Track, arpeggio, beats, changes, comp, melody, shifted, walk

MATCH = dict(title=0.740982, field=0.408987, shop=0.466827, honey=0.376911, crepe=0.358185, ending=0.358797)

# How much louder each is played than full scale allows to write it: the game's own gains would leave it behind the cutlery.
# The ending is heard at the volume of the effects, twice that of the others.
GAIN = dict(title=9, field=9, shop=9, honey=9, crepe=9, ending=3)

# The theme: it climbs a chord like someone reaching for a fruit, and comes down by steps.
THEME_CHORDS = "C69 | Am7 | Fmaj7 | G9sus | Em7 | Am7 | Dm7 | G13"
THEME = """g4/.5 c5/.5 e5/1 g5/1 e5/1 | d5/1.5 c5/.5 a4/1 r/1 | a4/.5 c5/.5 e5/1 a5/1 g5/1 | e5/1.5 d5/.5 d5/1 r/1
           g4/.5 b4/.5 e5/1 g5/1 a5/1 | g5/1.5 e5/.5 c5/1 r/1 | f5/1 e5/.5 d5/.5 a4/1 c5/1 | d5/1 b4/1 r/2"""
THEME_HOME = """g4/.5 c5/.5 e5/1 g5/1 e5/1 | d5/1.5 c5/.5 a4/1 r/1 | a4/.5 c5/.5 e5/1 a5/1 b5/1 | g5/1.5 e5/.5 d5/1 r/1
                g4/.5 b4/.5 e5/1 g5/1 a5/1 | g5/1 e5/.5 d5/.5 c5/1 e5/1 | f5/1 e5/.5 d5/.5 b4/1 d5/1 | c5/3 r/1"""


def at(bar, notes, beats_a_bar=4):
    return shifted(notes, bar * beats_a_bar)


# The field in eights of bars: chords, how the guitar breaks them, whether brushes play along, and who sings what.
FIELD = [
    (THEME_CHORDS, [0, 2, 1, 2, 3, 2, 1, 2], True, marimba, THEME),
    (THEME_CHORDS, [0, None, 2, 1, 3, None, 2, 1], True, kalimba, """r/2 g5/.5 e5/.5 r/1 | r/4 | r/2 c6/.5 a5/.5 r/1 | r/4
        r/2 b5/.5 g5/.5 r/1 | r/3 e5/.5 g5/.5 | a5/1.5 r/2.5 | r/2 d5/.5 g5/.5 b5/1"""),
    ("Fmaj9 | Em7 | Dm7 | Cmaj7 | Fmaj9 | Em7 Am7 | Dm7 | G9sus", [0, 1, 2, 3, 2, 1, 2, 1], True, marimba, """a5/1.5 g5/.5 e5/2 | g5/1.5 e5/.5 d5/2
        f5/1.5 e5/.5 c5/1 a4/1 | e5/3 r/1 | c5/.5 e5/.5 a5/1 g5/.5 e5/.5 c5/1 | d5/1 b4/1 c5/1 e5/1 | f5/.5 a5/.5 g5/1 f5/.5 e5/.5 d5/1 | d5/2 r/2"""),
    ("Am7 | Em7 | Fmaj7 | C69/G | Am7 | Em7 | Fmaj9 | G6", [0, 1, 2, 1, 3, 1, 2, 1], False, None, ""),
    ("Am7 | Fmaj7 | C69/G | G6 | Am7 | Dm7 | Fmaj7 G9sus | C69 G9sus", [0, None, 1, None, 2, None, 1, None], False, ocarina, """e5/3 d5/1 | c5/3 r/1
        g4/1 c5/1 e5/2 | d5/3 r/1 | e5/2 g5/1 a5/1 | f5/3 e5/1 | e5/2 d5/2 | c5/2 r/2"""),
    ("Fmaj9 | Em7 | Dm7 | G9sus | Fmaj9 | Em7 | Dm7 | G13", [0, 2, 3, 2, 1, 2, 3, 2], True, None, ""),
    ("Am7 | Em7 | Fmaj7 | C69 | Dm7 | Am7 | Fmaj9 | G9sus", [0, 1, 3, 1, 2, 1, 3, 1], True, marimba, """a4/1 c5/.5 e5/.5 d5/2 | b4/1.5 g4/.5 e4/2
        a4/1 c5/1 f5/1 e5/1 | g4/3 r/1 | f4/.5 a4/.5 d5/1 c5/2 | a4/1.5 c5/.5 e5/2 | g5/1 e5/1 c5/1 a4/1 | d5/2 r/2"""),
    ("C69 | Fmaj7 | C69 | G6 | Am7 | Fmaj7 | Dm7 | G13", [0, None, 3, 2, 1, None, 3, 2], True, kalimba, """e5/.5 g5/.5 c6/1 r/2 | a5/1 g5/.5 e5/.5 r/2
        e5/.5 g5/.5 d6/1 r/2 | b5/1.5 g5/.5 r/2 | c6/1 a5/1 e5/1 r/1 | a5/.5 c6/.5 e6/1 r/2 | d6/1 a5/.5 f5/.5 r/2 | e5/.5 d5/.5 b4/1 r/2"""),
    ("C69 | G6/B | Am7 | G6 | Fmaj9 | C/E | Dm7 | G9sus", [0, 1, 2, None, 3, None, 2, None], False, None, ""),
    ("Dm7 | G6 | Em7 | Am7 | Fmaj7 | Em7 | Dm7 | G9sus", [0, None, 2, None, 1, None, 2, None], False, ocarina, """f5/3 e5/1 | d5/3 b4/1 | g5/2 e5/2 | c5/3 r/1
        a4/1 c5/1 e5/2 | b4/1 d5/1 g5/2 | f5/2 d5/1 a4/1 | c5/1 d5/2 r/1"""),
    ("Fmaj9 | Em7 | Am7 | Dm7 | Fmaj7 | G9sus | C69 | G9sus", [0, 2, 1, 3, 2, 1, 2, 1], True, marimba, """g5/.5 a5/.5 g5/1 e5/1 c5/1 | d5/1.5 b4/.5 g4/2
        r/1 e5/.5 g5/.5 a5/1 c6/1 | a5/1.5 f5/.5 e5/2 | e5/1 c5/.5 a4/.5 c5/2 | d5/1 a4/1 c5/2 | e5/1 g5/.5 a5/.5 e5/2 | d5/2 r/2"""),
    ("Fmaj7 | G9sus | C69 | Am7 | Dm7 | G13 | C69 | G9sus", [0, 1, 2, 3, None, 2, None, 1], True, None, ""),
]


def field():
    """Hours of play pass over this: few notes, much air, and four minutes until anything comes again."""
    track = Track("field", 92, 8 * len(FIELD) * 4, swing=0.16)
    voices = {marimba: (0, -0.15, 0.3, 0.9, 0), kalimba: (-3, 0.4, 0.45, 0.7, 0.35), ocarina: (-2, 0.1, 0.5, 0.7, 0.25)}
    for i, (text, pattern, brushes, singer, tune) in enumerate(FIELD):
        bar, chords = 8 * i, changes(text)
        if singer:
            level, pan, send, force, echo = voices[singer]
            track.play(singer, at(bar, melody(tune)), level, pan, send, force, echo)
        quiet = singer is ocarina
        track.play(nylon, at(bar, arpeggio(chords, pattern, 0.5, 61, 4, 1.4)), -6.5, 0.35, 0.25, 0.72)
        track.play(pad, at(bar, comp(chords, [(0, 4, 1), (2, 2, 0.9)] if quiet else [(0, 4, 1)], 60, 3)), -13 if quiet else -17, 0, 0.5)
        track.play(upright, at(bar, walk(chords, [(0, 3.6, "r")] if quiet else [(0, 1.9, "r"), (2.5, 1.2, "5")])), -4, 0, 0.06)
        if brushes:
            track.play(shaker, at(bar, beats("o.x.o.x.o.x.o.xo", 32)), -19, 0.4, 0.15)
            track.play(brush, at(bar, beats("....x.......x... ....x.......x..o", 32)), -14, -0.25, 0.25)
            track.play(kick, at(bar, beats("x.........o..... x.......o.......", 32)), -9, 0, 0.03)
        elif not singer:
            track.play(wood, at(bar, beats("......o.....o... ...........o....", 32)), -15, 0.5, 0.4)
    return track.finish(1.5, 5500, match=MATCH["field"])


def title():
    """The theme, told slowly: a music box, then a felt piano, then both with strings behind them."""
    track = Track("title", 80, 28 * 4)
    a = changes(THEME_CHORDS)
    home = changes("C69 | Am7 | Fmaj7 | G9sus | Em7 | Am7 | Dm7 G13 | C69")
    b = changes("Fmaj9 | G6 | Em7 | Am7 | Dm7 | G9sus | C69 | C69 G9sus")
    end = changes("Fmaj9 | Fm6 | C69 | G9sus")
    track.play(celesta, at(0, melody(THEME)), 0, -0.1, 0.5, 0.6, echo=0.35)
    track.play(piano, at(8, melody("""c5/2 b4/1 g4/1 | a4/3 r/1 | c5/1 e5/1 g5/1.5 e5/.5 | d5/3 r/1
               e5/1.5 g5/.5 b5/1 a5/1 | g5/2 e5/2 | f5/1 e5/.5 d5/.5 b4/1 d5/1 | c5/3 r/1""")), 0, 0.05, 0.4, 0.6)
    track.play(ocarina, at(16, melody("""a5/1.5 g5/.5 e5/1 c5/1 | d5/3 r/1 | g5/1.5 e5/.5 d5/1 b4/1 | c5/3 r/1
               f5/1.5 e5/.5 d5/1 f5/1 | e5/1 d5/2 r/1 | g4/.5 c5/.5 e5/1 g5/2 | e5/2 d5/1 r/1""")), -2, 0.1, 0.55, echo=0.25)
    track.play(celesta, at(16, melody("""r/4 | r/2 g5/.5 b5/.5 d6/1 | r/4 | r/2 e5/.5 g5/.5 c6/1
               r/4 | r/3 g5/.5 a5/.5 | r/4 | r/4""")), -6, -0.4, 0.6, 0.5, echo=0.35)
    track.play(celesta, at(24, melody("a5/1 g5/1 e5/1 c5/1 | af5/2 f5/1 d5/1 | e5/1 g5/1 b5/1 g5/1 | a5/1 g5/1 d5/1 r/1")), -1, -0.1, 0.55, 0.55, echo=0.35)
    for bar, chords in [(0, a), (8, home), (16, b), (24, end)]:
        track.play(harp, at(bar, arpeggio(chords, [0, 1, 2, 3, 2, 1, 2, 1] if bar else [0, 1, 2, 3], 0.5, 60, 4, 2)), -7, 0.3, 0.4, 0.6)
        track.play(pad, at(bar, comp(chords, [(0, 4, 1), (2, 2, 0.9)], 60, 3)), -14 if bar else -17, -0.1, 0.5)
        track.play(upright, at(bar, walk(chords, [(0, 3.4, "r")] if bar in (0, 24) else [(0, 2.4, "r"), (3, 0.9, "5")])), -5, 0, 0.1, 0.6)
    track.play(strings, at(16, comp(b + [(32 + beat, length, chord) for beat, length, chord in end], [(0, 4, 1), (2, 2, 0.9)], 67, 3)), -11, 0.15, 0.5)
    return track.finish(2.4, 5000, match=MATCH["title"])


def shop():
    """Between two runs: a small jazz trio in a kitchen at night, and all the time in the world."""
    track = Track("shop", 78, 32 * 4, swing=0.3)
    a = changes("Fmaj9 | Em7 A7 | Dm7 | G13 | Cmaj9 | Am7 | Dm7 G13 | C69")
    b = changes("Fmaj9 | Fm6 | Em7 | Am7 | Dm7 | G13 | Em7 Am7 | Dm7 G9sus")
    lead = """r/.5 a4/.5 c5/.5 e5/.5 g5/1.5 e5/.5 | d5/1 b4/.5 g4/.5 cs5/1 e5/1 | f5/1.5 e5/.5 c5/1 a4/1 | b4/1 d5/.5 e5/1.5 r/1
              r/.5 g4/.5 b4/.5 d5/.5 e5/1 g5/1 | e5/1.5 c5/.5 b4/1 c5/1 | f5/.5 e5/.5 d5/1 b4/.5 a4/.5 g4/1 | a4/1 g4/1 r/2"""
    again = """r/.5 a4/.5 c5/.5 e5/.5 a5/1 g5/.5 e5/.5 | d5/1 e5/.5 g5/.5 e5/1 cs5/1 | d5/1 f5/.5 a5/1.5 r/1 | r/.5 b4/.5 d5/.5 e5/.5 g5/1 e5/1
               d5/1 b4/1 g4/1 r/1 | r/.5 e5/.5 g5/.5 e5/.5 c5/1 b4/1 | a4/.5 c5/.5 f5/1 e5/.5 d5/.5 b4/1 | c5/2 r/2"""
    track.play(nylon, at(0, melody(lead)), 0, -0.1, 0.25, 0.7)
    track.play(nylon, at(16, melody(again)), 0, -0.1, 0.25, 0.7)
    track.play(rhodes, at(8, melody("""c6/1 a5/.5 g5/1.5 r/1 | af5/1 f5/.5 d5/1.5 r/1 | g5/1 e5/.5 b4/1.5 r/1 | c5/.5 e5/.5 g5/1 b5/1 r/1
               a5/1 f5/.5 e5/1.5 r/1 | e5/1 d5/.5 b4/1.5 r/1 | g5/.5 e5/.5 d5/1 e5/.5 c5/.5 g4/1 | a4/1 d5/1 r/2""")), -1, 0.15, 0.35, 0.6)
    track.play(marimba, at(24, melody("""r/2 a5/.5 g5/.5 e5/1 | r/2 af5/.5 f5/.5 d5/1 | r/2 g5/.5 e5/.5 b4/1 | r/2 e5/.5 g5/.5 a5/1
               r/2 f5/.5 e5/.5 c5/1 | r/2 e5/.5 d5/.5 b4/1 | d5/1 b4/1 c5/1 e5/1 | f5/.5 d5/.5 a4/1 c5/1 d5/1""")), -2, -0.3, 0.4, 0.6)
    for bar, chords in [(0, a), (8, b), (16, a), (24, b)]:
        rhythm = [(0, 1.4, 1), (1.5, 0.4, 0.7), (3, 0.8, 0.8)] if bar in (0, 16) else [(0, 2.3, 1), (2.5, 1.2, 0.75)]
        track.play(rhodes, at(bar, comp(chords, rhythm, 58, 4)), -9, 0.25, 0.3, 0.45)
        track.play(upright, at(bar, walk(chords, [(0, 0.9, "r"), (1, 0.9, "5"), (2, 0.9, "o"), (3, 0.9, "n")] if bar == 24 else
                                         [(0, 1.8, "r"), (2, 1.3, "5"), (3.5, 0.4, "n")])), -3, 0, 0.06)
        track.play(brush, at(bar, beats("x...o...x...o...", 32)), -17, -0.3, 0.25)
        track.play(tap, at(bar, beats("....x......o....  ....x.......x...", 32)), -14, -0.1, 0.25, 0.5)
        track.play(hat, at(bar, beats("o...x..oo...x..o", 32)), -22, 0.35, 0.2)
        track.play(kick, at(bar, beats("x...............  x.........o.....", 32)), -10, 0, 0.03)
    return track.finish(1.3, 5000, match=MATCH["shop"])


def honey():
    """Honey time: the light turns golden, and everything drips.

    It lasts five to eight seconds, seventy times in an evening, and begins anew each time. So its first four bars have no tune: they
    breathe out and come home twice, and every bar is a place to leave. Who stays longer hears a tune grow out of them.
    """
    track = Track("honey", 96, 12 * 4, swing=0.1)
    breath = changes("C69 Fmaj9 | G9sus C69 | Fmaj9 Am7 | Dm7 C69")
    tune = changes("C69 | Am7 | Fmaj9 | G6 | C69/E | Fmaj9 | Dm7 G9sus | C69")
    track.play(celesta, at(0, melody("r/1.5 e6/2.5 | r/2.5 c6/1.5 | r/1 g5/3 | r/2.5 a5/1.5")), -5, 0.35, 0.6, 0.5, echo=0.4)
    track.play(marimba, at(4, melody("""e4/.5 g4/.5 c5/1.5 d5/.5 e5/1 | c5/1.5 a4/.5 g4/2 | a4/.5 c5/.5 e5/1.5 d5/.5 c5/1 | d5/1.5 b4/.5 g4/2
               e4/.5 g4/.5 c5/1.5 d5/.5 e5/1 | g5/1.5 e5/.5 c5/2 | d5/1 a4/1 c5/1 d5/1 | c5/3 r/1""")), -4, -0.1, 0.3, 0.8)
    poured = [(beat + 0.16 * (i % 4), length, note, force) for i, (beat, length, note, force) in enumerate(comp(breath, [(0, 1.9, 1), (2, 1.9, 0.85)], 67, 4))]
    track.play(harp, poured, -5, -0.25, 0.45, 0.55)
    track.play(harp, at(4, arpeggio(tune, [0, 2, 1, 3, 2, None, 1, 2], 0.5, 67, 4, 1.6)), -3, -0.3, 0.4, 0.55)
    for bar, chords in (0, breath), (4, tune):
        track.play(pad, at(bar, comp(chords, [(0, 4, 1), (2, 2, 0.9)], 64, 3)), -9, 0, 0.5)
        track.play(upright, at(bar, walk(chords, [(0, 1.9, "r")] if bar == 0 else [(0, 2.4, "r"), (2.5, 1.3, "5")])), -9, 0, 0.06, 0.6)
        track.play(shaker, at(bar, beats("o.xoo.xoo.xoo.xo", 16 if bar == 0 else 32)), -18, 0.4, 0.15)
        track.play(kick, at(bar, beats("x.........o.....", 16 if bar == 0 else 32)), -14, 0, 0.03)
    return track.finish(1.6, 5000, match=MATCH["honey"])


def crepe():
    """The crepe dimension: a waltz on a small accordion, somewhere above the clouds.

    Its visitors stay five to thirteen seconds and come often: for twelve bars the accordion only breathes, and a phrase ends in every fourth.
    """
    track = Track("crepe", 156, 28 * 3)
    breath = changes("Fmaj7 | Fmaj7 | C69 | C69 | Dm7 | Dm7 | C69/E | C69/E | Fmaj7 | Fmaj7 | C69 | C69", 3)
    tune = changes("Fmaj7 | Fmaj7 | Em7 | Em7 | Dm7 | G7 | Cmaj7 | C6 | Fmaj7 | Fmaj7 | Em7 | Am7 | Dm7 | G7 | C6 | C6", 3)
    lead = """a4/1.5 g4/.5 e4/.5 c4/.5 | a3/2 c4/1 | g4/1.5 e4/.5 d4/.5 b3/.5 | g3/2 b3/1 | f4/1 e4/1 d4/1 | b3/1 d4/1 g4/1 | e4/3 | r/1 c4/1 e4/1
              a4/1.5 g4/.5 e4/.5 c4/.5 | a4/1 b4/1 c5/1 | b4/1.5 g4/.5 e4/1 | c5/1 a4/1 e4/1 | f4/.5 g4/.5 a4/1 f4/1 | d4/1 g4/1 b3/1 | c4/3 | r/3"""
    track.play(reed, at(0, comp(breath, [(0, 2.8, 1)], 64, 3, 3), 3), -6, 0.05, 0.45, 0.5)
    track.play(celesta, at(0, melody("r/3 | r/1 e6/2 | r/3 | r/2 g5/1 | r/3 | r/1 d6/2 | r/3 | r/2 c6/1 | r/3 | r/1 a5/2 | r/3 | r/3", 3), 3), -9, -0.3, 0.6, 0.5, echo=0.35)
    track.play(reed, at(12, melody(lead, 3), 3), -2, 0.05, 0.35)
    track.play(celesta, at(12, shifted(melody(lead, 3), 0, 12), 3), -9, -0.3, 0.5, 0.6, echo=0.3)
    for bar, chords in (0, breath), (12, tune):
        track.play(upright, at(bar, walk(chords, [(0, 0.9, "r")]), 3), -7, 0, 0.08)
        track.play(nylon, at(bar, comp(chords, [(1, 0.6, 1), (2, 0.6, 0.8)], 57, 3, 3), 3), -9, -0.35, 0.25)
        track.play(pad, at(bar, comp(chords, [(0, 3, 1)], 64, 3, 3), 3), -13, 0, 0.6)
        track.play(brush, at(bar, beats("....x...o...", len(chords) * 3), 3), -16, -0.2, 0.25)
    return track.finish(2.0, 6000, match=MATCH["crepe"])


def ending():
    """The way home: the theme on a piano alone, then everyone who played along comes back."""
    track = Track("ending", 72, 36 * 4)
    a = changes("C69 | G6/B | Am7 | Em7 | Fmaj9 | C/E | Dm7 | G9sus")
    b = changes("Fmaj9 | G6 | Em7 | Am7 | Dm7 | G9sus | C69 | C69")
    c = changes("Am7 | Fmaj9 | C69 | G6 | Am7 | Fmaj9 | Dm7 | G9sus")
    out = changes("Fmaj9 | Fm6 | C69 | G9sus")
    first = """g4/.5 c5/.5 e5/1 g5/1 e5/1 | d5/2 b4/1 g4/1 | a4/.5 c5/.5 e5/1 g5/1 e5/1 | d5/2 b4/2
               a4/.5 c5/.5 e5/1 a5/1 g5/1 | e5/2 c5/1 g4/1 | f5/1 e5/.5 d5/.5 a4/1 c5/1 | d5/3 r/1"""
    rise = """a5/1.5 g5/.5 e5/1 c5/1 | d5/2 g5/1 b5/1 | b5/1.5 g5/.5 e5/2 | c6/1.5 b5/.5 g5/1 e5/1
              f5/1 a5/1 c6/1 a5/1 | g5/2 a5/1 d6/1 | b5/1 g5/1 e5/2 | g5/3 r/1"""
    broad = """e5/2 a5/1 c6/1 | a5/3 g5/1 | g5/2 c6/1 e6/1 | d6/3 b5/1 | c6/2 b5/1 a5/1 | c6/1 a5/1 g5/1 e5/1 | f5/1 a5/1 d6/1 c6/1 | c6/1 d6/2 r/1"""
    track.play(piano, at(0, melody(first)), 0, -0.05, 0.4, 0.6)
    track.play(ocarina, at(8, melody(rise)), -1, 0.1, 0.5, echo=0.25)
    track.play(strings, at(16, melody(broad)), 0, -0.15, 0.45)
    track.play(celesta, at(16, melody("""r/4 | r/2 c6/.5 a5/.5 e6/1 | r/4 | r/2 b5/.5 d6/.5 g6/1 | r/4 | r/2 a5/.5 c6/.5 e6/1 | r/4 | r/2 g5/.5 a5/.5 d6/1""")), -5, 0.4, 0.6, 0.6, echo=0.3)
    track.play(marimba, at(24, melody(first)), -2, -0.25, 0.35, 0.7)
    track.play(piano, at(24, melody(first)), -1, 0.05, 0.4, 0.7)
    track.play(celesta, at(32, melody("a5/1 g5/1 e5/1 c5/1 | af5/2 f5/1 d5/1 | e5/1 g5/1 a5/2 | d5/2 r/2")), -1, 0, 0.6, 0.5, echo=0.3)
    for bar, chords in [(0, a), (8, b), (16, c), (24, a), (32, out)]:
        full = bar in (16, 24)
        track.play(piano, at(bar, arpeggio(chords, [0, 1, 2, 3, 2, 1, 2, 1] if bar else [0, 2, 1, 2], 0.5, 59, 4, 1.6)), -7, 0.1, 0.35, 0.45)
        track.play(upright, at(bar, walk(chords, [(0, 2.4, "r"), (2.5, 1.4, "5")] if full else [(0, 3.6, "r")])), -4, 0, 0.08)
        if bar:
            track.play(strings, at(bar, comp(chords, [(0, 4, 1)], 60, 4)), -10 if full else -13, 0.2, 0.5)
            track.play(harp, at(bar, arpeggio(chords, [0, 1, 2, 3, 4, 3, 2, 1], 0.5, 64, 4, 2)), -10, -0.35, 0.45, 0.6)
        if full:
            track.play(tap, at(bar, beats("........x.......", 32)), -12, -0.1, 0.35)
            track.play(kick, at(bar, beats("x.....o.........", 32)), -7, 0, 0.05)
            track.play(shaker, at(bar, beats("o.x.o.x.o.x.o.x.", 32)), -18, 0.35, 0.2)
    return track.finish(2.6, 5000, match=MATCH["ending"])


TRACKS = dict(title=title, field=field, shop=shop, honey=honey, crepe=crepe, ending=ending)
