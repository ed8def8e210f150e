/*
 * Turns areas and their item lists into text and back, and finds an area by its number. Items
 * travel as "id,num" pairs joined by semicolons. The export writes two files, one that the import
 * reads again and one with the item lists flattened to such strings.
 */
#include "game/minigames/hub/island/editor/IsLandArea.h"

#include "engine/core/Files.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/core/Numbers.h"

namespace game {
namespace {

// Gives one part more than there are separators, so empty text gives one empty part. After the
// last part, end is npos and end + 1 wraps to 0, so nothing more is removed and the loop ends. The
// parts point into the text and must not outlive it.
std::vector<std::string_view> Split(std::string_view text, char at) {
  std::vector<std::string_view> parts;
  for (size_t end = 0; end != text.npos; text.remove_prefix(std::min(text.size(), end + 1))) {
    end = text.find(at);
    parts.push_back(text.substr(0, end));
  }
  return parts;
}

}  // namespace

std::vector<ItemConf> GetItemsByString(std::string_view text) {
  // One closing semicolon is allowed. Left in, it would make an empty last entry, and that would
  // reject the whole list.
  if (text.ends_with(';')) text.remove_suffix(1);
  if (text.empty()) return {};
  std::vector<ItemConf> items;
  for (const std::string_view entry : Split(text, ';')) {
    const std::vector<std::string_view> numbers = Split(entry, ',');
    if (numbers.size() != 2) return {};
    const auto id = ParseNumber<int>(numbers[0]), num = ParseNumber<int>(numbers[1]);
    if (!id || !num) return {};
    items.push_back({*id, *num});
  }
  return items;
}

std::string GetStringByItems(const std::vector<ItemConf>& items) {
  std::string text;
  for (const ItemConf& item : items)
    text += fmt::format("{}{},{}", text.empty() ? "" : ";", item.id, item.num);
  return text;
}

std::vector<IVec3> GetVector2Ints(IVec3 center, IVec3 size) {
  LogInfo("占用的坐标：");
  // An even size reaches one cell further to the low side: around 5, size 3 covers 4 to 6 and size
  // 4 covers 3 to 6.
  const IVec3 first(center.x - size.x / 2, 0, center.z - size.z / 2);
  std::vector<IVec3> cells;
  for (const IVec3 cell : CellRect{first, first + IVec3(size.x - 1, 0, size.z - 1)}) cells.push_back(cell);
  return cells;
}

IsLandArea* AreaSeveData::Find(int regionId) {
  const auto found = std::ranges::find(isLandAreas, regionId, &IsLandArea::regionId);
  return found == isLandAreas.end() ? nullptr : &*found;
}

bool AreaSeveData::ExportToJson(const std::string& folder) const {
  std::vector<ExportIsLandArea> sheet;
  for (const IsLandArea& area : isLandAreas)
    sheet.push_back({area.regionId, area.cvc, area.pos, area.size, GetStringByItems(area.conditions),
                     GetStringByItems(area.costs), area.detail});
  const std::string own = ToJson(isLandAreas);
  if (!Files::Write(fmt::format("{}/{}", folder, FilePath), own) ||
      !Files::Write(fmt::format("{}/{}", folder, InitFilePath), ToJson(sheet)))
    return false;
  LogInfo("区域JSON文件已生成：{}", own);
  return true;
}

bool AreaSeveData::ImportJsonData(const std::string& folder) {
  const std::optional<std::string> stored = Files::Read(fmt::format("{}/{}", folder, FilePath));
  std::vector<IsLandArea> areas;
  // Read into a list of its own first, so a broken file can't spoil the areas at hand.
  if (!stored || !FromJson(*stored, areas, std::string(FilePath)).empty()) return false;
  isLandAreas = std::move(areas);
  return true;
}

}  // namespace game
