/*
 * Supplies the materials and the geometry for the glowing tails behind shots. A request is turned
 * into a key for its look, and `find` returns the cached material or creates it. Because shots
 * share materials, one call to `setTime` per frame moves the flames of all of them, and a change
 * to one material shows on every shot that uses it.
 */
import { type BufferGeometry, Color } from 'three';
import { shared } from '#client/effects/system/effect-pool';
import { createEffectMaterial, STRIP_LIGHTS } from '#client/effects/toolkit/effect-material';
import { createSurface, stripIndices } from '#client/effects/toolkit/strip-geometries';
import { getMinionSkinPalette } from '#core/catalogs/minion-skins';
import type { MinionType } from '#core/model/minions';

export type CometMaterial = ReturnType<typeof createCometMaterial>;

/**
 * The materials for the tails of turret and minion shots. All shots with the same look share one, which is
 * created for the first of them.
 */
export class CometMaterials {
  private readonly byLook = new Map<string, CometMaterial>();

  getSharedTurretCometMat(isRed: boolean): CometMaterial {
    return this.find(isRed ? 'r' : 'b', () => createCometMaterial(isRed ? RED_TURRET : BLUE_TURRET, BLAZE));
  }

  getSharedMinionCometMat(skinId: string, isRed: boolean, kind: MinionType): CometMaterial {
    // Side and kind belong to the key because both affect the colours. The palette is looked up
    // only when the material is first created.
    return this.find(`${skinId}:${isRed ? 'r' : 'b'}:${kind}`, () => {
      const { primaryHex, secondaryHex } = getMinionSkinPalette(skinId, isRed ? 'red' : 'blue');
      // Healers of the blue side are green whatever their skin; those of the red side keep the
      // skin's colours.
      const body = kind === 'healer' && !isRed ? HEALING : { mid: secondaryHex, tail: primaryHex };
      return createCometMaterial({ core: isRed ? 0xfff5e0 : 0xf0fdff, ...body }, WAKE);
    });
  }

  setTime(elapsedSec: number): void {
    for (const { uniforms } of this.byLook.values()) uniforms.uTime.value = elapsedSec;
  }

  dispose(): void {
    for (const material of this.byLook.values()) material.dispose();
    // Emptied so that a later request creates a new material instead of returning a disposed one.
    this.byLook.clear();
  }

  private find(look: string, create: () => CometMaterial): CometMaterial {
    const material = this.byLook.get(look) ?? shared(create());
    this.byLook.set(look, material);
    return material;
  }
}

const RED_TURRET = { core: 0xfff7dc, mid: 0xff4c14, tail: 0xc8120c };
const BLUE_TURRET = { core: 0xf2fdff, mid: 0x28ccff, tail: 0x0a66f0 };
const HEALING = { mid: 0x10b981, tail: 0x047857 };
/**
 * The keys are spread into the uniforms, so they must match the names in the shader. `uOpacity` is
 * an upper limit on alpha, not a factor.
 */
const BLAZE = { uRipple: 0.12, uWaves: 20, uSpeed: 30, uCoreEnds: 0.78, uFade: 1.25, uOpacity: 0.97 };
const WAKE = { uRipple: 0.08, uWaves: 18, uSpeed: 26, uCoreEnds: 0.72, uFade: 1.35, uOpacity: 0.9 };

function createCometMaterial({ core, mid, tail }: typeof RED_TURRET, flame: typeof BLAZE) {
  const colors = { uCoreColor: new Color(core), uMidColor: new Color(mid), uTailColor: new Color(tail) };
  return createEffectMaterial({
    name: 'Comet',
    uniforms: { ...colors, ...flame, uTime: 0 },
    drawing: COMET,
  });
}

/**
 * The ripple runs from head to tail at `uSpeed / uWaves`, for turrets 30 / 20 = 1.5 tail lengths
 * per second. Nearly invisible pixels are discarded.
 */
const COMET = STRIP_LIGHTS.add(/* glsl */ `
uniform vec3 uCoreColor;
uniform vec3 uMidColor;
uniform vec3 uTailColor;
uniform float uRipple;
uniform float uWaves;
uniform float uSpeed;
uniform float uCoreEnds;
uniform float uFade;
void main() {
  float across = 2.0 * abs(vUv.y - 0.5);
  float core = fall(0.0, 0.3, across) * fall(0.0, uCoreEnds, vUv.x);
  float ripple = 1.0 + uRipple * sin(uWaves * vUv.x - uSpeed * uTime);
  float body = fall(0.35, 1.0, across * ripple) * pow(1.0 - unit(vUv.x), uFade) * ripple;
  float alpha = min(uOpacity, body + core);
  if (alpha < 0.02) discard;
  vec3 color = mix(uTailColor, uMidColor, fall(0.18, 0.88, vUv.x));
  paint(mix(color, uCoreColor, unit(core * core + 0.4 * fall(0.0, 0.08, vUv.x))), alpha, alpha);
}`);

/**
 * Three crossed quads behind a head that flies along +z. `uv.x` runs from the head to the end of the tail.
 */
export function buildTurretCometTailGeometry(): BufferGeometry {
  const quads = [0, 1, 2];
  // The planes stand 60 degrees apart, so some width shows from any side. Each narrows from 0.32
  // at the head to 0.04 at the end, 2.27 further back.
  const positions = quads.flatMap((k) => {
    const corner = (out: number, z: number) => [
      out * Math.cos((k * Math.PI) / 3),
      out * Math.sin((k * Math.PI) / 3),
      z,
    ];
    return [corner(0.16, 0.12), corner(-0.16, 0.12), corner(0.02, -2.15), corner(-0.02, -2.15)].flat();
  });
  // In the order of the corners: two at the head with u = 0, then two at the end with u = 1. Each
  // quad has four vertices, hence the index offset of 4 * k.
  const uvs = quads.flatMap(() => [0, 1, 0, 0, 1, 1, 1, 0]);
  return createSurface(
    positions,
    uvs,
    quads.flatMap((k) => stripIndices(1, 4 * k)),
  );
}
