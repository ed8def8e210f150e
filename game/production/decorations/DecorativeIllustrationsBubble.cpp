/*
 * Fills the bubble for one decoration from what DecorationSource::Of finds, and follows the jump
 * when the button is tapped. The source is looked up again at the tap and not kept from the
 * opening.
 */
#include "game/production/decorations/DecorativeIllustrationsBubble.h"

#include "game/config/language/LanguageHelper.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/production/decorations/DecorationSources.h"
#include "game/shell/GameManager.h"
#include "game/ui/UIModule.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

VIEW(DecorativeIllustrationsBubble, View)
WIDGET(RedTextAnim)

void DecorativeIllustrationsBubble::SetBubbleData(int unitId) {
  const std::optional<DecorationSource> source = DecorationSource::Of(unitId);
  clickMode = !source;  // who reads about a way there may touch the bubble
  // A source that never ends still has its name and button, but no countdown.
  const bool ends = source && source->endTime != DecorationSource::kNever;
  nameText->Set(ItemInfo::GetNameByUnitId(unitId));
  descText->Set(source ? LanguageHelper::Format("Obtained_by", Phrase::Colored("#9A70EA", source->name))
                       : LanguageHelper::Text("access_path_invalid"));
  timeText->object->SetActive(ends);
  if (ends) {
    // At the end the words take the countdown's place. The button stays, as a tap looks for a
    // source anew.
    timeText->Until(source->endTime, [this] {
      timeText->Stop();
      timeText->Set(LanguageHelper::Text("access_path_invalid"));
    });
  }
  jumpBtn->object->SetActive(source.has_value());
  jumpBtn->onClick.Set([this, unitId] { OnClickJumpBtn(unitId); });
}

// The unit comes by value, so it still holds after the bubble has closed. The windows go first, so
// that they don't cover the place the jump leads to.
void DecorativeIllustrationsBubble::OnClickJumpBtn(int unitId) {
  CloseBubble();
  for (const char* name :
       {"DecorativeIllustrationsDialog", "DecorativeIllustrationsInfoDialog", "BuildStoreDialog"})
    GameManager::UIModule().CloseDialog(name);
  // The way to get the decoration may have closed since the bubble opened.
  if (const std::optional<DecorationSource> source = DecorationSource::Of(unitId))
    source->jump();
  else
    Toast("access_path_invalid");
}

}  // namespace game
