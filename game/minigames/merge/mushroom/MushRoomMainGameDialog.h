// The mushroom bed: sweep over what is grown, and it flies into the bucket. Leaving pays out the gold as
// coins.
#pragma once
#include <map>
#include <optional>

#include "engine/animation/Animator.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "game/minigames/merge/mushroom/MushroomItem.h"
#include "game/ui/Dialog.h"

namespace game {

struct MushroomHarvested;

// The coins of this visit, how much of the day's harvest is in, the best day, and a note when there is no
// more to be had.
class MushroomTopPanel : public View {
 public:
  Part<Text> txt_goldNum, txt_today, txt_record, txt_maxGoldNum;
  Part<Object> maxGoldNum;  // the note
  FIELDS(txt_goldNum, txt_today, txt_record, txt_maxGoldNum, maxGoldNum)

  void Start() override;
  void Update() override;

 private:
  void RefreshUI();
  void RefreshNote();

  Tween count_;
  int shownCoins_ = 0, shownToday_ = -1;
};

// A kind that was found for the first time.
class NewMushPopUp : public View {
 public:
  Part<Image> mushroomImage, shadowImage, bgImage;
  Part<Text> nameText;
  FIELDS(mushroomImage, shadowImage, bgImage, nameText)

  void SetInfo(const MushroomConf& kind);
};

class MushRoomMainGameDialog : public UI::Dialog {
 public:
  // Deals the first bed to whoever has none. While the server's values are under way it says so, and opens
  // nothing.
  static void ShowDialog();

  Part<Object> slotPanel, collectBucket, popUp, equipRedPoint, bookRedPoint, countDown, bubbleGreenPoint, row,
      goal, dayEnd;
  Part<NewMushPopUp> newMushPopUp;
  Part<MushroomTopPanel> topPanel;
  Part<Slider> energy;
  Part<Text> countDownTimeText, hintText, rowGold, rowNext, equipGoal, bookGoal, goalText, dayCoins, dayRow,
      dayNext;
  Part<Image> rowKind, goalKind;
  Part<Button> btn_recoverEnergy, btn_equip, btn_book, btn_dayEnd;
  Part<Animator> character;
  FIELDS(slotPanel, collectBucket, popUp, equipRedPoint, bookRedPoint, countDown, bubbleGreenPoint, row, goal,
         dayEnd, newMushPopUp, topPanel, energy, countDownTimeText, hintText, rowGold, rowNext, equipGoal,
         bookGoal, goalText, dayCoins, dayRow, dayNext, rowKind, goalKind, btn_recoverEnergy, btn_equip,
         btn_book, btn_dayEnd, character)

  bool IsFullScreen() const override { return true; }
  bool IsCanCloseByClickMask() const override { return false; }
  void ShowStart() override;
  void CloseStart() override;
  void Update() override;

  static Phrase GetTimeString(float seconds);
  MushroomItem* GetItem(int slot) const;

 private:
  void BuildSlots();
  void ListenToGuide();
  void ShowAll();
  void ShowTimes();
  void ShowHint(bool canPick);
  void ShowDayEnd();
  int PicksLeft() const;
  void Sweep();
  bool IsOverBed(Vec2 point) const;
  void OnHarvest(const MushroomHarvested& harvest);
  void ShowRow();
  void ShowGold(int gold);
  void ShowNewMushroom(int kind);
  void RefreshEquipRedPoint();
  void RefreshBook();

  std::vector<Ref<MushroomItem>> mushroomItems_;
  Tween note_;                   // on a new kind
  std::map<int, Vec2> strokes_;  // where each finger is that sweeps; the mouse counts as the first
  bool isDayOver_ = false;       // and the player has been told
  int shownEnergy_ = -1, shownCountDown_ = -1;
  std::pair<std::string_view, int> shownHint_;  // its text's key, and seconds
};

}  // namespace game
