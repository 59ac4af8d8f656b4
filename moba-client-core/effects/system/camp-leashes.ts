/*
 * Shows how far camp monsters may be pulled, with one cached leash per camp id. Each frame
 * `syncCampLeashIndicators` first creates or updates the leashes of the listed rows and marks
 * them, then goes through all leashes to set the time, fade the unmarked ones and clear the marks.
 * Colour, warning and alpha ease towards the look of the state, while geometry is rebuilt only
 * when the home or radius changes noticeably. Map units are divided by 100 for the scene, and map
 * y becomes negative z.
 */
import { Color, Group, Mesh } from 'three';
import { freeEffect, ordered } from '#client/effects/system/effect-pool';
import type { EffectStage } from '#client/effects/system/effect-stage';
import { buildCampLeashArcGeometry, type LeashGround } from '#client/effects/system/leash-arc';
import { createLeashArcMaterial, createLeashTetherMaterial } from '#client/effects/system/leash-materials';
import { createSurface, stripIndices } from '#client/effects/toolkit/strip-geometries';
import { terrainElevationAtCore } from '#client/platform/terrain-height';
import { clamp, dist, lerp } from '#core/kernel/geometry';

/** How far the monsters of a camp can be pulled away. Positions are in map units. */
export interface CampLeashIndicator {
  id: string;
  homeX: number;
  homeY: number;
  /**
   * In metres, unlike the positions beside it.
   */
  leashRadiusM: number;
  state: keyof typeof STATE_LOOKS;
  monsterX: number;
  monsterY: number;
  patienceRatio?: number;
}

/**
 * The colours are targets for easing and shared by all leashes, so they must not be changed in
 * place.
 */
const STATE_LOOKS = {
  safe: { color: new Color(0xe8d278), alpha: 0.84 },
  warning: { color: new Color(0xff9432), alpha: 0.92 },
  resetting: { color: new Color(0xff3b4e), alpha: 0.96 },
};
const SMALLEST_M = 0.5;
/**
 * From an alpha of 0.96, the fade at rate 8.5 gets here after about 0.52 s.
 */
const GONE_BELOW = 0.012;
/**
 * `shortest` is in map units, so 35 means 0.35 m; the other lengths are metres.
 */
const TETHER = { segments: 12, shortest: 35, liftM: 0.11, halfWidthM: 0.16 };

/** An arc around each camp that is fighting, and a line back to the camp from a monster that returns. */
export class CampLeashes {
  /**
   * Has to be set before the first sync, since building an arc reads it.
   */
  riftMap: LeashGround;
  private readonly campLeashRanges = new Map<string, Leash>();

  constructor(private readonly stage: EffectStage) {}

  /** Called every frame with all indicators to show. The others fade out. */
  syncCampLeashIndicators(rows: readonly CampLeashIndicator[], dtSec: number): void {
    // The lower bound keeps fades moving even when no time has passed. The upper one limits a slow
    // frame to an easing share of 1 - exp(-1) = 0.63.
    const stepSec = clamp(dtSec, 0.001, 0.1);
    for (const row of rows) {
      if (row.leashRadiusM > SMALLEST_M) follow(this.leashFor(row), row, 1 - Math.exp(-10 * stepSec));
    }
    // Removing the current entry during this loop is allowed, because a JavaScript `Map` supports
    // deletion while it is iterated.
    for (const leash of this.campLeashRanges.values()) {
      const { uAlpha, uTime } = leash.arc.material.uniforms;
      uTime.value = leash.tether.material.uniforms.uTime.value = this.stage.elapsedSec;
      if (!leash.isListed) {
        uAlpha.value *= Math.exp(-8.5 * stepSec);
        leash.tether.visible = false;
        if (uAlpha.value < GONE_BELOW) this.remove(leash);
      }
      leash.isListed = false;
    }
  }

  clear(): void {
    for (const leash of this.campLeashRanges.values()) this.remove(leash);
  }

  private remove({ root, built }: Leash): void {
    freeEffect(root);
    this.campLeashRanges.delete(built.id);
  }

  private leashFor(row: CampLeashIndicator): Leash {
    let leash = this.campLeashRanges.get(row.id);
    if (!leash) {
      leash = createLeash(this.riftMap, row);
      this.campLeashRanges.set(row.id, leash);
      this.stage.root.add(leash.root);
    }
    const { built, arc } = leash;
    // Compared with the row the arc was built from, not with the last frame, so slow drift adds up
    // until it passes 2 cm and causes a rebuild.
    const hasMoved = Math.abs(built.homeX - row.homeX) > 2 || Math.abs(built.homeY - row.homeY) > 2;
    if (hasMoved || Math.abs(built.leashRadiusM - row.leashRadiusM) > 0.05) {
      // three.js does not free GPU buffers by itself when a geometry is replaced.
      arc.geometry.dispose();
      arc.geometry = buildArc(this.riftMap, row);
      leash.built = { ...row };
    }
    return leash;
  }
}

type Leash = ReturnType<typeof createLeash>;

export function createLeash(ground: LeashGround, row: CampLeashIndicator) {
  const arc = ordered(new Mesh(buildArc(ground, row), createLeashArcMaterial()), 11);
  const { segments } = TETHER;
  const uvs = Array.from({ length: segments + 1 }, (_, k) => [k / segments, -1, k / segments, 1]).flat();
  const strip = createSurface(Array<number>(6 * (segments + 1)).fill(0), uvs, stripIndices(segments));
  const tether = ordered(new Mesh(strip, createLeashTetherMaterial()), 13);
  // The corners are rewritten in scene coordinates, so a bounding sphere computed earlier would no
  // longer fit.
  tether.frustumCulled = false;
  const leash = { root: new Group().add(arc, tether), arc, tether, built: { ...row }, isListed: true };
  // A share of 1 applies the state at once, so a new leash does not drift in from the material's
  // initial colour.
  easeState(arc.material, row, 1);
  return leash;
}

function buildArc(ground: LeashGround, { homeX, homeY, leashRadiusM }: CampLeashIndicator) {
  return buildCampLeashArcGeometry(ground, { x: homeX, y: homeY }, leashRadiusM);
}

function follow(leash: Leash, row: CampLeashIndicator, share: number): void {
  const { uAlpha, uRadiusM } = leash.arc.material.uniforms;
  leash.isListed = true;
  leash.arc.position.set(row.homeX / 100, 0, -row.homeY / 100);
  easeState(leash.arc.material, row, share);
  uAlpha.value = lerp(uAlpha.value, STATE_LOOKS[row.state].alpha, share);
  uRadiusM.value = row.leashRadiusM;
  updateCampReturnTether(leash.tether, row, uAlpha.value);
}

function easeState(
  { uniforms }: ReturnType<typeof createLeashArcMaterial>,
  { state }: CampLeashIndicator,
  share: number,
): void {
  uniforms.uColor.value.lerp(STATE_LOOKS[state].color, share);
  uniforms.uWarn.value = lerp(uniforms.uWarn.value, Number(state === 'warning'), share);
  uniforms.uReset.value = lerp(uniforms.uReset.value, Number(state === 'resetting'), share);
}

function updateCampReturnTether(tether: Leash['tether'], row: CampLeashIndicator, alpha: number): void {
  const { monsterX, monsterY, homeX, homeY } = row;
  const length = dist(monsterX, monsterY, homeX, homeY);
  tether.visible = row.state === 'resetting' && length > TETHER.shortest;
  // Also keeps the divisions by `length` below away from zero.
  if (!tether.visible) return;
  // At right angles to the line in the scene. From (0, 0) to a home at (500, 0) the side is (0,
  // 0.16), which makes a strip 0.32 m wide.
  const sideX = (TETHER.halfWidthM * (homeY - monsterY)) / length;
  const sideZ = (TETHER.halfWidthM * (homeX - monsterX)) / length;
  const corners = tether.geometry.getAttribute('position');
  for (let k = 0; k <= TETHER.segments; k += 1) {
    const x = lerp(monsterX, homeX, k / TETHER.segments);
    const y = lerp(monsterY, homeY, k / TETHER.segments);
    // Sampled at every step, so the strip follows the ground between monster and camp.
    const height = terrainElevationAtCore(x, y) + TETHER.liftM;
    corners.setXYZ(2 * k, x / 100 - sideX, height, -y / 100 - sideZ);
    corners.setXYZ(2 * k + 1, x / 100 + sideX, height, -y / 100 + sideZ);
  }
  corners.needsUpdate = true;
  tether.material.uniforms.uAlpha.value = alpha;
  // A line of 500 units gets 4.75 repeats. The limits apply below about 316 and above about 1474
  // units.
  tether.material.uniforms.uDashRepeat.value = clamp((0.95 * length) / 100, 3, 14);
}
