#pragma once

#include <map>
#include <string>
#include <vector>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/GameManager.h"
#include "engine/KSGraphics.h"
#include "tests/GameFolders.h"
#include "tests/TableFile.h"

// Records of the account over small design tables that the test writes itself. The
// rosters are empty.
class RecordTest : public GameFolders {
protected:
    // A row by its cells that aren't 0.
    using Row = std::map<int, int>;

    void writeTable(const std::string& name, const std::vector<Row>& rows,
                    const std::vector<std::vector<std::string>>& texts = {}) {
        constexpr int columns = 40;
        std::vector<std::vector<int>> numbers;
        for (const Row& row : rows) {
            auto& cells = numbers.emplace_back(columns);
            for (const auto& [column, value] : row) cells[column] = value;
        }
        writePackage("res/Data/" + name + ".dat", TableFile::grid(numbers, texts));
    }

    // After the last table is written.
    void loadTables() {
        static platform::Layer* const layer = new platform::Layer;  // the title puts its film there
        KSGraphics::Instance()->layer = layer;
        KSGraphics::Instance()->setLanguage(0);
        GameManager::loadExcelData();
        account = UserDataManager::Instance();
    }

    static void set(PlayerInfo& record, int id, int kind, int level) {
        record.set(PLAYER_ID, id);
        record.set(PLAYER_KIND, kind);
        record.set(PLAYER_LEVEL, level);
    }

    UserDataManager* account = nullptr;
};
