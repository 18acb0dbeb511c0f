#include "game/statistics/Statistics.h"

#include <gmock/gmock.h>

#include <sstream>

#include "../app/TestGame.h"
#include "engine/java/Java.h"
#include "game/balance/BalanceControl.h"
#include "game/basic/eMessageType.h"
#include "game/meta/EarlyPayments.h"
#include "game/user/UserObj.h"

using engine::Java;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// A word for each argument, a map as KEY=VALUE parted by commas.
std::string words(const Java::Argument& argument) {
    std::ostringstream line;
    std::visit(
        [&line](const auto& value) {
            if constexpr (std::is_same_v<std::decay_t<decltype(value)>, Java::Texts>) {
                // The gap is empty before the first pair and a comma from then on, so two pairs
                // give A=1,B=2. An empty map gives no text at all.
                const char* gap = "";
                for (const auto& [key, text] : value) line << std::exchange(gap, ",") << key << '=' << text;
            } else {
                line << value;
            }
        },
        argument);
    return line.str();
}

class Analytics : public TestGame {
protected:
    Analytics() {
        engine::Files::setResourceRoot(RESOURCES);
        loadTables();
        Java::setStandIn([this](const std::string& method, const std::vector<Java::Argument>& arguments) {
            std::string line = method;
            for (const Java::Argument& argument : arguments) line += " " + words(argument);
            // getUID is answered but not listed, so the expected lists don't depend on how often
            // the id is asked for.
            if (method != "getUID") calls.push_back(line);
            return std::optional<std::string>("somebody");
        });
        Singleton<UserObj>::Get()->initUserObj();
        Singleton<UserObj>::Get()->setSaveDataOffLine(true);
        EXPECT_TRUE(statistics.init());
    }
    ~Analytics() override { Java::setStandIn(nullptr); }
    // What the services hear of a notice.
    std::vector<std::string> after(eMessageType id, const std::string& payload) {
        calls.clear();
        Listener::bus().sendMessage(id, payload);
        Listener::bus().update();
        return calls;
    }

    std::vector<std::string> calls;
    Statistics statistics;
};

TEST_F(Analytics, TellOfLevelsAndOfFirstStepsOnlyOnce) {
    EXPECT_THAT(calls, ElementsAre("getDeviceId", "setAccount somebody"));
    const std::string step = "onEvent Event_Lost_Point Step=";
    EXPECT_THAT(after(MSG_CHECK_POINT_START, "1010"),
                ElementsAre("levelsBegin CheckPoint_1010", "missionBegin CheckPoint_1010",
                            step + "Start Check Point 1010", step + "Start Check Point 1010"));
    // Two of the four calls are left, as the step has been told of.
    EXPECT_THAT(after(MSG_CHECK_POINT_START, "1010"), testing::SizeIs(2));

    const std::string lost = "onEvent Event_ChekcPoint_1010 Perfect=No,Result=Failure,Uid=somebody";
    EXPECT_THAT(
        after(MSG_CHECK_POINT_END, "1010 0 return"),
        ElementsAre("levelsFail CheckPoint_1010 return", "missionFailed CheckPoint_1010 return", lost, lost));
    const std::string won =
        "onEvent Event_ChekcPoint_1010 Perfect=No,Result=Success,StarCount=0,Uid=somebody";
    const std::string first = step + "Complete Check Point 1010";
    EXPECT_THAT(after(MSG_CHECK_POINT_END, "1010 1 Unknown"),
                ElementsAre("levelsComplete CheckPoint_1010", "missionBegin CheckPoint_1010", won, won, first,
                            first));
    EXPECT_THAT(after(MSG_CHECK_POINT_END, "1010 1 Unknown"), testing::SizeIs(4));
    EXPECT_THAT(after(MSG_CHECK_POINT_END, "9999 1 Unknown"), IsEmpty());
}

TEST_F(Analytics, TellOfTheRest) {
    const std::string step = "onEvent Event_Lost_Point Step=";
    // The rows run in this order against one Statistics, so a row can depend on those before it:
    // the failed login leaves the step open, the next one tells of it and the third is silent. An
    // empty argument shows as two blanks in a row, as in the line for itemGet.
    const struct {
        eMessageType id;
        const char* payload;
        std::vector<std::string> heard;
    } cases[] = {
        {MSG_CHANNEL_LOGIN, "0 token 1 x", {}},
        {MSG_CHANNEL_LOGIN, "1 token 1 x", {step + "Channel Login", step + "Channel Login"}},
        {MSG_CHANNEL_LOGIN, "1 token 1 x", {}},
        {MSG_OPEN_UI, "5", {}},
        {MSG_OPEN_UI, "6", {step + "Enter SelectLevels", step + "Enter SelectLevels"}},
        {MSG_MONEY_CHANGE, "0 1 0 5 9 why", {}},
        {MSG_MONEY_CHANGE, "1 1 0 -5 9 why", {"coinLost why Diamond 5 -5"}},
        {MSG_MONEY_CHANGE, "1 1 0 5 9 why", {"coinGain why Diamond 5 5", "virtualCurrencyReward 5 why"}},
        {MSG_MONEY_CHANGE, "1 2 0 5 9 why", {"coinSetCoinNum 9 Diamond"}},
        {MSG_ITEM_OPERATION,
         "0 10001 0 2 0 30 shop",
         {"itemBuy 10001 Default 2 30 Diamond shop", "itemPurchase 10001 2 30"}},
        {MSG_ITEM_OPERATION, "1 10001 1 2 0 30 gift", {"itemGet 10001  2 gift"}},
        {MSG_ITEM_OPERATION,
         "2 10001 0 1 0 0 battle",
         {"itemConsume 10001 Default 1 battle", "itemUse 10001 1"}},
        {MSG_PVP_INFO, "3 2 1", {"onEventBegin Event_PVP_Room_3", "onEvent Event_PVP_Room_3_Begin "}},
        {MSG_PVP_INFO, "1 1 2", {"onEventEnd Event_PVP_Match_1", "onEvent Event_PVP_Match_1_End "}},
        {MSG_SHOP_PAY_COMPLENT, "999 order", {}},
    };
    for (const auto& [id, payload, heard] : cases)
        EXPECT_EQ(after(id, payload), heard) << id << ": " << payload;

    const ShopInfo* const pack = Singleton<TableManager>::Get()->getShopList().begin()->second;
    // Just the number of calls is compared, so the test doesn't hang on which pack comes first in
    // the table.
    EXPECT_EQ(after(MSG_SHOP_PAY_COMPLENT, std::to_string(pack->id) + " order").size(), 3u);

    // What is paid before there is a shop is told of when it opens.
    EarlyPayments payments;
    payments.add(pack->id, "order");
    EXPECT_THAT(after(MSG_OPEN_UI, "5"), IsEmpty());
    // openShop() runs before after() empties the list, and its three calls still count, because
    // they are made only when the bus is updated.
    payments.openShop();
    EXPECT_THAT(after(MSG_OPEN_UI, "5"), testing::SizeIs(3));
}

}  // namespace
