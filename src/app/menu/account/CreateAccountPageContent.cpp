/*
 * Collects the data for a new account, checks them and sends them to the backend. OnCreate looks
 * up the fields and connects the links, GetValidationError reports the first problem it finds, and
 * Submit builds the request. On success the page for confirming the e-mail address follows; on
 * failure a toast appears and the field that FieldAtFault picks is selected.
 */
#include "app/menu/account/CreateAccountPageContent.h"

#include "app/menu/account/AccountChecks.h"
#include "app/menu/account/ConfirmEmailPageContent.h"
#include "backend/AppConfig.h"
#include "backend/accounts/RemoteUserManager.h"
#include "shell/App.h"
#include "shell/Toast.h"
#include "shell/menu/ZBPageData.h"
#include "ui/Button.h"
#include "ui/Canvas.h"
#include "ui/Child.h"
#include "ui/GraphicButton.h"
#include "ui/Toggle.h"
#include "ui/pullout/PulloutMenu.h"

#include <charconv>
#include <optional>

namespace warren {

namespace {

// Accepts whole numbers from 0 to 150. Parsing must reach the end of the text, so "12a" is
// refused. The initial -1 matters: from_chars leaves it unchanged for an empty text or a number
// too large for int32_t, and in both cases the check for a negative age then refuses the input.
// "150" gives 150, "151" gives nothing.
std::optional<int32_t> ReadAge(const std::string& text) {
    constexpr int32_t Oldest = 150;
    int32_t age = -1;
    const char* end = text.data() + text.size();
    const bool isNumber = std::from_chars(text.data(), end, age).ptr == end;
    return isNumber && age >= 0 && age <= Oldest ? std::optional(age) : std::nullopt;
}

// Whether there are terms of service that a new player must accept.
bool HasTermsOfService() {
    return !AppConfig::Instance().url.tos.empty();
}

} // namespace

void CreateAccountPageContent::OnCreate() {
    AccountForm::OnCreate();
    // The return key follows this order, so the age comes before the passwords, although
    // GetValidationError checks it after them.
    _emailInput = &Field("email");
    _usernameInput = &Field("username");
    _ageInput = &Field("age");
    _passwordInput = &Field("password");
    _passwordConfirmInput = &Field("password_again");
    _tosToggle = &Child<Toggle>(*this, "agree");
    Child<GraphicButton>(*this, "terms").onClick.AddForever([this] { OnTOSClick(); });
    // Uses the same test as GetValidationError, so a hidden toggle is never demanded.
    Child<Element>(*this, "agreement").Owner().SetActive(HasTermsOfService());
    Child<Button>(*this, "login").onClick.AddForever([this] {
        GetPulloutMenu()->LoadPageData(ZBPageData::LoginPageData());
    });
}

ValidationError CreateAccountPageContent::GetValidationError() {
    if (auto error = AccountChecks::CheckNewEmail(*_emailInput))
        return error;
    if (auto error = AccountChecks::CheckUsername(*_usernameInput))
        return error;
    if (auto error = AccountChecks::CheckNewPassword(*_passwordInput, *_passwordConfirmInput))
        return error;
    if (!ReadAge(_ageInput->Text()))
        return {"Errors/INVALID_AGE", _ageInput};
    if (HasTermsOfService() && !_tosToggle->IsOn())
        return {"Errors/AGREE_TOS", _tosToggle};
    return {};
}

Routine CreateAccountPageContent::Submit() {
    CreateAccountRequest request;
    request.email = _emailInput->Text();
    request.usernameDisplay = _usernameInput->Text();
    request.password = _passwordInput->Text();
    // Dereferenced without a test, which relies on GetValidationError having accepted the same
    // text just before.
    request.signUpAge = *ReadAge(_ageInput->Text());
    ActivityView::Guard busy = AppOf(*this).DisplayActivityView();
    const auto result = co_await AppOf(*this).Client<RemoteUserManager>().CreateAccount(request, this);
    busy.End();
    if (result.success) {
        ConfirmEmailPageContent::Display(*GetPulloutMenu(), request);
    } else if (result.failure) {
        Toast::DisplayFailure(*result.failure);
        FieldAtFault(*result.failure).Focus();
    }
}

// The field that the backend has refused. The password can't be the cause, because it was checked before.
TextField& CreateAccountPageContent::FieldAtFault(const RequestFailureInfo& failure) const {
    using enum RequestError::Code;
    // These two codes select the username; every other failure selects the e-mail address.
    return failure.Is(InvalidLength) || failure.Is(InvalidCharacter) ? *_usernameInput : *_emailInput;
}

void CreateAccountPageContent::OnTOSClick() const {
    MediaOf(*this).openAddress(AppConfig::Instance().url.tos);
}

} // namespace warren
