/*
 * Keeps the latest registered factory in one pointer, which is null until SetAppFactory runs.
 */
#include "engine/host/app.h"

namespace engine {
namespace {

AppFactory g_factory = nullptr;

}  // namespace

void SetAppFactory(AppFactory factory) {
    g_factory = factory;
}

std::unique_ptr<App> MakeRegisteredApp() {
    return g_factory ? g_factory() : nullptr;
}

}  // namespace engine
