/*
 * Shows on an island what friends build together by their friendship points: one thing under way
 * with a partner, with its sign, and the finished ones on their banks. Events merely raise
 * hasNews_; a timer then calls Look, which picks the partner and redraws what has changed, while a
 * change of island calls it at once. The settings keep, for each friendship, the points the player
 * has seen, and the gap between these and the current count is the news that ShowNews reveals once
 * the player can watch. Look sets the partner in friendId_ before Show and Describe, which rely on
 * it.
 */
#include "game/social/friends/FriendsSite.h"

#include <ranges>

#include "engine/animation/Tween.h"
#include "engine/core/EventBus.h"
#include "engine/core/SettingsStore.h"
#include "engine/physics/Collider.h"
#include "engine/scene/World.h"
#include "engine/stage/Drawable.h"
#include "engine/ui/View.h"
#include "game/art/HalfBuilt.h"
#include "game/art/ModelView.h"
#include "game/art/land/HomeLand.h"
#include "game/config/language/LanguageHelper.h"
#include "game/net/Underway.h"
#include "game/net/WebsocketClient.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/protocol/Game.h"
#include "game/protocol/features/company.pb.h"
#include "game/rules/Friendship.h"
#include "game/scene/Attention.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/bubbles/BubbleRoom.h"
#include "game/scene/hud/PlayerUI.h"
#include "game/scene/hud/TheUI.h"
#include "game/scene/world/Effects.h"
#include "game/shell/GameManager.h"
#include "game/shell/Situation.h"
#include "game/social/FriendsDataManager.h"
#include "game/social/SocialRecordModule.h"
#include "game/social/SocialViews.h"
#include "game/social/VisitHomeModule.h"
#include "game/social/feed/PeopleNews.h"
#include "game/social/friends/Intimacy.h"
#include "game/social/friends/IntimacyDialog.h"
#include "game/social/friends/OpenDeeds.h"
#include "game/social/visit/Islander.h"
#include "game/tasks/TaskTargets.h"
#include "game/ui/CloudMaskUI.h"
#include "game/ui/OpenThings.h"
#include "game/ui/UIModule.h"
#include "game/ui/general/Celebration.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

VIEW(FriendsSign, View)

namespace {

std::string KeyOf(const ws::UserInfoEx& theirFriend) {
  // Both ids are in the key, so two accounts on one device keep separate records: user 7 with
  // friend 42 gives "built_by_7_42".
  return fmt::format("built_by_{}_{}", Run::Get<GameManager>().MyUserId(), theirFriend.userinfo().userid());
}

// The points of that friendship that the player has seen grow here, be it on another day.
int SeenOf(const ws::UserInfoEx& theirFriend) {
  auto& settings = Run::Get<SettingsStore>();
  const std::string key = KeyOf(theirFriend);
  // A friendship met for the first time starts at its present count, so that its earlier points
  // aren't celebrated as news. Reading can therefore write.
  if (!settings.Has(key)) settings.SetInt(key, theirFriend.intimacycount());
  // The count may have dropped below the stored value: stored 120 with a count of 90 gives 90. The
  // result never exceeds the count.
  return std::min(settings.GetInt(key), theirFriend.intimacycount());
}

// Empty at home.
std::string HostInSight() {
  return IsVisiting() ? GameManager::VisitHomeModule().visitPersonInfo.userid() : "";
}

// The friends with whom the player builds on the island in sight, the closest first.
std::vector<const ws::UserInfoEx*> Builders() {
  const FriendsDataManager& friends = GameManager::FriendsDataManager();
  const std::string host = HostInSight();
  std::vector<const ws::UserInfoEx*> builders;
  // At home every loaded card of a real friend qualifies; on a visit only the host's does, so the
  // result is empty if the host is no friend. The pointers lead to the cards themselves, so use
  // them at once rather than keep them.
  for (const FriendItemModel& row : friends.PanelDatas(FriendPageType::CurrentFriend)) {
    const std::string& id = row.ItemData.FriendID;
    const ws::UserInfoEx& card = friends.GetUserInfoEx(id);
    if ((host.empty() || id == host) && card.has_userinfo() && !friends.CheckSystemFriend(UserNumber(id)))
      builders.push_back(&card);
  }
  // Stable, so friends with equal points keep the order of the friends page.
  std::ranges::stable_sort(builders, std::greater(), &ws::UserInfoEx::intimacycount);
  return builders;
}

// Of the thing that they are at. It stands there complete until the player has seen it in its own place.
int PointsFor(const IntimacyConfigConfData& thing, const ws::UserInfoEx& theirFriend) {
  // With a thing that needs 100 points, a count of 130 gives 100 and a count of 60 gives 60.
  return std::min(theirFriend.intimacycount(), thing.intimacy);
}

// Something that the two have built, by the points that have come.
bool HaveFinished(const std::string& friendId, int before, int count) {
  // Start moves on when a thing is finished, so two counts with the same Start lie on the way to
  // the same thing, however far apart they are.
  return Intimacy::WayAt(count, friendId).Start() != Intimacy::WayAt(before, friendId).Start();
}

void MakeRoom(Object& thing, int unit) {
  // The bounds are in grid cells. The box is raised by half its height so that it stands on the
  // ground instead of being sunk halfway into it.
  const Vec3 size = Vec3(BuildingInfo::GetBuildBoundsById(unit)) * GridUtil::kCellSize;
  thing.Add<BoxCollider>(size, Vec3(0, size.y / 2, 0));
}

}  // namespace

void FriendsSign::Begin() {
  onClickBtn->onClick.Add([this] { Unfold(true); });
  Unfold(false);
}

void FriendsSign::OnClickTarget(bool onIt) {
  if (!onIt && isUnfolded_) Unfold(false);
}

void FriendsSign::Offer(bool choice) {
  offers_ = choice;
  // The choice is remembered while the sign is folded and appears when it unfolds.
  next->SetActive(isUnfolded_ && offers_);
}

void FriendsSign::Unfold(bool on) {
  isUnfolded_ = on;
  onClickBtn->object->SetActive(!on);
  for (Object* part : {label->object, today->object, together->object}) part->SetActive(on);
  // Offers the same again, because whether the choices are visible also depends on isUnfolded_,
  // which has just changed.
  Offer(offers_);
  SetOpened(on);
  if (!on) return;
  // Going back folds the sign. Folding returns above, so nothing is registered for a folded sign.
  Run::Get<OpenThings>().Add(*label->object, {.onBack = [this] { Unfold(false); }});
  if (const auto* site = Run::Get<World>().FindByType<FriendsSite>()) site->AskAgain();
}

void FinishedPresent::OnShortClickEvent() {
  if (!IsCanShortClick()) return;
  SelectableBase::OnShortClickEvent();
  constexpr size_t kNamed = 3;
  std::vector<std::string> names;
  // ShowFinished lists the builders with the closest first, so of five friends the three closest
  // are named.
  for (const std::string& id : builders | std::views::take(kNamed))
    names.push_back(NicknameOf(GameManager::FriendsDataManager().GetUserInfoEx(id).userinfo()));
  EventTipMessage::ShowTipMessage(LanguageHelper::Format("friends_built", ItemInfo::GetNameByUnitId(unit),
                                                         fmt::format("{}", fmt::join(names, ", "))));
  Islander::SitDown(*object);
}

void FriendsSite::Create(Object& ground) {
  Object* site = Object::Create("FriendsSite", &ground);
  site->SetPosition(kFriendsSite);
  site->Add<FriendsSite>();
}

bool FriendsSite::HasSeat(const std::string& friendId) {
  // Goes by the current count, not by what was seen, so this can be true while SeatWith still
  // returns null.
  const int count = GameManager::FriendsDataManager().GetIntimacyByFriendId(friendId);
  return Intimacy::WayAt(count, friendId).last.has_value();
}

Object* FriendsSite::SeatAt(int unit) {
  // Marks the points as seen for those whose latest finished thing is this one. Only then does
  // Look set it up, and only then can FindPresent return it. As nothing remains unseen for them,
  // ShowNews holds no celebration.
  for (const ws::UserInfoEx* card : Builders())
    if (const auto last = Intimacy::WayAt(card->intimacycount(), card->userinfo().userid()).last)
      if (last->Present() == unit) Run::Get<SettingsStore>().SetInt(KeyOf(*card), card->intimacycount());
  if (auto* site = Run::Get<World>().FindByType<FriendsSite>()) site->Look();
  return FindPresent(unit);
}

Object* FriendsSite::FindPresent(int unit) {
  const Object* bank = BankFor(unit);
  const auto* present = bank ? bank->GetInChildren<FinishedPresent>() : nullptr;
  return present ? present->object : nullptr;
}

Object* FriendsSite::SeatWith(const std::string& friendId) {
  // Goes by the points seen, since what is finished but unseen doesn't stand on its bank yet.
  const int seen = SeenOf(GameManager::FriendsDataManager().GetUserInfoEx(friendId));
  const Intimacy::Way way = Intimacy::WayAt(seen, friendId);
  return way.last ? FindPresent(way.last->Present()) : nullptr;
}

std::function<void()> FriendsSite::WayToFinished(const ws::UserInfo& theirFriend) {
  const ws::UserInfoEx& card = GameManager::FriendsDataManager().GetUserInfoEx(theirFriend.userid());
  const std::string& id = theirFriend.userid();
  // An empty function tells the caller that there is nothing new to lead to.
  if (!HaveFinished(id, SeenOf(card), card.intimacycount())) return {};
  // The unit is fixed now, but its bank is looked up at the call, when another site may stand
  // there.
  return [unit = Intimacy::WayAt(card.intimacycount(), id).last->Present()] {
    TaskTargets::Show(BankFor(unit));
  };
}

void FriendsSite::Awake() {
  constexpr float kSeconds = 0.25f;
  // The order of the places matters: BankFor takes a heart's position in the show list as the
  // index of its bank.
  for (const Vec3 place : kFriendsPresents) {
    banks_.push_back(Object::Create("Bank", object));
    banks_.back()->SetPosition(place);
  }
  // Raising a flag is enough; several events within a quarter of a second then cost a single Look.
  subscriptions_ += Subscribe<EventFriendRefrsh>([this](const auto&) { hasNews_ = true; });
  subscriptions_ += Subscribe<ws::GetSocialNotifyListResp>([this](const auto&) { hasNews_ = true; });
  Invoke(
      kSeconds,
      [this] {
        if (object->Active() && hasNews_) Look();  // else the player is at a game
      },
      kSeconds);
}

// Another island's has to stand there before the clouds part.
void FriendsSite::Update() {
  if (HostInSight() != host_) Look();
}

Object* FriendsSite::BankFor(int unit) {
  const auto* site = Run::Get<World>().FindByType<FriendsSite>();
  const auto& hearts = Intimacy::GetIntimacyShowList();
  const size_t heart =
      size_t(std::ranges::find(hearts, unit, &IntimacyConfigConfData::Present) - hearts.begin());
  // Null without a site, or when the heart's position lies past the last bank; callers must expect
  // that.
  return site && heart < site->banks_.size() ? site->banks_[heart].Get() : nullptr;
}

const ws::UserInfoEx* FriendsSite::Partner() const {
  const std::vector<const ws::UserInfoEx*> builders = Builders();
  if (builders.empty()) return nullptr;
  // How far they are. Whoever has built all comes last.
  const auto way = [](const ws::UserInfoEx* card) {
    // Uses the points seen, so the partner doesn't change before the player has watched their
    // thing being finished.
    const Intimacy::Way way = Intimacy::WayAt(SeenOf(*card), card->userinfo().userid());
    return way.Next() ? way.Start() : -1;
  };
  // The first of equals wins, and Builders puts the closest first. With starts of 100, 250 and -1,
  // the one at 250 is chosen.
  const ws::UserInfoEx* partner = *std::ranges::max_element(builders, {}, way);
  auto& settings = Run::Get<SettingsStore>();
  const std::string key = fmt::format("builds_with_{}", Run::Get<GameManager>().MyUserId());
  const std::string before = settings.GetString(key);
  // The partner from before stays as long as nobody is a whole thing ahead. Otherwise two friends
  // at 180 and 170 points on the same stretch would swap the site whenever one overtook the other.
  for (const ws::UserInfoEx* card : builders)
    if (card->userinfo().userid() == before && way(card) == way(partner)) return card;
  // On a visit the host is the sole candidate, and saving them would overwrite the partner chosen
  // at home.
  if (!IsVisiting()) settings.SetString(key, partner->userinfo().userid());
  return partner;
}

void FriendsSite::AskAgain() const {
  AskWhatTheyDid();
  GameManager::FriendsDataManager().QueryUserInfosForType({friendId_}, QueryUserInfoType::friendInfo);
}

void FriendsSite::AskWhatTheyDid() const {
  GameManager::SocialRecordModule().PullIntimacyNotify(1, UserNumber(friendId_),
                                                       Intimacy::NotifyInfoTypeList());
}

void FriendsSite::Look() {
  // Cleared first, because the steps below raise it again when something has to wait for the next
  // round.
  hasNews_ = false;
  ShowFinished();
  const ws::UserInfoEx* partner = Partner();
  // exchange stores the present host and returns the former one, so this compares old with new. It
  // comes before the early return so that Update doesn't call again every frame.
  const bool isElsewhere = std::exchange(host_, HostInSight()) != host_;
  if (!partner) return Clear();
  const std::string& id = partner->userinfo().userid();
  const int count = partner->intimacycount(), seen = SeenOf(*partner);
  // friendId_ must be set before the calls below, which read it. The raised flag brings another
  // Look, which goes on to the sign and the news, since this one ends here.
  if (id != friendId_ || isElsewhere) {
    friendId_ = id;
    hasNews_ = true;
    AskWhatTheyDid();
    return Show(*partner, seen);
  }
  // The plan has changed since the last Show, so the thing under way may be another one. Show then
  // takes over the new heart, and the message below looks it up by that.
  if (GameManager::FriendsDataManager().PlanWith(id).heart != chosenUpTo_) {
    Show(*partner, seen);
    if (thing_) Effects::Dust(*thing_, 2);
    // One of the two may be yet to see what they had finished before.
    const auto hearts = Intimacy::HeartsWith(id);
    if (const auto* chosen = FindRow(hearts, &IntimacyConfigConfData::level, chosenUpTo_))
      EventTipMessage::ShowTipMessage(LanguageHelper::Format(
          "friends_chosen", NicknameOf(partner->userinfo()), ItemInfo::GetNameByUnitId(chosen->Present())));
  } else if (seen != shown_) {
    Show(*partner, seen);
  }
  Describe(*partner, seen);
  // Goes through all the builders, as others than the partner may have finished something too.
  for (const ws::UserInfoEx* card : Builders()) ShowNews(*card);
}

void FriendsSite::ShowNews(const ws::UserInfoEx& theirFriend) {
  const std::string& id = theirFriend.userinfo().userid();
  const int count = theirFriend.intimacycount(), seen = SeenOf(theirFriend);
  const bool isFinished = HaveFinished(id, seen, count), isPartner = id == friendId_;
  // Another friend's points matter only once they finish something; the partner's matter at any
  // growth.
  if (count == seen || (!isFinished && !isPartner)) return;
  const Object* place = isFinished ? BankFor(Intimacy::WayAt(count, id).last->Present()) : nullptr;
  const auto isInSight = [](const Object& where) { return Run::Get<BubbleRoom>().Shows(where.Position()); };
  // heard_ keeps the same news from being told again while it waits to be seen. With 80 seen,
  // nothing heard and a count of 95, heard is 80 and the news is told; at the next Look it is 95
  // and this is skipped.
  if (const int heard = std::max(std::exchange(heard_[id], count), seen); heard != count) {
    if (isPartner) AskWhatTheyDid();
    if (HaveFinished(id, heard, count)) {
      // Passing the points seen keeps the old thing in place, while its progress is drawn from the
      // current count: it now stands there complete.
      if (isPartner) Show(theirFriend, seen);
      PeopleNews::Tell("Received_finish_from", theirFriend.userinfo(),
                       {Intimacy::WayAt(count, id).last->Present(), 1});
    }
  }
  // What has come meanwhile grows before the player's eyes, and what is finished waits until they look there.
  const UIModule& ui = GameManager::UIModule();
  // Until the player can watch, nothing is marked as seen and the raised flag has the next round
  // try again. Something finished also needs its bank or the site in view; mere growth has no
  // place and skips that test.
  if (Run::Get<TheUI>().GetCloudUI().IsCovering() || !ui.IsIslandInFront() || !ui.HasRested(0) ||
      (place && !isInSight(*place) && !isInSight(*object)))
    return void(hasNews_ = true);
  // Has to come before ShowFinished and SeatWith, which read this value: only now does the
  // finished thing get its bank and its seat.
  Run::Get<SettingsStore>().SetInt(KeyOf(theirFriend), count);
  if (isPartner) Show(theirFriend, count);
  ShowFinished();
  Object* seat = SeatWith(id);
  // What was finished is celebrated on its bank, since thing_ is already the next one; otherwise
  // the thing under way is meant.
  if (Object* grown = isFinished ? seat : thing_.Get()) {
    Effects::Dust(*grown, 2);
    Tween::PunchScale(grown, Vec3(0.1f, 0.2f, 0.1f), 0.6f);
    Celebration::Announce(
        {.size = isFinished ? Celebration::SizeOf(Celebration::Deed::Friendship) : Celebration::Size::Small,
         .thing = grown});
  }
  if (isFinished && seat) Islander::SitDown(*seat);
}

void FriendsSite::Show(const ws::UserInfoEx& theirFriend, int count) {
  if (thing_) thing_->Destroy();
  // Look compares these two with the present state to tell whether the thing must be drawn again.
  shown_ = count;
  chosenUpTo_ = GameManager::FriendsDataManager().PlanWith(friendId_).heart;
  const Intimacy::Way way = Intimacy::WayAt(count, friendId_);
  const IntimacyConfigConfData* next = way.Next();
  // Everything is built: the old thing is gone already, and the sign goes too.
  if (!next) return GameManager::BubbleModule().Remove<FriendsSign>(*object);
  const int unit = next->Present();
  // The share of this stretch alone, not of all points: from a start of 100 to 250, 130 points
  // give 30 / 150 = 0.2, and 250 or more give 1.
  const float part = float(PointsFor(*next, theirFriend) - way.Start()) / float(next->intimacy - way.Start());
  // Scaffold and building both hang on this object, so destroying it clears them together.
  thing_ = Object::Create("Thing", object);
  // A low one: what grows within shall be seen.
  if (Object* scaffold = PutUpScaffold(glm::max(BuildingInfo::GetBuildBoundsById(unit), IVec3(2)), *thing_))
    scaffold->SetLocalScale(scaffold->LocalScale() * Vec3(1, 0.35f, 1));
  Object::Create("Present", thing_)->Add<Drawable>(HalfBuilt(ItemArt::GetPathByUnitId(unit), part));
  MakeRoom(*thing_, unit);
  // Without the old sign, Describe makes a new one, which starts folded, or puts it off if the
  // moment is wrong.
  GameManager::BubbleModule().Remove<FriendsSign>(*object);
  Describe(theirFriend, count);
}

void FriendsSite::ShowFinished() {
  // Two friends who have built the same thing share one entry, and so one model with both as its
  // builders.
  std::map<int, std::vector<std::string>> built;  // by whom
  for (const ws::UserInfoEx* card : Builders()) {
    const std::string& id = card->userinfo().userid();
    for (const IntimacyConfigConfData& heart : Intimacy::HeartsWith(id))
      if (heart.intimacy <= SeenOf(*card)) built[heart.Present()].push_back(id);
  }
  // On arrival at another island this removes what its host hasn't built with the player.
  for (const auto* old : object->GetAllInChildren<FinishedPresent>())
    if (!built.contains(old->unit)) old->object->Destroy();
  for (const auto& [unit, builders] : built) {
    Object* bank = BankFor(unit);
    if (!bank) continue;
    auto* present = bank->GetInChildren<FinishedPresent>();
    // What stands there already is kept, so repeated calls don't build it again; just its builders
    // are brought up to date.
    if (!present) {
      Object* thing = ModelView::Make(ItemArt::GetPathByUnitId(unit), bank);
      present = thing->Add<FinishedPresent>(unit);
      MakeRoom(*thing, unit);
    }
    present->builders = builders;
  }
}

void FriendsSite::Describe(const ws::UserInfoEx& theirFriend, int count) {
  BubbleModule& bubbles = GameManager::BubbleModule();
  const Intimacy::Way way = Intimacy::WayAt(count, friendId_);
  const IntimacyConfigConfData* next = way.Next();
  auto* sign = bubbles.Get<FriendsSign>(*object);
  if (!next) return;
  if (!sign) {
    // Whoever comes home is greeted first.
    const bool hasTime =
        IsVisiting() || (Run::Get<Attention>().Admits(Interruption::Help) && PlayerUI::IsInSight());
    // The sign is put off, not dropped: the flag brings Look back here until the moment suits.
    if (!hasTime) return void(hasNews_ = true);
    sign = bubbles.Create<FriendsSign>(*object, IsVisiting() ? BubblePlace::Visit : BubblePlace::Home);
  }
  if (!sign) return;
  sign->label->Set(LanguageHelper::Format("friends_site", NicknameOf(theirFriend.userinfo()),
                                          PointsFor(*next, theirFriend), next->intimacy,
                                          ItemInfo::GetNameByUnitId(next->Present())));
  sign->together->Show(theirFriend.userinfo());
  sign->Offer(way.mayChoose);
  // Runs only while there is a choice to make, and then relies on ahead having an entry for each
  // of the sign's choices.
  for (size_t i = 0; way.mayChoose && i < sign->choices.size(); ++i) {
    const int present = way.ahead[i].Present();
    sign->pictures[i]->sprite = ItemArt::GetItemSprite(present);
    sign->choices[i]->busyWhile = [] { return Underway::Has("friend.build"); };
    // The tap just sends the wish. The site changes when Look finds another heart in the plan.
    sign->choices[i]->onClick.Set([id = friendId_, present] {
      ws::BuildNext request({.present = present});
      request.mutable_user()->set_userid(id);
      WebsocketClient::SendEvent("friend.build", request);
    });
  }
  // Sitting together needs something finished to sit at, so without one it can gain nothing.
  const int gain = way.last ? Intimacy::GainBy(SocialNotifyType::SitTogether, friendId_) : 0;
  // A pending choice comes first, then the points for sitting together, and the day's deeds if
  // neither applies.
  sign->today->Set(way.mayChoose ? LanguageHelper::Text("friends_next")
                   : gain > 0    ? LanguageHelper::Format("friends_sit", gain)
                                 : OpenDeeds::Today(friendId_));
  const auto best = OpenDeeds::Best(friendId_);
  sign->deed->object->SetActive(!way.mayChoose && (gain > 0 || best));
  // best is read only if it exists. With neither a gain nor a best deed this falls back to
  // SitTogether, but the button is hidden then.
  const SocialNotifyType deed = gain > 0 || !best ? SocialNotifyType::SitTogether : best->type;
  sign->deed->onClick.Set([deed, id = friendId_] { OpenDeeds::LeadTo(deed, id); });
}

Phrase FriendsSite::Farewell() const {
  // Without a partner there is nobody to name, and the phrase stays empty.
  if (friendId_.empty()) return {};
  const ws::UserInfo& theirFriend = GameManager::FriendsDataManager().GetUserInfoEx(friendId_).userinfo();
  return LanguageHelper::Format("friendship_farewell", NicknameOf(theirFriend),
                                OpenDeeds::Tomorrow(friendId_));
}

void FriendsSite::Clear() {
  // An empty id means that there is nothing to clear, so repeated calls do no harm. Emptying it
  // also makes Look treat the next partner as new, even if it is the same friend.
  if (std::exchange(friendId_, "").empty()) return;
  if (thing_) thing_->Destroy();
  GameManager::BubbleModule().Remove<FriendsSign>(*object);
}

void FriendsSite::OnShortClickEvent() {
  // Once everything is built there is no thing under way, and a tap here does nothing.
  if (!IsCanShortClick() || !thing_) return;
  SelectableBase::OnShortClickEvent();
  IntimacyDialog::ShowDialog(friendId_);
}

}  // namespace game
