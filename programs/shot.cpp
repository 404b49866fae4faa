#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/draw/Picture.h"

#include <cstdio>
#include <cstdlib>

int main(int count, char** arguments)
{
    if (count != 3 && count != 4) {
        std::fputs("usage: touchline-shot PREFAB FILE.png [SECONDS]\n", stderr);
        return 2;
    }
    int status = 1;
    engine::Guard([&] {
        const engine::Ref<engine::Prefab> prefab = engine::Prefab::Load(arguments[1]);
        if (!prefab)
            throw engine::Error(std::string("there is no content/") + arguments[1] + ".prefab");
        engine::PictureOptions options;
        if (count == 4)
            options.Seconds = static_cast<float>(std::atof(arguments[3]));
        if (engine::WriteFile(arguments[2], engine::DrawPicture(*prefab, options)->ToPng()))
            status = 0;
    });
    return status;
}
