// The buttons at the side of the home screen. Once there are many, those without news are small and have no
// names, so that the island is the picture; each keeps its place, where the player's hand knows it.
#include "game/player/NewPlayerData.h"
#include "game/scene/hud/HomeButton.h"
#include "game/shell/GameManager.h"

namespace game {
namespace {

constexpr int kKnowsPictures = 12;  // the player's level

bool HasNews(const HomeButton& button) {
  return button.flash->Active() ||
         std::ranges::any_of(button.object->GetAllInChildren<RedPointUI>(),
                             [](const RedPointUI* point) { return point->redCount->object->Active(); });
}

}  // namespace

class SideColumn : public Component {
 public:
  void LateUpdate() override {
    const bool isCalm = GameManager::PlayerData().Level() >= kKnowsPictures;
    for (Object* child : object->Children()) {
      if (auto* button = child->Get<HomeButton>()) Show(*button, !isCalm || HasNews(*button));
    }
  }

 private:
  static void Show(HomeButton& home, bool isLarge) {
    constexpr std::string_view kUsual = "round", kSmall = "round/small";
    std::string& skin = home.button->skin;
    if (skin == (isLarge ? kSmall : kUsual)) skin = isLarge ? kUsual : kSmall;  // a golden one stays golden
    const float name = skin == kSmall ? 0 : 1;  // not hidden: bubbles open beside it
    if (home.label->object->LocalScale().x != name) home.label->object->SetLocalScale(name);
  }
};
WIDGET(SideColumn)

}  // namespace game
