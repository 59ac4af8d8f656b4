import type { SkillPrimitives } from '#core/combat/skill-primitives';
import type { EventBus } from '#core/kernel/event-bus';
import type { Xoshiro128Random } from '#core/kernel/random-streams';
import type { EnvCounter, HeroCounter } from '#core/match-facts/telemetry-records';
import type { LaneId, PlayTeam, Team } from '#core/model/basics';
import type {
  DoctrineCommand,
  DoctrineCommandResult,
  DoctrineNotice,
  DoctrineTeamSnapshot,
  DoctrineUnitUpgrade,
  LaneDoctrineConfig,
} from '#core/model/doctrine';
import type { MatchEvent } from '#core/model/match-events';
import type { Unit } from '#core/model/unit';
import type { CampAliveInfo } from '#core/model/vision-records';
import type { World } from '#core/model/world-api';
import type {
  DamageCtx,
  DoctrineStepContext,
  JungleCallbacks,
  MinionCallbacks,
  PrimCtx,
  SpiritCrystalCallbacks,
  SpiritFruitCallbacks,
} from '#core/model/world-contexts';
import type { VisionSystem } from '#core/vision/vision-system';

/*
 * The systems that a match world constructs and steps. Their classes live in the rooms below the
 * world; the world and everybody who reaches a system through it see these interfaces.
 */

/** Whether a unit is visible to a team now. */
export type TeamVisibilityTest = (team: Team, unit: Unit) => boolean;
export type UnitLookup = (id: number) => Unit | undefined;
export type DeclareWinner = (winner: PlayTeam, reason: string) => void;

/** The part of the bots' recorder that the simulation writes to. No rule may depend on it. */
export interface AiTelemetry {
  readonly enabled: boolean;
  incEnv(counter: EnvCounter, n?: number): void;
  maxEnv(counter: EnvCounter, value: number): void;
  incHero(unitId: number, counter: HeroCounter, n?: number): void;
  log(timeSec: number, category: string, message: string, extra?: TelemetryLogExtra): void;
}

export interface TelemetryLogExtra {
  team?: Team;
  unitId?: number;
  data?: unknown;
}

/** Lane minions: waves, marching, fighting. */
export interface MinionWaveManager {
  /** While set, no wave starts and no queued minion appears. */
  paused: boolean;
  step(now: number, dt: number, units: readonly Unit[], callbacks: MinionCallbacks): void;
  /** Seconds until the next wave, at least 0; 0 in a mode without waves. */
  getNextWaveInSec(now: number): number;
  getWaveNumber(): number;
  /** The minions' call for help: those of the victim's team turn on the attacker. */
  onHeroHarmHero(
    units: readonly Unit[],
    attacker: Unit,
    victim: Unit,
    now: number,
    telemetry: AiTelemetry | undefined,
    isTargetVisible: TeamVisibilityTest,
    getUnit?: UnitLookup,
  ): void;
  /** A hero was ordered to attack an enemy hero. */
  onHeroAttackOrder(
    units: readonly Unit[],
    hero: Unit,
    target: Unit,
    now: number,
    telemetry: AiTelemetry | undefined,
    isTargetVisible: TeamVisibilityTest,
    getUnit?: UnitLookup,
  ): void;
}

/** Turrets, inhibitors, nexuses and the fountains. */
export interface StructureManager {
  /** The team that destroyed the first turret of the match. */
  readonly firstTowerKillerTeam: PlayTeam | null;
  step(
    timeSec: number,
    dt: number,
    tick: number,
    units: readonly Unit[],
    primitives: SkillPrimitives,
    primCtx: PrimCtx,
    damageCtx: DamageCtx,
    events: EventBus,
    isVisible: TeamVisibilityTest,
    /** Puts the walk obstacle of an inhibitor that came back. */
    onInhibitorRespawn: (unit: Unit) => void,
    telemetry?: AiTelemetry,
  ): void;
  onStructureDestroyed(
    structure: Unit,
    killer: Unit | null,
    units: readonly Unit[],
    timeSec: number,
    tick: number,
    events: EventBus,
    declareWinner: DeclareWinner,
  ): void;
  /** Turret dive aggro: turrets in range of both heroes lock on the attacker. */
  onHeroHarmHero(
    units: readonly Unit[],
    attacker: Unit,
    victim: Unit,
    isVisible: TeamVisibilityTest,
    timeSec?: number,
    getUnit?: UnitLookup,
    telemetry?: AiTelemetry,
  ): void;
  /** Lanes whose inhibitor of the opposing team is down. */
  getDownEnemyInhibitors(units: readonly Unit[], team: PlayTeam): Set<LaneId>;
  /** The unit that a team's fountain laser burns. */
  getFountainTargetId(team: PlayTeam): number | null;
}

export type DragonElement = 'fire' | 'mountain' | 'ocean' | 'cloud' | 'thunder';
export type DragonCounts = Record<DragonElement, number>;

/** What a siege pioneer is summoned into; the world itself fits. */
export type SiegePioneerSummonContext = Pick<World, 'spawnSummon' | 'map' | 'navGrid'>;

/** Camps, river crabs, dragons, pioneers and the baron. */
export interface JungleManager {
  readonly teamDragonCounts: Record<PlayTeam, DragonCounts>;
  readonly teamDragonTotal: Record<PlayTeam, number>;
  readonly teamDragonSoul: Record<PlayTeam, DragonElement | null>;
  step(
    timeSec: number,
    dt: number,
    wholeSecond: boolean,
    rng: Xoshiro128Random,
    callbacks: JungleCallbacks,
    primitives: SkillPrimitives,
    primCtx: PrimCtx,
    damageCtx: DamageCtx,
    telemetry?: AiTelemetry,
  ): void;
  setTelemetry(telemetry: AiTelemetry): void;
  /** One map, refreshed in place on each call. */
  getCampAliveMap(): Map<string, CampAliveInfo>;
  getObjectiveRespawnSec(timeSec: number): { dragonSec: number; baronSec: number };
  getLockedSoulElement(): DragonElement | null;
  onMonsterDeath(
    monster: Unit,
    killer: Unit | null,
    timeSec: number,
    tick: number,
    units: readonly Unit[],
    events: EventBus,
    vision: VisionSystem,
    sourceKey?: string,
  ): void;
  onMonsterDamagedByHero(
    monster: Unit,
    hero: Unit,
    timeSec: number,
    units?: readonly Unit[],
    damage?: number,
    damageCtx?: DamageCtx,
    telemetry?: AiTelemetry,
  ): void;
  onHeroDealDamage(
    source: Unit,
    target: Unit,
    isAutoAttack: boolean,
    timeSec: number,
    damageCtx: DamageCtx,
  ): void;
  onHeroTakeHeroDamage(target: Unit, timeSec: number): void;
  onHeroCastUltimate(hero: Unit, timeSec: number): void;
  grantBlueBuff(hero: Unit, timeSec: number): void;
  grantRedBuff(hero: Unit, timeSec: number): void;
  hasBaronBuff(unit: Unit, timeSec: number): boolean;
  hasElderBuff(unit: Unit, timeSec: number): boolean;
  /** Spends the hero's pioneer eye; null when it holds none or an expired one. */
  summonSiegePioneer(
    context: SiegePioneerSummonContext,
    hero: Unit,
    lane: LaneId,
    timeSec: number,
    telemetry?: AiTelemetry,
  ): Unit | null;
}

export type SpiritFruitZoneId = 'upper' | 'lower';

export interface SpiritFruitSpawner {
  step(
    now: number,
    tick: number,
    rng: Xoshiro128Random,
    callbacks: SpiritFruitCallbacks,
    spawning?: boolean,
  ): void;
  spawnPlantAt(x: number, y: number, callbacks: SpiritFruitCallbacks, zone?: SpiritFruitZoneId): Unit;
  /** Frees the plant's zone and scatters the fruit orbs, which it returns. */
  onPlantHarvested(
    plant: Unit,
    harvester: Unit | null,
    now: number,
    rng: Xoshiro128Random,
    callbacks: SpiritFruitCallbacks,
  ): Unit[];
}

export interface SpiritCrystalSpawner {
  step(
    now: number,
    tick: number,
    rng: Xoshiro128Random,
    callbacks: SpiritCrystalCallbacks,
    spawning?: boolean,
  ): void;
  spawnCrystalAt(x: number, y: number, callbacks: SpiritCrystalCallbacks, lifetimeSec?: number): Unit;
}

/** The role of a hero's seat; nothing for a hero without one. */
export type HeroRoleLookup = (hero: Unit) => string | undefined;

export interface SupportElectionContext {
  units: readonly Unit[];
  getHeroRole: HeroRoleLookup;
  isTrainingMode: boolean;
  teamSize: number;
}

export interface DoctrineNoticeContext {
  timeSec: number;
  nextWaveInSec: number;
  onNotice: (notice: DoctrineNotice) => void;
}

export interface DoctrineCommandContext extends DoctrineNoticeContext {
  waveLanes: readonly LaneId[];
  fountainPos: Record<PlayTeam, { x: number; y: number }>;
  isTrainingMode: boolean;
}

/** What the next wave of a lane is made of. */
export interface LaneDoctrineForWave {
  laneConfig: LaneDoctrineConfig;
  units: Record<string, DoctrineUnitUpgrade>;
}

/** The support commander's doctrine for a team's lane minions. */
export interface MinionDoctrine {
  syncSupportCommanders(context: SupportElectionContext): void;
  step(context: DoctrineStepContext): void;
  applyCommand(hero: Unit, command: DoctrineCommand, context: DoctrineCommandContext): DoctrineCommandResult;
  getTeamSnapshot(
    team: PlayTeam,
    now: number,
    nextWaveInSec: number,
    waveNumber: number,
  ): DoctrineTeamSnapshot;
  /** Returns the essence that fitted under the cap. */
  addEssence(team: PlayTeam, amount: number): number;
  recordCrystalPickup(hero: Unit, essence: number, context: DoctrineNoticeContext): number;
  canHeroCommand(hero: Unit, isTrainingMode: boolean): boolean;
  canHeroPickupCrystal(hero: Unit, getHeroRole: HeroRoleLookup): boolean;
  consumeLaneConfigForWave(team: PlayTeam, lane: LaneId): LaneDoctrineForWave;
}

/** Watches who fights for the epic monsters and puts the verdict on "ObjectiveKill" events. */
export interface ObjectiveContestTracker {
  reset(): void;
  /** Listener of the event bus; it must run before any other reader of the event. */
  captureEvent(world: World, event: MatchEvent): void;
  observeTrackedUnits(world: World): void;
}

export type SeatRole = 'top' | 'jungle' | 'mid' | 'bot' | 'support';
export type SeatController = 'BOT' | 'HUMAN' | 'AI_TAKEOVER';

export type ObservedCastKind = 'ult' | 'cc' | 'flash' | 'tp' | 'stasis';
