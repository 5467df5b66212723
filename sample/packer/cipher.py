"""The stream cipher of the game's tables and messages."""

from shared_keys import CIPHER_TABLE, DEFAULT_KEY

# A byte with its halves swapped, then each pair of neighbouring bits.
MIXED = bytes(
    ((half & 0x55) << 1) | ((half & 0xAA) >> 1)
    for half in (((value << 4) | (value >> 4)) & 0xFF for value in range(256))
)
UNMIXED = bytes(MIXED.index(value) for value in range(256))


def encipher(plain: bytes, key: int = DEFAULT_KEY) -> bytes:
    out = bytearray()
    for byte in plain:
        out.append(MIXED[byte] ^ CIPHER_TABLE[key & 0xFF])
        key = next_key(key, byte)
    return bytes(out)


def decipher(data: bytes, key: int = DEFAULT_KEY) -> bytes:
    out = bytearray()
    for byte in data:
        plain = UNMIXED[byte ^ CIPHER_TABLE[key & 0xFF]]
        out.append(plain)
        key = next_key(key, plain)
    return bytes(out)


def key_of(data: bytes) -> int:
    """The key that these bytes lead to."""
    key = DEFAULT_KEY
    for byte in data:
        key = next_key(key, byte)
    return key


def next_key(key: int, plain: int) -> int:
    """The key moves on with every plain byte."""
    table = CIPHER_TABLE
    k0, k1, k2, k3 = key & 0xFF, (key >> 8) & 0xFF, (key >> 16) & 0xFF, key >> 24
    m0 = (k0 - plain + table[k1]) & 0xFF
    m1 = (k1 - (table[plain] ^ k2)) & 0xFF
    m2 = k2 ^ ((table[k3] + plain) & 0xFF)
    m3 = (k3 + table[plain] - m0) & 0xFF
    mixed = m0 | (m1 << 8) | (m2 << 16) | (m3 << 24)
    return ((mixed << 3) | (mixed >> 29)) & 0xFFFFFFFF
