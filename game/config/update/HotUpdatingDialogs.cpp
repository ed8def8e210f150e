/*
 * Puts the questions of an update to the player and turns the answers into results that coroutines
 * can await. Consent and failure of a required update share one tip dialog, where a refusal also
 * asks the window to close. A mini-game's download has a dialog of its own, which starts or joins
 * the HotUpdateSoleFlow of its manifest and follows it through signals.
 */
#include "game/config/update/HotUpdatingDialogs.h"

#include "engine/platform/Window.h"
#include "game/config/language/LanguageHelper.h"
#include "game/config/update/HotUpdateClient.h"
#include "game/shell/GameManager.h"
#include "game/ui/UIModule.h"

namespace game {

VIEW(HotUpdateTipDialog, UI::Dialog)
VIEW(HotUpdateProgressDialog, UI::Dialog)

namespace {

Phrase Explain(DownloadError error) {
  return LanguageHelper::LocalText(error == DownloadError::Damaged  ? "hotUpdate_failed_damaged"
                                   : error == DownloadError::Disk   ? "hotUpdate_failed_disk"
                                   : error == DownloadError::Unsafe ? "hotUpdate_failed_unsafe"
                                                                    : "hotUpdate_failed_download");
}

Task<bool> GoOnOrQuit(Phrase question, std::stop_token stop) {
  const bool goesOn = co_await HotUpdateTipDialog::ShowDialogAwaitable(question, stop);
  if (!goesOn) Run::Get<Window>().AskToClose();
  co_return goesOn;
}

}  // namespace

Task<bool> HotUpdatingDialogs::DownloadConfirm(int64_t bytes, std::stop_token stop) {
  return GoOnOrQuit(
      LanguageHelper::LocalFormat("hotUpdate_check_new_resource", AssetVersionManager::SizeText(bytes)),
      stop);
}

Task<> HotUpdatingDialogs::ShowFailDialog(DownloadError error, std::stop_token stop) {
  // A plain return would count as the wish to try again, so a refusal has to leave as an
  // exception.
  if (!co_await GoOnOrQuit(Explain(error), stop)) throw Cancelled();
}

void HotUpdatingDialogs::ShowDownloadProgress(std::string manifest, int64_t bytes) {
  UI::Show<HotUpdateProgressDialog>(
      {std::move(manifest), LanguageHelper::Text("notice"),
       LanguageHelper::Format("hotUpdate_resource_need_download", AssetVersionManager::SizeText(bytes))});
}

Task<bool> HotUpdateTipDialog::ShowDialogAwaitable(Phrase content, std::stop_token stop) {
  // Shared with the dialog's callback, which may still be called when this coroutine has already
  // ended.
  const auto answer = std::make_shared<std::optional<bool>>();
  while (!answer->has_value()) {
    // Looked at once per frame: the question waits while another dialog is open, and is shown
    // again if its own dialog was closed without an answer. That is why `content` is copied and
    // not moved.
    if (!GameManager::UIModule().HasDialogOpen())
      UI::Show<HotUpdateTipDialog>(
          {LanguageHelper::LocalText("notice"), content, [answer](bool isSure) { *answer = isSure; }});
    co_await NextFrame(stop);
  }
  co_return **answer;
}

void HotUpdateTipDialog::ShowStart() {
  title->Set(dialogContext.Title);
  content->Set(dialogContext.Content);
  confirmButton->text = LanguageHelper::LocalText("confirm");
  confirmButton->onClick.Add([this] { Answer(true); });
}

void HotUpdateTipDialog::Answer(bool isSure) {
  // The answer is stored before the dialog goes, so the loop in ShowDialogAwaitable can't take the
  // closed dialog for an unanswered one and open another.
  if (dialogContext.onAnswer) dialogContext.onAnswer(isSure);
  Close();
}

void HotUpdateProgressDialog::ShowStart() {
  title->Set(dialogContext.Title);
  content->Set(dialogContext.Content);
  confirmButton->onClick.Add([this] { StartDownload(); });
  // Opened again during a download, the dialog goes straight to the progress; RefreshUpdateFlow
  // leaves the running download alone.
  if (Run::Get<HotUpdateClient>().CheckHotUpdateSoleFlow(dialogContext.Manifest)) StartDownload();
}

void HotUpdateProgressDialog::StartDownload() {
  page->SetCurrentState("Downloading");
  HotUpdateSoleFlow& flow = Run::Get<HotUpdateClient>().GetHotUpdateSoleFlow(dialogContext.Manifest);
  // Subscribed before the flow is started, so that no signal raised during the start is missed.
  subscriptions_ +=
      flow.OnDownloadUpdateEvent.Subscribe([this](int64_t done, int64_t all) { UpdateProgress(done, all); });
  subscriptions_ += flow.onEnd.Subscribe([this](DownloadError error) {
    if (error == DownloadError::None) return Close();
    content->Set(Explain(error));
    page->SetCurrentState("Confirm");
  });
  flow.RefreshUpdateFlow();
}

void HotUpdateProgressDialog::UpdateProgress(int64_t downloaded, int64_t total) {
  slider->text = AssetVersionManager::SizeText(downloaded) + "/" + AssetVersionManager::SizeText(total);
  // In percent: 3 MB of 12 MB give 25. With nothing to fetch the bar is full, which also avoids a
  // division by zero.
  slider->Set(total > 0 ? float(downloaded) / float(total) * 100 : 100);
}

}  // namespace game
