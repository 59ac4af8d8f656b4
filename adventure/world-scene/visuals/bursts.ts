import {
  type BufferGeometry,
  Color,
  LinearSRGBColorSpace,
  Mesh,
  type ShaderMaterial,
  type Vector3,
} from 'three';
import {
  discard,
  standOnGround,
  UNIT_SHAPES,
  type VisualStage,
} from '#adventure/world-scene/visuals/marker-shapes';
import { GlowFamily, type GlowMaker } from '#client/render/glow-material';

export type BurstKind = 'ring' | 'slash' | 'spark' | 'pillar';

interface BurstLook {
  shape: BufferGeometry;
  paint: GlowMaker;
  lift: number;
  grow(scale: Vector3, maxScale: number, progress: number): void;
}

/** The light fades towards the sides of round shapes, so that they have no visible edge. */
const VERTEX = /* glsl */ `
varying vec2 vUv;
varying float vFacing;
void main() {
  vUv = uv;
  vFacing = abs(normalize(normalMatrix * normal).z);
  gl_Position = projectionMatrix * modelViewMatrix * vec4(position, 1.0);
}`;

const FAMILY = new GlowFamily();

function paintLight(name: string, strength: string): GlowMaker {
  return FAMILY.add({
    name,
    vertex: VERTEX,
    cover: 0.4,
    fragment: /* glsl */ `
varying vec2 vUv;
varying float vFacing;
uniform vec3 uTone;
uniform float uOpacity;
void main() {
  float light = ${strength};
  shine(mix(uTone, vec3(1.0), 0.5 * light * light), uOpacity * light);
}`,
  });
}

const RING: BurstLook = {
  shape: UNIT_SHAPES.ring,
  paint: paintLight('burst-ring', 'bell((length(2.0 * vUv - 1.0) - 0.92) / 0.04)'),
  lift: 0.16,
  grow: (scale, max, p) => scale.setScalar(0.45 + max * p),
};

const LOOKS: Readonly<Record<BurstKind, BurstLook>> = {
  ring: RING,
  slash: RING,
  spark: {
    shape: UNIT_SHAPES.sphere,
    paint: paintLight('burst-spark', 'pow(vFacing, 4.0)'),
    lift: 1.2,
    grow: (scale, max, p) => scale.setScalar(0.35 + 0.45 * max * p),
  },
  pillar: {
    shape: UNIT_SHAPES.pillar,
    paint: paintLight('burst-pillar', '0.7 * vFacing * vFacing * pow(1.0 - vUv.y, 1.5)'),
    lift: 2.4,
    grow: (scale, max, p) => scale.setScalar(max * (0.35 + 0.3 * p)).setY(1 + 0.4 * p),
  },
};

const MOST_WAITING = 48;
const OPACITY = 0.88;

/** All bursts share one shader program. */
export function createBurst(look = RING, color = '#fbbf24'): Mesh<BufferGeometry, ShaderMaterial> {
  const uTone = { value: new Color().setStyle(color, LinearSRGBColorSpace) };
  return new Mesh(look.shape, look.paint({ uTone, uOpacity: { value: OPACITY } }));
}

export class Bursts {
  private readonly live: {
    mesh: Mesh<BufferGeometry, ShaderMaterial>;
    look: BurstLook;
    maxScale: number;
    lifeSec: number;
    ageSec: number;
  }[] = [];

  constructor(private readonly stage: VisualStage) {}

  spawn(kind: BurstKind, x: number, z: number, color = '#fbbf24', maxScale = 3.5, lifeSec = 0.42): void {
    if (this.live.length > MOST_WAITING) discard(this.live.shift()!.mesh);
    const look = LOOKS[kind];
    const mesh = createBurst(look, color);
    standOnGround(this.stage, mesh, { x, z }, look.lift);
    look.grow(mesh.scale, maxScale, 0);
    this.stage.root.add(mesh);
    this.live.push({ mesh, look, maxScale, lifeSec, ageSec: 0 });
  }

  update(dtSec: number): void {
    for (let k = this.live.length - 1; k >= 0; k -= 1) {
      const burst = this.live[k]!;
      burst.ageSec += dtSec;
      const progress = burst.ageSec / burst.lifeSec;
      if (progress >= 1) {
        discard(burst.mesh);
        this.live.splice(k, 1);
        continue;
      }
      burst.look.grow(burst.mesh.scale, burst.maxScale, progress);
      burst.mesh.material.uniforms.uOpacity!.value = OPACITY * (1 - progress);
    }
  }
}
