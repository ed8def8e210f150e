/*
 * Decides for each diamond price whether the player is asked before it is spent. SetPrice hangs a
 * Question on the button, and its ask hands the rest of the tap to Ask, which runs it at once or
 * gives it to the dialog as the confirm action. Whether a price is worth asking about is tested
 * when it is set and again at the tap, each time against the diamonds held then.
 */
#include "game/items/GemQuestion.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/ui/Box.h"
#include "engine/ui/Image.h"
#include "engine/ui/Question.h"
#include "game/config/language/LanguageHelper.h"
#include "game/items/SlotExpansionDialog.h"
#include "game/player/NewPlayerData.h"
#include "game/rules/ItemIds.h"
#include "game/shell/GameManager.h"
#include "game/shell/Situation.h"

namespace game {

namespace {

// These must equal what a window's Name() returns: a button in a dialog that isn't found here gets
// a question of its own.
constexpr std::string_view kQuestions[] = {"BuyWindow",
                                           "ConfirmBuyDialog",
                                           "ConfirmCostDialog",
                                           "CreateCommunityDialog",
                                           "FactoryAcDialog",
                                           "GetResourceDialog",
                                           "NpcLevelUpTipDialog",
                                           "NpcSkinBuyDialog",
                                           "OnSureBuyAssetDialog",
                                           "OnSureChestDialog",
                                           "OnSureGemStoreDialog",
                                           "OrderMaterialPopup",
                                           "SlotExpansionDialog",
                                           "VioletDiamondBuyDialog"};

// Of what the button sells or hurries: the largest picture in the row or card around it. A clock only tells
// that it takes time.
std::string PictureBeside(const Button& button) {
  constexpr float kLeast = 60;  // smaller ones are signs
  const Image* largest = nullptr;
  float size = kLeast;
  // A hidden part is left out with all that is below it, and so is the button, whose own icon
  // doesn't count.
  const std::function<void(const Object&)> look = [&](const Object& part) {
    if (&part == button.object || !part.ActiveSelf()) return;
    const auto* image = part.Get<Image>();
    const bool isPicture = image && !image->sprite.empty() && image->sprite != "clock";
    const float height = isPicture ? Box::Of(&part)->Size().y : 0;
    if (height > size) largest = image, size = height;
    for (const Object* child : part.Children()) look(*child);
  };
  // Climbs one level at a time and stops at the first that has a picture, so a near one wins over
  // a larger one further out.
  for (const Object* around = button.object->Parent(); around && around->GetInParent<View>() && !largest;
       around = around->Parent())
    look(*around);
  if (!largest) LogError("nothing shows what {} buys", button.object->name);
  return largest ? largest->sprite : "";
}

// Nobody misses one gem of a hundred. What else there is to know is told in any case.
bool IsAsked(ItemConf price, const Phrase& note) {
  // With 1000 diamonds a price of 10 isn't asked about, as 1000 > 1000 fails, but one of 11 is.
  return price.id == kDiamondKey && price.num > 0 &&
         (!note.empty() || 100 * price.num > GameManager::PlayerData().Diamond());
}

}  // namespace

bool GemQuestion::IsAskedBy(std::string_view window) { return std::ranges::count(kQuestions, window) > 0; }

// `onYes` also runs unasked when there are too few diamonds, so its call is no proof that the
// price can be paid.
void GemQuestion::Ask(ItemConf price, std::string_view picture, std::function<void()> onYes,
                      const Phrase& note) {
  // Who has too few is led to the shop.
  if (!IsAsked(price, note) || Run::Get<Situation>().IsInGuide() ||
      !GameManager::PlayerData().IfDiamondEnough(price.num))
    return onYes();
  SlotExpansionDialog::ShowDialog({.price = price,
                                   .onConfirm = std::move(onYes),
                                   .title = LanguageHelper::Text("spend_gems_for"),
                                   .descText = LanguageHelper::Format("spend_gems", price.num) +
                                               (note.empty() ? Phrase() : Phrase("\n") + note),
                                   .icon = std::string(picture)});
}

void GemQuestion::SetPrice(Button& button, ItemConf price, std::string_view buys,
                           std::function<Phrase()> note) {
  const auto* window = price.id == kDiamondKey ? button.object->GetInParent<UI::Dialog>() : nullptr;
  const bool asksFirst = price.id == kDiamondKey && !(window && IsAskedBy(window->Name()));
  // With 1000 diamonds, a price of 5 is spent by the tap itself, while one of 50 waits for the
  // answer.
  button.costs = price.num > 0 && !(asksFirst && IsAsked(price, note ? note() : Phrase()));
  auto& ask = button.object->GetOrAdd<Question>()->ask;
  // A button that is given a new price must not go on asking about the old one.
  ask = nullptr;
  if (asksFirst)
    ask = [price, &button, picture = std::string(buys), note = std::move(note)](std::function<void()> goOn) {
      // The picture beside the button and the note are fetched at the tap, so they tell what holds
      // by then.
      Ask(price, picture.empty() ? PictureBeside(button) : picture, std::move(goOn),
          note ? note() : Phrase());
    };
}

}  // namespace game
