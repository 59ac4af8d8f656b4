/*
 * Holds the state of one match and gives hosts, skills and systems a single object to work with.
 * The constructor settles the rules and opening times first, then builds the map and grid, then
 * the systems that depend on them, and places the structures last. Most methods pass the world on
 * to a function that does the work, while sight queries, teleports, the result and cast labels are
 * handled here. Contexts and callbacks are kept on the world and reused, so a setting that is
 * copied into one of them has to be changed in both places.
 */
import { BotAgent } from '#core/bots/agent/bot-agent';
import { applyDamage } from '#core/combat/damage/apply-damage';
import { SkillPrimitives } from '#core/combat/skill-primitives';
import { clearRoute } from '#core/combat/standing-orders';
import { computeUnitStats } from '#core/combat/stat-computation';
import type { HeroRegistry } from '#core/heroes/hero-registry';
import { registerAllHeroKits, sharedHeroRegistry } from '#core/heroes/hero-roster';
import { JungleManager } from '#core/jungle/jungle-manager';
import { EventBus } from '#core/kernel/event-bus';
import { createMatchRngStreams, type MatchRngStreams } from '#core/kernel/random-streams';
import { fixRecordLayout } from '#core/kernel/record-shape';
import { SpatialHashGrid } from '#core/kernel/spatial-hash-grid';
import { MinionDoctrine } from '#core/lanes/commander/support-commander';
import { MinionWaveManager } from '#core/lanes/minion-wave-manager';
import { SpiritCrystalSpawner } from '#core/lanes/pickups/spirit-crystals';
import { SpiritFruitSpawner } from '#core/lanes/pickups/spirit-fruit';
import { StructureManager } from '#core/lanes/structures/structure-manager';
import { getFountainBarrierArc } from '#core/map/fountain';
import { buildMapLayout } from '#core/map/map-layouts';
import { gatesOpenSec, getModeRules } from '#core/map/mode-rules';
import { createRoyaleZone } from '#core/map/royale-ring';
import { ObjectiveContestTracker } from '#core/match-facts/objective-contest-tracker';
import type { AutoAttackCallbacks } from '#core/model/auto-attacks';
import type { LaneId, PlayTeam, Team, WorldIds } from '#core/model/basics';
import { CC_FLAGS } from '#core/model/crowd-control';
import type { DamageRequest, DamageResult } from '#core/model/damage';
import type { ActiveCastLabel, CombatDebugHooks } from '#core/model/damage-trace';
import type { DoctrineCommand, DoctrineCommandResult, DoctrineTeamSnapshot } from '#core/model/doctrine';
import type { SkillDefinition } from '#core/model/hero-definition';
import type { FountainBarrierArc, MapLayout, ModeRules, RoyaleZone } from '#core/model/map-layout';
import type { MatchEvent } from '#core/model/match-events';
import type { PayCost } from '#core/model/skills';
import type { SpiritFruitZoneId } from '#core/model/systems';
import type {
  LabTargetSpawnOptions,
  PveUnitSpawnOptions,
  SpawnHeroOptions,
  SummonSpawnOptions,
  Unit,
  UnitCreateOptions,
  WardKind,
} from '#core/model/unit';
import type { CommandResult, UnitCommand } from '#core/model/unit-command';
import { isStructure } from '#core/model/unit-kinds';
import type { RangeType, UnitStatExplanation } from '#core/model/unit-stats';
import type { World } from '#core/model/world-api';
import type {
  DamageCtx,
  DoctrineStepContext,
  JungleCallbacks,
  MinionCallbacks,
  PrimCtx,
  ShopCtx,
  SpiritCrystalCallbacks,
  SpiritFruitCallbacks,
} from '#core/model/world-contexts';
import type { MatchWorldSnapshot } from '#core/model/world-snapshot';
import { NavGrid } from '#core/navigation/nav-grid';
import { VisionSystem } from '#core/vision/vision-system';
import {
  buildDamageCtx,
  buildPrimCtx,
  buildShopCtx,
  buildUnitStatContext,
  syncDamageCtxDebugHooks,
} from '#core/world/combat-contexts';
import {
  applyMinionDoctrineCommand,
  bindMinionDoctrineRewards,
  getMinionDoctrineSnapshot,
} from '#core/world/doctrine-bridge';
import { performBasicAttack, triggerOnHitProcs } from '#core/world/fighting/attack-hits';
import { notifyHeroHarmHero } from '#core/world/fighting/hero-harm';
import {
  getFountainBarrierRemainingSec,
  isFountainBarrierActive,
  isUnitFountainBarrierLocked,
  raiseFountainBarriers,
} from '#core/world/fountain-barrier';
import { createHealthRelicStates, type HealthRelicState } from '#core/world/health-relics';
import { switchHeroForm } from '#core/world/hero-forms';
import { resetForLab, spawnLabTarget } from '#core/world/lab-reset';
import { stepTick } from '#core/world/match-tick';
import { applyCommand, applyUnitCommand } from '#core/world/orders/order-handling';
import { placeWard } from '#core/world/orders/place-ward';
import { consumeSkillCostAndCd } from '#core/world/orders/skill-costs';
import { createUnitInternal } from '#core/world/spawning/create-unit';
import { spawnHero } from '#core/world/spawning/spawn-heroes';
import { removePveUnit, spawnPveUnit } from '#core/world/spawning/spawn-pve-units';
import { restoreStructureObstacle, spawnMapStructures } from '#core/world/spawning/spawn-structures';
import { spawnSummon, summonSiegePioneer, tryConsumePioneerEye } from '#core/world/spawning/spawn-summons';
import { getSpiritCrystalCallbacks, getSpiritFruitCallbacks } from '#core/world/system-callbacks';
import { getSnapshot } from '#core/world/take-snapshot';
import type { MutedMinion } from '#core/world/upkeep/vision-upkeep';

/**
 * The options influence each other: skipSpawners changes the default length of the barrier, and
 * whether there is a barrier changes the default length of the intro. Values given explicitly take
 * precedence over both defaults.
 */
export interface MatchWorldOptions {
  /** "classic_5v5" by default; unknown modes use the classic rules. */
  modeId?: string;
  /**
   * Values that are not finite are replaced by the default seed; 0 is kept.
   */
  seed?: number;
  /** If given, the world does not register any kits in it. */
  heroRegistry?: HeroRegistry;
  /**
   * The unit list then starts empty instead of with turrets, inhibitors and the two nexuses.
   */
  skipStructures?: boolean;
  /** Disables waves, jungle, pickups and relics, as well as the fountain barrier unless requested. */
  skipSpawners?: boolean;
  /** For stage fights: disables structure rules, passive gold and duel rules. */
  pveMode?: boolean;
  customShopZone?: ((unit: Unit) => boolean) | null;
  /**
   * In seconds. Negative values count as 0, and a positive one raises the barriers even with
   * skipSpawners.
   */
  fountainBarrierDurationSec?: number;
  /**
   * In seconds, negative values count as 0. If left out, it is the mode's value with a barrier and
   * 0 without one.
   */
  openingIntroDurationSec?: number;
  /**
   * Used as it is, without a copy, so a change to the layout would show in each world that shares
   * it.
   */
  sharedMap?: MapLayout;
  /** Ring walls and structures of this world are added to the shared grid. */
  sharedNavGrid?: NavGrid;
  /** Both teams see everything. */
  disableFogOfWar?: boolean;
}

const DEFAULT_SEED = 20261127;
const HASH_CELL_SIZE = 500;
const HASH_CAPACITY = 1024;

/**
 * A match: all units, the map and one instance of each system, advanced together 30 times a second. It has
 * no clock of its own; a host advances it, gives it orders and collects its events. The rules are functions
 * in the other files of this folder.
 */
export class MatchWorld implements World {
  // Clock and result.
  tick = 0;
  /**
   * Recomputed from tick in each step, so a value written from elsewhere lasts only until the next
   * one.
   */
  timeSec = 0;
  /**
   * Once set, stepTick returns without doing anything. It is set through declareWinner, so that
   * the GameOver event goes out with it.
   */
  winner: PlayTeam | null = null;
  winReason: string | null = null;
  firstBloodTaken = false;
  firstBloodTeam: PlayTeam | null = null;

  // Rules and systems.
  readonly modeId: string;
  readonly mode: ModeRules;
  readonly heroRegistry: HeroRegistry;
  readonly rng: MatchRngStreams;
  /**
   * An object and not a plain number, so that its holders count on from the same value;
   * SkillPrimitives receives it in the constructor.
   */
  readonly ids: WorldIds = { nextRecordId: 1 };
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
  /**
   * Null outside royale modes. The tick uses this, not the mode, to decide whether the ring and
   * the survivor check run.
   */
  readonly royaleZone: RoyaleZone | null;
  readonly ai: BotAgent;

  // Units: all in creation order, heroes in spawn order.
  readonly units: Unit[] = [];
  /**
   * This list and the collections below refer to the same objects as units. Code that adds or
   * removes a unit must keep them in agreement, or loops and lookups by id will disagree about who
   * is in the match.
   */
  readonly heroes: Unit[] = [];
  readonly allStructures: Unit[] = [];
  readonly unitById = new Map<number, Unit>();
  readonly heroByPlayerId = new Map<string, Unit>();
  nextUnitId = 1;

  readonly skipSpawners: boolean;
  readonly pveMode: boolean;
  /**
   * Change it through setCustomShopZone, because the cached shop context holds the zone as well.
   */
  customShopZone: ((unit: Unit) => boolean) | null;

  // Opening.
  readonly openingIntroDurationSec: number;
  readonly fountainBarrierDurationSec: number;
  /**
   * Match time at which the gates open: an intro of 10 and a barrier of 5 give 15. Without a
   * barrier it is 0, whatever the intro.
   */
  readonly fountainBarrierUnlockSec: number;
  readonly fountainRings: Readonly<Record<PlayTeam, FountainBarrierArc>>;
  readonly fountainBarrierObstacleIds: Record<PlayTeam, number | null> = { blue: null, red: null };

  // State of the tick, and reused lists.
  passiveGoldAcc = 0;
  /**
   * Set by whatever changes who can see whom, such as a teleport. The tick clears it just before
   * the update, so code that sets it need not run an update itself.
   */
  visionDirty = false;
  readonly seenMinionVisionCells: number[] = [];
  readonly mutedVisionMinions: MutedMinion[] = [];
  /**
   * This list and the next one are working memory, reused to avoid new arrays in each tick. Their
   * contents mean nothing after the call that filled them, so no reference to them should be kept.
   */
  readonly trapQueryScratch: Unit[] = [];
  readonly collisionScratch: Unit[] = [];
  /** Times of each unit's recent pings. */
  readonly pingCounters = new Map<number, number[]>();
  readonly healthRelicStates: HealthRelicState[];

  // Contexts and callbacks, created on first use and updated in place.
  cachedDamageCtx: DamageCtx | null = null;
  cachedPrimCtx: PrimCtx | null = null;
  cachedShopCtx: ShopCtx | null = null;
  cachedDoctrineCtx: DoctrineStepContext | null = null;
  cachedAutoAttackCb: AutoAttackCallbacks | null = null;
  cachedMinionCb: MinionCallbacks | null = null;
  cachedJungleCb: JungleCallbacks | null = null;
  cachedSpiritFruitCb: SpiritFruitCallbacks | null = null;
  cachedSpiritCrystalCb: SpiritCrystalCallbacks | null = null;

  combatDebugHooks: CombatDebugHooks | null = null;
  /**
   * The innermost running cast of each caster, by unit id. Filled only while debug hooks are set.
   */
  readonly activeCastByCaster = new Map<number, ActiveCastLabel>();

  /**
   * The order of the assignments matters, as several helpers receive the world while it is still
   * incomplete and can read only what has been set by then. A new field that such a helper needs
   * must be assigned before the call.
   */
  constructor(options: MatchWorldOptions = {}) {
    this.modeId = options.modeId ?? 'classic_5v5';
    this.mode = getModeRules(this.modeId);
    // Without a registry of its own, the world uses the shared one, which it then has in common
    // with other worlds created this way.
    this.heroRegistry = options.heroRegistry ?? registerAllHeroKits(sharedHeroRegistry);
    this.skipSpawners = options.skipSpawners ?? false;
    this.pveMode = options.pveMode ?? false;
    this.customShopZone = options.customShopZone ?? null;

    // The ?? operator keeps an explicit 0, which || would replace by the default. With
    // skipSpawners and no value the result is 0; with 5 it is 5; with -3 it is clamped to 0.
    const barrierDefault = this.skipSpawners ? 0 : this.mode.fountainBarrierDurationSec;
    this.fountainBarrierDurationSec = Math.max(0, options.fountainBarrierDurationSec ?? barrierDefault);
    const hasBarrier = this.fountainBarrierDurationSec > 0;
    // Depends on the clamped barrier length, so a request for -3 seconds also gives no default
    // intro. An explicit intro is kept even without a barrier.
    const introDefault = hasBarrier ? this.mode.openingIntroDurationSec : 0;
    this.openingIntroDurationSec = Math.max(0, options.openingIntroDurationSec ?? introDefault);
    // Receives the unfinished world, so both durations must already be set.
    this.fountainBarrierUnlockSec = gatesOpenSec(this);

    // The default here covers a missing seed, and the finite check on the next line covers NaN and
    // infinities.
    const { seed = DEFAULT_SEED } = options;
    this.rng = createMatchRngStreams(Number.isFinite(seed) ? seed : DEFAULT_SEED);
    this.map = options.sharedMap ?? buildMapLayout(this.mode.mapVariant);
    this.navGrid = options.sharedNavGrid ?? new NavGrid(this.map);
    this.fountainRings = {
      blue: getFountainBarrierArc(this.map, 'blue'),
      red: getFountainBarrierArc(this.map, 'red'),
    };
    // Needs the grid and the rings from just above, as the walls become obstacles in the grid.
    if (hasBarrier) raiseFountainBarriers(this);
    this.spatialHash = new SpatialHashGrid(this.map.width, this.map.height, HASH_CELL_SIZE, HASH_CAPACITY);
    this.vision = new VisionSystem(this.map, { disableFogOfWar: options.disableFogOfWar });
    // Gets the counter object itself, so records numbered there and elsewhere in the world do not
    // share an id.
    this.primitives = new SkillPrimitives(this.ids);

    // The order of subscription matters: this listener adds data to events that later listeners read.
    this.events = new EventBus();
    this.objectiveContest = new ObjectiveContestTracker();
    this.events.subscribe((event) => this.objectiveContest.captureEvent(this, event));
    this.minions = new MinionWaveManager(this.map, this.mode);
    this.minionDoctrine = new MinionDoctrine();
    this.structures = new StructureManager(this.map, this.mode);
    bindMinionDoctrineRewards(this);
    this.jungle = new JungleManager(this.map, this.mode);
    this.spiritFruit = new SpiritFruitSpawner(this.map, this.mode);
    this.spiritCrystal = new SpiritCrystalSpawner(this.map, this.mode);
    // The ring is centred on the middle of the map.
    this.royaleZone = this.mode.isRoyaleMode
      ? createRoyaleZone(this.map.width / 2, this.map.height / 2)
      : null;
    this.ai = new BotAgent();
    // Passed in afterwards, since the telemetry belongs to the bots, which are created after the
    // jungle.
    this.jungle.setTelemetry(this.ai.telemetry);
    this.healthRelicStates = createHealthRelicStates(this.map);
    // Stands after the last field assignment, so that it finds the object with its full set of
    // fields.
    fixRecordLayout<MatchWorld>(this, ['tick', 'nextUnitId']);
    // Comes last because placing structures needs the unit maps, the grid and the systems. They
    // take the first ids, before any hero.
    if (!options.skipStructures) spawnMapStructures(this);
  }

  // ---------------------------------------------------------------- queries

  // Properties rather than methods, so that they can be passed to systems and contexts.
  readonly getUnit = (id: number): Unit | undefined => this.unitById.get(id);
  /**
   * Returns the live list, not a copy: it can grow while a caller loops over it, and callers must
   * not reorder it.
   */
  readonly getUnits = (): Unit[] => this.units;
  readonly getHeroes = (): Unit[] => this.heroes;
  readonly getStructures = (): Unit[] => this.allStructures;

  /** Whether the team currently sees the unit. Neutral units are not limited by fog. */
  readonly isUnitVisibleToTeam = (team: Team, unit: Unit): boolean => {
    if (team === unit.team || team === 'neutral') return true;
    // Before the first update the sets say nothing yet, so the unit is tested directly. In stage
    // fights a pending change also leads to the direct test, so that the answer fits the current
    // positions.
    if (!this.vision.hasUpdated || (this.pveMode && this.visionDirty)) {
      return this.vision.canTeamSeeUnit(team, unit, this.units, this.timeSec, this.getUnit).visible;
    }
    return this.vision.getTeamVisibleSet(team).has(unit.id);
  };

  /** Whether a team may aim orders at the unit: a visible one, or a building, whose place everyone knows. */
  readonly isKnownTarget = (team: Team, unit: Unit): boolean =>
    isStructure(unit) || this.isUnitVisibleToTeam(team, unit);

  /**
   * Narrows the team's sight to one unit. A unit hidden from the team stays hidden from each
   * viewer in it; a nearsighted viewer must in addition be able to see the unit by itself, while
   * others share the full sight of the team.
   */
  readonly isUnitVisibleToViewer = (viewer: Unit, unit: Unit): boolean => {
    if (viewer.team === 'neutral' || viewer.team === unit.team) return true;
    if (!this.isUnitVisibleToTeam(viewer.team, unit)) return false;
    // The mask holds one bit per effect; zero here means that the viewer is not nearsighted and
    // the costlier test can be left out.
    if ((viewer.ccMask & CC_FLAGS.nearsight) === 0) return true;
    return this.vision.canSpecificViewerSeeUnit(viewer, unit, this.units, this.timeSec, this.getUnit);
  };

  /**
   * Already bound to this world, so that the tick can hand it to stepCasts as a plain function.
   */
  readonly payForCast: PayCost = (unit, skill) => consumeSkillCostAndCd(this, unit, skill);
  readonly restoreStructureObstacle = (unit: Unit): void => restoreStructureObstacle(this, unit);

  getHeroByPlayerId(playerId: string): Unit | undefined {
    return this.heroByPlayerId.get(playerId);
  }

  getSnapshot(viewerTeam?: PlayTeam | 'all', viewerUnitId?: number): MatchWorldSnapshot {
    return getSnapshot(this, viewerTeam, viewerUnitId);
  }

  // ---------------------------------------------------------------- running

  stepTick(): void {
    stepTick(this);
  }

  /** Removes and returns all events since the last call. They accumulate until then. */
  drainEvents(): MatchEvent[] {
    return this.events.drain();
  }

  /** Only the first result counts. The current tick is completed; no further one follows. */
  declareWinner(team: PlayTeam, reason: string): void {
    // Two nexuses or the last survivors can fall in one tick. This guard lets the first call win
    // and keeps GameOver to a single event.
    if (this.winner) return;
    this.winner = team;
    this.winReason = reason;
    // Sent after both fields are set, so a listener that looks at the world finds the result
    // there.
    this.events.emit({ type: 'GameOver', tick: this.tick, timeSec: this.timeSec, winner: team, reason });
  }

  applyCommand(playerId: string, command: UnitCommand): CommandResult {
    return applyCommand(this, playerId, command);
  }

  applyUnitCommand(unit: Unit, command: UnitCommand): CommandResult {
    return applyUnitCommand(this, unit, command);
  }

  /**
   * Dead units are left out of the grid. It does not follow movement by itself: until the next
   * rebuild, queries find units at their old places.
   */
  rebuildSpatialHash(): void {
    this.spatialHash.rebuildAlive(this.units);
  }

  /** Teleports the unit and cancels its movement. */
  setUnitPosition(unitId: number, x: number, y: number): boolean {
    const unit = this.getUnit(unitId);
    // An unknown id changes nothing and is reported as false.
    if (!unit) return false;
    // The position is taken as given, without a check for walls or the map's edge, so the caller
    // must choose a place where the unit can stand. Grid queries find it there after the next
    // rebuild.
    unit.x = x;
    unit.y = y;
    unit.vx = 0;
    unit.vy = 0;
    // Otherwise the unit would walk on from its new place along the route planned from the old
    // one.
    clearRoute(unit);
    // What the vision system has stored about the unit's place is renewed now; who sees whom
    // follows with the next update, which the flag requests.
    this.vision.updateUnitSpatialVisionMeta(unit, this.timeSec);
    this.visionDirty = true;
    return true;
  }

  // ---------------------------------------------------------------- spawning

  createUnitInternal(options: UnitCreateOptions): Unit {
    return createUnitInternal(this, options);
  }

  spawnHero(options: SpawnHeroOptions): Unit {
    return spawnHero(this, options);
  }

  spawnPveUnit(options: PveUnitSpawnOptions): Unit {
    return spawnPveUnit(this, options);
  }

  removePveUnit(unitId: number): boolean {
    return removePveUnit(this, unitId);
  }

  spawnSummon(options: SummonSpawnOptions): Unit {
    return spawnSummon(this, options);
  }

  /**
   * Null means that no ward was placed, so callers must check before using the result.
   */
  placeWard(
    owner: Unit,
    kind: WardKind,
    x: number,
    y: number,
    durationSec: number,
    range?: number,
  ): Unit | null {
    return placeWard(this, owner, kind, x, y, durationSec, range);
  }

  /**
   * Goes through the spawner instead of creating a unit directly. The tick steps the spawner even
   * with skipSpawners, so plants placed by hand are looked after there too.
   */
  spawnSpiritFruitPlant(x: number, y: number, zone?: SpiritFruitZoneId): Unit {
    return this.spiritFruit.spawnPlantAt(x, y, getSpiritFruitCallbacks(this), zone);
  }

  spawnSpiritCrystal(x: number, y: number): Unit {
    return this.spiritCrystal.spawnCrystalAt(x, y, getSpiritCrystalCallbacks(this));
  }

  /**
   * Null if nothing was summoned.
   */
  summonSiegePioneer(hero: Unit, lane?: LaneId): Unit | null {
    return summonSiegePioneer(this, hero, lane);
  }

  tryConsumePioneerEye(hero: Unit): boolean {
    return tryConsumePioneerEye(this, hero);
  }

  spawnLabTarget(options: LabTargetSpawnOptions): Unit {
    return spawnLabTarget(this, options);
  }

  resetForLab(): void {
    resetForLab(this);
  }

  switchHeroForm(hero: Unit, form: string): boolean {
    return switchHeroForm(this, hero, form);
  }

  // ---------------------------------------------------------------- combat

  getDamageCtx(): DamageCtx {
    return buildDamageCtx(this);
  }

  getPrimCtx(): PrimCtx {
    return buildPrimCtx(this);
  }

  buildShopCtx(): ShopCtx {
    return buildShopCtx(this);
  }

  /**
   * The context is brought up to date for each request, so damage dealt between ticks works as
   * well as damage dealt within one.
   */
  dealDamage(request: DamageRequest): DamageResult {
    return applyDamage(buildDamageCtx(this), request);
  }

  /**
   * The new values end up in the unit itself; the last argument switches off the explanation, and
   * the return value is not used.
   */
  recalcUnitStats(unit: Unit): void {
    computeUnitStats(unit, buildUnitStatContext(this, unit), false);
  }

  /**
   * Runs the same calculation as recalcUnitStats, but asks for the explanation, so the two cannot
   * drift apart. An unknown id gives null.
   */
  explainUnitStats(unitOrId: Unit | number): UnitStatExplanation | null {
    const unit = typeof unitOrId === 'number' ? this.getUnit(unitOrId) : unitOrId;
    return unit ? computeUnitStats(unit, buildUnitStatContext(this, unit), true) : null;
  }

  notifyHeroHarmHero(attacker: Unit, victim: Unit): void {
    notifyHeroHarmHero(this, attacker, victim);
  }

  performBasicAttack(attacker: Unit, target: Unit, forcedCrit?: boolean): void {
    performBasicAttack(this, attacker, target, forcedCrit);
  }

  triggerOnHitProcs(attacker: Unit, target: Unit, attackerRangeType: RangeType): void {
    triggerOnHitProcs(this, attacker, target, attackerRangeType);
  }

  // ---------------------------------------------------------------- shop, barrier, support commander

  setCustomShopZone(inZone: ((unit: Unit) => boolean) | null): void {
    this.customShopZone = inZone;
    // A shop context that already exists would otherwise go on using the old zone. If there is
    // none yet, nothing has to be done, and null becomes undefined because the context marks a
    // missing zone that way.
    if (this.cachedShopCtx) this.cachedShopCtx.customShopZone = inZone ?? undefined;
  }

  isFountainBarrierActive(): boolean {
    return isFountainBarrierActive(this);
  }

  getFountainBarrierRemainingSec(): number {
    return getFountainBarrierRemainingSec(this);
  }

  isUnitFountainBarrierLocked(unit: Unit): boolean {
    return isUnitFountainBarrierLocked(this, unit);
  }

  applyMinionDoctrineCommand(playerId: string, command: DoctrineCommand): DoctrineCommandResult {
    return applyMinionDoctrineCommand(this, playerId, command);
  }

  getMinionDoctrineSnapshot(team: PlayTeam): DoctrineTeamSnapshot {
    return getMinionDoctrineSnapshot(this, team);
  }

  // ---------------------------------------------------------------- combat inspector

  setCombatDebugHooks(hooks: CombatDebugHooks | null): void {
    this.combatDebugHooks = hooks;
    if (!hooks) this.activeCastByCaster.clear();
    if (this.cachedDamageCtx) syncDamageCtxDebugHooks(this, this.cachedDamageCtx);
  }

  isCombatDebugActive(): boolean {
    return this.combatDebugHooks !== null;
  }

  /**
   * Names the running cast so that damage dealt inside the action can be traced to it. If Q at
   * rank 2 triggers W at rank 1, the label is that of W during the inner call, then that of Q
   * again, and is gone at the end. The action must do its work synchronously: a promise would be
   * returned at once and the label removed before it settles.
   */
  runWithActiveCast<T>(caster: Unit, skill: SkillDefinition, rank: number, action: () => T): T {
    // With no hooks set nobody reads the labels, so normal matches skip the bookkeeping.
    if (!this.combatDebugHooks) return action();
    const outer = this.activeCastByCaster.get(caster.id);
    this.activeCastByCaster.set(caster.id, {
      skillId: skill.id,
      label: `[${skill.slot}] ${skill.name} Lv.${rank}`,
    });
    // The finally block also runs when the action throws, so a failing kit leaves no label behind;
    // the error itself passes on to the caller.
    try {
      return action();
    } finally {
      // The outer label is put back if there was one. Otherwise the entry is deleted, or later
      // damage would be credited to a finished cast.
      if (outer) this.activeCastByCaster.set(caster.id, outer);
      else this.activeCastByCaster.delete(caster.id);
    }
  }
}
