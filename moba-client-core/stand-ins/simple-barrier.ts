import { CylinderGeometry, Group, Mesh, MeshBasicMaterial } from 'three';
import type { FountainBarrier, FountainBarrierPlan, ScenerySite } from '#client/map/scenery/scenery-ports';
import { terrainElevationAtCore } from '#client/platform/terrain-height';
import { disposeObjectResources } from '#client/render/object-resources';
import { getFountainBarrierArc } from '#core/map/fountain';
import { PLAY_TEAMS } from '#core/model/basics';

const COLORS = { blue: 0x2fc9b0, red: 0xff5a36 };
/** Bands of one wall, each lower than the last: together they are densest at the ground. */
const BANDS_M = [1.7, 1.2, 0.8, 0.5, 0.3];
const OPACITY = 0.14;
const SINK_SEC = 0.6;

/** A wall of light where the fountain's barrier holds the heroes back; it sinks when they may go. */
export function createSimpleBarrier({ riftMap }: ScenerySite, plan: FountainBarrierPlan): FountainBarrier {
  const group = new Group();
  for (const team of PLAY_TEAMS) {
    const { cx, cy, innerR } = getFountainBarrierArc(riftMap, team);
    const material = new MeshBasicMaterial({
      color: COLORS[team],
      transparent: true,
      opacity: OPACITY,
      depthWrite: false,
    });
    for (const height of BANDS_M) {
      const outside = new CylinderGeometry(innerR / 100, innerR / 100, height, 64, 1, true).translate(
        0,
        height / 2,
        0,
      );
      // Its mirror image is seen from within; a two-sided material would cost another shader program.
      for (const geometry of [outside, outside.clone().scale(-1, 1, 1)]) {
        const band = new Mesh(geometry, material);
        band.position.set(cx / 100, 0, -cy / 100);
        group.add(band);
      }
    }
  }
  let stood = true;
  return {
    group,
    update(matchTimeSec) {
      const openSec = matchTimeSec - plan.startDelaySec - plan.durationSec;
      const dissolves = stood && openSec >= 0;
      stood = openSec < 0;
      group.visible = openSec < SINK_SEC;
      for (const band of group.children) band.scale.y = Math.min(1, 1 - openSec / SINK_SEC);
      return dissolves;
    },
    refreshElevation() {
      for (const { position } of group.children)
        position.y = terrainElevationAtCore(100 * position.x, -100 * position.z) - 0.3;
    },
    dispose: () => disposeObjectResources(group),
  };
}
