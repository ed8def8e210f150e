/*
 * Turns keys into phrases by looking them up in LanguageManager's tables, and fills the places in
 * them with arguments. The lookups and the filling happen inside the functions given to
 * Phrase::Of, so they use the tables as they are when the phrase is evaluated. Fill passes through
 * FillOrRepair, which catches the errors of FillOnce, and Print turns a single argument into text.
 * Bad texts end in the log and are shown unfilled.
 */
#include "game/config/language/LanguageHelper.h"

#include <charconv>
#include <set>
#include <stdexcept>

#include "engine/core/Failure.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "game/base/kits/StringKit.h"
#include "game/config/language/Grammar.h"
#include "game/config/language/LanguageManager.h"

namespace game {

namespace {

// For a key of nothing but white space, first is the size and the last position wraps to 0, so
// substr starts at the end and gives "".
std::string Trimmed(std::string_view text) {
  constexpr std::string_view kSpace = " \t\r\n";
  const size_t first = std::min(text.find_first_not_of(kSpace), text.size());
  return std::string(text.substr(first, text.find_last_not_of(kSpace) + 1 - first));
}

// An empty text counts as missing. The pointer leads into the table, so copy the text before the
// table changes.
const std::string* Find(const LanguageManager::Texts& texts, const std::string& key) {
  const auto found = texts.find(key);
  return found == texts.end() || found->second.empty() ? nullptr : &found->second;
}

// The translators' tools leave this in texts that are still to be written.
bool IsUnwritten(const std::string& text) { return text.find("LangKey:") != text.npos; }

// Once for each key. Before the first pack has arrived, every text is missing.
void LogMissing(const LanguageManager::Texts& texts, const std::string& key) {
  // The set lives in Run under its own type and serves both tables, so a key missing from both is
  // logged once.
  struct MissingKeys : std::set<std::string> {};
  if (!texts.empty() && !key.empty() && Run::Get<MissingKeys>().insert(key).second)
    LogError("there is no text for {}", key);
}

// Reads the number at the front and leaves the rest: ",-6:D2" without its comma gives -6 and
// leaves ":D2". Throws when there are no digits or the number doesn't fit an int.
int TakeNumber(std::string_view& text) {
  int number = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  if (error != std::errc()) throw std::invalid_argument("a text has a place without a number");
  text.remove_prefix(size_t(end - text.data()));
  return number;
}

}  // namespace

Phrase LanguageHelper::Text(std::string_view key) {
  // The trimmed key is copied into the function because the phrase may outlive the caller's view.
  return Phrase::Of([key = Trimmed(key)] {
    const std::string* text = Find(LanguageManager::LanguageDic(), key);
    if (text && !IsUnwritten(*text)) return *text;
    LogMissing(LanguageManager::LanguageDic(), key);
    return Phrase(key).Str();
  });
}

bool LanguageHelper::TextIsExist(std::string_view key) {
  const std::string* text = Find(LanguageManager::LanguageDic(), Trimmed(key));
  return text && !IsUnwritten(*text);
}

Phrase LanguageHelper::LocalText(std::string_view key) {
  return Phrase::Of([key = Trimmed(key)] {
    const std::string* text = Find(LanguageManager::BuiltInTexts(), key);
    if (!text) LogMissing(LanguageManager::BuiltInTexts(), key);
    return text ? *text : std::string();
  });
}

// Text and arguments are owned by the function for the same reason. Arguments that are phrases are
// read again with it, so they follow the language too.
Phrase LanguageHelper::Fill(Phrase text, std::vector<Argument> args) {
  return Phrase::Of([text = std::move(text), args = std::move(args)] { return FillOrRepair(text, args); });
}

std::string LanguageHelper::FillOrRepair(const std::string& text, std::span<const Argument> args) {
  std::string filled = text, cause;
  const auto fills = [&](const std::string& form) {
    // A failure leaves filled untouched. The first cause is kept, so the log tells what is wrong
    // with the text as written and not with its repaired form.
    return Guard([&] { filled = FillOnce(form, args); },
                 [&](const Failure& failure) { cause = cause.empty() ? failure.message : cause; });
  };
  if (fills(text)) return filled;
  // Translators write "{}0" for "{0}".
  if (const size_t zero = text.find('0'); zero != text.npos && zero > 0) {
    std::string repaired = text;
    std::swap(repaired[zero - 1], repaired[zero]);
    if (fills(repaired)) return filled;
  }
  LogError("{}: \"{}\"", cause, text);
  return text;
}

// Copies up to the next brace, then handles that brace, until the text is used up. Values go
// straight to the result and aren't scanned again, so braces inside an argument do no harm.
std::string LanguageHelper::FillOnce(std::string_view text, std::span<const Argument> args) {
  std::string filled;
  while (!text.empty()) {
    const size_t brace = std::min(text.find_first_of("{}"), text.size());
    filled += text.substr(0, brace);
    text.remove_prefix(brace);
    if (text.empty()) break;
    // A doubled brace stands for a single one: "{{" gives "{".
    if (text.size() > 1 && text[0] == text[1]) {
      filled += text[0];
      text.remove_prefix(2);
      continue;
    }
    const size_t end = text.find('}');
    if (text[0] == '}' || end == text.npos) throw std::invalid_argument("a text has a brace too many");
    // For "{0,-6:D2}" this is "0,-6:D2": index 0, width -6 and format "D2".
    std::string_view place = text.substr(1, end - 1);
    text.remove_prefix(end + 1);

    const int index = TakeNumber(place);
    // TakeNumber accepts a minus sign, so the lower bound needs checking as well.
    if (index < 0 || size_t(index) >= args.size())
      throw std::invalid_argument(
          fmt::format("a text has a place for argument {} of {}", index, args.size()));
    int width = 0;
    if (place.starts_with(',')) {
      place.remove_prefix(1);
      width = TakeNumber(place);
    }
    if (!place.empty() && place[0] != ':')
      throw std::invalid_argument("a text has a place that makes no sense");
    const std::string value = Print(args[size_t(index)], place.substr(!place.empty()));
    // A negative width pads on the right, a positive one on the left, as in "{0,6}".
    filled += width < 0 ? fmt::format("{:<{}}", value, -width) : fmt::format("{:>{}}", value, width);
  }
  return filled;
}

std::string LanguageHelper::Print(const Argument& argument, std::string_view format) {
  // Prints without a format first and bends the result. The inner call ends there because "" isn't
  // grammar.
  if (IsGrammar(format)) return Bend(Print(argument, ""), format);
  if (const auto* text = std::get_if<Phrase>(&argument.value_)) return *text;
  const int64_t* whole = std::get_if<int64_t>(&argument.value_);
  const double real = whole ? double(*whole) : std::get<double>(argument.value_);
  if (format.empty()) return whole ? std::to_string(*whole) : fmt::format("{}", real);

  // "D2" and "00" ask for at least two digits, "F1" and "0.0" for one behind the point, "N0" for groups.
  const char kind = format[0] & ~0x20;
  int digits = 0;
  if (kind == 'D' || kind == 'F' || kind == 'N') {
    std::from_chars(format.data() + 1, format.data() + format.size(), digits);
    digits = std::clamp(digits, 0, 20);
    if (kind == 'N' && digits == 0) return StringKit::NumberStr(std::llround(real));
    // The sign takes one place of the width, so it is added for negative numbers: -5 with "D2"
    // gives "-05".
    if (kind == 'D' && whole) return fmt::format("{:0{}}", *whole, digits + (*whole < 0));
    return fmt::format("{:.{}f}", real, digits);
  }
  const size_t point = std::min(format.find('.'), format.size());
  const auto before = int(std::count(format.begin(), format.begin() + int(point), '0'));
  const auto behind = int(std::count(format.begin() + int(point), format.end(), '0'));
  // The width covers digits, point and sign. "00.0" has two zeros before and one behind, so 7.5
  // gets width 4 and becomes "07.5", and -7.5 gets width 5 and becomes "-07.5".
  return fmt::format("{:0{}.{}f}", real, before + behind + (behind > 0) + (real < 0), behind);
}

bool LanguageHelper::KeyExists(std::string_view key) {
  return LanguageManager::KeyExists(std::string(key)).has_value();
}

}  // namespace game
