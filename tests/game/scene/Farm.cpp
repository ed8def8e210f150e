/*
 * Sets up a farm for scene tests, plays it by finger and reads what client and server hold. The
 * constructors set the clock, prepare an account where one is wanted and start the game last. A
 * drag is made of BeginDrag, DragTo and EndDrag, which share finger_. Differences compares the
 * facts of both sides.
 */
#include "tests/game/scene/Farm.h"

#include "engine/stage/Camera.h"
#include "engine/stage/Stage.h"
#include "engine/ui/Box.h"
#include "game/rules/IslandPlaces.h"
#include "game/rules/ItemIds.h"
#include "game/scene/camera/CameraPerspective.h"
#include "server/features/Island.h"
#include "server/features/Items.h"
#include "server/features/Production.h"
#include "tests/game/tasks/NoTutorials.h"

namespace game {

Farm::Farm(const std::string& folder, double time) : test(folder) {
  test.clock.SetUtc(time);
  // A folder that already holds a login keeps its farm; a new one gets an account with a running
  // bakery and emptied plots.
  if (!LoginHelper::GetLoginUserInfo()) {
    test.SignUp();
    test.server.realm.Do([&] {
      server::Player& player = ServerPlayer();
      auto& island = player.Edit<server::Island>();
      // The raised lastId becomes the bakery's key and is used again in the next line to start its
      // production.
      island.buildings[++island.lastId] = {.unit = kBakery, .cell = places::kFirstBakery};
      server::BeginProduction(player, island.lastId);
      // The first harvest is in.
      for (const auto& [id, building] : island.buildings) {
        if (building.unit != kPlowland) continue;
        ProductSlot& slot = server::EditProduct(player, id).output.front();
        // Resets the slot but keeps its number and its product's name, so the plot is empty and
        // can still be addressed.
        slot = {.slotId = slot.slotId, .productId = slot.productId};
      }
      server::GiveItems(player, {{kWheat, 6}, {kExpKey, 12}});
    });
  }
  test.game.Start();
}

Farm::Farm(NewDevice device) : test(device.folder) {
  test.clock.SetUtc(kStart);
  // The tutorials have to be out of the way before the game starts. No account is made here.
  if (!device.isTaught) LeaveOutTutorials();
  if (device.starts) test.game.Start();
}

Farm::Farm(Level reached) {
  test.clock.SetUtc(kStart);
  test.SignUp(reached.level);
  test.game.Start();
}

server::Player& Farm::ServerPlayer() {
  // Needs a login, since std::stoi throws on text without a number.
  return test.server.realm.GetPlayer(std::stoi(LoginHelper::GetUserId()));
}

// --- The screen ---

void Farm::Tap(std::string_view path, double thenWait) {
  ASSERT_TRUE(person.TapWhenReady(path));
  test.Play(thenWait);
}

void Farm::LookAt(Vec3 place) {
  Run::Get<CameraPerspective>().FocusCameraOnGameObject(place, {.seconds = 0});
  test.Frame();
}

// Holds for the present view, so it has to be asked again after the camera moves.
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
  // Six moves with a frame after each let the game see the finger on its way. Over 120 pixels it
  // advances by 20 a frame and ends exactly on the plot.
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
  // The check in BeginDrag leaves just that function, so it is passed on here. Otherwise the
  // finger would move without having been put down.
  ASSERT_NO_FATAL_FAILURE(BeginDrag(path));
  for (const Soil* plot : plots) DragTo(*plot);
  EndDrag();
}

// --- What both sides say ---

std::string Farm::OfClient() { return FeatureFixture::OfClient().Text(); }

std::string Farm::OfServer() { return ServersFacts().Text(); }

std::string Farm::Differences() { return Facts::Difference(FeatureFixture::OfClient(), ServersFacts()); }

Facts Farm::ServersFacts() {
  Facts facts;
  // The lambda fills a local by reference, so Do has to have run it before returning.
  test.server.realm.Do([&] { facts = FeatureFixture::OfServer(ServerPlayer()); });
  return facts;
}

}  // namespace game
