/*
 * Plays the clips of two palette heroes without rendering, and checks that each one shows
 * something and leaves nothing behind for the next.
 */
import { Scene, Vector3 } from 'three';
import { expect, test } from 'vitest';
import { NativeHeroVfx } from '#client/effects/heroes/guest-heroes/native-hero-vfx';

const AT = new Vector3(50, 3, -50.5);

test.each(['jade_river', 'vezore_red'])('every clip of the palette hero %s shows, and ends', (heroId) => {
  const native = new NativeHeroVfx(new Scene());
  expect(native.triggerClipVfx('idle', AT, 0, heroId)).toBe(false);
  for (const clip of ['attack1', 'attack_crit', 'cast_q', 'cast_w', 'cast_e', 'cast_r', 'recall']) {
    native.triggerClipVfx(clip, AT, 0, heroId);
    expect(native.getActiveEffectCount()).toBeGreaterThan(0);
    // Two seconds in all, which outlasts the 1.3 seconds of the recall sigil.
    for (let frame = 0; frame < 40; frame += 1) native.update(0.05);
    expect([native.getActiveEffectCount(), native.getActiveParticleCount()]).toEqual([0, 0]);
  }
});
