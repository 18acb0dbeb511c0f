/*
 * Pins the wire format byte by byte, so that a change to the message definitions can't alter what
 * servers and saved files hold. A table of messages is written, compared, read back and written
 * again. The other tests cover input that isn't written the same way by this build: unknown
 * fields, packed lists and messages with required fields absent, and at the end the limits of
 * MessageIo with its two kinds of output.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <memory>
#include <sstream>

#include "ClientSvrMsg.pb.h"
#include "MailData.pb.h"
#include "SaveData.pb.h"
#include "SyncData.pb.h"
#include "engine/core/Log.h"
#include "game/net/MessageIo.h"

using namespace pelko;
using google::protobuf::MessageLite;

namespace {

// Bytes are separated by spaces, as in "F2 07". An empty text gives no bytes, and reading stops at
// the first thing that isn't hexadecimal.
std::string fromHex(const std::string& text) {
    std::istringstream in(text);
    std::string bytes;
    for (unsigned byte; in >> std::hex >> byte;) bytes += static_cast<char>(byte);
    return bytes;
}

// Goes through MessageIo, as the game does, and not through protobuf directly. A refused message
// is reported as a failure here, and the caller still gets a string.
std::string written(const MessageLite& message) {
    std::string bytes;
    EXPECT_TRUE(MessageIo::write(message, bytes));
    return bytes;
}

// The message is held by its base class, so one table can mix all types.
struct Case {
    std::string bytes;
    std::unique_ptr<MessageLite> message;
};

// The message type is named by the caller, which lets a generic lambda turn into a plain function
// pointer; for the same reason the lambda can't capture anything.
template <class Message>
Case row(const std::string& hex, void (*fill)(Message&)) {
    auto message = std::make_unique<Message>();
    fill(*message);
    return {fromHex(hex), std::move(message)};
}

}  // namespace

// The servers, and the files of older builds, hold these very bytes.
TEST(Encoding, isTheOneThatServersAndFilesKnow) {
    // A plain array, because a Case owns its message and can't be copied out of an initializer
    // list.
    const Case cases[] = {
        // Records
        row<CheckPtSaveData>("08 F2 07 10 01 18 00",
                             [](auto& m) { m.set_id(1010), m.set_pass(1), m.set_stars(0); }),
        row<UserData>("5A 00", [](auto& m) { m.add_guidedata(); }),
        row<AchieveData>("08 03 08 05", [](auto& m) { m.add_tipid(3), m.add_tipid(5); }),
        row<LostPointData>("10 FF FF FF FF FF FF FF FF FF 01", [](auto& m) { m.set_pass(-1); }),
        row<LoginData>("08 00 12 06 67 61 6D 65 64 30 1A 00",
                       [](auto& m) {
                           // Values that have been set are written even if they are zero or empty:
                           // 08 00 for the time and 1A 00 for the directory. Dropping them would
                           // change the bytes.
                           m.set_lastservertime(0), m.set_gameservername("gamed0"), m.set_loginserverdir("");
                       }),
        row<MissionInfo>("0A 06 08 07 10 01 18 03 10 14",
                         [](auto& m) {
                             // The nested state takes six bytes, 08 07 10 01 18 03, and is
                             // preceded by its tag and length, 0A 06. The reset time 20 follows as
                             // 10 14.
                             auto& state = *m.add_missionstates();
                             state.set_missionid(7), state.set_state(1), state.set_value(3);
                             m.set_missionresettime(20);
                         }),
        row<DataMail>("08 00 10 00", [](auto& m) { m.set_newmail(false), m.set_mailno(0); }),
        row<Sync_SyncInfoMsg>("0A 00 12 00 18 00 2A 0A 0A 08 08 0C 10 FD FF FF FF 0F",
                              [](auto& m) {
                                  // Calling the mutable accessor is enough to make a sub-message
                                  // present: it is written as a tag with length 0, here 0A 00 and
                                  // 12 00.
                                  m.mutable_diamondusemsg(), m.mutable_diamondgetmsg(), m.set_startid(0);
                                  auto& item = *m.mutable_usepropmsg()->add_data();
                                  // The count -3 takes five bytes, as an unsigned 32-bit number
                                  // does. A signed field would need ten, as the -1 of
                                  // LostPointData above shows.
                                  item.set_itemid(12), item.set_count(-3);
                              }),
        // Requests that are told by their field alone
        row<C2ServerMsg>("", [](auto&) {}),
        row<C2ServerMsg>("22 00", [](auto& m) { m.mutable_heartbeat_req(); }),
        row<C2ServerMsg>("92 01 00", [](auto& m) { m.mutable_leave_req(); }),
        row<C2ServerMsg>("9A 01 00", [](auto& m) { m.mutable_getachievementreq(); }),
        row<C2ServerMsg>("FA 01 00", [](auto& m) { m.mutable_sevendaysignlist_req(); }),
        row<C2ServerMsg>("82 02 00", [](auto& m) { m.mutable_sevendaysign_req(); }),
        row<C2ServerMsg>("F2 02 00", [](auto& m) { m.mutable_missionlist_req(); }),
        row<C2ServerMsg>("8A 03 00", [](auto& m) { m.mutable_getpowerenergyactivitydata_req(); }),
        row<C2ServerMsg>("92 04 00", [](auto& m) { m.mutable_personalroomcreate_req(); }),
        row<C2ServerMsg>("BA 04 00", [](auto& m) { m.mutable_personalroombroadcast_req(); }),
        row<C2ServerMsg>("D2 04 00", [](auto& m) { m.mutable_personalroombeginfight_req(); }),
        row<C2ServerMsg>("82 05 00", [](auto& m) { m.mutable_getplayerdata_req(); }),
        // Requests with something to say
        row<C2ServerMsg>("2A 02 08 00", [](auto& m) { m.mutable_match_req()->set_type(0); }),
        row<C2ServerMsg>("A2 02 02 08 00", [](auto& m) { m.mutable_stopmatch_req()->set_type(0); }),
        row<C2ServerMsg>("EA 04 02 08 03", [](auto& m) { m.mutable_changeplayericon_req()->set_iconid(3); }),
        row<C2ServerMsg>("A2 01 02 08 03",
                         [](auto& m) { m.mutable_receiveachievement_req()->set_achievementid(3); }),
        row<C2ServerMsg>("B2 04 03 08 B9 60",
                         [](auto& m) { m.mutable_personalroominvite_req()->set_uin(12345); }),
        row<C2ServerMsg>("E2 04 07 08 01 10 07 18 B9 60",
                         [](auto& m) {
                             auto& answer = *m.mutable_personalroomapplyorrefuseinvite_req();
                             // 12345 is 96 * 128 + 57, so the low part goes first as B9, which is
                             // 57 with the continuation bit, and then 60, which is 96.
                             answer.set_isapply(true), answer.set_roomid(7), answer.set_uin(12345);
                         }),
        row<CSPvpEndReq>("08 98 F8 FF FF FF FF FF FF FF 01 11 00 00 00 00 00 00 F8 3F",
                         [](auto& m) { m.set_win(-1000), m.set_ts(1.5); }),
        row<CSReceivePowerEnergyReq>("08 01 10 01", [](auto& m) { m.set_id(1), m.set_type(1); }),
        row<CSMissionCompleteReq>("08 03", [](auto& m) { m.set_missionid(3); }),
        row<CSFriendGetInfoReq>(
            "08 00 10 01 18 01 28 01",
            [](auto& m) { m.set_uin(0), m.set_friends(true), m.set_requests(true), m.set_pk(true); }),
        row<CSFriendRequestRemoveReq>("08 AC 02", [](auto& m) { m.set_uin(300); }),
        // Answers
        row<S2ClientMsg>("A2 02 00", [](auto& m) { m.mutable_stopmatch_resp(); }),
        row<S2ClientMsg>("CA 02 00", [](auto& m) { m.mutable_xinshourecode_resp(); }),
        row<CSQueryPlayerInfoResp>("08 05 12 00 3D 00 00 48 42",
                                   [](auto& m) { m.set_uin(5), m.set_name(""), m.set_winrate(50); }),
        row<CSGetAchievementResp>("0A 06 08 03 10 01 18 00 10 28 18 02",
                                  [](auto& m) {
                                      auto& entry = *m.add_data();
                                      // The count of 0 is present as 18 00 and belongs to the six
                                      // bytes of the entry.
                                      entry.set_id(3), entry.set_status(1), entry.set_receiveplayercount(0);
                                      m.set_achievementpointcount(40), m.set_achievementlevel(2);
                                  }),
        row<CSSevenDaySignListResp>("08 03 12 04 08 01 10 00",
                                    [](auto& m) {
                                        m.set_nowday(3);
                                        auto& day = *m.add_getlist();
                                        day.set_isget(true), day.set_isnewgift(false);
                                    }),
        row<CSMission>("08 03 18 01 3A 04 08 05 10 02",
                       [](auto& m) {
                           m.set_missionid(3), m.set_completed(true);
                           auto& item = *m.add_items();
                           item.set_itemid(5), item.set_count(2);
                       }),
    };
    for (const auto& [bytes, message] : cases) {
        SCOPED_TRACE(message->GetTypeName() + " " + testing::PrintToString(bytes));
        EXPECT_EQ(written(*message), bytes);
        // New() makes an empty message of the same type without the loop knowing which one it is.
        const std::unique_ptr<MessageLite> read(message->New());
        EXPECT_TRUE(read->ParseFromString(bytes));
        // The base class offers no comparison of contents, so the message that was read is judged
        // by writing it again.
        EXPECT_EQ(written(*read), bytes);
    }
}

TEST(Encoding, keepsWhatALaterBuildHasWritten) {
    // Field 4 with the value 7 and field 5 with 50, which is 32 in hexadecimal.
    const std::string known = fromHex("20 07 28 32");              // gold, power
    // Field 5 appears with a length instead of a number, so it doesn't fit the known type and is
    // kept as unknown, like field 30.
    const std::string later = fromHex("2A 02 01 02 F2 01 01 2A");  // power as a text, field 30
    UserData record;
    ASSERT_TRUE(record.ParseFromString(later + known));
    EXPECT_EQ(record.power(), 50u);
    // Unknown fields move behind the known ones, though they came first. Writing a copy shows that
    // copying keeps them too.
    EXPECT_EQ(written(UserData(record)), known + later);
}

TEST(Encoding, carriesAProfileAsBinaryText) {
    UserData profile;
    profile.set_uin(0xFFFF0080);
    // The length is given because the name contains a zero byte, at which a plain literal would
    // end. Neither that byte nor FF may be lost on the way.
    profile.set_playername(std::string("a\0b\xFF", 4));
    S2ClientMsg sent, received;
    sent.mutable_getplayerdata_resp()->set_ret(0);
    // The profile is encoded by itself and travels as the content of one field, so it has to be
    // parsed separately on arrival.
    sent.mutable_getplayerdata_resp()->set_playerdata(written(profile));
    ASSERT_TRUE(received.ParseFromString(written(sent)));
    UserData copy;
    ASSERT_TRUE(copy.ParseFromString(received.getplayerdata_resp().playerdata()));
    EXPECT_EQ(copy.uin(), profile.uin());
    EXPECT_EQ(copy.playername(), profile.playername());
}

TEST(Encoding, readsPackedListsAndWritesThemUnpacked) {
    AchieveData tips;
    // One tag, a length of 2 and both values. The output repeats the tag for each value instead,
    // as the older form does.
    ASSERT_TRUE(tips.ParseFromString(fromHex("0A 02 03 05")));
    EXPECT_EQ(written(tips), fromHex("08 03 08 05"));
}

TEST(Encoding, refusesAnAnswerThatLacksAField) {
    // The bytes themselves are well formed: 22 02 announces two bytes, and 10 05 are those two.
    // The parse fails only because a required field is absent, however deep it lies.
    const char* const frames[] = {
        "22 02 10 05",           // a heartbeat without its result
        "C2 04 04 08 05 10 01",  // a phrase in a room without its text
        "DA 03 04 1A 02 08 05",  // a blacklist, which nobody reads, with half an entry
    };
    for (const char* frame : frames) EXPECT_FALSE(S2ClientMsg().ParseFromString(fromHex(frame))) << frame;
    EXPECT_FALSE(UserData().ParseFromString(fromHex("C2 01 02 08 00")));  // login data without an address
}

TEST(MessageIo, refusesAnIncompleteMessageAndGoesOn) {
    std::string heard;
    engine::setLogListener([&](const std::string& line) { heard += line; });
    C2ServerMsg envelope;
    // Only one of the two required fields is set, so both kinds of write must refuse.
    envelope.mutable_login_req()->set_openid("me");
    std::string bytes = "before";
    char frame[16] = "before";
    EXPECT_FALSE(MessageIo::write(envelope, bytes));
    EXPECT_FALSE(MessageIo::write(envelope, frame, sizeof frame));
    // A refused write leaves the output as it was, so a caller never sends half a message.
    EXPECT_EQ(bytes, "before");
    EXPECT_STREQ(frame, "before");
    EXPECT_THAT(heard, testing::HasSubstr("pelko.C2ServerMsg"));

    envelope.mutable_login_req()->set_channelid(1);
    // The message takes exactly eight bytes: seven are too few, and eight suffice without room for
    // a closing zero.
    EXPECT_FALSE(MessageIo::write(envelope, frame, 7));
    ASSERT_TRUE(MessageIo::write(envelope, frame, 8));
    EXPECT_EQ(std::string(frame, 8), fromHex("12 06 0A 02 6D 65 10 01"));
    // The listener refers to the local string, so it has to be removed before that string is gone.
    engine::setLogListener(nullptr);
}
