// Tells the analytics what happens.
#pragma once
#include <string>
#include <string_view>

namespace game {

// Pending
class FirebaseAnalyticsUtil {
 public:
  static void LogLoginEvent(int stage, std::string_view event) {}
  static void LogServerErrorEvent(const std::string& error) {}
  static void LogServerTimeOutEvent(const std::string& request) {}
  static void LogDialogOpenEvent(std::string_view dialog) {}
  static void LogFrameUIEvent(std::string_view frame) {}
  static void LogDialogButtonClickEvent(std::string_view dialog, std::string_view button) {}
  static void GameInitErrorEvent(std::string_view unit, std::string_view error) {}
};

}  // namespace game
