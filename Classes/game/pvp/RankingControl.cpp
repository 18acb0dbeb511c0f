/*
 * Makes a list sorted by place out of a ranking reply, keeps it as the latest of its group and
 * hands it to the dialog if there is one. It takes two passes, since the player's own place must
 * be known before his neighbours can be marked.
 */
#include "game/pvp/RankingControl.h"

#include <cstdlib>

#include "ClientSvrMsg.pb.h"
#include "game/app/Singleton.h"
#include "game/basic/ui/FriendSystem.h"
#include "game/net/toCount.h"
#include "game/ui/dialogs/RankingDialog.h"
#include "game/user/UserObj.h"

// The server says which list it is: asked for the player's own league it answers with that one.
void RankingControl::doRankingRsp(const pelko::CSPvpRankingGetListResp& reply) {
    constexpr int reach = 10;
    const auto own = static_cast<uint32_t>(Singleton<UserObj>::Get()->getUin());
    List list;
    int ownPlace = 0;
    for (const pelko::CSPvpRankingPlayerInfo& info : reply.playerlist()) {
        PlayerData data;
        data.uin = info.id();
        data.order = toCount(info.order());
        data.name = FriendSystem::GetPlainName(info.name());
        data.score = toCount(info.score());
        data.winRate = info.winrate();
        data.isOnline = info.online();
        data.isSelf = info.id() == own;
        if (data.isSelf) ownPlace = data.order;
        // If two entries claim the same place, the first one stays.
        list.emplace(data.order, data);
    }
    for (auto& [place, data] : list) {
        // From place 15, those online at 5 to 25 are near. If the player isn't listed, ownPlace is
        // 0 and nobody is.
        data.isNear = ownPlace != 0 && !data.isSelf && data.isOnline && std::abs(place - ownPlace) <= reach;
    }

    const auto group = static_cast<eRankingGroupType>(reply.groundid());
    rankingLists[group] = list;
    if (dialog) dialog->updateRankingList(group, list, static_cast<int>(reply.errorcode()));
}
