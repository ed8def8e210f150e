// A canvas of bubbles: keeps each over its target, clear of buttons and of each other. A bubble goes with its
// target: where that is out of sight, or under a button, the bubble would seem to tell of something else.
// Where there is no room for all, BubbleLayer says which give way. Signs shrink with the island.
//
// It works only when the camera or a target has moved, or a touch begins. Bubbles that can't be seen wait
// below an inactive object, where neither painting nor the search for a touch meets them.
#pragma once
#include <array>
#include <vector>

#include "engine/animation/Tween.h"
#include "engine/render/Eye.h"
#include "game/scene/bubbles/Bubble.h"

namespace game {

class BubbleCanvas : public Component {
 public:
  // In the active scene. `order`: as Canvas has it.
  static BubbleCanvas* Create(std::string_view name, int order);

  // A new bubble of that view class. It is shown at the end of the frame's updates, or of the next frame's.
  BubblePrefabBase* Open(std::string_view viewClass, Object& target);
  bool Holds(const BubblePrefabBase& bubble) const { return bubble.canvas_ == this; }
  void CloseAll();
  // Hidden bubbles take no touches, and go on counting.
  void SetShown(bool shown);
  // Adds where it shows signs over things, in pixels of the window.
  void AddSigns(std::vector<Rect>& places) const;
  std::vector<const Object*> Targets() const;
  // The thing that wears a sign there which lets the finger through to it; or null.
  Object* ThingSignedAt(Vec2 point) const;
  // Where opened bubbles are, on all canvases; with a bubble, only those that were opened before that one.
  static std::vector<Rect> OpenedPlaces(const BubblePrefabBase* before = nullptr);

  void LateUpdate() override;

 private:
  friend class BubbleAnchor;
  friend class BubblePrefabBase;
  static bool IsGone(const BubblePrefabBase* bubble);
  std::vector<BubblePrefabBase*> Bubbles();
  void FollowTargets();
  bool HasViewChanged();
  void HandOnInput();
  void BeginNewOnes();
  void Place(BubblePrefabBase& bubble);
  void PutAway(BubblePrefabBase& bubble) const { bubble.object->SetParent(outOfSight_, false); }
  bool IsInSight(const BubblePrefabBase& bubble) const;
  static bool IsSeen(Vec2 point, BubbleLayer layer);
  Vec2 StepAside(BubblePrefabBase& bubble, Vec2 point) const;
  Vec2 WayToRoom(BubblePrefabBase& bubble, Vec2 point, std::optional<Vec2> before) const;
  void SortByPosition() const;
  void ShareRoom();
  std::vector<std::pair<BubblePrefabBase*, Rect>> ByRank() const;
  bool IsAwayFromThing(const BubblePrefabBase& bubble, const Rect& place) const;
  static bool MayStand(const BubblePrefabBase& sign, const Rect& place, const Rect& free);
  static bool IsHeard(const BubblePrefabBase& bubble);
  static bool Fade(BubblePrefabBase& bubble, bool hasRoom, bool isClear);
  void Shift(BubblePrefabBase& bubble, Vec2 by);

  std::array<Ref<Object>, size_t(BubbleLayer::Count)> layers_;
  Ref<Object> outOfSight_;
  std::vector<Ref<BubblePrefabBase>> bubbles_, new_;
  Eye eye_;  // what the bubbles were placed for
  Vec2 window_{0};
  int room_ = 0;              // the version of the BubbleRoom that they were placed in
  std::vector<Rect> opened_;  // the places of opened bubbles, that they were placed beside
  bool isShown_ = true, isSorted_ = true;
  bool isSeen_ = true;  // also while it fades
  Tween fade_;
};

}  // namespace game
