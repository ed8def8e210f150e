#include "tests/game/net/Deeds.h"

#include <gtest/gtest.h>

#include "game/map/UserResourceManager.h"
#include "game/map/edit/BuildDataModule.h"
#include "game/minigames/hub/CollectModule.h"
#include "game/scene/GamePlayScenes.h"
#include "game/shell/GameManager.h"
#include "game/social/VisitHomeModule.h"
#include "game/ui/UIModule.h"
#include "server/Directory.h"
#include "server/features/Items.h"
#include "server/neighbours/Habits.h"

namespace game {

namespace {

// Whatever the client has thrown dice for, the server's next ones fall as on any other evening.
Task<> BringTheSameLuck(std::stop_token stop) {
  for (;;) {
    Run::Get<Random>().seed(7);
    co_await NextFrame(stop);
    co_await EndOfFrame(stop);
  }
}

}  // namespace

std::vector<Deeds>& DeedList::All() {
  static std::vector<Deeds> all;  // complete before main
  return all;
}

Doer::Doer(const Deeds& deeds, const std::string& folder, double time)
    : WithPeople(deeds.withPeople), Farm(NewDevice{.folder = folder, .starts = false}) {
  test.clock.SetUtc(time);
  Forget(BringTheSameLuck({}));
  server::QuietenNeighbours(test.server.realm);
  if (!LoginHelper::GetLoginUserInfo()) {
    test.SignUp(deeds.level);
    if (deeds.prepare) test.server.realm.Do([&] { deeds.prepare(ServerPlayer()); });
  }
  test.game.Start();
  EXPECT_TRUE(test.PlayToHome());
  test.Play(2);
  GoHome();
}

void Doer::Tap(std::initializer_list<std::string_view> paths) {
  for (const std::string_view path : paths) {
    Farm::Tap(path, 0.3);
    way_.emplace_back(path);
  }
}

void Doer::TapBuilding(int unit, float height) {
  const Vec3 place = GameManager::UserResourceManager().GetConstructionAssets(unit).front()->Position();
  LookAt(place);
  const Vec2 at = OnScreen(place + Vec3(0, height, 0));
  // A banner or a sign may just have gone from there.
  test.PlayUntil([&] { return Run::Get<engine::Pointers>().Counts(at); }, 2);
  person.TapAt(at);
  test.Play(1);
}

void Doer::OnServer(const std::function<void(server::Player&)>& change) {
  test.server.realm.Do([&] { change(ServerPlayer()); });
  GameManager::BuildDataModule().GetUserAssetRespData();
  test.Play(0.3);
}

void Doer::Have(int item, int count) {
  OnServer([&](server::Player& player) {
    const int more = count - server::CountItem(player, item);
    more > 0 ? server::GiveItems(player, {{item, more}}) : server::PayItems(player, {{item, -more}});
  });
}

void Doer::Ask(std::string_view path) {
  way_.emplace_back(path);
  WaitAndAsk(path);
}

void Doer::AskForNext(std::string_view path) {
  way_.clear();
  WaitAndAsk(path);
}

void Doer::WaitAndAsk(std::string_view path) {
  EXPECT_TRUE(person.WaitFor(path)) << path;
  test.Play(1.2);  // it comes to rest, and its price counts also where a tap has opened the window
  line([&] { EXPECT_TRUE(person.Tap(path)); });
}

void Doer::TryAgain() {
  for (const std::string& path : std::exchange(way_, {})) {
    test.Play(0.8);
    // What has just been sent off can't be chosen again: what comes after that means something else now.
    if (person.Sees(path) && !person.Tap(path)) return;
  }
}

void Doer::GoHome() {
  GameManager::UIModule().CloseAllUIDialogAndFrame();
  auto& scenes = Run::Get<GamePlayScenes>();
  VisitHomeModule& visits = GameManager::VisitHomeModule();
  if (scenes.GetIsMainGamePlay() && !visits.IsVisitingFriend()) return;
  visits.IsVisitingFriend() ? Forget(visits.ExitPerson()) : scenes.BackMainScene(true);
  test.Play(3);
}

void Doer::GoAway() {
  constexpr int kNeighbour = 90003;
  GoHome();
  if (++trips_ % 3 == 1) {
    ws::UserInfo neighbour;
    server::GetPerson(test.server.realm, kNeighbour).ToMessage(neighbour);
    GameManager::VisitHomeModule().CallOnPerson(neighbour);
  } else if (trips_ % 3 == 2) {
    GameManager::CollectModule().DownloadMatchConfigAndLoadScene();
  }
}

}  // namespace game
