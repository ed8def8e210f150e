/*
 * Two ways to leaf sideways through a row. In SlideList, taps and drags both end in
 * ToggleCardItem, which turns down a step while moving_ is set; Arrange then shows the new choice
 * by the scale of the cards, the place of their parent and the arrows that are visible.
 * SlidDialogList leaves the movement to its PageView: SetPanel builds the pages, and onPageChanged
 * brings the arrows up to date.
 */
#include "game/ui/widgets/SlideList.h"

#include "engine/animation/Tween.h"
#include "engine/core/Run.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ViewBuilder.h"
#include "game/ui/UIUtil.h"

namespace game {

VIEW(SlideList, View)

void SlideList::Awake() {
  leftButton->onClick.Add([this] { ToggleCardItem(selected_ - 1); });
  rightButton->onClick.Add([this] { ToggleCardItem(selected_ + 1); });
}

void SlideList::InitCardList(int index, std::vector<SlidingNode*> cards) {
  cards_.assign(cards.begin(), cards.end());
  selected_ = index;
  Arrange(0);
}

void SlideList::SetCurSelectIndex(int index) {
  if (index < 0 || index >= static_cast<int>(cards_.size())) return;
  selected_ = index;
  Arrange(0);
}

void SlideList::ToggleCardItem(int index) {
  if (moving_ || index == selected_ || index < 0 || index >= static_cast<int>(cards_.size())) return;
  selected_ = index;
  Arrange(duration);
}

void SlideList::OnDrag(const PointerEvent& event) {
  const float pulled = event.pressPosition.x - event.position.x;
  // The way is measured from the press, so a pull to the left is positive and leads to the next
  // card. A drag isn't used up while the cards move: moved_ stays false, and it can still step
  // once they stand.
  if (moving_ || moved_ || std::abs(pulled) <= moveValue) return;
  moved_ = true;
  ToggleCardItem(selected_ + (pulled > 0 ? 1 : -1));
}

void SlideList::Arrange(float seconds) {
  // Without this, a slide cut short by SetCurSelectIndex would go on pulling the cards away from
  // where they are put now.
  for (Tween& part : slide_) part.Kill();
  slide_.clear();
  const auto count = static_cast<float>(cards_.size());
  const Vec3 place = cardItemParent->LocalPosition();
  // The row is shifted by as much as the chosen card is off its middle: with 5 cards 100 apart,
  // the first gives (2.5 - 0.5) * 100 = 200, the third 0 and the last -200.
  const Vec3 target((count / 2 - (float(selected_) + 0.5f)) * float(moveDistance), place.y, place.z);
  for (int i = 0; i < static_cast<int>(cards_.size()); ++i) {
    SlidingNode* card = cards_[static_cast<size_t>(i)];
    if (!card) continue;
    const bool chosen = i == selected_;
    if (seconds > 0)
      slide_.push_back(Tween::Scale(card->object, chosen ? 1 : scale, seconds));
    else
      card->object->SetLocalScale(chosen ? 1 : scale);
    chosen ? card->ToggleUnLockOpacitas() : card->ToggleUnLockTransparency();
  }
  moving_ = seconds > 0;
  if (moving_)
    slide_.push_back(
        Tween::Move(cardItemParent.Get(), target, seconds, {.onComplete = [this] { moving_ = false; }}));
  else
    cardItemParent->SetLocalPosition(target);
  leftButton->object->SetActive(selected_ > 0);
  rightButton->object->SetActive(selected_ + 1 < static_cast<int>(cards_.size()));
}

void SlidDialogList::Awake() {
  leftButton->onClick.Add([this] { pageView->ScrollToPage(pageView->Current() - 1); });
  rightButton->onClick.Add([this] { pageView->ScrollToPage(pageView->Current() + 1); });
  pageView->onPageChanged.Add([this](int) { RefreshButton(); });
}

void SlidDialogList::SetPanel(std::string_view page, const std::vector<std::any>& data, int first) {
  Object* content = pageView->Content().object;
  UIUtil::DestroyChild(*content);
  pageView->SetPages(static_cast<int>(data.size()));
  for (size_t i = 0; i < data.size(); ++i) {
    Object* made = Run::Get<Views>().Open(page, content);
    const Vec2 size = Box::Of(made)->Size();
    // Centres each view in its page: for page 1, with pages 800 wide and a view of 600, that is
    // 1.5 * 800 - 300 = 900, which leaves 100 on either side.
    Box::Of(made)->Hang({0, 0.5f}, {(float(i) + 0.5f) * pageView->PageWidth() - size.x / 2, 0}, size);
    made->Get<SlidingNode>()->RefreshData(data[i], static_cast<int>(i));
  }
  pageView->ScrollToPage(first, 0);
  RefreshButton();
  RefreshButtonPosition();
}

void SlidDialogList::RefreshButtonPosition() {
  if (pageView->Pages() < 2) return;
  const Vec2 screen = Run::Get<Canvases>().Window();
  const float aside = pageView->PageWidth() / 2 + (screen.x >= 2 * screen.y ? localPositionOffset : 0);
  for (const auto& [button, x] : {std::pair(leftButton.Get(), -aside), {rightButton.Get(), aside}})
    button->GetBox().Hang(Vec2(0.5f), {x, 0}, button->GetBox().Size());
}

void SlidDialogList::RefreshButton() {
  leftButton->object->SetActive(pageView->Current() > 0);
  rightButton->object->SetActive(pageView->Current() + 1 < pageView->Pages());
}

}  // namespace game
