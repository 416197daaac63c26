#pragma once

#include <chrono>
#include <cstdio>
#include <map>
#include <sstream>
#include <string>

#include "common/system/DateTime.h"

namespace quorvel {

// Texts of weather files for tests.

inline const std::string EPWHeader =
    "LOCATION,Springfield,XY,USA,TMY3,1,39.83,-104.65,-7.0,1650.0\nDESIGN CONDITIONS,0\nTYPICAL/EXTREME PERIODS,0\n"
    "GROUND TEMPERATURES,1,.5,,1800,900,1,2,3,4,5,6,7,8,9,10,11,12\nHOLIDAYS/DAYLIGHT SAVINGS,No,0,0,0\n"
    "COMMENTS 1,\nCOMMENTS 2,\nDATA PERIODS,1,1,Data,Sunday, 1/ 1,12/31\n";

// Fields of an EPW line, counted from 1.
enum EPWField {
  Bulb = 7,
  Dew,
  Humid,
  Press,
  Infrared = 13,
  Global,
  Diffuse = 16,
  Dir = 21,
  Speed,
  Cover,
  Rain = 34,
  Hours
};

// A dark, dry hour at 20 °C, 50 %, 837 hPa and 3 m/s from the west, but for the changes.
inline std::string EPWLine(std::map<int, std::string> changes = {}, int fields = 35) {
  changes.insert({{6, "?9?9"}, {Bulb, "20.0"}, {Dew, "9.3"}, {Humid, "50"}, {Press, "83700"}, {Infrared, "333"}});
  changes.insert({{Dir, "270"}, {Speed, "3.0"}, {Cover, "5"}, {Rain, "999.0"}, {Hours, "99.0"}});
  std::string line = "1995";
  for (int field = 2; field <= fields; ++field) line += "," + (changes.contains(field) ? changes[field] : "0");
  return line + "\n";
}

inline DateTime At(int month, int day, int hour, int minute = 0) {
  return MakeDateTime(2018, month, day, hour, minute);
}

// A file of such lines, each with the month, day and hour of its place.
inline std::string EPWText(const std::string& lines) {
  std::istringstream in(lines);
  std::string text = EPWHeader;
  DateTime start = At(1, 1, 0);
  for (std::string line; std::getline(in, line); start += std::chrono::hours(1)) {
    const std::string date = DateText(start), hour = std::to_string(std::stoi(TimeText(start)) + 1);
    if (line.starts_with("1995,0,0,0"))
      line.replace(0, 10, "1995," + date.substr(3, 2) + "," + date.substr(0, 2) + "," + hour);
    text += line + "\n";
  }
  return text;
}

inline const std::string TRYHeader =
    "A test reference year\nStation Potsdam today\n Latitude   52.38 degrees north ; Longitude 13.07 degrees east ; "
    "Height 81 m\n" +
    std::string(21, '\n');

inline std::string TRYLine(int day, int month, int hour, double celsius = 20, double rain = 0, int direct = 100) {
  char line[128];
  std::snprintf(line, sizeof line,
                "4%2d%2d%2d 0.50 230  5.7  9.9 70 %4.1f 1000.0 %5.1f 0.50 %4d   40   12000 -285  251\n", day, month,
                hour, rain, celsius, direct);
  return line;
}

inline const std::string CSVText =
    "date,time,direct,diffuse,longwave,T,RH,speed,direction,rain\n"
    "01.07.2023,12:30:00,600,110,380,294.15,48,2.5,180,0.4\n"
    "1.7.2023,12:00:00,500,100,370,293.15,50,2,170,0\n";

}  // namespace quorvel
