#include <unistd.h>

#include <cstdio>

#include "LocalServer.h"
#include "engine/core/Files.h"

// For playing by hand. The game finds it through a file "data/Resources/dir_url.json" in the folder that it
// is started with (--data).
int main() {
    engine::Files::setResourceRoot(RESOURCES);
    const LocalServer server(
        [](const std::string& complaint) { std::fprintf(stderr, "%s\n", complaint.c_str()); }, "127.0.0.1",
        8083);
    std::printf("listening on %s, end with Ctrl+C\n", server.address().c_str());
    pause();
}
