/*
 * Opens the bubbles over gift boxes and the letter box and connects their buttons to the dialogs.
 * A gift box must go through SetBubbleInfo before Show, which reads the gift back from a component
 * on the box.
 */
#include "game/social/gifts/GiftBubbles.h"
#include "engine/ui/View.h"
#include "game/protocol/GameFwd.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/shell/GameManager.h"
#include "game/social/SocialViews.h"
#include "game/social/feed/MessageBoardDialog.h"
#include "game/social/gifts/GiftDialogs.h"

namespace game {

VIEW(GiftBoxBubble, View)
VIEW(FriendGiftBubble, View)
VIEW(BubbleEmailTip, View)
VIEW(BubbleMsgBoard, View)
VIEW(BubbleMessageBoxTip, View)

namespace {

struct GiftTag : Component {
  ws::SendGiftInfo gift;
};

}  // namespace

void GiftBoxBubble::SetBubbleInfo(Object& box, const ws::SendGiftInfo& gift) {
  // A second call for the same box replaces its gift.
  box.GetOrAdd<GiftTag>()->gift = gift;
}

void GiftBoxBubble::Show(Object& box) {
  const GiftTag* tag = box.Get<GiftTag>();
  // A box that was never given a gift gets no bubble.
  auto* bubble = tag ? GameManager::BubbleModule().Create<GiftBoxBubble>(box) : nullptr;
  if (!bubble) return;
  bubble->contentText->Set(NicknameOf(tag->gift.userinfo()));
  bubble->avatorTcon->sprite = FaceOf(tag->gift.userinfo());
  bubble->getReward->isHarmless = true;
  // The gift is copied into the handler, so the dialog depends on neither the tag nor the closed
  // bubble.
  bubble->getReward->onClick.Add([bubble, gift = tag->gift] {
    bubble->Close();
    UI::Show<GiftAnimDialog>(gift);
  });
  // Other presents stay where the player has seen them: the bubble finds room by itself.
  constexpr float kCameraDistance = 50;
  Run::Get<CameraPerspective>().KeepInSight(box.Position(), kCameraDistance);
}

void BubbleEmailTip::SetData(bool hasLetters) {
  bubbleImage->sprite = hasLetters ? "mail" : "bubble";
  // Set replaces the earlier target, so the bubble can switch between letters and posts.
  onClickBtn->onClick.Set(hasLetters ? GiftInfoDialog::ShowDialog : MessageBoardDialog::ShowDialog);
}

void BubbleMsgBoard::Show(Object& board) {
  BubbleModule& bubbles = GameManager::BubbleModule();
  // Another tap doesn't stack a second bubble on the same board.
  if (!bubbles.Get<BubbleMsgBoard>(board)) bubbles.Create<BubbleMsgBoard>(board);
}

void BubbleMsgBoard::Begin() {
  msgBoardBtn->onClick.Add([this] {
    Close();
    MessageBoardDialog::ShowDialog();
  });
  lettersBtn->onClick.Add([this] {
    Close();
    GiftInfoDialog::ShowDialog();
  });
}

void BubbleMessageBoxTip::Begin() {
  // The base sets up the shortcut first, and the button's own way to the posts is added to it.
  ShortcutBubble::Begin();
  bubbleBtn->onClick.Add(MessageBoardDialog::ShowDialog);
}

}  // namespace game
