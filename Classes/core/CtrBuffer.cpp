#include "core/CtrBuffer.h"

#include <algorithm>
#include <cstring>

void CtrBuffer::create(int size, bool swap) {
  bytes_.assign(std::max(size, 0), 0);
  offset_ = 0;
  swap_ = swap;
}

void CtrBuffer::reset(const void* data, int size, bool swap) {
  create(size, swap);
  if (size > 0) std::memcpy(bytes_.data(), data, size);
}

bool CtrBuffer::reset() {
  if (bytes_.empty()) return false;
  release();
  return true;
}

void CtrBuffer::release() { create(0, false); }

bool CtrBuffer::reset_offset() {
  if (bytes_.empty()) return false;
  offset_ = 0;
  return true;
}

bool CtrBuffer::holds(int length) const {
  return offset_ >= 0 && length >= 0 && offset_ <= get_size() && length <= get_size() - offset_;
}

template <class T>
T CtrBuffer::read() {
  uint8_t raw[sizeof(T)] = {};
  if (holds(sizeof(T))) std::memcpy(raw, bytes_.data() + offset_, sizeof(T));
  if (swap_) std::reverse(raw, raw + sizeof(T));
  offset_ += sizeof(T);
  T value;
  std::memcpy(&value, raw, sizeof(T));
  return value;
}

template <class T>
void CtrBuffer::write(T value) {
  uint8_t raw[sizeof(T)];
  std::memcpy(raw, &value, sizeof(T));
  if (swap_) std::reverse(raw, raw + sizeof(T));
  write_array(raw, sizeof(T));
}

template int8_t CtrBuffer::read<int8_t>();
template int16_t CtrBuffer::read<int16_t>();
template int32_t CtrBuffer::read<int32_t>();
template int64_t CtrBuffer::read<int64_t>();
template void CtrBuffer::write<int8_t>(int8_t);
template void CtrBuffer::write<int16_t>(int16_t);
template void CtrBuffer::write<int32_t>(int32_t);
template void CtrBuffer::write<int64_t>(int64_t);

std::string CtrBuffer::read_array(int length) {
  if (length < 1) return {};
  std::string result;
  if (holds(0)) {
    int there = std::min(length, get_size() - offset_);
    result.assign(reinterpret_cast<const char*>(bytes_.data()) + offset_, there);
  }
  offset_ += length;
  return result;
}

void CtrBuffer::write_array(const void* data, int length) {
  if (holds(length)) std::memcpy(bytes_.data() + offset_, data, length);
  offset_ += length;
}
