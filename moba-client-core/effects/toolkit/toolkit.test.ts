/*
 * Checks the effects toolkit by its results: parsed and derived colours, weapon nodes, shared
 * sprite textures, seamless noise and the vertices of the geometries. No renderer is involved, so
 * the shaders are not covered. The geometry tests read vertices by index through one helper and
 * therefore depend on the order in which the builders store them.
 */
import { type BufferGeometry, Group, Vector3 } from 'three';
import { describe, expect, it } from 'vitest';
import {
  createFlaredColumnGeometry,
  createProjectileBodyGeometry,
} from '#client/effects/toolkit/body-geometries';
import { parseCssHexColor } from '#client/effects/toolkit/css-color';
import { deriveDeepColor } from '#client/effects/toolkit/effect-material';
import { createLightningBoltGeometry } from '#client/effects/toolkit/lightning-geometry';
import { cellEdgeNoise2D, fbmNoise2D } from '#client/effects/toolkit/periodic-noise';
import { paintSharedPictures } from '#client/effects/toolkit/shared-pictures';
import { createSpriteBillboard } from '#client/effects/toolkit/sprite-billboard';
import {
  createCurvedBandGeometry,
  createFlameCrownGeometry,
  createSlashArcGeometry,
  createSpiralRibbonGeometry,
} from '#client/effects/toolkit/strip-geometries';
import { isUnderWeaponNode } from '#client/effects/toolkit/weapon-nodes';

const vertex = (geometry: BufferGeometry, index: number, name = 'position') =>
  new Vector3().fromBufferAttribute(geometry.getAttribute(name), index);

// The second argument, 7, is the fallback, so rows that expect 7 are rejected inputs. Digits after
// the sixth are ignored, and `#12wxyz` keeps the digits before the first invalid one.
it.each([
  ['#F97316', 0xf97316],
  ['#f97316cc', 0xf97316],
  ['#12wxyz', 0x12],
  ['#fff', 7],
  ['f973160', 7],
  ['#uvwxyz', 7],
  ['#-12345', 7],
  [undefined, 7],
])('reads the colour %s', (css, hex) => {
  expect(parseCssHexColor(css, 7)).toBe(hex);
});

// White has a saturation of 0 and a lightness of 1, so neither expected value can be carried over
// from the input.
it('derives a dark and saturated colour even from white', () => {
  const { s, l } = deriveDeepColor(0xffffff).getHSL({ h: 0, s: 0, l: 0 });
  expect(s).toBeCloseTo(0.45);
  expect(l).toBeCloseTo(0.22);
});

it('knows the parts of a weapon, whatever the root is called', () => {
  const named = (name: string) => Object.assign(new Group(), { name });
  const [root, arm, sword, edge] = [
    named('weapon_rack'),
    named('arm'),
    named('weapon_sword_r'),
    named('edge'),
  ];
  // `add` returns the parent, so this builds root > arm > sword > edge. The root's own name also
  // starts with `weapon_`, which would make all four true if the search did not stop before it.
  root.add(arm.add(sword.add(edge)));
  expect([root, arm, sword, edge].map((node) => isUnderWeaponNode(node, root))).toEqual([
    false,
    false,
    true,
    true,
  ]);
});

it('shares one texture among the sprites of a key, also without a page', () => {
  const [one, other] = [createSpriteBillboard('stun_star', 1), createSpriteBillboard('stun_star', 2)];
  expect(one.material).not.toBe(other.material);
  expect(one.material.map).toBe(other.material.map);
  // Also fails if the maps were all null, which the line above would accept.
  expect(one.material.map).not.toBe(createSpriteBillboard('snowflake', 1).material.map);
});

describe('computed textures', () => {
  it.each([fbmNoise2D, cellEdgeNoise2D])('%o has no seam', (noise) => {
    for (let y = 0.03; y < 1; y += 0.1) {
      // The two points lie on either side of the seam. The next line crosses the other seam and
      // also shifts by a whole period.
      expect(noise(-1e-7, y, 5, 43)).toBeCloseTo(noise(1e-7, y, 5, 43), 4);
      expect(noise(y, 1 - 1e-7, 5, 43)).toBeCloseTo(noise(y + 1, 0, 5, 43), 4);
    }
  });

  it('keeps the cracked disc inside its circle, and whole at its middle', () => {
    const { runeCrackTex } = paintSharedPictures();
    const texel = (x: number, y: number) => [...runeCrackTex.slice(4 * (256 * y + x), 4 * (256 * y + x + 1))];
    // This texel is about 153 from the middle at (128, 128), which is more than half the width of
    // 256.
    expect(texel(20, 20)).toEqual([0, 0, 0, 0]);
    const [crack, , falloff] = texel(128, 128);
    expect(crack).toBeLessThan(12);
    // A precision of -1 allows a difference of less than 5.
    expect(falloff).toBeCloseTo(202, -1);
  });
});

describe('geometries', () => {
  // A strip has 2 * (segments + 1) vertices, so the default 56 segments of the slash give 114. Its
  // outer radius is smaller than the inner one here, to cover the minimum width.
  it.each([
    ['slash', createSlashArcGeometry(2, 1), 114],
    ['spiral', createSpiralRibbonGeometry(0, 1, 2), 98],
    ['crown', createFlameCrownGeometry(1, 2, 1), 130],
    ['band', createCurvedBandGeometry(1, 0.2), 90],
    ['column', createFlaredColumnGeometry(1, 1, 3), 49 * 11],
    ['projectile', createProjectileBodyGeometry(), 29 * 13],
    ['bolt', createLightningBoltGeometry(), 240],
  ])('the %s uses all its vertices, and all coordinates are valid numbers', (_, geometry, count) => {
    expect(new Set(geometry.index!.array).size).toBe(count);
    for (const attribute of Object.values(geometry.attributes)) {
      expect([attribute.count, attribute.array.every(Number.isFinite)]).toEqual([count, true]);
    }
  });

  it('swings a blade from -x over +z to +x', () => {
    const blade = createSlashArcGeometry(1, 2, Math.PI, 2);
    // Odd indices are on the outer edge, at t = 0, 0.5 and 1. Adding 0 turns -0 into 0, because
    // `toEqual` tells them apart.
    expect([1, 3, 5].map((index) => Math.round(vertex(blade, index).x) + 0)).toEqual([-2, 0, 2]);
    expect(vertex(blade, 3).z).toBeCloseTo(2, 1);
  });

  it('turns the faces of bodies outward', () => {
    // Triangles wound the other way would give a negative x here.
    expect(vertex(createFlaredColumnGeometry(1, 1, 3), 49 * 5, 'normal').x).toBeGreaterThan(0.9);
    expect(vertex(createProjectileBodyGeometry(), 29 * 8, 'normal').x).toBeGreaterThan(0.9);
  });

  it('ends at the origin, and always has the same shape for the same seed', () => {
    const bolt = (seed: number) => createLightningBoltGeometry(9, 0.22, seed);
    // The two vertices of the last pair cancel out only if their midpoint is the origin.
    expect(
      vertex(bolt(3), 48)
        .add(vertex(bolt(3), 49))
        .length(),
    ).toBeCloseTo(0);
    expect(vertex(bolt(3), 20)).toEqual(vertex(bolt(3), 20));
    expect(vertex(bolt(3), 20)).not.toEqual(vertex(bolt(7), 20));
  });
});
