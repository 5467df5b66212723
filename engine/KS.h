#pragma once

#include <functional>
#include <string>

// The native side of the app's Java utilities.
namespace KS {

// 0 without a network, else a number that differs from one kind of network to the next.
int isConnected();

std::string getDeviceModelIdentifier();
std::string getDeviceVersion();
std::string getOS();

namespace LocalNotification {
// Comes 10 s after the given time.
void show(const std::string& text, int seconds, int id);
void cancel(int id);
std::string getGcmToken();
}  // namespace LocalNotification

}  // namespace KS
