/*
 * Forwards the game's questions and orders to Java helper classes: device and app matters go to
 * one utility class, while network, mail and notifications have their own. Method names travel as
 * text, so the compiler cannot catch a misspelling, and a renamed Java method has to be renamed
 * here as well. The language and the opening of addresses go through platform services instead.
 * The one state kept here is the cached local path.
 */
#include "engine/bridge/KS.h"

#include "platform/services/Java.h"
#include "platform/services/Language.h"
#include "platform/services/OpenUrl.h"

namespace KS {
namespace {

// Notifications are handled by the app's own activity, whose name KS.h shares with KSUI.
constexpr platform::JavaClass activity(activityClass);
constexpr platform::JavaClass mail("com/Veltra/lib/MailUrlManager");
constexpr platform::JavaClass network("com/Veltra/lib/NetworkUtility");
constexpr platform::JavaClass utility("com/Veltra/lib/NativeUtility");

constexpr int notificationDelay = 10;  // seconds

// Empty until Java has given a path that is not empty.
std::string localPathCache;

}  // namespace

// Without an answer the game still tries to connect.
int isConnected() { return network.getOr(1, "isConnected"); }
// Nothing is returned, so the caller cannot tell whether the settings came up; openSystemSettings
// does hand back an answer.
void openWifiSettings() { network.call("openWifiSettings"); }

std::string getDeviceModelIdentifier() { return utility.get<std::string>("getDeviceModelIdentifier"); }
std::string getDeviceModelName() { return utility.get<std::string>("getDeviceModelName"); }
std::string getDeviceVersion() { return utility.get<std::string>("getDeviceVersion"); }
// A fixed answer, without asking Java.
std::string getOS() { return "android"; }
int getDeviceSDK() { return utility.get<int>("getDeviceSDK"); }
bool isPhone() { return utility.get<bool>("isPhone"); }
std::string getLocalLanguage() { return platform::languageCode(); }

std::string getAppName() { return utility.get<std::string>("getAppName"); }
std::string getAppVersionNumber() { return utility.get<std::string>("getAppVersionNumber"); }
int getAppVersionCode() { return utility.get<int>("getAppVersionCode"); }
std::string getPackageIdentifier() { return utility.get<std::string>("getPackageIdentifier"); }
std::string getUniqueIdentifier() { return utility.get<std::string>("getUniqueIdentifier"); }
bool isPackageInstalled(const std::string& package) {
    return utility.get<bool>("isPackageInstalled", package);
}
int getApplicationVersion(const std::string& package) {
    return utility.get<int>("getApplicationVersion", package);
}

// Asks Java for the folder on each call, unlike getLocalPath. The slash is added in either case,
// so an empty answer turns "a.txt" into "/a.txt".
std::string getPublicPath(const std::string& file) {
    return utility.get<std::string>("getPublicPath") + "/" + file;
}

std::string getLocalPath(const std::string& file) {
    // The folder is asked for once and then reused, which spares a Java call for each path. An
    // empty answer is not remembered as final: the next call asks again.
    if (localPathCache.empty()) localPathCache = utility.get<std::string>("getLocalPath");
    return localPathCache + "/" + file;
}

void copyResourceFileToLocal(const std::string& file) { utility.call("copyResourceFileToLocal", file); }

float getDeviceVolume() { return utility.get<float>("getDeviceVolume"); }
float getVolumeStep() { return utility.get<float>("getVolumeStep"); }
// The volume is handed over as it comes, without clamping, so the caller has to keep to the range
// that Java expects; the same holds for the notification volume and the luminosity.
void setDeviceVolume(float volume) { utility.call("setDeviceVolume", volume); }
void setDeviceNotificationVolume(float volume) { utility.call("setDeviceNotificationVolume", volume); }
float getDeviceLuminosity() { return utility.get<float>("getDeviceLuminosity"); }
void setDeviceLuminosity(float luminosity) { utility.call("setDeviceLuminosity", luminosity); }
bool canVibrate() { return utility.get<bool>("canVibrate"); }
void vibrate(int duration) { utility.call("vibrate", duration); }
void preventIdleTimerSleep(bool prevent) { utility.call("preventIdleTimerSleep", prevent); }
bool openSystemSettings() { return utility.get<bool>("openSystemSettings"); }

void discardSplashScreen() { utility.call("discardSplashScreen"); }
void startSceneInitialisation() { utility.call("startSceneInitialisation"); }
void runGarbageCollector() { utility.call("runGarbageCollector"); }
// The three parts are passed on unchecked, in the order red, green, blue.
void setBackgroundColor(int red, int green, int blue) {
    utility.call("setBackgroundColor", red, green, blue);
}

void openUrl(const std::string& url) { platform::openUrl(url); }
std::string getOpenUrl() { return utility.get<std::string>("getOpenUrl"); }
void launchYoutube() { utility.call("launchYoutube"); }
void sendMail(const std::string& address, const std::string& subject, const std::string& body) {
    mail.call("sendMail", address, subject, body);
}

void LocalNotification::show(const std::string& text, int seconds, int id) {
    // The delay is added here, so callers pass the plain time: 60 seconds reach Java as 70. The id
    // is what cancel later needs to name the same notification.
    activity.call("showLocalNotification", text, seconds + notificationDelay, id);
}
void LocalNotification::cancel(int id) { activity.call("cancelLocalNotification", id); }
std::string LocalNotification::getGcmToken() { return activity.get<std::string>("getGCMToken"); }

}  // namespace KS
