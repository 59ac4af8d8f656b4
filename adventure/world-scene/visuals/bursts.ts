import { type BufferGeometry, Mesh, type Vector3 } from 'three';
import {
  discard,
  glowMaterial,
  type Marker,
  standOnGround,
  UNIT_SHAPES,
  type VisualStage,
} from '#adventure/world-scene/visuals/marker-shapes';

export type BurstKind = 'ring' | 'slash' | 'spark' | 'pillar';

interface BurstLook {
  shape: BufferGeometry;
  lift: number;
  grow(scale: Vector3, maxScale: number, progress: number): void;
}

const RING: BurstLook = {
  shape: UNIT_SHAPES.ring,
  lift: 0.16,
  grow: (scale, max, p) => scale.setScalar(0.45 + max * p),
};

const LOOKS: Readonly<Record<BurstKind, BurstLook>> = {
  ring: RING,
  slash: RING,
  spark: {
    shape: UNIT_SHAPES.sphere,
    lift: 1.2,
    grow: (scale, max, p) => scale.setScalar(0.35 + 0.45 * max * p),
  },
  pillar: {
    shape: UNIT_SHAPES.pillar,
    lift: 2.4,
    grow: (scale, max, p) => scale.setScalar(max * (0.35 + 0.3 * p)).setY(1 + 0.4 * p),
  },
};

const MOST_WAITING = 48;
const OPACITY = 0.88;

export class Bursts {
  private readonly live: {
    mesh: Marker;
    look: BurstLook;
    maxScale: number;
    lifeSec: number;
    ageSec: number;
  }[] = [];

  constructor(private readonly stage: VisualStage) {}

  spawn(kind: BurstKind, x: number, z: number, color = '#fbbf24', maxScale = 3.5, lifeSec = 0.42): void {
    if (this.live.length > MOST_WAITING) discard(this.live.shift()!.mesh);
    const look = LOOKS[kind];
    const mesh = new Mesh(look.shape, glowMaterial(color, OPACITY));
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
      burst.mesh.material.opacity = OPACITY * (1 - progress);
    }
  }
}
