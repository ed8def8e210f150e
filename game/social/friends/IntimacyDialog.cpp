/*
 * Shows a friendship at several sizes: a meter, a bubble, rows for the deeds of today, and the
 * dialog that joins them with the record of past deeds. The dialog first draws what is known, then
 * asks the server. Later events redraw the part about today and append records. The ids in known_
 * tie the paging together: they tell which page to ask for next and keep a deed from being listed
 * twice.
 */
#include "game/social/friends/IntimacyDialog.h"
#include "engine/animation/Tween.h"
#include "engine/ui/Box.h"
#include "engine/ui/View.h"
#include "engine/ui/ViewBuilder.h"
#include "game/config/language/LanguageHelper.h"
#include "game/config/records/SocialConfig.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/protocol/GameFwd.h"
#include "game/shell/GameManager.h"
#include "game/social/FriendsDataManager.h"
#include "game/social/SocialRecordModule.h"
#include "game/social/SocialViews.h"
#include "game/social/feed/PeopleNews.h"
#include "game/social/friends/Intimacy.h"
#include "game/social/friends/OpenDeeds.h"
#include "game/socialsdk/users/UserDB.h"
#include "game/ui/Dialog.h"
#include "game/ui/bubbles/CommonBaseBubble.h"
#include "game/ui/bubbles/CommonInfoBubble.h"
#include "game/ui/general/Celebration.h"

namespace game {

VIEW(IntimacyButton, View)
VIEW(IntimacyListBubble, View)
VIEW(IntimacyMeter, View)
VIEW(IntimacyDeed, View)
VIEW(IntimacyDay, View)
VIEW(IntimacyDialog, UI::Dialog)

namespace {

// What both have done together is a deed of each: the friend's tells of it.
bool IsOtherHalf(const ws::SocialNotifyInfo& deed, const ws::GetSocialNotifyListResp& all) {
  const std::string& doer = deed.fromuser().userid();
  // Only the player's half is dropped, and only if the same reply holds the friend's. With the
  // player's at 1000, a friend's deed of that kind at 1001 hides it, while one at 1002 leaves both
  // in the list.
  return doer == Run::Get<GameManager>().MyUserId() &&
         std::ranges::any_of(all.notifylist(), [&](const ws::SocialNotifyInfo& other) {
           return other.notifytype() == deed.notifytype() && other.fromuser().userid() != doer &&
                  std::abs(other.createtime() - deed.createtime()) <= 1;
         });
}

}  // namespace

void IntimacyButton::SetInfo(const IntimacyConfigConfData& level, int score) {
  icon->sprite = Intimacy::GetIntimacyIcon(&level);
  icon->grey = score < level.intimacy;
  present->object->SetActive(score < level.intimacy && !level.rewards.empty());
  count->Set(std::to_string(level.intimacy));
  // The row is captured by value: it comes from a vector that is gone by the time somebody taps.
  marker->onClick.Set([this, level] {
    CommonBaseBubble::Open<CommonInfoBubble>(
        *icon->object,
        {.Des = LanguageHelper::Format("IntimacyButtonBubbleTip", LanguageHelper::Text(level.intimacyName),
                                       Intimacy::PresentOf(level))},
        CommonBaseBubble::Side::Down);
  });
}

void IntimacyListBubble::SetBubbleData(const std::string& userId) {
  const int intimacyCount = GameManager::FriendsDataManager().GetIntimacyByFriendId(userId);
  Phrase tip = LanguageHelper::Format("IntimacyListBubbleTip",
                                      fmt::format("{}/{}", intimacyCount, Intimacy::IntimacyMaxCount()));
  // Past the last heart this is empty, and the tip gets no blank line.
  if (const Phrase next = Intimacy::NextHeart(intimacyCount, userId); !next.empty()) tip += "\n" + next;
  tipText->Set(tip);
  const IntimacyConfigConfData* level = Intimacy::GetIntimacyConfByCount(intimacyCount);
  const IntimacyConfigConfData* next = level ? Intimacy::GetIntimacyConfByLevel(level->level + 1) : nullptr;
  icon->sprite = Intimacy::GetIntimacyIcon(next ? next : level);
}

bool IntimacyMeter::Show(const std::string& userId) {
  const FriendsDataManager& friends = GameManager::FriendsDataManager();
  object->SetActive(friends.IsFriendById(userId) && !friends.CheckSystemFriend(UserNumber(userId)));
  const int count = friends.GetIntimacyByFriendId(userId);
  // Remembers whom the meter showed and how far they were. Both are needed: when it changes from a
  // friend with 10 points to one with 40, that isn't a gain and mustn't be celebrated.
  const bool isSame = std::exchange(friendId_, userId) == userId;
  const int before = std::exchange(count_, count);
  // Has to stay a local, as the pointer to the next heart and the last one used for the icon both
  // lie in it.
  const Intimacy::Way hearts = Intimacy::WayAt(count, userId);
  const IntimacyConfigConfData* next = hearts.Next();
  heart->sprite = Intimacy::GetIntimacyIcon(next ? next : hearts.last ? &*hearts.last : nullptr);
  prize->object->SetActive(next != nullptr);
  // While the two may still choose, a plain gift stands for the present that isn't settled.
  if (next)
    prize->sprite = next->Present() && !hearts.mayChoose ? ItemArt::GetItemSprite(next->Present()) : "gift";
  // The bar spans only the stretch between two hearts. With hearts at 10 and 30, a count of 15
  // fills a quarter of it. After the last heart it runs from 0 to the highest threshold.
  way->min = next ? float(hearts.Start()) : 0;
  way->max = float(next ? next->intimacy : Intimacy::IntimacyMaxCount());
  way->text = fmt::format("{}/{}", count, way->max);
  way->Set(float(count));
  button->onClick.Set([userId] { IntimacyDialog::ShowDialog(userId); });
  // A meter that isn't in sight stays quiet, though it has taken over the new count and won't
  // celebrate it later.
  if (isSame && count > before && object->Active()) {
    Tween::PunchScale(heart->object, Vec3(0.4f), 0.6f);
    Celebration::Announce({.place = Vec2(heart->object->ToWorld(Vec3(0)))});
  }
  // True when another friend or another count is shown than before, a lower one included.
  return !isSame || count != before;
}

void IntimacyDeed::Show(const Intimacy::Deed& deed, const std::string& userId) {
  icon->sprite = std::string(deed.icon);
  // How much work goods save follows from which they are.
  gain->Set(fmt::format("{}{}", FriendshipFor(deed.type).isInGoods && deed.gain > 0 ? "~" : "+", deed.gain));
  // Open means that it is still to be done and that there is a way to it now.
  const bool isOpen = !deed.isDone && OpenDeeds::Has(deed.type, userId);
  // Done goes before the deed of the day, and that is marked only while there is a way to it.
  look->SetCurrentState(deed.isDone ? "Done" : isOpen && deed.isOfDay ? "OfDay" : "Open");
  // A deed with no way to it gives the reason in place of its name.
  deedName->Set(isOpen || deed.isDone ? Intimacy::NameOf(deed.type) : OpenDeeds::WhyNot(deed.type));
  icon->grey = !isOpen && !deed.isDone;
  // A finished deed keeps its colours but can't be tapped either.
  way->interactable = isOpen;
  // Type and id are copied, because the deed belongs to a list that ShowToday drops when it
  // returns.
  way->onClick.Set([type = deed.type, userId] { OpenDeeds::LeadTo(type, userId); });
}

void IntimacyDay::Show(const ws::UserInfo& theirFriend) {
  const GoodDay day = Intimacy::Today(theirFriend.userid());
  const GoalOfDayConfData* goal = Intimacy::NextGoal(day);
  // Both bars end at the same goal, so their lengths can be compared. Once all goals are reached
  // there is none to measure by, and 1 stands in as the end.
  for (const auto& [side, points] : {std::pair(mine.Get(), day.mine), {theirs.Get(), day.theirs}}) {
    side->max = float(goal ? goal->points : 1);
    side->text = std::to_string(points);
    side->Set(float(points));
  }
  myFace->sprite = FaceOf(UserDB::GetUserInfo(Run::Get<GameManager>().MyUserId()));
  theirFace->sprite = FaceOf(theirFriend);
  present->grey = !goal;
}

void IntimacyDialog::ShowStart() {
  const ws::UserInfoEx& card = GameManager::FriendsDataManager().GetUserInfoEx(dialogContext.FriendId);
  titleText->Set(LanguageHelper::Format("friendship_with", NicknameOf(card.userinfo())));
  // Called once only: it opens a button for each heart, and a second call would lay another set
  // over the first. The events below therefore redraw only the part about today.
  InitSliderInfo(GameManager::FriendsDataManager().GetIntimacyByFriendId(dialogContext.FriendId));
  ShowToday();
  // What waits on their island may have changed since the friends were listed.
  GameManager::FriendsDataManager().QueryUserInfosForType({dialogContext.FriendId},
                                                          QueryUserInfoType::friendInfo);
  deeds->selectedFriendId = dialogContext.FriendId;
  deeds->onPullReleased.Add([this](int sign) {
    if (sign < 0) PullData();
  });
  // A present is given here, and counts once the server has it.
  Listen<EventFriendRefrsh>([this] {
    ShowToday();
    // Asks for the first page again to pick up the new deed. What is listed already is dropped by
    // its id.
    GameManager::SocialRecordModule().PullIntimacyNotify(1, UserNumber(dialogContext.FriendId),
                                                         Intimacy::NotifyInfoTypeList());
  });
  Listen<ws::GetSocialNotifyListResp>(
      [this](const ws::GetSocialNotifyListResp& reply) { AcceptSocialNotifyList(reply); });
  // Nothing is known yet, so this asks for page 1.
  PullData();
}

void IntimacyDialog::InitSliderInfo(int score) {
  // Each heart takes as much of the bar: the first ones are near each other.
  const std::vector<IntimacyConfigConfData> hearts = Intimacy::HeartsWith(dialogContext.FriendId);
  const Intimacy::Way way = Intimacy::WayAt(score, dialogContext.FriendId);
  const IntimacyConfigConfData* next = way.Next();
  // The divisor is above zero: the next threshold lies above the score, and the last one reached
  // doesn't.
  const float begun = next ? float(score - way.Start()) / float(next->intimacy - way.Start()) : 0;
  const auto count = float(hearts.size());
  // Hearts reached plus the part of the next, as a share of all. With hearts at 10, 30 and 60 and
  // a score of 20, one is reached and the next half done: (3 - 2 + 0.5) / 3 gives 50.
  slider->Set((count - float(way.ahead.size()) + begun) / count * 100);
  sliderText->Set(fmt::format("{}/{}", score, Intimacy::IntimacyMaxCount()));
  nextText->Set(Intimacy::NextHeart(score, dialogContext.FriendId));
  const float width = Box::Of(intimacyButtonList)->Size().x;
  for (size_t i = 0; i < hearts.size(); ++i) {
    auto* button = Run::Get<Views>().Open<IntimacyButton>(intimacyButtonList);
    button->SetInfo(hearts[i], score);
    // Puts each button where the bar stands when its heart is filled, counted from the middle.
    // With three hearts on a width of 300 they are at -50, 50 and 150.
    button->object->SetLocalPosition({width * (float(i + 1) / count - 0.5f), 0, 0});
  }
}

void IntimacyDialog::ShowToday() {
  const std::vector<Intimacy::Deed> all = Intimacy::DeedsOfToday(dialogContext.FriendId);
  // The rows are fixed in number. Spare ones are hidden, and if there are more deeds than rows,
  // those that usually bring least are left out, as the list is sorted.
  for (size_t i = 0; i < today.size(); ++i) {
    today[i]->object->SetActive(i < all.size());
    if (i < all.size()) today[i]->Show(all[i], dialogContext.FriendId);
  }
  // Only the player's own half decides this, whatever the friend has done.
  const bool isFull = Intimacy::Today(dialogContext.FriendId).mine >= FriendlyDay::kMost;
  hint->Set((isFull ? LanguageHelper::Format("friendship_full", FriendlyDay::kMost)
                    : LanguageHelper::Text("friendship_deeds")) +
            " " + OpenDeeds::Tomorrow(dialogContext.FriendId));
  together->Show(GameManager::FriendsDataManager().GetUserInfoEx(dialogContext.FriendId).userinfo());
  const GoalOfDayConfData* next = Intimacy::NextGoal(Intimacy::Today(dialogContext.FriendId));
  goal->Set(next ? LanguageHelper::Format("together_goal", next->points)
                 : LanguageHelper::Text("together_done"));
}

void IntimacyDialog::PullData() {
  // With pages of 20, 20 known ids lead to page 2, and so do 25: a page known in part is asked for
  // again, and its known deeds are dropped on arrival.
  GameManager::SocialRecordModule().PullIntimacyNotify(int(known_.size()) / SocialRecordModule::kPageSize + 1,
                                                       UserNumber(dialogContext.FriendId),
                                                       Intimacy::NotifyInfoTypeList());
}

void IntimacyDialog::AcceptSocialNotifyList(const ws::GetSocialNotifyListResp& reply) {
  // The event brings replies about other friends too.
  if (reply.userid() != UserNumber(dialogContext.FriendId)) return;
  ShowToday();
  const std::vector<int> types = Intimacy::NotifyInfoTypeList();
  std::vector<ws::SocialNotifyInfo> more;
  for (const ws::SocialNotifyInfo& deed : reply.notifylist()) {
    // The id is noted before the other checks, so deeds that aren't shown count as well. Otherwise
    // PullData would fall behind the server's pages and ask for the same one again.
    const bool isNew = known_.insert(deed.id()).second;
    if (isNew && std::ranges::count(types, deed.notifytype()) > 0 && !IsOtherHalf(deed, reply))
      more.push_back(deed);
  }
  deeds->InsertItemsAtEnd(more);
  loadingImage->SetActive(false);
  // Goes by the whole list after the insertion, since a reply with nothing new doesn't mean that
  // the list is empty.
  emptyPanel->SetActive(deeds->Count() == 0);
}

}  // namespace game
