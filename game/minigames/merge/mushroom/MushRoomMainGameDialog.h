// The mushroom bed: one sweep draws a path over neighbours, and what it leads over flies into the bucket.
// Leaving pays out the gold as coins.
#pragma once
#include "engine/animation/Animator.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "game/minigames/merge/mushroom/MushroomItem.h"
#include "game/ui/Dialog.h"

namespace game {

struct MushroomHarvested;

// The coins of this visit, how many picks the day still has, and a note when there is no more to be had.
class MushroomTopPanel : public View {
 public:
  Part<Text> txt_goldNum, txt_today, txt_maxGoldNum;
  Part<Object> maxGoldNum;  // the note
  FIELDS(txt_goldNum, txt_today, txt_maxGoldNum, maxGoldNum)

  void Start() override;
  void Update() override;

 private:
  void RefreshUI();
  void RefreshNote();

  Tween count_;
  int shownCoins_ = 0, shownLeft_ = -1;
};

// A kind that was found for the first time.
class NewMushPopUp : public View {
 public:
  Part<Image> mushroomImage, shadowImage, bgImage;
  Part<Text> nameText;
  FIELDS(mushroomImage, shadowImage, bgImage, nameText)

  void SetInfo(const MushroomConf& kind);
};

class MushRoomMainGameDialog : public UI::Dialog, public PressTarget, public DragTarget {
 public:
  // Deals the first bed to whoever has none. While the server's values are under way it says so, and opens
  // nothing.
  static void ShowDialog();

  Part<Object> slotPanel, collectBucket, popUp, equipRedPoint, bookRedPoint, countDown, bubbleGreenPoint,
      goal, dayEnd, path, pathStep;
  Part<NewMushPopUp> newMushPopUp;
  Part<MushroomTopPanel> topPanel;
  Part<Slider> energy;
  Part<Text> countDownTimeText, hintText, pathGold, equipGoal, bookGoal, goalText, dayCoins, dayRow, dayNext;
  Part<Image> goalKind;
  Part<Button> btn_recoverEnergy, btn_equip, btn_book, btn_dayEnd;
  Part<Animator> character;
  FIELDS(slotPanel, collectBucket, popUp, equipRedPoint, bookRedPoint, countDown, bubbleGreenPoint, goal,
         dayEnd, path, pathStep, newMushPopUp, topPanel, energy, countDownTimeText, hintText, pathGold,
         equipGoal, bookGoal, goalText, dayCoins, dayRow, dayNext, goalKind, btn_recoverEnergy, btn_equip,
         btn_book, btn_dayEnd, character)

  bool IsFullScreen() const override { return true; }
  bool IsCanCloseByClickMask() const override { return false; }
  void Dismiss() override;
  void ShowStart() override;
  void CloseStart() override;
  void Update() override;

  // A stroke leads over the bed from where the finger comes down, and picks when it is lifted.
  void OnPointerDown(const PointerEvent& event) override { LeadOver(event.position, event.position); }
  void OnPointerUp(const PointerEvent& event) override {
    if (!event.dragging) EndStroke(event);
  }
  void OnBeginDrag(const PointerEvent& event) override {
    LeadOver(event.pressPosition, event.position - event.delta);
  }
  void OnDrag(const PointerEvent& event) override;
  void OnEndDrag(const PointerEvent& event) override { EndStroke(event); }

  static std::string GetTimeString(float seconds);
  MushroomItem* GetItem(int slot) const;

 private:
  void BuildSlots();
  void ListenToGuide();
  void ShowAll();
  void ShowTimes();
  void ShowHint(bool canPick);
  void ShowDayEnd();
  static Phrase ReasonToComeBack();
  bool IsAnyFlying() const;
  void EndStroke(const PointerEvent& event);
  void LeadOver(Vec2 from, Vec2 to);
  void PickPath();
  void DropPath();  // nothing is picked
  // Whoever lifts the finger there has thought better of it.
  bool IsFarOff(Vec2 point) const;
  bool IsOverBed(Vec2 point) const;
  void ShowPath();
  void ShowNewMushroom(int kind);
  void RefreshEquipRedPoint();
  void RefreshBook();

  std::vector<Ref<MushroomItem>> mushroomItems_;
  Tween note_;              // on a new kind
  std::vector<int> path_;   // the places that the stroke has come through
  bool isDayOver_ = false;  // and the player has been told
  int shownEnergy_ = -1, shownCountDown_ = -1;
  std::pair<std::string_view, int> shownHint_;  // its text's key, and seconds
};

}  // namespace game
