/*
 * Runs the updater against a local HTTP server and checks what it leaves on disk. Most tests
 * publish a list of zip packages, call start, which forks a process for one whole update and
 * brings its outcome back through a pipe, and then look at the installed files, the recorded
 * version and stray .part files. The saves folder outlives each start within a test, so a second
 * start continues from what the first one left. The last test compares version numbers without any
 * server.
 */
#include <curl/curl.h>
#include <gmock/gmock.h>
#include <minizip/zip.h>
#include <openssl/evp.h>
#include <signal.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include "app/TestGame.h"
#include "game/basic/ResManager.h"
#include "game/update/UpdateMgrImp.h"
#include "host/HttpServer.h"

namespace fs = std::filesystem;
using engine::Files;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

using Entries = std::vector<std::pair<std::string, std::string>>;  // names and what is in them

// In lower-case hex, which matters, as the updater refuses a sum in capitals. Each snprintf writes
// two digits and a terminator that the next one overwrites; 16 bytes fill 32 characters plus the
// final terminator.
std::string md5(const std::string& bytes) {
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned size = 0;
    EVP_Digest(bytes.data(), bytes.size(), digest, &size, EVP_md5(), nullptr);
    char text[33];
    for (unsigned i = 0; i < size; ++i) std::snprintf(text + 2 * i, 3, "%02x", digest[i]);
    return text;
}

struct Package {
    std::string version, bytes;
    // Built from the members above, which must therefore be declared first: version 1.0.1 gives
    // 1.0.1.zip and the true sum of its bytes. Tests pass their own name or sign to make the list
    // disagree with the file.
    std::string name = version + ".zip", sign = md5(bytes);
    std::string platforms = R"("all_platform": 1)";
};

// Texts go into the JSON unescaped, so a name can bring an escape sequence of its own. It expects
// at least one package; tests that need an empty list write "[]" themselves.
std::string listOf(const std::vector<Package>& packages) {
    std::string list;
    for (const Package& package : packages) {
        list += (list.empty() ? "[" : ",") + (R"({"ver": ")" + package.version) + R"(", "pkg": ")" +
                package.name + R"(", "sign": ")" + package.sign + R"(", )" + package.platforms + "}";
    }
    return list + "]";
}

// The game on resources of version 1.0.0, with a server that offers updates.
class Update : public TestGame {
protected:
    Update() {
        resource("res_version.json", R"({"ver": "1.0.0"})");
        // The name "desktop" is what the platforms of a package are matched against.
        resource("Platforms.csv", "id,name\n0,desktop\n");
        resource("Food.csv", "packaged");
        settings(server.url("/"));
        std::ofstream(saves + "userdata.db") << "the save";
        Singleton<TableManager>::Get()->loadErrorCodeTables();
        Singleton<ResManager>::Get()->setUpdateResPath();
    }

    // With cdn on, the updater first asks this address for the one where the files are.
    void settings(const std::string& url, bool cdn = false) {
        resource("update.json",
                 R"({"config": {"url": ")" + url + R"(", "cdn": )" + (cdn ? "true" : "false") + "}}");
    }
    // Names are stored as given, even with "../" or a leading slash. One ending in a slash stands
    // for a folder.
    std::string zip(const Entries& entries) {
        const std::string path = directory + "package.zip";
        const zipFile archive = zipOpen(path.c_str(), APPEND_STATUS_CREATE);
        for (const auto& [name, bytes] : entries) {
            zipOpenNewFileInZip(archive, name.c_str(), nullptr, nullptr, 0, nullptr, 0, nullptr, Z_DEFLATED,
                                1);
            zipWriteInFileInZip(archive, bytes.data(), static_cast<unsigned>(bytes.size()));
            zipCloseFileInZip(archive);
        }
        // Closing writes the central directory, so the file can be read only after this.
        zipClose(archive, nullptr);
        return Files::read(path);
    }
    // Answers for packages published earlier stay on the server; just the list is replaced.
    void publish(const std::vector<Package>& packages) {
        server.answer("/version.json", HttpServer::file(listOf(packages)));
        for (const Package& package : packages) {
            server.answer("/" + package.name, HttpServer::file(package.bytes));
        }
    }

    // One start of the game: a process of its own, since it updates once in its life.
    struct Outcome {
        // Crosses the pipe as raw bytes, so the members must stay plain values without pointers.
        int stage, error, count;
        bool restarts;
        bool operator==(const Outcome&) const = default;
        friend std::ostream& operator<<(std::ostream& out, const Outcome& outcome) {
            return out << "stage " << outcome.stage << ", error " << outcome.error << ", " << outcome.count
                       << " packages" << (outcome.restarts ? ", restarts" : "");
        }
    };
    // Returns in the parent only. The child runs prepare, so limits set there don't touch the
    // tests, waits for the updater's thread to have a final status, and writes the outcome to the
    // pipe. It leaves with _exit, because a normal exit would run cleanup that belongs to the
    // parent.
    static pid_t launch(
        int report, const std::function<void()>& prepare = [] {}) {
        const pid_t child = fork();
        if (child != 0) return child;
        prepare();
        UpdateMgrImp& updater = *UpdateMgrImp::getInstance();
        updater.startUpdate();
        updater.getUpdateThread()->join();
        const UpdateMgr::Status status = updater.GetStatus();
        const Outcome outcome{status.stage, status.errorCode, status.pkgCount, status.needRestart};
        _exit(write(report, &outcome, sizeof outcome) == sizeof outcome ? 0 : 1);
    }
    static Outcome start(const std::function<void()>& prepare = [] {}) {
        int ends[2];
        if (pipe(ends) != 0) return {};
        const pid_t child = launch(ends[1], prepare);
        // Without this the parent would hold a write end itself, and read would wait forever if
        // the child died before reporting.
        close(ends[1]);
        // No test expects these values, so a start that reported nothing can't pass as a good one.
        Outcome outcome{-1, -1, -1, false};
        if (read(ends[0], &outcome, sizeof outcome) != sizeof outcome) ADD_FAILURE() << "the start crashed";
        close(ends[0]);
        waitpid(child, nullptr, 0);
        return outcome;
    }

    std::string installed() const { return Files::read(saves + "local_version.json"); }
    std::vector<std::string> leftovers() const {
        std::vector<std::string> names;
        for (const auto& entry : fs::recursive_directory_iterator(saves)) {
            if (entry.path().extension() == ".part") names.push_back(entry.path());
        }
        return names;
    }

    const std::string saves = directory + "saves/";
    HttpServer server;
};

TEST_F(Update, AppliesNewPackagesInOrderUntilTheAppIsNewer) {
    const std::string other = R"("all_platform": 0, "platforms": [{"name": "toaster"}])";
    const std::string ours = R"("platforms": [{"name": "toaster"}, {"name": "desktop"}])";
    // Of these, 1.0.0 is already there and 1.0.11 is for another platform, so two remain and the
    // others are never asked for. 1.0.10 must count as newer than 1.0.9, though it sorts before it
    // as text.
    const std::vector<Package> packages = {
        {"1.0.0", zip({{"Resources/Food.csv", "old"}})},
        {"1.0.9", zip({{"Resources/Food.csv", "first"}, {"Resources/map/", ""}, {"Resources/map/a", "a"}})},
        {"1.0.10", zip({{"Resources/Food.csv", "second"}}), "10.zip",
         md5(zip({{"Resources/Food.csv", "second"}})), ours},
        {"1.0.11", "", "11.zip", "", other},
    };
    publish(packages);
    // Replaces the list from publish with the same one behind a byte order mark, which the parser
    // must skip.
    server.answer("/version.json", HttpServer::file("\xEF\xBB\xBF" + listOf(packages)));
    EXPECT_EQ(start(), (Outcome{UpdateMgr::DONE, 0, 2, false}));
    EXPECT_THAT(server.asked(), ElementsAre("/version.json", "/1.0.9.zip", "/10.zip"));
    EXPECT_EQ(Files::read("Food.csv"), "second");
    EXPECT_EQ(Files::read("map/a"), "a");
    EXPECT_EQ(installed(), R"({"ver":"1.0.10"})");

    EXPECT_EQ(start(), (Outcome{UpdateMgr::DONE, 0, 0, false}));
    // Three requests came from the first start, and the second asked for the list alone.
    EXPECT_EQ(server.asked().size(), 4u);

    // With settings damaged by an update, the one that mends them is still found.
    size_t asked = 4;
    // One can't be parsed and the other names no address. One more request each time shows that
    // the app's own settings were used instead.
    for (const char* damaged : {"{", R"({"config": {"cdn": true}})"}) {
        std::ofstream(saves + "data/Resources/update.json") << damaged;
        EXPECT_EQ(start(), (Outcome{UpdateMgr::DONE, 0, 0, false}));
        EXPECT_EQ(server.asked().size(), ++asked) << damaged;
    }

    // An update must not pass for the app, nor may its settings outlive it.
    std::ofstream(saves + "data/Resources/res_version.json") << R"({"ver": "9"})";
    std::ofstream(saves + "data/Resources/update.json") << R"({"config": {"url": "http://127.0.0.1:1/"}})";
    // The app's 1.1 is above the installed 1.0.10, so the downloaded files and the version record
    // must go. Had the settings left by the update been used, the list would have failed with
    // 1002.
    resource("res_version.json", R"({"ver": "1.1"})");
    EXPECT_EQ(start(), (Outcome{UpdateMgr::DONE, 0, 0, false}));
    EXPECT_EQ(Files::read("Food.csv"), "packaged");
    EXPECT_EQ(installed(), "");
}

TEST_F(Update, AsksForTheAddressOfTheFiles) {
    settings(server.url("/"), true);
    server.answer("//cdnurl", HttpServer::file(server.url("/files/")));
    server.answer("/files/version.json", HttpServer::file("[]"));
    EXPECT_EQ(start(), (Outcome{UpdateMgr::DONE, 0, 0, false}));
    // An empty answer still ends in DONE with an error, but without a connection the stage is
    // FAILED with curl's own code, 7. Unreadable settings give 1004.
    server.answer("//cdnurl", HttpServer::file(""));
    EXPECT_EQ(start(), (Outcome{UpdateMgr::DONE, 1002, 0, false}));
    settings("http://127.0.0.1:1/", true);
    EXPECT_EQ(start(), (Outcome{UpdateMgr::FAILED, 7, 0, false}));
    resource("update.json", "{");
    EXPECT_EQ(start(), (Outcome{UpdateMgr::FAILED, 1004, 0, false}));
}

TEST_F(Update, DamageLeavesWhatWasThere) {
    const std::string good = zip({{"Resources/Food.csv", "first"}});
    publish({{"1.0.1", good}});
    ASSERT_EQ(start(), (Outcome{UpdateMgr::DONE, 0, 1, false}));

    const std::string bytes = zip({{"Resources/Food.csv", "second"}, {"Resources/New.csv", "new"}});
    std::string capitals = md5(bytes);
    for (char& digit : capitals) digit = static_cast<char>(std::toupper(digit));
    std::string damaged = bytes;
    // The local header takes 30 bytes and the name 18, so the packed data begins at 48.
    damaged[50] ^= 1;  // in the first file
    // Promises more bytes than it sends, so the transfer itself fails. The silent one gives no
    // length and ends like a complete answer, which leaves it to the checksum to notice.
    const std::string cut = "HTTP/1.1 200 OK\r\nContent-Length: 9999\r\n\r\n" + bytes;
    const std::string cutSilently = "HTTP/1.1 200 OK\r\n\r\n" + bytes.substr(0, bytes.size() / 2);

    // Error 1002 means that no list came, 1004 that it made no sense and 1003 that a package
    // failed. The 404 carries a valid empty list, so the status must count and not the body.
    // "damaged before" has a matching sum, so the fault shows only in unpacking.
    const struct {
        const char* what;
        std::string list, file;
        int error, count;
    } cases[] = {
        {"no list", "HTTP/1.1 404 Not Found\r\nContent-Length: 2\r\n\r\n[]", "", 1002, 0},
        {"no array", HttpServer::file("{}"), "", 1004, 0},
        {"no end", HttpServer::file(std::string(200000, '[')), "", 1004, 0},
        {"odd members", HttpServer::file(R"([{"ver": 2}, {"ver": "2", "platforms": [1]}, 3])"), "", 1004, 0},
        {"cut", HttpServer::file(listOf({{"2", bytes}})), cut, 1003, 1},
        {"cut silently", HttpServer::file(listOf({{"2", bytes}})), cutSilently, 1003, 1},
        {"wrong sum", HttpServer::file(listOf({{"2", bytes, "2.zip", md5("")}})), HttpServer::file(bytes),
         1003, 1},
        {"capitals", HttpServer::file(listOf({{"2", bytes, "2.zip", capitals}})), HttpServer::file(bytes),
         1003, 1},
        {"damaged before", HttpServer::file(listOf({{"2", damaged}})), HttpServer::file(damaged), 1003, 1},
        {"no archive", HttpServer::file(listOf({{"2", "text"}})), HttpServer::file("text"), 1003, 1},
    };
    for (const auto& damage : cases) {
        SCOPED_TRACE(damage.what);
        server.answer("/version.json", damage.list);
        server.answer("/2.zip", damage.file);
        // All cases run on the same installation of 1.0.1, so one that changed anything would also
        // upset those after it.
        EXPECT_EQ(start(), (Outcome{UpdateMgr::DONE, damage.error, damage.count, false}));
        EXPECT_EQ(Files::read("Food.csv"), "first");
        EXPECT_EQ(installed(), R"({"ver":"1.0.1"})");
        EXPECT_THAT(leftovers(), IsEmpty());
    }
    settings("http://127.0.0.1:1/");
    EXPECT_EQ(start(), (Outcome{UpdateMgr::DONE, 1002, 0, false}));
}

TEST_F(Update, AFullDiskKeepsTheOldFiles) {
    publish({{"1.0.1", zip({{"Resources/Food.csv", std::string(1 << 20, 'x')}})}});
    const auto fill = [] {
        // The signal would end the process by default. Ignored, it lets the write fail with an
        // error, much as on a full disk.
        signal(SIGXFSZ, SIG_IGN);
        const rlimit limit{100000, 100000};  // the archive still has room
        setrlimit(RLIMIT_FSIZE, &limit);
    };
    EXPECT_EQ(start(fill), (Outcome{UpdateMgr::DONE, 1003, 1, false}));
    EXPECT_EQ(Files::read("Food.csv"), "packaged");
    EXPECT_THAT(leftovers(), IsEmpty());
    // The failed package wasn't recorded as installed, so the same one is offered again and now
    // goes through.
    EXPECT_EQ(start(), (Outcome{UpdateMgr::DONE, 0, 1, false}));
    EXPECT_EQ(Files::read("Food.csv").size(), 1u << 20);
}

TEST_F(Update, ANewerAppDropsWhatAnUnfinishedPackageLeft) {
    // The first entry is unpacked before the second is refused, which leaves a new file without a
    // finished update.
    publish({{"1.0.1", zip({{"Resources/Food.csv", "half an update"}, {"../refused", ""}})}});
    EXPECT_EQ(start(), (Outcome{UpdateMgr::DONE, 1003, 1, false}));
    EXPECT_EQ(Files::read("Food.csv"), "half an update");
    resource("res_version.json", R"({"ver": "1.1"})");
    EXPECT_EQ(start(), (Outcome{UpdateMgr::DONE, 0, 0, false}));
    EXPECT_EQ(Files::read("Food.csv"), "packaged");
}

TEST_F(Update, WhatAKilledStartHasLeftGoes) {
    // One file lies beside the saves and one deep among the resources, so the cleaning has to go
    // down into folders. The empty list makes sure that no unpacking replaces them.
    fs::create_directories(saves + "data/Resources/map");
    for (const char* part : {"1.0.1.zip.part", "data/Resources/map/a.part"})
        std::ofstream(saves + part) << "x";
    server.answer("/version.json", HttpServer::file("[]"));
    EXPECT_EQ(start(), (Outcome{UpdateMgr::DONE, 0, 0, false}));
    EXPECT_THAT(leftovers(), IsEmpty());
}

// A question for the address tells how its transfer ended.
TEST_F(Update, GivesUpOnASilentServer) {
    // No answer is set for the question about the address, so the server takes it and stays
    // silent.
    settings(server.url("/"), true);
    EXPECT_EQ(start(), (Outcome{UpdateMgr::FAILED, CURLE_OPERATION_TIMEDOUT, 0, false}));
}

TEST_F(Update, TheEndOfTheProgramWaitsForNobody) {
    settings(server.url("/"), true);
    // Runs in the test's own process, because stopUpdate has to be called while the transfer is
    // still waiting. The loop below makes sure of that, and the error code tells a break-off from
    // a timeout.
    UpdateMgrImp& updater = *UpdateMgrImp::getInstance();
    updater.startUpdate();
    while (server.asked().empty()) usleep(1000);
    updater.stopUpdate();
    EXPECT_EQ(updater.GetStatus().errorCode, CURLE_ABORTED_BY_CALLBACK);
}

TEST_F(Update, HostilePackagesStayInTheirFolder) {
    std::string countless = zip({{"Resources/a", "a"}});
    // The end record fills the last 22 bytes, and its entry counts, for this disk and in total,
    // are at 8 and 10. With both at zero the archive claims to be empty although it has an entry,
    // and must be refused.
    for (const int field : {8, 10}) countless[countless.size() - 22 + field] = 0;
    const std::string good = zip({{"Resources/a", "a"}});
    // The versions rise only after a case that succeeds, since a refused package leaves 1.1 still
    // to be installed. A package named like the save may be applied, but its download must not
    // land on the save. A leading slash is taken as relative to the update's folder.
    const struct {
        Package package;
        int error;
    } cases[] = {
        {{"1.1", zip({{"../userdata.db", "stolen"}})}, 1003},
        {{"1.1", zip({{"Resources/../../userdata.db", "stolen"}})}, 1003},
        {{"1.1", zip({{std::string(2000, 'n'), ""}, {"Resources/a", "a"}})}, 1003},
        {{"1.1", countless}, 1003},
        {{"1.1", good, "../saves/../../x"}, 1003},
        {{"1.1", good, "userdata.db"}, 0},
        {{"1.2", good, R"(userdata.db\u0000)"}, 0},
        {{"1.3", zip({{"/userdata.db", "below the folder"}})}, 0},
    };
    for (const auto& [package, error] : cases) {
        SCOPED_TRACE(package.name);
        publish({package});
        EXPECT_EQ(start(), (Outcome{UpdateMgr::DONE, error, 1, false}));
        EXPECT_EQ(Files::read(saves + "userdata.db"), "the save");
        EXPECT_THAT(leftovers(), IsEmpty());
    }
}

TEST_F(Update, NativeCodeComesOnlyOverASafeRoad) {
    // Just the first has a library; the second has ".so" in the middle of a picture's name.
    const Package program{"1.1", zip({{"lib/x.so", "new"}, {"Resources/Food.csv", "first"}})};
    const Package data{"1.2", zip({{"Resources/btn.sort.png", ""}, {"Resources/Food.csv", "second"}})};
    // Reaches the same server over plain http, but under an address other than the loopback one
    // used elsewhere.
    const std::string unsafe = "http://0.0.0.0:" + std::to_string(server.port()) + "/";
    publish({program, data});

    settings(unsafe);
    // The program package comes first and is refused, so the data package after it isn't applied
    // either. The count is of packages found, not of those installed.
    EXPECT_EQ(start(), (Outcome{UpdateMgr::DONE, 1003, 2, false}));
    EXPECT_EQ(Files::read("Food.csv"), "packaged");
    EXPECT_FALSE(fs::exists(saves + "data/lib"));
    // Settings that came with an update name the safe address.
    fs::create_directories(saves + "data/Resources");
    // The address for the download must not be vouched for by settings that were downloaded
    // themselves.
    std::ofstream(saves + "data/Resources/update.json")
        << R"({"config": {"url": ")" << server.url("/") << R"("}})";
    EXPECT_EQ(start(), (Outcome{UpdateMgr::DONE, 1003, 2, false}));
    fs::remove(saves + "data/Resources/update.json");
    // So does the server's answer.
    settings(server.url("/"), true);
    server.answer("//cdnurl", HttpServer::file(unsafe));
    EXPECT_EQ(start(), (Outcome{UpdateMgr::DONE, 1003, 2, false}));
    EXPECT_FALSE(fs::exists(saves + "data/lib"));

    settings(server.url("/"));
    EXPECT_EQ(start(), (Outcome{UpdateMgr::DONE, 0, 2, true}));
    // Still "first", because the updater stops after a package that needs a restart, although it
    // counted two. The next start applies the second one.
    EXPECT_EQ(Files::read("Food.csv"), "first");
    EXPECT_EQ(Files::read(saves + "data/lib/x.so"), "new");
    // A picture with ".so" in its name restarts the game, too, but needs no safe road.
    settings(unsafe);
    EXPECT_EQ(start(), (Outcome{UpdateMgr::DONE, 0, 1, true}));
    EXPECT_EQ(Files::read("Food.csv"), "second");
    EXPECT_EQ(start(), (Outcome{UpdateMgr::DONE, 0, 0, false}));

    // The old library may be running.
    settings(server.url("/"));
    publish({{"1.3", zip({{"lib/x.so", "newer"}})}});
    EXPECT_EQ(start(), (Outcome{UpdateMgr::DONE, 0, 1, true}));
    EXPECT_EQ(Files::read(saves + "data/lib/x.so"), "new");
    // The new library is put beside the old one under a numbered name, instead of overwriting it.
    EXPECT_EQ(Files::read(saves + "data/lib/x1.so"), "newer");
}

// Kills the updater at varying moments of unpacking. Each file must then be wholly old or wholly
// new, though the set may be mixed, and a later start must bring everything up to date.
TEST_F(Update, SurvivesBeingKilled) {
    constexpr int count = 10;
    constexpr size_t size = 500000;
    const auto name = [](int i) { return "Resources/file" + std::to_string(i); };
    // Every file of a round is filled with one letter, A for round 0 and B for round 1, so its
    // first byte tells which round it came from.
    const auto publishRound = [&](int round) {
        Entries entries;
        for (int i = 0; i < count; ++i)
            entries.emplace_back(name(i), std::string(size, static_cast<char>('A' + round)));
        publish({{"1." + std::to_string(round + 1), zip(entries), "food.zip"}});
    };
    publishRound(0);
    ASSERT_EQ(start(), (Outcome{UpdateMgr::DONE, 0, 1, false}));

    // A fixed seed repeats the same delays in every run.
    srand(1);
    int interrupted = 0;
    for (int round = 1; round <= 12; ++round) {
        publishRound(round);
        int ends[2];
        ASSERT_EQ(pipe(ends), 0);
        // Not start, which would wait for the end. The report isn't read.
        const pid_t child = launch(ends[1]);
        const std::string first = saves + "data/" + name(0);
        while (Files::read(first)[0] != 'A' + round && waitpid(child, nullptr, WNOHANG) == 0) usleep(100);
        // The first file is new by now, or the child has ended. Up to 5 ms more spreads the kills
        // over the remaining files.
        usleep(static_cast<useconds_t>(rand() % 5000));
        kill(child, SIGKILL);
        waitpid(child, nullptr, 0);
        close(ends[0]);
        close(ends[1]);

        std::string kinds;
        for (int i = 0; i < count; ++i) {
            const std::string bytes = Files::read(saves + "data/" + name(i));
            // An empty file fails as well, since it is compared with a full length of question
            // marks.
            ASSERT_EQ(bytes, std::string(size, bytes.empty() ? '?' : bytes[0])) << "a cut or mixed file";
            if (kinds.find(bytes[0]) == std::string::npos) kinds += bytes[0];
        }
        // Two letters among the files mean that the kill fell between the first and the last.
        // Without enough of these the test would prove nothing.
        interrupted += kinds.size() > 1;
    }
    EXPECT_GT(interrupted, 2) << "the kills must hit the unpacking";
    publishRound(13);
    EXPECT_EQ(start(), (Outcome{UpdateMgr::DONE, 0, 1, false}));
    for (int i = 0; i < count; ++i) EXPECT_EQ(Files::read(saves + "data/" + name(i))[0], 'A' + 13);
    EXPECT_THAT(leftovers(), IsEmpty());
}

TEST(Versions, AreComparedPartByPart) {
    // Parts are compared as numbers, so 1.10 is above 1.9. An extra part doesn't make a version
    // newer: 1.2.1 is no update for 1.2. The last case has the smallest 32-bit number, where
    // comparing by subtraction would overflow.
    const struct {
        const char *version, *than;
        bool newer;
    } cases[] = {
        {"1.10", "1.9", true}, {"1.9", "1.10", false}, {"1.2.1", "1.2", false}, {"1.2", "1.2.0", false},
        {"2", "1.9.9", true},  {"1.0", "", true},      {"", "1.0", false},      {"-2147483648", "1", false},
    };
    for (const auto& [version, than, newer] : cases) {
        EXPECT_EQ(UpdateMgr::isUpdate(version, than), newer) << version << " and " << than;
    }
}

}  // namespace
