/*
 * Runs staged units through their visuals and checks what remains in the records and the scene:
 * poses, ruins, transparency, marks and released resources. Tests usually change the unit objects
 * that the stage already reports, so a change takes effect in the next `run`, whose argument is
 * the time that passes in seconds. A unit at map position x, y stands at x / 100, -y / 100 in the
 * scene, which is why cameras aimed at x 30 and z -30 look at map position 3000, 3000.
 */
import {
  BufferGeometry,
  GreaterDepth,
  type InstancedBufferGeometry,
  type Material,
  type Mesh,
  PerspectiveCamera,
  SkinnedMesh,
} from 'three';
import { describe, expect, it, vi } from 'vitest';
import { Cover } from '#client/map/cover';
import { setTerrainElevationSampler } from '#client/platform/terrain-height';
import { collectObjectResources } from '#client/render/object-resources';
import { drawnMeshes } from '#client/testing/drawn-meshes';
import { StagedUnits, stagedUnit } from '#client/testing/staged-units';
import { factionStyleOf, GROUND } from '#client/units/marks/ground-marks';
import { buildMapLayout } from '#core/map/map-layouts';
import { AnimState, WireCcFlags } from '#shared/wire/wire-enums';

const soldier = (changes = {}) => stagedUnit({ kind: 'minion', heroId: undefined, ...changes });

describe('lives of units', () => {
  // An empty `show` takes both units out of the reports. The minion is still drawn after 0.1 s and
  // its record is gone after 2.3 s, while the hero's record stays and is merely hidden.
  it('keeps minions for a while after they are gone, heroes permanently', () => {
    const hero = stagedUnit();
    const minion = soldier();
    const stage = new StagedUnits().show(hero, minion);
    expect(stage.recordOf(hero).root.name).toBe(`unit_${hero.id}_hero`);
    stage.show();
    stage.run(0.1);
    expect(stage.recordOf(minion).root.visible).toBe(true);
    stage.run(2.2);
    expect([...stage.visuals.records.keys()]).toEqual([hero.id]);
    expect(stage.recordOf(hero).root.visible).toBe(false);
  });

  // The angle is about -1.51 radians, slightly less than a quarter turn, so the body lies almost
  // flat. After five seconds it is still drawn because the unit is still reported, and one short
  // frame is enough to raise it.
  it('leaves dead units on the ground as long as they are reported, and raises them when they return', () => {
    const hero = stagedUnit();
    const stage = new StagedUnits().show(hero);
    const { modelHolder, root } = stage.recordOf(hero);
    Object.assign(hero, { alive: false, hp: 0, animState: AnimState.Death });
    stage.run(1);
    expect(modelHolder.rotation.x).toBeCloseTo(-0.48 * Math.PI, 1);
    expect(modelHolder.position.y).toBeCloseTo(0.18, 1);
    stage.run(4);
    expect(root.visible).toBe(true);
    Object.assign(hero, { alive: true, hp: 1000, animState: AnimState.Idle });
    stage.run(0.02);
    expect([root.visible, Math.abs(modelHolder.rotation.x) < 0.1]).toEqual([true, true]);
  });

  // The minion is marked dead while reports still call it alive, and then the reports stop. The
  // fall must go on without them, and the record must go once it is over.
  it('plays the death of minions that have only been removed from the match', () => {
    const minion = soldier();
    const stage = new StagedUnits().show(minion);
    const { modelHolder } = stage.recordOf(minion);
    stage.visuals.markUnitDead(minion.id);
    stage.run(0.3);
    stage.show();
    stage.run(0.5);
    expect(modelHolder.rotation.x).toBeLessThan(-1.2);
    stage.run(4);
    expect(stage.visuals.records.size).toBe(0);
  });

  // The staged minion is reported alive throughout. `markUnitDead` overrides that report in
  // `lastState`, and `forgetDeaths` lifts the override, so the next frame takes the report as it
  // is.
  it('lets the fallen stand at once when the match continues from an earlier time', () => {
    const minion = soldier();
    const stage = new StagedUnits().show(minion);
    stage.visuals.markUnitDead(minion.id);
    stage.run(0.1);
    expect(stage.recordOf(minion).lastState.alive).toBe(false);
    stage.visuals.forgetDeaths();
    stage.run(0.1);
    expect(stage.recordOf(minion).lastState.alive).toBe(true);
  });

  it('keeps a destroyed structure down despite late reports, but lets an inhibitor return', () => {
    const nexus = stagedUnit({ kind: 'nexus', heroId: undefined });
    const inhibitor = stagedUnit({ kind: 'inhibitor', heroId: undefined, hp: 500 });
    const stage = new StagedUnits().show(nexus, inhibitor);
    stage.visuals.markUnitDead(nexus.id);
    stage.visuals.markUnitDead(inhibitor.id);
    // These values are read before any frame runs, so they are the ones that `markUnitDead` itself
    // sets. The following 0.5 s outlast the collapse timer of 0.45 s.
    const { turretCollapseTimer, structureShakeAmp } = stage.recordOf(nexus);
    expect([turretCollapseTimer, structureShakeAmp]).toEqual([0.45, 0.3]);
    stage.run(0.5);
    expect(stage.recordOf(nexus).turretRuinActive).toBe(true);
    // Both structures are still reported alive after they were marked dead. The report is believed
    // for the inhibitor and ignored for the nexus.
    expect(stage.recordOf(inhibitor).turretRuinActive).toBe(false);
    expect(stage.recordOf(inhibitor).lastState.alive).toBe(true);
  });

  // The very first report already says that the turret is dead. The ruin therefore has to appear
  // without `markUnitDead` having started a collapse.
  it('shows a structure that fell long ago as a ruin', () => {
    const turret = stagedUnit({ kind: 'turret', heroId: undefined, alive: false });
    const record = new StagedUnits().show(turret).recordOf(turret);
    expect([record.modelRoot.visible, record.turretRuinModel?.visible]).toEqual([false, true]);
  });

  // A facing of 0.04 or of half a turn leaves the tower unrotated. A facing of 1 counts, and is
  // drawn with a quarter turn added.
  it('rotates only the turrets that a map rotates on purpose', () => {
    const turrets = [0.04, Math.PI, 1].map((facing) =>
      stagedUnit({ kind: 'turret', heroId: undefined, facing }),
    );
    const stage = new StagedUnits().show(...turrets);
    expect(turrets.map((one) => stage.recordOf(one).root.rotation.y)).toEqual([
      0,
      0,
      expect.closeTo(1 + Math.PI / 2),
    ]);
  });

  // The camera looks down from a height of 14 at z -20. Its line to a hero at z -34 passes 4 m
  // above the point it is aimed at, and 5.25 m above it for a hero at z -36, so only something
  // tall there can hide the hero.
  it.each([
    { kind: 'turret', heroY: 3400 },
    { kind: 'monster', team: 'neutral', templateIdx: 20, heroY: 3600 },
  ] as const)(
    'makes a $kind transparent if it hides a hero, be it with its top',
    ({ heroY: y, ...giant }) => {
      const cover = stagedUnit({ heroId: undefined, ...giant });
      const hero = stagedUnit({ y });
      const stage = new StagedUnits().show(cover, hero);
      const camera = new PerspectiveCamera();
      camera.position.set(30, 14, -20);
      camera.lookAt(30, 0, -30);
      const opacityWith = (x: number) => {
        hero.x = x;
        stage.run(1, camera);
        return stage.recordOf(cover).materials[0]!.material.opacity;
      };
      // At x 3600 the hero stands 6 m to the side of the line of sight, so the cover must become
      // fully opaque again.
      expect([opacityWith(3000) < 0.5, opacityWith(3600)]).toEqual([true, 1]);
    },
  );

  it('lets living heroes shine through the rocks and trees that hide them', () => {
    const hero = stagedUnit();
    const stage = new StagedUnits().show(hero);
    stage.visuals.setCover(new Cover(buildMapLayout('classic_5v5')));
    const camera = new PerspectiveCamera();
    // The camera keeps the same offset from the hero at each place, so only the surroundings
    // differ. Two seconds give `shine` time to settle.
    const shineAt = (x: number, y: number) => {
      Object.assign(hero, { x, y });
      camera.position.set(x / 100, 16, 10.6 - y / 100);
      camera.lookAt(x / 100, 0, -y / 100);
      stage.run(2, camera);
      return stage.recordOf(hero).shine;
    };
    expect([shineAt(7379, 2064), shineAt(7379, 2264), shineAt(6885, 5742)]).toEqual([1, 0, 1]);
    // The hero stays where he was just shining through, so only his death can bring the value to
    // 0.
    hero.alive = false;
    expect(shineAt(6885, 5742)).toBe(0);
  });

  // In three.js a skinned mesh starts with a `boundingSphere` of null, which the renderer fills in
  // when it sorts. An ordinary mesh has no such field and is skipped here. `traverse` also visits
  // invisible objects, so the figures meant for hidden heroes must be able to compute a sphere
  // before they are needed.
  it('can be drawn while nobody is hidden', () => {
    const { scene } = new StagedUnits().show(stagedUnit());
    const sortLikeRenderer = () =>
      scene.traverse((object) => {
        const mesh = object as SkinnedMesh;
        if (mesh.boundingSphere === null) mesh.computeBoundingSphere();
      });
    expect(sortLikeRenderer).not.toThrow();
  });

  it('shows no more of a hidden hero than of his body: in stealth, out of sight, in death', () => {
    const hero = stagedUnit();
    const stage = new StagedUnits().show(hero);
    // Everything counts as hidden from here on, so the hero's figure is drawn through the cover
    // unless his own state prevents it.
    stage.visuals.setCover({ hides: () => true } as never);
    const { materials, modelRoot } = stage.recordOf(hero);
    const { material } = materials[0]!;
    modelRoot.add(new SkinnedMesh(new BufferGeometry(), material));
    const camera = new PerspectiveCamera();
    camera.position.set(30, 14, -20);
    camera.lookAt(30, 0, -30);
    // Returns the opacity of the body, followed by that of each figure drawn behind the cover.
    // Those figures are recognised by `GreaterDepth`, which passes only where something nearer has
    // already been drawn. Their full opacity is 0.7, so the division makes both numbers
    // comparable: a stealthed hero gives 0.4 for the body and 0.28 / 0.7 = 0.4 for the figure.
    const opacitiesAfter = (seconds: number) => {
      stage.run(seconds, camera);
      const drawn = drawnMeshes(stage.scene).map((mesh) => mesh.material as Material);
      const figures = drawn.filter(({ depthFunc }) => depthFunc === GreaterDepth);
      return [material.opacity, ...figures.map(({ opacity }) => opacity / 0.7)];
    };
    const faint = (opacity: number) => Array(2).fill(expect.closeTo(opacity, 1));
    expect(opacitiesAfter(2)).toEqual([1, 1]);
    hero.ccFlags = WireCcFlags.STEALTH;
    expect(opacitiesAfter(0.1)).toEqual(faint(0.4));
    hero.ccFlags = 0;
    stage.units = [];
    expect(opacitiesAfter(0.1)).toEqual(faint(0.5));
    // A single entry means that only the body's material is left and no figure is drawn through
    // the cover any more.
    expect(opacitiesAfter(0.2)).toHaveLength(1);
    stage.units = [hero];
    expect(opacitiesAfter(1)).toEqual([1, 1]);
    hero.alive = false;
    // The figure must be gone in the first frame after death, while the body itself is still
    // opaque.
    expect(opacitiesAfter(0.01)).toEqual([1]);
  });

  it('is drawn without the units whose shadow cannot be in the picture, and keeps them otherwise', () => {
    const camera = new PerspectiveCamera(40, 1);
    camera.position.set(30, 20, -20);
    camera.lookAt(30, 0, -30);
    // With an angle of 40 degrees and a distance of about 22.4 m, the picture reaches some 8.1 m
    // to each side, to about x 38. The unit at x 42 is outside it but near enough for its shadow
    // to matter; those at x 60 are not.
    const [seen, beside, away, unseen] = [3000, 4200, 6000, 6000].map((x) => stagedUnit({ x }));
    unseen!.visible = false;
    const units = [seen!, beside!, away!, unseen!];
    const stage = new StagedUnits().show(...units);
    stage.run(1, camera);
    const shown = () => units.map((unit) => stage.recordOf(unit).root.visible);
    stage.visuals.leaveOutUnseen(true);
    expect(shown()).toEqual([true, true, false, false]);
    // Undoing the omission must not reveal the last unit, which is hidden because it is out of
    // sight.
    stage.visuals.leaveOutUnseen(false);
    expect(shown()).toEqual([true, true, true, false]);
  });

  it('puts a tower on a terrain that came after it', () => {
    const turret = stagedUnit({ kind: 'turret', heroId: undefined });
    const stage = new StagedUnits().show(turret);
    setTerrainElevationSampler(() => 0.4);
    stage.run(0.6);
    // The sampler is shared by the whole module, so it is reset before the check, which might
    // fail. No frame runs in between, so the tower keeps the height it took.
    setTerrainElevationSampler(null);
    expect(stage.recordOf(turret).root.position.y).toBe(0.4);
  });

  it('shows a hero that becomes visible in its current state, without playing a hit or a turn', () => {
    const hero = stagedUnit();
    const stage = new StagedUnits().show(hero);
    stage.show().run(1);
    // The copy keeps the hero's id, so it continues the same record. Losing health would normally
    // count as a hit, and the new facing corresponds to a rotation of 0. Both must be in place
    // after 0.02 s, too short for a gradual turn.
    stage.show({ ...hero, hp: 100, facing: -Math.PI / 2 }).run(0.02);
    const { hitFlashTimer, root } = stage.recordOf(hero);
    expect([hitFlashTimer, root.rotation.y]).toEqual([0, 0]);
  });

  it('lifts whoever is knocked up, and sets him down again', () => {
    const hero = stagedUnit();
    const stage = new StagedUnits().show(hero);
    // The order matters: the second step starts from the height reached in the first, and must end
    // exactly on the ground.
    const heights = [WireCcFlags.AIRBORNE, 0].map((ccFlags) => {
      hero.ccFlags = ccFlags;
      stage.run(0.7);
      return stage.recordOf(hero).root.position.y;
    });
    expect(heights).toEqual([expect.closeTo(1.1, 1), 0]);
  });

  it('plays attacks in time with the match, and moves the arm of a sculpted figure', () => {
    const hero = stagedUnit();
    const stage = new StagedUnits().show(hero);
    hero.animState = AnimState.Attack1;
    // `pose` is fetched once and read after each run, so frames must update this object and not
    // replace it. The arm is raised and drawn back at 0.2 s, and has swung forward by 0.45 s.
    const { pose } = stage.recordOf(hero);
    stage.run(0.2);
    expect(pose.raise).toBeGreaterThan(1.2);
    expect(pose.forward).toBeLessThan(0);
    stage.run(0.25);
    expect(pose.forward).toBeGreaterThan(0.15);
  });
});

describe('marks and memory', () => {
  it('distinguishes the viewer, allies, enemies and monsters', () => {
    const viewer = { viewerTeam: 'blue', localHeroId: 1, isColorblind: false } as const;
    const colorOf = (id: number, team: 'blue' | 'red' | 'neutral') =>
      factionStyleOf({ id, team }, viewer).color;
    // The first unit is also on the blue team, so the check for the viewer's own hero has to come
    // before the one for allies.
    expect([colorOf(1, 'blue'), colorOf(2, 'blue'), colorOf(3, 'red'), colorOf(4, 'neutral')]).toEqual([
      0xd4a64a, 0x4fb6d6, 0xe04040, 0xc9b458,
    ]);
  });

  it("draws the player's ring over all other rings, and all rings over the shadows", () => {
    const own = stagedUnit();
    const stage = new StagedUnits();
    // The viewer has to be known before the units appear, or the hero's ring would not count as
    // his own.
    stage.visuals.setViewerContext('blue', own.id);
    const monster = stagedUnit({ kind: 'monster', team: 'neutral', heroId: undefined });
    stage.show(own, soldier(), stagedUnit({ team: 'red' }), monster);
    const [shadows, rings] = ['UnitShadows', 'UnitRings'].map(
      (name) => stage.scene.getObjectByName(name) as Mesh<InstancedBufferGeometry>,
    );
    const { instanceCount, attributes } = rings!.geometry;
    // Instances are drawn in the order of their index, so the last one lies on top. The player's
    // hero is the first unit shown, yet his ring must come last. The kind of ring is the fourth
    // component of `markShape`.
    const kinds = Array.from({ length: instanceCount }, (_, k) => attributes.markShape!.getW(k));
    expect(kinds).toEqual([GROUND.ring, GROUND.enemyRing, GROUND.ownRing]);
    expect(rings!.renderOrder).toBeGreaterThan(shadows!.renderOrder);
  });

  it('reports at most sixteen units that move grass, heroes first', () => {
    const heroes = Array.from({ length: 15 }, () => stagedUnit());
    const hidden = soldier({ inBush: true });
    // There are eighteen units for sixteen places, and the fifteen heroes leave room for just one
    // minion.
    const stage = new StagedUnits().show(soldier(), hidden, soldier({ x: 7435, y: 7400 }), ...heroes);
    const stirring = stage.visuals.getInteractiveBushUnits();
    expect(stirring).toHaveLength(16);
    expect(stirring.filter(({ radius }) => radius >= 0.65)).toHaveLength(16);
    heroes.length = 3;
    stage.show(soldier(), hidden, ...heroes);
    stage.run(1);
    // Three heroes and one of the two minions remain, which differ in `inBush`. The twelve heroes
    // no longer shown keep their records but must not be counted.
    expect(stage.visuals.getInteractiveBushUnits()).toHaveLength(4);
  });

  it('leaves nothing behind', () => {
    const stage = new StagedUnits();
    const turret = stagedUnit({ kind: 'turret', heroId: undefined, hp: 100 });
    stage.show(stagedUnit({ ccFlags: WireCcFlags.POLYMORPH }), turret, soldier());
    // The materials are collected first, because the scene is empty after disposal. Disposing of a
    // material twice would fire its event twice, so the total reveals both forgotten and repeated
    // releases.
    const { materials } = collectObjectResources(stage.scene);
    const released = vi.fn();
    for (const material of materials) material.addEventListener('dispose', released);
    stage.visuals.dispose();
    expect(stage.scene.children).toEqual([]);
    expect(stage.visuals.records.size).toBe(0);
    expect(released).toHaveBeenCalledTimes(materials.size);
  });

  it('draws distant figures with fewer triangles, and near ones whole again', async () => {
    const hero = stagedUnit();
    const stage = new StagedUnits().show(hero);
    const { mesh, near } = stage.recordOf(hero).figureParts[0]!;
    // Until its shape has come it shows nothing, from anywhere.
    stage.run(0.05, new PerspectiveCamera());
    await stage.assets.whenFiguresLoaded();
    const camera = new PerspectiveCamera();
    // The index count is three times the number of triangles, which does not matter for comparing
    // distances.
    const trianglesFrom = (distance: number) => {
      camera.position.set(30, distance, -30);
      camera.lookAt(30, 0, -30);
      stage.run(0.05, camera);
      return mesh.geometry.index!.count;
    };
    const whole = trianglesFrom(20);
    expect(trianglesFrom(60)).toBeLessThan(whole / 2);
    expect(trianglesFrom(20)).toBe(whole);
    // `near` was taken before the shape had loaded, so loading must fill that geometry in place,
    // and coming closer must bring back the same object.
    expect(mesh.geometry).toBe(near);
  });
});
