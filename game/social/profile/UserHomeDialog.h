// The player's own page: who they are, and what they have achieved.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/state/StateRoot.h"
#include "game/events/AchievementItem.h"
#include "game/events/achievements/ExperienceItem.h"
#include "game/social/profile/ProfileCard.h"
#include "game/ui/Dialog.h"
#include "game/ui/reddot/RedPointUI.h"

namespace game {

enum class UserHomeDialogOpenPage { userInfo, achievement };

struct UserHomeDialogContext {
  UserHomeDialogOpenPage openPage = UserHomeDialogOpenPage::userInfo;
  int achievementId = 0;  // the medal to scroll to
};

class UserHomeDialog : public UI::DialogWith<UserHomeDialogContext> {
 public:
  static void ShowDialog(UserHomeDialogOpenPage openPage, int achievementId = 0) {
    UI::Show<UserHomeDialog>({openPage, achievementId});
  }

  // What there is to collect, for the badges on the way to it.
  static Waiting Rewards();

  Part<StateRoot> page;  // a UserHomeDialogOpenPage, or Experience
  std::array<Part<Toggle>, 2> tab;
  Part<RedPointUI> achievementPoint;
  Part<ProfileCard> card;
  Part<Button> avatarBtn, nameBtn;
  Part<Text> totalProgress;
  Part<Object> noAchievements;
  List<AchievementItem> achievementItems;
  List<ExperienceItem> experienceItems;
  FIELDS(page, tab, achievementPoint, card, avatarBtn, nameBtn, totalProgress, noAchievements,
         achievementItems, experienceItems)

  void ShowStart() override;
  // The rewards of all achievements that wait.
  void Claim(const Button& pressed);
  // Shows the counters of the player's life in place of the page.
  void RefreshExperiencePanelInfo();

 private:
  void ShowPage(UserHomeDialogOpenPage chosen);
  void ShowUserInfo();
  void ShowAchievements(bool scroll);
  // Rewards that wait call for the player, where the whole row can be seen.
  void RefreshFlashes();
};

}  // namespace game
