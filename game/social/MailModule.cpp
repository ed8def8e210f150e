/*
 * Keeps the player's mails in one list, merges the server's pushes into it, and books rewards on
 * the client as it tells the server of the claim. Whatever changes the list ends in SortAndTell,
 * which orders it, cuts it to kMostMails and publishes the unread count. Each mail carries its
 * text in several languages, so a change of language only picks again and asks the server for
 * nothing.
 */
#include "game/social/MailModule.h"
#include "engine/core/EventBus.h"
#include "game/config/language/LanguageManager.h"
#include "game/config/records/ItemConf.h"
#include "game/events/GoldenPassModule.h"
#include "game/items/ItemCells.h"
#include "game/net/WebsocketClient.h"
#include "game/player/CommonItems.h"
#include "game/player/NewPlayerData.h"
#include "game/player/ResourcesAddEvent.h"
#include "game/protocol/Bounds.h"
#include "game/protocol/GameFwd.h"
#include "game/rules/ItemIds.h"
#include "game/rules/SocialRules.h"
#include "game/shell/GameManager.h"
#include "game/social/SocialViews.h"

namespace game {
namespace {

// The server's codes of languages, as the game has them.
std::string_view GameCode(std::string_view code) { return code == "ko" ? "kr" : code == "ja" ? "jp" : code; }

// The golden pass key isn't stocked like other items: it leaves the list and unlocks the pass,
// once however many entries there were.
void Book(std::vector<ItemConf> rewards) {
  if (std::erase_if(rewards, [](ItemConf reward) { return reward.id == kGoldenPassKey; }) > 0)
    GameManager::GoldenPassModule().BuyBPSuccess();
  GameManager::PlayerData().AddPlayerResources({.itemList = std::move(rewards), .isAnim = false});
}

}  // namespace

void MailModule::Init() {
  subscriptions_ += LanguageManager::OnLanguageChanged().Subscribe([this](const std::string&) {
    SetTextWithLanguage();
    SortAndTell();
  });
}

void MailModule::OnPushMailBoxInfo(const ws::PushMailBoxInfo& push) {
  for (const ws::MailInfo& mail : push.mailinfo()) {
    // An unknown mail without any text is dropped, while a known one takes the new marks even when
    // the push has no text.
    if (ws::MailInfo* known = Find(mail.mailid())) {
      known->set_isread(mail.isread());
      known->set_isget(mail.isget());
      *known->mutable_rewardinfo() = mail.rewardinfo();  // a new level may have changed them
      known->set_mailtime(mail.mailtime());              // it goes on waiting
    } else if (!mail.contentmap().empty()) {
      mails_.push_back(mail);
    }
  }
  SetTextWithLanguage();
  SortAndTell();
}

void MailModule::OnPushFailureMailId(const ws::PushFailureMailId& push) {
  std::erase_if(
      mails_, [&](const ws::MailInfo& mail) { return std::ranges::count(push.mailid(), mail.mailid()) > 0; });
  SortAndTell();
}

void MailModule::SetTextWithLanguage() {
  for (ws::MailInfo& mail : mails_) {
    for (const ws::MailContent& version : mail.contentmap()) {
      // When no version fits the current language, the mail keeps the title and content it had.
      if (GameCode(version.type()) != LanguageManager::CurrentLang()) continue;
      mail.set_mailtitle(version.title());
      mail.set_mailcontent(version.content());
    }
  }
}

void MailModule::SortAndTell() {
  // The unclaimed mail of time 100 comes before the claimed one of time 200, because (true, 100)
  // is greater than (false, 200). The id settles equal times, so the order doesn't jump between
  // two sorts.
  std::ranges::sort(mails_, std::greater(), [](const ws::MailInfo& mail) {
    return std::tuple(!mail.isget(), mail.mailtime(), mail.mailid());
  });
  // This has to follow the sort: the cut then falls on claimed mails, the oldest first, before it
  // reaches any unclaimed one.
  if (mails_.size() > kMostMails) mails_.resize(kMostMails);
  Publish(MailRefreshEvent{GetUnreadMailCount()});
}

// The pointer leads into mails_, so it must not be used after a push, a sort or a removal.
const ws::MailInfo* MailModule::GetMailInfoById(int id) const {
  const auto found = std::ranges::find(mails_, id, &ws::MailInfo::mailid);
  return found == mails_.end() ? nullptr : &*found;
}

bool MailModule::NeedsAttention(const ws::MailInfo& mail) {
  return !mail.isread() || (!mail.isget() && !mail.rewardinfo().empty());
}

std::vector<ItemConf> MailModule::GetUnreadMailReward() const {
  std::map<int, int64_t> totals;
  for (const ws::MailInfo& mail : mails_) {
    // Sums are kept in 64 bits and clamped to kMostCount only at the end, so many mails with the
    // same item can't overflow an int.
    if (mail.isget()) continue;
    for (const ws::CommonItem& item : mail.rewardinfo()) totals[item.itemid()] += item.itemnumber();
  }
  std::vector<ItemConf> rewards;
  for (const auto& [item, count] : totals)
    rewards.push_back({item, int(std::clamp<int64_t>(count, 0, kMostCount))});
  return rewards;
}

// --- What the player does ---

void MailModule::SetMailRead(int id) {
  ws::ReadMailReq request;
  request.add_mailid(id);
  WebsocketClient::SendEvent("mail.read", request);
  if (ws::MailInfo* mail = Find(id)) mail->set_isread(true);
  SortAndTell();
}

void MailModule::GetMailReward(int id) {
  ws::MailInfo* mail = Find(id);
  if (!mail || mail->isget()) return;
  // Marked before anything is booked, so a second call for the same mail returns above and pays
  // nothing.
  mail->set_isget(true);
  Book(ToItemConfs(mail->rewardinfo()));
  WebsocketClient::SendEvent("mail.reward.get", ws::GetMailRewardReq({.mailid = id}));
  SortAndTell();
}

void MailModule::SetMailAllRead() {
  // The rewards must be gathered before the loop below, since GetUnreadMailReward skips mails that
  // are marked as claimed.
  Book(GetUnreadMailReward());
  SendQuickOperation(MailQuickOptType::ReadAll);
  for (ws::MailInfo& mail : mails_) {
    mail.set_isread(true);
    mail.set_isget(true);
  }
  SortAndTell();
}

void MailModule::RemoveAllMail() {
  // The request lists the ids from mails_, so it has to go out before the list is cleared.
  SendQuickOperation(MailQuickOptType::DeleteAll);
  mails_.clear();
  SortAndTell();
}

void MailModule::SendQuickOperation(MailQuickOptType operation) const {
  ws::MailQuickOpt request({.opttype = int(operation)});
  for (const ws::MailInfo& mail : mails_) request.add_mailid(mail.mailid());
  WebsocketClient::SendEvent("mail.quick.operation", request);
}

}  // namespace game
