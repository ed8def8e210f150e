/*
 * Runs HTTP requests and bare connections on one libcurl multi handle. Send() or Connect() fills a
 * Transfer, and Start() sets what both need and puts it in the list. Each Poll() lets libcurl
 * work, moves the ended transfers out of the list and hands them to Finish(), which runs their
 * callbacks. libcurl holds the plain address of a Transfer, so it stays at one place on the heap
 * while its owner changes from the list to Ended to Finish().
 */
#include "engine/net/HttpTransfers.h"

#include <cstdio>
#include <filesystem>

#include <fcntl.h>

#include "engine/core/Run.h"
#include "engine/net/Curl.h"

namespace engine {

struct HttpTransfers::Transfer {
  HttpRequest request;
  std::function<void(HttpReply)> done;
  std::function<void(int, const HttpReply&)> connected;  // in place of done when only a connection is wanted
  std::stop_token stop;

  CURL* curl = Curl().curl_easy_init();
  curl_slist* headers = nullptr;
  HttpReply reply;
  std::FILE* file = nullptr;
  // Send() sets it to the size of the part file; OpenFile() puts it back to 0 when the server
  // sends the whole instead of the rest.
  int64_t offset = 0;  // of the first byte that is asked for
  // `reported` starts at -1 so that the first look reports even 0 bytes.
  int64_t received = 0, moved = 0, reported = -1;
  double started = 0, lastByte = 0;

  // The easy handle goes before the header list, which libcurl only points to. After a success the
  // part file has been renamed already, so there is nothing left to remove.
  ~Transfer() {
    Curl().curl_easy_cleanup(curl);
    Curl().curl_slist_free_all(headers);
    if (file) std::fclose(file);
    if (!request.file.empty() && !KeepsPart()) std::remove(PartFile().c_str());
  }
  std::string PartFile() const { return request.file + ".part"; }
  // After a break the next attempt can go on; after a refusal it had better start afresh.
  bool KeepsPart() const {
    // A refusal such as 404 comes with HttpError::None, so its part is removed; a timeout or a
    // cancelled transfer keeps it.
    return request.resume && reply.error != HttpError::None && reply.error != HttpError::File &&
           reply.error != HttpError::TooLong;
  }

  // Only a reply that means success may reach the file: another one's text goes to the body.
  size_t Write(const char* bytes, size_t size) {
    const bool toFile = !request.file.empty() && Status() / 100 == 2;
    if (toFile && !file) OpenFile();
    received += static_cast<int64_t>(size);
    // Taking fewer bytes than were offered makes libcurl end the transfer with CURLE_WRITE_ERROR.
    // A file that couldn't be opened ends it the same way.
    if (IsTooLong()) return 0;
    if (toFile) return file ? std::fwrite(bytes, 1, size, file) : 0;
    reply.body.append(bytes, size);
    return size;
  }
  // The limit is for the whole file: with 60 bytes kept and a limit of 100, a 206 reply may bring
  // 40 more.
  bool IsTooLong() const { return received + (Status() == 206 ? offset : 0) > request.largest; }
  void OpenFile() {
    // 206 brings only the rest, which is appended. With another status the body starts at byte 0,
    // so the old part is cut to nothing and no longer counts in the progress.
    const bool rest = Status() == 206;
    std::error_code error;  // shows when the file is opened
    std::filesystem::create_directories(std::filesystem::path(request.file).parent_path(), error);
    file = std::fopen(PartFile().c_str(), rest ? "ab" : "wb");
    if (!rest) offset = 0;
  }
  // An empty reply makes an empty file.
  bool PutFileInPlace() {
    if (!file) OpenFile();
    // Closing writes out what is still buffered, so a full disk can show only here. The exchange
    // keeps the destructor from closing the file twice.
    if (!file || std::fclose(std::exchange(file, nullptr)) != 0) return false;
    std::error_code error;
    std::filesystem::rename(PartFile(), request.file, error);
    return !error;
  }

  // 0 until a status line has arrived.
  int Status() const {
    long status = 0;
    Curl().curl_easy_getinfo(curl, CURLINFO_RESPONSE_CODE, &status);
    return static_cast<int>(status);
  }
  void CheckProgress(double now) {
    curl_off_t sent = 0, length = -1;
    Curl().curl_easy_getinfo(curl, CURLINFO_SIZE_UPLOAD_T, &sent);
    // The exchange gives the former sum, so the idle time starts anew only when bytes went either
    // way; a long upload isn't idle.
    if (std::exchange(moved, received + sent) != received + sent) lastByte = now;
    if (!request.progress || std::exchange(reported, received) == received) return;
    Curl().curl_easy_getinfo(curl, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &length);
    // The length is that of this reply alone: with offset 60, length 40 and 10 bytes received, it
    // reports 70 of 100.
    request.progress(offset + received, length < 0 ? 0 : offset + length);
  }
};

struct HttpTransfers::Ended {
  std::unique_ptr<Transfer> transfer;
  HttpError error;
  std::string text;
};

namespace {

HttpError ErrorOf(CURLcode code) {
  switch (code) {
    case CURLE_OK:
      return HttpError::None;
    case CURLE_COULDNT_RESOLVE_HOST:
    case CURLE_COULDNT_RESOLVE_PROXY:
      return HttpError::NoHost;
    case CURLE_COULDNT_CONNECT:
      return HttpError::NoConnection;
    case CURLE_SSL_CONNECT_ERROR:
    case CURLE_PEER_FAILED_VERIFICATION:
    case CURLE_SSL_CIPHER:
    case CURLE_SSL_CACERT_BADFILE:
      return HttpError::Tls;
    // Comes from Write() taking too little. Replies that are too long are sorted out before this
    // is asked.
    case CURLE_WRITE_ERROR:
      return HttpError::File;
    case CURLE_OPERATION_TIMEDOUT:
      return HttpError::TimedOut;
    default:
      return HttpError::Broken;
  }
}

// Callers put texts of all kinds into addresses. What can't stand in any is escaped.
std::string Legal(const std::string& url) {
  std::string result;
  for (const char byte : url) {
    // Bytes above 127 fail one of the two comparisons whether char is signed or not. A space
    // becomes %20, while % itself stays, so that what is escaped already isn't escaped twice.
    if (byte > ' ' && byte < '\x7f' && !std::strchr("\"<>\\^`{|}", byte))
      result += byte;
    else
      result += fmt::format("%{:02X}", static_cast<unsigned char>(byte));
  }
  return result;
}

}  // namespace

HttpTransfers::HttpTransfers() : clock_(Run::Get<Clock>()) {}

HttpTransfers::~HttpTransfers() {
  if (!multi_) return;
  // libcurl wants the easy handles out of the multi handle before they are cleaned up, and the
  // multi handle cleaned up last.
  for (auto& transfer : transfers_) Curl().curl_multi_remove_handle(multi_, transfer->curl);
  transfers_.clear();
  Curl().curl_multi_cleanup(multi_);
}

void HttpTransfers::Send(HttpRequest request, std::function<void(HttpReply)> done, std::stop_token stop) {
  auto transfer = std::make_unique<Transfer>();
  transfer->request = std::move(request);
  transfer->done = std::move(done);
  transfer->stop = std::move(stop);

  CURL* curl = transfer->curl;
  const HttpRequest& wanted = transfer->request;
  // "Name;" is libcurl's way to send a header without a value; "Name:" would leave the header out.
  for (const auto& [name, value] : wanted.headers)
    transfer->headers =
        Curl().curl_slist_append(transfer->headers, (name + (value.empty() ? ";" : ": " + value)).c_str());
  Curl().curl_easy_setopt(curl, CURLOPT_HTTPHEADER, transfer->headers);
  // An empty POST needs the size 0 too, so that it goes out as a request with an empty body.
  if (!wanted.body.empty() || wanted.method == "POST") {
    Curl().curl_easy_setopt(curl, CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(wanted.body.size()));
    // libcurl doesn't copy the body, so the string must stay unchanged in the Transfer until the
    // handle is cleaned up.
    Curl().curl_easy_setopt(curl, CURLOPT_POSTFIELDS, wanted.body.data());
  }
  // Setting a body turns the request into a POST, so even a GET that has one must be named.
  if (wanted.method != "GET" || !wanted.body.empty())
    Curl().curl_easy_setopt(curl, CURLOPT_CUSTOMREQUEST, wanted.method.c_str());
  if (wanted.resume) {
    std::error_code none;
    const auto size = std::filesystem::file_size(transfer->PartFile(), none);
    // No part file means an error and offset 0, thus no range. A part of 1000 bytes asks for
    // "1000-", the first byte being number 0.
    transfer->offset = none ? 0 : static_cast<int64_t>(size);
    if (transfer->offset > 0)
      Curl().curl_easy_setopt(curl, CURLOPT_RANGE, fmt::format("{}-", transfer->offset).c_str());
  }
  Curl().curl_easy_setopt(curl, CURLOPT_WRITEDATA, transfer.get());
  // The plus makes a plain function pointer of the lambda, which a variadic function needs.
  // libcurl's first size is always 1, so the second is the byte count.
  Curl().curl_easy_setopt(
      curl, CURLOPT_WRITEFUNCTION, +[](char* bytes, size_t, size_t size, void* self) {
        return static_cast<Transfer*>(self)->Write(bytes, size);
      });
  Start(std::move(transfer));
}

void HttpTransfers::Connect(const std::string& host, int port,
                            std::function<void(int, const HttpReply&)> done, std::stop_token stop) {
  auto transfer = std::make_unique<Transfer>();
  transfer->request.url = fmt::format("http://{}:{}", host, port);
  transfer->connected = std::move(done);
  transfer->stop = std::move(stop);
  // libcurl stops once it is connected and sends no request; the URL only carries host and port.
  // The default idleTimeout holds here too, so an attempt ends after 30 seconds.
  Curl().curl_easy_setopt(transfer->curl, CURLOPT_CONNECT_ONLY, 1L);
  Start(std::move(transfer));
}

void HttpTransfers::Start(std::unique_ptr<Transfer> transfer) {
  CURL* curl = transfer->curl;
  const HttpRequest& wanted = transfer->request;
  Curl().curl_easy_setopt(curl, CURLOPT_URL, Legal(wanted.url).c_str());
  Curl().curl_easy_setopt(curl, CURLOPT_PROTOCOLS_STR, "http,https");
  // TakeEnded() gets from libcurl's handle back to the Transfer by this.
  Curl().curl_easy_setopt(curl, CURLOPT_PRIVATE, transfer.get());
  Curl().curl_easy_setopt(curl, CURLOPT_NOSIGNAL, 1L);
  // A look-up of a host that was given up goes on by itself, instead of being waited for.
  Curl().curl_easy_setopt(curl, CURLOPT_QUICK_EXIT, 1L);
  if (!wanted.certificates.empty()) {
    curl_blob certificates{const_cast<char*>(wanted.certificates.data()), wanted.certificates.size(),
                           CURL_BLOB_COPY};
    Curl().curl_easy_setopt(curl, CURLOPT_CAINFO_BLOB, &certificates);
  }
  transfer->started = transfer->lastByte = clock_.RealTime();
  if (!multi_) multi_ = Curl().curl_multi_init();
  Curl().curl_multi_add_handle(multi_, curl);
  transfers_.push_back(std::move(transfer));
}

void HttpTransfers::Poll() {
  if (!multi_) return;
  int running = 0;
  Curl().curl_multi_perform(multi_, &running);

  // Callbacks may start other transfers, so they come when libcurl and the list are done with.
  for (Ended& one : TakeEnded()) Finish(std::move(one.transfer), one.error, std::move(one.text));
}

// The transfer must be in the list. Those behind it move up by one, which matters to whoever is
// looping.
HttpTransfers::Ended HttpTransfers::Take(const Transfer* transfer, HttpError error, std::string text) {
  const auto found = std::ranges::find(transfers_, transfer, &std::unique_ptr<Transfer>::get);
  Ended ended{std::move(*found), error, std::move(text)};
  transfers_.erase(found);
  return ended;
}

std::vector<HttpTransfers::Ended> HttpTransfers::TakeEnded() {
  std::vector<Ended> ended;
  int left = 0;
  while (CURLMsg* message = Curl().curl_multi_info_read(multi_, &left)) {
    Transfer* transfer = nullptr;
    Curl().curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &transfer);
    const CURLcode code = message->data.result;
    // Asked first, because a reply that is too long ends with CURLE_WRITE_ERROR and would pass for
    // a file error.
    if (transfer->IsTooLong())
      ended.push_back(Take(transfer, HttpError::TooLong, "the reply is too long"));
    else
      ended.push_back(Take(transfer, ErrorOf(code), code == CURLE_OK ? "" : Curl().curl_easy_strerror(code)));
  }
  const double now = clock_.RealTime();
  // Goes by index, since a progress callback may send another request and make the list grow. It
  // comes before the timeouts, so that bytes that just arrived count.
  for (size_t i = 0; i < transfers_.size(); ++i) transfers_[i]->CheckProgress(now);
  // Backwards, so that taking one out doesn't make the loop skip another. What libcurl has
  // finished is gone from the list by now and keeps its result even if a stop was asked for.
  for (size_t i = transfers_.size(); i-- > 0;) {
    Transfer& transfer = *transfers_[i];
    const HttpRequest& wanted = transfer.request;
    if (transfer.stop.stop_requested()) {
      ended.push_back(Take(&transfer, HttpError::Cancelled, "cancelled"));
    } else if (wanted.timeout > 0 && now - transfer.started > wanted.timeout) {
      ended.push_back(Take(&transfer, HttpError::TimedOut, "not done in time"));
    } else if (wanted.idleTimeout > 0 && now - transfer.lastByte > wanted.idleTimeout) {
      ended.push_back(Take(&transfer, HttpError::TimedOut, "no answer"));
    }
  }
  return ended;
}

void HttpTransfers::Finish(std::unique_ptr<Transfer> transfer, HttpError error, std::string text) {
  HttpReply& reply = transfer->reply;
  reply.error = error;
  reply.errorText = std::move(text);
  int socket = -1;
  if (transfer->connected) {
    // libcurl closes its own handle of the connection with the transfer.
    curl_socket_t active = CURL_SOCKET_BAD;
    if (error == HttpError::None) Curl().curl_easy_getinfo(transfer->curl, CURLINFO_ACTIVESOCKET, &active);
    // The copy stays open when libcurl closes its own, and isn't passed on to programs started
    // later.
    if (active != CURL_SOCKET_BAD) socket = fcntl(active, F_DUPFD_CLOEXEC, 0);
    if (error == HttpError::None && socket < 0) reply.error = HttpError::NoConnection;
  } else {
    // A last look, so that the final count is reported before `done` runs.
    transfer->CheckProgress(clock_.RealTime());
    reply.status = transfer->Status();
    if (reply.Ok() && !transfer->request.file.empty() && !transfer->PutFileInPlace()) {
      reply.error = HttpError::File;
      reply.errorText = "the file can't be written";
    }
  }
  // Must come after the socket and the status were read, and before the callback, which may start
  // new transfers on the same multi handle.
  Curl().curl_multi_remove_handle(multi_, transfer->curl);
  if (transfer->connected)
    transfer->connected(socket, reply);
  else
    transfer->done(std::move(reply));
}

// Bare connections have no `done` and are left out; Sockets::Count() counts their websockets as
// awaited, so none counts twice.
int HttpTransfers::Requests() const {
  return static_cast<int>(
      std::count_if(transfers_.begin(), transfers_.end(), [](auto& t) { return !!t->done; }));
}

}  // namespace engine
