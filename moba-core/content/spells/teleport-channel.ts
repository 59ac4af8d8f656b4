import { SPELL_PARAMS } from '#core/catalogs/spell-catalog';
import { dropMobilityWindup } from '#core/combat/casts';
import { applyCc, removeCcByKey } from '#core/combat/crowd-control-effects';
import { clearAllOrders } from '#core/combat/standing-orders';
import { isTeleportUnlocked } from '#core/content/spells/spell-cooldowns';
import { findSpellTarget, type SpellCast } from '#core/content/spells/spell-targets';
import { DOUBLE_PRESS_SEC } from '#core/model/balance-rules';
import type { ChannelState } from '#core/model/skills';
import type { Unit } from '#core/model/unit';
import type { CommandCode } from '#core/model/unit-command';

/** An interrupted teleport costs this share of the cooldown. */
const FAILED_SHARE = 0.5;

/**
 * Starts a teleport to an allied turret, minion or ward. The cooldown starts when the channel ends; until
 * then the target cannot be destroyed.
 */
export function castTeleport(cast: SpellCast): CommandCode {
  const { hero, slot, ctx, cooldown } = cast;
  const { channelSec } = SPELL_PARAMS.s_tp;
  if (!isTeleportUnlocked(hero.level, ctx.timeSec, ctx.isTrainingMode)) return 'E_STATE';
  const target = findSpellTarget(cast, Number.POSITIVE_INFINITY, (unit) => isDestination(hero, unit));
  if (typeof target === 'string') return target;

  const protectionKey = `s_tp_${hero.id}`;
  const now = ctx.timeSec;
  const running = hero.channelState;
  hero.channelState = null;
  running?.onInterrupt?.('cancel');
  dropMobilityWindup(hero);
  stopHero(hero);
  applyCc(
    target,
    { type: 'invulnerable', duration: channelSec + 1, sourceId: hero.id, key: protectionKey },
    now,
  );
  hero.channelState = {
    kind: 'teleport',
    startTime: now,
    endTime: now + channelSec,
    interruptibleByMove: false,
    interruptibleBySilence: false,
    onComplete: () => {
      removeCcByKey(target, protectionKey);
      slot.cooldownRemaining = target.alive ? cooldown : cooldown * FAILED_SHARE;
      if (target.alive) arrive(cast, target);
    },
    onInterrupt: () => {
      removeCcByKey(target, protectionKey);
      slot.cooldownRemaining = cooldown * FAILED_SHARE;
    },
  };
  return 'OK';
}

/** Ends the hero's running teleport, unless the order is only the second half of a double press. */
export function giveUpTeleport(hero: Unit, channel: ChannelState, now: number): CommandCode {
  if (now - channel.startTime < DOUBLE_PRESS_SEC) return 'OK';
  hero.channelState = null;
  channel.onInterrupt?.('cancel');
  return 'OK';
}

function isDestination(hero: Unit, unit: Unit): boolean {
  if (unit.team !== hero.team) return false;
  return unit.kind === 'turret' || unit.kind === 'minion' || unit.kind === 'ward';
}

const ARRIVAL_OFFSET = 120;

/** The hero arrives on the side of the target that faces its own base, even if the target has moved. */
function arrive({ hero, ctx }: SpellCast, target: Unit): void {
  const offset = hero.team === 'red' ? ARRIVAL_OFFSET : -ARRIVAL_OFFSET;
  const { navGrid } = ctx.primCtx;
  const { x, y } = navGrid.findNearestWalkable(target.x + offset, target.y + offset, hero.team);
  hero.x = x;
  hero.y = y;
  // An item's dash may have begun just before. It would lead all the way back.
  hero.activeDash = null;
  hero.dirtyStats = true;
  stopHero(hero);
  ctx.onTeleportArrive(hero);
}

function stopHero(hero: Unit): void {
  hero.vx = 0;
  hero.vy = 0;
  clearAllOrders(hero);
}
