/*
 * Sets up a large battle from tables and a map that it writes itself, and keeps it busy for
 * measurements. The constructor prepares files, clock and random numbers, enters the level and
 * lets the armies march; after that, each step gives at most one new order and moves the game on
 * by a frame. The battle is the game's singleton, so two objects in one process would share it.
 */
#pragma once

#include <stdlib.h>

#include <cstdio>
#include <filesystem>
#include <fstream>
#include <string>

#include "engine/core/Clock.h"
#include "engine/core/Files.h"
#include "engine/core/Random.h"
#include "engine/stage/Stage.h"
#include "game/app/GamePrecedure.h"
#include "game/app/Singleton.h"
#include "game/basic/postMessage.h"
#include "game/battle/BaseBuild.h"
#include "game/battle/BattleControl.h"
#include "game/table/TableManager.h"
#include "game/ui/BattleView.h"
#include "game/ui/ItemManager.h"

using namespace engine;

constexpr int columns = 10, rows = 6, buildings = columns * rows;
constexpr int soldiersPerOrder = 60, manyFormations = 78;  // some 3,000 soldiers
constexpr int warmUpFrames = 3000;

// Four camps hold the corners of a map full of buildings, with an obstacle between each four of them. Every
// sixth building is a turret.
class StressBattle {
public:
    // pictures: as the player sees it, with what ships
    explicit StressBattle(bool pictures = false) {
        // Anything else that this process writes to stderr is lost as well. If the stream can't be
        // redirected, there is no battle.
        if (!std::freopen("/dev/null", "w", stderr)) return;  // the game's log
        // An array and not a literal, because mkdtemp writes the final name into it.
        char name[] = "/tmp/bench-battle-XXXXXX";
        const std::string directory = std::string(mkdtemp(name)) + "/";
        Files::setResourceRoot(directory);
        Files::setWritableDirectory(directory);
        // A fixed time and a fixed seed give each run the same start.
        Clock::takeOver(1577880000);
        Random::seed(1);
        writeTables(directory);
        writeMap(directory);
        for (const char* folder : {"", "/layouts", "/figures"}) {
            if (pictures) Files::addSearchPath(std::string(RESOURCES) + folder);
        }

        Singleton<TableManager>::Get()->loadAllTablesNow();

        if (pictures) {
            Singleton<ItemManager>::Get()->init(0);
            Singleton<ItemManager>::Get()->loadWalkCycles();
        }
        const auto scene = Scene::create();
        Stage::get().show(scene);
        frame();
        scene->add(Ptr<Node>(battle.getBattleView()));
        GamePrecedure& game = *Singleton<GamePrecedure>::Get();
        // Without the level, march isn't reached: formations stays 0, and step gives no orders.
        if (!game.selectLevel(1010)) return;
        game.preEnterGame();
        game.enterGame();
        battle.setBorning();
        // Not before the level has been entered, since the tables and the map lie in this
        // directory.
        std::filesystem::remove_all(directory);
        march(manyFormations);
    }

    // Goes on until about so many formations are on their way.
    void march(int count) {
        formations = static_cast<size_t>(count);
        // One frame brings at most one order, so 78 formations take at least 78 frames to set out;
        // the rest of the warm-up lets the battle settle.
        for (int i = 0; i < warmUpFrames; ++i) step();
    }

    // A formation that has arrived is replaced by the next order.
    void step() {
        size_t present = 0;
        for (const auto& [type, camp] : battle.getCampList()) present += camp->getFormationList().size();
        if (present < formations) order();
        frame();
    }

    int marching() const {
        int count = 0;
        for (const auto& [type, camp] : battle.getCampList()) {
            for (const auto& [id, formation] : camp->getFormationList()) {
                count += formation->getAliveEntityCount();
            }
        }
        return count;
    }

private:
    static void write(const std::string& file, const std::string& text) { std::ofstream(file) << text; }

    static void writeTables(const std::string& directory) {
        write(directory + "BuildAttr.csv",
              "\n\n1001,0,0,1,1000000,100,0,0,0,0,0,1,1,1\n2001,0,0,0,1000000,100,0,120,1,0,0,1,1,1\n");
        write(directory + "CheckPoint.csv",
              "\n\n1010,x,1,1,0,0,0,0,0,0,0,1,0,0,back,battle,0,0,0,0,0,0,0,0,x,x\n");
        std::string text = "\n\n";
        for (int key = 1; key <= buildings; ++key) {
            const int column = (key - 1) % columns, row = (key - 1) / columns;
            // Each camp gets a quarter of five columns by three rows, 15 buildings. Key 48 lies in
            // column 7 and row 4, which gives camp 1 + 1 + 2 = 4; as a multiple of 6 it is a
            // turret.
            const int camp = 1 + (column >= columns / 2) + 2 * (row >= rows / 2);
            text += std::to_string(key) + "," + (key % 6 ? "0,1001" : "0,2001") + ",1,900000," +
                    std::to_string(camp) + "," + std::to_string(camp) + ",0,0,0,0,0\n";
        }
        write(directory + "BuildIns.csv", text);
    }

    // The uid serves as BuildId too, so for a building it has to be its key in BuildIns.csv. The
    // buffer cuts off what goes beyond 399 characters.
    static std::string object(const char* type, int uid, int x, int y, int width, int height) {
        char text[400];
        std::snprintf(text, sizeof text,
                      "<object id='%d' type='%s' x='%d' y='%d' width='%d' height='%d'><properties>"
                      "<property name='ObjUid' value='%d'/><property name='BuildId' value='%d'/>"
                      "</properties></object>",
                      uid, type, x, y, width, height, uid, uid);
        return text;
    }

    static void writeMap(const std::string& directory) {
        std::string text =
            "<map orientation='orthogonal' width='128' height='72' tilewidth='10' tileheight='10'>"
            "<properties><property name='AutoPath' value='true'/></properties><objectgroup name='objects'>";
        for (int i = 0; i < buildings; ++i) {
            // The last building, i = 59, stands at 1155, 605, so with its size of 60 x 40 it fits
            // into the map of 1280 x 720.
            const int x = 30 + i % columns * 125, y = 30 + i / columns * 115;
            text += object("BD", i + 1, x, y, 60, 40);
            // The numbers of the obstacles start at 61, above those of the buildings.
            if (i % 2) text += object("OC", buildings + i, x + 80, y + 70, 30, 20);
        }
        write(directory + "battle.tmx", text + "</objectgroup></map>");
    }

    void frame() {
        Clock::advance(frameInterval);
        Stage::get().step(frameInterval);
    }

    void order() {
        const int from = Random::integer(1, buildings), to = Random::integer(1, buildings);
        // If both ends are the same building, no order goes out; step tries again in the next
        // frame, as a formation is still lacking.
        if (from != to) postMessage(MSG_MOVE, from, to, FormationV2::NewId(), 1, soldiersPerOrder);
    }

    BattleControl& battle = *Singleton<BattleControl>::Get();
    size_t formations = 0;
};
