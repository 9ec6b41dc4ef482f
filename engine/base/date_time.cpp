/*
 * Does calendar and clock arithmetic on a single 64-bit count of ticks that starts with year 1.
 * Parts such as the month or the hour are computed from it on demand, the date by std::chrono and
 * the time by remainders. Spans saturate in Sum and ToTicks, and the DateTime constructor then
 * clamps to the years 1 to 9999, so code that reads the parts can rely on a count that isn't
 * negative. Text comes in through IsoReader and goes out through ToText, on which ToIso builds.
 */
#include "engine/base/date_time.h"

#include "engine/base/clock.h"

namespace {

constexpr std::int64_t kTicksPerMillisecond = TimeSpan::kTicksPerSecond / 1000;
constexpr std::int64_t kTicksPerMinute = TimeSpan::kTicksPerSecond * 60;
constexpr std::int64_t kTicksPerHour = kTicksPerMinute * 60;
constexpr std::int64_t kTicksPerDay = kTicksPerHour * 24;
constexpr std::int64_t kUnixStart = 719'162 * kTicksPerDay;  // 1970-01-01, counted from year 1

constexpr std::int64_t kLeast = std::numeric_limits<std::int64_t>::min();
constexpr std::int64_t kMost = std::numeric_limits<std::int64_t>::max();

// Saturates instead of wrapping around. Only two numbers of the same sign can overflow, so the
// sign of a tells which limit was passed.
std::int64_t Sum(std::int64_t a, std::int64_t b) {
  std::int64_t sum = 0;
  return __builtin_add_overflow(a, b, &sum) ? (a < 0 ? kLeast : kMost) : sum;
}

// Converts an amount of some unit to ticks. NaN becomes 0, and infinities become the limits.
std::int64_t ToTicks(double amount, std::int64_t unit) {
  const double ticks = std::nearbyint(amount * static_cast<double>(unit));
  if (std::isnan(ticks)) return 0;
  // Compares with 2^63 because a double can't hold kMost exactly. Casting a number outside the
  // range of int64 would be undefined behavior; -2^63 itself still fits.
  if (ticks >= 0x1p63) return kMost;
  return ticks < -0x1p63 ? kLeast : static_cast<std::int64_t>(ticks);
}

using std::chrono::sys_days;

// Expects ticks of 0 or more: the division truncates toward zero, which would give the wrong day
// for negative ones.
std::chrono::year_month_day Calendar(std::int64_t ticks) {
  return sys_days(std::chrono::days(ticks / kTicksPerDay - kUnixStart / kTicksPerDay));
}

// Moves parts that are out of range to the nearest valid ones instead of carrying them over:
// 2023-02-31 becomes 2023-02-28.
std::int64_t StartOfDay(int year, int month, int day) {
  using namespace std::chrono;
  const std::chrono::year y(std::clamp(year, 1, 9999));
  const std::chrono::month m(static_cast<unsigned>(std::clamp(month, 1, 12)));
  // The length of the month depends on the year too, so both must be clamped before the day.
  const auto longest = static_cast<int>(static_cast<unsigned>((y / m / last).day()));
  const std::chrono::day d(static_cast<unsigned>(std::clamp(day, 1, longest)));
  return kUnixStart + sys_days(y / m / d).time_since_epoch().count() * kTicksPerDay;
}

// Fills up with zeros on the left, but never cuts: 7 with two digits is "07", 123 stays "123".
std::string Padded(std::int64_t number, std::size_t digits) {
  std::string text = std::to_string(number);
  return text.size() < digits ? std::string(digits - text.size(), '0') + text : text;
}

// Reads the parts of a date one after another.
class IsoReader {
 public:
  explicit IsoReader(std::string_view text) : rest_(text) {}
  bool AtEnd() const { return rest_.empty(); }
  // Consumes the character only if it matches, so callers can try alternatives one after another.
  bool Take(char expected) {
    if (!rest_.starts_with(expected)) return false;
    rest_.remove_prefix(1);
    return true;
  }
  // Needs exactly this many digits and leaves the text as it is if they aren't there. Further
  // digits stay unread, so that the next Take fails on them.
  bool TakeNumber(std::size_t digits, int& number) {
    if (rest_.size() < digits || rest_.substr(0, digits).find_first_not_of("0123456789") != rest_.npos)
      return false;
    std::from_chars(rest_.data(), rest_.data() + digits, number);
    rest_.remove_prefix(digits);
    return true;
  }
  bool TakeFraction(std::int64_t& ticks) {  // ignores digits smaller than a tick
    const auto digits = std::min(rest_.find_first_not_of("0123456789"), rest_.size());
    std::int64_t unit = TimeSpan::kTicksPerSecond;
    // Each digit is worth a tenth of the one before: "25" adds 2 * 1,000,000 + 5 * 100,000 =
    // 2,500,000 ticks. From the eighth digit on, unit is 0. Adds to ticks, so the caller must
    // start with 0.
    for (std::size_t i = 0; i < digits; ++i) ticks += (rest_[i] - '0') * (unit /= 10);
    rest_.remove_prefix(digits);
    return digits > 0;
  }

 private:
  std::string_view rest_;
};

}

TimeSpan TimeSpan::FromDays(double days) {
  return TimeSpan(ToTicks(days, kTicksPerDay));
}
TimeSpan TimeSpan::FromHours(double hours) {
  return TimeSpan(ToTicks(hours, kTicksPerHour));
}
TimeSpan TimeSpan::FromMinutes(double minutes) {
  return TimeSpan(ToTicks(minutes, kTicksPerMinute));
}
TimeSpan TimeSpan::FromSeconds(double seconds) {
  return TimeSpan(ToTicks(seconds, kTicksPerSecond));
}
TimeSpan TimeSpan::FromMilliseconds(double milliseconds) {
  return TimeSpan(ToTicks(milliseconds, kTicksPerMillisecond));
}

int TimeSpan::Days() const {
  return static_cast<int>(ticks_ / kTicksPerDay);
}
// Division and remainder both truncate toward zero, so a span of -90 minutes has -1 hours and -30
// minutes.
int TimeSpan::Hours() const {
  return static_cast<int>(ticks_ / kTicksPerHour % 24);
}
int TimeSpan::Minutes() const {
  return static_cast<int>(ticks_ / kTicksPerMinute % 60);
}
int TimeSpan::Seconds() const {
  return static_cast<int>(ticks_ / kTicksPerSecond % 60);
}

double TimeSpan::TotalDays() const {
  return static_cast<double>(ticks_) / kTicksPerDay;
}
double TimeSpan::TotalHours() const {
  return static_cast<double>(ticks_) / kTicksPerHour;
}
double TimeSpan::TotalSeconds() const {
  return static_cast<double>(ticks_) / kTicksPerSecond;
}
double TimeSpan::TotalMilliseconds() const {
  return static_cast<double>(ticks_) / kTicksPerMillisecond;
}

TimeSpan TimeSpan::operator-() const {
  // The least number has no positive counterpart in 64 bits, so negating it would overflow.
  return TimeSpan(ticks_ == kLeast ? kMost : -ticks_);
}
TimeSpan TimeSpan::operator+(TimeSpan other) const {
  return TimeSpan(Sum(ticks_, other.ticks_));
}
TimeSpan TimeSpan::operator-(TimeSpan other) const {
  return *this + -other;
}

// Clamps the time like the date, without carrying: hour 25 becomes 23 on the same day.
DateTime::DateTime(int year, int month, int day, int hour, int minute, int second, Kind kind)
    : DateTime(StartOfDay(year, month, day) + std::clamp(hour, 0, 23) * kTicksPerHour +
                   std::clamp(minute, 0, 59) * kTicksPerMinute +
                   std::clamp(second, 0, 59) * TimeSpan::kTicksPerSecond,
               kind) {}

DateTime DateTime::FromUnixSeconds(double seconds) {
  return DateTime(kUnixStart, Kind::Utc) + TimeSpan::FromSeconds(seconds);
}
DateTime DateTime::FromUnixMilliseconds(std::int64_t milliseconds) {
  std::int64_t ticks = 0;
  // Multiplies integers rather than going through a double, which keeps every millisecond exact.
  if (__builtin_mul_overflow(milliseconds, kTicksPerMillisecond, &ticks))
    ticks = milliseconds < 0 ? kLeast : kMost;
  return DateTime(kUnixStart, Kind::Utc) + TimeSpan(ticks);
}

// Accepts "2024-05-06" and "2024-05-06T07:08:09", with an optional fraction, and "Z" or an offset such as
// "+02:00".
std::optional<DateTime> DateTime::FromIso(std::string_view text) {
  IsoReader reader(text);
  int year = 0, month = 0, day = 0, hour = 0, minute = 0, second = 0;
  const bool hasDate = reader.TakeNumber(4, year) && reader.Take('-') && reader.TakeNumber(2, month) &&
                       reader.Take('-') && reader.TakeNumber(2, day);
  if (!hasDate) return {};
  const std::chrono::year_month_day calendar{std::chrono::year(year),
                                             std::chrono::month(static_cast<unsigned>(month)),
                                             std::chrono::day(static_cast<unsigned>(day))};
  // Must come before the DateTime constructor, which would turn February 30 into a valid day
  // instead of failing. std::chrono accepts the year 0, but ticks start with year 1.
  if (!calendar.ok() || year < 1) return {};
  // A date alone, or a time without a zone, gets Kind::None.
  if (reader.AtEnd()) return DateTime(year, month, day);

  std::int64_t fraction = 0;
  // A point must be followed by at least one digit. Seconds are required, so "2024-05-06T07:08" is
  // rejected.
  const bool hasTime = (reader.Take('T') || reader.Take(' ')) && reader.TakeNumber(2, hour) &&
                       reader.Take(':') && reader.TakeNumber(2, minute) && reader.Take(':') &&
                       reader.TakeNumber(2, second) && (!reader.Take('.') || reader.TakeFraction(fraction));
  if (!hasTime || hour > 23 || minute > 59 || second > 59) return {};
  const DateTime reading = DateTime(year, month, day, hour, minute, second) + TimeSpan(fraction);
  if (reader.AtEnd()) return reading;
  if (reader.Take('Z'))
    return reader.AtEnd() ? std::optional(DateTime(reading.ticks_, Kind::Utc)) : std::nullopt;

  const bool east = reader.Take('+');
  int hours = 0, minutes = 0;
  if (!east && !reader.Take('-')) return {};
  if (!reader.TakeNumber(2, hours) || !reader.Take(':') || !reader.TakeNumber(2, minutes) || !reader.AtEnd())
    return {};
  const TimeSpan offset(hours * kTicksPerHour + minutes * kTicksPerMinute);
  // Zones east of Greenwich are ahead of UTC, so their offset is subtracted: 12:00:00+02:00 is
  // 10:00:00 UTC.
  return DateTime((east ? reading - offset : reading + offset).ticks_, Kind::Utc);
}

int DateTime::Year() const {
  return static_cast<int>(Calendar(ticks_).year());
}
int DateTime::Month() const {
  return static_cast<int>(static_cast<unsigned>(Calendar(ticks_).month()));
}
int DateTime::Day() const {
  return static_cast<int>(static_cast<unsigned>(Calendar(ticks_).day()));
}
int DateTime::Hour() const {
  return TimeOfDay().Hours();
}
int DateTime::Minute() const {
  return TimeOfDay().Minutes();
}
int DateTime::Second() const {
  return TimeOfDay().Seconds();
}
TimeSpan DateTime::TimeOfDay() const {
  return TimeSpan(ticks_ % kTicksPerDay);
}

DateTime DateTime::ToUtc() const {
  if (kind_ == Kind::Utc) return *this;
  // Subtracting keeps the old kind, so the result is built anew from its ticks to mark it as UTC.
  return DateTime((*this - Clock::Shared().ZoneOffset()).ticks_, Kind::Utc);
}
DateTime DateTime::ToLocal() const {
  if (kind_ == Kind::Local) return *this;
  return DateTime((*this + Clock::Shared().ZoneOffset()).ticks_, Kind::Local);
}
double DateTime::UnixSeconds() const {
  return TimeSpan(ticks_ - kUnixStart).TotalSeconds();
}
std::int64_t DateTime::UnixMilliseconds() const {
  // Truncates toward zero: 1.5 milliseconds before 1970 gives -1.
  return (ticks_ - kUnixStart) / kTicksPerMillisecond;
}

std::string DateTime::ToIso() const {
  // Recurses just once, since ToUtc returns a time of Kind::Utc.
  if (kind_ == Kind::Local) return ToUtc().ToIso();
  std::string text = ToText("yyyy-MM-ddTHH:mm:ss");
  if (const std::int64_t fraction = ticks_ % TimeSpan::kTicksPerSecond) {
    // The zeros in front matter: 50,000 ticks become "0050000" and, without the zeros at the end,
    // ".005". The fraction isn't 0 here, so a digit always remains after the point.
    text += "." + Padded(fraction, 7);
    text.erase(text.find_last_not_of('0') + 1);
  }
  return kind_ == Kind::Utc ? text + "Z" : text;
}

// Handles the pattern in runs of the same letter, whose length is the least number of digits.
// There is no way to escape the letters used for parts.
std::string DateTime::ToText(std::string_view pattern) const {
  std::string text;
  while (!pattern.empty()) {
    const char letter = pattern[0];
    const auto count = std::min(pattern.find_first_not_of(letter), pattern.size());
    switch (letter) {
      case 'y':
        // One or two letters give the year within its century, more give all of it: for 2024, "yy"
        // is 24 and "yyyy" is 2024.
        text += Padded(count > 2 ? Year() : Year() % 100, count);
        break;
      case 'M':
        text += Padded(Month(), count);
        break;
      case 'd':
        text += Padded(Day(), count);
        break;
      case 'H':
        text += Padded(Hour(), count);
        break;
      case 'h':
        // Shifts by 11 so that midnight and noon become 12 rather than 0: hour 0 gives 11 % 12 + 1
        // = 12, hour 13 gives 24 % 12 + 1 = 1.
        text += Padded((Hour() + 11) % 12 + 1, count);
        break;
      case 'm':
        text += Padded(Minute(), count);
        break;
      case 's':
        text += Padded(Second(), count);
        break;
      default:
        text += pattern.substr(0, count);
    }
    pattern.remove_prefix(count);
  }
  return text;
}

DateTime DateTime::operator+(TimeSpan span) const {
  // Sum prevents wrapping around, then the constructor limits the result to the supported years.
  return DateTime(Sum(ticks_, span.Ticks()), kind_);
}
DateTime DateTime::operator-(TimeSpan span) const {
  return *this + -span;
}
TimeSpan DateTime::operator-(DateTime other) const {
  // Can't overflow, as both counts lie between 0 and kLastTick.
  return TimeSpan(ticks_ - other.ticks_);
}
