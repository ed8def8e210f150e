// What the island's fairy has to say, over her. A hint for an idle player is a cloud first, that opens at a
// touch. The next tap leads to what the hint is about, unless the player taps a button or a thing: that does
// what it always does, and the words go back into their cloud. What belongs to a tutorial is open from the
// start. While she is out of sight her words are at the screen's edge, where they soon fold into the cloud.
// Then an arrow at their corner shows the way to her, and a tap on them leads there.
#pragma once
#include <functional>
#include <memory>
#include <optional>

#include "engine/core/Signal.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/config/records/UserBaseConfig.h"
#include "game/scene/bubbles/Bubble.h"

namespace game {

class SelectableBase;

class BubbleGuideTip : public BubblePrefabBase {
 public:
  enum class State { step1, step2, step3 };  // of a hint: closed, open, used
  // What the words of a lesson do: explain what the player sees; or call them there, until they have been
  // read.
  enum class Role { Explain, Call };

  Part<Object> cloudsObj, textBubbleObj, goArrow, cigaretteObj;
  Part<Text> guideTipTxt;
  Part<Image> taskIcon;
  FIELDS_OF(BubblePrefabBase, cloudsObj, textBubbleObj, goArrow, cigaretteObj, guideTipTxt, taskIcon)
  BubbleGuideTip()
      : BubblePrefabBase({.kind = "BubbleGuideTip", .layer = BubbleLayer::Collect, .isOfLesson = true}) {}

  // Over a marker. `onClick`: what a tap on an angel's words does.
  static void SetBubbleInfo(Object& marker, const SoftGuideData& hint, std::function<void()> onClick);
  static void DestroyGuideBubble(Object& marker);
  // Null for a marker without one.
  static BubbleGuideTip* On(const Object& marker);
  // At the same place, too.
  static bool SaySame(const Object& marker, const Object& other);

  // Seconds for which the player has words before their eyes that they read once.
  struct ToRead {
    float left = 8;
  };
  // Of a lesson, see LessonSigns. The words leave room for the hand over that thing, if there is one. A
  // lesson that comes back has been read before.
  void BelongTo(Object* thing, std::shared_ptr<ToRead> toRead);
  engine::Signal<> onLead;  // a tap on a lesson's words while the fairy is out of sight
  void SetRole(Role role) { role_ = role; }

  State CurrentGuideTipState() const { return state_; }

  void Update() override;

 protected:
  void Begin() override;
  void OnClickTarget(bool onIt) override;
  void OnTap() override;
  // The fairy, what she speaks of, the hand over that, and the fields beside.
  std::vector<Rect> Spared() const override;

 private:
  bool IsHint() const;  // and not the words of a tutorial
  bool IsOpen() const { return !IsHint() || state_ == State::step2; }
  bool IsInView() const;
  bool LeadsToHer() const;            // a tap on the words of a tutorial
  std::optional<Rect> Fairy() const;  // where she is seen, in the window
  Vec2 WindowPoint() const;           // of the marker
  void Open();
  void SetFolded(bool folded);
  void ShowWay();
  // The fairy's invitation, and words that call, are a cloud once the player has read them.
  bool IsReadOnce() const { return hint_.confType == SoftGuideType::Angel || role_ == Role::Call; }
  // They have been read; or it is a hint whose fairy is out of the window, and they would stay.
  bool HasToFold() const;
  void OnClickWords();  // of a tutorial
  void OpenHint();
  void OnTapOnIsland(const SelectableBase* thing);  // or on bare ground
  void PutHintAway();
  void UseHint();
  Task<> GoSoon(std::stop_token stop);

  SoftGuideData hint_;
  std::function<void()> onClick_;
  State state_ = State::step1;
  Role role_ = Role::Explain;
  Vec2 cloudSize_{0};
  float wordsScale_ = 1;
  std::shared_ptr<ToRead> toRead_ = std::make_shared<ToRead>();
  Ref<Object> thing_;
  Subscriptions islandTaps_;  // while a hint is open
};

}  // namespace game
