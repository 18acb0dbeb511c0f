/*
 * Checks the command table against the generated envelopes in both directions. Envelopes with one
 * made-up field show which field a command's accessors really read, and the field numbers found
 * that way must match those in the table.
 */
#include "game/net/CommandTable.h"

#include <gtest/gtest.h>

#include <map>
#include <set>

#include "ClientSvrMsg.pb.h"

using pelko::C2ServerMsg;
using pelko::S2ClientMsg;

namespace {

// An envelope with a single field, as it comes from the wire. The field holds something that no message
// knows.
template <class Envelope>
Envelope withField(int number) {
    // Wire type 2, a field with a length. Number 4 gives the single byte 22; number 38 gives 306,
    // written as B2 02. Two bytes reach up to number 2047.
    const int tag = number * 8 + 2;
    std::string bytes;
    if (tag < 0x80) {
        bytes = {static_cast<char>(tag)};
    } else {
        bytes = {static_cast<char>(tag | 0x80), static_cast<char>(tag >> 7)};
    }
    Envelope envelope;
    // Length 3, then field 127 with the value 1. The parse is partial because required fields may
    // be absent.
    EXPECT_TRUE(envelope.ParsePartialFromString(bytes + "\x03\xF8\x07\x01"));
    return envelope;
}

template <class Envelope>
std::set<int> knownFields() {
    std::set<int> known;
    for (int number = 1; number < 200; ++number) {
        // An envelope that knows the number leaves nothing unknown at its own level.
        if (withField<Envelope>(number).unknown_fields().empty()) known.insert(number);
    }
    return known;
}

}  // namespace

TEST(CommandTable, agreesWithTheEnvelopes) {
    const std::map<std::string, std::string> oddNames = {
        {"CSBuyITtemReq", "CSBuyItemResp"},
        {"CSDirectEnterReq", "CSDircetEnterResp"},
        {"CSGetPowerEnergyActivityDataReq", "CSGetPowerEnergyActivityResp"},
    };
    std::set<int> asked = {38, 55, 61, 62, 78};  // fields that no command carries
    std::set<int> told = {1, 61, 62};
    for (const Command& command : commandTable()) {
        SCOPED_TRACE(command.id);
        if (!command.field) continue;
        const auto answer = withField<S2ClientMsg>(command.field);
        // The three unknown bytes are found only in the right sub-message; another one would be
        // empty.
        EXPECT_EQ(command.reply(answer).ByteSizeLong(), 3u);
        told.insert(command.field);
        if (!command.request) continue;
        const auto question = withField<C2ServerMsg>(command.field);
        EXPECT_EQ(command.request(question).ByteSizeLong(), 3u);
        asked.insert(command.field);

        // sizeof counts the closing zero, so 6 also covers the dot.
        const std::string request = command.request(question).GetTypeName().substr(sizeof "pelko");
        const auto odd = oddNames.find(request);
        const std::string reply =
            odd != oddNames.end() ? odd->second : request.substr(0, request.size() - 3) + "Resp";
        // For example CSPvpEndReq loses its last three letters and becomes CSPvpEndResp.
        EXPECT_EQ(command.reply(answer).GetTypeName(), "pelko." + reply);
    }
    EXPECT_EQ(knownFields<C2ServerMsg>(), asked);
    EXPECT_EQ(knownFields<S2ClientMsg>(), told);
}

TEST(CommandTable, givesEachCommandToOneProxy) {
    std::map<int, std::string> proxies;
    for (const Command& command : commandTable()) {
        const std::string proxy = command.proxy ? command.proxy : "";
        // try_emplace keeps the first proxy, so a later entry with the same id must name the same
        // one.
        EXPECT_EQ(proxies.try_emplace(command.id, proxy).first->second, proxy) << command.id;
    }
    for (int id = -1; id <= 0x10000; ++id) EXPECT_EQ(pelko::CS_CMD_ID_IsValid(id), proxies.count(id)) << id;
}
