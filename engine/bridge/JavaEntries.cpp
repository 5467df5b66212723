/*
 * Receives reports from Java and queues each one for the game's next frame, so that KS and
 * InAppWrapper do their work on the game's thread and not on the calling one. The numbers are
 * copied into the queued task.
 */
#include "engine/bridge/JavaEntries.h"

#include "engine/bridge/InAppWrapper.h"
#include "engine/bridge/KS.h"
#include "platform/GameThread.h"

using platform::GameThread::runNextFrame;

void Java_com_Veltra_lib_NetworkUtility_notifySuccess(JNIEnv*, jclass, jint id) {
    runNextFrame([=] { KS::notifySuccess(id); });
}

void Java_com_Veltra_lib_NetworkUtility_notifyError(JNIEnv*, jclass, jint id, jint code) {
    runNextFrame([=] { KS::notifyError(id, code); });
}

void Java_com_Veltra_lib_NetworkUtility_notifyProgressUpdate(JNIEnv*, jclass, jint id, jfloat progress) {
    runNextFrame([=] { KS::notifyProgressUpdate(id, progress); });
}

void Java_com_Veltra_lib_NetworkUtility_notifyLengthResolved(JNIEnv*, jclass, jint id, jint length) {
    runNextFrame([=] { KS::notifyLengthResolved(id, length); });
}

void Java_com_Veltra_lib_InAppManager_notifyInAppEvent(JNIEnv* environment, jclass, jstring event, jstring) {
    // The text is copied out before queueing, because a jstring is a local reference that ends
    // with this call. The second text is ignored.
    runNextFrame(
        [event = platform::textOf(environment, event)] { InAppWrapper::notifyInAppEventNative(event); });
}

void Java_com_Veltra_modules_NativeUtility_notifyMemoryWarning(JNIEnv*, jclass) {}
void Java_com_Veltra_modules_NativeUtility_notifyVolumeChanged(JNIEnv*, jclass) {}
void Java_com_Veltra_modules_NativeUtility_notifyUrlOpened(JNIEnv*, jclass, jstring) {}
