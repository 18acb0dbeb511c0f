#pragma once

#include <map>
#include <optional>
#include <string>

#include "engine/ui/ListView.h"
#include "engine/ui/Widgets.h"
#include "game/act/ActLayout.h"

// The mails that are stored on the device. A tap opens one in place; claiming it deletes it on the server,
// and the answer gives the player what was attached.
class ActMail : public ActLayout {
public:
    static engine::Ptr<ActMail> create() { return engine::make<ActMail>(); }
    bool init() override;
    void updateInfo() override { updateUI(); }
    void delCell(const std::vector<int>& codes) override;

    void updateUI();
    void onItemClickCallBack(engine::Widget* sender);
    void onGetClickCallBack(engine::Widget* sender);
    void closeItem(engine::Button* cell);
    void openItem(engine::Button* cell);
    void updateOpenCell(engine::Widget* scroll);
    std::string getIconByType(int itemId) const;

private:
    struct Claim {
        int mailId;
        std::map<int, int> things;  // item ids and counts
    };

    bool isListOfStore() const;
    void clearList();
    void bringIntoView(const engine::Node* cell);
    engine::Ptr<engine::Button> createCell(int position);
    void addAward(const std::map<int, int>& award);

    engine::ListView* mList = nullptr;
    engine::Text* mEmpty = nullptr;
    engine::Button* mOpenCell = nullptr;
    std::optional<Claim> mClaim;  // waits for its answer
};
