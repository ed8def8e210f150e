/*
 * Keeps texts as markup and says translated ones anew. A plain string is escaped once, on
 * construction, while Markup stores its text untouched. A phrase from Of keeps its function, and
 * Str calls it again when the run's count of language changes differs from the one last seen.
 * Joining two phrases passes this on if either has a function.
 */
#include "engine/core/Phrase.h"

#include <ostream>

#include "engine/core/Failure.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"

namespace engine {
namespace {

struct Language {
  int changes = 0;
};

}  // namespace

Phrase::Phrase(std::string text) : text_(std::move(text)) {
  for (size_t at = 0; (at = text_.find('<', at)) != text_.npos;) {
    // Here `at` moves behind the '<', where the mark goes: "a<b" becomes "a<", the mark, "b". Text
    // that has the mark already gets no second one.
    if (!std::string_view(text_).substr(++at).starts_with(kNoTag)) text_.insert(at, kNoTag);
  }
}

Phrase Phrase::Markup(std::string tagged) {
  Phrase phrase;
  phrase.text_ = std::move(tagged);
  return phrase;
}

Phrase Phrase::Colored(std::string_view color, Phrase text) {
  return Markup(fmt::format("<color={}>", color)) + std::move(text) + Markup("</color>");
}

Phrase Phrase::Of(std::function<std::string()> say) {
  Phrase phrase = Markup(say());
  if (const Language* language = Run::Find<Language>()) phrase.language_ = language->changes;
  phrase.say_ = std::make_shared<const std::function<std::string()>>(std::move(say));
  return phrase;
}

void Phrase::LanguageChanged() { ++Run::Get<Language>().changes; }

const std::string& Phrase::Str() const {
  const Language* language = say_ ? Run::Find<Language>() : nullptr;
  // The new count is stored before the call, so a failure is logged once per change, not at each
  // read.
  if (language && std::exchange(language_, language->changes) != language->changes) {
    Guard([&] { text_ = (*say_)(); },
          [&](const Failure& failure) { LogError("\"{}\" stays in its language: {}", text_, failure); });
  }
  return text_;
}

Phrase Phrase::Join(Phrase first, Phrase second) {
  if (!first.say_ && !second.say_) return Markup(std::move(first.text_) + second.text_);
  return Of([first = std::move(first), second = std::move(second)] { return first.Str() + second.Str(); });
}

std::ostream& operator<<(std::ostream& out, const Phrase& phrase) { return out << phrase.Str(); }

}  // namespace engine
