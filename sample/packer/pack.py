"""Packs the sample content into the files of the app package.

    sample/packer/pack.py --icons DIR OUTPUT

DIR is the unpacked npm package @iconify-json/game-icons. OUTPUT then holds what
content/ describes, and nothing else. The folder "patch" beside it holds what the game
only takes from its download folder, and data.zip with all tables. The heads of
tables.py, animations.py, figure_source.py, images.py, models.py, particles.py, skeletons.py
and sounds.py show how each kind of source is written; preview.py shows a set before the
game can, and contact_sheet.py a figure in motion.
"""

import argparse
import hashlib
import io
import json
import pathlib
import sys
import zipfile
from concurrent.futures import ThreadPoolExecutor
from functools import partial

from PIL import Image

from animation_file import pack_set
from animations import AnimationSet
from figures import figure_sets
from images import Icons
from particles import pack_effect
from references import check_references
from skeletons import read_skeletons, skeleton_files
from sounds import pack_sound, read_sounds
from source import SourceError
from tables import pack_table, pack_texts

CONTENT = pathlib.Path(__file__).parent.parent / "content"
FONT = pathlib.Path("/usr/share/fonts/truetype/nanum/NanumSquareB.ttf")


def add_all(package, patch, icons):
    package.add("fonts/h2gtre.ttf", FONT, FONT.read_bytes)
    package.add("back.png", "", plain_picture, "white")
    package.add("MagentaSquare.png", "", plain_picture, "#12181c")  # behind text fields

    normal = CONTENT / "shaders/normal.vsh"
    package.add("gray.vsh", normal.read_bytes(), normal.read_bytes)
    for path in found("shaders/*"):
        package.add(path.name, path.read_bytes(), path.read_bytes)
    for path in found("pages/*.html"):
        package.add(f"res/Data/{path.name}", path.read_bytes(), path.read_bytes)

    figures = figure_sets(CONTENT / "figures")
    check_references(CONTENT, [*figures, *(path.stem for path in found("sets/*.ani"))])
    tables = {path: pack_texts for path in found("texts/*.txt")} | {path: pack_table for path in found("tables/*.csv")}
    for path, pack in tables.items():
        package.add(f"res/Data/{path.stem}.dat", path.read_bytes(), pack, path)
    patch.add("data.zip", [(path.name, path.read_bytes()) for path in tables], pack_archive, tables)

    for name, is_music, *sound in read_sounds(CONTENT / "sounds.txt"):
        folder, place = (package, "res/Sound/") if is_music else (patch, "")
        folder.add(f"{place}{name}.mp3", sound, pack_sound, *sound)
    for is_downloaded, name, *figure in read_skeletons(CONTENT / "skeletons.txt", icons):
        folder, place = (patch, "") if is_downloaded else (package, "res/Ani/")
        for ending, make in skeleton_files(name, *figure, icons, FONT).items():
            folder.add(f"{place}{name}{ending}", figure, make)
    for path in found("particles/*.txt"):
        package.add(f"res/Ani/{path.stem}.pdd", path.read_bytes(), pack_effect, path, icons, FONT)

    # Packing a set adds the pictures that it draws to its images, so these come last.
    sets = {path.stem: AnimationSet(path, icons) for path in found("sets/*.ani")}
    effects = {path.stem for path in found("particles/*.txt")}
    for name in sets.keys() & figures.keys():
        raise SourceError(sets[name].path, 1, "a figure has this name too")
    for name, animation in sets.items():
        data = pack_set(animation, sets | figures, effects)
        package.add(f"res/Ani/{name}.gap", data, bytes, data)
    for images in (images for animation in sets.values() for images in animation.atlases.values()):
        package.add(f"res/Ani/{images.name}.gid", images.description(), images.pack, icons, FONT)
    add_figures(package, figures, sets, icons)


def add_figures(package, figures, sets, icons):
    """Working a figure out is what takes the time, so their sources tell whether they changed."""
    sources = hashlib.sha256(b"".join(path.read_bytes() for path in found("figures/*"))).hexdigest()
    for name, figure in figures.items():
        package.add(f"res/Ani/{name}.gap", sources, pack_set, figure, sets | figures, set())
        package.add(f"res/Ani/{name}.gid", sources, lambda figure: figure.images.pack(icons, FONT), figure)


def found(pattern):
    return sorted(CONTENT.glob(pattern))


def pack_archive(tables):
    """All tables at the top level of an archive; the game unpacks it into one folder."""
    out = io.BytesIO()
    with zipfile.ZipFile(out, "w", zipfile.ZIP_DEFLATED) as archive:
        for path, pack in tables.items():
            archive.writestr(zipfile.ZipInfo(f"{path.stem}.dat"), pack(path), zipfile.ZIP_DEFLATED)
    return out.getvalue()


def plain_picture(colour):
    out = io.BytesIO()
    Image.new("RGB", (4, 4), colour).save(out, "PNG")
    return out.getvalue()


class Package:
    """The output folder. Beside it lies a list of what each file was made from, so
    that only those are made again that would differ."""

    def __init__(self, folder):
        self.folder = folder
        self.list = folder.with_name(folder.name + ".made.json")
        self.wanted = {}
        self.packer = b"".join(path.read_bytes() for path in sorted(pathlib.Path(__file__).parent.glob("*.py")))

    def add(self, name, origin, make, *arguments):
        """A file that make(*arguments) gives; origin tells all that it depends on."""
        if name in self.wanted:
            sys.exit(f"two sources would both make {name}")
        key = hashlib.sha256(self.packer + repr(origin).encode()).hexdigest()
        self.wanted[name] = key, partial(make, *arguments)

    def write(self):
        made = json.loads(self.list.read_text()) if self.list.exists() else {}

        def write_file(name):
            key, make = self.wanted[name]
            path = self.folder / name
            if made.get(name) != key or not path.exists():
                data = make()
                path.parent.mkdir(parents=True, exist_ok=True)
                path.unlink(missing_ok=True)  # a game that is running keeps the old file
                path.write_bytes(data)

        with ThreadPoolExecutor() as pool:
            list(pool.map(write_file, self.wanted))
        for path in self.folder.rglob("*"):
            if path.is_file() and str(path.relative_to(self.folder)) not in self.wanted:
                path.unlink()
        self.list.write_text(json.dumps({name: key for name, (key, _) in self.wanted.items()}, indent=1))


def main():
    parser = argparse.ArgumentParser(usage=__doc__)
    parser.add_argument("--icons", type=pathlib.Path, required=True)
    parser.add_argument("output", type=pathlib.Path)
    asked = parser.parse_args()

    package, patch = Package(asked.output), Package(asked.output.with_name("patch"))
    try:
        add_all(package, patch, Icons(asked.icons))
        package.write()
        patch.write()
    except SourceError as error:
        sys.exit(str(error))


if __name__ == "__main__":
    main()
