import type { MmoActor } from '#adventure/world-scene/actors/world-actor';

export interface HeroDoings {
  isDown: boolean;
  isStunned: boolean;
  /** Drawing back for an auto attack. */
  isWindingUp: boolean;
  isMoving: boolean;
  isFlying?: boolean;
}

/** What the player's own figure does. A swing begins with its wind-up and is played to its end, unless the hero walks out of it. */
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
