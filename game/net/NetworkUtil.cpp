/*
 * Finds the address of a host without holding up the frames: a thread does the blocking look-up,
 * while the coroutine asks once a frame whether it is done.
 */
#include "game/net/NetworkUtil.h"

#include <future>
#include <thread>

#include <netdb.h>

#include "engine/core/Clock.h"
#include "engine/core/Run.h"

namespace game {
namespace {

std::string LookUp(const std::string& host) {
  addrinfo* found = nullptr;
  if (getaddrinfo(host.c_str(), nullptr, nullptr, &found) != 0) return "";
  char text[NI_MAXHOST] = "";
  getnameinfo(found->ai_addr, found->ai_addrlen, text, sizeof text, nullptr, 0, NI_NUMERICHOST);
  freeaddrinfo(found);
  return text;
}

}  // namespace

Task<std::string> NetworkUtil::GetHostAddresses(std::string host, std::stop_token stop) {
  if (host.empty() || !IsInternetConnected()) co_return "";
  // A look-up can't be broken off, so nobody waits for its thread.
  std::packaged_task lookUp([host] { return LookUp(host); });
  // Taken before the task moves into the thread. Unlike one from std::async, this future doesn't
  // wait when it is destroyed, so giving up costs no time.
  std::future<std::string> address = lookUp.get_future();
  std::thread(std::move(lookUp)).detach();
  const double deadline = Run::Get<Clock>().RealTime() + 2;
  while (address.wait_for(std::chrono::seconds(0)) != std::future_status::ready) {
    if (Run::Get<Clock>().RealTime() > deadline) co_return "";
    co_await NextFrame(stop);
  }
  // The network may have gone during the wait, so it is asked again.
  co_return IsInternetConnected() ? address.get() : "";
}

}  // namespace game
