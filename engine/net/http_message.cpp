/*
 * Passes requests to handlers inside the process, chosen by how the address begins, and does the
 * header lookup and percent coding around that. To answer, it finds the mount, splits the rest of
 * the address into a path and a query, and then calls the handler. The request is taken by value,
 * so filling in these fields leaves the caller's copy as it was. The mounts have no lock, so they
 * mustn't change while another thread answers.
 */
#include "engine/net/http_message.h"

#include "engine/base/log.h"
#include "engine/base/text.h"

namespace {

std::string FindHeader(const HttpHeaders& headers, std::string_view name) {
  const auto same = [](unsigned char a, unsigned char b) { return std::tolower(a) == std::tolower(b); };
  for (const auto& [key, value] : headers) {
    if (std::equal(key.begin(), key.end(), name.begin(), name.end(), same)) return value;
  }
  return {};
}

// Parsing must end exactly after two digits: "41" gives 'A', but "4" and "4G" give nothing.
std::optional<char> HexByte(std::string_view digits) {
  unsigned value = 0;
  const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), value, 16);
  if (digits.size() != 2 || error != std::errc() || end != digits.data() + 2) return std::nullopt;
  return static_cast<char>(value);
}

template <class Test>
std::string EncodeIf(std::string_view text, Test forbidden) {
  constexpr std::string_view kDigits = "0123456789ABCDEF";
  std::string encoded;
  for (const unsigned char c : text) {
    if (forbidden(c)) {
      encoded += {'%', kDigits[c >> 4], kDigits[c & 15]};
    } else {
      encoded += static_cast<char>(c);
    }
  }
  return encoded;
}

// Sets the path and query from the text after the mount's prefix.
void SetTarget(HttpRequest& request, std::string_view target) {
  const auto mark = target.find('?');
  // The path stays encoded; only the query is decoded.
  request.path = target.substr(0, mark);
  request.query.Clear();
  if (mark == target.npos) return;
  for (const std::string& item : Split(target.substr(mark + 1), "&")) {
    const auto equals = item.find('=');
    if (item.empty()) continue;
    // Plus signs become spaces before decoding, so that an encoded plus survives: "1+2%2B" gives
    // "1 2+". If a name is repeated, its last value wins.
    request.query[Http::DecodePercent(item.substr(0, equals))] =
        equals == item.npos ? "" : Http::DecodePercent(Replace(item.substr(equals + 1), "+", " "));
  }
}

}

std::string HttpRequest::Header(std::string_view name) const {
  return FindHeader(headers, name);
}
std::string HttpAnswer::Header(std::string_view name) const {
  return FindHeader(headers, name);
}

void HttpMounts::Set(const std::string& prefix, HttpHandler handler) {
  if (handler) {
    mounts_[prefix] = std::move(handler);
  } else {
    mounts_.erase(prefix);
  }
}

const HttpMounts::Mount* HttpMounts::Find(const std::string& address) const {
  const Mount* longest = nullptr;
  // In alphabetical order, so the longer of two matching prefixes comes last.
  for (const Mount& mount : mounts_) {
    if (address.starts_with(mount.first)) longest = &mount;
  }
  return longest;
}

std::optional<HttpAnswer> HttpMounts::Answer(HttpRequest request) const {
  const Mount* mount = Find(request.address);
  if (!mount) return std::nullopt;
  SetTarget(request, std::string_view(request.address).substr(mount->first.size()));
  // Remains the answer if the handler throws, because the assignment below is then never reached.
  HttpAnswer answer{.status = 500};
  // Calls a copy of the handler, which stays alive even if the handler replaces its own mount.
  Guarded(nullptr, [&, handler = mount->second] { answer = handler(request); });
  return answer;
}

namespace Http {

std::string DecodePercent(std::string_view text) {
  std::string decoded;
  for (std::size_t i = 0; i < text.size(); ++i) {
    const auto byte = text[i] == '%' ? HexByte(text.substr(i + 1, 2)) : std::nullopt;
    // A "%" without two hex digits after it is kept: "5%" stays "5%".
    decoded += byte.value_or(text[i]);
    if (byte) i += 2;
  }
  return decoded;
}

std::string EncodePercent(std::string_view text) {
  return EncodeIf(text, [](unsigned char c) { return !std::isalnum(c) && !std::strchr("-._~", c); });
}

std::string EncodeForbidden(std::string_view text) {
  // Leaves "%" alone, so "%20" isn't encoded twice.
  return EncodeIf(text, [](unsigned char c) { return c <= ' ' || c >= 0x7f; });
}

}
