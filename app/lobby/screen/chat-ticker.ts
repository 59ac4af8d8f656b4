/*
 * Works out the one line of text that the lobby shows for its chat. The newest chat line comes
 * first; without one, the connection decides, and then the number of players online. The layout
 * picks the Chinese prefixes and some of the wording, while the turn matters only for the samples
 * that phones show offline.
 */
import { chatLineText } from '#app/lobby/party/lobby-labels';
import type { ControlMode } from '#app/settings/client-settings';
import { MATCH_BONUS_CONFIG } from '#shared/economy/match-bonus';
import type { LobbyChatChannel } from '#shared/lobby/lobby-records';
import type { TextPair } from '#shared/text/text-pair';
import { plural } from '#ui/language/amounts';
import { say } from '#ui/language/i18n';
import type { LobbyProps } from './lobby-props';

/**
 * Only world is required, because it stands in for any channel that has no prefix of its own.
 */
type Prefixes = { world: string } & Partial<Record<LobbyChatChannel, string>>;

/**
 * The layouts differ in Chinese only. English has one set for both.
 */
const PREFIXES: Record<ControlMode, Prefixes> = {
  pc: {
    world: '【传音】',
    recruit: '【招募】',
    sect: '【宗门】',
    party: '【队伍】',
    private: '【密语】',
    system: '【天书】',
  },
  mobile: {
    world: '【综合】',
    recruit: '【招募】',
    sect: '【宗门】',
    party: '【队伍】',
    private: '【私聊】',
    system: '【传闻】',
  },
};
const ENGLISH_PREFIXES: Prefixes = {
  world: '[World] ',
  recruit: '[Recruit] ',
  sect: '[Sect] ',
  party: '[Party] ',
  private: '[Whisper] ',
  system: '[News] ',
};

/**
 * Read from the shared settings, so that the sample about the first win follows them when they
 * change.
 */
const { firstWinGold, firstWinJade, mvpJade } = MATCH_BONUS_CONFIG;

/** Sample lines that phones show in turn while the lobby is offline. */
const LOBBY_CHAT_SAMPLES: readonly TextPair[] = [
  [
    '【综合】仙尊·穹沙：5V5问道排位缺个稳健中单，一起开黑上分！',
    '[World] Skyrift: Ranked 5v5, need a solid mid!',
  ],
  ['【宗门】每日完成宗门签到与活跃任务可领取灵石、灵玉宝箱~', '[Sect] Daily tasks pay gold and diamonds.'],
  [
    `【系统】每日首胜可领 +${firstWinGold} 灵石、+${firstWinJade} 灵玉，MVP 额外奖励 +${mvpJade} 灵玉！`,
    `[News] First win: +${firstWinGold} gold, +${firstWinJade} diamonds. MVP: +${mvpJade} diamonds.`,
  ],
  [
    '【综合】玄冥道友：10V10神祈战场全英雄畅玩，一起来乱斗！',
    '[World] Nightshell: 10v10, all heroes free. Come and brawl!',
  ],
];
/**
 * Nothing in this module keeps time: chatTickerText is handed the turn, and whoever counts it can
 * use this pace.
 */
export const CHAT_SAMPLE_MS = 6500;

/**
 * Just the props that the text depends on, so a caller needs no complete lobby to ask for it.
 */
type Heard = Pick<LobbyProps, 'latestChatTickers' | 'serverOnline' | 'serverStats'>;

/** The newest chat line, or an invitation to open the chat if there is none. */
export function chatTickerText(heard: Heard, layout: ControlMode, turn = 0): string {
  const { latestChatTickers, serverOnline, serverStats } = heard;
  // The newest line is the last one. An empty list gives undefined, which leads on to the
  // invitations.
  const line = latestChatTickers.at(-1);
  const prefixes = say(PREFIXES[layout], ENGLISH_PREFIXES);
  // An empty name drops out together with its colon, leaving the prefix and the text.
  if (line)
    return [
      prefixes[line.channel] ?? prefixes.world,
      line.fromName && line.fromName + say('：', ': '),
      chatLineText(line),
    ].join('');
  const isPc = layout === 'pc';
  // The turn may keep growing, since the remainder wraps it: with four samples, turn 5 gives index
  // 1. It must be whole and not negative, or the lookup finds nothing to spread.
  if (!serverOnline)
    return isPc
      ? say('传音 · 联网后可与仙友交流', 'Connect to use chat')
      : say(...LOBBY_CHAT_SAMPLES[turn % LOBBY_CHAT_SAMPLES.length]!);
  // Real players count before all players, and missing stats count as 0. A real count of 0 is
  // kept, because ?? passes over only null and undefined, so the general invitation is shown even
  // if the total is higher.
  const players = serverStats?.realOnlinePlayers ?? serverStats?.onlinePlayers ?? 0;
  if (players <= 0)
    return say('【传音】点击打开全服 / 招募 / 宗门实时聊天', '[Chat] Open global / recruit / sect live chat');
  return say(
    `【传音】当前大区 ${players} 位真人在线 · 支持智能补位 · ${isPc ? '点击打开聊天' : '点击聊天'}`,
    `[Chat] ${plural(players, 'real player')} online · ${isPc ? 'Open global/recruit/sect chat' : 'Tap to chat'}`,
  );
}
