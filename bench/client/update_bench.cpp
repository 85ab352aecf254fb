/*
 * Measures how long an update package takes to install, against simply saving the same files. The
 * files and their zip are made once. Each iteration wipes the update folder, saves the files one
 * by one, writes the zip and installs it, and only the installation counts as the iteration's
 * time.
 */
#include <benchmark/benchmark.h>

#include <chrono>
#include <filesystem>
#include <fstream>
#include <random>

#include "client/update/package.h"
#include "client/update/staging.h"
#include "client/update/version_files.h"
#include "engine/host/headless.h"
#include "engine/services/saving.h"
#include "localserver/zip_writer.h"

namespace {

constexpr char kFolder[] = TOLVARNE_ASSETS "/../update_bench_files/";
constexpr size_t kFileCount = 200;
constexpr size_t kFileSize = 256 * 1024;

// 50 MB as a game's are: mostly pictures and sounds, which are packed already, and every tenth file a table.
std::vector<localserver::ZipEntry> MakeFiles() {
    // A fixed seed gives the same bytes on each run, so that results can be compared.
    std::minstd_rand chance(1);
    std::vector<localserver::ZipEntry> files;
    for (size_t i = 0; i < kFileCount; ++i) {
        std::string content(kFileSize, '\0');
        // Files 0, 10, 20 and so on draw from eight characters and pack well. The others are close
        // to random bytes and hardly shrink.
        for (char& byte : content) byte = static_cast<char>(i % 10 == 0 ? "0123,,,\n"[chance() % 8] : chance() >> 8);
        files.push_back({"file" + std::to_string(i), std::move(content)});
    }
    return files;
}

template <class Work>
double SecondsOf(Work work) {
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

// The goal: near what the disk takes to keep the same files, which is 1 in the column "disks".
void UnpackFiftyMegabytes(benchmark::State& state) {
    const engine::Headless host(TOLVARNE_ASSETS, kFolder, {960, 640});
    const std::vector<localserver::ZipEntry> files = MakeFiles();
    const std::string zip = localserver::MakeZip(files);
    const std::atomic<bool> stop{false};
    double disk = 0;
    double unpacking = 0;
    for (auto _ : state) {
        WipeUpdateFolder();
        disk += SecondsOf([&] {
            for (const localserver::ZipEntry& file : files) engine::SaveFile(kFolder + file.name, file.content);
        });
        // The stream is a temporary that closes at the end of this statement, so the zip is
        // complete on disk before the installation opens it.
        std::ofstream(PackagePath("1"), std::ios::binary) << zip;
        const double seconds = SecondsOf([&] { InstallPackage(PackagePath("1"), "1", stop); });
        if (GetLocalSubVersion() != "1") state.SkipWithError("the package was not installed");
        state.SetIterationTime(seconds);
        unpacking += seconds;
    }
    state.SetBytesProcessed(state.iterations() * kFileCount * kFileSize);
    // Both sums cover all iterations: 3 seconds of installing against 2 of saving gives 1.5.
    state.counters["disks"] = unpacking / disk;
    std::filesystem::remove_all(kFolder);
}
BENCHMARK(UnpackFiftyMegabytes)->UseManualTime()->Iterations(3)->Unit(benchmark::kMillisecond);

}  // namespace
