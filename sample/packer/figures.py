"""Makes animation sets of the figures that figure_source.py reads.

Their rows are timelines of pictures alone, so that the game's tints and fades reach all of a
unit. Sparks and bullets are rows of the set itself, behind those that the game knows.
"""

from dataclasses import replace
from functools import cached_property

from animations import PLAY, SOUND, Area, Frame, Object, Row
from figure_source import SHOTS, Cast, Deed, RowPlan
from images import ImageGroup
from rigs import Key, Move, moments, nearest

# The places of a frame's values.
STEP, DEED, POWER, PUSH, TARGETS, SPEED, BULLET, SPARK, SPARK_SCALE = 0, 2, 3, 4, 5, 7, 8, 10, 11
CAMERA, SHAKE_WIDTH, SHAKE_MS = 15, 16, 17
CAMERA_SHAKES = 3
BODY_AREA, MUZZLE_AREA, GAUGE_AREA = 0, 99, 100
SHARED_SPARKS = {Deed.HEALS: 26, Deed.EXPLODES: 10}  # rows of hit_fx: these deeds take no others
CLOSE_UP_ROW, BACKDROP_ROW = 45, 46  # of a cut-in
FIRST_EFFECT_ROW = 47

TICK_MS = 10  # of a move; the game plays a unit's rows 1.5 times as fast as their delay says
DELAY = 15
STEP_SPEED = 1.5  # design units a second, for a step value of 1
UNIT_SCALE = 0.9  # at which the game draws a unit of the usual size
WIND_UP_MS, RECOVERY_MS = 140, 160
BEHIND = 50  # a blow's range starts behind the figure, for who came that far between two searches
OVERREACH = 30  # a blow still lands on who was pushed out of range meanwhile
PICTURE_SCALE, LARGE_PICTURE_SCALE = 70, 100  # pictures are finer than they are shown, but a giant's
LARGE_SIZE = 1.5
FAR_TINT = (185, 185, 200)
CLOSE_UP_SIZE = 2.6
CLOSE_UP_PLACE = 400, -80  # of the feet, from the screen's lower left corner


def figure_sets(folder):
    cast = Cast(folder)
    return {figure.name: FigureSet(figure, cast) for figure in cast.figures}


class FigureSet:
    """Has what animation_file.py asks of a set, and works it out only when asked."""

    def __init__(self, figure, cast):
        self.figure, self.moves = figure, cast.rigs.moves
        self.drawings = cast.drawings
        self.name, self.path = figure.name, figure.words.path
        self.points = [(0, 0)] * 4
        attacks = figure.attacks.values()
        self.bullets = {attack.bullet for attack in attacks} - {""}
        sparks = {attack.spark for attack in attacks if attack.deed in (Deed.STRIKES, Deed.SHOOTS, Deed.PIERCES)}
        self.effects = [cast.figure(name) for name in sorted(self.bullets | sparks)]
        self.effect_rows = {effect.name: row for row, effect in enumerate(self.effects, FIRST_EFFECT_ROW)}
        close_up = replace(figure, name=f"{figure.name} close", size=figure.size * CLOSE_UP_SIZE)
        self.close_ups = [close_up] if figure.cut_in else []

    @cached_property
    def images(self):
        images = ImageGroup(self.name)
        for figure in self.figure, *self.effects, *self.close_ups:
            for joint in figure.body.joints.values():
                for slot in joint.shows:
                    if figure.wears.get(slot) and picture_name(figure, slot) not in images.names:
                        self.define_picture(images, figure, joint, slot)
        return images

    def define_picture(self, images, figure, joint, slot):
        name = picture_name(figure, slot)
        density = [part * figure.size * 100 / picture_scale(figure) for part in joint.scale]
        plain = self.drawings.picture(figure.wears[slot], figure.colours, *density)
        costumes = {}
        for number, colours in figure.costumes.items():
            picture = self.drawings.picture(figure.wears[slot], figure.colours | colours, *density)
            if picture != plain:
                costumes[number] = f"{name} {number}"
                images.define(costumes[number], picture, {})
        images.define(name, plain, costumes)

    @cached_property
    def rows(self):
        figure = self.figure
        rows, ranges = {}, {}
        for plan in figure.rows:
            attack = figure.attacks.get(plan.name)
            if attack or not plan.three:
                rows |= self.planned_rows(figure, plan, attack)
            if attack and plan.range:
                ranges[plan.range] = self.reach_area(attack, plan.range)
        for close_up in self.close_ups:
            rows |= self.cut_in_rows(close_up)
        if 0 not in rows:
            raise figure.words.error(f"{figure.name} has no row 0")

        width, height = round(figure.body.width * figure.size), round(figure.body.height * figure.size)
        body, gauge = Area(width, height, 0, -height // 2, BODY_AREA), Area(2, 2, 0, -height - 30, GAUGE_AREA)
        rows[0].frames[0].areas = [body, *ranges.values(), gauge]
        return rows | {self.effect_rows[effect.name]: self.effect_row(effect) for effect in self.effects}

    def planned_rows(self, figure, plan, attack):
        if not attack and plan.name not in self.moves:
            raise plan.words.error(f"{figure.name} has no attack '{plan.name}', and there is no such move")
        move = (attack.move if attack else self.moves[plan.name]).timed(plan.time)
        if plan.backwards:
            move = move.backwards()
        row = self.row(figure, plan, move, attack)
        if not plan.three:
            return {plan.number: row}
        wind_up = Move([Key(0, ()), Key(WIND_UP_MS, move.keys[0].edits)])
        recovery = Move([Key(0, move.keys[-1].edits), Key(RECOVERY_MS, ())])
        return dict(enumerate((self.row(figure, plan, wind_up), row, self.row(figure, plan, recovery)), plan.number))

    def cut_in_rows(self, figure):
        """He slides in, makes his move and slides on, in front of the set "cut_in"."""

        def moved(frame, dx, lasts, shown=True):
            x, y = CLOSE_UP_PLACE
            things = [replace(one, x=one.x + x + dx, y=one.y + y, alpha=one.alpha * shown) for one in frame.objects]
            return Frame(objects=things, lasts=lasts)

        plan = RowPlan(CLOSE_UP_ROW, "", False, figure.words, harmless=True)
        *move, last = self.row(figure, plan, figure.cut_in).frames.values()
        frames = [moved(move[0], -500, 16), *(moved(frame, 0, frame.lasts) for frame in move)]
        frames += [moved(last, 0, 14), moved(last, 300, 0, shown=False)]
        backdrop = Frame(objects=[Object(PLAY, source="cut_in", element=(0, 0, 0, 1, 0, 0))])
        return {
            CLOSE_UP_ROW: Row(timeline=True, delay=DELAY, frames=dict(enumerate(frames))),
            BACKDROP_ROW: Row(frames={0: backdrop}),
        }

    def effect_row(self, effect):
        row = self.planned_rows(effect, effect.rows[0], None)[0]
        if effect.name in self.bullets:
            # The game tests a bullet at each new frame, and a lone frame is new at every draw. Its
            # area trails behind, for the target that stands closer than the muzzle.
            row.timeline, row.frames = False, {0: replace(row.frames[0], lasts=1)}
            row.frames[0].areas = [Area(220, 40, -90 * self.figure.facing, 0, 0)]
        return row

    def row(self, figure, plan, move, attack=None):
        steps = moments(figure.body, figure.stance, move)
        ticks = [round(step.ms / TICK_MS) for step in steps]
        frames = [Frame(lasts=end - start) for start, end in zip(ticks, ticks[1:] + ticks[-1:])]
        for track in zip(*(step.figure.pieces for step in steps)):
            if is_shown(figure, plan, track):
                turn = 0
                for frame, piece in zip(frames, track):
                    turn = nearest(piece.place.turn, turn)
                    frame.objects.append(object_of(figure, piece, turn))

        if move.stride and not plan.on_the_spot:
            speed = move.stride * figure.size * UNIT_SCALE * 1000 / steps[-1].ms
            for frame in frames:
                frame.values[STEP] = round(speed / STEP_SPEED) * figure.facing
        if not plan.harmless:
            self.add_events(frames, steps, attack)
        return Row(timeline=True, delay=DELAY, frames=dict(enumerate(frames)))

    def add_events(self, frames, steps, attack):
        keys = [(frame, step) for frame, step in zip(frames, steps) if step.key]
        for frame, step in keys:
            if step.key.sound:
                frame.values[SOUND] = attack and attack.sound or step.key.sound
            if step.key.shake:
                frame.values |= {CAMERA: CAMERA_SHAKES, SHAKE_WIDTH: step.key.shake, SHAKE_MS: 300}
        hits = [(frame, step.figure) for frame, step in keys if attack and step.key.hit]
        for number, (frame, posed) in enumerate(hits, 1):
            is_last = number == len(hits)
            self.add_hit(frame, posed, attack, is_last and attack.last_deed or attack.deed, is_last)
            frame.values[POWER] = attack.power * 100 // len(hits)

    def add_hit(self, frame, posed, attack, deed, is_last):
        frame.values |= {DEED: deed, PUSH: attack.push, TARGETS: attack.targets, SPARK_SCALE: 10000}
        frame.values[SPARK] = attack.blast or SHARED_SPARKS.get(deed) or -self.effect_rows.get(attack.spark, 0)
        frame.areas = [self.reach_area(attack, attack.area_type if is_last else 0, OVERREACH)]
        if deed in SHOTS:
            if attack.muzzle not in posed.body.joints:
                raise self.figure.words.error(f"{self.name} has no joint '{attack.muzzle}' to shoot from")
            # The game doesn't scale this place with the unit.
            muzzle, scale = posed.place(attack.muzzle), self.figure.size * UNIT_SCALE
            x, y = round(muzzle.x * scale) * self.figure.facing, round(muzzle.y * scale)
            frame.areas.append(Area(2, 2, x, y, MUZZLE_AREA))
            frame.values |= {SPEED: attack.speed, BULLET: attack.zone or -self.effect_rows[attack.bullet]}
        elif deed == Deed.BLESSES:
            frame.areas = [self.reach_area(replace(attack, around=True), 0, OVERREACH)]

    def reach_area(self, attack, area_type, further=0):
        figure = self.figure
        ahead = round(attack.reach * figure.size) + further
        behind = ahead if attack.around else 0 if attack.deed in SHOTS else BEHIND
        height = round(figure.body.height * figure.size)
        return Area(ahead + behind, height, (ahead - behind) // 2 * figure.facing, -height // 2, area_type)


def picture_name(figure, slot):
    return f"{figure.name} {slot}"


def picture_scale(figure):
    return LARGE_PICTURE_SCALE if figure.size >= LARGE_SIZE else PICTURE_SCALE


def is_shown(figure, plan, track):
    """Whether a row needs a piece, given in all its frames."""
    joint, slot, _ = track[0]
    wanted = joint.name in plan.only if plan.only else joint.name not in plan.without
    return wanted and figure.wears.get(slot) and any(piece.place.alpha > 0 for piece in track)


def object_of(figure, piece, turn):
    place = piece.place
    scale = round(place.scale * picture_scale(figure))
    return Object(
        source=picture_name(figure, piece.slot),
        x=round(place.x * figure.size) * figure.facing,
        y=round(place.y * figure.size),
        turn=round(turn) * figure.facing,
        scale=(scale, scale),
        alpha=round(place.alpha * 100),
        tint=FAR_TINT if piece.joint.far else (255, 255, 255),
        mirrored=figure.facing < 0,
        visible=place.alpha > 0 or not piece.joint.light,  # a light comes at once, and fades
    )
