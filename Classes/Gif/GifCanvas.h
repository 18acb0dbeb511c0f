#pragma once

#include <cstdint>
#include <vector>

struct GifFileType;
struct SavedImage;

// The canvas on which the frames of a GIF file are put together as a viewer shows them: each frame draws over
// what the one before it left there. Whatever a damaged file says, nothing is drawn outside.
class GifCanvas {
public:
    explicit GifCanvas(const GifFileType& file);

    void draw(int frame);                       // in order, from 0 on
    std::vector<unsigned char> pixels() const;  // RGBA, row 0 on top
    int width() const { return columns; }
    int height() const { return rows; }

private:
    struct Pixel {
        uint8_t r = 0, g = 0, b = 0, a = 0;
    };

    void disposeOf(const SavedImage& previous, const SavedImage& next);
    void fill(const SavedImage& area);

    const GifFileType& file;
    int columns, rows;
    Pixel background;
    std::vector<Pixel> canvas, saved;  // saved: what a frame that is to leave no trace was drawn over
};
