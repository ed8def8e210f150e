// The friends window of a player whose list is full.
#include <benchmark/benchmark.h>
#include "game/account/sdk/LoginHelper.h"
#include "game/shell/GameManager.h"
#include "game/social/FriendsDataManager.h"
#include "game/social/friends/FriendDialog.h"
#include "game/social/friends/FriendItem.h"
#include "game/ui/UIModule.h"
#include "server/social/Friendships.h"
#include "tests/TestGame.h"
#include "tests/game/account/Phone.h"

namespace game {
namespace {

void OpeningAHundredFriends(benchmark::State& state) {
  TestGame test;
  test.SignUp(8);
  server::Realm& realm = test.server.realm;
  // Done on the server before the game starts, so that the friendships exist by the time the
  // client signs in.
  realm.Do([&] {
    // Makes 99 friends. The check for exactly 100 further down relies on one more that the player
    // has without this loop.
    for (int i = 1; i < 100; ++i)
      server::Befriend(realm, std::stoi(LoginHelper::GetUserId()), test.server.accounts.MakeGuest().player);
  });
  test.game.Start();
  test.PlayToHome();
  test.Play(2);
  if (GameManager::FriendsDataManager().PanelDatas(FriendPageType::CurrentFriend).size() != 100)
    state.SkipWithError("friends are missing");
  for (auto _ : state) {
    FriendDialog::ShowDialog(FriendPageType::CurrentFriend, true);
    // Closing the window and the half second after it are left out of the time, and the next
    // iteration opens the dialog afresh.
    state.PauseTiming();
    GameManager::UIModule().CloseAllDialogs();
    test.Play(0.5);
    state.ResumeTiming();
  }
}
BENCHMARK(OpeningAHundredFriends)->Iterations(20)->Unit(benchmark::kMillisecond);

}  // namespace

}  // namespace game
