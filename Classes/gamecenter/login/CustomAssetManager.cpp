#include "gamecenter/login/CustomAssetManager.h"

#include <curl/curl.h>
#include <unzip.h>

#include <algorithm>
#include <atomic>
#include <cstdio>
#include <deque>
#include <filesystem>
#include <mutex>
#include <optional>
#include <utility>

#include "engine/base/BusyWork.h"
#include "engine/scene/Director.h"
#include "engine/services/Files.h"
#include "engine/services/Http.h"

namespace fs = std::filesystem;

namespace {

constexpr const char* kArchive = "temp_file.zip";
constexpr const char* kUnfinished = "temp_file.part";
constexpr size_t kLongestName = 512, kBlock = 8192;
constexpr curl_off_t kLargestArchive = 512l << 20;
constexpr long kPatience = 30;  // seconds
constexpr int kVainTries = 5;
constexpr int kHalf = 50, kWhole = 100;

using File = std::unique_ptr<FILE, int (*)(FILE*)>;
File openFile(const std::string& path) { return {std::fopen(path.c_str(), "wbe"), std::fclose}; }
bool close(File& file) { return std::fclose(file.release()) == 0; }

}  // namespace

bool IsDirectory(const std::string& path) {
  std::error_code error;
  return fs::symlink_status(path, error).type() == fs::file_type::directory;
}

struct CustomAssetManager::Worker {
  enum What { Success, Progress, Error };
  struct Message {
    What what;
    int value = 0;  // a percentage, or an error code
  };

  const std::string url, path;
  std::atomic<bool> givenUp = false;
  CURLM* const multi = curl_multi_init();

  Worker(const std::string& from, const std::string& to) : url(from), path(to) {}
  ~Worker() { curl_multi_cleanup(multi); }

  void post(What what, int value = 0) {
    std::lock_guard lock(mutex_);
    messages_.push_back({what, value});
  }
  std::optional<Message> take() {
    std::lock_guard lock(mutex_);
    if (messages_.empty()) return std::nullopt;
    const Message message = messages_.front();
    messages_.pop_front();
    return message;
  }

  void run() {
    File file = openFile(path + kArchive);
    if (!file) return post(Error, kCreateFile);
    if (!download(file.get()) || !close(file)) return post(Error, kNetwork);
    if (unpack()) {
      post(Success);
    } else {
      post(Error, kUncompress);
    }
  }

 private:
  bool download(FILE* file) {
    for (int vain = 0; !transfer(file); ++vain) {
      const long before = std::exchange(arrived_, std::ftell(file));
      if (arrived_ > before) vain = 0;
      if (givenUp || timedOut_ || vain == kVainTries) return false;
      curl_multi_poll(multi, nullptr, 0, static_cast<int>(pause.count()), nullptr);
    }
    return true;
  }

  // Uses curl's multi interface for this single transfer, since `stop` can wake it while it waits.
  bool transfer(FILE* file) {
    const std::unique_ptr<CURL, void (*)(CURL*)> handle(curl_easy_init(), curl_easy_cleanup);
    if (!handle || !multi) return false;
    curl_easy_setopt(handle.get(), CURLOPT_URL, url.c_str());
    curl_easy_setopt(handle.get(), CURLOPT_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(handle.get(), CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(handle.get(), CURLOPT_QUICK_EXIT, 1L);
    curl_easy_setopt(handle.get(), CURLOPT_CONNECTTIMEOUT, kPatience);
    curl_easy_setopt(handle.get(), CURLOPT_LOW_SPEED_LIMIT, 1L);
    curl_easy_setopt(handle.get(), CURLOPT_LOW_SPEED_TIME, kPatience);
    curl_easy_setopt(handle.get(), CURLOPT_MAXFILESIZE_LARGE, kLargestArchive);
    curl_easy_setopt(handle.get(), CURLOPT_RESUME_FROM_LARGE, curl_off_t{arrived_});
    curl_easy_setopt(handle.get(), CURLOPT_WRITEDATA, file);
    curl_easy_setopt(handle.get(), CURLOPT_NOPROGRESS, 0L);
    curl_easy_setopt(handle.get(), CURLOPT_XFERINFOFUNCTION, progress);
    curl_easy_setopt(handle.get(), CURLOPT_XFERINFODATA, this);
    if (curl_multi_add_handle(multi, handle.get()) != CURLM_OK) return false;
    int active = 1;
    while (active > 0 && !givenUp) {
      if (curl_multi_perform(multi, &active) != CURLM_OK) break;
      if (active > 0) curl_multi_poll(multi, nullptr, 0, 1000, nullptr);
    }
    int left = 0;
    const CURLMsg* message = curl_multi_info_read(multi, &left);
    const bool whole = message && message->msg == CURLMSG_DONE && message->data.result == CURLE_OK;
    timedOut_ = message && message->data.result == CURLE_OPERATION_TIMEDOUT;
    curl_multi_remove_handle(multi, handle.get());
    return whole;
  }

  static int progress(void* user, curl_off_t total, curl_off_t now, curl_off_t, curl_off_t) {
    auto* worker = static_cast<Worker*>(user);
    const curl_off_t before = worker->arrived_;
    const int percent = total > 0
                            ? static_cast<int>((before + std::min(now, total)) * kWhole / (before + total))
                            : std::max(worker->downloaded_, 0);
    if (percent != worker->downloaded_) worker->post(Progress, percent / 2);
    worker->downloaded_ = percent;
    return 0;
  }

  bool unpack() {
    const std::unique_ptr<void, int (*)(unzFile)> zip(unzOpen64((path + kArchive).c_str()), unzClose);
    unz_global_info64 info{};
    if (!zip || unzGetGlobalInfo64(zip.get(), &info) != UNZ_OK) return false;
    int unpacked = -1;
    for (uint64_t i = 0; i < info.number_entry; ++i) {
      if (i > 0 && unzGoToNextFile(zip.get()) != UNZ_OK) return false;
      if (givenUp || !unpackEntry(zip.get())) return false;
      const int percent = static_cast<int>(kWhole * (i + 1) / info.number_entry);
      if (percent != unpacked) post(Progress, kHalf + percent / 2);
      unpacked = percent;
    }
    return true;
  }

  bool unpackEntry(unzFile zip) {
    unz_file_info64 info{};
    char name[kLongestName] = {};
    if (unzGetCurrentFileInfo64(zip, &info, name, sizeof name, nullptr, 0, nullptr, 0) != UNZ_OK)
      return false;
    if (info.size_filename >= sizeof name || !isAllowed({name, info.size_filename})) return false;
    const std::string target = path + name;
    if (target.back() == '/') return createDirectory(target);
    if (!IsDirectory(fs::path(target).parent_path())) return false;
    std::error_code error;
    if (!copyEntry(zip)) {
      fs::remove(path + kUnfinished, error);
      return false;
    }
    fs::rename(path + kUnfinished, target, error);
    return !error;
  }

  static bool isAllowed(const std::string& name) {
    const fs::path plain = fs::path(name).lexically_normal();
    return staysInside(name) && plain != kArchive && plain != kUnfinished;
  }

  static bool createDirectory(const std::string& path) {
    std::error_code error;
    const fs::path plain = fs::path(path).parent_path();  // without the last slash
    if (fs::create_directory(plain, error)) fs::permissions(plain, fs::perms(0755), error);
    return IsDirectory(plain);
  }

  bool copyEntry(unzFile zip) {
    if (unzOpenCurrentFile(zip) != UNZ_OK) return false;
    File file = openFile(path + kUnfinished);
    char block[kBlock];
    int count = 0;
    bool good = file != nullptr;
    while (good && (count = unzReadCurrentFile(zip, block, sizeof block)) > 0) {
      good = !givenUp &&
             std::fwrite(block, 1, static_cast<size_t>(count), file.get()) == static_cast<size_t>(count);
    }
    if (file) good &= close(file);
    return (unzCloseCurrentFile(zip) == UNZ_OK) && good && count == 0;  // closing compares the checksum
  }

  std::mutex mutex_;
  std::deque<Message> messages_;
  int downloaded_ = -1;
  long arrived_ = 0;  // bytes that earlier tries have loaded
  bool timedOut_ = false;
};

// Hands the messages of the download thread to the delegate, one in each frame.
class CustomAssetManager::Helper : public Ref {
 public:
  explicit Helper(CustomAssetManager* manager) : manager_(manager) {}
  void start() {
    Director::instance().addFrameStep(this, [this](float) { update(); });
  }
  void stop() {
    manager_ = nullptr;
    Director::instance().removeFrameStep(this);
  }

 private:
  void update() {
    if (!manager_ || !manager_->worker_) return;
    const auto message = manager_->worker_->take();
    if (!message) return;
    CustomAssetManagerDelegateProtocol* delegate = manager_->delegate_;
    if (message->what == Worker::Success) manager_->handleUpdateSucceed();
    if (!delegate) return;
    switch (message->what) {
      case Worker::Success:
        return delegate->onSuccess();
      case Worker::Progress:
        return delegate->onProgress(message->value);
      case Worker::Error:
        return delegate->onError(static_cast<ErrorCode>(message->value));
    }
  }
  CustomAssetManager* manager_;
};

CustomAssetManager::CustomAssetManager(const std::string& packageUrl, const std::string& storagePath)
    : packageUrl_(packageUrl), helper_(new Helper(this)) {
  setStoragePath(storagePath);
  helper_->start();
}

CustomAssetManager::~CustomAssetManager() {
  helper_->stop();
  stop();
}

void CustomAssetManager::stop() {
  if (!thread_.joinable()) return;
  worker_->givenUp = true;
  curl_multi_wakeup(worker_->multi);
  thread_.join();
}

void CustomAssetManager::setStoragePath(const std::string& path) {
  storagePath_ = path;
  if (!path.empty() && path.back() != '/') storagePath_ += '/';
}

void CustomAssetManager::update() {
  stop();
  HttpClient::instance();  // initialises libcurl before the new thread uses it
  worker_ = std::make_shared<Worker>(packageUrl_, storagePath_);
  thread_ = std::thread([worker = worker_, busy = std::make_shared<BusyWork>()] { worker->run(); });
}

void CustomAssetManager::setSearchPath() { Files::instance().setSearchPath(storagePath_); }

void CustomAssetManager::handleUpdateSucceed() {
  setSearchPath();
  std::error_code error;
  fs::remove(storagePath_ + kArchive, error);
}
