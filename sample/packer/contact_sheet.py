"""Shows figures of the battle in motion, with the sources as they are now.

    sample/packer/contact_sheet.py OUTPUT.png FIGURE[:ROW,...]...

Each row becomes a strip of moments, evenly spaced in time, with the areas of a hit below them.
Figures without rows stand side by side. FIGURE may be a pattern, such as "zombie_*".
"""

import fnmatch
import math
import sys

from PIL import Image, ImageDraw

import images
from figures import figure_sets
from pack import CONTENT, FONT
from source import SourceError

MOMENTS = 10  # in a strip
CELL_WIDTH, CELL_HEIGHT, GROUND = 190, 220, 200
BACKGROUND = "#6a6658"


class Stand:
    """Draws one figure as the game does, but small enough for a cell."""

    def __init__(self, figure, icons):
        self.figure = figure
        self.zoom = min(0.9, 1.05 / figure.figure.size)
        self.drawn = images.draw(figure.images.pictures, icons, FONT)

    def show(self, sheet, cell, row, share):
        line, column = divmod(cell, MOMENTS)
        x, y = (column + 0.5) * CELL_WIDTH, line * CELL_HEIGHT + GROUND
        frame, following, progress = frames_at(self.figure.rows[row], share)
        for thing, goal in zip(frame.objects, following.objects):
            if thing.visible:
                self.put(sheet, thing, [a + (b - a) * progress for a, b in zip(glides(thing), glides(goal))], x, y)
        pen = ImageDraw.Draw(sheet)
        for number, area in enumerate(frame.areas):
            ends = [x + (area.x + side * area.width / 2) * self.zoom for side in (-1, 1)]
            pen.line([(end, y + 8 + 2 * number) for end in ends], "magenta")
        if share == 0:
            pen.text((x - CELL_WIDTH / 2 + 4, y - GROUND), f"{self.figure.name} {row}")

    def put(self, sheet, thing, values, origin_x, origin_y):
        x, y, turn, scale, alpha = values
        number = self.figure.images.names[thing.source]
        picture, pivot = self.drawn[number], self.figure.images.pictures[number].pivot
        factors = *(part / 255 for part in thing.tint), alpha / 100
        picture = Image.merge("RGBA", [band.point(lambda v: v * f) for band, f in zip(picture.split(), factors)])

        # For each point of a square round the pivot, where it lies in the picture.
        scale *= self.zoom / 100
        half = math.ceil(math.hypot(*picture.size) * scale)
        cosine, sine = math.cos(math.radians(turn)) / scale, math.sin(math.radians(turn)) / scale
        side = -1 if thing.mirrored else 1
        across = side * cosine, side * sine, picture.width / 2 + pivot[0] - side * half * (cosine + sine)
        down = -sine, cosine, picture.height / 2 + pivot[1] - half * (cosine - sine)
        size = 2 * half, 2 * half
        square = picture.transform(size, Image.Transform.AFFINE, across + down, Image.Resampling.BILINEAR)
        sheet.paste(square, (round(origin_x + x * self.zoom) - half, round(origin_y + y * self.zoom) - half), square)


def glides(thing):
    return thing.x, thing.y, thing.turn, thing.scale[0], thing.alpha


def frames_at(row, share):
    """The frame at this share of a row's time, the next one, and how far it is on its way there."""
    frames = list(row.frames.values())
    time = share * sum(frame.lasts for frame in frames)
    for frame, following in zip(frames, frames[1:]):
        if time < frame.lasts:
            return frame, following, time / frame.lasts
        time -= frame.lasts
    return frames[-1], frames[-1], 0


def cells_of(arguments, figures):
    """A stand, a row and a share of its time for each cell; None for an empty one."""
    icons = images.Icons(CONTENT.parents[1] / "build/icons")
    cells = []
    for argument in arguments:
        pattern, _, rows = argument.partition(":")
        for name in fnmatch.filter(figures, pattern):
            stand = Stand(figures[name], icons)
            if not rows:
                cells.append((stand, 0, 0))
                continue
            cells += [None] * (-len(cells) % MOMENTS)
            cells += [(stand, int(row), i / (MOMENTS - 1)) for row in rows.split(",") for i in range(MOMENTS)]
    return cells


def main():
    if len(sys.argv) < 3:
        sys.exit(__doc__)
    try:
        cells = cells_of(sys.argv[2:], figure_sets(CONTENT / "figures"))
    except SourceError as error:
        sys.exit(str(error))
    sheet = Image.new("RGB", (MOMENTS * CELL_WIDTH, math.ceil(len(cells) / MOMENTS) * CELL_HEIGHT), BACKGROUND)
    for number, cell in enumerate(cells):
        if cell:
            cell[0].show(sheet, number, *cell[1:])
    sheet.save(sys.argv[1])


main()
