#pragma once

class GameMessage;

// A subscriber of the bus. Leaves it by itself when it is destroyed.
class MessageHandler {
public:
    virtual ~MessageHandler();
    virtual void onReceiveMassage(GameMessage* message) = 0;  // the message lives only during the call
};
