#pragma once

#include <cstdint>
#include <string_view>

namespace platform {

// A program from a vertex and a fragment file of the package, with the
// attributes position 0, colour 1 and texture coordinate 2. A file that is
// missing or wrong leaves the renderer's own program in its place, which draws
// texture times colour.
class Shader {
public:
    // From source texts; 0 when they don't compile, which the log explains.
    static uint32_t build(std::string_view vertexSource, std::string_view fragmentSource);

    Shader(std::string_view vertexFile, std::string_view fragmentFile);
    ~Shader();
    Shader(const Shader&) = delete;
    Shader& operator=(const Shader&) = delete;

    uint32_t number() const { return program; }

private:
    uint32_t program = 0;
};

}  // namespace platform
