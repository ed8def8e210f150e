#include "tests/game/scene/Farm.h"

#include "engine/stage/Camera.h"
#include "engine/stage/Stage.h"
#include "engine/ui/Box.h"
#include "game/map/BuildDataManager.h"
#include "game/map/Placement.h"
#include "game/map/UserResourceManager.h"
#include "game/map/plots/MapLockModule.h"
#include "game/player/NewPlayerData.h"
#include "game/production/BuildTimeManager.h"
#include "game/protocol/Game.h"
#include "game/rules/GridUtil.h"
#include "game/rules/ItemIds.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/scene/world/Construction.h"
#include "game/scene/world/Plant.h"
#include "server/features/Island.h"
#include "server/features/Items.h"
#include "server/features/Production.h"
#include "server/features/Snapshot.h"

namespace game {
namespace {

using Lines = std::set<std::string>;

std::string Join(const Lines& lines) {
  std::string text;
  for (const std::string& line : lines) text += line + "\n";
  return text;
}

void AddSlot(Lines& lines, Uid uid, std::string_view place, int itemId, int64_t productId) {
  if (itemId != 0) lines.insert(fmt::format("{} {} {} as {}", uid, place, itemId, productId));
}
void AddCount(Lines& lines, std::string_view of, int id, int64_t count) {
  if (count != 0) lines.insert(fmt::format("{} {}: {}", of, id, count));
}

// What the scene shows is to be what the records say.
void AddWhatIsWrongInTheScene(Lines& lines) {
  const auto& map = Run::Get<BuildDataManager>();
  const UserResourceManager& objects = GameManager::UserResourceManager();
  CellSet taken;
  for (const auto& [uid, unit] : map.builtConstructions) {
    const Object* object = objects.GetConstructionAsset(unit.pos);
    if (!object || object->Get<Craftable>()->uid != uid) lines.insert(fmt::format("{} isn't shown", uid));
    taken.Set(Placement::GetCells(unit.unitId, unit.pos, unit.dir), false);
  }
  for (const Construction* unit : objects.Unconfirmed())
    lines.insert("unconfirmed at " + GridUtil::GetPosStr(unit->Cell()));
  const CellSet& cells = GameManager::MapLockModule().buildCells;
  for (const IVec3 cell : MapLockModule::kStart) {
    if (cells.IsFree(cell) == taken.Has(cell))
      lines.insert(GridUtil::GetPosStr(cell) + (taken.Has(cell) ? " is free" : " is taken"));
  }
  for (const Soil* soil : Soil::GetSoils()) {
    const UserProduct* product = GameManager::BuildTimeManager().GetProduct(soil->GetUid());
    const int shown = soil->plant ? soil->plant->unitId : 0,
              made = product && !product->output.empty() ? product->output[0].itemId : 0;
    if (shown != made) lines.insert(fmt::format("{} shows {} for {}", soil->GetUid(), shown, made));
  }
}

}  // namespace

Farm::Farm(const std::string& folder, double time) : test(folder) {
  test.clock.SetUtc(time);
  if (!LoginHelper::GetLoginUserInfo()) {
    test.SignUp();
    test.server.realm.Do([&] {
      server::Player& player = ServerPlayer();
      auto& island = player.Edit<server::Island>();
      island.buildings[++island.lastId] = {.unit = kBakery, .cell = {50, 0, 66}};
      server::BeginProduction(player, island.lastId);
      server::GiveItems(player, {{kWheat, 6}, {kExpKey, 12}});
    });
  }
  test.game.Start();
}

Farm::Farm(NewDevice) {
  test.clock.SetUtc(kStart);
  test.game.Start();
}

server::Player& Farm::ServerPlayer() {
  return test.server.realm.GetPlayer(std::stoi(LoginHelper::GetUserId()));
}

// --- The screen ---

void Farm::LookAt(Vec3 place) {
  Run::Get<CameraPerspective>().FocusCameraOnGameObject(place, {.seconds = 0});
  test.Frame();
}

Vec2 Farm::OnScreen(Vec3 place) const { return Vec2(Run::Get<Stage>().MainCamera()->ToWindow(place)); }

void Farm::BeginDrag(std::string_view path) {
  const Object* thing = person.Find(path);
  ASSERT_TRUE(thing) << path;
  finger_ = Box::Of(thing)->OnScreen().Center();
  Run::Get<Input>().Push(InputEvent::Finger(InputEvent::Kind::FingerDown, 0, finger_));
  test.Frame();
}

void Farm::DragTo(const Soil& plot) {
  const Vec2 from = finger_, to = OnScreen(*plot.object);
  for (int step = 1; step <= 6; ++step) {
    finger_ = glm::mix(from, to, float(step) / 6);
    Run::Get<Input>().Push(InputEvent::Finger(InputEvent::Kind::FingerMove, 0, finger_));
    test.Frame();
  }
}

void Farm::EndDrag() {
  Run::Get<Input>().Push(InputEvent::Finger(InputEvent::Kind::FingerUp, 0, finger_));
  test.Play(0.5);
}

void Farm::DragOver(std::string_view path, const std::vector<Soil*>& plots) {
  ASSERT_NO_FATAL_FAILURE(BeginDrag(path));
  for (const Soil* plot : plots) DragTo(*plot);
  EndDrag();
}

// --- What both sides say ---

std::string Farm::OfClient() {
  Lines lines;
  for (const auto& [uid, unit] : Run::Get<BuildDataManager>().builtConstructions)
    lines.insert(fmt::format("{}: {} at {} turned {} state {}", uid, unit.unitId,
                             GridUtil::GetPosStr(unit.pos), unit.dir, int(unit.buildState)));
  for (const auto& [uid, product] : GameManager::BuildTimeManager().Products()) {
    if (!Run::Get<BuildDataManager>().GetBuiltConstructionData(uid)) continue;  // of one that is gone
    for (const ProductSlot& slot : product.output)
      AddSlot(lines, uid, slot.state == SlotStatus::Complete ? "has" : "grows", slot.itemId, slot.productId);
    for (const ProductSlot& slot : product.queue) AddSlot(lines, uid, "makes", slot.itemId, slot.productId);
  }
  const NewPlayerData& player = GameManager::PlayerData();
  for (const auto& [id, count] : player.Counts()) AddCount(lines, "count of", id, count);
  for (const auto& [id, count] : player.TakeInBuildData()) AddCount(lines, "in store", id, count);
  AddWhatIsWrongInTheScene(lines);
  return Join(lines);
}

std::string Farm::OfServer() {
  ws::GetUserAssetResp state;
  test.server.realm.Do([&] { state = server::TakeSnapshot(ServerPlayer()); });
  Lines lines;
  for (const ws::Unit& unit : state.unitlist())
    lines.insert(fmt::format("{}: {} at {} turned {} state {}", unit.id(), unit.unitid(), unit.gridpos(),
                             unit.dir(), unit.state()));
  for (const ws::UserProductInfo& product : state.productlist()) {
    const Uid uid = product.uniqueunitid();
    for (const ws::ProductInfo& slot : product.productinfo())
      AddSlot(lines, uid, slot.state() == int(SlotStatus::Complete) ? "has" : "grows", slot.itemid(),
              slot.productid());
    for (const ws::ProductInfo& slot : product.productqueue())
      AddSlot(lines, uid, "makes", slot.itemid(), slot.productid());
  }
  for (const ws::CommonItem& item : state.resourcelist())
    AddCount(lines, "count of", item.itemid(), item.itemnumber());
  for (const auto& [id, count] : state.unitstore()) AddCount(lines, "in store", id, count);
  return Join(lines);
}

}  // namespace game
