#pragma once

#include <cstdint>
#include <functional>
#include <istream>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace quorvel {

// Map files are a plain row of values. Each is a byte that tells its kind, then its data, lowest byte first.

class TWriter {
 public:
  explicit TWriter(std::function<void(std::string_view)> sink) : sink_(std::move(sink)), buffer_(1 << 16) {}

  void WriteInteger(int value);   // in the fewest bytes that hold it
  void WriteFloat(double value);  // in 80 bits
  void WriteBoolean(bool value);
  void WriteString(const std::string& text);

  void Flush();  // the sink gets the bytes in large pieces; this brings the last one

 private:
  char* Room(std::size_t count);
  void Put(char tag, auto number);

  std::function<void(std::string_view)> sink_;
  std::vector<char> buffer_;
  std::size_t used_ = 0;
};

// A value of another kind, the end of the file, or a count that can't be true.
struct StreamReadError : std::runtime_error {
  StreamReadError() : std::runtime_error("it is incomplete or damaged") {}
};

class TReader {
 public:
  explicit TReader(std::istream& source);

  int ReadInteger();
  double ReadFloat();  // also takes a double or an integer
  bool ReadBoolean();
  std::string ReadString();
  std::string ReadBytes(std::size_t count);  // as they stand

  // The number of things that follow, each of at least so many bytes.
  int ReadCount(int bytesEach);
  void Expect(double bytes) const;  // raises when the rest of the file is shorter

  std::int64_t Remaining() const { return unread_ + (end_ - next_); }

 private:
  template <class Number>
  Number Take();
  void Refill(std::size_t wanted);
  int IntegerOf(char tag);

  std::istream& source_;
  std::int64_t unread_;  // of the source
  std::vector<char> buffer_;
  const char *next_ = nullptr, *end_ = nullptr;
};

}  // namespace quorvel
