// Tells about a product or a seed under the finger: what it takes, how long, and how many the player has.
// When the finger lifts before that could be read, it stays until the next touch or the back key. It goes
// when the finger moves on: it would cover where that goes.
#pragma once
#include "engine/ui/Image.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Text.h"
#include "engine/ui/state/StateRoot.h"

namespace game {

// One of the things that go into it.
class ProductNeed : public View {
 public:
  Part<Image> icon;
  Part<Text> countText;
  FIELDS(icon, countText)
};

// Its pivot says on which side of the target it stands: 0.5,0 is above.
class ProductUIBubble : public View {
 public:
  Part<Text> nameText, timeText, notesText, inventoryText, unlockText, leagueScore;
  Part<StateRoot> look;
  Part<Object> leagueMatchPanel;
  Part<Image> leagueIcon;
  List<ProductNeed> needs;
  FIELDS(nameText, timeText, notesText, inventoryText, unlockText, leagueScore, look, leagueMatchPanel,
         leagueIcon, needs)

  // A finger has come down on the target. The item is shown as that building makes it. A pen's bubble is
  // about the feed, and shows what comes of it.
  void Press(const Object& target, int itemId, int unitId, double time);
  void Close();
  void LateUpdate() override;

  // How long it takes now: green when something has shortened it. Says what is for the night.
  static Phrase TimeOf(int itemId);
  // "Faster: moist soil + workers". Empty when it takes as long as ever.
  static Phrase HasteOf(int itemId, int unitId);

  struct Need {
    std::string sprite;
    Phrase count;
  };
  static std::vector<Need> NeedsOf(int itemId, int unitId);

 private:
  void Show(const Object& target, int itemId, int unitId);
  void ShowLeague(int itemId);
  void PopUpBeside(const Object& target);

  int itemId_ = 0;
  double isReadAt_ = 0;  // by who keeps the finger there
};

}  // namespace game
