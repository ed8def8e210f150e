// Mail, gifts and letters count when client and server are compared.
#include "game/protocol/GameFwd.h"
#include "game/shell/GameManager.h"
#include "game/social/MailModule.h"
#include "game/social/SendGiftModule.h"
#include "server/Realm.h"
#include "server/features/Gifts.h"
#include "server/features/Mail.h"
#include "tests/FeatureFixture.h"

namespace game {
namespace {

void AddMail(const std::vector<ws::MailInfo>& box, Facts& facts) {
  for (const ws::MailInfo& mail : box)
    facts.Add("mail {} read {} claimed {}", mail.mailid(), mail.isread(), mail.isget());
}

const FeatureFixture kSocial({
    .ofClient =
        [](Facts& facts) {
          const SendGiftModule& gifts = GameManager::SendGiftModule();
          AddMail(GameManager::MailModule().GetAllMailInfo(), facts);
          for (const auto& [id, gift] : gifts.GiftInfos()) facts.Add("gift box {}", id);
          for (const ws::SendGiftInfo& letter : gifts.FriendHelpGiftInfos)
            facts.Add("letter {}", letter.giftid());
          facts.Add("gifts left {}", gifts.FriendGiftCounts);
        },
    .ofServer =
        [](server::Player& player, Facts& facts) {
          AddMail(server::MailOf(player), facts);
          for (const auto& [id, gift] : player.Get<server::Presents>().boxes) facts.Add("gift box {}", id);
          for (const auto& [id, letter] : player.Get<server::Presents>().letters) facts.Add("letter {}", id);
          facts.Add("gifts left {}", server::GiftsLeft(player));
        },
});

}  // namespace

}  // namespace game
