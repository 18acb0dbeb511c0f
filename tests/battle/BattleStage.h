#pragma once

#include <cstdio>
#include <string>
#include <vector>

#include "app/TestGame.h"
#include "engine/core/Random.h"
#include "game/app/GamePrecedure.h"
#include "game/basic/TimeCalculator.h"
#include "game/basic/postMessage.h"
#include "game/battle/BaseBuild.h"
#include "game/battle/BattleControl.h"
#include "game/table/TableManager.h"
#include "game/ui/BattleView.h"

// A battle of the real game, without pictures, on a map and on table rows that the test writes. Time moves
// only with step().
//
//   putUp({{.key = 1, .camp = ECAMP_TYPE_Player, .people = 20, .at = {100, 100}},
//          {.key = 2, .camp = ECAMP_TYPE_Computer1, .people = 5, .at = {500, 100}}});
//   send(1, 2);
//   step(10);
class BattleStage : public TestGame {
protected:
    ~BattleStage() override {
        if (game.getEnterGame()) game.preEndGame();
    }

    struct Place {
        int key;  // of the building, and its BuildIns row
        int attr = 1001;
        eCampType camp = ECAMP_TYPE_Neutral;
        int people = 0;
        engine::Vec2 at = {};  // its centre
        std::string ai = "0";
        int maxLevel = 5;
        int modeTarget = 0, guardTarget = 0, scoreInterval = 0, creepsPoint = 0;
    };

    // Columns as in the table's record; see there. Tables are read when the battle is put up.
    void table(const std::string& name, const std::string& rows) { resource(name, "\n\n" + rows); }

    // Every building leads to every other one. level: the CheckPoint row's win rule, stars and seconds.
    void putUp(const std::vector<Place>& places, const std::string& level = "1,0,0,0,0", unsigned seed = 1) {
        std::string rows, objects;
        for (const Place& place : places) {
            rows += text("%d,0,%d,%d,%d,%d,%d,%s,%d,%d,%d,%d\n", place.key, place.attr, place.maxLevel,
                         place.people, place.camp, place.camp, place.ai.c_str(), place.modeTarget,
                         place.guardTarget, place.scoreInterval, place.creepsPoint);
            objects += text(
                "<object id='%d' type='BD' x='%g' y='%g' width='60' height='40'><properties>"
                "<property name='ObjUid' value='%d'/><property name='BuildId' value='%d'/>"
                "</properties></object>",
                place.key, place.at.x - 30, engine::designSize.height - place.at.y - 20, place.key,
                place.key);
        }
        table("BuildIns.csv", rows);
        table("CheckPoint.csv", "1010,x,1," + level + ",0,0,0,1,0,0,back,battle,0,0,0,0,0,0,0,0,x,x\n");
        resource("battle.tmx",
                 "<map orientation='orthogonal' width='128' height='72' tilewidth='10' tileheight='10'>"
                 "<properties><property name='AutoPath' value='true'/></properties>"
                 "<objectgroup name='objects'>" +
                     objects + "</objectgroup></map>");
        loadTables();
        engine::Random::seed(seed);
        enter();
    }

    // Puts the selected level on the stage and begins at once.
    void enter(int checkPoint = 1010) {
        ASSERT_TRUE(game.selectLevel(checkPoint));
        if (!scene->isOnStage()) {
            engine::Stage::get().show(scene);
            TestGame::step();
        }
        engine::Clock::takeOver(1577880000);  // countdowns round by the time of day
        countdowns().update();
        scene->add(engine::Ptr<engine::Node>(battle.getBattleView()));
        game.preEnterGame();
        game.enterGame();
        battle.setBorning();
    }

    static void step(float seconds = engine::frameInterval) {
        const int frames = std::max(1, static_cast<int>(seconds / engine::frameInterval + 0.5f));
        for (int i = 0; i < frames; ++i) TestGame::step();
    }

    BaseBuild& build(int key) const { return *battle.getTargetBuild(key); }
    Camp& camp(eCampType type) const { return *battle.getTargetCamp(type); }

    // What the player and the computers order; it takes effect in the next frame.
    static void send(int from, int to, int percent = 100) {
        postMessage(MSG_MOVE, from, to, FormationV2::NewId(), 0, percent);
    }
    static void upgrade(int key) { postMessage(MSG_UPGRADE, key); }

    template <class... Values>
    static std::string text(const char* format, Values... values) {
        char line[512];
        std::snprintf(line, sizeof line, format, values...);
        return line;
    }

    BattleControl& battle = *Singleton<BattleControl>::Get();
    GamePrecedure& game = *Singleton<GamePrecedure>::Get();
    const engine::Ptr<engine::Scene> scene = engine::Scene::create();
};
