import {
  type BufferGeometry,
  Group,
  Mesh,
  type Object3D,
  PlaneGeometry,
  Points,
  type ShaderMaterial,
  Sprite,
} from 'three';
import {
  createPlasmaRailMaterial,
  createWindCurtainMaterial,
} from '#client/effects/toolkit/barrier-materials';
import {
  createFlaredColumnGeometry,
  createIcosphereGeometry,
  createProjectileBodyGeometry,
} from '#client/effects/toolkit/body-geometries';
import {
  createAttackTargetPulseMaterial,
  createGroundRingMaterial,
  createMoveOrderPingMaterial,
} from '#client/effects/toolkit/command-markers';
import {
  createGroundRuneDiscMaterial,
  createImpactStarburstMaterial,
  createScorchCraterMaterial,
  createSoftGlowDiscMaterial,
  createThinRingMaterial,
} from '#client/effects/toolkit/disc-materials';
import { createLightningBoltGeometry } from '#client/effects/toolkit/lightning-geometry';
import { createSpriteBillboard } from '#client/effects/toolkit/sprite-billboard';
import {
  createFlameCrownGeometry,
  createSlashArcGeometry,
  createSpiralRibbonGeometry,
} from '#client/effects/toolkit/strip-geometries';
import {
  createFlameCrownMaterial,
  createLightningStrikeMaterial,
  createSilkRibbonMaterial,
  createSlashArcMaterial,
} from '#client/effects/toolkit/strip-materials';
import {
  createFresnelShellMaterial,
  createLightShaftMaterial,
  createProjectileBodyMaterial,
} from '#client/effects/toolkit/volume-materials';
import { compileSoon } from '#client/render/shader-prewarm';

type EffectMesh = Mesh<BufferGeometry, ShaderMaterial>;

/**
 * The 3D library deletes a shader program together with the last material that uses it, and most effects
 * only exist for seconds. This hidden group contains one of each for the lifetime of the view, so that they
 * are compiled once during loading.
 */
export class ShaderKeeper {
  readonly group = new Group();

  /** `others` use materials from outside the toolkit. The keeper disposes all of them. */
  constructor(others: readonly Object3D[] = [], toolkit: readonly Object3D[] = createToolkitSamples()) {
    this.group.name = 'VfxPrewarmKeeper';
    this.group.visible = false;
    compileSoon(this.group);
    // All sprites share one program.
    this.group.add(...toolkit, ...others, createSpriteBillboard('stun_star', 1));
  }

  dispose(): void {
    this.group.removeFromParent();
    this.group.traverse((kept) => {
      const hasShape = kept instanceof Mesh || kept instanceof Points;
      if (hasShape) kept.geometry.dispose();
      if (hasShape || kept instanceof Sprite) kept.material.dispose();
    });
  }
}

/**
 * Every material of the toolkit, each on its usual geometry, because the shader program depends on the
 * geometry's attributes.
 */
export function createToolkitSamples(): EffectMesh[] {
  const colors = { primaryHex: 0xf97316, coreHex: 0xfef3c7 };
  const { primaryHex, coreHex } = colors;
  const onGround = () => new PlaneGeometry(4, 4).rotateX(-Math.PI / 2);
  return [
    new Mesh(onGround(), createMoveOrderPingMaterial(primaryHex, coreHex)),
    new Mesh(createFlameCrownGeometry(0.62, 1.82, 1.05, 32), createFlameCrownMaterial(colors)),
    new Mesh(createSlashArcGeometry(0.65, 2), createSlashArcMaterial(colors)),
    new Mesh(createSpiralRibbonGeometry(0.92, 1.25, 2.6), createSilkRibbonMaterial(primaryHex, coreHex)),
    new Mesh(createLightningBoltGeometry(4), createLightningStrikeMaterial(primaryHex, coreHex)),
    new Mesh(createFlaredColumnGeometry(0.78, 0.96, 4.2, 36), createLightShaftMaterial(colors)),
    new Mesh(createProjectileBodyGeometry(), createProjectileBodyMaterial(colors)),
    new Mesh(createIcosphereGeometry(0.4), createFresnelShellMaterial(primaryHex)),
    new Mesh(onGround(), createGroundRuneDiscMaterial(colors)),
    new Mesh(onGround(), createThinRingMaterial(primaryHex)),
    new Mesh(onGround(), createSoftGlowDiscMaterial(primaryHex)),
    new Mesh(onGround(), createScorchCraterMaterial(primaryHex)),
    new Mesh(onGround(), createAttackTargetPulseMaterial()),
    new Mesh(onGround(), createGroundRingMaterial(primaryHex, 0.9)),
    new Mesh(new PlaneGeometry(4, 2, 24, 8).translate(0, 1, 0), createWindCurtainMaterial(false)),
    new Mesh(new PlaneGeometry(4, 1).rotateX(-Math.PI / 2), createPlasmaRailMaterial(true)),
    new Mesh(new PlaneGeometry(1.38, 1.38), createImpactStarburstMaterial(colors)),
  ];
}
