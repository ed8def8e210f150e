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

Phrase Phrase::Of(std::function<std::string()> say) {
  Phrase phrase(say());
  if (const Language* language = Run::Find<Language>()) phrase.language_ = language->changes;
  phrase.say_ = std::make_shared<const std::function<std::string()>>(std::move(say));
  return phrase;
}

void Phrase::LanguageChanged() { ++Run::Get<Language>().changes; }

const std::string& Phrase::Str() const {
  const Language* language = say_ ? Run::Find<Language>() : nullptr;
  if (language && std::exchange(language_, language->changes) != language->changes) {
    Guard([&] { text_ = (*say_)(); },
          [&](const Failure& failure) { LogError("\"{}\" stays in its language: {}", text_, failure); });
  }
  return text_;
}

Phrase Phrase::Join(Phrase first, Phrase second) {
  if (!first.say_ && !second.say_) return std::move(first.text_) + second.text_;
  return Of([first = std::move(first), second = std::move(second)] { return first.Str() + second.Str(); });
}

std::ostream& operator<<(std::ostream& out, const Phrase& phrase) { return out << phrase.Str(); }

}  // namespace engine
