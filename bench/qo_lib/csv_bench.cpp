/*
 * Times the parsing of a large table and the reading of its cells by column name. LargeTable
 * builds the text before the timed loops. The first benchmark parses it into a new table each
 * time, the second parses it once and then only looks up cells.
 */
#include "qo_lib/csv.h"

#include <benchmark/benchmark.h>

#include <cstdio>
#include <string>

using namespace qo_lib;

// A table as large as the game's largest: 10,000 records of 40 columns, some quoted.
static std::string LargeTable() {
    std::string text = "+ID";
    for (int column = 1; column < 40; ++column) text += ",column" + std::to_string(column);
    for (int line = 1; line <= 10000; ++line) {
        text += "\r\n" + std::to_string(line);
        for (int column = 1; column < 40; ++column) {
            text += column % 10 == 0 ? ",\"" + std::to_string(line) + '"' : "," + std::to_string(line * column);
        }
    }
    return text;
}

static void LoadLargeCsv(benchmark::State& state) {
    const std::string text = LargeTable();
    for (auto _ : state) {
        QoCsv table;
        benchmark::DoNotOptimize(table.LoadFile(text.c_str()));
    }
}
BENCHMARK(LoadLargeCsv)->Unit(benchmark::kMillisecond);

static void ReadLargeCsvByColumnName(benchmark::State& state) {
    QoCsv table;
    table.LoadFile(LargeTable().c_str());
    // Row 0 holds the column names that the lookups below need, so the data starts at row 1.
    table.SetTitleLine(0);
    std::string names[40] = {"ID"};
    for (int column = 1; column < 40; ++column) names[column] = "column" + std::to_string(column);
    for (auto _ : state) {
        for (int line = 1; line < table.Size(); ++line) {
            for (const std::string& name : names) benchmark::DoNotOptimize(table[line][name].Int());
        }
    }
}
BENCHMARK(ReadLargeCsvByColumnName)->Unit(benchmark::kMillisecond);
