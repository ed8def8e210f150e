#include "game/player/bars/ResourceBars.h"

#include "engine/animation/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/ui/Group.h"
#include "engine/ui/ViewBuilder.h"
#include "game/map/BuildDataManager.h"
#include "game/player/bars/BarContents.h"
#include "game/player/bars/ResourceAnimController.h"
#include "game/player/level/LevelDialog.h"
#include "game/shell/GameManager.h"
#include "game/shell/Situation.h"
#include "game/ui/ScreenRoom.h"
#include "game/ui/UIModule.h"
#include "game/ui/Words.h"

namespace game {

VIEW(ResourceBars, View)

void ResourceBars::Awake() {
  column_ = Box::Of(sidebars->object)->Position();
  levelButton->onClick.Add(LevelDialog::ShowDialog);
  const auto begin = [](ResourceBarBase* bar, const ResourceBarKind& kind) {
    bar->icon->sprite = BarContents::PictureOf(kind);
    bar->SetKind(kind);
  };
  begin(level.Get(), ResourceProgressBarType::LevelBar);
  begin(people.Get(), ResourceProgressBarType::PeopleBar);
  begin(coin.Get(), ResourceNumberBarType::CoinBar);
  begin(diamond.Get(), ResourceNumberBarType::DiamondBar);
  begin(crystal.Get(), ResourceNumberBarType::CrystalBar);
  crystal->object->SetActive(false);

  // Also what is gained beside a window: money has one counter.
  auto& controller = Run::Get<ResourceAnimController>();
  controller.RegisterResourceBar(ResourceSidebarType::CoinBar, *coin);
  controller.RegisterResourceBar(ResourceSidebarType::DiamondBar, *diamond);
  controller.RegisterResourceBar(ResourceSidebarType::CrystalBar, *crystal);
  for (const ResourceBarKind& kind : BarContents::Sidebars())
    if (!controller.GetResourceBar(kind))
      begin(Run::Get<Views>().Open<ResourceBarSidebar>(sidebars->object), kind);

  subscriptions_ += Run::Get<BuildDataManager>().onGetUserAssetsAction.Subscribe(
      [this](const auto&) { isRefused_ = true; });
}

void ResourceBars::Update() {
  const auto& flights = Run::Get<ResourceAnimController>();
  // Who hides them has told the count already.
  const std::array bars = {coin.Get(), diamond.Get(), crystal.Get()};
  if (isRefused_ || flights.behindDialogs)
    for (ResourceBarNumber* bar : bars)
      if (!bar->IsBusy()) bar->Settle();
  isRefused_ &= std::ranges::any_of(bars, &ResourceBarNumber::IsBusy);

  // Each keeps its place until all have left, but makes room for the title of a window.
  const bool hasSidebars = flights.HasSidebars(), hasWindow = GameManager::UIModule().HasDialogOpen();
  if (hasWindow || !hasSidebars)
    sidebars->direction = hasWindow ? Layout::Direction::Row : Layout::Direction::Column;
  if (!std::exchange(hasSidebars_, hasSidebars) && hasSidebars) ChooseEnd();
  PlaceSidebars();

  constexpr double kSeconds = 2;  // after the last one has landed
  const double now = Run::Get<Clock>().Time();
  if (crystal->IsBusy()) crystalLeaves_ = now + kSeconds;
  const bool showsCrystal = crystalShown_ || now < crystalLeaves_;
  if (showsCrystal && !crystal->object->ActiveSelf() && !crystal->IsBusy()) crystal->Settle();
  BringLevelBack();
  if (std::exchange(showsCrystal_, showsCrystal) == showsCrystal) return;
  Tween::KillAll(crystal->object);
  if (showsCrystal && !crystal->object->ActiveSelf()) crystal->object->SetLocalScale(0);
  crystal->object->SetActive(true);
  Tween::Scale(crystal->object, showsCrystal ? 1 : 0, 0.2f,
               {.ease = showsCrystal ? Ease::OutBack : Ease::InBack, .unscaled = true, .onComplete = [this] {
                  crystal->object->SetActive(showsCrystal_);
                }});
}

// Windows leave them only one row, between the people and the money. When it is longer, it gets smaller.
void ResourceBars::PlaceSidebars() {
  constexpr float kGap = 44, kDown = 32;  // its pictures stick out
  const bool isRow = sidebars->direction == Layout::Direction::Row;
  const Box& screen = *Box::Of(object);
  const Rect all = screen.OnScreen(), money = Box::Of(coin->object->Parent())->OnScreen();
  const float unit = all.width / screen.Size().x;
  const float room = (money.x - Box::Of(people->object)->OnScreen().Right()) / unit - 2 * kGap;
  Box& row = *Box::Of(sidebars->object);
  const float right = (money.x - all.Right()) / unit - kGap;
  row.SetPosition(isRow ? Vec2(areLeft_ ? right - room + std::min(row.Size().x, room) : right, -kDown)
                        : column_);
  row.object->SetLocalScale(isRow ? room / std::max(row.Size().x, room) : 1);
}

// Their row begins at that end where it hides less, such as a plane that takes off there.
void ResourceBars::ChooseEnd() {
  std::vector<Rect> ends;
  for (const bool isLeft : {false, true}) {
    areLeft_ = isLeft;
    Run::Get<LayoutQueue>().Run();
    PlaceSidebars();
    ends.push_back(Box::Of(sidebars->object)->OnScreen());
  }
  areLeft_ = Sights::Beside(*object).Clearest(ends) == 1;
}

// Nothing flies to a place where there is nothing.
void ResourceBars::BringLevelBack() {
  constexpr float kFade = 0.25f;
  const bool isHidden = Run::Get<ScreenRoom>().State() == PlayerUIState::Money,
             isBack = isHidden && level->ResourceBarNumber::IsBusy();
  counters->Get<StateRoot>()->SwitchTo(isHidden && IsVisiting());
  if (std::exchange(isLevelBack_, isBack) != isBack && isHidden)
    Tween::To<&Group::alpha>(level->object->GetOrAdd<Group>(), isBack ? 1 : 0, kFade, {});
}

}  // namespace game
