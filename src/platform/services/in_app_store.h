#pragma once

#include <functional>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "platform/base/calendar.h"
#include "platform/base/signal.h"

namespace kv {

enum class ProductType { Consumable = 0, NonConsumable = 1, Subscription = 2 };
enum class PurchaseProcessingResult { Complete = 0, Pending = 1 };
enum class PurchaseFailureReason { UserCancelled, PaymentDeclined, ExistingPurchasePending, DuplicateTransaction };

// What the game sells. A real store has title, price and period in a catalogue of its own; the simulated one
// takes them from here, so that no price stands twice.
struct ProductDefinition {
    std::string id;
    ProductType type = ProductType::Consumable;
    std::string title{};  // empty: the id
    float price = 0.f;    // dollars
    int periodDays = 0;   // of a subscription
};

struct Product {
    struct Metadata {
        std::string localizedPriceString;
        double localizedPrice;
    };

    ProductDefinition definition;
    std::string storeSpecificId;
    bool availableToPurchase = false;
    std::optional<Metadata> metadata;  // none if the store does not list it
    std::string transactionID;         // of its latest purchase; every report of one purchase bears the same
    bool hasReceipt = false;           // paid and owned: not consumed, not lapsed
};

struct SubscriptionInfo {
    bool isSubscribed, isExpired;
    DateTime purchaseDate, expireDate;  // of the present period, or of the last one
};

// The platform's store. It answers between frames, never inside a call.
class InAppStore {
public:
    // Wrap each in Owned, or let the listener live as long as the run.
    struct Listener {
        Action onInitialized;
        Action onInitializeFailed;
        // A purchase that is paid, or deferred (ask IsPurchasedProductDeferred). One that is left Pending is reported
        // again at each start until it is confirmed. After a reinstall so is all that the player still owns.
        std::function<PurchaseProcessingResult(const Product&)> processPurchase;
        std::function<void(const Product&, PurchaseFailureReason)> onPurchaseFailed;
        std::function<void(const Product&)> onPurchaseDeferred;
    };

    virtual ~InAppStore() = default;

    virtual void Initialize(std::vector<ProductDefinition> definitions, Listener listener) = 0;

    // Once it is initialised. The products stay where they are for the whole run.
    virtual std::span<const Product> Products() const = 0;
    virtual const Product* WithID(std::string_view id) const = 0;
    virtual void InitiatePurchase(const Product& product) = 0;  // ignored while another one is under way
    virtual bool IsPurchasedProductDeferred(const Product& product) const = 0;
    virtual void ConfirmPendingPurchase(std::string_view transactionID) = 0;
    virtual std::optional<SubscriptionInfo> GetSubscriptionInfo(
        const Product& product) const = 0;  // none: never bought
};

}  // namespace kv
