/*
 * Serves prepared bytes to HTTP clients in the test's own process. One thread accepts a connection
 * at a time, reads the request, notes its path and either sends the bytes kept for it or leaves
 * the client waiting. The test's thread may change the answers and read the noted paths meanwhile,
 * so both are guarded by one lock. The destructor ends the thread and with it the waiting
 * connections.
 */
#pragma once

#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <latch>
#include <map>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

// A small HTTP server on the loopback: answers each path with the bytes given for it, and others not at all.
class HttpServer {
public:
    using Answers = std::map<std::string, std::string>;

    // What a path answers in the usual case.
    static std::string file(const std::string& body) {
        return "HTTP/1.1 200 OK\r\nContent-Length: " + std::to_string(body.size()) + "\r\n\r\n" + body;
    }

    // The port is left at 0, so the system picks a free one, and getsockname then tells which.
    // Servers of several tests can thus run side by side.
    explicit HttpServer(Answers answers = {})
        : answers(std::move(answers)), door(socket(AF_INET, SOCK_STREAM, 0)) {
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        socklen_t size = sizeof address;
        bind(door, reinterpret_cast<sockaddr*>(&address), size);
        listen(door, 8);
        getsockname(door, reinterpret_cast<sockaddr*>(&address), &size);
        number = ntohs(address.sin_port);
        thread = std::thread([this] {
            begun.count_down();
            serve();
        });
        begun.wait();  // a process forked while a thread begins can hang
    }
    ~HttpServer() {
        // Makes the blocked accept fail, which ends the loop in serve(). The descriptor is closed
        // only after the join, so its number can't be reused while the thread still accepts on it.
        shutdown(door, SHUT_RDWR);
        thread.join();
        close(door);
    }

    int port() const { return number; }
    std::string url(const std::string& path) const {
        return "http://127.0.0.1:" + std::to_string(number) + path;
    }
    void answer(const std::string& path, const std::string& bytes) {
        const std::lock_guard guard(lock);
        answers[path] = bytes;
    }
    std::vector<std::string> asked() const {  // paths, in the order of the requests
        const std::lock_guard guard(lock);
        return paths;
    }

private:
    void serve() {
        std::vector<int> waiting;
        for (int client; (client = accept(door, nullptr, nullptr)) >= 0;) {
            char request[4096];
            const ssize_t length = read(client, request, sizeof request);
            // A failed read gives -1, which becomes an empty line here and an empty path below.
            const std::string line(request, std::max<ssize_t>(length, 0));
            std::string bytes;
            // Skips the four characters of "GET " and takes all up to the next space: in "GET
            // /gone HTTP/1.1" that space is at 9, so 5 characters remain, "/gone". A method of
            // another length would give a wrong path.
            if (note(line.substr(std::min<size_t>(line.size(), 4), line.find(' ', 4) - 4), bytes)) {
                send(client, bytes.data(), bytes.size(), MSG_NOSIGNAL);  // the other side may have gone
                close(client);
            } else {
                // Stays open so that the client sees neither bytes nor an end until the server
                // goes.
                waiting.push_back(client);
            }
        }
        for (const int client : waiting) close(client);
    }
    // Notes the path even if there is no answer for it. The bytes are copied under the lock, so
    // that sending them needs no lock.
    bool note(const std::string& path, std::string& bytes) {
        const std::lock_guard guard(lock);
        paths.push_back(path);
        const auto answer = answers.find(path);
        if (answer != answers.end()) bytes = answer->second;
        return answer != answers.end();
    }

    mutable std::mutex lock;
    Answers answers;
    std::vector<std::string> paths;
    int door, number = 0;
    std::latch begun{1};
    std::thread thread;
};
