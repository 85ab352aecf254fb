#pragma once

#include "engine/layout/fields.h"
#include "engine/text/text_style.h"
#include "engine/widgets/widget.h"

// The kinds of widget that a layout file can name, each with the keys that only it has.
namespace engine {

// The widget of an object, without its place and children. Its texts begin with the style.
Ref<Widget> MakeWidget(Fields& fields, const TextStyle& style);

// The style with the changes that an object of style keys names; a missing one names none.
TextStyle Restyled(TextStyle style, const Json& changes);

}  // namespace engine
