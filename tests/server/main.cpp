/*
 * Runs the local server as a program of its own until it is killed. Without a seed it just waits
 * for a signal while the server works. With one, the main thread switches faults on and off in a
 * fixed rhythm.
 */
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <string>

#include "LocalServer.h"
#include "Mischief.h"
#include "engine/core/Files.h"
#include "engine/core/LogFile.h"

namespace {

constexpr const char* usage =
    "server [PORT [SEED]]: the small game server, for playing by hand\n"
    "  PORT   else 8083, where the game looks. For another one put the address into a file\n"
    "         \"data/Resources/dir_url.json\", as in Resources, in the folder that the game is\n"
    "         started with (--data)\n"
    "  SEED   something goes wrong with the connections every few seconds; another number,\n"
    "         other faults\n";

// Signs and empty arguments are refused too, so atoi gets nothing but digits.
bool isNumber(const std::string& text) {
    return !text.empty() && text.find_first_not_of("0123456789") == std::string::npos;
}

}  // namespace

int main(int count, char** arguments) {
    if (count > 3 || !std::all_of(arguments + 1, arguments + count, isNumber)) {
        std::fputs(usage, stderr);
        return 2;
    }
    const int port = count > 1 ? std::atoi(arguments[1]) : 8083;
    engine::Files::setResourceRoot(RESOURCES);
    engine::writeLogTo("/dev/null");  // the terminal shows what went wrong
    LocalServer server([](const std::string& complaint) { std::fprintf(stderr, "%s\n", complaint.c_str()); },
                       "127.0.0.1", port);
    std::printf("listening on %s, end with Ctrl+C\n", server.address().c_str());
    // Into a pipe stdout is buffered, and the program isn't meant to reach an exit that would
    // write the line out.
    std::fflush(stdout);
    if (count < 3) {
        server.setMatches(2, 600);  // a window may stay minimised for minutes
        pause();
    }
    // A round takes ten seconds: eight undisturbed, then two between begin and end.
    for (Mischief mischief(server, unsigned(std::atoi(arguments[2])));; mischief.end()) {
        sleep(8);
        mischief.begin();
        sleep(2);
    }
}
