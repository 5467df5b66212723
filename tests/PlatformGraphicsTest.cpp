/*
 * Draws a red rectangle with text in it and checks a pixel inside and one ten below its edge.
 */
#include "tests/DrawingTest.h"

TEST_F(DrawingTest, DrawsShapesAndTexts) {
    graphics->setColor(0xFF0000);
    graphics->fillRect(100, 100, 200, 100);
    graphics->setColor(0xFFFFFF);
    graphics->drawString(200, 150, "Hello 안녕하세요", ALIGN_CENTER);
    endFrame();
    savePicture("shapes");
    EXPECT_EQ(pixel(110, 110), (Color3B{255, 0, 0}));
    EXPECT_EQ(pixel(110, 210), (Color3B{0, 0, 0}));
}
