// Measures how long it takes to open the game's databases and build all records. Limit: 100 ms.
#include <benchmark/benchmark.h>

#include <filesystem>

#include "data/DataManager.h"
#include "engine/base/Log.h"
#include "engine/services/Files.h"

namespace {

void loadAllRecords(benchmark::State& state) {
  for (auto _ : state) {
    DataManager::destroyInstance();
    benchmark::DoNotOptimize(DataManager::Instance().isLoaded());
  }
}
BENCHMARK(loadAllRecords)->Unit(benchmark::kMillisecond);

void lookUpARecord(benchmark::State& state) {
  for (auto _ : state) benchmark::DoNotOptimize(DataManager::Instance().getFixedObjData(60000));
}
BENCHMARK(lookUpARecord);

}  // namespace

int main(int argc, char** argv) {
  std::string directory = (std::filesystem::temp_directory_path() / "marrowgate-bench/").string();
  std::filesystem::create_directories(directory);
  Files::instance().setPackagePath(CONTENT_DIR);
  Files::instance().setWritablePath(directory);
  setLogListener([](LogPriority, const std::string&, const std::string&) {});
  benchmark::Initialize(&argc, argv);
  benchmark::RunSpecifiedBenchmarks();
  std::filesystem::remove_all(directory);
}
