// The buttons at a side of the home screen. Once there are many, the island is the picture: one that has
// news stands there, and all others are folded behind the column's menu, where gains still fly to them.
//
// Each stands where the player is used to: in the order of HomeEntry.cpp. While they could be aiming at one,
// none of them moves: news comes into sight only at the far end, and else when the home screen does.
#include "engine/ui/Group.h"
#include "game/account/login/SplashPanel.h"
#include "game/scene/hud/HomeButton.h"
#include "game/scene/hud/PlayerUI.h"

namespace game {
namespace {

constexpr size_t kWithNews = 1;

}  // namespace

class SideColumn : public Component {
 public:
  std::string menu;  // the name of that button, which stands where the column begins
  FIELDS(menu)

  void LateUpdate() override {
    for (Object* child : object->Children())
      if (!Has(all_, child)) all_.emplace_back(child);
    const bool isInSight = PlayerUI::IsInSight() && !Run::Get<SplashPanel>().CoversScreen();
    const bool hasCome = !std::exchange(wasInSight_, isInSight) && isInSight;
    const bool folds = HomeEntry::AreFolded();
    const bool isOther = std::exchange(folds_, folds) != folds;
    // One of the menus has nothing but what is folded.
    if (isOther)
      Menu().object->SetActive(std::ranges::find(HomeEntry::All(), menu, &HomeEntry::name)->IsShown());
    Arrange(folds ? Chosen(isOther || hasCome ? Buttons() : shown_) : all_);
    TellOfFolded();
  }

 private:
  using Buttons = std::vector<Ref<Object>>;
  static bool Has(const Buttons& all, const Object* one) {
    return std::ranges::find(all, one, &Ref<Object>::Get) != all.end();
  }

  // The menu and what has news. Those that are there stay where they are.
  Buttons Chosen(Buttons shown) const {
    std::erase_if(shown, [](const Object* button) { return !button->ActiveSelf(); });
    if (!Has(shown, Menu().object)) shown.emplace_back(Menu().object);
    const auto place = [this](const Object* button) {
      return std::ranges::find(all_, button, &Ref<Object>::Get) - all_.begin();
    };
    const auto distance = [&](const Object* button) {
      return std::abs(place(button) - place(Menu().object));
    };
    const auto farthest = distance(std::ranges::max(shown, {}, distance));
    for (Object* button : all_)
      if (shown.size() <= kWithNews && distance(button) > farthest && button->ActiveSelf() &&
          PlayerUI::News(*button))
        shown.emplace_back(button);
    std::ranges::sort(shown, {}, place);
    return shown;
  }

  void Arrange(const Buttons& shown) {
    if (shown == shown_) return;
    shown_ = shown;
    for (Object* button : all_)
      if (!Has(shown, button)) Fold(*button);
    for (Object* button : shown) {
      button->SetParent(object, false);
      button->SetAsLastSibling();
    }
  }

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

  // One dot in a column is enough: once the player has been there, the next one comes into sight.
  void TellOfFolded() {
    const auto calls = [this](const Object* button) {
      return button != Menu().object && button->ActiveSelf() && PlayerUI::News(*button);
    };
    Menu().redPoint->SetRedPointVisible(std::ranges::any_of(all_, calls) &&
                                        std::ranges::none_of(shown_, calls));
  }

  HomeButton& Menu() const {
    return *(*std::ranges::find(all_, menu, [](const Object* button) {
              return button->name;
            }))->Get<HomeButton>();
  }

  Buttons all_, shown_;  // from top to bottom
  Ref<Object> folded_;
  bool folds_ = false, wasInSight_ = false;
};
WIDGET(SideColumn)

}  // namespace game
