"""Shows frames of an animation set as a picture, with the sources as they are now.

    sample/packer/preview.py SET OUTPUT.png ROW/FRAME[@X,Y]...

Lays the frames over each other in the middle of a screen, or at another place of it.
Areas to touch have a thin outline. Linked sets, lines and particles are left out.
"""

import pathlib
import sys

from PIL import Image, ImageDraw, ImageFont

import images
import paint
from animations import FIXED_IMAGE, IMAGE, TEXT, AnimationSet
from pack import CONTENT, FONT
from source import SourceError

SCREEN = (1280, 720)


def load(name, icons):
    return AnimationSet(CONTENT / f"sets/{name}.ani", icons)


def picture_of(animation, thing):
    if not isinstance(thing.source, str):
        return thing.source
    other, _, name = thing.source.rpartition("/")
    images = (load(other, animation.icons) if other else animation).images
    return images.pictures[images.names[name]]


def show(screen, animation, frame, middle):
    pictures = [thing for thing in frame.objects if thing.kind in (IMAGE, FIXED_IMAGE) and thing.visible]
    for thing in pictures:
        thing.source = picture_of(animation, thing)
    drawn = iter(images.draw([thing.source for thing in pictures], animation.icons, FONT))
    pen = ImageDraw.Draw(screen)
    for thing in frame.objects:
        x, y = middle[0] + thing.x, middle[1] + thing.y
        if thing in pictures:
            put(screen, next(drawn), thing, x, y)
        elif thing.kind == TEXT:
            size, align = round(thing.element[0] * 0.7), "mlr"[thing.element[5]]
            face = ImageFont.truetype(str(FONT), size)
            text = thing.text or f"<{thing.element[4] if thing.element[4] >= 0 else 'text'}>"
            pen.text((x, y), text, thing.tint, face, align + "m", align="center")
    for area in frame.areas:
        x, y = middle[0] + area.x, middle[1] + area.y
        half = area.width // 2, area.height // 2
        pen.rectangle((x - half[0], y - half[1], x + half[0], y + half[1]), outline="magenta")


def put(screen, picture, thing, x, y):
    red, green, blue, alpha = picture.split()
    tinted = [part.point(lambda v, t=t: v * t // 255) for part, t in zip((red, green, blue), thing.tint)]
    picture = Image.merge("RGBA", (*tinted, alpha.point(lambda v: v * thing.alpha // 100)))
    if thing.mirrored:
        picture = picture.transpose(Image.Transpose.FLIP_LEFT_RIGHT)
    if thing.upside_down:
        picture = picture.transpose(Image.Transpose.FLIP_TOP_BOTTOM)
    picture = picture.resize([max(1, side * scale // 100) for side, scale in zip(picture.size, thing.scale)])
    picture = picture.rotate(-thing.turn, expand=True)
    over = paint.empty(*screen.size)
    across, down = (way * scale // 100 for way, scale in zip(thing.source.pivot, thing.scale))
    if thing.mirrored:
        across = -across
    over.paste(picture, (x - across - picture.width // 2, y - down - picture.height // 2))
    screen.alpha_composite(over)


def main():
    if len(sys.argv) < 4:
        sys.exit(__doc__)
    icons = images.Icons(CONTENT.parents[1] / "build/icons")
    try:
        animation = load(sys.argv[1], icons)
    except SourceError as error:
        sys.exit(str(error))
    screen = Image.new("RGBA", SCREEN, "#40484c")
    for place in sys.argv[3:]:
        numbers, _, middle = place.partition("@")
        row, frame = map(int, numbers.split("/"))
        middle = [int(part) for part in middle.split(",")] if middle else [side // 2 for side in SCREEN]
        show(screen, animation, animation.rows[row].frames[frame], middle)
    screen.save(pathlib.Path(sys.argv[2]))


main()
