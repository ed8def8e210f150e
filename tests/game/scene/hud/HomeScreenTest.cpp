// The home screen of a player who has everything: calm on every screen, in both languages.
#include <set>

#include "engine/platform/Window.h"
#include "engine/ui/Box.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "engine/ui/Text.h"
#include "game/config/language/LanguageHelper.h"
#include "game/config/language/LanguageManager.h"
#include "game/player/NewPlayerData.h"
#include "game/player/bars/ResourceAnimController.h"
#include "game/player/bars/ResourceBars.h"
#include "game/rules/IslandPlaces.h"
#include "game/rules/ItemIds.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/bubbles/ShortcutBubbles.h"
#include "game/scene/hud/PlayerUI.h"
#include "game/shell/GameManager.h"
#include "game/ui/UIModule.h"
#include "tests/game/scene/Farm.h"

namespace game {
namespace {

struct Piece {
  const Object* part;  // a button with its signs, or a counter
  std::string name;
  Rect place;
};

// Of a text only what is written counts: many are centred in a wide box.
Rect Written(const Text& text, const Rect& box) {
  const Vec2 size = text.Layout().Size() * box.Size() / glm::max(Box::Of(text.object)->Size(), 1.f);
  const Vec2 corner = Vec2(box.x, box.y) + (box.Size() - size) * text.align;
  return {corner.x, corner.y, size.x, size.y};
}

void Collect(const Object& part, const Object& object, std::vector<Piece>& pieces) {
  const Group* group = object.GetExact<Group>();
  // Glows and sparks may touch a neighbour.
  if (!object.Active() || (group && group->alpha <= 0) || object.name == "flash" ||
      object.name == "downVfx" || object.name == "effect")
    return;
  const Rect box = Box::Of(&object)->OnScreen();
  const Text* text = object.Get<Text>();
  if (text && (text->skin.empty() || text->skin == "scene"))
    pieces.push_back({&part, PathOf(object), Written(*text, box)});
  else if (object.Get<Visual>())
    pieces.push_back({&part, PathOf(object), box});
  for (const Object* child : object.Children()) Collect(part, *child, pieces);
}

class HomeScreenTest : public Farm, public testing::Test {
 protected:
  HomeScreenTest() : Farm(Level{30}) {}

  void Show(Vec2 size) {
    if (Run::Get<Window>().IsOpen())
      Run::Get<Window>().Resize(IVec2(size));
    else
      Run::Get<Canvases>().SetWindow(size);
    test.Play(0.2);
  }
  static std::vector<Piece> Pieces() {
    std::vector<Piece> pieces;
    for (const auto& place : Run::Get<TheUI>().Screen()->places)
      for (const Object* button : place->Children()) Collect(*button, *button, pieces);
    const auto* bars = Run::Get<ResourceAnimController>()
                           .GetResourceBar(ResourceNumberBarType::CoinBar)
                           ->object->GetInParent<ResourceBars>();
    for (const ResourceBarBase* bar : std::initializer_list<const ResourceBarBase*>{
             bars->level.Get(), bars->people.Get(), bars->coin.Get(), bars->diamond.Get(),
             bars->crystal.Get()})
      Collect(*bar->object, *bar->object, pieces);
    for (const Object* bar : bars->sidebars->Children()) Collect(*bar, *bar, pieces);
    return pieces;
  }
};

TEST_F(HomeScreenTest, NothingOverlapsOnAnyScreenWithEveryButtonThereAndGainsOnTheirWay) {
  ASSERT_TRUE(test.PlayToHome());
  GameManager::UIModule().CloseAllDialogs();
  for (const char* language : {"en", "zh"}) {
    LanguageManager::SelectLang(language);
    for (const Vec2 size : {Vec2(1280, 720), {1920, 1080}, {2400, 1080}, {1024, 768}}) {
      for (const HomeEntry& entry : HomeEntry::All()) {
        // The life tree's button takes the place of the first days' buff.
        if (Object* button = Run::Get<TheUI>().Screen()->Find(entry.name))
          button->SetActive(entry.name != "newUserBuffBtn");
      }
      const Hold crystals = PlayerUI::ShowCrystal();
      GameManager::PlayerData().AddPlayerResources(
          {.itemList = {{kWheat, 1}, {kCloverKey, 1}, {kNpcCurrency1Key, 1}}, .startPos = {300, 300}});
      Show(size);
      album.Add(fmt::format("home-{}-{}", language, size.x));
      const std::vector<Piece> pieces = Pieces();
      EXPECT_GT(pieces.size(), 60u);
      const Rect screen{0, 0, size.x, size.y};
      const float play = size.y / 500;  // round shapes don't fill the corners of their boxes
      std::set<std::pair<const Object*, const Object*>> told;
      for (const Piece& a : pieces) {
        const Rect inner{a.place.x + play, a.place.y + play, a.place.width - 2 * play,
                         a.place.height - 2 * play};
        EXPECT_TRUE(screen.Contains({inner.x, inner.y}) && screen.Contains({inner.Right(), inner.Top()}))
            << a.name << " leaves the screen at " << size.x;
        for (const Piece& b : pieces) {
          if (a.part < b.part && inner.Overlaps(b.place) && told.emplace(a.part, b.part).second)
            ADD_FAILURE() << a.name << " lies on " << b.name << " at " << size.x << " in " << language;
        }
      }
      test.Play(5);
    }
  }
}

TEST_F(HomeScreenTest, WhatIsSaidBehindTheButtonsIsReadBesideThem) {
  ASSERT_TRUE(test.PlayToHome());
  GameManager::UIModule().CloseAllDialogs();
  const PlayerUI& screen = *Run::Get<TheUI>().Screen();
  for (const HomeEntry::Place column : {HomeEntry::Left, HomeEntry::Right}) {
    const Rect buttons = Box::Of(screen.places[column])->OnScreen();
    std::optional<Vec3> place;
    for (const IVec3 cell : places::kFirstLand) {
      const Vec3 middle = GridUtil::GetCellPositionFromGridCellIndex(cell);
      if (buttons.Contains(OnScreen(middle))) place = middle;
    }
    ASSERT_TRUE(place);
    Object* somebody = Object::Create("somebody");
    somebody->SetPosition(*place);
    auto* remark = GameManager::BubbleModule().Create<BubbleNpcTipCommon>(*somebody);
    remark->SetLabel(LanguageHelper::Text("Decorative_item_rating_tips"), 0);
    test.Play(0.5);
    album.Add(fmt::format("remark-{}", int(column)));
    EXPECT_TRUE(remark->object->Active());
    EXPECT_FALSE(Box::Of(remark->object)->OnScreen().Overlaps(buttons));
    somebody->Destroy();
  }
}

}  // namespace
}  // namespace game
