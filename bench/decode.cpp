/*
 * Times the deciphering of a resource file beside a plain copy of the same bytes, which shows what
 * allocating and moving the memory costs by itself.
 */
#include <benchmark/benchmark.h>

#include <cstdlib>
#include <cstring>
#include <string>

#include "game/app/Decode.h"

namespace {

// An enciphered file with a payload of that many bytes; what it holds doesn't matter here.
std::string file(uint32_t payload) {
    std::string bytes = "Brenlow-Tolva";
    bytes.resize(16);
    bytes += '\2';
    bytes.append(reinterpret_cast<const char*>(&payload), sizeof payload);
    // The payload starts at byte 25: 16 bytes of text padded with zeros, one byte, four of length
    // in the machine's own byte order, and four more that are filled like the payload.
    bytes.resize(25 + payload, 'x');
    return bytes;
}

void decipher(benchmark::State& state) {
    setResourceKey("0123456789");
    const std::string input = file(static_cast<uint32_t>(state.range(0)));
    for (auto _ : state) {
        unsigned char* output = nullptr;
        uint32_t length = 0;
        decodeXXTEA(reinterpret_cast<const unsigned char*>(input.data()), static_cast<uint32_t>(input.size()),
                    &output, &length);
        benchmark::DoNotOptimize(output);
        // Each round gets a new buffer, which has to go back here or memory would grow with the
        // iterations.
        std::free(output);
    }
    // Counts the payload alone, without the 25 bytes before it.
    state.SetBytesProcessed(state.iterations() * state.range(0));
}

void copy(benchmark::State& state) {
    const std::string input = file(static_cast<uint32_t>(state.range(0)));
    for (auto _ : state) {
        void* output = std::malloc(input.size());
        std::memcpy(output, input.data(), input.size());
        benchmark::DoNotOptimize(output);
        std::free(output);
    }
    state.SetBytesProcessed(state.iterations() * state.range(0));
}

}  // namespace

BENCHMARK(copy)->Arg(4 << 10)->Arg(1 << 20);
BENCHMARK(decipher)->Arg(4 << 10)->Arg(1 << 20);
BENCHMARK_MAIN();
