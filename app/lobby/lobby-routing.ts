import { costsOfLeaving } from '#adventure/world-scene/way-out';
import { raiseBadges, useAccount } from '#app/account/account-model';
import { refreshAccountData, refreshFriends } from '#app/account/account-refresh';
import { apiClient } from '#app/account/api-client';
import { orNothing } from '#app/account/api-error';
import { endLoginIfTakenOver } from '#app/account/login-takeover';
import { noteMatchEnd, useLeftMatch } from '#app/battle/launch/left-match';
import { stopLocalReadyCheck } from '#app/battle/launch/local-ready-check';
import { startLobbyMatch } from '#app/battle/launch/player-launches';
import { rankNote } from '#app/battle/results/rank-news';
import { payNote } from '#app/battle/results/result-rewards';
import { useInscriptions } from '#app/collection/inscriptions/inscription-model';
import { catchUpOnChat } from '#app/lobby/chat/chat-history';
import { soloGame } from '#app/lobby/device-presence';
import { loadMissedChanges } from '#app/lobby/missed-changes';
import { chatLineText } from '#app/lobby/party/lobby-labels';
import {
  noteDodger,
  noteRoomGoer,
  noteSearch,
  tellPartyChange,
  tellRoomChange,
  withFarewell,
} from '#app/lobby/party/party-news';
import { returnToSeat } from '#app/lobby/party-actions';
import { sendUnsentWorld } from '#app/lobby/unsent-world';
import { lobbyClient } from '#app/online/link/lobby-client';
import { endTeamVoice } from '#app/online/voice/team-voice';
import {
  addChatLine,
  dropInvites,
  dropReservation,
  isWith,
  noteChannelSeen,
  useLobby,
} from '#app/shell/lobby-model';
import { useSelections } from '#app/shell/selections-model';
import {
  ADVENTURES,
  type AppScreen,
  closePanel,
  MATCH_SCREENS,
  openPanel,
  showFailure,
  showScreen,
  useShell,
} from '#app/shell/shell-model';
import type { LobbyCallbacks } from '#shared/lobby/lobby-callbacks';
import { PLACE_KEPT_MS } from '#shared/lobby/lobby-messages';
import type { CustomRoomView, LobbyChatLine } from '#shared/lobby/lobby-records';
import type { TextPair } from '#shared/text/text-pair';
import { translate } from '#shared/text/translate';
import { say } from '#ui/language/i18n';
import { showToast } from '#ui/layers/toast-store';

const NOTICES: ReadonlyMap<string, TextPair> = new Map([
  ['party_kicked', ['你已被请离组队房间', 'You were removed from the party']],
  [
    'party_remind_ready',
    ['队长提醒你点击「准备就绪」，即将开启仙阵匹配！', 'Your leader asks you to get ready!'],
  ],
  ['party_leader_changed', ['房间队长已移交', 'The party has a new leader']],
  ['room_started', ['房主已开局，这一局没有等你', 'The host started the match without you']],
  [
    'battle_unavailable',
    ['战斗服节点暂忙，已为你重新排队', 'The battle servers are busy. You are back in the queue.'],
  ],
]);

/** What others have done, by the names that the server tells. */
const NEWS_OF_OTHERS: ReadonlyMap<string, (params: Record<string, unknown>) => TextPair> = new Map([
  ['friend_accepted', ({ name }) => [`已与 ${name} 互为道友`, `Now friends with ${name}`]],
  ['player_liked', ({ name }) => [`${name} 为你点赞`, `${name} liked how you played`]],
  [
    'world_left',
    ({ name, regionZh, regionEn, channelId }) =>
      regionZh
        ? [`${name} 去了${regionZh} · ${channelId}线`, `${name} went to ${regionEn} · Ch ${channelId}`]
        : [`${name} 离开了九州世界`, `${name} has left the Nine Realms`],
  ],
]);

const READY_ENDINGS: ReadonlyMap<string | undefined, TextPair> = new Map([
  [
    'requeued',
    [
      '有道友未确认，已为你保留优先顺位重新排队',
      "Someone didn't accept. You are back in the queue, with priority.",
    ],
  ],
  ['declined', ['已取消本次匹配确认', 'Ready check cancelled']],
]);

const VERDICT_PREFIXES: ReadonlyMap<string, TextPair> = new Map([
  ['reporter', ['【天衡司反馈】', '[Your report] ']],
  ['victim', ['【天衡司补偿】', '[Compensation] ']],
  ['appellant', ['【天衡司平反】', '[Appeal granted] ']],
]);

const IN_PLAY: readonly AppScreen[] = [...MATCH_SCREENS, ...ADVENTURES];

/** Recognises refusals that the tribunal can explain, in both languages. */
const TRIBUNAL_WORDS = /排位|信誉|禁赛|天衡|ranked|credit|banned|tribunal/i;
/** After a welcome, the server sends the state of party, queue and draft at once. */
const STATE_TOLD_MS = 2000;
const STAKE_CHECK_MS = 1000;
const WHISPER_MS = 3000;

/** Lines that an adventure has not told yet. The first may be on the screen. */
const whispers: LobbyChatLine[] = [];
/** After a lost line, until the server has told whether the player is still in his party. */
let isReturning = false;
/** Whether another device has taken over since. There, the player may have left his party himself. */
let isTakenOver = false;
/** Whether the player was searching for a match when the line was lost, until he is told of the search again. */
let wasSearching = false;

/** Callbacks for all messages of the lobby server. */
export const LOBBY_ROUTING: Required<LobbyCallbacks> = {
  onWelcome({ roleId, serverTime, now = serverTime }) {
    const { line, welcomedAt } = useLobby.getState();
    void sendUnsentWorld();
    // What changes while there is no connection is not reported, so it is loaded.
    if (line === 'connected') void refreshFriends(useAccount.getState().regionId);
    else {
      isReturning = !isTakenOver;
      isTakenOver = false;
      loadMissedChanges();
      // Whoever has just come reads older lines when he opens the chat.
      if (welcomedAt > 0) void catchUpOnChat(welcomedAt);
    }
    const deviceTime = Date.now();
    useLobby.setState(({ unreadChat }) => ({
      roleId,
      line: 'connected',
      // The server sends again what is unread. The rest may have been read on another device.
      unreadChat: { ...unreadChat, private: 0 },
      unreadWhisperers: [],
      clockOffsetMs: serverTime - deviceTime,
      dateOffsetMs: now - deviceTime,
      welcomedAt: now,
      presences: new Map(),
    }));
    useAccount.setState({ online: true });
    unlessDraftIsTold(STATE_TOLD_MS, () => {
      LOBBY_ROUTING.onDraftEnd('aborted');
      // After a long absence, a bot may have played the whole match in the player's place.
      tell([
        '选人已结束；若已开局，结果见个人战绩',
        'The draft is over. Any match that followed is in your match history.',
      ]);
    });
    if (wasSearching) setTimeout(tellMissedSearch, STATE_TOLD_MS);
    // Before anything else that waits for the connection, such as the founding of the next party.
    const { leftParty, leftRoomId } = useLobby.getState();
    if (leftParty) lobbyClient.rawSend({ t: 'party.leave', partyId: leftParty.partyId });
    if (leftRoomId) lobbyClient.leaveCustomRoom();
  },
  onRtt(ms) {
    useLobby.setState({ rttMs: ms });
    useAccount.setState({ pingMs: ms });
  },
  onReconnecting(attempt) {
    useLobby.setState({ line: 'reconnecting' });
    if (attempt === 1)
      tell(['大厅实时连接波动，灵枢护脉正在自动重连…', 'The lobby connection dropped. Reconnecting…']);
  },
  onDisconnected() {
    const { queue, readyCheck, customRoom, lostRoom } = useLobby.getState();
    wasSearching ||= Boolean(queue ?? readyCheck);
    useLobby.setState({
      lostRoom: isTakenOver ? null : (customRoom ?? lostRoom),
      line: 'closed',
      customRoom: null,
      queue: null,
      readyCheck: null,
      rttMs: null,
    });
    useAccount.setState({ pingMs: null });
    unlessDraftIsTold(PLACE_KEPT_MS, () => {
      useLobby.setState({ onlineDraft: null, draftChat: [] });
      leaveScreen('online_draft');
      tell([
        '与服务器实时连接已断开，当前选人已中断，请重新匹配',
        'The connection was lost and the draft with it. Queue again.',
      ]);
    });
  },
  onError: tellRefusal,
  onKicked(reason) {
    if (endLoginIfTakenOver(reason)) return;
    if (reason !== 'replaced') {
      showToast(reason);
      return;
    }
    isTakenOver = true;
    endTeamVoice();
    // Search, draft and party go on there. Whoever reconnects here is sent them again.
    useLobby.setState({
      queue: null,
      readyCheck: null,
      onlineDraft: null,
      draftChat: [],
      leftParty: null,
      leftRoomId: null,
    });
    leaveScreen('online_draft');
    tell(['当前角色已在其他标签页或设备连接', 'This role is now connected from another tab or device']);
  },
  onNotice(code, params) {
    if (code === 'party_closed') {
      const isClosed = (party: { partyId: string } | null) => party?.partyId === params?.partyId;
      // Whoever waits for the player's next match can be invited to it instead.
      useLobby.setState(({ invites, reservations }) => ({
        invites: invites.filter((invite) => !isClosed(invite)),
        reservations: reservations.map((asked) => (isClosed(asked) ? { ...asked, partyId: '' } : asked)),
      }));
      return;
    }
    if (code === 'party_left_for_room') noteRoomGoer(params?.roleId);
    // A match or an adventure would be lost with its screen.
    if (code === 'party_kicked' && !IN_PLAY.includes(useShell.getState().screen)) showScreen('title');
    const news = NOTICES.get(code);
    tell(news && code === 'party_leader_changed' ? withFarewell(news) : news);
    tell(NEWS_OF_OTHERS.get(code)?.(params ?? {}));
  },

  onParty(party) {
    const { party: before, leftParty, roleId, chosenLanes } = useLobby.getState();
    const isLeftOut = isReturning && !party && before !== null;
    const me = party?.members.find((member) => member.roleId === roleId);
    // His lanes follow the answer to his joining, which may have been lost with the line.
    if (isReturning && me?.lanes.length === 0)
      lobbyClient.setPartyLanes(useSelections.getState().laneWishes).catch(() => {});
    isReturning = false;
    if (me && chosenLanes) me.lanes = chosenLanes;
    // The server has not read yet that the player left.
    if (leftParty && leftParty.partyId === party?.partyId) return;
    useLobby.setState({ party, leftParty: null, ...(!party && { queue: null, partyChat: [] }) });
    if (party) dropAnswered(party.partyId);
    else {
      noteChannelSeen('party');
      leaveScreen('party');
    }
    tellPartyChange(before, party);
    if (isLeftOut)
      tell([
        '断线期间，你已失去队伍中的位置',
        'You lost your place in the party while you were disconnected',
      ]);
  },
  onPartyInvited(invite) {
    const { partyId, fromName, expiresAt } = invite;
    dropInvites(partyId);
    useLobby.setState(({ invites }) => ({ invites: [...invites, invite] }));
    const lapse = () =>
      useLobby.setState(({ invites }) => ({ invites: invites.filter((other) => other !== invite) }));
    setTimeout(lapse, expiresAt - Date.now() - useLobby.getState().clockOffsetMs);
    tell([`${fromName} 邀请你加入开黑仙阵！`, `${fromName} invites you to play!`]);
  },
  onPartyReserved(reservation) {
    // The server may repeat it after a lost connection.
    if (isWith(useLobby.getState(), reservation)) return;
    dropReservation(reservation);
    useLobby.setState(({ reservations }) => ({ reservations: [...reservations, reservation] }));
    const { fromName } = reservation;
    tell([`${fromName} 预约了你下一局一起开黑！`, `${fromName} wants to play your next match with you!`]);
  },
  onCustomRoom(customRoom) {
    const { customRoom: before, lostRoom, party, roleId, leftRoomId, chosenLanes } = useLobby.getState();
    // The server has not read yet that the player left.
    if (customRoom && customRoom.roomId === leftRoomId) return;
    if (customRoom && chosenLanes) customRoom.lanes = chosenLanes;
    useLobby.setState({ customRoom, leftRoomId: null, lostRoom: null });
    if (customRoom) dropAnswered(customRoom.roomId);
    tellRoomChange(before, customRoom);
    const [wasHost, isHost] = [before, customRoom].map((room) => room?.hostId === roleId);
    if (before && customRoom && wasHost !== isHost)
      tell(
        isHost
          ? ['原房主已离开，现在由你开局', 'The host has left. You start the match now.']
          : ['原房主已回来，下一局由其开局', 'The host is back, and starts the next match.'],
      );
    // Whoever has a party by now has gone on at another device.
    if (lostRoom && !customRoom && !party) void takeSeatAgain(lostRoom);
  },
  onQueue(queue) {
    noteSearch(queue);
    if (queue) wasSearching = false;
    useLobby.setState({ queue });
  },
  onReady(readyCheck, reason) {
    // A match with people comes before one against bots that the player wanted to pass the time with.
    if (readyCheck) {
      stopLocalReadyCheck();
      wasSearching = false;
    }
    useLobby.setState(readyCheck ? { readyCheck, queue: null } : { readyCheck });
    if (!readyCheck) tell(READY_ENDINGS.get(reason));
  },
  onDraft(draft, modeId, seatsMeta) {
    const isNew = !useLobby.getState().onlineDraft;
    // Whoever browsed the store while waiting must not miss the first turns behind it.
    if (isNew) closePanel();
    useLobby.setState({ queue: null, readyCheck: null, onlineDraft: { draft, modeId, seatsMeta } });
    showScreen('online_draft');
    // The workshop has closed without its question. Only the player knows which pages are finished, so none is saved.
    if (isNew && useInscriptions.getState().lastSaved)
      tell([
        '铭文页有未保存的修改，本局使用已保存的铭文页',
        'Your rune pages have unsaved changes. This match uses the saved ones.',
      ]);
  },
  onDraftEnd(reason, dodger, requeued = true) {
    useLobby.setState({ onlineDraft: null, draftChat: [] });
    if (reason !== 'aborted') return;
    noteDodger(dodger);
    showScreen(useLobby.getState().party ? 'party' : 'title');
    if (!dodger) tell(['选人已中止', 'The draft was called off']);
    else if (requeued)
      tell([`${dodger} 退出选人，已自动返回队列`, `${dodger} left the draft. You are back in the queue.`]);
    else tell([`队友 ${dodger} 退出选人，匹配已取消`, `${dodger} of your party left the draft`]);
  },
  onMatchStart(match) {
    // Whoever was ready in his room when he was cut off may have begun a trial. He is offered the match after it.
    if (useLobby.getState().customRoom && soloGame()) return;
    stopLocalReadyCheck();
    void startLobbyMatch(match);
  },
  onMatchEnd(matchId, summary) {
    if (summary) useLobby.setState({ lastMatch: { matchId, summary } });
    if (useLeftMatch.getState().match?.matchId === matchId) void tellOutcome(matchId);
    noteMatchEnd(matchId);
    void refreshAccountData();
  },

  onChat(line) {
    if (addChatLine(line)) tellWhisper(line);
  },
  onPresence(roleId, status) {
    useLobby.setState(({ presences }) => ({ presences: new Map(presences).set(roleId, status) }));
    useAccount.setState(({ friends }) => ({
      friends: friends.map((friend) => (friend.roleId === roleId ? { ...friend, status } : friend)),
    }));
  },
  onFriendRequest(_, fromName) {
    raiseBadges('friendRequests', 'social');
    tell([`${fromName} 发来道友结交帖！`, `${fromName} sent you a friend request!`]);
  },
  onRelationRequest({ fromName }) {
    raiseBadges('friendRequests', 'social');
    tell([`${fromName} 邀请与你缔结亲密仙缘！`, `${fromName} asks to form a bond with you!`]);
  },
  onFriendChanged: noteSocialChange,
  onRelationChanged: noteSocialChange,
  onMailNew({ title }) {
    raiseBadges('unreadMail', 'social');
    tell([`收到新仙邮：${title}`, `New mail: ${title}`]);
  },
  onSectChanged: () => raiseBadges('sectChanges'),
  onTribunalVerdict({ role, summary, punishment }) {
    raiseBadges('tribunalVerdicts');
    const prefix = say(...(VERDICT_PREFIXES.get(role) ?? ['【天衡司裁决】', '[Verdict] ']));
    const sanction = punishment && translate(punishment);
    showToast(prefix + translate(summary) + (sanction ? say(`（${sanction}）`, ` (${sanction})`) : ''));
  },
};

/** Whoever plays with the player by now, invited or by the code of the party or room, no longer waits for him. */
function dropAnswered(partyId: string): void {
  dropInvites(partyId);
  useLobby.setState((lobby) => ({
    reservations: lobby.reservations.filter((reservation) => !isWith(lobby, reservation)),
  }));
}

/** Also opens the tribunal if the player's own conduct may be the reason. */
export function tellRefusal(text: string): void {
  if (TRIBUNAL_WORDS.test(text)) openPanel('tribunal');
  showFailure(text);
}

async function takeSeatAgain(lostRoom: CustomRoomView): Promise<void> {
  try {
    await returnToSeat(lostRoom);
  } catch {
    // If the line is lost once more, he tries again when he is back.
    if (!lobbyClient.isReady) useLobby.setState({ lostRoom });
    else
      tell(['断线期间，你已失去房间中的位置', 'You lost your place in the room while you were disconnected']);
  }
}

/** Ends a draft that was open when the connection was lost, unless the server sends it again. */
function unlessDraftIsTold(withinMs: number, end: () => void): void {
  const { onlineDraft } = useLobby.getState();
  if (onlineDraft) setTimeout(() => useLobby.getState().onlineDraft === onlineDraft && end(), withinMs);
}

/** Otherwise, whoever was cut off when his match was found would wait for another one. */
function tellMissedSearch(): void {
  const { line, party, onlineDraft, matchStart } = useLobby.getState();
  if (line !== 'connected' || !wasSearching) return;
  wasSearching = false;
  // Whoever has lost his party as well has read that already.
  if (party && !(onlineDraft ?? matchStart))
    tell(['断线期间，匹配已结束', 'Your search ended while you were disconnected']);
}

/** Whoever has left a match isn't shown its results. */
async function tellOutcome(matchId: string): Promise<void> {
  const match = (await orNothing(apiClient.matchDetail(matchId)))?.match;
  if (IN_PLAY.includes(useShell.getState().screen)) return;
  const me = match?.players.find(({ isMe }) => isMe);
  // A match that was called off has no outcome.
  if (!me) {
    tell(['你的对局已结束', 'Your match is over']);
    return;
  }
  const outcome =
    me.team === match?.winner
      ? say('你的对局以胜利结束', 'Your match ended in victory')
      : say('你的对局以失败结束', 'Your match ended in defeat');
  showToast([outcome, rankNote(me, match!.players), payNote(me)].filter(Boolean).join(' · '));
}

/** Trials and the open world don't show private lines, so friends' lines are told there. */
function tellWhisper(line: LobbyChatLine): void {
  const isFriend = useAccount.getState().friends.some(({ roleId }) => roleId === line.fromRoleId);
  if (line.channel !== 'private' || !isFriend || !ADVENTURES.includes(useShell.getState().screen)) return;
  if (whispers.push(line) === 1) tellNextWhisper();
}

/** One after the other, and only once nothing is at stake. */
function tellNextWhisper(): void {
  const [line] = whispers;
  if (!line) return;
  // The lobby shows them itself.
  if (!ADVENTURES.includes(useShell.getState().screen)) whispers.length = 0;
  else if (costsOfLeaving()) setTimeout(tellNextWhisper, STAKE_CHECK_MS);
  else {
    // Translated where it is shown, but for what the friend has typed.
    showToast(`【密语】${line.fromName}：${chatLineText(line)}`, { ms: WHISPER_MS });
    setTimeout(() => {
      whispers.shift();
      tellNextWhisper();
    }, WHISPER_MS);
  }
}

function tell(texts: TextPair | undefined): void {
  if (texts) showToast(say(...texts));
}

function leaveScreen(screen: AppScreen): void {
  if (useShell.getState().screen === screen) showScreen('title');
}

function noteSocialChange(): void {
  raiseBadges('social');
  void refreshAccountData();
}
