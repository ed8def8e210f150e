/*
 * Lists those who ask and gives one of them the word. MaySpeak only notes the rank and the frame
 * and answers with the choice already made, so a newcomer hears yes after a later Choose at the
 * earliest.
 */
#include "game/scene/bubbles/OneSpeaker.h"

#include <algorithm>
#include <tuple>
#include <utility>

#include "engine/core/Run.h"
#include "game/scene/Attention.h"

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

void OneSpeaker::Choose() {
  constexpr double kSentence = 2, kTurn = 5;  // seconds, while others wait: anybody, or who are as important
  const uint64_t frame = Run::Get<Clock>().Frame();
  // Who asked last in frame 9 stays in frame 10 and is dropped in 11.
  std::erase_if(asking_, [frame](const Asking& one) { return !one.words || one.frame + 1 < frame; });
  // Compared from left to right. Who waits has said INFINITY, so both time tests fail; who was cut
  // short counts as 2 seconds, passes only the test for 5 and so goes before those of the same
  // rank who wait.
  const auto next = std::ranges::max_element(asking_, {}, [this](const Asking& one) {
    const double said = one.goesOn ? kSentence : one.words == speaker_ ? HeardFor(*one.words) : INFINITY;
    return std::tuple(one.rank == Rank::Message, said < kSentence, one.rank, said < kTurn, -one.heard);
  });
  const auto& attention = Run::Get<Attention>();
  const bool isAnybody =
      next != asking_.end() &&
      attention.Admits(next->rank == Rank::Remark ? Interruption::Remark : Interruption::Help);
  // A finite since_ marks a speech that has not been closed yet, even if its speaker is gone.
  if (since_ < INFINITY && !(isAnybody && next->words == speaker_)) {
    if (const auto last = Find(speaker_.Get()); last != asking_.end())
      last->goesOn = !isAnybody || next->rank == Rank::Message;
    speaker_ = nullptr;
    since_ = INFINITY;
    freeFrom_ = Now() + kFarewell;
  }
  if (!isAnybody || Now() < freeFrom_) return;
  if (!speaker_ && next->rank != Rank::Message && !attention.IsCalm()) return;
  if (!speaker_) since_ = Now();
  speaker_ = next->words;
  next->heard = Now();
  next->goesOn = false;
}

}  // namespace game
