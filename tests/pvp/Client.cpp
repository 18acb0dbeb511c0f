/*
 * Lets a test play a match through a real client that is steered by lines of text. run() advances
 * the game frame by frame, reads orders from one descriptor and writes one line of answer for each
 * to another. obey() handles the orders that concern the client itself and looks up the rest in a
 * table of functions over the game's singletons. Lasting orders such as "play" only store a move
 * and an end time; step() then carries the move out every two seconds.
 */
#include "Client.h"

#include <poll.h>
#include <unistd.h>

#include <algorithm>
#include <functional>
#include <limits>
#include <sstream>
#include <thread>

#include "ClientSvrMsg.pb.h"
#include "engine/core/Random.h"
#include "engine/ui/Find.h"
#include "game/app/StartLevel.h"
#include "game/app/shortcuts.h"
#include "game/basic/TimeCalculator.h"
#include "game/basic/postMessage.h"
#include "game/battle/BaseBuild.h"
#include "game/battle/BattleControl.h"
#include "game/battle/MapObject.h"
#include "game/login/LoginProxy.h"
#include "game/meta/DayTaskControl.h"
#include "game/net/NetManager.h"
#include "game/net/sendRequest.h"
#include "game/pvp/PvpControl.h"
#include "game/ui/PropsControl.h"
#include "game/user/SyncControl.h"
#include "host/Beginner.h"

namespace {

constexpr int fillProp = 10001, turretProp = 3, cookProp = 6, freezeProp = 7;
// The stock that the constructor hands out, and the order in which "props" lists what is left.
constexpr int allProps[] = {fillProp, turretProp, cookProp, freezeProp};
using Seconds = std::chrono::duration<double>;

PvpControl& match() {
    return *Singleton<PvpControl>::Get();
}

// The first own building in the order of the list, or null when none is left. The orders that send
// soldiers from home or use a prop need at least one.
BaseBuild* ownBuild() {
    for (const auto& [key, build] : battle().getBuildList()) {
        if (build->getCamp() == battle().getOwnCamp()) return build;
    }
    return nullptr;
}

std::string where() {
    // The end of a match is asked first, so it is reported even while the battle still counts as
    // running.
    if (match().getPvpStatus() == PVP_STATUS_EndReceived) return "over";
    if (!battle().isBorning()) return Singleton<GamePrecedure>::Get()->getEnterGame() ? "loading" : "hub";
    return battle().getIsPvp() ? "match" : "level";
}

// Five numbers for each building, each followed by a space: key, camp, type, level and soldiers. A
// reader has to take them in groups of five.
std::string buildings() {
    std::ostringstream text;
    for (const auto& [key, build] : battle().getBuildList()) {
        text << key << ' ' << build->getCamp() << ' ' << build->getBuildType() << ' ' << build->getLevel()
             << ' ' << build->getOwnPeople() << ' ';
    }
    return text.str();
}

// Counts the formations of all camps, not just the player's own.
bool isMarching() {
    const auto& camps = battle().getCampList();
    return std::any_of(camps.begin(), camps.end(),
                       [](const auto& entry) { return !entry.second->getFormationList().empty(); });
}

void attack(int percent) {
    const Moves moves = moveAsABeginner(percent);
    for (const int from : moves.from) {
        // The 0 says that the last number is a percentage; expand() passes 1 there to send an
        // exact number.
        postMessage(MSG_MOVE, from, moves.to, FormationV2::NewId(), 0, percent);
    }
}

// All soldiers against the strongest enemy, where they are lost.
void wasteSoldiers() {
    const BaseBuild* strongest = nullptr;
    for (const auto& [key, build] : battle().getBuildList()) {
        // Neutral buildings count as enemies here, since only the own camp is left out. Of equally
        // strong ones the first is kept.
        const bool isEnemy = build->getCamp() != battle().getOwnCamp();
        if (isEnemy && (!strongest || build->getOwnPeople() > strongest->getOwnPeople())) strongest = build;
    }
    for (const auto& [key, build] : battle().getBuildList()) {
        // Without any foreign building nothing is sent.
        if (!strongest || build->getCamp() != battle().getOwnCamp()) continue;
        postMessage(MSG_MOVE, key, static_cast<int>(strongest->getKeyID()), FormationV2::NewId(), 0, 100);
    }
}

// Just enough soldiers for the nearest house that nobody owns.
std::string expand() {
    constexpr int exactNumber = 1, soldiers = 17;
    // Needs an own building and a free barracks on the map, as both are used without a check.
    const BaseBuild* const home = ownBuild();
    const BaseBuild* nearest = nullptr;
    const auto distance = [home](const BaseBuild* build) {
        return build->getPosition().distance(home->getPosition());
    };
    for (const auto& [key, build] : battle().getBuildList()) {
        const bool isFree =
            build->getCamp() == ECAMP_TYPE_Neutral && build->getBuildType() == EBUILD_TYPE_Barracks;
        if (isFree && (!nearest || distance(build) < distance(nearest))) nearest = build;
    }
    postMessage(MSG_MOVE, home->getKeyID(), nearest->getKeyID(), FormationV2::NewId(), exactNumber, soldiers);
    // The answer is the key of the target, so the test can follow that building.
    return std::to_string(nearest->getKeyID());
}

// Soldiers that only this player's battle knows of take these buildings.
std::string take(eCampType taker, const BuildList& builds) {
    constexpr int soldiers = 900;
    const int home = static_cast<int>(ownBuild()->getKeyID());
    for (const auto& [key, build] : builds) {
        // The fight is posted directly, without a march before it. The soldiers come from the own
        // home even when another camp is the taker, so an own building must still exist.
        postMessage(MSG_FIGHT, taker, build->getCamp(), soldiers, key, home, 0, FormationV2::NewId());
    }
    return "ok";
}

std::string conquer() {
    BuildList enemies;
    battle().getEnemyBuildList(battle().getOwnCamp(), enemies);
    return take(battle().getOwnCamp(), enemies);
}

std::string defeat(eCampType camp) {
    BuildList builds;
    battle().getTargetBuildList(camp, builds);
    // The own camp can't defeat itself, so its buildings go to the camp that getPVPWinCamp()
    // names; those of any other camp go to the player.
    return take(camp == battle().getOwnCamp() ? battle().getPVPWinCamp() : battle().getOwnCamp(), builds);
}

// An order to an enemy's soldiers, as if he had given it.
std::string forge() {
    BuildList enemies;
    battle().getEnemyBuildList(battle().getOwnCamp(), enemies);
    // Needs at least one enemy building; the first in the list gives both the source and the camp.
    const auto& [home, build] = *enemies.begin();
    // Filled by hand and sent as a network request, where the other orders post messages inside
    // the game. The sender is the enemy's user id, and the target is the player's own building.
    sendRequest(pelko::CMD_FIGHT, &pelko::C2ServerMsg::mutable_fight_req, [&](auto& request) {
        request.set_uin(match().getWinUidByCamp(build->getCamp()));
        request.set_src(static_cast<uint32_t>(home));
        request.set_dest(ownBuild()->getKeyID());
        request.set_num(10);
        request.set_ts(0);
        request.set_formationid(static_cast<uint32_t>(FormationV2::NewId()));
    });
    return "ok";
}

// Each use sets the camp and the prop before doProp() applies it at the home building, which is
// looked up anew each time. Zero times does nothing and still answers "ok".
std::string useProp(int id, int times) {
    PropsControl& props = *Singleton<PropsControl>::Get();
    for (; times > 0; --times) {
        props.setPropUseCamp(battle().getOwnCamp());
        props.setProp(id, false);
        props.doProp(ownBuild()->getBuildInfo().mapObject->getPosition(), false);
    }
    return "ok";
}

std::string result() {
    const Window* const dialog = Window::find("PVPResult.csb");
    // "none" means that no result is shown. An empty answer means that the dialog is open with
    // none of the three words visible.
    if (!dialog || !dialog->isShow()) return "none";
    for (const char* const word : {"mWon", "mDrawn", "mLost"}) {
        if (dialog->getUIRoot()->findName(word)->isVisible()) return word;
    }
    return "";
}

// Answers "1" or "0". The login is asked only while there is a connection.
std::string online() {
    return std::to_string(Singleton<NetManager>::Get()->IsConnect() &&
                          Singleton<LoginProxy>::Get()->checkLogin(false));
}

// What the test can order and ask.
const std::map<std::string, std::function<std::string()>> orders = {
    {"where", where},
    {"buildings", buildings},
    {"result", result},
    {"search",
     [] {
         match().getPvPProxy()->sendMatchRqst(0);
         return "ok";
     }},
    {"winner", [] { return std::to_string(match().getEndRsp()->win()); }},
    {"host", [] { return std::to_string(player().getIsHost()); }},
    {"camp", [] { return std::to_string(battle().getOwnCamp()); }},
    {"wins", [] { return std::to_string(Singleton<DayTaskControl>::Get()->getWinCount()); }},
    {"stars", [] { return std::to_string(player().getCheckPointStar(1010)); }},
    {"props",
     [] {
         std::string left;
         for (const int id : allProps) left += std::to_string(player().getProp(id)) + " ";
         return left;
     }},
    {"all props",
     [] {
         // Twelve uses in all, three of each prop.
         for (const int id : allProps) useProp(id, 3);
         return "ok";
     }},
    {"fill", [] { return useProp(fillProp, 1); }},
    {"turret", [] { return useProp(turretProp, 1); }},
    {"expand", expand},
    {"conquer", conquer},
    {"forge", forge},
    {"is out", [] { return std::to_string(match().getIsDead()); }},
    {"rivals", [] { return std::to_string(battle().checkEnmyNum()); }},
    {"creeps", [] { return std::to_string(battle().getCreepsManager()->getCreepsPoint(1)->curCreepsId); }},
    {"upgrade",
     [] {
         postMessage(MSG_UPGRADE, static_cast<int>(ownBuild()->getKeyID()));
         return "ok";
     }},
    {"run out of time",
     [] {
         // Takes 1000 off the countdown, so the test needn't sit through it.
         countdowns().addTimeByKey("cp_time", -1000);
         return "ok";
     }},
    {"clock", [] { return std::to_string(engine::Clock::now()); }},
    {"online", online},
    {"cut the line",
     [] {
         Singleton<NetManager>::Get()->DisConnect();
         return online();  // asked later, he may be back
     }},
    {"is sent away", [] { return std::to_string(Window::isOpen("PVPRoomBackDialog.csb")); }},
    {"come back",
     [] {
         Singleton<LoginProxy>::Get()->enterAgain();
         return "ok";
     }},
    {"level",
     [] {
         startLevel(1010);
         return "ok";
     }},
    {"leave",
     [] {
         Singleton<PageFunction>::Get()->gotoFunction(PAGE_SELECT_WORLD);
         return "ok";
     }},
};

}  // namespace

// Everything that tells two clients apart comes from the number: client 0 gets seed 1, user id
// 1001 and the name "player0". Different seeds keep the clients from making the same random
// choices.
Client::Client(int number) {
    engine::Random::seed(static_cast<uint32_t>(number) + 1);
    player().setUin(1001 + static_cast<uint32_t>(number));
    player().setOpenID("player" + std::to_string(number));
    player().setPvePower(100);
    for (const int id : allProps) player().setProp(id, 5, true);
    Singleton<SyncControl>::Get()->init();
    // Declares the saved data as synchronised, and the hub is entered only after that.
    Singleton<SyncControl>::Get()->setSyncSaveDataOver(true);
    go(PAGE_SELECT_WORLD);
}

// The move comes after the game's own step, so it sees the state of this frame. A ten-second order
// starts at once and makes at most five moves, since each one sets the next at least two seconds
// later.
void Client::step() {
    GameScreen::step();
    const double now = engine::Clock::now();
    if (now < restAt && now >= nextMove) {
        constexpr double pause = 2;
        nextMove = now + pause;
        move();
    }
    // The next frame is counted from the planned time and not from now, so a slow frame is caught
    // up by shorter sleeps. A speed of 2 halves the real time of a frame.
    nextFrame += std::chrono::duration_cast<Steady::duration>(Seconds(engine::frameInterval / speed));
    std::this_thread::sleep_until(nextFrame);
}

// Replaces any earlier lasting order. The first move falls into the next step.
std::string Client::playFor(double seconds, std::function<void()> way) {
    move = std::move(way);
    nextMove = engine::Clock::now();
    restAt = nextMove + seconds;
    return "ok";
}

std::string Client::obey(const std::string& order) {
    // With an infinite end the client stays busy until another lasting order replaces this one.
    constexpr double toTheEnd = std::numeric_limits<double>::infinity();
    if (order == "play") return playFor(toTheEnd, [] { attack(75); });
    if (order == "play to lose") return playFor(toTheEnd, wasteSoldiers);
    if (order == "skirmish") return playFor(10, [] { attack(25); });  // takes nobody's home
    if (order == "sleep") return app.toBackground(), "ok";
    if (order == "wake up") return app.toForeground(), "ok";
    // Soldiers still on their way keep the client busy after the time is up, so a test can wait
    // for the effect of the last move.
    if (order == "busy") return std::to_string(engine::Clock::now() < restAt || isMarching());
    const std::string enter = "enter ", defeat = "defeat ";
    // The local text hides the function of the same name, hence the leading colons. The rest of
    // the order must be a number: "defeat 2" is camp 2.
    if (order.starts_with(defeat)) return ::defeat(eCampType(std::stoi(order.substr(defeat.size()))));
    if (order.starts_with(enter)) {
        player().setGameServerDir(order.substr(enter.size()));
        Singleton<LoginProxy>::Get()->sendGetServerRqst(false);
        return "ok";
    }
    const auto known = orders.find(order);
    // An unknown order gets an answer too, so the other side never waits in vain for its line.
    return known == orders.end() ? "unknown order " + order : known->second();
}

// The parameter hides the table of the same name; here orders is the descriptor that is read.
void Client::run(int orders, int answers) {
    // Starts the clock of the frames here, so the time spent before run() isn't caught up in a
    // rush.
    nextFrame = Steady::now();
    std::string text;
    for (;;) {
        step();
        pollfd ready = {orders, POLLIN, 0};
        // A timeout of 0 only looks, so the game keeps its pace while no order is there.
        if (::poll(&ready, 1, 0) <= 0) continue;
        char bytes[256];
        const ssize_t length = ::read(orders, bytes, sizeof bytes);
        // Zero means that the other side has closed its end, which is how a client is told to
        // stop.
        if (length <= 0) return;
        text.append(bytes, static_cast<size_t>(length));
        // A read may bring several orders or part of one. From "where\nwin" the first is answered
        // and "win" stays until its line is complete.
        for (size_t end; (end = text.find('\n')) != std::string::npos; text.erase(0, end + 1)) {
            const std::string answer = obey(text.substr(0, end)) + "\n";
            if (::write(answers, answer.data(), answer.size()) < 0) return;
        }
    }
}
