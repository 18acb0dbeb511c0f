/*
 * Lists the stored mails, opens a tapped one in place and pays out its attachments once the server
 * has answered the deletion. Rows and store are tied by tag: a row's tag is its mail's id, and
 * updateUI keeps the rows as long as they match the beginning of the store, appending only the
 * mails behind them. A tap closes the open row before it opens another. A claim waits in mClaim
 * from onGetClickCallBack until delCell, which credits the things and builds the list anew.
 */
#include "game/act/ActMail.h"

#include <algorithm>

#include "MailData.pb.h"
#include "engine/ui/Find.h"
#include "engine/ui/Layouts.h"
#include "game/act/ActControl.h"
#include "game/app/FormatText.h"
#include "game/basic/SoundManager.h"
#include "game/basic/postMessage.h"
#include "game/table/TableManager.h"
#include "game/table/eItem.h"
#include "game/ui/dialogs/GiftAwardDialog.h"
#include "game/user/CVTime.h"
#include "game/user/MailData.h"
#include "game/user/UserObj.h"
#include "game/user/changeDiamonds.h"

using engine::find;
using engine::findBelow;

namespace {

constexpr engine::Size closedSize = {960, 122};
constexpr int textNoMail = 703;
constexpr int awardsShown = 4;
constexpr float previewGap = 5;

MailData& store() {
    return *Singleton<MailData>::Get();
}

std::string dateOf(const pelko::DataMailInfo& mail) {
    const CVTime sent(mail.sendtime());
    return formatText("%d-%02d-%02d", sent.GetYear(), sent.GetMonth(), sent.GetDay());
}

void setText(const engine::Node* parent, const char* name, const std::string& text) {
    if (auto* const label = findBelow<engine::Text>(parent, name)) label->setText(text);
}

void showPart(const engine::Node* parent, const char* name, bool visible) {
    if (auto* const part = find<engine::Node>(parent, name)) part->setVisible(visible);
}

// As many whole characters as a line holds, and dots behind them.
void showPreview(const engine::Node* cell, std::string text) {
    auto* const line = findBelow<engine::Text>(cell, "Text_1_0");
    auto* const dots = findBelow<engine::Text>(cell, "Text_1_0_1");
    if (!line || !dots) return;
    std::replace(text.begin(), text.end(), '\n', ' ');
    const float room = line->parent()->size().width;
    // Length in bytes of the longest beginning that fits the line; it stays 0 if not even the
    // first character does.
    size_t fitting = 0;
    for (size_t end = 1; end <= text.size(); ++end) {
        // A byte of the form 10xxxxxx continues a UTF-8 character, so a cut before it would split
        // one. With a three-byte character in front, ends 1 and 2 are skipped and 3 is measured.
        // At end == size() the index reads the string's closing zero, so the whole text gets its
        // turn too.
        if ((text[end] & 0xc0) == 0x80) continue;  // inside a character
        line->setText(text.substr(0, end));
        if (line->size().width > room) break;
        fitting = end;
    }
    // The loop may have left a beginning in the label that is too long, so the fitting one is set
    // again before its width is read.
    line->setText(text.substr(0, fitting));
    // Line and dots may hang from different parents, so the end of the line is taken through world
    // coordinates into the parent of the dots.
    const engine::Vec2 end = dots->parent()->fromWorld(line->toWorld({line->size().width, 0}));
    dots->setX(end.x + previewGap);
    dots->setText("...");
}

// A long text makes the mail higher: its paper grows upwards, and what hangs from the top moves along.
void makeRoom(engine::Widget& mail, float textHeight) {
    constexpr float margins = 24;
    auto* const paper = find<engine::Picture>(&mail, "mPaper");
    // What the paper lacks for the text and its margins. A text of 200 on a paper of 150 gives 200
    // + 24 - 150 = 74. The paper is then 224 high, so the same text gives 0 when the mail is
    // opened again, and nothing grows twice.
    const float missing = paper ? textHeight + margins - paper->size().height : 0;
    if (missing <= 0) return;
    // The scroll view grows by the same amount as its paper, because openItem takes the row's
    // height from it.
    for (engine::Widget* const part : {static_cast<engine::Widget*>(paper), &mail}) {
        part->setSize({part->size().width, part->size().height + missing});
    }
    for (const char* name : {"Text_1_1", "Text_1_0_0_0", "Text_1_0_1"}) {
        if (auto* const text = find<engine::Text>(&mail, name)) text->setY(text->position().y + missing);
    }
}

}  // namespace

bool ActMail::init() {
    const auto root = engine::loadLayout("ui/MailNode.csb");
    mList = find<engine::ListView>(root, "ListView_1");
    mEmpty = find<engine::Text>(root, "Text_1");
    if (!mList || !mEmpty) return false;
    add(root);
    mEmpty->setFontSize(32);
    mList->setSwallowing(false);
    return true;
}

// ---- The list

// The store drops old mails by itself; then the rows are others than before.
bool ActMail::isListOfStore() const {
    const int rows = mList->itemCount();
    // Checked first so that the positions below stay inside the store. Fewer rows than mails is
    // still a match: updateUI appends the rest.
    if (rows > store().getMailSize()) return false;
    int position = 0;
    for (const engine::Ptr<engine::Node>& row : mList->container()->childrenInOrder()) {
        if (row->tag() != static_cast<int>(store().getMailInfo(position++).id())) return false;
    }
    return true;
}

void ActMail::clearList() {
    mList->removeAll();
    // A plain pointer to a row that has just been removed; closeItem would otherwise work on it at
    // the next tap.
    mOpenCell = nullptr;
}

// Mails that are shown already keep their rows.
void ActMail::updateUI() {
    if (!isListOfStore()) clearList();
    const int mails = store().getMailSize();
    Singleton<ActControl>::Get()->setActCanGetByType(ACT_MAIL, mails > 0);
    store().setNewMail(mails > 0);
    mEmpty->setVisible(mails == 0);
    mEmpty->setText(Singleton<TableManager>::Get()->getText(textNoMail));
    if (mails == 0) return;

    // Position of the mail whose claim is waiting, if its row is added in this run; otherwise it
    // stays 0.
    int claimed = 0;
    // Starts behind the rows that were kept, so after clearList it runs over the whole store.
    for (int i = mList->itemCount(); i < mails; ++i) {
        const engine::Ptr<engine::Button> cell = createCell(i);
        if (!cell) return;
        mList->append(cell);
        if (mClaim && mClaim->mailId == cell->tag()) claimed = i;
    }
    // mails can't be 0 here because of the return above. With 10 mails and the claimed one at
    // position 4 this is 5 * 100 / 10 = 50 percent.
    mList->jumpToPercentVertical(static_cast<float>((claimed + 1) * 100 / mails));
}

engine::Ptr<engine::Button> ActMail::createCell(int position) {
    const pelko::DataMailInfo& mail = store().getMailInfo(position);
    const auto layout = engine::loadLayout("ui/MailCell.csb");
    const engine::Ptr<engine::Button> cell = find<engine::Button>(layout, "Button_2");
    if (!cell) return nullptr;
    // The row leaves the layout it was loaded with; the Ptr in cell keeps it until the list takes
    // it.
    cell->removeFromParent(false);
    // The mail's id as tag is what isListOfStore, updateOpenCell and onGetClickCallBack rely on to
    // get from a row to its mail.
    cell->setTag(static_cast<int>(mail.id()));
    cell->onClick([this](engine::Widget* sender) { onItemClickCallBack(sender); });
    if (const auto* const summary = find<engine::Node>(cell, "Panel_des")) {
        setText(summary, "Text_1", mail.title());
        setText(summary, "Text_1_0_0", dateOf(mail));
        showPreview(summary, mail.content());
    }
    if (auto* const claim = findBelow<engine::Button>(cell, "Button_7")) {
        claim->onClick([this](engine::Widget* sender) { onGetClickCallBack(sender); });
    }
    return cell;
}

// ---- The open mail

void ActMail::onItemClickCallBack(engine::Widget* sender) {
    Singleton<SoundManager>::Get()->playMusicEffect(EFFECT_CLICK, false);
    // Closing and opening change the heights of rows, so the list is laid out after both, and only
    // then can bringIntoView read where the row is. At the first tap there is no open row, which
    // closeItem accepts.
    closeItem(mOpenCell);
    openItem(dynamic_cast<engine::Button*>(sender));
    mList->layOut();
    bringIntoView(sender);
}

// An opened mail is as high as the list: its upper edge comes to the top.
void ActMail::bringIntoView(const engine::Node* cell) {
    // The distance the list can scroll. If furthest().y is -600, the container 1000 high and the
    // row's top at 700, then 300 lies above the row and the list goes to 300 * 100 / 600 = 50
    // percent. With no distance to scroll the division is left out.
    const float room = -mList->furthest().y;
    const float above = mList->container()->size().height - cell->boundingBox().top();
    if (room > 0) mList->jumpToPercentVertical(above * 100 / room);
}

void ActMail::closeItem(engine::Button* cell) {
    if (!cell) return;
    cell->setSize(closedSize);
    cell->setTouchable(true);
    showPart(cell, "Panel_des", true);
    showPart(cell, "ScrollView_1", false);
}

void ActMail::openItem(engine::Button* cell) {
    if (!cell) return;
    // An open row takes no taps, so a second tap doesn't open it again; closeItem makes it
    // touchable once more.
    cell->setTouchable(false);
    // Noted before the scroll view is looked up, so the next tap restores this row even if it has
    // no such view.
    mOpenCell = cell;
    showPart(cell, "Panel_des", false);
    auto* const mail = find<engine::Widget>(cell, "ScrollView_1");
    if (!mail) return;
    mail->setVisible(true);
    // Must run before the row's size is set, since a long text makes the scroll view higher in
    // here.
    updateOpenCell(mail);
    cell->setSize(mail->size());
}

void ActMail::updateOpenCell(engine::Widget* scroll) {
    // The scroll view has to hang directly from its row, whose tag is the mail's id. A mail that
    // has left the store meanwhile changes nothing.
    const pelko::DataMailInfo* const mail =
        scroll ? store().getMailInfoById(scroll->parent()->tag()) : nullptr;
    if (!mail) return;
    setText(scroll, "Text_1_1", mail->title());
    setText(scroll, "Text_1_0_0_0", dateOf(*mail));
    if (auto* const content = find<engine::Text>(scroll, "Text_1_0_1")) {
        content->setText(mail->content());
        makeRoom(*scroll, content->size().height);
    }

    const std::map<int, int> awards = MailData::getAward(mail->plugin());
    auto award = awards.begin();
    // Awards come in ascending order of their item ids. A slot that the layout lacks uses up no
    // award, and a slot without an award is hidden. Awards beyond the fourth aren't shown, but a
    // claim still covers them.
    for (int k = 1; k <= awardsShown; ++k) {
        auto* const slot = find<engine::Node>(scroll, formatText("ProjectNode_%d", k));
        if (!slot) continue;
        slot->setVisible(award != awards.end());
        if (award == awards.end()) continue;
        if (auto* icon = find<engine::Picture>(slot, "Image_2"))
            icon->setPicture(getIconByType(award->first));
        setText(slot, "Text_1", std::to_string(award->second));
        ++award;
    }
}

std::string ActMail::getIconByType(int itemId) const {
    return GiftAwardDialog::iconOf(itemId);
}

// ---- Claiming

// The answer may come when another mail is open, so what this one holds is kept here.
void ActMail::onGetClickCallBack(engine::Widget* sender) {
    Singleton<SoundManager>::Get()->playMusicEffect(EFFECT_CLICK, false);
    const int id = sender->parent()->parent()->parent()->tag();  // button, scrolled content, view, cell
    const pelko::DataMailInfo* const mail = store().getMailInfoById(id);
    if (!Singleton<ActControl>::Get()->sendDelMail({id})) return;  // the next answer is another mail's
    // If the mail is no longer in the store the claim holds no things, and its answer credits
    // none.
    mClaim = {id, mail ? MailData::getAward(mail->plugin()) : std::map<int, int>()};
}

// A code that isn't 0 withholds the thing at its place, in ascending order of their ids. The mail goes
// whatever the codes say, but not before the player has its things.
void ActMail::delCell(const std::vector<int>& codes) {
    // Without a waiting claim nothing is credited, but the list is still built anew.
    if (mClaim) {
        std::map<int, int> granted;
        size_t place = 0;
        for (const auto& thing : mClaim->things) {
            // A missing code counts as 0. With things 3, 7 and 9 and the codes 0 and 5, things 3
            // and 9 are granted and 7 is withheld.
            if (place >= codes.size() || codes[place] == 0) granted.insert(thing);
            ++place;
        }
        // The order matters: the id is read before the claim is reset, and removeCredited comes
        // only after the things have been added.
        Singleton<UserObj>::Get()->addCreditedMail(mClaim->mailId);
        mClaim.reset();
        addAward(granted);
        store().removeCredited();
        GiftAwardDialog::showDialogByAward(granted);
    }
    clearList();
    updateInfo();
}

void ActMail::addAward(const std::map<int, int>& award) {
    UserObj& player = *Singleton<UserObj>::Get();
    const UserObj::OneSave save(player);
    for (const auto& [itemId, count] : award) {
        // An id with a row in the property table is treated as a property, even if it equals one
        // of the special ids below. An id that matches no branch adds nothing.
        if (Singleton<TableManager>::Get()->getPropInfoById(itemId)) {
            player.addProp(itemId, count);
            postMessage(MSG_PROP_USER_DATA, itemId);
        } else if (itemId == ITEM_POWER) {
            player.addPvePower(count, false);
        } else if (itemId == ITEM_ENERGY) {
            player.addPvpPower(count, false);
        } else if (itemId == ITEM_DIAMONDS) {
            changeDiamonds(count, "ActMail:addAward");
        }
    }
}
