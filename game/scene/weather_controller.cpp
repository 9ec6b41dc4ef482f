/*
 * Makes SyncWeather callable by name; the call hands its four values on to SetData.
 */
#include "game/scene/weather_controller.h"

void WeatherController::ListCalls(CallList& calls) {
  calls.Add("SyncWeather", &WeatherController::SyncWeather);
}

void WeatherController::Sync() {}
void WeatherController::SetData(float, float, float, float) {}
void WeatherController::StartNowEvent() {}
