/*
 * Checks which rows a table view asks for, keeps and reuses, and whom a touch reaches. The fixture
 * is the table's source and listener at once: count and cell describe the rows, asked and made
 * record the requests, and events lists buttons and cells in the order they are told. The table
 * covers (100, 100) to (1060, 560), and changes to count or cell are followed by reload().
 */
#include "Screen.h"
#include "engine/ui/TableView.h"
#include "engine/ui/Widgets.h"

using namespace engine;

// Rows with a button each that lets touches pass, as the game's tables have them.
class Tables : public Screen, public TableSource, public TableListener {
protected:
    Tables() : table(TableView::create(this, {960, 460})) {
        table->setListener(this);
        table->setAnchor({0.5f, 0.5f});  // has no effect
        table->setPosition(100, 100);
        scene->add(table);
    }

    int cellCount(TableView*) override { return count; }
    Size cellSize(TableView*, int) override { return cell; }
    Ptr<TableCell> cellAt(TableView* asking, int index) override {
        asked += std::to_string(index) + " ";
        // A row that went out of view comes back with its button, so just a new one is furnished
        // and counted.
        Ptr<TableCell> row = asking->takeFreeCell();
        if (!row) {
            ++made;
            row = TableCell::create();
            const auto button = Button::create();
            button->setSize({100, 100});
            button->setPosition(60, 75);
            // Lets the touch go on to the table, which is why a tap on the button tells the cell
            // as well.
            button->setSwallowing(false);
            button->setName("button");
            button->onTouch([this](Widget*, TouchPhase phase) {
                if (phase == TouchPhase::ended) events += "button ";
            });
            row->add(button);
        }
        return row;
    }
    void cellTouched(TableView*, TableCell* touched) override {
        events += std::to_string(touched->index()) + " ";
    }

    int count = 7, made = 0;
    Size cell = {950, 150};
    std::string asked, events;
    // Declared last, so the fields that the source answers from are set before the table is
    // created with this.
    Ptr<TableView> table;
};

TEST_F(Tables, OnlyWhatIsInViewExists) {
    table->reload();
    // Seven rows of 150 make 1050, so the top is at 460 - 1050 = -590. Three rows fill 450 of the
    // 460, and a fourth shows its uppermost 10.
    EXPECT_EQ(asked, "0 1 2 3 ");
    EXPECT_EQ(table->offset(), (Vec2{0, -590}));
    EXPECT_EQ(table->cell(0)->toWorld({0, 150}), (Vec2{100, 560})) << "the first row at the top";
    EXPECT_FALSE(table->cell(4));

    table->setOffset({0, 0});
    EXPECT_EQ(asked, "0 1 2 3 4 5 6 ");
    EXPECT_EQ(table->cell(6)->toWorld({0, 0}), (Vec2{100, 100}));
    // Row 3 is in view at both ends and stays; rows 4 to 6 take over the cells of 0 to 2.
    EXPECT_EQ(made, 4);
    table->reload();
    EXPECT_EQ(table->offset(), (Vec2{0, -590}));

    const Ptr<TableCell> claimed = table->cell(1);
    // The test keeps the cell and takes it out itself, so the table must cope with being told
    // afterwards, even twice. The cell remembers its index.
    claimed->removeFromParent();
    table->removeCell(1);
    table->removeCell(1);
    EXPECT_FALSE(table->cell(1));
    EXPECT_EQ(claimed->index(), 1);

    count = 0;
    table->reload();
    EXPECT_FALSE(table->cell(0));
    tap({200, 500});
    EXPECT_EQ(events, "");
}

// A finger pulls the rows a little beyond either end.
TEST_F(Tables, NobodyIsAskedForRowsBeyondTheEnds) {
    table->reload();
    for (const float end : {-590.0f, 0.0f}) {
        table->setOffset({0, end});
        press({600, 340});
        move({600, end < 0 ? 140.0f : 540.0f});
        // The finger goes 200 beyond the end and the rows follow by half, 100.
        EXPECT_EQ(table->offset().y, end < 0 ? -690 : 100);
        // An index such as -1 or 7 would bring in a character outside this set.
        EXPECT_EQ(asked.find_first_not_of("0123456 "), std::string::npos) << asked;
        lift({600, 340});
        run(1);
    }
}

// The list of achievements slides up by a row and is built anew.
TEST_F(Tables, FewRowsStandAtTheTop) {
    cell = {950, 130};
    for (count = 3; count > 0; --count) {
        table->reload();
        // Rows that do not fill the view hang from its top, so the offset is positive: three of
        // 130 give 460 - 390 = 70.
        EXPECT_EQ(table->offset(), (Vec2{0, 460.0f - 130 * count}));
        EXPECT_EQ(table->cell(0)->toWorld({0, 130}), (Vec2{100, 560}));
        // Setting the offset to what it is must leave the rows where they are.
        table->setOffset(table->offset());
        EXPECT_EQ(table->cell(count - 1)->toWorld({0, 130}), (Vec2{100, 690.0f - 130 * count}));
    }
}

TEST_F(Tables, ARowOfCardsMayBeShiftedBeyondItsEnd) {
    cell = {250, 420};
    table->setHorizontal(true);
    table->setSize({930, 440});
    table->reload();
    EXPECT_EQ(table->offset(), Vec2());
    // Seven cards of 250 make 1750, and 930 - 1750 = -820.
    EXPECT_EQ(table->furthest().x, -820);
    table->setOffset(table->offset() - Vec2{1000, 0});
    run(1);
    // An offset set by code may pass the end and is not pulled back. From 1000 on, cards 4 to 6
    // are in view; card 3 ends exactly at 1000 and is dropped.
    EXPECT_EQ(table->offset().x, -1000);
    EXPECT_TRUE(table->cell(4) && table->cell(6));
    EXPECT_FALSE(table->cell(3));
    tap({150, 180});
    run(1);
    EXPECT_EQ(table->offset().x, -1000) << "a tap moves nothing";
    EXPECT_EQ(events, "button 4 ");
}

TEST_F(Tables, ATapGoesToTheButtonAndThenToTheCell) {
    table->reload();
    // This is 240 above the table's lower edge, or 830 in its content. Row 1 covers 750 to 900,
    // and its button 775 to 875.
    tap({160, 340});
    EXPECT_EQ(events, "button 1 ");
    events.clear();
    tap({600, 340});
    EXPECT_EQ(events, "1 ");
    events.clear();
    press({600, 200}, 1);  // another finger rests there
    tap({160, 340});
    lift({600, 200}, 1);
    EXPECT_EQ(events, "button 1 ");
    events.clear();
    drag({600, 340}, {900, 340});
    // The rows scroll up and down only, so a sideways drag remains a tap on the cell.
    EXPECT_EQ(events, "1 ") << "it has slipped, but only within the cell";
    events.clear();
    drag({160, 340}, {160, 400});
    EXPECT_EQ(events, "");
    EXPECT_GT(table->offset().y, -590);

    // A swallowing button keeps the touch from the table, so no cell is told.
    dynamic_cast<Widget*>(table->cell(2)->findName("button"))->setSwallowing(true);
    table->setOffset({0, -590});
    tap({160, 190});
    EXPECT_EQ(events, "button ");

    count = 2;  // too few to scroll
    table->reload();
    events.clear();
    // Two rows put the border between them at 560 - 150 = 410, which the finger crosses.
    drag({600, 420}, {600, 400});
    EXPECT_EQ(events, "") << "from one cell to the other";
}
