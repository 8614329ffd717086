#include "SoundSteps.h"

#include <algorithm>
#include <atomic>
#include <cstdio>

#include "OggFile.h"
#include "Score.h"
#include "pictures/Parallel.h"
#include "pictures/PictureList.h"

bool makeSounds(const MakerPaths& paths) {
  std::vector<Score> scores;
  if (!readScores(paths.source / "sounds", scores)) return false;
  // Begins with the music, which takes longest.
  std::stable_partition(scores.begin(), scores.end(), [](const Score& score) { return score.music; });
  std::atomic<bool> good = true;
  inParallel(scores.size(), [&](size_t i) {
    std::string problem;
    Track track = playScore(scores[i], problem);
    if (!problem.empty()) std::fprintf(stderr, "%s\n", problem.c_str());
    if (!problem.empty() || !saveOgg(track, paths.out / packagePath(scores[i].path))) good = false;
  });
  return good;
}
