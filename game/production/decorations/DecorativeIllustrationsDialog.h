// The handbook's windows: its themes, and the decorations of one theme.
#pragma once
#include <array>

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Slider.h"
#include "engine/ui/state/StateRoot.h"
#include "game/ui/Dialog.h"
#include "game/ui/reddot/RedPointUI.h"
#include "game/ui/widgets/CountdownText.h"

namespace game {

struct GridItemModel {
  int type = 0;  // the theme
  std::vector<int> unitIds;
};

// A theme, by its three finest decorations.
class DecorativeIllustrationItem : public View {
 public:
  Part<StateRoot> look;
  Part<Button> cell;
  std::array<Part<Image>, 3> icon;
  Part<Text> decorativeName;
  Part<Object> openTip;
  Part<Slider> slider;
  Part<RedPointUI> redPointUI;
  FIELDS(look, cell, icon, decorativeName, openTip, slider, redPointUI)

  void SetData(const GridItemModel& theme);
};

class DecorativeIllustrationsDialog : public UI::Dialog {
 public:
  static void ShowDialog() { UI::Show<DecorativeIllustrationsDialog>(); }

  List<DecorativeIllustrationItem> themes;
  Part<Text> prize;  // for the next theme that is completed
  FIELDS(themes, prize)

  void ShowStart() override;
};

// A decoration. A tap tells where it can be had.
class DecorativeIllustrationsInfoItem : public View {
 public:
  Part<StateRoot> look;
  Part<Button> cell;
  Part<Image> icon;
  Part<Text> nameText;
  Part<Object> canCollectTag;
  Part<RedPointUI> redPointUI;
  FIELDS(look, cell, icon, nameText, canCollectTag, redPointUI)

  void SetData(int unitId, bool isNew);

 private:
  void OnClickItem(int unitId);
};

class DecorativeIllustrationsInfoDialog : public UI::DialogWith<GridItemModel> {
 public:
  static void ShowDialog(GridItemModel theme) {
    UI::Show<DecorativeIllustrationsInfoDialog>(std::move(theme));
  }

  Part<Text> titleText, prize;
  Part<DecorativeIllustrationsInfoItem> finest;
  List<DecorativeIllustrationsInfoItem> others;
  Part<Slider> slider;
  Part<CountdownText> countdown;  // while the finest is on sale for a time
  FIELDS(titleText, prize, finest, others, slider, countdown)

  bool IfCanOpenMultiple() const override { return true; }
  void ShowStart() override;

 private:
  void ShowCountdown(int unitId);
};

}  // namespace game
