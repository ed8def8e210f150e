/*
 * Carries short messages from anywhere in the game to the screen. The static ShowTipMessage
 * functions only publish an event; TipManager subscribes in Awake and plays what arrives, so
 * callers need no pointer to it. Texts go to a toast and popup data to a banner that slides in
 * from above. Each has its own running animation, which a newer message cuts off and starts afresh
 * instead of queueing.
 */
#include "game/ui/TipManager.h"

#include "engine/core/EventBus.h"
#include "game/config/LanguageHelper.h"
#include "game/player/ItemArt.h"

namespace game {

VIEW(ProductHelpPopup, ComPopupBase, "Common/ProductHelpPopup")
VIEW(TipManager, View, "Common/TipManager")

void EventTipMessage::ShowTipMessage(Phrase message) { Publish(EventTipMessage{std::move(message)}); }
void EventTipMessageOnce::ShowTipMessage(Phrase message) { Publish(EventTipMessageOnce{std::move(message)}); }
void AchievementPopup::ShowTipMessage(int achievementTaskId, int stageIndex) {
  // The index counts from 0 and the event from 1, so the first stage goes out as 1.
  Publish(AchievementPopup{achievementTaskId, stageIndex + 1});
}
void ComPopupData::ShowTipMessage(std::any data, TipType tipType) {
  Publish(ComPopupData{tipType, std::move(data)});
}

void ProductHelpPopup::InitData(const std::any& data) {
  // This form of any_cast gives null for another type instead of throwing; the popup then keeps
  // its former content.
  const auto* help = std::any_cast<ProductHelpPopupData>(&data);
  if (!help) return;
  itemIcon->sprite = ItemArt::GetItemSprite(help->ItemId);
  itemNum->Set(fmt::format("x{}", help->ItemNum));
  fromUserTip->Set(LanguageHelper::Format("Received_help_from", help->FromUserName));
  fromUserName->Set(help->FromUserName);
  fromUserIcon->sprite = help->FromUserIcon;
}

void TipManager::Awake() {
  // Whether the toast is active also tells if a tip is showing, so it has to start hidden.
  tipCanvasGroup->object->SetActive(false);
  achievementCanvasGroup->object->SetActive(false);
  subscriptions_ +=
      Subscribe<EventTipMessage>([this](const EventTipMessage& event) { ShowTip(event.Message, 0); });
  subscriptions_ += Subscribe<EventTipMessageOnce>([this](const EventTipMessageOnce& event) {
    // Dropped, not queued, while a tip is up, and that includes its fading, as the toast is
    // switched off only at the very end.
    if (!tipCanvasGroup->object->Active()) ShowTip(event.Message, 1);
  });
  subscriptions_ += Subscribe<ComPopupData>([this](const ComPopupData& event) {
    object->ForEach<ComPopupBase>(
        [&](ComPopupBase* popup) {
          if (popup->GetTipType() != event.tipType) return true;
          // Comes before InitData because it activates the popup. Returning false then ends the
          // search at the first popup of that type.
          SlideIn(*popup->object->GetOrAdd<Group>());
          popup->InitData(event.Data);
          return false;
        },
        true);
  });
}

void TipManager::ShowTip(const Phrase& text, float holdSeconds) {
  // An empty text leaves a tip that is already showing untouched.
  if (text.empty()) return;
  textDescrip->Set(text);
  const bool tall = text.Str().find("/n") != std::string::npos;
  layoutRect->top = layoutRect->bottom = tall ? 6 : 14;
  layoutRect->Apply();

  // An older chain would keep moving the same object, and at its end hide it in the middle of the
  // new message. Since it may have stopped anywhere, alpha, place and scale are all set anew
  // below.
  toast_.Kill();
  Object* toast = tipCanvasGroup->object;
  toast->SetActive(true);
  tipCanvasGroup->alpha = 0.3f;
  toast->SetLocalPosition({0, -30, 0});
  toast->SetLocalScale(0.2f);
  // A hold of 0 gives 1.2 seconds of rising, 0.5 of rest and 1 of fading, 2.7 in all; a hold of 1
  // gives 3.2. Unscaled, so it also runs while game time stands still.
  toast_ = Tween::Chain(
      toast,
      {Tween::Together(toast, {Tween::To<&Group::alpha>(tipCanvasGroup.Get(), 1, 0.04f),
                               Tween::Scale(toast, 1, 0.12f), Tween::Move(toast, {0, 20, 0}, 1.2f)}),
       Tween::Pause(holdSeconds > 0 ? holdSeconds : 0.5f),
       Tween::To<&Group::alpha>(tipCanvasGroup.Get(), 0, 1, {.ease = Ease::InCubic})},
      {.unscaled = true, .onComplete = [toast] { toast->SetActive(false); }});
}

void TipManager::SlideIn(Group& banner) {
  // Both have to go: bob_ loops without end, and the old banner_ would hide its popup when it
  // finished.
  banner_.Kill();
  bob_.Kill();
  Object* object = banner.object;
  object->SetActive(true);
  const float height = Box::Of(object)->Size().y;
  // A banner 200 high starts with its centre at 640, its lower edge just at 540. It comes in to
  // 390, which leaves 50 units between its upper edge and that of the canvas.
  const float above = 540 + height / 2;  // just beyond the edge of a canvas of 1080 units
  const float in = above - height - 50;
  object->SetLocalPosition({0, above, 0});

  const auto move = [&](float y, float seconds, Ease ease) {
    return Tween::Move(object, {0, y, 0}, seconds, {.ease = ease});
  };
  const auto scale = [&](Vec3 to, float seconds, Ease ease) {
    return Tween::Scale(object, to, seconds, {.ease = ease});
  };
  const Vec3 wide(1.05f, 1.1f, 1), plain(1);
  // For that banner: down to 390, back up to 420, settling at 410 for 2 seconds, a dip to 390,
  // then out to 732. That takes about 2.6 seconds.
  banner_ = Tween::Chain(
      object,
      {Tween::Together(object, {move(in, 0.17f, Ease::InOutCubic), scale(wide, 0.17f, Ease::OutCubic)}),
       Tween::Together(object, {move(in + 30, 0.13f, Ease::InOutQuad), scale(plain, 0.13f, Ease::OutQuad)}),
       move(in + 20, 0.07f, Ease::InOutSine), Tween::Pause(2),
       Tween::Together(object, {move(in, 0.07f, Ease::OutQuad), scale(wide, 0.07f, Ease::OutQuad)}),
       Tween::Together(object, {move(in + 342, 0.17f, Ease::OutCubic), scale(plain, 0.17f, Ease::OutCubic)})},
      {.unscaled = true, .onComplete = [this, object] {
         // Stopped before the icon is put back, or the loop would move it again and the next
         // banner would start off centre.
         bob_.Kill();
         iconPanel->SetLocalPosition(Vec3(0));
         object->SetActive(false);
       }});
  // The icon swings between its place and 10 units above, 1.5 seconds each way, until the banner's
  // end or the next SlideIn stops it.
  bob_ = Tween::Move(iconPanel.Get(), {0, 10, 0}, 1.5f,
                     {.ease = Ease::InOutQuad, .loops = Tween::kForever, .alternate = true});
}

}  // namespace game
