"""Packs the sample content into the files of the app package.

    sample/pack.py --icons DIR OUTPUT

DIR is the unpacked npm package @iconify-json/game-icons. OUTPUT then holds what
content/ describes, and nothing else. The heads of tables.py, animations.py,
images.py, particles.py and sounds.py show how each kind of source is written.
"""

import argparse
import io
import pathlib
import sys

from PIL import Image

import tables
from animations import AnimationSet
from images import Icons
from source import SourceError

CONTENT = pathlib.Path(__file__).parent / "content"
FONT = pathlib.Path("/usr/share/fonts/truetype/nanum/NanumSquareB.ttf")


def build(package, icons):
    package.write("fonts/h2gtre.ttf", FONT.read_bytes())
    package.write("back.png", plain_picture("white"))
    package.write("MagentaSquare.png", plain_picture("magenta"))

    for shader in sorted(CONTENT.glob("shaders/*")):
        package.write(shader.name, shader.read_bytes())
    package.write("gray.vsh", (CONTENT / "shaders/normal.vsh").read_bytes())

    for path in sorted(CONTENT.glob("texts/*.txt")):
        package.write(f"res/Data/{path.stem}.dat", tables.pack_texts(path))
    for path in sorted(CONTENT.glob("tables/*.csv")):
        package.write(f"res/Data/{path.stem}.dat", tables.pack_table(path))

    sets = {path.stem: AnimationSet(path, icons) for path in sorted(CONTENT.glob("sets/*.ani"))}
    for name, animation in sets.items():
        package.write(f"res/Ani/{name}.gap", animation.pack(sets))
    for name, animation in sets.items():
        package.write(f"res/Ani/{name}.gid", animation.images.pack(icons, FONT))


def plain_picture(colour):
    out = io.BytesIO()
    Image.new("RGB", (4, 4), colour).save(out, "PNG")
    return out.getvalue()


class Package:
    """The output folder: remembers what belongs there."""

    def __init__(self, folder):
        self.folder = folder
        self.written = set()

    def write(self, name, data):
        path = self.folder / name
        self.written.add(path)
        if path.exists() and path.read_bytes() == data:
            return
        path.parent.mkdir(parents=True, exist_ok=True)
        path.write_bytes(data)

    def remove_others(self):
        for path in self.folder.rglob("*"):
            if path.is_file() and path not in self.written:
                path.unlink()


def main():
    parser = argparse.ArgumentParser(usage=__doc__)
    parser.add_argument("--icons", type=pathlib.Path, required=True)
    parser.add_argument("output", type=pathlib.Path)
    asked = parser.parse_args()

    package = Package(asked.output)
    try:
        build(package, Icons(asked.icons))
    except SourceError as error:
        sys.exit(str(error))
    package.remove_others()


if __name__ == "__main__":
    main()
