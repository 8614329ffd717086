// What people write, so that it stays in its place on the screens of others. The servers use it, too.
#pragma once

#include <string>

// One paragraph of so many characters, or it could fill the whole screen of others. Nothing turns its line
// around.
std::string oneParagraph(const std::string& text, size_t most);
bool isBlank(const std::string& text);
// Stands above or below a letter, where more and more of them climb out of the line.
bool isPiled(char32_t sign);
