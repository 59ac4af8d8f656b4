/*
 * Runs the whole effect system on a bare scene, without a renderer, and judges it by the meshes,
 * uniforms and particle counts it leaves there. Each test builds its own system, feeds it events
 * or records as the game would, advances time in fixed steps and then looks at what is drawn.
 * Because the steps are fixed, many expectations are exact and depend on the number of frames
 * played.
 */
import {
  type BufferGeometry,
  type InstancedBufferGeometry,
  type Material,
  type Mesh,
  Scene,
  ShaderMaterial,
} from 'three';
import { expect, test } from 'vitest';
import { LIBRARY_EFFECT_KEYS } from '#client/effects/system/effect-library';
import {
  buildCampLeashArcGeometry,
  evalLeashWalkMask,
  findEdgesNear,
  type LeashGround,
} from '#client/effects/system/leash-arc';
import { VfxSystem } from '#client/effects/system/vfx-system';
import { drawnMeshes } from '#client/testing/drawn-meshes';
import { STRIKE_SHAPES } from '#core/jungle/monster/strike-shapes';
import type { WallRecord, ZoneRecord } from '#shared/view/battle-objects';
import { zoneVfxWireId } from '#shared/wire/template-ids';

function stage() {
  const scene = new Scene();
  const vfx = new VfxSystem(scene, 'low');
  // Advances in frames of 0.02 s, so 0.04 is two frames. The feed runs before each update and
  // therefore sees the time of the frame before; rounding keeps inexact products such as 50 * 0.58
  // from losing a frame.
  const play = (seconds: number, feed?: () => void) => {
    for (let frame = 0; frame < Math.round(50 * seconds); frame += 1) {
      feed?.();
      vfx.update(0.02);
    }
  };
  const drawn = (name?: string) => drawnMeshes(vfx.stage.root, name);
  // Counts meshes and billboard particles together, as an effect may consist of either.
  const shown = () => drawn().length + vfx.stage.billboards.getActiveParticleCount();
  return { scene, vfx, play, drawn, shown };
}

const uniformOf = (mesh: Mesh | undefined, name: string) =>
  (mesh!.material as ShaderMaterial).uniforms[name]!.value;
/**
 * In map units, which puts it 5 m from the origin along each axis.
 */
const HERE = { coreX: 500, coreY: 500, heroId: 'stranger' };

test.each(LIBRARY_EFFECT_KEYS)('%s shows something, and ends by itself', (key) => {
  const { vfx, play, shown } = stage();
  vfx.playLibraryEffect(key, HERE);
  play(0.04);
  expect(shown()).toBeGreaterThan(0);
  // A library effect that lasts longer than about four seconds fails here.
  play(4);
  expect(shown()).toBe(0);
});

test('all shaders of the library are ready before play, and a second round leaves no more objects than the first', () => {
  const { scene, vfx, play } = stage();
  // Each geometry and material counts once, however many meshes share it.
  const resources = () => {
    const all = new Set<Material | BufferGeometry>();
    scene.traverse(
      (part) => 'material' in part && all.add((part as Mesh).geometry).add(part.material as Material),
    );
    return [...all];
  };
  const shaders = () =>
    new Set(resources().flatMap((it) => (it instanceof ShaderMaterial ? it.fragmentShader : [])));
  // Plays each effect in four cycle variants. The shaders are compared before time advances, while
  // everything just spawned is still in the scene. The function reads a constant declared further
  // down, so it may be called only after the prewarming.
  const round = () => {
    for (const key of LIBRARY_EFFECT_KEYS)
      for (const cycleIndex of [0, 1, 2, 3]) vfx.playLibraryEffect(key, { ...HERE, cycleIndex });
    expect(shaders().size).toBe(held);
    play(4);
    return resources().length;
  };
  vfx.prewarmLazyMaterials();
  const held = shaders().size;
  // The left call runs first. Anything the first round failed to give back would make the second
  // count higher.
  expect(round()).toBe(round());
  vfx.dispose();
  expect(scene.children).toEqual([]);
});

test("far from the camera's focus a hit shows nothing, and a ping only its meshes", () => {
  const { vfx, play, shown, drawn } = stage();
  // The focus is in scene metres, the hit in map units: the hit lies at (5, -5), over 100 m away.
  vfx.setCameraFocus(80, -80, 22);
  vfx.spawnHitImpact(500, 500, 0xff0000);
  play(0.02);
  expect(shown()).toBe(0);
  vfx.spawnWorldPing(500, 500, 2);
  play(0.02);
  // Equal numbers mean that all three things shown are meshes and none is a particle.
  expect([shown(), drawn().length]).toEqual([3, 3]);
});

test('the number of crosses and dash marks is limited, and only twelve ripples are kept for reuse', () => {
  const { vfx, play, drawn } = stage();
  // The system may have put children under the root already, so only the increase is compared.
  const before = vfx.stage.root.children.length;
  // One more than are kept, so that the last has to be dropped when all have ended.
  for (let k = 0; k < 13; k += 1) vfx.spawnGroundRipple(0, 0, 0, 0xff0000, 1, 2, 0.1, 0.2);
  expect(uniformOf(drawn()[0], 'uOpacity')).toBe(0.55);
  play(0.2);
  expect(vfx.stage.root.children.length - before).toBe(12);
  // Asks for 1500 dash trails and 150 healing pulses within three seconds, far more than the limit
  // below lets through.
  play(3, () => {
    for (let hero = 0; hero < 10; hero += 1) vfx.spawnDashTrail(0, 0, 0xff0000);
    vfx.spawnHealRegenPulse(0, 0, true);
  });
  // An instanced mesh counts with all its instances, a plain one as a single piece.
  const pieces = drawn().map(({ geometry }) => (geometry as InstancedBufferGeometry).instanceCount ?? 1);
  expect(pieces.reduce((sum, count) => sum + count)).toBeLessThanOrEqual(48 + 24 + 1);
});

test('all hits are drawn at once, each in its place and its colour', () => {
  const { vfx, play, drawn } = stage();
  vfx.spawnHitImpact(500, 400, 0xff0000);
  vfx.spawnHitImpact(700, 400, 0x0000ff);
  play(0.02);
  // Both hits must share one instanced mesh; a second mesh would end up in the rest and fail the
  // comparison.
  const [{ geometry }, ...others] = drawn() as [Mesh<InstancedBufferGeometry>];
  const { aRowX, aRowZ, aLook0 } = geometry.attributes;
  // The fourth component of a row holds the position: map point (500, 400) becomes x 5 and z -4.
  // Red and blue are read from the look. Pure channels of 0 and 1 are used since a conversion of
  // colour space leaves them as they are.
  const hits = Array.from({ length: geometry.instanceCount }, (_, k) => [
    aRowX!.getW(k),
    aRowZ!.getW(k),
    aLook0!.getX(k),
    aLook0!.getZ(k),
  ]);
  const wanted = [
    [5, -4, 1, 0],
    [7, -4, 0, 1],
  ];
  expect([others, hits]).toEqual([[], wanted]);
});

test('an area has its real width, fills evenly between two frames, and disappears with its record', () => {
  const { vfx, play, drawn } = stage();
  const common = { id: 1, ownerId: 1, x: 0, y: 0, facing: 0, remainSec: 4, maxSec: 4 };
  const zone: ZoneRecord = { ...common, subType: 0, team: 'red', radius: 350 };
  const wall: WallRecord = {
    ...common,
    shape: 'line',
    team: 'red',
    innerRadius: 0,
    length: 500,
    thickness: 50,
  };
  const progress: number[] = [];
  play(1, () => {
    // Rounded to tenths, so the record changes only about every fifth frame. The progress must
    // still differ in each of the 50 frames, which requires the system to fill in the time
    // between.
    zone.remainSec = Math.round(10 * (4 - vfx.stage.elapsedSec)) / 10;
    vfx.syncZones([zone], 0.02);
    vfx.syncWalls([wall]);
    progress.push(uniformOf(drawn('AreaFloor')[0], 'uProgress'));
  });
  expect(new Set(progress).size).toBe(progress.length);
  // A radius of 350 units is a scale of 3.5, and a length of 500 is 5.
  expect([drawn('AreaFloor')[0]?.scale.x, drawn('WindCurtain')[0]?.scale.x]).toEqual([3.5, 5]);
  // One frame with empty lists is enough: areas and walls do not linger.
  play(0.02, () => [vfx.syncZones([], 0.02), vfx.syncWalls([])]);
  expect(drawn()).toEqual([]);
});

test("a monster's attack marks the ground that it hits: a cone, a lane, a ring or a circle", () => {
  const { vfx, play, drawn } = stage();
  const { dragonFire, dragonSpire, dragonThunder } = STRIKE_SHAPES;
  const common = { ownerId: 1, team: 'neutral', x: 0, y: 0, facing: 1, remainSec: 1, maxSec: 0.2 } as const;
  // The first three have a strike shape. The last is a plain circle, which is drawn as an ordinary
  // area floor of 1.95 m instead of a strike mark.
  const marked = [dragonFire, dragonSpire, dragonThunder, { key: 'dragon_fire_meteors', radius: 195 }];
  const zones = marked.map(({ key, radius }, id) => ({
    ...common,
    id,
    subType: zoneVfxWireId(key),
    radius,
  }));
  play(0.02, () => vfx.syncZones(zones, 0.02));
  const marks = drawn('StrikeMark');
  expect(marks.map(({ parent }) => parent!.rotation.y)).toEqual([1, 1, 1]);
  const shapes = ['uHalfAngle', 'uHalfWidth', 'uHole'];
  // Finds for each mark the first of the three uniforms that is set. The order of the result shows
  // that the cone, the lane and the ring each got their own shape.
  expect(marks.map((mark) => shapes.find((name) => uniformOf(mark, name) > 0))).toEqual(shapes);
  expect(drawn('AreaFloor').map(({ scale }) => scale.x)).toEqual([1.95]);
});

test('a warning is full when the blow falls', () => {
  const { vfx, play, drawn } = stage();
  const filled: number[] = [];
  // The record starts with 0.9 s left but a maximum of 0.3, so the warning has to be full after
  // 0.6 s, when the time left has come down to the maximum.
  play(0.7, () => {
    const remainSec = Math.round(10 * (0.9 - vfx.stage.elapsedSec)) / 10;
    const warning = { id: 1, ownerId: 1, x: 0, y: 0, facing: 0, subType: 0, radius: 300, maxSec: 0.3 };
    vfx.syncZones([{ ...warning, team: 'neutral', remainSec }], 0.02);
    filled.push(uniformOf(drawn('AreaFloor')[0], 'uProgress'));
  });
  // The first full frame as a share of all 35, expected near 0.857 with a tolerance of 0.05, or
  // almost two frames. A warning that never fills gives a negative share and fails.
  expect(filled.indexOf(1) / filled.length).toBeCloseTo(0.6 / 0.7, 1);
  expect(filled.at(-1)).toBe(1);
});

test("a turret's ring turns to danger at once, returns gradually, and is rebuilt only after a real change", () => {
  const { vfx, play, drawn } = stage();
  // Shows the ring for a single frame, so each call below is one step of blending.
  const show = (state: 'caution' | 'danger', radiusM = 9, alpha = 1) => {
    play(0.02, () => vfx.syncTurretRangeIndicators([{ id: 7, x: 0, y: 0, radiusM, state, alpha }]));
    return drawn()[0];
  };
  const { geometry } = show('caution')!;
  expect(uniformOf(show('danger'), 'uDanger')).toBe(1);
  // One frame after danger about 0.787 of it is left.
  expect(uniformOf(show('caution'), 'uDanger')).toBeCloseTo(Math.exp(-12 * 0.02));
  expect(show('caution', 9, 0.004)).toBeUndefined();
  // The ring was built at 9 m and stays so after this call, so the next radius differs by 0.03
  // from the built one and exceeds the limit of 0.02.
  expect(show('caution', 9.01)?.geometry).toBe(geometry);
  expect(show('caution', 9.03)?.geometry).not.toBe(geometry);
});

test('a lock line has its reticle only on the player, and goes when it is cleared', () => {
  const { vfx, play, drawn } = stage();
  const counts = [true, false].map((isOnPlayer) => {
    vfx.setTurretLockLine(7, 0, 0, 500, 0, isOnPlayer);
    // Counted without advancing time, as the line is complete as soon as it is set. Clearing it
    // takes effect only with the next frame.
    return drawn().length;
  });
  vfx.clearTurretLockLine(7);
  play(0.02);
  expect([...counts, drawn().length]).toEqual([4, 3, 0]);
});

test('a leash is connected while its monster returns, and fades away when it is no longer reported', () => {
  const { vfx, play, drawn } = stage();
  const row = { id: 'camp', homeX: 0, homeY: 0, leashRadiusM: 6, state: 'resetting', monsterY: 0 } as const;
  // With the monster at 40 the leash and its connection are drawn, at 30 the leash alone.
  const counts = [40, 30].map((monsterX) => {
    play(0.5, () => vfx.syncCampLeashIndicators([{ ...row, monsterX }], 0.02));
    return drawn().length;
  });
  // Without a row the leash is still there after 0.1 s and gone a second later.
  for (const seconds of [0.1, 1]) {
    play(seconds, () => vfx.syncCampLeashIndicators([], 0.02));
    counts.push(drawn().length);
  }
  expect(counts).toEqual([2, 1, 1, 0]);
});

test("a leash's arc ends at a wall and behind it", () => {
  const polygon = [
    { x: 300, y: -200 },
    { x: 400, y: -200 },
    { x: 400, y: 200 },
    { x: 300, y: 200 },
  ];
  const ground = { walls: [{ polygon }] } as LeashGround;
  const home = { x: 0, y: 0 };
  // The wall begins at x 300. The mask is already falling at 260 and reaches zero before the wall,
  // then stays zero inside it and behind it.
  const masks = [0, 260, 290, 350, 600].map((x) =>
    evalLeashWalkMask(findEdgesNear(ground, home, 600), home, { x, y: 0 }).toFixed(2),
  );
  expect(masks).toEqual(['1.00', '0.37', '0.00', '0.00', '0.00']);
  const corners = (on: LeashGround) => buildCampLeashArcGeometry(on, home, 6).index!.count;
  // Seen from the home, the near side of the wall covers the angle from -33.7 to 33.7 degrees.
  // That is about 19 percent of the circle, so a little over four fifths of the arc's triangles
  // remain.
  expect(corners(ground) / corners(undefined)).toBeCloseTo(0.82, 1);
});
