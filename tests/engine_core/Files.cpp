/*
 * Tests how files are found, deciphered, read and written, using a real folder held by the
 * fixture. The fixture points the resource root there and resets the search paths for each test,
 * because static functions keep these settings from one test to the next. The tests write files,
 * change the paths or the decode hook, and compare what reading by relative or full path returns.
 */
#include "engine/core/Files.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstdlib>
#include <cstring>
#include <thread>

#include "TestFolder.h"
#include "engine/core/PropertyList.h"

using namespace engine;

namespace {

// The player record is read by a global object: before main() and before anybody has set a path.
const bool writableBeforeMain = Files::writableDirectory().ends_with("/") && !Files::exists("player record");

class FilesTest : public testing::Test {
protected:
    FilesTest() {
        Files::setResourceRoot(root);
        Files::setSearchPaths({""});
    }

    void write(const std::string& name, const std::string& text) { folder.write(name, text); }

    // Has to stand before root, which refers into it: members are built in the order of their
    // declaration.
    const TestFolder folder;
    const std::string& root = folder.path;
};

// Enciphered files begin with "#".
bool decode(const unsigned char* input, uint32_t length, unsigned char** output, uint32_t* outputLength) {
    if (input[0] != '#') return false;
    *outputLength = length - 1;
    *output = static_cast<unsigned char*>(malloc(length));
    // The buffer is one byte larger than the text, so a file of just "#" asks malloc for 1 byte
    // and not for 0, while its output length is 0. Nothing here frees the buffer; it belongs to
    // whoever receives the pointer.
    std::memcpy(*output, input + 1, length - 1);
    return true;
}

}  // namespace

TEST_F(FilesTest, AreSearchedInTheOrderOfThePaths) {
    EXPECT_TRUE(writableBeforeMain);
    const std::string update = root + "save/data/Resources";
    Files::addSearchPath("a");
    Files::addSearchPath("b/");
    // Each call puts its path before the earlier ones, so the update's b ends up first. Relative
    // paths are taken from the root, and a missing slash at the end is added.
    Files::addSearchPathInFront(update);
    Files::addSearchPathInFront(update + "/a");
    Files::addSearchPathInFront(update + "/b");
    const std::vector<std::string> order = {update + "/b/", update + "/a/", update + "/",
                                            root,           root + "a/",    root + "b/"};
    EXPECT_EQ(Files::searchPaths(), order);
    Files::setSearchPaths(Files::searchPaths());
    EXPECT_EQ(Files::searchPaths(), order);

    // Each file hides the ones further back as soon as it is there, in a directory that is new as well.
    EXPECT_EQ(Files::fullPath("ui/sure button.png"), "");
    EXPECT_FALSE(Files::exists("ui/sure button.png"));
    // Goes from the last path to the first. Each file holds the name of its own directory, so the
    // text that is read tells which copy was found.
    for (auto directory = order.rbegin(); directory != order.rend(); ++directory) {
        write(directory->substr(root.size()) + "ui/sure button.png", *directory);
        EXPECT_EQ(Files::fullPath("ui/sure button.png"), *directory + "ui/sure button.png");
        EXPECT_EQ(Files::read("ui/sure button.png"), *directory);
    }
    EXPECT_TRUE(Files::exists(root + "a/ui/sure button.png"));
    EXPECT_FALSE(Files::exists(root + "a/ui/Sure button.png"));
    EXPECT_FALSE(Files::exists("ui")) << "a folder is no file";
    EXPECT_EQ(Files::read("ui"), "");
    EXPECT_EQ(Files::read(""), "");
}

TEST_F(FilesTest, PassTheDecodeHook) {
    // The escape ends after three octal digits, so these are five bytes with a zero before the 3.
    // Without the length the string would stop at that zero.
    write("plain.csv", std::string("1,2\0003", 5));
    write("secret.csv", "#text");
    write("hollow.csv", "#");
    write("empty.csv", "");
    Files::setDecodeHook(decode);
    EXPECT_EQ(Files::read("plain.csv"), std::string("1,2\0003", 5));
    EXPECT_EQ(Files::read("secret.csv"), "text");
    EXPECT_EQ(Files::read(root + "secret.csv"), "text");
    EXPECT_EQ(Files::read("hollow.csv"), "");
    EXPECT_EQ(Files::read("empty.csv"), "");
}

// At every start the notice download changes the search paths while the update thread reads its settings.
TEST_F(FilesTest, AreReadByOneThreadWhileAnotherChangesThePaths) {
    write("update.json", "#{}");
    Files::setDecodeHook(decode);
    std::thread reader([] {
        for (int i = 0; i < 2000; ++i) ASSERT_EQ(Files::read("update.json"), "{}");
    });
    for (int i = 0; i < 200; ++i) {
        Files::addSearchPathInFront(Files::writableDirectory());
        // The root is in the list before and after each change, so a read that comes back empty
        // has met a half-made list.
        Files::setSearchPaths({"data", ""});
        Files::setDecodeHook(decode);
    }
    reader.join();
}

TEST_F(FilesTest, HoldNameListsAsPropertyLists) {
    write("names.plist", R"(<?xml version="1.0"?><!DOCTYPE plist><plist version="1.0"><dict>
        <key>1</key><string>包子</string> <!-- a dumpling -->
        <key>12</key><string>Rice &amp; Beans</string><key>3</key><string/></dict></plist>)");
    EXPECT_EQ(readPropertyList(Files::fullPath("names.plist")),
              (PropertyList{{"1", "包子"}, {"12", "Rice & Beans"}, {"3", ""}}));
    for (const char* other :
         {"", "<plist><array/></plist>", "<plist><dict><key>1</key></dict></plist>", "<dict/>",
          "<plist><dict><key>1</key><integer>2</integer></dict></plist>", "<plist><dict>"}) {
        write("other.plist", other);
        EXPECT_FALSE(readPropertyList(root + "other.plist")) << other;
    }
    EXPECT_FALSE(readPropertyList(""));
}

TEST_F(FilesTest, TheWritableDirectoryTakesNamesAppended) {
    Files::setWritableDirectory(root + "new/save");
    EXPECT_EQ(Files::writableDirectory(), root + "new/save/");
    // A stream creates no folders, so new/save must exist by now. The temporary stream closes at
    // the end of this statement, which writes the text out before it is read.
    std::ofstream(Files::writableDirectory() + "player") << "x";
    EXPECT_EQ(Files::read(Files::writableDirectory() + "/player"), "x");
}
