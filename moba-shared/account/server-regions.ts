/**
 * Holds the fixed list of server regions, expanding compact table rows into full records once,
 * when the module loads. Every record starts with zero players online and the same status, because
 * the rows carry neither value.
 */
export interface ServerRegion {
  id: string;
  name: string;
  nameEn: string;
  tag: string;
  tagEn: string;
  /** Latency, player count and status are placeholders until live values are known. */
  pingMs: number;
  onlinePlayers: number;
  maxCapacity: number;
  status: string;
  clusterNodes: number;
}

/**
 * Columns are read by position, so their order must match the destructuring below. A row appended
 * at the end becomes the new starting region.
 */
const ROWS = [
  ['kunlun_1', '昆仑仙境 · 电信一区', 'Kunlun Heights', '云巅大区', 'Above the clouds', 14, 20000, 16],
  ['tianting_2', '穹沙天庭 · 电信二区', 'Celestial Court', '天枢大区', 'Under the pole star', 18, 20000, 12],
  ['qingqiu_3', '青丘灵域 · 网通一区', 'Qingqiu Wilds', '全网互通', 'All networks', 22, 15000, 10],
  ['shituo_4', '狮驼魔渊 · 双线大区', 'Lion Camel Abyss', '排位专线', 'Ranked line', 19, 15000, 12],
  ['youming_5', '昆仑玉阙 · 极速新服', 'Kunlun Jade Palace', '新服福利', 'New server gifts', 12, 15000, 8],
] as const;

/** New players start in the last one. */
export const SERVER_REGIONS: readonly ServerRegion[] = ROWS.map(
  ([id, name, nameEn, tag, tagEn, pingMs, maxCapacity, clusterNodes]) => ({
    id,
    name,
    nameEn,
    tag,
    tagEn,
    pingMs,
    onlinePlayers: 0,
    maxCapacity,
    status: '流畅',
    clusterNodes,
  }),
);
