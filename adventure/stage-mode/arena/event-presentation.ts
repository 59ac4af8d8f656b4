/*
 * Turns the events of a fight into sound, effects, floating numbers, camera shake and animations.
 * Each event is handled once, when the arena drains it after its steps, and nothing here changes
 * the run. Kinds without a case of their own can still have a sound, as that is chosen before the
 * switch.
 */
import type { PveCombatEvent } from '#adventure/common/pve-records';
import type { ArenaScene } from '#adventure/stage-mode/arena/arena-scene';
import { type AdventureAudio, playFightSound } from '#adventure/world-scene/fight-sounds';
import { translate } from '#shared/text/translate';
import { say } from '#ui/language/i18n';

export interface Presenters {
  scene: ArenaScene;
  audio: AdventureAudio | undefined;
  shake(intensity: number, durationSec: number): void;
}

/** The position of a hit event is at most this far from the unit that was hit. */
const STRUCK_M = 0.5;

export function presentCombatEvent(event: PveCombatEvent, { scene, audio, shake }: Presenters): void {
  if (audio) playFightSound(event, audio);
  const { visuals, view, player, run } = scene;
  const { kind, x, z, value, color, radius } = event;
  // Text appears at the event's position, not at a figure, so it stays right even if the unit has
  // since died.
  const float = (height: number, text: string, textColor: string, isBig = false) =>
    view.nameplates.pushFloatText(x, height, z, text, textColor, isBig);
  switch (kind) {
    case 'damage':
    case 'crit': {
      const isCrit = kind === 'crit';
      if (isCrit) shake(0.22, 0.14);
      visuals.triggerLibraryEffect(isCrit ? 'hit_crit' : 'hit_normal', x, z, { colorCss: color });
      // The enemy is found by position, as the nearest one within STRUCK_M. If there is none or it
      // has no figure, the flash is skipped and the rest still plays.
      scene.enemies.get(run.findNearestEnemyFrom(x, z, STRUCK_M)?.id)?.triggerHitFlash();
      float(
        2.2,
        isCrit ? say(`暴击 -${value}`, `Crit -${value}`) : `-${value}`,
        isCrit ? '#fde047' : '#ffffff',
        isCrit,
      );
      break;
    }
    case 'heal':
      visuals.triggerLibraryEffect('heal_active', x, z);
      float(2.4, `+${value}`, '#4ade80');
      break;
    case 'skill_cast': {
      // An event without a hero id counts as the player's own. Casts of other heroes get the
      // effect below but don't move the player's figure.
      const isOwn = (event.heroId ?? run.player.heroId) === run.player.heroId;
      if (isOwn && event.slot) scene.pose.release(player, event.slot);
      // For heroes with full rules, the animation has already started with the attack's windup.
      else if (isOwn && !run.usesCoreCombat) player.playState('attack', true);
      visuals.showCast(event);
      break;
    }
    case 'dodge':
      player.playState('dash', true);
      visuals.triggerLibraryEffect('hero_dash_puddle', x, z);
      float(2.4, say('闪避无敌', 'Dodged'), '#67e8f9');
      break;
    case 'pillar_stun':
      shake(0.45, 0.24);
      visuals.triggerLibraryEffect('cc_stun', x, z);
      visuals.spawnBurst('ring', x, z, '#f59e0b', 7.5, 0.65);
      float(3.4, event.label ? translate(event.label) : say('撞柱破防眩晕!', 'Stunned!'), '#fde047', true);
      break;
    case 'telegraph_detonate':
      shake(0.28, 0.16);
      // Colour and radius of the event are used when present; otherwise the ring is pink with a
      // radius of 5.5.
      visuals.spawnBurst('ring', x, z, color ?? '#fb7185', radius ?? 5.5, 0.45);
      break;
    case 'kill':
      visuals.triggerLibraryEffect('event_death', x, z, { colorHex: 0xc084fc });
      break;
  }
}
