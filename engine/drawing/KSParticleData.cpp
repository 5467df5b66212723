/*
 * Reads a particle effect from its binary file into named settings, with an optional picture at
 * the end. readVersion finds the layout, then read goes through the fields table in order and
 * takes one big-endian 32-bit number for each entry that the version has. inUnit turns the number
 * into a whole number, a float or a switch. The table is thus the file format itself: an entry
 * moved, added or left out shifts all values after it.
 */
#include "engine/drawing/KSParticleData.h"

#include <algorithm>

#include "engine/files/ByteReader.h"

namespace {

constexpr int newestVersion = 6;
constexpr int mostParticles = 10000;

enum class Unit { Whole, Hundredths, Length, Switch };

// One value of the file and the setting that it fills, or two with the same value.
// Those without a key are no longer used.
struct Field {
    const char* key;
    Unit unit;
    const char* twin = nullptr;
    int firstVersion = 0;
    // Both versions are inclusive, and by default a field is in all of them.
    int lastVersion = newestVersion;
};

// The order also decides between two entries with the same key, as the later one wins. Up to
// version 1 the Y sizes are copies of X through the twin; from version 2 on their own entries
// overwrite those copies.
constexpr Field fields[] = {
    {"speed", Unit::Length},
    {"speedVariance", Unit::Length},
    {"particleLifespan", Unit::Hundredths},
    {"particleLifespanVariance", Unit::Hundredths},
    {"startParticleSizeXVariance", Unit::Length, "startParticleSizeYVariance"},
    {"startParticleSizeX", Unit::Length, "startParticleSizeY"},
    {"finishParticleSizeX", Unit::Length, "finishParticleSizeY"},
    {"finishParticleSizeXVariance", Unit::Length, "finishParticleSizeYVariance"},
    {nullptr, Unit::Length, nullptr, 2, 2},
    {"startParticleSizeY", Unit::Length, nullptr, 2},
    {"finishParticleSizeY", Unit::Length, nullptr, 2},
    {nullptr, Unit::Length, nullptr, 2, 2},
    {"radialAcceleration", Unit::Length},
    {"tangentialAcceleration", Unit::Length},
    {"radialAccelVariance", Unit::Hundredths},
    {"tangentialAccelVariance", Unit::Length},
    {"rotationEnd", Unit::Whole},
    {"rotationEndVariance", Unit::Whole},
    {"rotationStart", Unit::Whole},
    {"rotationStartVariance", Unit::Whole},
    {"maxRadius", Unit::Length},
    {"maxRadiusVariance", Unit::Length},
    {"radiusSpeed", Unit::Hundredths},
    {"minRadius", Unit::Length},
    {"minRadiusVariance", Unit::Length, nullptr, 6},
    {"rotatePerSecond", Unit::Hundredths},
    {"rotatePerSecondVariance", Unit::Hundredths},
    {"angle", Unit::Whole},
    {"angleVariance", Unit::Whole},
    {"gravityx", Unit::Length},
    {"gravityy", Unit::Length},
    {"maxParticles", Unit::Whole},
    {"duration", Unit::Hundredths},
    {"startColorRed", Unit::Hundredths},
    {"startColorGreen", Unit::Hundredths},
    {"startColorBlue", Unit::Hundredths},
    {"startColorAlpha", Unit::Hundredths},
    {"startColorVarianceRed", Unit::Hundredths},
    {"startColorVarianceGreen", Unit::Hundredths},
    {"startColorVarianceBlue", Unit::Hundredths},
    {"startColorVarianceAlpha", Unit::Hundredths},
    {"finishColorRed", Unit::Hundredths},
    {"finishColorGreen", Unit::Hundredths},
    {"finishColorBlue", Unit::Hundredths},
    {"finishColorAlpha", Unit::Hundredths},
    {"finishColorVarianceRed", Unit::Hundredths},
    {"finishColorVarianceGreen", Unit::Hundredths},
    {"finishColorVarianceBlue", Unit::Hundredths},
    {"finishColorVarianceAlpha", Unit::Hundredths},
    {"sourcePositionVariancex", Unit::Length},
    {"sourcePositionVariancey", Unit::Length},
    {"bDodge", Unit::Switch},
    {"emitterType", Unit::Whole},
    {"bOneShot", Unit::Switch, nullptr, 1},
    {"hasPicture", Unit::Switch, nullptr, 1},
    {"bPlanAni", Unit::Switch, nullptr, 2},
    {"nPlanAniCount", Unit::Whole, nullptr, 2},
    {"nPlanAniSpeed", Unit::Hundredths, nullptr, 2},
    {"bRandomPlanAni", Unit::Switch, nullptr, 4},
};

// The oldest files start without a magic.
int readVersion(ByteReader& file, std::span<const uint8_t> content) {
    constexpr std::string_view magic = "PDD";
    // The shorter of the two lengths keeps first() within a file of less than three bytes.
    if (!std::ranges::equal(content.first(std::min(magic.size(), content.size())), magic)) return 0;

    // Moves the reader only when the magic is there; without it the first field begins at byte 0.
    file.skip(magic.size());
    const int version = file.u8() - '0';
    // The version is a digit character, so '4' gives 4. Other characters than '1' to '6' select
    // the oldest layout, with the four bytes of the header already read.
    return version >= 1 && version <= newestVersion ? version : 0;
}

// The type of the result matters as much as its number, since read asks for an int or a bool by
// type. A Length of 1250 at scale 2 gives 25, and 150 Hundredths give 1.5.
Value inUnit(int32_t value, Unit unit, float scale) {
    switch (unit) {
        case Unit::Whole: return value;
        case Unit::Hundredths: return value / 100.0f;
        case Unit::Length: return value / 100.0f * scale;
        case Unit::Switch: return value != 0;
    }
    return value;
}

}  // namespace

void KSParticleData::read(std::span<const uint8_t> content, float scale) {
    settings.clear();

    ByteReader file(content);
    const int version = readVersion(file, content);
    for (const Field& field : fields) {
        // An entry that the version lacks takes no bytes, whereas one without a key is read and
        // dropped.
        if (version < field.firstVersion || version > field.lastVersion) continue;
        const Value value = inUnit(file.bigS32(), field.unit, scale);
        if (field.key) settings[field.key] = value;
        if (field.twin) settings[field.twin] = value;
    }

    // These entries are in every version and Whole, so get finds an int; another unit in the table
    // would make it throw.
    int& angle = std::get<int>(settings["angle"]);
    // The sign is kept: 725 becomes 5 and -450 becomes -90.
    angle %= 360;
    int& count = std::get<int>(settings["maxParticles"]);
    count = std::clamp(count, 0, mostParticles);

    additive = std::get<bool>(settings["bDodge"]);
    // Version 0 has no such entry, so the lookup adds an empty one that doesn't equal true;
    // get<bool> could throw there. The length stands before the bytes of the picture, and a
    // negative one counts as 0.
    if (settings["hasPicture"] == Value(true)) picture.loadTexture(file.take(std::max(0, file.bigS32())));
}
