#pragma once

#include "engine/scene/Component.h"

#include <algorithm>
#include <vector>

namespace engine {

// A component that is found through All() while it is active: class Light : public ActiveList<Light>.
template <class T>
class ActiveList : public Component {
public:
    static const std::vector<T*>& All() { return List(); } // in the order of their enabling

    void Enabled() override { List().push_back(static_cast<T*>(this)); }
    void Disabled() override { Remove(); }
    ~ActiveList() override { Remove(); }

private:
    void Remove()
    {
        std::erase_if(List(), [this](const ActiveList* entry) { return entry == this; });
    }

    static std::vector<T*>& List()
    {
        static std::vector<T*> list;
        return list;
    }
};

}
