// A worker's wardrobe: what is tapped is tried on, and the outfit is then saved or bought.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/state/StateRoot.h"
#include "game/config/records/NpcConfig.h"

namespace game {

class NpcSkinBox : public View {
 public:
  Part<StateRoot> look, rarity;
  Part<Button> box;
  Part<Image> itemIcon, currencyType;
  Part<Object> currencyNode;
  Part<Image> mask;  // over what isn't theirs
  Part<Text> currencyNum;
  FIELDS(look, rarity, box, itemIcon, currencyType, currencyNode, mask, currencyNum)

  void SetBoxData(const NpcFashionsData& fashion, bool isChosen, bool showsPrice);
};

enum class NpcSkinOperatorBtnState { None, Buy, Save, Lock };

class NpcSkinPanel : public View {
 public:
  Part<StateRoot> operation;
  std::array<Part<Toggle>, 4> typeTab;  // hat, glasses, clothes, bag
  List<NpcSkinBox> boxes;
  Part<Text> selectFashionName, selectFashionDesc;
  Part<Button> buy, save;
  FIELDS(operation, typeTab, boxes, selectFashionName, selectFashionDesc, buy, save)

  void Awake() override;
  // Opens on the last type that they wear.
  void RefreshNpcSkinShow(int npcId);
  void RefreshNpcSkinItem();

 private:
  void RefreshContentShow(NpcFashionType type);
  void OnClickSKinBox(int fashionId);
  int Chosen() const;  // of the type that is shown, or 0
  NpcSkinOperatorBtnState Operation() const;

  int npcId_ = 0;
  NpcFashionType type_ = NpcFashionType::Clothes;
};

}  // namespace game
