#pragma once

#include "engine/ui/TableView.h"
#include "game/act/ActLayout.h"

// The seven sign-in days side by side, as the server last listed them.
class ActLoginLayout : public ActLayout, public engine::TableSource, public engine::TableListener {
public:
    static engine::Ptr<ActLoginLayout> create() { return engine::make<ActLoginLayout>(); }
    bool init() override;
    void updateInfo() override;

    engine::Size cellSize(engine::TableView* table, int index) override;
    int cellCount(engine::TableView* table) override;
    void cellTouched(engine::TableView* table, engine::TableCell* cell) override;
    engine::Ptr<engine::TableCell> cellAt(engine::TableView* table, int index) override;

private:
    void placeGuideAnchor(const engine::Node* button);

    engine::Ptr<engine::Node> mGuideAnchor;  // where the tutorial points to
    engine::Ptr<engine::TableView> mTable;
};
