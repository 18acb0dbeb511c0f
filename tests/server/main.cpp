#include <unistd.h>

#include <cstdio>
#include <cstdlib>

#include "LocalServer.h"
#include "Mischief.h"
#include "engine/core/Files.h"
#include "engine/core/LogFile.h"

// For playing by hand: server [PORT [SEED]]. The game looks for port 8083. For another one put the address
// into a file "data/Resources/dir_url.json", as in Resources, in the folder that the game is started with
// (--data). With a seed something goes wrong with the connections every few seconds.
int main(int count, char** arguments) {
    const int port = count > 1 ? std::atoi(arguments[1]) : 8083;
    engine::Files::setResourceRoot(RESOURCES);
    engine::writeLogTo("/dev/null");  // the terminal shows what went wrong
    LocalServer server([](const std::string& complaint) { std::fprintf(stderr, "%s\n", complaint.c_str()); },
                       "127.0.0.1", port);
    std::printf("listening on %s, end with Ctrl+C\n", server.address().c_str());
    std::fflush(stdout);
    if (count < 3) pause();
    for (Mischief mischief(server, unsigned(std::atoi(arguments[2])));; mischief.end()) {
        sleep(8);
        mischief.begin();
        sleep(2);
    }
}
