import { Color, CylinderGeometry, Group, Mesh, PlaneGeometry, Sprite, SpriteMaterial } from 'three';
import { type EffectKind, ordered } from '#client/effects/system/effect-pool';
import { getEffectTextures } from '#client/effects/system/effect-textures';
import { SHAPES, unhidden } from '#client/effects/system/shared-shapes';
import {
  createPlasmaRailMaterial,
  createWindCurtainMaterial,
} from '#client/effects/toolkit/barrier-materials';
import { createGroundRingMaterial } from '#client/effects/toolkit/command-markers';
import { DISC_GLSL } from '#client/effects/toolkit/disc-materials';
import { createEffectMaterial, DISC_LIGHTS } from '#client/effects/toolkit/effect-material';
import { createPictureMaterial } from '#client/effects/toolkit/picture-material';
import type { StrikeShape } from '#core/jungle/monster/strike-shapes';

/** An effect on the ground that lasts. Its owner positions the root and updates these values every frame. */
export interface AreaShape {
  root: Group;
  show(state: Readonly<AreaState>): void;
}

export interface AreaState {
  /** The radius of an area, or the length of a wall. */
  sizeM: number;
  colorHex: number;
  isHostile: boolean;
  /** The share of its duration that has passed. */
  progress: number;
  opacity: number;
  timeSec: number;
  /** Set for attacks that do not hit a whole circle. */
  strike?: StrikeShape | undefined;
}

/** Radius of the ring's line on its quad, as a share. */
const GROUND_RING_LINE = 0.86;

/** The rim is exactly at the edge of the area, and the area fills from the centre as its time runs out. */
export const AREA_RING: EffectKind<AreaShape> = {
  spares: 8,
  create() {
    const rim = ordered(new Mesh(SHAPES.decalQuadGeo, unhidden(createGroundRingMaterial(0xffffff, 1))), 18);
    const { uColor, uOpacity, uTime, uStyle } = rim.material.uniforms;
    const uniforms = {
      uRuneCrackTex: getEffectTextures().runeCircleTex,
      uColor: new Color(),
      uOpacity: 1,
      uTime: 0,
      uProgress: 0,
    };
    const material = createEffectMaterial({
      name: 'AreaFloor',
      uniforms,
      drawing: AREA_FLOOR,
      isOnGround: true,
    });
    const floor = ordered(new Mesh(SHAPES.decalQuadGeo, unhidden(material)), 17);
    Object.assign(material.uniforms, { uColor, uOpacity, uTime });
    return {
      root: new Group().add(floor, rim),
      show(state) {
        floor.scale.setScalar(state.sizeM);
        rim.scale.setScalar(state.sizeM / GROUND_RING_LINE);
        uColor.value.setHex(state.colorHex);
        uOpacity.value = state.opacity;
        uTime.value = state.timeSec;
        uStyle.value = Number(state.isHostile);
        material.uniforms.uProgress.value = state.progress;
      },
    };
  },
};

const AREA_FLOOR = DISC_LIGHTS.add(/* glsl */ `
void main() {${DISC_GLSL}
  vec2 turn = vec2(cos(0.4 * uTime), sin(0.4 * uTime));
  float runes = texture2D(uRuneCrackTex, 0.5 + 0.5 * mat2(turn.x, turn.y, -turn.y, turn.x) * at).a;
  float filled = fall(uProgress - 0.01, uProgress, r);
  float front = filled * bell(r - uProgress, 0.06);
  float alpha = (0.04 + 0.16 * r * r * r + 0.2 * runes + 0.1 * filled + 0.3 * front) * uOpacity;
  paint(uColor, alpha, 0.9 * alpha);
}`);

/** A ring, or a cone or lane along its x axis, which fills from its owner as the blow approaches. */
export const STRIKE_MARK: EffectKind<AreaShape> = {
  spares: 2,
  create() {
    const uniforms = {
      uColor: new Color(),
      uOpacity: 1,
      uProgress: 0,
      uHalfAngle: 0,
      uHalfWidth: 0,
      uHole: 0,
    };
    const material = createEffectMaterial({
      name: 'StrikeMark',
      uniforms,
      drawing: STRIKE_FLOOR,
      isOnGround: true,
    });
    const floor = ordered(new Mesh(SHAPES.decalQuadGeo, unhidden(material)), 17);
    const { uColor, uOpacity, uProgress, uHalfAngle, uHalfWidth, uHole } = material.uniforms;
    return {
      root: new Group().add(floor),
      show({ sizeM, colorHex, opacity, progress, strike }) {
        floor.scale.setScalar(sizeM);
        uColor.value.setHex(colorHex);
        uOpacity.value = opacity;
        uProgress.value = progress;
        uHalfAngle.value = (strike?.coneAngleRad ?? 0) / 2;
        uHalfWidth.value = (strike?.halfWidth ?? 0) / (100 * sizeM);
        uHole.value = (strike?.innerRadius ?? 0) / (100 * sizeM);
      },
    };
  },
};

const STRIKE_FLOOR = DISC_LIGHTS.add(/* glsl */ `
uniform float uHalfAngle;
uniform float uHalfWidth;
uniform float uHole;
void main() {
  vec2 at = 2.0 * vUv - 1.0;
  float r = length(at);
  float way = uHalfWidth > 0.0 ? at.x : r;
  float aside = 1.0;
  if (uHalfWidth > 0.0) aside = min(at.x, uHalfWidth - abs(at.y));
  if (uHalfAngle > 0.0) aside = r * sin(uHalfAngle - abs(atan(at.y, at.x)));
  if (uHole > 0.0) aside = min(aside, r - uHole);
  float inside = min(aside, 1.0 - way);
  if (inside < 0.0) discard;
  float filled = fall(uProgress - 0.01, uProgress, way);
  float front = filled * bell(way - uProgress, 0.06);
  float edge = bell(inside - 0.012, 0.014) + 0.3 * bell(inside, 0.07);
  float alpha = min(0.96, 0.1 + 0.14 * filled + 0.35 * front + 0.85 * edge) * uOpacity;
  paint(uColor, alpha, 0.9 * alpha);
}`);

const SWEEP_SPEED = -3.4;
const SCANNER_HEX = { own: 0xff8a70, hostile: 0xff3048 };

/** A disc with a rotating beam, below a cone of light from above its owner's head. */
export const SCANNER: EffectKind<AreaShape> = {
  spares: 2,
  create() {
    const { scannerRadarTex, scannerSweepTex, scannerBeamTex } = getEffectTextures();
    const dial = ordered(
      new Mesh(SHAPES.decalQuadGeo, unhidden(createPictureMaterial({ map: scannerRadarTex }))),
      17,
    );
    const sweep = ordered(
      new Mesh(SHAPES.decalQuadGeo, unhidden(createPictureMaterial({ map: scannerSweepTex }))),
      18,
    );
    const cone = new CylinderGeometry(0.06, 1.1, 2.45, 20, 1, true).translate(0, 2.45 / 2, 0);
    const parts = [
      dial,
      sweep,
      ordered(new Mesh(cone, unhidden(createPictureMaterial({ map: scannerBeamTex }))), 24),
    ];
    return {
      root: new Group().add(...parts),
      show({ sizeM, isHostile, opacity, timeSec }) {
        dial.scale.setScalar(sizeM / 0.962);
        sweep.scale.copy(dial.scale);
        sweep.rotation.y = SWEEP_SPEED * timeSec;
        for (const { material } of parts) {
          material.color.setHex(isHostile ? SCANNER_HEX.hostile : SCANNER_HEX.own);
          material.opacity = 0.75 * opacity;
        }
      },
    };
  },
};

const RELIC = { hex: 0x10b981, crossM: 1.25, heightM: 1.2 };

/** A cross that floats in a shaft of light above a turning circle of runes. */
export const HEALTH_RELIC: EffectKind<AreaShape> = {
  spares: 2,
  create() {
    const { healCrossTex, runeCircleTex, scannerBeamTex } = getEffectTextures();
    const look = { color: RELIC.hex };
    const runes = ordered(
      new Mesh(SHAPES.decalQuadGeo, unhidden(createPictureMaterial({ ...look, map: runeCircleTex }))),
      17,
    );
    const shaft = ordered(
      new Mesh(
        // Upside down, so that the light fades towards the top.
        new CylinderGeometry(0.6, 0.9, 2.4, 20, 1, true).rotateX(Math.PI).translate(0, 2.4 / 2, 0),
        createPictureMaterial({ ...look, map: scannerBeamTex }),
      ),
      24,
    );
    const cross = ordered(
      new Sprite(new SpriteMaterial({ map: healCrossTex, depthWrite: false, fog: false })),
      25,
    );
    return {
      root: new Group().add(runes, shaft, cross),
      show({ sizeM, timeSec }) {
        runes.scale.setScalar(1.25 * sizeM);
        runes.rotation.y = 0.5 * timeSec;
        cross.position.y = RELIC.heightM + 0.1 * Math.sin(2.1 * timeSec);
        cross.scale.setScalar(RELIC.crossM * (1 + 0.05 * Math.sin(4.2 * timeSec)));
      },
    };
  },
};

const CURTAIN_M = 3;

export const OWN_CURTAIN = curtain(false);
export const HOSTILE_CURTAIN = curtain(true);

/** A wall of wind along its x axis. A line on the ground makes it visible when seen from its end. */
function curtain(isHostile: boolean): EffectKind<AreaShape> {
  return {
    spares: 1,
    create() {
      const sheet = new PlaneGeometry(1, CURTAIN_M, 16, 6).translate(0, CURTAIN_M / 2, 0);
      const wind = ordered(new Mesh(sheet, createWindCurtainMaterial(isHostile)), 26);
      const foot = new PlaneGeometry(1, 0.5).rotateX(-Math.PI / 2);
      const parts = [wind, ordered(new Mesh(foot, createPlasmaRailMaterial(isHostile)), 18)];
      return {
        root: new Group().add(...parts),
        show({ sizeM, opacity, timeSec }) {
          for (const { scale, material } of parts) {
            scale.x = sizeM;
            material.uniforms.uOpacity.value = 0.9 * opacity;
            material.uniforms.uTime.value = timeSec;
          }
        },
      };
    },
  };
}
