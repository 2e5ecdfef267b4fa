/*
 * Drives the pull-out menu of a running game and reads back what it shows. OpenPage displays a
 * page, optionally picks a tab, and returns once loading has ended, so the readers after it see
 * finished content. Labels walks the objects under the current page, and the text searches build
 * on it.
 */
#pragma once

#include "AuthorFixture.h"

#include "core/TransformExtensions.h"

#include <algorithm>
#include <string>
#include <vector>

namespace warren {

// A player who opens pages of the menu and reads them.
struct ReaderFixture : AuthorFixture {
    // Three ticks after each event let the game handle the loss of focus before the gain arrives.
    void ComeBack() {
        for (const Uint8 change : {SDL_WINDOWEVENT_FOCUS_LOST, SDL_WINDOWEVENT_FOCUS_GAINED}) {
            SDL_Event event = EventOf(SDL_WINDOWEVENT);
            event.window.event = change;
            SDL_PushEvent(&event);
            RunTicks(3);
        }
    }
    PulloutMenu& Menu() { return program->GetScene().Find<PulloutMenuScene>()->Menu(); }
    void OpenPage(const PulloutPageData* page, std::string_view tab = {}) {
        auto& scene = *program->GetScene().Find<PulloutMenuScene>();
        scene.DisplayPulloutMenu(page);
        // The cast is unchecked, so pass a tab only for a page whose content is a
        // TabbedPageContent.
        if (!tab.empty())
            static_cast<TabbedPageContent*>(scene.Menu().Page().PageContent())->SelectSubPageData(tab);
        RunTicks(15); // the page slides in
        ASSERT_TRUE(WaitUntil([this] { return !Menu().IsLoading(); }));
        RunTicks(3);
    }
    // Needs an open page with tabs, for the same unchecked cast.
    PulloutPageContent* Tab() {
        return static_cast<TabbedPageContent*>(Menu().Page().PageContent())->CurrentSubPageContent();
    }
    std::string Told() {
        const NotificationPanel& toast = Menu().Page().Toast();
        // Messages appear in the menu while it is open, and otherwise in the scene.
        return toast.IsDisplayedOrDisplaying() ? toast.Text().Shown() : ToastText();
    }
    std::vector<const Label*> Labels() {
        std::vector<const Label*> labels;
        for (const SceneObject* part : TransformExtensions::Descendants(Menu().Page().PageContent()->Owner())) {
            const Label* label = part->IsActiveInHierarchy() ? part->GetComponent<Label>() : nullptr;
            if (label)
                labels.push_back(label);
        }
        return labels;
    }
    // All visible texts of the page.
    std::string Texts() {
        std::string texts;
        for (const Label* label : Labels())
            texts += label->Shown() + "\n";
        return texts;
    }
    bool Reads(std::string_view text) { return Texts().find(text) != std::string::npos; }
    // Matches a label's whole text, while Reads accepts a part of it. Returns the first match, or
    // null.
    const Label* FindText(std::string_view text) {
        const auto labels = Labels();
        const auto found = std::ranges::find_if(labels, [&](const Label* label) { return label->Shown() == text; });
        return found == labels.end() ? nullptr : *found;
    }
};

} // namespace warren
