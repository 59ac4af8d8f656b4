import type { SkillPrimitives } from '#core/combat/skill-primitives';
import type { HeroRegistry } from '#core/heroes/hero-registry';
import type { JungleManager } from '#core/jungle/jungle-manager';
import type { EventBus } from '#core/kernel/event-bus';
import type { MatchRngStreams } from '#core/kernel/random-streams';
import type { SpatialHashGrid } from '#core/kernel/spatial-hash-grid';
import type { MinionDoctrine } from '#core/lanes/commander/support-commander';
import type { MinionWaveManager } from '#core/lanes/minion-wave-manager';
import type { SpiritCrystalSpawner } from '#core/lanes/pickups/spirit-crystals';
import type { SpiritFruitSpawner } from '#core/lanes/pickups/spirit-fruit';
import type { StructureManager } from '#core/lanes/structures/structure-manager';
import type { ObjectiveContestTracker } from '#core/match-facts/objective-contest-tracker';
import type { LaneId, PlayTeam, Team, WorldIds } from '#core/model/basics';
import type { DamageRequest, DamageResult } from '#core/model/damage';
import type { CombatDebugHooks } from '#core/model/damage-trace';
import type { DoctrineCommand, DoctrineCommandResult, DoctrineTeamSnapshot } from '#core/model/doctrine';
import type { SkillDefinition } from '#core/model/hero-definition';
import type { MapLayout, ModeRules, RoyaleZone } from '#core/model/map-layout';
import type { MatchEvent } from '#core/model/match-events';
import type { SpiritFruitZoneId } from '#core/model/systems';
import type {
  PveUnitSpawnOptions,
  SpawnHeroOptions,
  SummonSpawnOptions,
  Unit,
  WardKind,
} from '#core/model/unit';
import type { CommandResult, UnitCommand } from '#core/model/unit-command';
import type { UnitStatExplanation } from '#core/model/unit-stats';
import type { DamageCtx, PrimCtx, ShopCtx } from '#core/model/world-contexts';
import type { NavGrid } from '#core/navigation/nav-grid';
import type { VisionSystem } from '#core/vision/vision-system';

/** The match world as seen by kits, items, bots, sessions and hosts. */
export interface World {
  readonly modeId: string;
  readonly mode: ModeRules;
  readonly heroRegistry: HeroRegistry;
  readonly rng: MatchRngStreams;
  readonly ids: WorldIds;
  readonly map: MapLayout;
  readonly navGrid: NavGrid;
  readonly spatialHash: SpatialHashGrid;
  readonly vision: VisionSystem;
  readonly primitives: SkillPrimitives;
  readonly events: EventBus;
  readonly objectiveContest: ObjectiveContestTracker;
  readonly minions: MinionWaveManager;
  readonly minionDoctrine: MinionDoctrine;
  readonly structures: StructureManager;
  readonly jungle: JungleManager;
  readonly spiritFruit: SpiritFruitSpawner;
  readonly spiritCrystal: SpiritCrystalSpawner;
  readonly royaleZone: RoyaleZone | null;

  /** Ticks so far; `timeSec` is always this divided by 30. */
  readonly tick: number;
  readonly timeSec: number;
  /** Both are set by the host when a team surrenders. */
  winner: PlayTeam | null;
  winReason: string | null;
  visionDirty: boolean;

  /** The world's own lists, not copies: all units in order of creation, heroes in order of spawning. */
  readonly units: Unit[];
  readonly heroes: Unit[];
  readonly allStructures: Unit[];

  getUnit: (id: number) => Unit | undefined;
  getUnits: () => Unit[];
  getHeroes: () => Unit[];
  getStructures: () => Unit[];
  isUnitVisibleToTeam: (team: Team, unit: Unit) => boolean;
  isUnitVisibleToViewer: (viewer: Unit, unit: Unit) => boolean;
  getHeroByPlayerId(playerId: string): Unit | undefined;
  /** Whether heroes are still locked in their fountains. */
  isFountainBarrierActive(): boolean;

  stepTick(): void;
  drainEvents(): MatchEvent[];
  declareWinner(team: PlayTeam, reason: string): void;

  /** Handles an order from a player's seat. */
  applyCommand(playerId: string, command: UnitCommand): CommandResult;
  /** Gives one order to one unit; called directly by bots and sessions. */
  applyUnitCommand(unit: Unit, command: UnitCommand): CommandResult;

  spawnHero(options: SpawnHeroOptions): Unit;
  spawnPveUnit(options: PveUnitSpawnOptions): Unit;
  removePveUnit(unitId: number): boolean;
  spawnSummon(options: SummonSpawnOptions): Unit;
  placeWard(
    owner: Unit,
    kind: WardKind,
    x: number,
    y: number,
    durationSec: number,
    range?: number,
  ): Unit | null;
  spawnSpiritFruitPlant(x: number, y: number, zone?: SpiritFruitZoneId): Unit;
  spawnSpiritCrystal(x: number, y: number): Unit;
  summonSiegePioneer(hero: Unit, lane?: LaneId): Unit | null;
  tryConsumePioneerEye(hero: Unit): boolean;
  switchHeroForm(hero: Unit, form: string): boolean;
  setUnitPosition(unitId: number, x: number, y: number): boolean;

  dealDamage(request: DamageRequest): DamageResult;
  getDamageCtx(): DamageCtx;
  getPrimCtx(): PrimCtx;
  buildShopCtx(): ShopCtx;
  recalcUnitStats(unit: Unit): void;
  explainUnitStats(unit: Unit | number): UnitStatExplanation | null;
  /** Called when a hero applied hostile crowd control to an enemy hero. */
  notifyHeroHarmHero(attacker: Unit, victim: Unit): void;

  setCustomShopZone(inZone: ((unit: Unit) => boolean) | null): void;
  setCombatDebugHooks(hooks: CombatDebugHooks | null): void;
  /** Whether an inspector is attached; kits only write `rawFormula` texts if so. */
  isCombatDebugActive(): boolean;
  /** Runs an action while traces name this skill as the cause. */
  runWithActiveCast<T>(caster: Unit, skill: SkillDefinition, rank: number, action: () => T): T;

  applyMinionDoctrineCommand(playerId: string, command: DoctrineCommand): DoctrineCommandResult;
  getMinionDoctrineSnapshot(team: PlayTeam): DoctrineTeamSnapshot;
}
