/*
 * Provides the base for tests that look at and touch a battle. The constructor supplies in-memory
 * layouts, figures and tables, which must exist before putUpFour or putUp creates buildings that
 * need them. After that, tests send fingers through touch and drag and read the result through
 * view, layer and find. As each test gets a new fixture, these resources are set again every time.
 */
#pragma once

#include "battle/BattleStage.h"
#include "engine/draw/Label.h"
#include "engine/draw/Skeleton.h"
#include "engine/stage/Touches.h"
#include "game/basic/BattleMessages.h"
#include "game/ui/BattleView.h"
#include "game/ui/BuildView.h"

constexpr auto neutral = ECAMP_TYPE_Neutral, player = ECAMP_TYPE_Player, computer = ECAMP_TYPE_Computer1;

// A battle whose buildings can be seen and touched. All camps share one plain look.
class ViewStage : public BattleStage {
protected:
    ViewStage() {
        engine::Files::setSearchPaths({""});
        resource("Build.csb",
                 "<node><node name='mBuildBgNode' position='0 0'/><node name='mPeopleNode' position='0 40'/>"
                 "<node name='mArrow'/><panel name='mTouch' position='0 0' size='100 100'/></node>");
        for (const char* look : {"fla_baozi", "fla_zongzi", "fla_Fantuan"})
            resource(look + std::string(".xml"), figure);
        // Tests rely on single values here: 20 and 0 in the fifth column decide how full a bubble
        // is, and 150 and 300 in the eighth give the range ring its factor of 2.
        table("BuildAttr.csv",
              "1001,0,0,0,20,100,0,0,0,5,10,1,1,1\n1002,0,0,0,0,100,0,0,0,5,10,1,1,1\n"
              "2001,0,0,0,50,100,0,150,0,5,10,1,1,1\n2002,0,0,0,50,100,0,300,0,0,0,1,1,1\n");
    }

    // Own buildings 1 and 2; a foreign and a neutral one so close that a finger reaches both.
    void putUpFour() {
        putUp({{.key = 1, .camp = player, .people = 20, .at = {200, 200}},
               {.key = 2, .camp = player, .people = 10, .at = {200, 600}},
               {.key = 3, .camp = computer, .people = 90, .at = {1000, 200}},
               {.key = 4, .camp = neutral, .people = 90, .at = {1000, 300}}});
        // Touch is switched on explicitly, and the step lets the views settle before a test reads
        // them.
        battle.getBattleView()->setEnbelTouch(true);
        step();
    }

    static void touch(engine::TouchPhase phase, engine::Vec2 at, int finger = 1) {
        engine::Touches::get().dispatch(phase, finger, at);
    }
    static void drag(engine::Vec2 from, engine::Vec2 to, int finger = 1) {
        // The stop halfway makes the finger travel as a real one would. No time passes in here, so
        // callers step afterwards.
        touch(engine::TouchPhase::began, from, finger);
        touch(engine::TouchPhase::moved, (from + to) / 2, finger);
        touch(engine::TouchPhase::moved, to, finger);
        touch(engine::TouchPhase::ended, to, finger);
    }

    // By the name that it was made with; null when there is none.
    static engine::Skeleton* find(const engine::Node& above, const std::string& name) {
        // A node of that name which is not a skeleton also gives null.
        return dynamic_cast<engine::Skeleton*>(above.findDeep(name));
    }
    // Ask again after an exchange, since the reference belongs to the building that was there
    // before.
    BuildView& view(int key) const { return *build(key).getBuildView(); }
    BattleView& layer() const { return *battle.getBattleView(); }

    // Only stand and paotai loop; the other movements come to an end, which lets a chain pass on
    // to its next part.
    static constexpr const char* figure =
        "<skeleton size='100 80'><bone name='qizi'/><bone name='DW' position='0 50'/><bone "
        "name='guge_paotailv3'/>"
        "<movement name='stand' loop='yes'/><movement name='paotai' loop='yes'/>"
        "<movement name='behurt_1'/><movement name='fail_kua' frames='48'/>"
        "<movement name='rc_skill_start'/><movement name='rc_skill_ing'/><movement "
        "name='rc_skill_end'/></skeleton>";
};
