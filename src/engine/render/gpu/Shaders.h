#pragma once

#include <string>

/// The programs for the graphics device: how things get to their place, and what colours each pixel.
namespace Shaders {
enum class Form { Mesh, Flat, Shadow, Whole };

std::string Vertex(Form form);
/// For a material's shader; empty when there is none of that name.
std::string Fragment(Form form, const std::string& shader);

/// Whether things in that shader are drawn once more, into the additional buffer.
bool HasAdditional(const std::string& shader);
} // namespace Shaders
