#include "game/scene/bubbles/OneSpeaker.h"

#include <algorithm>
#include <tuple>
#include <utility>

#include "engine/core/Run.h"
#include "engine/platform/Input.h"
#include "game/player/bars/ResourceAnimController.h"
#include "game/player/level/LevelModule.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/scene/hud/PlayerUI.h"
#include "game/shell/GameManager.h"
#include "game/ui/UIModule.h"
#include "game/ui/WindowMotion.h"

namespace game {

std::vector<OneSpeaker::Asking>::iterator OneSpeaker::Find(const Object* words) {
  return std::ranges::find(asking_, words, [](const Asking& one) { return one.words.Get(); });
}

bool OneSpeaker::MaySpeak(Object& words, Rank rank) {
  auto known = Find(&words);
  if (known == asking_.end()) known = asking_.insert(known, {.words = &words});
  known->rank = rank;
  known->frame = Run::Get<Clock>().Frame();
  return speaker_ == &words;
}

bool OneSpeaker::IsCalm() {
  return !Run::Get<Input>().IsTouched() && WindowMotion::IsAllStill() &&
         !Run::Get<CameraPerspective>().GetCameraMove() && !Run::Get<ResourceAnimController>().IsCounting() &&
         !PlayerUI::IsComing() && !GameManager::LevelModule().IsAboutToTell();
}

void OneSpeaker::Choose() {
  constexpr double kSentence = 2, kTurn = 5;  // seconds, while others wait: anybody, or who are as important
  const uint64_t frame = Run::Get<Clock>().Frame();
  std::erase_if(asking_, [frame](const Asking& one) { return !one.words || one.frame + 1 < frame; });
  const auto next = std::ranges::max_element(asking_, {}, [this](const Asking& one) {
    const double said = one.goesOn ? kSentence : one.words == speaker_ ? HeardFor(*one.words) : INFINITY;
    return std::tuple(one.rank == Rank::Message, said < kSentence, one.rank, said < kTurn, -one.heard);
  });
  const UIModule& ui = GameManager::UIModule();
  const bool isAnybody = next != asking_.end() && !IsHushed() &&
                         (next->rank == Rank::Remark ? ui.IsPlayerLooking() : ui.IsPlayerThere());
  if (since_ < INFINITY && !(isAnybody && next->words == speaker_)) {
    if (const auto last = Find(speaker_.Get()); last != asking_.end())
      last->goesOn = !isAnybody || next->rank == Rank::Message;
    speaker_ = nullptr;
    since_ = INFINITY;
    freeFrom_ = Now() + kFarewell;
  }
  if (!isAnybody || Now() < freeFrom_) return;
  if (!speaker_ && next->rank != Rank::Message && !IsCalm()) return;
  if (!speaker_) since_ = Now();
  speaker_ = next->words;
  next->heard = Now();
  next->goesOn = false;
}

}  // namespace game
