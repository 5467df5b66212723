"""Animation sets: content/sets/*.ani, one file for each set that the game loads.

A set has rows, a row has frames, and a frame has objects and areas. The game's code
knows all of them by their numbers. Only what it reads has to be there: numbers
that are left out are empty. Positions are design units from the point where the
game draws the set, mostly the middle of a screen 1280 wide and 720 high; y goes
down.

    row 0                                    # the message box
    frame 0
      panel 820x460                          # any picture, see images.py
    frame 4
      button 260x84 moss at -150 130 "예"     # a key, the area to touch, its caption
    frame 6
      button 260x84 blood at 150 130
      3: text "" 30 at 150 126               # object 3, whose text the game sets

What a frame may hold, each with its number and a colon before it, or without for
the next one:

    PICTURE                     a picture of its own, described as in images.py
    picture NAME                one with a name, of this set or SET/NAME of another
    text "TEXT" SIZE [COLOUR]   letters SIZE high, in the middle of their place
    text NUMBER SIZE [COLOUR]   a text of the general list
    shade WxH                   a black rectangle, to be faded
    outline WxH COLOUR
    line X Y COLOUR             to this point
    show SET ROW FRAME          one frame of another set, or of this one: self
    play SET ROW [plays N]      a whole row of it, for ever or N times
    effect NAME                 particles
    place                       nothing to see, but a position that the code reads
    area WxH [type N]           where it can be touched or hit; counted on their own

and behind any of these, as far as it has a meaning there:

    at X Y      turn DEGREES      scale PERCENT [PERCENT]      alpha PERCENT
    tint COLOUR      mirrored      upside-down      hidden
    costume N           for show and play
    fixed               a picture that the game can't exchange for another
    left, right         a text starts or ends at its place
    big                 a text 3.5 times as large
    on N                moves with object N (timelines only)
    times N by X Y      N of them, each so much further

"3: at 10 0 turn 20" with nothing else changes object 3 of a copied frame.

    row 5 timeline delay 50     objects glide from frame to frame; delay in ms
    row 6 parallax 70           of a map: far, it stays behind by 70% of the ground's way
    row 7 upper parallax -20    over the units, 20% faster; 100, as without it, is the ground
    frame 2 like 1              starts as a copy of frame 1; 3/1 is one of row 3
    frame 2 lasts 4 sound 11    4 delays long; plays 11.mp3
    frame 3 lasts 0             what a timeline glides to before it starts again
    frame 2 order 1 0 2         what is drawn first (timelines only)
    frame 2 value 5 120         a number that the game's code asks for

The lines below "frame 0..9" make ten frames, with $n for the frame's number. Those
below "frame 4.. sword bow axe" make frames 4 to 6, with $it for the word.

Before the rows may stand pictures with a name; they come first in the set's images,
in this order. A costume shows another picture while the game wears that number:

    picture tank-winter: icon battle-tank 120 sky
    picture tank: icon battle-tank 120 moss costume 1 tank-winter
    point 3 0 200               a reference point, 0 to 3; a map's ground lies from 0 to 3

A set that many screens draw from goes on in a folder of its name, a file for each of
them: sets/mode.ani, then sets/mode/*.ani. Several files may have frames of one row.
Each has a texture for the pictures that it draws; those with a name share the first.

What frames or sets share is written once, as templates.py shows.
"""

import copy
import re
from dataclasses import dataclass, field

from images import COLOURS, ImageGroup, parse_picture, parse_shape, parse_size
from paint import is_colour, parse_colour, rgb
from source import Text, Words
from templates import expanded_lines

LABEL_SIZE = 35  # of the game's letters at font size 1
HOLD, SOUND = 9, 19  # places of a frame's values

SHOW, TEXT, EFFECT, PLAY, OUTLINE, LINE, IMAGE, SHADE = 214, 215, 216, 217, 252, 253, 254, 255
FIXED_IMAGE = 220
GAP_AREA_TYPE = 255
LARGEST_AREA = 16384  # the extent of a map is wider than any picture


@dataclass
class Object:
    kind: int = IMAGE
    x: int = 0
    y: int = 0
    source: object = None  # a Picture, or the name of a picture, set or effect
    index: object = 0  # a row, or a row and a frame
    element: tuple = (0, 0, 0, 0, 0, 0)
    tint: tuple = (255, 255, 255)
    turn: int = 0
    scale: tuple = (100, 100)
    alpha: int = 100
    mirrored: bool = False
    upside_down: bool = False
    visible: bool = True
    parent: int = -1
    text: str = ""
    big: bool = False
    copied: bool = False  # from another frame, so it may be replaced
    line: int = 0  # of the source
    atlas: str = ""  # of a picture of its own, if not the set's first


@dataclass
class Area:
    width: int = 0
    height: int = 0
    x: int = 0
    y: int = 0
    type: int = GAP_AREA_TYPE
    copied: bool = False
    line: int = 0


@dataclass
class Frame:
    number: int = 0
    it: str = ""
    objects: list = field(default_factory=list)
    areas: list = field(default_factory=list)
    values: dict = field(default_factory=dict)
    order: list = field(default_factory=list)
    lasts: int = 1


@dataclass
class Row:
    timeline: bool = False
    delay: int = 100
    upper: bool = False
    parallax: int = 100
    frames: dict = field(default_factory=dict)


class AnimationSet:
    def __init__(self, path, icons):
        self.path = path
        self.name = path.stem
        self.icons = icons
        self.images = ImageGroup(self.name)
        self.rows = {}
        self.points = [(0, 0)] * 4
        self.atlases = {"": self.images}
        self.read_file(path, "")
        for more in sorted(path.with_suffix("").glob("*.ani")):
            self.atlases[more.stem] = ImageGroup(f"{self.name}_{more.stem}")
            self.read_file(more, more.stem)

    def read_file(self, source, atlas):
        self.source, self.atlas = source, atlas
        self.row = None
        self.rows_of_file = set()
        self.frames = []  # those that the next lines fill
        for line, text in expanded_lines(source, self.path.parent / "templates"):
            self.read_line(line, text)

    def read_line(self, line, text):
        words = Words(self.source, line, text)
        if self.frames and not words.matches("row|frame"):
            for frame in self.frames:
                filled = text.replace("$n", str(frame.number)).replace("$it", frame.it)
                self.read_item(Words(self.source, line, filled), frame)
            return
        command = words.accept("row", "frame", "picture", "point")
        if not command:
            raise words.error(f"'{words.peek()}' should stand below a frame")
        getattr(self, "read_" + command)(words)

    def read_picture(self, words):
        name = words.next("the picture's name")
        if not name.endswith(":") or name[:-1] in self.images.names:
            raise words.error(f"'{name}' should be a new name with a colon behind it")
        shape = parse_shape(words)
        costumes = {}

        def costume():
            if not words.accept("costume"):
                return False
            number, other = words.number("the costume", 0, 9), words.next("its picture")
            if other not in self.images.names:
                raise words.error(f"there is no picture '{other}' above this one")
            costumes[number] = other
            return True

        self.images.define(name[:-1], parse_picture(words, shape, self.icons, costume), costumes)

    def read_point(self, words):
        number = words.number("the point", 0, 3)
        self.points[number] = words.number("x"), words.number("y")
        words.end()

    def read_row(self, words):
        number = words.number("the row", 0, 254)
        if number in self.rows_of_file:
            raise words.error(f"row {number} is there already")
        self.rows_of_file.add(number)
        self.row = self.rows.setdefault(number, Row())
        self.frames = []
        while words:
            if words.accept("timeline"):
                self.row.timeline = True
            elif words.accept("delay"):
                self.row.delay = words.number("the delay", 2, 32767)  # the game takes 1 for 30
            elif words.accept("upper"):
                self.row.upper = True
            elif words.accept("parallax"):
                self.row.parallax = words.number("the parallax")
            else:
                words.end()

    def read_frame(self, words):
        if not self.row:
            raise words.error("a frame belongs to a row")
        self.frames = self.new_frames(words)
        while words:
            option = words.accept("like", "lasts", "sound", "order", "value")
            if option == "like":
                other = self.frame_to_copy(words)
                for frame in self.frames:
                    copy_frame(other, frame)
            elif option == "lasts":
                self.set_frames("lasts", words.number("the number of delays", 0 if self.row.timeline else 1))
            elif option == "sound":
                self.set_value(SOUND, words.number("the sound", 1))
            elif option == "value":
                number = words.number("the value's place", 0, 19)
                self.set_value(number, words.number("the value", -(2**31), 2**31 - 1))
            elif option == "order":
                order = []
                while words.matches(r"\d+"):
                    order.append(words.number("an object", 0, 255))
                self.set_frames("order", order)
            else:
                words.end()

    def new_frames(self, words):
        span = words.next("the frame")
        found = re.fullmatch(r"(\d+)(\.\.)?(\d+)?", span)
        if not found:
            raise words.error(f"'{span}' is no frame, such as 3 or 0..9")
        first = int(found[1])
        if found[2] and not found[3]:
            items = []
            while words:
                items.append(words.next(""))
        else:
            items = [""] * (int(found[3] or first) - first + 1)
        frames = [Frame(number, it) for number, it in enumerate(items, first)]
        if not frames or frames[-1].number > 254:
            raise words.error(f"'{span}' needs a last frame or words behind it, and frames go to 254")
        for frame in frames:
            if frame.number in self.row.frames:
                raise words.error(f"frame {frame.number} is there already")
            self.row.frames[frame.number] = frame
        return frames

    def frame_to_copy(self, words):
        place = words.next("the frame to copy")
        row, _, frame = place.rpartition("/")
        source = self.rows.get(int(row)) if row.isdecimal() else self.row
        if not source or not frame.isdecimal() or int(frame) not in source.frames:
            raise words.error(f"there is no frame {place} above this one")
        return source.frames[int(frame)]

    def set_frames(self, name, value):
        for frame in self.frames:
            setattr(frame, name, value)

    def set_value(self, place, value):
        for frame in self.frames:
            frame.values[place] = value

    def read_item(self, words, frame):
        number = None
        if words.matches(r"\d+:"):
            number = int(words.next("")[:-1])
            if number > 254:
                raise words.error("a frame has room for objects 0 to 254")
        if words.accept("area"):
            self.read_area(words, frame, number)
        else:
            self.read_object(words, frame, number)

    def read_area(self, words, frame, number):
        area = Area(*parse_size(words, LARGEST_AREA), type=0)
        times = (1, 0, 0)
        while words:
            if words.accept("at"):
                area.x, area.y = words.number("x"), words.number("y")
            elif words.accept("type"):
                area.type = words.number("the type", 0, 254)
            elif words.accept("times"):
                times = parse_times(words)
            else:
                words.end()
        add_things(words, frame.areas, number, area, times, Area)

    def read_object(self, words, frame, number):
        shape = words.accept(*COLOURS)
        if shape:
            self.read_drawn(words, frame, number, shape)
            return
        known = number is not None and number < len(frame.objects) and words.matches(CHANGES)
        if known:
            thing = copy.copy(frame.objects[number])
            frame.objects[number].copied = True
        else:
            thing = self.new_object(words)
        times = [1, 0, 0]
        while words:
            if not change(words, thing, times):
                words.end()
        add_things(words, frame.objects, number, thing, times, hidden_object)

    def read_drawn(self, words, frame, number, shape):
        """A picture of the set's own; a button gets its area and its caption."""
        thing = Object(atlas=self.atlas)
        times = [1, 0, 0]
        caption = None

        def other_word():
            nonlocal caption
            if shape == "button" and isinstance(words.peek(), Text):
                caption = words.text("the caption")
                return True
            return change(words, thing, times)

        thing.source = parse_picture(words, shape, self.icons, other_word)
        add_things(words, frame.objects, number, thing, times, hidden_object)
        if shape != "button":
            return
        key = thing.source.layers[0]
        add_things(words, frame.areas, None, Area(key.width, key.height, thing.x, thing.y, 0), times, Area)
        if caption is not None:
            size = min(key.height * 2 // 5, 34)
            text = text_object(caption, size, "white")
            text.x, text.y = thing.x, thing.y - key.height // 24
            add_things(words, frame.objects, None, text, times, hidden_object)

    def new_object(self, words):
        kind = words.accept("place", "picture", "text", "shade", "outline", "line", "show", "play", "effect")
        if not kind:
            raise words.error(f"'{words.peek()}' is nothing that a frame can hold")
        if kind == "place":
            return hidden_object()
        if kind == "picture":
            name = words.next("the picture's name")
            if "/" not in name and name not in self.images.names:
                raise words.error(f"this set has no picture '{name}'")
            return Object(source=name)
        if kind == "text":
            return read_text(words)
        if kind == "shade":
            return Object(SHADE, element=(*parse_size(words), 0, 0, 0, 0))
        if kind == "outline":
            return Object(OUTLINE, element=(*parse_size(words), argb(parse_colour(words)), 0, 0, 0))
        if kind == "line":
            end = words.number("x"), words.number("y")
            return Object(LINE, element=(*end, argb(parse_colour(words)), 0, 0, 0))
        if kind == "effect":
            return Object(EFFECT, source=words.next("the effect's name"))

        name, row = words.next("the set's name"), words.number("the row", 0, 254)
        if kind == "show":
            return Object(SHOW, source=name, index=(row, words.number("the frame", 0, 99)))
        plays = words.number("the number of plays", 1) if words.accept("plays") else -1
        return Object(PLAY, source=name, index=row, element=(0, 0, 0, plays, 0, 0))


CHANGES = "at|turn|scale|alpha|tint|mirrored|upside-down|hidden|on"


def change(words, thing, times):
    """Takes one of the words that may stand behind any object."""
    own_words = {TEXT: ("left", "right", "big"), IMAGE: ("fixed",)}.get(thing.kind, ())
    word = words.accept(*CHANGES.split("|"), "costume", "times", *own_words)
    if word == "at":
        thing.x, thing.y = words.number("x"), words.number("y")
    elif word == "turn":
        thing.turn = words.number("the angle")
    elif word == "scale":
        across = words.number("the scale")
        thing.scale = across, words.number("the height") if words.matches(r"-?\d+") else across
    elif word == "alpha":
        thing.alpha = words.number("the alpha", 0, 100)
    elif word == "tint":
        thing.tint = rgb(parse_colour(words))
    elif word == "mirrored":
        thing.mirrored = True
    elif word == "upside-down":
        thing.upside_down = True
    elif word == "hidden":
        thing.visible = False
    elif word == "on":
        thing.parent = words.number("the object", 0, 126)
    elif word == "costume":
        if thing.kind not in (SHOW, PLAY):
            raise words.error("a costume belongs to show, play or a named picture")
        thing.element = thing.element[:4] + (words.number("the costume", 0, 9), 0)
    elif word == "times":
        times[:] = parse_times(words)
    elif word == "fixed":
        thing.kind = FIXED_IMAGE
    elif word == "big":
        thing.big = True
    elif word:
        thing.element = thing.element[:5] + ({"left": 1, "right": 2}[word],)
    return bool(word)


def parse_times(words):
    count = words.number("how many", 1, 255)
    if not words.accept("by"):
        raise words.error("'times 5' needs 'by X Y' behind it")
    return count, words.number("x"), words.number("y")


def add_things(words, things, number, thing, times, gap):
    """Puts a thing at its number, or behind the last one, as often as asked."""
    count, dx, dy = times
    first = len(things) if number is None else number
    if first + count > 255:
        raise words.error("a frame has room for 255")
    for i in range(count):
        while len(things) <= first + i:
            things.append(gap())
            things[-1].copied = True
        if not things[first + i].copied:
            raise words.error(f"number {first + i} is there already")
        one = copy.copy(thing)
        one.x, one.y = thing.x + i * dx, thing.y + i * dy
        one.copied, one.line = False, words.line
        things[first + i] = one


def hidden_object():
    return Object(SHADE, visible=False)


def copy_frame(source, target):
    target.objects = [copy.copy(thing) for thing in source.objects]
    target.areas = [copy.copy(area) for area in source.areas]
    for thing in target.objects + target.areas:
        thing.copied = True
    target.order = list(source.order)


def read_text(words):
    what = words.text("the text") if isinstance(words.peek(), Text) else words.number("the text's number", 0)
    size = words.number("the size of the letters", 1, 500)
    return text_object(what, size, parse_colour(words) if is_colour(words.peek()) else "bone")


def text_object(what, size, colour):
    listed = what if isinstance(what, int) else -1
    element = (round(size * 50 / LABEL_SIZE), 0, 0, 0, listed, 0)
    return Object(TEXT, element=element, tint=rgb(colour), text="" if isinstance(what, int) else what)


def argb(colour):
    return int.from_bytes(b"\xff" + bytes(rgb(colour)), "big")

