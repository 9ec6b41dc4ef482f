// Points in time and spans between them, in ticks of 100 nanoseconds. Out-of-range results are clamped.
#pragma once

class TimeSpan {
 public:
  static constexpr std::int64_t kTicksPerSecond = 10'000'000;

  constexpr TimeSpan() = default;
  constexpr explicit TimeSpan(std::int64_t ticks) : ticks_(ticks) {}
  static TimeSpan FromDays(double days);
  static TimeSpan FromHours(double hours);
  static TimeSpan FromMinutes(double minutes);
  static TimeSpan FromSeconds(double seconds);
  static TimeSpan FromMilliseconds(double milliseconds);

  // The parts of the span: 2, 3, 4 and 5 for "2 days, 03:04:05". All are negative if the span is.
  int Days() const;
  int Hours() const;
  int Minutes() const;
  int Seconds() const;

  double TotalDays() const;
  double TotalHours() const;
  double TotalSeconds() const;
  double TotalMilliseconds() const;
  constexpr std::int64_t Ticks() const { return ticks_; }

  TimeSpan operator-() const;
  TimeSpan operator+(TimeSpan other) const;
  TimeSpan operator-(TimeSpan other) const;
  auto operator<=>(const TimeSpan&) const = default;

 private:
  std::int64_t ticks_ = 0;
};

class DateTime {
 public:
  enum class Kind { None, Utc, Local };

  constexpr DateTime() = default;  // the start of year 1, which means "unset"
  constexpr explicit DateTime(std::int64_t ticks, Kind kind = Kind::None)
      : ticks_(std::clamp(ticks, std::int64_t{0}, kLastTick)), kind_(kind) {}
  DateTime(int year, int month, int day, int hour = 0, int minute = 0, int second = 0,
           Kind kind = Kind::None);
  static DateTime FromUnixSeconds(double seconds);  // UTC
  static DateTime FromUnixMilliseconds(std::int64_t milliseconds);
  static std::optional<DateTime> FromIso(std::string_view text);

  int Year() const;
  int Month() const;
  int Day() const;
  int Hour() const;
  int Minute() const;
  int Second() const;
  TimeSpan TimeOfDay() const;
  constexpr std::int64_t Ticks() const { return ticks_; }
  constexpr Kind GetKind() const { return kind_; }

  DateTime ToUtc() const;    // uses the time zone of Clock::Shared(); Kind::None counts as local
  DateTime ToLocal() const;  // Kind::None counts as UTC
  double UnixSeconds() const;
  std::int64_t UnixMilliseconds() const;
  // ISO 8601, with a fraction only if it isn't 0, and with "Z" for UTC. Local times are converted to UTC.
  std::string ToIso() const;
  // Uses a pattern such as "yyyy-MM-dd_hh-mm-ss". hh is the hour from 1 to 12, HH from 0 to 23.
  std::string ToText(std::string_view pattern) const;

  // Arithmetic and comparisons ignore the kind: they don't convert between time zones.
  DateTime operator+(TimeSpan span) const;
  DateTime operator-(TimeSpan span) const;
  TimeSpan operator-(DateTime other) const;
  std::strong_ordering operator<=>(const DateTime& other) const { return ticks_ <=> other.ticks_; }
  bool operator==(const DateTime& other) const { return ticks_ == other.ticks_; }

 private:
  static constexpr std::int64_t kLastTick = 3'155'378'975'999'999'999;  // the end of year 9999
  std::int64_t ticks_ = 0;
  Kind kind_ = Kind::None;
};
