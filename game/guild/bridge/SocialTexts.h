// The game's words for what the social client shows.
#pragma once
#include "game/socialsdk/SocialSdk.h"
#include "game/socialsdk/chat/ChatRecords.h"

namespace game {

struct ChatViewExt {
  // A message in one line. What players wrote is never markup.
  static Phrase GetContentText(const MsgStruct& message);
  static Phrase GetCardContent(const ChatCardElem& card);
  // The beginning of the text, about as wide as so many Latin letters.
  static std::string Excerpt(std::string_view text, int letters);
  // Sender and beginning of a message.
  static std::string GetQuoteText(const MsgStruct& message);
  // A member's name; the id, for somebody of whom nothing is stored.
  static std::string GetMemberName(const std::string& userId);
};

class DefaultSocialLocalizationImpl : public LocalizationInterface {
 public:
  // Empty for a key without a text.
  Phrase Get(std::string_view key) const override { return Get(key, {}); }
  Phrase Get(std::string_view key, const std::vector<Phrase>& arguments) const override;
  std::string GetContentText(const MsgStruct& message) const override;
};

struct LangData {
  std::string code, name;
  FIELDS(code, name)
};

// The languages that a clan may say it speaks, from Languages/manifest.json: Run::Get<LangManifest>().
struct LangManifest {
  LangManifest();
  // Empty for an unknown code.
  std::string GetLanguageStr(std::string_view code) const;

  std::vector<LangData> languages;
};

}  // namespace game
