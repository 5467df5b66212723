#pragma once

// What the lobby's tutorials work on. The server knows the same ids, and repeats what a
// tutorial has done once it is reported.
namespace Taught {

constexpr int hero = 1;
constexpr int enchantedUnit = 1014;
constexpr int evolvedUnit = 1013;
constexpr int evolutionCell = 60013;
constexpr int weapon = 701101;
constexpr int gradeWeapon = 703101;

}  // namespace Taught
