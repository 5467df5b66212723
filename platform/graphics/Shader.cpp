/*
 * Reads two shader sources from the package, compiles and links them, and owns the program until
 * the object dies. A failure along the way leaves number 0, which a material takes as the
 * renderer's own shader, so callers can use the number unchecked.
 */
#include "platform/graphics/Shader.h"

#include <GLES2/gl2.h>

#include <string>

#include "platform/services/Files.h"
#include "platform/services/Log.h"

namespace platform {

namespace {

uint32_t compile(uint32_t kind, std::string_view source) {
    const uint32_t shader = glCreateShader(kind);
    const char* text = source.data();
    // The length goes along because a string_view need not end in a null byte.
    const int length = static_cast<int>(source.size());
    glShaderSource(shader, 1, &text, &length);
    glCompileShader(shader);
    return shader;
}

std::string sourceOf(std::string_view file) {
    const std::optional<ByteBuffer> source = Files::readPackageFile(file);
    if (!source) {
        log(LogPriority::Error, "Shader", std::string(file) + " is missing");
        return {};
    }
    return {source->begin(), source->end()};
}

}  // namespace

uint32_t Shader::build(std::string_view vertexSource, std::string_view fragmentSource) {
    const uint32_t vertex = compile(GL_VERTEX_SHADER, vertexSource);
    const uint32_t fragment = compile(GL_FRAGMENT_SHADER, fragmentSource);
    const uint32_t program = glCreateProgram();
    glAttachShader(program, vertex);
    glAttachShader(program, fragment);
    // Attribute places take effect at the next link, so they are bound before it.
    glBindAttribLocation(program, 0, "a_position");
    glBindAttribLocation(program, 1, "a_color");
    glBindAttribLocation(program, 2, "a_texCoord");
    glLinkProgram(program);
    // Attached shaders are only marked here and go when the program is deleted.
    glDeleteShader(vertex);
    glDeleteShader(fragment);

    // A shader that didn't compile makes the link fail too, so this one check covers all three
    // steps.
    int linked = GL_FALSE;
    glGetProgramiv(program, GL_LINK_STATUS, &linked);
    if (linked) return program;

    char reason[1024] = "";
    glGetProgramInfoLog(program, sizeof reason, nullptr, reason);
    log(LogPriority::Error, "Shader", reason);
    glDeleteProgram(program);
    return 0;
}

Shader::Shader(std::string_view vertexFile, std::string_view fragmentFile) {
    const std::string vertex = sourceOf(vertexFile);
    const std::string fragment = sourceOf(fragmentFile);
    if (!vertex.empty() && !fragment.empty()) program = build(vertex, fragment);
}

Shader::~Shader() {
    if (program) glDeleteProgram(program);
}

}  // namespace platform
