/*
 * Lists the playable modes as cards for display and finds the name of a mode from different kinds
 * of id. The cards are the only source of ordinary names; a queue leads to its card through the
 * battle it starts, and its ruleset may then alter the name. The lookup map is filled once at
 * load, so modes must be in MODE_CARDS by then.
 */
import { modeIdFromMatchInfo } from '#shared/lobby/match-modes';
import { getGameMode } from '#shared/matchmaking/game-modes';
import type { TextPair } from '#shared/text/text-pair';

/**
 * All texts are ready to show, in both languages. playersLabel counts players per side, so '10v10'
 * goes with a text about 20 heroes.
 */
export interface ModeCard {
  /** Id of the mode in the simulation. */
  readonly id: string;
  readonly nameZh: string;
  readonly nameEn: string;
  readonly tagZh: string;
  readonly tagEn: string;
  readonly playersLabel: string;
  readonly descZh: string;
  readonly descEn: string;
  readonly accent: string;
  readonly category: 'classic' | 'fun' | 'practice';
}

/** What decides a duel. */
export const DUEL_RULE: TextPair = ['一血 / 一塔 / 百刀', 'First blood, turret or 100 CS'];

/**
 * Ids must be unique, because the map below keeps only the last card of an id. Figures in the
 * texts, such as 1.25x growth or 50,000 gold, are plain words and have to be updated by hand when
 * the rules of a mode change.
 */
export const MODE_CARDS: readonly ModeCard[] = [
  {
    id: 'classic_5v5',
    nameZh: '天庭峡谷 5v5',
    nameEn: 'Celestial Rift 5v5',
    tagZh: '经典三路',
    tagEn: 'Classic 3-Lane',
    playersLabel: '5v5',
    descZh: '完整三路野区、视野迷雾、元素灵龙与玄冥魔尊争夺的标准竞技体验。',
    descEn: 'Full 3-lane rift with jungle, fog-of-war, dragons, and epic boss contests.',
    accent: '#38bdf8',
    category: 'classic',
  },
  {
    id: 'classic_3v3',
    nameZh: '穹沙双路 3v3',
    nameEn: 'Fast Skirmish 3v3',
    tagZh: '快节奏',
    tagEn: 'Fast Pace',
    playersLabel: '3v3',
    descZh: '1.25 倍金币经验成长，高频团战与速推节奏。',
    descEn: '1.25x gold/XP growth for rapid teamfights and decisive pushes.',
    accent: '#60a5fa',
    category: 'classic',
  },
  {
    id: 'classic_1v1',
    nameZh: '论道单挑 1v1',
    nameEn: 'Mid Duel 1v1',
    tagZh: '一血/一塔/百刀',
    tagEn: 'FB / T1 / 100CS',
    playersLabel: '1v1',
    descZh: '中路纯操作对决：先拿一血、先推一塔或先达 100 补刀直接定胜负！',
    descEn: 'Pure skill duel: First Blood, First Tower, or 100 CS wins immediately!',
    accent: '#f59e0b',
    category: 'classic',
  },
  {
    id: 'classic_10v10',
    nameZh: '十方仙战 10v10',
    nameEn: 'Grand Clash 10v10',
    tagZh: '二十人混战',
    tagEn: '20-Hero Chaos',
    playersLabel: '10v10',
    descZh: '20 位九州豪侠同图激战，1.4 倍经济加速与缩短复活时间！',
    descEn: '20 heroes battle simultaneously with 1.4x economy and faster respawns.',
    accent: '#c084fc',
    category: 'classic',
  },
  {
    id: 'aram',
    nameZh: '九霄天堑 · 大乱斗',
    nameEn: 'Skybridge ARAM',
    tagZh: '单路团战',
    tagEn: 'All Mid',
    playersLabel: '5v5',
    descZh: '3 级 1400 金开局，单路持续火拼，不可回城，死亡才能回泉购装！',
    descEn: 'Start Lv3 with 1400g on one bridge. No recall—shop only upon death.',
    accent: '#22d3ee',
    category: 'fun',
  },
  {
    id: 'urf',
    nameZh: '无限灵力 · 极速火力',
    nameEn: 'Infinite Spirit URF',
    tagZh: '零蓝耗 80%冷缩',
    tagEn: '0 Cost 80% CDR',
    playersLabel: '5v5',
    descZh: '技能零消耗、极限冷却缩减与 1.5 倍成长，体验极致连招狂欢！',
    descEn: 'Zero skill cost, ultra cooldown reduction, and 1.5x gold/XP acceleration.',
    accent: '#f97316',
    category: 'fun',
  },
  {
    id: 'clone',
    nameZh: '分身化影 · 克隆大作战',
    nameEn: 'Clone Mirage 5v5',
    tagZh: '同英雄五排',
    tagEn: '5x Same Hero',
    playersLabel: '5v5',
    descZh: '己方五人化身同一本命英雄，十套连招重叠引爆全场！',
    descEn: 'All five teammates play the same hero for wild overlapping combos.',
    accent: '#ec4899',
    category: 'fun',
  },
  {
    id: 'doom',
    nameZh: '天劫降世 · 末日人机',
    nameEn: 'Tribulation Doom Bots',
    tagZh: '高难挑战',
    tagEn: 'Boss AI',
    playersLabel: '5v5',
    descZh: '对抗获得属性强化的末日妖王 AI，考验极限协作！',
    descEn: 'Face empowered Doom AI bosses.',
    accent: '#ef4444',
    category: 'fun',
  },
  {
    id: 'royale',
    nameZh: '洪荒缩圈 · 仙道争锋',
    nameEn: 'Primordial Royale',
    tagZh: '六阶段毒圈',
    tagEn: '6-Phase Zone',
    playersLabel: '5v5',
    descZh: '六阶段灵气毒圈不断收拢，绝境求生角逐最终胜者！',
    descEn: 'Six shrinking storm phases force decisive survival clashes.',
    accent: '#34d399',
    category: 'fun',
  },
  {
    id: 'training',
    nameZh: '演武道场 · 训练营',
    nameEn: 'Dojo Training',
    tagZh: '50000金自由演练',
    tagEn: '50k Gold Sandbox',
    playersLabel: '1v1',
    descZh: '初始 50000 金币，支持一键满级、刷新冷却与走 A 连招测试。',
    descEn: '50,000 starting gold with instant level-up, CD reset, and combo testing.',
    accent: '#e3b659',
    category: 'practice',
  },
];

export type ModeNames = TextPair;

const CARDS_BY_ID = new Map(MODE_CARDS.map((card) => [card.id, card]));

/** Returns the name of a mode. The id may be that of a battle, a queue or a stored match. */
export function modeNames(id: string): ModeNames {
  // Undefined when the id is no queue, for example because it already names a battle; the lines
  // below then rely on the card alone.
  const queue = getGameMode(id);
  const battleId = queue && modeIdFromMatchInfo(queue.mapMode, queue.ruleset);
  // The id itself is tried first, so 'aram' finds its card directly. Only an id without a card of
  // its own goes by way of the queue's battle.
  const card = CARDS_BY_ID.get(id) ?? CARDS_BY_ID.get(battleId ?? '');
  // Ranked comes before the check for a card, so a ranked queue gets its name even if no card
  // matches. With a mapMode of '5v5' the English name is 'Ranked 5v5'.
  if (queue?.ruleset === 'ranked') return [`问道排位 ${queue.mapMode}`, `Ranked ${queue.mapMode}`];
  // An unknown id is shown as it is in both languages, so an old stored match still has a name.
  if (!card) return [id, id];
  const { nameZh, nameEn } = card;
  // Bot queues keep the name of the card and add a suffix: for classic_1v1 the English name
  // becomes 'Mid Duel 1v1 · AI'.
  return queue?.ruleset === 'bot' ? [`${nameZh} · 人机`, `${nameEn} · AI`] : [nameZh, nameEn];
}
