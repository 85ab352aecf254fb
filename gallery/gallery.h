#pragma once

#include <memory>
#include <string>

#include "engine/host/app.h"
#include "engine/host/headless.h"

// A few pages that show every kind of node, widget and action of the engine, and how each is written.
namespace gallery {

std::unique_ptr<engine::App> MakeApp();

// Turns through the pages of the launched gallery and saves each as NAME.png; false, and a log line, when it cannot.
bool SavePictures(engine::Headless& host, const std::string& folder);

}  // namespace gallery
