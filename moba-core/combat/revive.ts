import { applyCc } from '#core/combat/crowd-control-effects';
import { clearAllOrders } from '#core/combat/standing-orders';
import { addBuffEntry, findBuffByKey, holdsItem, removeBuffsWhere } from '#core/combat/unit-loadout';
import type { BuffReviveProtection } from '#core/model/buffs';
import { rebuildCcMask } from '#core/model/crowd-control';
import type { Unit } from '#core/model/unit';
import type { DamageCtx } from '#core/model/world-contexts';

const REVIVE_ITEM = 'i_ga';
const REVIVE_ITEM_COOLDOWN_SEC = 300;
const REVIVE_ITEM_STASIS_SEC = 4;
const REVIVE_ITEM_HEALTH = 0.5;
const REVIVE_ITEM_MANA = 0.3;

/**
 * Saves a hero from a lethal hit, by a revive buff or else by the revive item. True: it now stands in
 * stasis with 1 health and comes back at its end.
 */
export function tryReviveProtection(hero: Unit, ctx: Pick<DamageCtx, 'timeSec'>): boolean {
  if (hero.kind !== 'hero') return false;
  const protection = consumeReviveBuff(hero);
  if (protection !== null) {
    const { stasisDuration, healAmount, manaAmount, key } = protection;
    enterReviveStasis(hero, stasisDuration, healAmount, manaAmount ?? 0, key, ctx.timeSec);
    return true;
  }
  if (hero.gaCooldown > 0 || !holdsItem(hero, REVIVE_ITEM)) return false;
  hero.gaCooldown = REVIVE_ITEM_COOLDOWN_SEC;
  const mana = hero.resourceType === 'mana' ? REVIVE_ITEM_MANA * hero.stats.baseMp : 0;
  const health = REVIVE_ITEM_HEALTH * hero.stats.baseHp;
  enterReviveStasis(hero, REVIVE_ITEM_STASIS_SEC, health, mana, 'revive_ga', ctx.timeSec);
  return true;
}

/** Whether the unit stands in stasis until its revive is complete. */
export function isReviving(unit: Unit): boolean {
  return findBuffByKey(unit, 'pending_revive_restore') !== undefined;
}

/**
 * Leaves a unit with 1 health in stasis and clears its actions and debuffs. The world's buff step restores
 * it when the stasis ends.
 */
export function enterReviveStasis(
  unit: Unit,
  stasisSec: number,
  healAmount: number,
  manaAmount: number,
  key: string,
  timeSec: number,
): void {
  unit.hp = 1;
  unit.ccs.length = 0;
  // Must happen now: an existing stasis or unstoppable effect would make the unit immune to the new stasis.
  rebuildCcMask(unit);
  removeBuffsWhere(unit, (buff) => buff.dot !== undefined || buff.cleansableSpellDebuff === true);
  unit.castState = null;
  const channel = unit.channelState;
  unit.channelState = null;
  channel?.onInterrupt?.('cc');
  if (unit.activeDash || unit.activeDisplace) {
    // The cancelled motion may have left the unit inside a wall.
    unit.pendingSnapOutOfWall = true;
    unit.activeDash = null;
    unit.activeDisplace = null;
    unit.z = 0;
  }
  // Orders given before the lethal hit must not move the hero after its revive.
  clearAllOrders(unit);

  applyCc(unit, { type: 'stasis', duration: stasisSec, sourceId: unit.id, key }, timeSec);
  rebuildCcMask(unit);
  addBuffEntry(unit, {
    id: Math.floor(timeSec * 1000) + unit.ids.nextRecordId++,
    key: 'pending_revive_restore',
    sourceId: unit.id,
    appliedAt: timeSec,
    expireAt: timeSec + stasisSec,
    stacks: 1,
    maxStacks: 1,
    data: { reviveHp: healAmount, reviveMp: manaAmount },
  });
  unit.dirtyStats = true;
}

function consumeReviveBuff(hero: Unit): BuffReviveProtection | null {
  let best = -1;
  for (let i = 0; i < hero.buffs.length; i++) {
    const protection = hero.buffs[i]!.reviveProtection;
    if (!protection) continue;
    if (best < 0 || protection.priority < hero.buffs[best]!.reviveProtection!.priority) best = i;
  }
  if (best < 0) return null;
  return hero.buffs.splice(best, 1)[0]!.reviveProtection!;
}
