#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "game/pvp/RankingProxy.h"

class RankingDialog;
namespace pelko {
class CSPvpRankingGetListResp;
}

// A ranking list. 0 to 4 are the leagues, where 0 asks for the player's own. What lies above is named by the
// tabs of the dialog's layout.
enum eRankingGroupType : int { RANKING_OWN_LEAGUE = 0, RANKING_LAST_LEAGUE = 4 };

// The ranking lists as they came last.
class RankingControl {
public:
    struct PlayerData {
        uint64_t uin = 0;
        int order = 0;  // place, from 1
        std::string name;
        int score = 0;
        float winRate = 0;  // percent
        bool isOnline = false;
        bool isNear = false;  // online, and not more than ten places away from the player
        bool isSelf = false;
    };
    using List = std::map<int, PlayerData>;  // by place

    RankingProxy* getProxy() { return &proxy; }
    void setDialog(RankingDialog* shown) { dialog = shown; }
    void doRankingRsp(const pelko::CSPvpRankingGetListResp& reply);

private:
    RankingProxy proxy;
    RankingDialog* dialog = nullptr;  // null until it is made
    std::map<eRankingGroupType, List> rankingLists;
};
