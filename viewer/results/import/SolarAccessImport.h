#pragma once

#include <string>

namespace quorvel {

// The header (.SI) of a solar-access analysis of the kernel; its values stand in the .SD file of the same name.
struct SolarAccessHeader {
  enum { Unreadable = 0, Area = 1, Point = 2 };
  int type = Unreadable;
  int columns = 0, rows = 0;
  float resolution = 0;  // m
  float minimum = 0, maximum = 0;
  std::string title, keyTitle, unit, date, time;
  float rotation = 0;  // degrees
};

SolarAccessHeader ReadSolarAccessHeader(const std::string& name);

// Make GlobalMap the map of an area, or the diagram of days and hours of a point. With false the map is unchanged.
bool ConvertSolarAccess2DFile(const std::string& name, bool setTitles, bool ask);
bool ConvertSolarAccessPointFile(const std::string& name, bool setTitles, bool ask);

// Before other data go into such a map: its mark of missing values, its key of shade and its axes of days and hours,
// which know no north, would spoil them.
void DropSolarAccessStyle();

// Asks, converts a file of either kind and shows the map.
bool ImportSolarAccessFile(const std::string& name);

}  // namespace quorvel
