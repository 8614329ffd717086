// Reads and writes bytes one after the other. Past the end, numbers are read as 0 and nothing is written.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

class CtrBuffer {
 public:
  CtrBuffer() = default;
  explicit CtrBuffer(int size, bool swap = false) { create(size, swap); }
  CtrBuffer(const void* data, int size, bool swap = false) { reset(data, size, swap); }

  // `swap` reverses the byte order of numbers.
  void create(int size, bool swap);                   // `size` bytes, all 0
  void reset(const void* data, int size, bool swap);  // copies the data
  bool reset();                                       // removes the data
  void release();

  bool reset_offset();
  void set_offset(int offset) { offset_ = offset; }
  int get_offset() const { return offset_; }
  const uint8_t* get_data() const { return bytes_.data(); }
  int get_size() const { return static_cast<int>(bytes_.size()); }

  int8_t read_byte() { return read<int8_t>(); }
  int16_t read_short() { return read<int16_t>(); }
  int32_t read_int() { return read<int32_t>(); }
  int64_t read_long() { return read<int64_t>(); }
  std::string read_array(int length);  // `length` bytes, or fewer where the data ends

  void write_byte(int8_t value) { write(value); }
  void write_short(int16_t value) { write(value); }
  void write_int(int32_t value) { write(value); }
  void write_array(const void* data, int length);

 private:
  template <class T>
  T read();
  template <class T>
  void write(T value);
  bool holds(int length) const;

  std::vector<uint8_t> bytes_;
  int offset_ = 0;
  bool swap_ = false;
};
