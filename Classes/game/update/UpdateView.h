#pragma once

#include <array>
#include <string>

#include "engine/ui/Panel.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Text.h"
#include "game/update/UpdateMgr.h"

// What the update screen shows: a bar, its percentage and a line that says what is done. Also leads the start
// of the game on, from the update to the loading.
class UpdateView : public engine::Panel {
public:
    static engine::Ptr<UpdateView> create(const std::string& layout);
    using Panel::init;
    void init(const std::string& layout);

    void setPercentage(float percentage);
    void setNoticeWords(const std::string& words);

    void onEnter() override;

private:
    enum eText {
        TEXT_CHECK,
        TEXT_DOWNLOAD,
        TEXT_FAIL,
        TEXT_EXTRACT,
        TEXT_SUCCESS,
        TEXT_LOAD_RES,
        TEXT_COUNT
    };

    bool loadTextInfo();
    void checkUpdate();     // goes by the stage of the update
    void updateViewText();  // follows the percentage until the update is done
    void updateDone(const UpdateMgr::Status& status);
    void reloadAllCfg();

    engine::Picture* mBar = nullptr;
    engine::Text* mPercentText = nullptr;
    engine::Text* mStatusText = nullptr;
    std::array<std::string, TEXT_COUNT> mTexts;
    float mPercentage = 0;
};
