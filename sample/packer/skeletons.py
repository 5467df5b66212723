"""Moving figures: content/skeletons.txt, one a line.

    NAME PICTURE [scale PERCENT]            see images.py
    download NAME PICTURE [scale PERCENT]   one that the game downloads

They don't move here: the game shows their picture, and places it by its pivot. Each
becomes NAME.json, NAME.atlas and NAME.png.
"""

import io
import json
from functools import cache

import images
from images import parse_picture, parse_shape
from source import Words, read_lines


def read_skeletons(path, icons):
    """Yields for each whether it is downloaded, its name, its picture and its scale."""
    for line, text in read_lines(path):
        words = Words(path, line, text)
        downloaded = bool(words.accept("download"))
        name = words.next("the name")
        scale = 100

        def other_word():
            nonlocal scale
            if not words.accept("scale"):
                return False
            scale = words.number("the scale", 1)
            return True

        yield downloaded, name, parse_picture(words, parse_shape(words), icons, other_word), scale


def skeleton_files(name, picture, scale, icons, font):
    """What makes each of the files, by the end of its name."""
    drawn = cache(lambda: images.draw([picture], icons, font)[0])

    def bones():
        width, height = drawn().size
        across, down = picture.pivot
        box = {"x": -width / 2 - across, "y": -height / 2 + down, "width": width, "height": height}
        return json.dumps({"skeleton": {key: value * scale / 100 for key, value in box.items()}}).encode()

    def atlas():
        width, height = drawn().size
        return f"{name}.png\nsize: {width},{height}\nformat: RGBA8888\nfilter: Linear,Linear\nrepeat: none\n".encode()

    def png():
        out = io.BytesIO()
        drawn().save(out, "PNG")
        return out.getvalue()

    return {".json": bones, ".atlas": atlas, ".png": png}
