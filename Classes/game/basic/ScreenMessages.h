#pragma once

#include "engine/stage/Node.h"
#include "game/basic/GameMessage.h"

// Notices of screens, channel, network, tutorial, shop and friends, and some that only show things in battle.

// The channel's login has finished.
class MessageChannelLogin : public MessageOf<MSG_CHANNEL_LOGIN> {
public:
    int Result = 0;  // 1 success
    std::string Uid;
    std::string Token;
    int ChannelId = 0;
    std::string Extra;
    MESSAGE_PAYLOAD(Result, Token, ChannelId, Extra)
};

class MessageChannelLogout : public MessageOf<MSG_CHANNEL_LOGOUT> {
public:
    int Result = 0;
    std::string Info;
    MESSAGE_PAYLOAD(Result, Info)
};

// A signal to the tutorial. Its nodes never travel as text: who needs them builds the message itself.
class MessageGuideData : public MessageOf<MSG_GUIDE_DATA> {
    MESSAGE_FIELD(engine::Node*, GuideParentNode, nullptr);
    MESSAGE_FIELD(int, GateID, 0);
    MESSAGE_FIELD(int, GuideLocation, 0);
    MESSAGE_FIELD(int, State, 0);  // 0 a trigger, 1 the running step is done
    MESSAGE_FIELD(int, LevelID, 1);
    MESSAGE_FIELD(engine::Node*, SceneNode, nullptr);
    MESSAGE_PAYLOAD(GateID, GuideLocation, State, LevelID)
};

// A step of the tutorial asks for something: FunctionID 1 of the battle page, 2 of the battle layer.
class MessageGuideTips : public MessageOf<MSG_GUIDE_TIPS> {
    MESSAGE_FIELD(int, GuideID, 0);
    MESSAGE_FIELD(int, FunctionID, 0);
    MESSAGE_PAYLOAD(GuideID, FunctionID)
};

class MessageGuidePause : public MessageOf<MSG_GUIDE_PAUSE> {
    MESSAGE_FIELD(int, GuideID, 0);
    MESSAGE_FIELD(bool, StopGame, false);
    MESSAGE_PAYLOAD(GuideID, StopGame)
};

class MessageJungle : public MessageOf<MSG_JUNGLE> {
    MESSAGE_FIELD(int, SrcID, 0);
    MESSAGE_FIELD(int, DestID, 0);
    MESSAGE_FIELD(int, SrcCamp, 0);
    MESSAGE_FIELD(int, DestCamp, 0);
    MESSAGE_FIELD(int, FormationID, 0);
    MESSAGE_FIELD(int, JungleBuildID, 0);
    MESSAGE_FIELD(int, JungleLocationID, 0);
    MESSAGE_FIELD(int, State, 0);
    MESSAGE_PAYLOAD(SrcID, DestID, SrcCamp, DestCamp, FormationID, JungleBuildID, JungleLocationID, State)
};

class MessageMorale : public MessageOf<MSG_MORALE> {
    MESSAGE_FIELD(int, CampType, 0);
    MESSAGE_FIELD(float, MoraleValue, 0);
    MESSAGE_FIELD(int, ComputeType, 0);
    MESSAGE_PAYLOAD(CampType, MoraleValue, ComputeType)
};

// A camp gains or loses a buff.
class MessageBuff : public MessageOf<MSG_BUFF> {
    MESSAGE_FIELD(int, ID, 0);
    MESSAGE_FIELD(int, CampType, 0);
    MESSAGE_FIELD(int, BuffSrc, 0);  // a creeps building, 0 for morale, -1 when one of morale ends
    MESSAGE_PAYLOAD(ID, CampType, BuffSrc)
};

class MessageReducePeople : public MessageOf<MSG_REDUCE_PEOPLE> {
public:
    int BuildId = 0;
    int Count = 0;  // soldiers to add
    int Extra = 0;
    MESSAGE_PAYLOAD(BuildId, Extra, Count)
};

// The player's gold changed.
class MessageMoneyChange : public MessageOf<MSG_MONEY_CHANGE> {
    MESSAGE_FIELD(int, RecordData, 0);       // 1: analytics records it; 0: only the displays redraw
    MESSAGE_FIELD(int, ChangeOperation, 0);  // 1 changed by ChangeCnt, 2 set to CurrentCnt
    MESSAGE_FIELD(int, VCType, 0);           // 0 gold
    MESSAGE_FIELD(int, ChangeCnt, 0);
    MESSAGE_FIELD(int, CurrentCnt, 0);
    MESSAGE_FIELD(std::string, Reason, "");  // the place in the code, one word
    MESSAGE_PAYLOAD(RecordData, ChangeOperation, VCType, ChangeCnt, CurrentCnt, Reason)
};

// The score of a resource level changed.
class MsgResModeScore : public MessageOf<MSG_RES_MODE_SCORE> {
    MESSAGE_PAYLOAD()
};

// A window over the hub was closed.
class MessageClosePage : public MessageOf<MSG_CLOSE_PAGE> {
    MESSAGE_PAYLOAD()
};

// The search for a match is over.
class MessagePvpClose : public MessageOf<MSG_PVP_CLOSE> {
    MESSAGE_PAYLOAD()
};

// The match dialog hides.
class MessagePvpDilogClose : public MessageOf<MSG_PVP_DILOG_CLOSE> {
    MESSAGE_PAYLOAD()
};

class MessageOpenStage : public MessageOf<MSG_OPEN_STAGE> {
public:
    int Kind = 0;  // 2: the hub redraws its counts
    MESSAGE_PAYLOAD(Kind)
};

class MessageEnableOption : public MessageOf<MSG_ENABLE_OPTION> {
public:
    int Enable = 0;
    MESSAGE_PAYLOAD(Enable)
};

class MessageChangeName : public MessageOf<MSG_CHANGE_NAME> {
public:
    int Result = 0;  // 0 success, 1 the player's data are new, else the server's error code
    MESSAGE_PAYLOAD(Result)
};

class MessageChangePlayerIcon : public MessageOf<MSG_CHANGE_PLAYER_ICON> {
    MESSAGE_FIELD(int, IconId, 0);
    MESSAGE_PAYLOAD(IconId)
};

// The connection's quality was measured.
class MessageSignalChange : public MessageOf<MSG_SIGNAL_CHANGE> {
    MESSAGE_FIELD(int, LevelChanged, 0);
    MESSAGE_PAYLOAD(LevelChanged)
};

class MessageBuffShow : public MessageOf<MSG_BUFF_SHOW> {
    MESSAGE_FIELD(int, ID, 0);
    MESSAGE_FIELD(int, CampType, 0);
    MESSAGE_FIELD(float, CDTime, 0);
    MESSAGE_FIELD(int, BuffSrc, 0);
    MESSAGE_PAYLOAD(CampType, ID, CDTime, BuffSrc)
};

class MessageMoraleShow : public MessageOf<MSG_MORALE_SHOW> {
    MESSAGE_FIELD(int, CampType, 0);
    MESSAGE_FIELD(float, MoraleValue, 0);
    MESSAGE_FIELD(int, SrcID, 0);  // from 1 on: fly a particle from there
    MESSAGE_PAYLOAD(CampType, MoraleValue, SrcID)
};

// The player watches on after a lost match.
class MessageMenuBtn : public MessageOf<MSG_MENU_BTN> {
    MESSAGE_PAYLOAD()
};

class MessageRowDepart : public MessageOf<MSG_ROW_DEPART> {
    MESSAGE_FIELD(int, FormationId, 0);
    MESSAGE_FIELD(int, AttackCamp, 0);
    MESSAGE_FIELD(int, DefendCamp, 0);
    MESSAGE_FIELD(int, ScrBuild, 0);
    MESSAGE_FIELD(int, DstBuild, 0);
    MESSAGE_FIELD(int, Count, 0);
    MESSAGE_PAYLOAD(FormationId, AttackCamp, DefendCamp, ScrBuild, DstBuild, Count)
};

class MessageFormationOver : public MessageOf<MSG_FORMATION_OVER> {
    MESSAGE_FIELD(int, FormationId, 0);
    MESSAGE_FIELD(int, AttackCamp, 0);
    MESSAGE_FIELD(int, DefendCamp, 0);
    MESSAGE_FIELD(int, ScrBuild, 0);
    MESSAGE_FIELD(int, DstBuild, 0);
    MESSAGE_FIELD(int, IsArrived, 0);  // 0: every row reached the target, 1: the last ones fell on the way
    MESSAGE_PAYLOAD(FormationId, AttackCamp, DefendCamp, ScrBuild, DstBuild, IsArrived)
};

// The level map moves to a level.
class MessageAchieveGoto : public MessageOf<MSG_ACHIEVE_GOTO> {
    MESSAGE_FIELD(int, GotoLevel, 0);
    MESSAGE_PAYLOAD(GotoLevel)
};

// A red mark on a button of the hub.
class MessageAchieveTip : public MessageOf<MSG_ACHIEVE_TIP> {
    MESSAGE_FIELD(int, BtnType, 0);
    MESSAGE_FIELD(bool, IsShow, false);
    MESSAGE_PAYLOAD(BtnType, IsShow)
};

// A payment with real money succeeded.
class MessageShopPayComplent : public MessageOf<MSG_SHOP_PAY_COMPLENT> {
    MESSAGE_FIELD(int, ProductId, 0);
    MESSAGE_FIELD(std::string, OrderId, "");
    MESSAGE_PAYLOAD(ProductId, OrderId)
};

class MessageShopBuyItem : public MessageOf<MSG_SHOP_BUY_ITEM> {
    MESSAGE_FIELD(int, ItemType, 0);  // the shop's page: 1 gold, 2 props
    MESSAGE_PAYLOAD(ItemType)
};

// Gold was bought. Who waits for it to finish a purchase subscribes for this one time.
class MessageAfterBuyDiamond : public MessageOf<MSG_AFTER_BUY_DIAMOND> {
    MESSAGE_PAYLOAD()
};

// A floating tip in the battle.
class MessageBattleTips : public MessageOf<MSG_BATTLE_TIPS> {
    MESSAGE_FIELD(int, BattleTipMsg, 0);  // which one
    MESSAGE_FIELD(float, PositionX, 0);
    MESSAGE_FIELD(float, PositionY, 0);
    MESSAGE_PAYLOAD(BattleTipMsg, PositionX, PositionY)
};

// Progress of a daily mission.
class MessageDayMission : public MessageOf<MSG_DAY_MISSION> {
    MESSAGE_FIELD(int, MissionId, 0);
    MESSAGE_PAYLOAD(MissionId)
};

// A button of the hub shows or hides.
class MessageBtnControl : public MessageOf<MSG_BTN_CONTROL> {
    MESSAGE_FIELD(int, BtnType, 0);
    MESSAGE_FIELD(bool, IsShow, false);
    MESSAGE_PAYLOAD(BtnType, IsShow)
};

// The answer to a gift code.
class MessageActivationTip : public MessageOf<MSG_ACTIVATION_TIP> {
    MESSAGE_FIELD(int, StatusId, 0);
    MESSAGE_PAYLOAD(StatusId)
};

class MessageChatMsg : public MessageOf<MSG_CHAT_MSG> {
    MESSAGE_FIELD(int, ChatType, 0);  // 1 world, 2 match
    MESSAGE_PAYLOAD(ChatType)
};

// A list of friends changed.
class MessageFriend : public MessageOf<MSG_FRIEND> {
    MESSAGE_FIELD(int, ListId, 0);
    MESSAGE_PAYLOAD(ListId)
};

class MessageBufferTips : public MessageOf<MSG_BUFFER_TIPS> {
    MESSAGE_FIELD(int, BufferTipMsg, 0);
    MESSAGE_FIELD(float, PositionX, 0);
    MESSAGE_FIELD(float, PositionY, 0);
    MESSAGE_PAYLOAD(BufferTipMsg, PositionX, PositionY)
};

// The battle's start animation has ended.
class MessageGameStart : public MessageOf<MSG_GAME_START> {
    MESSAGE_PAYLOAD()
};

// An item was bought, received or used; for analytics.
class MessageItemOperation : public MessageOf<MSG_ITEM_OPERATION> {
    MESSAGE_FIELD(int, OperationType, 0);  // 0 bought, 1 received, 2 used
    MESSAGE_FIELD(int, ItemId, 0);
    MESSAGE_FIELD(int, ItemType, 0);
    MESSAGE_FIELD(int, ItemCnt, 0);
    MESSAGE_FIELD(int, VCType, 0);  // 0 gold
    MESSAGE_FIELD(int, VCCnt, 0);   // the price
    MESSAGE_FIELD(std::string, Param, "");
    MESSAGE_PAYLOAD(OperationType, ItemId, ItemType, ItemCnt, VCType, VCCnt, Param)
};

// The last one of a prop was used.
class MessagePropUseAll : public MessageOf<MSG_PROP_USE_ALL> {
    MESSAGE_FIELD(int, PropId, 0);
    MESSAGE_PAYLOAD(PropId)
};

// A match began or ended; for analytics.
class MessagePVPInfo : public MessageOf<MSG_PVP_INFO> {
    MESSAGE_FIELD(int, PVPType, 0);
    MESSAGE_FIELD(int, PVPMode, 0);    // 1 random match, 2 room
    MESSAGE_FIELD(int, Operation, 0);  // 1 begin, 2 end
    MESSAGE_PAYLOAD(PVPType, PVPMode, Operation)
};

// The battle page's tips stop and go on.
class LittleTipsMessage : public MessageOf<MSG_LITTLE_TIPS> {
    MESSAGE_FIELD(bool, IsPause, false);
    MESSAGE_PAYLOAD(IsPause)
};

class GetSaveDataMessage : public MessageOf<MSG_GET_SAVE_DATA> {
    MESSAGE_FIELD(int, Result, 0);
    MESSAGE_PAYLOAD(Result)
};

// What became of a request that login or sync wait for.
class RqstResultMessage : public MessageOf<MSG_RQST_RESULT> {
    MESSAGE_FIELD(int, ID, 0);      // its command
    MESSAGE_FIELD(int, Result, 0);  // 0 answered, 1 timed out
    MESSAGE_PAYLOAD(ID, Result)
};
