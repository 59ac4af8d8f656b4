/*
 * Checks the adventure's scene without a browser or a GPU: actors and their clips, combat effects,
 * scenery, camera, nameplates, touch controls and the drawing loop. Most tests build the real
 * class, feed it a small hand-made world and read the resulting three.js objects or numbers. Where
 * a platform would be needed, a headless adapter or a small stub takes its place and often records
 * what was asked of it. The tests share no changing state, so they can run in any order.
 */
import { readFileSync } from 'node:fs';
import {
  AnimationClip,
  BoxGeometry,
  Group,
  Matrix4,
  Mesh,
  MeshStandardMaterial,
  PerspectiveCamera,
  Scene,
} from 'three';
import { describe, expect, test } from 'vitest';
import { telegraphDepth } from '#adventure/common/arena-geometry';
import type { PveTelegraph } from '#adventure/common/pve-records';
import { type ActorAnimState, pickAnimationClip } from '#adventure/world-scene/actors/actor-clips';
import { MmoActor } from '#adventure/world-scene/actors/world-actor';
import { AdventureView } from '#adventure/world-scene/adventure-view';
import { AFAR_PREFIX, INSTANCED_PREFIX, instanceProps } from '#adventure/world-scene/map/instanced-scenery';
import { PropOcclusionFader } from '#adventure/world-scene/map/prop-occlusion';
import { SceneryInView } from '#adventure/world-scene/map/scenery-in-view';
import { WorldOrbitCamera } from '#adventure/world-scene/orbit-camera';
import { WorldNameplateOverlay } from '#adventure/world-scene/overlay/nameplate-overlay';
import type { NameplateEntry } from '#adventure/world-scene/overlay/plate-painter';
import { actionColumnOf } from '#adventure/world-scene/touch-hud-bridge';
import { createActorStatuses, withUnitStates } from '#adventure/world-scene/visuals/actor-statuses';
import { MmoCombatVisuals } from '#adventure/world-scene/visuals/combat-visuals';
import { createWarnings } from '#adventure/world-scene/visuals/ground-warnings';
import { AssetManager } from '#client/assets/asset-manager';
import { StillPicture } from '#client/pacing/still-picture';
import { createStub2dContext, HeadlessPlatformAdapter } from '#client/platform/headless-adapter';
import { compileLater, listLatePrograms } from '#client/render/shader-prewarm';
import { readModelFile } from '#client/testing/model-file';
import { TouchHud } from '#client/touch-hud/touch-hud';
import type { BuffEntry } from '#core/model/buffs';
import { CC_FLAGS } from '#core/model/crowd-control';
import { createHudLayoutProfile } from '#shared/hud/hud-layout-profile';

// The model has no clip of its own for any of these states, so each row names the fallback: moving
// and casting fall back to Run, being stunned or flying to Idle.
test.each([
  ['dash', 'Run'],
  ['stun', 'Idle'],
  ['fly', 'Idle'],
  ['cast', 'Run'],
] as const)('a model that only runs and idles plays %s as %s', (state, name) => {
  expect(pickAnimationClip([new AnimationClip('Run'), new AnimationClip('Idle')], state)?.name).toBe(name);
});

test("a hero's bow follows the clip that plays", async () => {
  // The path is relative, so the tests have to be started from the directory that contains public.
  const file = readFileSync('public/assets/web/hero_aeria_frost_archer.glb');
  const { scene: root, animations } = await readModelFile(file);
  // Only the loading is replaced. The actor receives the very root that the test holds, so the
  // test can look up the arrow in it afterwards.
  const assets = Object.assign(new AssetManager({ platform: new HeadlessPlatformAdapter() }), {
    instantiateModel: async () => ({ root, animations }),
  });
  const actor = new MmoActor(assets, null, { id: 'player', assetId: 'hero_aeria_frost_archer' });
  await actor.ready;
  const isArrowShown = (state: ActorAnimState) => {
    actor.playState(state);
    // Twelve frames of 1/60 s give the new state 0.2 s to take effect before the arrow is looked
    // at.
    for (let frame = 0; frame < 12; frame++) actor.update(1 / 60, frame / 60);
    return root.getObjectByName('weapon_aeria_frost_archer_r')?.visible;
  };
  // The order matters: attacking comes first, so the second result proves that the arrow is hidden
  // again and was not just hidden all along.
  expect([isArrowShown('attack'), isArrowShown('run')]).toEqual([true, false]);
});

test('fights use shader programs that are kept from the start', () => {
  const scene = new Scene();
  compileLater(scene);
  const visuals = new MmoCombatVisuals(scene, 'world_taoyuan');
  // Counted after the visuals are built but before the first effect. If a burst, a warning or a
  // status needed a program of its own, the list would be longer at the end, and a fight would
  // have to compile it midway.
  const programs = listLatePrograms(scene).length;
  const area = { shape: 'circle', x: 0, z: 0, dirX: 1, dirZ: 0, radius: 3, length: 0, angleRad: 0 } as const;
  const blow = { id: 'blow', sourceId: 'wolf', fromPlayer: false, elapsed: 0, duration: 1, damage: 1 };
  visuals.spawnBurst('spark', 0, 0);
  visuals.spawnBurst('ring', 0, 0);
  visuals.syncTelegraphs([{ ...area, ...blow, cc: 'none', ccDuration: 0, color: '#fb7185' }]);
  // All states at once, so that the look of each one is covered by the same count.
  const harmed = { slowed: true, rooted: true, burning: true, shield: 1 };
  visuals.syncActorStatuses([{ id: 'wolf', x: 0, y: 0, z: 0, ...harmed }], 0, 0);
  expect(listLatePrograms(scene)).toHaveLength(programs);
  visuals.dispose();
});

test('a warning covers only the ground that will be hit, even if its shape changes, and disappears with its id', () => {
  const root = new Group();
  const warnings = createWarnings({ root, groundY: () => 0 });
  // The direction has length 1, since 0.36 + 0.64 = 1. It is slanted and the place is off the
  // origin, so a wrong turn or a missing offset would push corners out of the area.
  const area = {
    id: 'w',
    x: 3,
    z: -2,
    dirX: 0.6,
    dirZ: -0.8,
    radius: 4,
    length: 9,
    angleRad: 1.2,
    elapsed: 0.5,
    duration: 1,
  };
  // The id stays the same while the shape changes. There must still be one child afterwards, so
  // the old shape has to be replaced and not joined by the new one.
  for (const shape of ['line', 'cone', 'circle'] as const) {
    const telegraph = { ...area, shape } as PveTelegraph;
    warnings.sync([telegraph]);
    // No renderer runs here to update the world matrices, and the corners below are converted with
    // them.
    root.updateMatrixWorld();
    expect(root.children).toHaveLength(1);
    const edge = root.children[0]!.children[0] as Mesh;
    for (let corner = 0; corner < edge.geometry.getAttribute('position').count; corner++) {
      // The cloned position only serves as a vector to write the corner into. Its own value is
      // overwritten.
      const { x, z } = edge.localToWorld(edge.getVertexPosition(corner, edge.position.clone()));
      // A depth below zero would lie outside the area that hits. The small tolerance allows for
      // rounding on the border.
      expect(telegraphDepth(telegraph, x, z)).toBeGreaterThan(-0.001);
    }
  }
  warnings.sync([]);
  expect(root.children).toHaveLength(0);
});

test('a prop that hides the player fades at once, and returns within 0.15 s of a clear view', () => {
  const model = new Mesh(new BoxGeometry(2, 8, 2), new MeshStandardMaterial());
  const root = new Group().add(
    ...instanceProps(
      model,
      [0, 30].map((x) => ({ type: 'tree', x, y: 4, z: 5 })),
      null,
    ),
  );
  const camera = new PerspectiveCamera();
  camera.position.set(0, 8, 12);
  const fader = new PropOcclusionFader(root);
  // It exists from the start, for the sake of its shader program.
  expect(root.children[1]?.visible).toBe(false);
  // The line from the camera to the player at the origin passes z 5 at a height of 8 * 5 / 12 =
  // 3.33, and so runs through the tree at x 0. The tree at x 30 is far from it, so only one faded
  // copy may appear.
  fader.update(camera, 0, 0, 0, 0.016);
  expect(root.children.slice(1)).toMatchObject([
    { name: 'Faded_Inst_tree_0', visible: true, material: { opacity: 0.1 } },
  ]);
  // With the player at x 10, the line passes z 5 at x 5.83, clear of the tree. After 0.08 s the
  // faded copy is still shown, and after 0.16 s it is gone, which puts the return between the two.
  for (const isFaded of [true, false]) {
    fader.update(camera, 10, 0, 0, 0.08);
    expect(root.children[1]?.visible).toBe(isFaded);
  }
});

test('only props in sight are drawn, grass only nearby, trees with fewer leaves beyond, and what is faded stays hidden', () => {
  const plant = (type: string, height: number) =>
    instanceProps(
      new Mesh(new BoxGeometry(1, height, 1), new MeshStandardMaterial()),
      [-100, -10, 10, 100].map((x) => ({ type, x, y: 0, z: 0 })),
      null,
    );
  const afar = plant('tree', 8);
  // The second set of trees plays the part of those with fewer leaves, which are told apart by the
  // prefix of their name.
  for (const mesh of afar) mesh.name = mesh.name.replace(INSTANCED_PREFIX, AFAR_PREFIX);
  const near = [...plant('grass', 0.4), ...plant('lantern', 4), ...plant('tree', 8)];
  const scenery = new SceneryInView(near, afar);
  const camera = new PerspectiveCamera();
  const shownTo = (x: number) => {
    camera.lookAt(x, 0, 0);
    camera.updateMatrixWorld();
    scenery.update(camera);
    // An instance matrix takes 16 numbers, with the x scale at 0 and the x position at 12.
    // Instance 2 therefore starts at 32 and has its x at 44. Those scaled to zero are left out, as
    // they draw nothing.
    return [...near, ...afar].map(({ count, instanceMatrix: { array } }) =>
      Array.from({ length: count }, (_, k) => 16 * k)
        .filter((at) => array[at] !== 0)
        .map((at) => array[at + 12]),
    );
  };
  // The camera stands at the origin and looks along x, so the two plants behind it are dropped.
  // The lists are grass, lanterns, near trees and far trees: the tree at 10 is drawn in full and
  // the one at 100 only in its far form.
  expect(shownTo(1)).toEqual([[10], [10, 100], [10], [100]]);
  expect(shownTo(-1)).toEqual([[-10], [-100, -10], [-10], [-100]]);
  // Hides the lantern at -10 the way a fader would, with a matrix of scale zero. The next update
  // sorts the instances again and must not bring it back.
  scenery.placeInstance(near[1]!, 1, new Matrix4().makeScale(0, 0, 0));
  expect(shownTo(-1)).toEqual([[-10], [-100], [-10], [-100]]);
});

test('a slope behind the player brings the camera in, above the ground and with a clear view of him', () => {
  const orbit = new WorldOrbitCamera();
  // The ground is flat up to z 4 and then climbs by 1.4 per unit, reaching 7 at z 9. The player
  // stands on the flat part.
  orbit.groundAt = (_, z) => Math.max(0, 1.4 * (z - 4));
  orbit.update(0, 0, 0, 1);
  const { position } = orbit.camera;
  // The distance is measured from the player at the origin: the camera has to come closer, but not
  // right up to him.
  expect(position.length()).toBeGreaterThan(5);
  expect(position.length()).toBeLessThan(13);
  // Walks from the camera to the focus point in steps of 5%. A single sample at or under the
  // ground would mean that the slope blocks the view.
  for (let share = 0; share <= 1; share += 0.05) {
    const { y, z } = position.clone().lerp(orbit.focusPos, share);
    expect(y).toBeGreaterThan(orbit.groundAt(0, z));
  }
});

test('texts that rise from one spot fan out, and no more than 65 are held', () => {
  const overlay = new WorldNameplateOverlay();
  const push = () => overlay.pushFloatText(0, 2, 0, '-1', '#fff');
  for (let count = 0; count < 3; count++) push();
  // The sides alternate and each further text starts 20 more away, so texts pushed at the same
  // moment don't cover each other.
  expect(overlay.floats.map(({ vx, syOffset }) => [Math.sign(vx), Math.abs(syOffset)])).toEqual([
    [1, 0],
    [-1, 20],
    [1, 40],
  ]);
  // With the three from before, 73 have been pushed, so 8 must have been dropped.
  for (let count = 0; count < 70; count++) push();
  expect(overlay.floats).toHaveLength(65);
});

test('beside touch controls, the hero stands aside, and a finger still hits the ground below it', () => {
  const orbit = new WorldOrbitCamera();
  orbit.resize(800, 400, 40);
  orbit.update(3, 0, 5, 1);
  const { x, y } = orbit.focusPos.clone().project(orbit.camera);
  // Projected coordinates run from -1 to 1, with y pointing up, hence the minus for the screen.
  // The middle would be 400, and the 40 passed to resize moves the hero left to 360.
  expect([400 * (1 + x), 200 * (1 - y)]).toEqual([expect.closeTo(360), expect.closeTo(200)]);
  const canvas = { clientWidth: 800, clientHeight: 400, getBoundingClientRect: () => ({ left: 0, top: 0 }) };
  // Sends the same pixel back into the world. If the ray ignored the shift, it would meet the
  // ground beside the hero.
  const ground = orbit.raycastGround(360, 200, canvas as HTMLElement, [], orbit.focusPos.y);
  expect(ground!.distanceTo(orbit.focusPos)).toBeCloseTo(0);
});

describe('nameplates', () => {
  const plate = { id: '', kind: 'boss', name: '', worldX: 0, worldY: 2.4, worldZ: 0, feetY: 0 } as const;

  /** Returns all texts and the height of what is drawn for each plate: first its name, and then its health. */
  function draw(plates: NameplateEntry[], panelHeight = 0) {
    const { camera } = new WorldOrbitCamera();
    camera.updateMatrixWorld();
    const [heights, texts]: [number[], string[]] = [[], []];
    // The pen draws nothing. It notes the height of each translate and the text of each fillText,
    // in the order of drawing.
    const pen = Object.assign(createStub2dContext(new HeadlessPlatformAdapter().createCanvas(844, 390)), {
      translate: (_: number, y: number) => heights.push(Math.round(y)),
      fillText: (text: string) => texts.push(text),
    }) as unknown as CanvasRenderingContext2D;
    const panel = { x0: 300, y0: 0, x1: 500, y1: panelHeight };
    const overlay = new WorldNameplateOverlay();
    // One damage number is always present, so a test can see whether it is drawn before or after
    // the plates' texts.
    overlay.pushFloatText(0, 2, 0, '-5', '#fff');
    overlay.render(pen, 844, 390, camera, plates, 0, [panel]);
    return { heights, texts };
  }

  test('of giants come down into the view and below panels, but not below the feet', () => {
    const giant = { ...plate, worldY: 9 };
    // Without a panel the plate stands at 26, and a panel of 58 pushes it down to 58 + 26 = 84.
    // One of 300 would push it past the feet, so nothing is drawn.
    expect([0, 58, 300].map((panelHeight) => draw([giant], panelHeight).heights)).toEqual([
      [26, 26],
      [84, 84],
      [],
    ]);
  });

  test('show health above all numbers, and that of an enemy beside the player over his', () => {
    const player = { ...plate, kind: 'player', hp: 9, maxHp: 9, level: 7, feetY: undefined } as const;
    const { heights, texts } = draw([player, { ...plate, hp: 9, maxHp: 9, stunned: true }]);
    // What is drawn later lies on top. The damage number comes before the stun label and the
    // player's level, so it can't cover them.
    expect(texts.slice(-3)).toEqual(['-5', '眩晕!', '7']);
    const own = heights[0]!;
    // A smaller value is higher on the screen, so the enemy's name and health stand 14 above the
    // player's. The health comes in reverse order, with the player's last.
    expect(heights).toEqual([own, own - 14, own - 14, own]);
  });
});

test.each([
  ['stun', {}, ['vuz_overhead_cc_group']],
  ['stasis', {}, ['golden_stasis_aura']],
  ['slow', { key: 's_ignite_7' }, ['vuz_slow_frost_group', 'vuz_burn_body_group']],
] as const)('an actor under %s looks as in a match', (type, buff, looks) => {
  const root = new Group();
  // An empty buff has no key and is filtered out, so the first two rows test crowd control alone.
  // The third adds burning to the slow and expects both looks.
  const unit = { ccMask: CC_FLAGS[type], buffs: [buff as BuffEntry].filter(({ key }) => key) };
  const actor = { id: 'player', x: 0, y: 0, z: 0, stunned: type !== 'slow' };
  createActorStatuses(root, { dtSec: 0.1, value: 1 }).sync([withUnitStates(actor, unit)]);
  const shown = root.children[0]!.children.filter(({ visible }) => visible).map(({ name }) => name);
  expect(shown).toEqual(looks);
});

test.each([
  ['the edge', {}, 782],
  [
    "the attack button's other side, if that is at the edge",
    { attack: { xPct: 93, yPct: 85, scale: 1, opacity: 1, visible: true } },
    684.92,
  ],
])('further buttons stand at %s', (_, controls, left) => {
  const hud = new TouchHud({ layoutProfile: { ...createHudLayoutProfile('mobile'), controls } });
  expect(actionColumnOf(hud).left).toBeCloseTo(left);
});

test('a paused game is drawn until it has come to rest, and again as soon as it goes on', () => {
  // Keeps the callback that the loop asks for, so the test decides when a frame happens and at
  // what time.
  let showFrame = (_nowMs: number): void => {};
  const requestAnimationFrame = (callback: typeof showFrame) => {
    showFrame = callback;
  };
  const view = {
    renderer: { platform: { now: () => 0, requestAnimationFrame }, getTrouble: () => null },
    orbit: new WorldOrbitCamera(),
    stillPicture: new StillPicture(),
  };
  let drawn = 0;
  const game = { isPaused: true, advance: () => {}, draw: () => drawn++ };
  // Runs the method on a plain object that has just the members it uses here, which avoids
  // building a whole view with a renderer.
  AdventureView.prototype.createLoop.call(view as unknown as AdventureView, game, 0).start();
  const drawnIn = (fromSec: number) => {
    drawn = 0;
    // Thirty frames, 100 ms apart, cover 3 s. The calls with 0, 3 and 6 therefore follow each
    // other without a gap.
    for (let frame = 1; frame <= 30; frame++) showFrame(1000 * fromSec + 100 * frame);
    return drawn;
  };
  // The first 3 s still draw while things settle, and the next 3 s draw nothing at all. Once the
  // game goes on, all 30 frames are drawn.
  expect([drawnIn(0) > 10, drawnIn(3)]).toEqual([true, 0]);
  game.isPaused = false;
  expect(drawnIn(6)).toBe(30);
});
