// What a lesson shows on the island: the fairy with her words, and a hand over the thing that the words are
// about. They come into sight together, once the player's gains have landed and the thing is so far inside
// the view that words and hand have room beside it. Until then her words call, from the screen's edge where
// the thing lies beyond, and fold into a cloud once the player has read them. A tap on words or cloud leads
// the view there.
#pragma once
#include <functional>
#include <optional>

#include "engine/core/Signal.h"
#include "engine/core/StopScope.h"
#include "engine/core/Task.h"
#include "game/tasks/tutorial/BubbleGuideTip.h"
#include "game/tasks/tutorial/NewGuideModule.h"

namespace game {

class LessonSigns {
 public:
  // In place of those of before. A lesson that begins again right after its end has the fairy go on speaking.
  void Show(NewGuideModule::Signs signs);
  void Clear();

  // Leads the view there by itself if the player is just closing a window and `isFree` is true. Without a
  // place, only as far as the hand needs. `onAsked` hears when it is decided.
  void LeadAfterWindow(std::optional<Vec3> place, std::function<bool()> isFree,
                       std::function<void()> onAsked);

 private:
  Object* Thing() const;  // below the hand; null without one
  Vec3 Place() const;
  bool IsInView() const;  // the place and the fairy, but there may be no room for the hand
  bool HasRoom() const;
  bool IsGone() const;
  void SetShown(bool shown);
  // False where the view stays. Without `mayFly` it moves only as far as the hand needs.
  bool Lead(bool mayFly);
  Task<> Arrive(std::stop_token stop);
  Task<> Watch(std::stop_token stop);
  Task<> LeadSoon(bool mayFly, std::function<bool()> isFree, std::function<void()> onAsked,
                  std::stop_token stop);

  NewGuideModule::Signs signs_;
  std::optional<Vec3> place_;
  bool isShown_ = false, isLeading_ = false;
  const std::shared_ptr<BubbleGuideTip::ToRead> toRead_ = std::make_shared<BubbleGuideTip::ToRead>();
  StopScope life_;             // of the signs
  engine::Subscription taps_;  // on their words: whoever says farewell leads nowhere
};

}  // namespace game
