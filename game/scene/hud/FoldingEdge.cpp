// The buttons at a side of the home screen. Once there are many, the island is the picture: all of them are
// folded behind the column's menu, where gains still fly to them. While some have news it has a dot, and the
// picture of the one with most. News moves no button, so that each is where the player has found it before.
#include "engine/ui/Group.h"
#include "game/scene/hud/HomeButton.h"
#include "game/scene/hud/PlayerUI.h"

namespace game {

class SideColumn : public Component {
 public:
  std::string menu;  // the name of that button, which stands where the column begins
  FIELDS(menu)

  void LateUpdate() override {
    for (Object* child : object->Children())
      if (std::ranges::find(all_, child, &Ref<Object>::Get) == all_.end()) all_.emplace_back(child);
    const bool folds = HomeEntry::AreFolded();
    if (std::exchange(folds_, folds) != folds) {
      // One of the menus has nothing but what is folded.
      Menu().object->SetActive(std::ranges::find(HomeEntry::All(), menu, &HomeEntry::name)->IsShown());
      for (Object* button : all_) {
        button->SetParent(object, false);
        button->SetAsLastSibling();
      }
    }
    if (folds)
      for (Object* button : all_)
        if (button != Menu().object && button->Parent() == object) Fold(*button);
    const int news = folds ? NewsOfFolded() : 0;
    Menu().redPoint->SetRedPointVisible(news > 0, 0, news);
    Menu().newsOf->SetActive(news > 0);
  }

 private:
  void Fold(Object& button) {
    if (!folded_) {
      Box* behind = Box::Create("folded", Menu().button->object);
      auto* group = behind->object->Add<Group>();
      group->alpha = 0;
      group->takesTouches = false;
      folded_ = behind->object;
    }
    button.SetParent(folded_, false);
    Box& place = *Box::Of(&button);
    place.SetAnchors(Vec2(0.5f), Vec2(0.5f));
    place.SetPosition(Vec2(0));
  }

  // How many of them have some. The menu gets the picture of the one with most.
  int NewsOfFolded() {
    int news = 0;
    std::optional<int> most;
    HomeButton& menu = Menu();
    for (const Object* button : all_) {
      const std::optional<int> waits =
          button != menu.object && button->ActiveSelf() ? PlayerUI::News(*button) : std::nullopt;
      news += waits.has_value();
      if (waits <= most) continue;
      most = waits;
      menu.newsIcon->sprite = button->GetInChildren<Button>()->sprite;
    }
    return news;
  }

  HomeButton& Menu() const {
    return *(*std::ranges::find(all_, menu, [](const Object* button) {
              return button->name;
            }))->Get<HomeButton>();
  }

  std::vector<Ref<Object>> all_;  // from top to bottom
  Ref<Object> folded_;
  bool folds_ = false;
};
WIDGET(SideColumn)

}  // namespace game
