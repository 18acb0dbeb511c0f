#pragma once

#include <cstdint>

class UserObj;
namespace pelko {
class UserData;
}

// The player's energy, of which there are two kinds: power for the levels and energy for matches against
// others. Below its maximum a pool regains a point every 300 seconds, also while the game is closed.
// Purchases, gifts and the server may raise it beyond the maximum; recovery never does.
class EnergyPool {
public:
    enum class Kind { pve, pvp };

    EnergyPool(UserObj& owner, pelko::UserData& record, Kind kind);

    int value() const;
    void set(int value);                // stamps the time of the change; no message, no file
    void add(int amount, bool noSave);  // never below 0; tells the screens, and saves unless noSave
    bool resetBelowLimit(int value);    // only while below the maximum

    int limit() const;  // 50 unless raised
    void setLimit(int limit, bool save);
    uint64_t lastChange() const;

    void recoverInFrame();            // by a named countdown
    void recoverSince(uint64_t now);  // for the time that the game was closed or in the background

private:
    struct Traits;
    UserObj& owner;
    pelko::UserData& record;
    const Traits& traits;
};
