/*
 * Asks for a rating in stars and passes it to the evaluate module. A full rating is sent at once
 * without text; a lower one goes on to FeedbackDialog, which carries the stars in its context and
 * sends them with what the player typed, then opens the thanks. Until a star is chosen, stars_ is
 * 0 and Review refuses.
 */
#include "game/shop/rating/EvaluateDialog.h"

#include "engine/animation/Tween.h"
#include "game/config/language/LanguageHelper.h"
#include "game/shell/GameManager.h"
#include "game/shell/Situation.h"
#include "game/shop/EvaluateModule.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

WIDGET(UpdateStar)
VIEW(EvaluateDialog, UI::Dialog)
VIEW(FeedbackDialog, UI::Dialog)
VIEW(ThankYouDialog, UI::Dialog)

namespace {

// One after the other, from the left.
void Pop(Object& star, int place) {
  // Sliding back and forth can pop a star again while it still grows, so the running tween is
  // ended before the scale is set back.
  Tween::KillAll(&star);
  star.SetLocalScale(0.75f);
  Tween::Scale(&star, 1, 0.3f, {.ease = Ease::OutBack, .delay = 0.04f * float(place)});
}

}  // namespace

void EvaluateDialog::ShowDialog() {
  if (!Run::Get<Situation>().IsInGuide()) UI::Show<EvaluateDialog>();
}

void EvaluateDialog::ShowStart() {
  // The init-capture copies the number before it is raised, so the first button keeps 1, the
  // second 2, and so on.
  for (int count = 1; const Part<UpdateStar>& button : star)
    button->onClick.Add([this, count = count++] { UpdateStars(count); });
  decline->onClick.Add([this] { Close(); });
  review->onClick.Add([this] { Review(); });
  UpdateStars(0);
}

void EvaluateDialog::UpdateStars(int count) {
  stars_ = count;
  for (int place = 0; const Part<Image>& icon : starIcon) {
    icon->grey = place >= count;
    // The count has already moved on when Pop reads it: the first star waits 0.04 s, the third
    // 0.12 s.
    if (place++ < count) Pop(*icon->object, place);
  }
  description->Set(LanguageHelper::Text(count == 0           ? "rate_ask"
                                        : count < kMostStars ? "guided_evaluation_can_improve"
                                                             : "guided_evaluation_thanks_we"));
}

void EvaluateDialog::Review() {
  const int stars = stars_;
  // Without stars the dialog stays open, so that the player can still choose.
  if (stars == 0) return Toast("guided_evaluation_number_stars");
  if (stars < kMostStars)
    FeedbackDialog::ShowDialog(ws::AppStar, stars);
  else
    GameManager::EvaluateModule().SendRateInfo(stars, ws::AppStar, "");
  Close();
}

void FeedbackDialog::ShowDialog(ws::RateType rateType, int stars) {
  UI::Show<FeedbackDialog>({rateType, stars});
}

void FeedbackDialog::ShowStart() {
  input->limit = kLongestFeedback;
  input->placeholder = LanguageHelper::Text("guided_evaluation_can_improve");
  cancel->onClick.Add([this] { Close(); });
  send->onClick.Add([this] { Send(); });
}

void FeedbackDialog::Send() {
  // Empty text sends nothing and leaves the dialog open.
  if (input->text.empty()) return Toast("guided_evaluation_can_improve");
  GameManager::EvaluateModule().SendRateInfo(dialogContext.stars, dialogContext.rateType, input->text);
  Close();
  UI::Show<ThankYouDialog>();
}

}  // namespace game
