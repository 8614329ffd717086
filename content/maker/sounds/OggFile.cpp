#include "OggFile.h"

#include <vorbis/vorbisenc.h>

#include <algorithm>
#include <string>

#include "pictures/Picture.h"

namespace {

constexpr float kQuality = 0.35f;

class Encoder {
 public:
  Encoder() {
    vorbis_info_init(&info_);
    ready_ = vorbis_encode_init_vbr(&info_, 2, kSampleRate, kQuality) == 0;
    vorbis_comment_init(&comment_);
    vorbis_analysis_init(&state_, &info_);
    vorbis_block_init(&state_, &block_);
    ogg_stream_init(&stream_, 1);
  }
  ~Encoder() {
    ogg_stream_clear(&stream_);
    vorbis_block_clear(&block_);
    vorbis_dsp_clear(&state_);
    vorbis_comment_clear(&comment_);
    vorbis_info_clear(&info_);
  }

  bool encode(const Track& track, std::string& bytes) {
    if (!ready_) return false;
    ogg_packet head, comments, books;
    vorbis_analysis_headerout(&state_, &comment_, &head, &comments, &books);
    for (ogg_packet* packet : {&head, &comments, &books}) ogg_stream_packetin(&stream_, packet);
    ogg_page page;
    while (ogg_stream_flush(&stream_, &page)) append(page, bytes);
    constexpr size_t kPortion = 4096;
    for (size_t at = 0; at < track.size(); at += kPortion) {
      size_t count = std::min(kPortion, track.size() - at);
      float** buffer = vorbis_analysis_buffer(&state_, static_cast<int>(count));
      std::copy_n(track.left.begin() + static_cast<long>(at), count, buffer[0]);
      std::copy_n(track.right.begin() + static_cast<long>(at), count, buffer[1]);
      vorbis_analysis_wrote(&state_, static_cast<int>(count));
      drain(bytes);
    }
    vorbis_analysis_wrote(&state_, 0);
    drain(bytes);
    return true;
  }

 private:
  static void append(const ogg_page& page, std::string& bytes) {
    bytes.append(reinterpret_cast<const char*>(page.header), static_cast<size_t>(page.header_len));
    bytes.append(reinterpret_cast<const char*>(page.body), static_cast<size_t>(page.body_len));
  }

  void drain(std::string& bytes) {
    ogg_packet packet;
    ogg_page page;
    while (vorbis_analysis_blockout(&state_, &block_) == 1) {
      vorbis_analysis(&block_, nullptr);
      vorbis_bitrate_addblock(&block_);
      while (vorbis_bitrate_flushpacket(&state_, &packet)) {
        ogg_stream_packetin(&stream_, &packet);
        while (ogg_stream_pageout(&stream_, &page)) append(page, bytes);
      }
    }
    while (ogg_stream_flush(&stream_, &page)) append(page, bytes);
  }

  vorbis_info info_;
  vorbis_comment comment_;
  vorbis_dsp_state state_;
  vorbis_block block_;
  ogg_stream_state stream_;
  bool ready_ = false;
};

}  // namespace

bool saveOgg(const Track& track, const std::filesystem::path& file) {
  std::string bytes;
  return Encoder().encode(track, bytes) && saveFile(file, bytes);
}
