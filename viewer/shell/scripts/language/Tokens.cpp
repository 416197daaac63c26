#include "viewer/shell/scripts/language/Tokens.h"

#include <algorithm>
#include <charconv>

#include "common/text/Strings.h"
#include "viewer/shell/scripts/language/ScriptError.h"

namespace quorvel::script {
namespace {

constexpr std::string_view Keywords[] = {"AND", "BEGIN",  "BREAK", "CASE",  "CONST",     "CONTINUE", "DIV",
                                         "DO",  "DOWNTO", "ELSE",  "END",   "EXIT",      "FOR",      "FUNCTION",
                                         "IF",  "MOD",    "NOT",   "OF",    "PROCEDURE", "REPEAT",   "THEN",
                                         "TO",  "UNTIL",  "VAR",   "WHILE", "OR",        "XOR"};
constexpr std::string_view Punctuation[] = {":=", "<=", ">=", "<>", "..", "+", "-", "*", "/",
                                            "=",  "<",  ">",  "(",  ")",  ",", ";", ":", "."};

bool IsDigit(char c) { return c >= '0' && c <= '9'; }
bool IsLetter(char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c == '_'; }

class Scanner {
 public:
  explicit Scanner(std::string_view source) : rest_(source) {}

  Token Next() {
    SkipBlanksAndComments();
    if (rest_.empty()) return {Token::End, line_, "the end of the script"};
    if (IsLetter(At(0))) return Word();
    if (IsDigit(At(0))) return Number();
    if (At(0) == '$') return Hexadecimal();
    if (At(0) == '\'') return Text();
    for (const std::string_view symbol : Punctuation)
      if (rest_.starts_with(symbol)) return {Token::Symbol, line_, Take(symbol.size()), std::string(symbol)};
    throw ScriptError(line_, "unexpected character " + FirstCharacters(rest_, 1));
  }

 private:
  char At(std::size_t index) const { return index < rest_.size() ? rest_[index] : '\0'; }

  std::string Take(std::size_t length) {
    std::string taken(rest_.substr(0, length));
    rest_.remove_prefix(taken.size());
    line_ += static_cast<int>(std::ranges::count(taken, '\n'));
    return taken;
  }

  bool SkipComment(std::string_view open, std::string_view close) {
    if (!rest_.starts_with(open)) return false;
    const std::size_t end = rest_.find(close, open.size());
    if (end == std::string_view::npos) throw ScriptError(line_, "the comment is not closed");
    Take(end + close.size());
    return true;
  }

  void SkipBlanksAndComments() {
    while (!rest_.empty()) {
      if (static_cast<unsigned char>(At(0)) <= ' ')
        Take(1);
      else if (rest_.starts_with("//"))
        Take(rest_.find('\n'));
      else if (!SkipComment("{", "}") && !SkipComment("(*", "*)"))
        return;
    }
  }

  std::size_t EndOfDigits(std::size_t index) const {
    while (IsDigit(At(index))) ++index;
    return index;
  }

  std::size_t EndOfWord() const {
    std::size_t index = 1;
    while (IsLetter(At(index)) || IsDigit(At(index))) ++index;
    return index;
  }

  Token Word() {
    const std::string written = Take(EndOfWord()), key = ToUpper(written);
    if (key == "TRUE" || key == "FALSE") return {Token::Literal, line_, written, "", key == "TRUE"};
    return {std::ranges::count(Keywords, key) ? Token::Symbol : Token::Name, line_, written, key};
  }

  template <class Number>
  Token NumberToken(const std::string& written, std::size_t start, auto format) const {
    Number number{};
    const char* end = written.data() + written.size();
    const auto [stop, error] = std::from_chars(written.data() + start, end, number, format);
    if (error != std::errc{} || stop != end) throw ScriptError(line_, written + " is no number that can be held");
    return {Token::Literal, line_, written, "", number};
  }

  Token Hexadecimal() { return NumberToken<Whole>(Take(EndOfWord()), 1, 16); }

  Token Number() {
    const std::size_t whole = EndOfDigits(0);
    std::size_t end = whole;
    if (At(end) == '.' && IsDigit(At(end + 1))) end = EndOfDigits(end + 1);
    if (At(end) == 'e' || At(end) == 'E') {
      const std::size_t exponent = end + (At(end + 1) == '+' || At(end + 1) == '-' ? 2 : 1);
      if (IsDigit(At(exponent))) end = EndOfDigits(exponent);
    }
    return end == whole ? NumberToken<Whole>(Take(end), 0, 10)
                        : NumberToken<double>(Take(end), 0, std::chars_format::general);
  }

  Token Text() {
    std::size_t end = 0;
    do {
      end = rest_.find_first_of("'\n", end + 1);
      if (At(end) != '\'') throw ScriptError(line_, "the text is not closed");
    } while (At(++end) == '\'');
    if (end > MaxTextBytes) throw ScriptError(line_, "the text is too long");
    const std::string written = Take(end);
    return {Token::Literal, line_, written, "", ReplaceAll(written.substr(1, end - 2), "''", "'")};
  }

  std::string_view rest_;
  int line_ = 1;
};

}  // namespace

std::vector<Token> Tokenize(std::string_view source) {
  Scanner scanner(source);
  std::vector<Token> tokens;
  do tokens.push_back(scanner.Next());
  while (tokens.back().kind != Token::End);
  return tokens;
}

}  // namespace quorvel::script
