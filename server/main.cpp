// The local server as a separate program.
#include <signal.h>

#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <string_view>

#include "LocalServer.h"

namespace {

int usage() {
  std::fprintf(
      stderr,
      "usage: server --data DIRECTORY --content DIRECTORY [--address 127.0.0.1] [--port N] [--trust-ids]\n"
      "Without a port it takes the one it had last time, or any free one at the first start.\n"
      "The environment's MG3_STORE_KEY is the store's key; without it the data directory keeps one.\n");
  return 2;
}

bool readOptions(int argc, char** argv, LocalServer::Options& options) {
  for (int i = 1; i < argc; ++i) {
    const std::string_view name = argv[i];
    if (name == "--trust-ids") {
      options.trustsAnyId = true;
      continue;
    }
    if (++i == argc) return false;
    const char* value = argv[i];
    char rest;
    if (name == "--data") {
      options.dataDirectory = value;
    } else if (name == "--content") {
      options.contentDirectory = value;
    } else if (name == "--address") {
      options.address = value;
    } else if (name != "--port" || std::sscanf(value, "%d%c", &options.port, &rest) != 1 ||
               options.port < 0 || options.port > 65535) {
      return false;
    }
  }
  return !options.dataDirectory.empty() && !options.contentDirectory.empty();
}

// Without --port, uses the last run's port, because games remember the server's address.
bool start(LocalServer& server, LocalServer::Options options) {
  const std::filesystem::path note = options.dataDirectory / "port";
  if (options.port == 0) std::ifstream(note) >> options.port;
  if (!server.start(options)) return false;
  std::ofstream(note) << server.port() << "\n";
  return true;
}

}  // namespace

int main(int argc, char** argv) {
  LocalServer::Options options;
  if (!readOptions(argc, argv, options)) return usage();
  if (const char* key = std::getenv("MG3_STORE_KEY")) options.storeKey = key;

  sigset_t ends;
  sigemptyset(&ends);
  for (int signal : {SIGINT, SIGTERM}) sigaddset(&ends, signal);
  pthread_sigmask(SIG_BLOCK, &ends, nullptr);

  LocalServer server;
  if (!start(server, options)) {
    std::fprintf(stderr, "The server cannot start: %s\n", server.getTrouble().c_str());
    return 1;
  }
  std::printf("%s\n", server.address().c_str());
  std::fflush(stdout);
  int signal;
  sigwait(&ends, &signal);
  return 0;
}
