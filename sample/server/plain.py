"""Dataclasses as the lists, numbers and texts of JSON, and back.

Both ways follow the classes, so a new field needs no code here, only a default: that is what it
gets from data written before it was there. The annotations alone decide what is made of the data."""

import copy
import dataclasses
import enum
import functools
import types
import typing
from collections import Counter
from typing import Any

CLASS = "@"  # the key of a record's class name, which tells the kinds in a union apart
SCALARS = {int, bool, float, str, types.NoneType}


def to_plain(value: Any) -> Any:
    if isinstance(value, (list, tuple, set, frozenset)):
        return [each if type(each) in SCALARS else to_plain(each) for each in value]
    if isinstance(value, dict):
        return to_plain(list(value.items()))  # in JSON only texts can be keys
    if isinstance(value, (bytes, bytearray)):
        return value.hex()
    if isinstance(value, enum.Enum):
        return value.value
    if type(value) in SCALARS:
        return value
    record = {CLASS: type(value).__name__}
    for name in field_types(type(value)):
        each = getattr(value, name)
        record[name] = each if type(each) in SCALARS else to_plain(each)
    return record


def from_plain(annotation: Any, data: Any) -> Any:
    """Raises ValueError or TypeError for data of another shape."""
    kind, parts = typing.get_origin(annotation) or annotation, typing.get_args(annotation)
    if kind is Any:
        return tuple(from_plain(Any, each) for each in data) if isinstance(data, list) else checked(data, *SCALARS)
    if kind in (types.UnionType, typing.Union):
        return one_of(parts, data)
    if dataclasses.is_dataclass(kind):
        return record_of(kind, checked(data, dict))
    if issubclass(kind, (list, tuple, set, frozenset, dict)):
        return collection_of(kind, parts, checked(data, list))
    if kind in (bytes, bytearray):
        return kind.fromhex(data)
    if issubclass(kind, enum.Enum):
        return kind(data)
    return checked(data, int, bool, float) if kind in (int, bool, float) else checked(data, kind)


def collection_of(kind: type, parts: tuple, data: list) -> Any:
    if issubclass(kind, dict):
        key, value = (parts[0] if parts else Any, int) if kind is Counter else parts or (Any, Any)
        return kind(dict(from_plain(tuple[key, value], pair) for pair in data))
    if kind is tuple and parts and parts[-1] is not ...:
        return tuple(from_plain(part, each) for part, each in zip(parts, data, strict=True))
    return kind(from_plain(parts[0] if parts else Any, each) for each in data)


def one_of(kinds: tuple, data: Any) -> Any:
    for kind in kinds:
        if dataclasses.is_dataclass(kind) and not (isinstance(data, dict) and data.get(CLASS) == kind.__name__):
            continue
        try:
            return from_plain(kind, data)
        except (ValueError, TypeError):
            continue
    raise ValueError(f"{data!r:.40} is none of {kinds}")


def record_of(kind: type, data: dict) -> Any:
    """Fields that the class no longer has are dropped."""
    values = {name: from_plain(each, data[name]) for name, each in field_types(kind).items() if name in data}
    if len(values) == len(field_types(kind)):
        record = object.__new__(kind)
    else:
        # The class makes what is missing. It may change its arguments on the way, so it gets copies.
        arguments = {field.name for field in dataclasses.fields(kind) if field.init} & values.keys()
        record = kind(**copy.deepcopy({name: values[name] for name in arguments}))
    for name, value in values.items():
        object.__setattr__(record, name, value)
    return record


def checked(data: Any, *kinds: type) -> Any:
    if type(data) not in kinds:
        raise ValueError(f"{data!r:.40} is no {kinds[0].__name__}")
    return data


@functools.cache
def field_types(kind: type) -> dict[str, Any]:
    hints = typing.get_type_hints(kind)
    return {field.name: hints[field.name] for field in dataclasses.fields(kind)}
