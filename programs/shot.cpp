#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/draw/Picture.h"

#include <cstdio>
#include <cstdlib>

int main(int count, char** arguments)
{
    if (count < 3 || count > 5) {
        std::fputs("usage: touchline-shot PREFAB FILE.png [SECONDS [WIDTHxHEIGHT]]\n", stderr);
        return 2;
    }
    int status = 1;
    engine::Guard([&] {
        const engine::Ref<engine::Prefab> prefab = engine::Prefab::Load(arguments[1]);
        if (!prefab)
            throw engine::Error(std::string("there is no content/") + arguments[1] + ".prefab");
        engine::PictureOptions options;
        if (count > 3)
            options.Seconds = static_cast<float>(std::atof(arguments[3]));
        if (count > 4 && std::sscanf(arguments[4], "%dx%d", &options.Size.x, &options.Size.y) != 2)
            throw engine::Error(std::string(arguments[4]) + " is no size like 1280x720");
        if (engine::WriteFile(arguments[2], engine::DrawPicture(*prefab, options)->ToPng()))
            status = 0;
    });
    return status;
}
