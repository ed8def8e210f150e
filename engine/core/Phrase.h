// A text for the player that remembers how it came about, and so is in the current language whenever it is
// read. A widget that is given one needs no word of a change of language:
//
//   title->Set(LanguageHelper::Text("barn") + ": " + ItemInfo::GetItemName(id));
//   title->Set(Phrase::Of([name] { return UpperCase(name); }));
//
// Made from a plain string it stays as it is, and so does a std::string made from it. Main thread only.
//
// Tags (RichText.h) count only in the game's own texts, in templates, and in Markup and Colored. In a string
// that becomes a phrase any other way they are shown as they stand, so what players wrote needs no care.
#pragma once
#include <functional>
#include <iosfwd>
#include <memory>
#include <string>
#include <string_view>

#include <fmt/format.h>

#include "engine/core/FieldTypes.h"

namespace engine {

class Phrase {
 public:
  // Stands unseen after each '<' that begins no tag.
  static constexpr std::string_view kNoTag = "\u2060";

  Phrase() = default;
  Phrase(std::string text);
  Phrase(std::string_view text) : Phrase(std::string(text)) {}
  Phrase(const char* text) : Phrase(std::string(text)) {}
  // Its tags count: never for anything that a player wrote.
  static Phrase Markup(std::string tagged);
  // `color` is "#RRGGBB" or a name.
  static Phrase Colored(std::string_view color, Phrase text);
  // What `say` returns, asked now and again after each change of language, so it owns all that it needs.
  // What it throws now goes to the caller; what it throws later is logged, and the old words stay.
  // It returns markup, so it is made of other phrases, not of strings from outside.
  static Phrase Of(std::function<std::string()> say);
  // For whoever keeps the texts: all phrases of this run are said anew when they are next read.
  static void LanguageChanged();

  // Valid until the phrase or the language changes.
  const std::string& Str() const;
  operator const std::string&() const { return Str(); }
  operator std::string_view() const { return Str(); }
  bool empty() const { return Str().empty(); }
  void clear() { *this = {}; }

  friend Phrase operator+(Phrase first, Phrase second) { return Join(std::move(first), std::move(second)); }
  Phrase& operator+=(Phrase more) { return *this = Join(std::move(*this), std::move(more)); }
  friend bool operator==(const Phrase& a, const Phrase& b) { return a.Str() == b.Str(); }
  friend std::ostream& operator<<(std::ostream& out, const Phrase& phrase);

 private:
  static Phrase Join(Phrase first, Phrase second);

  mutable std::string text_;
  mutable int language_ = 0;  // how often it had changed when text_ was said
  std::shared_ptr<const std::function<std::string()>> say_;
};

// Templates set such fields; JSON passes them over.
struct PhraseType : ForeignType<PhraseType> {};
template <>
struct FieldKind<Phrase> {
  static constexpr PhraseType type{};
};

}  // namespace engine

template <>
struct fmt::formatter<engine::Phrase> : fmt::formatter<std::string_view> {
  auto format(const engine::Phrase& phrase, fmt::format_context& context) const {
    return fmt::formatter<std::string_view>::format(phrase.Str(), context);
  }
};
