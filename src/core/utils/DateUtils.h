/*
 * Answers month names and lengths from a constant table, and leaves the leap year rule to
 * std::chrono. Month indices go straight into that table, so its order matters.
 */
#pragma once

#include <array>
#include <chrono>

namespace DateUtils {
/// From here data assets count when something was last changed.
inline constexpr std::chrono::sys_days EPOCH = std::chrono::year(2020) / 1 / 1;

struct MonthData {
    const char* name;
    int numDays;
    int numDaysLeapYear;
};

inline constexpr std::array<MonthData, 12> MONTHS{{{"january", 31, 31},
                                                   {"february", 28, 29},
                                                   {"march", 31, 31},
                                                   {"april", 30, 30},
                                                   {"may", 31, 31},
                                                   {"june", 30, 30},
                                                   {"july", 31, 31},
                                                   {"august", 31, 31},
                                                   {"september", 30, 30},
                                                   {"october", 31, 31},
                                                   {"november", 30, 30},
                                                   {"december", 31, 31}}};

// January is month 0.

inline const char* GetMonthName(int monthIndex)
{
    // at() throws std::out_of_range for 12 and above. A negative index becomes a huge size_t and
    // throws as well.
    return MONTHS.at(size_t(monthIndex)).name;
}

inline bool GetIsLeapYear(int year)
{
    // By the Gregorian rule: 2024 and 2000 are leap years, 1900 and 2023 are not.
    return std::chrono::year(year).is_leap();
}

inline int GetDaysInMonth(int monthIndex, int year)
{
    const MonthData& month = MONTHS.at(size_t(monthIndex));
    // Month 1 gives 29 days in 2024 and 28 in 2023; for the other months both numbers are the
    // same.
    return GetIsLeapYear(year) ? month.numDaysLeapYear : month.numDays;
}
} // namespace DateUtils
