#include "Features.h"

// The player's record as the server keeps it for him.

using namespace pelko;

namespace {

void upload(Question& question) {
    question.player->record = question.message.syncplayerdata_req().playerdata();
    question.answer.mutable_syncplayerdata_resp()->set_ret(0);
}

void download(Question& question) {
    CSGetPlayerDataResp& answer = *question.answer.mutable_getplayerdata_resp();
    answer.set_ret(0);
    answer.set_playerdata(question.player->record);
}

// The client adopts what it is told here, so it hears its own numbers, and a name only if he has given one.
void playerInfo(Question& question) {
    const CSSycPlayerInfoReq& request = question.message.sycplayerinfo_req();
    CSSycPlayerInfoResp& answer = *question.answer.mutable_sycplayerinfo_resp();
    answer.set_playertitle(0);
    answer.set_energy(request.energy());
    answer.set_diamond(request.diamond());
    if (!question.player->name.empty()) answer.set_name(question.player->name);
}

void changeName(Question& question) {
    question.player->name = question.message.changename_req().name();
    question.answer.mutable_changename_resp()->set_ret(0);
}

void changeIcon(Question& question) {
    CSChangePlayerIconResp& answer = *question.answer.mutable_changeplayericon_resp();
    answer.set_ret(0);
    answer.set_iconid(question.player->icon = question.message.changeplayericon_req().iconid());
}

constexpr Handler handlers[] = {
    {CMD_SYNCPLAYERDATA, upload}, {CMD_GETPLAYERDATA, download},      {CMD_SYCPLAYERINFO, playerInfo},
    {CMD_CHANGENAME, changeName}, {CMD_CHANGEPLAYERICON, changeIcon},
};

}  // namespace

extern const Feature recordFeature;
const Feature recordFeature = {.handlers = handlers};
