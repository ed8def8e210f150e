// The texts of account screens by their names, for code that the compiler is to check:
//   title->Set(ScriptLocalization::account_verify_title());
#pragma once
#include <algorithm>

#include "game/config/language/LanguageHelper.h"

namespace game {

struct ScriptLocalization {
#define TERM(name) \
  static Phrase name() { return LanguageHelper::Text(#name); }
  TERM(account)
  TERM(account_velq_login_desc)
  TERM(account_velq_login_title)
  TERM(account_connect_desc)
  TERM(account_connect_title)
  TERM(account_delete)
  TERM(account_delete_desc_1)
  TERM(account_delete_desc_2)
  TERM(account_delete_desc_warning_1)
  TERM(account_delete_desc_warning_2)
  TERM(account_delete_error)
  TERM(account_delete_id_error)
  TERM(account_delete_input_preaceholder)
  TERM(account_guest_bind)
  TERM(account_log_out)
  TERM(account_login)
  TERM(account_login_fail)
  TERM(account_switch)
  TERM(account_verify_desc_format)
  TERM(account_verify_error)
  TERM(account_verify_title)
  TERM(apple_login)
  TERM(apply)
  TERM(cancel)
  TERM(notice)
  TERM(ok)
  TERM(paste)
  TERM(play)
  TERM(privacy_policy)
  TERM(replace)
  TERM(setting)
  TERM(terms_desc_format)
  TERM(terms_of_service)
  TERM(terms_of_use)
  TERM(tips_empty)
  TERM(upgrade)
  TERM(user)
#undef TERM

  // "" for a text that asks for more than was given, or makes no sense.
  template <class... Args>
  static std::string TermFormat(std::string_view context, const Args&... args) {
    try {
      return fmt::format(fmt::runtime(context), args...);
    } catch (const fmt::format_error&) {
      return "";
    }
  }

  // The languages that account screens have been translated into.
  static constexpr std::string_view languageDefine[] = {"en", "zh", "tw", "ru", "de", "fr",
                                                        "es", "pt", "kr", "jp", "it", "tr"};
  static bool SupportLanguage(std::string_view code) {
    return std::ranges::find(languageDefine, code) != std::end(languageDefine);
  }
};

}  // namespace game
