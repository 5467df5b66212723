/*
 * Hands the address to the Java side; without a handler for the method nothing happens.
 */
#include "platform/services/OpenUrl.h"

#include "platform/services/Java.h"

namespace platform {

void openUrl(const std::string& url) {
    Java::Instance().call("com/Veltra/lib/MailUrlManager", "openUrl", "(Ljava/lang/String;)V", {url});
}

}  // namespace platform
