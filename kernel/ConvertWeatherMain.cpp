#include <iostream>

#include "kernel/boundary/weather/ConvertWeather.h"

int main(int argc, char** argv) { return quorvel::ConvertWeather({argv + 1, argv + argc}, std::cout, std::cerr); }
