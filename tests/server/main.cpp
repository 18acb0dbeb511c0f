#include <unistd.h>

#include <cstdio>
#include <cstdlib>

#include "LocalServer.h"
#include "engine/core/Files.h"

// For playing by hand: server [PORT]. The game looks for port 8083. For another one put the address into a
// file "data/Resources/dir_url.json", as in Resources, in the folder that the game is started with (--data).
int main(int count, char** arguments) {
    const int port = count > 1 ? std::atoi(arguments[1]) : 8083;
    engine::Files::setResourceRoot(RESOURCES);
    const LocalServer server(
        [](const std::string& complaint) { std::fprintf(stderr, "%s\n", complaint.c_str()); }, "127.0.0.1",
        port);
    std::printf("listening on %s, end with Ctrl+C\n", server.address().c_str());
    pause();
}
