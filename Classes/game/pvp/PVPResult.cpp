/*
 * Fills the result window of a finished match from the end response that PvpControl keeps, which
 * must be there before onShow. init looks up the layout's nodes once and hangs two effects on
 * them; each showing first clears what the last one left. Then the results are gone through twice:
 * once for the winner's place and the player himself, once for everybody else. Portraits are bones
 * of the window's armature, slot 0 for the winner and slots 1 to 3 for the rows.
 */
#include "game/pvp/PVPResult.h"

#include "ClientSvrMsg.pb.h"
#include "engine/stage/Actions.h"
#include "engine/ui/Find.h"
#include "game/app/Singleton.h"
#include "game/basic/SoundManager.h"
#include "game/basic/ui/FriendSystem.h"
#include "game/pvp/PVPPrompt.h"
#include "game/pvp/PvpControl.h"
#include "game/user/UserObj.h"

using engine::Text;

namespace {

// In the response it stands for a draw, in onUpdateAnimation for a slot to be emptied.
constexpr int nobody = -1000;
constexpr int heads = 4;
constexpr int glowOrder = 11;
const std::string portrait = "guge_pvpshengli_bzsb", head = "guge_pvpshengli_toujin";

const PvpControl& match() {
    return *Singleton<PvpControl>::Get();
}

// Compares both ids as 32 unsigned bits, so that one held as -1 equals one held as 4294967295.
bool isOwn(const pelko::CSPlayerPvpResult& result) {
    return static_cast<uint32_t>(result.uin()) == static_cast<uint32_t>(Singleton<UserObj>::Get()->getUin());
}

bool hasWon(const pelko::CSPlayerPvpResult& result, int64_t winner) {
    return winner == nobody ? isOwn(result) : static_cast<int32_t>(result.uin()) == winner;
}

void write(Text* text, const std::string& content) {
    if (text) text->setText(content);
}

std::string gainOf(const pelko::CSPlayerPvpResult& result) {
    return "+" + std::to_string(result.addscore());
}

void show(engine::Node* node, bool visible) {
    if (node) node->setVisible(visible);
}

}  // namespace

bool PVPResult::init() {
    engine::Node* const root = loadUI("ui/PVPResult.csb");
    if (!root) return false;
    onLocateClickCallback(root);
    initView();

    mGlow = engine::Skeleton::create("fla_shengli_ADDITIVE");
    mGlow->setBlend(engine::Blend::additive);
    mGlow->onMovement([this](engine::Skeleton* armature, engine::MovementEvent event,
                             const std::string& movement) { windowAniCallback(armature, event, movement); });
    if (auto* const centre = engine::find<engine::Node>(root, "mCenter")) centre->add(mGlow, glowOrder);
    mRibbon = engine::Skeleton::create("fla_shenglicaidai");
    if (auto* const place = engine::find<engine::Node>(root, "NodeEffect")) place->add(mRibbon);
    setPopType(POP_OWN);
    return true;
}

void PVPResult::initView() {
    engine::Node* const root = getUIRoot();
    for (size_t row = 0; row < mRows.size(); ++row) {
        const std::string number = std::to_string(row);
        auto* const score = engine::find<Text>(root, "Text_Score_" + number);
        // The resting height is taken here, before a score has floated; initResultNode puts the
        // score back to it.
        mRows[row] = {engine::find<Text>(root, "Text_Name_" + number), score,
                      score ? score->position().y : 0};
    }
    mWinner = {engine::find<Text>(root, "Text_Name"), engine::find<Text>(root, "Text_Score"),
               engine::find<Text>(root, "Text_Kill"), engine::find<Text>(root, "Text_Kill_0")};
    show(engine::find<engine::Node>(root, "Text_Add_Tip"), false);
    mOwnPanel = engine::find<engine::Node>(root, "Spritebiaoj");
    mOwnName = engine::find<Text>(mOwnPanel, "TextName");
    mOwnScore = engine::find<Text>(mOwnPanel, "TextScore");
    mOwnRank = engine::find<Text>(mOwnPanel, "TextRank");
    mWon = engine::find<engine::Node>(root, "mWon");
    mDrawn = engine::find<engine::Node>(root, "mDrawn");
    mLost = engine::find<engine::Node>(root, "mLost");
}

// The dialog is kept, with what it showed after the last match.
void PVPResult::clear() {
    if (getArmature()) getArmature()->removeFromParent();
    setAnimation("fla_pvpshengli");
    // Runs up to and including 3: the winner's portrait and one for each of the three rows.
    for (int slot = 0; slot <= static_cast<int>(mRows.size()); ++slot) onUpdateAnimation(slot, nobody);
    for (Text* const text : {mWinner.name, mWinner.score, mWinner.kills, mWinner.soldiers}) write(text, "");
    for (const Row& row : mRows) {
        show(row.name, false);
        show(row.score, false);
    }
    mRowCount = 0;
}

void PVPResult::onShow() {
    ActionWindow::onShow();
    clear();
    mRibbon->play("play");
    mGlow->play("born");

    const pelko::CSPvpEndResp& end = *match().getEndRsp();
    const bool isDraw = end.win() == nobody;
    const bool isLoss = !isDraw && end.win() != static_cast<uint32_t>(Singleton<UserObj>::Get()->getUin());
    // What is neither drawn nor lost is won, so exactly one of the three words is shown.
    show(mWon, !isDraw && !isLoss);
    show(mDrawn, isDraw);
    show(mLost, isLoss);
    show(mOwnPanel, isLoss);

    // With results for 3, 9, 7 and 5, where 7 is the player and 9 has won, this loop puts 9 in the
    // winner's place and 7 in row 0; the next one puts 3 in row 1 and 5 in row 2.
    for (const auto& result : end.result()) {
        if (hasWon(result, end.win())) showWinner(result);
        if (!isOwn(result)) continue;
        showOwn(result);
        if (isLoss) initResultNode(result);  // ahead of the others
    }
    for (const auto& result : end.result()) {
        if (!isOwn(result) && !hasWon(result, end.win())) initResultNode(result);
    }
}

void PVPResult::showWinner(const pelko::CSPlayerPvpResult& result) {
    const int uin = static_cast<int>(result.uin());
    write(mWinner.name, FriendSystem::GetPlainName(result.name()));
    write(mWinner.score, gainOf(result));
    write(mWinner.kills, std::to_string(match().getKillPeople(uin)));
    write(mWinner.soldiers, std::to_string(match().getProductPeople(uin)));
    onUpdateAnimation(0, uin);
}

void PVPResult::showOwn(const pelko::CSPlayerPvpResult& result) {
    write(mOwnName, FriendSystem::GetPlainName(result.name()));
    write(mOwnScore, gainOf(result));
    write(mOwnRank, std::to_string(result.newrank()));
}

void PVPResult::initResultNode(const pelko::CSPlayerPvpResult& result) {
    constexpr float seconds = 10, way = 200;
    // Results that find no free row are dropped.
    if (mRowCount == mRows.size()) return;
    const Row& row = mRows[mRowCount++];
    // The count has already gone up, so row 0 goes with portrait slot 1.
    onUpdateAnimation(static_cast<int>(mRowCount), static_cast<int>(result.uin()));
    write(row.name, FriendSystem::GetPlainName(result.name()));
    if (!row.score) return;
    // The score may still be floating from the last showing. Unless that action is stopped first,
    // it would carry the score away again.
    row.score->stopActions();
    row.score->setPosition({row.score->position().x, row.height});
    // The player's own row gets no floating score: clear has hidden it, and his gain stands on his
    // own panel.
    if (isOwn(result)) return;
    row.score->setOpacity(255);
    row.score->setVisible(true);
    row.score->setText(gainOf(result));
    // Rises by 200 in 10 seconds, 20 a second, and fades out over the same time.
    row.score->run(engine::together({engine::moveBy(seconds, {0, way}), engine::fadeOut(seconds)}));
}

void PVPResult::onUpdateAnimation(int slot, int uin) {
    const std::string name = slot == 0 ? portrait : portrait + std::to_string(slot);
    engine::Bone* const bone = getArmature() ? getArmature()->bone(name) : nullptr;
    if (!bone) return;
    bone->showPicture(uin == nobody ? -1 : 0);
    if (uin == nobody || !bone->skeleton()) return;
    // Camps count from ECAMP_TYPE_Pvp1, head bones from 1: the camp two after the first gives 3,
    // so head 3 is shown and 1, 2 and 4 are not. A camp outside the four leaves no head.
    const int shown = match().getCampTypeByUid(uin) - ECAMP_TYPE_Pvp1 + 1;
    for (int number = 1; number <= heads; ++number) {
        engine::Bone* const each = bone->skeleton()->bone(head + std::to_string(number));
        if (each) each->showPicture(number == shown ? 0 : -1);
    }
}

// Names other than onBack only click, and the window stays open.
void PVPResult::onMenuItemAction(std::string name, engine::Widget*) {
    const bool isBack = name == "onBack";
    if (isBack) {
        setShow(false);
        PVPPrompt::backToLobby();
    }
    Singleton<SoundManager>::Get()->playMusicEffect(isBack ? EFFECT_BACK : EFFECT_CLICK, false);
}
