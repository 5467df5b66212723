#pragma once

#include <GLES2/gl2.h>

#include <filesystem>
#include <memory>
#include <ostream>
#include <string>

#include "engine/KSGraphics.h"
#include "platform/Director.h"
#include "tests/GameFolders.h"

// So that a failed comparison of colours can be read.
inline void PrintTo(const Color3B& color, std::ostream* out) {
    *out << "(" << int{color.r} << ", " << int{color.g} << ", " << int{color.b} << ")";
}

// A headless window of 1280 x 720 design units with the drawing layer on it, and the
// sample content as the package. Window and surface stay open to the end of the
// process: closing them unloads the graphics driver, whose memory then looks lost.
class DrawingTest : public GameFolders {
protected:
    DrawingTest() {
        linkContent();
        platform::View::wish.headless = true;
        director.setView(std::make_unique<platform::View>("test"));
        director.run(std::make_unique<platform::Layer>());
        graphics = KSGraphics::Instance(1280, 720, 0, 1280);
        graphics->setupArrays(director.runningLayer());
    }

    // Sweeps the pools as the frame loop does, then draws the layer.
    void endFrame() {
        graphics->removeUnusedSprite();
        director.turn(1.0f / 60);
    }

    // Of the last frame, y downward.
    static Color3B pixel(int x, int y) {
        uint8_t bytes[4] = {};
        glReadPixels(x, 719 - y, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, bytes);
        return {bytes[0], bytes[1], bytes[2]};
    }

    // Writes the last frame to NAME.png in the build folder, to be looked at.
    void savePicture(const std::string& name) {
        const std::string folder = CONTENT_FOLDER "../pictures/";
        std::filesystem::create_directories(folder);
        EXPECT_TRUE(director.savePicture(folder + name + ".png"));
    }

    platform::Director& director = platform::Director::Instance();
    KSGraphics* graphics = nullptr;

private:
    void linkContent() {
        const std::filesystem::path content = CONTENT_FOLDER;
        for (const auto& entry : std::filesystem::recursive_directory_iterator(content)) {
            const auto place = package / entry.path().lexically_relative(content);
            if (entry.is_directory())
                std::filesystem::create_directories(place);
            else
                std::filesystem::create_symlink(entry.path(), place);
        }
    }
};
