/*
 * Connects the hero look interface to one VagnerVfx controller, which the returned functions
 * share. Attacks, casts and skill previews start effects from an action, while the sync functions
 * pass on the state of units, zones and projectiles from the match, with hostility worked out
 * here.
 */
import { type HeroLookMaker, LIBRARY_REACH } from '#client/effects/heroes/hero-look';
import { raised } from '#client/effects/heroes/tracked-casts';
import { fullLeap, VAGNER_HAND_M, VagnerVfx } from '#client/effects/heroes/vagner/vagner-vfx';
import { aheadOf } from '#client/effects/system/effect-keys';
import { SKILL_KEYS } from '#core/model/basics';

export const createVagnerLook: HeroLookMaker = (parent, quality, match) => {
  const vagner = new VagnerVfx(parent, quality);
  return {
    controller: vagner,
    marksGround: true,
    attack: (action) => vagner.spawn('AA', action.from, action.to, action),
    queueLaunch: (delaySec, release) => vagner.queueLaunch(delaySec, release),

    // Without a caster entity the whole skill is spawned from the action. With one, only slot 0
    // draws something here, and the other slots start nothing.
    cast({ slot, casterEntityId, getMuzzlePos }, action) {
      const { from, to, yaw, muzzle } = action;
      const skill = SKILL_KEYS[slot] ?? 'Q';
      // The muzzle is looked up when this runs, not when it is queued, so a queued ignition starts
      // from the weapon's position at release. The action's muzzle and then a point at hand height
      // are the fallbacks.
      const ignite = () => vagner.ignite(getMuzzlePos?.() ?? muzzle ?? raised(from, VAGNER_HAND_M), to);
      if (casterEntityId === undefined)
        vagner.spawn(skill, from, skill === 'R' ? fullLeap(from, yaw) : to, action);
      else if (slot === 0 && getMuzzlePos) vagner.queueLaunch(0, ignite);
      else if (slot === 0) ignite();
    },

    showSkill(slot, action, { vfx, cue }) {
      const { from, to, yaw } = action;
      const skill = SKILL_KEYS[slot]!;
      // A pair of coordinates, spread below as both the start and the end of the ignite effect.
      const struck = aheadOf(cue, LIBRARY_REACH);
      if (skill === 'R') {
        vagner.previewSwap(from, yaw, to);
        return;
      }
      vagner.spawn(skill, from, to, action);
      if (skill === 'Q') vfx.spawnSummonerSpellVfx('s_ignite', ...struck, ...struck);
      else if (skill === 'E') vfx.spawnSlowBurst(...struck, 1.15);
      else {
        vfx.spawnShieldGainBurst(cue.coreX, cue.coreY, 'universal');
        vfx.stage
          .particlesNear(from.x, from.z)
          ?.emitHasteBurst(from.x, from.y, from.z, 0x22d3ee, 0xe0f2fe, 1);
      }
    },

    rehearseWarning: (at) => vagner.syncRWindup(0, at, 0, 1),
    syncCaster: (unit) => vagner.syncLiveWindup(unit, match.isHostile(unit.team)),
    syncZone: (zone, remainSec) => vagner.syncZone(zone, match.units, match.isHostile(zone.team), remainSec),
    syncProjectile(projectile) {
      vagner.syncOrb(projectile, match, match.find(projectile.targetId));
      return true;
    },
  };
};
