#include "game/scene/bubbles/FeatureBubbles.h"

#include "game/social/profile/UserHomeDialog.h"

namespace game {

VIEW(BubbleAchievement, View)
VIEW(BubbleGameroom, View)
VIEW(BubbleCareerMasterUpgrade, View)
VIEW(BubbleGuildLeagueTip, View)

void BubbleAchievement::Begin() {
  onClickBtn->onClick.Add([this] {
    OnClickBubbleFirebaseEvent();
    UserHomeDialog::ShowDialog(UserHomeDialogOpenPage::achievement);
  });
}

}  // namespace game
