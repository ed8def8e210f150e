/*
 * Splits a request target into path and query, and picks the page or door that serves it. Answer
 * and Admit share one lookup, which goes from the exact path up through its folders, and one
 * guard, which logs a failure so that the caller can go on with a refusal. A range is cut only
 * after the page has returned, and only from a reply with status 200.
 */
#include "server/Routes.h"

#include "engine/core/Failure.h"
#include "engine/core/Log.h"
#include "engine/core/Lookup.h"
#include "engine/core/Url.h"

namespace server {

namespace {

const std::string& Find(const std::map<std::string, std::string>& map, const std::string& name) {
  // Static because a reference to it is returned and has to outlive the call.
  static const std::string none;
  const auto it = map.find(name);
  return it == map.end() ? none : it->second;
}

template <class Entry>
const Entry* Find(const std::map<std::string, Entry>& entries, std::string path) {
  for (;;) {
    if (const auto* it = engine::FindValue(entries, path)) return it;
    if (path.size() < 2) return nullptr;
    // Searching from before the last character passes over a trailing slash: "/a/b/c" becomes
    // "/a/b/", then "/a/", then "/". Without a slash, npos + 1 is 0, and the empty path ends the
    // loop.
    path.resize(path.rfind('/', path.size() - 2) + 1);
  }
}

// Whatever goes wrong while one is served ends with that one.
bool GuardPath(const Request& request, const std::function<void()>& serve) {
  return engine::Guard(
      serve, [&](const engine::Failure& failure) { engine::LogError("{}: {}", request.path, failure); });
}

// "bytes=N-" asks for the rest of a body that was received in part.
void CutToRange(const std::string& range, Reply& reply) {
  size_t start = 0;
  // Bytes() cuts at `from`, so the start has to lie within the body. Of 10 bytes, "bytes=4-"
  // leaves the last six, while "bytes=10-" leaves the reply whole with status 200.
  if (std::sscanf(range.c_str(), "bytes=%zu-", &start) != 1 || start >= reply.Bytes().size()) return;
  reply.status = 206;
  reply.from = start;
}

}  // namespace

const std::string& Request::Query(const std::string& name) const { return Find(query, name); }
const std::string& Request::Header(const std::string& name) const { return Find(headers, name); }

Request ParseTarget(std::string_view target) {
  Request request;
  // Without a "?" the mark is the size, so the path is everything and the loop doesn't run.
  const size_t mark = std::min(target.find('?'), target.size());
  request.path = target.substr(0, mark);
  for (size_t at = mark + 1; at < target.size();) {
    const size_t end = std::min(target.find('&', at), target.size());
    const std::string_view pair = target.substr(at, end - at);
    const size_t equals = std::min(pair.find('='), pair.size());
    // A name without "=" gets an empty value, and of a repeated name the last value stays:
    // "x=1&x=2&y" gives x "2" and y "".
    request.query[engine::UrlDecode(pair.substr(0, equals))] =
        engine::UrlDecode(pair.substr(std::min(equals + 1, pair.size())));
    at = end + 1;
  }
  return request;
}

Reply KeptFiles::Answer(const Request& request) const {
  // Only the exact path counts here; folders don't stand in for what is missing.
  const auto* file = engine::FindValue(*this, request.path);
  return file ? Reply{.type = "application/octet-stream", .file = *file} : Reply{404};
}

Reply Routes::Answer(const Request& request) const {
  const Page* page = Find(pages, request.path);
  if (!page) return {404, "not found", "text/plain"};
  Reply reply;
  const bool isDone = GuardPath(request, [&] { reply = (*page)(request); });
  if (!isDone) return {500, "failed", "text/plain"};
  if (reply.status == 200) CutToRange(request.Header("range"), reply);
  return reply;
}

std::unique_ptr<Visit> Routes::Admit(const Request& request, std::shared_ptr<Peer> peer) const {
  const Door* door = Find(doors, request.path);
  // Stays null when there is no door or the door throws, so the caller sees one kind of refusal.
  std::unique_ptr<Visit> visit;
  if (door) GuardPath(request, [&] { visit = (*door)(request, std::move(peer)); });
  return visit;
}

}  // namespace server
