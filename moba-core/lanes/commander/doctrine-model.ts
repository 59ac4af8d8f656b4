import { distSq } from '#core/kernel/geometry';
import type { LaneId, PlayTeam, Vec2 } from '#core/model/basics';
import type {
  DoctrineBaseType,
  DoctrineMinionType,
  DoctrineSpecialType,
  DoctrineStat,
  DoctrineTeamState,
  DoctrineTierInfo,
  DoctrineUnitModifiers,
  DoctrineUnitUpgrade,
  LaneComposition,
  LaneDoctrineConfig,
} from '#core/model/doctrine';
import type { Unit } from '#core/model/unit';

/*
 * How a team's support commander can upgrade its lane minions: types, stats, tiers, limits, and the
 * resulting modifiers. The records are defined in `model/doctrine`; `MinionDoctrine` owns and changes them.
 */

export const DOCTRINE_LIMITS = {
  /** Number of regular minions in a lane's wave, and the limits for each type. */
  waveSize: 6,
  leastPerType: 1,
  mostPerType: 4,
  maxTier: 5,
  maxStatRank: 5,
  statRankCost: 35,
  /** Share of the essence refunded when the ranks of a type are reset. */
  resetRefund: 0.8,
  startEssence: 150,
  trainingEssence: 400,
  maxEssence: 600,
  /** Income that starts with the first wave. */
  passiveEssence: 10,
  passiveIntervalSec: 10,
  infuseGoldCost: 150,
  infuseEssence: 60,
  infuseCooldownSec: 45,
  /** For each lane, after its composition was changed. */
  laneSchemeCooldownSec: 300,
  baseZoneRadius: 2400,
} as const;

export interface MinionTypeInfo {
  /** 1: the regular types of a wave. 2: the special units, one for each lane. */
  row: 1 | 2;
  blueNameZh: string;
  redNameZh: string;
  nameEn: string;
  roleTagZh: string;
  roleTagEn: string;
  shortTagZh: string;
  turretNoteZh: string;
  turretDamageMult: number;
  summaryZh: string;
  summaryEn: string;
  /** Its spell does not hit structures. */
  spellOnlyLiving?: boolean;
}

export const MINION_TYPES: Readonly<Record<DoctrineMinionType, Readonly<MinionTypeInfo>>> = {
  melee: {
    row: 1,
    blueNameZh: '玄铁盾仙',
    redNameZh: '玄铁盾妖',
    nameEn: 'Ironshield Guardian',
    roleTagZh: '近战/承伤',
    roleTagEn: 'Melee / Tank',
    shortTagZh: '盾',
    turretNoteZh: '弱推塔 · 强承伤',
    turretDamageMult: 0.72,
    summaryZh: '高血高防前排肉盾，攻击较低，对防御塔伤害略低（0.72×）',
    summaryEn: 'High HP & Defense frontline tank; low attack and 0.72x turret damage',
  },
  ranged: {
    row: 1,
    blueNameZh: '飞剑灵童',
    redNameZh: '飞刃影妖',
    nameEn: 'Flying-Sword Marksman',
    roleTagZh: '远程/破塔',
    roleTagEn: 'Ranged / Siege AD',
    shortTagZh: '剑',
    turretNoteZh: '强推塔 · 脆身板',
    turretDamageMult: 1.3,
    summaryZh: '低血低防脆皮，物理攻击高，对防御塔伤害极高（1.30×）',
    summaryEn: 'Low HP & Defense; high physical damage and 1.30x turret siege damage',
  },
  mage: {
    row: 1,
    blueNameZh: '落灯符仙',
    redNameZh: '狐火咒妖',
    nameEn: 'Lantern Spellcaster',
    roleTagZh: '远程/法术',
    roleTagEn: 'Ranged / Magic',
    shortTagZh: '法',
    turretNoteZh: '清线伤人 · 术法不伤塔',
    turretDamageMult: 0.55,
    summaryZh: '低血低防低普攻；术法仅对小兵与英雄造成高额法伤，术法不伤防御塔',
    summaryEn:
      'Fragile & low basic AA (0.55x vs turrets); high magic spell hits minions & heroes only (0 spell dmg to turrets)',
    spellOnlyLiving: true,
  },
  healer: {
    row: 2,
    blueNameZh: '甘露药医',
    redNameZh: '灵泉丹妖',
    nameEn: 'Dewdrop Healer',
    roleTagZh: '治疗/辅助',
    roleTagEn: 'Heal / Support',
    shortTagZh: '医',
    turretNoteZh: '续航抬血 · 低输出',
    turretDamageMult: 0.6,
    summaryZh: '每2.4秒少量治疗附近残血小兵（微幅治疗英雄），自身攻击与拆塔较弱',
    summaryEn: 'Periodically heals nearby wounded minions (minor hero heal); weak combat & turret damage',
  },
  cannon: {
    row: 2,
    blueNameZh: '太岳仙辇',
    redNameZh: '赤焰冲车',
    nameEn: 'Taiyue Siege Chariot',
    roleTagZh: '炮车/攻坚',
    roleTagEn: 'Cannon / Siege',
    shortTagZh: '炮',
    turretNoteZh: '拆塔核心',
    turretDamageMult: 1.5,
    summaryZh: '攻城仙辇，对防御塔与水晶造成1.50×巨额伤害（大龙2.0×）',
    summaryEn: 'Siege engine dealing 1.50x structure damage (2.0x w/ Baron)',
  },
  warlord: {
    row: 2,
    blueNameZh: '破天战神',
    redNameZh: '擎天魔将',
    nameEn: 'Skybreaker Warlord',
    roleTagZh: '战将/攻守兼备',
    roleTagEn: 'Warlord / Aura',
    shortTagZh: '战',
    turretNoteZh: '攻守兼备 · 战意光环',
    turretDamageMult: 1.15,
    summaryZh: '高血高双抗高近战输出，附带破天战意光环（友军小兵+12%攻/+12双抗），均衡推线抢权',
    summaryEn:
      'Balanced frontline bruiser with allied minion morale aura (+12% AD, +12 Armor/MR); 1.15x vs turrets',
  },
};

/** Sent over the network as their position in this list, starting at 1; 0 means none. */
export const DOCTRINE_UPGRADE_STATS: readonly DoctrineStat[] = [
  'attack',
  'health',
  'defense',
  'regen',
  'attackSpeed',
  'moveSpeed',
];

const TIERS: readonly Readonly<DoctrineTierInfo>[] = [
  tierRow('凡兵', { essenceCost: 0, maxStatPoints: 6 }),
  tierRow('灵兵', {
    essenceCost: 80,
    maxStatPoints: 12,
    hpPctBonus: 0.06,
    adPctBonus: 0.05,
    armorBonus: 3,
    mrBonus: 2,
    bonusKillGold: 1,
  }),
  tierRow('玄兵', {
    essenceCost: 140,
    maxStatPoints: 18,
    hpPctBonus: 0.13,
    adPctBonus: 0.1,
    armorBonus: 6,
    mrBonus: 5,
    bonusKillGold: 2,
  }),
  tierRow('神兵', {
    essenceCost: 220,
    maxStatPoints: 24,
    hpPctBonus: 0.21,
    adPctBonus: 0.16,
    armorBonus: 10,
    mrBonus: 8,
    bonusKillGold: 4,
  }),
  tierRow('天兵', {
    essenceCost: 320,
    maxStatPoints: 30,
    hpPctBonus: 0.3,
    adPctBonus: 0.23,
    armorBonus: 15,
    mrBonus: 12,
    bonusKillGold: 6,
  }),
];

function tierRow(
  titleZh: string,
  row: Pick<DoctrineTierInfo, 'essenceCost' | 'maxStatPoints'> & Partial<DoctrineTierInfo>,
): DoctrineTierInfo {
  return { titleZh, hpPctBonus: 0, adPctBonus: 0, armorBonus: 0, mrBonus: 0, bonusKillGold: 0, ...row };
}

/** Tiers outside 1 to 5 count as the nearest one. */
export function getDoctrineTierInfo(tier: number): Readonly<DoctrineTierInfo> {
  return TIERS[Math.min(DOCTRINE_LIMITS.maxTier, Math.max(1, tier)) - 1] ?? TIERS[0]!;
}

// ---------------------------------------------------------------- upgrades

/** Bonus of each rank. */
const PER_RANK = { hpPct: 0.09, adPct: 0.08, armor: 10, mr: 8, hpRegen5: 20, as: 0.1, msPct: 0.06 };

/** The total modifiers of an upgraded minion; empty at tier 1 without ranks. */
export function computeDoctrineUnitModifiers({ tier, stats }: DoctrineUnitUpgrade): DoctrineUnitModifiers {
  const info = getDoctrineTierInfo(tier);
  const totalPoints = totalStatPoints(stats);
  return {
    modifiers: {
      hpPct: info.hpPctBonus + stats.health * PER_RANK.hpPct,
      adPct: info.adPctBonus + stats.attack * PER_RANK.adPct,
      armor: info.armorBonus + stats.defense * PER_RANK.armor,
      mr: info.mrBonus + stats.defense * PER_RANK.mr,
      hpRegen5: stats.regen * PER_RANK.hpRegen5,
      as: stats.attackSpeed * PER_RANK.as,
      msPct: stats.moveSpeed * PER_RANK.msPct,
    },
    bonusGoldReward: info.bonusKillGold,
    visualScale: doctrineVisualScale(tier, totalPoints),
    totalPoints,
    dominantStat: dominantStatNumber(stats),
    tier,
    attackRank: stats.attack,
    regenRank: stats.regen,
  };
}

/** Model scale of an upgraded minion, at most 1.25 so that lanes stay readable. */
export function doctrineVisualScale(tier: number, totalPoints: number): number {
  return 1 + 0.04 * (tier - 1) + 0.003 * totalPoints;
}

/** The stat with the most ranks; the first one in a tie. */
function dominantStatNumber(stats: DoctrineUnitUpgrade['stats']): number {
  let leader = 0;
  let highest = 0;
  for (const [index, stat] of DOCTRINE_UPGRADE_STATS.entries()) {
    if (stats[stat] <= highest) continue;
    highest = stats[stat];
    leader = index + 1;
  }
  return leader;
}

export function totalStatPoints(stats: DoctrineUnitUpgrade['stats']): number {
  let total = 0;
  for (const stat of DOCTRINE_UPGRADE_STATS) total += stats[stat];
  return total;
}

/** The essence that comes back when all ranks of a type are reset. */
export function statRefund(stats: DoctrineUnitUpgrade['stats']): number {
  return Math.floor(totalStatPoints(stats) * DOCTRINE_LIMITS.statRankCost * DOCTRINE_LIMITS.resetRefund);
}

// ---------------------------------------------------------------- checks of player input

export function isDoctrineMinionType(id: unknown): id is DoctrineMinionType {
  return typeof id === 'string' && Object.hasOwn(MINION_TYPES, id);
}

export function isDoctrineSpecialType(id: unknown): id is DoctrineSpecialType {
  return isDoctrineMinionType(id) && MINION_TYPES[id].row === 2;
}

export function isDoctrineStat(id: unknown): id is DoctrineStat {
  return (DOCTRINE_UPGRADE_STATS as readonly unknown[]).includes(id);
}

export const DOCTRINE_BASE_TYPES: readonly DoctrineBaseType[] = ['melee', 'ranged', 'mage'];

export type CompositionCheck = { ok: true } | { ok: false; reason: string };

/** The composition comes from a player's device and may be malformed. */
export function validateLaneComposition(composition: unknown): CompositionCheck {
  if (typeof composition !== 'object' || composition === null || Array.isArray(composition)) {
    return { ok: false, reason: 'invalid_composition' };
  }
  let total = 0;
  for (const type of DOCTRINE_BASE_TYPES) {
    const count: unknown = (composition as Partial<LaneComposition>)[type];
    if (typeof count !== 'number' || !Number.isInteger(count) || count < DOCTRINE_LIMITS.leastPerType) {
      return { ok: false, reason: 'min_1_per_row1_type' };
    }
    if (count > DOCTRINE_LIMITS.mostPerType) return { ok: false, reason: 'invalid_count' };
    total += count;
  }
  return total === DOCTRINE_LIMITS.waveSize ? { ok: true } : { ok: false, reason: 'total_must_be_6' };
}

/** Whether the hero is close enough to its base to command. The HUD uses the same check. */
export function isInDoctrineBaseZone(
  hero: Unit,
  fountainPos: Readonly<Record<PlayTeam, Vec2>>,
  isTrainingMode: boolean,
): boolean {
  if (isTrainingMode || !hero.alive) return true;
  if (hero.team === 'neutral') return false;
  const { x, y } = fountainPos[hero.team];
  return distSq(hero.x, hero.y, x, y) <= DOCTRINE_LIMITS.baseZoneRadius * DOCTRINE_LIMITS.baseZoneRadius;
}

// ---------------------------------------------------------------- records

export function createDoctrineTeamState(team: PlayTeam): DoctrineTeamState {
  return {
    team,
    revision: 1,
    supportHeroId: null,
    supportPlayerId: null,
    supportName: '',
    orderedByHeroId: null,
    isCommanderHome: false,
    spiritEssence: DOCTRINE_LIMITS.startEssence,
    crystalsCollected: 0,
    trainingSeeded: false,
    passiveAccSec: 0,
    goldInfuseReadyAt: 0,
    laneSaveReadyAt: { top: 0, mid: 0, bot: 0 },
    fallbackToDefault: false,
    activeLanes: forEachLane(createDefaultLaneConfig),
    pendingLanes: forEachLane(createDefaultLaneConfig),
    units: {
      melee: createUnitUpgrade(),
      ranged: createUnitUpgrade(),
      mage: createUnitUpgrade(),
      healer: createUnitUpgrade(),
      cannon: createUnitUpgrade(),
      warlord: createUnitUpgrade(),
    },
    lastSummary: '',
    lastUpdatedAt: 0,
    lastActorName: '',
    lastBotDecisionAt: -99,
  };
}

/** The balanced composition that a lane uses until the commander changes it. */
export function createDefaultLaneConfig(): LaneDoctrineConfig {
  return { composition: { melee: 2, ranged: 2, mage: 2 }, specialUnit: 'cannon' };
}

export function createUnitUpgrade(): DoctrineUnitUpgrade {
  return { tier: 1, stats: createStatRanks() };
}

export function createStatRanks(): DoctrineUnitUpgrade['stats'] {
  return { attack: 0, health: 0, defense: 0, regen: 0, attackSpeed: 0, moveSpeed: 0 };
}

/** Copies only the known fields; the record may contain others. */
export function copyLaneConfig({ composition, specialUnit }: LaneDoctrineConfig): LaneDoctrineConfig {
  const { melee, ranged, mage } = composition;
  return { composition: { melee, ranged, mage }, specialUnit };
}

export function copyUnitUpgrades(units: DoctrineTeamState['units']): DoctrineTeamState['units'] {
  const copy = ({ tier, stats }: DoctrineUnitUpgrade) => ({ tier, stats: { ...stats } });
  return {
    melee: copy(units.melee),
    ranged: copy(units.ranged),
    mage: copy(units.mage),
    healer: copy(units.healer),
    cannon: copy(units.cannon),
    warlord: copy(units.warlord),
  };
}

export function forEachLane<T>(make: (lane: LaneId) => T): Record<LaneId, T> {
  return { top: make('top'), mid: make('mid'), bot: make('bot') };
}
