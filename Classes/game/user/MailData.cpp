/*
 * Holds the mails as one protobuf message and writes it whole to its file. Loading tries the file,
 * then what StoreFile can recover, and starts empty if both fail; after that, credited and expired
 * mails are dropped. Deliveries and deletions change the message in memory first and save once at
 * the end, so the server's number and the mails that belong to it reach the file together.
 */
#include "game/user/MailData.h"

#include <algorithm>
#include <cstdint>
#include <cstdlib>

#include "ClientSvrMsg.pb.h"
#include "MailData.pb.h"
#include "game/act/ActControl.h"
#include "game/app/Singleton.h"
#include "game/app/splitStr.h"
#include "game/login/LoginProxy.h"
#include "game/net/MessageIo.h"
#include "game/user/StoreFile.h"
#include "game/user/UserObj.h"

namespace {

const std::string fileName = "maildata.db";
constexpr int mostMails = 150;

// A template because the mail of the server's reply and the stored one are different message
// types, which have to be copied field by field.
template <class Mail>
void addMail(pelko::DataMail& record, const Mail& from) {
    pelko::DataMailInfo& mail = *record.mutable_mailinfovec()->add_mailinfo();
    mail.set_id(from.id());
    mail.set_title(from.title());
    mail.set_content(from.content());
    mail.set_plugin(from.plugin());
    mail.set_sendtime(from.sendtime());
    mail.set_outdate(from.outdate());
}

}  // namespace

MailData::MailData() : record(std::make_unique<pelko::DataMail>()) {
    initMail();
}

MailData::~MailData() = default;

void MailData::initMail() {
    // The order matters: the other steps work on the loaded record and save it, so running them
    // earlier would overwrite the file.
    loadMailData(fileName);
    loadDataByPb();
    removeCredited();
    removeOldMail();
}

void MailData::loadMailData(const std::string& name) {
    const std::string file = StoreFile::read(name);
    if (readRecord(file)) return;
    // The damaged text is put aside before anything is written under this name again. An empty one
    // has nothing to keep.
    if (!file.empty()) StoreFile::keepDamaged(name, file);
    if (StoreFile::recover(name) && readRecord(StoreFile::read(name))) return;
    initMailData();
}

// Changes the memory only; the caller saves. The question at the start avoids creating an empty
// list, which the mutable call would do.
template <class Condition>
void MailData::removeMails(Condition condition) {
    if (!record->has_mailinfovec()) return;
    auto& mails = *record->mutable_mailinfovec()->mutable_mailinfo();
    mails.erase(std::remove_if(mails.begin(), mails.end(), condition), mails.end());
}

// Whole or not at all: the server sends only what comes after the number in the record, so a mail that the
// file has lost would never come again.
bool MailData::readRecord(const std::string& file) {
    std::string bytes;
    // The partial parse accepts a record that lacks required fields, so IsInitialized has to
    // refuse it. After a failure the record may be half filled; loadMailData then parses again or
    // clears it.
    return StoreFile::unpack(file, bytes) && record->ParsePartialFromString(bytes) && record->IsInitialized();
}

void MailData::initMailData() {
    record->Clear();
    record->set_newmail(false);
    record->set_mailno(0);
}

void MailData::loadDataByPb() {
    // Sets the flag to the value it has already; what counts is the saving, which puts even a
    // record that started empty into the file.
    setNewMail(record->newmail());
}

void MailData::removeOldMail() {
    // Not by the device's clock, which may be wrong: the server sends no mail twice.
    const uint64_t now = Singleton<LoginProxy>::Get()->getServerTime();
    // Collected first and deleted afterwards, since deleting would disturb the loop over the same
    // list.
    std::vector<int> expired;
    for (const auto& mail : record->mailinfovec().mailinfo()) {
        // A mail still counts in the very second of its outdate. With a server time of 0 none
        // expires.
        if (mail.outdate() < now) expired.push_back(static_cast<int>(mail.id()));
    }
    if (expired.empty()) return;
    delMail(expired);
    ActControl& activities = *Singleton<ActControl>::Get();
    activities.showIfOpen(ACT_MAIL);
    activities.sendGetMail(static_cast<int>(getMailNo()));  // the answer tells whether any wait
}

void MailData::removeCredited() {
    UserObj& player = *Singleton<UserObj>::Get();
    const std::vector<int> ids = player.getCreditedMails();
    // The player's list is cleared only after the file without these mails is written. If that
    // fails the ids remain, and the next initMail tries again.
    if (!ids.empty() && delMail(ids)) player.clearCreditedMails();
}

bool MailData::saveToFile() {
    std::string bytes;
    return MessageIo::write(*record, bytes) && StoreFile::write(fileName, StoreFile::pack(bytes));
}

void MailData::addNewMail(const pelko::CSGetMailResp& reply) {
    // Stored with the mails in the one save at the end. Saved before them, it would make the
    // server skip mails that the file doesn't have yet.
    record->set_mailno(reply.mailno());
    auto& mails = *record->mutable_mailinfovec()->mutable_mailinfo();
    for (const auto& arrived : reply.mailinfo()) {
        // Asked before adding, so the list can reach 151; the next mail then pushes out the first,
        // and any other with the same id.
        if (mails.size() > mostMails) {
            // The id is copied into the condition, because the removal moves the elements about
            // while it runs.
            removeMails([oldest = mails.Get(0).id()](const auto& mail) { return mail.id() == oldest; });
        }
        addMail(*record, arrived);
    }
    saveToFile();
}

bool MailData::delMail(const std::vector<int>& ids) {
    removeMails([&ids](const auto& mail) {
        return std::find(ids.begin(), ids.end(), static_cast<int>(mail.id())) != ids.end();
    });
    // The mails are gone from memory even when this returns false; they would be back after the
    // next loading.
    return saveToFile();
}

bool MailData::isNewMail() const {
    return record->newmail();
}

void MailData::setNewMail(bool isNew) {
    record->set_newmail(isNew);
    saveToFile();
}

int MailData::getMailSize() const {
    return record->mailinfovec().mailinfo_size();
}
unsigned MailData::getMailNo() const {
    return record->mailno();
}
const pelko::DataMailInfo& MailData::getMailInfo(int index) const {
    return record->mailinfovec().mailinfo(index);
}

// Searches from the end, so the newest delivery wins among equal ids. The pointer leads into the
// record and must not be kept across a deletion or a reload.
pelko::DataMailInfo* MailData::getMailInfoById(int id) {
    auto& mails = *record->mutable_mailinfovec()->mutable_mailinfo();
    const auto found = std::find_if(mails.rbegin(), mails.rend(), [id](const auto& mail) {
        return mail.id() == static_cast<uint32_t>(id);
    });
    return found == mails.rend() ? nullptr : &*found;
}

std::map<int, int> MailData::getAward(const std::string& attachment) {
    std::map<int, int> award;
    const size_t open = attachment.find('{');
    if (open == std::string::npos) return award;
    const size_t begin = open + 1;
    // Without a closing brace the search gives npos, and substr then simply takes the rest of the
    // text. Just the first group in braces is read.
    const std::string list = attachment.substr(begin, attachment.find_first_of("{}", begin) - begin);
    for (const std::string& entry : splitStr(list, ",")) {
        const std::vector<std::string> parts = splitStr(entry, ":");
        const int id = std::atoi(parts[0].c_str());
        // "{1001:2,20001}" gives 2 of 1001 and 1 of 20001, as a missing count means one. Text that
        // is no number becomes id 0 and is skipped; of an id named twice, emplace keeps the first
        // count.
        if (id > 0) award.emplace(id, parts.size() > 1 ? std::atoi(parts[1].c_str()) : 1);
    }
    return award;
}
