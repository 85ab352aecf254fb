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

// The file that a name stands for at one moment.
struct Source {
    std::string name;
    FileStamp stamp;

    explicit Source(const std::string& file) : name(file), stamp(StampOf(file)) {}
};

struct Decoded {
    std::string png;
    Image image;
};

// Any thread may call it.
Decoded Decode(const Source& source) {
    std::optional<std::string> png = ReadFile(source.stamp.path);
    if (!png) {
        qo_lib::qoLog().Error("%s: cannot be read", source.name.c_str());
        return {};
    }
    Image image = DecodePng(*png);
    if (image.IsEmpty()) qo_lib::qoLog().Error("%s: is no PNG picture, or too large a one", source.name.c_str());
    return {std::move(*png), std::move(image)};
}

// A texture that the cache knows for as long as it lives.
class FileTexture : public Texture {
public:
    FileTexture(Source from, Decoded decoded)
        : Texture(std::move(decoded.image), std::move(decoded.png)), source(std::move(from)) {}
    ~FileTexture() override;

    const Source source;
};

// Whoever shows a picture again soon finds it still decoded: the latest stay, up to so many pixels.
constexpr float kLatestPixels = 8e6f;

struct Textures {
    std::map<std::string, FileTexture*> byPath;
    std::vector<Ref<Texture>> latest;
    std::map<std::string, Ref<Texture>> keptByName;
    // The calls stay on the engine's thread, because they may hold counted objects; a job knows only its number.
    std::map<uint64_t, std::function<void(Texture*)>> owed;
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

Ref<Texture> Cache(const Source& source, Decoded decoded) {
    if (decoded.image.IsEmpty()) return nullptr;
    const Ref<FileTexture> texture = MakeRef<FileTexture>(source, std::move(decoded));
    Lasting<Textures>().byPath[source.stamp.path] = texture.Get();
    return KeepForAWhile(texture);
}

void Complete(uint64_t request, const Source& source, Ref<Texture> texture, Decoded decoded) {
    Textures& textures = Lasting<Textures>();
    const auto call = textures.owed.extract(request);
    if (!call) return;
    if (!texture) texture = Cached(source);  // somebody may have loaded it meanwhile
    if (!texture) texture = Cache(source, std::move(decoded));
    if (texture) textures.keptByName[source.name] = texture;
    if (call.mapped()) call.mapped()(texture.Get());
}

}  // namespace

Ref<Texture> LoadTexture(const std::string& file) {
    const Source source(file);
    const Ref<Texture> cached = Cached(source);
    return cached ? cached : Cache(source, Decode(source));
}

Frame LoadPicture(const std::string& file) {
    const Ref<Texture> texture = LoadTexture(file);
    return texture ? Frame{texture, Rect::Of(texture->GetSize()), {}} : Frame{};
}

void LoadTextureInBackground(const std::string& file, std::function<void(Texture*)> done) {
    Textures& textures = Lasting<Textures>();
    const uint64_t request = ++textures.requestCount;
    textures.owed[request] = std::move(done);

    const Source source(file);
    if (const Ref<Texture> cached = Cached(source)) {
        PostToMainThread([=] { Complete(request, source, cached, {}); });
        return;
    }
    textures.worker.Post([=] {
        const auto decoded = std::make_shared<Decoded>(Decode(source));
        PostToMainThread([=] { Complete(request, source, nullptr, std::move(*decoded)); });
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
    std::exchange(Lasting<Textures>().owed, {});  // taken out first: the end of a call may end nodes that load
    ForgetTextures();
}

}  // namespace engine
