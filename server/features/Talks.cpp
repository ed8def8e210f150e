// What workers and the fairy have to say. Each conversation is offered until its gift is taken, once. Of the
// workers, one at a time has something to say.
#include "engine/core/Random.h"
#include "game/protocol/ItemLists.h"
#include "game/rules/Beauty.h"
#include "game/rules/ItemIds.h"
#include "game/rules/MergeItem.h"
#include "server/Deeds.h"
#include "server/content/Content.h"
#include "server/features/Decorations.h"
#include "server/features/Features.h"
#include "server/features/Island.h"
#include "server/features/Items.h"
#include "server/features/Rewards.h"
#include "server/features/Workers.h"

namespace server {
namespace {

constexpr int kAnyWorker = 0, kFairy = 2, kFairyWhenAsked = 200;

struct TalkLine {
  static constexpr auto kSheet = "npc_talks";
  int talk = 0, speaker = kAnyWorker;
  int level = 0;   // of the worker; the fairy has one of her own
  int beauty = 0;  // of the island
  int line = 0;
  std::vector<int> next;
  bool choice = false;
  std::vector<ItemConf> reward;
  FIELDS(talk, speaker, level, beauty, line, next, choice, reward)
};

struct Talks {
  std::map<int, std::vector<int>> finished;  // by speaker
  int worker = 0;                            // whose turn it is, or was last
  int beauty = 0;                            // the most that the fairy has come for
  FIELDS(finished, worker, beauty)
};

int LevelFor(const TalkLine& line) { return line.speaker == kFairy ? game::kFairyComes : line.level; }

// What ends the conversation; empty until its last line.
std::vector<ItemConf> RewardOf(const TalkLine& line) {
  return line.beauty > 0 && line.next.empty() ? game::BeautyGift(line.beauty) : line.reward;
}

// The lines of all conversations that are due and not finished.
std::vector<const TalkLine*> Due(Player& player, int speaker) {
  const auto& hired = player.Get<Workers>().hired;
  const auto& finished = player.Get<Talks>().finished;
  const bool isWorker = hired.contains(speaker);
  const int level = isWorker ? hired.at(speaker).level : CountItem(player, game::kLevelKey);
  const int beauty = std::max(BeautyOf(player), player.Get<Talks>().beauty);
  std::vector<const TalkLine*> lines;
  for (const TalkLine& line : Rows<TalkLine>()) {
    const bool isTheirs =
        isWorker ? line.speaker == kAnyWorker : line.speaker == speaker && speaker != kAnyWorker;
    const bool isOver = finished.contains(speaker) && std::ranges::count(finished.at(speaker), line.talk) > 0;
    if (isTheirs && !isOver && LevelFor(line) <= level && line.beauty <= beauty) lines.push_back(&line);
  }
  return lines;
}

// What that line brings. Conversations with the same words are heard as one: so the fairy gives all that she
// has come for on one visit.
std::vector<ItemConf> GiftsOf(const std::vector<const TalkLine*>& due, int line) {
  std::vector<ItemConf> gifts;
  for (const TalkLine* same : due)
    if (same->line == line) std::ranges::copy(RewardOf(*same), std::back_inserter(gifts));
  return game::MergeItem(gifts);
}

// Some lines are in everybody's own words.
std::string TextOf(int line, int speaker) {
  const std::string shared = fmt::format("npc_talk_{}", line), own = fmt::format("{}_{}", shared, speaker);
  return std::ranges::count(Data().texts, own, &Text::key) > 0 ? own : shared;
}

// How beautiful the island is, and the grade that the fairy gives for that.
void AddRating(Player& player, ws::NpcDialogData& line) {
  const int beauty = BeautyOf(player);
  line.add_params(std::to_string(beauty));
  line.add_params(std::to_string(game::BeautyGrade(beauty)));
}

// `evenNone`: the game keeps what the fairy was to say, and has to hear when that is over.
void OfferTalk(Player& player, int speaker, bool evenNone = false) {
  ws::PushNpcDialogData talk({.npcid = speaker});
  const std::vector<const TalkLine*> due = Due(player, speaker);
  for (const TalkLine* line : due) {
    if (line->talk != due.front()->talk) break;  // one after the other
    ws::NpcDialogData& said = *talk.add_npcdialoglist();
    said.set_conversationid(line->line);
    said.mutable_nextid()->Add(line->next.begin(), line->next.end());
    said.set_type(line->choice);
    said.set_key(TextOf(line->line, speaker));
    if (speaker == kFairy) AddRating(player, said);
    game::WriteItems(WorthFor(player, GiftsOf(due, line->line)), *said.mutable_rewardlist());
  }
  if (evenNone || !talk.npcdialoglist().empty()) player.Push("game.npc.dialog", talk);
}

// Who has begun goes on; then comes the next one who has something to say.
void OfferWorkersTalk(Player& player) {
  const int last = player.Get<Talks>().worker;
  std::vector<int> workers;
  for (const auto& [npcId, worker] : player.Get<Workers>().hired) workers.push_back(npcId);
  std::ranges::rotate(workers, std::ranges::lower_bound(workers, last));
  const auto next = std::ranges::find_if(workers, [&](int npcId) { return !Due(player, npcId).empty(); });
  if (next == workers.end()) return;
  if (*next != last) player.Edit<Talks>().worker = *next;
  OfferTalk(player, *next);
}

void OfferAll(Player& player) {
  OfferWorkersTalk(player);
  OfferTalk(player, kFairy, true);
}

void TakeGift(Player& player, const ws::NpcGetDialogRwdReq& request) {
  const std::vector<const TalkLine*> due = Due(player, request.npcid());
  const std::vector<ItemConf> gifts = GiftsOf(due, request.conversationid());
  const auto last = std::ranges::find(due, request.conversationid(), &TalkLine::line);
  if (gifts.empty() || (*last)->talk != due.front()->talk)
    throw Refusal{game::NetWorkErrorCode::StateError, "there is no gift for that"};
  for (const TalkLine* line : due)
    if (line->line == request.conversationid())
      player.Edit<Talks>().finished[request.npcid()].push_back(line->talk);
  GiveRewards(player, WorthFor(player, gifts));
  Did(player, {Verb::Talked, request.npcid()});
  player.Get<Workers>().hired.contains(request.npcid()) ? OfferWorkersTalk(player)
                                                        : OfferTalk(player, request.npcid());
}

void Trigger(Player& player, const ws::NpcTriggerDialogReq& request) {
  if (request.npcid() != kFairyWhenAsked) throw Refusal{game::NetWorkErrorCode::ParamError, "nobody answers"};
  OfferTalk(player, kFairyWhenAsked);
}

void Remark(Player&, const ws::GetNpcTipsReq& request, ws::GetNpcTipsResp& reply) {
  std::vector<const Text*> remarks;
  for (const Text& text : Data().texts)
    if (text.key.starts_with("npc_remark_")) remarks.push_back(&text);
  if (remarks.empty()) return;
  const Text& remark = *remarks[size_t(engine::Run::Get<engine::Random>().Range(0, int(remarks.size())))];
  reply.set_tips(request.language().starts_with("zh") ? remark.zh : remark.en);
  reply.set_npcid(request.lastevent().npcid());
}

void OfferNewTalks(Player& player, DeedList deeds) {
  const auto has = [deeds](Verb verb, int what = 0) { return CountDeeds(deeds, {verb, what}) > 0; };
  if (has(Verb::Hired) || has(Verb::Trained)) OfferWorkersTalk(player);
  if (!has(Verb::Placed) && !has(Verb::Removed) && !has(Verb::Earned, game::kLevelKey)) return;
  // What she has come for is given, also to who has sold something meanwhile.
  if (const int beauty = BeautyOf(player); beauty > player.Get<Talks>().beauty)
    player.Edit<Talks>().beauty = beauty;
  OfferTalk(player, kFairy);
}

}  // namespace

FEATURE(Talks) {
  Rows<TalkLine>();
  game.Answer("npc.dialog.reward", TakeGift);
  game.Answer("npc.trigger.dialog", Trigger);
  game.Answer("rpc.npc.tips", Remark);
  on.State(OfferAll);
  on.Deeds(OfferNewTalks);
}

}  // namespace server
