/*
 * Unsubscribes a handler from every message as it is destroyed.
 */
#include "game/basic/MessageHandler.h"

#include "game/app/Singleton.h"
#include "game/basic/MessageManager.h"

MessageHandler::~MessageHandler() {
    Singleton<MessageManager>::Get()->removeMessageHandler(this);
}
