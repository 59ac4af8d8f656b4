/*
 * Builds a barrier of light at each team's fountain and animates it from the match time. Each
 * `update` first settles the phase, which is waiting, closed, dissolving or gone, and then writes
 * time, urgency, dissolve and nearby heroes into uniforms that the veil, seal and particles of a
 * side share. The two piers at the ends of the arc are moved separately. The previous match time
 * is kept between calls, because an opening is recognized by crossing the unlock time and a rewind
 * by a jump back.
 */
import { Group, Mesh, OctahedronGeometry, Points, RingGeometry, type ShaderMaterial, Vector4 } from 'three';
import { coreToScene, type ScenePoint } from '#client/platform/scene-coordinates';
import { terrainElevationAtCore } from '#client/platform/terrain-height';
import type { QualityName } from '#client/render/quality-presets';
import { DRAW_ORDER } from '#client/scenery/draw-order';
import { displayColor, type GlowPalette } from '#client/scenery/glow-palette';
import {
  type BarrierUniforms,
  createParticleShaderMaterial,
  createPierMaterial,
  createSealMaterial,
  createVeilMaterial,
} from '#client/scenery/opening/barrier-shaders';
import {
  BARRIER_VEIL_HEIGHT_M,
  createBarrierParticleGeometry,
  createCurvedVeilGeometry,
  createGroundRibbonGeometry,
  pointOnArc,
  seatParticles,
  seatSeal,
  seatVeil,
} from '#client/scenery/opening/barrier-shapes';
import { OwnedResources, withoutPicking } from '#client/scenery/owned-resources';
import { createSeededUnitRandom } from '#client/scenery/seeded-unit-random';
import { clamp, clamp01 } from '#core/kernel/geometry';
import { getFountainBarrierArc } from '#core/map/fountain';
import { PLAY_TEAMS, type PlayTeam } from '#core/model/basics';
import type { FountainBarrierArc, MapLayout } from '#core/model/map-layout';

export const BARRIER_DISSOLVE_SEC = 2;
const BARRIER_HERO_SLOTS = 6;
const SEGMENTS = 64;
const SEAL_WIDTH_M = 0.38;
const PIXEL_SCALE = 440;
/** During these last seconds before the barrier opens, its animation is faster. */
const URGENCY_SEC = 3.2;
/** Players who join later than this after the opening do not see it. */
const LATE_SEC = 2.5;
/**
 * Added to the inner radius of the barrier, so heroes slightly outside it count as well.
 */
const HERO_REACH_M = 3;
/** If the match time jumps back by more than this, the player has moved the replay's position. */
const REWIND_SEC = 0.5;
/** Heights above the ground. */
const PIER_LIFT_M = { crystal: 1.55, ring: 0.08 };

const BLUE_BARRIER_PALETTE: GlowPalette = {
  deep: '#067985',
  mid: '#1CDCD6',
  bright: '#D6FFFA',
  gold: '#F2C249',
};
const RED_BARRIER_PALETTE: GlowPalette = {
  deep: '#C8441E',
  mid: '#F59B2E',
  bright: '#FFF2C2',
  gold: '#FFD96B',
};
/**
 * A fixed seed gives a team the same random sequence each time its barrier is built.
 */
const SIDES = {
  blue: { name: 'BlueFountainStartBarrier', palette: BLUE_BARRIER_PALETTE, seed: 1370080225 },
  red: { name: 'RedFountainStartBarrier', palette: RED_BARRIER_PALETTE, seed: 2402120889 },
};
const COUNTS: Readonly<Record<QualityName, { motes: number; sparkles: number }>> = {
  ultra: { motes: 720, sparkles: 360 },
  high: { motes: 720, sparkles: 360 },
  medium: { motes: 460, sparkles: 220 },
  low: { motes: 240, sparkles: 120 },
};

interface BarrierPier {
  mesh: Mesh;
  ring: Mesh;
  coreX: number;
  coreY: number;
  phase: number;
  /** Height of the ground. */
  baseY: number;
}

/**
 * The parts of one team's barrier that change after it is built. `clouds` holds the motes and then
 * the sparkles, and both piers use the same two materials.
 */
interface FountainBarrierInstance {
  team: PlayTeam;
  spec: FountainBarrierArc;
  veil: Mesh;
  seal: Mesh;
  clouds: Points[];
  pierMeshes: BarrierPier[];
  pierMat: ShaderMaterial;
  pierRingMat: ShaderMaterial;
  sharedUniforms: BarrierUniforms;
}

/**
 * Barriers of light that close both fountains until the match starts. They move faster toward the end, ripple
 * where a hero touches them, and burst when they open. They are only visual: the match itself holds the
 * heroes back.
 */
export class XianxiaFountainStartBarrier {
  readonly group = new Group();
  private readonly durationSec: number;
  private readonly startDelaySec: number;
  private readonly unlockSec: number;
  private readonly instances: FountainBarrierInstance[] = [];
  private readonly owned = new OwnedResources();
  /**
   * Advances only while the barriers are visible, in steps of at most 0.1 s, so a long frame does
   * not make the shaders jump.
   */
  private elapsedAnimSec = 0;
  private lastMatchTimeSec = 0;
  /** Negative until they start to dissolve. */
  private dissolveElapsedSec = -1;
  private disposed = false;

  constructor(
    private readonly riftMap: MapLayout,
    durationSec: number,
    quality: QualityName = 'high',
    startDelaySec = 0,
  ) {
    this.durationSec = Math.max(0, durationSec);
    this.startDelaySec = Math.max(0, startDelaySec);
    // With a delay of 10 and a duration of 15, the barriers open at 25. Without a duration nothing
    // is built, and `update` returns false right away.
    this.unlockSec = this.durationSec > 0 ? this.startDelaySec + this.durationSec : 0;
    this.group.name = 'XianxiaFountainStartBarrier';
    this.group.visible = this.durationSec > 0;
    if (!this.group.visible) return;
    const { motes, sparkles } = COUNTS[quality];
    for (const team of PLAY_TEAMS) this.instances.push(this.buildTeamBarrier(team, motes, sparkles));
  }

  /** Returns true in the frame in which the barriers start to dissolve. */
  update(matchTimeSec: number, dtSec: number, heroes: readonly ScenePoint[] = []): boolean {
    if (this.disposed || this.instances.length === 0) return false;
    // `stepPhase` compares the new time with the one from the previous call, so `lastMatchTimeSec`
    // may only be overwritten after it.
    const opens = this.stepPhase(matchTimeSec, dtSec);
    this.lastMatchTimeSec = matchTimeSec;
    if (!this.group.visible) return opens;
    this.elapsedAnimSec += clamp(dtSec, 0, 0.1);
    const leftSec = Math.max(0, this.unlockSec - matchTimeSec);
    // 0 until 3.2 s before the opening, 0.5 when 1.6 s are left, and 1 from the opening on.
    const urgency = clamp01((URGENCY_SEC - leftSec) / URGENCY_SEC);
    // The clamp turns the negative value of a closed barrier into 0.
    const dissolve = clamp01(this.dissolveElapsedSec / BARRIER_DISSOLVE_SEC);
    for (const side of this.instances) {
      const { uTime, uUrgency, uDissolve } = side.sharedUniforms;
      uTime.value = this.elapsedAnimSec;
      uUrgency.value = urgency;
      uDissolve.value = dissolve;
      // From 0.5 s after the opening, a quarter of the dissolve, heroes no longer count. The empty
      // list clears the slots that are still filled.
      fillHeroSlots(side, dissolve < 0.25 ? heroes : []);
      this.movePiers(side, { dtSec, urgency, dissolve });
    }
    return opens;
  }

  /** Adjusts everything to the current height of the ground. */
  refreshElevation(): void {
    // Changes the existing geometries in place, so it can run again whenever the ground changes.
    // After `dispose` the list is empty and nothing happens.
    for (const { veil, seal, clouds, pierMeshes } of this.instances) {
      seatVeil(veil.geometry);
      seatSeal(seal.geometry);
      for (const { geometry } of clouds) seatParticles(geometry);
      for (const pier of pierMeshes) seatPier(pier);
    }
  }

  dispose(): void {
    if (this.disposed) return;
    this.disposed = true;
    this.owned.dispose();
    this.instances.length = 0;
    this.group.clear();
  }

  /** Shows or hides the barriers. Returns true when they open. */
  private stepPhase(matchTimeSec: number, dtSec: number): boolean {
    const { unlockSec, lastMatchTimeSec, group } = this;
    // Forgets a dissolve that has run or finished. Smaller steps back are tolerated, so a slight
    // jitter of the match time after the opening does not disturb it.
    if (matchTimeSec < lastMatchTimeSec - REWIND_SEC) this.dissolveElapsedSec = -1;
    if (matchTimeSec < unlockSec) {
      this.dissolveElapsedSec = -1;
      group.visible = matchTimeSec >= this.startDelaySec;
      return false;
    }
    const openSec = matchTimeSec - unlockSec;
    // The previous time must lie before the opening. After a rewind from 30 to 26 with an opening
    // at 25 it does not, so the barriers stay hidden instead of bursting again.
    const opens = this.dissolveElapsedSec < 0 && lastMatchTimeSec < unlockSec && openSec < LATE_SEC;
    // Starts at the time already passed: a view that begins 1 s after the opening sees the
    // dissolve from its middle.
    if (opens) this.dissolveElapsedSec = openSec;
    else if (this.dissolveElapsedSec < 0) this.dissolveElapsedSec = BARRIER_DISSOLVE_SEC + 1;
    else this.dissolveElapsedSec += Math.max(0, dtSec);
    // The dissolve may begin with up to 2.5 s already passed, which is more than its length.
    // `opens` keeps the barriers visible in that one frame.
    group.visible = opens || this.dissolveElapsedSec <= BARRIER_DISSOLVE_SEC;
    return opens;
  }

  private buildTeamBarrier(team: PlayTeam, moteCount: number, sparkleCount: number): FountainBarrierInstance {
    const { owned } = this;
    const { name, palette, seed } = SIDES[team];
    const spec = getFountainBarrierArc(this.riftMap, team);
    const random = createSeededUnitRandom(seed);
    // The materials of this side receive this one object, so `update` writes each value once per
    // team. Every hero slot needs its own vector because `fillHeroSlots` changes them in place; a
    // `w` of 0 marks an empty slot.
    const sharedUniforms: BarrierUniforms = {
      uTime: { value: 0 },
      uUrgency: { value: 0 },
      uDissolve: { value: 0 },
      uPixelScale: { value: PIXEL_SCALE },
      uHeroPos: { value: Array.from({ length: BARRIER_HERO_SLOTS }, () => new Vector4(0, -999, 0, 0)) },
    };
    const group = new Group();
    group.name = name;
    // Registers the geometry and material for disposal, so each part passed in must have its own.
    const place = <Drawn extends Mesh | Points>(drawn: Drawn, part: string, renderOrder: number): Drawn => {
      owned.track(drawn.geometry);
      owned.track(drawn.material as ShaderMaterial);
      Object.assign(drawn, { name: `${team}_FountainBarrier${part}`, renderOrder, frustumCulled: false });
      group.add(withoutPicking(drawn));
      return drawn;
    };
    const veilGeo = createCurvedVeilGeometry(spec, SEGMENTS, BARRIER_VEIL_HEIGHT_M);
    const veil = place(
      new Mesh(veilGeo, createVeilMaterial(sharedUniforms, palette)),
      'Veil',
      DRAW_ORDER.barrierVeil,
    );
    const sealGeo = createGroundRibbonGeometry(spec, SEGMENTS, SEAL_WIDTH_M);
    const seal = place(
      new Mesh(sealGeo, createSealMaterial(sharedUniforms, palette)),
      'GroundSeal',
      DRAW_ORDER.barrierSeal,
    );
    const cloud = (count: number, isSparkle: boolean) =>
      new Points(
        createBarrierParticleGeometry(spec, count, random, isSparkle),
        createParticleShaderMaterial(sharedUniforms, palette, isSparkle),
      );
    // Both clouds draw from the same random sequence. Building the sparkles first would change the
    // layout of both.
    const motes = place(cloud(moteCount, false), 'Motes', DRAW_ORDER.barrierMotes);
    const sparkles = place(cloud(sparkleCount, true), 'Sparkles', DRAW_ORDER.barrierSparkles);
    this.group.add(group);
    const instance = { team, spec, veil, seal, clouds: [motes, sparkles], sharedUniforms };
    return { ...instance, ...this.buildPiers(group, spec, palette) };
  }

  private buildPiers(group: Group, spec: FountainBarrierArc, { mid, bright, gold }: GlowPalette) {
    const { owned } = this;
    // The two piers share these shapes and materials, so a single opacity fades both.
    const crystalGeo = owned.track(new OctahedronGeometry(0.24).scale(0.85, 1.65, 0.85));
    const ringGeo = owned.track(new RingGeometry(0.32, 0.44, 24).rotateX(-Math.PI / 2));
    const crystalColor = displayColor(gold).lerp(displayColor(bright), 0.35);
    const pierMat = owned.track(createPierMaterial(crystalColor));
    const pierRingMat = owned.track(createPierMaterial(displayColor(mid), true));
    const pierMeshes = [0, 1].map((end): BarrierPier => {
      const mesh = withoutPicking(new Mesh(crystalGeo, pierMat));
      const ring = withoutPicking(new Mesh(ringGeo, pierRingMat));
      mesh.renderOrder = DRAW_ORDER.barrierMotes;
      ring.renderOrder = DRAW_ORDER.barrierSeal;
      group.add(mesh, ring);
      const { x, y } = pointOnArc(spec, end);
      // The phases 0 and pi make the two crystals bob in opposite directions. `baseY` is only a
      // placeholder until `seatPier` fills it in.
      const pier = { mesh, ring, coreX: x, coreY: y, phase: end * Math.PI, baseY: 0 };
      seatPier(pier);
      return pier;
    });
    return { pierMeshes, pierMat, pierRingMat };
  }

  private movePiers(
    { pierMeshes, pierMat, pierRingMat }: FountainBarrierInstance,
    { dtSec, urgency, dissolve }: { dtSec: number; urgency: number; dissolve: number },
  ): void {
    // Reaches 0 at a dissolve of 0.3125, about 0.63 s after the opening, so the piers are gone
    // long before the veil's two seconds are over.
    const fade = Math.max(0, 1 - 3.2 * dissolve);
    pierMat.uniforms.uOpacity!.value = 0.92 * fade;
    pierRingMat.uniforms.uOpacity!.value = 0.72 * fade;
    for (const { mesh, ring, baseY, phase } of pierMeshes) {
      mesh.visible = ring.visible = fade > 0.02;
      if (!mesh.visible) continue;
      const bob = 0.14 * Math.sin(2.6 * this.elapsedAnimSec + phase);
      mesh.rotation.y += dtSec * (1.8 + 2.4 * urgency);
      // Computed anew from `baseY` each time, so the bobbing does not add up and a changed ground
      // height takes effect with the next visible update.
      mesh.position.y = baseY + PIER_LIFT_M.crystal + bob + 1.4 * dissolve;
      ring.scale.setScalar(1 + 0.18 * urgency + 0.45 * dissolve);
      ring.rotation.z = 0.9 * this.elapsedAnimSec;
    }
  }
}

/**
 * Stores the ground height as well as placing the meshes, because `movePiers` sets the crystal's
 * height from `baseY`.
 */
function seatPier(pier: BarrierPier): void {
  const { coreX, coreY, mesh, ring } = pier;
  const { x, z } = coreToScene(coreX, coreY);
  pier.baseY = terrainElevationAtCore(coreX, coreY);
  mesh.position.set(x, pier.baseY + PIER_LIFT_M.crystal, z);
  ring.position.set(x, pier.baseY + PIER_LIFT_M.ring, z);
}

/** The barrier reacts to the first few heroes near its fountain. */
function fillHeroSlots(
  { spec, sharedUniforms }: FountainBarrierInstance,
  heroes: readonly ScenePoint[],
): void {
  const slots: Vector4[] = sharedUniforms.uHeroPos.value;
  // The arc is in map units, 100 to a metre, while the heroes are in scene metres.
  const reachM = spec.innerR / 100 + HERO_REACH_M;
  let next = 0;
  for (const { x, y, z } of heroes) {
    // Slots go to heroes in list order, not by distance. Once all are taken there is nothing left
    // to clear, so returning early is enough.
    if (next === slots.length) return;
    // The arc's centre lies at z = -cy / 100 in the scene, hence the plus sign. Height is ignored.
    if (Math.hypot(x - spec.cx / 100, z + spec.cy / 100) > reachM) continue;
    slots[next]!.set(x, y, z, 1);
    next += 1;
  }
  // Clears the remaining slots, which may still hold heroes from the previous frame.
  for (; next < slots.length; next++) slots[next]!.set(0, -999, 0, 0);
}
