// Who asks to join a group.
// Only developers see it, in the social page of ExampleController.h.
#pragma once
#include "engine/ui/ListView.h"
#include "engine/ui/Text.h"
#include "game/guild/page/FriendsPanel.h"
#include "game/ui/Dialog.h"

namespace game {

struct GroupApplicationDialogCtx {
  std::string GroupId;
};

class GroupApplicationDialog : public UI::DialogWith<GroupApplicationDialogCtx> {
 public:
  Part<Text> memberCountText;
  List<ApplicationFriendView> contentRect;
  Part<Object> emptyPanel;
  FIELDS(memberCountText, contentRect, emptyPanel)

  void ShowStart() override;

 private:
  void RefreshView();
};

}  // namespace game
