#pragma once
#include <filesystem>
#include <string>

#include "engine/render/mesh.h"

// Meshes from modelling programs. Both answer an empty mesh and what is wrong in `problem` when a
// file can't be used. What counts x the other way round is turned into this game's space.

/// glTF 2.0, as text (.gltf, with its .bin beside it or inside) or in one piece (.glb): all meshes
/// of its scene in place, with colours, materials as parts and the first skin's bones.
MeshData readGltf(const std::filesystem::path& file, std::string& problem);
/// Wavefront .obj: faces of any number of corners.
MeshData readObj(const std::string& text, std::string& problem);
