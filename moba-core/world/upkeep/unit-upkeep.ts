/*
 * Advances everything on a unit that depends on time, in a fixed order. Dead units leave early,
 * except that dead heroes still run cooldowns and wait for respawn, and expired wards and summons
 * leave before any effect is processed. Control effects, shields and buffs come before channels,
 * cooldowns and regeneration. Steps that change stats only mark them dirty, and one recalculation
 * at the end covers them all.
 */
import { stepCcExpiry } from '#core/combat/crowd-control-effects';
import { applyHeal, stepUnitShields } from '#core/combat/heals-and-shields';
import { refreshHomeSpeed } from '#core/combat/stat-sources';
import { applyBuff } from '#core/content/buffs/apply-buff';
import { clearShopUndo } from '#core/content/items/shop-undo';
import { isUnitInShopZone } from '#core/content/items/shop-zone';
import { openImpactWindow } from '#core/content/runes/rune-triggers';
import { TICK_DT } from '#core/model/basics';
import { hasCc } from '#core/model/crowd-control';
import type { Unit } from '#core/model/unit';
import type { DamageCtx, ShopCtx } from '#core/model/world-contexts';
import { buildUnitStatContext, isNearFountain } from '#core/world/combat-contexts';
import type { MatchWorld } from '#core/world/match-world';
import { retireWard } from '#core/world/orders/place-ward';
import { tickUnitCooldowns } from '#core/world/orders/skill-costs';
import { isRespawnDue, respawnHero } from '#core/world/spawning/respawn';
import { stepUnitBuffs } from '#core/world/upkeep/buff-upkeep';

const ENERGY_PER_SEC = 10;
const ARAM_MANA_REGEN_MULT = 2;
/**
 * Beyond this distance, a hero counts as having left the fountain, in modes where shopping is then
 * forbidden until death.
 */
const LEFT_FOUNTAIN_RADIUS = 1100;

/**
 * Radius in world units, times in seconds and bonuses as fractions, so 0.45 is passed on as the
 * movement speed modifier msPct.
 */
const HOMEGUARD = {
  radius: 950,
  buffSec: 7,
  /** Applies after the barrier opens, and again from the middle of the match. */
  openingSec: 40,
  openingBonus: 0.45,
  lateFromSec: 840,
  lateBonus: 0.5,
  lateGrowth: 0.5,
  lateGrowthSec: 1560,
};

/** Updates one unit for a tick: expiry, regeneration, cooldowns and its passive. */
export function stepUnitUpkeep(
  world: MatchWorld,
  unit: Unit,
  shopCtx: ShopCtx,
  damageCtx: DamageCtx,
  isWholeSecond: boolean,
): void {
  const isHero = unit.kind === 'hero';
  if (!unit.alive) {
    if (isHero) stepDeadHero(world, unit, shopCtx, isWholeSecond);
    return;
  }
  if (isExpired(world, unit)) return;
  const now = world.timeSec;
  // Remembered before control effects expire, so the comparison after that step notices stealth
  // that ended in it and opens the impact window once.
  const wasHidden = hasCc(unit, 'stealth');
  if (unit.ccs.length > 0 || unit.z !== 0) stepCcExpiry(unit, now, world.getUnit);
  if (wasHidden && !hasCc(unit, 'stealth')) openImpactWindow(unit, now);
  if (unit.shields.length > 0) stepUnitShields(unit, now, TICK_DT);
  if (unit.buffs.length > 0) stepUnitBuffs(world, unit, TICK_DT, damageCtx);
  const channel = unit.channelState;
  if (channel && now >= channel.endTime) {
    // Cleared before the callback, so a new channel started by onComplete is not wiped out.
    unit.channelState = null;
    channel.onComplete?.();
  }
  if (isHero || unit.skills) tickUnitCooldowns(world, unit, TICK_DT, shopCtx, isWholeSecond);
  if (isHero) unit.heroDef?.passive?.onTick?.(world, unit, TICK_DT);
  if (isHero || unit.kind === 'minion') regenerateHealth(unit, now);
  if (isHero) stepHeroUpkeep(world, unit, shopCtx);
  // Home speed is refreshed once a second and stands before the recalculation, so a change it
  // marks is applied in the same tick.
  if (isHero && isWholeSecond) refreshHomeSpeed(unit, buildUnitStatContext(world, unit));
  if (unit.dirtyStats) world.recalcUnitStats(unit);
}

function stepDeadHero(world: MatchWorld, hero: Unit, shopCtx: ShopCtx, isWholeSecond: boolean): void {
  tickUnitCooldowns(world, hero, TICK_DT, shopCtx, isWholeSecond);
  if (isRespawnDue(world, hero)) respawnHero(world, hero);
  else hero.heroDef?.passive?.onDeadTick?.(world, hero, TICK_DT);
}

/** Wards, summoned units and flags whose time is up are removed without a death. */
function isExpired(world: MatchWorld, unit: Unit): boolean {
  // Both ways out of this branch return, so a ward's life depends on its ward data alone.
  if (unit.wardData && unit.kind === 'ward') {
    // A ward that somebody teleports to stays until the arrival.
    if (world.timeSec < unit.wardData.expireAt || hasCc(unit, 'invulnerable')) return false;
    world.vision.unregisterWard(unit.wardData.ownerId, unit.id, unit.wardData.kind);
    retireWard(world, unit, 'expired');
    return true;
  }
  if (!unit.summonData || world.timeSec < unit.summonData.expireAt) return false;
  // Setting alive to false is enough for removal: pruneDeadTransientUnits later takes the unit out
  // of the lists.
  unit.alive = false;
  unit.hp = 0;
  return true;
}

function regenerateHealth(unit: Unit, now: number): void {
  const { hpRegen5, maxHp } = unit.stats;
  // The stat is an amount per five seconds, so 10 heals 2 a second, scaled to the tick. There is
  // no healing source, and a unit at full health is skipped.
  if (hpRegen5 > 0 && unit.hp < maxHp) applyHeal(null, unit, (hpRegen5 / 5) * TICK_DT, now);
}

function stepHeroUpkeep(world: MatchWorld, hero: Unit, shopCtx: ShopCtx): void {
  regenerateResource(world, hero);
  // Purchases can be undone only while the hero stays in the shop zone; the first tick outside
  // empties the list.
  if (hero.undoStack.length > 0 && !isUnitInShopZone(hero, shopCtx)) clearShopUndo(hero);
  const { team } = hero;
  if (team === 'neutral') return;
  if (world.mode.isAramShopLock) {
    // Once set, the flag is not cleared here when the hero walks back.
    if (!isNearFountain(world, hero, team, LEFT_FOUNTAIN_RADIUS)) hero.leftFountainSinceRespawn = true;
  } else if (!world.skipSpawners && world.mode.fountainHeals) {
    const bonus = homeguardBonus(world);
    // The buff is applied on every tick spent within the radius, so the last application comes as
    // the hero leaves.
    if (bonus > 0 && isNearFountain(world, hero, team, HOMEGUARD.radius)) grantHomeguard(world, hero, bonus);
  }
}

function grantHomeguard(world: MatchWorld, hero: Unit, bonus: number): void {
  applyBuff(hero, {
    key: 'homeguard_ms',
    sourceId: hero.id,
    now: world.timeSec,
    duration: HOMEGUARD.buffSec,
    ghosted: true,
    modifiers: { msPct: bonus },
  });
}

function regenerateResource(world: MatchWorld, hero: Unit): void {
  const { mpRegen5, maxMp } = hero.stats;
  if (hero.mp >= maxMp) return;
  if (hero.resourceType === 'mana' && mpRegen5 > 0) {
    // A regeneration of 25 gives 5 mana a second, or 10 in the aram mode. Energy below ignores
    // this stat and returns at a fixed rate.
    const mult = world.mode.id === 'aram' ? ARAM_MANA_REGEN_MULT : 1;
    hero.mp = Math.min(maxMp, hero.mp + (mpRegen5 / 5) * mult * TICK_DT);
  } else if (hero.resourceType === 'energy') {
    hero.mp = Math.min(maxMp, hero.mp + ENERGY_PER_SEC * TICK_DT);
  }
}

/** Movement speed for heroes leaving their fountain: at the start of the match, and later increasing with time. */
function homeguardBonus(world: MatchWorld): number {
  const now = world.timeSec;
  const opening = world.fountainBarrierUnlockSec;
  if (now >= HOMEGUARD.lateFromSec) {
    // Growth is linear up to its cap. At second 1620, 780 of 1560 seconds have passed, which adds
    // 0.25 for a bonus of 0.75; from second 2400 it stays at 1.
    const growth = ((now - HOMEGUARD.lateFromSec) / HOMEGUARD.lateGrowthSec) * HOMEGUARD.lateGrowth;
    return HOMEGUARD.lateBonus + Math.min(HOMEGUARD.lateGrowth, growth);
  }
  // With a barrier opening at second 15, the bonus is 0.45 from 15 to 55 inclusive, then 0 until
  // the late phase.
  return now >= opening && now <= opening + HOMEGUARD.openingSec ? HOMEGUARD.openingBonus : 0;
}
