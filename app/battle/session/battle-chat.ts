import { useAccount } from '#app/account/account-model';
import { type BattleChatLine, isCutOff, useBattle } from '#app/battle/battle-model';
import { unitName } from '#app/battle/hud/hud-texts';
import type { BattleSession } from '#app/battle/session/battle-session';
import { useSettings } from '#app/settings/settings-model';
import { findQuickChatPlace, type QuickChatMessage } from '#shared/chat/quick-chat';
import { readyLineText } from '#shared/chat/ready-lines';
import { translate } from '#shared/text/translate';
import { say } from '#ui/language/i18n';

/** Number of older lines that are kept. */
const KEPT_LINES = 22;

/** Adds a message of a player or bot, unless the player has disabled the chat or muted the sender. */
export function addBattleChat(
  lines: readonly Omit<BattleChatLine, 'id' | 'timeSec'>[],
  timeSec: number,
): void {
  const { launch, chatLines, mutedPlayers } = useBattle.getState();
  const mutedSenders = new Set(mutedPlayers.values());
  // Spectators open and close their chat themselves.
  const isWanted = launch?.spectate || useSettings.getState().settings.inMatchTextChat;
  const heard = lines.filter(
    ({ sender, channel }) => channel === 'system' || (isWanted && !mutedSenders.has(sender)),
  );
  if (heard.length === 0) return;
  const nextId = (chatLines.at(-1)?.id ?? 0) + 1;
  const added = heard.map((line, index) => ({ ...line, id: nextId + index, timeSec }));
  useBattle.setState({ chatLines: [...chatLines.slice(-KEPT_LINES), ...added] });
}

/** Ready-made messages are translated; typed ones are not. May contain the codes of stickers. */
export function chatLineText({ text, channel }: Pick<BattleChatLine, 'text' | 'channel'>): string {
  return channel === 'system' ? translate(text) : readyLineText(text);
}

/** Messages to all players are marked, because they may come from an enemy. */
export function chatSender({ sender, channel }: Pick<BattleChatLine, 'sender' | 'channel'>): string {
  if (channel === 'system') return translate(sender);
  return (channel === 'all' ? say('[全部] ', '[All] ') : '') + unitName(sender);
}

/**
 * Sends a message of the player. In a match with bots, one of them may answer messages to the team. Returns false
 * while the line is lost, when nobody would hear it.
 */
export function sendPlayerChat(session: BattleSession, channel: 'team' | 'all', text: string): boolean {
  const { client, companions } = session;
  const battle = useBattle.getState();
  const { hud } = battle;
  if (isCutOff(battle)) return false;
  client.sendChat(channel, text);
  const reply = channel === 'team' && hud && companions.teammateChat?.reactToPlayerChat(text, hud);
  if (reply) addBattleChat([reply], client.session.getMatchTimeSec());
  return true;
}

/** The same for a prepared message to the team, with its ping, which the bots obey and answer. */
export function sendQuickChat(session: BattleSession, message: QuickChatMessage): boolean {
  const { client } = session;
  const { text, pingType } = message;
  if (pingType === undefined) return sendPlayerChat(session, 'team', text);
  if (isCutOff(useBattle.getState())) return false;
  client.sendChat('team', text);
  const hero = client.getLocalHeroRenderState();
  const place = hero ? findQuickChatPlace(client.placeNameMap, message, hero) : undefined;
  client.mobileHud.callbacks.onQuickPing?.(pingType, place?.x, place?.y);
  return true;
}

/**
 * Sends a message of a spectator: online to the other viewers, otherwise to the simulated ones and the
 * casters.
 */
export function sendBroadcastChat(session: BattleSession, text: string): void {
  const { client, launch } = session;
  const { viewerChat, commentary } = session.companions;
  client.audio.unlock();
  if (launch.kind === 'online') {
    client.sendChat('all', text);
    return;
  }
  const name = useAccount.getState().profile.summonerName || say('观战道友', 'Viewer');
  viewerChat?.addViewerMessage(name, text, client.session.getMatchTimeSec());
  if (viewerChat) useBattle.setState({ viewerMessages: viewerChat.getMessages() });
  commentary?.respondToViewerChat(text);
}
