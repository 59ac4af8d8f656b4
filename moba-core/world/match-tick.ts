/*
 * Advances a match by one fixed step, running orders, upkeep, movement, sight, attacks, map
 * systems, bots and the winner check in a set sequence. The phases talk to each other through the
 * world object: the unit list, the spatial hash and the visionDirty flag. The motion and map
 * phases rebuild the hash after they move or add units, so that later queries find them. The
 * primitive, shop and damage contexts are prepared once per step and handed down.
 */
import { resolveUnitSeparation } from '#core/collision/unit-separation';
import { stepAutoAttack } from '#core/combat/auto-attacks';
import { applyDamage } from '#core/combat/damage/apply-damage';
import { removeBuffsWhere } from '#core/combat/unit-loadout';
import { applyBuff } from '#core/content/buffs/apply-buff';
import { distSq } from '#core/kernel/geometry';
import { checkDuelWinCondition } from '#core/lanes/modes/duel-rules';
import { stepRoyaleZone } from '#core/map/royale-ring';
import { TICK_DT, TICKS_PER_SECOND } from '#core/model/basics';
import type { RoyaleZone } from '#core/model/map-layout';
import type { Unit } from '#core/model/unit';
import { isStructure } from '#core/model/unit-kinds';
import type { DamageCtx, PrimCtx, ShopCtx } from '#core/model/world-contexts';
import { VISION_CONFIG } from '#core/vision/vision-config';
import {
  buildDamageCtx,
  buildPrimCtx,
  buildShopCtx,
  createDoctrineStepContext,
} from '#core/world/combat-contexts';
import { getAutoAttackCallbacks } from '#core/world/fighting/attack-hits';
import {
  enforceFountainBarrierForUnit,
  isFountainBarrierActive,
  syncFountainBarrierLifecycle,
} from '#core/world/fountain-barrier';
import { stepHealthRelics } from '#core/world/health-relics';
import type { MatchWorld } from '#core/world/match-world';
import { stepUnitWalkMovement } from '#core/world/movement/walking';
import { flushAllBufferedCommands } from '#core/world/orders/order-flush';
import { stepPendingCasts } from '#core/world/orders/pending-casts';
import { checkRoyaleSurvivors } from '#core/world/royale-survivors';
import {
  getJungleCallbacks,
  getMinionCallbacks,
  getSpiritCrystalCallbacks,
  getSpiritFruitCallbacks,
} from '#core/world/system-callbacks';
import { stepPassiveGold } from '#core/world/upkeep/passive-income';
import { pruneDeadTransientUnits } from '#core/world/upkeep/prune-units';
import { refreshSightAndTraps } from '#core/world/upkeep/traps';
import { stepUnitUpkeep } from '#core/world/upkeep/unit-upkeep';
import { runOptimizedVisionUpdate } from '#core/world/upkeep/vision-upkeep';

/**
 * One step of 1/30 s. The order of the calls is a rule of the game: all hosts use it, and the same seed and
 * orders must give the same match everywhere.
 */
export function stepTick(world: MatchWorld): void {
  // A decided match is frozen: the clock and the units stay as the deciding tick left them, even
  // if the host keeps calling.
  if (world.winner) return;
  world.tick++;
  // Derived from the tick count, so rounding errors of repeated additions cannot pile up: tick 45
  // gives exactly 1.5.
  world.timeSec = world.tick / TICKS_PER_SECOND;
  // True on ticks 30, 60, 90 and so on. The counter has already been raised, so tick 0 is not
  // tested here.
  const isWholeSecond = world.tick % TICKS_PER_SECOND === 0;
  const primCtx = buildPrimCtx(world);
  const shopCtx = buildShopCtx(world);
  const damageCtx = buildDamageCtx(world);

  syncFountainBarrierLifecycle(world);
  stepOrdersAndCasts(world, primCtx);
  stepAllUpkeep(world, shopCtx, damageCtx, isWholeSecond);
  stepMotion(world, primCtx);
  refreshSightAndTraps(world);
  // Movement and traps may have changed who sees whom; the phases below should ask about sight as
  // it is after this tick's movement.
  if (world.visionDirty) updateVision(world);
  stepAttacks(world);
  world.primitives.stepMissiles(primCtx, TICK_DT);
  world.primitives.stepAreas(primCtx);
  stepMapSystems(world, primCtx, damageCtx, isWholeSecond);
  if (world.royaleZone) stepRing(world, world.royaleZone, damageCtx, isWholeSecond);
  // The phases since the first update can set the flag again, so sight may be computed twice in
  // one tick. Without changes it still runs on multiples of updateEveryTicks.
  if (world.visionDirty || world.tick % VISION_CONFIG.updateEveryTicks === 0) updateVision(world);
  world.ai.step(world);
  stepDoctrine(world);
  // Dead transient units can stay in the list for up to a second, so loops over units must check
  // alive where it matters.
  if (isWholeSecond) pruneDeadTransientUnits(world);
  checkWinner(world);
}

/** An order that waited for a cast ending now is carried out in the same tick. */
function stepOrdersAndCasts(world: MatchWorld, primCtx: PrimCtx): void {
  flushAllBufferedCommands(world);
  world.primitives.stepCasts(primCtx, world.payForCast);
  // stepCasts may just have ended the cast that blocked an order. Without this second flush the
  // order would wait for the one in stepMotion, after upkeep.
  flushAllBufferedCommands(world);
  world.primitives.stepTerrainWalls(primCtx);
}

/** Units created during the loop are included. */
function stepAllUpkeep(
  world: MatchWorld,
  shopCtx: ShopCtx,
  damageCtx: DamageCtx,
  isWholeSecond: boolean,
): void {
  const { units } = world;
  for (let i = 0; i < units.length; i++) stepUnitUpkeep(world, units[i]!, shopCtx, damageCtx, isWholeSecond);
}

/**
 * Velocities are cleared first, so a unit that nothing moves this tick does not keep its last one.
 * Separation comes after both kinds of movement because it has to work on the positions they
 * produce.
 */
function stepMotion(world: MatchWorld, primCtx: PrimCtx): void {
  const { units } = world;
  for (let i = 0; i < units.length; i++) {
    const unit = units[i]!;
    unit.vx = 0;
    unit.vy = 0;
  }
  world.primitives.stepUnitMotions(primCtx, TICK_DT);
  flushAllBufferedCommands(world);
  // Later ticks start with the grid that stepMapSystems left behind. The first tick has no such
  // grid, and walking needs one.
  if (world.tick <= 1) world.rebuildSpatialHash();
  stepUnitWalkMovement(world, TICK_DT);
  stepPendingCasts(world);
  world.rebuildSpatialHash();
  // Both results are stored before they are combined: with the calls written directly around the
  // || operator, the fountain check would be skipped whenever separation had moved a unit.
  const wasSeparated = separateUnits(world);
  const wasHeldBack = holdHeroesAtFountain(world);
  if (wasSeparated || wasHeldBack) world.rebuildSpatialHash();
}

function separateUnits(world: MatchWorld): boolean {
  return resolveUnitSeparation(world.units, world.spatialHash, world.navGrid, world.collisionScratch, 1);
}

/**
 * Runs after separation, which could push a locked hero across the barrier. The loop goes on after
 * the first correction, so that each locked unit is held back.
 */
function holdHeroesAtFountain(world: MatchWorld): boolean {
  if (!isFountainBarrierActive(world)) return false;
  let moved = false;
  for (const unit of world.units) {
    if (unit.customState._fountainBarrierLocked && enforceFountainBarrierForUnit(world, unit)) moved = true;
  }
  return moved;
}

/** The flag is cleared first, so that changes during the update trigger another one. */
function updateVision(world: MatchWorld): void {
  world.visionDirty = false;
  runOptimizedVisionUpdate(world);
}

/**
 * A unit that dies earlier in this loop misses its turn, because alive is read when the loop
 * reaches it. The order of the list therefore affects the outcome.
 */
function stepAttacks(world: MatchWorld): void {
  const callbacks = getAutoAttackCallbacks(world);
  const { units } = world;
  for (let i = 0; i < units.length; i++) {
    const unit = units[i]!;
    if (unit.alive && mayAttack(unit)) stepAutoAttack(unit, TICK_DT, callbacks);
  }
}

/** Turrets have their own attack rules, and monsters without a target need no timing. */
function mayAttack(unit: Unit): boolean {
  if (unit.kind === 'ward' || unit.kind === 'flag' || isStructure(unit)) return false;
  const { targetId, phase, cooldownRemaining } = unit.autoAttack;
  // One remaining reason is enough for a monster: with no target but 0.4 s of cooldown left it is
  // still stepped, until the timer has run out.
  return unit.kind !== 'monster' || targetId !== null || phase !== 'idle' || cooldownRemaining > 0;
}

/** Jungle, fruit and crystals share a random stream, so their order matters. */
function stepMapSystems(
  world: MatchWorld,
  primCtx: PrimCtx,
  damageCtx: DamageCtx,
  isWholeSecond: boolean,
): void {
  const { timeSec, tick, units, primitives, skipSpawners } = world;
  const { jungle: rng } = world.rng;
  const { telemetry } = world.ai;
  if (!skipSpawners) {
    world.minions.step(timeSec, TICK_DT, units, getMinionCallbacks(world));
    world.jungle.step(
      timeSec,
      TICK_DT,
      isWholeSecond,
      rng,
      getJungleCallbacks(world),
      primitives,
      primCtx,
      damageCtx,
      telemetry,
    );
  }
  world.objectiveContest.observeTrackedUnits(world);
  // Fruit and crystals are stepped even without spawners, with the last argument false, since
  // single ones can also be placed through the world's spawn methods.
  world.spiritFruit.step(timeSec, tick, rng, getSpiritFruitCallbacks(world), !skipSpawners);
  world.spiritCrystal.step(timeSec, tick, rng, getSpiritCrystalCallbacks(world), !skipSpawners);
  if (!skipSpawners && world.healthRelicStates.length > 0) stepHealthRelics(world, primCtx);
  // Units created above are missing from the grid until this rebuild, and the separation below
  // looks for neighbours in it.
  world.rebuildSpatialHash();
  if (!skipSpawners && separateUnits(world)) world.rebuildSpatialHash();
  if (world.pveMode) return;
  world.structures.step(
    timeSec,
    TICK_DT,
    tick,
    units,
    primitives,
    primCtx,
    damageCtx,
    world.events,
    world.isUnitVisibleToTeam,
    world.restoreStructureObstacle,
    telemetry,
  );
  stepPassiveGold(world, TICK_DT);
}

/**
 * This key marks the buff, finds it again for removal and labels the damage, so the three uses
 * must stay equal.
 */
const RING_POISON = 'royale_poison';

/** The ring shrinks continuously and deals damage once a second. */
function stepRing(world: MatchWorld, ring: RoyaleZone, damageCtx: DamageCtx, isWholeSecond: boolean): void {
  stepRoyaleZone(ring, TICK_DT);
  if (!isWholeSecond) return;
  const { centerX, centerY, currentRadius, dpsMaxHpPct } = ring;
  for (const hero of world.heroes) {
    // Squares are compared to avoid a root, and the edge counts as inside: with radius 1000, a
    // hero 600 and 800 units off the centre gives 1000000 on both sides. Dead heroes lose the buff
    // too.
    if (!hero.alive || distSq(centerX, centerY, hero.x, hero.y) <= currentRadius * currentRadius) {
      removeBuffsWhere(hero, ({ key }) => key === RING_POISON);
      continue;
    }
    // Has no effect of its own: it shows the player why the hero loses health.
    applyBuff(hero, { key: RING_POISON, sourceId: 0, now: world.timeSec });
    // A whole second's damage at once, hence no TICK_DT. The rate is a fraction: 3000 maximum
    // health at 0.05 loses 150.
    applyDamage(damageCtx, {
      source: null,
      target: hero,
      amount: hero.stats.maxHp * dpsMaxHpPct,
      damageType: 'true',
      ignoresShield: true,
      isDoT: true,
      sourceKey: RING_POISON,
      dotKind: 'poison',
      canCrit: false,
    });
  }
}

/**
 * The context is created once and these fields are overwritten each tick. The waves have already
 * been stepped by then, so the countdown and the wave number are those of this tick.
 */
function stepDoctrine(world: MatchWorld): void {
  world.cachedDoctrineCtx ??= createDoctrineStepContext(world);
  const ctx = world.cachedDoctrineCtx;
  ctx.timeSec = world.timeSec;
  ctx.dt = TICK_DT;
  ctx.nextWaveInSec = world.minions.getNextWaveInSec(world.timeSec);
  ctx.waveNumber = world.minions.getWaveNumber();
  world.minionDoctrine.step(ctx);
}

/**
 * The winner is tested twice because an earlier phase may have decided the match, and so may the
 * royale check just before the duel rules.
 */
function checkWinner(world: MatchWorld): void {
  if (world.pveMode || world.winner) return;
  if (world.royaleZone) checkRoyaleSurvivors(world, world.royaleZone);
  if (!world.mode.duelWinConditions || world.winner) return;
  const { firstTowerKillerTeam } = world.structures;
  const decision = checkDuelWinCondition(world.units, world.firstBloodTeam, firstTowerKillerTeam);
  if (decision) world.declareWinner(decision.winner, decision.reason);
}
