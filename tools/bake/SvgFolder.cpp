/*
 * Renders SVG files into pictures with librsvg and cairo. DrawSvgFolder first completes the list
 * of drawings: ReadDrawings loads the files as text, and AddRecolored appends copies with replaced
 * colours. Only then does it draw them in parallel, where each call writes just its own elements
 * of two vectors that already have their final size, so no lock is needed. Problems are examined
 * afterwards in the order of the drawings, so the reported failure doesn't depend on which thread
 * was faster.
 */
#include "SvgFolder.h"

#include "Parallel.h"

#include "engine/Files.h"
#include "engine/Json.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <librsvg/rsvg.h>
#include <map>
#include <memory>
#include <nlohmann/json.hpp>

namespace warren {

namespace {

// An SVG file that is still text, either read from the disk or recoloured. The folder is relative
// to the source folder and uses "/" on each platform.
struct Drawing {
    std::string folder;
    std::string name;
    std::string svg;
};

using Colors = std::vector<std::pair<std::string, std::string>>;

// Replaces all colours in one pass, so that two colours can be swapped.
std::string Recolored(const std::string& svg, const Colors& colors) {
    // At each position, the first entry that matches is replaced, and the new text isn't searched
    // again. The comparison is literal: a colour must be written as in the SVG, including upper
    // and lower case, and "#fff" also matches the beginning of "#ffffff".
    std::string result;
    for (size_t i = 0; i < svg.size();) {
        const auto color = std::ranges::find_if(
            colors, [&](const auto& entry) { return svg.compare(i, entry.first.size(), entry.first) == 0; });
        result += color == colors.end() ? svg.substr(i, 1) : color->second;
        i += color == colors.end() ? 1 : color->first.size();
    }
    return result;
}

std::optional<Failure> ReadDrawings(const std::filesystem::path& folder, std::vector<Drawing>& drawings) {
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
        if (entry.path().extension() != ".svg")
            continue;
        Drawing drawing;
        // With the folder "art", the file "art/things/crate.svg" gets the folder "things" and the
        // name "crate".
        drawing.folder = entry.path().parent_path().lexically_relative(folder).generic_string();
        drawing.name = entry.path().stem().string();
        if (const std::error_code error = Files::Read(entry.path(), drawing.svg))
            return Failure{entry.path().string() + ": " + error.message()};
        drawings.push_back(std::move(drawing));
    }
    // Sorts the drawings, because the order in which a folder lists its files differs between machines.
    std::ranges::sort(drawings, {}, [](const Drawing& drawing) { return std::tie(drawing.folder, drawing.name); });
    return std::nullopt;
}

// Returns false if the source folder is empty. For a skin, omits drawings without any changed colour, because a skin
// falls back to the sprites of the figure itself.
bool AddRecoloredFolder(const std::string& source, const std::string& target, const Colors& colors,
                        std::vector<Drawing>& drawings) {
    // A target like "folder/front_" is a skin: the names of its files in the folder begin with "front_".
    const bool isSkin = target.ends_with('_');
    // "fox/front_" is split into the folder "fox" and the prefix "front_". A target like
    // "things/crate_stone" is entirely a folder and has no prefix.
    const size_t end = isSkin ? target.rfind('/') : target.size();
    const std::string folder = target.substr(0, end);
    // Without a prefix, end + 1 would be behind the end of the string, for which substr throws.
    const std::string prefix = target.substr(std::min(end + 1, target.size()));
    // The loop appends to the vector that it reads. The fixed count keeps it from visiting the new
    // drawings, and the access by index stays valid when the vector grows. A later entry of the
    // file can still use the new drawings as its source.
    const size_t count = drawings.size();
    bool hasSource = false;
    for (size_t i = 0; i < count; ++i) {
        if (drawings[i].folder != source)
            continue;
        // Is set even if the drawing is then omitted, because only a source without drawings is a
        // mistake in the file.
        hasSource = true;
        const std::string name = prefix + drawings[i].name;
        const auto isDrawn = [&](const Drawing& drawing) { return drawing.folder == folder && drawing.name == name; };
        std::string svg = Recolored(drawings[i].svg, colors);
        if (std::ranges::none_of(drawings, isDrawn) && !(isSkin && svg == drawings[i].svg))
            drawings.push_back({folder, name, std::move(svg)});
    }
    return hasSource;
}

std::string ForSide(std::string text, const std::string& side) {
    const size_t star = text.find('*');
    return star == text.npos ? text : text.replace(star, 1, side);
}

std::optional<Failure> AddRecolored(const std::filesystem::path& file, std::vector<Drawing>& drawings) {
    std::string text;
    // The file is optional: if it can't be read, no drawings are added.
    if (Files::Read(file, text))
        return std::nullopt;
    const auto recolors = ParseJson(text, NoJsonLimits);
    if (!recolors)
        return Failure{file.string() + ": " + recolors.Error()};
    for (const auto& [target, recolor] : recolors->items()) {
        Colors colors;
        for (const auto& [from, to] : recolor.at("colors").items())
            colors.emplace_back(from, to.get<std::string>());
        const auto source = recolor.at("from").get<std::string>();
        const bool hasSides = source.find('*') != source.npos;
        for (const std::string side : {"front", "back", "side"}) {
            if (!hasSides && side != "front")
                break;
            if (!AddRecoloredFolder(ForSide(source, side), ForSide(target, side), colors, drawings))
                return Failure{file.string() + ": there are no pictures in " + ForSide(source, side)};
        }
    }
    return std::nullopt;
}

// A drawing whose width is larger than its viewBox is rendered with more pixels per unit, because menus show it
// larger than levels do.
double PixelsPerUnit(bool hasWidth, const RsvgLength& width, const RsvgRectangle& box) {
    // A width of 256 pixels for a viewBox that is 128 wide gives 2. Without a width in pixels, the
    // scale is 1.
    return hasWidth && width.unit == RSVG_UNIT_PX ? width.length / box.width : 1;
}

// If the drawing can't be read, returns an empty image and sets `problem`.
BakedPicture Draw(const Drawing& drawing, std::string& problem) {
    BakedPicture picture{drawing.folder, drawing.name, {}, {}};
    GError* error = nullptr;
    const std::unique_ptr<RsvgHandle, decltype(&g_object_unref)> handle(
        rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(drawing.svg.data()), drawing.svg.size(), &error),
        &g_object_unref);
    gboolean hasViewBox = FALSE;
    RsvgRectangle box{};
    gboolean hasWidth = FALSE;
    RsvgLength drawnWidth{};
    if (handle)
        rsvg_handle_get_intrinsic_dimensions(handle.get(), &hasWidth, &drawnWidth, nullptr, nullptr, &hasViewBox, &box);
    // This covers both a file that can't be parsed, for which `error` is set, and one without a
    // viewBox, for which it is null. The viewBox is necessary, because the size and the pivot are
    // computed from it.
    if (!hasViewBox) {
        problem = error ? error->message : "it has no viewBox";
        g_clear_error(&error);
        return picture;
    }

    const double scale = PixelsPerUnit(hasWidth != FALSE, drawnWidth, box);
    const RsvgRectangle area{0, 0, box.width * scale, box.height * scale};
    // Rounds up, so that a partial pixel at the right or bottom edge isn't cut off. `area` keeps
    // the exact size, so the drawing isn't stretched.
    Image image(static_cast<int>(std::ceil(area.width)), static_cast<int>(std::ceil(area.height)));
    cairo_surface_t* surface = cairo_image_surface_create(CAIRO_FORMAT_ARGB32, image.width, image.height);
    cairo_t* cairo = cairo_create(surface);
    if (!rsvg_handle_render_document(handle.get(), cairo, &area, &error)) {
        // Doesn't return here, so that the surface and the context are released below. The callers
        // discard the picture if there is a problem.
        problem = error->message;
        g_clear_error(&error);
    }
    // Cairo requires this before the pixels are accessed directly.
    cairo_surface_flush(surface);
    const unsigned char* rows = cairo_image_surface_get_data(surface);
    const int stride = cairo_image_surface_get_stride(surface);
    for (int y = 0; y < image.height; ++y) {
        for (int x = 0; x < image.width; ++x) {
            uint32_t argb = 0;
            // A pixel is a 32-bit number in the byte order of the machine, with alpha in the
            // highest byte. Shifting the number instead of picking bytes works with either order.
            // Cairo stores colours multiplied by alpha, and they stay so: 0x80400000 becomes red
            // 0x40 with alpha 0x80.
            std::memcpy(&argb, rows + ptrdiff_t(y) * stride + ptrdiff_t(x) * 4, sizeof argb);
            image.At(x, y) = {uint8_t(argb >> 16), uint8_t(argb >> 8), uint8_t(argb), uint8_t(argb >> 24)};
        }
    }
    cairo_destroy(cairo);
    cairo_surface_destroy(surface);
    picture.image = std::move(image);
    // The left top pixel is at the corner of the viewBox, so the origin is at the negated corner.
    // For a viewBox that begins at -64, -128 and a scale of 2, the pivot is 128, 256.
    picture.pivot = {static_cast<float>(-box.x * scale), static_cast<float>(-box.y * scale)};
    picture.pixelsPerTile = static_cast<int>(std::lround(PixelsPerTile * scale));
    return picture;
}

} // namespace

Result<BakedPictures> DrawSvgFolder(const std::filesystem::path& folder) {
    std::vector<Drawing> drawings;
    if (auto failure = ReadDrawings(folder, drawings))
        return std::move(*failure);
    if (auto failure = AddRecolored(folder / "recolors.json", drawings))
        return std::move(*failure);

    BakedPictures pictures(drawings.size());
    std::vector<std::string> problems(drawings.size());
    ForEachInParallel(drawings.size(), [&](size_t i) { pictures[i] = Draw(drawings[i], problems[i]); });
    for (size_t i = 0; i < problems.size(); ++i) {
        if (!problems[i].empty())
            return Failure{drawings[i].folder + "/" + drawings[i].name + ".svg: " + problems[i]};
    }
    return pictures;
}

// Draws on the calling thread and keeps only the image. The drawing needs no folder or name,
// because the messages contain the path.
Result<Image> DrawSvg(const std::filesystem::path& file) {
    Drawing drawing;
    if (const std::error_code error = Files::Read(file, drawing.svg))
        return Failure{file.string() + ": " + error.message()};
    std::string problem;
    BakedPicture picture = Draw(drawing, problem);
    if (!problem.empty())
        return Failure{file.string() + ": " + problem};
    return std::move(picture.image);
}

} // namespace warren
