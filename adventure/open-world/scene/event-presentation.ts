/*
 * Turns one fight or world event into what the player hears and sees: a sound, a floating text, an
 * effect and sometimes a camera shake. The height of the text is settled first, because all cases
 * share it through one small helper, and the kind of event then picks the effects. Figures are
 * looked up in the region scene by the event's target, and nothing is kept between calls.
 */
import { groundDistance } from '#adventure/common/ground-geometry';
import type { PveCombatEvent } from '#adventure/common/pve-records';
import type { RegionScene } from '#adventure/open-world/scene/region-scene';
import { type AdventureAudio, playFightSound } from '#adventure/world-scene/fight-sounds';
import { translate } from '#shared/text/translate';

export interface Presenters {
  scene: RegionScene;
  audio: AdventureAudio | undefined;
  shake(intensity: number, durationSec: number): void;
}

/** What happens this close to the player happens to the player. */
const OWN_PLACE_M = 0.5;
/** They rise from the player's feet, and texts from above the player's name, which stays readable. */
const NUMBERS: ReadonlySet<string> = new Set(['damage', 'crit', 'heal']);
/** In metres on a view that is one pixel high: of the player's name, and of a line above somebody else's. */
const [NAME_HEIGHT, LINE_HEIGHT] = [570, 330];

/** Shows an event with sounds, numbers and effects. */
export function presentWorldEvent(event: PveCombatEvent, presenters: Presenters): void {
  const { scene, audio } = presenters;
  const { visuals, view, player: actor, world } = scene;
  // Without visuals no region is on display, so the event is dropped, sound included.
  if (!visuals) return;
  const { player } = world;
  const { kind, x, z, value = 0, label, radius } = event;
  // Both constants are divided by the view's height, so the gap stays the same on screen: on a
  // view 1000 pixels high, a text near the player starts 2.4 + 0.57 = 2.97 m above the feet.
  const y =
    groundDistance(event, player) < OWN_PLACE_M
      ? player.y + (NUMBERS.has(kind) ? 0 : 2.4 + NAME_HEIGHT / view.height)
      : (event.y ?? visuals.groundY(x, z) + 2) + (NUMBERS.has(kind) ? LINE_HEIGHT / view.height : 0);
  // Events without a label pass undefined here and show no text.
  const float = (text: string | undefined, color: string, isBig = false) =>
    text && view.nameplates.pushFloatText(x, y, z, translate(text), color, isBig);
  // Only the player's own roll is heard.
  if (audio && (kind !== 'dodge' || event.dodgeInput)) playFightSound(event, audio);
  switch (kind) {
    case 'damage':
    case 'crit': {
      const isCrit = kind === 'crit';
      const isOwnLoss = event.targetId === player.id;
      // Any critical hit shakes the view, but an ordinary one does so only when the player is the
      // one hurt.
      if (isCrit || isOwnLoss) presenters.shake(0.16, 0.14);
      visuals.triggerLibraryEffect(isCrit ? 'hit_crit' : 'hit_normal', x, z, { colorCss: event.color });
      // The target may be a mob, another player or a figure not on display; in the last case only
      // the flash is left out.
      const figure = scene.mobs.get(event.targetId) ?? scene.peers.get(event.targetId);
      (isOwnLoss ? actor : figure?.actor)?.triggerHitFlash();
      float(`-${Math.round(value)}`, isOwnLoss ? '#FFAD92' : isCrit ? '#fde047' : '#ffffff', isCrit);
      break;
    }
    case 'heal':
      float(`+${Math.round(value)}`, '#4ade80');
      break;
    case 'skill_cast':
      // Lets go of the pose that the scene's update keeps striking on the same actor.
      scene.pose.release(actor, event.slot);
      visuals.showCast(event);
      break;
    case 'dodge':
      // A dodge without input is only labelled; the dash and puddle belong to the player's own
      // roll.
      if (event.dodgeInput) {
        actor.playState('dash', true);
        visuals.triggerLibraryEffect('hero_dash_puddle', x, z);
      }
      float(label, event.color ?? '#67e8f9');
      break;
    case 'telegraph_detonate':
      presenters.shake(0.28, 0.16);
      visuals.spawnBurst('ring', x, z, event.color ?? '#fb7185', radius ?? 5.5, 0.45);
      break;
    case 'kill':
      visuals.triggerLibraryEffect('event_death', x, z, { colorHex: 0xc084fc });
      float(label, '#fde047', true);
      break;
    case 'levelup':
      visuals.spawnBurst('pillar', x, z, '#fde047', 4, 0.9);
      float(label, '#fde047', true);
      break;
    case 'gather':
    case 'pickup':
      visuals.spawnBurst('spark', x, z, event.color, 2.2);
      float(label, event.color ?? '#4ade80', true);
      break;
    case 'callout':
    case 'cc':
      float(label, event.color ?? '#fbbf24', true);
      break;
    default:
  }
}
