"""Paints the shapes that the sample's pictures are made of."""

import io
import random
import re
import subprocess
from functools import lru_cache

from PIL import Image, ImageChops, ImageDraw, ImageFilter, ImageFont

# The colours of the sample, by the names that its sources use.
PALETTE = {
    "white": "ffffff",
    "bone": "e9e3d0",
    "ash": "a7aba5",
    "steel": "66757b",
    "slate": "2c353a",
    "coal": "14181a",
    "black": "000000",
    "moss": "6f8f3f",
    "toxic": "a6d64a",
    "blood": "a8322b",
    "red": "e2493b",
    "rust": "b5632b",
    "amber": "eda63a",
    "gold": "ffd25e",
    "sand": "c6a878",
    "sky": "5fa8cf",
    "navy": "2b4a68",
    "violet": "9a62c9",
}
INK = (9, 11, 12)
SMOOTH = 4  # edges are drawn this many times as large, then made small


def rgb(colour):
    return tuple(bytes.fromhex(PALETTE.get(colour, colour)))


def is_colour(word):
    return word in PALETTE or re.fullmatch(r"[0-9a-fA-F]{6}", word)


def parse_colour(words):
    word = words.next("a colour")
    if not is_colour(word):
        raise words.error(f"'{word}' is no colour; there are {', '.join(PALETTE)} and rrggbb")
    return word


def mixed(colour, other, share):
    return tuple(round(a + (b - a) * share) for a, b in zip(colour, other))


def lighter(colour, share):
    return mixed(colour, (255, 255, 255), share)


def darker(colour, share):
    return mixed(colour, (0, 0, 0), share)


@lru_cache(maxsize=256)
def rounded(width, height, inset, radius):
    """The mask of a box with round corners that keeps away from the picture's edge."""
    mask = Image.new("L", (width * SMOOTH, height * SMOOTH))
    edge = min(inset, (min(width, height) - 1) // 2) * SMOOTH  # a thin picture keeps its middle
    box = (edge, edge, width * SMOOTH - edge - 1, height * SMOOTH - edge - 1)
    ImageDraw.Draw(mask).rounded_rectangle(box, max(radius, 0) * SMOOTH, fill=255)
    return mask.reduce(SMOOTH)


def gradient(width, height, top, bottom):
    column = Image.new("RGB", (1, height))
    column.putdata([mixed(top, bottom, y / max(height - 1, 1)) for y in range(height)])
    return column.resize((width, height)).convert("RGBA")


def empty(width, height):
    return Image.new("RGBA", (width, height))


def put(picture, paint, mask):
    """Lays a colour or a picture over what the mask shows."""
    if isinstance(paint, tuple):
        paint = Image.new("RGBA", picture.size, paint)
    shown = paint.copy()
    shown.putalpha(ImageChops.multiply(paint.getchannel("A"), mask))
    picture.alpha_composite(shown)


def panel(width, height, colour):
    """A dark window with a bright rim."""
    picture = empty(width, height)
    put(picture, INK + (255,), rounded(width, height, 0, 14))
    put(picture, lighter(colour, 0.28) + (255,), rounded(width, height, 2, 12))
    inside = gradient(width, height, lighter(colour, 0.05), darker(colour, 0.45))
    put(picture, inside, rounded(width, height, 4, 10))
    return picture


def plate(width, height, colour):
    """A strip behind a title."""
    picture = empty(width, height)
    put(picture, INK + (255,), rounded(width, height, 0, 8))
    put(picture, gradient(width, height, lighter(colour, 0.12), darker(colour, 0.2)), rounded(width, height, 2, 6))
    return picture


def button(width, height, colour):
    """A raised key: a lit upper edge and a dark lip below."""
    picture = empty(width, height)
    lip = max(height // 14, 3)
    face = rounded(width, height - lip, 2, 10)
    raised = Image.new("L", (width, height))
    raised.paste(face)
    put(picture, INK + (255,), rounded(width, height, 0, 12))
    put(picture, darker(colour, 0.5) + (255,), rounded(width, height, 2, 10))
    put(picture, lighter(colour, 0.45) + (255,), raised)
    lit = Image.new("L", (width, height))
    lit.paste(rounded(width, height - lip - 2, 2, 9), (0, 2))
    put(picture, gradient(width, height, lighter(colour, 0.14), darker(colour, 0.18)), lit)
    return picture


def slot(width, height, colour):
    """A sunken field with a coloured rim, for an icon or a gauge."""
    picture = empty(width, height)
    radius = min(8, height // 3)
    put(picture, INK + (255,), rounded(width, height, 0, radius))
    put(picture, colour + (255,), rounded(width, height, 1, radius - 1))
    inside = gradient(width, height, mixed(INK, colour, 0.1), mixed(INK, colour, 0.4))
    put(picture, inside, rounded(width, height, 3, radius - 2))
    return picture


def tile(width, height, colour):
    """What stands behind a portrait: a wall that is lit in its middle."""
    picture = gradient(width, height, darker(colour, 0.25), darker(colour, 0.6))
    picture.alpha_composite(glow(width, height, lighter(colour, 0.35)))
    shaped = empty(width, height)
    put(shaped, picture, rounded(width, height, 0, 7))
    return shaped


def bar(width, height, colour):
    """What fills a gauge."""
    picture = empty(width, height)
    shape = rounded(width, height, 0, min(5, height // 3))
    put(picture, gradient(width, height, lighter(colour, 0.3), darker(colour, 0.25)), shape)
    return picture


def box(width, height, colour):
    return Image.new("RGBA", (width, height), colour + (255,))


def ring(width, height, colour):
    """A frame that marks what it surrounds."""
    picture = empty(width, height)
    inner = ImageChops.invert(rounded(width, height, 5, 7))
    put(picture, darker(colour, 0.6) + (255,), ImageChops.multiply(rounded(width, height, 0, 12), inner))
    inner = ImageChops.invert(rounded(width, height, 4, 8))
    put(picture, colour + (255,), ImageChops.multiply(rounded(width, height, 1, 11), inner))
    return picture


def disc(width, height, colour):
    picture = empty(width, height)
    mask = Image.new("L", (width * SMOOTH, height * SMOOTH))
    ImageDraw.Draw(mask).ellipse((0, 0, mask.width - 1, mask.height - 1), fill=255)
    put(picture, gradient(width, height, lighter(colour, 0.15), darker(colour, 0.25)), mask.reduce(SMOOTH))
    return picture


def scene(width, height, colour):
    """A ruined town under a sky of this colour, the ground in the lowest quarter."""
    picture = gradient(width, height, darker(colour, 0.75), lighter(colour, 0.1))
    ground = height * 3 // 4
    chance = random.Random(width * height)
    for share, shade in ((0.5, 0.45), (0.34, 0.7)):  # the far houses are taller and paler
        x = -20
        while x < width:
            wide, tall = chance.randint(60, 130), int(height * share * chance.uniform(0.35, 1))
            draw_house(ImageDraw.Draw(picture), chance, (x, ground - tall, x + wide, ground), darker(colour, shade))
            x += wide + chance.randint(-6, 30)
    picture.paste(gradient(width, height - ground, darker(colour, 0.72), darker(colour, 0.88)), (0, ground))
    return picture


def ground(width, height, colour):
    """Dry earth with grass in places, seen from above."""
    chance = random.Random(width)

    def cloud(grain, low, high):
        size = max(width // grain, 2), max(height // grain, 2)
        mask = Image.frombytes("L", size, chance.randbytes(size[0] * size[1]))
        return mask.resize((width, height), Image.Resampling.BICUBIC).point(lambda v: low + (high - low) * v // 255)

    picture = Image.new("RGBA", (width, height), colour + (255,))
    for grain, paint, strength in (
        (90, darker(colour, 0.45), 150),
        (60, mixed(colour, rgb("moss"), 0.55), 130),
        (14, lighter(colour, 0.12), 90),
        (4, darker(colour, 0.4), 70),
    ):
        put(picture, paint + (255,), cloud(grain, 0, strength))
    return picture


def draw_house(pen, chance, place, wall):
    left, top, right, ground = place
    broken = top + chance.randint(0, (ground - top) // 3)  # where the torn corner ends
    corner = left + (right - left) // 3
    pen.polygon([(left, ground), (left, broken), (corner, top), (right, top), (right, ground)], wall)
    for y in range(broken + 14, ground - 16, 30):
        for x in range(left + 12, right - 16, 24):
            lit = chance.random() < 0.06
            pen.rectangle((x, y, x + 9, y + 14), lighter(wall, 0.7) if lit else darker(wall, 0.35))


def glow(width, height, colour):
    """Light that fades towards the edge."""
    picture = Image.new("RGBA", (width, height), colour + (0,))
    side = 181  # the value of the radial gradient in the middle of a side
    light = Image.radial_gradient("L").point(lambda v: 255 * max(0, side - v) ** 2 // side**2)
    picture.putalpha(light.resize((width, height)))
    return picture


def fade(width, height, colour):
    """A colour that comes in from the top down, behind texts on a picture."""
    picture = Image.new("RGBA", (width, height), colour + (0,))
    light = Image.linear_gradient("L").point(lambda v: min(255, v * 5 // 3))
    picture.putalpha(light.resize((width, height)))
    return picture


def drawing(svg, width, height, colour):
    """An SVG document, as large as the picture and cut to it."""
    sized = svg.replace("<svg", f'<svg width="{width}" height="{height}" color="#{bytes(colour).hex()}"', 1)
    return Image.open(io.BytesIO(render(sized))).convert("RGBA")


def letters(text, size, colour, font):
    """Letters with a dark rim, so that they can be read on anything."""
    face = ImageFont.truetype(str(font), size)
    rim = max(size // 12, 1)
    left, _, right, _ = face.getbbox(text, stroke_width=rim)
    picture = empty(even(right - left), even(size * 1.2))
    middle = picture.width / 2, picture.height / 2
    ImageDraw.Draw(picture).text(middle, text, colour, face, "mm", stroke_width=rim, stroke_fill=INK)
    return picture


def icon(shape, colour):
    """A silhouette with a dark rim, lit from above."""
    picture = empty(*shape.size)
    put(picture, INK + (255,), shape.filter(ImageFilter.MaxFilter(3 if shape.width < 100 else 5)))
    put(picture, gradient(*shape.size, lighter(colour, 0.18), darker(colour, 0.22)), shape)
    return picture


def even(length):
    """Even sizes keep a picture's middle on a whole pixel."""
    return int(length + 1.999) // 2 * 2


def draw_silhouettes(bodies):
    """The masks of icons, each given as its drawing on 512 x 512 units and its
    size. All are drawn in one go: starting the renderer is what takes time."""
    if not bodies:
        return []
    across = 2048
    places, x, y, tall = [], 0, 0, 0
    for _, size in bodies:
        if x + size > across:
            x, y, tall = 0, y + tall, 0
        places.append((x, y, x + size, y + size))
        x, tall = x + size, max(tall, size)

    margin = 3  # the rim has to fit into the picture
    drawn = "".join(
        f'<svg x="{left + margin}" y="{top + margin}" width="{size - 2 * margin}" height="{size - 2 * margin}"'
        f' viewBox="0 0 512 512">{body}</svg>'
        for (body, size), (left, top, _, _) in zip(bodies, places)
    )
    size = f'width="{across}" height="{y + tall}"'
    sheet = f'<svg xmlns="http://www.w3.org/2000/svg" {size} color="white">{drawn}</svg>'
    mask = Image.open(io.BytesIO(render(sheet))).getchannel("A")
    return [mask.crop(place) for place in places]


def draw_cutouts(cutouts):
    """The pictures of SVG shapes, each given with its view box and its size, in one go."""
    if not cutouts:
        return []
    places, size = arrange([(width, height) for _, _, width, height in cutouts])
    drawn = "".join(
        f'<svg x="{x}" y="{y}" width="{width}" height="{height}" viewBox="{view}" preserveAspectRatio="none">'
        f"{body}</svg>"
        for (view, body, width, height), (x, y) in zip(cutouts, places)
    )
    document = f'<svg xmlns="http://www.w3.org/2000/svg" width="{size[0]}" height="{size[1]}">{drawn}</svg>'
    sheet = Image.open(io.BytesIO(render(document))).convert("RGBA")
    return [sheet.crop((x, y, x + width, y + height)) for (_, _, width, height), (x, y) in zip(cutouts, places)]


def arrange(sizes):
    """Places for pictures in rows, the tallest first, and the size of the whole."""
    gap = 2  # keeps smoothed edges apart
    area = sum((width + gap) * (height + gap) for width, height in sizes)
    across = max([2, int(area**0.5 * 1.1)] + [width for width, _ in sizes])
    places = [None] * len(sizes)
    x = y = tall = 0
    for number in sorted(range(len(sizes)), key=lambda i: (-sizes[i][1], -sizes[i][0], i)):
        width, height = sizes[number]
        if x + width > across:
            x, y, tall = 0, y + tall + gap, 0
        places[number] = (x, y)
        x, tall = x + width + gap, max(tall, height)
    return places, (across, max(y + tall, 2))


def render(svg):
    """The PNG file of an SVG document."""
    return subprocess.run(
        ["rsvg-convert", "--format=png"], input=svg.encode(), stdout=subprocess.PIPE, check=True
    ).stdout
