#include "model/app/ChangeEmailResponse.h"

#include "engine/base/Table.h"

namespace app {

const engine::Table ChangeEmailResponse::kTable = engine::Describe<ChangeEmailResponse>("ChangeEmailResponse",
    {{"result", &ChangeEmailResponse::Result}, {"email", &ChangeEmailResponse::Email}});

}
