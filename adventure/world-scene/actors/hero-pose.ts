import type { MmoActor } from '#adventure/world-scene/actors/world-actor';

export interface HeroDoings {
  isDown: boolean;
  isStunned: boolean;
  /** Whether the hero is in the windup of an auto attack. */
  isWindingUp: boolean;
  isMoving: boolean;
  isFlying?: boolean;
}

/**
 * Chooses the animation of the player's figure. Attacks are animated from the start of the windup to the end,
 * unless the hero starts walking.
 */
export class HeroPose {
  private wasWindingUp = false;

  strike(actor: MmoActor, { isDown, isStunned, isWindingUp, isMoving, isFlying }: HeroDoings): void {
    if (isDown) actor.playState('death');
    else if (isStunned) actor.playState('stun');
    else if (isWindingUp) actor.playState('attack', !this.wasWindingUp);
    else if (isFlying) actor.playState('fly');
    else if (!actor.isActing || (isMoving && actor.state === 'attack'))
      actor.playState(isMoving ? 'run' : 'idle');
    this.wasWindingUp = isWindingUp;
  }
}
