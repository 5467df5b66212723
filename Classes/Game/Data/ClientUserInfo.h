#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "Classes/Game/Data/PlayerInfoForNet.h"

// Another player and his deck: an opponent, a ranker, a guild member. Member 0 leads.
class ClientUserInfo {
public:
    ClientUserInfo() = default;
    explicit ClientUserInfo(BInPacket& packet) { init(packet); }

    int init(BInPacket& packet);  // returns the total power
    int getTotalPower();
    void copyTo(ClientUserInfo& other) const;
    PlayerInfoForNet* member(int index) const;  // null outside

    // Its entry in the camp battle log.
    void saveFile(ByteBuffer& buffer) const;
    bool loadFile(const ByteBuffer& buffer);  // false for a damaged one

    uint64_t userId = 0;
    std::string name;
    int level = 0;
    int grade = 0;  // of the account
    std::vector<std::unique_ptr<PlayerInfoForNet>> members;
    int totalPower = 0;

private:
    void setLevel(int newLevel);
};

// An opponent whose camp is attacked, with the levels of its base.
class ClientUserInfoEx : public ClientUserInfo {
public:
    struct Object {
        int code = 0;
        int level = 0;
    };

    ClientUserInfoEx() = default;
    explicit ClientUserInfoEx(BInPacket& packet) { Decode(packet); }
    int Decode(BInPacket& packet);  // returns the total power
    int objectLevel(int code) const;

    std::vector<Object> objects;
    std::array<const Object*, 3> towers{};  // among the objects

private:
    const Object* findObject(int code) const;
};
