// What an update asks of the player.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "engine/ui/state/StateRoot.h"
#include "game/config/update/AssetVersionManager.h"
#include "game/ui/Dialog.h"

namespace game {

struct HotUpdatingDialogs {
  // A required update leaves two ways: on with it, or out of the game.
  static Task<bool> DownloadConfirm(int64_t bytes, std::stop_token stop);
  static Task<> ShowFailDialog(DownloadError error, std::stop_token stop);
  // Offers a mini-game's download.
  static void ShowDownloadProgress(std::string manifest, int64_t bytes);
};

struct HotUpdateTipDialogContext {
  Phrase Title, Content;
  std::function<void(bool isSure)> onAnswer;  // not called when the game closes it
};

class HotUpdateTipDialog : public UI::DialogWith<HotUpdateTipDialogContext> {
 public:
  // Asks until the player has answered, also across a change of scenes.
  static Task<bool> ShowDialogAwaitable(Phrase content, std::stop_token stop);

  Part<Text> title, content;
  Part<Button> confirmButton;
  FIELDS(title, content, confirmButton)

  // A stray tap would end the game.
  bool IsCanCloseByClickMask() const override { return false; }
  void ShowStart() override;
  void Dismiss() override { Answer(false); }

 private:
  void Answer(bool isSure);
};

struct HotUpdateProgressDialogContext {
  std::string Manifest;
  Phrase Title, Content;
};

// Closing it doesn't stop the download.
class HotUpdateProgressDialog : public UI::DialogWith<HotUpdateProgressDialogContext> {
 public:
  Part<StateRoot> page;
  Part<Text> title, content;
  Part<Slider> slider;
  Part<Button> confirmButton;
  FIELDS(page, title, content, slider, confirmButton)

  void ShowStart() override;

 private:
  void StartDownload();
  void UpdateProgress(int64_t downloaded, int64_t total);
};

}  // namespace game
