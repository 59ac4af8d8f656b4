export interface ServerRegion {
  id: string;
  name: string;
  tag: string;
  /** Latency, count and status only stand in until the live figures are known. */
  pingMs: number;
  onlinePlayers: number;
  maxCapacity: number;
  status: string;
  clusterNodes: number;
}

const ROWS = [
  ['kunlun_1', '昆仑仙境 · 电信一区', '云巅大区', 14, 20000, 16],
  ['tianting_2', '穹沙天庭 · 电信二区', '天枢大区', 18, 20000, 12],
  ['qingqiu_3', '青丘灵域 · 网通一区', '全网互通', 22, 15000, 10],
  ['shituo_4', '狮驼魔渊 · 双线大区', '排位专线', 19, 15000, 12],
  ['youming_5', '昆仑玉阙 · 极速新服', '新服福利', 12, 15000, 8],
] as const;

/** The last one is where a new player starts. */
export const SERVER_REGIONS: readonly ServerRegion[] = ROWS.map(
  ([id, name, tag, pingMs, maxCapacity, clusterNodes]) => ({
    id,
    name,
    tag,
    pingMs,
    onlinePlayers: 0,
    maxCapacity,
    status: '流畅',
    clusterNodes,
  }),
);
