/*
 * Draws the merge board from the rules' model and turns taps and drags into calls on those rules.
 * OnShow has to run first: it sets the cell size and creates the tiles and cell views in the order
 * in which they are looked up later. A ChessView takes the finger and keeps the state of a drag,
 * while MergeBoardView asks the rules, refreshes the cells through SetShow and then starts the
 * animations. Flights and drags move the content, hints move breathHintRoot, and clicks, merges
 * and refusals move the icon, each with its own tween, so that one kind can run during another.
 */
#include "game/minigames/merge/merge/MergeBoardView.h"

#include <cmath>

#include "engine/ui/ViewBuilder.h"
#include "game/config/language/LanguageHelper.h"
#include "game/minigames/merge/framework/VibrationSystem.h"
#include "game/shell/GameManager.h"
#include "game/ui/audio/SoundModule.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

VIEW(ChessView, View)
VIEW(MergeBoardView, View)

namespace {

void Play(MergeAudioType sound) { GameManager::SoundModule().PlayMergeSound(sound); }

}  // namespace

// --- Places ---

void ChessViewPosTool::Init(int rows, int columns) {
  constexpr float kWidth = 1146, kUsed = 1056, kLargest = 180, kEdge = 40;
  // Six columns give 1056 / 6 = 176 units a cell; five would give 211.2 and are held at 180.
  chessSize_ = std::min(kUsed / float(columns), kLargest);
  panelSize_ = {kWidth, chessSize_ * float(rows)};
  // A narrower board is moved in by half of each column it lacks: five columns of 180 start at 90,
  // four at 180.
  leftEdge_ = columns >= 6 ? kEdge : chessSize_ * float(6 - columns) / 2;
}

// Rows count downwards while y grows upwards, hence the subtraction. With six rows and six columns
// the panel is 1146 by 1056, and the cell at row 0, column 0 has its middle at (-445, 440).
Vec2 ChessViewPosTool::GetChessPosByChessPos(ChessPos pos) const {
  return {leftEdge_ + chessSize_ * (float(pos.col) + 0.5f) - panelSize_.x / 2,
          panelSize_.y / 2 - chessSize_ * (float(pos.row) + 0.5f)};
}

// The inverse of GetChessPosByChessPos. It rounds before the cast, because a bare cast would pull
// -0.6 up to 0 and count a point beside the board as the first cell. The result is not clamped, so
// it has to pass IsOnBoard before it serves as an index.
ChessPos ChessViewPosTool::CalcChessPosByLocalPosition(Vec2 position) const {
  return {int(std::nearbyint((panelSize_.y / 2 - position.y) / chessSize_ - 0.5f)),
          int(std::nearbyint((position.x + panelSize_.x / 2 - leftEdge_) / chessSize_ - 0.5f))};
}

// --- A cell ---

std::string ChessView::GetChessIconByChessId(int chessId) {
  const ChessConf* piece = Run::Get<ConfDataManager>().FindChess(chessId);
  return piece ? "Assets/halcyraartresource/NewArtSprite/Merge/Sprites/MergeIcon/" + piece->icon : "";
}

// Everything is worked out afresh from the model, so it may be called at any time and as often as
// needed.
void ChessView::SetShow() {
  MergeGameModel& model = MergeRules().Model();
  ChessModel* piece = model.PieceAt(chessPos);
  const CoverType cover = model.Cover(chessPos);
  object->SetActive(piece || cover != CoverType::None);
  // A piece in hand or in flight keeps its place during a refresh; any other is put back into the
  // middle of its cell.
  if (!isDragging_ && !move_.Running()) Rest();
  constexpr const char* kCrates[] = {"closed_crate", "nailed_crate", "hamper"};
  box->object->SetActive(cover == CoverType::Box);
  // The crate depends on the place alone, so a box keeps its look through each refresh. Row 1,
  // column 2 gives 5 + 14 + 2 = 21, remainder 0, the first name; row 1, column 1 gives 13,
  // remainder 1, the second.
  box->sprite = kCrates[(chessPos.row * 5 + chessPos.col * 7 + chessPos.row * chessPos.col) % 3];
  bag->SetActive(cover == CoverType::PlasticBag);
  img_icon->object->SetActive(piece && cover != CoverType::Box);
  img_select->object->SetActive(piece && model.curSelectChess == chessPos);
  // Marks for producing and for orders are for uncovered pieces only. The later reads through the
  // pointer are guarded by this flag too, as it is false for an empty cell.
  const bool isOpen = piece && cover == CoverType::None;
  const bool isProducer = isOpen && piece->CheckIsProduceChess(),
             canProduce = isProducer && piece->CheckIsCanProduce();
  img_energy->object->SetActive(canProduce);
  energyCd->object->SetActive(isProducer && !canProduce);
  img_icon->color = isProducer && !canProduce ? Color{0.5f, 0.5f, 0.5f, 1} : Color{1, 1, 1, 1};
  img_check->object->SetActive(isOpen && MergeRules().CheckIsOrderNeed(piece->id));
  if (!piece) return;
  img_icon->sprite = GetChessIconByChessId(piece->id);
  txt_level->Set(std::to_string(piece->Level()));
  const auto& tables = Run::Get<ConfDataManager>();
  img_freed->sprite = GetChessIconByChessId(tables.GetNext(*piece->chessConf).id);
  boxMark->sprite = GetChessIconByChessId(tables.GetFirstOf(piece->chessConf->chessType));
}

void ChessView::Rest() {
  Box::Of(content.Get())->SetPosition(Vec2(0));
  content->SetLocalScale(1);
}

// The resting place can be read only after the old flight is killed and Rest has run; otherwise a
// half-finished flight would become the new goal. The start is a world position, but the returned
// goal is local, as the tweens expect. The cell becomes the last sibling so that its piece passes
// over the others.
Vec3 ChessView::StartFrom(Vec3 from) {
  move_.Kill();
  Rest();
  const Vec3 place = content->LocalPosition();
  object->SetAsLastSibling();
  content->SetPosition(from);
  return place;
}

void ChessView::SetDown(Vec3 from) {
  constexpr float kGlide = 0.12f, kTouch = 0.05f;
  const Vec3 place = StartFrom(from);
  Object* piece = content.Get();
  move_ = Tween::Chain(piece, {Tween::Move(piece, place, kGlide), Tween::Scale(piece, 0.92f, kTouch),
                               Tween::Scale(piece, 1, kTouch)});
}

// The piece grows from 0.4 to 1.25 on its way, then takes three steps of 0.12 s to settle. A
// flight of 0.5 s therefore keeps IsMoving true for about 0.86 s.
void ChessView::DoMove(Vec3 from, float seconds) {
  constexpr float kSettle = 0.12f;
  const Vec3 place = StartFrom(from);
  Object* piece = content.Get();
  piece->SetLocalScale(0.4f);
  move_ = Tween::Chain(piece,
                       {Tween::Together(piece, {Tween::Move(piece, place, seconds),
                                                Tween::Scale(piece, 1.25f, seconds, {.ease = Ease::Linear})}),
                        Tween::Scale(piece, 1, kSettle), Tween::Scale(piece, 1.15f, kSettle),
                        Tween::Scale(piece, 1, kSettle)});
}

// Each icon effect begins here. Killing a tween halfway can leave the icon shrunk or tilted, and
// the turns are relative, so they need an upright start.
Object* ChessView::IconAtRest() {
  click_.Kill();
  Object* icon = img_icon->object;
  icon->SetLocalScale(1);
  icon->SetLocalRotation(Quat(1, 0, 0, 0));
  return icon;
}

void ChessView::PlayClickEffect() {
  Object* icon = IconAtRest();
  click_ = Tween::Chain(icon, {Tween::Scale(icon, 0.8f, 0.15f), Tween::Pause(0.05f),
                               Tween::Scale(icon, 1, 0.15f, {.ease = Ease::InQuad})});
}

// Expects the cell to show the new piece already, which is why the old picture is passed in. The
// two halves are objects of their own that destroy themselves on arrival.
void ChessView::PlayMergeEffct(int level, const std::string& old, const std::vector<Vec3>& from,
                               std::function<void()> onMeet) {
  constexpr float kMeet = 0.12f, kSwell = 0.1f, kBounce = 0.55f, kSquashed = 0.6f;
  // Level 3 swells to 1.2 + 0.24 = 1.44 times its size.
  const float swollen = 1.2f + 0.08f * float(level);
  Object *icon = IconAtRest(), *root = breathHintRoot.Get();
  for (const Vec3 place : from) {
    Object* half = Box::Create("half", root, img_icon->GetBox().Size())->object;
    half->SetAsFirstSibling();  // below the marks
    half->Add<Image>()->sprite = old;
    half->SetPosition(place);
    Tween::Together(half,
                    {Tween::Move(half, Vec3(0), kMeet, {.ease = Ease::InQuad}),
                     Tween::Scale(half, kSquashed, kMeet, {.ease = Ease::InQuad})},
                    {.onComplete = [half] { half->Destroy(); }});
  }
  // The new piece stays invisible until the halves meet. It then appears at 0.6, the very scale at
  // which they vanish, so the exchange can't be seen.
  icon->SetLocalScale(0);
  const auto meet = [icon, onMeet = std::move(onMeet)] {
    icon->SetLocalScale(kSquashed);
    onMeet();
  };
  click_ = Tween::Chain(icon, {Tween::Pause(kMeet), Tween::Call(meet), Tween::Scale(icon, swollen, kSwell),
                               Tween::Scale(icon, 1, kBounce, {.ease = Ease::OutElastic})});
}

void ChessView::TellHowToFree() const {
  // The box comes first, so the second branch is left with the bags. That one relies on a piece
  // lying under the cover, since it reads its name and level without a null check.
  if (MergeRules().CheckHasBox(chessPos))
    EventTipMessageOnce::ShowTipMessage(LanguageHelper::Text("merge_tip_box"));
  else if (MergeRules().CheckHasUpCover(chessPos)) {
    const ChessModel& bound = *MergeRules().Model().PieceAt(chessPos);
    EventTipMessageOnce::ShowTipMessage(LanguageHelper::Format(
        "merge_tip_bound", LanguageHelper::Text(bound.chessConf->chessName), bound.Level()));
  }
}

// The turns of 14, -28, 28 and -14 degrees add up to zero, so the icon ends upright after 0.42 s.
void ChessView::PlayRefused() {
  constexpr float kDegrees = 14, kStep = 0.07f;
  const Vec3 ahead(0, 0, 1);
  Object* icon = IconAtRest();
  click_ = Tween::Chain(
      icon, {Tween::Turn(icon, kDegrees, ahead, kStep), Tween::Turn(icon, -2 * kDegrees, ahead, 2 * kStep),
             Tween::Turn(icon, 2 * kDegrees, ahead, 2 * kStep), Tween::Turn(icon, -kDegrees, ahead, kStep)});
}

void ChessView::ShowBreathAnim(const ChessView& other) {
  constexpr float kHalf = 0.35f, kWay = 5;
  // The old hint must stop first, as the place read below as the point of return would otherwise
  // be somewhere along its way.
  StopBreathAnim();
  const Vec3 way = other.object->LocalPosition() - object->LocalPosition();
  const float length = glm::length(way);
  Object* root = breathHintRoot.Get();
  // The direction is cut to 5 units whatever the distance. Two cells at the same spot have no
  // direction, and the check avoids a division by zero.
  const Vec3 rest = root->LocalPosition(), end = length < 1e-5f ? rest : rest + way / length * kWay;
  breath_ =
      Tween::Chain(root,
                   {Tween::Together(root, {Tween::Scale(root, 1.15f, kHalf, {.ease = Ease::OutBack}),
                                           Tween::Move(root, end, kHalf, {.ease = Ease::OutBack})}),
                    Tween::Pause(kHalf),
                    Tween::Together(root, {Tween::Scale(root, 1, kHalf), Tween::Move(root, rest, kHalf)})},
                   {.loops = Tween::kForever});
}

void ChessView::StopBreathAnim() {
  breath_.Kill();
  breathHintRoot->SetLocalScale(1);
  Box::Of(breathHintRoot.Get())->SetPosition(Vec2(0));
}

void ChessView::StartEnergyBreath() {
  StopEnergyBreath();
  Tween::Scale(img_energy->object, 1.3f, 0.5f,
               {.ease = Ease::InOutSine, .loops = Tween::kForever, .alternate = true});
}

void ChessView::StopEnergyBreath() {
  // StartEnergyBreath keeps no handle of its tween, so it is ended through the object it runs on.
  Tween::KillAll(img_energy->object);
  img_energy->object->SetLocalScale(1);
}

void ChessView::Rattle(bool on) {
  constexpr float kDegrees = 5, kStep = 0.09f;
  const Vec3 ahead(0, 0, 1);
  Object* crate = box->object;
  // Each call starts from an upright crate. One round turns 5, -10 and 5 degrees, which adds up to
  // zero, so the endless loop doesn't drift.
  rattle_.Kill();
  crate->SetLocalRotation(Quat(1, 0, 0, 0));
  if (on)
    rattle_ = Tween::Chain(
        crate,
        {Tween::Turn(crate, kDegrees, ahead, kStep), Tween::Turn(crate, -2 * kDegrees, ahead, 2 * kStep),
         Tween::Turn(crate, kDegrees, ahead, kStep)},
        {.loops = Tween::kForever});
}

void ChessView::OnPointerDown(const PointerEvent&) { Publish(MergeTouchEvent{true}); }
void ChessView::OnPointerUp(const PointerEvent&) { Publish(MergeTouchEvent{false}); }

void ChessView::OnPointerClick(const PointerEvent&) {
  // A box and a bag both give their tip, but only the box ends the click here: a piece in a bag
  // can still be selected.
  TellHowToFree();
  if (MergeRules().CheckHasBox(chessPos)) return;
  if (isDragging_ || !MergeRules().Model().PieceAt(chessPos)) return;
  Play(MergeAudioType::Select);
  object->GetInParent<MergeBoardView>()->OnChessClick(chessPos);
}

void ChessView::OnBeginDrag(const PointerEvent& event) {
  // A refused drag leaves isDragging_ false, and by that OnDrag and OnEndDrag know that there is
  // nothing in hand.
  if (!MergeRules().Model().PieceAt(chessPos) || MergeRules().CheckHasUpCover(chessPos)) return;
  isDragging_ = true;
  move_.Kill();
  Rest();
  object->SetAsLastSibling();
  object->GetInParent<MergeBoardView>()->ShowLikes(this);
  OnDrag(event);
}

void ChessView::OnDrag(const PointerEvent& event) {
  if (!isDragging_) return;
  Box::Of(content.Get())->MoveTo(event.position);
  object->GetInParent<MergeBoardView>()->ShowAim(this);
}

void ChessView::OnEndDrag(const PointerEvent& event) {
  // The flag is cleared before anything else, since OnPointerClick ignores clicks during a drag
  // and SetShow would leave the piece hanging where it was let go.
  if (std::exchange(isDragging_, false)) {
    object->GetInParent<MergeBoardView>()->ShowLikes(nullptr);
    const bool hasSlipped = Box::Of(object)->Contains(event.position);  // a quick finger that taps
    if (hasSlipped) {
      Rest();
      OnPointerClick(event);
    } else {
      object->GetInParent<MergeBoardView>()->OnChessDrop(*this);
    }
  }
  // Only now: the tutorial's hand moves between pieces that lie in their cells.
  Publish(MergeTouchEvent{false});
}

// --- The board ---

void MergeBoardView::OnShow() {
  MergeGameModel& model = MergeRules().Model();
  places_.Init(model.rowNum, model.colNum);
  Box::Of(object)->SetSize(places_.PanelSize());
  const Vec2 size(places_.ChessSize());
  // Tiles and views are added in the same order, so one index serves both lists.
  // GetChessViewByChessPos reckons with row * colNum + col and depends on that order.
  for (size_t i = 0; i < model.CellCount(); ++i) {
    const ChessPos pos = model.PosOf(i);
    Box* tile = Box::Create("tile", tiles.Get(), size);
    tile->SetPosition(places_.GetChessPosByChessPos(pos));
    grounds_.emplace_back(tile->object->Add<Image>());
    ChessView* view = Run::Get<Views>().Open<ChessView>(chessPanel.Get());
    view->chessPos = pos;
    Box::Of(view->object)->SetSize(size);
    Box::Of(view->object)->SetPosition(places_.GetChessPosByChessPos(pos));
    chessViews_.emplace_back(view);
  }
  RefreshChessView();
}

void MergeBoardView::RefreshChessView() {
  constexpr int kFew = 2;
  // With two empty cells or fewer, those that are left turn reddish as a warning; otherwise the
  // ground is a chequered pattern.
  const bool isNearlyFull = MergeRules().CountEmptySites() <= kFew;
  for (size_t i = 0; i < chessViews_.size(); ++i) {
    const ChessPos pos = chessViews_[i]->chessPos;
    chessViews_[i]->SetShow();
    grounds_[i]->color = isNearlyFull && !MergeRules().Model().PieceAt(pos) ? Color::Hex(0xF7B093)
                         : (pos.row + pos.col) % 2                          ? Color::Hex(0xF7D9B4)
                                                                            : Color::Hex(0xFFF5E0);
  }
}

void MergeBoardView::DropBoxes() {
  constexpr float kQuickest = 0.5f, kRow = 0.12f;
  // The new boxes have to be shown before they can fly. Each starts at the top cell of its column,
  // and lower rows take longer: 0.5 s for row 0, 0.86 s for row 3.
  RefreshChessView();
  for (const Ref<ChessView>& view : chessViews_) {
    if (!MergeRules().CheckHasBox(view->chessPos)) continue;
    const ChessPos top{0, view->chessPos.col};
    view->DoMove(GetChessViewByChessPos(top)->object->Position(),
                 kQuickest + kRow * float(view->chessPos.row));
  }
}

// Null for a place beside the board, which a drop can well produce.
ChessView* MergeBoardView::GetChessViewByChessPos(ChessPos pos) const {
  const MergeGameModel& model = MergeRules().Model();
  return model.IsOnBoard(pos) ? chessViews_[size_t(pos.row * model.colNum + pos.col)].Get() : nullptr;
}

void MergeBoardView::SelectChess(ChessPos pos) {
  // A new plot may just have laid a box there.
  MergeRules().Model().curSelectChess = MergeRules().CheckHasBox(pos) ? ChessPos{} : pos;
  // The whole board is refreshed, because the mark has to leave the old cell as well.
  RefreshChessView();
  Publish(RefreshRightPanelEvent{});
}

// The first tap selects and a second one on the same cell acts: a producer produces, a piece in a
// bag does nothing, and others just play the click effect.
void MergeBoardView::OnChessClick(ChessPos pos) {
  const ChessModel* piece = MergeRules().Model().PieceAt(pos);
  if (MergeRules().Model().curSelectChess != pos)
    SelectChess(pos);
  else if (MergeRules().CheckHasUpCover(pos))
    return;
  else if (piece && piece->CheckIsProduceChess())
    return Produce(pos);
  GetChessViewByChessPos(pos)->PlayClickEffect();
}

void MergeBoardView::Produce(ChessPos pos) {
  // The new piece flies out of its producer. Each reason for a failure has its own answer; lack of
  // energy is signalled to whoever listens instead of shown here.
  const ChessProduceResp resp = MergeRules().OnChessProduce(pos);
  if (resp.isSuccess) {
    Play(MergeAudioType::Produce);
    VibrationSystem::PlaySingleVibration(50, 20);
    return GetChessViewByChessPos(resp.targetPos)
        ->DoMove(GetChessViewByChessPos(pos)->object->Position(), 0.5f);
  }
  if (resp.failedType == ProduceFailedType::NoEnergy) onTired.Raise();
  if (resp.failedType == ProduceFailedType::NoEmptyPlace) Toast("merge_tip_no_place");
  if (resp.failedType == ProduceFailedType::CD) Toast("merge_tip_cd");
}

// The cell's place in the panel plus the content's offset within the cell. What counts is where
// the piece is drawn, not where the finger is.
ChessPos MergeBoardView::PosBelow(const ChessView& inHand) const {
  return places_.CalcChessPosByLocalPosition(Box::Of(inHand.object)->Position() +
                                             Box::Of(inHand.content.Get())->Position());
}

void MergeBoardView::ShowLikes(const ChessView* inHand) {
  for (const Ref<ChessView>& view : chessViews_) {
    view->StopBreathAnim();
    // False keeps the rules from showing a tip for each pair that is merely tried.
    if (inHand && inHand != view.Get() && MergeRules().CheckCanMerge(inHand->chessPos, view->chessPos, false))
      view->ShowBreathAnim(*inHand);
  }
}

void MergeBoardView::ShowAim(const ChessView* inHand) {
  const ChessPos aim = inHand ? PosBelow(*inHand) : ChessPos{};
  // This runs with each movement of the finger, and goes on only when another cell is aimed at.
  // Without that the crates would start their first turn over and over and hardly move.
  if (std::exchange(aim_, aim) == aim) return;
  const bool merges =
      inHand && aim != inHand->chessPos && MergeRules().CheckCanMerge(inHand->chessPos, aim, false);
  for (const Ref<ChessView>& view : chessViews_)
    view->Rattle(merges && ChessPos::StepDistance(view->chessPos, aim) == 1 &&
                 MergeRules().CheckHasBox(view->chessPos));
}

void MergeBoardView::OnChessDrop(ChessView& view) {
  ShowAim(nullptr);
  if (bin && Box::Of(bin.Get())->Contains(Box::Of(view.content.Get())->OnScreen().Center())) {
    SelectChess(view.chessPos);  // which shows the bin only for what can go
    if (bin->Active()) onBinned.Raise();
    // The piece needs no animation back: SelectChess has refreshed the board, and SetShow has laid
    // it to rest in its cell.
    return;
  }
  // The aimed cell, the old picture and both positions must be read before the move. The refresh
  // in SelectChess puts the content back and changes the picture.
  const ChessPos to = PosBelow(view);
  ChessView* target = GetChessViewByChessPos(to);
  const std::string old = view.img_icon->sprite;
  const Vec3 inHand = view.content->Position(), aim = target ? target->object->Position() : inHand;
  // The target is used without a null check after a success, so the rules must refuse a move to a
  // place beside the board.
  const auto [isSuccess, hasMerged] = MergeRules().OnChessMove(view.chessPos, to);
  if (isSuccess) {
    SelectChess(to);
    if (hasMerged) {
      // The piece at the target is now the merged one, so this is the new level. At level 3 the
      // sparkles measure 240 + 150 = 390 units.
      const int level = MergeRules().Model().PieceAt(to)->Level();
      target->PlayMergeEffct(level, old, {aim, inHand}, [this, to, level] {
        constexpr float kLeast = 240, kMore = 50;
        sparkles->GetBox().SetSize(Vec2(kLeast + kMore * float(level)));
        sparkles->GetBox().SetPosition(places_.GetChessPosByChessPos(to));
        sparkles->Burst();
      });
    } else {
      view.SetDown(aim);  // what lay there has changed places with it
      target->SetDown(inHand);
    }
    Play(MergeAudioType::Select);
    VibrationSystem::PlaySingleVibration(50, 30);
  } else {
    view.SetDown(inHand);  // back in its own cell
  }
  // Sent after a refused drop as well, so it doesn't prove that the board has changed.
  Publish(ChessChangeEvent{});
  // Letting go over its own cell is no mistake, so the piece glides back without shaking its head.
  if (isSuccess || to == view.chessPos) return;
  // The shake turns the icon while SetDown still moves the content, so both are seen together.
  view.PlayRefused();
  if (target) target->TellHowToFree();  // what shimmers through a bag may look like the piece in hand
}

void MergeBoardView::Update() {
  // A cooldown ends by time alone, without an event, so cells that show its mark are asked again
  // once a second. Unscaled time keeps this going when the game's time is slowed or stopped.
  const double now = Run::Get<Clock>().UnscaledTime();
  if (now < nextLook_) return;
  nextLook_ = now + 1;
  for (const Ref<ChessView>& view : chessViews_)
    if (view->energyCd->object->Active()) view->SetShow();
}

}  // namespace game
