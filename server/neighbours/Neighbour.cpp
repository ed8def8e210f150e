/*
 * Holds the simulated players and the lines they speak, read from the content sheets into one Cast
 * for the run. FindNeighbour looks an id up there and then among the strangers. Say picks a line
 * and notes its place in LinesSaid, one list in the world for all listeners; TranslateLine finds a
 * line again by its text. Dice gives random numbers that can be repeated.
 */
#include "server/neighbours/Neighbour.h"

#include "engine/core/Run.h"
#include "server/Calendar.h"
#include "server/content/Content.h"
#include "server/neighbours/Strangers.h"

namespace server {
namespace {

// Below those of the accounts.
constexpr int kFirstId = 90'001, kLastId = 99'999;

struct Line {
  int neighbour = 0;
  Occasion occasion = Occasion::Chat;
  std::string en, zh;
  FIELDS(neighbour, occasion, en, zh)
};

// Places in the sheet, the newest last.
struct LinesSaid {
  std::vector<int> all;
  FIELDS(all)
};

// Read when somebody first asks for a neighbour.
struct Cast {
  // The words are added to a copy of the sheets, and before Read<Line>, which needs them to turn
  // the occasions into numbers.
  Cast() {
    Sheets sheets = Data().sheets;
    sheets.names.Add("greeting", int(Occasion::Greeting));
    sheets.names.Add("chat", int(Occasion::Chat));
    sheets.names.Add("thanks", int(Occasion::Thanks));
    neighbours = sheets.Read<Neighbour>("neighbours");
    lines = sheets.Read<Line>("neighbour_lines");
  }
  std::vector<Neighbour> neighbours;
  std::vector<Line> lines;
};

}  // namespace

int64_t Neighbour::LastSeen() const {
  // Seconds since they last came, also across midnight. With comes 79200 and stays 14400 it is
  // 10800 at 01:00, so they are there; at 05:00 it is 25200, and they were last seen 10800 seconds
  // ago.
  const int64_t sinceArrival = ((Now() - comes) % kDay + kDay) % kDay;
  return Now() - std::max<int64_t>(0, sinceArrival - stays);
}

std::string Neighbour::Say(Occasion occasion, Player& listener, engine::Random& dice) const {
  const std::vector<Line>& lines = engine::Run::Get<Cast>().lines;
  // Who has no line of their own speaks those under 0. Whoever has some needs one for each
  // occasion asked for, as the two aren't mixed.
  const int speaker = game::FindRow(lines, &Line::neighbour, id) ? id : 0;
  std::vector<int> fitting;
  for (size_t place = 0; place < lines.size(); ++place)
    if (lines[place].occasion == occasion && lines[place].neighbour == speaker) fitting.push_back(int(place));
  std::ranges::shuffle(fitting, dice);

  std::vector<int>& said = listener.realm.World().Edit<LinesSaid>().all;
  // Lines not yet said count as -1 and so come first, in shuffled order; after them the one said
  // longest ago.
  const int next = std::ranges::min(fitting, {}, [&](int place) {
    const auto last = std::ranges::find(said, place);
    return last == said.end() ? -1 : last - said.begin();
  });
  std::erase(said, next);
  said.push_back(next);
  const Line& line = lines[size_t(next)];
  return listener.signIn.Query("lg").starts_with("zh") ? line.zh : line.en;
}

const std::vector<Neighbour>& AllNeighbours() { return engine::Run::Get<Cast>().neighbours; }

const Neighbour* FindNeighbour(int id) {
  if (id < kFirstId || id > kLastId) return nullptr;
  const Neighbour* neighbour = game::FindRow(AllNeighbours(), &Neighbour::id, id);
  return neighbour ? neighbour : FindStranger(id);
}

const Neighbour& AnyNeighbour(engine::Random& dice) {
  return AllNeighbours()[size_t(dice.Range(0, int(AllNeighbours().size())))];
}

std::optional<std::string> TranslateLine(std::string_view text, std::string_view language) {
  for (const Line& line : engine::Run::Get<Cast>().lines)
    if (line.en == text || line.zh == text) return language.starts_with("zh") ? line.zh : line.en;
  return {};
}

engine::Random Dice(std::string_view purpose, int64_t who, int64_t round) {
  uint64_t seed = 0xcbf29ce484222325;  // FNV-1a, since std::hash differs between libraries
  // The spaces keep 1 and 23 apart from 12 and 3. Another text here would also make other
  // strangers.
  for (const unsigned char letter : fmt::format("{} {} {}", purpose, who, round))
    seed = (seed ^ letter) * 0x100000001b3;
  engine::Random dice;
  dice.seed(seed);
  return dice;
}

}  // namespace server
