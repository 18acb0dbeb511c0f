/*
 * Polls the updater with two timers and turns its status into a bar, a percentage and a line of
 * text. The updater works on its own thread, so the view takes a copy of the status each time and
 * touches its widgets only from its own callbacks. When the update is done, updateDone waits for
 * that thread, then either restarts the game or moves the stage on to loading, whose progress the
 * same poll then shows.
 */
#include "game/update/UpdateView.h"

#include "engine/core/Log.h"
#include "engine/draw/Skeleton.h"
#include "engine/draw/Sprite.h"
#include "engine/draw/SpriteFrame.h"
#include "engine/ui/Find.h"
#include "engine/ui/Layouts.h"
#include "game/app/GameJniHelper.h"
#include "game/app/Singleton.h"
#include "game/basic/ResManager.h"
#include "game/update/JsonFile.h"
#include "game/update/UpdateMgrImp.h"

using engine::find;

namespace {

constexpr float fullWidth = 958;      // of the bar
// Raises the drawn width only; the text shows the true number.
constexpr float leastPercentage = 5;  // drawn: its round ends need the room

}  // namespace

engine::Ptr<UpdateView> UpdateView::create(const std::string& layout) {
    auto view = engine::make<UpdateView>();
    view->init(layout);
    return view;
}

void UpdateView::init(const std::string& layout) {
    // The result isn't needed: if the settings can't be parsed the texts stay empty and the bar
    // still works.
    loadTextInfo();
    engine::SpriteFrames::get().addSheet("update/update.plist");
    engine::Skeletons::get().add("update/fla_loading.png", "update/fla_loading.plist",
                                 "update/fla_loading.xml");
    const engine::Ptr<Node> root = engine::loadLayout(layout);
    if (root) add(root);  // without it the start goes on unseen
    const auto* back = find<engine::Sprite>(root, "loadingBack");
    // Any of these three may be missing from the layout, so the setters check them before use.
    mPercentText = find<engine::Text>(back, "loadingText");
    mBar = find<engine::Picture>(back, "loadingFontImg");
    mStatusText = find<engine::Text>(root, "statusText");
}

bool UpdateView::loadTextInfo() {
    const rapidjson::Document settings = JsonFile::read("update.json");
    if (settings.HasParseError()) return false;
    const rapidjson::Value& message = JsonFile::member(settings, "message");
    // Must keep the order of eText, which serves as the index: "fail" stands third because
    // TEXT_FAIL is 2.
    constexpr const char* keys[TEXT_COUNT] = {"check", "download", "fail", "extract", "success", "loadRes"};
    for (int id = 0; id < TEXT_COUNT; ++id) mTexts[id] = JsonFile::text(message, keys[id]);
    engine::log("[trace]load json file %s", "update.json");
    return true;
}

void UpdateView::onEnter() {
    Panel::onEnter();
    // Shows a value that was set before the view came on stage, when setPercentage could only
    // remember it.
    setPercentage(mPercentage);
    schedule("checkUpdate", 0.2f, [this](float) { checkUpdate(); });
    schedule("updateViewText", 0.3f, [this](float) { updateViewText(); });
}

// Takes 0 to 100. At 50 the bar is 479 wide; at 3 it is drawn as 5, so 47.9 wide, while the text
// says 3%.
void UpdateView::setPercentage(float percentage) {
    mPercentage = percentage;
    if (!isOnStage()) return;
    if (mBar) mBar->setWidth(std::max(percentage, leastPercentage) * fullWidth / 100);
    if (mPercentText) mPercentText->setText(std::to_string(static_cast<int>(percentage)) + "%");
}

void UpdateView::setNoticeWords(const std::string& words) {
    if (mStatusText) mStatusText->setText(words);
}

void UpdateView::updateViewText() {
    setPercentage(static_cast<float>(UpdateMgrImp::getInstance()->GetStatus().percent));
}

// Runs every 0.2 seconds and keeps no memory of the last stage: it sets the words anew each time,
// so a stage that passes between two polls is simply not shown.
void UpdateView::checkUpdate() {
    const UpdateMgr::Status status = UpdateMgrImp::getInstance()->GetStatus();
    const auto percent = static_cast<float>(status.percent);
    switch (status.stage) {
        case UpdateMgr::CHECKING:
            return setNoticeWords(mTexts[TEXT_CHECK]);
        case UpdateMgr::DOWNLOADING:
            engine::log("[trace]UpdateResScreen::checkUpdate, DOWNLOAD_RESOURCE. progress %d",
                        status.percent);
            setPercentage(percent);
            return setNoticeWords(mTexts[TEXT_DOWNLOAD]);
        case UpdateMgr::EXTRACTING:
            engine::log("[trace]UpdateResScreen::checkUpdate, EXTRACT_RESOURCE.");
            setPercentage(percent);
            return setNoticeWords(mTexts[TEXT_EXTRACT]);
        case UpdateMgr::DONE:
            return updateDone(status);
        case UpdateMgr::FAILED:
            // The number follows the text directly, so any space between them must come from the
            // settings. The stage isn't changed here, and the message stays.
            return setNoticeWords(mTexts[TEXT_FAIL] + std::to_string(status.errorCode));
        case UpdateMgr::LOADING:
            // The progress is a fraction: 0.25 shows as 25%.
            setPercentage(Singleton<ResManager>::Get()->getProgress() * 100);
            return setNoticeWords(mTexts[TEXT_LOAD_RES]);
    }
}

// Comes on the first poll that finds DONE. Changing the stage to LOADING keeps the next poll from
// coming here again; before a restart the stage stays DONE, so this may run more than once.
void UpdateView::updateDone(const UpdateMgr::Status& status) {
    if (status.errorCode != 0) {
        const bool isOffline = status.errorCode == UpdateMgr::LIST_NOT_FETCHED;  // nothing that went wrong
        engine::log("[%s]UpdateResScreen::checkUpdate, update done. error ret [%d], file [%s]",
                    isOffline ? "trace" : "warn", status.errorCode, status.file.c_str());
    }
    engine::log("[trace]UpdateResScreen::checkUpdate, update done. need restart ? %d", status.needRestart);
    setNoticeWords(mTexts[TEXT_SUCCESS]);
    setPercentage(100);
    if (status.pkgCount == 0) engine::log("[trace]UpdateResScreen::checkUpdate, nothing to update.");
    // Otherwise this timer would go on writing the update's percentage over that of the loading.
    unschedule("updateViewText");

    UpdateMgr& updater = *UpdateMgrImp::getInstance();
    std::thread* thread = updater.getUpdateThread();
    // The thread has to be finished before the loading reads the files it wrote. Joining twice
    // would throw, hence the question whether it is joinable.
    if (thread && thread->joinable()) thread->join();
    if (status.needRestart) return GameJniHelper::getInstance()->restartGame();  // until the app is gone
    // Set before the loading starts, so that the next poll already shows the loading's progress.
    updater.SetStage(UpdateMgr::LOADING);
    reloadAllCfg();
}

void UpdateView::reloadAllCfg() {
    Singleton<ResManager>::Get()->asyncLoadCsvData();
    Singleton<ResManager>::Get()->syncLoadData();
}
