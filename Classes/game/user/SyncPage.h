#pragma once

#include "engine/ui/Text.h"
#include "game/basic/MessageHandler.h"
#include "game/basic/ui/GameScene.h"

// Between the start and the hub, for a player who is logged in: fetches the server's copy of his save record.
// When it doesn't come, he can ask again or play with what is on the device.
class SyncPage : public GameScene, public MessageHandler {
public:
    static engine::Ptr<SyncPage> create() { return engine::make<SyncPage>(); }
    bool init() override;
    bool loadAsync(const std::function<void()>& loaded) override;
    void onReceiveMassage(GameMessage* message) override;

private:
    void doSyncSaveData();   // asks for the record
    void onCanelSaveData();  // goes on without it
    void gotoMainPage();
    bool isLeft() const;  // for another page
    void show(engine::Node* dialog, int text);
    void playLoadingAnimation(bool play);
    void bind(engine::Node* dialog, const char* button, void (SyncPage::*action)());

    engine::Node *mGetting = nullptr, *mFailed = nullptr;  // the buttons of the two boxes
    engine::Text* mTips = nullptr;
    engine::Node* mSpinner = nullptr;
};
