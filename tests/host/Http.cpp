#include "engine/net/Http.h"

#include <gmock/gmock.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <chrono>
#include <map>
#include <thread>

#include "engine/stage/Stage.h"

using engine::Http;
using engine::HttpAnswer;

namespace {

// Answers each path with the bytes given for it, and others not at all.
class Server {
public:
    explicit Server(std::map<std::string, std::string> answers)
        : answers(std::move(answers)), door(socket(AF_INET, SOCK_STREAM, 0)) {
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        socklen_t size = sizeof address;
        bind(door, reinterpret_cast<sockaddr*>(&address), size);
        listen(door, 8);
        getsockname(door, reinterpret_cast<sockaddr*>(&address), &size);
        root = "http://127.0.0.1:" + std::to_string(ntohs(address.sin_port));
        thread = std::thread([this] { serve(); });
    }
    ~Server() {
        shutdown(door, SHUT_RDWR);
        thread.join();
        close(door);
    }
    std::string url(const std::string& path) const { return root + path; }

private:
    void serve() {
        std::vector<int> waiting;
        for (int client; (client = accept(door, nullptr, nullptr)) >= 0;) {
            char request[4096];
            const ssize_t length = read(client, request, sizeof request);
            const std::string line(request, std::max<ssize_t>(length, 0));
            const auto answer = answers.find(line.substr(4, line.find(' ', 4) - 4));
            if (answer == answers.end()) {
                waiting.push_back(client);
                continue;
            }
            EXPECT_GT(write(client, answer->second.data(), answer->second.size()), 0);
            close(client);
        }
        for (const int client : waiting) close(client);
    }

    std::map<std::string, std::string> answers;
    int door;
    std::string root;
    std::thread thread;
};

TEST(HttpTest, EachRequestGetsOneAnswerOnTheRenderThread) {
    const std::string file("a\0b\n", 4);
    const Server server({
        {"/Notice.csv", "HTTP/1.1 200 OK\r\nContent-Length: 4\r\n\r\n" + file},
        {"/gone", "HTTP/1.1 404 Not Found\r\nContent-Length: 2\r\n\r\nno"},
        {"/cut", "HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\nhalf"},
    });
    std::map<std::string, HttpAnswer> answers;
    int count = 0;
    const std::thread::id here = std::this_thread::get_id();
    const auto keep = [&](const HttpAnswer& answer) {
        EXPECT_EQ(std::this_thread::get_id(), here);
        answers[answer.tag] = answer;
        ++count;
    };
    Http::get(server.url("/Notice.csv"), "file", &count, keep);
    Http::get(server.url("/gone"), "gone", nullptr, keep);
    Http::get(server.url("/cut"), "cut", nullptr, keep);
    Http::get("http://127.0.0.1:1/", "refused", nullptr, keep);
    Http::get("file:///etc/hostname", "local file", nullptr, keep);
    Http::get("", "no address", nullptr, keep);
    for (int i = 0; i < 1000 && count < 6; ++i) {
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
        engine::Stage::get().step(0);
    }

    EXPECT_EQ(count, 6);
    EXPECT_EQ(answers["file"].code, 200);
    EXPECT_EQ(answers["file"].body, file);
    EXPECT_EQ(answers["file"].userData, &count);
    EXPECT_EQ(answers["gone"].code, 404);
    for (const char* tag : {"cut", "refused", "local file", "no address"}) {
        EXPECT_EQ(answers[tag].code, 0) << tag;
        EXPECT_EQ(answers[tag].body, "") << tag;
    }
}

TEST(HttpTest, TheEndWaitsForNobody) {
    const Server server({});
    Http::get(server.url("/silent"), "", nullptr, [](const HttpAnswer&) { ADD_FAILURE(); });
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
    const auto start = std::chrono::steady_clock::now();
    Http::stop();
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(2));
    engine::Stage::get().step(0);
}

}  // namespace
