#include "Features.h"
#include "SaveData.pb.h"

// The player's record as the server keeps it for him.

using namespace pelko;

namespace {

// The record also brings the face and the name that he chose before this server was started.
void upload(Question& question) {
    Player& player = *question.player;
    player.record = question.message.syncplayerdata_req().playerdata();
    UserData data;
    if (data.ParsePartialFromString(player.record)) {
        player.icon = data.playericon();
        if (player.name.empty()) player.name = data.playername();
    }
    question.answer.mutable_syncplayerdata_resp()->set_ret(0);
}

void download(Question& question) {
    CSGetPlayerDataResp& answer = *question.answer.mutable_getplayerdata_resp();
    answer.set_ret(0);
    answer.set_playerdata(question.player->record);
}

// The client adopts what it is told here, so it hears its own numbers, and the name that others read.
void playerInfo(Question& question) {
    const CSSycPlayerInfoReq& request = question.message.sycplayerinfo_req();
    CSSycPlayerInfoResp& answer = *question.answer.mutable_sycplayerinfo_resp();
    answer.set_playertitle(question.player->title());
    answer.set_energy(request.energy());
    answer.set_diamond(request.diamond());
    answer.set_name(question.player->shownName());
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

void tutorialStep(Question& question) {
    question.answer.mutable_xinshourecode_resp();
}

constexpr Handler handlers[] = {
    {CMD_SYNCPLAYERDATA, upload}, {CMD_GETPLAYERDATA, download},      {CMD_SYCPLAYERINFO, playerInfo},
    {CMD_CHANGENAME, changeName}, {CMD_CHANGEPLAYERICON, changeIcon}, {CMD_XINSHOURECODE, tutorialStep},
};

}  // namespace

extern const Feature recordFeature;
const Feature recordFeature = {.handlers = handlers};
