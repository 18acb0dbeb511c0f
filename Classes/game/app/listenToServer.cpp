/*
 * Creates the controls by asking Singleton for each one and drops the returned pointers, since
 * only the side effect of the call matters here.
 */
#include "game/app/listenToServer.h"

#include "game/act/ActControl.h"
#include "game/act/ActivationControl.h"
#include "game/act/PowerGiftControl.h"
#include "game/app/Singleton.h"
#include "game/meta/AchieveControl.h"
#include "game/meta/NoticeControl.h"
#include "game/pvp/PvpControl.h"
#include "game/pvp/PvpRoomControl.h"
#include "game/pvp/RankingControl.h"
#include "game/pvp/WinnerControl.h"
#include "game/social/ChattingControl.h"
#include "game/social/FriendControl.h"

namespace {

// The fold over the comma operator calls Get for the types from left to right.
template <class... Controls>
void make() {
    (Singleton<Controls>::Get(), ...);
}

}  // namespace

void listenToServer() {
    make<AchieveControl, ActControl, ActivationControl, ChattingControl, FriendControl, NoticeControl,
         PowerGiftControl, PvpControl, PvpRoomControl, RankingControl, WinnerControl>();
}
