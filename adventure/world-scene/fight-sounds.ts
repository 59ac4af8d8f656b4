/*
 * Turns one fight event into at most one call on the set of sounds passed in; it keeps no state,
 * and kinds without a case stay silent.
 */
import type { PveCombatEvent } from '#adventure/common/pve-records';

/** The sounds of stages and open world, provided by the app. */
export interface AdventureAudio {
  playHit(isCrit: boolean): void;
  playSkill(isUltimate: boolean): void;
  playExplosion(): void;
  playKill(): void;
  playBuy(): void;
  playVictory(isVictory: boolean): void;
}

export function playFightSound({ kind, slot }: PveCombatEvent, audio: AdventureAudio): void {
  switch (kind) {
    case 'damage':
    case 'crit':
      audio.playHit(kind === 'crit');
      break;
    case 'skill_cast':
    case 'dodge':
      // Casts and dodges share one sound, and slot R alone selects its ultimate variant.
      audio.playSkill(slot === 'R');
      break;
    case 'pillar_stun':
    case 'telegraph_detonate':
      audio.playExplosion();
      break;
    case 'kill':
      audio.playKill();
      break;
    case 'levelup':
      audio.playVictory(true);
      break;
    case 'gather':
    case 'pickup':
      audio.playBuy();
  }
}
