"""Bodies, poses and moves of the battle's figures: content/figures/*.txt.

All is written for a figure that faces right and stands at 0 0; y goes down and turns go
clockwise. A body lists its joints in the order in which they are drawn:

    body human 56x150                       the size of what can be hit
      bone torso at 0 -60
      bone head on torso at 2 -49           shows what the figure wears as its "head"
      limb hand on torso at -7 -41 lengths 23 22 shows arm forearm
      bone weapon on hand
    body brute 90x160 like human            the joints that it names again are replaced

A limb is two pieces that bend so that their end reaches the place that a pose gives it, counted
from where the limb starts. Behind a joint may also stand:

    shows SLOT...     what it shows, if not the slot of its own name
    planted           a limb whose place counts from the figure's origin: a leg
    knee              a limb that bends forward
    grips JOINT       a limb that a pose can lay on that joint, for a weapon in both hands
    scale X Y         of its pictures, in percent
    far               on the far side, and so darker
    light             unseen but in the keys that give it an alpha: a flash, a trail
    under JOINT       stays on the ground below that joint

A pose gives joints a place, and any of turn, scale, alpha and grip (how far along the gripped
joint the limb takes hold). The joint "whole" carries all others. A + before a joint adds to
what it had, and the name of another pose stands for all that it says:

    pose aim  feet-apart  torso 0 2 turn 4  hand 20 12 turn 0  far-hand grip 24

A move is a list of keys, each the figure's stance with a pose laid over it, and each but the
first with the milliseconds that it takes to get there. A key may also say "shake N", for the camera:

    move fire
      aim
      200 aim flash alpha 100 hit sound 7009     an attack lands at this key
      300 aim +torso -4 0
    move walk even stride 110                    without easing; one play covers so much ground
"""

import math
from collections import namedtuple
from dataclasses import dataclass, field, replace

from images import parse_size

WHOLE = "whole"
UNPOSED = {"x": 0, "y": 0, "turn": 0, "scale": 100, "alpha": 100, "grip": 0, "gripping": 0}
SHORTEST_STEP_MS = 30
LARGEST_STEP_TURN = 28  # the game moves pieces straight; more would tear the joints apart

Place = namedtuple("Place", "x y turn scale alpha")
Piece = namedtuple("Piece", "joint slot place")
Edit = namedtuple("Edit", "joint channel value adds")


@dataclass
class Joint:
    name: str
    shows: tuple
    parent: str = WHOLE
    at: tuple = (0, 0)
    lengths: tuple = ()  # of a limb's two pieces
    scale: tuple = (1, 1)
    grips: str = ""
    under: str = ""
    planted: bool = False
    knee: bool = False
    far: bool = False
    light: bool = False


@dataclass
class Body:
    width: int
    height: int
    joints: dict


@dataclass(frozen=True)
class Key:
    ms: int
    edits: tuple
    hit: bool = False
    sound: int = 0
    shake: int = 0


@dataclass
class Move:
    keys: list = field(default_factory=list)
    even: bool = False
    stride: int = 0

    def backwards(self):
        times = [0] + [key.ms for key in reversed(self.keys[1:])]
        keys = [replace(key, ms=ms) for key, ms in zip(reversed(self.keys), times)]
        return Move(keys, self.even, -self.stride)

    def timed(self, percent):
        return replace(self, keys=[replace(key, ms=key.ms * percent // 100) for key in self.keys])


def named(words, things, what):
    name = words.next(f"the {what}")
    if name not in things:
        raise words.error(f"there is no {what} '{name}'")
    return things[name]


class Rigs:
    """All bodies, poses and moves by their names."""

    def __init__(self):
        self.bodies, self.poses, self.moves = {}, {}, {}
        self.joint_names = {WHOLE}

    def read_body(self, name, words, lines):
        size = parse_size(words)
        joints = dict(named(words, self.bodies, "body").joints) if words.accept("like") else {}
        words.end()
        joints |= {joint.name: joint for joint in map(read_joint, lines)}
        for joint in joints.values():
            for other in {joint.parent, joint.grips, joint.under} - {WHOLE, "", *joints}:
                raise words.error(f"{joint.name} needs a joint '{other}'")
        self.bodies[name] = Body(*size, joints)
        self.joint_names.update(joints)

    def read_pose(self, name, words, lines):
        self.poses[name] = tuple(edit for line in (words, *lines) for edit in self.read_key(line).edits)

    def read_move(self, name, words, lines):
        move = self.moves[name] = Move(even=bool(words.accept("even")))
        if words.accept("stride"):
            move.stride = words.number("the stride")
        words.end()
        for line in lines:
            move.keys.append(self.read_key(line, line.number("the milliseconds", 10) if move.keys else 0))
        if not move.keys:
            raise words.error("a move needs a key")

    def read_key(self, words, ms=0):
        edits, events = [], {}
        while words:
            if words.accept("hit"):
                events["hit"] = True
            elif event := words.accept("sound", "shake"):
                events[event] = words.number(f"the {event}", 1, 999999)
            elif words.peek().lstrip("+") in self.joint_names:
                edits += read_edits(words)
            elif not words.accept("stance"):
                edits += named(words, self.poses, "pose or joint")
        return Key(ms, tuple(edits), **events)


def read_joint(words):
    kind = words.accept("bone", "limb")
    if not kind:
        raise words.error(f"a body has bones and limbs, no '{words.peek()}'")
    name = words.next("its name")
    joint = Joint(name, (name,))
    while words:
        if words.accept("on"):
            joint.parent = words.next("the joint")
        elif word := words.accept("at", "lengths"):
            setattr(joint, word, (words.number("a length"), words.number("a length")))
        elif words.accept("scale"):
            joint.scale = words.number("the scale", 1) / 100, words.number("the scale", 1) / 100
        elif words.accept("shows"):
            joint.shows = tuple(words.next("a slot") for _ in range(2 if kind == "limb" else 1))
        elif word := words.accept("grips", "under"):
            setattr(joint, word, words.next("the joint"))
        elif word := words.accept("planted", "knee", "far", "light"):
            setattr(joint, word, True)
        else:
            words.end()
    if kind == "limb" and (not joint.lengths or len(joint.shows) != 2):
        raise words.error("a limb needs its lengths and what it shows")
    return joint


def read_edits(words):
    word = words.next("")
    values = {}
    if words.matches(r"-?\d+"):
        values = {"x": words.number("x"), "y": words.number("y"), "gripping": 0}
    while channel := words.accept("turn", "scale", "alpha", "grip"):
        values[channel] = words.number(f"the {channel}")
    if "grip" in values:
        values["gripping"] = 1
    return [Edit(word.lstrip("+"), channel, value, word[0] == "+") for channel, value in values.items()]


def poses_of(body, stance, move):
    """For each key, the channels of all joints."""
    lights = [name for name, joint in body.joints.items() if joint.light]
    poses = []
    for key in move.keys:
        pose = {name: dict(UNPOSED) for name in (WHOLE, *body.joints)}
        apply_edits(pose, stance)
        for name in lights:  # a light fades where it was
            pose[name] = (poses[-1] if poses else pose)[name] | {"alpha": 0}
        apply_edits(pose, key.edits)
        for name, before in poses[-1].items() if poses else ():
            pose[name]["turn"] = nearest(pose[name]["turn"], before["turn"])
        poses.append(pose)
    return poses


def apply_edits(pose, edits):
    for joint, channel, value, adds in edits:
        if joint in pose:
            pose[joint][channel] = value + (pose[joint][channel] if adds else 0)


Moment = namedtuple("Moment", "ms figure key")  # key is None between two keys


def moments(body, stance, move):
    """The move in steps so short that straight lines between them look like its arcs."""
    poses = poses_of(body, stance, move)
    result = [Moment(0, Posed(body, poses[0]), move.keys[0])]
    for before, after, key in zip(poses, poses[1:], move.keys[1:]):
        start, end = result[-1], Posed(body, after)
        eased = not move.even and before != after
        steps = max(math.ceil(widest_turn(start.figure, end) / LARGEST_STEP_TURN), 3 if eased and key.ms >= 200 else 1)
        steps = max(1, min(steps, key.ms // SHORTEST_STEP_MS))
        for step in range(1, steps):
            share = step / steps
            if eased:
                share = share**2 if key.hit else share**2 * (3 - 2 * share)  # a blow doesn't slow down
            result.append(Moment(start.ms + key.ms * step / steps, Posed(body, between(before, after, share)), None))
        result.append(Moment(start.ms + key.ms, end, key))
    return result


def widest_turn(one, other):
    pairs = ((a.place.turn, b.place.turn) for a, b in zip(one.pieces, other.pieces) if not a.joint.light)
    return max((abs(nearest(after, before) - before) for before, after in pairs), default=0)


def nearest(turn, to):
    """The same direction, so that the way there is the shorter one."""
    return turn - 360 * round((turn - to) / 360)


def between(before, after, share):
    return {
        name: {channel: value + (after[name][channel] - value) * share for channel, value in channels.items()}
        for name, channels in before.items()
    }


def carried(place, x, y, turn):
    """The point that lies at x y from a place, along axes that are turned so far."""
    cosine, sine = math.cos(math.radians(turn)), math.sin(math.radians(turn))
    return place.x + (x * cosine - y * sine) * place.scale, place.y + (x * sine + y * cosine) * place.scale


class Posed:
    """A body in a pose: where its joints and all its pieces are."""

    def __init__(self, body, pose):
        self.body, self.pose = body, pose
        whole = pose[WHOLE]
        self.whole = Place(whole["x"], whole["y"], whole["turn"], whole["scale"] / 100, whole["alpha"] / 100)
        self.places = {WHOLE: self.whole}
        self.limbs = {}
        self.pieces = []
        for name, joint in body.joints.items():
            place = self.place(name)
            self.pieces += (Piece(joint, *shown) for shown in zip(joint.shows, self.limbs.get(name, [place])))

    def place(self, name):
        """Of a limb, its end."""
        if name not in self.places:
            joint = self.body.joints[name]
            self.places[name] = (self.place_limb if joint.lengths else self.place_bone)(joint, self.pose[name])
        return self.places[name]

    def place_bone(self, joint, own):
        parent = self.place(joint.parent)
        if joint.under:
            parent = parent._replace(x=self.place(joint.under).x, y=0, turn=0)
        x, y = carried(parent, joint.at[0] + own["x"], joint.at[1] + own["y"], parent.turn)
        scale, alpha = parent.scale * own["scale"] / 100, parent.alpha * own["alpha"] / 100
        return Place(x, y, parent.turn + own["turn"], scale, alpha)

    def place_limb(self, joint, own):
        parent = self.place(joint.parent)
        x, y = carried(parent, *joint.at, parent.turn)
        start = Place(x, y, 0, parent.scale, parent.alpha * own["alpha"] / 100)
        goal_x, goal_y = self.goal(joint, own, start)

        upper, lower = (length * joint.scale[1] * start.scale for length in joint.lengths)
        span = min(max(math.hypot(goal_x - x, goal_y - y), abs(upper - lower) + 1), upper + lower - 0.01)
        direction = math.degrees(math.atan2(x - goal_x, goal_y - y))  # the pieces are drawn hanging down
        side = -1 if joint.knee else 1
        first = start._replace(turn=direction + side * corner(upper, span, lower))
        x, y = carried(first, 0, upper / start.scale, first.turn)
        second = start._replace(x=x, y=y, turn=direction - side * corner(lower, span, upper))
        self.limbs[joint.name] = first, second
        x, y = carried(second, 0, lower / start.scale, second.turn)
        return start._replace(x=x, y=y, turn=self.whole.turn + own["turn"])

    def goal(self, joint, own, start):
        if joint.planted:
            return carried(self.whole, own["x"], own["y"], self.whole.turn)
        free = carried(start, own["x"] * joint.scale[1], own["y"] * joint.scale[1], self.whole.turn)
        if not joint.grips:
            return free
        held = self.place(joint.grips)
        hold = carried(held, own["grip"], 0, held.turn)
        return [a + (b - a) * own["gripping"] for a, b in zip(free, hold)]


def corner(a, b, opposite):
    """The angle between two sides of a triangle, in degrees."""
    return math.degrees(math.acos(max(-1, min(1, (a * a + b * b - opposite * opposite) / (2 * a * b)))))
