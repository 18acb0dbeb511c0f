/*
 * Fills the engine's caches with sprite sheets, frame animations and skeletons, so that other code
 * can fetch them by name. Sheets are added first, then prelodAnimation() picks single frames out
 * of them and registers the result under a camp's animation name plus its level. Skeletons take a
 * separate path: loadResDataAsync() queues the files, and each callback raises a shared counter
 * from which the percent for setProgress() is worked out.
 */
#include "game/ui/ItemManager.h"

#include "engine/draw/FrameAnimation.h"
#include "engine/draw/Skeleton.h"
#include "engine/draw/SpriteFrame.h"
#include "game/app/FormatText.h"
#include "game/app/Singleton.h"
#include "game/battle/eCampType.h"
#include "game/table/TableManager.h"

namespace {

constexpr const char* sheets[] = {"soliderAtlas.plist", "ui/uiAtlas.plist", "ui/Icon/Icon.plist",
                                  "ui/Pause/Pause.plist"};

struct Skin {
    eCampType camp;
    std::string name;
};
// The name is the part of the frame names that stands for the camp in the sheet; the animation
// itself is registered under the name TableManager gives for the camp.
const Skin skins[] = {{ECAMP_TYPE_Player, "baozi"},
                      {ECAMP_TYPE_Computer1, "zongzi"},
                      {ECAMP_TYPE_Pvp3, "hanbao"},
                      {ECAMP_TYPE_Pvp4, "dangao"}};
constexpr int levels = 5;
constexpr int walkFrames = 10, barFrames = 21;
constexpr float secondsPerFrame = 0.07f;

constexpr const char* figures[] = {
    "fla_Fantuan.xml",      "fla_zongzi.xml",       "fla_baozi.xml",       "fla_zhuanhuanTX.xml",
    "fla_behurteffect.xml", "fla_dingweiguang.xml", "fla_shengji.xml",     "fla_yingdao.xml",
    "fla_shenjizhong.xml",  "fla_eqp041bz.xml",     "fla_ghost.xml",       "fla_range_didui.xml",
    "fla_QiZhiShengJi.xml", "fla_gaijian.xml",      "fla_timeback.xml",    "fla_beijingtx.xml",
    "fla_huidie.xml",       "fla_jidan.xml",        "fla_dacong.xml",      "fla_nailao.xml",
    "fla_suantou.xml",      "fla_xiami1.xml",       "fla_lajiao.xml",      "fla_Hanbao.xml",
    "fla_Dangao.xml",       "fla_buff.xml",         "fla_youxidingwei.xml"};

// Shared by all ItemManager objects and not set back between loads.
int loadedFigures = 0;

}  // namespace

bool ItemManager::init(int) {
    for (const char* sheet : sheets) engine::SpriteFrames::get().addSheet(sheet);

    for (int level = 0; level < levels; ++level) {
        for (const Skin& skin : skins) {
            // Skin baozi at level 0 gives soliderAtlas_fla_baozi0001.png for frame 1.
            const std::string frames = "soliderAtlas_fla_" + skin.name + std::to_string(level);
            prelodAnimation(
                frames + "00%d.png", frames + "0%d.png", walkFrames,
                Singleton<TableManager>::Get()->getAnimationNameByCamp(skin.camp) + std::to_string(level));
        }
    }
    loadExchangeBar();
    return true;
}

void ItemManager::loadExchangeBar() {
    // The sheet has to be in the cache before the frames are looked up there.
    engine::SpriteFrames::get().addSheet("jindutiaoAtlas.plist");
    prelodAnimation("jindutiao000%d.png", "jindutiao00%d.png", barFrames, "jindutiao");
}

void ItemManager::loadWalkCycles() {
    for (const char* sheet :
         {"soliderAtlas.plist", "soliderAtlasPvp.plist", "ui/battle/battle_plist.plist"}) {
        engine::SpriteFrames::get().addSheet(sheet);
    }
    for (int camp = ECAMP_TYPE_Player; camp <= ECAMP_TYPE_Pvp4; ++camp) {
        for (int level = 0; level < levels; ++level) {
            // Here the camp's animation name serves twice, as part of the frame names and as the
            // key of the animation.
            const std::string name =
                Singleton<TableManager>::Get()->getAnimationNameByCamp(camp) + std::to_string(level);
            prelodAnimation("soliderAtlas_" + name + "00%d.png", "soliderAtlas_" + name + "0%d.png",
                            walkFrames, name);
        }
    }
}

void ItemManager::prelodAnimation(const std::string& shortNumbers, const std::string& longNumbers, int count,
                                  const std::string& name, bool) {
    const auto animation = engine::FrameAnimation::create({}, secondsPerFrame);
    // A count of 10 gives frames 1, 3, 5, 7 and 9, which is 0.35 seconds at 0.07 each. A count of
    // 21 gives eleven frames, and those from 11 on use longNumbers.
    for (int number = 1; number <= count; number += 2) {
        // Two patterns keep the number of digits even: jindutiao0009.png is followed by
        // jindutiao0011.png.
        const std::string frame = formatText(number <= 9 ? shortNumbers : longNumbers, number);
        animation->addFrame(engine::SpriteFrames::get().find(frame));
    }
    engine::FrameAnimations::get().add(name, animation);
}

void ItemManager::initArmatureData() {
    // Appends, so a second call puts the same files into the list again.
    mArmatureFiles.insert(mArmatureFiles.end(), std::begin(figures), std::end(figures));
}

void ItemManager::loadResDataAsync() {
    initArmatureData();
    for (const std::string& file : mArmatureFiles) {
        // The callback holds this, so the ItemManager has to live until the last file has
        // reported.
        engine::Skeletons::get().addLater(file, [this](float progress) { loadArmatureCallback(progress); });
    }
}

void ItemManager::loadArmatureCallback(float) {
    // The number of calls makes the percent, not the progress passed in. With 27 files the ninth
    // call gives 900 / 27 = 33; multiplying first keeps the integer division from yielding 0 until
    // the end.
    ++loadedFigures;
    if (mProgress && !mArmatureFiles.empty()) {
        *mProgress = loadedFigures * 100 / static_cast<int>(mArmatureFiles.size());
    }
}
