"""The figures of the battle: content/figures/*.txt. Each becomes an animation set of its name.

A figure is a body (rigs.py) that wears drawings (figure_art.py) and has a move for each row
that the game plays. A kind says what several share, and is no set itself:

    kind soldier
      body human
      row 0 idle
      row 1 march
      rows 4 main range 1                  three rows: into the attack "main", itself, out of it
    figure rifleman like soldier
      colours skin e8b48a coat moss        of the drawings
      costume 1 coat steel                 other colours while the game wears that number
      head face helmet                     the drawings of a slot; "none" for none
      +torso vest                          one more
      stance rifle flash 60 -4             the pose that all its moves start from
      size 110                             percent
      faces left
      attack main fire shoots tracer reach 420
      cut-in cheer                         a hero's move in close-up, before his greatest skill

"like" takes several kinds, and what is said later holds. A row names a move or an attack. Rows
of an attack that the figure doesn't have stay as they were. Behind a row may stand:

    range TYPE          the area of that type, in which the game looks for the attack's target
    time PERCENT        of the move's own
    backwards
    on-the-spot         a walk that doesn't move the unit
    only JOINT...       for a figure that the game draws in two layers; also: without JOINT...
    harmless            an attack's looks alone

An attack names its move, which has one or more keys that hit, and behind it:

    reach N             how far ahead it finds a target
    around              and as far behind
    power PERCENT       of the unit's damage, shared by the hits
    targets N           of one hit; 0 for all
    push N              how far it knocks back
    fells, throws       it knocks down; back and down
    spark KIND          shown on who is hit: row 0 of that kind
    shoots KIND         a bullet, row 0 of that kind, that starts "from JOINT" and flies "speed N" a frame
    pierces KIND        likewise, and goes through its targets
    lays ROW BLAST      a zone, that row of the set "cannonball", which strikes with that row of "hit_fx"
    blesses, heals, bites, explodes, builds, clones      it does that in place of striking
    finally WHAT        the last hit does that
    time PERCENT        sound N
"""

import copy
from dataclasses import dataclass, field
from enum import IntEnum

from figure_art import Drawings
from paint import parse_colour
from rigs import Body, Move, Rigs, named
from source import SourceError, Words, read_lines


class Deed(IntEnum):
    """The game's attack types."""

    STRIKES = 1
    SHOOTS = 2
    EXPLODES = 4
    PIERCES = 6
    CLONES = 8
    BLESSES = 9
    BUILDS = 10
    BITES = 11
    LAYS = 12
    HEALS = 14


DEEDS = {deed.name.lower(): deed for deed in Deed}
SHOTS = Deed.SHOOTS, Deed.PIERCES, Deed.LAYS
AREA_TYPES = {"fells": 1, "throws": 2}


@dataclass
class Attack:
    move: Move
    deed: Deed = Deed.STRIKES
    last_deed: Deed = None
    reach: int = 100
    around: bool = False
    power: int = 100
    targets: int = 1
    push: int = 10
    area_type: int = 0
    spark: str = "spark"
    bullet: str = ""
    zone: int = 0
    blast: int = 0
    muzzle: str = "flash"
    speed: int = 26
    sound: int = 0


@dataclass
class RowPlan:
    number: int
    name: str  # of a move or an attack
    three: bool
    words: Words  # for errors
    range: int = 0
    time: int = 100
    backwards: bool = False
    on_the_spot: bool = False
    harmless: bool = False
    only: tuple = ()
    without: tuple = ()


@dataclass
class Figure:
    name: str
    words: Words  # for errors
    body: Body = None
    size: float = 1
    facing: int = 1  # -1 to the left
    stance: tuple = ()
    colours: dict = field(default_factory=dict)
    costumes: dict = field(default_factory=dict)
    wears: dict = field(default_factory=dict)
    attacks: dict = field(default_factory=dict)
    rows: list = field(default_factory=list)
    cut_in: Move = None


class Cast:
    """All that the folder describes."""

    def __init__(self, folder):
        self.drawings = Drawings(folder)
        self.rigs = Rigs()
        self.blocks = {sort: {} for sort in ("body", "pose", "move", "kind", "figure")}
        for path in sorted(folder.glob("*.txt")):
            self.read_blocks(path)
        for sort in "body", "pose", "move":
            for name, block in self.blocks[sort].items():
                getattr(self.rigs, "read_" + sort)(name, *block)
        self.slots = {slot for body in self.rigs.bodies.values() for one in body.joints.values() for slot in one.shows}
        self.described = self.blocks["kind"] | self.blocks["figure"]
        self.figures = [self.figure(name) for name in self.blocks["figure"]]

    def read_blocks(self, path):
        lines = None
        for line, text in read_lines(path):
            words = Words(path, line, text)
            if text[0].isspace() and lines is not None:
                lines.append(words)
                continue
            sort = words.accept(*self.blocks)
            if not sort:
                raise SourceError(path, line, f"'{words.peek()}' is none of {', '.join(self.blocks)}")
            name, lines = words.next("its name"), []
            if name in self.blocks[sort]:
                raise words.error(f"the {sort} {name} is there already")
            self.blocks[sort][name] = words, lines

    def figure(self, name):
        """Also of a kind."""
        figure = Figure(name, self.described[name][0])
        self.describe(figure, self.described[name])
        if not figure.body:
            raise figure.words.error(f"{name} has no body")
        for drawing in (drawing for worn in figure.wears.values() for drawing in worn):
            for colour in self.drawings.colours_of(drawing) - set(figure.colours):
                raise figure.words.error(f"{name} needs a colour '{colour}' for its {drawing}")
        return figure

    def describe(self, figure, block):
        head, lines = copy.copy(block[0]), map(copy.copy, block[1])  # a kind's words are read many times
        if head.accept("like"):
            while head:
                self.describe(figure, named(head, self.described, "kind"))
        head.end()
        for words in lines:
            self.read_line(figure, words)
            words.end()

    def read_line(self, figure, words):
        if words.accept("body"):
            figure.body = named(words, self.rigs.bodies, "body")
        elif words.accept("size"):
            figure.size = words.number("the size", 10, 1000) / 100
        elif words.accept("faces"):
            figure.facing = named(words, {"left": -1, "right": 1}, "side")
        elif words.accept("stance"):
            figure.stance = self.rigs.read_key(words).edits
        elif words.accept("colours"):
            figure.colours |= read_colours(words)
        elif words.accept("costume"):
            number = words.number("the costume", 1, 9)
            figure.costumes[number] = read_colours(words)
        elif words.accept("attack"):
            name = words.next("the attack's name")
            figure.attacks[name] = self.read_attack(words)
        elif words.accept("cut-in"):
            figure.cut_in = named(words, self.rigs.moves, "move")
        elif word := words.accept("row", "rows"):
            figure.rows.append(self.read_row(words, word == "rows"))
        elif words.peek().lstrip("+") in self.slots:
            self.read_worn(figure, words)

    def read_worn(self, figure, words):
        word = words.next("")
        slot = word.lstrip("+")
        worn = list(figure.wears.get(slot, ())) if word != slot else []
        while words and not words.accept("none"):
            if words.peek() not in self.drawings:
                raise words.error(f"there is no drawing '{words.peek()}'")
            worn.append(words.next(""))
        figure.wears[slot] = worn

    def read_row(self, words, three):
        row = RowPlan(words.number("the row", 0, 254), words.next("a move or an attack"), three, words)
        while word := words.accept("range", "time", "backwards", "on-the-spot", "harmless", "only", "without"):
            if word in ("range", "time"):
                setattr(row, word, words.number(f"the {word}", 1))
            elif word in ("only", "without"):
                while words.peek() in self.rigs.joint_names:
                    setattr(row, word, (*getattr(row, word), words.next("")))
            else:
                setattr(row, word.replace("-", "_"), True)
        return row

    def read_attack(self, words):
        attack = Attack(named(words, self.rigs.moves, "move"))
        if not any(key.hit for key in attack.move.keys[1:-1]):
            raise words.error("the move needs a key that hits, between its first and its last")
        while words:
            if word := words.accept("reach", "power", "targets", "push", "speed", "sound"):
                setattr(attack, word, words.number(f"the {word}", 0))
            elif words.accept("time"):
                attack.move = attack.move.timed(words.number("the time", 10))
            elif words.accept("around"):
                attack.around = True
            elif word := words.accept(*AREA_TYPES):
                attack.area_type = AREA_TYPES[word]
            elif words.accept("spark"):
                attack.spark = self.read_kind(words)
            elif word := words.accept("shoots", "pierces"):
                attack.deed, attack.bullet = DEEDS[word], self.read_kind(words)
            elif words.accept("lays"):
                attack.deed = Deed.LAYS
                attack.zone = words.number("the zone's row", 1)
                attack.blast = words.number("the row of its blasts", 1)
            elif words.accept("from"):
                attack.muzzle = named(words, {name: name for name in self.rigs.joint_names}, "joint")
            elif words.accept("finally"):
                attack.last_deed = named(words, DEEDS, "deed")
            else:
                attack.deed = named(words, DEEDS, "deed or option")
        return attack

    def read_kind(self, words):
        return named(words, {name: name for name in self.described}, "kind")


def read_colours(words):
    colours = {}
    while words:
        name = words.next("")
        colours[name] = parse_colour(words)
    return colours
