/*
 * Shows a channelled spell as a ring on the ground and a column of light. Each builder returns a
 * StatePart whose `sync` is given the unit's status and the time, looks up the channel mode in
 * LOOKS and copies its colours into the material's uniforms. The colours from creation thus last
 * only until the first `sync`. The ring also shows progress, whereas the column depends on mode
 * and time alone.
 */
import type { BufferGeometry } from 'three';
import { createRigSilk } from '#client/effects/status/legible';
import { createPiece, disposePieces, groupOf, LAID_FLAT, several } from '#client/effects/status/part-rig';
import { createChannelRingMaterial } from '#client/effects/status/rune-circle';
import type { StatePart } from '#client/effects/status/shield-parts';
import type { ChannelMode } from '#client/effects/status/status-state';
import { createFlaredColumnGeometry } from '#client/effects/toolkit/body-geometries';
import { colorUniforms } from '#client/effects/toolkit/effect-material';
import { RUNE_CIRCLE_STYLE_INDEX as STYLE } from '#client/effects/toolkit/rune-circle-styles';
import { createSpiralRibbonGeometry } from '#client/effects/toolkit/strip-geometries';
import { createLightShaftMaterial } from '#client/effects/toolkit/volume-materials';
import { clamp } from '#core/kernel/geometry';

const colors = (primaryHex: number, coreHex: number) => colorUniforms({ primaryHex, coreHex }, 0.22);

/**
 * The colour objects in these looks are shared by every ring and column. `sync` only copies from
 * them; assigning one to a material and then changing it would recolour the others.
 */
const RECALL = { ...colors(0x0284c7, 0xe0f2fe), style: STYLE.recall as number, spin: 1.15 };
/**
 * `none` has a look as well, so the lookup in `sync` needs no check for an idle unit.
 */
const LOOKS: Record<ChannelMode, typeof RECALL> = {
  none: RECALL,
  recall: RECALL,
  recall_empowered: { ...RECALL, ...colors(0xd946ef, 0xe0f2fe) },
  teleport: { ...colors(0x9333ea, 0xf5d0fe), style: STYLE.teleport, spin: 1.8 },
};

export interface ChannelRingPlan {
  /**
   * Belongs to the caller. If it is already horizontal, it is scaled to the unit and shrinks as the channel
   * progresses.
   */
  quad: BufferGeometry;
  /**
   * Says that the quad is already horizontal. Otherwise it is laid flat by a rotation and its
   * scale is left alone, so the caller must have built it at the right size.
   */
  isFlat: boolean;
  radiusM: number;
  hasColumn: boolean;
}

export function createChannelRing({ quad, isFlat, radiusM, hasColumn }: ChannelRingPlan): StatePart {
  const pose = isFlat ? { y: 0.11 } : { y: 0.058, turned: LAID_FLAT };
  const ring = createPiece(quad, createChannelRingMaterial(0x0284c7), { ...pose, order: 35 });
  ring.name = 'vfx_lib_channel_ring';
  const { uniforms } = ring.material;
  return {
    group: ring,
    // The quad is named here because it belongs to the caller and may still be in use elsewhere.
    dispose: () => disposePieces(ring, quad),
    sync({ channelMode, channelProgress }, timeSec) {
      const look = LOOKS[channelMode];
      // Without a known progress the ring loops about every 3.6 seconds: at 5 seconds, 0.28 * 5 =
      // 1.4 gives 0.4. A progress of 0 is a real value and does not start the loop.
      const progress = clamp(channelProgress ?? (0.28 * timeSec) % 1, 0, 1);
      uniforms.uColor.value.copy(look.uPrimary);
      uniforms.uColorB.value.copy(look.uCore);
      uniforms.uDeep.value.copy(look.uDeep);
      uniforms.uStyle.value = look.style;
      uniforms.uTime.value = timeSec;
      uniforms.uProgress.value = progress;
      // Beside a column the ring keeps a steady 0.88. Alone it brightens from 0.42 to 0.66 as the
      // channel completes.
      uniforms.uOpacity.value = hasColumn ? 0.88 : 0.42 + 0.24 * progress;
      // For a radius of 0.72 the scale falls from about 1.12 at the start to 0.94 at the end.
      if (isFlat) ring.scale.setScalar(radiusM * (1.56 - 0.26 * progress));
    },
  };
}

/** A curtain of light with two ribbons that wind up around it. It has the same size for all units. */
export function createChannelColumn(): StatePart {
  const curtain = createLightShaftMaterial({
    primaryHex: 0x0ea5e9,
    coreHex: 0xe0f2fe,
    deepHex: 0x0284c7,
    opacity: 0.56,
    scrollY: 1.45,
    twist: 0.45,
  });
  const silk = createRigSilk(0x38bdf8, 0xf0f9ff, undefined, 0.72);
  // The ribbons start at 1.02, outside the curtain's 0.94, and have the higher order. The phase is
  // built into each ribbon's geometry.
  const group = groupOf(
    createPiece(createFlaredColumnGeometry(0.94, 0.96, 3.45, 36, 12), curtain, { order: 21 }),
    ...several(2, (_, phase) =>
      createPiece(createSpiralRibbonGeometry(1.02, 0.86, 2.95, 0.95, 0.085, 36, phase), silk, { order: 22 }),
    ),
  );
  group.position.y = 0.06;
  // Both materials have uniforms of the same names, so one loop in `sync` can recolour them and
  // keep them on the same clock.
  const lights = [curtain.uniforms, silk.uniforms];
  return {
    group,
    dispose: () => disposePieces(group),
    sync({ channelMode }, timeSec) {
      const look = LOOKS[channelMode];
      group.rotation.y = look.spin * timeSec;
      for (const { uPrimary, uCore, uDeep, uTime } of lights) {
        uPrimary.value.copy(look.uPrimary);
        uCore.value.copy(look.uCore);
        uDeep.value.copy(look.uDeep);
        uTime.value = timeSec;
      }
    },
  };
}
