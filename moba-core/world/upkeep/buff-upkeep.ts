/*
 * Runs timed effects by comparing the match time with each buff's own schedule. Damage and healing
 * move nextTickAt forward by their interval, and expiry is tested after them, so a tick due at the
 * moment of expiry still happens. Removing a buff marks the stats dirty and leaves the
 * recalculation to the caller.
 */
import { applyDamage } from '#core/combat/damage/apply-damage';
import { applyHeal } from '#core/combat/heals-and-shields';
import { TIME_SLACK } from '#core/model/basics';
import type { BuffEntry, DamageOverTime, HealOverTime } from '#core/model/buffs';
import { hasCc } from '#core/model/crowd-control';
import type { Unit } from '#core/model/unit';
import type { DamageCtx } from '#core/model/world-contexts';
import type { MatchWorld } from '#core/world/match-world';

/**
 * Processes a unit's buffs for one tick: health after a revive, damage and healing over time, expiry. These
 * effects can trigger others that remove buffs during the loop.
 */
export function stepUnitBuffs(world: MatchWorld, unit: Unit, dt: number, damageCtx: DamageCtx): void {
  const now = world.timeSec;
  // Read once, so stasis gained or lost through an effect in this loop counts from the next tick.
  const isInStasis = hasCc(unit, 'stasis');
  // Going backwards keeps the removal of the current buff from skipping one. If an effect removes
  // several, the index can lie past the end, which the empty check below covers.
  for (let i = unit.buffs.length - 1; i >= 0; i--) {
    const buff = unit.buffs[i];
    if (!buff) continue;
    if (buff.key === 'pending_revive_restore') {
      if (now >= buff.expireAt) {
        restoreAfterRevive(unit, buff);
        removeBuff(unit, buff);
      }
      continue;
    }
    // Stasis pauses damage over time by moving both times along. After one second of stasis, a
    // next tick at 10.5 and an expiry at 12 have become 11.5 and 13, so no damage is lost or
    // added.
    if (buff.dot && isInStasis) {
      buff.expireAt += dt;
      buff.dot.nextTickAt += dt;
      continue;
    }
    // The slack lets a tick happen when summed time steps end a tiny fraction below the planned
    // time.
    if (buff.dot && now + TIME_SLACK >= buff.dot.nextTickAt) {
      dealDotTick(world, unit, buff, buff.dot, damageCtx);
      if (!unit.alive) return;
    }
    if (buff.hot && now + TIME_SLACK >= buff.hot.nextTickAt) healTick(world, unit, buff, buff.hot);
    if (now >= buff.expireAt) removeBuff(unit, buff);
  }
}

function restoreAfterRevive(unit: Unit, buff: BuffEntry): void {
  const { stats } = unit;
  // Health ends between 1 and the maximum: a stored 1000 with a maximum of 800 gives 800, and a
  // stored 0 gives 1. Without a stored value it is half the base health.
  unit.hp = Math.min(stats.maxHp, Math.max(1, buff.data?.reviveHp ?? stats.baseHp / 2));
  const mana = buff.data?.reviveMp ?? 0;
  if (unit.resourceType === 'mana' && mana > 0) unit.mp = Math.min(stats.maxMp, unit.mp + mana);
}

function dealDotTick(
  world: MatchWorld,
  unit: Unit,
  buff: BuffEntry,
  dot: DamageOverTime,
  damageCtx: DamageCtx,
): void {
  // An undefined count means damage until the buff expires. At zero the damage stops, but the buff
  // stays until its expiry.
  if (dot.remainingTicks === undefined || dot.remainingTicks > 0) {
    applyDamage(damageCtx, {
      source: world.getUnit(buff.sourceId) ?? null,
      goneSourceId: buff.sourceId,
      target: unit,
      amount: dot.damagePerTick,
      damageType: dot.damageType,
      isAbility: dot.isAbility,
      isDoT: true,
      isProc: true,
      sourceKey: buff.key,
      blockableBySpellShield: false,
      canCrit: false,
    });
    if (!unit.alive) return;
    if (dot.remainingTicks !== undefined) dot.remainingTicks--;
  }
  // Adding to the planned time, not to the current one, prevents drift: a tick due at 10 and
  // handled at 10.03 is followed by one at 10.5 for an interval of 0.5.
  dot.nextTickAt += dot.interval;
}

function healTick(world: MatchWorld, unit: Unit, buff: BuffEntry, hot: HealOverTime): void {
  if (hot.healPerTick > 0) {
    const healer = world.getUnit(buff.sourceId) ?? unit;
    applyHeal(healer, unit, hot.healPerTick, world.timeSec, { events: world.events, tick: world.tick });
  }
  if (hot.manaPerTick && unit.resourceType === 'mana') {
    unit.mp = Math.min(unit.stats.maxMp, unit.mp + hot.manaPerTick);
  }
  hot.nextTickAt += hot.interval;
}

/**
 * The position is looked up again because effects may have moved or already removed the buff; in
 * the latter case nothing changes.
 */
function removeBuff(unit: Unit, buff: BuffEntry): void {
  const index = unit.buffs.indexOf(buff);
  if (index < 0) return;
  unit.buffs.splice(index, 1);
  unit.dirtyStats = true;
}
