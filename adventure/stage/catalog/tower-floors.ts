/*
 * Generates tower floors from a floor number and a seed, and the daily stage from one of these
 * floors. The floor gives a scale, and the seed takes part in choosing affixes, whose multipliers
 * are applied on top of it when the waves are built. Every fifth floor has a boss, which changes
 * the texts, time limits, stones and second wave together. Nothing is stored, so each call builds
 * a new stage.
 */
import { STAGE_ARENA_RADIUS } from '#adventure/common/arena-geometry';
import { pickTowerAffixes, type StageAffix } from '#adventure/stage/catalog/affixes-and-blessings';
import {
  arenaThemeAt,
  ENEMY_KINDS,
  type StageDefinition,
  type StageEnemySpec,
  type StageWave,
} from '#adventure/stage/catalog/stage-records';
import {
  type TowerBossLook,
  type TowerLayerKind,
  towerBossRoster,
  towerLayerKinds,
} from '#adventure/stage/catalog/tower-layers';
import { pow } from '#core/kernel/deterministic-math';

export interface TowerFloor {
  /** The enemies' stats include the affixes. */
  stage: StageDefinition;
  affixes: StageAffix[];
}

/**
 * Higher floors can still be built, but the standard scale stays at the value reached here.
 */
export const TOP_TOWER_FLOOR = 500;
/** Up to here, the difficulty of the standard tower rises quickly, and above only slowly. */
export const LAST_STEEP_FLOOR = 15;
/** The daily stage is this floor, built with the day's seed. */
export const DAILY_STAGE_FLOOR = 5;

/**
 * Shared by layer kinds, arena themes and bosses, so that a group of floors has one theme and ends
 * with its boss.
 */
const FLOORS_PER_GROUP = 5;
const BOSS_COLOR = '#e879f9';

/**
 * Fractions are rounded down and floors below 1 count as 1. Floor 5 gives entry 4, and floor 6
 * starts again at entry 0.
 */
export function getTowerLayerKind(floor: number): TowerLayerKind {
  return towerLayerKinds[(Math.max(1, Math.floor(floor)) - 1) % FLOORS_PER_GROUP]!;
}

export function buildTowerFloorStage(floor: number, seed: number, enhanced = false): TowerFloor {
  const affixes = pickTowerAffixes(floor, seed);
  // The enhanced tower grows by 13 % per floor without a cap: floor 10 has about 3.0, compared
  // with 1.495 in the standard tower.
  const scale = enhanced ? pow(1.13, floor - 1) : standardScale(floor);
  // Decides the terms, the doubled stones and isBossStage. buildWaves looks up the boss by the
  // same floor, so the enemies match.
  const boss = bossOf(floor);
  const stage: StageDefinition = {
    id: `tower_f${floor}`,
    chapter: Math.ceil(floor / 10),
    index: floor,
    ...(boss ? bossFloorTerms(floor, boss) : commonFloorTerms(floor)),
    chapterTitleZh: '无尽镇妖塔',
    chapterTitleEn: 'Endless Demon Tower',
    arenaTheme: arenaThemeAt(Math.floor((Math.max(1, floor) - 1) / FLOORS_PER_GROUP)),
    staminaCost: 0,
    recommendedPower: Math.round(1200 * scale),
    arenaRadius: STAGE_ARENA_RADIUS,
    rewardSpiritStones: Math.round((70 + 20 * floor) * (boss ? 2 : 1)),
    firstClearBonusStones: 0,
    rewardExp: Math.round(160 * scale),
    isBossStage: boss !== undefined,
    waves: buildWaves(floor, scale, affixes),
  };
  return { stage, affixes };
}

/** The stage's id is "daily_" and the date. */
export function buildDailyStage(stageId: string, seed: number, enhanced = false): TowerFloor {
  const { stage, affixes } = buildTowerFloorStage(DAILY_STAGE_FLOOR, seed, enhanced);
  // The assertion holds only while DAILY_STAGE_FLOOR is a multiple of FLOORS_PER_GROUP; on any
  // other floor there is no boss and reading its name would throw.
  const titles = {
    titleZh: `每日秘境（${bossOf(DAILY_STAGE_FLOOR)!.nameZh}）`,
    titleEn: 'Daily Stage (Boss)',
  };
  // Titles and id must come after the spread to replace those of the floor. Everything else,
  // including index and rewards, stays that of the floor.
  return { stage: { ...stage, ...titles, id: stageId }, affixes };
}

function standardScale(floor: number): number {
  // The part of the floor number that counts at the steep rate. Floor 5 has 1 + 4 × 0.055 = 1.22,
  // floor 15 has 1.77, and floor 500 has 1.77 + 485 / 970 = 2.27.
  const steep = Math.min(LAST_STEEP_FLOOR, floor);
  return 1 + (steep - 1) * 0.055 + (Math.min(TOP_TOWER_FLOOR, floor) - steep) / 970;
}

function bossOf(floor: number): TowerBossLook | undefined {
  if (floor % FLOORS_PER_GROUP !== 0) return undefined;
  // Bosses take turns. Floor 5 gets entry 1, and entry 0 comes only when the roster wraps around.
  return towerBossRoster[(floor / FLOORS_PER_GROUP) % towerBossRoster.length];
}

/**
 * Without "as const", the objective would widen to string and no longer fit StageDefinition.
 */
function bossFloorTerms(floor: number, boss: TowerBossLook) {
  return {
    titleZh: `镇妖塔 · 第 ${floor} 层（${boss.nameZh}）`,
    titleEn: `Demon Tower · Floor ${floor} (Boss)`,
    descZh: `每五层镇守妖王「${boss.nameZh}」，识别前摇锁定并引撞石柱破防！`,
    descEn: 'Defeat the floor guardian boss using dodges and pillar stuns!',
    objective: 'defeat_boss',
    timeLimitSec: 160,
    threeStarTimeSec: 75,
    themeColor: BOSS_COLOR,
  } as const;
}

function commonFloorTerms(floor: number) {
  const layer = getTowerLayerKind(floor);
  return {
    titleZh: `镇妖塔 · 第 ${floor} 层 · ${layer.titleZh}`,
    titleEn: `Demon Tower · Floor ${floor}`,
    descZh: `${layer.descZh}（标准塔仅敌人/场地词缀生效，祝福归入强化挑战独立计榜）`,
    descEn: 'Clear every wave and, in the enhanced tower, stack roguelite blessings to climb higher.',
    objective: 'clear_waves',
    timeLimitSec: 110,
    threeStarTimeSec: 50,
    themeColor: '#38bdf8',
  } as const;
}

function buildWaves(floor: number, scale: number, affixes: readonly StageAffix[]): StageWave[] {
  // Multiplies the values of all affixes. An affix without this key counts as 1, and so does an
  // empty list.
  const factor = (key: 'enemyHpMult' | 'enemyAdMult' | 'enemySpeedMult') =>
    affixes.reduce((product, affix) => product * (affix[key] ?? 1), 1);
  // Speed depends on affixes but not on the floor, and is not rounded: 5.3 × 1.18 for a boss with
  // gale_step.
  const might = (hp: number, ad: number, speed: number) => ({
    hp: Math.round(hp * scale * factor('enemyHpMult')),
    ad: Math.round(ad * scale * factor('enemyAdMult')),
    speed: speed * factor('enemySpeedMult'),
  });
  // Groups stop growing early: the first reaches 8 at floor 10 and the archers 4 at floor 9. After
  // that, only the scale and affixes make them stronger.
  const vanguard: StageEnemySpec[] = [
    {
      ...ENEMY_KINDS.imp,
      ...might(160, 16, 5.4),
      name: '塔灵妖兵',
      nameEn: 'Tower Fiend',
      modelId: floor % 2 === 0 ? 'mob_wolf' : 'minion_melee_red',
      modelScale: 1.38,
      count: 3 + Math.min(5, Math.floor(floor / 2)),
    },
    {
      ...ENEMY_KINDS.archer,
      ...might(125, 20, 4.9),
      name: '焚魂妖弓',
      nameEn: 'Soulfire Archer',
      modelId: 'minion_ranged_red',
      modelScale: 1.38,
      count: 1 + Math.min(3, Math.floor(floor / 3)),
      color: '#a855f7',
    },
  ];
  const boss = bossOf(floor);
  // A boss stands alone in the second wave. Other floors have sentries, from 2 up to 5 at floor
  // 12, and one captain.
  const keepers: StageEnemySpec[] = boss
    ? [
        {
          ...ENEMY_KINDS.boss,
          ...might(1450, 45, 5.3),
          name: `第${floor}层 · ${boss.nameZh}`,
          nameEn: `Floor ${floor} · ${boss.nameEn}`,
          modelId: boss.modelId,
          modelScale: boss.scale,
          range: 4.5,
          radius: 1.8,
          color: BOSS_COLOR,
        },
      ]
    : [
        {
          ...ENEMY_KINDS.guardian,
          ...might(270, 22, 4.6),
          name: '玄石塔卫',
          nameEn: 'Stone Sentry',
          modelId: 'mob_golem',
          modelScale: 1.48,
          count: 2 + Math.min(3, Math.floor(floor / 4)),
        },
        {
          ...ENEMY_KINDS.elite,
          ...might(420, 29, 5.6),
          name: '镇塔精英将',
          nameEn: 'Tower Captain',
          modelId: 'minion_super_red',
          modelScale: 1.55,
        },
      ];
  return [
    { delaySec: 0, enemies: vanguard },
    { delaySec: 7, enemies: keepers },
  ];
}
