/*
 * Collects the pieces of one request through chained setters and turns them into an address or a
 * finished HttpRequest. Build joins base, path and parameters in the order they were added;
 * MakeRequest takes that address, picks the body and settles the content type last. Neither
 * changes the builder, so one builder can serve both for sending and for a cache key.
 */
#include "game/net/rest/HttpClientBuilder.h"

#include <stdexcept>

#include "engine/core/Hash.h"

namespace game {

namespace {

// With boundary X, a section becomes a line --X, its header lines, an empty line and the data. The
// empty line is what ends the headers, and the closing boundary has two more dashes behind it.
std::string MultiPart(const std::vector<FormSection>& sections, const std::string& boundary) {
  std::string body;
  for (const FormSection& section : sections) {
    body += fmt::format("--{}\r\nContent-Disposition: form-data; name=\"{}\"", boundary, section.name);
    if (!section.fileName.empty()) body += fmt::format("; filename=\"{}\"", section.fileName);
    if (!section.contentType.empty()) body += "\r\nContent-Type: " + section.contentType;
    body += "\r\n\r\n" + section.data + "\r\n";
  }
  return body + "--" + boundary + "--\r\n";
}

}  // namespace

HttpClientBuilder& HttpClientBuilder::Path(std::string segment) {
  paths_.push_back(std::move(segment));
  return *this;
}
HttpClientBuilder& HttpClientBuilder::Method(HttpMethod method) {
  method_ = method;
  return *this;
}
HttpClientBuilder& HttpClientBuilder::ContentType(std::string type) {
  contentType_ = std::move(type);
  return *this;
}
HttpClientBuilder& HttpClientBuilder::Body(std::string text) {
  body_ = std::move(text);
  return *this;
}
HttpClientBuilder& HttpClientBuilder::Bytes(std::string bytes) {
  bytes_ = std::move(bytes);
  return *this;
}
HttpClientBuilder& HttpClientBuilder::MultiPartBody(FormSection section) {
  sections_.push_back(std::move(section));
  return *this;
}
HttpClientBuilder& HttpClientBuilder::OverrideFullUrl(std::string address) {
  fullUrl_ = std::move(address);
  return *this;
}

HttpClientBuilder& HttpClientBuilder::Add(Pairs& pairs, std::string& name, std::string& value) {
  for (const auto& [known, old] : pairs)
    if (known == name) throw std::invalid_argument(name + " is there already");
  pairs.emplace_back(std::move(name), std::move(value));
  return *this;
}

std::string HttpClientBuilder::Build(bool isIgnoreVid) const {
  if (fullUrl_) return *fullUrl_;
  std::string url = baseUrl_;
  for (const std::string& segment : paths_) url += "/" + segment;
  char separator = '?';
  for (const auto& [name, value] : parameters_) {
    if (isIgnoreVid && name == "vid") continue;
    // The separator turns to '&' only once a parameter is written, so a skipped "vid" in front
    // leaves the '?' for the next one: vid=9 and page=2 give ?page=2.
    url += std::exchange(separator, '&') + name + "=" + value;
  }
  return url;
}

HttpRequest HttpClientBuilder::MakeRequest() const {
  HttpRequest request{.url = Build(), .headers = headers_, .timeout = 15};
  std::string type = contentType_;
  if (method_ == HttpMethod::Put) {
    request.method = "PUT";
    request.body = bytes_;
  } else if (method_ == HttpMethod::Post) {
    request.method = "POST";
    request.body = body_.empty() ? bytes_ : body_;
    if (request.body.empty() && !sections_.empty()) {
      const std::string boundary = Md5(request.url);
      request.body = MultiPart(sections_, boundary);
      // The type has to name the boundary used in the body, so it replaces one set with
      // ContentType.
      type = "multipart/form-data; boundary=" + boundary;
    } else if (type.empty()) {
      type = "application/x-www-form-urlencoded";
    }
  }
  if (type.empty()) return request;
  // Removes a Content-Type given through Header, so that the request doesn't carry two.
  std::erase_if(request.headers, [](const auto& header) { return header.first == "Content-Type"; });
  request.headers.emplace_back("Content-Type", type);
  return request;
}

std::string HttpClientBuilder::PathString() const { return fmt::format("{}", fmt::join(paths_, "/")); }

}  // namespace game
