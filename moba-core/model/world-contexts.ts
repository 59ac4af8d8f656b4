import type { SkillPrimitives } from '#core/combat/skill-primitives';
import type { EventBus } from '#core/kernel/event-bus';
import type { SpatialHashGrid } from '#core/kernel/spatial-hash-grid';
import type { LaneId, PlayTeam, Team, Vec2, WorldIds } from '#core/model/basics';
import type { DamageRequest, DamageResult } from '#core/model/damage';
import type { ActiveCastLabel, CombatDebugHooks } from '#core/model/damage-trace';
import type { DoctrineNotice } from '#core/model/doctrine';
import type { MinionSpawnRequest } from '#core/model/minions';
import type { MonsterData } from '#core/model/monsters';
import type { BlockedTeam } from '#core/model/skills';
import type { DragonCounts, LaneDoctrineForWave, TelemetrySink } from '#core/model/systems';
import type { Unit, WardKind } from '#core/model/unit';
import type { UnitBaseStats } from '#core/model/unit-stats';
import type { World } from '#core/model/world-api';
import type { NavGrid } from '#core/navigation/nav-grid';

/*
 * What the world passes to the rules. The contexts for damage, skills, shop and support commander exist
 * once per world and are updated in place, so do not keep values such as the time beyond a call.
 */

/** Context of damage, heals, rewards and deaths. */
export interface DamageCtx {
  tick: number;
  timeSec: number;
  events: EventBus;
  units: Unit[];
  getUnit: (id: number) => Unit | undefined;
  firstBloodTaken: boolean;
  markFirstBlood: () => void;
  goldMult: number;
  xpMult: number;
  maxRespawnSec: number;
  maxRespawnMult: number;
  hasElderDragonBuff: (unit: Unit) => boolean;
  getTeamDragonTotal: (team: Team) => number;
  /** A hero harmed an enemy hero; turrets and minions may react. */
  onHeroHarmHero: (attacker: Unit, victim: Unit, request?: DamageRequest) => void;
  /**
   * Reactions of items, runes, jungle buffs and kits to a hit; not called for damage that is itself a
   * reaction.
   */
  onPostDamageHooks: (request: DamageRequest, result: DamageResult) => void;
  onUnitDeath: (victim: Unit, killer: Unit | null, assisters: Unit[], request?: DamageRequest) => void;
  isUnitVisibleToTeam?: (team: Team, unit: Unit) => boolean;
  /** The three hooks of the combat inspector; absent if none is attached. */
  onDamageTrace?: CombatDebugHooks['onDamageTrace'] | undefined;
  resolveUnitBreakdownKey?: CombatDebugHooks['resolveUnitBreakdownKey'] | undefined;
  getActiveCastLabel?: ((casterId: number) => ActiveCastLabel | undefined) | undefined;
}

/** Context of casts, motions, missiles, areas and ring walls. */
export interface PrimCtx {
  world: World;
  ids: WorldIds;
  tick: number;
  timeSec: number;
  navGrid: NavGrid;
  spatialHash: SpatialHashGrid;
  events: EventBus;
  units: Unit[];
  getUnit: (id: number) => Unit | undefined;
  zeroSkillCost: boolean;
  isPointVisibleToTeam: (team: PlayTeam, x: number, y: number) => boolean;
  isUnitVisibleToTeam: (team: Team, unit: Unit) => boolean;
  isUnitVisibleToViewer: (viewer: Unit, unit: Unit) => boolean;
  /** After a dash or a blink. */
  onMobilityEnd: (unit: Unit) => void;
  /** Paths near a changed obstacle must be recalculated. */
  onInvalidatePaths: (team: BlockedTeam, x: number, y: number, radius: number) => void;
  /** A hero cast a targeted skill on an enemy hero. */
  onTargetedHostileCast: (caster: Unit, target: Unit) => void;
}

/** A delayed effect of an item active. */
export interface DelayedZoneSpec {
  key: string;
  ownerId: number;
  team: Team;
  x: number;
  y: number;
  radius: number;
  delaySec: number;
  onComplete: () => void;
}

/** Context of the shop and of item actives. */
export interface ShopCtx {
  timeSec: number;
  fountainPos: Record<PlayTeam, Vec2>;
  /** In the single-lane mode, heroes cannot shop after leaving the fountain until they die. */
  isAramMode: boolean;
  allowAnywhereShop: boolean;
  customShopZone?: ((unit: Unit) => boolean) | undefined;
  placeWard: (
    unit: Unit,
    kind: WardKind,
    x: number,
    y: number,
    lifetimeSec: number,
    range?: number,
  ) => boolean;
  activateScanner: (unit: Unit, durationSec: number, radius: number) => void;
  getUnit: (id: number) => Unit | undefined;
  getUnits: () => Unit[];
  isTargetVisible: (team: Team, unit: Unit) => boolean;
  damageCtx: DamageCtx;
  dashUnit: (unit: Unit, x: number, y: number, unused: unknown, onDone?: () => void) => void;
  scheduleDelayedZone: (spec: DelayedZoneSpec) => void;
}

/** Context of one summoner spell cast. */
export interface SpellCtx {
  timeSec: number;
  bannedSpells: Set<string>;
  isTrainingMode: boolean;
  smiteCdMult: number;
  /** If absent, the spell uses its normal cooldown. */
  aramClarityCd?: number | undefined;
  primitives: SkillPrimitives;
  primCtx: PrimCtx;
  damageCtx: DamageCtx;
  getUnit: (id: number) => Unit | undefined;
  getUnits: () => Unit[];
  isTargetVisible: (team: Team, unit: Unit) => boolean;
  onTeleportArrive: (unit: Unit) => void;
  onHeroHarmHero: (attacker: Unit, victim: Unit) => void;
}

/** The match state that stat computation depends on. */
export interface UnitStatContext {
  timeSec: number;
  teamDragonStacks?: DragonCounts | undefined;
  urfMode: boolean;
  doomStatMult?: number | undefined;
  doomGrowthPerMin?: number | undefined;
  doomCdrBonus?: number | undefined;
  aramMeleeMrBonus: number;
  inRiver: boolean;
  inOwnFountain2000: boolean;
}

/** Passed to each step of the support commander system; created once and updated every tick. */
export interface DoctrineStepContext {
  timeSec: number;
  dt: number;
  nextWaveInSec: number;
  waveNumber: number;
  firstWaveSec: number;
  waveLanes: readonly LaneId[];
  isTrainingMode: boolean;
  teamSize: number;
  units: Unit[];
  fountainPos: Record<PlayTeam, Vec2>;
  getHeroRole: (hero: Unit) => string | undefined;
  isHeroBot: (hero: Unit) => boolean;
  isHeroAiTakeover: (hero: Unit) => boolean;
  getBotTier: (hero: Unit) => string | undefined;
  onNotice: (notice: DoctrineNotice) => void;
}

export interface MinionCallbacks {
  spawnMinionUnit: (request: MinionSpawnRequest) => Unit | undefined;
  getDownEnemyInhibitors: (team: PlayTeam) => Set<LaneId>;
  hasBaronBuff: (unit: Unit) => boolean;
  isTargetVisible: (team: Team, unit: Unit) => boolean;
  consumeLaneDoctrine?: (team: PlayTeam, lane: LaneId) => LaneDoctrineForWave | undefined;
  healUnit?: (source: Unit, target: Unit, amount: number) => void;
  getUnit: (id: number) => Unit | undefined;
  navGrid?: NavGrid;
  spatialHash?: SpatialHashGrid;
  telemetry?: TelemetrySink;
}

export interface MonsterSpawnRequest {
  name: string;
  x: number;
  y: number;
  baseStats: UnitBaseStats;
  monsterData: MonsterData;
}

export interface JungleCallbacks {
  spawnMonsterUnit: (request: MonsterSpawnRequest) => Unit;
  getUnits: () => Unit[];
  getUnit: (id: number) => Unit | undefined;
}

export interface NeutralSpawnRequest {
  templateId: string;
  name: string;
  x: number;
  y: number;
  radius: number;
  selectable?: boolean;
  durationSec: number;
}

export interface SpiritFruitCallbacks {
  spawnNeutralPlant: (request: NeutralSpawnRequest) => Unit;
  getUnits: () => Unit[];
  getUnit: (id: number) => Unit | undefined;
  navGrid: NavGrid;
  events: EventBus;
}

export interface CrystalCollected {
  collector: Unit;
  essenceGained: number;
  now: number;
  tick: number;
  crystal: Unit;
  /** Stacks of the speed bonus that the collector now has. */
  stacks: number;
}

export interface SpiritCrystalCallbacks {
  spawnNeutralCrystal: (request: NeutralSpawnRequest) => Unit;
  getUnits: () => Unit[];
  getHeroes: () => Unit[];
  getStructures: () => Unit[];
  canHeroPickup: (hero: Unit) => boolean;
  onCrystalCollected: (pickup: CrystalCollected) => void;
  grantHeroXp: (hero: Unit, xp: number) => void;
  navGrid: NavGrid;
  events: EventBus;
}
