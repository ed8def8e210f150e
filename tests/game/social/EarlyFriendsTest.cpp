// What the first levels show of friends can be done: the server takes all of it. A refusal fails these tests
// by itself.
#include "game/orders/TradeModule.h"
#include "game/rules/Friendship.h"
#include "game/rules/ItemIds.h"
#include "game/shell/GameManager.h"
#include "game/social/VisitHomeModule.h"
#include "game/social/friends/IntimacyDialog.h"
#include "game/social/friends/OpenDeeds.h"
#include "game/ui/UIModule.h"
#include "server/features/Items.h"
#include "server/social/Friendships.h"
#include "tests/game/social/AmongFriends.h"

namespace game {
namespace {

// Checks at several levels that the deeds which the game proposes between friends can be carried
// out. The level is the test's parameter and goes into the farm's constructor, so the farm has it
// before SetUp plays to the home. The test makes a friend on the server, asks the client for the
// deeds of the day and follows each of them, buying something where a deed asks for that.
class EarlyFriendsTest : public AmongFriends, public testing::WithParamInterface<int> {
 protected:
  EarlyFriendsTest() : AmongFriends(Level{GetParam()}) {}
};

INSTANTIATE_TEST_SUITE_P(Level, EarlyFriendsTest, testing::Values(3, 5, 6, 8));

TEST_P(EarlyFriendsTest, EachDeedThatBringsFriendsCloserCanBeDone) {
  constexpr int kDaisy = 90022;
  OnServer([&](server::Player& me) {
    server::Befriend(realm, kDaisy, me.id);
    server::GiveItems(me, {{kCoinKey, 5000}});
  });
  const std::string daisy = std::to_string(kDaisy);
  const std::vector<Intimacy::Deed> deeds = Intimacy::DeedsOfToday(daisy);
  ASSERT_FALSE(deeds.empty());
  for (const Intimacy::Deed& deed : deeds) {
    GameManager::UIModule().CloseAllUIDialogAndFrame();
    OpenDeeds::LeadTo(deed.type, daisy);
    test.Play(5);
    EXPECT_EQ(person.Sees("TradingDialog"), deed.type == SocialNotifyType::BuyItem);
    if (deed.type != SocialNotifyType::BuyItem) continue;
    const std::vector<TradingOtherData> goods = GameManager::TradeModule().GetTradingOtherData();
    int bought = 0;
    // Goods whose button can't be tapped are passed over, and the first tap that succeeds ends the
    // loop, so at most one thing is bought.
    for (size_t i = 0; i < goods.size() && bought == 0; ++i)
      if (person.Tap(fmt::format("TradingDialog/other/{}/buyButton", i))) ++bought;
    test.Play(1);
    EXPECT_EQ(bought, 1);
    EXPECT_EQ(GameManager::TradeModule().GetBuyNum(), 1);
  }
  // A count is compared with a condition here: 0 such deeds at levels 3, 5 and 6, and exactly 1 at
  // level 8.
  EXPECT_EQ(std::ranges::count(deeds, SocialNotifyType::BuyItem, &Intimacy::Deed::type), GetParam() >= 8);
  EXPECT_EQ(Differences(), "");
}

}  // namespace
}  // namespace game
