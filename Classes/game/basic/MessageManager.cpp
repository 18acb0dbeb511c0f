/*
 * Turns ids and payload texts into message objects, queues them and hands them to the handlers
 * subscribed to their ids. The constructor fills the factory table, so messages can be created by
 * id from the start. A text passes through createMessage, the factory of its id and the message's
 * own formatMessage, while ready objects enter the queue directly. update takes the whole queue,
 * looks up the handlers of each message and deletes the messages when the pass ends.
 */
#include "game/basic/MessageManager.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "game/basic/BattleMessages.h"
#include "game/basic/ScreenMessages.h"

namespace {

// Enters one factory for each listed class under the class's own type, so id and class cannot get
// out of step.
template <class... Messages>
void enterFactories(MessageManager& bus) {
    (bus.registerFactory(Messages::type, new MessageFactory<Messages>), ...);
}

}  // namespace

MessageManager::MessageManager() {
    loadFactorys();
}

void MessageManager::sendMessage(eMessageType id, const std::string& payload) {
    // An id without a factory yields null, which the other overload drops, so nothing is queued.
    sendMessage(createMessage(id, payload));
}

void MessageManager::sendMessage(GameMessage* message) {
    if (message) mQueue.emplace_back(message);
}

GameMessage* MessageManager::createMessage(int id, const std::string& payload) {
    const auto factory = mFactorys.find(id);
    if (factory == mFactorys.end()) {
        engine::log("[error] MessageManager::createMessage factory:%d not registered.", id);
        return nullptr;
    }
    return factory->second->create(payload);
}

void MessageManager::regisiterMessageHandler(unsigned id, MessageHandler* handler) {
    if (!handler) return;
    // The entry made here stays in the map for good. Removing handlers only shortens its list, so
    // update can hold a reference to that list while handlers come and go.
    auto& handlers = mHandlers[id];
    if (std::find(handlers.begin(), handlers.end(), handler) == handlers.end()) handlers.push_back(handler);
}

void MessageManager::removeMessageHandler(unsigned id, MessageHandler* handler) {
    const auto handlers = mHandlers.find(id);
    if (handlers != mHandlers.end()) std::erase(handlers->second, handler);
}

void MessageManager::removeMessageHandler(MessageHandler* handler) {
    for (auto& [id, handlers] : mHandlers) std::erase(handlers, handler);
}

void MessageManager::removeMessageHandler(unsigned id) {
    const auto handlers = mHandlers.find(id);
    if (handlers != mHandlers.end()) handlers->second.clear();
}

void MessageManager::update() {
    // Emptying the member first lets handlers post during the loop without changing the vector
    // that is being walked.
    const auto messages = std::exchange(mQueue, {});
    for (const auto& message : messages) {
        const auto entry = mHandlers.find(message->getMessageType());
        if (entry == mHandlers.end()) continue;
        // Handlers come and go while they are called: new ones wait for the next message, and one that was
        // removed may be gone.
        const std::vector<MessageHandler*>& subscribed = entry->second;
        // Walks a copy but checks the live list. With A, B and C subscribed, if A removes B, then
        // B is skipped and C is still called.
        for (MessageHandler* handler : std::vector(subscribed)) {
            if (std::find(subscribed.begin(), subscribed.end(), handler) != subscribed.end()) {
                handler->onReceiveMassage(message.get());
            }
        }
    }
}

bool MessageManager::registerFactory(int id, GameMessageFactory* factory) {
    std::unique_ptr<GameMessageFactory> owned(factory);
    // When the id is taken, try_emplace leaves the pointer in owned, and the surplus factory is
    // deleted on return.
    mFactorys.try_emplace(id, std::move(owned));
    return true;
}

void MessageManager::loadFactorys() {
    enterFactories<MessageAttack, MessageMove, MessageTransform, MessageFight, MessageProduct, MessageUpgrade,
                   MessageBuildAttact, MessageBuildDestroy, MessageCheckStar, MessageRefreshStar, MessagePage,
                   MessageStarStatu, MessageCheckPointStart, MessageCheckPointEnd, MessagePowerChanged,
                   MessageEnergyChange, MessageGuideStepOver, MessageOpenUI, MessageBuildChange,
                   MessageBuildChangeOk, MessageAddTime, MessageFullPeopel, MessageFreeze, MessageCooking,
                   MessagePropUserData>(*this);
    enterFactories<
        MessageChannelLogin, MessageChannelLogout, MessageGuideData, MessageGuideTips, MessageGuidePause,
        MessageJungle, MessageMorale, MessageBuff, MessageReducePeople, MessageMoneyChange, MsgResModeScore,
        MessageClosePage, MessagePvpClose, MessagePvpDilogClose, MessageOpenStage, MessageEnableOption,
        MessageChangeName, MessageChangePlayerIcon, MessageSignalChange, MessageBuffShow, MessageMoraleShow,
        MessageMenuBtn, MessageRowDepart, MessageFormationOver, MessageAchieveGoto, MessageAchieveTip,
        MessageShopPayComplent, MessageShopBuyItem, MessageAfterBuyDiamond, MessageBattleTips,
        MessageDayMission, MessageBtnControl, MessageActivationTip, MessageChatMsg, MessageFriend,
        MessageBufferTips, MessageGameStart, MessageItemOperation, MessagePropUseAll, MessagePVPInfo,
        LittleTipsMessage, GetSaveDataMessage, RqstResultMessage>(*this);
}
