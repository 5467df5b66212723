"""Moving figures: content/skeletons.txt, one a line.

    NAME PICTURE [scale PERCENT] [seconds N]   see images.py
    download NAME PICTURE ...                  one that the game downloads
    then SHAPE [at X Y] + ...                  what the figure above shows as well, N seconds later

They don't move here: the game shows their picture, and places it by its pivot. Each
becomes NAME.json, NAME.atlas and NAME.png, which has the pictures one below the other.
"""

import io
import json
from functools import cache

import images
import paint
from images import add_layers, parse_picture, parse_shape
from source import Words, read_lines


def read_skeletons(path, icons):
    """For each whether it is downloaded, its name, its pictures, its scale and the seconds of a picture."""
    skeletons = []
    for line, text in read_lines(path):
        words = Words(path, line, text)
        if skeletons and words.accept("then"):
            *_, pictures, _, seconds = skeletons[-1]
            if not seconds:
                raise words.error("the figure above doesn't say after how many seconds")
            pictures.append(add_layers(pictures[-1], words, icons))
            continue
        downloaded = bool(words.accept("download"))
        name = words.next("the name")
        settings = {"scale": 100, "seconds": 0}

        def other_word():
            word = words.accept(*settings)
            if word:
                settings[word] = words.number(word, 1)
            return bool(word)

        pictures = [parse_picture(words, parse_shape(words), icons, other_word)]
        skeletons.append((downloaded, name, pictures, *settings.values()))
    return skeletons


def skeleton_files(name, pictures, scale, seconds, icons, font):
    """What makes each of the files, by the end of its name."""
    drawn = cache(lambda: images.draw(pictures, icons, font))

    def bones():
        width, height = drawn()[0].size
        across, down = pictures[0].pivot
        box = {"x": -width / 2 - across, "y": -height / 2 + down, "width": width, "height": height}
        skeleton = {key: value * scale / 100 for key, value in box.items()}
        if seconds:
            skeleton |= {"pictures": len(pictures), "seconds": seconds}
        return json.dumps({"skeleton": skeleton}).encode()

    def strip():
        width, height = drawn()[0].size
        whole = paint.empty(width, height * len(pictures))
        for place, picture in enumerate(drawn()):
            whole.paste(picture, (0, height * place))
        return whole

    def atlas():
        width, height = strip().size
        return f"{name}.png\nsize: {width},{height}\nformat: RGBA8888\nfilter: Linear,Linear\nrepeat: none\n".encode()

    def png():
        out = io.BytesIO()
        strip().save(out, "PNG")
        return out.getvalue()

    return {".json": bones, ".atlas": atlas, ".png": png}
