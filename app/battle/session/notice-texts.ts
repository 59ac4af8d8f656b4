/*
 * Turns the code of a battle notice, with an optional detail, into a sentence in the player's
 * language. The switch handles codes whose text depends on the detail, and all others are looked
 * up in a table by code alone. Each table entry holds the Chinese text first and the English
 * second, the order in which say takes them. The choice between them is made at each call, so the
 * tables can be built once at load.
 */
import type { TextPair } from '#shared/text/text-pair';
import { say } from '#ui/language/i18n';

const PLAIN_NOTICES: ReadonlyMap<string, TextPair> = new Map([
  ['reconnected', ['灵枢护脉：已重新连入战场并同步最新战局！', 'Reconnected to battle!']],
  ['ai_takeover_released', ['已接管英雄控制权', 'Hero control restored']],
  [
    'net_degraded',
    ['当前网络抖动较大，已自动开启弱网平滑缓冲', 'High network jitter detected — adaptive smoothing active'],
  ],
  [
    'chat_blocked',
    ['【天衡司】检测到重度违规言论，消息已拦截并触发本局禁言', 'Message blocked by Tianheng ChatGuard.'],
  ],
  [
    'chat_warning',
    ['【天衡司】发言包含不当词汇已打码，累犯将自动禁言', 'Inappropriate language masked by ChatGuard.'],
  ],
  ['chat_muted', ['【天衡司】您在本局已被禁言，无法发送消息', 'You are muted for this match.']],
  ['chat_too_fast', ['发言太快，这句没有发出', "You're typing too fast. That message wasn't sent."]],
  [
    'anticheat_kick',
    ['【天衡司】检测到严重异常外挂/篡改行为，已强制中断对局', 'Disconnected by Tianheng Anti-Cheat.'],
  ],
  ['replaced', ['该对局连接已被新设备接管', 'Battle connection taken over by another device.']],
]);

/**
 * The keys are typed as unknown so that an optional detail can be looked up without a check first.
 * An undefined detail finds no entry.
 */
const DOCTRINE_REFUSALS: ReadonlyMap<unknown, TextPair> = new Map([
  ['support_only', ['【仙兵调度】仅己方辅助位英雄拥有兵线编排权限', 'Support-only feature']],
  ['must_be_in_base', ['【仙兵调度】请返回己方基地玉台后再执行操作', 'Return to Base first']],
  ['insufficient_essence', ['【仙兵调度】当前灵力不足，无法升阶或加点', 'Not enough Spirit Power']],
  ['insufficient_gold', ['【仙兵调度】金币不足，无法注灵', 'Not enough Gold']],
  [
    'lane_scheme_cooldown',
    ['【仙兵调度】该路方案更改正在5分钟冷却中（升阶与加点不受影响）', 'Lane scheme on 5-min cooldown'],
  ],
  [
    'min_1_per_row1_type',
    ['【仙兵调度】第一排每种基础小兵至少保留 1 只', 'Each Row-1 minion needs at least 1'],
  ],
  ['total_must_be_6', ['【仙兵调度】第一排基础小兵总数必须正好为 6 只', 'Row-1 total must be exactly 6']],
  [
    'stat_points_exceed_tier_cap',
    [
      '【仙兵调度】该兵种加点已达当前等级上限，请先升阶该兵种',
      'Upgrade this minion tier to unlock more points',
    ],
  ],
  ['stat_rank_maxed', ['【仙兵调度】该项灵性属性已满级', 'Stat already maxed']],
  ['max_tier_reached', ['【仙兵调度】该兵种已达最高天兵阶位', 'Max tier reached']],
  ['no_changes', ['【仙兵调度】当前分路方案未发生变化', 'No scheme changes to save']],
  ['infuse_cooldown', ['【仙兵调度】金币注灵冷却中', 'Gold infusion on cooldown']],
]);

/** The message for the player. Most notices have none. */
export function noticeText(code: string, detail?: string): string | undefined {
  switch (code) {
    case 'player_disconnected':
      // Without a name there is no sentence to build, so a missing or empty detail is returned as
      // it is. Both are falsy, so a truthiness test covers them.
      return (
        detail &&
        say(
          `队友 ${detail} 网络中断，已启动 AI 临时托管保护`,
          `Ally ${detail} disconnected (AI takeover active)`,
        )
      );
    case 'player_reconnected':
      return detail && say(`队友 ${detail} 已重连归队！`, `Ally ${detail} reconnected!`);
    case 'minion_doctrine_rejected':
      // A refusal always gets a text: 'no_changes' finds its own pair, while an unlisted or
      // missing reason gets the general one.
      return say(
        ...(DOCTRINE_REFUSALS.get(detail) ?? ['【仙兵调度】操作未通过校验', 'Invalid minion doctrine']),
      );
    default: {
      // An unlisted code yields undefined, which means that there is nothing to show.
      const texts = PLAIN_NOTICES.get(code);
      return texts && say(...texts);
    }
  }
}
