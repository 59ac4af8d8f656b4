/*
 * Builds the bundles of values and callbacks through which damage, skill, shop, spell, stat and
 * doctrine rules reach the world. Those for damage, skills and the shop are cached on the world,
 * so their callers share one object each, whose clock is correct as of the latest build call. The
 * others are new objects on each call. Many callbacks read the world when they run, while copied
 * values such as the time have to be refreshed, so callers should fetch a cached context through
 * its build function each time.
 */
import { openImpactWindow } from '#core/content/runes/rune-triggers';
import { isDoomRedSide } from '#core/heroes/kits/kit-effects';
import { distSq } from '#core/kernel/geometry';
import { getDoomScaling } from '#core/lanes/modes/doom-scaling';
import { waveLanesOf } from '#core/lanes/wave-composition';
import type { PlayTeam } from '#core/model/basics';
import type { BlockedTeam } from '#core/model/skills';
import type { Unit } from '#core/model/unit';
import type {
  DamageCtx,
  DelayedZoneSpec,
  DoctrineStepContext,
  PrimCtx,
  ShopCtx,
  SpellCtx,
  UnitStatContext,
} from '#core/model/world-contexts';
import { emitDoctrineNotice, heroRoleLookup } from '#core/world/doctrine-bridge';
import { alertMinionsOfAttack, onHeroDamagedHero, onHeroSpellOnHero } from '#core/world/fighting/hero-harm';
import { dispatchPostDamageHooks } from '#core/world/fighting/post-damage';
import { handleUnitDeath } from '#core/world/fighting/unit-deaths';
import { enforceFountainBarrierForUnit } from '#core/world/fountain-barrier';
import type { MatchWorld } from '#core/world/match-world';
import { placeWard } from '#core/world/orders/place-ward';

/*
 * The contexts that the world passes to the rules. Those for damage, skills, shop and support commander are
 * created on first use and updated in place afterwards, because they are needed for every hit.
 */

/** Units within this distance of a changed obstacle recalculate their paths. */
const REPLAN_MARGIN = 1200;
const OWN_FOUNTAIN_RADIUS = 2000;
const ITEM_DASH_SPEED = 1200;

/**
 * Time, tick and the first blood flag are copies, so they are refreshed on each call; the gold,
 * experience and respawn settings keep their values from the first call.
 */
export function buildDamageCtx(world: MatchWorld): DamageCtx {
  world.cachedDamageCtx ??= createDamageCtx(world);
  const ctx = world.cachedDamageCtx;
  ctx.tick = world.tick;
  ctx.timeSec = world.timeSec;
  ctx.firstBloodTaken = world.firstBloodTaken;
  return ctx;
}

/** Adds the hooks of the attached inspector to the damage context, or removes them. */
export function syncDamageCtxDebugHooks(world: MatchWorld, ctx: DamageCtx): void {
  // buildDamageCtx does not repeat this for an existing context, so it must be called again when
  // the inspector changes. Without hooks the fields become undefined, which clears earlier ones.
  const hooks = world.combatDebugHooks;
  ctx.onDamageTrace = hooks?.onDamageTrace;
  ctx.resolveUnitBreakdownKey = hooks?.resolveUnitBreakdownKey;
  ctx.getActiveCastLabel = hooks ? (casterId) => world.activeCastByCaster.get(casterId) : undefined;
}

export function buildPrimCtx(world: MatchWorld): PrimCtx {
  world.cachedPrimCtx ??= createPrimCtx(world);
  const ctx = world.cachedPrimCtx;
  // Only the clock is refreshed. The grid, spatial hash and unit list are references taken at the
  // first call, so the world must change them in place rather than replace them.
  ctx.tick = world.tick;
  ctx.timeSec = world.timeSec;
  return ctx;
}

export function buildShopCtx(world: MatchWorld): ShopCtx {
  // Called even when the shop context exists already: that context holds the same damage context,
  // and this refreshes its time.
  const damageCtx = buildDamageCtx(world);
  world.cachedShopCtx ??= createShopCtx(world, damageCtx);
  world.cachedShopCtx.timeSec = world.timeSec;
  return world.cachedShopCtx;
}

/** Created for each summoner spell. */
export function buildSpellCtx(world: MatchWorld): SpellCtx {
  const { mode } = world;
  return {
    timeSec: world.timeSec,
    bannedSpells: new Set(mode.bannedSpells),
    isTrainingMode: mode.isTrainingMode,
    smiteCdMult: mode.smiteCdMult,
    aramClarityCd: mode.aramClarityCd,
    primitives: world.primitives,
    primCtx: buildPrimCtx(world),
    damageCtx: buildDamageCtx(world),
    getUnit: world.getUnit,
    getUnits: world.getUnits,
    isTargetVisible: world.isUnitVisibleToTeam,
    // A teleport moves the unit between vision updates, so its bush and layer are recalculated at
    // once and the vision is marked as outdated.
    onTeleportArrive: (unit) => {
      world.vision.updateUnitSpatialVisionMeta(unit, world.timeSec);
      world.visionDirty = true;
    },
    onHeroHarmHero: (attacker, victim) => onHeroSpellOnHero(world, attacker, victim),
  };
}

/** Created for each recomputation of stats. */
export function buildUnitStatContext(world: MatchWorld, unit: Unit): UnitStatContext {
  const { mode, jungle } = world;
  const { team } = unit;
  // Reads the layer stored on the unit, so inRiver is only as fresh as the unit's latest position
  // update.
  const context: UnitStatContext = {
    timeSec: world.timeSec,
    teamDragonStacks: team === 'neutral' ? undefined : jungle.teamDragonCounts[team],
    urfMode: mode.urfMode,
    aramMeleeMrBonus: mode.aramMeleeMrBonus,
    inRiver: unit.visionLayer === 0,
    inOwnFountain2000: team !== 'neutral' && isNearFountain(world, unit, team, OWN_FOUNTAIN_RADIUS),
  };
  // For units outside this case the doom fields stay undefined. A missing tier counts as 1.
  if (isDoomRedSide(world, unit)) {
    const doom = getDoomScaling(mode.doomTier ?? 1);
    context.doomStatMult = doom.statMult;
    context.doomGrowthPerMin = doom.growthPerMin;
    context.doomCdrBonus = doom.cdrBonus;
  }
  return context;
}

export function isNearFountain(world: MatchWorld, unit: Unit, team: PlayTeam, radius: number): boolean {
  const fountain = world.map.fountain[team];
  return distSq(fountain.x, fountain.y, unit.x, unit.y) <= radius * radius;
}

/** Its time and wave fields are updated every tick. */
export function createDoctrineStepContext(world: MatchWorld): DoctrineStepContext {
  const { mode } = world;
  // Looked up at each question, so a change of controller shows at once. A hero without a player
  // id has no seat: both flags are false and the tier is undefined.
  const seatOf = (hero: Unit) => (hero.playerId === undefined ? undefined : world.ai.getSeat(hero.playerId));
  return {
    timeSec: world.timeSec,
    dt: 0,
    nextWaveInSec: 0,
    waveNumber: 0,
    firstWaveSec: mode.firstWaveSec,
    waveLanes: waveLanesOf(world.map, mode),
    isTrainingMode: mode.isTrainingMode,
    teamSize: mode.teamSize,
    units: world.heroes,
    fountainPos: world.map.fountain,
    getHeroRole: heroRoleLookup(world),
    isHeroBot: (hero) => seatOf(hero)?.controller === 'BOT',
    isHeroAiTakeover: (hero) => seatOf(hero)?.controller === 'AI_TAKEOVER',
    getBotTier: (hero) => seatOf(hero)?.tier,
    onNotice: (notice) => emitDoctrineNotice(world, notice, world.tick, world.timeSec),
  };
}

function createDamageCtx(world: MatchWorld): DamageCtx {
  const { mode } = world;
  const ctx: DamageCtx = {
    tick: world.tick,
    timeSec: world.timeSec,
    events: world.events,
    units: world.units,
    getUnit: world.getUnit,
    firstBloodTaken: world.firstBloodTaken,
    // The context has only a copy of the flag. Setting both keeps a second kill before the next
    // buildDamageCtx call from also seeing it as untaken.
    markFirstBlood: () => {
      world.firstBloodTaken = true;
      ctx.firstBloodTaken = true;
    },
    goldMult: mode.goldMult,
    xpMult: mode.xpMult,
    maxRespawnSec: mode.maxRespawnSec,
    maxRespawnMult: mode.maxRespawnMult,
    hasElderDragonBuff: (unit) => world.jungle.hasElderBuff(unit, world.timeSec),
    // The totals are read only for the two playing teams; neutral is answered with 0 before the
    // lookup.
    getTeamDragonTotal: (team) => (team === 'neutral' ? 0 : world.jungle.teamDragonTotal[team]),
    onHeroHarmHero: (attacker, victim, request) => onHeroDamagedHero(world, attacker, victim, request),
    onPostDamageHooks: (request, result) => dispatchPostDamageHooks(world, request, result),
    onUnitDeath: (victim, killer, assisters, request) =>
      handleUnitDeath(world, victim, killer, assisters, request),
    isUnitVisibleToTeam: world.isUnitVisibleToTeam,
  };
  syncDamageCtxDebugHooks(world, ctx);
  return ctx;
}

function createPrimCtx(world: MatchWorld): PrimCtx {
  return {
    world,
    ids: world.ids,
    tick: world.tick,
    timeSec: world.timeSec,
    navGrid: world.navGrid,
    spatialHash: world.spatialHash,
    events: world.events,
    units: world.units,
    getUnit: world.getUnit,
    zeroSkillCost: world.mode.zeroSkillCost,
    isPointVisibleToTeam: (team, x, y) => world.vision.isPointVisibleToTeam(team, x, y),
    isUnitVisibleToTeam: world.isUnitVisibleToTeam,
    isUnitVisibleToViewer: world.isUnitVisibleToViewer,
    // The barrier is applied first, at the place where the movement ended; vision is marked as
    // outdated because the unit has moved.
    onMobilityEnd: (unit) => {
      enforceFountainBarrierForUnit(world, unit);
      openImpactWindow(unit, world.timeSec);
      world.visionDirty = true;
    },
    onInvalidatePaths: (team, x, y, radius) => invalidatePaths(world, team, x, y, radius),
    onTargetedHostileCast: (caster, target) => alertMinionsOfAttack(world, caster, target),
  };
}

/**
 * Only marks units and computes no path itself. The distance is taken from the unit, not its
 * route: with a radius of 300 the reach is 1500, so a walking unit at 1400 is marked and one at
 * 1600 is not.
 */
function invalidatePaths(world: MatchWorld, team: BlockedTeam, x: number, y: number, radius: number): void {
  const reach = radius + REPLAN_MARGIN;
  for (const unit of world.units) {
    if (!unit.alive || unit.moveWaypoints.length === 0 || (team !== 'all' && unit.team !== team)) continue;
    if (distSq(unit.x, unit.y, x, y) <= reach * reach) unit.pathDirty = true;
  }
}

function createShopCtx(world: MatchWorld, damageCtx: DamageCtx): ShopCtx {
  return {
    timeSec: world.timeSec,
    fountainPos: world.map.fountain,
    isAramMode: world.mode.isAramShopLock,
    allowAnywhereShop: world.mode.isTrainingMode,
    customShopZone: world.customShopZone ?? undefined,
    // The shop rules only learn whether a ward was placed; null becomes false.
    placeWard: (unit, kind, x, y, lifetimeSec, range) =>
      placeWard(world, unit, kind, x, y, lifetimeSec, range) !== null,
    activateScanner: (unit, durationSec, radius) => {
      // Vision is kept only for the two playing teams, so a neutral unit cannot start a sweep.
      if (unit.team === 'neutral') return;
      world.vision.activateScanner(unit.id, unit.team, durationSec, radius, world.timeSec);
    },
    getUnit: world.getUnit,
    getUnits: world.getUnits,
    isTargetVisible: world.isUnitVisibleToTeam,
    damageCtx,
    dashUnit: (unit, x, y, _unused, onDone) => {
      // A wall calls both hooks, the fountain barrier only the one for collisions.
      let isDone = false;
      // Runs the callback once even if both hooks fire: the first call sets the flag and the
      // second finds it set.
      const finish = () => {
        if (!isDone) onDone?.();
        isDone = true;
      };
      world.primitives.startDash(unit, {
        sourceSkillId: 'i_protobelt',
        targetX: x,
        targetY: y,
        speed: ITEM_DASH_SPEED,
        ignoresTerrain: 'none',
        // Otherwise a unit at the end point would permanently push the hero back.
        ignoresUnitCollision: true,
        onArrive: finish,
        onWallCollide: finish,
      });
    },
    scheduleDelayedZone: (spec) => scheduleDelayedZone(world, spec),
  };
}

/**
 * Uses an area as a timer: it is given no effect on units here, and the spec's onComplete does the
 * work when the area expires.
 */
function scheduleDelayedZone(world: MatchWorld, spec: DelayedZoneSpec): void {
  world.primitives.spawnArea(buildPrimCtx(world), {
    key: spec.key,
    ownerId: spec.ownerId,
    team: spec.team,
    shape: 'circle',
    x: spec.x,
    y: spec.y,
    radius: spec.radius,
    delaySec: spec.delaySec,
    durationSec: 0,
    tickIntervalSec: 1,
    targetFilter: 'all',
    onExpire: () => {
      // Updates the shop context's time, which the effect reads.
      buildShopCtx(world);
      spec.onComplete();
    },
  });
}
