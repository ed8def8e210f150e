// Dresses people in clothes: put it on a figure. Figures are made of rigid parts: clothes take the place of
// body, arms and legs, and everything else hangs on a point.
#pragma once
#include "game/config/records/NpcConfig.h"

namespace game {

enum class FashionPartType {
  None,
  Hat,
  Glasses,
  Backpack,
  Mouth,
  LeftHand,
  RightHand,
  LeftEar,
  RightEar,
  WaistLeft,
  Tie,
  WaistRight
};

struct DressUpUtil {
  // What that point of a figure is called.
  static std::string_view GetBonePoint(FashionPartType part);
  // Hangs the model on the figure. Null when there is no such model or point.
  static Object* Attach(Object& figure, FashionPartType part, std::string_view model);
};

// What somebody is to wear, by the ids of the fashions.
struct BigAnimalData {
  int skinId = 0;  // 0: their own clothes
  std::map<FashionPartType, int> fashionDict;

  BigAnimalData Clone() const { return *this; }
};

class SoldierRunBase : public Component {
 public:
  BigAnimalData bigAnimalData;

  // Dresses them in these. Of two fashions of one type the later counts; unknown ones don't.
  void RefreshNpcData(const std::vector<int>& fashionIds);
  // As their data says. Only what differs is changed.
  void RefreshDressUp();
  // Back to their own clothes, without hat, glasses and bag or with them. The data stays as it is.
  void ClearDressUp();
  void ClearSkin() { SetSkin(0); }

 private:
  struct Piece {
    int itemId = 0;
    Ref<Object> object;
  };
  void SetSkin(int skinId);
  void SetPieces(const std::map<FashionPartType, int>& fashions);

  int skinInUse_ = 0;
  std::map<FashionPartType, Piece> pieces_;
};

// Keeps somebody on the island in what the player, or the owner of a visited island, has chosen for them.
class NpcFashionController : public SoldierRunBase {
 public:
  void SetFashionData(int avatarId);

 private:
  Subscriptions subscriptions_;
};

}  // namespace game
