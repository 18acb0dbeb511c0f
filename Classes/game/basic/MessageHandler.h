#pragma once

class GameMessage;

// A subscriber of the bus. Unsubscribes before it is destroyed.
class MessageHandler {
public:
    virtual ~MessageHandler() = default;
    virtual void onReceiveMassage(GameMessage* message) = 0;  // the message lives only during the call
};
