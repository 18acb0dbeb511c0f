/*
 * Throws random blocks of frames at NetManager::RecvPkg and checks that a damaged frame costs none
 * of those before it. Each round joins up to four whole frames, a damaged one and up to two more,
 * then counts what the listener was given. One seeded generator makes the choices.
 */
#include <random>

#include "Online.h"
#include "game/net/CommandTable.h"
#include "server/Frames.h"

using namespace pelko;

namespace {

// What a server may send, and beside it what no server should.
class RandomFrames {
public:
    explicit RandomFrames(unsigned seed) : random(seed) {}

    // Command and message are drawn apart, so a command can carry the field of another.
    std::string frame() {
        const auto commands = commandTable();
        return Frames::write(commands[below(commands.size())].id, message());
    }
    // The bytes must not be empty, because below(0) would divide by zero. The damage can also
    // change nothing, for example when the new byte equals the old one.
    void damage(std::string& bytes) {
        switch (below(4)) {
            case 0:
                bytes[below(bytes.size())] = char(random());
                break;
            case 1:
                // Near the end fewer bytes go, as erase stops there.
                bytes.erase(below(bytes.size()), 1 + below(8));
                break;
            case 2:
                bytes.insert(below(bytes.size()), 1 + below(8), char(random()));
                break;
            default:
                // Keeps at least one byte: for 8 bytes below gives 0 to 7, so 1 to 8 stay.
                bytes.resize(below(bytes.size()) + 1);
        }
    }
    size_t below(size_t end) { return random() % end; }

private:
    S2ClientMsg message() {
        S2ClientMsg message;
        switch (below(4)) {
            case 0:
                message.mutable_heartbeat_resp()->set_ret(uint32_t(random()));
                break;
            case 1:
                // Reaches the listener's fault and is counted in errors.
                message.mutable_error_msg()->set_errcode(uint32_t(random()));
                break;
            case 2:
                message.mutable_getplayerdata_resp()->set_ret(0);
                message.mutable_getplayerdata_resp()->set_playerdata(std::string(below(300), char(random())));
                break;
            default:
                message.mutable_map_resp()->set_ts(double(random()));
                for (size_t i = below(20); i > 0; --i) {
                    CSMapData& building = *message.mutable_map_resp()->add_data();
                    building.set_buildid(uint32_t(random()));
                    building.set_type(1);
                    building.set_level(1);
                    building.set_camp(5);
                    building.set_num(uint32_t(random()));
                }
        }
        return message;
    }

    std::mt19937 random;
};

}  // namespace

// For a longer search: --gtest_shuffle --gtest_repeat=1000, which gives each round a seed of its own.
TEST(Received, whateverComesTheFramesBeforeItArrive) {
    Answers answers{};
    // Every command of the table gets the listener, so that each whole frame shows up in commands
    // or errors.
    for (const Command& command : commandTable()) {
        Singleton<NetManager>::Get()->RegCmdListener(command.id, &answers, true);
    }
    RandomFrames frames(unsigned(testing::UnitTest::GetInstance()->random_seed()));
    for (int round = 0; round < 2000; ++round) {
        std::string block;
        const size_t whole = frames.below(5);
        for (size_t i = 0; i < whole; ++i) block += frames.frame();
        std::string bad = frames.frame();
        frames.damage(bad);
        for (size_t i = frames.below(3); i > 0; --i) bad += frames.frame();
        block += bad;

        answers.commands.clear();
        answers.errors.clear();
        // In a buffer of its own size, so that a read behind its end is noticed.
        const std::vector<char> exact(block.begin(), block.end());
        Singleton<NetManager>::Get()->RecvPkg(exact.data(), int(exact.size()));
        // More may arrive than were whole, since the damaged frame can still be readable, and
        // those behind it too.
        ASSERT_GE(answers.commands.size() + answers.errors.size(), whole);
    }
}
