#pragma once

#include "model/comeback/BackendNotifications.h"

namespace server {

// An entry of data/news.json. Its parameters "title" and "body" are keys of texts.
struct News : comeback::VOBackendNotification {
    int MinLevel = 0; // A club is told of it from this level on, until its player has seen it.

    static const engine::Table kTable;
};

}
