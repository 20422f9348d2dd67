#pragma once

#include "engine/render/Camera.h"
#include "tools/studio/Shot.h"

/// Where the vertices of the models at and below an object stand now, or only those that hang on one joint.
std::vector<Engine::Vector3> FindVertices(Engine::SceneObject& object, const std::string& joint);

/// Places a camera so that the points fill its picture as the shot asks.
void Frame(Engine::Camera& camera, const Shot& shot, const std::vector<Engine::Vector3>& points);
