/*
 * Keeps one record of gifts and mail per player and answers the requests that read or change it.
 * The handlers look the record up by the asking player's uin, and the first lookup creates it,
 * welcome mail included. A day is used up when the stored day equals the world's today, so the
 * sign-in and the snack open again by themselves when the day changes. The table at the end ties
 * the commands to their handlers.
 */
#include "Gifts.h"

#include "Features.h"
#include "engine/core/Clock.h"

// Sign-in days, mail and the free snack.

using namespace pelko;

namespace {

constexpr uint32_t days = 7;
constexpr uint32_t firstGift = 4011;  // a newcomer's for the first day; the others follow
constexpr uint32_t snackHours = 2 * 3600;
constexpr uint32_t ok = 0, refused = 1;

Gifts& giftsFor(const Question& question) {
    return question.world.gifts[question.player->uin];
}

// ---- Sign-in

bool canSignIn(const Question& question) {
    const Gifts& gifts = giftsFor(question);
    return gifts.daysTaken < days && gifts.lastDay != question.world.today();
}

void signInDays(Question& question) {
    const uint32_t taken = giftsFor(question).daysTaken;
    CSSevenDaySignListResp& answer = *question.answer.mutable_sevendaysignlist_resp();
    // The number stays put when he signs in: with 2 days taken and today's still open it is 2 + 1
    // = 3, and right after signing it is 3 + 0.
    answer.set_nowday(taken + canSignIn(question));
    for (uint32_t day = 0; day < days; ++day) {
        CSSevenDayGetList& entry = *answer.add_getlist();
        entry.set_isget(day < taken);
        entry.set_isnewgift(true);
    }
}

void signIn(Question& question) {
    Gifts& gifts = giftsFor(question);
    const bool granted = canSignIn(question);
    // The gift depends on the days taken before this one, so it is worked out ahead of the
    // increment: 4011 + 0 on the first day, 4011 + 6 = 4017 on the seventh. A refusal sends 0.
    question.answer.mutable_sevendaysign_resp()->set_giftid(granted ? firstGift + gifts.daysTaken : 0);
    if (!granted) return;
    ++gifts.daysTaken;
    gifts.lastDay = question.world.today();
}

// ---- Mail

void newMail(Question& question) {
    const Gifts& gifts = giftsFor(question);
    const uint32_t known = question.message.getmail_req().getnum();
    CSGetMailResp& answer = *question.answer.mutable_getmail_resp();
    answer.set_newmail(known != gifts.mailNumber);
    answer.set_mailno(gifts.mailNumber);
    for (const CSMailInfo& mail : gifts.mails) {
        // Ids only grow, so whatever lies above the client's number is new to it; a client at 0
        // gets all that is still unclaimed.
        if (mail.id() > known) *answer.add_mailinfo() = mail;
    }
}

// A mail that is gone already was claimed, and the answer was lost: the player gets what it held now.
void claimMail(Question& question) {
    for (const uint32_t id : question.message.delmail_req().id()) {
        std::erase_if(giftsFor(question).mails, [id](const auto& mail) { return mail.id() == id; });
        question.answer.mutable_delmail_resp()->add_ret(ok);
    }
}

// ---- The snack

void snackTimes(Question& question) {
    CSGetPowerEnergyActivityResp& answer = *question.answer.mutable_getpowerenergyactivity_resp();
    answer.set_id(1);
    answer.set_isopen(1);
    answer.set_status(giftsFor(question).snackDay != question.world.today());
    answer.set_starttime(0);
    answer.set_endtime(snackHours);
}

void takeSnack(Question& question) {
    CSReceivePowerEnergyResp& answer = *question.answer.mutable_receivepowerenergy_resp();
    const uint64_t today = question.world.today();
    // The exchange may run on a refusal too, since it then writes the day that is already there.
    answer.set_ret(std::exchange(giftsFor(question).snackDay, today) != today ? ok : refused);
    answer.set_type(question.message.receivepowerenergy_req().type());
}

constexpr Handler handlers[] = {
    {CMD_SEVENDAYSIGNLIST, signInDays},
    {CMD_SEVENDAYSIGN, signIn},
    {CMD_GETMAIL, newMail},
    {CMD_DELMAIL, claimMail},
    {CMD_GETPOWERENERGYACTIVITY, snackTimes},
    {CMD_RECEIVEPOWERENERGY, takeSnack},
};

}  // namespace

Gifts::Gifts() {
    addMail("Welcome, cook!", "The kitchens are open. Take this basket for the way.", "{10001:2,20001:30}");
}

void Gifts::addMail(const std::string& title, const std::string& content, const std::string& attachment) {
    constexpr uint64_t storedFor = 30 * secondsOfDay;
    const auto sent = uint64_t(engine::Clock::now());
    CSMailInfo& mail = mails.emplace_back();
    mail.set_id(++mailNumber);
    mail.set_title(title);
    mail.set_content(content);
    mail.set_plugin(attachment);
    mail.set_sendtime(uint32_t(sent));
    mail.set_outdate(uint32_t(sent + storedFor));
}

// A const at namespace scope is private to its file unless it is declared extern first.
extern const Feature giftsFeature;
const Feature giftsFeature = {.handlers = handlers};
