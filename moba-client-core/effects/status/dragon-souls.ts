/*
 * Builds the effect for each dragon soul, chosen by element through DRAGON_SOUL_RIGS. Four of them
 * wind silk ribbons around the unit and differ in colour, speed and in what turns: each ribbon by
 * itself or the whole group. The mountain soul is a faceted shell with rocks circling it. Motion
 * is computed from the time t alone, so no state is carried between frames.
 */
import { Float32BufferAttribute, FrontSide, OctahedronGeometry } from 'three';
import { createRigSilk } from '#client/effects/status/legible';
import {
  createCrystalMaterial,
  createMotes,
  MOTE_ORDER,
  RIBBON_ORDER,
} from '#client/effects/status/orbit-pieces';
import {
  createPartRig,
  createPiece,
  groupOf,
  type PartRig,
  posed,
  putOnCircle,
  several,
} from '#client/effects/status/part-rig';
import { createIcosphereGeometry } from '#client/effects/toolkit/body-geometries';
import { createEffectMaterial, SHELLS } from '#client/effects/toolkit/effect-material';
import { createSpiralRibbonGeometry } from '#client/effects/toolkit/strip-geometries';
import { TURN } from '#core/kernel/geometry';
import type { DragonElement } from '#core/model/systems';

/** The effect around a unit for each dragon soul. */
export const DRAGON_SOUL_RIGS: Record<DragonElement, () => PartRig> = {
  fire: createFireSoul,
  ocean: createOceanSoul,
  mountain: createMountainSoul,
  cloud: createCloudSoul,
  thunder: createThunderSoul,
};

/**
 * The ribbons turn one by one, not as a group, because neighbours run in opposite directions.
 */
function createFireSoul(): PartRig {
  const silk = createRigSilk(0xea580c, 0xfef3c7, 0x991b1b, 0.88);
  const spirals = several(3, (k, phase) => {
    const spiral = createSpiralRibbonGeometry(0.46, 0.34, 0.74, 0.84, 0.068, 26, phase);
    return createPiece(spiral, silk, { y: 0.42 + 0.12 * (k % 2), order: RIBBON_ORDER });
  });
  return createPartRig('fire', spirals, (t) => {
    silk.uniforms.uTime.value = 1.6 * t;
    for (let k = 0; k < spirals.length; k += 1) {
      // Ribbons 0 and 2 share the speed 1.85 and keep their distance, while ribbon 1 runs against
      // them at 1.55.
      spirals[k]!.rotation.y = (k % 2 === 0 ? 1.85 : -1.55) * t + (TURN * k) / 3;
    }
  });
}

/**
 * Both ribbons use one geometry, so only height and angle separate them.
 */
function createOceanSoul(): PartRig {
  const silk = createRigSilk(0x0284c7, 0xe0f2fe, 0x0369a1, 0.86);
  const spiral = createSpiralRibbonGeometry(0.5, 0.4, 0.62, 1.12, 0.072, 30);
  const lower = createPiece(spiral, silk, { y: 0.26, order: RIBBON_ORDER });
  const upper = createPiece(spiral, silk, { y: 0.36, order: RIBBON_ORDER });
  return createPartRig('ocean', [lower, upper], (t) => {
    silk.uniforms.uTime.value = 1.4 * t;
    lower.rotation.y = -1.65 * t;
    // The upper ribbon starts half a turn away and turns 0.2 radians per second slower. The gap
    // therefore changes slowly, and after about 15.7 seconds the two lie in line, 0.1 apart in
    // height.
    upper.rotation.y = Math.PI - 1.45 * t;
  });
}

function createCloudSoul(): PartRig {
  const silk = createRigSilk(0x3b82f6, 0xf0f9ff, 0x1e3a5f, 0.88);
  const spirals = several(3, (k, phase) => {
    // Each ribbon is 0.04 wider than the one before, so they nest instead of cutting through each
    // other.
    const spiral = createSpiralRibbonGeometry(0.42 + 0.04 * k, 0.56 + 0.04 * k, 1.06, 1.15, 0.072, 32, phase);
    return createPiece(spiral, silk, { y: 0.24 + 0.07 * k, order: RIBBON_ORDER });
  });
  const rig = createPartRig('cloud', spirals, (t) => {
    // The whole group turns, once in about 2.4 seconds, so the ribbons keep their places relative
    // to each other.
    rig.group.rotation.y = 2.6 * t;
    silk.uniforms.uTime.value = 1.6 * t;
  });
  return rig;
}

function createThunderSoul(): PartRig {
  const silk = createRigSilk(0x7e22ce, 0x67e8f9, 0x3b0764, 0.92);
  const spirals = several(2, (k, phase) => {
    const spiral = createSpiralRibbonGeometry(0.54, 0.42, 0.88, 1.08, 0.056, 28, phase);
    return createPiece(spiral, silk, { y: 0.24 + 0.12 * k, order: RIBBON_ORDER });
  });
  const { motes, moteTime } = createMotes({
    count: 2,
    sizeM: 0.038,
    orbitM: 0.54,
    primaryHex: 0x9333ea,
    coreHex: 0xa5f3fc,
  });
  const rig = createPartRig('thunder', [...spirals, ...motes], (t) => {
    rig.group.rotation.y = 2.35 * t;
    silk.uniforms.uTime.value = 3.1 * t;
    moteTime.value = 2.4 * t;
    for (let k = 0; k < motes.length; k += 1) {
      // The beads rest at 0.54 and 0.76 and move in opposite phase: one is at its highest when the
      // other is at its lowest.
      motes[k]!.position.y = 0.54 + 0.22 * k + 0.06 * Math.sin(7.5 * t + Math.PI * k);
    }
  });
  return rig;
}

/**
 * MOUNTAIN_SHELL is a const further down, so this can run only after the module has loaded. The
 * record of builders above may name it earlier because function declarations are hoisted.
 */
function createMountainSoul(): PartRig {
  const facets = createIcosphereGeometry(0.72, 1);
  facets.computeVertexNormals();
  // Gives the three corners of each triangle the weights (1,0,0), (0,1,0) and (0,0,1), from which
  // the shader finds the edges. This needs geometry without an index, where three successive
  // vertices form one triangle; shared vertices could not hold a weight for each triangle.
  const corners = several(facets.getAttribute('position').count / 3, () => [1, 0, 0, 0, 1, 0, 0, 0, 1]);
  facets.setAttribute('aBary', new Float32BufferAttribute(corners.flat(), 3));
  const amber = createEffectMaterial({
    name: 'MountainShell',
    uniforms: { uTime: 0 },
    drawing: MOUNTAIN_SHELL,
    side: FrontSide,
  });
  const shell = createPiece(facets, amber, { y: 0.96, order: 25 });
  // Stretches the 0.72 shell to about 0.66 sideways and 0.81 upwards, which fits a standing body
  // better than a ball.
  shell.scale.set(0.92, 1.12, 0.92);

  const splinter = new OctahedronGeometry(0.058).scale(0.82, 1.38, 0.72);
  const stone = createCrystalMaterial({
    color: 0x92400e,
    emissive: 0xd97706,
    emissiveIntensity: 0.65,
    roughness: 0.38,
    metalness: 0.36,
  });
  // The rocks circle at 0.68, just outside the shell's 0.66. Their heights are relative to the
  // ring at 0.9, so they float at 1.0 and 0.82 in turn.
  const rocks = several(4, (k, angle) => {
    const pose = { y: k % 2 === 0 ? 0.1 : -0.08, turned: [0.7 * k, -angle, 0.45 * k] as const };
    return putOnCircle(createPiece(splinter, stone, { ...pose, order: MOTE_ORDER }), angle, 0.68);
  });
  const ring = posed(groupOf(...rocks), { y: 0.9 });
  return createPartRig('mountain', [shell, ring], (t) => {
    shell.rotation.y = 0.35 * t;
    amber.uniforms.uTime.value = t;
    // Only the ring turns, against the shell, and the rocks keep their fixed tilts within it.
    ring.rotation.y = -1.15 * t;
  });
}

/**
 * Passes the weights on, so that they are interpolated across the triangle. It must stand before
 * MOUNTAIN_SHELL, which reads it while the module loads.
 */
const MOUNTAIN_SHELL_VERTEX = /* glsl */ `
attribute vec3 aBary;
varying vec3 vBary;
void main() {
  vBary = aBary;
  place(position);
}`;

/**
 * The smallest of the three weights is 0 on an edge and largest in the middle of a facet, so a low
 * value draws the wire. `outline` grows where the surface turns away from the viewer and
 * strengthens both wire and opacity.
 */
const MOUNTAIN_SHELL = SHELLS.add(
  /* glsl */ `
varying vec3 vBary;
void main() {
  float outline = 1.0 - facing();
  float wire = fall(0.02, 0.09, min(vBary.x, min(vBary.y, vBary.z))) * mix(0.5, 1.5, outline);
  float sheen = 1.0 + 0.12 * sin(6.0 * vPlace.y - 2.6 * uTime);
  float alpha = min(0.84, (0.78 * pow(outline, 2.5) + 0.44 * wire + 0.05) * sheen);
  if (alpha < 0.02) discard;
  vec3 color = mix(picked(0.52, 0.24, 0.06), picked(0.95, 0.64, 0.12), unit(0.6 * sunlight(vec3(0.5, 0.8, 0.4)) + 0.5 * wire));
  float hot = 0.85 * pow(outline, 3.2);
  paint(mix(color, 1.12 * picked(1.0, 0.95, 0.76), hot), alpha, min(0.9, alpha * mix(0.92, 0.62, hot)));
}`,
  MOUNTAIN_SHELL_VERTEX,
);
