"""The drawn pictures of the sample and the image groups that hold them.

A picture is one shape, or several with + between them. The first gives the size,
and each later one is placed from its middle:

    panel 820x460                       a dark window; also: plate, slot, ring, tile, box
    button 260x84 moss                  a raised key in a colour
    bar 300x18 toxic                    what fills a gauge
    disc 40 red                         also: glow, light that fades
    scene 1440x720 rust                 a ruined town, the sky in a colour
    ground 1300x780                     earth, seen from above
    icon shambling-zombie 120 toxic     a silhouette of game-icons.net
    letters "7" 48 gold                 letters as a picture, for digits
    fade 1440x300 black                 nothing above, the colour below
    drawing title 1280x800 rust         content/drawings/title.svg
    part machines/jeep wheel moss       a symbol of content/drawings/machines/jeep.svg
    model farm 240x200                  a small building of models.txt, fitted into this size
    portrait hero1 92 costume 2         head and shoulders of a figure, facing right
    slot 110 + icon fist 80 gold at 0 -4

A size is WIDTHxHEIGHT, or one number for a square. Colours are names of the
palette in paint.py or six hexadecimal digits; each shape has a colour of its own
if none is given. Behind the first shape may also stand:

    additive        light that is added to what lies below
    pivot X Y       the point that is placed and turned about, from the middle

A drawing is cut to the size. Where it says currentColor it takes the picture's colour.
It can show what stands in drawings/parts.svg, and the icons of game-icons.net:
<use href="#icon-fist" width="80" height="80"/>.

A part is as large as its symbol's viewBox and has its pivot at 0 0. It is drawn with the
defs of its file and of materials.svg beside it, in the symbol's class or else in "part".
"""

import io
import json
import pathlib
import re
import struct
from dataclasses import dataclass, replace
from difflib import get_close_matches

from PIL import Image

import models
import paint
from paint import is_colour, parse_colour
from source import SourceError

COLOURS = {  # of a shape that names none
    "panel": "slate",
    "plate": "steel",
    "slot": "steel",
    "ring": "gold",
    "tile": "slate",
    "box": "slate",
    "button": "steel",
    "bar": "toxic",
    "disc": "steel",
    "scene": "rust",
    "ground": "5a5138",
    "glow": "gold",
    "icon": "bone",
    "letters": "bone",
    "fade": "black",
    "drawing": "white",
    "part": "white",
    "model": "bone",
    "portrait": "white",
}
LARGEST = 4096  # width and height of an atlas
SVG_TAG = re.compile(r"</?svg\b[^>]*>")
DRAWINGS = pathlib.Path(__file__).parent.parent / "content/drawings"


@dataclass(frozen=True)
class Layer:
    shape: str
    what: object  # the icon's name, the letters, the whole drawing, the model, or a piece of a figure
    width: int
    height: int
    colour: str
    x: int = 0
    y: int = 0


@dataclass(frozen=True)
class Picture:
    layers: tuple
    additive: bool = False
    pivot: tuple = (0, 0)


def parse_size(words, largest=LARGEST):
    word = words.next("a size")
    found = re.fullmatch(r"(\d+)(?:x(\d+))?", word)
    if not found or not 0 < int(found[1]) <= largest or not 0 < int(found[2] or found[1]) <= largest:
        raise words.error(f"'{word}' is no size, such as 120x40 or 80")
    return int(found[1]), int(found[2] or found[1])


def parse_shape(words):
    shape = words.accept(*COLOURS)
    if not shape:
        raise words.error(f"'{words.peek()}' is no shape; there are {', '.join(COLOURS)}")
    return shape


def parse_layer(words, shape, icons):
    if shape == "portrait":
        from portraits import parse_portrait  # figures are made of this module's pictures

        return parse_portrait(words)
    what = ""
    if shape == "icon":
        what = words.next("the icon's name")
        if what not in icons:
            raise words.error(f"there is no icon '{what}'; near it: {', '.join(icons.like(what)) or 'none'}")
    elif shape == "letters":
        what = words.text("the letters")
    elif shape == "drawing":
        what = read_drawing(words, icons)
    elif shape == "model":
        name = words.next("the model's name")
        if name not in models.models():
            raise words.error(f"there is no model '{name}'; there are {', '.join(models.models())}")
        what = models.models()[name]
        missing = [icon for icon, _ in what.icons() if icon not in icons]
        if missing:
            raise words.error(f"the model {name} shows icons that there are not: {', '.join(missing)}")
    width, height = parse_size(words)
    colour = parse_colour(words) if is_colour(words.peek()) else COLOURS[shape]
    return Layer(shape, what, width, height, colour)


def read_drawing(words, icons):
    """The text of a drawing, with what it may show besides."""
    name = words.next("the drawing's name")
    path = DRAWINGS / f"{name}.svg"
    if not path.exists():
        raise words.error(f"there is no {path}")
    parts = SVG_TAG.sub("", (DRAWINGS / "parts.svg").read_text(encoding="utf-8"))
    text = path.read_text(encoding="utf-8").replace("</svg>", f"<defs>{parts}</defs></svg>")
    shown = sorted(set(re.findall(r'href="#icon-([\w-]+)"', text)))
    missing = [icon for icon in shown if icon not in icons]
    if missing:
        raise words.error(f"the drawing {name} shows an icon that is unknown: {missing[0]}")
    symbols = "".join(f'<symbol id="icon-{icon}" viewBox="0 0 512 512">{icons.body(icon)}</symbol>' for icon in shown)
    return text.replace("</svg>", f"<defs>{symbols}</defs></svg>")


def parse_part(words):
    name, symbol = words.next("the drawing's name"), words.next("the part's name")
    path = DRAWINGS / f"{name}.svg"
    text = path.read_text(encoding="utf-8") if path.exists() else ""
    pattern = rf'<symbol id="{re.escape(symbol)}" viewBox="(.*?)"(?: class="(.*?)")?>(.*?)</symbol>'
    found = re.search(pattern, text, re.S)
    if not found:
        raise words.error(f"there is no symbol '{symbol}' with a viewBox in {path}")
    box, style, body = found.groups("part")
    left, top, width, height = map(int, box.split())
    if width % 2 or height % 2 or not (left <= 0 <= left + width and top <= 0 <= top + height):
        raise words.error(f"the viewBox of '{symbol}' needs an even size, and 0 0 in it")

    materials = path.with_name("materials.svg").read_text(encoding="utf-8")
    defs = "".join(re.findall(r"<defs>.*?</defs>", materials + text, re.S))
    svg = f'<svg xmlns="http://www.w3.org/2000/svg" viewBox="{box}">{defs}<g class="{style}">{body}</g></svg>'
    colour = parse_colour(words) if is_colour(words.peek()) else COLOURS["part"]
    layer = Layer("drawing", svg, width, height, colour)
    return Picture((layer,), pivot=(-left - width // 2, -top - height // 2))


def parse_picture(words, shape, icons, other_word):
    """The picture whose first shape has just been read. other_word() takes words
    that belong to the picture's user, and tells whether it did."""
    picture = parse_part(words) if shape == "part" else Picture((parse_layer(words, shape, icons),))
    while words and not words.accept("+"):
        if words.accept("additive"):
            picture = replace(picture, additive=True)
        elif words.accept("pivot"):
            picture = replace(picture, pivot=parse_pivot(words, picture.layers[0]))
        elif not other_word():
            words.end()
    return add_layers(picture, words, icons)


def add_layers(picture, words, icons):
    while words:
        layer = parse_layer(words, parse_shape(words), icons)
        if words.accept("at"):
            layer = replace(layer, x=words.number("x"), y=words.number("y"))
        if words and not words.accept("+"):
            raise words.error(f"'{words.peek()}' has to stand before the first +")
        picture = replace(picture, layers=picture.layers + (layer,))
    return picture


def parse_pivot(words, layer):
    x, y = words.number("x"), words.number("y")
    if abs(x) > layer.width // 2 or abs(y) > layer.height // 2:
        raise words.error(f"the pivot {x} {y} lies outside the picture")
    return x, y


class Icons:
    """The drawings of the icon package, by name."""

    def __init__(self, folder):
        self.icons = json.loads((folder / "icons.json").read_text())["icons"]

    def __contains__(self, name):
        return name in self.icons

    def like(self, name):
        """Names near this one, for an error message."""
        near = get_close_matches(name, self.icons, 6, 0.5)
        return near + [other for other in self.icons if name in other and other not in near][:6]

    def body(self, name):
        """What draws it on 512 x 512 units."""
        return self.icons[name]["body"]

    def silhouettes(self, wanted):
        """The masks of (name, size) pairs."""
        wanted = sorted(set(wanted))
        return dict(zip(wanted, paint.draw_silhouettes([(self.body(name), size) for name, size in wanted])))


class ImageGroup:
    """The pictures that share one file and one texture."""

    def __init__(self, name):
        self.name = name
        self.pictures = []
        self.names = {}
        self.costumes = {}  # of a picture: the names of others by costume number

    def add(self, picture):
        if picture not in self.pictures:
            self.pictures.append(picture)
        return self.pictures.index(picture)

    def define(self, name, picture, costumes):
        # Even a picture that looks like another has a number of its own.
        self.names[name] = len(self.pictures)
        self.costumes[len(self.pictures)] = costumes
        self.pictures.append(picture)

    def description(self):
        """All that its file depends on."""
        return self.pictures, self.names, self.costumes

    def pack(self, icons, font):
        drawn = draw(self.pictures, icons, font)
        places, size = paint.arrange([picture.size for picture in drawn])
        if max(size) > LARGEST:
            raise SourceError(self.name, 1, f"its pictures need {size[0]}x{size[1]}; move some to another set")
        atlas = Image.new("RGBA", size)
        for picture, place in zip(drawn, places):
            atlas.paste(picture, place)
        encoded = io.BytesIO()
        atlas.save(encoded, "PNG", compress_level=4)

        is_atlas = 1
        data = struct.pack("<3sHBHHB", b"GBD", len(drawn), is_atlas, 0, 0, 0)
        for picture, place in zip(drawn, places):
            data += struct.pack("<4H", *place, *picture.size)
        for number, (source, picture) in enumerate(zip(self.pictures, drawn)):
            width, height = picture.size
            # The game counts the pivot from the lower left corner.
            pivot = width // 2 + source.pivot[0], height // 2 - source.pivot[1]
            costumes = self.costumes.get(number, {})
            data += struct.pack("<9H2B", width, height, 0, 0, 0, *pivot, 0, 0, 0, source.additive)
            data += struct.pack("<2B10i", 0, 0, *(self.names[costumes[i]] if i in costumes else -1 for i in range(10)))
        return data + encoded.getvalue()


def draw(pictures, icons, font):
    layers = [layer for picture in pictures for layer in picture.layers]
    wanted = {(layer.what, layer.width) for layer in layers if layer.shape == "icon"}
    shapes = icons.silhouettes(wanted.union(*(layer.what.icons() for layer in layers if layer.shape == "model")))
    cutouts = [layer for layer in layers if layer.shape == "cutout"]
    shapes |= zip(cutouts, paint.draw_cutouts([(*layer.what, layer.width, layer.height) for layer in cutouts]))
    return [draw_picture(picture, shapes, font) for picture in pictures]


def draw_picture(picture, shapes, font):
    drawn = [draw_layer(layer, shapes, font) for layer in picture.layers]
    whole = drawn[0]
    for layer, part in zip(picture.layers[1:], drawn[1:]):
        corner = (whole.width - part.width) // 2 + layer.x, (whole.height - part.height) // 2 + layer.y
        over = paint.empty(*whole.size)
        over.paste(part, corner)
        whole.alpha_composite(over)
    return whole


def draw_layer(layer, shapes, font):
    colour = paint.rgb(layer.colour)
    if layer.shape == "cutout":
        return shapes[layer]
    if layer.shape == "icon":
        return paint.icon(shapes[layer.what, layer.width], colour)
    if layer.shape == "letters":
        return paint.letters(layer.what, layer.height, colour, font)
    if layer.shape == "drawing":
        return paint.drawing(layer.what, paint.even(layer.width), paint.even(layer.height), colour)
    if layer.shape == "model":
        return models.draw_model(layer.what, paint.even(layer.width), paint.even(layer.height), shapes)
    return getattr(paint, layer.shape)(paint.even(layer.width), paint.even(layer.height), colour)
