/*
 * Carries out the active abilities of combat items, each looked up by its active id and answering
 * with a command code. Abilities that can be refused return their error before they change any
 * unit. Area effects read the unit list from the use context, pick out whom they reach, and then
 * pass damage, slows and hastes through the small helpers at the end. Several context functions
 * are optional: without a unit list an area effect finds nobody else, and without a damage context
 * no damage is dealt.
 */
import { applyCc, cleanseCcs } from '#core/combat/crowd-control-effects';
import { addShield, applyHeal } from '#core/combat/heals-and-shields';
import { applyBuff } from '#core/content/buffs/apply-buff';
import {
  aimedPoint,
  ITEM_RANGE_LEEWAY,
  type ItemEffect,
  type ItemUse,
  type ItemUseCtx,
} from '#core/content/items/item-use';
import { isBodyWithin, isStrikable } from '#core/content/items/nearby-units';
import { dealProc } from '#core/content/proc-damage';
import { isHostileHero } from '#core/content/spells/spell-targets';
import { atan2, cos, sin } from '#core/kernel/deterministic-math';
import { dist, isWithin, pointBetween } from '#core/kernel/geometry';
import type { DamageType, Vec2 } from '#core/model/basics';
import { isOutOfPlay, isTargetable } from '#core/model/crowd-control';
import type { Unit } from '#core/model/unit';
import type { CommandCode } from '#core/model/unit-command';
import type { StatModifiers } from '#core/model/unit-stats';

/**
 * The active abilities of finished items, by active id. `useItemActive` checks crowd control before and starts
 * their cooldowns afterwards.
 */
export const COMBAT_ACTIVES: ReadonlyMap<string, ItemEffect> = new Map<string, ItemEffect>([
  ['act_stasis', enterStasis],
  ['act_qss', breakFree],
  ['act_msci', breakFreeAndRun],
  ['act_redemption', callLight],
  ['act_rand', chillWave],
  ['act_botrk', drainHero],
  ['act_cleave', (use) => cleaveAround(use, { ratio: 0.75, sourceKey: 'i_tiamat' })],
  ['act_hydra', (use) => cleaveAround(use, { ratio: 0.8, sourceKey: 'i_hydra', heals: true })],
  ['act_youmuu', runLikeWraith],
  ['act_protobelt', surge],
  ['act_gargoyle', turnToStone],
  ['act_locket', shieldTeam],
  ['act_shurelya', hasteTeam],
  ['act_mikael', purifyAlly],
]);

/**
 * Ends whatever the hero is doing before the stasis begins. The channel and the dash are each
 * removed from the hero before their callback runs, so the callback already sees a hero without
 * them. A cast is simply dropped, with no callback.
 */
function enterStasis({ hero, ctx }: ItemUse): CommandCode {
  const channel = hero.channelState;
  hero.channelState = null;
  channel?.onInterrupt?.('cancel');
  hero.castState = null;
  const dash = hero.activeDash;
  if (dash) {
    hero.activeDash = null;
    hero.pendingSnapOutOfWall = true;
    hero.dirtyStats = true;
    // The dash ends where the hero stands at this moment, and the callback gets a copy of that
    // position.
    dash.onInterrupted?.({ x: hero.x, y: hero.y });
  }
  applyCc(hero, { type: 'stasis', duration: 2.5, sourceId: hero.id, key: 'i_qiankun_stasis' }, ctx.timeSec);
  return 'OK';
}

function breakFree({ hero, ctx }: ItemUse): CommandCode {
  cleanseCcs(hero, 'qss', ctx.getUnit);
  return 'OK';
}

function breakFreeAndRun(use: ItemUse): CommandCode {
  const code = breakFree(use);
  if (code === 'OK') giveHaste(use, use.hero, { key: 'i_msci_ms', duration: 1.5, msPct: 0.5, ghosted: true });
  return code;
}

/** The light strikes 2.5 s later, even if the caster has died by then. */
function callLight({ hero, active, range, ctx, target }: ItemUse): CommandCode {
  // A use without a target point centres on the hero, and a point beyond the range is drawn back
  // to its edge.
  const center = pullIntoRange(hero, { x: target.x ?? hero.x, y: target.y ?? hero.y }, range);
  // Writes the corrected centre back into the use's target, so code that reads the target
  // afterwards gets the point really used and not the raw aim.
  Object.assign(target, center);
  const radius = active.radius ?? 0;
  // Fixed at the time of use: a level 10 hero heals 200 + 150 = 350, even if the hero gains a
  // level before the light strikes.
  const heal = 200 + 15 * hero.level;
  const burst = () => burstOfLight(hero, ctx, { center, radius, heal });
  // Without a scheduler, or for a neutral user, the light strikes at once and no zone is created.
  if (!ctx.scheduleDelayedZone || hero.team === 'neutral') {
    burst();
    return 'OK';
  }
  ctx.scheduleDelayedZone({
    key: `i_redemption_${hero.id}_${Math.round(ctx.timeSec * 10)}`,
    ownerId: hero.id,
    team: hero.team,
    x: center.x,
    y: center.y,
    radius,
    delaySec: 2.5,
    onComplete: burst,
  });
  return 'OK';
}

function burstOfLight(
  hero: Unit,
  ctx: ItemUseCtx,
  { center, radius, heal }: { center: Vec2; radius: number; heal: number },
): void {
  // Collected first, because the damage may kill units and change the world's list.
  const struck = unitsOf(ctx).filter(
    (unit) => unit.alive && unit.kind === 'hero' && isBodyWithin(unit, center, radius),
  );
  for (const unit of struck) {
    // The team comparison comes first, so the user's own side is healed and only heroes of another
    // team that isn't neutral are damaged. An enemy with 3000 maximum health takes 300 true
    // damage.
    if (unit.team === hero.team) applyHeal(hero, unit, heal, ctx.timeSec, ctx.damageCtx);
    else if (unit.team !== 'neutral') {
      dealDamage(hero, ctx, unit, {
        amount: 0.1 * unit.stats.maxHp,
        damageType: 'true',
        sourceKey: 'i_redemption',
        isAoE: true,
      });
    }
  }
}

/**
 * Slows living enemies of every kind, not just heroes, and deals no damage. Neutral units and
 * those out of play are passed over.
 */
function chillWave({ hero, range, ctx }: ItemUse): CommandCode {
  for (const unit of unitsOf(ctx)) {
    if (!unit.alive || unit.team === hero.team || unit.team === 'neutral' || isOutOfPlay(unit)) continue;
    if (isWithin(unit, hero, range)) slow(hero, ctx, unit, { key: 'i_rand_slow', share: 0.7, duration: 2 });
  }
  return 'OK';
}

/**
 * Damages one enemy hero, heals the user from the result and shifts the chase in the user's favour
 * with a slow and a haste. All the checks come first, so a refused use has no effect.
 */
function drainHero(use: ItemUse): CommandCode {
  const { hero, range, ctx, target } = use;
  const victim = target.targetId === undefined ? undefined : ctx.getUnit?.(target.targetId);
  if (!victim || !isTargetable(victim) || !isHostileHero(hero, victim)) return 'E_NO_TARGET';
  // Only an explicit false refuses the use. A context that can't answer the question lets it
  // through, as does a neutral user.
  if (hero.team !== 'neutral' && ctx.isTargetVisible?.(hero.team, victim) === false) return 'E_NOT_VISIBLE';
  const reach = range + ITEM_RANGE_LEEWAY.enemy;
  if (!isBodyWithin(victim, hero, reach)) return 'E_OUT_OF_RANGE';

  // The floor matters below 1000 maximum health: a victim with 800 gives 100, one with 3000 gives
  // 300.
  const amount = Math.max(100, 0.1 * victim.stats.maxHp);
  const hit = dealDamage(hero, ctx, victim, { amount, damageType: 'magical', sourceKey: 'i_botrk' });
  // The heal follows the damage left after mitigation: 300 reduced to 180 heals 180, and reduced
  // to 40 it heals the minimum of 50. If no damage result comes back, the full raw amount is
  // healed.
  const heal = hit ? Math.max(50, hit.postMitigationDamage) : amount;
  applyHeal(hero, hero, heal, ctx.timeSec, ctx.damageCtx);
  // The hit may have killed the victim, and then there is nobody to slow.
  if (victim.alive) slow(hero, ctx, victim, { key: 'i_botrk_slow', share: 0.3, duration: 3 });
  giveHaste(use, hero, { key: 'i_botrk_haste', duration: 3, msPct: 0.3 });
  return 'OK';
}

interface Cleave {
  /** Share of the hero's attack damage. */
  ratio: number;
  sourceKey: string;
  /** Life steal applies in full to the total damage. */
  heals?: boolean;
}

/**
 * Strikes everyone around the hero for the same share of attack damage: 200 attack damage at a
 * ratio of 0.75 gives 150 per unit. The targets are settled before the first hit, so deaths along
 * the way don't alter the selection.
 */
function cleaveAround({ hero, range, ctx }: ItemUse, { ratio, sourceKey, heals }: Cleave): CommandCode {
  const struck = unitsOf(ctx).filter((unit) => isStrikable(hero, unit) && isBodyWithin(unit, hero, range));
  const amount = ratio * hero.stats.ad;
  let dealt = 0;
  for (const unit of struck) {
    const hit = dealDamage(hero, ctx, unit, { amount, damageType: 'physical', sourceKey, isAoE: true });
    // Hits without a damage result count as 0 towards the heal.
    dealt += hit?.postMitigationDamage ?? 0;
  }
  // One heal covers all hits together. Three hits of 100 after mitigation with a life steal of 0.1
  // heal 30.
  if (heals && dealt > 0 && hero.stats.ls > 0) {
    applyHeal(hero, hero, dealt * hero.stats.ls, ctx.timeSec, {
      isVamp: true,
      events: ctx.damageCtx?.events,
      tick: ctx.damageCtx?.tick,
    });
  }
  return 'OK';
}

function runLikeWraith(use: ItemUse): CommandCode {
  giveHaste(use, use.hero, { key: 'i_youmuu_active', duration: 6, msPct: 0.2, ghosted: true });
  return 'OK';
}

/** A short dash of fixed length that ends in a fan of bolts. */
function surge(use: ItemUse): CommandCode {
  const { hero, range, ctx } = use;
  if (hero.activeDash || hero.castState) return 'E_STATE';
  // Only the direction of the aimed point matters. With a range of 300, aiming 100 units away
  // still moves the hero 300.
  const aim = aimedPoint(use, range);
  const angle = atan2(aim.y - hero.y, aim.x - hero.x);
  const x = hero.x + cos(angle) * range;
  const y = hero.y + sin(angle) * range;
  hero.facing = angle;
  // Copied before the hero moves, because the fan later needs the starting point and the hero's
  // own coordinates will have changed.
  const start = { x: hero.x, y: hero.y };
  const fire = () => fireFan(hero, ctx, angle, start);
  // The dash receives the fan as a callback. Without dash support the hero is set down at the end
  // point and the fan fires immediately.
  if (ctx.dashUnit) ctx.dashUnit(hero, x, y, range, fire);
  else {
    hero.x = x;
    hero.y = y;
    fire();
  }
  return 'OK';
}

const FAN_RANGE = 650;
/**
 * In radians to either side of the dash direction, about 35.5 degrees, so the whole fan spans
 * about 71.
 */
const FAN_HALF_ANGLE = 0.62;

/** The fan opens where the dash began, so that it also strikes whom the hero dashed through. */
function fireFan(hero: Unit, ctx: ItemUseCtx, angle: number, start: Vec2): void {
  // The hero may have died between the start of the dash and this call.
  if (!hero.alive) return;
  // Two reference points are in play: distance is measured from where the hero is now, direction
  // from where the dash began.
  const struck = unitsOf(ctx).filter(
    (unit) =>
      isStrikable(hero, unit) &&
      !isOutOfPlay(unit) &&
      isBodyWithin(unit, hero, FAN_RANGE) &&
      Math.abs(turnBetween(angle, atan2(unit.y - start.y, unit.x - start.x))) <= FAN_HALF_ANGLE,
  );
  const amount = 100 + 0.1 * hero.stats.ap;
  for (const unit of struck) {
    dealDamage(hero, ctx, unit, { amount, damageType: 'magical', sourceKey: 'i_protobelt', isAoE: true });
    if (unit.alive) slow(hero, ctx, unit, { key: 'i_protobelt_slow', share: 0.25, duration: 1 });
  }
}

/** The signed angle from one direction to another, between -π and π. */
function turnBetween(from: number, to: number): number {
  const turn = to - from;
  // Removes whole turns. From 3 to -3 the raw difference is -6, which rounds to -1 turn, so the
  // result is -6 + 6.283 = 0.283, the short way round.
  return turn - 2 * Math.PI * Math.round(turn / (2 * Math.PI));
}

function turnToStone({ hero, ctx }: ItemUse): CommandCode {
  // Never negative, so the shield is at least 100. With 3000 maximum and 2000 base health it is
  // 100 + 900 = 1000.
  const bonusHp = Math.max(0, hero.stats.maxHp - hero.stats.baseHp);
  const amount = 100 + 0.9 * bonusHp;
  addShield(hero, hero, 'universal', amount, 2.5, ctx.timeSec, 'i_gargoyle_shield', ctx.damageCtx);
  return 'OK';
}

function shieldTeam({ hero, range, ctx }: ItemUse): CommandCode {
  // Scales with the user's level and not the ally's: at level 10 everyone gets 300.
  const amount = 200 + 10 * hero.level;
  for (const ally of alliesWithin(hero, ctx, range)) {
    addShield(hero, ally, 'universal', amount, 2.5, ctx.timeSec, 'i_locket_shield', ctx.damageCtx);
  }
  return 'OK';
}

function hasteTeam(use: ItemUse): CommandCode {
  for (const ally of alliesWithin(use.hero, use.ctx, use.range)) {
    giveHaste(use, ally, { key: 'i_shurelya_ms', duration: 4, msPct: 0.3 });
  }
  return 'OK';
}

/**
 * Without a target id the hero purifies itself, but an id that finds no unit is refused. The
 * checks for being out of play and for range apply to other allies only.
 */
function purifyAlly({ hero, range, ctx, target }: ItemUse): CommandCode {
  const ally = target.targetId === undefined ? hero : ctx.getUnit?.(target.targetId);
  if (!ally?.alive || ally.kind !== 'hero' || ally.team !== hero.team) return 'E_NO_TARGET';
  if (ally !== hero && isOutOfPlay(ally)) return 'E_NO_TARGET';
  const reach = range + ITEM_RANGE_LEEWAY.ally;
  if (ally !== hero && !isWithin(ally, hero, reach)) return 'E_OUT_OF_RANGE';
  cleanseCcs(ally, 'cleanse', ctx.getUnit);
  applyHeal(hero, ally, 100 + 10 * hero.level, ctx.timeSec, ctx.damageCtx);
  return 'OK';
}

/**
 * May be the world's own list, so callers that deal damage filter it into a new array before the
 * first hit.
 */
function unitsOf(ctx: ItemUseCtx): readonly Unit[] {
  return ctx.getUnits?.() ?? [];
}

/** The hero itself, and every living allied hero in the circle. */
function alliesWithin(hero: Unit, ctx: ItemUseCtx, radius: number): Unit[] {
  const others = unitsOf(ctx).filter(
    (unit) =>
      unit !== hero &&
      unit.alive &&
      unit.kind === 'hero' &&
      unit.team === hero.team &&
      isWithin(unit, hero, radius),
  );
  // The hero is added without any test, so the result is never empty.
  return [hero, ...others];
}

interface ActiveDamage {
  amount: number;
  damageType: DamageType;
  sourceKey: string;
  isAoE?: boolean;
}

/**
 * Returns undefined when there is no damage context. Callers must allow for that, as the drain and
 * the cleave do with their fallback values.
 */
function dealDamage(hero: Unit, ctx: ItemUseCtx, target: Unit, damage: ActiveDamage) {
  if (!ctx.damageCtx) return undefined;
  return dealProc(ctx.damageCtx, { source: hero, target, ...damage });
}

/**
 * The share is a fraction, so 0.7 stands for a 70% slow.
 */
function slow(
  hero: Unit,
  ctx: ItemUseCtx,
  target: Unit,
  { key, share, duration }: { key: string; share: number; duration: number },
): void {
  applyCc(target, { type: 'slow', duration, magnitude: share, sourceId: hero.id, key }, ctx.timeSec);
}

/**
 * The unit receives the buff, while its source stays the hero who used the item, even when an ally
 * is hastened.
 */
function giveHaste(
  { hero, ctx }: ItemUse,
  unit: Unit,
  haste: { key: string; duration: number; msPct: number; ghosted?: true },
): void {
  const modifiers: StatModifiers = { msPct: haste.msPct };
  const { key, duration, ghosted } = haste;
  applyBuff(unit, { key, sourceId: hero.id, now: ctx.timeSec, duration, modifiers, ghosted });
}

function pullIntoRange(hero: Unit, point: Vec2, range: number): Vec2 {
  const distance = dist(hero.x, hero.y, point.x, point.y);
  // A point within range is returned as it is. The second test keeps a distance near zero out of
  // the division below.
  if (distance <= range || distance <= 0.0001) return point;
  // A point 1200 away with a range of 600 gives a fraction of 0.5, which is the point halfway
  // along the line.
  return pointBetween(hero, point, range / distance);
}
