// Mail, gifts, letters and the board's newest posts count when client and server are compared.
#include "game/protocol/GameFwd.h"
#include "game/shell/GameManager.h"
#include "game/social/MailModule.h"
#include "game/social/SendGiftModule.h"
#include "game/social/SocialMessageBoardModule.h"
#include "server/Realm.h"
#include "server/features/Gifts.h"
#include "server/features/Mail.h"
#include "tests/FeatureFixture.h"

namespace game {
namespace {

// Both sides stop at this number. With different limits the longer side would report posts that
// the other doesn't mention.
constexpr int kNewest = 5;

// Client and server both write their mail through this one function, so the wording can't drift
// apart.
void AddMail(const std::vector<ws::MailInfo>& box, Facts& facts) {
  for (const ws::MailInfo& mail : box)
    facts.Add("mail {} read {} claimed {}", mail.mailid(), mail.isread(), mail.isget());
}

// The two halves describe the same things in the same words. A format string that is changed in
// one half must be changed in the other, or equal states would be reported as different.
const FeatureFixture kSocial({
    .ofClient =
        [](Facts& facts) {
          const SendGiftModule& gifts = GameManager::SendGiftModule();
          AddMail(GameManager::MailModule().GetAllMailInfo(), facts);
          for (const auto& [id, gift] : gifts.GiftInfos()) facts.Add("gift box {}", id);
          for (const ws::SendGiftInfo& letter : gifts.FriendHelpGiftInfos)
            facts.Add("letter {}", letter.giftid());
          facts.Add("gifts left {}", gifts.FriendGiftCounts);
          const std::vector<ws::MsgInfo>& posts = GameManager::SocialMessageBoardModule().MsgList();
          // Takes from the front, while the server reads its rows backwards, so the list must hold
          // the newest post first. With three posts the bound is 3, with twenty it is 5.
          for (size_t i = 0; i < std::min(posts.size(), size_t(kNewest)); ++i)
            facts.Add("post {}: {}", posts[i].id(), posts[i].content());
        },
    .ofServer =
        [](server::Player& player, Facts& facts) {
          AddMail(server::MailOf(player), facts);
          for (const auto& [id, gift] : player.Get<server::Presents>().boxes) facts.Add("gift box {}", id);
          for (const auto& [id, letter] : player.Get<server::Presents>().letters) facts.Add("letter {}", id);
          facts.Add("gifts left {}", server::GiftsLeft(player));
          for (const auto& [id, post] :
               player.RowsOf<ws::MsgInfo>().Read({.limit = kNewest, .backwards = true}))
            facts.Add("post {}: {}", id, post.content());
        },
});

}  // namespace

}  // namespace game
