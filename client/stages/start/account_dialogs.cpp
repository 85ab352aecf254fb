/*
 * Offers a login dialog and, on top of it, a registration dialog, and sends both through the same
 * path. Submit makes sure that the login server is known, lets FindAccountFault examine the input
 * and passes it to the start stage, with kCheck for a login and kCreate for a new account. The
 * dialogs keep no copy of what was typed: the texts are read from the edit boxes at each
 * submission.
 */
#include "client/stages/start/account_dialogs.h"

#include "client/core/server_areas.h"
#include "client/stages/start/start_stage.h"
#include "client/stages/start/title_picture.h"
#include "client/ui/framework/prompts.h"
#include "engine/widgets/edit_box.h"

using namespace engine;

namespace {

constexpr size_t kShortest = 6;
constexpr size_t kLongestAccount = 20;
constexpr size_t kLongestPassword = 15;
constexpr int kRegistrationZ = 1000;

enum Tag { kSubmit = 2, kOther = 3 };

const CTagPath kAccountBox{7, 22};
const CTagPath kPasswordBox{10, 22};

const CTagPath kNewAccountBox{7, 17};
const CTagPath kNewPasswordBox{11, 17};
const CTagPath kConfirmationBox{12, 17};

// An empty text passes too, so the caller has to test for that first.
bool IsLettersAndDigits(const std::string& text) {
    return text.find_first_not_of("ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789") == text.npos;
}

// Otherwise it shows a message and asks for the server list again, so that a later attempt can succeed.
bool CheckLoginServer(Node& dialog) {
    if (!ServerAreas().loginHost.empty() && ServerAreas().loginPort != 0) return true;
    Confirm(&dialog, LanStringFind("SERVER_NOT_OPEN"));
    if (CGameStageStart* stage = CGameStageStart::Current()) stage->RequestAreas();
    return false;
}

// The server is checked first, since even faultless input can't be sent without it. One message is
// shown at a time, and nothing is sent when the start stage is no longer current.
void Submit(Node& dialog, const SCredentials& login, const std::string& confirmation, SRegistration::Purpose purpose) {
    if (!CheckLoginServer(dialog)) return;
    if (const char* fault = FindAccountFault(login.account, login.secret, confirmation)) {
        Confirm(&dialog, LanStringFind(fault));
    } else if (CGameStageStart* stage = CGameStageStart::Current()) {
        stage->DoRegister(ServerAreas().loginHost, ServerAreas().loginPort, login.account, login.secret, purpose);
    }
}

void MoveBelowLogo(Node& layout) {
    layout.SetY(layout.Height() / 2);
}

void LeadOn(EditBox& box, EditBox& next) {
    // The lambda holds a reference to the next box, so both must belong to the same dialog and
    // live equally long.
    box.editBoxReturn = [&next] { next.BeginEditing(); };
}

// The registration of a new account.
class Zhuce : public CGameBaseLayer {
public:
    Zhuce() : CGameBaseLayer(0) {}

    bool init() override {
        if (!LoadLayout("res/zhuce.ExportJson")) return false;
        MoveBelowLogo(*Root());
        auto& account = Get<EditBox>(kNewAccountBox);
        auto& password = Get<EditBox>(kNewPasswordBox);
        auto& confirmation = Get<EditBox>(kConfirmationBox);
        for (EditBox* box : {&account, &password, &confirmation}) {
            box->SetLimit(kLongestAccount);
            // Both password boxes hide their text; the account stays readable.
            box->SetPassword(box != &account);
        }
        LeadOn(account, password);
        LeadOn(password, confirmation);
        // The return key leads from account to password to confirmation, and here it does the same
        // as the submit button.
        confirmation.editBoxReturn = [this] { zhuce(); };
        OnTap(kSubmit, [this] { zhuce(); });
        OnTap(kOther, [this] { CloseSoon(); });
        return HasAllWidgets();
    }

private:
    void zhuce() {
        const SCredentials login{Get<EditBox>(kNewAccountBox).GetText(), Get<EditBox>(kNewPasswordBox).GetText()};
        Submit(*this, login, Get<EditBox>(kConfirmationBox).GetText(), SRegistration::kCreate);
    }
};

}  // namespace

// Returns the text key of the first fault, or null when there is none. The order decides which
// message appears: an account of 5 characters gives USER_ID_LENGTH whatever the password is, while
// abc_123 passes the length test and is refused only by the last one, for its underscore. The
// lengths count bytes, so a character outside ASCII counts more than once in UTF-8.
const char* FindAccountFault(const std::string& account, const std::string& password, const std::string& confirmation) {
    if (account.empty()) return "USER_ID_EMPTY";
    if (account.size() < kShortest || account.size() > kLongestAccount) return "USER_ID_LENGTH";
    if (password.empty()) return "USER_PASSWD_EMPTY";
    if (password.size() < kShortest || password.size() > kLongestPassword) return "USER_PASSWD_LENGTH";
    if (confirmation != password) return "USER_PASSWD_REPEAT";
    if (!IsLettersAndDigits(account) || !IsLettersAndDigits(password)) return "ZHINENG_SHUZIHEZIMU";
    return nullptr;
}

bool DengluAndZhuce::init() {
    LoadPlist({kLoginSheet});
    if (!LoadLayout("res/dengluAndzhuce.ExportJson")) return false;
    MoveBelowLogo(*Root());
    auto& account = Get<EditBox>(kAccountBox);
    auto& password = Get<EditBox>(kPasswordBox);
    account.SetLimit(kLongestAccount);
    password.SetLimit(kLongestPassword);
    password.SetPassword(true);
    LeadOn(account, password);
    // The callbacks hold this dialog's pointer, so they must not be called after it is gone.
    password.editBoxReturn = [this] { denglu(); };
    OnTap(kSubmit, [this] { denglu(); });
    OnTap(kOther, [this] { zhuce(); });
    return HasAllWidgets();
}

void DengluAndZhuce::setZhanghao(const std::string& account) {
    // The box comes from the layout, so init must have succeeded before an account or a password
    // is filled in.
    Get<EditBox>(kAccountBox).SetText(account);
}

void DengluAndZhuce::setMima(const std::string& password) {
    Get<EditBox>(kPasswordBox).SetText(password);
}

void DengluAndZhuce::denglu() {
    const SCredentials login{Get<EditBox>(kAccountBox).GetText(), Get<EditBox>(kPasswordBox).GetText()};
    // The password serves as its own confirmation, so the repetition test passes and a login can
    // share the checks of a registration.
    Submit(*this, login, login.secret, SRegistration::kCheck);
}

void DengluAndZhuce::zhuce() {
    // Tested before the form opens, so that nobody fills it in while the login server is unknown.
    // Submit tests again when the form is sent.
    if (CheckLoginServer(*this)) Add(create<Zhuce>(), kRegistrationZ);
}
