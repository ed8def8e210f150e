/*
 * Fills the bubbles of the island with what a row of IslandGoodsData says. BubblePowerPrice is
 * written once by InitData, while BubbleIsLandStatePrefab keeps only the goodId_ and looks the row
 * up again at each Update, so that its number follows the multiplier. Both name in Spared the
 * places they should not cover.
 */
#include "game/scene/bubbles/GameBubbles.h"

#include "engine/core/Run.h"
#include "engine/stage/Camera.h"
#include "engine/stage/Stage.h"
#include "engine/ui/Canvas.h"
#include "game/config/records/ActivityLandConfig.h"
#include "game/minigames/hub/island/IslandConstruction.h"
#include "game/minigames/hub/island/IslandModule.h"
#include "game/player/NewPlayerData.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/rules/Worth.h"
#include "game/scene/PlayerControlsMouse.h"
#include "game/scene/bubbles/BubbleRoom.h"
#include "game/shell/GameManager.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/ui/Words.h"

namespace game {

VIEW(BubbleGoFish, View)
VIEW(BubbleIsLandInfo, View)
VIEW(PriceLine, View)
VIEW(BubblePowerPrice, View)
VIEW(BubbleIsLandStatePrefab, View)

void BubbleIsLandInfo::InitData(const IslandGoodsData& goods) { nameText->Set(IslandConfig::NameOf(goods)); }

void BubblePowerPrice::InitData(const IslandGoodsData& goods) {
  std::vector<std::pair<std::string, std::string>> shown;  // pictures and counts
  for (const ItemConf& cost : goods.costs)
    shown.emplace_back(ItemArt::GetItemSprite(cost.id),
                       fmt::format("{}/{}", GameManager::PlayerData().GetItemNum(cost.id), cost.num));
  // Without costs, the first line is the energy or a gift and the second the reward. With
  // needEnergy 2, times 3 and a gain of 4 they read 6 and +12; a reward that isn't among the
  // scaled rows gets its picture without a number.
  if (goods.costs.empty()) {
    const int times = goods.Times(IslandGame().IslandMultiply());
    const std::vector<ItemConf> rewards = WorthAt(GameManager::PlayerData().Level(), goods.rewards);
    const ItemConf* gain = FindRow(rewards, &ItemConf::id, goods.rewardItemId);
    if (goods.needEnergy == 0)
      shown.emplace_back("gift", "");
    else
      shown.emplace_back(ItemArt::GetItemSprite(kIsLandPowerKey), std::to_string(goods.needEnergy * times));
    shown.emplace_back(ItemArt::GetItemSprite(goods.rewardItemId),
                       gain ? fmt::format("+{}", gain->num * times) : "");
  }
  // Lines left over are hidden; entries beyond the last line are dropped.
  for (size_t i = 0; i < lines.size(); ++i) {
    lines[i]->object->SetActive(i < shown.size());
    if (i >= shown.size()) continue;
    lines[i]->icon->sprite = shown[i].first;
    lines[i]->text->Set(shown[i].second);
  }
}

std::vector<Rect> BubblePowerPrice::Spared() const {
  constexpr float kRim = 0.25f;  // of a thing's width and height, where there is mostly air
  const Camera* camera = Run::Get<Stage>().MainCamera();
  const auto depth = [camera](const Object& thing) { return camera->ToWindow(thing.Position()).z; };
  std::vector<Rect> places;
  for (const IslandConstruction* other : Target()->Parent()->GetAllInChildren<IslandConstruction>()) {
    // Only what is nearer to the camera than the target counts. The target itself has the same
    // depth, so >= leaves it out too.
    if (!other->object->Active() || depth(*other->object) >= depth(*Target())) continue;
    // A place at x 0, 100 wide and 80 high, is cut to x 25, width 50 and height 60: both sides
    // lose a quarter, and so does the end where y is greatest.
    if (const std::optional<Rect> place = PlaceOfThing(other->object))
      places.push_back({place->x + kRim * place->width, place->y, (1 - 2 * kRim) * place->width,
                        (1 - kRim) * place->height});
  }
  return places;
}

void BubbleIsLandStatePrefab::InitData(const IslandGoodsData& goods, std::function<void()> clear) {
  GameManager::GuideModule().PlayNextGuide();
  tapped_ = Run::Get<PlayerControlsMouse>().PressPosition();
  goodId_ = goods.goodId;
  powerIcon->SetActive(goods.needEnergy != 0);
  giftIcon->SetActive(goods.needEnergy == 0);
  Update();
  // Close comes last, since the handler and the clear it holds belong to this bubble.
  onClickBtn->onClick.Set([this, clear = std::move(clear)] {
    GameManager::GuideModule().PlayNextGuide();
    clear();
    Close();
  });
}

void BubbleIsLandStatePrefab::Update() {
  // At the screen's edge it would be the price of nothing.
  const std::optional<Rect> thing = PlaceOfThing(Target());
  const Vec2 window = Run::Get<Canvases>().Window();
  if (!thing || !thing->Overlaps({0, 0, window.x, window.y})) return Close();
  // A row that can't be found counts as no power, which leaves the text empty.
  const IslandGoodsData* goods = IslandConfig::TryGetIslandGoods(goodId_);
  const int power = goods ? goods->needEnergy * IslandGame().IslandMultiply() : 0;
  countText->Set(power != 0 ? std::to_string(power) : "");
}

std::vector<Rect> BubbleIsLandStatePrefab::Spared() const { return {FingerAt(tapped_)}; }

// It stays beside the buttons of the screen: one of them changes what it says.
void BubbleIsLandStatePrefab::OnClickTarget(bool onIt) {
  if (!onIt && Run::Get<PlayerControlsMouse>().MetIsland() && !GameManager::GuideModule().IsInGuide())
    Close();
}

}  // namespace game
