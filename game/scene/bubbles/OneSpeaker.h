// Who has the word on the island: one at a time, whether the fairy, people, animals or a short message.
// Whoever has something to say asks in every frame, and shows it only while the answer is yes:
//
//   const bool isHeard = Run::Get<OneSpeaker>().MaySpeak(*words, OneSpeaker::Rank::Remark);
//
// Words begin when those of before have gone, and all is calm. Then they are left to be read: only a message
// or a window cuts them short, and they go on after that. Who comes later has to be more important, or waits
// for a turn. Nobody talks to players who look at something else: at a window, or at what is celebrated.
// While they have work in their hands they hear only what may be about that: lessons and messages.
#pragma once
#include <cmath>
#include <vector>

#include "engine/core/Clock.h"
#include "engine/scene/Object.h"

namespace game {

class OneSpeaker {
 public:
  enum class Rank { Remark, Lesson, Message };  // the last goes first
  static constexpr float kFarewell = 0.2f;      // seconds until the words of before have gone

  bool MaySpeak(Object& words, Rank rank);
  // For so many seconds they have had the word: 0 for whoever waits.
  double HeardFor(const Object& words) const { return speaker_ == &words ? Now() - since_ : 0; }
  // Nobody speaks, and the last words have gone.
  bool IsSilent() const { return !speaker_ && Now() >= freeFrom_; }
  // Gives the word to one of those who ask. Called once in each frame, also when nobody does.
  void Choose();

 private:
  struct Asking {
    Ref<Object> words;
    Rank rank;
    uint64_t frame = 0;   // in which they asked last
    double heard = -1e9;  // when they had the word last
    bool goesOn = false;  // they were cut short
  };
  std::vector<Asking>::iterator Find(const Object* words);
  static double Now() { return Run::Get<Clock>().Time(); }

  std::vector<Asking> asking_;
  Ref<Object> speaker_;
  double since_ = INFINITY;  // when somebody began, until that is noticed to be over
  double freeFrom_ = -1e9;
};

}  // namespace game
