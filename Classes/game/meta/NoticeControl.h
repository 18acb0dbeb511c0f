#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/net/Http.h"
#include "engine/stage/Node.h"
#include "engine/ui/Widget.h"
#include "game/meta/NoticeInfo.h"
#include "game/meta/NoticeProxy.h"

class NoticeTips;

// Announcements: on a board when the player comes to the hub, and as a line that runs over every page. Those
// of the board come from a file that is fetched at each start; both kinds also come from the server.
class NoticeControl : public engine::Node {
public:
    using NoticeList = std::vector<engine::Ptr<NoticeInfo>>;
    using Callback = std::function<void(const engine::HttpAnswer& answer)>;

    NoticeControl();
    ~NoticeControl() override;

    // The board's file
    void requestNotice();  // launch: fetches it
    void request(const std::string& url, const std::string& tag, void* userData, Callback callback = nullptr);
    void onRequestSuccess(const engine::HttpAnswer& answer);
    void addLocalNotice();

    void addNotice(int type, const engine::Ptr<NoticeInfo>& notice);  // 1: a running line, else for the board
    bool showNotice(bool force);  // force: also one that was seen; false: nothing to show
    void showNoticeTip();         // starts the running line
    void onCallBack(engine::Widget* button);

    virtual bool getNewNotice() const { return mNewNotice; }  // the board has something unseen
    virtual void setNewNotice(bool isNew) { mNewNotice = isNew; }
    virtual NoticeList& getNoticeArray() { return mBoard; }      // the newest first
    virtual NoticeList& getNoticeLampArray() { return mLines; }  // the first one is running
    virtual NoticeList& getNoticeLampGap() { return mRepeats; }  // lines that have showings to come

private:
    bool addLine(const engine::Ptr<NoticeInfo>& notice);  // true: an urgent one, before others that wait
    void updateNotice(float seconds);

    NoticeProxy mProxy;
    engine::Ptr<NoticeTips> mTips;
    bool mNewNotice = true;
    NoticeList mBoard, mLines, mRepeats;
};
