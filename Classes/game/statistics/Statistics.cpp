#include "game/statistics/Statistics.h"

#include "engine/core/Log.h"
#include "game/app/ChannelApi.h"
#include "game/app/Singleton.h"
#include "game/balance/BalanceControl.h"
#include "game/basic/BattleMessages.h"
#include "game/basic/MessageManager.h"
#include "game/basic/ScreenMessages.h"
#include "game/basic/ui/ePageType.h"
#include "game/statistics/DataEyeAgent.h"
#include "game/statistics/TalkingDataAgent.h"
#include "game/table/TableManager.h"
#include "game/user/UserObj.h"

namespace {

// The keys of a player's first steps in his record. A level has two of its own.
enum Step { STEP_LOGIN = 1, STEP_LEVEL_MAP = 2, STEP_GUIDE = 3 };
int stepOfStart(int level) {
    return 2 * level;
}
int stepOfWin(int level) {
    return 2 * level + 1;
}

const char* payType() {
    switch (Singleton<ChannelApi>::Get()->getPaySdkType()) {
        case 0:
            return "YD LT DuanDai";
        case 1:
            return "DX DuanDai";
        case 2:
            return "OnlineSDK Pay";
        default:
            return "Default";
    }
}

}  // namespace

Statistics::Statistics() = default;
Statistics::~Statistics() = default;

bool Statistics::init() {
    mDataEye = std::make_unique<DataEyeAgent>();
    engine::log("[trace]Statistics::init : create DataEye agent success.");
    const bool dataEyeRuns = mDataEye->initilized();
    mTalkingData = std::make_unique<TalkingDataAgent>();
    engine::log("[trace]Statistics::init : create TalkingData agent success.");
    const bool talkingDataRuns = mTalkingData->initilized();
    if (!dataEyeRuns && !talkingDataRuns) {
        engine::log("[trace]Statistics::init : no statics sdk active");
        return false;
    }
    for (const eMessageType id :
         {MSG_CHECK_POINT_START, MSG_CHECK_POINT_END, MSG_CHANNEL_LOGIN, MSG_CHANNEL_LOGOUT, MSG_OPEN_UI,
          MSG_SHOP_PAY_COMPLENT, MSG_GUIDE_STEP_OVER, MSG_ITEM_OPERATION, MSG_MONEY_CHANGE, MSG_PVP_INFO}) {
        Singleton<MessageManager>::Get()->regisiterMessageHandler(id, this);
    }
    return true;
}

void Statistics::onReceiveMassage(GameMessage* message) {
    const auto handle = [this, message]<class Kind>(void (Statistics::*handler)(const Kind*)) {
        if (const auto* known = dynamic_cast<const Kind*>(message)) (this->*handler)(known);
    };
    if (!message) return;
    switch (message->getMessageType()) {
        case MSG_CHECK_POINT_START:
            return handle(&Statistics::doCheckPointStart);
        case MSG_CHECK_POINT_END:
            return handle(&Statistics::doCheckPointOver);
        case MSG_GUIDE_STEP_OVER:
            return handle(&Statistics::doGuideStepOver);
        case MSG_OPEN_UI:
            return handle(&Statistics::doOpenUI);
        case MSG_CHANNEL_LOGIN:
            return handle(&Statistics::doChannelLogin);
        case MSG_CHANNEL_LOGOUT:
            return handle(&Statistics::doChannelLogout);
        case MSG_MONEY_CHANGE:
            return handle(&Statistics::doMoneyChange);
        case MSG_SHOP_PAY_COMPLENT:
            return handle(&Statistics::doRMBBuy);
        case MSG_ITEM_OPERATION:
            return handle(&Statistics::doItemOperation);
        case MSG_PVP_INFO:
            return handle(&Statistics::doPVPInfo);
        default:
            return;
    }
}

void Statistics::report(const std::string& event, const Parameters& parameters) {
    mDataEye->onEvent(event, parameters);
    mTalkingData->onEvent(event, parameters);
}

void Statistics::reportStep(int key, const std::string& step, bool reached) {
    UserObj& user = *Singleton<UserObj>::Get();
    if (user.getOneLostPointData(key) == 1) return;
    user.updateLostPointData(key, reached, true);
    if (reached) report("Event_Lost_Point", {{"Step", step}});
}

// Levels

void Statistics::doCheckPointStart(const MessageCheckPointStart* message) {
    const std::string level = std::to_string(message->Level);
    mDataEye->levelsBegin("CheckPoint_" + level);
    mTalkingData->missionBegin("CheckPoint_" + level);
    reportStep(stepOfStart(message->Level), "Start Check Point " + level);
}

void Statistics::doCheckPointOver(const MessageCheckPointEnd* message) {
    const TableManager& tables = *Singleton<TableManager>::Get();
    const CheckPoint* const row = tables.getCheckPointByID(message->Level);
    if (!row) return engine::log("Statistics::onReceiveMassage, Check point data is null.");

    const std::string level = std::to_string(message->Level);
    const bool won = message->Result >= 1;
    if (won) {
        mDataEye->levelsComplete("CheckPoint_" + level);
        mTalkingData->missionBegin("CheckPoint_" + level);
    } else {
        mDataEye->levelsFail("CheckPoint_" + level, message->Reason);
        mTalkingData->missionFailed("CheckPoint_" + level, message->Reason);
    }

    const Parameters outcome = {{"Uid", mDataEye->getUID()}, {"Result", won ? "Success" : "Failure"}};
    Parameters parameters = outcome;
    const int possible = tables.getCheckPointStars(message->Level);
    const int stars = Singleton<BalanceControl>::Get()->getStarNum();
    parameters["Perfect"] = possible == 0 ? "Empty" : stars < possible ? "No" : "Yes";
    if (possible == 0) {
        parameters["StarCount"] = "Empty";
    } else if (won) {
        parameters["StarCount"] = std::to_string(stars);
    }
    report("Event_ChekcPoint_" + level, parameters);
    if (row->levelKind == 2) report("Event_Boss_" + level, outcome);
    reportStep(stepOfWin(message->Level), "Complete Check Point " + level, won);
}

// Other first steps

void Statistics::doGuideStepOver(const MessageGuideStepOver* message) {
    reportStep(STEP_GUIDE, "First Guide Over", message->Step == 0);
}

void Statistics::doOpenUI(const MessageOpenUI* message) {
    if (message->PageType == PAGE_SELECT_LEVEL) reportStep(STEP_LEVEL_MAP, "Enter SelectLevels");
}

void Statistics::doChannelLogin(const MessageChannelLogin* message) {
    reportStep(STEP_LOGIN, "Channel Login", message->Result >= 1);
}

// Diamonds, props, payments

void Statistics::doMoneyChange(const MessageMoneyChange* message) {
    if (message->getRecordData() <= 0) return;
    const std::string currency = message->getVCType() == 0 ? "Diamond" : "Default",
                      reason = message->getReason();
    const int change = message->getChangeCnt();
    if (message->getChangeOperation() == 2) {
        mDataEye->coinSetCoinNum(message->getCurrentCnt(), currency);
    } else if (message->getChangeOperation() == 1 && change < 1) {
        mDataEye->coinLost(reason, currency, -int64_t{change}, change);
    } else if (message->getChangeOperation() == 1) {
        mDataEye->coinGain(reason, currency, change, change);
        mTalkingData->virtualCurrencyReward(change, reason);
    }
}

void Statistics::doRMBBuy(const MessageShopPayComplent* message) {
    const auto products = Singleton<TableManager>::Get()->getShopList();
    const auto found = products.find(message->getProductId());
    if (found == products.end()) return;
    const std::string order = message->getOrderId();
    const std::string product = std::to_string(found->second->diamond) + " Diamond";
    const double price = found->second->price;
    mDataEye->virtualCurrencyPaymentSuccess(order, product, price, "CNY", payType());
    mTalkingData->virtualCurrencyChargeRequest(order, product, price, "CNY", found->second->diamond,
                                               payType());
    mTalkingData->virtualCurrencyChargeSuccess(order);
}

void Statistics::doItemOperation(const MessageItemOperation* message) {
    const std::string item = std::to_string(message->getItemId()), parameter = message->getParam();
    const std::string type = message->getItemType() == 0 ? "Default" : "";
    const int count = message->getItemCnt(), price = message->getVCCnt();
    switch (message->getOperationType()) {
        case 0:
            mDataEye->itemBuy(item, type, count, price, message->getVCType() == 0 ? "Diamond" : "",
                              parameter);
            mTalkingData->itemPurchase(item, count, price);
            return;
        case 1:
            return mDataEye->itemGet(item, type, count, parameter);
        case 2:
            mDataEye->itemConsume(item, type, count, parameter);
            mTalkingData->itemUse(item, count);
            return;
        default:
            return;
    }
}

void Statistics::doPVPInfo(const MessagePVPInfo* message) {
    static const std::string names[] = {"", "Event_PVP_Match_", "Event_PVP_Room_"};
    const int mode = message->getPVPMode();
    const std::string event =
        mode == 1 || mode == 2 ? names[mode] + std::to_string(message->getPVPType()) : "";
    if (message->getOperation() == 1) {
        mDataEye->onEventBegin(event);
        mTalkingData->onEvent(event + "_Begin");
    } else if (message->getOperation() == 2) {
        mDataEye->onEventEnd(event);
        mTalkingData->onEvent(event + "_End");
    }
}
