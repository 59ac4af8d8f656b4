import type { SeatRole } from '#core/model/systems';

/** The five lanes in the order in which screens show them. */
export const LANE_ROLE_IDS: readonly SeatRole[] = ['top', 'jungle', 'mid', 'bot', 'support'];

/** Used to validate lanes received from players or servers. */
export const KNOWN_LANE_IDS: ReadonlySet<string> = new Set(LANE_ROLE_IDS);

interface LaneInfo {
  zh: string;
  en: string;
  roleTipZh: string;
  iconUrl: string;
  color: string;
}

export const LANE_INFO: Readonly<Record<SeatRole, LaneInfo>> = {
  top: {
    zh: '对抗路',
    en: 'Clash Lane',
    roleTipZh: '上路单挑抗压 · 控线支援先知河道',
    iconUrl: '/assets/icons/objectives/lane_top.webp',
    color: '#f5b84c',
  },
  jungle: {
    zh: '打野',
    en: 'Jungle',
    roleTipZh: '高效清野节奏 · 控双龙抓边路',
    iconUrl: '/assets/icons/objectives/lane_jungle.webp',
    color: '#4ade80',
  },
  mid: {
    zh: '中路',
    en: 'Mid Lane',
    roleTipZh: '抢中线掌河道 · 联动上下两路支援',
    iconUrl: '/assets/icons/objectives/lane_mid.webp',
    color: '#5df2f5',
  },
  bot: {
    zh: '发育路',
    en: 'Farm Lane',
    roleTipZh: '稳健发育推塔 · 后期团队核心输出',
    iconUrl: '/assets/icons/objectives/lane_bot.webp',
    color: '#fb7185',
  },
  support: {
    zh: '游走',
    en: 'Roam',
    roleTipZh: '开视野护发育 · 联动打野先手开团',
    iconUrl: '/assets/icons/objectives/lane_sup.webp',
    color: '#c084fc',
  },
};

/** The lane shown on a player's card; mid if unknown. */
export function laneBadge(lane = ''): LaneInfo {
  return LANE_INFO[KNOWN_LANE_IDS.has(lane) ? (lane as SeatRole) : 'mid'];
}

/** Prepared messages for the team before a match. */
export const LANE_QUICK_CHAT_LINES: readonly string[] = [
  '大家稳住发育，能赢！',
  '一级保护野区视野',
  '我想换分路，可以吗？',
  '放心交给我，冲鸭！',
];
