/*
 * Builds up the picture of each GIF frame in memory from palette indexes. draw first clears away
 * the frame before, as that frame's control block asks, and then paints the new one over what is
 * left. The result depends on all earlier calls, so frames must be drawn from 0 on without gaps.
 * pixels copies out the state after the latest draw.
 */
#include "Gif/GifCanvas.h"

#include <gif_lib.h>

#include <algorithm>

namespace {

// Disposal codes of the GIF format. With other values the frame stays on the canvas.
enum Disposal { toBackground = 2, toPrevious = 3 };

struct Control {
    int disposal = 0;
    int transparent = -1;  // palette index
};

Control controlOf(const SavedImage& frame) {
    Control control;
    for (int i = 0; i < frame.ExtensionBlockCount; ++i) {
        const ExtensionBlock& block = frame.ExtensionBlocks[i];
        if (block.Function != GRAPHICS_EXT_FUNC_CODE || block.ByteCount != 4) continue;
        // The code sits in bits 2 to 4 and the transparency flag in bit 0: a byte of 9 gives
        // disposal 2 and a transparent index, read from the last byte.
        control.disposal = block.Bytes[0] >> 2 & 7;
        control.transparent = block.Bytes[0] & 1 ? block.Bytes[3] : -1;
    }
    return control;
}

bool covers(const GifImageDesc& outer, const GifImageDesc& inner) {
    return outer.Left <= inner.Left && outer.Top <= inner.Top &&
           outer.Left + outer.Width >= inner.Left + inner.Width &&
           outer.Top + outer.Height >= inner.Top + inner.Height;
}

}  // namespace

GifCanvas::GifCanvas(const GifFileType& file) : file(file), columns(file.SWidth), rows(file.SHeight) {
    const ColorMapObject* map = file.SColorMap;
    // The background is opaque only if the first frame has no transparent index and the colour
    // lies in the palette. Otherwise it stays fully transparent.
    if (map && controlOf(file.SavedImages[0]).transparent < 0 && file.SBackGroundColor < map->ColorCount) {
        const GifColorType& colour = map->Colors[file.SBackGroundColor];
        background = {colour.Red, colour.Green, colour.Blue, 255};
    }
    canvas.assign(static_cast<size_t>(columns) * static_cast<size_t>(rows), background);
    // draw(0) saves nothing, so a first frame that asks for the earlier picture gets this empty
    // canvas.
    saved = canvas;
}

void GifCanvas::draw(int index) {
    const SavedImage& frame = file.SavedImages[index];
    if (index > 0) disposeOf(file.SavedImages[index - 1], frame);

    const ColorMapObject* map = frame.ImageDesc.ColorMap ? frame.ImageDesc.ColorMap : file.SColorMap;
    if (!map || map->ColorCount != 1 << map->BitsPerPixel) return;
    const int transparent = controlOf(frame).transparent;
    const GifImageDesc& area = frame.ImageDesc;
    const int right = std::min(area.Left + area.Width, columns),
              bottom = std::min(area.Top + area.Height, rows);
    for (int y = area.Top; y < bottom; ++y) {
        // Rows start at multiples of the full frame width, because clipping may end a row early.
        // With width 10 at column 95 of 100, five pixels are painted, yet the next row starts at
        // index 10.
        const GifByteType* source = frame.RasterBits + (y - area.Top) * area.Width;
        for (int x = area.Left; x < right; ++x, ++source) {
            // Without transparency the index is -1, which no byte equals.
            if (*source == transparent || *source >= map->ColorCount) continue;
            const GifColorType& colour = map->Colors[*source];
            canvas[static_cast<size_t>(y * columns + x)] = {colour.Red, colour.Green, colour.Blue, 255};
        }
    }
}

void GifCanvas::disposeOf(const SavedImage& previous, const SavedImage& next) {
    // A frame that the next one hides anyway may stay.
    if (controlOf(next).transparent >= 0 || !covers(next.ImageDesc, previous.ImageDesc)) {
        const int disposal = controlOf(previous).disposal;
        if (disposal == toBackground) fill(previous);
        // A swap is enough: the saved copy is used once and is written anew before the next frame
        // that needs it.
        if (disposal == toPrevious) canvas.swap(saved);
    }
    // Must follow the clearing and precede the painting, so that the copy lacks both the old frame
    // and the new one.
    if (controlOf(next).disposal == toPrevious) saved = canvas;
}

void GifCanvas::fill(const SavedImage& frame) {
    const GifImageDesc& area = frame.ImageDesc;
    const int right = std::min(area.Left + area.Width, columns),
              bottom = std::min(area.Top + area.Height, rows);
    for (int y = area.Top; y < bottom; ++y) {
        for (int x = area.Left; x < right; ++x) canvas[static_cast<size_t>(y * columns + x)] = background;
    }
}

std::vector<unsigned char> GifCanvas::pixels() const {
    // A pixel is four single bytes in the order red, green, blue, alpha, so the canvas can be read
    // as plain bytes.
    const auto* bytes = reinterpret_cast<const unsigned char*>(canvas.data());
    return {bytes, bytes + canvas.size() * sizeof(Pixel)};
}
