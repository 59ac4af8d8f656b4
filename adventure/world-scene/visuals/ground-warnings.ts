import { type BufferGeometry, CircleGeometry, Group, Mesh, RingGeometry } from 'three';
import type { PveProjectile, PveTelegraph } from '#adventure/common/pve-records';
import { RollCall } from '#adventure/world-scene/roll-call';
import {
  discard,
  layFlat,
  type Marker,
  markerMaterial,
  standOnGround,
  UNIT_SHAPES,
  type VisualStage,
} from '#adventure/world-scene/visuals/marker-shapes';
import { clamp } from '#core/kernel/geometry';

interface Warning {
  shape: PveTelegraph['shape'];
  group: Group;
  /** The complete area of the attack. */
  edge: Marker;
  /** Grows and reaches the edge when the attack hits. */
  fill: Marker;
}

const DEFAULT_LINE_LENGTH = 14;
/** Darker than the rim, because a light colour looks grey on grass. */
const GROUND = { opacity: 0.55, lightness: -0.25 };

export function createWarnings(stage: VisualStage): RollCall<PveTelegraph, Warning> {
  return new RollCall<PveTelegraph, Warning>({
    create(telegraph) {
      const color = telegraph.color || '#fb7185';
      const [edgeShape, fillShape] = shapesOf(telegraph);
      const edge = createWarningMark(edgeShape, color, 0.9);
      const fill = createWarningMark(fillShape, color, 0.28);
      // The rim alone would look like the dangerous part, and the space inside like a shelter.
      if (telegraph.shape !== 'line') {
        const ground = createWarningMark(fillShape, color, GROUND.opacity);
        ground.material.color.offsetHSL(0, 0, GROUND.lightness);
        edge.add(ground);
      }
      const group = new Group().add(edge, fill);
      stage.root.add(group);
      return { shape: telegraph.shape, group, edge, fill };
    },
    update(warning, telegraph) {
      standOnGround(stage, warning.group, telegraph, 0.12);
      showProgress(warning, telegraph);
    },
    remove: ({ group }) => discard(group),
    fits: (warning, telegraph) => warning.shape === telegraph.shape,
  });
}

export function createWarningMark(shape: BufferGeometry, color: string, opacity: number): Marker {
  const mark = new Mesh(shape, markerMaterial(color, opacity));
  // Tone mapping would make the warning colour pale.
  mark.material.toneMapped = false;
  return mark;
}

/** Cones are displayed exactly; a full circle would keep the player away from safe ground. */
function shapesOf({ shape, angleRad }: PveTelegraph) {
  if (shape === 'line') return [UNIT_SHAPES.plane, UNIT_SHAPES.plane] as const;
  if (shape === 'circle' || !(angleRad > 0)) return [UNIT_SHAPES.ring, UNIT_SHAPES.disc] as const;
  const start = -(Math.PI + angleRad) / 2;
  return [
    layFlat(new RingGeometry(0.84, 1, 18, 1, start, angleRad)),
    layFlat(new CircleGeometry(1, 18, start, angleRad)),
  ] as const;
}

function showProgress({ group, edge, fill }: Warning, telegraph: PveTelegraph): void {
  const { shape, radius, dirX, dirZ } = telegraph;
  const progress = clamp(telegraph.elapsed / Math.max(0.05, telegraph.duration), 0.05, 1);
  if (shape !== 'circle') group.rotation.y = Math.atan2(dirX, dirZ);
  if (shape !== 'line') {
    edge.scale.setScalar(radius);
    fill.scale.setScalar(radius * progress);
    fill.material.opacity = 0.22 + 0.38 * progress;
    return;
  }
  const length = telegraph.length || DEFAULT_LINE_LENGTH;
  edge.scale.set(2 * radius, 1, length);
  edge.position.z = length / 2;
  edge.material.opacity = 0.24;
  fill.scale.set(1.8 * radius, 1, progress * length);
  fill.position.set(0, 0.02, (progress * length) / 2);
  fill.material.opacity = 0.45 + 0.35 * progress;
}

export function createProjectiles(stage: VisualStage): RollCall<PveProjectile, Marker> {
  return new RollCall<PveProjectile, Marker>({
    create({ color }) {
      const hue = color || '#38bdf8';
      const ball = new Mesh(UNIT_SHAPES.sphere, markerMaterial(hue, 0.7));
      const core = new Mesh(UNIT_SHAPES.sphere, markerMaterial('#fff7e0', 0.9));
      core.scale.setScalar(0.5);
      const tail = new Mesh(UNIT_SHAPES.sphere, markerMaterial(hue, 0.4));
      tail.scale.set(0.6, 0.6, 2.4);
      tail.position.z = -1.7;
      stage.root.add(ball.add(tail, core));
      return ball;
    },
    update(ball, { x, y, z, vx, vz, radius }) {
      ball.position.set(x, y ?? stage.groundY(x, z) + 1.25, z);
      ball.rotation.y = Math.atan2(vx, vz);
      ball.scale.setScalar(clamp(0.55 * radius, 0.28, 0.95));
    },
    remove: discard,
  });
}
