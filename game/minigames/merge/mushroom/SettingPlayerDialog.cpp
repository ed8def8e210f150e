/*
 * Wires the buttons of a test page to two animations, a panel and a few log lines. ShowStart
 * connects them and hides the panel for choosing a time, which SelectSpeedTime shows. The two
 * animations work on separate objects and share no state.
 */
#include "game/minigames/merge/mushroom/SettingPlayerDialog.h"

#include "engine/animation/Tween.h"
#include "engine/core/Log.h"
#include "game/minigames/merge/mushroom/EquipDialog.h"

namespace game {

VIEW(SettingPlayerDialog, UI::Dialog)

void SettingPlayerDialog::ShowStart() {
  btn_back->onClick.Add([this] { Close(); });
  btn_go->onClick.Add([] {
    LogInfo("打开解锁/升级/图鉴页面");
    EquipDialog::ShowDialog();
  });
  btn_speed->onClick.Add([] { LogInfo("加速生长"); });
  btn_select->onClick.Add([this] { SelectSpeedTime(); });
  btn_grow->onClick.Add([this] { OnClickGrowMushTest(); });
  btn_born->onClick.Add([this] { OnClickMushBornTest(); });
  SelectPanel->SetActive(false);
}

void SettingPlayerDialog::SelectSpeedTime() {
  LogInfo("展示选择加速时间页面");
  SelectPanel->SetActive(true);
}

void SettingPlayerDialog::OnClickGrowMushTest() {
  Object* icon = growMushIcon->object;
  const auto grow = [icon](float size) { return Tween::Scale(icon, size, 1); };
  // A second press would otherwise run two chains on the same icon; this way it starts again from
  // nothing.
  Tween::KillAll(icon);
  growMushIcon->sprite = "Assets/halcyraartresource/UI/Resources/MushRoom/Sprite/MushPlay/ngsl_0004.png";
  icon->SetLocalScale(0);
  // Grows in three stages with a pause of 1 after each of the first two, 5 seconds in all, on
  // unscaled time.
  Tween::Chain(icon, {grow(0.5f), Tween::Pause(1), grow(0.8f), Tween::Pause(1), grow(1)}, {.unscaled = true});
}

void SettingPlayerDialog::OnClickMushBornTest() {
  Object* mushroom = bornMushRect;
  const auto spring = [mushroom] {
    Tween::Chain(mushroom, {Tween::Scale(mushroom, 1.1f, 0.5f, {.ease = Ease::OutBack}),
                            Tween::Scale(mushroom, 1, 0.9f, {.ease = Ease::OutBounce})});
  };
  // Starting from the present position keeps x and z, so the mushroom moves only along y, to 0.2.
  Vec3 low = mushroom->LocalPosition();
  low.y = 0.2f;
  Tween::Scale(mushroom, Vec3(1, 0.2f, 1), 1, {.onComplete = spring});
  Tween::Move(mushroom, low, 0.5f, {.onComplete = spring});
}

}  // namespace game
