// A material that something takes: how many there are, and how many it takes.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "game/config/records/ItemConf.h"
#include "game/ui/general/AnimatedButton.h"

namespace game {

class MaterialSlot : public View {
 public:
  Part<Image> icon, tick;
  Part<Text> count;
  Part<UGMButton> about;  // the icon tells what it is
  Part<Button> get;       // while there are too few
  FIELDS(icon, tick, count, about, get)

  void SetData(ItemConf needed);
  void Awake() override;

 private:
  void Get() const;

  ItemConf needed_;
};

}  // namespace game
