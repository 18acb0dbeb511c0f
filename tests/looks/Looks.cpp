#include <fstream>
#include <ranges>
#include <set>

#include "engine/core/Random.h"
#include "game/login/VideoManager.h"
#include "game/meta/NoticeControl.h"
#include "host/TouchScript.h"
#include "login/OnlineGame.h"
#include "looks/Inventory.h"
#include "rooms/Guest.h"

using namespace pelko;

namespace {

// What players see, as the stories beside this file keep it: what is done, and indented below it what has
// come and gone with it.
class Looks : public OnlineGame {
protected:
    Looks() {
        setenv("TZ", "UTC", true);  // mails show the day on which they came
        tzset();
    }
    static void passLevelsUpTo(int last) {
        for (int level = 1010; level <= last; level += 10) {
            player().updateCheckPoint(level, LEVEL_PASSED, level / 10 % 3 + 1);
        }
        player().openLevelsAfter(last);
    }

    // As the loading screen leads there.
    static void openHub() {
        Singleton<VideoManager>::Get()->setVideoState(VideoManager::VS_COMPLETED);
        Singleton<ResManager>::Get()->syncLoadData();
        run(3);
    }

    void expect(const std::string& story) {
        const std::string file = STORIES + story;
        std::string kept, seen;
        std::ifstream lines(file);
        for (std::string line; std::getline(lines, line);) {
            kept += line + '\n';
            if (line.starts_with(' ')) continue;
            seen += line + '\n';
            if (line.starts_with('#')) continue;
            ASSERT_NO_FATAL_FAILURE(play(line));
            seen += look(line);
        }
        if (std::getenv("RENEW")) {
            std::ofstream(file) << seen;
        } else {
            EXPECT_EQ(kept, seen) << "README.md tells how to write it anew.";
        }
    }

    // The server hears one after the other.
    template <class Fill>
    void ask(const Guest& guest, int command, const Fill& fill) {
        guest.ask(command, fill);
        update(0);
    }

    Guest friendly{server.port(), 2001}, rival{server.port(), 2002};

private:
    void play(const std::string& line) {
        TouchScript touches({}, 1);
        ASSERT_TRUE(touches.read(saves.write("touches", line + "\nwait 1")));
        engine::Random::seed(1);  // chance doesn't hang on the steps before
        for (double seconds = 0; !touches.isOver(); seconds += engine::frameInterval) {
            ASSERT_TRUE(touches.play(seconds)) << logged.back();
            // He takes the match that is found.
            if (S2ClientMsg found; rival.hear(CMD_MATCH, found)) {
                rival.ask(CMD_START, [](C2ServerMsg& message) { message.mutable_start_req()->set_type(1); });
            }
            update(0);  // what was sent is answered in the next frame, on each machine
            GameScreen::step();
        }
    }

    // Told from the step before, or from an earlier one that is more like this: the latest of its name.
    std::string look(const std::string& step) {
        const Inventory now;
        std::string told = now.changesSince(steps.empty() ? Inventory::Things() : steps.back().second);
        std::set<std::string> names;
        for (const auto& [name, things] : steps | std::views::reverse) {
            if (!names.insert(name).second) continue;
            const std::string other = "  as after: " + name + '\n' + now.changesSince(things);
            if (other.size() < told.size()) told = other;
        }
        steps.emplace_back(step, now.things());
        return told;
    }

    std::vector<std::pair<std::string, Inventory::Things>> steps;
};

// The lessons, of which the later ones wait in levels that he is given.
TEST_F(Looks, OfANewcomer) {
    player().initUserObj();
    player().setPvePower(100);
    player().setProp(10001, 1, false);
    passLevelsUpTo(1060);
    player().setMaxOpenCheckPoint(1010);
    openHub();
    expect("newcomer.txt");
}

// The screens, and battles with all kinds of buildings, most props and some creeps. Two others are online.
TEST_F(Looks, OfSomebodyWhoHasABitOfEverything) {
    passLevelsUpTo(1150);
    player().setMaxOpenCheckPoint(1160);
    for (const int lesson : {1, 2, 17, 18, 19, 20, 300, 350, 550, 555}) player().setGuideFinish(lesson);
    for (const int prop : {1, 2, 3, 5, 6, 7, 10001}) player().setProp(prop, 2, false);
    player().setGoldCoin(500, false);
    player().setPvePower(100);
    Singleton<NoticeControl>::Get()->addLocalNotice();
    server.setPlayer({.uin = 3001, .name = "Chef", .score = 50, .matches = 2, .wins = 1});
    openHub();
    enter();
    ask(friendly, CMD_FRIENDREQUESTADD,
        [](C2ServerMsg& message) { message.mutable_friendrequestadd_req()->set_uin(player().getUin()); });
    ask(friendly, CMD_PERSONALROOMCREATE,
        [](C2ServerMsg& message) { message.mutable_personalroomcreate_req(); });
    ask(friendly, CMD_PERSONALROOMINVITE,
        [](C2ServerMsg& message) { message.mutable_personalroominvite_req()->set_uin(player().getUin()); });
    ask(friendly, CMD_PERSONALROOMBROADCAST,
        [](C2ServerMsg& message) { message.mutable_personalroombroadcast_req(); });
    ask(rival, CMD_PVPCHAT, [](C2ServerMsg& message) {
        message.mutable_pvpchat_req()->set_channel(1);
        message.mutable_pvpchat_req()->set_content("Soup /3# for all");
    });
    ask(rival, CMD_MATCH, [](C2ServerMsg& message) { message.mutable_match_req()->set_type(0); });
    expect("regular.txt");
}

}  // namespace
