#pragma once

#include <functional>
#include <string>
#include <string_view>

namespace quorvel {

class TDataXStorage;
struct PossibleValue;

// Holds an input file that is open for reading against the table of possible values. While it lives it also says what
// is read as something else than the file seems to say. Its lines name file, key and value.
class InputCheck {
 public:
  using Say = std::function<void(const std::string& line)>;

  InputCheck(TDataXStorage& file, const std::string& path, Say say = SayInLog);
  ~InputCheck();
  InputCheck(const InputCheck&) = delete;
  InputCheck& operator=(const InputCheck&) = delete;

  void CheckEnd() const;  // says when the file is cut off, or an element isn't closed

  // The whole file, with its end. Values that take their default count as missing from then on. False when the run must
  // be refused. No element may be mandatory yet.
  [[nodiscard]] bool CheckAll();

  // One occurrence of the selected element: an item of a database, which later lines name too. Returns why a run that
  // uses it must be refused; empty when it may.
  [[nodiscard]] std::string CheckItem(std::string_view element, int occurrence, const std::string& ID);

 private:
  static void SayInLog(const std::string& line);
  std::string CheckElement(std::string_view element, int occurrence);
  std::string CheckKey(const PossibleValue& possible, const std::string& key, int occurrence);

  TDataXStorage& file_;
  std::string path_, place_;
  Say say_;
  bool checking_ = false;  // its own look at a value raises no doubts
};

}  // namespace quorvel
