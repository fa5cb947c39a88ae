#pragma once
#include <filesystem>
#include <string>

#include "engine/render/mesh.h"

// Importers for other programs' files, converted to this game's left-handed space. A file that
// can't be used gives an empty mesh and the reason in `problem`.

/// glTF 2.0, as text (.gltf, with its .bin beside it or inside) or in one piece (.glb): all meshes
/// of its scene in place, with colours, materials as parts and the first skin's bones.
MeshData readGltf(const std::filesystem::path& file, std::string& problem);
/// Wavefront .obj: faces of any number of corners.
MeshData readObj(const std::string& text, std::string& problem);
