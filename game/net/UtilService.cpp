#include "net/UtilService.h"

namespace net {

std::unique_ptr<UtilService> MakeUtilService(core::Service<IRemoteServices> remoting)
{
    return std::make_unique<UtilService>(remoting);
}

}
