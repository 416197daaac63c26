#include "kernel/model/input/InputCheck.h"

#include <algorithm>
#include <cmath>
#include <set>
#include <vector>

#include "common/keyedfile/DataXStorage.h"
#include "common/text/Lists.h"
#include "common/text/Numbers.h"
#include "kernel/model/Log.h"
#include "kernel/model/LogTexts.h"
#include "kernel/model/input/PossibleValues.h"

namespace quorvel {

namespace {

bool Lists(const char* list, std::string_view name) {
  CommaList names(list);
  for (std::string_view listed; names.Next(listed);)
    if (listed == name) return true;
  return false;
}

std::set<std::string> ElementsOfTable() {
  std::set<std::string> elements;
  for (const PossibleValue& possible : PossibleValues())
    for (const std::string& element : SplitCommaList(possible.elements)) elements.insert(element);
  return elements;
}

// As the reader of the key will get them; none when it is missing.
std::vector<float> ValuesOf(const TDataXStorage& file, int occurrence, const std::string& key, int count) {
  if (count != 1) return file.GetTagNumbers(occurrence, key);
  const float value = file.GetTagValueAsFloat(occurrence, key, std::nanf(""));
  return std::isnan(value) ? std::vector<float>() : std::vector{value};
}

// Default, Refusal or Own.
Remedy RemedyFor(const PossibleValue& possible, float value) {
  switch (possible.remedy) {
    case Remedy::OwnBelow:
      return value < possible.least ? Remedy::Own : Remedy::Default;
    case Remedy::OwnUpToZero:
      return value <= 0 ? Remedy::Own : Remedy::Default;
    case Remedy::OwnOrRefusal:
      return value <= 0 ? Remedy::Own : Remedy::Refusal;
    default:
      return possible.remedy;
  }
}

std::string RangeText(const PossibleValue& possible) {
  return ShortestText(float(possible.least)) + " to " + ShortestText(float(possible.most)) +
         (*possible.unit ? " " : "") + possible.unit;
}

}  // namespace

InputCheck::InputCheck(TDataXStorage& file, const std::string& path, Say say)
    : file_(file), path_(path), place_(path + ": "), say_(std::move(say)) {
  file_.SetDoubtReceiver([this](const std::string& sentence) {
    if (!checking_) say_("** " + place_ + sentence);
  });
}

InputCheck::~InputCheck() { file_.SetDoubtReceiver({}); }

void InputCheck::SayInLog(const std::string& line) {
  PostLogLine(line, line.starts_with("!!") ? fStError : fStWarning);
}

void InputCheck::CheckEnd() const {
  if (file_.HoldsSecondFile())
    say_("** " + path_ + " has a second file joined to its end. What that holds is not read");
  if (file_.IsCutOff())
    say_("** " + path_ + " is cut off: it doesn't end with </QUORVEL_Datafile>. What is lost counts as missing");
  else if (const std::string element = file_.FirstUnclosedElement(); !element.empty())
    say_("** " + place_ + "The element <" + element +
         ">, or a tag in it, isn't closed. All that follows in the file counts as a part of it");
}

bool InputCheck::CheckAll() {
  CheckEnd();
  bool usable = true;
  for (const std::string& element : ElementsOfTable())
    for (int n = 0, count = file_.Collectelements(element); n < count; ++n)
      if (const std::string refusal = CheckElement(element, n); !refusal.empty()) {
        say_("!! " + refusal + ". The run is refused");
        usable = false;
      }
  return usable;
}

std::string InputCheck::CheckItem(std::string_view element, int occurrence, const std::string& ID) {
  place_ = path_ + ", " + std::string(element) + " " + ID + ": ";
  const std::string refusal = CheckElement(element, occurrence);
  if (!refusal.empty()) say_("** " + refusal + ". No area can use this item");
  return refusal;
}

std::string InputCheck::CheckElement(std::string_view element, int occurrence) {
  checking_ = true;
  std::string refusal;
  for (const PossibleValue& possible : PossibleValues()) {
    const auto& [conditionKey, conditionValue] = possible.onlyIf;
    if (!Lists(possible.elements, element)) continue;
    if (conditionKey && file_.GetTagValueAsInt(occurrence, conditionKey, 0) != conditionValue) continue;
    for (const std::string& key : SplitCommaList(possible.keys))
      if (const std::string fault = CheckKey(possible, key, occurrence); refusal.empty()) refusal = fault;
  }
  checking_ = false;
  return refusal;
}

std::string InputCheck::CheckKey(const PossibleValue& possible, const std::string& key, int occurrence) {
  const std::vector<float> values = ValuesOf(file_, occurrence, key, possible.count);
  if (possible.count > 1 && !values.empty() && std::ssize(values) != possible.count)
    say_("** " + place_ + key + " has " + IntText(std::ssize(values)) + " values instead of " +
         IntText(possible.count));

  std::string first;  // that its reader will repair
  for (const float value : values) {
    if (value >= float(possible.least) && value <= float(possible.most)) continue;
    const std::string fault = place_ + key + " is " + ShortestText(value) + ", possible is " + RangeText(possible);
    const Remedy remedy = RemedyFor(possible, value);
    if (remedy == Remedy::Refusal) return fault;
    if (remedy == Remedy::Default) {
      say_("** " + fault + ". It takes its default");
      file_.IgnoreTag(occurrence, key);
      return "";
    }
    if (first.empty()) first = fault;
  }
  if (!first.empty()) say_("** " + first);
  return "";
}

}  // namespace quorvel
