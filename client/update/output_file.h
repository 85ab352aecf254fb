#pragma once

#include <cstdio>
#include <filesystem>
#include <string_view>
#include <utility>

// A new file in place of whatever file or link has its name. It is complete only when Close has answered true.
class COutputFile {
public:
    explicit COutputFile(const std::filesystem::path& path) {
        std::remove(path.c_str());
        m_file = std::fopen(path.c_str(), "wbxe");
    }
    ~COutputFile() { Close(); }
    COutputFile(const COutputFile&) = delete;
    COutputFile& operator=(const COutputFile&) = delete;

    bool IsOpen() const { return m_file != nullptr; }
    bool Write(std::string_view bytes) {
        return m_file && std::fwrite(bytes.data(), 1, bytes.size(), m_file) == bytes.size();
    }
    bool Close() {
        if (!m_file) return false;
        const bool complete = !std::ferror(m_file);
        return std::fclose(std::exchange(m_file, nullptr)) == 0 && complete;
    }

private:
    std::FILE* m_file = nullptr;
};
