/*
 * The kinds of stars and the factory that makes them by tag. createStar() picks the class, lets it
 * read its parameters and registers it; from then on messages and update() move it from undecided
 * to a verdict. Conditions that must hold throughout fail at the first breach, and the win
 * achieves them if they haven't failed. Conditions about the end are settled in onWin(). A star
 * left undecided isn't counted as achieved. Ids from the table name BuildIns rows, while messages
 * name buildings by key, so holds() translates between them.
 */
#include "game/balance/Stars.h"

#include <algorithm>
#include <array>
#include <set>

#include "engine/core/Log.h"
#include "game/app/shortcuts.h"
#include "game/app/splitStr.h"
#include "game/basic/BattleMessages.h"
#include "game/basic/TimeCalculator.h"
#include "game/battle/BaseBuild.h"
#include "game/battle/BattleControl.h"

namespace {

using Ids = std::array<int, 5>;  // BuildIns rows, 0 for an empty place

// Null, without a log line, for a camp that the battle lacks.
const Camp* campOf(eCampType type) {
    const auto camp = battle().getCampList().find(type);
    return camp == battle().getCampList().end() ? nullptr : camp->second;
}

const Camp* playerCamp() {
    return campOf(ECAMP_TYPE_Player);
}

const Camp* ownerOf(int buildKey) {
    const BaseBuild* build = battle().getTargetBuild(buildKey);
    return build ? campOf(build->getCamp()) : nullptr;
}

Ids readIds(std::istream& in) {
    // Places for which the text has no number stay 0.
    Ids ids{};
    for (int& id : ids) in >> id;
    return ids;
}

// One word: ids joined by "+".
Ids readIdList(std::istream& in) {
    std::string word;
    in >> word;
    // "101+102" becomes 101, 102, 0, 0, 0. Ids after the fifth are dropped, and a missing word
    // gives five zeros.
    const std::vector<int> given = splitStrToInt(word, "+");
    Ids ids{};
    std::copy_n(given.begin(), std::min(given.size(), ids.size()), ids.begin());
    return ids;
}

bool holds(const Ids& ids, int buildKey) {
    const BaseBuild* build = battle().getTargetBuild(buildKey);
    return build && std::find(ids.begin(), ids.end(), build->getBuildInfo().insId) != ids.end();
}

// Takes the keys as they are when the star is made, so the battle's buildings must exist by then;
// in the dialog before a level the set may be empty.
std::set<int> startingBuilds() {
    std::set<int> keys;
    for (const auto& [key, build] : battle().getBuildList()) {
        if (build->getBaseCamp() == ECAMP_TYPE_Player) keys.insert(key);
    }
    return keys;
}

template <int tag>
class Star : public BaseStar {
public:
    int getStarTag() const override { return tag; }
};

// Conditions on numbers of soldiers.
template <int tag>
class PeopleStar : public Star<tag> {
public:
    std::string getIconString() const override { return "ui/LevelDetail/LevelDetail_bl.png"; }
};

// Won within N seconds.
class StarSuccessInN : public Star<1> {
public:
    // All stars of this kind share one countdown name. The old star must therefore be gone before
    // a new one is made, else it would remove the new countdown; initCheckPtStarList() clears its
    // list first.
    ~StarSuccessInN() override { countdowns().removeTimeCalcultor(countdown); }
    void init(std::stringstream& parameters) override {
        BaseStar::init(parameters);
        countdowns().createTimeCalcultor(countdown, static_cast<float>(number));
    }
    void update() override {
        // At 0 the star fails, so a win that comes later in the battle finds it decided.
        if (!isDecided() && countdowns().getTimeLeft(countdown) <= 0) setEndTag(failed);
    }
    std::string getIconString() const override { return "ui/LevelDetail/LevelDetail_sl.png"; }

protected:
    void onWin() override { achieveUnlessFailed(); }

private:
    static constexpr const char* countdown = "star_sucinN";
};

// No other camp ever held more than N buildings.
class EnemyBuildsLN : public Star<2> {
protected:
    void onOwnerChange(const MessageBuildDestroy&) override {
        for (const auto& [type, camp] : battle().getCampList()) {
            // N itself is still allowed: with N = 3 the fourth building of a camp fails the star,
            // even if it is lost again later.
            if (type != ECAMP_TYPE_Player && static_cast<int>(camp->getBuildList().size()) > number)
                setEndTag(failed);
        }
    }
    void onWin() override { achieveUnlessFailed(); }
};

// None of these buildings was lost.
class StarBuildNoDestroy : public Star<3> {
public:
    void init(std::stringstream& parameters) override {
        ids = readIds(parameters);
        // With no battle loaded each id would be reported as missing.
        if (battle().getBuildList().empty()) return;  // shown before the level, not played
        for (const int id : ids) {
            if (id != 0 && !battle().getTargetBuildByIns(id)) {
                engine::log("[fault]StarBuildNoDestroy::init no build, insid:%d.", id);
            }
        }
    }

protected:
    void onOwnerChange(const MessageBuildDestroy& change) override {
        // The message is judged by who holds the building now, so a listed building that comes to
        // the player does no harm.
        if (holds(ids, change.getKeyID()) && ownerOf(change.getKeyID()) != playerCamp()) setEndTag(failed);
    }
    void onWin() override { achieveUnlessFailed(); }

private:
    Ids ids{};
};

// N buildings stayed neutral.
class StarLastNeutralBuilds : public Star<4> {
protected:
    void onOwnerChange(const MessageBuildDestroy&) override {
        const Camp* neutral = campOf(ECAMP_TYPE_Neutral);
        // Falling below N once is final, even if the count recovers, as onWin() only achieves a
        // star that hasn't failed.
        if (neutral && count(*neutral) < number) setEndTag(failed);
    }
    void onWin() override {
        const Camp* neutral = campOf(ECAMP_TYPE_Neutral);
        if (neutral && count(*neutral) >= number) achieveUnlessFailed();
    }

private:
    static int count(const Camp& camp) { return static_cast<int>(camp.getBuildList().size()); }
};

// No camp ever had more than N soldiers.
class StarNoPeopleLN : public PeopleStar<5> {
protected:
    void onProduct(int buildKey) override {
        const Camp* camp = ownerOf(buildKey);
        // Looked at only when a building produces, and only for the camp that owns it. With N =
        // 100 the 101st soldier fails the star.
        if (!isDecided() && camp && camp->getAllUnit() > number) setEndTag(failed);
    }
    void onWin() override { achieveUnlessFailed(); }
};

// These buildings are the player's at the end.
class StarGetTarBuilds : public Star<6> {
public:
    void init(std::stringstream& parameters) override { ids = readIdList(parameters); }

protected:
    void onWin() override {
        // Settles outright, since nothing before the win matters. Places holding 0 pass.
        settle(std::all_of(ids.begin(), ids.end(), [](int id) {
            const BaseBuild* build = id ? battle().getTargetBuildByIns(id) : nullptr;
            return !build || build->getCamp() == ECAMP_TYPE_Player;
        }));
    }

private:
    Ids ids{};
};

// The player once had N soldiers more than the strongest opponent.
class StarOwnPeopleMEneN : public PeopleStar<7> {
public:
    void update() override {
        if (isDecided() || !playerCamp()) return;
        // Stays 0 if none of the three computer camps is in the battle; then the player's own
        // number is compared with N.
        int strongest = 0;
        for (const eCampType type : {ECAMP_TYPE_Computer1, ECAMP_TYPE_Computer2, ECAMP_TYPE_Computer3}) {
            if (const Camp* camp = campOf(type)) strongest = std::max(strongest, camp->getAllUnit());
        }
        // The lead has to exceed N: against 100 soldiers and with N = 50, 151 are needed. Once
        // reached it needn't last until the win.
        if (playerCamp()->getAllUnit() - strongest > number) setEndTag(achieved);
    }

protected:
    void onWin() override {
        if (!isDecided()) setEndTag(failed);
    }
};

// The player never had more than N soldiers.
class StarOwnPeopleLN : public PeopleStar<8> {
protected:
    void onProduct(int) override {
        // The player's total is checked whichever building produced.
        if (!isDecided() && playerCamp() && playerCamp()->getAllUnit() > number) setEndTag(failed);
    }
    void onWin() override {
        // Looks again, because the number is otherwise checked only at production. If it is too
        // high now, the star stays undecided and isn't counted.
        if (playerCamp() && playerCamp()->getAllUnit() <= number) achieveUnlessFailed();
    }
};

// The player has more than N soldiers at the end.
template <int tag>
class StarManyPeopleAtEnd : public PeopleStar<tag> {
protected:
    void onWin() override {
        // Members of a base that depends on the template's tag are found only through this->.
        if (playerCamp()) this->settle(playerCamp()->getAllUnit() > this->number);
    }
};
using StarOwnPeopleMN = StarManyPeopleAtEnd<9>;
using StarSuccLastPeopleMN = StarManyPeopleAtEnd<14>;

// An opponent never, or once, had more than N soldiers.
template <int tag, BaseStar::EndTag whenExceeded, BaseStar::EndTag otherwise>
class StarEnePeople : public PeopleStar<tag> {
protected:
    void onProduct(int buildKey) override {
        const Camp* camp = ownerOf(buildKey);
        // Camps are measured one at a time, not together: with N = 80, two opponents of 50
        // soldiers each don't exceed it.
        if (!this->isDecided() && camp && camp != playerCamp() && camp->getAllUnit() > this->number) {
            this->setEndTag(whenExceeded);
        }
    }
    void onWin() override {
        if (!this->isDecided()) this->setEndTag(otherwise);
    }
};
using StarEnePeopleLN = StarEnePeople<10, BaseStar::failed, BaseStar::achieved>;
using StarEnePeopleMN = StarEnePeople<11, BaseStar::achieved, BaseStar::failed>;

// Fewer than N of the player's first buildings were lost, each counted once.
class StarIniBuildLostLN : public Star<12> {
public:
    void init(std::stringstream& parameters) override {
        BaseStar::init(parameters);
        // Filled once; a building that the player takes later never enters it.
        remaining = startingBuilds();
    }

protected:
    void onOwnerChange(const MessageBuildDestroy& change) override {
        // The order of the tests matters: erase() gives 1 only at the first loss of a building,
        // and only then is the loss counted. With N = 2 the first loss makes 1, the same building
        // lost again adds nothing, and another one makes 2 and fails the star.
        if (change.getInitCamp() == ECAMP_TYPE_Player && remaining.erase(change.getKeyID()) &&
            ++lost >= number) {
            setEndTag(failed);
        }
    }
    void onWin() override { achieveUnlessFailed(); }

private:
    int lost = 0;
    std::set<int> remaining;
};

// The player holds N buildings at the end.
class StarOwnBuildMN : public Star<13> {
protected:
    void onWin() override {
        if (const Camp* own = campOf(battle().getOwnCamp())) {
            // N itself is enough here, unlike in the stars about numbers of soldiers.
            settle(static_cast<int>(own->getBuildList().size()) >= number);
        }
    }
};

// The player took N buildings from the creeps.
class StarMonsterMN : public Star<15> {
protected:
    void onOwnerChange(const MessageBuildDestroy& change) override {
        const BaseBuild* build = battle().getTargetBuild(change.getKeyID());
        // The condition adds 1 or 0. The target camp comes from the message, the origin from the
        // building's base camp.
        taken +=
            change.getToCamp() == ECAMP_TYPE_Player && build && build->getBaseCamp() == ECAMP_TYPE_Creeps;
    }
    void onWin() override { settle(taken >= number); }

private:
    int taken = 0;
};

// None of the player's first buildings was upgraded.
class StarNoBuildUpgrade : public Star<16> {
public:
    void init(std::stringstream& parameters) override {
        BaseStar::init(parameters);
        builds = startingBuilds();
    }

protected:
    void onUpgrade(int buildKey) override {
        // Compares keys with those noted at the start, so upgrades of conquered buildings don't
        // count.
        if (builds.contains(buildKey)) setEndTag(failed);
    }
    void onWin() override { achieveUnlessFailed(); }

private:
    std::set<int> builds;
};

// The first buildings never changed their owner, the second ones are the player's at the end.
class StarNoDestroyGetTar : public Star<17> {
public:
    void init(std::stringstream& parameters) override {
        // The two lists are two words of the same stream, so their order is fixed:
        // "17#101+102#205" leaves 101 and 102 untouched and wants 205.
        untouched = readIdList(parameters);
        wanted = readIdList(parameters);
    }

protected:
    void onOwnerChange(const MessageBuildDestroy& change) override {
        // Any change of owner fails it, whoever takes the building.
        if (holds(untouched, change.getKeyID())) setEndTag(failed);
    }
    void onWin() override {
        const bool all = std::all_of(wanted.begin(), wanted.end(), [](int id) {
            const BaseBuild* build = id ? battle().getTargetBuildByIns(id) : nullptr;
            // An empty place passes, but an id whose building can't be found withholds the star.
            return !id || (build && build->getCamp() == battle().getOwnCamp());
        });
        if (all) achieveUnlessFailed();
    }

private:
    Ids untouched{}, wanted{};
};

template <class Kind>
std::unique_ptr<BaseStar> create() {
    return std::make_unique<Kind>();
}

// The position gives the tag: entry 0 makes kind 1, entry 16 kind 17. A new kind goes at the end,
// with a Star tag one above the last, or the texts and messages would name another kind.
constexpr std::unique_ptr<BaseStar> (*factories[])() = {
    create<StarSuccessInN>,        create<EnemyBuildsLN>,        create<StarBuildNoDestroy>,
    create<StarLastNeutralBuilds>, create<StarNoPeopleLN>,       create<StarGetTarBuilds>,
    create<StarOwnPeopleMEneN>,    create<StarOwnPeopleLN>,      create<StarOwnPeopleMN>,
    create<StarEnePeopleLN>,       create<StarEnePeopleMN>,      create<StarIniBuildLostLN>,
    create<StarOwnBuildMN>,        create<StarSuccLastPeopleMN>, create<StarMonsterMN>,
    create<StarNoBuildUpgrade>,    create<StarNoDestroyGetTar>,
};

}  // namespace

std::unique_ptr<BaseStar> createStar(int tag, std::stringstream& parameters) {
    // Covers tag 0, which stands for an empty or unreadable condition, as well as kinds beyond the
    // table.
    if (tag < 1 || tag > static_cast<int>(std::size(factories))) return nullptr;
    auto star = factories[tag - 1]();
    // Parameters come before registration, so that no message meets a star whose number or ids are
    // still 0.
    star->init(parameters);
    star->registerMessageType();
    return star;
}
