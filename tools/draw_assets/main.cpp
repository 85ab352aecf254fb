// Builds the game's folder from assets/: draws what the tables in art/ define, creates the language tables from texts/,
// and copies everything else except sound/.

#include <algorithm>
#include <atomic>
#include <cstdio>
#include <deque>
#include <thread>

#include "tools/draw_assets/contact_sheet.h"
#include "tools/draw_assets/formats.h"
#include "tools/draw_assets/game_folder.h"
#include "tools/draw_assets/languages.h"

namespace art {
namespace {

constexpr char kUsage[] =
    "usage: draw_assets ASSETS GAME_FOLDER\n"
    "       draw_assets ASSETS --show TABLE PICTURE.png [ZOOM [PART_OF_NAME]]\n";

// A picture file that must be drawn.
struct Job {
    // The members are set in the order of their declaration, so product must stay first: bitmaps
    // and open take their sizes from it, as the parameter has been moved from by then.
    Job(Product what, Packing how) : product(std::move(what)), packing(std::move(how)), open(product.frames.size()) {}

    Product product;
    Packing packing;
    std::vector<Bitmap> bitmaps = std::vector<Bitmap>(product.frames.size());
    std::atomic<size_t> open;  // frames that haven't been drawn yet
};

// Looks at the first part of the path, so "art/a.txt" is left out. The two file names count only
// at the top: "ui/README.md" is copied.
bool IsCopied(const fs::path& name) {
    const fs::path folder = *name.begin();
    return folder != "art" && folder != "texts" && folder != "sound" && name != "CMakeLists.txt" && name != "README.md";
}

// All that decides about a picture's pixels, this program included.
std::string Ingredients(const Product& product) {
    // Hashed once per run. With the executable among the ingredients, a rebuilt program that
    // differs draws its pictures again, even from unchanged tables.
    static const std::string program =
        std::to_string(std::hash<std::string>()(ReadFile("/proc/self/exe").value_or("")));
    std::string text = program + std::to_string(product.kind);
    for (const Frame& frame : product.frames) text += frame.drawing.svg;
    return text;
}

void Save(Job& job, const GameFolder& game) {
    // Taking the bitmaps out of the job frees them when this picture is saved, not when all are.
    const std::vector<Bitmap> bitmaps = std::move(job.bitmaps);
    Bitmap picture(job.packing.width, job.packing.height);
    for (size_t i = 0; i < bitmaps.size(); ++i) {
        picture.Put(bitmaps[i], job.packing.spots[i].x, job.packing.spots[i].y, job.packing.margin);
    }
    if (game.Write(PicturePath(job.product), picture.Png())) std::printf("drew %s\n", job.product.path.c_str());
}

// Threads take frame after frame. The thread that draws a picture's last frame saves it.
void Draw(std::deque<Job>& jobs, const GameFolder& game) {
    std::vector<std::pair<Job*, size_t>> frames;
    for (Job& job : jobs) {
        for (size_t i = 0; i < job.product.frames.size(); ++i) frames.emplace_back(&job, i);
    }
    // Each thread takes the next index in one atomic step, so no frame is drawn twice. Jobs of 3
    // and 2 frames make 5 entries, and the first picture is saved when its third frame is done,
    // whichever thread draws that.
    std::atomic<size_t> next = 0;
    const auto work = [&] {
        for (size_t taken; (taken = next++) < frames.size();) {
            const auto [job, index] = frames[taken];
            const Frame& frame = job->product.frames[index];
            // Needs no lock: each thread writes only to the element of the frame it took, and the
            // vector keeps its size.
            job->bitmaps[index] = Bitmap(frame.width, frame.height);
            job->bitmaps[index].Paint(frame.drawing.svg, frame.where);
            // Only one thread can bring the count to 0, and by then the other frames of the
            // picture are complete.
            if (--job->open == 0) Save(*job, game);
        }
    };
    // hardware_concurrency may answer 0 when it does not know, and without a thread nothing would
    // be drawn.
    std::vector<std::thread> threads(std::max(1u, std::thread::hardware_concurrency()));
    for (std::thread& thread : threads) thread = std::thread(work);
    for (std::thread& thread : threads) thread.join();
}

// Claims everything before it writes anything, so that duplicates are known and abandoned files
// can be told apart. Until then texts holds the content of stale files, and jobs the stale
// pictures. A deque suits the jobs, which cannot be moved because of their atomic count.
void Build(const fs::path& assets, const fs::path& folder) {
    GameFolder game(folder);
    std::map<fs::path, std::string> texts;
    std::deque<Job> jobs;

    for (const fs::path& path : FilesBelow(assets)) {
        const fs::path name = path.lexically_relative(assets);
        if (!IsCopied(name)) continue;
        const std::optional<std::string> content = ReadFile(path);
        if (!content) Fail(path, "cannot be read");
        if (content && game.Claim(name, *content, path)) texts[name] = *content;
    }
    for (const auto& [name, content] : LanguageTables(assets / "texts")) {
        if (game.Claim(name, content, assets / "texts")) texts[name] = content;
    }
    const Templates templates(assets / "art");
    for (const fs::path& table : FilesBelow(assets / "art/tables")) {
        if (table.extension() != ".txt") continue;
        for (Product& product : ReadTable(table, templates)) {
            // Must come before Pack, which reads the first frame: a product without frames only
            // comes out of ReadTable when the run has failed.
            if (HasFailed()) return;
            Packing packing = Pack(product);
            for (const auto& [name, content] : Descriptions(product, packing)) {
                if (game.Claim(name, content, product.where)) texts[name] = content;
            }
            if (game.Claim(PicturePath(product), Ingredients(product), product.where)) {
                jobs.emplace_back(std::move(product), std::move(packing));
            }
        }
    }
    // Up to here the folder and its record are untouched, so a fault in the sources leaves the
    // last build as it was.
    if (HasFailed()) return;

    game.Prepare();
    for (const auto& [name, content] : texts) game.Write(name, content);
    Draw(jobs, game);
    // Without this the record keeps its "unfinished" marks, and the next run writes those files
    // again.
    if (!HasFailed()) game.Finish();
}

// False only for a wrong command line, which main answers with the usage and exit code 2. Faults
// in the assets still give true, and main takes its exit code, 0 or 1, from HasFailed.
bool Run(const std::vector<std::string>& words) {
    if (words.size() == 2) {
        Build(words[0], words[1]);
        return true;
    }
    if (words.size() < 4 || words.size() > 6 || words[1] != "--show") return false;
    // The zoom is 1 when left out. A word that is no number becomes 0, which the next line
    // refuses.
    const double zoom = words.size() > 4 ? ToNumber(words[4]).value_or(0) : 1;
    if (zoom <= 0 || zoom > 8) return false;
    const std::vector<Product> products = ReadTable(words[2], Templates(fs::path(words[0]) / "art"));
    if (!HasFailed()) WriteFile(words[3], ContactSheet(products, words.size() > 5 ? words[5] : "", zoom).Png());
    return true;
}

}  // namespace
}  // namespace art

int main(int argc, char** argv) {
    if (art::Run({argv + 1, argv + argc})) return art::HasFailed();
    std::fputs(art::kUsage, stderr);
    return 2;
}
