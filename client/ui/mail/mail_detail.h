#pragma once

#include <cstdint>

#include "client/ui/framework/base_layer.h"

struct SMail;
struct SMailA;

// One mail with all that came with it. A touch beside its button closes it.
class CGameMailDetail : public CGameBaseLayer {
public:
    bool init() override;
    void CloseUI() override;
    void OverLoad(const SMail& mail);
    uint64_t GetMailId() const { return m_mailId; }

private:
    void addListener() override;
    bool ShowItems(const SMailA& accessory);

    uint64_t m_mailId = 0;
};
