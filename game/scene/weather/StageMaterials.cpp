/*
 * Keeps the present numbers of each material's settings and moves them over time to those in the
 * config. SwitchShader starts from what is shown now, so a change may interrupt another without a
 * jump; Get reads the state in between.
 */
#include "game/scene/weather/StageMaterials.h"

#include "game/config/records/EnvironmentConfig.h"

namespace game {
namespace {

Vec4 ReadNumbers(const char* text) {
  // Numbers that aren't given stay 1: "0.5,0.2" becomes (0.5, 0.2, 1, 1). Reading also ends at
  // '&'.
  Vec4 numbers(1);
  for (int i = 0; i < 4; ++i) {
    char* end = nullptr;
    numbers[i] = std::strtof(text, &end);
    if (*end != ',') break;
    text = end + 1;
  }
  return numbers;
}

}  // namespace

StageMaterials::~StageMaterials() {
  // A running blend writes into values_ and mustn't outlive it.
  for (auto& [name, value] : values_) value.blend.Kill();
}

void StageMaterials::SwitchShader(const std::string& material, const MapValue& change, float seconds,
                                  bool isStepped) {
  const MatValueType type{change.valueType};
  if (type == MatValueType::Texture) return;  // the surfaces are painted by code
  Value& value = values_[{material, change.key}];
  value.blend.Kill();
  // From 0, with stops "0.2&0.6" and the value "1", the way is 0, 0.2, 0.6, 1: three legs of equal
  // time.
  std::vector<Vec4> way{value.numbers};
  if (isStepped && !change.excessValue.empty()) {
    way.push_back(ReadNumbers(change.excessValue.c_str()));
    for (const char& sign : change.excessValue) {
      if (sign == '&') way.push_back(ReadNumbers(&sign + 1));
    }
  }
  if (!change.value.empty()) way.push_back(ReadNumbers(change.value.c_str()));
  // Other types can't be mixed and take the last value at once.
  if (type != MatValueType::Float && type != MatValueType::Color) {
    value.numbers = way.back();
    return;
  }
  const auto blend = [&value, way](float at) {
    // At 1.25 this is a quarter of the way from stop 1 to stop 2. At the very end `to` would lie
    // past the last stop, hence the limit.
    const size_t from = size_t(at), to = std::min(from + 1, way.size() - 1);
    value.numbers = glm::mix(way[from], way[to], at - std::floor(at));
  };
  value.blend = Tween::Value(nullptr, 0.f, float(way.size() - 1), seconds, blend, {.ease = Ease::Linear});
}

Vec4 StageMaterials::Get(std::string_view material, std::string_view name, Vec4 fallback) const {
  const auto found = values_.find({std::string(material), std::string(name)});
  return found == values_.end() ? fallback : found->second.numbers;
}

}  // namespace game
