/*
 * Runs the main screen of the merge game: it joins the board, orders, goals, presents, garden and
 * tutorial, which hardly know each other. ShowStart() subscribes to the rules and events before it
 * fills the panels; from then on a change of the pieces arrives in OnChessChange(), which
 * refreshes the parts that depend on them. Update() handles what depends on time: sending the
 * state, hints after a quiet while, and the countdown of the chosen piece. Dismiss() leaves
 * through the clouds, and CloseStart() does the last sending and reporting.
 */
#include "game/minigames/merge/merge/MergeMainGameDialog.h"

#include "engine/platform/Input.h"
#include "game/config/language/LanguageHelper.h"
#include "game/items/CloverChestAnimDialog.h"
#include "game/items/ExtensionPopupDialog.h"
#include "game/minigames/hub/CollectModule.h"
#include "game/minigames/merge/framework/GameObjectUtil.h"
#include "game/minigames/merge/merge/ChessDetailDialog.h"
#include "game/minigames/merge/merge/EnergySystem.h"
#include "game/minigames/merge/merge/GuideManager.h"
#include "game/minigames/merge/merge/ResolutionFinder.h"
#include "game/scene/GamePlayScenes.h"
#include "game/scene/hud/TheUI.h"
#include "game/shell/FirebaseAnalyticsUtil.h"
#include "game/shell/GameManager.h"
#include "game/ui/UIModule.h"
#include "game/ui/audio/SoundModule.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

VIEW(MergeTopPanel, View)
VIEW(MergeMainGameDialog, UI::Dialog)

// --- Energy ---

std::string MergeTopPanel::GetTimeString(int seconds) {
  // Minutes are not split into hours: 95 gives 01:35, and 3725 gives 62:05.
  return fmt::format("{:02}:{:02}", seconds / 60, seconds % 60);
}

void MergeTopPanel::Awake() {
  btn_energy->onClick.Add([] {
    EventTipMessageOnce::ShowTipMessage(
        EnergySystem::IsFullEnergy()
            ? LanguageHelper::Text("merge_energy_use")
            : LanguageHelper::Format("merge_energy_back",
                                     DateUtil::ToLocalHHmmFormat(EnergySystem::GetFullTime())));
  });
}

void MergeTopPanel::Update() {
  const int held = EnergySystem::GetCurrentEnergy(), most = MergeRules().Model().conf->maxEnergy;
  // While an order is still paying, a rise is held back until the dialog sets mayRise again. A
  // fall is shown at once, since the player has just spent it.
  if (held > energy_ && !mayRise) return;
  const int before = std::exchange(energy_, held);
  // Only a jump of more than one point is cheered, not the single points that come back with time.
  if (shown_ >= 0 && held > before + 1) Tween::PunchScale(energySlider->object, Vec3(0.2f, 0.2f, 0), 0.6f, 3);
  // Energy and countdown are packed into one number to compare: 12 points and 95 seconds give
  // 1,200,095. This holds as long as the countdown stays below 100,000.
  const int left = EnergySystem::GetCurrentCountDown(), now = held * 100'000 + left;
  // Texts and slider are touched only when one of the two numbers has changed, not in each frame.
  if (std::exchange(shown_, now) == now) return;
  energySlider->max = float(most);
  energySlider->value = float(held);
  energySlider->text = fmt::format("{}/{}", held, most);
  txt_energyCountDown->Set(held >= most ? LanguageHelper::Text("merge_energy_full")
                                        : Phrase(GetTimeString(left)));
}

// --- The game ---

void MergeMainGameDialog::ShowStart() {
  const auto& hub = GameManager::CollectModule();
  subscriptions_ += Run::Get<TheUI>().CameraMovePlayerUIAmin();
  subscriptions_ += Run::Get<GamePlayScenes>().windows.Take();
  subscriptions_ += MergeRules().onTip.Subscribe(
      [](std::string_view key) { EventTipMessageOnce::ShowTipMessage(LanguageHelper::Text(key)); });
  subscriptions_ += MergeRules().onNewSource.Subscribe(
      [this](int source) { CommonBaseBubble::Open<NewChessUnlockDialog>(*detailState->object, source); });
  subscriptions_ += MergeRules().onLastBox.Subscribe(
      [this] { garden->Celebrate(LanguageHelper::Format("merge_plot_done", MergeGoalView::NextPlot())); });
  subscriptions_ += MergeRules().onNewPlot.Subscribe([this] { ShowNewPlot(); });
  Listen<ChessChangeEvent>([this] { OnChessChange(); });
  Listen<RefreshRightPanelEvent>([this] { RefreshRightPanel(); });
  Listen<PlayGuideEvent>([this] { Forget(PlayGuide(lesson_.Token())); });
  // PlayGuide() may still be waiting for a quiet board. Its token is stopped before hiding, so
  // that it does not bring the guide back afterwards.
  Listen<CloseGuideEvent>([this] {
    lesson_.Stop();
    guide->Hide();
  });
  Listen<MergeTouchEvent>([this](const MergeTouchEvent& event) {
    // A touch ends the hint, and letting go starts the wait from the beginning.
    event.isDown ? StopBreathHint() : RestartShowBreathHint();
    if (MergeGuide().IsInGuide()) guide->ShowHand(!event.isDown);
  });
  Listen<MergeScoreChangeEvent>([this] {
    // While an order pays, the points are still on their way, so the new score is not shown from
    // here.
    if (orderItem->IsPaying()) return;
    rewardPanel->SetScore(GameManager::CollectModule().mergeScore);
    RefreshGarden();
  });
  Listen<RefreshGamePlayData>([this] {
    rewardPanel->SetChests(GameManager::CollectModule().GetSortedChestList(GameModuleId::Merge));
    RefreshGarden();
  });
  btn_garden->onClick.Add([this] { wholeGarden->Open(); });
  btn_giftBox->isHarmless = true;
  btn_giftBox->onClick.Add([this] { OnGiftBoxClick(); });
  btn_detail->onClick.Add([] {
    if (const ChessModel* piece = MergeRules().Model().PieceAt(MergeRules().Model().curSelectChess))
      ChessDetailDialog::ShowDialog(piece->id);
  });
  btn_sell->onClick.Add([this] { AskToRemove(); });
  boardViewController->bin = btn_sell->object;
  // Dropping a piece on the button asks the same question as tapping it.
  subscriptions_ += boardViewController->onBinned.Subscribe([this] { AskToRemove(); });
  subscriptions_ += boardViewController->onTired.Subscribe([this] { SuggestBreak(); });

  // The flag survives from an earlier leaving; still set, it would make Dismiss() return without
  // doing anything.
  isLeaving_ = false;
  boardViewController->OnShow();
  orderItem->scoreTarget = rewardPanel->btn_curChest->object;
  orderItem->giftTarget = btn_giftBox->object;
  orderItem->energyTarget = topPanel->object;
  orderItem->Init(MergeRules().Model().orderModel);
  // The season's end closes the game, as any other way out does.
  rewardPanel->InitShow(hub.GetSortedChestList(GameModuleId::Merge), hub.mergeScore, [this] { Dismiss(); });
  guide->object->SetActive(false);  // not fading: the veil is to come only once
  goalView->Refresh();
  RefreshGarden();
  RefreshGiftPanel();
  RefreshRightPanel();
  MergeGuide().Init();
  // By now the subscription to onNewPlot exists and the panels are filled, so a plot that opens
  // here is announced on a finished screen.
  MergeRules().OpenNextPlot();
  // This asks whether the tutorial is running, so it has to follow MergeGuide().Init().
  RestartShowBreathHint();
  Run::Get<TheUI>().GetCloudUI().CloudOut();
}

// Nothing comes back for it.
void MergeMainGameDialog::AskToRemove() {
  const ChessPos pos = MergeRules().Model().curSelectChess;
  const ChessModel* piece = MergeRules().Model().PieceAt(pos);
  if (!piece) return;
  ExtensionPopupDialog::ShowDialog(
      LanguageHelper::Format("merge_sell_question", LanguageHelper::Text(piece->chessConf->chessName)),
      piece->id,
      [self = Ref(this), pos](int id, bool agreed) {
        // The board may change while the question is open. The piece is therefore looked up again,
        // and goes only if the dialog still exists and the same kind lies at that place.
        const ChessModel* now = agreed && self ? MergeRules().Model().PieceAt(pos) : nullptr;
        if (now && now->id == id) MergeRules().SellChess(pos);
      },
      LanguageHelper::Text("merge_sell"));
}

void MergeMainGameDialog::SuggestBreak() {
  const auto& line = MergeRules().Model().line;
  const bool hasWish =
      std::ranges::any_of(line, [](int order) { return MergeRules().CheckCanClaim(OrderModel(order)); });
  // The first thing left to do wins: an order that can be handed in, a chest that is ready, a
  // present for which there is room, then a pair to merge. A present on a full board is passed
  // over, as it could not be placed.
  const char* left = hasWish                                                           ? "merge_left_wish"
                     : GameManager::CollectModule().HasChestReady(GameModuleId::Merge) ? "merge_left_chest"
                     : MergeRules().HasGift() && MergeRules().HasEmptySite()           ? "merge_left_present"
                     : !ResolutionFinder::GetBetterMergeAns().empty()                  ? "merge_left_pair"
                                                                                       : nullptr;
  const Phrase news =
      LanguageHelper::Format("merge_tip_no_energy", DateUtil::ToLocalHHmmFormat(EnergySystem::GetFullTime()));
  if (left) return EventTipMessageOnce::ShowTipMessage(news + " " + LanguageHelper::Text(left));
  // Only when nothing is left without energy is the player asked whether to leave, together with
  // the next goal as a reason to return.
  ExtensionPopupDialog::ShowDialog(
      news + " " + MergeGoalView::Next() + " " + LanguageHelper::Text("merge_leave"), 0,
      [self = Ref(this)](int, bool agreed) {
        if (agreed && self) self->Dismiss();
      },
      LanguageHelper::Text("merge_break"));
}

void MergeMainGameDialog::Refresh() {
  // This only sets a time; Update() does the sending. Zero means that nothing is planned, so
  // several calls before that time lead to one sending. It is due at once, unless nextTelling_
  // demands a longer wait.
  if (tellAt_ == 0) tellAt_ = std::max(Run::Get<Clock>().RealTime(), nextTelling_);
}

// A server that refuses that, too, is told again, but ever more seldom.
void MergeMainGameDialog::TellAnew() {
  // Cleared before the sending, so that a refusal which calls Refresh() in the meantime can plan
  // the next try. With a pause_ of 5, the least distances between tries would be 5, 10, 20 and so
  // on.
  tellAt_ = 0;
  nextTelling_ = Run::Get<Clock>().RealTime() + pause_;
  pause_ *= 2;
  if (GameManager::CollectModule().mergeGameModel) GameManager::CollectModule().SendAll();
}

void MergeMainGameDialog::OnChessChange() {
  // Reports that something on the board has changed, without naming a particular deed.
  MergeGuide().OnDeed(MergeGuideType::None);
  boardViewController->RefreshChessView();
  orderItem->Refresh();
  goalView->Refresh();
  RefreshGiftPanel();
  RefreshRightPanel();
  RestartShowBreathHint();
}

void MergeMainGameDialog::RefreshRightPanel() {
  MergeGameModel& model = MergeRules().Model();
  ChessModel* piece = model.PieceAt(model.curSelectChess);
  const bool isBound = piece && MergeRules().CheckHasUpCover(piece->chessPos);
  detailState->SetCurrentState(piece ? "Normal" : "Empty");
  // The hint serves two cases, and being bound goes before being a producer when the text is
  // chosen.
  txtHint->object->SetActive(isBound || (piece && piece->CheckIsProduceChess()));
  txtHint->Set(LanguageHelper::Text(isBound ? "merge_bound" : "merge_makes"));
  std::vector<std::string> pictures;
  // What the piece makes comes first, then the customers who want it. Pictures beyond the number
  // of slots are left out, and spare slots are hidden.
  if (piece) {
    for (const int product : piece->chessConf->productId)
      pictures.push_back(ChessView::GetChessIconByChessId(product));
    for (const int order : model.line)
      if (OrderModel(order).Wants(piece->id)) pictures.push_back(MergeOrderView::CustomerOf(order));
  }
  for (size_t i = 0; i < makes.size(); ++i) {
    makes[i]->object->SetActive(i < pictures.size());
    if (i < pictures.size()) makes[i]->sprite = pictures[i];
  }
  // No countdown equals -1, so the next Update() writes it anew even if the newly chosen piece has
  // as many seconds left as the last.
  shownCountDown_ = -1;
  if (!piece) {
    // The chosen piece may have been merged or sold. The choice is dropped, so that a piece which
    // arrives at that place later is not taken as chosen.
    model.curSelectChess = {};
    txt_desc->Set(LanguageHelper::Text("merge_tip_select_chess"));
    return;
  }
  const ChessConf& conf = *piece->chessConf;
  img_icon->sprite = ChessView::GetChessIconByChessId(piece->id);
  txt_name->Set(LanguageHelper::Text(conf.chessName));
  // The note that it is wanted soon appears only if the rules name this very entry of the table as
  // the surplus of its family; the addresses are compared, and producers are left out.
  txt_desc->Set(LanguageHelper::Text(conf.chessTypeName) + ". (" +
                LanguageHelper::Format("merge_level_key", conf.chessLevel) + ")" +
                (!piece->CheckIsProduceChess() && MergeRules().GetSurplus(conf.chessType) == &conf
                     ? Phrase("\n") + LanguageHelper::Text("merge_wanted_soon")
                     : Phrase()));
  // Bound pieces and producers offer no button for selling.
  btn_sell->object->SetActive(!isBound && !piece->CheckIsProduceChess());
}

void MergeMainGameDialog::Update() {
  const bool hasPrizes = GameManager::UIModule().FindDialog<CloverChestAnimDialog>() != nullptr;
  topPanel->mayRise = !orderItem->IsPaying();
  // True once, in the frame after the window of prizes has gone. What RefreshGarden() held back
  // because of that window is then made up for.
  if (std::exchange(hadPrizes_, hasPrizes) && !hasPrizes) RefreshGarden();
  // Sending goes by real time, the hint by the clock's other time; for both, 0 means that nothing
  // is planned.
  if (tellAt_ > 0 && Run::Get<Clock>().RealTime() >= tellAt_) TellAnew();
  if (hintTime_ > 0 && Run::Get<Clock>().Time() >= hintTime_) ShowBreathHint();
  MergeGameModel& model = MergeRules().Model();
  ChessModel* piece = model.PieceAt(model.curSelectChess);
  // Whatever is no producer counts as 0, which hides the countdown below.
  const int left = piece && piece->CheckIsProduceChess() ? piece->RemainedCoolDownTime() : 0;
  if (std::exchange(shownCountDown_, left) == left) return;
  txtCountDown->object->SetActive(left > 0);
  txtCountDown->Set(MergeTopPanel::GetTimeString(left));
}

void MergeMainGameDialog::ShowNewPlot() {
  boardViewController->DropBoxes();
  garden->Celebrate(
      LanguageHelper::Format("merge_plot_new", MergeGoalView::NameOf(*MergeRules().Model().conf)));
}

// While the prizes are open, wholeGarden is not told of the new chests and keeps its old count.
// That is why the later call from Update() still finds more than before and opens it.
void MergeMainGameDialog::RefreshGarden() {
  const auto& hub = GameManager::CollectModule();
  garden->Show(hub.mergeChestList, hub.mergeScore);
  // Else the window of the prizes would hide what is new.
  if (!GameManager::UIModule().FindDialog<CloverChestAnimDialog>())
    wholeGarden->Show(hub.mergeChestList, hub.mergeScore);
}

// --- Presents ---

void MergeMainGameDialog::RefreshGiftPanel() {
  btn_giftBox->object->SetActive(MergeRules().HasGift());
  img_giftBox->sprite = ChessView::GetChessIconByChessId(MergeRules().GetFirstGiftId());
}

void MergeMainGameDialog::OnGiftBoxClick() {
  if (MergeRules().HasGift()) {
    GameManager::SoundModule().PlayMergeSound(MergeAudioType::Produce);
    const ChessPos target = MergeRules().OnGiftBoxClick();
    // The rules choose the place first, and the view is then looked up there and moved in from the
    // box. If there is no view at that place, the present has found no room.
    if (ChessView* view = boardViewController->GetChessViewByChessPos(target))
      view->DoMove(GameObjectUtil::MiddleOf(*btn_giftBox->object), 0.8f);
    else
      Toast("merge_tip_no_place");
  } else {
    Toast("merge_gift_empty");
  }
}

void MergeMainGameDialog::StartGiftBreath() {
  // Ends a loop that may already run and sets the scale back to 1; otherwise two loops would pull
  // at the same picture, and the swing would start from a chance size.
  StopGiftBreath();
  Tween::Scale(img_giftBox->object, 1.2f, 0.5f,
               {.ease = Ease::InOutSine, .loops = Tween::kForever, .alternate = true});
}

void MergeMainGameDialog::StopGiftBreath() {
  Tween::KillAll(img_giftBox->object);
  img_giftBox->object->SetLocalScale(1);
}

// --- The tutorial ---

bool MergeMainGameDialog::HasAllLanded() const {
  return !orderItem->IsThanking() && !boardViewController->IsAnyMoving();
}

Task<> MergeMainGameDialog::PlayGuide(std::stop_token stop) {
  // Waits for one frame at least, and then until no finger is down and nothing moves. The views
  // are looked up only afterwards, when they are at rest in their final places.
  do co_await NextFrame(stop);
  while (Run::Get<Input>().IsTouched() || !HasAllLanded());
  const GuideModel& step = MergeGuide().Current();
  const auto cell = [this](ChessPos pos) -> Object* {
    // Without a piece there the result is null. For the second place that means a step without
    // dragging: the hand only points.
    ChessView* view = boardViewController->GetChessViewByChessPos(pos);
    return view ? view->object : nullptr;
  };
  // A second tap on a chosen producer makes something.
  if (step.guideType == MergeGuideType::ClickChess) boardViewController->SelectChess(step.pos1);
  const bool isOrder = step.guideType == MergeGuideType::ClaimOrder,
             isGift = step.guideType == MergeGuideType::ClickBox;
  Object* target = isOrder ? orderItem->handIn.Get() : isGift ? btn_giftBox->object : cell(step.pos1);
  guide->ShowGuide(step, target, cell(step.pos2));
}

// --- Hints ---

void MergeMainGameDialog::StopBreathHint() {
  hintTime_ = 0;
  // A view may have gone with its piece since the hint began, so each one is tested first.
  for (const Ref<ChessView>& view : breathChessViews_)
    if (view) view->StopBreathAnim();
  breathChessViews_.clear();
}

void MergeMainGameDialog::RestartShowBreathHint() {
  StopBreathHint();
  // During the tutorial hintTime_ stays 0, so no hint competes with the guide's hand.
  if (!MergeGuide().IsInGuide()) hintTime_ = Run::Get<Clock>().Time() + kTipCountDownS;
}

void MergeMainGameDialog::ShowBreathHint() {
  // Each wait gives one hint; the next needs a restart.
  hintTime_ = 0;
  for (const ChessPos pos : ResolutionFinder::GetBetterMergeAns())
    breathChessViews_.emplace_back(boardViewController->GetChessViewByChessPos(pos));
  // Without a pair to merge there is nothing to show. Otherwise each view gets the other as its
  // partner.
  if (breathChessViews_.size() != 2) return;
  breathChessViews_[0]->ShowBreathAnim(*breathChessViews_[1]);
  breathChessViews_[1]->ShowBreathAnim(*breathChessViews_[0]);
}

// --- Leaving ---

void MergeMainGameDialog::Dismiss() {
  // Closing takes a while behind the clouds; a second tap or the season's end must not start it
  // again.
  if (std::exchange(isLeaving_, true)) return;
  RunExitAction();
  // The dialog may be gone before the clouds have closed, so it is held by a Ref and tested.
  Forget(Run::Get<TheUI>().GetCloudUI().Pass([dialog = Ref(this)] {
    if (dialog) dialog->Close();
  }));
}

void MergeMainGameDialog::RunExitAction() {
  // Both Dismiss() and CloseStart() come here. The action is taken out before it runs, so it
  // happens once, whichever is first, even if it leads back here itself.
  if (const auto action = std::exchange(dialogContext.exitAction, {})) action();
}

void MergeMainGameDialog::CloseStart() {
  MergeGuide().End();
  // There will be no later Update() to send what is planned, so it goes out now without waiting
  // for its time.
  if (tellAt_ > 0) TellAnew();
  RunExitAction();
  // Tells listeners to read the hub's data again, so that they show the final score even though
  // the flight is cut short.
  Publish(RefreshGamePlayData{});  // an order's points may still be flying
  FirebaseAnalyticsUtil::LogMergeCloseEvent(MergeRules().Model().energyNum,
                                            MergeRules().GetCollectSetString(),
                                            std::to_string(MergeRules().Model().orderIndex));
}

}  // namespace game
