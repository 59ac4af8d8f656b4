import { AnimationClip, BoxGeometry, Group, Mesh, MeshStandardMaterial, PerspectiveCamera } from 'three';
import { expect, test } from 'vitest';
import type { PveTelegraph } from '#adventure/pve-records';
import { telegraphDepth } from '#adventure/stage/catalog/arena-geometry';
import { pickAnimationClip } from '#adventure/world-scene/actors/actor-clips';
import { instanceProps } from '#adventure/world-scene/map/instanced-scenery';
import { NearScenery } from '#adventure/world-scene/map/near-scenery';
import { PropOcclusionFader } from '#adventure/world-scene/map/prop-occlusion';
import { WorldNameplateOverlay } from '#adventure/world-scene/overlay/nameplate-overlay';
import { createWarnings } from '#adventure/world-scene/visuals/ground-warnings';

test.each([
  ['dash', 'Run'],
  ['stun', 'Idle'],
  ['fly', 'Idle'],
  ['cast', 'Run'],
] as const)('a model that only runs and idles plays %s as %s', (state, name) => {
  expect(pickAnimationClip([new AnimationClip('Run'), new AnimationClip('Idle')], state)?.name).toBe(name);
});

test('a warning covers only ground that it strikes, whatever its shape becomes, and goes with its id', () => {
  const root = new Group();
  const warnings = createWarnings({ root, groundY: () => 0 });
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
  for (const shape of ['line', 'cone', 'circle'] as const) {
    const telegraph = { ...area, shape } as PveTelegraph;
    warnings.sync([telegraph]);
    root.updateMatrixWorld();
    expect(root.children).toHaveLength(1);
    const edge = root.children[0]!.children[0] as Mesh;
    for (let corner = 0; corner < edge.geometry.getAttribute('position').count; corner++) {
      const { x, z } = edge.localToWorld(edge.getVertexPosition(corner, edge.position.clone()));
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
  fader.update(camera, 0, 0, 0, 0.016);
  expect(root.children.slice(1)).toMatchObject([
    { name: 'Faded_Inst_tree_0', visible: true, material: { opacity: 0.1 } },
  ]);
  for (const isFaded of [true, false]) {
    fader.update(camera, 10, 0, 0, 0.08);
    expect(root.children[1]?.visible).toBe(isFaded);
  }
});

test('grass is drawn about the player; whatever may fade is drawn everywhere, with its low parts', () => {
  const plant = (type: string, ...heights: number[]) =>
    instanceProps(
      new Group().add(
        ...heights.map((height) => new Mesh(new BoxGeometry(1, height, 1), new MeshStandardMaterial())),
      ),
      [-100, 0, 100].map((x) => ({ type, x, y: 0, z: 0 })),
      null,
    );
  const props = [...plant('grass', 0.4), ...plant('lantern', 4, 0.4)];
  const scenery = new NearScenery(props, new PropOcclusionFader(new Group().add(...props)).sources);
  const shown = ({ count, instanceMatrix }: (typeof props)[number]) =>
    Array.from({ length: count }, (_, k) => instanceMatrix.array[16 * k + 12]);
  for (const [at, near] of [
    [100, [100]],
    [50, [0, 100]],
    [-100, [-100]],
  ] as const) {
    scenery.update(at, 0);
    expect(props.map(shown)).toEqual([near, [-100, 0, 100], [-100, 0, 100]]);
  }
});

test('texts that rise from one spot fan out, and no more than 65 are held', () => {
  const overlay = new WorldNameplateOverlay();
  const push = () => overlay.pushFloatText(0, 2, 0, '-1', '#fff');
  for (let count = 0; count < 3; count++) push();
  expect(overlay.floats.map(({ vx, syOffset }) => [Math.sign(vx), Math.abs(syOffset)])).toEqual([
    [1, 0],
    [-1, 20],
    [1, 40],
  ]);
  for (let count = 0; count < 70; count++) push();
  expect(overlay.floats).toHaveLength(65);
});
