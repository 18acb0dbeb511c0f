/*
 * Hangs a picture under the text as its child, centred, with 24 to spare at either side and 6
 * above and below; the text must be set before, since its size is read once.
 */
#include "game/basic/ui/addPlate.h"

#include "engine/ui/Picture.h"

void addPlate(engine::Text& text) {
    const engine::Size size = text.size();
    const auto plate = engine::Picture::create("ui/general/plate.png");
    plate->setSlices({{16, 16}, {16, 16}});
    plate->setSize({size.width + 48, size.height + 12});
    plate->setPosition(size.width / 2, size.height / 2);
    text.add(plate, -1);
}
