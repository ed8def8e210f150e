// Whatever a player opens, also over other things, the back key closes the top one alone; and when nothing is
// left, the game asks whether to leave.
#include "game/ui/OpenThings.h"

#include "engine/ui/InputField.h"
#include "game/events/wheel/ResourceWheelUI.h"
#include "game/guild/SocializePanel.h"
#include "game/map/edit/BuildEdit.h"
#include "game/minigames/hub/CollectModule.h"
#include "game/minigames/hub/fishing/GoFishPanel.h"
#include "game/minigames/merge/mushroom/MushRoomMainGameDialog.h"
#include "game/player/warehouse/StashDialog.h"
#include "game/production/fields/PlantPanel.h"
#include "game/scene/hud/TheUI.h"
#include "game/scene/world/RoadEdit.h"
#include "game/shell/GameManager.h"
#include "game/social/profile/UserHomeDialog.h"
#include "game/ui/UIModule.h"
#include "game/ui/bubbles/CommonInfoBubble.h"
#include "tests/game/production/Workshop.h"
#include "tests/game/ui/Windows.h"

namespace game {
namespace {

struct OpenThingsTest : Workshop {
  void SetUp() override {
    Start({{kExpKey, 40000}, {kWheat, 20}});
    GameManager::UIModule().CloseAllUIDialogAndFrame();
    test.Play(3);
  }
  static bool IsOpen(const Ref<Object>& thing) { return thing && thing->Active(); }
  void Open(const std::function<void()>& open) {
    open();
    test.Play(1.2);
    if (things.Top()) opened.emplace_back(things.Top());
    std::erase_if(opened, [](const Ref<Object>& thing) { return !IsOpen(thing); });
  }
  // One press for each, and the top one alone goes.
  void CloseAll() {
    for (int most = 2 * int(opened.size()); things.Top(); --most) {
      const Ref<Object> top = things.Top();
      SCOPED_TRACE(top->name);
      ASSERT_GT(most, 0);
      person.PressBack();
      test.Play(1.2);
      EXPECT_FALSE(top && things.Top() == top);
      std::erase_if(opened, [&](const Ref<Object>& thing) { return thing.Get() == top.Get(); });
      for (const Ref<Object>& thing : opened) EXPECT_TRUE(IsOpen(thing));
      EXPECT_FALSE(person.Sees("QuitGameDialog"));
    }
  }
  void ExpectQuestion() {
    person.PressBack();
    test.Play(1.2);
    EXPECT_TRUE(person.Sees("QuitGameDialog"));
    person.PressBack();
    test.Play(1.2);
    EXPECT_FALSE(person.Sees("QuitGameDialog"));
  }

  const OpenThings& things = engine::Run::Get<OpenThings>();
  std::vector<Ref<Object>> opened;
};

TEST_F(OpenThingsTest, TheBackKeyClosesOneAfterTheOther) {
  std::vector<std::function<void()>> all = HomeWindows();
  std::ranges::copy(InnerWindows(), std::back_inserter(all));
  constexpr size_t kPile = 4;
  for (size_t first = 0; first < all.size(); first += kPile) {
    SCOPED_TRACE(first);
    for (size_t i = first; i < std::min(first + kPile, all.size()); ++i) Open(all[i]);
    ASSERT_NO_FATAL_FAILURE(CloseAll());
  }
  ExpectQuestion();
}

}  // namespace
}  // namespace game
