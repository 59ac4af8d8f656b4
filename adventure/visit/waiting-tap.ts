import { isTilted, placeAt } from '#adventure/common/ground-geometry';
import { findNearestEnemies } from '#core/content/items/nearby-units';
import { TICK_DT } from '#core/model/basics';
import { CC_MASK_DISABLING } from '#core/model/crowd-control';
import type { ScenePoint } from '#core/sessions/arena-scene';
import type { CombatSandbox } from '#core/sessions/combat-sandbox';
import { EARLY_TAP_MS, givesUpBlow } from '#shared/input/early-taps';

/**
 * A tap on attack. As in a match, it waits for the end of a skill or stun and until the hero can strike again, unless
 * he turns to flee. A stick that is pushed only moves him when the blow has landed.
 */
export class WaitingTap {
  private isWaiting = false;
  /** In trials, a blow only begins in the step after the skill or stun. */
  private wasBusy = false;
  private wasStriking = false;
  /** Where the stick last pointed, at rest only if it was at the tap. */
  private readonly heading: ScenePoint = { x: 0, z: 0 };

  /** Called in every step, with the stick's direction on the ground. Returns whether the hero attacks. */
  step(combat: CombatSandbox | undefined, stick: ScenePoint, isTapped = false): boolean {
    if (!combat) return isTapped;
    const { hero } = combat;
    const { phase, cooldownRemaining } = hero.autoAttack;
    const isRecovering = cooldownRemaining > TICK_DT;
    const isStunned = (hero.ccMask & CC_MASK_DISABLING) !== 0;
    const isNearlyReady = isRecovering && 1000 * cooldownRemaining <= EARLY_TAP_MS;
    const isBusy = hero.castState !== null || hero.activeDash !== null || isStunned || isNearlyReady;
    const isStriking = phase === 'windup';
    const hasStruck = this.wasStriking && phase === 'backswing';
    // A blow would take back the skill to whose target the hero still walks.
    const isElsewhere = hero.pendingCast !== null || hero.channelState !== null;
    if (this.isWaiting && !isStriking && this.turnsAway(combat, stick)) this.forget();
    if (isTapped || isTilted(stick)) placeAt(this.heading, stick);
    this.isWaiting &&= !hasStruck && !isElsewhere && (isBusy || this.wasBusy || isStriking);
    this.isWaiting ||= isTapped;
    this.wasBusy = isBusy;
    this.wasStriking = isStriking;
    // Whoever attacked too early would stop.
    return this.isWaiting && !isRecovering;
  }

  /** For orders that count more than the blow. */
  forget(): void {
    this.isWaiting = false;
  }

  private turnsAway({ hero, world }: CombatSandbox, { x, z }: ScenePoint): boolean {
    const { heading } = this;
    const [foe] = findNearestEnemies(world.units, hero, hero, { radius: Infinity, count: 1 });
    return givesUpBlow({ from: { x: heading.x, y: -heading.z }, to: { x, y: -z } }, hero, foe);
  }
}
