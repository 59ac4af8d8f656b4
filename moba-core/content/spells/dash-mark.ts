/*
 * Throws a line missile and later lets the hero dash to the unit it hit. The two casts communicate
 * through the spell slot: the hit stores the victim's id and an expiry time there, and the second
 * cast reads and clears them. After an accepted throw the caller starts the cooldown, whereas the
 * dash adjusts the running cooldown itself.
 */
import { SPELL_PARAMS } from '#core/catalogs/spell-catalog';
import { dropMobilityWindup } from '#core/combat/casts';
import { applyCc, removeCcByKey } from '#core/combat/crowd-control-effects';
import { applyDamage } from '#core/combat/damage/apply-damage';
import type { SpellCast } from '#core/content/spells/spell-targets';
import { cos, sin } from '#core/kernel/deterministic-math';
import { dist } from '#core/kernel/geometry';
import { isOutOfPlay } from '#core/model/crowd-control';
import type { Unit } from '#core/model/unit';
import type { CommandCode } from '#core/model/unit-command';

const THROW_SPEED = 1200;
const THROW_RADIUS = 48;
const DASH_SPEED = 1800;
const DASH_KEY = 's_snowball_dash';

/** First cast: throws the mark. The hero can dash to the unit it hits for a while. */
export function throwMark(cast: SpellCast): CommandCode {
  const { hero, slot, order, ctx } = cast;
  const { range, markDuration } = SPELL_PARAMS.s_snowball;
  const angle = order.angle ?? hero.facing;
  ctx.primitives.spawnMissile(ctx.primCtx, {
    ownerId: hero.id,
    team: hero.team,
    key: 's_snowball',
    kind: 'line',
    x: hero.x,
    y: hero.y,
    dirX: order.x === undefined ? cos(angle) : order.x - hero.x,
    dirY: order.y === undefined ? sin(angle) : order.y - hero.y,
    speed: THROW_SPEED,
    maxDist: range,
    radius: THROW_RADIUS,
    // Runs when the missile hits, after the cast has returned. A victim killed by the hit gets no
    // mark, since dashToMark would refuse it.
    onHit: (victim) => {
      strike(cast, victim, 's_snowball');
      if (!victim.alive) return;
      slot.markTargetId = victim.id;
      slot.markExpireAt = ctx.damageCtx.timeSec + markDuration;
    },
  });
  return 'OK';
}

/** Second cast: dashes to the marked unit while immune, and refunds part of the cooldown. */
export function dashToMark(cast: SpellCast): CommandCode {
  const { hero, slot, ctx, cooldown } = cast;
  const target = ctx.getUnit(slot.markTargetId!);
  if (!target?.alive || isOutOfPlay(target)) return 'E_NO_TARGET';
  // Clearing the mark limits it to one dash. The refusal above leaves it in place, so the player
  // can try again until it expires.
  slot.markTargetId = undefined;
  slot.markExpireAt = undefined;
  // The refund is a share of the full cooldown, not of the time left. If that share is 12 s, 30 s
  // become 18 and 5 s become 0.
  slot.cooldownRemaining = Math.max(0, slot.cooldownRemaining - SPELL_PARAMS.s_snowball.refundPct * cooldown);
  dropMobilityWindup(hero);
  // The end of the dash also ends the immunity; the duration is only a safeguard.
  const dashSec = dist(hero.x, hero.y, target.x, target.y) / DASH_SPEED + 1;
  applyCc(hero, { type: 'invulnerable', duration: dashSec, sourceId: hero.id, key: DASH_KEY }, ctx.timeSec);
  ctx.primitives.startDash(hero, {
    sourceSkillId: slot.spellId,
    targetX: target.x,
    targetY: target.y,
    targetUnitId: target.id,
    speed: DASH_SPEED,
    stopDist: hero.radius + target.radius,
    ignoresTerrain: 'all',
    ignoresUnitCollision: true,
    unstoppable: true,
    dashFlash: 'forbid',
    onArrive: () => {
      removeCcByKey(hero, DASH_KEY);
      strike(cast, target, DASH_KEY);
    },
    // An interrupted dash deals no damage, and the mark stays spent.
    onInterrupted: () => {
      removeCcByKey(hero, DASH_KEY);
    },
  });
  return 'OK';
}

const BASE_DAMAGE = 20;
const DAMAGE_PER_LEVEL = 10;

/**
 * The level is read at impact; level 6 gives 20 + 10 * 6 = 80.
 */
function strike({ hero, ctx }: SpellCast, target: Unit, sourceKey: string): void {
  applyDamage(ctx.damageCtx, {
    source: hero,
    target,
    amount: BASE_DAMAGE + DAMAGE_PER_LEVEL * hero.level,
    damageType: 'true',
    sourceKey,
    isSummonerSpell: true,
    canCrit: false,
  });
}
