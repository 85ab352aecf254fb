#pragma once

#include "tools/draw_assets/formula.h"

namespace art {

// One formula being worked out: its names, and its first fault.
struct Context {
    const Scope& scope;
    std::string fault;

    std::string Fault(const std::string& what);  // answers a harmless value with which to go on
    double Number(const std::string& value);
    std::string Result(double number);
};

using Arguments = std::vector<std::string>;

// The functions that formulas can call; assets/README.md lists them.
std::string Call(const std::string& name, const Arguments& arguments, Context& context);

}  // namespace art
