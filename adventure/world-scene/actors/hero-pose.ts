import type { MmoActor } from '#adventure/world-scene/actors/world-actor';
import type { SkillKey } from '#core/model/basics';
import type { CastState } from '#core/model/skills';
import type { Unit } from '#core/model/unit';

export interface HeroDoings {
  isDown: boolean;
  isStunned: boolean;
  /** The unit that fights for the hero. */
  unit: Pick<Unit, 'autoAttack' | 'castState'> | undefined;
  isMoving: boolean;
  isFlying?: boolean;
}

/**
 * Chooses the animation of the player's figure. Attacks and skills are animated from the start of the windup to
 * the end, unless the hero starts walking after an attack.
 */
export class HeroPose {
  private wasAttacking = false;
  /** The skill whose windup was shown in the last frame. */
  private lastCast: CastState | undefined;

  strike(actor: MmoActor, { isDown, isStunned, unit, isMoving, isFlying }: HeroDoings): void {
    const isAttacking = unit?.autoAttack.phase === 'windup';
    const cast = unit?.castState?.phase === 'windup' ? unit.castState : undefined;
    if (isDown) actor.playState('death');
    else if (isStunned) actor.playState('stun');
    else if (cast) actor.playState('cast', cast !== this.lastCast);
    else if (isAttacking) actor.playState('attack', !this.wasAttacking);
    else if (isFlying) actor.playState('fly');
    else if (!actor.isActing || (isMoving && actor.state === 'attack'))
      actor.playState(isMoving ? 'run' : 'idle');
    this.wasAttacking = isAttacking;
    this.lastCast = cast;
  }

  /** Called when a skill takes effect. After a windup, its animation continues. */
  release(actor: MmoActor, slot: SkillKey | undefined): void {
    actor.playState('cast', !this.lastCast || this.lastCast.def.slot !== slot);
  }
}
