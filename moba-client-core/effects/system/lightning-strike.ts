/*
 * Shows lightning that strikes a scene point, with a dim halo and a flash near the ground. Two
 * bolt shapes are built in advance, and the update function swaps them for a moment so that the
 * bolt seems to strike again. All parts hang on one group, which the stage drives and frees as a
 * single-use effect.
 */
import { Group, Mesh } from 'three';
import { ordered } from '#client/effects/system/effect-pool';
import type { EffectStage } from '#client/effects/system/effect-stage';
import { setLife } from '#client/effects/system/pooled-shapes';
import { createLightningBoltGeometry } from '#client/effects/toolkit/lightning-geometry';
import { createSpriteBillboard } from '#client/effects/toolkit/sprite-billboard';
import { createLightningStrikeMaterial } from '#client/effects/toolkit/strip-materials';

/** During this part of its duration, the lightning has a second shape. */
const RESTRIKE = { from: 0.16, to: 0.38 };
/**
 * Also a share of the duration: in a strike of 0.3 s the flash is gone after 0.186 s.
 */
const FLASH_ENDS = 0.62;

export function spawnSkyLightningStrike(
  stage: EffectStage,
  x: number,
  z: number,
  groundY: number,
  colorHex = 0xf59e0b,
  coreHex = 0xffffff,
  deepHex = 0x92400e,
  lifeSec = 0.3,
  heightM = 9.2,
): void {
  const seed = stage.transientBoltSeed;
  // A strike uses two seeds: 1 and 2, then 3 and 4 for the next.
  stage.transientBoltSeed += 2;
  const bright = createLightningStrikeMaterial(colorHex, coreHex, deepHex);
  const dim = createLightningStrikeMaterial(colorHex, colorHex, deepHex);
  dim.uniforms.uOpacity.value = 0.4;
  const first = ordered(new Mesh(createLightningBoltGeometry(heightM, 0.22, seed), bright), 35);
  const second = ordered(new Mesh(createLightningBoltGeometry(heightM, 0.2, seed + 1), bright), 35);
  // Shares the seed of the first bolt so that it follows the same shape.
  const halo = ordered(new Mesh(createLightningBoltGeometry(heightM, 0.5, seed), dim), 33);
  const flash = createSpriteBillboard('flash_vertical', 1.32, 2.05, 1, 44, false);
  flash.position.y = 0.96;
  const root = new Group().add(first, second, halo, flash);
  root.position.set(x, groundY + 0.04, z);

  const update = (t: number) => {
    second.visible = t > RESTRIKE.from && t < RESTRIKE.to;
    first.visible = !second.visible;
    setLife(bright, t, 1.4 * t * lifeSec);
    setLife(dim, t, 1.4 * t * lifeSec);
    // Capped at 1, so that the flash stays at opacity 0 for the rest of the strike.
    const spent = Math.min(1, t / FLASH_ENDS);
    const size = 0.55 + 1.65 * Math.sin((Math.min(1, 2.2 * spent) * Math.PI) / 2);
    flash.scale.set(0.72 * size, 1.18 * size, 1);
    flash.material.opacity = 1 - spent ** 1.4;
  };
  stage.addTransientFx({ root, age: 0, life: lifeSec, update });
}
