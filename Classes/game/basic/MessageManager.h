#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "game/basic/GameMessage.h"
#include "game/basic/MessageHandler.h"
#include "game/basic/eMessageType.h"

// The bus: parts of the game that must not know each other notify each other here. Posting never calls
// anybody; one pass per frame, after the battle's update, delivers what was posted before it, in that order.
// What is posted during the pass waits for the next frame.
class MessageManager {
public:
    MessageManager();

    void sendMessage(eMessageType id, const std::string& payload);
    void sendMessage(GameMessage* message);                          // takes it over
    GameMessage* createMessage(int id, const std::string& payload);  // the caller's; null: no such message

    // Handlers of one message are called in the order in which they subscribed, each once.
    void regisiterMessageHandler(unsigned id, MessageHandler* handler);
    void removeMessageHandler(unsigned id, MessageHandler* handler);
    void removeMessageHandler(MessageHandler* handler);  // from every message
    void removeMessageHandler(unsigned id);              // every handler of this one

    void update();

    bool registerFactory(int id, GameMessageFactory* factory);  // takes it over; the first one of an id stays
    void loadFactorys();

private:
    std::map<unsigned, std::vector<MessageHandler*>> mHandlers;
    std::vector<std::unique_ptr<GameMessage>> mQueue;
    std::map<int, std::unique_ptr<GameMessageFactory>> mFactorys;
};
