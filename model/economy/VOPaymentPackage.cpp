#include "model/economy/VOPaymentPackage.h"

#include "engine/base/Table.h"

namespace economy {

const engine::Table VOPaymentPackage::kTable = engine::Describe<VOPaymentPackage>("VOPaymentPackage",
    {
        {"_id", &VOPaymentPackage::Id},
        {"package_expiration_time", &VOPaymentPackage::PackageExpirationTime},
        {"original_price", &VOPaymentPackage::OriginalPrice},
    });

}
