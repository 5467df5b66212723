#pragma once

#include <cstdint>
#include <string>
#include <vector>

// The numbers of a record by slot, and its display text. What a slot means stands
// with the record. Memory holds the numbers masked, so that nobody finds them there.
class Stat {
public:
    void setStat(int count);
    void reset();

    void set(int slot, int value);
    void add(int slot, int difference) { set(slot, get(slot) + difference); }
    int get(int slot) const;
    int count() const { return static_cast<int>(masked.size()); }

    std::string text;

private:
    std::vector<uint32_t> masked;
};
