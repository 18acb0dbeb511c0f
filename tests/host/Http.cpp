/*
 * Runs the HTTP client against a small server in the same process and checks what its answers
 * carry and on which thread they arrive. The tests sleep to let requests proceed and step the
 * stage to receive the answers. A request that fails still gets its one answer, with code 0 and an
 * empty body, while a stopped client must not answer any more.
 */
#include "engine/net/Http.h"

#include <gtest/gtest.h>

#include <chrono>
#include <map>
#include <thread>

#include "HttpServer.h"
#include "engine/stage/Stage.h"

using engine::Http;
using engine::HttpAnswer;

namespace {

TEST(HttpTest, EachRequestGetsOneAnswerOnTheRenderThread) {
    // The length is given because a plain literal would end at the zero byte.
    const std::string file("a\0b\n", 4);
    const HttpServer server({
        {"/Notice.csv", HttpServer::file(file)},
        {"/gone", "HTTP/1.1 404 Not Found\r\nContent-Length: 2\r\n\r\nno"},
        {"/cut", "HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\nhalf"},
        {"/large", HttpServer::file(std::string(100'000, '\n'))},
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
    Http::get(server.url("/large"), "large", nullptr, keep);
    Http::get("http://127.0.0.1:1/", "refused", nullptr, keep);
    Http::get("file:///etc/hostname", "local file", nullptr, keep);
    Http::get("", "no address", nullptr, keep);
    // At most 1000 rounds of 5 ms, so a lost answer fails the count after some five seconds
    // instead of hanging.
    for (int i = 0; i < 1000 && count < 7; ++i) {
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
        engine::Stage::get().step(0);
    }

    EXPECT_EQ(count, 7);
    EXPECT_EQ(answers["file"].code, 200);
    EXPECT_EQ(answers["file"].body, file);
    EXPECT_EQ(answers["file"].userData, &count);
    EXPECT_EQ(answers["gone"].code, 404);
    // "cut" brings 4 of 100 promised bytes and "large" all of its 100,000, yet both count as
    // failures despite their status 200.
    for (const char* tag : {"cut", "large", "refused", "local file", "no address"}) {
        EXPECT_EQ(answers[tag].code, 0) << tag;
        EXPECT_EQ(answers[tag].body, "") << tag;
    }
}

TEST(HttpTest, TheEndWaitsForNobody) {
    const HttpServer server;
    Http::get(server.url("/silent"), "", nullptr, [](const HttpAnswer&) { ADD_FAILURE(); });
    // Gives the request time to get under way, so that the stop meets one that is still waiting
    // for its answer.
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
    const auto start = std::chrono::steady_clock::now();
    Http::stop();
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(2));
    engine::Stage::get().step(0);
}

}  // namespace
