#pragma once

#include <functional>
#include <string>
#include <string_view>

// The native side of the app's Java utilities. What the Java side lacks does
// nothing, or is answered with 0 or an empty text.
namespace KS {

inline constexpr std::string_view activityClass = "com/Veltra/harrowline2/AppActivity";

// 0 without a network, else a number that differs from one kind of network to the next.
int isConnected();
void openWifiSettings();

std::string getDeviceModelIdentifier();
std::string getDeviceModelName();
std::string getDeviceVersion();
std::string getOS();
int getDeviceSDK();
bool isPhone();
std::string getLocalLanguage();

std::string getAppName();
std::string getAppVersionNumber();
int getAppVersionCode();
std::string getPackageIdentifier();
std::string getUniqueIdentifier();
bool isPackageInstalled(const std::string& package);
int getApplicationVersion(const std::string& package);

std::string getPublicPath(const std::string& file);
std::string getLocalPath(const std::string& file);
void copyResourceFileToLocal(const std::string& file);

float getDeviceVolume();
float getVolumeStep();
void setDeviceVolume(float volume);
void setDeviceNotificationVolume(float volume);
float getDeviceLuminosity();
void setDeviceLuminosity(float luminosity);
bool canVibrate();
void vibrate(int duration);
void preventIdleTimerSleep(bool prevent);
bool openSystemSettings();

void discardSplashScreen();
void startSceneInitialisation();
void runGarbageCollector();
void setBackgroundColor(int red, int green, int blue);

void openUrl(const std::string& url);
std::string getOpenUrl();  // the address that opened the app
void launchYoutube();
void sendMail(const std::string& address, const std::string& subject, const std::string& body);

namespace LocalNotification {
// Comes 10 s after the given time.
void show(const std::string& text, int seconds, int id);
void cancel(int id);
std::string getGcmToken();
}  // namespace LocalNotification

// Lets the Java side fetch a file. It reports by the download's id; the callbacks
// run on the game's thread, in a later frame.
void downloadFile(const std::string& url, const std::string& path, std::function<void()> onSuccess,
                  std::function<void(int code)> onError, std::function<void(float progress)> onProgress,
                  std::function<void(int length)> onSizeReceived);
void notifySuccess(int id);
void notifyError(int id, int code);
void notifyProgressUpdate(int id, float progress);
void notifyLengthResolved(int id, int length);

}  // namespace KS
