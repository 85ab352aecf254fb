#include "engine/pictures/textures.h"

#include <algorithm>
#include <map>
#include <memory>
#include <vector>

#include "engine/base/lasting.h"
#include "engine/base/worker.h"
#include "engine/services/files.h"
#include "engine/services/main_thread.h"
#include "qo_lib/log.h"

namespace engine {
namespace {

// The file that a name currently stands for.
struct Source {
    std::string name;
    FileStamp stamp;

    explicit Source(const std::string& file) : name(file), stamp(StampOf(file)) {}
};

struct Picture {
    PngFile file;
    Size size;  // width 0 when it can't be read
    Image pixels;
};

// Any thread may call it. The pixels aren't decoded yet.
Picture Read(const Source& source) {
    std::optional<std::string> bytes = ReadFile(source.stamp.path);
    if (!bytes) {
        qo_lib::qoLog().Error("%s: cannot be read", source.name.c_str());
        return {};
    }
    PngFile file{source.name, std::move(*bytes)};
    const Size size = SizeOfPng(file);
    return {std::move(file), size, {}};
}

Picture ReadAndDecode(const Source& source) {
    Picture picture = Read(source);
    if (picture.size.width > 0) picture.pixels = DecodePng(picture.file);
    if (picture.pixels.IsEmpty()) return {};
    return picture;
}

// A texture that the cache knows while the texture exists.
class FileTexture : public Texture {
public:
    FileTexture(Source from, Picture picture)
        : Texture(std::move(picture.file), picture.size, std::move(picture.pixels)), source(std::move(from)) {}
    ~FileTexture() override;

    const Source source;
};

// Recently used pictures stay loaded, up to this many pixels. That is enough for the city's sheets to survive a fight.
constexpr float kLatestPixels = 16e6f;

struct Request {
    std::function<void(Texture*)> done;
    Ref<Texture> known;  // it was already in use, so at most its pixels are missing
};

struct Textures {
    std::map<std::string, FileTexture*> byPath;
    std::vector<Ref<Texture>> latest;
    std::map<std::string, Ref<Texture>> keptByName;
    // Requests stay on the engine's thread, because they hold counted objects. A job only knows its request's number.
    std::map<uint64_t, Request> owed;
    uint64_t requestCount = 0;
    Worker worker;
};

FileTexture::~FileTexture() {
    auto& byPath = Lasting<Textures>().byPath;
    const auto found = byPath.find(source.stamp.path);
    if (found != byPath.end() && found->second == this) byPath.erase(found);
}

Ref<Texture> KeepForAWhile(const Ref<Texture>& texture) {
    std::vector<Ref<Texture>>& latest = Lasting<Textures>().latest;
    latest.erase(std::remove(latest.begin(), latest.end(), texture), latest.end());
    latest.push_back(texture);
    float pixels = 0;
    const auto oldest = std::find_if(latest.rbegin(), latest.rend(), [&pixels](const Ref<Texture>& kept) {
        pixels += kept->GetSize().width * kept->GetSize().height;
        return pixels > kLatestPixels;
    });
    latest.erase(latest.begin(), oldest.base());
    return texture;
}

Ref<Texture> Cached(const Source& source) {
    const auto& byPath = Lasting<Textures>().byPath;
    const auto found = byPath.find(source.stamp.path);
    if (found == byPath.end() || found->second->source.stamp != source.stamp) return nullptr;
    return KeepForAWhile(Ref<Texture>(found->second));
}

Ref<Texture> Cache(const Source& source, Picture picture) {
    if (picture.size.width == 0) return nullptr;
    const Ref<FileTexture> texture = MakeRef<FileTexture>(source, std::move(picture));
    Lasting<Textures>().byPath[source.stamp.path] = texture.Get();
    return KeepForAWhile(texture);
}

void Complete(uint64_t number, const Source& source, Picture picture) {
    Textures& textures = Lasting<Textures>();
    const auto owed = textures.owed.extract(number);
    if (!owed) return;
    const Request& request = owed.mapped();
    Ref<Texture> texture = request.known ? request.known : Cached(source);  // it may have been loaded in the meantime
    if (texture) {
        texture->TakePixels(std::move(picture.pixels));
    } else {
        texture = Cache(source, std::move(picture));
    }
    if (texture) textures.keptByName[source.name] = texture;
    if (request.done) request.done(texture.Get());
}

}  // namespace

Ref<Texture> LoadTexture(const std::string& file) {
    const Source source(file);
    const Ref<Texture> cached = Cached(source);
    return cached ? cached : Cache(source, Read(source));
}

Frame LoadPicture(const std::string& file) {
    const Ref<Texture> texture = LoadTexture(file);
    return texture ? Frame{texture, Rect::Of(texture->GetSize()), {}} : Frame{};
}

void LoadTextureInBackground(const std::string& file, std::function<void(Texture*)> done) {
    Textures& textures = Lasting<Textures>();
    const Source source(file);
    const Ref<Texture> known = Cached(source);
    const uint64_t number = ++textures.requestCount;
    textures.owed[number] = {std::move(done), known};
    if (known && !known->AwaitsPixels()) {
        PostToMainThread([=] { Complete(number, source, {}); });
        return;
    }
    textures.worker.Post([=] {
        const auto picture = std::make_shared<Picture>(ReadAndDecode(source));
        PostToMainThread([=] { Complete(number, source, std::move(*picture)); });
    });
}

void AwaitBackgroundTextures() {
    if (!Lasting<Textures>().owed.empty()) Lasting<Textures>().worker.Await();
}

void ReleaseTexture(const std::string& file) {
    Lasting<Textures>().keptByName.erase(file);
}

void ForgetTexture(const std::string& file) {
    Lasting<Textures>().keptByName.erase(file);
    Lasting<Textures>().byPath.erase(FullPath(file));
}

void ForgetTextures() {
    Lasting<Textures>().latest.clear();
    Lasting<Textures>().keptByName.clear();
    Lasting<Textures>().byPath.clear();
}

void CloseTextures() {
    Lasting<Textures>().worker.Stop();
    // taken out first, because destroying a callback may destroy nodes that load pictures
    std::exchange(Lasting<Textures>().owed, {});
    ForgetTextures();
}

}  // namespace engine
