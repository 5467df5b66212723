"""Small buildings and what stands between them: content/models.txt.

A model is made of solids, seen from above at a slant. x goes to the lower right, y to the
lower left, z up; 1 is a pixel of a picture in the model's own size. Parts are painted in
their order, so what stands behind comes first:

    model shed
      floor 120x90 4c4a40                  ground that is paved or tilled
      block 60x40x30 rust at 10 -5 siding  along x, y and z; the middle of its lower side
      gable 66x46x18 steel at 10 -5 30     a roof, its ridge along the longer side
      drum 30x44 ash at -40 10             a round tank, 30 across
      cone 34x16 steel at -40 10 44        also: dome
      rod 3 ash from 0 0 40 to 0 0 90      a mast, a barrel or a wire, 3 thick
      sign anvil 26 gold left at 10 15 15  an icon on a wall that looks left or right, or up
      copy crate at 30 30                  all parts of another model above this one
      canvas 400x200                       the picture shows so much round the origin, not the
                                           model alone

Behind a solid may stand its surface: siding, planks, bricks, windows, lit (windows with
light), rows, stripes, door, road.
"""

import math
import pathlib
import random
import re
from dataclasses import dataclass, replace
from functools import lru_cache

from PIL import Image, ImageChops, ImageDraw, ImageFilter

import paint
from paint import darker, lighter, mixed, parse_colour, rgb
from source import Words, read_lines

SOURCE = pathlib.Path(__file__).parent.parent / "content/models.txt"
SOLIDS = "floor", "block", "gable", "drum", "cone", "dome"
SURFACES = "siding", "planks", "bricks", "windows", "lit", "rows", "stripes", "door", "road"
SMOOTH = 3  # models are painted this many times as large, then made small
SIGN = 128  # the size at which the icon of a sign is drawn


@dataclass(frozen=True)
class Part:
    kind: str
    size: tuple = (0, 0, 0)
    colour: str = "steel"
    place: tuple = (0, 0, 0)
    surface: str = ""
    icon: str = ""
    end: tuple = (0, 0, 0)  # of a rod


@dataclass(frozen=True)
class Model:
    """Its text tells all that its picture depends on."""

    parts: tuple = ()
    canvas: tuple = ()

    def icons(self):
        return {(part.icon, SIGN) for part in self.parts if part.icon}


@lru_cache(maxsize=1)
def models():
    found = {}
    name = ""
    for line, text in read_lines(SOURCE):
        words = Words(SOURCE, line, text)
        if words.accept("model"):
            name = words.next("the model's name")
            if name in found:
                raise words.error(f"model {name} is there already")
            found[name] = Model()
        elif not name:
            raise words.error("a part belongs to a model")
        elif words.accept("canvas"):
            found[name] = replace(found[name], canvas=read_size(words, 2))
        else:
            found[name] = replace(found[name], parts=found[name].parts + read_parts(words, found))
        words.end()
    return found


def read_parts(words, known):
    kind = words.accept(*SOLIDS, "rod", "sign", "copy")
    if not kind:
        raise words.error(f"'{words.peek()}' is no part; there are {', '.join(SOLIDS)}, rod, sign and copy")
    if kind == "copy":
        name = words.next("the model to copy")
        if name not in known:
            raise words.error(f"there is no model {name} above this one")
        by = read_place(words, "at")
        return tuple(replace(part, place=moved(part.place, by), end=moved(part.end, by)) for part in known[name].parts)
    if kind == "rod":
        size = (words.number("how thick it is", 1), 0, 0)
        colour = parse_colour(words)
        return (Part(kind, size, colour, read_place(words, "from"), end=read_place(words, "to")),)
    if kind == "sign":
        icon, size = words.next("the icon"), (words.number("its size", 1), 0, 0)
        colour, side = parse_colour(words), words.accept("left", "right", "up")
        return (Part(kind, size, colour, read_place(words, "at"), side or "left", icon),)
    size = read_size(words, 3 if kind in ("block", "gable") else 2)
    colour = parse_colour(words)
    return (Part(kind, size, colour, read_place(words, "at"), words.accept(*SURFACES)),)


def read_size(words, count):
    word = words.next("a size")
    if not re.fullmatch(r"\d+" + r"x\d+" * (count - 1), word):
        raise words.error(f"'{word}' should be {count} lengths with x between them")
    return tuple(map(int, word.split("x")))


def read_place(words, before):
    place = []
    if words.accept(before):
        while words.matches(r"-?\d+"):
            place.append(words.number("a place"))
    return tuple((place + [0, 0, 0])[:3])


def moved(place, by):
    return tuple(a + b for a, b in zip(place, by))


def on_screen(x, y, z=0):
    return x - y, (x + y) / 2 - z


def shape_of(places):
    """The mask of a polygon, and where its upper left corner lies."""
    left, top = (math.floor(min(place[i] for place in places)) for i in (0, 1))
    right, bottom = (math.ceil(max(place[i] for place in places)) + 1 for i in (0, 1))
    mask = Image.new("L", (right - left, bottom - top))
    ImageDraw.Draw(mask).polygon([(x - left, y - top) for x, y in places], 255)
    return mask, (left, top)


class Painter:
    """Paints the parts of one model; the box is the part of the screen that the picture shows."""

    def __init__(self, box, scale, signs):
        self.left, self.top, right, bottom = box
        self.scale = scale * SMOOTH
        size = math.ceil((right - self.left) * self.scale), math.ceil((bottom - self.top) * self.scale)
        self.picture = paint.empty(*size)
        self.signs = signs

    def at(self, point):
        x, y = on_screen(*point)
        return (x - self.left) * self.scale, (y - self.top) * self.scale

    def fill(self, points, colour, below=None):
        """A flat side; its colour may change towards its lower end."""
        places = [self.at(point) for point in points]
        self.fill_places(places, colour, below or colour)
        self.edge(places)

    def fill_places(self, places, colour, below):
        mask, corner = shape_of(places)
        self.picture.paste(paint.gradient(*mask.size, colour, below), corner, mask)

    def edge(self, places, strength=0.5):
        """A thin dark line round a side, as if inked."""
        width = max(1, round(self.scale * 0.8))
        over = ImageDraw.Draw(self.picture, "RGBA")
        over.line(places + places[:1], paint.INK + (round(255 * strength),), width)

    def line(self, start, end, colour, thick=1.0, alpha=255):
        pen = ImageDraw.Draw(self.picture, "RGBA")
        pen.line([self.at(start), self.at(end)], colour + (alpha,), max(1, round(thick * self.scale)))

    # ---- Sides with a surface ----

    def side(self, corner, along, up, colour, surface, flat=False):
        """A wall or a roof: its lower left corner, and the ways to its other ends."""

        def point(u, v):
            return tuple(c + a * u + b * v for c, a, b in zip(corner, along, up))

        upper, lower = (colour, colour) if flat else (lighter(colour, 0.08), darker(colour, 0.16))
        self.fill([point(0, 0), point(1, 0), point(1, 1), point(0, 1)], upper, lower)
        length, height = math.dist((0, 0, 0), along), math.dist((0, 0, 0), up)
        if surface:
            getattr(self, "draw_" + surface)(point, length, height, colour)

    def draw_siding(self, point, length, height, colour):
        for i in range(1, round(length / 5)):
            u = i * 5 / length
            self.line(point(u, 0.03), point(u, 0.97), darker(colour, 0.3), 0.9, 130)

    def draw_planks(self, point, length, height, colour):
        for i in range(1, round(height / 6)):
            v = i * 6 / height
            self.line(point(0.01, v), point(0.99, v), darker(colour, 0.35), 0.9, 150)

    def draw_bricks(self, point, length, height, colour):
        self.draw_planks(point, length, height, colour)
        for row in range(round(height / 6)):
            for i in range(round(length / 12)):
                u = (i + 0.25 + row % 2 * 0.5) * 12 / length
                if u < 1:
                    self.line(
                        point(u, row * 6 / height),
                        point(u, min(1, (row + 1) * 6 / height)),
                        darker(colour, 0.35),
                        0.9,
                        130,
                    )

    def draw_rows(self, point, length, height, colour):
        for i in range(1, round(length / 9)):
            u = i * 9 / length
            self.line(point(u, 0.05), point(u, 0.95), darker(colour, 0.3), 4)
            self.line(point(u + 1.5 / length, 0.05), point(u + 1.5 / length, 0.95), lighter(colour, 0.25), 2)

    def draw_stripes(self, point, length, height, colour):
        count = max(2, round(length / 9))
        for i in range(0, count, 2):
            a, b, lean = i / count, (i + 1) / count, 0.5 / count
            self.fill([point(a, 0), point(b, 0), point(min(1, b + lean), 1), point(a + lean, 1)], paint.INK)

    def draw_road(self, point, length, height, colour):
        """Dashes in the middle and worn edges, along the longer side."""
        way = point if length >= height else lambda u, v: point(v, u)
        longer = max(length, height)
        for i in range(round(longer / 40)):
            self.line(way((i + 0.3) * 40 / longer, 0.5), way((i + 0.75) * 40 / longer, 0.5), rgb("sand"), 3, 110)
        for v in (0.06, 0.94):
            self.line(way(0, v), way(1, v), lighter(colour, 0.25), 3, 120)

    def draw_windows(self, point, length, height, colour, light=None):
        count, floors = max(1, round(length / 17)), max(1, round(height / 26))
        for floor in range(floors):
            for i in range(count):
                u, v = (i + 0.5) / count, (floor + 0.55) / floors
                a, b = 4.5 / length, 6 / height
                glass = light or mixed((40, 58, 66), (140, 175, 185), 0.5 if (i + floor) % 3 == 0 else 0.12)
                self.fill(
                    [point(u - a, v - b), point(u + a, v - b), point(u + a, v + b), point(u - a, v + b)],
                    lighter(glass, 0.2),
                    glass,
                )

    def draw_lit(self, point, length, height, colour):
        self.draw_windows(point, length, height, colour, rgb("gold"))

    def draw_door(self, point, length, height, colour):
        a, b = 0.5 - min(0.34, 13 / length), 0.5 + min(0.34, 13 / length)
        top = min(0.82, 26 / height)
        self.fill([point(a, 0), point(b, 0), point(b, top), point(a, top)], darker(colour, 0.55), darker(colour, 0.7))
        for i in range(1, 5):
            self.line(point(a, top * i / 5), point(b, top * i / 5), darker(colour, 0.3), 0.8, 140)

    # ---- Parts ----

    def floor(self, part):
        (width, depth), (x, y, z) = part.size, part.place
        corner = x - width / 2, y + depth / 2, z
        self.side(corner, (width, 0, 0), (0, -depth, 0), rgb(part.colour), part.surface, flat=True)

    def block(self, part):
        (width, depth, height), (x, y, z) = part.size, part.place
        colour = rgb(part.colour)
        left, right, back, front, top = x - width / 2, x + width / 2, y - depth / 2, y + depth / 2, z + height
        self.side((left, front, z), (width, 0, 0), (0, 0, height), colour, part.surface)
        other = "siding" if part.surface == "door" else part.surface
        self.side((right, front, z), (0, -depth, 0), (0, 0, height), darker(colour, 0.32), other)
        self.fill(
            [(left, back, top), (right, back, top), (right, front, top), (left, front, top)],
            lighter(colour, 0.3),
            lighter(colour, 0.2),
        )

    def gable(self, part):
        (width, depth, height), (x, y, z) = part.size, part.place
        colour = rgb(part.colour)
        left, right, back, front, top = x - width / 2, x + width / 2, y - depth / 2, y + depth / 2, z + height
        if width >= depth:
            self.fill([(left, back, z), (right, back, z), (right, y, top), (left, y, top)], lighter(colour, 0.05))
            self.side((left, front, z), (width, 0, 0), (0, -depth / 2, height), lighter(colour, 0.14), part.surface)
            self.fill([(right, front, z), (right, back, z), (right, y, top)], darker(colour, 0.3), darker(colour, 0.45))
        else:
            self.fill([(left, back, z), (left, front, z), (x, front, top), (x, back, top)], lighter(colour, 0.3))
            self.side((right, front, z), (0, -depth, 0), (-width / 2, 0, height), darker(colour, 0.16), part.surface)
            self.fill(
                [(left, front, z), (right, front, z), (x, front, top)], lighter(colour, 0.02), darker(colour, 0.2)
            )

    def round_side(self, places, colour):
        """What goes round: lit on the left, dark on the right."""
        mask, corner = shape_of(places)
        row = Image.new("RGB", (5, 1))
        row.putdata([darker(colour, 0.1), lighter(colour, 0.28), colour, darker(colour, 0.3), darker(colour, 0.45)])
        self.picture.paste(row.resize(mask.size, Image.Resampling.BICUBIC), corner, mask)
        self.edge(places)

    def ring(self, part, z, start=0, end=360, size=1.0):
        """Points of a circle on the screen; 0 is its right end, 90 its lower one."""
        x, y = self.at((part.place[0], part.place[1], z))
        across = part.size[0] / math.sqrt(2) * self.scale * size
        steps = [math.radians(start + (end - start) * i / 32) for i in range(33)]
        return [(x + math.cos(a) * across, y + math.sin(a) * across / 2) for a in steps]

    def drum(self, part):
        z, height, colour = part.place[2], part.size[1], rgb(part.colour)
        self.round_side(self.ring(part, z, 0, 180) + self.ring(part, z + height, 180, 0), colour)
        if part.surface:
            for i in range(1, max(2, round(height / 12))):
                hoop = self.ring(part, z + i * 12, 0, 180)
                ImageDraw.Draw(self.picture, "RGBA").line(hoop, darker(colour, 0.5) + (150,), max(1, round(self.scale)))
        top = self.ring(part, z + height)
        self.fill_places(top, lighter(colour, 0.3), lighter(colour, 0.15))
        self.edge(top)

    def cone(self, part):
        x, y, z = part.place
        self.round_side(self.ring(part, z, 0, 180) + [self.at((x, y, z + part.size[1]))], rgb(part.colour))

    def dome(self, part):
        z, height = part.place[2], part.size[1]
        x, y = self.at(part.place)
        across = part.size[0] / math.sqrt(2) * self.scale
        arc = [math.radians(180 + 180 * i / 32) for i in range(33)]
        over = [(x + math.cos(a) * across, y + math.sin(a) * height * self.scale) for a in arc]
        self.round_side(self.ring(part, z, 0, 180) + over, rgb(part.colour))

    def rod(self, part):
        colour, thick = rgb(part.colour), part.size[0]
        self.line(part.place, part.end, paint.INK, thick + 1.6)
        self.line(part.place, part.end, colour, thick)
        if thick > 3:
            shift = (0, 0, thick / 4)
            self.line(moved(part.place, shift), moved(part.end, shift), lighter(colour, 0.35), thick / 3)

    def sign(self, part):
        size, side = part.size[0], part.surface
        across = {"left": (size, 0, 0), "right": (0, -size, 0), "up": (size, 0, 0)}[side]
        down = (0, size, 0) if side == "up" else (0, 0, -size)
        corner = tuple(p - a / 2 - d / 2 for p, a, d in zip(part.place, across, down))
        origin = self.at(corner)
        u, v = (tuple(b - a for a, b in zip(origin, self.at(moved(corner, way)))) for way in (across, down))
        turned = u[0] * v[1] - u[1] * v[0]
        a, b, c, d = (SIGN * value / turned for value in (v[1], -v[0], -u[1], u[0]))
        way = (a, b, -a * origin[0] - b * origin[1], c, d, -c * origin[0] - d * origin[1])
        mask = self.signs[part.icon, SIGN].transform(
            self.picture.size, Image.Transform.AFFINE, way, Image.Resampling.BILINEAR
        )
        self.picture.paste(rgb(part.colour), (0, 0), mask)

    # ---- The whole ----

    def shadows(self, parts):
        """Falls to the right, soft."""
        dark = Image.new("L", self.picture.size)
        pen = ImageDraw.Draw(dark)
        for part in parts:
            length = shadow_length(part)
            if not length:
                continue
            width, depth = part.size[0], part.size[1] if len(part.size) > 2 else part.size[0]
            x, y, _ = part.place
            for i in range(9):
                shift = length * i / 8
                corners = [
                    (x + a * width / 2 + shift, y + b * depth / 2 - shift)
                    for a, b in ((-1, -1), (1, -1), (1, 1), (-1, 1))
                ]
                pen.polygon([self.at(corner) for corner in corners], 105)
        dark = dark.filter(ImageFilter.GaussianBlur(self.scale * 1.6))
        paint.put(self.picture, paint.INK + (255,), dark)

    def paint(self, parts):
        floors = [part for part in parts if part.kind == "floor" and part.place[2] == 0]
        for part in floors:
            self.floor(part)
        self.shadows(parts)
        for part in parts:
            if part not in floors:
                getattr(self, part.kind)(part)
        return weathered(self.picture)


def weathered(picture):
    """Surfaces are never quite clean."""
    chance = random.Random(picture.width)
    size = max(picture.width // 9, 2), max(picture.height // 9, 2)
    dirt = Image.frombytes("L", size, chance.randbytes(size[0] * size[1])).point(lambda v: 225 + v * 30 // 255)
    dirt = dirt.resize(picture.size, Image.Resampling.BICUBIC)
    dirty = ImageChops.multiply(picture.convert("RGB"), Image.merge("RGB", (dirt,) * 3)).convert("RGBA")
    dirty.putalpha(picture.getchannel("A"))
    return dirty


def shadow_length(part):
    if part.kind in ("floor", "sign", "rod") or part.place[2] > 0:
        return 0
    return min(part.size[-1] * 0.35, 22)


def extent(part):
    """The corners that surround a part and its shadow."""
    x, y, z = part.place
    if part.kind == "rod":
        thick = part.size[0]
        return [moved(end, (0, 0, way)) for end in (part.place, part.end) for way in (-thick, thick)]
    if part.kind == "sign":
        return [part.place]
    width, depth, height = part.size if len(part.size) == 3 else (part.size[0], part.size[0], part.size[1])
    if part.kind == "floor":
        depth, height = part.size[1], 0
    corners = [(x + a * width / 2, y + b * depth / 2, z + c * height) for a in (-1, 1) for b in (-1, 1) for c in (0, 1)]
    shadow = shadow_length(part)
    return corners + [(x + width / 2 + shadow, y - depth / 2 - shadow, z)]


def draw_model(model, width, height, signs):
    """Fits the model into a picture of this size, in its middle."""
    if model.canvas:
        across, down = model.canvas
        box = -across / 2, -down / 2, across / 2, down / 2
    else:
        points = [on_screen(*corner) for part in model.parts for corner in extent(part)]
        xs, ys = zip(*points)
        box = min(xs) - 2, min(ys) - 2, max(xs) + 2, max(ys) + 2
    scale = min(width / (box[2] - box[0]), height / (box[3] - box[1]))
    drawn = Painter(box, scale, signs).paint(model.parts)
    drawn = drawn.resize((max(1, drawn.width // SMOOTH), max(1, drawn.height // SMOOTH)), Image.Resampling.BOX)
    picture = paint.empty(width, height)
    place = (width - drawn.width) // 2, (height - drawn.height) // 2
    picture.paste(drawn, place)
    if model.canvas:
        return picture
    rimmed = paint.empty(width, height)
    paint.put(
        rimmed,
        paint.INK + (255,),
        picture.getchannel("A").point(lambda v: 255 if v > 200 else 0).filter(ImageFilter.MaxFilter(3)),
    )
    rimmed.alpha_composite(picture)
    return rimmed
