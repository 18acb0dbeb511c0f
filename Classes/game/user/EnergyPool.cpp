/*
 * Keeps one kind of energy inside the player's record and lets it grow back with time. The pool
 * holds no amount of its own: a table of member pointers picks the fields of its kind, so both
 * kinds share all the code. Each change goes through set, which also stamps the time, and
 * recoverSince later counts from that stamp. While the game runs, recoverInFrame gives the points
 * by a countdown instead.
 */
#include "game/user/EnergyPool.h"

#include <algorithm>

#include "SaveData.pb.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "game/basic/TimeCalculator.h"
#include "game/basic/postMessage.h"
#include "game/net/toCount.h"
#include "game/user/UserObj.h"

namespace {

constexpr int usualLimit = 50;
constexpr int secondsPerPoint = 300;

}  // namespace

// What tells the two pools apart.
struct EnergyPool::Traits {
    const char* timer;
    eMessageType changed;
    const char* addTrace;
    const char* limitTrace;
    uint32_t (pelko::UserData::*get)() const;
    void (pelko::UserData::*set)(uint32_t);
    const pelko::Recovery& (pelko::UserData::*recovery)() const;
    pelko::Recovery* (pelko::UserData::*changeRecovery)();

    // Both tables are static because each pool keeps a reference to its own for as long as it
    // lives.
    static const Traits& of(Kind kind) {
        using pelko::UserData;
        static const Traits power = {"save_power",
                                     MSG_POWER_CHANGED,
                                     "[trace]UserObj::addPvePower save to file",
                                     "[trace]UserObj::setPvePowerLimit save to file",
                                     &UserData::power,
                                     &UserData::set_power,
                                     &UserData::re_power,
                                     &UserData::mutable_re_power};
        static const Traits energy = {"save_energy",
                                      MSG_ENERGY_CHANGE,
                                      "[trace]UserObj::addPvpPower save to file",
                                      "[trace]UserObj::setPvpPowerLimit save to file",
                                      &UserData::energy,
                                      &UserData::set_energy,
                                      &UserData::re_energy,
                                      &UserData::mutable_re_energy};
        return kind == Kind::pve ? power : energy;
    }
};

// Owner and record are kept as references and must outlive the pool.
EnergyPool::EnergyPool(UserObj& owner, pelko::UserData& record, Kind kind)
    : owner(owner), record(record), traits(Traits::of(kind)) {}

int EnergyPool::value() const {
    return toCount((record.*traits.get)());
}

// Doesn't check the range: a negative value would be stored as a huge unsigned one. add clamps
// before it calls this; other callers must see to it themselves.
void EnergyPool::set(int value) {
    (record.*traits.set)(static_cast<uint32_t>(value));
    (record.*traits.changeRecovery)()->set_save_t(static_cast<uint64_t>(engine::Clock::seconds()));
}

// The sum is taken in 64 bits so that it can't overflow before it is clamped: 3 and -5 give 0, and
// 2147483640 and 100 give 2147483647. The maximum of the pool plays no part here.
void EnergyPool::add(int amount, bool noSave) {
    set(static_cast<int>(std::clamp<int64_t>(int64_t{value()} + amount, 0, INT32_MAX)));
    record.set_lastsave(static_cast<uint64_t>(engine::Clock::seconds()));
    postMessage(traits.changed);
    if (noSave) return;
    engine::log("%s", traits.addTrace);
    owner.savePlayerData();
}

bool EnergyPool::resetBelowLimit(int value) {
    // A pool that is full or beyond its maximum keeps what it has, so a reset never takes points
    // from it.
    if (this->value() >= limit()) return false;
    set(value);
    return true;
}

int EnergyPool::limit() const {
    const uint32_t limit = (record.*traits.recovery)().limit();
    // 0 is what protobuf gives for a field that was never set, so it means the usual 50, as does a
    // number too large for an int.
    return limit == 0 || limit > INT32_MAX ? usualLimit : toCount(limit);
}

void EnergyPool::setLimit(int limit, bool save) {
    (record.*traits.changeRecovery)()->set_limit(static_cast<uint32_t>(limit));
    if (!save) return;
    engine::log("%s", traits.limitTrace);
    owner.savePlayerData();
}

uint64_t EnergyPool::lastChange() const {
    return (record.*traits.recovery)().save_t();
}

// Meant for every frame. The first one below the maximum only starts the countdown, so the first
// point comes a full period later.
void EnergyPool::recoverInFrame() {
    if (!countdowns().hasKey(traits.timer)) {
        if (value() < limit()) countdowns().createTimeCalcultor(traits.timer, secondsPerPoint);
        return;
    }
    if (countdowns().getTimeLeft(traits.timer) <= 0) {
        // Asked again, because something else may have filled the pool since the last frame. The
        // point isn't saved at once, though the stamp in the record moves with it.
        if (value() < limit()) add(1, true);
        countdowns().resetTimeCalcultor(traits.timer);
        engine::log("[trace]Power recovery:%d!", 1);
    }
    // At 49 of 50 the new point fills the pool and the countdown goes; the next spending starts a
    // fresh one.
    if (value() >= limit()) countdowns().removeTimeCalcultor(traits.timer);
}

void EnergyPool::recoverSince(uint64_t now) {
    // Must come before the subtraction, which is unsigned and would wrap to an enormous number of
    // periods. Adding 0 changes no amount but stamps the present time and saves it.
    if (lastChange() > now) {  // the clock was ahead: how long ago that was, nobody knows
        countdowns().resetTimeCalcultor(traits.timer);
        return add(0, false);
    }
    const uint64_t periods = (now - lastChange()) / secondsPerPoint;
    // Leaves the stamp alone, so that short absences add up: stamping after 200 seconds would lose
    // them.
    if (periods == 0) return;
    // 700 seconds make 2 periods, but at 49 of 50 just 1 point is added. Beyond the maximum the
    // difference is negative and counts as 0, so nothing is taken away.
    const int missing = std::max(limit() - value(), 0);
    add(static_cast<int>(std::min<uint64_t>(periods, static_cast<uint64_t>(missing))), false);
}
