import type { Moment, Striker } from '#client/hands/moment';
import {
  type AttackButtonMode,
  attackSearchRange,
  DEFAULT_ATTACK_RANGE,
  pickBestTarget,
} from '#client/targeting/attack-targets';
import { isFoundWithin } from '#client/targeting/unit-order';
import { distanceBetween } from '#core/kernel/geometry';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

/** Cosine of the largest angle between the joystick and the way to the enemy. */
const TOWARD = 0.5;

/** Whom an attack button means. While the hero is steered, only whom he can hit. */
export function findAttackTarget(
  moment: Moment,
  mode: AttackButtonMode,
  isRepeat: boolean,
): InterpolatedUnit | null {
  const { hero, self, stick, units, lockedId, selectedId, priority } = moment;
  return pickBestTarget(hero, units, {
    mode,
    range: searchRange(moment, mode, stick !== undefined),
    lockedId,
    preferredId: mode === 'normal' || isRepeat ? selectedId : null,
    priority,
    attackDamage: self?.ad,
    attackRange: attackRangeOf(moment),
  });
}

export function searchRange(striker: Striker, mode: AttackButtonMode, isSteered: boolean): number {
  return attackSearchRange(mode, attackRangeOf(striker), striker.hero.radius, isSteered);
}

function attackRangeOf({ self }: Striker): number {
  return self?.attackRange ?? DEFAULT_ATTACK_RANGE;
}

/** Whether the hero can strike the target, who may stand this much beyond his range. */
export function reaches(striker: Striker, target: InterpolatedUnit, slack: number): boolean {
  const { hero } = striker;
  return distanceBetween(hero, target) <= attackRangeOf(striker) + hero.radius + target.radius + slack;
}

/** Whether this is a minion on the way to a locked hero just out of reach. Last hits are always meant. */
export function runsPast(moment: Moment, { kind, hp }: InterpolatedUnit): boolean {
  const { hero, self, stick, units, lockedId } = moment;
  if (!stick || !lockedId || kind !== 'minion' || hp <= (self?.ad ?? 0)) return false;
  const locked = units.find(({ id }) => id === lockedId);
  if (locked?.kind !== 'hero') return false;
  const ahead = (locked.x - hero.x) * stick.x + (locked.y - hero.y) * stick.y;
  const range = searchRange(moment, 'normal', false);
  return ahead > TOWARD * distanceBetween(hero, locked) && isFoundWithin(hero, locked, range);
}
