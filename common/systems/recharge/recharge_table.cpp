/*
 * Loads the offers of recharge.csv and sorts them into lists by their type, with an index by the
 * store's product id. LoadLine reads a row through kColumns, checks it and only then files it;
 * OnPreReload empties the lists and the index before the rows are read again. Both hold pointers
 * to the table's rows and own nothing.
 */
#include "common/systems/recharge/recharge_table.h"

namespace {

constexpr uint16_t kMaxId = 64;

const Column<SRecharge> kColumns[] = {
    {"ID", &SRecharge::id},
    {"needRMB", &SRecharge::price},
    {"type", &SRecharge::type},
    {"diamond", &SRecharge::diamonds},
    {"rewardDiamond", &SRecharge::rewardDiamonds},
    {"day", &SRecharge::days},
    {"dayDiamond", &SRecharge::dailyDiamonds},
    {"name", &SRecharge::name},
    {"icon", &SRecharge::icon},
    {"tag", &SRecharge::tag},
    {"tagDesc", &SRecharge::tagText},
    {"desc", &SRecharge::description},
    {"desc2", &SRecharge::note},
    {"replaceID", &SRecharge::replaceId},
    {"productId", &SRecharge::productId},
};

}  // namespace

const SRecharge* CGameRechargeRes::FindProduct(const std::string& productId) const {
    const auto found = m_products.find(productId);
    return found == m_products.end() ? nullptr : found->second;
}

void CGameRechargeRes::OnPreReload() {
    CGameResTable::OnPreReload();
    // Without this, old pointers would outlive the reload, and the products already in the index
    // would be refused as repeats.
    for (List* list : {&m_listed, &m_monthCards, &m_oneTimeOffers}) list->clear();
    m_products.clear();
}

ERowResult CGameRechargeRes::LoadLine(const qo_lib::QoCsvLine& line, SRecharge& offer, bool) {
    ReadColumns(line, kColumns, offer);
    // Tested on the number in the file, as offer.id has only 16 bits: 65537 cut to them would pass
    // as 1.
    if (line["ID"].Dword() > kMaxId) return RejectRow("recharge id %d is above %d", offer.id, kMaxId);
    if (offer.type < kOneTimeOffer || offer.type > kUnlistedOffer) {
        return RejectRow("recharge %d has the unknown type %d", offer.id, offer.type);
    }
    // This check comes last because it also stores the row, and a rejected row must leave no
    // pointer behind. On a repeat the first row keeps the product.
    if (!m_products.emplace(offer.productId, &offer).second) {
        return RejectRow("recharge %d repeats the product '%s'", offer.id, offer.productId.c_str());
    }
    // A month card goes into two lists. An unlisted offer goes into none, but FindProduct still
    // finds it.
    if (offer.type != kUnlistedOffer) m_listed.push_back(&offer);
    if (offer.type == kMonthCard) m_monthCards.push_back(&offer);
    if (offer.type == kOneTimeOffer) m_oneTimeOffers.push_back(&offer);
    return kRowAccepted;
}
