"""The stream cipher under which the game keeps its tables."""

from shared_keys import CIPHER_TABLE, DEFAULT_KEY

# A byte with its halves swapped, then each pair of neighbouring bits.
MIXED = bytes(
    ((half & 0x55) << 1) | ((half & 0xAA) >> 1)
    for half in (((value << 4) | (value >> 4)) & 0xFF for value in range(256))
)


def encipher(plain, key=DEFAULT_KEY):
    table = CIPHER_TABLE
    out = bytearray()
    for byte in plain:
        k0, k1, k2, k3 = key & 0xFF, (key >> 8) & 0xFF, (key >> 16) & 0xFF, key >> 24
        out.append(MIXED[byte] ^ table[k0])

        # The key moves on with every plain byte.
        m0 = (k0 - byte + table[k1]) & 0xFF
        m1 = (k1 - (table[byte] ^ k2)) & 0xFF
        m2 = k2 ^ ((table[k3] + byte) & 0xFF)
        m3 = (k3 + table[byte] - m0) & 0xFF
        mixed = m0 | (m1 << 8) | (m2 << 16) | (m3 << 24)
        key = ((mixed << 3) | (mixed >> 29)) & 0xFFFFFFFF
    return bytes(out)
