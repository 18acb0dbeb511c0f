#pragma once

#include "engine/core/XmlFile.h"
#include "engine/draw/Painter.h"

namespace engine {

// Attributes as values. What is absent or makes no sense gives the value named as the second argument.
// Decimal points are points in every language.
float realOf(pugi::xml_attribute attribute, float otherwise = 0);
int integerOf(pugi::xml_attribute attribute, int otherwise = 0);
Vec2 pairOf(pugi::xml_attribute attribute, Vec2 otherwise = {});                // "3 4"; "3" stands for "3 3"
Colour colourOf(pugi::xml_attribute attribute, Colour otherwise = Colour());    // "#ffcc00" or "#ffcc0080"
Blend blendOf(pugi::xml_attribute attribute, Blend otherwise = Blend::normal);  // "normal", "additive"

// The next number of a text, which moves on behind it; false at the end and at anything else.
bool takeNumber(const char*& text, const char* end, float& number);

}  // namespace engine
