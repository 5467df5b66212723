/*
 * Checks the calls between the game and Java in both directions, with a Java instance that records
 * calls and gives the answers registered for them. Calls out are compared by class, method,
 * signature and arguments. Calls in go straight to the exported entry functions, and what they
 * report reaches the game's callbacks only when GameThread::runWaiting is called. The rest covers
 * the texts that stand in for typed values in Java arrays, and the store's products and events
 * built on them. Registered answers stay in the instance, so a default has to be asked for before
 * its answer is set.
 */
#include <gtest/gtest.h>

#include <thread>

#include "Classes/Game/Sdk/OneStoreIAP.h"
#include "engine/bridge/InAppWrapper.h"
#include "engine/bridge/JavaArrays.h"
#include "engine/bridge/JavaEntries.h"
#include "engine/bridge/KS.h"
#include "platform/GameThread.h"
#include "platform/services/Java.h"
#include "platform/services/Log.h"

namespace {

using platform::Java;
using platform::JavaArguments;
using platform::JavaValue;
using Texts = std::vector<std::string>;

constexpr auto activity = "com/Veltra/harrowline2/AppActivity";
constexpr auto mail = "com/Veltra/lib/MailUrlManager";
constexpr auto network = "com/Veltra/lib/NetworkUtility";
constexpr auto store = "com/Veltra/lib/InAppManager";
constexpr auto utility = "com/Veltra/lib/NativeUtility";

// Looks at the newest recorded call only, so it must directly follow the call it checks. The
// signature counts as much as the name, since Java finds a method by both.
void expectLastCall(std::string_view className, std::string_view method, std::string_view signature,
                    const JavaArguments& arguments) {
    const platform::JavaCall& call = Java::Instance().calls.back();
    EXPECT_EQ(call.className, className) << method;
    EXPECT_EQ(call.method, method);
    EXPECT_EQ(call.signature, signature) << method;
    EXPECT_EQ(call.arguments, arguments) << method;
}

TEST(PlatformBridge, CallsTheJavaSide) {
    KS::openWifiSettings();
    expectLastCall(network, "openWifiSettings", "()V", {});
    KS::setDeviceVolume(0.5f);
    expectLastCall(utility, "setDeviceVolume", "(F)V", {0.5f});
    KS::preventIdleTimerSleep(true);
    expectLastCall(utility, "preventIdleTimerSleep", "(Z)V", {true});
    KS::openUrl("a");
    expectLastCall(mail, "openUrl", "(Ljava/lang/String;)V", {"a"});
    KS::LocalNotification::show("a", 5, 7);  // comes 10 s later than asked
    expectLastCall(activity, "showLocalNotification", "(Ljava/lang/String;II)V", {"a", 15, 7});
    // The number 2 reaches Java as a text, because the array holds nothing else.
    InAppWrapper::requestProductsData({"a", 2});
    expectLastCall(store, "requestProductsData", "([Ljava/lang/String;)V", {Texts{"a", "2"}});
}

TEST(PlatformBridge, ReadsTheAnswerOrItsDefault) {
    struct {
        std::function<JavaValue()> ask;
        const char* className;
        const char* method;
        const char* signature;
        JavaValue missing;
        JavaValue answer;
    } cases[] = {
        // The game could never connect if a missing method meant no network.
        {[] { return KS::isConnected(); }, network, "isConnected", "()I", 1, 0},
        {[] { return KS::isPhone(); }, utility, "isPhone", "()Z", false, true},
        {[] { return KS::getDeviceVolume(); }, utility, "getDeviceVolume", "()F", 0.0f, 0.5f},
        {[] { return KS::getApplicationVersion("a"); }, utility, "getApplicationVersion",
         "(Ljava/lang/String;)I", 0, 12},
        {[] { return KS::LocalNotification::getGcmToken(); }, activity, "getGCMToken", "()Ljava/lang/String;",
         "", "token"},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(c.ask(), c.missing) << c.method;
        // The answer is copied into the callback, which the Java instance can keep after the table
        // of cases is gone.
        Java::Instance().answer(c.className, c.method, c.signature,
                                [answer = c.answer](const auto&) { return answer; });
        EXPECT_EQ(c.ask(), c.answer) << c.method;
    }
}

// The notify calls below expect the downloads to be numbered from 0 in the order they were asked
// for. Another download earlier in the same run would shift these numbers.
TEST(PlatformBridge, ReportsDownloadsInALaterFrameOnTheGamesThread) {
    constexpr auto notifyLength = Java_com_Veltra_lib_NetworkUtility_notifyLengthResolved;
    constexpr auto notifyProgress = Java_com_Veltra_lib_NetworkUtility_notifyProgressUpdate;
    constexpr auto notifySuccess = Java_com_Veltra_lib_NetworkUtility_notifySuccess;
    constexpr auto notifyError = Java_com_Veltra_lib_NetworkUtility_notifyError;

    // The length is known before the call that asks for the download has returned.
    Java::Instance().answer(network, "downloadFile", "(ILjava/lang/String;Ljava/lang/String;)V",
                            [&](const JavaArguments& arguments) {
                                // Java gets the download's number as its first argument and
                                // reports back with it while downloadFile is still running. The
                                // callbacks must therefore be stored before Java is called. The
                                // second download has no callback for the length, so its report
                                // goes unheard.
                                notifyLength(nullptr, nullptr, std::get<int>(arguments.at(0)), 90);
                                return JavaValue();
                            });
    std::vector<std::string> heard;
    KS::downloadFile(
        "url", "path", [&] { heard.push_back("done"); }, nullptr,
        [&](float progress) { heard.push_back("progress " + std::to_string(progress)); },
        [&](int length) { heard.push_back("length " + std::to_string(length)); });
    const auto onError = [&](int code) { heard.push_back("error " + std::to_string(code)); };
    KS::downloadFile("url", "path", nullptr, onError, nullptr, nullptr);

    // The reports come from another thread, which has ended before heard is read. That the list is
    // still empty then shows that they were queued and not run over there.
    std::thread([&] {
        notifyProgress(nullptr, nullptr, 0, 0.5f);
        notifySuccess(nullptr, nullptr, 0);
        // Download 1 has no callback for success, so nothing is heard, yet its error must still
        // get through afterwards.
        notifySuccess(nullptr, nullptr, 1);
        notifyError(nullptr, nullptr, 1, 404);
        notifyError(nullptr, nullptr, 2, 404);  // of no download
    }).join();
    EXPECT_EQ(heard, Texts());

    platform::GameThread::runWaiting();
    EXPECT_EQ(heard, (Texts{"length 90", "progress 0.500000", "done", "error 404"}));
}

// The type from Java is one higher than the event the listener hears: 1 becomes 0, 2 becomes 1 and
// 10 becomes 9. The types 0 and 11 lie outside this range and are dropped, so five calls lead to
// three events.
TEST(OneStoreIAP, TellsOfItsEventsInALaterFrame) {
    struct Listener : oneinapp::OneStoreInAppListener {
        void onInAppEvent(int event, const std::string& text) override {
            heard += std::to_string(event) + text + " ";
        }
        std::string heard;
    } listener;
    oneinapp::OneStoreIAP::setOneInAppListener(&listener);
    const std::string text = "a";
    for (const int type : {0, 1, 10, 11})
        Java_com_one_iap_OneInAppManager_notifyInAppEventType(nullptr, nullptr, type, &text);
    // Without a text the listener gets an empty one, hence the "1 " with nothing after the number.
    Java_com_one_iap_OneInAppManager_notifyInAppEventType(nullptr, nullptr, 2, nullptr);
    EXPECT_EQ(listener.heard, "");
    platform::GameThread::runWaiting();
    EXPECT_EQ(listener.heard, "0a 9a 1 ");
    // The listener is a local of this test and has to be taken off before it goes out of scope.
    oneinapp::OneStoreIAP::setOneInAppListener(nullptr);

    EXPECT_EQ(oneinapp::OneStoreIAP::requestPayment("gold", "7"), "") << "there is no such store here";
    platform::Java::Instance().answer("com/one/iap/OneInAppManager", "requestCommand",
                                      "(ILjava/lang/String;I)Ljava/lang/String;",
                                      [](const auto&) { return std::string("done"); });
    EXPECT_EQ(oneinapp::OneStoreIAP::requestCommand(3, "gold", 0), "done");
}

// A tag in brackets fixes the type, and a value that does not fit it gives zero or false, as in
// "[Int]x". Without a complete tag the spelling decides: the whole text must be a number, with no
// space or plus in front. "0" becomes a number, but "0.0" stays a text.
TEST(JavaArrays, TellTheTypeOfAText) {
    const std::pair<const char*, Value> cases[] = {
        {"[Str]12", "12"},
        {"[Int]12", 12},
        {"[Int]x", 0},
        {"[Flo]0.5", 0.5f},
        {"[Boo]true", true},
        {"[Boo]", false},
        {"[Int", "[Int"},
        {"", ""},
        {"false", false},
        {"0", 0},
        {"-12", -12},
        {"1.5", 1.5f},
        {"0.0", "0.0"},
        {"-1.5e+3", -1500.0f},
        {"3 jewels", "3 jewels"},  // a product's title stays whole
        {" 1.5", " 1.5"},
        {"+1.5", "+1.5"},
        {"0x1p3", "0x1p3"},
        {"Infinity", "Infinity"},
    };
    for (const auto& [text, expected] : cases) EXPECT_TRUE(ObjectFromString(text) == expected) << text;
}

// A list or dictionary inside a list leaves only the name of its kind, so its content cannot come
// back. The way back is therefore compared for the first four values, which regain their types
// from their spelling.
TEST(JavaArrays, HoldListsAndDictionaries) {
    const ValueList list{true, 3, 0.5f, "text", ValueList{1}, ValueMap{{"a", 1}}};
    EXPECT_EQ(jobjectArrayFromList(list), (Texts{"true", "3", "0.500000", "text", "Array", "Dictionary"}));
    EXPECT_TRUE(ListFromjobjectArray({"true", "3", "0.500000", "text"}) ==
                ValueList(list.begin(), list.begin() + 4));

    const ValueMap dictionary{{"a", 1}, {"b", "text"}};
    EXPECT_EQ(jobjectArrayFromDictionary(dictionary), (Texts{"a", "1", "b", "text"}));
    // Keys and values take turns, so a last key without a value is left out.
    EXPECT_TRUE(DictionaryFromjobjectArray({"a", "1", "b", "text", "no value"}) == dictionary);
    EXPECT_TRUE(DictionaryFromjobjectArray({}).empty());
}

// The ids are asked for first, then the details of each id, whose pairs become a dictionary stored
// under that id. The price "1.5" turns into a number on the way. The check for an empty result
// only works before the answers are registered.
TEST(InAppWrapper, CollectsTheProducts) {
    EXPECT_TRUE(InAppWrapper::getProductsInfos().empty());

    Java::Instance().answer(store, "getProductsIds", "()[Ljava/lang/String;",
                            [](const auto&) { return Texts{"gold", "gems"}; });
    Java::Instance().answer(store, "getProductsInfos", "(Ljava/lang/String;)[Ljava/lang/String;",
                            [](const JavaArguments& arguments) {
                                return Texts{"title", std::get<std::string>(arguments.at(0)), "price", "1.5"};
                            });
    const ValueMap expected{{"gold", ValueMap{{"title", "gold"}, {"price", 1.5f}}},
                            {"gems", ValueMap{{"title", "gems"}, {"price", 1.5f}}}};
    EXPECT_TRUE(InAppWrapper::getProductsInfos() == expected);
}

TEST(InAppWrapper, LogsEventsWithoutTheirArgument) {
    std::string log;
    // The reader writes into a local string, so it must be taken off again before this test ends.
    platform::setLogReader([&](auto, std::string_view tag, std::string_view text) {
        log.append(tag).append(": ").append(text).append("\n");
    });
    const std::string event = "bought", receipt = "secret";
    // The expected log names the event but holds nothing of the receipt.
    Java_com_Veltra_lib_InAppManager_notifyInAppEvent(nullptr, nullptr, &event, &receipt);
    // A null event is still logged, with an empty name.
    Java_com_Veltra_lib_InAppManager_notifyInAppEvent(nullptr, nullptr, nullptr, nullptr);
    platform::GameThread::runWaiting();
    platform::setLogReader({});
    EXPECT_EQ(log,
              "InAppWrapper: Notifying in app event : bought\nInAppWrapper: Notifying in app event : \n");
}

}  // namespace
