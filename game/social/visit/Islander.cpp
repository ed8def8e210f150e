#include "game/social/visit/Islander.h"

#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "engine/navigation/Navigation.h"
#include "engine/ui/View.h"
#include "game/config/language/LanguageHelper.h"
#include "game/map/BuildDataManager.h"
#include "game/npc/NpcModule.h"
#include "game/npc/fsm/NpcMoveUtil.h"
#include "game/protocol/Game.h"
#include "game/rules/SocialRules.h"
#include "game/scene/InitGameModule.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/bubbles/BubbleRoom.h"
#include "game/scene/bubbles/ShortcutBubbles.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/scene/camera/TheCamera.h"
#include "game/shell/GameManager.h"
#include "game/shell/Situation.h"
#include "game/social/SocialViews.h"

namespace game {

VIEW(BubbleIslander, View)

namespace {

std::string IdOf(const std::string& userId) { return "player " + userId; }

// Before the house next to the middle of the view, on the side that the player sees; without one in view, in
// the middle.
Vec3 DoorInView(Object& island) {
  const Vec3 middle = Run::Get<CameraPerspective>().FinalOffset();
  const Vec3 eye = Run::Get<TheCamera>().GetCamera()->Position();
  std::vector<Vec3> doors;
  for (const Construction* house : island.GetAllInChildren<Construction>()) {
    if (BuildDataManager::GetBuildTypeByUnitId(house->unitId) != BuildingType::Tenement) continue;
    const std::vector<Vec3> sides = NpcMoveUtil::GetBuildPosition(*house);
    const Vec3 seen =
        *std::ranges::min_element(sides, {}, [eye](Vec3 side) { return glm::distance(side, eye); });
    const auto ground = Run::Get<Navigation>().Nearest(seen, 1);
    if (ground && Run::Get<BubbleRoom>().Shows(*ground)) doors.push_back(*ground);
  }
  const auto nearest =
      std::ranges::min_element(doors, {}, [middle](Vec3 door) { return glm::distance(door, middle); });
  return nearest == doors.end() ? middle : *nearest;
}

Phrase Line(std::string_view occasion) {
  return LanguageHelper::Text(fmt::format("islander_{}{}", occasion, Run::Get<Random>().Range(1, 4)));
}

}  // namespace

void BubbleIslander::Say(Phrase text) {
  speech->SetActive(!text.Str().empty());
  words->Set(std::move(text));
}

Islander* Islander::Create(const ws::UserInfo& player, Object* island) {
  if (!island) return nullptr;
  NpcActionController* figure =
      GameManager::NPCModule().CreateGuest(IdOf(player.userid()), FigureOf(player), DoorInView(*island));
  if (!figure) return nullptr;
  auto* self = figure->object->Add<Islander>();
  self->sign_ = GameManager::BubbleModule().Create<BubbleIslander>(
      *self->object, IsVisiting() ? BubblePlace::Visit : BubblePlace::Home);
  if (self->sign_) {
    self->sign_->nameText->Set(NicknameOf(player));
    self->sign_->Say({});
  }
  constexpr float kLookSeconds = 0.25f;
  self->Invoke(
      kLookSeconds, [self] { self->Look(); }, kLookSeconds);
  return self;
}

void Islander::Visit(const ws::SocialNotifyInfo& news) {
  constexpr float kStay = 240;  // seconds
  if (SocialNotifyType(news.notifytype()) != SocialNotifyType::VisitFarm || IsVisiting()) return;
  Islander* guest = Create(news.fromuser(), GameManager::InitGameModule().spawnTransform);
  if (!guest) return;
  guest->Say(Line("hello"));
  guest->Invoke(kStay, [guest] { guest->Leave(); });
}

void Islander::Thank(const std::string& userId) {
  const NpcActionController* figure = GameManager::NPCModule().GetEntityMovement(IdOf(userId));
  if (auto* self = figure ? figure->object->Get<Islander>() : nullptr) {
    self->Say(Line("thanks"), NpcPose::Festivities);
    self->Figure().PlayUpgradeEffect();
  }
}

void Islander::Say(Phrase words, NpcPose pose) {
  constexpr double kSpeaks = 6;
  if (sign_) sign_->Say(std::move(words));
  pose_ = pose;
  speaksUntil_ = Run::Get<Clock>().Time() + kSpeaks;
}

NpcPose Islander::Answer() {
  Say(Line("chat"));
  return pose_;
}

void Islander::Look() {
  using enum NpcActionStateType;
  const bool speaks = Run::Get<Clock>().Time() < speaksUntil_;
  if (!speaks && std::exchange(pose_, NpcPose::Idle) != NpcPose::Idle && sign_) sign_->Say({});
  const bool stays = speaks || GameManager::BubbleModule().Get<BubbleOrderHelpTip>(*object);
  const bool strolls = Figure().State() != Static && Figure().State() != Interactive;
  if (stays && strolls) {
    Figure().StateChange({Figure().avatarId, Static});
    Figure().RotationToScreen();
  } else if (!stays && Figure().State() == Static) {
    Figure().isMyNpc ? Figure().RequestStatus() : Figure().PlayVisitState();
  }
  if (Figure().State() == Static) Figure().PlayAnimation(pose_);
}

// Nobody vanishes before the player's eyes.
void Islander::Leave() {
  constexpr float kLater = 10;
  if (Run::Get<BubbleRoom>().Shows(object->Position())) return Invoke(kLater, [this] { Leave(); });
  Figure().DestroyNpcObject();
}

}  // namespace game
