#pragma once

#include <gtest/gtest.h>

#include "LocalServer.h"

// A local server whose complaints fail the running test.
struct TestServer : LocalServer {
    explicit TestServer(const std::string& host = "127.0.0.1", int port = 0)
        : LocalServer([](const std::string& complaint) { ADD_FAILURE() << complaint; }, host, port) {}
};
