#pragma once

#include "engine/layout/fields.h"
#include "engine/text/text_style.h"
#include "engine/widgets/widget.h"

// The kinds of widget that a layout file can name, each with its own keys.
namespace engine {

// Makes the widget of a JSON object, without its place and children. Its texts start with the given style.
Ref<Widget> MakeWidget(Fields& fields, const TextStyle& style);

// The style with the changes that a JSON object of style keys contains. A missing object changes nothing.
TextStyle Restyled(TextStyle style, const Json& changes);

}  // namespace engine
