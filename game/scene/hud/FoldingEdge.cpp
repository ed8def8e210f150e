// The buttons at an edge of the home screen. Once there are many, the island is the picture: all of them are
// folded behind a menu, where gains still fly to them. While some have news the menu has a dot, and the
// picture of the one with most. News moves no button, so that each is where the player has found it before.
#include "engine/ui/Group.h"
#include "game/scene/hud/HomeButton.h"
#include "game/scene/hud/PlayerUI.h"

namespace game {

class FoldingEdge : public Component {
 public:
  std::string menu;  // the name of that button, which stands where one of the edges begins
  FIELDS(menu)

  void LateUpdate() override {
    const bool folds = HomeEntry::AreFolded();
    const PlayerUI& screen = *object->GetInParent<PlayerUI>();
    HomeButton& behind = *screen.Get(menu);
    const bool isItsEdge = behind.object->Parent() == object;
    if (std::exchange(folds_, folds) != folds) {
      if (isItsEdge) {
        const HomeEntry& entry = *std::ranges::find(HomeEntry::All(), menu, &HomeEntry::name);
        behind.Follow(entry, [this, own = entry.waiting] {
          return Waiting{.toCollect = own ? own().toCollect : 0, .toKnow = news_, .isDot = true};
        });
        // One of the menus has nothing but what is folded.
        behind.object->SetActive(entry.IsShown());
      }
      for (const Ref<Object>& button : std::exchange(folded_, {})) {
        button->SetParent(object, false);
        button->SetAsLastSibling();
      }
    }
    if (folds)
      for (Object* button : object->Children())
        if (button != behind.object) Fold(*button, behind);
    if (isItsEdge) ShowNews(behind);
  }

 private:
  static constexpr std::string_view kFolded = "folded";

  void Fold(Object& button, const HomeButton& behind) {
    Object* place = behind.button->object->Find(kFolded);
    if (!place) {
      place = Box::Create(kFolded, behind.button->object)->object;
      auto* group = place->Add<Group>();
      group->alpha = 0;
      group->takesTouches = false;
    }
    button.SetParent(place, false);
    Box& box = *Box::Of(&button);
    box.SetAnchors(Vec2(0.5f), Vec2(0.5f));
    box.SetPosition(Vec2(0));
    folded_.emplace_back(&button);
  }

  // The menu gets the picture of the one with most.
  void ShowNews(HomeButton& behind) {
    news_ = 0;
    std::optional<int> most;
    if (const Object* folded = behind.button->object->Find(kFolded))
      for (const Object* button : folded->Children()) {
        const std::optional<int> waits = button->ActiveSelf() ? PlayerUI::News(*button) : std::nullopt;
        news_ += waits.has_value();
        if (waits <= most) continue;
        most = waits;
        behind.newsIcon->sprite = button->GetInChildren<Button>()->sprite;
      }
    behind.newsOf->SetActive(news_ > 0);
  }

  std::vector<Ref<Object>> folded_;  // in the order of their edge
  bool folds_ = false;
  int news_ = 0;  // how many of those behind the menu have some
};
WIDGET(FoldingEdge)

}  // namespace game
