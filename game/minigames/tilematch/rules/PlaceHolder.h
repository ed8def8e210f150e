// A stack of animal tiles, in a cell of the board: only the top piece can be taken.
#pragma once
#include <algorithm>
#include <array>
#include <utility>

#include "game/minigames/tilematch/rules/ChessMsg.h"

namespace game::AnimalMatch {

class ChessControl {
 public:
  ChessControl(int number, ChessData data) : number(number), chessData(std::move(data)) {}

  int number;  // no two pieces of a match have the same
  ChessData chessData;
  bool isNotHide = false;  // lit: it can be taken when it is on top
  bool isBoxActivating = false, isTWActive = false, isStarActive = false;
  bool highlighted = false;  // shown in its colours though it isn't lit: a lesson is about it
  // While the robotic arm is held out: it may be grabbed; or it is lit, but must wait.
  bool temporarilyLightUp = false, temporarilySetGray = false;

  bool Has(Element e) const { return std::ranges::find(chessData.element, e) != chessData.element.end(); }
  void Remove(Element e) { std::erase(chessData.element, e); }

  bool CanSelect() const { return chessData.id >= 0 || IsKey(); }
  bool IsNormal() const { return chessData.element.empty() && chessData.id >= 0; }
  bool IsNormalStar() const { return chessData.element == std::vector{Element::Star}; }
  bool IsStar() const { return Has(Element::Star); }
  bool IsBoxHiden() const { return Has(Element::Box); }
  bool IsTumbleWeed() const { return Has(Element::Tumbleweed); }
  bool IsPrison() const { return Has(Element::SandPrison); }
  bool IsFriend() const { return Has(Element::Friend); }
  bool IsKey() const { return chessData.id == ChessId::kKey; }
  bool IsRotateBoard() const { return chessData.id == ChessId::kRotateBoard; }
};

class PlaceHolder {
 public:
  std::vector<ChessControl> handleChessList;  // the bottom first
  SpeicalData speicalData;
  bool isStack = false;  // it began with more than one piece
  bool hidden = false;   // its row has left the board at the front

  // --- Of the elements on top ---
  int starBlood = 0;              // taps until its star leaves
  bool isFirstActiveStar = true;  // the star hasn't been shown yet
  bool isRotateBoardActive = false, isFirstActive = true;
  std::array<bool, 6> prisonWallOpen{};  // towards each neighbour

  ChessControl* GetTopChess() { return handleChessList.empty() ? nullptr : &handleChessList.back(); }
  const ChessControl* GetTopChess() const {
    return handleChessList.empty() ? nullptr : &handleChessList.back();
  }
  int GetListLength() const { return int(handleChessList.size()); }
  bool CheckIsEmpty() const { return handleChessList.empty(); }
  bool CheckIsStack() const { return handleChessList.size() > 1; }
  bool GetCanSelect() const { return !CheckIsEmpty() && GetTopChess()->CanSelect(); }
  // Nothing to take, now or later.
  bool CheckPlaceHolderIsEmpty() const { return CheckIsEmpty() || (!CheckIsStack() && !GetCanSelect()); }
  // It has lain there from the start, and frees nobody. Where a rotating board is done nothing is left.
  bool HasRock() const {
    return !CheckIsEmpty() && GetTopChess()->chessData.id == ChessId::kBlank && isFirstActive;
  }
  bool CheckPlaceHolderIsRotate() const {
    return !CheckIsStack() && !CheckIsEmpty() && GetTopChess()->IsRotateBoard();
  }
};

}  // namespace game::AnimalMatch
