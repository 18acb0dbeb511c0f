/*
 * Compares two ways through the same generated text of 100,000 rows: splitBytes only finds the
 * cells, as a lower bound, while readTable runs the game's own parser. Both build the text outside
 * the timed loop and report rows and bytes.
 */
#include <benchmark/benchmark.h>

#include <cstring>
#include <string>

#include "game/table/BuildInsTable.h"

namespace {

constexpr int rows = 100'000;

// Buildings as the real table holds them.
std::string makeText() {
    std::string text =
        "id,gateId,attrId,maxLevel,startPeople,camp,express,aiList,modeTarget,guardTarget\nheader\n";
    for (int row = 1; row <= rows; ++row) {
        // Whole-number division gives a hundred rows the same second cell: row 250 begins
        // 250,1030,1001,5,10,0.
        text += std::to_string(row) + "," + std::to_string(1010 + row / 100 * 10) + ",1001,5," +
                std::to_string(row % 60) + "," + std::to_string(row % 5) + ",2,101+102+201,1,0,10,0\n";
    }
    return text;
}

// What any reader has to do at least: find the lines and their cells.
void splitBytes(benchmark::State& state) {
    const std::string text = makeText();
    for (auto _ : state) {
        size_t cells = 0;
        const char* start = text.data();
        // Stops at the null that ends the string. The text ends in a line break, so the last cell
        // is counted as well.
        for (const char* at = start; *at; ++at) {
            if (*at != ',' && *at != '\n') continue;
            benchmark::DoNotOptimize(std::string_view(start, at));
            ++cells;
            start = at + 1;
        }
        benchmark::DoNotOptimize(cells);
    }
    state.SetItemsProcessed(state.iterations() * rows);
    state.SetBytesProcessed(state.iterations() * text.size());
}
BENCHMARK(splitBytes)->Unit(benchmark::kMillisecond);

void readTable(benchmark::State& state) {
    const std::string text = makeText();
    for (auto _ : state) {
        BuildInsTable table;
        table.parseFromBuffer(text.c_str(), 2);
        // Asking for the last id shows that the parser came to the end.
        if (!table.getBuildInsByID(rows)) state.SkipWithError("the last row is missing");
    }
    state.SetItemsProcessed(state.iterations() * rows);
    state.SetBytesProcessed(state.iterations() * text.size());
}
BENCHMARK(readTable)->Unit(benchmark::kMillisecond);

}  // namespace

BENCHMARK_MAIN();
