/*
 * Shows friends' gifts as boxes on the island, turns letters into clovers and opens clover chests.
 * Gifts are kept by id in gifts_, and a coroutine puts them one by one on the free entries of
 * spots_ while the player is at home; a claim frees spots for those that still wait. Gifts and
 * letters are added to the player's stock at once and then requested from the server, whereas a
 * chest shows its rewards only after the answer. Starting to place boxes or to show the letter box
 * bubble first stops the run before it.
 */
#include "game/social/SendGiftModule.h"

#include "engine/core/EventBus.h"
#include "engine/core/Random.h"
#include "engine/core/Scheduler.h"
#include "game/events/GoldenPassModule.h"
#include "game/items/CloverChestAnimDialog.h"
#include "game/map/UserResourceManager.h"
#include "game/map/edit/BuildEdit.h"
#include "game/map/edit/BuildInfo.h"
#include "game/map/plots/MapLockModule.h"
#include "game/net/WebsocketClient.h"
#include "game/player/CommonItems.h"
#include "game/player/NewPlayerData.h"
#include "game/player/ResourcesAddEvent.h"
#include "game/protocol/GameFwd.h"
#include "game/rules/CellSet.h"
#include "game/rules/IslandPlaces.h"
#include "game/rules/ItemIds.h"
#include "game/rules/Pace.h"
#include "game/rules/SocialRules.h"
#include "game/rules/TaskType.h"
#include "game/scene/InitGameModule.h"
#include "game/scene/SpecialBuildingUnitId.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/world/Construction.h"
#include "game/scene/world/LooseThings.h"
#include "game/scene/world/SeeThrough.h"
#include "game/shell/GameManager.h"
#include "game/social/SocialMessageBoardModule.h"
#include "game/social/SocialViews.h"
#include "game/social/feed/PeopleNews.h"
#include "game/social/gifts/GiftBubbles.h"
#include "game/tasks/PushUpdateTask.h"
#include "game/ui/UIModule.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {
namespace {

// The first is the pause between two boxes, the second the wait before the first box after the
// server has sent more gifts.
constexpr double kBetweenBoxes = 0.5, kAfterAClaim = 2;  // seconds
constexpr float kCrowding = 20;  // any place in the open is better than one among houses

void TellTasks() { Publish(PushUpdateTask{{TaskType::GetFriendGift, TaskType::NewSendGift}}); }

// Elsewhere the houses of the own island are hidden, so nothing tells which places lie behind them.
bool IsAtHome() {
  return GameManager::InitGameModule().isLoadCompleted && GameManager::UIModule().IfInMainScene();
}

Object* LetterBox() {
  const auto all =
      GameManager::UserResourceManager().GetConstructionAssets(int(SpecialBuildingUnitId::PostOfficeBox));
  // Null until the letter box stands; CheckIfInstantiateGiftBoxAsync waits for that.
  return all.empty() ? nullptr : all.front();
}

}  // namespace

void SendGiftModule::Init() {
  subscriptions_ += Subscribe<BuildStart>([this](const BuildStart& frame) {
    // Checked when building ends, since what was built may now hide a box without standing on its
    // cell.
    if (!frame.isOpen) BringBoxesIntoSight();
  });
}

void SendGiftModule::Destroy() {
  // Emptied first: with no gift left, the next call takes down all the boxes.
  gifts_.clear();
  RemoveBoxesWithoutGift();
}

// --- Boxes ---

void SendGiftModule::AddGiftInfos(const Repeated<ws::SendGiftInfo>& gifts) {
  gifts_.clear();
  for (const ws::SendGiftInfo& gift : gifts) gifts_[gift.giftid()] = gift;
  // Boxes whose gift is still in the new list stay where they are, as they are matched by id.
  RemoveBoxesWithoutGift();
  PlaceWaitingGifts(0);
}

void SendGiftModule::OnPushSendFriendGiftInfo(const ws::SendFriendGiftInfo& push) {
  // A gift with a known id is overwritten, and if it has a box it doesn't get a second one.
  gifts_[push.giftinfo().giftid()] = push.giftinfo();
  PlaceWaitingGifts(0);
}

void SendGiftModule::OnGetUserSendGiftResp(const ws::GetUserSendGiftResp& reply) {
  // Adds to the gifts that are there, unlike AddGiftInfos, which starts afresh.
  for (const ws::SendGiftInfo& gift : reply.giftinfolist()) gifts_[gift.giftid()] = gift;
  PlaceWaitingGifts(kAfterAClaim);
}

void SendGiftModule::PlaceWaitingGifts(double delay) {
  // Two runs side by side would shorten the pause between boxes, so the earlier one ends here. The
  // new run looks at all waiting gifts again, so none is lost.
  placing_.Stop();
  Forget(PlaceOneByOne(delay, placing_.Token()));
}

Task<> SendGiftModule::PlaceOneByOne(double delay, std::stop_token stop) {
  if (delay > 0) co_await Delay(delay, stop);
  // Being at home is checked before each box, because the player may leave during a pause. The run
  // ends when no gift waits or no spot is free; a claim or a new gift takes it up again.
  for (;;) {
    while (!IsAtHome()) co_await NextFrame(stop);
    if (!PlaceNextGift()) co_return;
    co_await Delay(kBetweenBoxes, stop);
  }
}

bool SendGiftModule::PlaceNextGift() {
  // The map is ordered by id, so the lowest id without a box comes first.
  const auto waiting =
      std::ranges::find_if(gifts_, [this](const auto& gift) { return !GetGiftBox(gift.first); });
  std::vector<size_t> free;
  for (size_t spot = 0; spot < spots_.size(); ++spot)
    if (!spots_[spot].box) free.push_back(spot);
  if (waiting == gifts_.end() || free.empty()) return false;

  const size_t spot = free[size_t(Run::Get<Random>().Range(0, int(free.size())))];
  const std::vector<IVec3> others = BoxCells();
  Object* box = Construction::InstantiateGiftBox(places::kGiftSpots[spot], waiting->second)->object;
  // The player may have built on the spot, or so close to it that a tree or a roof hides the box.
  const IVec3 cell = box->Get<BuildInfo>()->cellIndex;
  if (GameManager::MapLockModule().buildCells.Has(cell) || !SeeThrough::IsInTheOpen(*box))
    LooseThings::PutInSight(*box, kCrowding, others);
  // From here on GetGiftBox finds the box, so the gift no longer counts as waiting and the spot no
  // longer as free.
  spots_[spot] = {waiting->first, box};
  TellTasks();
  return true;
}

std::vector<IVec3> SendGiftModule::BoxCells() const {
  std::vector<IVec3> cells;
  for (const Spot& spot : spots_)
    if (spot.box) cells.push_back(spot.box->Get<BuildInfo>()->cellIndex);
  return cells;
}

// Looks only for something built on a box's own cell. Whether a box is hidden behind something is
// left to BringBoxesIntoSight, when building ends.
void SendGiftModule::ModuleUpdate() {
  if (!IsAtHome()) return;
  for (const Spot& spot : spots_)
    if (spot.box && LooseThings::IsBuiltOver(spot.box->Get<BuildInfo>()->cellIndex))
      LooseThings::PutInSight(*spot.box, kCrowding, BoxCells());
}

void SendGiftModule::BringBoxesIntoSight() {
  for (const Spot& spot : spots_)
    if (spot.box && !SeeThrough::IsInTheOpen(*spot.box))
      LooseThings::PutInSight(*spot.box, kCrowding, BoxCells());
}

Object* SendGiftModule::GetGiftBox(int64_t giftId) const {
  // A free spot has a giftId as well, 0 by default, so the id counts only together with a box.
  const auto spot =
      std::ranges::find_if(spots_, [&](const Spot& one) { return one.box && one.giftId == giftId; });
  return spot == spots_.end() ? nullptr : spot->box.Get();
}

// Each spot is reset before its box is destroyed, so it's free again at once.
void SendGiftModule::RemoveBoxesWithoutGift() {
  for (Spot& spot : spots_)
    if (spot.box && !gifts_.contains(spot.giftId)) std::exchange(spot, {}).box->Destroy();
}

void SendGiftModule::ClaimGifts(const std::vector<int64_t>& ids, Ref<Object> cells) {
  Gifts gifts;
  // Extracting an unknown id gives an empty node, and inserting that does nothing. So a repeated
  // id counts once, and a second claim of the same gifts ends at the next line.
  for (const int64_t id : ids) gifts.insert(gifts_.extract(id));
  if (gifts.empty()) return;
  Take(gifts, cells);
  PlaceNextGift();
  // Asks for more when the gifts that are left just fill the spots. With six spots and 8 gifts,
  // claiming two leaves 6, and the request goes out.
  if (gifts_.size() == spots_.size())
    WebsocketClient::SendEvent("friend.gift.claim", ws::GetUserSendGiftReq());
}

// Each is asked for by its id: another may be on its way here, which the player hasn't seen. And each is
// counted with its own request, or the first answer would seem to take the others away.
void SendGiftModule::Take(const Gifts& gifts, Ref<Object> cells) {
  NewPlayerData& player = GameManager::PlayerData();
  std::vector<ItemConf> all;
  for (const auto& [id, gift] : gifts) {
    const std::vector<ItemConf> items = ToItemConfs(gift.itemlist());
    player.AddPlayerResources({.itemList = items, .isAnim = false});
    WebsocketClient::SendEvent("friend.gift.get", ws::GetFriendSendGiftReq({.giftid = id}));
    std::ranges::copy(items, std::back_inserter(all));
  }
  // The loop has counted the items already, so AddData::Done goes along, and one call shows the
  // contents of all the boxes together.
  player.AddPlayerResources({.itemList = std::move(all), .addData = AddData::Done, .shownIn = cells});
  // ClaimGifts has moved these gifts out of gifts_, which is why their boxes go now.
  RemoveBoxesWithoutGift();
  TellTasks();
}

int SendGiftModule::GiftsADay() {
  return kGiftsADay + GameManager::GoldenPassModule().GetBuffValue(int(BuffType::FriendSendGiftCount));
}

void SendGiftModule::SendFriendSendGiftReqToSever(int friendId) {
  WebsocketClient::SendEvent("friend.gift.send", ws::FriendSendGiftReq({.friendid = friendId}));
}

// --- Letters ---

void SendGiftModule::SetLetters(const Repeated<ws::SendGiftInfo>& letters) {
  // Compared before the list is replaced. Going from no letters to some is told, going from 2 to 3
  // by this way isn't.
  const bool isNews = FriendHelpGiftInfos.empty() && !letters.empty();
  FriendHelpGiftInfos.assign(letters.begin(), letters.end());
  if (isNews) TellOfLetter();  // it came while the player was away
  OnLettersChanged();
}

void SendGiftModule::OnGetUserHelpGift(const ws::GetUserHelpGiftResp& reply, int errCode) {
  // After an error the letters stay as they are, rather than being replaced by the reply's list.
  if (errCode == 0) SetLetters(reply.giftinfolist());
}

void SendGiftModule::OnPushSendFriendHelpGiftInfo(const ws::SendFriendHelpGiftInfo& push) {
  // The letter may already have come with a full list; taken twice, it would give two clovers.
  if (std::ranges::count(FriendHelpGiftInfos, push.giftinfo().giftid(), &ws::SendGiftInfo::giftid) > 0)
    return;
  FriendHelpGiftInfos.push_back(push.giftinfo());
  TellOfLetter();
  OnLettersChanged();
}

void SendGiftModule::TellOfLetter() const {
  PeopleNews::Tell("Received_letter_from", FriendHelpGiftInfos.back().userinfo());
}

bool SendGiftModule::CollectLetters() {
  // With a maximum of 20, 17 clovers and 5 letters, the count is 3 and two letters stay. A player
  // above the maximum gets a negative count, which ends below like zero.
  const int count = std::min(cloverMax - GameManager::PlayerData().Clover(), int(FriendHelpGiftInfos.size()));
  if (count <= 0) return false;
  ws::GetFriendHelpSendGiftReq request;
  for (const ws::SendGiftInfo& letter : std::span(FriendHelpGiftInfos).first(size_t(count)))
    request.add_giftid(letter.giftid());
  // Only after the request has taken the ids of the same first letters.
  FriendHelpGiftInfos.erase(FriendHelpGiftInfos.begin(), FriendHelpGiftInfos.begin() + count);
  GameManager::PlayerData().AddPlayerResources(
      {.itemList = {{kCloverKey, count}}, .startPos = ScreenMiddle()});
  WebsocketClient::SendEvent("friend.help.gift.get", request);
  // Asks for the list again after the claim; the answer replaces the local one through
  // OnGetUserHelpGift.
  WebsocketClient::SendEvent("friend.help.gift.info", ws::GetUserHelpGiftReq());
  OnLettersChanged();
  return true;
}

void SendGiftModule::OnLettersChanged() {
  RefreshMailBoxBubble();
  Publish(CloverRefreshDataEvent());
}

void SendGiftModule::RefreshMailBoxBubble() {
  // A run that still waits for the letter box would otherwise show a bubble for a state that has
  // passed.
  announcing_.Stop();
  if (!FriendHelpGiftInfos.empty())
    Forget(CheckIfInstantiateGiftBoxAsync(MailBoxBubbleType::Gift, announcing_.Token()));
  else if (GameManager::SocialMessageBoardModule().IfHaveUnReadMessage())
    Forget(CheckIfInstantiateGiftBoxAsync(MailBoxBubbleType::MsgBoard, announcing_.Token()));
  else if (bubble_)
    std::exchange(bubble_, nullptr)->Close();
}

Task<> SendGiftModule::CheckIfInstantiateGiftBoxAsync(MailBoxBubbleType type, std::stop_token stop) {
  while (!LetterBox()) co_await Delay(1, stop);
  // A bubble that is already there is kept, and only its kind is switched.
  if (!bubble_) bubble_ = GameManager::BubbleModule().Create<BubbleEmailTip>(*LetterBox());
  bubble_->SetData(type == MailBoxBubbleType::Gift);
}

// --- Chests ---

void SendGiftModule::OnPushCloverBox(const ws::PushCloverChestInfo& push) {
  CloverBoxInfos.assign(push.cloverchestinfolist().begin(), push.cloverchestinfolist().end());
  CloverBoxRefreshTime = push.mysterychestrefreshtime();
  Publish(CloverRefreshDataEvent());
}

void SendGiftModule::SendCloverBoxReqToSever(int chestId) {
  for (ws::CloverExchangeBox& chest : CloverBoxInfos) {
    if (chest.chestid() != chestId) continue;
    // Kept because OnGetCloverRewards takes the icon from here when it shows the rewards.
    currentOpenChestIconPath_ = chest.chestkey();
    // A mysterious chest is marked as used up before the answer, so the views that refresh on the
    // event below see it so.
    if (chest.chesttype() == int(CloverChestType::MysteriousChest)) chest.set_limit(true);
  }
  WebsocketClient::SendEvent("resource.clover.box", ws::CloverExchangeBoxReq({.chestid = chestId}));
  Publish(CloverRefreshDataEvent{chestId});
}

// The server's balance has brought the rewards already.
void SendGiftModule::OnGetCloverRewards(const ws::CloverExchangeBoxResp& reply, int errCode) {
  if (errCode != 0) return Toast("clover_chest_refused");
  CloverChestAnimDialog::ShowDialog(
      {.rewardList = ToItemConfs(reply.rewards()), .boxIcon = currentOpenChestIconPath_});
}

}  // namespace game
