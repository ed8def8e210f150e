/*
 * Shows players as figures on the island in sight. Create makes the figure and its sign, and Find
 * gets it back through the NPC module by the same id, so no list is kept here. A repeating Look
 * decides between standing and strolling, and a countdown, restarted by news of the guest, ends in
 * Leave. Sitting takes two steps: SitDown asks the server, and ShowSeated seats the figure when
 * the server's news comes back. From then on Update holds it on the seat until the time is up.
 */
#include "game/social/visit/Islander.h"

#include "engine/animation/Tween.h"
#include "engine/core/Clock.h"
#include "engine/navigation/Navigation.h"
#include "engine/scene/World.h"
#include "engine/ui/View.h"
#include "game/config/language/LanguageHelper.h"
#include "game/map/BuildDataManager.h"
#include "game/net/WebsocketClient.h"
#include "game/npc/NpcModule.h"
#include "game/npc/fsm/NpcMoveUtil.h"
#include "game/protocol/Game.h"
#include "game/protocol/features/company.pb.h"
#include "game/rules/SocialRules.h"
#include "game/scene/InitGameModule.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/bubbles/BubbleRoom.h"
#include "game/scene/bubbles/ShortcutBubbles.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/scene/camera/TheCamera.h"
#include "game/scene/world/Construction.h"
#include "game/scene/world/VisitedIsland.h"
#include "game/shell/GameManager.h"
#include "game/shell/Situation.h"
#include "game/social/FriendsDataManager.h"
#include "game/social/SocialViews.h"
#include "game/social/VisitHomeModule.h"
#include "game/social/feed/PeopleNews.h"
#include "game/social/friends/FriendsSite.h"
#include "game/social/friends/Intimacy.h"
#include "game/social/friends/OpenDeeds.h"
#include "game/socialsdk/friends/FriendDB.h"
#include "game/tasks/TaskTargets.h"

namespace game {

VIEW(BubbleIslander, View)

namespace {

// Create and Find must build the same key, or a figure that is already there wouldn't be found
// again.
std::string IdOf(const std::string& userId) { return "player " + userId; }

// Next to the middle of the view where nothing stands or grows, or hides them from the player.
Vec3 OpenGround(const std::vector<Construction*>& buildings, Vec3 middle, Vec3 eye) {
  constexpr float kArm = 2, kShadow = 5, kFarthest = 14;  // units
  // The direction from the middle towards the camera, with the height left out so that the search
  // runs along the ground.
  const Vec3 ahead = glm::normalize(Vec3(eye.x - middle.x, 0, eye.z - middle.z));
  // Searches outwards in steps of one unit, from 0 to 13. At each distance it tries straight
  // towards the camera first, then up to 90 degrees to either side, so the spot found is close to
  // the middle and not behind it.
  for (float away = 0; away < kFarthest; ++away)
    for (const float turn : {0.f, 30.f, -30.f, 60.f, -60.f, 90.f, -90.f}) {
      const Quat aside = glm::angleAxis(glm::radians(turn), Vec3(0, 1, 0));
      const auto ground = Run::Get<Navigation>().Nearest(middle + aside * ahead * away, 1);
      const auto isInTheWay = [&](const Construction* building) {
        const Vec3 from = building->object->Position() - *ground;
        // Measures how far the building is from a line of 5 units that runs from the spot towards
        // the camera. One that is 3 ahead and 1 aside is 1 away from the line and in the way; one
        // that is 8 ahead is clamped to 5, leaves 3, and isn't.
        const float before = std::clamp(glm::dot(from, ahead), 0.f, kShadow);
        return glm::length(from - ahead * before) < kArm;
      };
      // The test for ground comes first because isInTheWay reads it.
      if (ground && Run::Get<BubbleRoom>().Shows(*ground) && std::ranges::none_of(buildings, isInTheWay))
        return *ground;
    }
  return middle;
}

// Before the house next to the middle of the view, on the side that the player sees; without one in view, on
// open ground.
Vec3 DoorInView(Object& island) {
  const Vec3 middle = Run::Get<CameraPerspective>().FinalOffset();
  const Vec3 eye = Run::Get<TheCamera>().GetCamera()->Position();
  const std::vector<Construction*> buildings = island.GetAllInChildren<Construction>();
  std::vector<Vec3> doors;
  for (const Construction* house : buildings) {
    if (BuildDataManager::GetBuildTypeByUnitId(house->unitId) != BuildingType::Tenement) continue;
    const std::vector<Vec3> sides = NpcMoveUtil::GetBuildPosition(*house);
    // Of all sides of the house, the one closest to the camera is the one the player sees.
    const Vec3 seen =
        *std::ranges::min_element(sides, {}, [eye](Vec3 side) { return glm::distance(side, eye); });
    const auto ground = Run::Get<Navigation>().Nearest(seen, 1);
    // A door counts if there is ground to stand on and the bubbles leave it in view.
    if (ground && Run::Get<BubbleRoom>().Shows(*ground)) doors.push_back(*ground);
  }
  const auto nearest =
      std::ranges::min_element(doors, {}, [middle](Vec3 door) { return glm::distance(door, middle); });
  return nearest == doors.end() ? OpenGround(buildings, middle, eye) : *nearest;
}

// Of a thing that is made for two, where animals sit until friends do.
std::vector<Object*> FreeSeats(const Object& thing) {
  std::vector<Object*> seats;
  for (Object* part : thing.Children()) {
    // An active sitter marks a free seat. Sit hides it and GetUp shows it again, so the scene
    // itself records who sits where.
    if (part->name == "Sitter" && part->ActiveSelf()) seats.push_back(part);
    std::ranges::copy(FreeSeats(*part), std::back_inserter(seats));
  }
  return seats;
}

int64_t IdOf(const Object& decoration) {
  // The sign of the id tells the kinds apart: presents get their unit negated, other decorations a
  // number of their own, and 0 means neither. FindDecoration undoes this, so -7 leads to the seat
  // at unit 7.
  if (const auto* present = decoration.Get<FinishedPresent>()) return -present->unit;
  const auto* thing = decoration.Get<Construction>();
  return !thing ? 0 : IsVisiting() ? VisitedIsland::IdOf(decoration) : thing->uid;
}

// Null when it isn't there.
Object* FindDecoration(int64_t id, const Object& island) {
  if (id < 0) return FriendsSite::SeatAt(int(-id));
  // An id of 0 matches nothing, though IdOf gives 0 for things it doesn't know.
  for (const Construction* thing : island.GetAllInChildren<Construction>())
    if (id && IdOf(*thing->object) == id) return thing->object;
  return nullptr;
}

Islander* Find(const std::string& userId) {
  const NpcActionController* figure = GameManager::NPCModule().GetEntityMovement(IdOf(userId));
  return figure ? figure->object->Get<Islander>() : nullptr;
}

// With whom the player would sit there. Empty when there is nobody.
std::string CompanyAt(const Object& decoration) {
  if (IsVisiting()) return GameManager::VisitHomeModule().visitPersonInfo.userid();
  std::vector<std::string> company;
  for (const Islander* guest : GameManager::InitGameModule().npcParent->GetAllInChildren<Islander>())
    company.push_back(guest->UserId());
  if (const auto* present = decoration.Get<FinishedPresent>()) {
    const auto isHere = [&](const std::string& id) { return std::ranges::count(company, id) > 0; };
    const auto guest = std::ranges::find_if(present->builders, isHere);
    // A builder who is on the island comes first; with none there, the first builder is named, so
    // the player can sit down alone and call them.
    return guest != present->builders.end() ? *guest : present->builders.front();
  }
  return company.empty() ? "" : company.front();
}

}  // namespace

void BubbleIslander::Say(Phrase text) {
  speech->SetActive(!text.Str().empty());
  words->Set(std::move(text));
}

Islander* Islander::Create(const ws::UserInfo& player, Object* island) {
  if (!island || !Run::Get<TheCamera>().GetCamera()) return nullptr;  // between two scenes
  NpcActionController* figure =
      GameManager::NPCModule().CreateGuest(IdOf(player.userid()), FigureOf(player), DoorInView(*island));
  if (!figure) return nullptr;
  auto* self = figure->object->Add<Islander>();
  self->userId_ = player.userid();
  // There may be no sign, so whoever uses it tests for it.
  self->sign_ = GameManager::BubbleModule().Create<BubbleIslander>(
      *self->object, IsVisiting() ? BubblePlace::Visit : BubblePlace::Home);
  if (self->sign_) {
    self->sign_->face->sprite = FaceOf(player);
    self->sign_->nameText->Set(NicknameOf(player));
    self->sign_->Say({});
  }
  self->KeepLooking();
  return self;
}

void Islander::Visit(const ws::SocialNotifyInfo& news) {
  if (IsVisiting()) return;
  Islander* guest = Find(news.fromuser().userid());
  // A visit brings the guest in. Other news just prolongs the stay of one who is already here.
  if (SocialNotifyType(news.notifytype()) == SocialNotifyType::VisitFarm) {
    guest = Create(news.fromuser(), GameManager::InitGameModule().spawnTransform);
    if (guest) guest->Say(LanguageHelper::Text("islander_hello"));
  }
  if (guest) guest->StayAWhile();
}

bool Islander::IsHere(const std::string& userId) { return Find(userId) != nullptr; }

// Each report starts the countdown again, so the guest remains while reports keep coming and says
// good-bye 20 seconds after the last.
void Islander::Stay(const ws::UserInfo& guest) {
  if (IsVisiting()) return;
  Islander* self = Find(guest.userid());
  if (!self) self = Create(guest, GameManager::InitGameModule().spawnTransform);
  constexpr float kUntilNextNews = 20;  // seconds: the first one comes before they have even arrived
  if (self) self->StayAWhile(kUntilNextNews);
}

void Islander::Depart(const ws::UserInfo& guest) {
  Islander* self = IsVisiting() ? nullptr : Find(guest.userid());
  // No time left still means a farewell: they go through Leave instead of vanishing on the spot.
  if (self) self->StayAWhile(0);
}

void Islander::KeepLooking() {
  constexpr float kSeconds = 0.25f;
  Invoke(
      kSeconds, [this] { Look(); }, kSeconds);
}

void Islander::StayAWhile(float seconds) {
  // Drops the old countdown and also a farewell already under way, so news at second 50 of a
  // 60-second stay moves the good-bye to second 110. It stops the looking too, which is why that
  // is started anew.
  CancelInvokes();
  KeepLooking();
  Invoke(seconds, [this] { Leave(); });
}

void Islander::Thank(const std::string& userId) {
  if (Islander* self = Find(userId)) {
    self->Say(LanguageHelper::Text("islander_thanks"), NpcPose::Festivities);
    self->Figure().PlayUpgradeEffect();
  }
}

bool Islander::CallToChase() {
  const Object* people = GameManager::InitGameModule().npcParent;
  // One call is enough: the loop ends with the first friend. Guests who aren't friends are passed
  // over.
  for (const Islander* self : people ? people->GetAllInChildren<Islander>() : std::vector<Islander*>())
    if (FriendDB::IsFriend(self->userId_)) {
      PeopleNews::Tell("Received_call_from",
                       GameManager::FriendsDataManager().GetUserInfoEx(self->userId_).userinfo());
      return true;
    }
  return false;
}

void Islander::SitDown(const Object& decoration) {
  const std::string company = CompanyAt(decoration);
  // A figure of the player's own on the island is taken to mean that they sit already, so they
  // can't ask for a second seat. Nothing is shown here yet; that waits for the server's word.
  if (company.empty() || Find(FriendsDataManager::MyInfo().userid()) || FreeSeats(decoration).empty()) return;
  ws::SitDown request({.uniqueunitid = IdOf(decoration)});
  request.mutable_user()->set_userid(company);
  request.mutable_host()->set_userid(IsVisiting() ? company : FriendsDataManager::MyInfo().userid());
  WebsocketClient::SendEvent("friend.sit", request);
}

void Islander::ShowSeated(const ws::SitDown& news, const Object& island) {
  Object* decoration = FindDecoration(news.uniqueunitid(), island);
  if (!decoration) return;
  const ws::UserInfo& player = news.user();
  // Counted before anybody is seated, as the number of free seats later tells whether the newcomer
  // is alone.
  const std::vector<Object*> seats = FreeSeats(*decoration);
  Islander* self = Find(player.userid());
  if (self && self->seat_) return;  // the server tells it to each who comes
  // Where the new figure first appears hardly matters, since Sit moves it onto the seat in this
  // same call.
  if (!self && !seats.empty()) self = Create(player, decoration);
  if (!self || seats.empty()) return;
  const bool isMe = player.userid() == FriendsDataManager::MyInfo().userid();
  // The host belongs to the island and the player's own figure goes when its time on the seat is
  // up, so neither gets a countdown.
  if (!isMe && !self->IsHost()) self->StayAWhile();
  self->thing_ = decoration;
  self->Sit(*seats.front(), news.seconds());
  // With two seats free, one is left beside them, so they wait for company; with one free, the
  // other was taken before.
  const bool isAlone = seats.size() > 1;
  if (isAlone && !isMe) PeopleNews::Tell("Received_seat_from", player);
  // The words stand under a name and are meant for the player, whose own figure says nothing.
  const Islander* me = Find(FriendsDataManager::MyInfo().userid());
  const bool isWithMe = me && me->seat_ && me->thing_ == self->thing_;
  // When the player sits there too, the others speak of being together; when somebody sits alone,
  // they invite. When two others share the seats, nothing new is said.
  for (Islander* sitter : GameManager::InitGameModule().npcParent->GetAllInChildren<Islander>())
    if (sitter != me && sitter->seat_ && sitter->thing_ == self->thing_ && (isWithMe || isAlone))
      sitter->Say(LanguageHelper::Text(isWithMe ? "islander_together" : "islander_join"));
}

std::function<void()> Islander::WayToSeat(const ws::UserInfo& player) {
  const Islander* self = Find(player.userid());
  const Ref<Object> thing = self && self->seat_ ? self->thing_ : nullptr;
  if (!thing || FreeSeats(*thing).empty()) return {};
  // The decoration may be gone by the time this runs, so it is tested again, and SitDown checks
  // the seat once more.
  return [thing] {
    if (!thing) return;
    TaskTargets::Show(thing);
    SitDown(*thing);
  };
}

void Islander::Sit(Object& seat, double seconds) {
  // Gives back a former seat first, or its usual sitter would stay hidden.
  GetUp();
  seat_ = &seat;
  seat.SetActive(false);
  sitsUntil_ = Run::Get<Clock>().Time() + seconds;
  // While it is on, the agent would pull the figure back to walkable ground.
  Figure().GetAgent().SetEnabled(false);
  Figure().StateChange({Figure().avatarId, NpcActionStateType::Static});
  // Puts the figure on the seat now, before it is turned to the screen.
  Update();
  Figure().RotationToScreen();
}

void Islander::GetUp() {
  // Emptying seat_ first makes a second call harmless. OnDestroy relies on that, as it comes here
  // whether or not they have got up before.
  if (const Ref<Object> seat = std::exchange(seat_, nullptr)) seat->SetActive(true);
  sitsUntil_ = 0;
}

void Islander::Update() {
  if (sitsUntil_ == 0) return;
  // Follows the seat while it lasts. If the decoration is taken away, seat_ turns null and they
  // get up early.
  if (seat_ && Run::Get<Clock>().Time() < sitsUntil_) return object->SetPosition(seat_->Position());
  GetUp();
  // The player's own figure is there for sitting alone and goes with it; others stay on as guests
  // or host.
  if (userId_ == FriendsDataManager::MyInfo().userid()) return Figure().DestroyNpcObject();
  Figure().GetAgent().SetEnabled(true);  // which puts them on the nearest ground
}

void Islander::Say(Phrase words, NpcPose pose) {
  constexpr double kSpeaks = 6;
  if (sign_) sign_->Say(std::move(words));
  pose_ = pose;
  // Look compares with this time and takes back words and pose once it has passed.
  speaksUntil_ = Run::Get<Clock>().Time() + kSpeaks;
}

bool Islander::IsHost() const {
  return IsVisiting() && userId_ == GameManager::VisitHomeModule().visitPersonInfo.userid();
}

NpcPose Islander::Answer() {
  Say(LanguageHelper::Text("islander_answer"));
  return pose_;
}

void Islander::Look() {
  using enum NpcActionStateType;
  const bool speaks = Run::Get<Clock>().Time() < speaksUntil_;
  // Swapping the pose for Idle makes this happen once after a speech; later looks find Idle and
  // leave the sign alone.
  if (!speaks && std::exchange(pose_, NpcPose::Idle) != NpcPose::Idle && sign_) sign_->Say({});
  const bool stays = speaks || seat_ || GameManager::BubbleModule().Get<BubbleOrderHelpTip>(*object);
  // Somebody in the middle of an interaction isn't halted, even when they have a reason to stay.
  const bool strolls = Figure().State() != Static && Figure().State() != Interactive;
  if (stays && strolls) {
    Figure().StateChange({Figure().avatarId, Static});
    Figure().RotationToScreen();
  } else if (!stays && Figure().State() == Static) {
    Figure().isMyNpc ? Figure().RequestStatus() : Figure().PlayVisitState();
  }
  // A seat goes before any pose, so those who speak while sitting don't stand up to wave.
  if (Figure().State() == Static) Figure().PlayAnimation(seat_ ? NpcPose::Sit : pose_);
}

void Islander::Leave() {
  constexpr float kWaves = 4, kGoes = 0.4f;  // seconds
  // Frees the seat right away, for others to take while this one still waves.
  GetUp();
  const Phrase tomorrow = OpenDeeds::Tomorrow(userId_);
  Say(LanguageHelper::Text("islander_bye") + (tomorrow.empty() ? tomorrow : "\n" + tomorrow));
  // Waves for 4 seconds, shrinks for 0.4 and is gone at 4.4. That is within the 6 seconds of
  // speech, so Look doesn't send them strolling in between.
  Invoke(kWaves, [this] { Tween::Scale(&Figure().Figure(), 0, kGoes); });
  Invoke(kWaves + kGoes, [this] { Figure().DestroyNpcObject(); });
}

}  // namespace game
