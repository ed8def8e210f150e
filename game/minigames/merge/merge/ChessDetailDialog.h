// What there is to know of a piece of the merge garden.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Text.h"
#include "engine/ui/state/StateRoot.h"
#include "game/ui/Dialog.h"
#include "game/ui/bubbles/CommonBaseBubble.h"

namespace game {

// One of the family. Those that the player hasn't had yet, and no customer wants, are only hinted at.
class DetailItem : public View {
 public:
  Part<StateRoot> itemState;  // Normal, Select
  Part<Image> img_icon;
  Part<Text> txt_index, unknown;
  FIELDS(itemState, img_icon, txt_index, unknown)

  void Init(int chessId, int level, bool isSelected);
};

// A piece that makes the family, or that the producer makes: how often, and how often one a level higher
// does. A tap leads to it.
class DetailFromItem : public View {
 public:
  Part<Image> img_icon;
  Part<Button> button;
  Part<Text> txt_chance;
  FIELDS(img_icon, button, txt_chance)
};

struct ChessDetailCtx {
  int chessId = 0;
};

class ChessDetailDialog : public UI::DialogWith<ChessDetailCtx> {
 public:
  static void ShowDialog(int chessId) { UI::Show<ChessDetailDialog>({chessId}); }

  Part<Text> txt_titile, txt_from, txtSource;
  List<DetailItem> items;
  List<DetailFromItem> fromItems;
  FIELDS(txt_titile, txt_from, txtSource, items, fromItems)

  void ShowStart() override;

  // Of each family that makes the piece, the one with the lowest id.
  static std::vector<int> SourcesOf(int chessId);
};

// The player has got a producer for the first time. It lies beside the board, which goes on below the hand.
class NewChessUnlockDialog : public CommonBaseBubble {
 public:
  Part<Text> txt_itemName, txt_itemDesc;
  Part<Image> img_icon;
  FIELDS(txt_itemName, txt_itemDesc, img_icon)

  void SetBubbleData(int chessId);
};

}  // namespace game
