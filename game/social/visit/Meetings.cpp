/*
 * Keeps track of which friends are out and of one friend who has kept a seat elsewhere.
 * OnWhereabouts feeds hosts_, which ShowHost reads to decide whether the owner of a visited island
 * stands there. OnSitDown either seats somebody on the island in sight or remembers the call.
 * Following a call spans two islands: WayToSeat sets comesToSit_ and travels, and TakeSeat
 * finishes when news of the seat arrives there.
 */
#include "game/social/visit/Meetings.h"

#include "engine/core/Clock.h"
#include "engine/core/Lookup.h"
#include "engine/core/Run.h"
#include "engine/scene/World.h"
#include "game/config/language/LanguageHelper.h"
#include "game/protocol/features/company.pb.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/bubbles/ShortcutBubbles.h"
#include "game/shell/GameManager.h"
#include "game/social/FriendsDataManager.h"
#include "game/social/SocialViews.h"
#include "game/social/VisitHomeModule.h"
#include "game/social/feed/PeopleNews.h"
#include "game/social/visit/Islander.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {
namespace {

constexpr int kHost = VisitHomeModule::kHost;

bool IsMe(const ws::UserInfo& person) { return person.userid() == FriendsDataManager::MyInfo().userid(); }

bool IsIslandInSight(const ws::UserInfo& owner) {
  const VisitHomeModule& visit = GameManager::VisitHomeModule();
  return visit.IsVisitingFriend() ? owner.userid() == visit.visitPersonInfo.userid() : IsMe(owner);
}

}  // namespace

void Meetings::OnWhereabouts(const ws::Whereabouts& news) {
  const std::string& id = news.user().userid();
  // Compared before hosts_ changes. A repeated report counts as the same, so the host isn't set up
  // again and the tip isn't repeated.
  const bool isSame = ValueOr(hosts_, id).userid() == news.host().userid();
  news.has_host() ? void(hosts_[id] = news.host()) : void(hosts_.erase(id));
  IsMe(news.host()) ? Islander::Stay(news.user()) : Islander::Depart(news.user());
  const bool isHost = IsVisiting() && IsIslandInSight(news.user());
  // Until ShowHost has put something in the host's place, the news is just stored for it to read.
  if (!isSame && isHost && GameManager::VisitHomeModule().GetSpecialBuild(kHost)) ShowHost();
}

void Meetings::ShowHost() {
  VisitHomeModule& visit = GameManager::VisitHomeModule();
  const ws::UserInfo& owner = visit.visitPersonInfo;
  Object* host = visit.GetSpecialBuild(kHost);
  // The sign hangs on the object that stands for the host, so it goes before another takes that
  // place.
  if (host) GameManager::BubbleModule().Remove<BubbleOrderHelpTip>(*host);
  if (const ws::UserInfo* away = FindValue(hosts_, owner.userid())) {
    // A figure is removed, but the building site may already stand for the host and must remain.
    if (host && host->Get<Islander>()) host->Destroy();
    if (Object* site = Run::Get<World>().Find("FriendsSite")) visit.AddSpecialBuild(kHost, *site);
    const Phrase name = NicknameOf(owner);
    EventTipMessageOnce::ShowTipMessage(
        IsMe(*away) ? LanguageHelper::Format("host_is_with_you", name)
                    : LanguageHelper::Format("host_is_away", name, NicknameOf(*away)));
  } else if (Islander* figure = Islander::Create(owner, visit.BuildingsInSight())) {
    figure->Say(LanguageHelper::Text("islander_welcome"));
    visit.AddSpecialBuild(kHost, *figure->object);
  }
}

void Meetings::OnSitDown(const ws::SitDown& news) {
  if (IsIslandInSight(news.host())) {
    if (const Object* island = GameManager::VisitHomeModule().BuildingsInSight())
      Islander::ShowSeated(news, *island);
    return TakeSeat();
  }
  const double now = Run::Get<Clock>().Time();
  // A call that still runs isn't announced twice: one made at 100 for 60 seconds silences repeats
  // until 160. Another friend's call replaces it.
  if (IsMe(news.user()) || (caller_.userid() == news.user().userid() && now < callEnds_)) return;
  caller_ = news.user();
  callersHost_ = news.host();
  callEnds_ = now + news.seconds();
  PeopleNews::Tell("Received_seat_from", caller_);
}

std::function<void()> Meetings::WayToSeat(const ws::UserInfo& sitter) {
  if (const auto here = Islander::WayToSeat(sitter)) return here;
  const bool calls = sitter.userid() == caller_.userid() && Run::Get<Clock>().Time() < callEnds_;
  if (!calls || IsIslandInSight(callersHost_)) return {};
  return [this] {
    comesToSit_ = true;
    VisitHomeModule& visit = GameManager::VisitHomeModule();
    IsMe(callersHost_) ? Forget(visit.ExitPerson()) : visit.CallOnPerson(callersHost_);
  };
}

void Meetings::TakeSeat() {
  // A call that has run out is given up. Otherwise the wish stays until the caller is seen seated.
  if (Run::Get<Clock>().Time() >= callEnds_) comesToSit_ = false;
  const auto way = comesToSit_ ? Islander::WayToSeat(caller_) : nullptr;
  if (!way) return;
  // Cleared before asking, since the answer comes back through OnSitDown and would ask again.
  comesToSit_ = false;
  way();
}

}  // namespace game
