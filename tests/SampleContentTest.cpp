/*
 * Loads each .gap set of the content folder in turn and checks that all names in it have found
 * their slot and that all its image objects have a picture.
 */
#include <filesystem>

#include "tests/DrawingTest.h"

// The packer has its own reading of the formats: what it writes and the game loads
// has to come out whole.
TEST_F(DrawingTest, SampleSetsLoadWithAllThatTheyName) {
    for (const auto& file : std::filesystem::directory_iterator(CONTENT_FOLDER "res/Ani")) {
        if (file.path().extension() != ".gap") continue;
        const std::string name = file.path().stem();
        SCOPED_TRACE(name);
        KSAnimationInfo* ani = graphics->loadAniData(name, 1, true, false, true);
        // A set that doesn't load ends the whole test, since the checks below read through the
        // pointer.
        ASSERT_TRUE(ani);
        // A slot below 0 means that the name has led to nothing.
        for (size_t i = 0; i < ani->groupNames.size(); ++i) EXPECT_GE(ani->groupSlots[i], 0);
        for (size_t i = 0; i < ani->linkNames.size(); ++i) EXPECT_GE(ani->linkSlots[i], 0);
        for (size_t i = 0; i < ani->particleNames.size(); ++i) EXPECT_GE(ani->particleSlots[i], 0);

        for (int row = 0; row < std::ssize(ani->subs); ++row) {
            for (int frame = 0; frame < std::ssize(ani->subs[row].frames); ++frame) {
                const auto& objects = ani->subs[row].frames[frame].objects;
                for (int i = 0; i < std::ssize(objects); ++i) {
                    // Only image objects have a picture to ask for.
                    if (!objects[i].isImage()) continue;
                    const KSImage* image = graphics->getImage(ani, row, frame, i);
                    EXPECT_TRUE(image && image->width > 0) << row << '/' << frame << " object " << i;
                }
            }
        }
        // Freed before the next set, so that they don't pile up.
        graphics->freeAniData(ani, true);
    }
}
