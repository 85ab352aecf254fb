#pragma once

#include <cstdint>
#include <string>

#include "client/ui/framework/base_layer.h"

struct CItemBaseClass;

// The common part of selling and crafting: a small window that asks for a number of pieces, shows their price, and
// closes with its single button.
class CItemCountDialog : public CGameBaseLayer {
public:
    void OnPlayerChanged() override { upDateUI(); }
    virtual void upDateUI() = 0;  // brings the count within its limits and shows all that follows from it

protected:
    CItemCountDialog() : CGameBaseLayer(150) {}

    bool LoadDialog(const char* layout);
    void ShowItem(const CItemBaseClass& item);  // and asks for one piece of it
    void ShowNumbers(int owned, int64_t pieces, int64_t gold);
    void SetCount(int count);

    int m_count = 1;

private:
    virtual void Act() = 0;
};
