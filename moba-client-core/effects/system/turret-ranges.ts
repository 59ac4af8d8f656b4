/*
 * Shows the reach of turrets and fountains as rings that lie on the terrain and change colour with
 * the danger. Each frame the caller passes all rows; every ring is hidden first, then each visible
 * row finds or creates its ring by id, has it rebuilt if the range really changed, and blends its
 * uniforms towards the new state. Those uniforms hold the progress of each blend between frames,
 * so a ring that was hidden continues from where it stopped.
 */
import { Color, Mesh } from 'three';
import { ordered } from '#client/effects/system/effect-pool';
import type { EffectStage } from '#client/effects/system/effect-stage';
import { buildTerrainRingGeometry } from '#client/effects/system/terrain-ring';
import { createEffectMaterial, REACH_MARKS } from '#client/effects/toolkit/effect-material';
import { COLORBLIND_COLORS } from '#client/render/colorblind-colors';
import { clamp, lerp } from '#core/kernel/geometry';

/** The range of a turret or fountain. Its position is in map units. */
export interface TurretRangeIndicator {
  /** The turret's id, or -101 for the blue fountain and -102 for the red one. */
  id: number;
  x: number;
  y: number;
  /**
   * In metres, unlike the position, which has 100 units to the metre.
   */
  radiusM: number;
  state: keyof typeof STATE_COLORS;
  /**
   * At 0.005 or less the ring is not shown, and none is created for it.
   */
  alpha: number;
  /** A unit vector from the centre to the player's hero. */
  heroDirX?: number;
  heroDirY?: number;
  /** 1 if the hero is at the edge of the range. */
  heroProximity?: number;
}

/**
 * Shared by all rings. A ring clones its first colour, because blending changes the uniform in
 * place and would otherwise alter these constants.
 */
const STATE_COLORS = { danger: new Color(0xff4422), caution: new Color(0xffe638), safe: new Color(0x3ef55c) };
const COLORBLIND_STATE_COLORS: typeof STATE_COLORS = {
  danger: new Color(COLORBLIND_COLORS.enemy),
  caution: new Color(COLORBLIND_COLORS.neutral),
  safe: new Color(COLORBLIND_COLORS.ally),
};
const FAINTEST = 0.005;

/**
 * Rings on the ground, coloured from green through yellow to red. Unused ones are hidden and kept, because
 * creating them is expensive.
 */
export class TurretRanges {
  /**
   * Can be switched at any time: rings on show then blend to the other palette.
   */
  isColorblind = false;
  private readonly turretRanges = new Map<number, RangeRing>();

  constructor(private readonly stage: EffectStage) {}

  /** Called every frame with all ranges to show. */
  syncTurretRangeIndicators(rows: readonly TurretRangeIndicator[]): void {
    // A ring whose row is missing this time therefore vanishes at once, without fading out.
    this.clear();
    for (const row of rows) if (row.alpha > FAINTEST) this.show(this.ringFor(row), row);
  }

  clear(): void {
    for (const { mesh } of this.turretRanges.values()) mesh.visible = false;
  }

  private ringFor(row: TurretRangeIndicator): RangeRing {
    let ring = this.turretRanges.get(row.id);
    if (!ring) {
      ring = createRangeRing(row);
      this.turretRanges.set(row.id, ring);
      this.stage.root.add(ring.mesh);
    }
    const { built, mesh } = ring;
    // Compares with the values the geometry was built from, not with those of the last frame, so
    // small shifts add up until they pass the limit. With a ring built at 9 m, 9.01 keeps it and
    // 9.03 rebuilds it.
    const hasMoved = Math.abs(built.x - row.x) > 1 || Math.abs(built.y - row.y) > 1;
    if (hasMoved || Math.abs(built.radiusM - row.radiusM) > 0.02) {
      // Replacing the geometry alone would leave the old buffers on the graphics card.
      mesh.geometry.dispose();
      mesh.geometry = buildTerrainRingGeometry(row.x, row.y, row.radiusM);
      // A copy, so that a caller may reuse and change its row objects without hiding a change from
      // the comparison above.
      ring.built = { ...row };
    }
    return ring;
  }

  private show({ mesh }: RangeRing, row: TurretRangeIndicator): void {
    const { uColor, uAlpha, uTime, uDanger, uCaution } = mesh.material.uniforms;
    // The time since this ring was last shown, read before the uniform is overwritten below. The
    // limits keep a ring that was hidden for long from jumping: it blends as if 0.1 s had passed.
    const dtSec = clamp(this.stage.elapsedSec - uTime.value, 0.001, 0.1);
    // The warning of danger appears at once, without fading in.
    const share = row.state === 'danger' && uDanger.value < 0.95 ? 1 : 1 - Math.exp(-12 * dtSec);
    uColor.value.lerp((this.isColorblind ? COLORBLIND_STATE_COLORS : STATE_COLORS)[row.state], share);
    uDanger.value = lerp(uDanger.value, Number(row.state === 'danger'), share);
    uCaution.value = lerp(uCaution.value, Number(row.state === 'caution'), share);
    // Opacity has its own rate and always fades, even when the colour jumps to danger.
    uAlpha.value = lerp(uAlpha.value, row.alpha, 1 - Math.exp(-14 * dtSec));
    uTime.value = this.stage.elapsedSec;
    // The height stays 0 because the vertices already carry the height of the terrain. Map y runs
    // against the scene's z.
    mesh.position.set(row.x / 100, 0, -row.y / 100);
    mesh.visible = true;
  }
}

type RangeRing = ReturnType<typeof createRangeRing>;

export function createRangeRing(row: TurretRangeIndicator) {
  const material = createEffectMaterial({
    name: 'TurretRange',
    uniforms: {
      uColor: STATE_COLORS[row.state].clone(),
      uAlpha: row.alpha,
      uTime: 0,
      uDanger: Number(row.state === 'danger'),
      uCaution: Number(row.state === 'caution'),
    },
    drawing: RANGE_RING,
    isOnGround: true,
  });
  // Keeps the terrain from cutting into the ring.
  material.depthTest = false;
  const mesh = ordered(new Mesh(buildTerrainRingGeometry(row.x, row.y, row.radiusM), material), 12);
  return { mesh, built: { ...row } };
}

/**
 * The length of the uv is the distance from the centre in radii, so 1 is the exact range. The line
 * lies just inside it, with a dark outline at the edge and a wash that fades inwards. In danger
 * the wash is 0.34 wide and starts at 0.66; the band begins at 0.6, so a width above 0.4 would be
 * cut off. Only danger pulses, between 0.82 and 1.
 */
const RANGE_RING = REACH_MARKS.add(/* glsl */ `
uniform float uAlpha;
uniform float uDanger;
uniform float uCaution;
float byState(float safe, float caution, float danger) { return mix(mix(safe, caution, uCaution), danger, uDanger); }
void main() {
  float r = length(vUv);
  if (r < 0.6 || r > 1.006) discard;
  float width = mix(0.0042, 0.0054, uDanger);
  float off = abs(r - 1.0 + width);
  float line = fall(0.35 * width, width + 0.0022, off);
  float ink = 0.26 * fall(0.0012, 0.0048, abs(r - 1.0012)) * (1.0 - 0.7 * line);
  float pulse = mix(1.0, 0.91 + 0.09 * sin(7.2 * uTime), uDanger);
  float span = byState(0.2, 0.16, 0.34);
  float outward = unit((r - 1.0 + span) / span);
  float wash = pow(outward, byState(2.55, 2.75, 2.1)) * byState(0.21, 0.17, 0.4) * fall(0.995, 1.001, r) * pulse;
  float rim = line * mix(0.9, 0.96, uDanger) * pulse;
  float lit = min(0.97, max(rim, wash) + 0.25 * rim * wash);
  float alpha = max(lit, ink) * uAlpha;
  if (alpha < 0.004) discard;
  vec3 hot = mix(uColor, vec3(1.0, 0.99, 0.92), fall(0.0, 0.46 * width, off) * mix(0.36, 0.48, uDanger));
  vec3 color = mix(uColor * mix(0.92, 1.04, outward), hot, rim / (rim + wash + 0.0001));
  paint(mix(color, vec3(0.05, 0.06, 0.08), ink / (ink + lit + 0.0001)), alpha, alpha);
}`);
