/*
 * Leads the player through a conversation line by line. RefreshChatPanel picks the line and stores
 * it in curChatData, ShowDesLabel writes it out letter by letter, and ShowWhatFollows then offers
 * the next button, the answers or the end hint. A click on the background cuts the writing short
 * or, after the last line, closes the dialog. Both ways out of the writing meet in
 * ShowWhatFollows, which must run once per line.
 */
#include "game/npc/talk/InteractChatDialogBase.h"

#include "engine/animation/Tween.h"
#include "engine/stage/Stage.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/ViewBuilder.h"
#include "game/config/language/LanguageHelper.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/hud/TheUI.h"
#include "game/shell/GameManager.h"
#include "game/ui/UIUtil.h"
#include "game/ui/widgets/Typewriter.h"

namespace game {

VIEW(NpcInteractChatOptionItem, View)
VIEW(InteractChatDialogBase, UI::Dialog)

namespace {

constexpr int kMillisecondsPerCharacter = 10;

bool OffersChoice(const ws::NpcDialogData& line) { return line.type() != 0; }

Phrase TextOf(const ws::NpcDialogData& line) {
  if (line.key().empty()) return "--";
  const Phrase text = LanguageHelper::Text(line.key());
  const std::vector<LanguageHelper::Argument> arguments(line.params().begin(), line.params().end());
  return arguments.empty() ? text : LanguageHelper::Fill(text, arguments);
}

}  // namespace

void NpcInteractChatOptionItem::SetOptionItemData(const ws::NpcDialogData& line,
                                                  std::function<void(int)> refreshAction) {
  button->text = TextOf(line);
  if (!line.nextid().empty())
    button->onClick.Set([refreshAction, next = line.nextid(0)] { refreshAction(next); });
}

void InteractChatDialogBase::ShowStart() {
  background->onClick.Add([this] { OnClickMask(); });
  // An id of 0 means "go on from here", or the first line when there is none yet.
  for (const Part<Button>& next : {nextMask, nextButton}) next->onClick.Add([this] { RefreshChatPanel(0); });
  SetMaskBlurriness(true);
  SetChatObjState(true);
  ShowChatInfo();
  RefreshChatPanel(0);
}

void InteractChatDialogBase::CloseStart() {
  reveal_.Stop();
  SetMaskBlurriness(false);
  SetChatObjState(false);
}

void InteractChatDialogBase::SetMaskBlurriness(bool isOn) {
  BubbleModule& bubbles = GameManager::BubbleModule();
  isOn ? bubbles.DisableAllBuildingBubbleObject() : bubbles.RecoverAllBuildingBubbleObject();
  // The blur and the edit mode are held through subscriptions_, so switching off has only the
  // bubbles to bring back.
  if (isOn && BlursScene()) subscriptions_ += Run::Get<Stage>().blurred.Take();
  if (isOn && Run::Get<GameManager>().IsInGameScene()) subscriptions_ += Run::Get<TheUI>().EditModeShow();
}

void InteractChatDialogBase::RefreshChatPanel(int id) {
  const ws::NpcDialogData* line = nullptr;
  if (curChatData) {
    // A line with the next ids 7 and 8 goes on to 7. Where nothing follows, or the id isn't found,
    // the dialog closes.
    if (id == 0 && !curChatData->nextid().empty()) id = curChatData->nextid(0);
    if (id != 0) line = GetDialog(dialogContext.chatId, id);
  } else if (auto first = GetFirstDialogData(dialogContext.chatId)) {
    firstChatData = std::move(*first);
    line = &firstChatData.dialogData;
  }
  if (!line) return Close();
  curChatData = *line;
  UIUtil::DestroyChild(*optionContent);
  Tween::PunchScale(npcIcon->object, {-0.04f, 0.06f, 0}, 0.35f, 2);
  ShowDesLabel();
}

Phrase InteractChatDialogBase::GetCurChatDataText() const { return TextOf(*curChatData); }

void InteractChatDialogBase::ShowDesLabel() {
  ShowWayOn(false, false);
  // Ends the reveal still running before a new token is taken; otherwise two would write into the
  // same label.
  reveal_.Stop();
  isRevealing_ = true;
  Forget(AIDetectiveUtil::TaskShowSliceDesLabel(contentDes, reveal_.Token(), GetCurChatDataText(),
                                                kMillisecondsPerCharacter, [this] { ShowWhatFollows(); }));
}

void InteractChatDialogBase::ShowWayOn(bool toNext, bool toEnd) {
  nextMask->object->SetActive(toNext);
  nextButton->object->SetActive(toNext);
  endHint->object->SetActive(toEnd);
}

void InteractChatDialogBase::ShowWhatFollows() {
  isRevealing_ = false;
  const bool isLast = curChatData->nextid().empty();
  // A line with a choice gets no next button, as one of the answers must be picked. The end hint
  // depends only on whether anything follows.
  ShowWayOn(!isLast && !OffersChoice(*curChatData), isLast);
  if (!OffersChoice(*curChatData)) return;
  for (const int id : curChatData->nextid()) {
    const ws::NpcDialogData* answer = GetDialog(dialogContext.chatId, id);
    auto* option = answer ? Run::Get<Views>().Open<NpcInteractChatOptionItem>(optionContent) : nullptr;
    // The option passes on the id that follows the answer, so the answer itself is never shown as
    // a line: picking 7, whose next is 12, opens 12.
    if (option) option->SetOptionItemData(*answer, [this](int next) { RefreshChatPanel(next); });
  }
}

void InteractChatDialogBase::OnClickMask() {
  if (!curChatData) return Close();
  if (isRevealing_) {
    // Stopped first, so that the reveal doesn't write over the full text.
    reveal_.Stop();
    contentDes->Set(GetCurChatDataText());
    ShowWhatFollows();
  } else if (curChatData->nextid().empty()) {
    Close();
    FinishChatDialog();
  }
}

}  // namespace game
