#include "engine/text/AppText.h"

#include <gtest/gtest.h>

TEST(AppText, TrimsAndCompares) {
    EXPECT_EQ(app::TrimStr("\t a b\r\n"), "a b");
    EXPECT_EQ(app::TrimStr("   "), "");
    EXPECT_EQ(app::TrimLeftStr(" \ta "), "a ");
    EXPECT_EQ(app::TrimRightStr(" a \n"), " a");
    EXPECT_EQ(app::TrimLeftStr("   "), "   ");

    EXPECT_EQ(app::CompareNoCase("abc", "ABD"), -1);
    EXPECT_EQ(app::CompareNoCase("b", "aa"), -1);  // the shorter one comes first
    EXPECT_EQ(app::CompareNoCase("Zombie", "zOMBIE"), 0);
    EXPECT_EQ(app::Format("%s", std::string(3000, 'x').c_str()).size(), 3000u);
}
