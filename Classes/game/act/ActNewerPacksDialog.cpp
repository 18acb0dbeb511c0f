/*
 * Shows the newcomers' pack with its price and contents and takes the player through the purchase.
 * init prepares hidden slots, and initUI uncovers as many as the gift has things. onBuy either
 * sends the player to the shop or asks for consent; the consent arrives in onCallBack, which sends
 * the id kept in mPackId. Nothing is credited or charged here: ActProxy does both when the
 * server's answer comes.
 */
#include "game/act/ActNewerPacksDialog.h"

#include <algorithm>

#include "engine/ui/Find.h"
#include "game/act/ActControl.h"
#include "game/act/giftThings.h"
#include "game/app/FormatText.h"
#include "game/app/Singleton.h"
#include "game/basic/SoundManager.h"
#include "game/basic/ui/GenerlDialog.h"
#include "game/basic/ui/PageFunction.h"
#include "game/net/NetManager.h"
#include "game/table/TableManager.h"
#include "game/user/UserObj.h"

namespace {

constexpr int slots = 5;
constexpr int textVisitShop = 904, textBuyPack = 913;

const NewPlayGiftData* findPack() {
    constexpr int forNewcomers = 1;
    return Singleton<TableManager>::Get()->getNewPlayGiftDataByType(forNewcomers);
}

void addFigure(engine::Node* holder, const char* name, int loop) {
    const auto figure = engine::Skeleton::create(name);
    // The figure is placed relative to its holder, so half the holder's size puts it in the
    // middle.
    figure->setPosition(holder->size().width / 2, holder->size().height / 2);
    figure->play("play", -1, loop);
    holder->add(figure);
}

// The question stays open behind the shop.
void onCallBackBuyDiamond(engine::Widget*) {
    Singleton<PageFunction>::Get()->gotoFunction(PAGE_SHOP);
}

}  // namespace

bool ActNewerPacksDialog::init() {
    engine::Node* const root = loadUI("ui/ActNewerPacksDialog.csb");
    auto* const pack = engine::find<engine::Node>(root, "NodeAni");
    const auto* const items = engine::find<engine::Node>(root, "NodeItem");
    if (!pack || !items) return false;
    onLocateClickCallback(root);
    addFigure(pack, "fla_XinShoulibao", -1);
    for (int i = 1; i <= slots; ++i) {
        auto* const slot = engine::find<engine::Node>(items, formatText("NodeItem%d", i));
        auto* const panel = engine::find<engine::Node>(slot, "Panel_1");
        if (!panel) return false;
        // Stays hidden until initUI has a thing for it: a gift of 3 things leaves the slots 4 and
        // 5 unseen.
        slot->setVisible(false);
        addFigure(panel, "fla_XinShoulibaoX", 1);
        mSlots.push_back(slot);
    }
    setPopType(POP_BIG_BOARD);
    initUI();
    return true;
}

void ActNewerPacksDialog::initUI() {
    const NewPlayGiftData* const pack = findPack();
    // Without a table row the dialog still opens, but with no price set and no slots uncovered.
    if (!pack) return;
    if (auto* const price = engine::find<engine::Text>(getUIRoot(), "mPrice")) {
        price->setText(std::to_string(pack->price));
    }
    const std::vector<GiftThing> things = giftThings(pack->giftId);
    // The smaller number wins, so a gift of 7 things shows its first 5 and a smaller gift doesn't
    // read past its end.
    for (size_t i = 0; i < std::min(things.size(), mSlots.size()); ++i) {
        showGiftThing(mSlots[i], things[i]);
        mSlots[i]->setVisible(true);
    }
}

void ActNewerPacksDialog::onMenuItemAction(std::string name, engine::Widget*) {
    Singleton<SoundManager>::Get()->playMusicEffect(EFFECT_CLICK, false);
    if (name == "onBack") setShow(false);
    if (name == "onBuy") onBuy();
}

void ActNewerPacksDialog::onBuy() {
    const NewPlayGiftData* const pack = findPack();
    if (!pack) return;
    const TableManager& tables = *Singleton<TableManager>::Get();
    // Having exactly the price is enough: with 60 coins a pack for 60 leads to the question below,
    // with 59 to the shop.
    if (Singleton<UserObj>::Get()->getGoldCoin() < pack->price) {
        return GenerlDialog::ask(tables.getText(textVisitShop), onCallBackBuyDiamond);
    }
    // Kept for onCallBack, which runs only after the player has answered and doesn't look the pack
    // up again.
    mPackId = pack->id;
    GenerlDialog::ask(formatText(tables.getText(textBuyPack), pack->price),
                      [this](engine::Widget* sender) { onCallBack(sender); });
}

void ActNewerPacksDialog::onCallBack(engine::Widget*) {
    // Without a connection the question and the dialog both stay as they are, and no request is
    // sent.
    if (!Singleton<NetManager>::Get()->checkConnect()) return;
    GenerlDialog::hide();
    Singleton<ActControl>::Get()->getActProxy()->sendBuyActNewerGift(mPackId);
    setShow(false);
}
