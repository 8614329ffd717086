// While one lives no file can grow, as when the device has no room left. Keep checks out of its life: their
// messages may go to a file.
#pragma once

#include <signal.h>
#include <sys/resource.h>

class FullDisk {
 public:
  FullDisk() {
    getrlimit(RLIMIT_FSIZE, &usual_);
    const rlimit full{0, usual_.rlim_max};
    setrlimit(RLIMIT_FSIZE, &full);
  }
  ~FullDisk() {
    setrlimit(RLIMIT_FSIZE, &usual_);
    signal(SIGXFSZ, signalled_);
  }
  FullDisk(const FullDisk&) = delete;

 private:
  void (*signalled_)(int) = signal(SIGXFSZ, SIG_IGN);
  rlimit usual_{};
};
