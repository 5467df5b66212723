"""The ids that the server gives out. None comes twice, not even from the next server."""

LAST = {
    "user": 1000,  # the sample's own players lie below
    "guild": 100,  # and the sample's own guilds
    "uid": 1_000_000,  # of all that any account owns; items and the sample players' fighters lie below
}


def new_user() -> int:
    return _next("user")


def new_guild() -> int:
    return _next("guild")


def new_uid() -> int:
    return _next("uid")


def _next(kind: str) -> int:
    LAST[kind] += 1
    return LAST[kind]
