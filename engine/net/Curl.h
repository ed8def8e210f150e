// libcurl, from the first request on.
#pragma once
#include <curl/curl.h>

#include "engine/core/SharedLibrary.h"

namespace engine {

// Names the libcurl functions that callers reach as members of Curl(), such as
// Curl().curl_easy_init(). A function that isn't listed can't be called that way, so a new one
// needs its own IMPORT line first.
struct CurlLibrary : SharedLibrary {
  CurlLibrary() : SharedLibrary("libcurl.so.4") {}
  IMPORT(curl_easy_cleanup)
  IMPORT(curl_easy_getinfo)
  IMPORT(curl_easy_init)
  IMPORT(curl_easy_setopt)
  IMPORT(curl_easy_strerror)
  IMPORT(curl_free)
  IMPORT(curl_multi_add_handle)
  IMPORT(curl_multi_cleanup)
  IMPORT(curl_multi_info_read)
  IMPORT(curl_multi_init)
  IMPORT(curl_multi_perform)
  IMPORT(curl_multi_remove_handle)
  IMPORT(curl_slist_append)
  IMPORT(curl_slist_free_all)
  IMPORT(curl_url)
  IMPORT(curl_url_cleanup)
  IMPORT(curl_url_get)
  IMPORT(curl_url_set)
};

inline const CurlLibrary& Curl() { return Loaded<CurlLibrary>(); }

}  // namespace engine
