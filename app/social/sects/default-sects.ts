/*
 * Holds fixed sects in the record form of the account API, so that they can be shown where real
 * ones would be. Each lists only a few of its members: the first counts 42 but names 3, so
 * memberCount must not be derived from the length of members.
 */
import type { WorldSectRecord } from '#shared/account-api/sects';

/**
 * Names and numbers come in pairs to keep each member on one line: ['穹沙剑尊', '宗主'] and [30, 4200]
 * become name, role, level 30 and contribution 4200. The ids run on across the sects, so none
 * occurs twice.
 */
const member = (
  playerId: string,
  [name, role]: [string, string],
  [level, contribution]: [number, number],
) => ({ playerId, name, role, level, contribution });

/** Sample sects for players who are not signed in. */
export const DEFAULT_SECTS: readonly WorldSectRecord[] = [
  {
    sectId: 'sect_qiongsha',
    nameZh: '穹沙剑宗',
    nameEn: 'Celestial Sword Sect',
    mottoZh: '剑指苍穹，五排必胜！每周活跃满额领史诗皮肤宝箱。',
    mottoEn: 'Swords to the sky — weekly active chests for all members.',
    color: '#38bdf8',
    crestId: 1,
    level: 6,
    contribution: 18450,
    nextLevelReq: 25000,
    memberCount: 42,
    members: [
      member('npc_1', ['穹沙剑尊', '宗主'], [30, 4200]),
      member('npc_2', ['青玄道长', '副宗主'], [28, 3180]),
      member('npc_3', ['赤焰神君', '长老'], [26, 2540]),
    ],
  },
  {
    sectId: 'sect_kunlun',
    nameZh: '昆仑玉虚宫',
    nameEn: 'Kunlun Jade Palace',
    mottoZh: '问道昆仑，广纳贤才！每晚 20:00 宗门巅峰赛准时发车。',
    mottoEn: 'Nightly 20:00 ranked squads & tournament scrims.',
    color: '#f5b731',
    crestId: 2,
    level: 5,
    contribution: 14200,
    nextLevelReq: 20000,
    memberCount: 38,
    members: [
      member('npc_4', ['太乙真人', '宗主'], [30, 3900]),
      member('npc_5', ['云裳仙子', '副宗主'], [27, 2950]),
    ],
  },
  {
    sectId: 'sect_penglai',
    nameZh: '蓬莱仙岛盟',
    nameEn: 'Penglai Immortal League',
    mottoZh: '休闲娱乐大乱斗/克隆/无限火力开黑聚集地，气氛融洽！',
    mottoEn: 'Chill ARAM, URF, and 5v5 squads — zero toxicity.',
    color: '#34d399',
    crestId: 3,
    level: 4,
    contribution: 9860,
    nextLevelReq: 15000,
    memberCount: 31,
    members: [
      member('npc_6', ['碧海仙翁', '宗主'], [29, 2800]),
      member('npc_7', ['白芷丹师', '长老'], [24, 2100]),
    ],
  },
];
