/*
 * Supplies four fixed sect definitions and builds the starting state of a player's sect from one
 * of them. createSeedSect copies only the id and both names from the chosen definition; mottos and
 * colour stay in the catalog and can be found again through sectId. The definitions are readonly,
 * whereas each call builds a new mutable sect with its own member list, so changes to one sect do
 * not reach the catalog or another sect.
 */
import type { RegionId } from '#adventure/world/catalog/region-records';

export interface WorldSectDefinition {
  readonly id: string;
  readonly nameZh: string;
  readonly nameEn: string;
  readonly mottoZh: string;
  readonly mottoEn: string;
  readonly color: string;
}

export interface SectMember {
  name: string;
  roleZh: string;
  roleEn: string;
  level: number;
}

/** The player's own sect. */
export interface WorldSect {
  sectId: string;
  nameZh: string;
  nameEn: string;
  level: number;
  /** Spirit stones contributed towards the next level. */
  contribution: number;
  nextLevelReq: number;
  sanctuaryRegion: RegionId;
  sanctuaryX: number;
  sanctuaryZ: number;
  members: SectMember[];
}

export const SECT_RULES = { maxLevel: 10, requirementGrowth: 1.45, expBonusPerLevel: 0.04 } as const;

export const worldSects: readonly WorldSectDefinition[] = [
  {
    id: 'kunlun',
    nameZh: '昆仑剑宗',
    nameEn: 'Kunlun Sword Sect',
    mottoZh: '剑心通明，斩尽裂隙群魔',
    mottoEn: 'One sword to sever all rifts.',
    color: '#38bdf8',
  },
  {
    id: 'penglai',
    nameZh: '蓬莱仙阁',
    nameEn: 'Penglai Immortal Pavilion',
    mottoZh: '踏云御风，炼气长生',
    mottoEn: 'Ride the clouds across the nine skies.',
    color: '#c084fc',
  },
  {
    id: 'shushan',
    nameZh: '蜀山丹盟',
    nameEn: 'Shushan Alchemy Order',
    mottoZh: '九转成丹，玄铁铸器',
    mottoEn: 'Nine-fold elixirs and celestial blades.',
    color: '#fbbf24',
  },
  {
    id: 'huaguo',
    nameZh: '花果灵山',
    nameEn: 'Flower-Fruit Spirit Peak',
    mottoZh: '逍遥天地，齐天问道',
    mottoEn: 'Unbound beneath the heavens.',
    color: '#fb7185',
  },
];

/** Uses the first sect if the id is unknown. */
export function createSeedSect(sectId: string, playerName: string, playerLevel: number): WorldSect {
  // The fallback needs at least one entry in worldSects, and reordering the list changes it. With
  // the id 'x' the result has sectId 'kunlun', so callers must read the id from the result and not
  // reuse their argument.
  const { id, nameZh, nameEn } = worldSects.find((sect) => sect.id === sectId) ?? worldSects[0]!;
  return {
    sectId: id,
    nameZh,
    nameEn,
    level: 1,
    contribution: 0,
    nextLevelReq: 200,
    sanctuaryRegion: 'yujing',
    sanctuaryX: 0,
    sanctuaryZ: -14,
    members: [
      { name: playerName, roleZh: '真传弟子', roleEn: 'Core Disciple', level: playerLevel },
      { name: '云溪长老', roleZh: '宗门长老', roleEn: 'Sect Elder', level: 48 },
      { name: '青玄剑修', roleZh: '护法', roleEn: 'Guardian', level: 32 },
      { name: '白芷丹师', roleZh: '炼丹堂主', roleEn: 'Alchemy Master', level: 27 },
    ],
  };
}
