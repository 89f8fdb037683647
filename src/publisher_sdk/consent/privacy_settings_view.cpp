#include "publisher_sdk/consent/privacy_settings_view.h"

#include "platform/interface/text_field.h"
#include "publisher_sdk/consent/cmp.h"
#include "publisher_sdk/consent/gdpr_view.h"

namespace kv {

KV_COMPONENT(PrivacySettingsView);

void PrivacySettingsView::OnCreate() {
    accessToDataButton->onClick.Connect(this, [this] { accessToDataHelpBox->SetActive(true); });
    deleteMyDataButton->onClick.Connect(this, [this] { deleteMyDataHelpBox->SetActive(true); });
    sendEmailButton->onClick.Connect(this, [this] {
        accessToDataHelpBox->SetActive(false);
        CMP::OnUserEmailReceivedEventHandler.Raise(emailField->GetText());
    });
    removeDataButton->onClick.Connect(this, [this] { deleteMyDataHelpBox->SetActive(false); });
    preferencesButton->onClick.Connect(this, [] { CMP::OpenGDPRScreen(GDPRView::PURPOSES); });
    vendorsButton->onClick.Connect(this, [] { CMP::OpenGDPRScreen(GDPRView::PARTNERS); });
    Panel::OnCreate();
}

void PrivacySettingsView::OnClosing() { CMP::eventHandler.Raise(/*version=*/1, CMP::TCData, true); }

}  // namespace kv
