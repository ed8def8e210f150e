/*
 * Puts the rating dialog in line when the server pushes a guide, and sends the stars and text
 * back.
 */
#include "game/shop/EvaluateModule.h"

#include "game/net/WebsocketClient.h"
#include "game/shell/GameManager.h"
#include "game/shop/rating/EvaluateDialog.h"
#include "game/ui/UIModule.h"

namespace game {

void EvaluateModule::ShowDialog(const ws::PushRateGuide&) {
  UIModule& ui = GameManager::UIModule();
  // A rating dialog that is already there is left alone, so a second push cannot stack another.
  if (!ui.FindDialog<EvaluateDialog>())
    ui.ShowModuleDialogOrCache({"EvaluateDialog", EvaluateDialog::ShowDialog});
}

void EvaluateModule::SendRateInfo(int stars, ws::RateType type, const std::string& text) {
  WebsocketClient::SendEvent("user.rate.submit",
                             ws::RateInfo({.ratescore = stars, .ratecontent = text, .type = type}));
}

}  // namespace game
