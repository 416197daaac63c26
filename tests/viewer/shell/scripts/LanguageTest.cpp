#include <gmock/gmock.h>

#include <random>

#include "common/text/Strings.h"
#include "viewer/shell/scripts/language/Evaluator.h"
#include "viewer/shell/scripts/language/Operators.h"
#include "viewer/shell/scripts/language/ScriptError.h"
#include "viewer/shell/scripts/language/Tokens.h"

namespace quorvel::script {
namespace {

using testing::EndsWith;

// Knows "say", and stops a script that runs for long.
struct TestHost : Host {
  Getter jvInterpretGetValue(const std::string& identifier) override {
    ++lookUps;
    return [this, identifier](Arguments arguments) {
      if (identifier == "say")
        for (const Value& value : arguments) said += AsText(value) + "|";
      return Value{};
    };
  }
  Setter jvInterpretSetValue(const std::string&) override { return {}; }
  bool StopRequested() override { return ++questions > 3000; }

  std::string said;
  int lookUps = 0, questions = 0;
};

// What the script says, and then why it has stopped.
std::string Outcome(const std::string& source) {
  TestHost host;
  try {
    RunScript(source, host);
  } catch (const ScriptError& error) {
    host.said += error.what();
  }
  return host.said;
}

std::string Repeated(const std::string& text, int count) {
  std::string result;
  while (count-- > 0) result += text;
  return result;
}

TEST(ScriptLanguage, Expressions) {
  const std::pair<const char*, const char*> cases[] = {
      {"1 + 2 * 3 - 4, (1 + 2) * 3, 10 - 2 - 3, -2 * -3", "3|9|5|6|"},
      {"7 / 2, 7 div 2, -7 DIV 2, -7 mod 2, 1 / 3, 0.1 + 0.2", "3.5|3|-3|-1|0.333333333333333|0.3|"},
      {"$fF, 1e3, 2.5E-1, 9007199254740993 + 0", "255|1000|0.25|9007199254740993|"},
      {"1 < 2, 2 <= 1, 2 = 2.0, 'a' <> 'A', 'b' > 'ab', 3 >= 3", "True|False|True|True|True|True|"},
      {"true and not FALSE, true xor true, 6 and 3, 6 or 3, 6 xor 3, not 0", "True|False|2|7|5|-1|"},
      {"6 and 2 = 2, (1 < 2) = true, true and false = false, true = 1", "True|True|True|True|"},
      {"false and (1 / 0 > 0), true or (1 / 0 > 0)", "False|True|"},
      {"'it''s' + ' ' + '', '''', 'n = ' + 2", "it's |'|n = 2|"},
      {"nothing, nothing + 1, nothing() + 'a', not nothing, nothing = '', nothing = 0", "|1|a|True|True|True|"},
      {"IntToStr(12) + floattostr(0.5), StrToInt('$10') + StrToFloat(' 1.5')", "120.5|17.5|"},
      {"Abs(-3), Abs('2.5'), Sqr(3), Sqrt(2.25), Ln(Exp(2)), Sin(0), Cos(0), 4 * ArcTan(1)",
       "3|2.5|9|1.5|2|0|1|3.14159265358979|"},
      {"Round(2.5), Round(3.5), Trunc(-2.9)", "2|4|-2|"},
      {"Length('20 °C'), Copy('20 °C', 4, 9), Copy('abc', -1, 2), Copy('abc', 9, 1), Pos('C', '20 °C'), Pos('', 'a')",
       "5|°C|ab||5|0|"},
  };
  for (const auto& [expressions, said] : cases)
    EXPECT_EQ(Outcome("begin say(" + std::string(expressions) + ") end"), said) << expressions;
}

constexpr const char* Sample = R"(
  // all that the language has
  const Limit = 2 * 2; Half: single = 0.1;
  var i, n: integer; s: string; v: variant; b: boolean; r: real;
  function Even(k: integer): boolean; begin if k = 0 then Result := true else Even := Odd(k - 1) end;
  function Odd(const k: integer): boolean; begin Result := (k > 0) and Even(k - 1) end;
  procedure Count(n: integer; s: string);
  var i: integer;
  begin
    for i := n downto 0 do begin if i = 1 then exit; say(s + IntToStr(i)) end
  end;
  BEGIN { blocks } (* and comments *)
    say(i, s, v, b, r, Half);
    n := 2.5; s := 7; Count(3, 'c'); say(n, s + s, Even(10), Odd(10));
    for i := 1 to Limit do
      case i of 1, 9: say('one'); 2..3: continue; else say('more'); break end;
    for i := 1 to 0 do say('never');
    while n < 9 do begin n := n + 1; if n = 5 then break end;
    repeat n := n - 2; until n < 0;
    say(N)
  end.)";

TEST(ScriptLanguage, DeclarationsAndStatements) {
  EXPECT_EQ(Outcome(Sample), "0|||False|0|0.100000001490116|c3|c2|2|77|True|False|one|more|-1|");
}

TEST(ScriptLanguage, LooksEachNameUpOnce) {
  TestHost host;
  RunScript("var i: integer; begin for i := 1 to 100 do say(i) end;", host);
  EXPECT_EQ(host.lookUps, 1);
}

TEST(ScriptLanguage, FaultsNameTheirLine) {
  const std::pair<std::string, const char*> cases[] = {
      {"begin say(1);\nx := 2; say(3) end", "1|Script stopped in line 2: x is not a declared variable"},
      {"begin say(1)\n{\n}say(2) end", "line 3: expected \";\" or \"END\", but found say"},
      {"function f: real; begin\nResult := 0 end;\nbegin say(1 / f) end", "line 3: division by zero"},
      {"begin say(1 mod 0) end", "line 1: division by zero"},
      {"begin\nsay('a) end", "line 2: the text is not closed"},
      {"begin say(1 < 2 = true) end", BracketsNeeded},
      {"const d = 35;\nbegin\nif d > 20 and d < 30 then say(1) end",
       "line 3: each comparison needs brackets, as in (a > 1) and not (a > 2)"},
      {"const d = 35.5;\nbegin if (d > 40) and d < 30 then say(1) end", BracketsNeeded},
      {"const d = 35.5;\nbegin if (d > 20) or d = 0 then say(1) end", BracketsNeeded},
      {"const d = 35.5;\nbegin if d > 20 and true then say(1) end", BracketsNeeded},
      {"const d = 35.5;\nbegin if not d > 20 then say(1) end", BracketsNeeded},
      {"begin say(2.5 or 1) end", BracketsNeeded},
      {"begin (* end", "the comment is not closed"},
      {"begin end; say(1)", "expected the end of the script, but found say"},
      {"", "expected \"BEGIN\", but found the end of the script"},
      {"var a, A: real; begin end", "A is declared twice"},
      {"const c = 1; begin c := 2 end", "c is a constant"},
      {"begin break end", "break stands in no loop"},
      {"procedure p(a: real); begin end; begin p end", "p takes 1 argument, not 0"},
      {"begin Copy('a') end", "Copy takes 3 arguments, not 1"},
      {"begin Sqrt(-1) end", "square root of a negative number"},
      {"begin StrToInt('1x') end", "'1x' is not a whole number"},
      {"begin Round(1e300) end", "doesn't fit into a whole number"},
      {"begin say((-$7FFFFFFFFFFFFFFF - 1) div -1) end", "the number is too large"},
      {"begin while true do end", "Esc was pressed"},
      {"begin repeat until false end", "Esc was pressed"},
      {"procedure p; begin p end; begin p end", "too many calls inside each other"},
      {"var s: string; begin s := 'x'; while true do s := s + s end", "the text is too long"},
      {"begin say(" + Repeated("(", 100000), "too many levels inside each other"},
      {"begin say(" + Repeated("1+", 100000) + "1) end", "too many levels inside each other"},
      {Repeated("begin ", 100000), "too many levels inside each other"},
  };
  for (const auto& [source, ending] : cases) EXPECT_THAT(Outcome(source), EndsWith(ending)) << source.substr(0, 80);
}

// Whatever a script holds, it runs or ends with a ScriptError.
TEST(ScriptLanguage, SurvivesScrambledScripts) {
  std::vector<std::string> words;
  for (const Token& token : Tokenize(Sample)) words.push_back(token.written);
  words.pop_back();
  std::mt19937 random(1);
  int finished = 0;
  for (int round = 0; round < 4000; ++round) {
    std::vector<std::string> changed = words;
    for (int n = 0; n <= round % 3; ++n) changed[random() % words.size()] = words[random() % words.size()];
    std::string source;
    for (const std::string& word : changed) source += word + " ";
    if (round % 4 == 0) source[random() % source.size()] = static_cast<char>(random());
    finished += !ContainsIgnoringCase(Outcome(source), "Script stopped");
  }
  EXPECT_GT(finished, 40);
}

}  // namespace
}  // namespace quorvel::script
