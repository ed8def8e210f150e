// The handbook of decorations: which ones belong to each theme, which of them the player has had, and what is
// new to them. DecorationSources.h tells where the others can be had.
#pragma once
#include <map>
#include <vector>

#include "game/protocol/GameFwd.h"
#include "game/shell/BaseModule.h"

namespace game {

class DecorationHandbookInfoModule : public BaseModule {
 public:
  DecorationHandbookInfoModule() : BaseModule(ModuleType::Farm) {}
  void Init() override;

  // The decorations of each theme, the finest first.
  static std::map<int, std::vector<int>> GetDecorativeIllustrationDic();
  bool IsCollected(int unitId) const;
  // How many of those.
  int GetDecorativeProgress(const std::vector<int>& unitIds) const;
  // The player has got one.
  void AddDecorativeProgress(int unitId);
  void GetDecorationHandbookInfo(const ws::DecorationHandbookInfo& message);

  // --- Badges of decorations that the player hasn't looked at since they got them ---
  static int IsHaveRedDot(const std::vector<int>& unitIds);  // how many
  // False when it had none.
  static bool RemoveRedDot(int unitId);

  // --- The badge of the handbook itself: other themes have something on offer than before ---
  bool IsHaveRedDot() const;
  void UpdateLocalActivityRedDot();
  void ReadeRedDot();

 private:
  void GetUserAsstDecorationHandbookInfo(const ws::GetUserAssetResp& state);
  // Says which themes have become complete, when the player had only those before.
  void TellFullPages(const std::vector<int>& before) const;
  // With `badges`, for those that this device hasn't recorded yet.
  void Record(bool badges) const;

  std::vector<int> decorativeIllustrationList_;
};

}  // namespace game
