/*
 * Checks the daily missions: how they are done, claimed, sorted and renewed, and how wins in a row
 * are counted. A mission is done through a message on the bus, while lists, claims and updates
 * come as server packs handed to the proxy. What has been reached is kept in the user object, and
 * the day sent with a list decides whether it still counts or starts again.
 */
#include <gmock/gmock.h>

#include "../screens/GameScreen.h"
#include "engine/ui/TableView.h"
#include "game/meta/DayTaskControl.h"
#include "game/net/NetPack.h"

using testing::ElementsAre;

namespace {

class Missions : public GameScreen {
protected:
    Missions() { addPage<GameScene>("SelectWorldPage.csb"), GameScreen::go(PAGE_SELECT_WORLD); }

    void done(int id) {
        bus().sendMessage(MSG_DAY_MISSION, std::to_string(id));
        step();
    }
    // The missions named in taken are sent as completed, which means claimed; the others are not
    // mentioned at all.
    void list(int day, std::vector<int> taken = {}) {
        NetPack pack;
        pelko::CSMissionListResp& reply = *pack.getS2CMsg().mutable_missionlist_resp();
        reply.set_missionday(static_cast<uint32_t>(day));
        for (const int id : taken) {
            reply.add_missions()->set_missionid(static_cast<uint32_t>(id));
            reply.mutable_missions()->rbegin()->set_completed(true);
        }
        missions.getProxy()->DoRsp(pack);
    }
    void push(int id, int value) {
        NetPack pack;
        pack.getS2CMsg().mutable_missionupdate_resp()->set_missionid(static_cast<uint32_t>(id));
        pack.getS2CMsg().mutable_missionupdate_resp()->set_value(static_cast<uint32_t>(value));
        missions.getProxy()->DoRsp(pack);
    }
    std::vector<int> order() const {  // of the first seven; the table may get more
        std::vector<int> ids;
        for (const DayMission& mission : missions.getMissions()) {
            if (mission.id <= 7) ids.push_back(mission.id);
        }
        return ids;
    }

    DayTaskControl& missions = *Singleton<DayTaskControl>::Get();
    UserObj& player = *Singleton<UserObj>::Get();
};

TEST_F(Missions, AreDoneClaimedAndRenewed) {
    list(1);
    done(3);
    done(5);
    // Those that can be claimed come first, then the open ones, and claimed ones go to the end,
    // each group by its id.
    EXPECT_THAT(order(), ElementsAre(3, 5, 1, 2, 4, 6, 7));
    list(1, {3});
    EXPECT_THAT(order(), ElementsAre(5, 1, 2, 4, 6, 7, 3));
    EXPECT_TRUE(missions.getMissionById(5)->isClaimable()) << "the list takes nothing back";

    // This answer names its own reward, and exactly that is given: 7 coins, 3 and 4 power and two
    // of item 7.
    NetPack pack;
    pelko::CSMission& claimed = *pack.getS2CMsg().mutable_missioncomplete_resp()->mutable_mission();
    claimed.set_missionid(5);
    claimed.set_diamond(7);
    claimed.set_power(3);
    claimed.set_energy(4);
    claimed.add_items()->set_itemid(7);
    claimed.mutable_items(0)->set_count(2);
    missions.getProxy()->DoRsp(pack);
    EXPECT_EQ(player.getGoldCoin(), 7);
    EXPECT_EQ(player.getProp(7), 2);
    EXPECT_FALSE(missions.getMissionById(5)->isClaimable());

    // A value of 0 claims the mission with the table's reward: 10 more of both powers and of the
    // coins, one more of item 7 and one of item 6. With the value 1 below nothing is given.
    for (const int id : {2, 4, 7}) push(id, 0);  // with what the table gives
    EXPECT_EQ(player.getPvePower(), 50 + 3 + 10);
    EXPECT_EQ(player.getPvpPower(), 50 + 4 + 10);
    EXPECT_EQ(player.getGoldCoin(), 17);
    EXPECT_EQ(player.getProp(7), 3);
    EXPECT_EQ(player.getProp(6), 1);
    push(6, 1);  // marked only
    EXPECT_EQ(player.getProp(10001), 0);

    list(2);
    EXPECT_EQ(player.getMissionStateById(5), 0);
    EXPECT_THAT(order(), testing::UnorderedElementsAre(1, 2, 3, 4, 5, 6, 7));
}

// The server's record may come after "Play offline".
TEST_F(Missions, AreThoseOfARecordThatComesLate) {
    player.updateMissionInfo(3, 1);
    // The same day as in the list that follows, so the mission done before it is kept and not
    // reset.
    player.setMissionUpdateTime(1);
    list(1);
    EXPECT_TRUE(missions.getMissionById(3)->isClaimable());
}

// The server sends it every half hour.
TEST_F(Missions, StayWhereThePlayerHasScrolledWhenTheirListComesAgain) {
    list(1);
    GameScreen::go(PAGE_DAY_TASK);
    const engine::Node* const middle = Window::find("DayTaskNode.csb")->findDeep("mCenterNode");
    auto& table = dynamic_cast<engine::TableView&>(*middle->childrenInOrder().back());
    table.setOffset({0, -100});
    list(1);
    EXPECT_EQ(table.offset().y, -100);
}

TEST_F(Missions, CountWinsInARowFromZeroEachDay) {
    list(1);
    missions.setWinCount(2);
    list(2);
    EXPECT_EQ(missions.getWinCount(), 0);
    // The count stops at 3, so the fourth win adds nothing.
    for (const int wins : {1, 2, 3, 4}) missions.setWinCount(wins);
    EXPECT_EQ(missions.getWinCount(), 3);
    // The user object is set up anew, but the list is for the day already known, so the wins must
    // not go back to zero.
    player.initUserObj();
    list(2);
    EXPECT_EQ(missions.getWinCount(), 3) << "after a restart";
}

}  // namespace
