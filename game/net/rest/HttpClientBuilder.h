// The description of one request:
//   HttpClientBuilder("http://host").Path("mails").Param("page", "2").Method(HttpMethod::Get)
#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/net/Http.h"

namespace game {

enum class HttpMethod { Get, Post, Put };

// A part of a form.
struct FormSection {
  std::string name, data;
  std::string fileName = {};     // empty for a plain value
  std::string contentType = {};  // empty for text
};

class HttpClientBuilder {
 public:
  explicit HttpClientBuilder(std::string baseUrl) : baseUrl_(std::move(baseUrl)) {}

  HttpClientBuilder& Path(std::string segment);
  // Each name once: a second one throws.
  HttpClientBuilder& Param(std::string name, std::string value) { return Add(parameters_, name, value); }
  HttpClientBuilder& Header(std::string name, std::string value) { return Add(headers_, name, value); }
  HttpClientBuilder& Method(HttpMethod method);
  HttpClientBuilder& ContentType(std::string type);
  // What is posted: a text, else bytes, else a form. Only bytes are put.
  HttpClientBuilder& Body(std::string text);
  HttpClientBuilder& Bytes(std::string bytes);
  HttpClientBuilder& MultiPartBody(FormSection section);
  HttpClientBuilder& OverrideFullUrl(std::string address);

  // The address. Nothing is escaped. Requests that differ in "vid" only ask for the same thing.
  std::string Build(bool isIgnoreVid = false) const;
  std::string PathString() const;
  HttpRequest MakeRequest() const;

 private:
  using Pairs = std::vector<std::pair<std::string, std::string>>;
  HttpClientBuilder& Add(Pairs& pairs, std::string& name, std::string& value);

  std::string baseUrl_;
  std::optional<std::string> fullUrl_;
  std::vector<std::string> paths_;
  Pairs parameters_, headers_;
  HttpMethod method_ = HttpMethod::Get;
  std::string contentType_, body_, bytes_;
  std::vector<FormSection> sections_;
};

}  // namespace game
