#pragma once

#include "core/record/prefs_shop.h"
#include "platform/scene/component.h"
#include "platform/services/in_app_store.h"

namespace kv {

class Button;
class Text;

// One thing on offer: how it is paid, what it gives, and its button. The tile knows no store. Tiles for
// money list themselves in `offersForMoney`; the store takes its products from there, and calls Grant.
class IAP_offer final : public Component {
public:
    enum class PayType { ADS = 0, MONEY = 1, CORES = 2 };
    using PurchaseState = kv::PurchaseState;
    using OnPurchaseComplete = std::function<bool()>;  // true: the content was granted

    static inline PerRun<std::vector<Ref<IAP_offer>>> offersForMoney;  // in the order of their Init

    void Init(Action onClick, OnPurchaseComplete grant = {});
    void Init_slave(const IAP_offer& masterOffer);  // the same offer on another screen

    void PrepareTexts();
    void SetUpPrice(std::string_view price);  // as the store words it

    bool Grant() const;  // runs every action of onPurchaseComplete; the last one answers

    std::string productID;
    std::vector<OnPurchaseComplete> onPurchaseComplete;

    // scene
    PayType payType = PayType::MONEY;
    float payPrice = 0.f;  // cores, or the dollars that show until the store has told its price
    ProductType productType = ProductType::Consumable;
    std::string productID_GooglePlay;
    std::string productID_AppStore;
    std::string title;   // on the store's own sheet
    int periodDays = 0;  // of a subscription
    int receiveAmount = 0;
    std::string firebaseLogEventString;  // sent after a granted purchase
    Text* text_price = nullptr;
    Text* text_receiveAmount = nullptr;
    Button* button = nullptr;  // unless given, the first one on or below the tile

    void Describe(auto& fields) {
        KV_FIELDS(payType, payPrice, productType, productID_GooglePlay, productID_AppStore, receiveAmount);
        KV_FIELDS(title, periodDays, firebaseLogEventString);
        KV_OPTIONAL(text_price, text_receiveAmount, button);
    }
    void OnLoaded(Reader& reader) override;
};

}  // namespace kv
