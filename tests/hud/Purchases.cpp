/*
 * Hands the battle screen made-up purchase answers and checks what each one takes from the player
 * and what it gives him. The cases differ only in item, count, earlier purchases and diamonds.
 */
#include "ClientSvrMsg.pb.h"
#include "hud/BattleScreen.h"

namespace {

class Purchases : public BattleScreen {
protected:
    // The server confirms a purchase for 40 diamonds.
    void confirm(int item, int count, int result = 0) {
        pelko::CSBuyItemResp reply;
        reply.set_ret(result);
        reply.set_itemid(item);
        reply.set_count(count);
        reply.set_price(40);
        props().doBuyPropRsp(reply);
    }
};

TEST_F(Purchases, CreditWhatWasPaidFor) {
    // The one row is for a purchase count of 1 and asks 20. The first case therefore pays 20
    // although the answer says 40; the second stands at 2, finds no row and pays the 40.
    table("powerBuy.csv", "1,50,20\n");
    table("PropAttr.csv", "7,7,0,6,45,a.png,0,0,0,0,Ice,-,-\n");
    loadTables();
    struct Case {
        const char* what;
        int item, count, purchasesBefore, diamonds;
        int paid, energy, power, props;
    };
    const Case cases[] = {
        {"energy at the table's price", 1001, 1, 1, 100, 20, 50, 0, 0},
        {"energy without a price in the table", 1001, 1, 2, 100, 40, 50, 0, 0},
        {"power", 1002, 50, 1, 100, 40, 0, 50, 0},
        {"props", 7, 10, 1, 100, 40, 0, 0, 10},
        {"too few diamonds", 7, 10, 1, 39, 0, 0, 0, 0},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        // The same player goes through all cases, so whatever is compared below has to be set
        // anew.
        player.setGoldCoin(c.diamonds, false);
        player.setPvpPower(10);
        player.setPvePower(10);
        player.setProp(7, 0, false);
        player.setEnergyBuyCount(c.purchasesBefore);
        confirm(c.item, c.count);
        EXPECT_EQ(c.diamonds - player.getGoldCoin(), c.paid);
        EXPECT_EQ(player.getPvpPower() - 10, c.energy);
        EXPECT_EQ(player.getPvePower() - 10, c.power);
        EXPECT_EQ(player.getProp(7), c.props);
        EXPECT_EQ(player.getEnergyBuyCount(), c.purchasesBefore + (c.energy ? 1 : 0));
    }
}

}  // namespace
