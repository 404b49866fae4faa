#pragma once

#include <string>

namespace engine {
class Runtime;
}

namespace test {

// Gives the screen the size that $TOUCHLINE_PICTURE_SIZE names, such as 960x720.
void UsePictureSize();

// With $TOUCHLINE_PICTURES set to a folder, this writes the screen there as NAME.png.
void TakePicture(engine::Runtime& runtime, const std::string& name);

}
