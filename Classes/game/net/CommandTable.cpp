/*
 * Ties commands to the proxy that handles them, to a number and to two functions that pick the
 * request and the reply out of their envelopes. The generated getters return different message
 * classes, so templates wrap them and all rows can hold the same two kinds of function pointer.
 * The macros write these pairs, and commandTable gives the finished rows out as a read-only span.
 * Some commands have several rows and some have no messages, so a lookup must not expect exactly
 * one complete row for a command.
 */
#include "game/net/CommandTable.h"

#include "ClientSvrMsg.pb.h"

using namespace pelko;

namespace {

// The field is a pointer to a getter, fixed at compile time, so each getter yields a plain
// function that needs no state. The result refers to the message inside the envelope, seen as its
// base class: nothing is copied, and the reference must not outlive the envelope.
template <auto field>
const Command::Message& request(const C2ServerMsg& envelope) {
    return (envelope.*field)();
}

// The counterpart for what the server sends. An unset field still gives a message, since protobuf
// getters return the default instance then, so whether the field really came has to be asked of
// the envelope.
template <auto field>
const Command::Message& reply(const S2ClientMsg& envelope) {
    return (envelope.*field)();
}

// ANSWERED(login) pairs the getter login_req of C2ServerMsg with login_resp of S2ClientMsg. It
// fits only names that follow this pattern on both sides; the rows for CMD_GETACHIEVEMENT and
// CMD_GETPOWERENERGYACTIVITY don't, so they spell their getters out.
#define ANSWERED(name) request<&C2ServerMsg::name##_req>, reply<&S2ClientMsg::name##_resp>
// For what the server sends unasked, hence the null request. The getter's full name is given
// because its ending varies, as in notice_req and missionupdate_resp.
#define TOLD(name) nullptr, reply<&S2ClientMsg::name>

// A command can occur twice with different numbers: CMD_LOGIN_PUSH_503 has 23 for canenter_req and
// 24 for queue_req, and the same numbers return under CMD_LOGIN_PUSH_505 and CMD_LOGIN_PUSH_506.
// So it takes command and number together to tell rows apart. The reserved rows name no getters,
// and CMD_RESERVED_706 has no proxy either. As the table is constexpr, it is ready before
// constructors run, and a misspelt getter stops the build.
constexpr Command commands[] = {
    {CMD_REG, "LoginProxy", 3, ANSWERED(reg)},
    {CMD_GETSERVER, "LoginProxy", 33, ANSWERED(getserver)},
    {CMD_LOGIN, "LoginProxy", 2, ANSWERED(login)},
    {CMD_HEARTBEAT, "LoginProxy", 4, ANSWERED(heartbeat)},
    {CMD_ENTERSERVER, "LoginProxy", 22, ANSWERED(enterserver)},
    {CMD_LOGIN_PUSH_503, "LoginProxy", 23, TOLD(canenter_req)},
    {CMD_LOGIN_PUSH_503, "LoginProxy", 24, TOLD(queue_req)},
    {CMD_DIRECTENTER, "LoginProxy", 25, ANSWERED(directenter)},
    {CMD_LOGIN_PUSH_505, "LoginProxy", 23, TOLD(canenter_req)},
    {CMD_LOGIN_PUSH_505, "LoginProxy", 24, TOLD(queue_req)},
    {CMD_LOGIN_PUSH_506, "LoginProxy", 23, TOLD(canenter_req)},
    {CMD_LOGIN_PUSH_506, "LoginProxy", 24, TOLD(queue_req)},
    {CMD_CHANGENAME, "SyncProxy", 37, ANSWERED(changename)},
    {CMD_SYNC_PUSH_508, "SyncProxy", 40, TOLD(gmcmd_req)},
    {CMD_SYNC_PUSH_508, "SyncProxy", 55, TOLD(rechargecallback_resp)},
    {CMD_XINSHOURECODE, "GuideProxy", 41, ANSWERED(xinshourecode)},
    {CMD_USEGIFTCODE, "ActivationProxy", 64, ANSWERED(usegiftcode)},
    {CMD_QUERYPLAYERINFO, "ChattingProxy", 65, ANSWERED(queryplayerinfo)},
    {CMD_CHANGEPLAYERICON, "SyncProxy", 77, ANSWERED(changeplayericon)},
    {CMD_OPENBIGSTAGE, "SyncProxy", 29, ANSWERED(openbigstage)},
    {CMD_SYCITEM, "SyncProxy", 16, ANSWERED(sycitem)},
    {CMD_SYCPOINT, "SyncProxy", 17, ANSWERED(sycpoint)},
    {CMD_SYCRECHARGE, "SyncProxy", 39, ANSWERED(sycrecharge)},
    {CMD_SYNC_PUSH_704, "SyncProxy", 40, TOLD(gmcmd_req)},
    {CMD_SYNC_PUSH_704, "SyncProxy", 55, TOLD(rechargecallback_resp)},
    {CMD_CONSUMEDIAMONDDATA, "SyncProxy", 75, ANSWERED(consumediamonddata)},
    {CMD_RESERVED_706, nullptr},  // known to the servers only
    {CMD_SYCPLAYERINFO, "SyncProxy", 34, ANSWERED(sycplayerinfo)},
    {CMD_SYNCPLAYERDATA, "SyncProxy", 79, ANSWERED(syncplayerdata)},
    {CMD_GETPLAYERDATA, "SyncProxy", 80, ANSWERED(getplayerdata)},
    {CMD_MATCH, "PvpProxy", 5, ANSWERED(match)},
    {CMD_START, "PvpProxy", 6, ANSWERED(start)},
    {CMD_FIGHT, "PvpProxy", 7, ANSWERED(fight)},
    {CMD_UPGRADE, "PvpProxy", 10, ANSWERED(upgrade)},
    {CMD_END, "PvpProxy", 8, ANSWERED(end)},
    {CMD_MAP, "PvpProxy", 9, ANSWERED(map)},
    {CMD_PING, "PvpProxy", 13, ANSWERED(ping)},
    {CMD_LEAVE, "PvpProxy", 18, ANSWERED(leave)},
    {CMD_PVPUSEITEM, "PvpProxy", 30, ANSWERED(pvpuseitem)},
    {CMD_STOPMATCH, "PvpProxy", 36, ANSWERED(stopmatch)},
    {CMD_APPEARCREEP, "PvpProxy", 81, ANSWERED(appearcreep)},
    {CMD_PVPRANKINGGETLIST, "RankingProxy", 26, ANSWERED(pvprankinggetlist)},
    {CMD_PVPRANKINGPLAYERINFO, "RankingProxy", 42, ANSWERED(pvprankingplayerinfo)},
    {CMD_PVPCHAT, "ChattingProxy", 63, ANSWERED(pvpchat)},
    {CMD_BUYITEM, "PropProxy", 14, ANSWERED(buyitem)},
    {CMD_USEITEM, "PropProxy", 15, ANSWERED(useitem)},
    {CMD_GETACHIEVEMENT, "AchieveProxy", 19, request<&C2ServerMsg::getachievementreq>,
     reply<&S2ClientMsg::getachievement_resp>},
    {CMD_RECEIVEACHIEVEMENT, "AchieveProxy", 20, ANSWERED(receiveachievement)},
    {CMD_RECEIVEACHIEVEMENTREWARD, "AchieveProxy", 21, ANSWERED(receiveachievementreward)},
    {CMD_STREAKWINVALUE, "WinnerProxy", 27, ANSWERED(streakwinvalue)},
    {CMD_STREAKWINGET, "WinnerProxy", 28, ANSWERED(streakwinget)},
    {CMD_NOTICE, "NoticeProxy", 35, TOLD(notice_req)},
    {CMD_GETMAIL, "ActProxy", 51, ANSWERED(getmail)},
    {CMD_DELMAIL, "ActProxy", 52, ANSWERED(delmail)},
    {CMD_NOTICEMAIL, "ActProxy", 53, TOLD(noticemail_req)},
    {CMD_SEVENDAYSIGNLIST, "ActProxy", 31, ANSWERED(sevendaysignlist)},
    {CMD_SEVENDAYSIGN, "ActProxy", 32, ANSWERED(sevendaysign)},
    {CMD_GETOPENACTIVITY, "ActProxy", 43, ANSWERED(getopenactivity)},
    {CMD_GETACTIVITYDATA, "ActProxy", 44, ANSWERED(getactivitydata)},
    {CMD_RECEIVEACTIVITYREWARD, "ActProxy", 45, ANSWERED(receiveactivityreward)},
    {CMD_GETPOWERENERGYACTIVITY, "PowerGiftProxy", 49, request<&C2ServerMsg::getpowerenergyactivitydata_req>,
     reply<&S2ClientMsg::getpowerenergyactivity_resp>},
    {CMD_RECEIVEPOWERENERGY, "PowerGiftProxy", 50, ANSWERED(receivepowerenergy)},
    {CMD_BUYNEWBIEGIFT, "ActProxy", 54, ANSWERED(buynewbiegift)},
    {CMD_MISSIONLIST, "DayTaskProxy", 46, ANSWERED(missionlist)},
    {CMD_MISSIONUPDATE, "DayTaskProxy", 48, TOLD(missionupdate_resp)},
    {CMD_MISSIONCOMPLETE, "DayTaskProxy", 47, ANSWERED(missioncomplete)},
    {CMD_FRIENDQUERY, "FriendProxy", 56, ANSWERED(friendquery)},
    {CMD_FRIENDREQUESTADD, "FriendProxy", 57, ANSWERED(friendrequestadd)},
    {CMD_FRIENDCONFIRMADD, "FriendProxy", 58, ANSWERED(friendconfirmadd)},
    {CMD_FRIENDGETINFO, "FriendProxy", 59, ANSWERED(friendgetinfo)},
    {CMD_FRIENDREQUESTREMOVE, "FriendProxy", 60, ANSWERED(friendrequestremove)},
    {CMD_FRIEND_RESERVED_8306, "FriendProxy"},
    {CMD_FRIEND_RESERVED_8307, "FriendProxy"},
    {CMD_PERSONALROOMCREATE, "PvpRoomProxy", 66, ANSWERED(personalroomcreate)},
    {CMD_PERSONALROOMENTER, "PvpRoomProxy", 67, ANSWERED(personalroomenter)},
    {CMD_PERSONALROOMLEAVE, "PvpRoomProxy", 68, ANSWERED(personalroomleave)},
    {CMD_PERSONALROOMKICK, "PvpRoomProxy", 69, ANSWERED(personalroomkick)},
    {CMD_PERSONALROOMINVITE, "PvpRoomProxy", 70, ANSWERED(personalroominvite)},
    {CMD_PERSONALROOMBROADCAST, "PvpRoomProxy", 71, ANSWERED(personalroombroadcast)},
    {CMD_PERSONALROOMCHAT, "PvpRoomProxy", 72, ANSWERED(personalroomchat)},
    {CMD_PERSONALROOMMODE, "PvpRoomProxy", 73, ANSWERED(personalroommode)},
    {CMD_PERSONALROOMBEGINFIGHT, "PvpRoomProxy", 74, ANSWERED(personalroombeginfight)},
    {CMD_PERSONALROOMAPPLYORREFUSEINVITE, "FriendProxy", 76, ANSWERED(personalroomapplyorrefuseinvite)},
    {CMD_PERSONALROOMCOUNTDOWN, "PvpRoomProxy", 78, TOLD(personalroomcountdown_resp)},
};

#undef ANSWERED
#undef TOLD

}  // namespace

// The span points at the constant table, which lives as long as the program, so callers may keep
// it.
std::span<const Command> commandTable() {
    return commands;
}
