#include "server/features/Mail.h"

#include "engine/core/Phrase.h"
#include "game/config/records/Table.h"
#include "game/protocol/Game.h"
#include "game/protocol/ItemLists.h"
#include "game/rules/ItemIds.h"
#include "game/rules/NetWorkErrorCode.h"
#include "game/rules/SocialRules.h"
#include "server/Realm.h"
#include "server/content/Content.h"
#include "server/features/Features.h"
#include "server/features/Items.h"
#include "server/features/Rewards.h"

namespace server {
namespace {

using game::NetWorkErrorCode;

constexpr const char* kExpires = "mail";

struct Mailbox {
  int lastId = 0;
  bool isWelcomed = false;
  FIELDS(lastId, isWelcomed)
};

// What a letter holds that can still be claimed where it was earned, by the letter's number.
struct LeftRewards {
  std::vector<LeftReward> rewards;
  FIELDS(rewards)

  ItemCounts All() const {
    ItemCounts sum;
    for (const LeftReward& reward : rewards)
      for (const auto& [item, count] : reward.items) AddCount(sum, item, count);
    return sum;
  }
};

// Old ones stay here until others need the room: what a player has claimed in a tunnel may arrive weeks
// later.
Table<ws::MailInfo> Letters(Player& player) { return player.RowsOf<ws::MailInfo>(); }
Table<LeftRewards> LeftInLetters(Player& player) { return player.RowsOf<LeftRewards>(); }

bool IsOver(const ws::MailInfo& mail, Moment time) { return time >= mail.mailtime() + game::kMailLifetime; }
// As it was when the player asked.
std::optional<ws::MailInfo> FindLetter(Player& player, int64_t id) {
  std::optional<ws::MailInfo> mail = Letters(player).Find(id);
  return mail && !IsOver(*mail, Now()) ? mail : std::nullopt;
}

// What lies in a letter is worth what it is when the player takes it out.
void Weigh(Player& player, ws::MailInfo& mail) {
  if (mail.isget()) return;
  std::vector<ItemConf> rewards;
  for (const ws::CommonItem& item : mail.rewardinfo()) rewards.push_back({item.itemid(), item.itemnumber()});
  mail.clear_rewardinfo();
  game::WriteItems(WorthFor(player, rewards), *mail.mutable_rewardinfo());
}

ItemCounts RewardsIn(const ws::MailInfo& mail) {
  ItemCounts rewards;
  for (const ws::CommonItem& item : mail.rewardinfo()) AddCount(rewards, item.itemid(), item.itemnumber());
  return rewards;
}

void PayOut(Player& player, ws::MailInfo& mail) {
  if (mail.isget()) return;
  Weigh(player, mail);
  mail.set_isget(true);
  LeftInLetters(player).Erase(mail.mailid());
  if (const ItemCounts rewards = RewardsIn(mail); !rewards.empty()) GiveRewards(player, rewards);
}

// --- Coming and going ---

std::string Wording(const std::string& key, std::string Text::*language, std::string_view detail) {
  const std::vector<Text>& texts = Data().texts;
  const auto text = std::ranges::find(texts, key, &Text::key);
  if (text == texts.end()) throw std::logic_error("a mail has no text " + key);
  return fmt::format(fmt::runtime((*text).*language), detail);
}

// New, or changed.
void PutInMailbox(Player& player, ws::MailInfo mail) {
  Letters(player).Put(mail.mailid(), mail);
  if (IsOver(mail, ClockTime())) return;
  Weigh(player, mail);
  ws::PushMailBoxInfo push;
  *push.add_mailinfo() = std::move(mail);
  player.Push("game.mail.box.info", push);
}

void Erase(Player& player, int64_t id) {
  Letters(player).Erase(id);
  LeftInLetters(player).Erase(id);
  CancelDeadline(player, kExpires, id);
}

void TellGone(Player& player, int64_t id) {
  ws::PushFailureMailId gone;
  gone.add_mailid(int(id));
  player.Push("mail.add", gone);
}

void Withdraw(Player& player, int64_t id) {
  Erase(player, id);
  TellGone(player, id);
}

void SetTime(Player& player, ws::MailInfo& mail) {
  mail.set_mailtime(int(ClockTime()));
  SetDeadline(player, kExpires, mail.mailid(), mail.mailtime() + game::kMailLifetime);
}

// What it still holds waits for two more weeks: whoever was away may have come back a minute ago.
void EndWait(Player& player, int64_t id) {
  std::optional<ws::MailInfo> mail = Letters(player).Find(id);
  if (!mail || mail->isget() || mail->rewardinfo().empty()) return TellGone(player, id);
  SetTime(player, *mail);
  PutInMailbox(player, std::move(*mail));
}

// As the game does: the oldest that is claimed, else the oldest, whose rewards the player gets at once. Those
// whose time is over are older still.
void MakeRoomForMail(Player& player) {
  if (Letters(player).Count() < game::kMostMails) return;
  auto all = Letters(player).Read();
  const auto spare = std::ranges::find_if(
      all, [](const auto& letter) { return letter.second.isget() || IsOver(letter.second, ClockTime()); });
  auto& [id, letter] = spare != all.end() ? *spare : all.front();
  PayOut(player, letter);
  Withdraw(player, id);
}

void TellMail(Player& player) {
  if (!player.Get<Mailbox>().isWelcomed) {
    player.Edit<Mailbox>().isWelcomed = true;
    SendMail(player, "mail_welcome", {{game::kDiamondKey, 5}});
  }
  ws::PushMailBoxInfo box;
  for (ws::MailInfo& mail : MailOf(player)) *box.add_mailinfo() = std::move(mail);
  player.Push("game.mail.box.info", box);
  // A game that was in a tunnel still shows them.
  for (const auto& [id, mail] : Letters(player).Read())
    if (IsOver(mail, ClockTime())) TellGone(player, id);
}

// --- What the player does ---

void Read(Player& player, const ws::ReadMailReq& request) {
  for (const int id : request.mailid()) {
    std::optional<ws::MailInfo> mail = Letters(player).Find(id);
    if (!mail) continue;
    mail->set_isread(true);
    Letters(player).Put(id, *mail);
  }
}

void Claim(Player& player, const ws::GetMailRewardReq& request) {
  std::optional<ws::MailInfo> mail = FindLetter(player, request.mailid());
  if (!mail || mail->isget()) throw Refusal{NetWorkErrorCode::StateError, "nothing waits in that mail"};
  PayOut(player, *mail);
  Letters(player).Put(request.mailid(), *mail);
}

// Reading all letters pays what is in them, and so does deleting them.
void ReadOrDeleteAll(Player& player, const ws::MailQuickOpt& request) {
  using enum game::MailQuickOptType;
  const auto operation = game::MailQuickOptType(request.opttype());
  if (operation != ReadAll && operation != DeleteAll)
    throw Refusal{NetWorkErrorCode::ParamError, "no such operation"};
  for (const int id : request.mailid()) {
    std::optional<ws::MailInfo> mail = FindLetter(player, id);
    if (!mail) throw Refusal{NetWorkErrorCode::StateError, "one of those mails is gone"};
    PayOut(player, *mail);
    mail->set_isread(true);
    if (operation == DeleteAll)
      Withdraw(player, id);  // a state that is on its way to the game may still have it
    else
      Letters(player).Put(id, *mail);
  }
}

}  // namespace

int SendMail(Player& player, std::string_view key, const ItemCounts& rewards, std::string_view detail) {
  MakeRoomForMail(player);
  ws::MailInfo mail;
  mail.set_mailid(++player.Edit<Mailbox>().lastId);
  SetTime(player, mail);
  for (const auto& [code, language] : {std::pair{"en", &Text::en}, {"zh", &Text::zh}}) {
    ws::MailContent& content = *mail.add_contentmap();
    content.set_type(code);
    content.set_title(Wording(fmt::format("{}_title", key), language, detail));
    // Only the content is markup.
    content.set_content(Wording(fmt::format("{}_text", key), language, engine::Phrase(detail)));
  }
  mail.set_mailtitle(mail.contentmap(0).title());
  mail.set_mailcontent(mail.contentmap(0).content());
  game::WriteItems(rewards, *mail.mutable_rewardinfo());
  const int id = mail.mailid();
  PutInMailbox(player, std::move(mail));
  return id;
}

void SendWhatIsLeft(Player& player, std::string_view key, std::vector<LeftReward> left) {
  const LeftRewards sent{std::move(left)};
  if (const ItemCounts all = sent.All(); !all.empty())
    LeftInLetters(player).Put(SendMail(player, key, all), sent);
}

std::vector<ItemConf> TakeOutOfLetter(Player& player, std::string_view claim) {
  for (auto& [id, left] : LeftInLetters(player).Read({.backwards = true})) {
    const auto found = std::ranges::find(left.rewards, claim, &LeftReward::claim);
    if (found == left.rewards.end() || !FindLetter(player, id)) continue;
    const LeftReward taken = *found;
    left.rewards.erase(found);
    if (const ItemCounts rest = left.All(); rest.empty()) {
      Withdraw(player, id);
    } else {
      LeftInLetters(player).Put(id, left);
      ws::MailInfo mail = Letters(player).Find(id).value();
      mail.clear_rewardinfo();
      game::WriteItems(rest, *mail.mutable_rewardinfo());
      PutInMailbox(player, std::move(mail));
    }
    std::vector<ItemConf> rewards;
    for (const auto& [item, count] : taken.items) rewards.push_back({item, count});
    return WorthFor(player, rewards, taken.level);
  }
  throw Refusal{NetWorkErrorCode::StateError, "no reward waits there"};
}

std::vector<ws::MailInfo> MailOf(Player& player) {
  std::vector<ws::MailInfo> all;
  for (auto& [id, mail] : Letters(player).Read())
    if (!IsOver(mail, ClockTime())) Weigh(player, all.emplace_back(std::move(mail)));
  return all;
}

FEATURE(Mail) {
  game.Answer("mail.read", Read);
  game.Answer("mail.reward.get", Claim);
  game.Answer("mail.quick.operation", ReadOrDeleteAll);
  on.State(TellMail);
  on.Deadline(kExpires, EndWait);
}

}  // namespace server
