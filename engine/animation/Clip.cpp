/*
 * Reads clips from text and tells their values at any time. ParseTemplate makes a tree of lines,
 * and the functions here turn each line below the root into a clip, its children into curves and
 * calls. Any mistake is thrown as a ClipError and caught in ClipSet::Parse, which logs it and
 * gives up the whole set. ClipSets keeps the result under its name, and Curve::At is what remains
 * to be done while a clip plays.
 */
#include "engine/animation/Clip.h"

#include "engine/core/AssetPatches.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/ui/FieldText.h"
#include "engine/ui/ViewTemplate.h"

namespace engine {
namespace {

struct ClipError {
  int line;
  std::string cause;
};

// Values in the form that animators work with: three angles, three sizes, four colours, or one number.
bool ParseValue(std::string_view what, std::string_view text, Vec4& value) {
  if (text == "true" || text == "false") {
    // All four numbers become 1 or 0.
    value = Vec4(text == "true");
    return true;
  }
  if (text.starts_with('#')) {
    Color color;
    if (!Color::Parse(text, color)) return false;
    value = {color.r, color.g, color.b, color.a};
    return true;
  }
  float n[4] = {0, 0, 0, 0};
  // Counted by commas, so \"1,2\" must hold exactly two numbers.
  const size_t count = 1 + std::count(text.begin(), text.end(), ',');
  if (count > 4 || !ParseNumbers(text, {n, count})) return false;
  // A single angle turns around z: \"90\" becomes 0, 0, 90.
  if (what == "turn" && count == 1) std::swap(n[0], n[2]);
  if (what == "scale" && count == 1) n[1] = n[2] = n[0];
  // Depth keeps its size: the scale is multiplied with the one at rest, and 0 would flatten the
  // object.
  if (what == "scale" && count == 2) n[2] = 1;
  value = {n[0], n[1], n[2], n[3]};
  return true;
}

// Splits "0.4:-70" at its colon.
bool ParseTime(std::string_view word, float& time, std::string_view& rest) {
  const size_t colon = word.find(':');
  if (colon == word.npos || !ParseNumbers(word.substr(0, colon), {&time, 1})) return false;
  rest = word.substr(colon + 1);
  return time >= 0;
}

Clip::Curve ParseCurve(const TemplateLine& line) {
  Clip::Curve curve;
  // At the last slash: \"box/lid/turn\" moves \"turn\" of \"box/lid\". Without one, npos + 1 is 0
  // and the whole name is the value.
  const size_t slash = line.name.rfind('/');
  if (slash != line.name.npos) curve.object = line.name.substr(0, slash);
  curve.value = line.name.substr(slash + 1);
  Ease ease = Clip::Key().ease;
  for (const TemplateValue& word : line.values) {
    // An ease isn't a key; it stays in force for all keys after it on the line.
    if (word.bare && ParseEase(word.key, ease)) continue;
    Clip::Key key{0, {}, ease};
    std::string_view value;
    if (!word.bare || !ParseTime(word.key, key.time, value) || !ParseValue(curve.value, value, key.value))
      throw ClipError{line.number, "'" + word.key + "' is neither a time with a value nor an ease"};
    // Two keys may share a time, which makes the value jump there.
    if (!curve.keys.empty() && key.time < curve.keys.back().time)
      throw ClipError{line.number, "'" + word.key + "' comes too late: the times go up"};
    curve.steps = value == "true" || value == "false";
    curve.keys.push_back(key);
  }
  // At and ParseClip take the first and last key without asking.
  if (curve.keys.empty()) throw ClipError{line.number, "'" + line.name + "' has no values"};
  return curve;
}

void ParseCalls(const TemplateLine& line, std::vector<Clip::Call>& calls) {
  for (const TemplateValue& word : line.values) {
    float time;
    std::string_view name;
    if (!word.bare || !ParseTime(word.key, time, name))
      throw ClipError{line.number, "'" + word.key + "' is no time with a name"};
    calls.push_back({time, std::string(name)});
  }
}

void ParseWord(const TemplateValue& word, int line, Clip& clip) {
  if (word.bare && word.key == "loop") {
    clip.loop = true;
  } else if (word.key == "next") {
    clip.next = word.value;
  } else if (word.key == "on") {
    clip.on = word.value;
  } else if (word.key == "name") {
    clip.name = word.value;
  } else if (word.key != "seconds" || !ParseNumbers(word.value, {&clip.seconds, 1})) {
    // Also reached by \"seconds\" when its value is no number.
    throw ClipError{line, "a clip knows no '" + word.key + "' of that kind"};
  }
}

Clip ParseClip(const TemplateLine& line) {
  Clip clip;
  clip.name = line.name;
  for (const TemplateValue& word : line.values) ParseWord(word, line.number, clip);
  // After the words, as name= may have changed the name.
  if (clip.on.empty()) clip.on = clip.name;
  // Curves and calls can only lengthen the clip: with seconds=2 and a last key at 0.4 it lasts 2,
  // with seconds=0.2 it lasts 0.4.
  for (const TemplateLine& child : line.children) {
    if (child.name == "call")
      ParseCalls(child, clip.calls);
    else
      clip.seconds = std::max(clip.seconds, clip.curves.emplace_back(ParseCurve(child)).keys.back().time);
  }
  // The animator goes through the calls in order and stops at the first that isn't due. Calls of
  // the same time keep the order in which they were written.
  std::stable_sort(clip.calls.begin(), clip.calls.end(),
                   [](const Clip::Call& a, const Clip::Call& b) { return a.time < b.time; });
  if (!clip.calls.empty()) clip.seconds = std::max(clip.seconds, clip.calls.back().time);
  return clip;
}

}  // namespace

Vec4 Clip::Curve::At(float time) const {
  // The first key that is later than the time. With keys at 0 and 0.4, time 0.2 lies halfway, and
  // the ease of the later key bends that 0.5. The two times always differ here, so the division
  // has no zero below it.
  const auto after =
      std::upper_bound(keys.begin(), keys.end(), time, [](float t, const Key& key) { return t < key.time; });
  if (after == keys.begin()) return keys.front().value;
  const Key& before = after[-1];
  if (after == keys.end() || steps) return before.value;
  return glm::mix(before.value, after->value,
                  Eased(after->ease, (time - before.time) / (after->time - before.time)));
}

const Clip* ClipSet::Find(std::string_view name) const {
  // Of two clips with the same name, the first counts.
  for (const Clip& clip : clips)
    if (clip.name == name) return &clip;
  return nullptr;
}

std::shared_ptr<const ClipSet> ClipSet::Parse(std::string_view text, std::string_view file) {
  TemplateLine root;
  std::string error = ParseTemplate(text, file, root);
  auto set = std::make_shared<ClipSet>();
  if (error.empty()) {
    try {
      for (const TemplateLine& line : root.children) set->clips.push_back(ParseClip(line));
      return set;
    } catch (const ClipError& wrong) {
      error = fmt::format("{}:{}: {}", file, wrong.line, wrong.cause);
    }
  }
  LogError("{}", error);
  return nullptr;
}

std::shared_ptr<const ClipSet> ClipSets::Get(const std::string& name) {
  // The entry is made before reading, so a set that failed stays null and is neither read nor
  // logged again.
  const auto [known, isNew] = sets_.try_emplace(name);
  if (isNew) {
    const std::string file = name + ".clips";
    // A broken patch gives way to the built-in clips.
    if (const std::string* patch = Run::Get<AssetPatches>().Find("clips/" + file))
      known->second = ClipSet::Parse(Files::Read(*patch).value_or(""), file);
    if (known->second) return known->second;
    if (const auto text = Files::BuiltIn("clips/" + file))
      known->second = ClipSet::Parse(*text, file);
    else
      LogError("there are no clips called '{}'", name);
  }
  return known->second;
}

}  // namespace engine
