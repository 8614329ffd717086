// Measures how much memory the game takes in an hour of play: the real program plays hour.drive and draws
// every frame. Limit: 700 MB. The measurement takes some minutes.
#include <benchmark/benchmark.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <fstream>
#include <string>

namespace {

// The most memory that the process has taken, in MB.
double peakOf(pid_t process) {
  std::ifstream status("/proc/" + std::to_string(process) + "/status");
  for (std::string word; status >> word;) {
    double kilobytes = 0;
    if (word == "VmHWM:" && status >> kilobytes) return kilobytes / 1024;
  }
  return 0;
}

void hour(benchmark::State& state) {
  double peak = 0;
  for (auto _ : state) {
    const pid_t game = fork();
    if (game == 0) {
      execl(PROGRAM, PROGRAM, "--offscreen", "--fast", "--watched", "--account", "rosa", "--drive", SCRIPT,
            nullptr);
      _exit(127);
    }
    int status = 0;
    while (waitpid(game, &status, WNOHANG) == 0) {
      peak = std::max(peak, peakOf(game));
      usleep(20'000);
    }
    if (status != 0) state.SkipWithError("the script did not come to its end");
  }
  state.counters["MB"] = peak;
  if (peak > 700) state.SkipWithError(("the game held " + std::to_string(peak) + " MB").c_str());
}
BENCHMARK(hour)
    ->Name("an hour of play (limit 700 MB)")
    ->Iterations(1)
    ->UseRealTime()
    ->Unit(benchmark::kSecond);

}  // namespace

BENCHMARK_MAIN();
