#pragma once

#include "game/basic/GameMessage.h"

enum eBulidType : int;
enum eCampType : int;
enum ePageType : int;

// Events of battles and levels. Buildings are named by their keys, camps by eCampType; 10 is no camp.

class MessageAttack : public MessageOf<MSG_ATTACK> {
    MESSAGE_FIELD(int, FromBuild, 0);
    MESSAGE_FIELD(int, ToBuild, 0);
    MESSAGE_PAYLOAD(FromBuild, ToBuild)
};

// An order to send soldiers. One that carries a server's time was relayed from another player.
class MessageMove : public MessageOf<MSG_MOVE> {
    MESSAGE_FIELD(int, ToBuild, 0);
    MESSAGE_FIELD(int, FromBuild, 0);
    MESSAGE_FIELD(int, FormationId, 0);
    MESSAGE_FIELD(float, NumValue, 0);
    MESSAGE_FIELD(int, NumType, 0);  // 0: NumValue is a percentage of the soldiers there, else their number
    MESSAGE_FIELD(bool, IsNet, false);
    MESSAGE_FIELD(float, Time, 0);

public:
    void formatMessage(std::stringstream& payload) override {
        read(payload, FromBuild, ToBuild, FormationId, NumType, NumValue, Time);
        IsNet = Time != 0;
    }
};

// Soldiers reach a building of their own camp.
class MessageTransform : public MessageOf<MSG_TRANSFORM> {
    MESSAGE_FIELD(int, TransformNum, 0);
    MESSAGE_FIELD(int, Build, 0);
    MESSAGE_FIELD(int, Build2, 0);  // where they came from
    MESSAGE_FIELD(int, IsLastRow, 0);
    MESSAGE_FIELD(int, FormationID, 0);
    MESSAGE_PAYLOAD(TransformNum, Build, Build2, IsLastRow, FormationID)
};

// Soldiers reach a building of another camp.
class MessageFight : public MessageOf<MSG_FIGHT> {
    MESSAGE_FIELD(eCampType, AttactCamp, eCampType(0));
    MESSAGE_FIELD(eCampType, DefenseCamp, eCampType(0));
    MESSAGE_FIELD(int, AttactNum, 0);
    MESSAGE_FIELD(int, Build, 0);
    MESSAGE_FIELD(int, Build2, 0);  // where they came from
    MESSAGE_FIELD(int, IsLastRow, 0);
    MESSAGE_FIELD(int, FormationID, 0);
    MESSAGE_PAYLOAD(AttactCamp, DefenseCamp, AttactNum, Build, Build2, IsLastRow, FormationID)
};

// A barracks produced soldiers.
class MessageProduct : public MessageOf<MSG_PRODUCT> {
    MESSAGE_FIELD(int, BuildKey, 0);
    MESSAGE_PAYLOAD(BuildKey)
};

// An order to upgrade a building.
class MessageUpgrade : public MessageOf<MSG_UPGRADE> {
    MESSAGE_FIELD(int, Build, 0);
    MESSAGE_FIELD(bool, IsNet, false);

public:
    void formatMessage(std::stringstream& payload) override {
        int net = 0;
        read(payload, Build, net);
        IsNet = net == 1;
    }
};

// A turret fires.
class MessageBuildAttact : public MessageOf<MSG_BUILD_ATTACT> {
    MESSAGE_FIELD(int, Build, 0);
    MESSAGE_PAYLOAD(Build)
};

// A building changed its owner.
class MessageBuildDestroy : public MessageOf<MSG_BUILD_DESTROY> {
    MESSAGE_FIELD(int, KeyID, 0);
    MESSAGE_FIELD(int, InitCamp, 0);  // its former one
    MESSAGE_FIELD(int, ToCamp, 0);
    MESSAGE_PAYLOAD(KeyID, InitCamp, ToCamp)
};

// The level was won: the stars must settle.
class MessageCheckStar : public MessageOf<MSG_CHECK_STAR> {
public:
    int Success = 0;
    MESSAGE_PAYLOAD(Success)
};

// The stars were saved.
class MessageRefreshStar : public MessageOf<MSG_REFRESH_STAR> {
    MESSAGE_PAYLOAD()
};

// A request to open a page or dialog, see PageFunction::gotoFunction.
class MessagePage : public MessageOf<MSG_PAGE> {
    MESSAGE_FIELD(ePageType, PageType, ePageType(0));
    MESSAGE_PAYLOAD(PageType)
};

// A star was won or lost.
class MessageStarStatu : public MessageOf<MSG_STAR_STATU> {
public:
    int EndTag = 0;   // its new state: -1 undecided, 0 failed, 1 achieved
    int StarTag = 0;  // which star
    MESSAGE_PAYLOAD(EndTag, StarTag)
};

class MessageCheckPointStart : public MessageOf<MSG_CHECK_POINT_START> {
public:
    int Level = 0;
    MESSAGE_PAYLOAD(Level)
};

class MessageCheckPointEnd : public MessageOf<MSG_CHECK_POINT_END> {
public:
    int Level = 0;
    int Result = 0;      // 1 won, 0 lost
    std::string Reason;  // of a loss: "return" when the player left, else "Unknown"
    MESSAGE_PAYLOAD(Level, Result, Reason)
};

// The power for levels changed.
class MessagePowerChanged : public MessageOf<MSG_POWER_CHANGED> {
    MESSAGE_PAYLOAD()
};

// The energy for matches changed.
class MessageEnergyChange : public MessageOf<MSG_ENERGY_CHANGE> {
    MESSAGE_PAYLOAD()
};

class MessageGuideStepOver : public MessageOf<MSG_GUIDE_STEP_OVER> {
public:
    int Step = 0;
    MESSAGE_PAYLOAD(Step)
};

// A page or dialog was opened.
class MessageOpenUI : public MessageOf<MSG_OPEN_UI> {
public:
    int PageType = 0;
    MESSAGE_PAYLOAD(PageType)
};

// An order to change the kind of a building.
class MessageBuildChange : public MessageOf<MSG_BUILD_CHANGE> {
    MESSAGE_FIELD(int, Build, 0);
    MESSAGE_FIELD(int, Camp, 10);
    MESSAGE_FIELD(eBulidType, BuildType, eBulidType(0));
    MESSAGE_PAYLOAD(Build, BuildType, Camp)
};

// The change is done.
class MessageBuildChangeOk : public MessageOf<MSG_BUILD_CHANGE_OK> {
    MESSAGE_FIELD(int, Build, 0);
    MESSAGE_FIELD(eBulidType, ChangeType, eBulidType(0));
    MESSAGE_PAYLOAD(Build, ChangeType)
};

// Props: more time for the level, a building filled up, all soldiers frozen, a strike at a point of the map.
class MessageAddTime : public MessageOf<MSG_ADD_TIME> {
public:
    float Seconds = 0;
    MESSAGE_PAYLOAD(Seconds)
};

class MessageFullPeopel : public MessageOf<MSG_FULL_PEOPEL> {
    MESSAGE_FIELD(int, BuildId, 0);
    MESSAGE_FIELD(int, Camp, 10);
    MESSAGE_PAYLOAD(BuildId, Camp)
};

class MessageFreeze : public MessageOf<MSG_FREEZE> {
public:
    float Seconds = 0;  // nobody fills it in: the prop's own time counts
    MESSAGE_PAYLOAD(Seconds)
};

class MessageCooking : public MessageOf<MSG_COOKING> {
public:
    float PosX = 0, PosY = 0;
    MESSAGE_PAYLOAD(PosX, PosY)
};

// The player has more or fewer of a prop; 0: perhaps of all.
class MessagePropUserData : public MessageOf<MSG_PROP_USER_DATA> {
    MESSAGE_FIELD(int, PropID, 0);
    MESSAGE_PAYLOAD(PropID)
};
