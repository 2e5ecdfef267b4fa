#pragma once

namespace warren {

class Router;

// Each file defines the calls of one area, and a function that adds them to the router.
void AddLoginCalls(Router& router);
void AddSignUpCalls(Router& router);
void AddEmailLinkCalls(Router& router);
void AddAccountCalls(Router& router);
void AddUserRecordCalls(Router& router);
void AddSocialCalls(Router& router);
void AddNotificationCalls(Router& router);
void AddBugReportCalls(Router& router);
void AddReferenceDataCalls(Router& router);
void AddConfigCalls(Router& router);
void AddProgressCalls(Router& router);
void AddPlayCalls(Router& router);
void AddPlayRecordCalls(Router& router);
void AddLevelCalls(Router& router);
void AddCommunityCalls(Router& router);
void AddSpectateCalls(Router& router);
void AddContentCalls(Router& router);
void AddKingdomCalls(Router& router);
void AddStoreCalls(Router& router);
void AddInventoryCalls(Router& router);
void AddLevelDropCalls(Router& router);
void AddItemCalls(Router& router);
void AddMarketCalls(Router& router);
void AddPurchaseCalls(Router& router);
void AddGiftCodeCalls(Router& router);
void AddQuestCalls(Router& router);
void AddEncounterCalls(Router& router);
void AddRaffleCalls(Router& router);
void AddAdCalls(Router& router);
void AddLinkCalls(Router& router);

inline void AddAllCalls(Router& router) {
    AddLoginCalls(router);
    AddSignUpCalls(router);
    AddEmailLinkCalls(router);
    AddAccountCalls(router);
    AddUserRecordCalls(router);
    AddSocialCalls(router);
    AddNotificationCalls(router);
    AddBugReportCalls(router);
    AddReferenceDataCalls(router);
    AddConfigCalls(router);
    AddProgressCalls(router);
    AddPlayCalls(router);
    AddPlayRecordCalls(router);
    AddLevelCalls(router);
    AddCommunityCalls(router);
    AddSpectateCalls(router);
    AddContentCalls(router);
    AddKingdomCalls(router);
    AddStoreCalls(router);
    AddInventoryCalls(router);
    AddLevelDropCalls(router);
    AddItemCalls(router);
    AddMarketCalls(router);
    AddPurchaseCalls(router);
    AddGiftCodeCalls(router);
    AddQuestCalls(router);
    AddEncounterCalls(router);
    AddRaffleCalls(router);
    AddAdCalls(router);
    AddLinkCalls(router);
}

} // namespace warren
