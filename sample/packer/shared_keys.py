"""Values that the game's client shares with its data files and servers.

net/transport/SharedKeys.h holds the same values for the client.
"""

CIPHER_TABLE = bytes.fromhex(
    "53c0330b3bab5c97eb048c257128f11f79805773b472be688e03d83ab3ac780e"
    "c170008b48e2166b7615fe624723affdea9118996d565a35b6bca49d85f8d2a1"
    "e5f963949cd7066e82e78dc675525ff41e7c3777f52ece956c7b198864293242"
    "cbd1a5d58a7ec9a64c50d0a0b946aa5ef213b5a89f082ffcfb02d3e9a73f3058"
    "5b12c2b1b0542d26f0df4ddcae816909c336432b3c4ff7675965da66d9a99b2c"
    "e810345dc5b72a4521dbddf65561bdbf831c05c496a2904b3e0c443122d6ccde"
    "4a749a8f24cdba1ba31d0fee984eff4060e0b8d486b2adedf39e84ef89206ffa"
    "bbe30ac85193c71449871711e47fec279238ca1a7de16ae639073dcf41010d7a"
)
DEFAULT_KEY = 0x2F1C3FE8
CLIENT_FRAME_MARKER = 0x2774
