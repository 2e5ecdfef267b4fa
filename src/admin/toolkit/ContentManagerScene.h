/*
 * Lists records from the backend and opens one at a time in a form, where it can be saved,
 * published, withdrawn or deleted. A row in the list keeps just the id of its record, with which
 * EditContent() fetches the record before Open() shows it. Changes wait for the backend's reply
 * and then reload the list, so the list follows what is stored. A subclass supplies the backend
 * collection, the row for a record and the lines of its form.
 */
#pragma once

#include "admin/toolkit/AdminManagerScene.h"
#include "backend/RemotePublishableContentManager.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace warren {

// Edits records of one kind, which are drafts until they are published. A published record must be withdrawn before it
// can be changed.
//
//     class RewardManagerScene final : public ContentManagerScene<Reward> { ... };
template<class T> class ContentManagerScene : public AdminManagerScene {
protected:
    virtual RemotePublishableContentManager<T>& RemoteContentManager() const = 0;
    virtual std::string ListTitle() const = 0;
    virtual AdminRow Describe(const T& record) const = 0; // the record's row in the list
    // Adds the lines for `record` to `form`. This also runs on copies made in Open(), so the lines
    // must be bound to the record passed in, not to one kept elsewhere.
    virtual void Fill(Form& form, T& record) = 0;
    virtual void AddActions() {}

    void OnAdminLoginComplete() override {
        Show([this] { ReloadCollectionView(); });
    }

    // Fetches the records and shows them. If the request fails, the list stays as it was.
    void ReloadCollectionView(const std::function<void(const std::vector<T>&)>& then = [](const auto&) {}) {
        Request<std::vector<T>>(RemoteContentManager().List(), [this, then](const std::vector<T>& records) {
            ShowList(records);
            then(records);
        });
    }

private:
    void ShowList(const std::vector<T>& records) {
        std::vector<AdminRow> rows;
        for (const T& record : records) {
            AdminRow row = Describe(record);
            row.open = [this, id = record.id] { EditContent(id); };
            rows.push_back(std::move(row));
        }
        SetList(ListTitle(), std::move(rows));
        AddListAction("New", [this] { CreateNewContent(); });
        AddActions();
    }

    void CreateNewContent() {
        Request<T>(RemoteContentManager().Create(), [this](const T& created) {
            ScrollToEnd();
            ReloadCollectionView();
            EditContent(created.id);
        });
    }

    void EditContent(const std::string& id) {
        Request<T>(RemoteContentManager().Get(id), [this](const T& record) { Open(record); });
    }

    // Keeps two copies: `opened` stays as it was passed in, while the form's lines write into
    // `record`. The latter is shared, because the form's function and the actions of the buttons
    // all need it, even after the lines are gone.
    void Open(const T& opened) {
        auto record = std::make_shared<T>(opened);
        EditRecord(Describe(*record).title, [this, opened, record](Form& form) {
            if (record->IsPublished()) {
                form.AddNote("Players have it. Withdraw it to change it.");
                form.AddButton("Withdraw", [this, record] {
                    Request<T>(RemoteContentManager().Unpublish(*record),
                               [this](const T& now) { OnContentUpdated(now, "Withdrawn"); });
                });
                return;
            }
            Fill(form, *record);
            const auto lines = [this](const T& content) -> Form::Fill {
                return [this, shown = std::make_shared<T>(content)](Form& other) { Fill(other, *shown); };
            };
            // Built from `opened`, because this function can run again when the form is rebuilt,
            // and `record` then already contains edits.
            const Opened<T> before{Describe(opened).title, opened, lines};
            // The reply to an update is just a bool, so the form goes on with the record that was
            // sent. Publishing returns a record, which is shown instead.
            form.AddSubmit("Save", [this, before, record] {
                Save<T, bool>(
                    before, *record,
                    [this, record](const ContentHashes& replaced) {
                        return RemoteContentManager().UpdateUpdatableProperties(*record, replaced);
                    },
                    [this, record](bool) { OnContentUpdated(*record, "Saved"); });
            });
            form.AddSubmit("Publish", [this, before, record] { // stores the record, too
                Save<T, T>(
                    before, *record,
                    [this, record](const ContentHashes& replaced) {
                        return RemoteContentManager().Publish(*record, replaced);
                    },
                    [this](const T& now) { OnContentUpdated(now, "Published"); });
            });
            form.AddButton("Delete", [this, record] {
                Ask("Delete " + Describe(*record).title + "?", "Delete", [this, record] { DeleteContent(record->id); });
            });
        });
    }

    void DeleteContent(const std::string& id) {
        Request<bool>(RemoteContentManager().Delete(id), [this](bool) {
            CloseRecord();
            ReloadCollectionView();
        });
    }

    // Opens the record anew, so that its current state is the starting point of the next save and
    // the buttons match whether it is published.
    void OnContentUpdated(const T& record, const std::string& done) {
        Toast::DisplaySuccessText(done);
        Open(record);
        ReloadCollectionView();
    }
};

} // namespace warren
