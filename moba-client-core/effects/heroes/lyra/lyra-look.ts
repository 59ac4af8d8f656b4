/*
 * Connects a hero's events to one `LyraVfx`, which all the callbacks share. Attacks and previews
 * spawn complete effects, while a cast by a known entity adds only a ribbon. Zones and projectiles
 * are synced from the state of the match, which also supplies hostility, owners and targets.
 */
import { type HeroLookMaker, LIBRARY_REACH } from '#client/effects/heroes/hero-look';
import { LYRA_SKILL_MISSILE, LyraVfx, WEB_THREAD_DROP_M } from '#client/effects/heroes/lyra/lyra-vfx';
import { ahead } from '#client/effects/heroes/timed-effects';
import { raised } from '#client/effects/heroes/tracked-casts';
import { aheadOf } from '#client/effects/system/effect-keys';
import { SKILL_KEYS } from '#core/model/basics';

export const createLyraLook: HeroLookMaker = (parent, quality, match) => {
  const lyra = new LyraVfx(parent, quality);
  return {
    controller: lyra,
    marksGround: true,
    attack: (action) => lyra.spawn('AA', action.from, action.to, action),
    queueLaunch: (delaySec, release) => lyra.queueLaunch(delaySec, release),

    // Without a caster's id the whole skill is played from the action. With one, only W and E draw
    // anything here. The muzzle is read inside the queued callback, so the ribbon starts where the
    // hand is at the release; without a muzzle there is no ribbon.
    cast({ slot, casterEntityId, getMuzzlePos }, action) {
      const skill = SKILL_KEYS[slot] ?? 'Q';
      if (casterEntityId === undefined) {
        lyra.spawn(skill, action.from, action.to, action);
        return;
      }
      if (skill !== 'W' && skill !== 'E') return;
      lyra.queueLaunch(0, () => {
        const muzzle = getMuzzlePos ? getMuzzlePos() : action.muzzle;
        if (muzzle) lyra.ribbon(muzzle, raised(action.to, skill === 'E' ? -WEB_THREAD_DROP_M : 0));
      });
    },

    // Has no real targets, so it makes up two enemies, 1.55 beyond `to` and 1.5 to either side. W
    // and R are centered on the caster and use `from` for both points. `slot` must be a valid
    // index, as there is no fallback to Q.
    showSkill(slot, action, { vfx, cue }) {
      const { from, to, yaw } = action;
      const skill = SKILL_KEYS[slot]!;
      const isOnHerself = skill === 'W' || skill === 'R';
      const enemies = [-1.5, 1.5].map((aside) => ahead(ahead(to, yaw, 1.55), yaw + Math.PI / 2, aside));
      lyra.spawn(skill, from, isOnHerself ? from : to, { ...action, enemies });
      if (isOnHerself) vfx.spawnShieldGainBurst(cue.coreX, cue.coreY, 'universal');
      if (skill === 'E' || skill === 'R')
        vfx.spawnRootBurst(...aheadOf(cue, isOnHerself ? 0 : LIBRARY_REACH));
    },

    rehearseWarning: (at) => lyra.syncWindup('E', 0, at, 0, { radiusM: 1 }),
    syncZone: (zone, remainSec) =>
      lyra.syncZone(zone, match.isHostile(zone.team), match.bodyOf(zone.ownerId), remainSec),
    syncProjectile(projectile) {
      lyra.syncProjectile(projectile, match, match.find(projectile.targetId));
      return true;
    },
    // `style` counts only for the skill missile; other missiles pass 0.
    spawnMissileImpact({ id, vfxKey, style }, { x, y }) {
      lyra.impact(x, y, vfxKey === LYRA_SKILL_MISSILE ? style : 0, id);
      return true;
    },
  };
};
