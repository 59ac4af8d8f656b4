/*
 * Throws fragments and dust off a structure that is hit. `spawnTurretHitDebris` combines the
 * tables for structure, intensity and team into one `StructureHit`, then passes it to
 * `throwFragment` and `raiseDust` in two loops. Fragments come from one pool per material, which
 * `update` moves on each frame, while dust and sparks go to the stage's billboards and are not
 * tracked here. Textures arrive later through `surfaceJobs`, so debris can be thrown before they
 * are ready.
 */
import type { BufferGeometry, Object3D, Texture, Vector3 } from 'three';
import { createDebrisMaterial, type DebrisMaterial } from '#client/assets/debris-materials';
import {
  buildCrystalShardGeometry,
  buildStoneShardGeometry,
  buildTileShardGeometry,
} from '#client/assets/fallback/debris-shards';
import type { DebrisStuff } from '#client/assets/procedural-textures';
import { runTerrainJob } from '#client/assets/run-terrain-job';
import { BuffParticleShape } from '#client/effects/particles/buff-particle';
import { DebrisPool } from '#client/effects/system/debris-pool';
import { type EffectStage, groundPoint } from '#client/effects/system/effect-stage';
import { lerp, TURN } from '#core/kernel/geometry';
import type { Team } from '#core/model/basics';

export type StructureKind = 'turret' | 'inhibitor' | 'nexus';
/** A normal hit, a destroyed plate, or the collapse of the structure. */
export type DebrisIntensity = 'light' | 'plate' | 'collapse';

/**
 * The direction needs both coordinates of the attacker. If one is missing, or the hit is not
 * light, the fragments fly in all directions.
 */
export interface DebrisOptions {
  isMinionHit?: boolean;
  /** Fragments of a light hit fly toward the attacker. */
  hitFromCoreX?: number;
  hitFromCoreY?: number;
}

/**
 * Bounds for `draw`, which picks a random value between them.
 */
type Range = readonly [from: number, to: number];

export const STRUCTURE_DEBRIS_PALETTE = {
  blue: {
    stone: [0xe8efe4, 0xb9c2b8, 0x8d9894],
    tile: [0xdfb658, 0x1f6f8b],
    crystal: [0x4ef2f0, 0x38bdf8],
    spark: 0x38bdf8,
    dust: 0x8a929a,
  },
  red: {
    stone: [0xe9ddd0, 0xbcaa9c, 0x8c7a72],
    tile: [0xdfb658, 0x9a2f22],
    crystal: [0xff5a3c, 0xff9a3c],
    spark: 0xff7a2a,
    dust: 0x998a80,
  },
};

/** How strongly fragments are thrown. In metres, seconds and radians. */
interface Force {
  /**
   * Must be at least 2 for a force used in aimed hits, because the fan divides by `count - 1`.
   */
  count: number;
  particles: number;
  speed: number;
  size: number;
  upward: Range;
  spin: number;
  life: Range;
  /**
   * Starting size of a spark. `dustM` holds the starting and final size of a dust puff.
   */
  sparkM: number;
  dustM: Range;
}

const LIGHT: Force = {
  count: 3,
  particles: 3,
  speed: 1.85,
  size: 1.02,
  upward: [0.95, 2.4],
  spin: 5.25,
  life: [0.72, 1.04],
  sparkM: 0.22,
  dustM: [0.44, 0.78],
};
/**
 * Weaker than a champion's hit, but with the same upward speed, spin and lifetime.
 */
const BY_MINION: Force = { ...LIGHT, count: 2, particles: 2, speed: 1.45, size: 0.84 };
const PLATE: Force = {
  count: 8,
  particles: 8,
  speed: 2.45,
  size: 1.24,
  upward: [1.55, 3],
  spin: 6.5,
  life: [1.08, 1.4],
  sparkM: 0.32,
  dustM: [0.74, 1.48],
};
/**
 * Keeps the spin and the spark size of `PLATE`. The builds below override more of it for their own
 * collapse.
 */
const FALL: Force = {
  ...PLATE,
  count: 16,
  particles: 14,
  speed: 3.3,
  size: 1.38,
  upward: [2.4, 5.6],
  life: [1.42, 1.9],
  dustM: [0.96, 1.48],
};

interface Build {
  radiusM: number;
  /**
   * Metres above the ground between which fragments break off.
   */
  heights: Record<DebrisIntensity, Range>;
  fall: Force;
  /** Number of fragments of each material among ten, in this order. */
  mix: readonly DebrisStuff[];
}

const BUILDS: Readonly<Record<StructureKind, Build>> = {
  turret: {
    radiusM: 0.78,
    heights: { light: [0.85, 2.55], plate: [0.85, 3.2], collapse: [0.65, 3.65] },
    fall: FALL,
    mix: mixOf({ stone: 5, tile: 3, crystal: 2 }),
  },
  inhibitor: {
    radiusM: 0.72,
    heights: { light: [0.45, 1.75], plate: [0.45, 1.75], collapse: [0.45, 1.75] },
    fall: { ...FALL, count: 14 },
    mix: mixOf({ crystal: 4, stone: 4, tile: 2 }),
  },
  nexus: {
    radiusM: 1.25,
    heights: { light: [0.85, 2.85], plate: [0.85, 3.65], collapse: [0.65, 3.65] },
    fall: { ...FALL, count: 20, speed: 3.9, size: 1.48 },
    mix: mixOf({ stone: 4, crystal: 3, tile: 3 }),
  },
};

/**
 * Random factors for width, height and depth, multiplied by the size of the force. A stone from a
 * turret's collapse is between 0.86 * 1.38 * 0.74, about 0.88, and 1.16 * 1.38 * 1.16, about 1.86
 * times as wide as its geometry.
 */
const PROPORTIONS: Readonly<Record<DebrisStuff, readonly [Range, Range, Range]>> = {
  stone: [
    [0.86, 1.16],
    [0.76, 1.06],
    [0.84, 1.14],
  ],
  tile: [
    [0.86, 1.16],
    [0.88, 1.12],
    [0.84, 1.16],
  ],
  crystal: [
    [0.85, 1.13],
    [0.9, 1.22],
    [0.85, 1.13],
  ],
};

/**
 * Radians to each side of the direction of an aimed hit, about 42 degrees.
 */
const FAN = 0.725;

/**
 * One hit on a structure. `yaw` is the direction in which fragments fly, in the horizontal plane of the
 * scene, unless they fly in all directions.
 */
interface StructureHit {
  at: Vector3;
  /**
   * Undefined means that fragments and dust spread all around.
   */
  yaw: number | undefined;
  force: Force;
  radiusM: number;
  heights: Range;
  palette: typeof STRUCTURE_DEBRIS_PALETTE.blue;
}

/** Pieces of stone, tile and crystal that break off turrets, inhibitors and the nexus. */
export class StructureDebris {
  private readonly pools: Readonly<Record<DebrisStuff, DebrisPool>>;
  private readonly debrisPools: readonly DebrisPool[];
  private readonly materials: Readonly<Record<DebrisStuff, DebrisMaterial>>;
  /**
   * Keeps counting across hits, so that successive hits can start at different points of the mix.
   */
  private debrisVariantCounter = 0;

  constructor(
    private readonly stage: EffectStage,
    envMap: Texture | null,
  ) {
    // Must be set before the pools, because `createPool` reads the material from here.
    this.materials = {
      stone: createDebrisMaterial('stone', envMap),
      tile: createDebrisMaterial('tile', envMap),
      crystal: createDebrisMaterial('crystal', envMap),
    };
    const createPool = (stuff: DebrisStuff, geometry: BufferGeometry, count: number, restHalfY: number) =>
      new DebrisPool({
        name: `structure_debris_${stuff}`,
        geometry,
        material: this.materials[stuff].material,
        count,
        restHalfY,
      });
    this.pools = {
      stone: createPool('stone', buildStoneShardGeometry(), 48, 0.04),
      tile: createPool('tile', buildTileShardGeometry(), 28, 0.022),
      crystal: createPool('crystal', buildCrystalShardGeometry(), 24, 0.036),
    };
    this.debrisPools = Object.values(this.pools);
    for (const { mesh } of this.debrisPools) stage.root.add(mesh);
  }

  /** One task for each material. It returns the object whose textures are new. */
  get surfaceJobs(): (() => Promise<Object3D>)[] {
    // Reading this starts nothing: each task runs when it is called. If a job fails, its promise
    // rejects and `applySurface` is not reached, so that material keeps the look it had.
    return (['stone', 'tile', 'crystal'] as const).map((stuff) => async () => {
      this.materials[stuff].applySurface(await runTerrainJob('paintDebris', stuff));
      return this.pools[stuff].mesh;
    });
  }

  spawnTurretHitDebris(
    coreX: number,
    coreY: number,
    team: Team,
    intensity: DebrisIntensity = 'light',
    structure: StructureKind = 'turret',
    { isMinionHit = false, hitFromCoreX, hitFromCoreY }: DebrisOptions = {},
  ): void {
    const at = groundPoint(coreX, coreY);
    // Out of range, the whole hit is dropped, fragments included.
    if (!this.stage.isWithinBillboardRange(at.x, at.z)) return;
    const { radiusM, heights, fall, mix } = BUILDS[structure];
    const isLight = intensity === 'light';
    const isAimed = isLight && hitFromCoreX !== undefined && hitFromCoreY !== undefined;
    const blow: StructureHit = {
      at,
      yaw: isAimed ? Math.atan2(coreY - hitFromCoreY, hitFromCoreX - coreX) : undefined,
      force: { light: isMinionHit ? BY_MINION : LIGHT, plate: PLATE, collapse: fall }[intensity],
      radiusM,
      heights: heights[intensity],
      palette: STRUCTURE_DEBRIS_PALETTE[team === 'red' ? 'red' : 'blue'],
    };
    for (let i = 0; i < blow.force.count; i += 1) {
      // The counter and `i` both grow with each fragment. A light hit of three that starts at 0
      // uses variants 0, 2 and 4, and the next one starts at 3.
      const variant = (this.debrisVariantCounter++ + i) % mix.length;
      const isChip = isLight && structure === 'turret';
      this.throwFragment(blow, i, isChip ? chipOf(i, variant, isMinionHit) : mix[variant]!);
    }
    // Every third particle is a spark, beginning with the first: one of 3 in a light hit, and 5 of
    // 14 in a turret's collapse.
    for (let i = 0; i < blow.force.particles; i += 1) this.raiseDust(blow, i % 3 === 0);
  }

  update(dtSec: number): void {
    for (const pool of this.debrisPools) pool.update(dtSec);
  }

  clear(): void {
    for (const pool of this.debrisPools) pool.clear();
  }

  dispose(): void {
    for (const { mesh } of this.debrisPools) mesh.dispose();
    // The materials were created here and handed to the pools, so they are released here along
    // with the meshes.
    for (const material of Object.values(this.materials)) material.dispose();
  }

  private throwFragment(
    { at, yaw, force, radiusM, heights, palette }: StructureHit,
    i: number,
    stuff: DebrisStuff,
  ): void {
    const colors = palette[stuff];
    const piece = this.pools[stuff].take(colors[(i + this.debrisVariantCounter) % colors.length]!);
    // Unaimed fragments are spaced evenly around the structure, and aimed ones across the fan.
    // Three aimed ones start from -0.725, 0 and 0.725 around `yaw`. The random part keeps the
    // spacing from looking regular.
    const angle =
      yaw === undefined
        ? (TURN * i) / force.count + stray(0.31)
        : yaw + lerp(-FAN, FAN, i / (force.count - 1)) + stray(0.325);
    const out = radiusM * draw([0.78, 1.12]);
    const speed = force.speed * draw([0.62, 1.34]);
    const [wide, tall, deep] = PROPORTIONS[stuff];
    // Adding `at` last makes the drawn height relative to the ground. Position and velocity share
    // the angle, so a piece flies straight away from the structure's axis.
    piece.position.set(Math.cos(angle) * out, draw(heights), Math.sin(angle) * out).add(at);
    piece.velocity.set(Math.cos(angle) * speed, draw(force.upward), Math.sin(angle) * speed);
    piece.rotation.random().multiplyScalar(TURN);
    piece.spin.set(stray(force.spin), stray(force.spin), stray(force.spin));
    piece.scale.set(draw(wide), draw(tall), draw(deep)).multiplyScalar(force.size * draw([0.74, 1.16]));
    // Ground height at the centre of the structure, not where the piece comes down.
    piece.groundY = at.y;
    piece.life = draw(force.life);
  }

  private raiseDust({ at, yaw, force, radiusM, heights, palette }: StructureHit, isSpark: boolean): void {
    const angle = yaw === undefined ? stray(Math.PI) : yaw + stray(FAN);
    const out = radiusM * draw([0.72, 1.08]);
    // The rest, `look`, holds the values that are passed on unchanged. These three are ranges and
    // have to be drawn first.
    const { speed, upward, life, ...look } = isSpark ? SPARK : DUST;
    const level = draw(speed);
    this.stage.billboards.emit({
      ...look,
      x: at.x + Math.cos(angle) * out,
      y: at.y + heights[0] + 0.85 * draw([0, heights[1] - heights[0]]),
      z: at.z + Math.sin(angle) * out,
      vx: Math.cos(angle) * level,
      vy: draw(upward),
      vz: Math.sin(angle) * level,
      life: draw(life),
      sizeStart: isSpark ? force.sparkM : force.dustM[0],
      sizeEnd: isSpark ? 0.03 : force.dustM[1],
      colorA: isSpark ? palette.spark : palette.dust,
      rotSpeed: isSpark ? 0 : stray(0.8),
    });
  }
}

const SPARK = {
  speed: [1.85, 3.3],
  upward: [0.95, 2.1],
  life: [0.36, 0.54],
  gravity: -4.2,
  drag: 1.4,
  colorB: 0xfffbeb,
  opacity: 0.94,
  shape: BuffParticleShape.SPARK,
  addMix: 0.42,
  stretch: 0.82,
  aspect: 0.3,
} as const;
const DUST = {
  speed: [0.55, 1.3],
  upward: [0.42, 1.07],
  life: [0.54, 0.8],
  gravity: -0.35,
  drag: 2.1,
  colorB: 0xe2e8f0,
  opacity: 0.38,
  shape: BuffParticleShape.MIST,
  addMix: 0.08,
} as const;

/** The material of a fragment from a normal hit on a turret. Stone comes first. */
function chipOf(i: number, variant: number, isMinionHit: boolean): DebrisStuff {
  // Guarantees one piece of stone per hit. The second piece of a stronger hit is tile or crystal,
  // so with variants 0, 2 and 4 the three pieces are stone, tile and tile.
  if (i === 0) return 'stone';
  if (i === 1 && !isMinionHit) return variant % 3 === 0 ? 'crystal' : 'tile';
  return variant % 4 === 0 ? 'tile' : 'stone';
}

/**
 * Writes out the shares as a list, so that an index picks a material by its weight. Shares of 5, 3
 * and 2 give five stones, three tiles and two crystals. The order of the keys is kept.
 */
function mixOf(shares: Record<DebrisStuff, number>): DebrisStuff[] {
  return Object.entries(shares).flatMap(([stuff, share]) =>
    Array<DebrisStuff>(share).fill(stuff as DebrisStuff),
  );
}

function draw([from, to]: Range): number {
  return lerp(from, to, Math.random());
}

/**
 * A random offset of up to `most` in either direction.
 */
function stray(most: number): number {
  return draw([-most, most]);
}
