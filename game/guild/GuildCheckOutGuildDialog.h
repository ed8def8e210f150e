// A clan, as others see it.
#pragma once

namespace game {

// Pending
struct GuildCheckOutGuildDialog {
  static void ShowDialog(const std::string& groupId) {}
};

}  // namespace game
