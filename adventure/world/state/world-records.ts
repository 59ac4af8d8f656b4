import type { ActivityId } from '#adventure/world/catalog/activities';
import type { MaterialStock } from '#adventure/world/catalog/economy';
import type { StyleRank, StyleRankInfo } from '#adventure/world/catalog/ranks';
import type { MobSpecies, RegionGatherNode, RegionId } from '#adventure/world/catalog/region-records';
import type { CharacterCombatStats } from '#adventure/world/characters/character-sandbox';
import type { FightCounters } from '#adventure/world/characters/world-character';
import type { ComboToken } from '#adventure/world/heroes/signature-combos';
import type { WorldSkill } from '#adventure/world/heroes/world-skill';
import type { SkillKey } from '#core/model/basics';
import type { ScenePoint } from '#core/sessions/arena-scene';

/* Metres and seconds. A facing f points along (sin f, cos f). */

export const WORLD_STEP_SEC = 1 / 30;

/** Used as the time of events that have not happened yet. */
export const NEVER_SEC = -99;

export interface WorldPoint extends ScenePoint {
  y: number;
}

/** The player's orders in one step. Flags only apply to the step in which they are set. */
export interface WorldStepInput {
  moveX: number;
  moveZ: number;
  attack?: boolean;
  /** If given, replaces the player's target. Null removes it. */
  targetId?: string | null;
  castSkill?: SkillKey | null;
  /** Casts E. */
  castBurst?: boolean;
  castSpellSlot?: number | null;
  /** Casts the spell slot that holds the flash. */
  flash?: boolean;
  aimX?: number;
  aimZ?: number;
  useItemSlot?: number | null;
  dodge?: boolean;
  toggleFlight?: boolean;
  gather?: boolean;
}

export interface Stick extends ScenePoint {
  length: number;
}

export const STICK_AT_REST: Readonly<Stick> = { x: 0, z: 0, length: 0 };
export const STICK_DEAD_ZONE = 0.05;

export type PkMode = 'peace' | 'karma' | 'free';

/** The current player. Between steps, hosts may change its position, health, mana and gold. */
export interface WorldPlayer
  extends WorldPoint,
    FightCounters,
    HeroSheet,
    HeroTimers,
    Belongings,
    WorldBonuses {
  id: string;
  name: string;
  heroId: string;
  region: RegionId;
  groundY: number;
  facing: number;
  hp: number;
  mp: number;
  shield: number;
  lastCombatAtSec: number;
  flying: boolean;
  flightAlt: number;
  flightSpeedMult: number;
  attackCooldown: number;
  recasts: Partial<Record<SkillKey, RecastWindow>>;
  cannonStance: boolean;
  empoweredNextHit: boolean;
  dodgeCooldown: number;
  invulnTimer: number;
  stasisTimer: number;
  stunTimer: number;
  speedBuffTimer: number;
  speedBuffPct: number;
  gatheringNodeId: string | null;
  /** From 0 to 1. */
  gatherProgress: number;
  pkMode: PkMode;
  activeTargetId: string | null;
}

/** What makes heroes stronger in the open world only. Not saved. */
export interface WorldBonuses {
  /** From elixirs. */
  bonusAttack: number;
  bonusMaxHp: number;
  equippedArtifactId: string | null;
}

/** Values derived from the active character and its stats. */
export interface HeroSheet {
  level: number;
  cultivationLevel: number;
  /** Experience within the current level. */
  exp: number;
  expToNext: number;
  realmTitleZh: string;
  realmTitleEn: string;
  maxHp: number;
  maxMp: number;
  attackPower: number;
  gold: number;
  items: (string | null)[];
  skillRanks: Record<SkillKey, number>;
  skillPoints: number;
  spells: [string, string];
  keystone: string;
  mobaStats: CharacterCombatStats;
}

/** Timers that are paused while another hero is active. */
export interface HeroTimers {
  alive: boolean;
  respawnTimer: number;
  cooldowns: Record<SkillKey, number>;
  /** Cooldown of E. */
  skillCooldown: number;
  spellCooldowns: [number, number];
  flashCooldown: number;
  smiteCharges: number;
  smiteChargeTimer: number;
  /** By item id, and by the id of an item's active. */
  itemCooldowns: Record<string, number>;
  gaCooldown: number;
  bansheeCooldown: number;
}

/** Data shared by all heroes of a player and included in saves. */
export interface Belongings {
  spiritStones: number;
  sinValue: number;
  materials: MaterialStock;
  craftedItems: Record<string, number>;
  equippedTitleId: string;
  unlockedTitles: string[];
  duelWinStreak: number;
  bestDuelWinStreak: number;
  bountyActivePoints: number;
  /** The chests' required points. */
  claimedBountyChests: number[];
}

export interface RecastWindow {
  stage: number;
  maxStages: number;
  remainingSec: number;
  nameZh: string;
}

export interface SkillCastNote {
  slot: SkillKey;
  time: number;
  skill: WorldSkill;
  aimX: number;
  aimZ: number;
}

export const AGGRO_STATES = ['idle', 'chase', 'attack', 'cast', 'return'] as const;

export interface WorldMob extends WorldPoint, Omit<MobSpecies, 'hp'> {
  readonly id: string;
  readonly isElite: boolean;
  readonly isWorldBoss: boolean;
  /** Determined by the rank if absent. */
  readonly armor?: number;
  readonly mr?: number;
  /** Whether the mob fights like a hero. */
  readonly isHero?: boolean;
  facing: number;
  homeX: number;
  homeZ: number;
  hp: number;
  maxHp: number;
  alive: boolean;
  respawnTimer: number;
  attackCooldown: number;
  specialCooldown: number;
  stunTimer: number;
  slowTimer: number;
  knockupTimer: number;
  aggroState: (typeof AGGRO_STATES)[number];
  /** Given by the world server; another number after each death. */
  life?: number;
  /** Absent for the region's own mobs. */
  activityTag?: ActivityId;
  isTrainingDummy?: boolean;
  /** Whether the mob is an opponent in a duel, which controls its movement and rewards. */
  isDuelist?: boolean;
  isTreasureSprite?: boolean;
  blinkCooldown?: number;
  /** The treasure sprite's health in tenths when it last dropped spirit stones. */
  lastDropPct?: number;
}

export interface GatherNode extends RegionGatherNode {
  readonly y: number;
  available: boolean;
  respawnTimer: number;
}

export interface BossDamageEntry {
  playerId: string;
  playerName: string;
  damage: number;
}

export interface QuestReplayDrill {
  questId: string;
  kills: number;
  targetKills: number;
  completed: boolean;
}

export interface StyleCallout {
  id: number;
  text: string;
  color: string;
}

export interface StyleState extends StyleRankInfo {
  points: number;
  comboHits: number;
  /** Time until the points start to decrease. */
  decayTimer: number;
  fastQaCount: number;
  perfectDodgeCount: number;
  interruptCount: number;
  skillFlashCount: number;
  /** In order of time, the oldest first. */
  recentTokens: ComboToken[];
  lastCallout: StyleCallout | null;
}

export interface HeroMastery {
  points: number;
  combosCompleted: number;
  bestStyleRank: StyleRank;
  bestDojoDps: number;
}

export interface WorldBanner extends WorldPoint {
  ttl: number;
}

export interface WorldPickup extends WorldPoint {
  id: string;
  kind: 'sky_chest' | 'spirit_orb' | 'loot_stone';
  /** Number of spirit stones, or the score of a spirit orb. */
  value: number;
  ttl: number;
  color: string;
  label?: string;
}

export interface WorldActivityRun {
  kind: ActivityId;
  nameZh: string;
  nameEn: string;
  timeRemainingSec: number;
  durationSec: number;
  centerX: number;
  centerZ: number;
  score: number;
  totalDamage: number;
  peakDps: number;
  orbsCollected: number;
  perfectDodges: number;
  fastQaCount: number;
  combosCompleted: number;
  wave: number;
  maxWaves: number;
  hasteBonusPct: number;
  /** Option on the screen for short cooldowns of skills and rolls. */
  dojoInfiniteCd: boolean;
  /** Whether the whole activity was played with standard rules. */
  standardEligible: boolean;
  /** Statistics of how the player avoided attacks of the barrage. */
  walkDodgeCount: number;
  shieldAbsorbCount: number;
  invulnEvadeCount: number;
  hitCount: number;
  goblinUnstuckCount: number;
  priorityHealerKills: number;
  aiOpponentOnly: boolean;
  /** Position of the sky chest or centre of the brawl's ring. */
  targetX?: number;
  targetZ?: number;
  zoneRadius?: number;
}

export interface ActivitySummary {
  kind: ActivityId;
  nameZh: string;
  /** False if the time was over first. */
  completed: boolean;
  rank: StyleRank;
  score: number;
  rewardStones: number;
  rewardExp: number;
  detailZh: string;
}
