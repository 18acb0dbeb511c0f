#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "game/basic/MessageHandler.h"
#include "game/battle/eCampType.h"
#include "game/ui/PropItem.h"
#include "game/ui/PropProxy.h"
#include "game/ui/ePropPos.h"
#include "game/ui/ePropType.h"

struct PropInfo;
namespace pelko {
class CSBuyItemResp;
class CSUseItemResp;
}  // namespace pelko

// The props of a battle: the three places of the prop bar, the prop that the player has chosen and aims, and
// the time that each kind cools down.
//
// A prop takes effect through a notice to the battle. In a match the player's own use goes to the server
// first; what the server relays, for him as for his opponents, is chosen and applied here with fromEcho set.
// The battle reports success with setCdTime(), and only then the prop is spent.
class PropsControl : public MessageHandler {
public:
    PropsControl();
    void update();  // every frame of a battle that has begun
    void onReceiveMassage(GameMessage* message) override;

    // The battle page's widgets: a title above and a hint below while aiming, and the button to drop the prop
    virtual engine::Text* getInfomTextHead() const { return title; }
    virtual void setInfomTextHead(engine::Text* text) { title = text; }
    virtual engine::Text* getInfomTextBottom() const { return hint; }
    virtual void setInfomTextBottom(engine::Text* text) { hint = text; }
    virtual engine::Button* getCancelBtn() const { return cancel; }
    virtual void setCancelBtn(engine::Button* button) { cancel = button; }
    virtual engine::Vec2 getTouchPos() const { return touchPos; }  // where the cook prop strikes
    virtual void setTouchPos(engine::Vec2 point) { touchPos = point; }

    // The bar
    PropItem* getPropItem(ePropPos place) const;
    PropItem* getPropItem(int id) const;  // the first one that holds it
    int getPosPropId(ePropPos place) const;
    int getSelectPropNum() const;                 // places with a prop
    bool checkPropInLevel(ePropPos place) const;  // the level opens it
    void updatePropItemShow();
    void hideOtherItem(int id);
    void pushPropItem(ePropPos place, const engine::Ptr<PropItem>& item);
    void addPropItem(int id);     // to the first empty place
    void removePropItem(int id);  // the others move up
    void updatePropItem(int id);
    void initSaveProp();  // what the player has saved
    void initPvpProp();   // in a match the level decides

    // Choosing and applying, on behalf of the own camp; while a relayed prop is applied, of its sender's.
    void setPropUseCamp(eCampType camp) { useCamp = camp; }
    bool setProp(int id, bool fromEcho);  // false: one is aimed already, or this one is cooling or at work
    bool isPropIng() const { return pending; }
    void doProp(engine::Vec2 point, bool fromEcho);
    void propEvetCancel();
    int getCurPropId() const { return propId; }  // the choice; stays until the next one, 0: none
    ePropType getCurPropType() const;

    static ePropType propFor(int buildType);  // the kind that exchanges a building into such a one

    // The prop of this kind that took effect last, and whose it was. The choice may be another one by now.
    int getCurPropId(ePropType type) const;
    eCampType getPropUseCamp(ePropType type) const;
    void endCooking() { effects.erase(EPROP_TYPE_Cook); }  // the wok has struck: none is in the air

    // The steps of it
    void prePropEvet();
    void showOrHideAimEffect(bool show);
    void doExchange(int buildKey, int buildType, bool fromEcho);
    void doFullPeopol(int buildKey, eCampType camp);
    void doCookingSolider(engine::Vec2 point);
    void doAddTime();
    void doFreeze();

    // Cooling down, by kind
    void setCdTime(int id);                  // it took effect: one is spent, and its kind cools down
    void setCdTime(int id, eCampType camp);  // the same for a prop of that camp, used a while ago
    bool checkIsCdTime(int id) const;
    void chechCdTimeOver();
    void initPropCd();   // a battle begins: some start with the wait
    void cleanCdTime();  // it is over
    void clean();        // empties the bar

    void showNoticeText(const std::string& text);  // for two seconds
    void textCallBack();

    // What the server has to hear of, and what it answers
    PropProxy* getPropProxy() { return &proxy; }
    void sendBuyPropRqst(int itemId, int price, int count, int level = 0);  // level: begins with the power
    void sendUsePropRqst(int itemId, int count);
    void doBuyPropRsp(const pelko::CSBuyItemResp& reply);
    void doUsePropRsp(const pelko::CSUseItemResp& reply);

private:
    struct Effect {
        int propId;
        eCampType camp;
    };

    void keepEffect(ePropType type, eCampType camp) { effects[type] = {propId, camp}; }
    const PropInfo* getCurProp(ePropType type) const;  // null: the choice is of another kind
    bool isSpokenFor(int id) const;                    // what is left of it is at work, and not paid yet

    engine::Text* title = nullptr;
    engine::Text* hint = nullptr;
    engine::Button* cancel = nullptr;
    engine::Vec2 touchPos;
    int propId = 0;
    bool pending = false;  // chosen, but not applied yet
    eCampType useCamp = ECAMP_TYPE_None;
    PropProxy proxy;
    std::map<ePropPos, engine::Ptr<PropItem>> items;
    std::vector<int> aimTargets;  // building keys
    std::map<ePropType, Effect> effects;
    int waitingLevel = 0;  // for the power that the server sells
};
