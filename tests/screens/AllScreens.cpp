/*
 * Opens the listed screens one after another with the real data and fails if the log complains
 * about one of them.
 */
#include "GameScreen.h"
#include "engine/draw/SpriteFrame.h"
#include "game/basic/ui/Screen.h"

namespace {

// What the data lacks is told in the log when a screen is made, or when it is shown for the first time.
class AllScreens : public GameScreen {
protected:
    AllScreens() { engine::SpriteFrames::get().addSheet("ui/uiAtlas.plist"); }  // as the loading screen does

    void open(const Screen& screen) {
        if (navigator().isSence(screen.page) || screen.page == PAGE_SYNC) {
            // Without a current page, the opening does not depend on which page was shown before.
            navigator().setCurrentUIType(PAGE_NONE);
            navigator().gotoFunction(screen.page);
        } else if (Window* const dialog = Window::Create(screen.key)) {
            dialog->setShow(true);
        }
        run(0.3f);
    }
    std::vector<std::string> complaints() const {
        std::vector<std::string> found;
        for (const std::string& line : logged) {
            // One sign is enough. The break keeps a line that bears several of them, such as an
            // error about something missing, from being listed twice.
            for (const char* sign : {"[warn]", "[error]", "missing", "Unknown", "no picture"}) {
                if (line.find(sign) == std::string::npos) continue;
                found.push_back(line);
                break;
            }
        }
        return found;
    }
};

TEST_F(AllScreens, OpenTwiceWithTheDataThatShips) {
    Singleton<GamePrecedure>::Get()->selectLevel(1010);
    for (const Screen& screen : allScreens()) {
        if (!screen.make) continue;
        if (screen.page) {
            EXPECT_EQ(findScreen(screen.page), &screen) << screen.key << " shares its number";
        }
        // Emptied once per screen, so the complaints of both openings and of the way back count
        // against this one.
        logged.clear();
        for (int opening = 0; opening < 2; ++opening) {
            open(screen);
            go(PAGE_SELECT_WORLD);
            run(0.5f);
        }
        EXPECT_EQ(complaints(), std::vector<std::string>()) << screen.key;
    }
}

}  // namespace
