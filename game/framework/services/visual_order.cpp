#include "game/framework/services/visual_order.h"

namespace {

using Letters = std::u32string;

bool IsArabic(char32_t c) {
  return (c >= 0x0600 && c <= 0x06FF) || (c >= 0xFB50 && c <= 0xFDFF) || (c >= 0xFE70 && c <= 0xFEFF);
}

// What is read from the left is one piece, any other letter is a piece of its own.
struct Piece {
  Letters text;
  bool leftToRight = false;
};

// "{0}" and "<color=red>" stay as they are.
std::size_t LengthOfMark(const Letters& text, std::size_t at) {
  const char32_t closing = text[at] == U'{' ? U'}' : text[at] == U'<' ? U'>' : 0;
  const auto end = closing ? text.find(closing, at) : Letters::npos;
  return end == Letters::npos ? 0 : end - at + 1;
}

bool IsLeftToRight(char32_t c) {
  return (c >= U'0' && c <= U'9') || (c >= U'A' && c <= U'Z') || (c >= U'a' && c <= U'z') ||
         (c >= 0xC0 && c < 0x0590);
}

std::vector<Piece> Split(const Letters& line) {
  std::vector<Piece> pieces;
  for (std::size_t i = 0; i < line.size();) {
    if (const auto mark = LengthOfMark(line, i)) {
      pieces.push_back({line.substr(i, mark), true});
      i += mark;
      continue;
    }
    std::size_t end = i + 1;
    if (IsLeftToRight(line[i])) {
      // Signs and blanks between two such letters belong to them: "3.5 GB".
      for (std::size_t next = end; next < line.size() && !IsArabic(line[next]) && !LengthOfMark(line, next);
           ++next) {
        if (IsLeftToRight(line[next])) end = next + 1;
      }
    }
    pieces.push_back({line.substr(i, end - i), IsLeftToRight(line[i])});
    i = end;
  }
  return pieces;
}

char32_t Mirrored(char32_t c) {
  constexpr std::u32string_view pairs = U"()[]\u00AB\u00BB<>{}";
  const auto place = pairs.find(c);
  return place == std::u32string_view::npos ? c : pairs[place ^ 1];
}

// Turned round, the end of a mark would stand before its beginning: the two change places.
void SwapMarks(std::vector<Piece>& pieces) {
  std::vector<std::size_t> open;
  for (std::size_t i = 0; i < pieces.size(); ++i) {
    const Letters& text = pieces[i].text;
    if (text.size() < 3 || text[0] != U'<') continue;
    if (text[1] != U'/') {
      open.push_back(i);
    } else if (!open.empty()) {
      std::swap(pieces[i].text, pieces[open.back()].text);
      open.pop_back();
    }
  }
}

}

Letters InVisualOrder(const Letters& line) {
  std::vector<Piece> pieces = Split(line);
  SwapMarks(pieces);
  Letters ordered;
  for (auto piece = pieces.rbegin(); piece != pieces.rend(); ++piece) {
    if (piece->leftToRight) {
      ordered += piece->text;
    } else {
      ordered += Mirrored(piece->text[0]);
    }
  }
  return ordered;
}
