/*
 * Fills a row with a counter's picture, label and number, looking the first two up by the
 * counter's id.
 */
#include "game/events/achievements/ExperienceItem.h"

#include "engine/core/Phrase.h"
#include "game/config/language/LanguageHelper.h"
#include "game/social/profile/MedalInfoDialog.h"

namespace game {

VIEW(ExperienceItem, View)

namespace {

struct Counter {
  ExperienceType type;
  const char *picture, *text;
};
// A new kind of counter needs an entry here, or its row shows a bare number.
constexpr Counter kCounters[] = {
    {ExperienceType::CompletedHarborOrderNum, "ship", "ach_experience_harbor_order_num"},
    {ExperienceType::CompletedTradeOrderNum, "plane", "ach_experience_trade_order_num"},
    {ExperienceType::HelpFriendNum, "friends", "ach_experience_help_friend_num"},
};

}  // namespace

void ExperienceItem::Awake() { medalBtn->onClick.Add(SwitchMedalDialog::ShowDialog); }

void ExperienceItem::Init(const ws::ExperienceInfo& counter) {
  // An id that isn't in the table gives the end of the array, which must not be dereferenced;
  // hence isKnown.
  const Counter* kind = std::ranges::find(kCounters, ExperienceType(counter.id()), &Counter::type);
  const bool isKnown = kind != std::end(kCounters);
  // Set both ways, so that a reused row gets its picture back.
  icon->object->SetActive(isKnown);
  if (isKnown) icon->sprite = kind->picture;
  label->Set(isKnown ? LanguageHelper::Text(kind->text) : Phrase());
  number->Set(std::to_string(counter.num()));
}

}  // namespace game
