import { readFileSync } from 'node:fs';
import { AnimationMixer, Bone, Group, type Mesh, type Object3D, type SkinnedMesh, Vector3 } from 'three';
import { describe, expect, it } from 'vitest';
import { copyModel } from '#client/assets/model-copy';
import { readModelFile } from '#client/testing/model-file';
import { HERO_WEAPON_KITS } from '#client/units/weapons/hero-weapon-kits';
import { attachHeroWeapons } from '#client/units/weapons/weapon-attachment';

/**
 * The path is relative to the working directory, so the tests must run from the folder that holds
 * `public`.
 */
const load = (heroId: string) => readModelFile(readFileSync(`public/assets/web/hero_${heroId}.glb`));

/** Loads a hero's real model with its weapons, and returns a function that plays its clips. */
async function armed(heroId: string, kitId = heroId) {
  const { scene, animations } = await load(heroId);
  const weapons = attachHeroWeapons(scene, kitId)!;
  const mixer = new AnimationMixer(scene);
  // The mixer writes the pose before the weapons adjust it; in the other order the clip would
  // overwrite their changes. `sec` starts at 0 on every call, and 0.02 seconds make two steps.
  // World matrices are refreshed at the end for the checks.
  const play = (name: string, seconds: number): void => {
    mixer.stopAllAction();
    mixer.clipAction(animations.find((clip) => clip.name === name)!).play();
    for (let sec = 0; sec < seconds; sec += 1 / 60) {
      mixer.update(1 / 60);
      weapons.update?.(1 / 60, sec, name);
    }
    scene.updateMatrixWorld(true);
  };
  const placeOf = (name: string) => scene.getObjectByName(name)!.getWorldPosition(new Vector3());
  return { scene, weapons, play, placeOf };
}

/**
 * Overwrites the vector it is given, so pass a new one each time. It reads the container's first
 * child, the model itself.
 */
const axisOf = (container: Object3D | undefined, axis: Vector3) =>
  axis.transformDirection(container!.children[0]!.matrixWorld);
const bodyOf = (model: Object3D) => model.getObjectByProperty('isSkinnedMesh', true) as SkinnedMesh;

describe('hero weapons', () => {
  it.each([
    ['a shield of its own', [['SHIELD', Bone]], false],
    ['a marker', [['__no_weapon__', Group]], false],
    ['wings for hands', [['socket_wing_l', Group]], false],
    [
      'wings and a hand',
      [
        ['socket_wing_l', Group],
        ['mixamorigRightHand', Bone],
      ],
      true,
    ],
    ['no bones at all', [], true],
  ] as const)('a model with %s is armed: %j %s', (_, nodes, isArmed) => {
    const model = new Group();
    for (const [name, Kind] of nodes) model.add(Object.assign(new Kind(), { name }));
    // The spaces and capitals in the id check that it is normalised: the weapon's name still
    // contains plain `libai`.
    expect(attachHeroWeapons(model, ' LiBai ')?.right?.name).toBe(isArmed ? 'weapon_libai_r' : undefined);
  });

  it.each([...HERO_WEAPON_KITS.keys()])(
    'the kit of %s sits in the fist, takes few draws, and leaves nothing behind',
    async (kitId) => {
      const { scene, weapons, play, placeOf } = await armed('lan_zephyr', kitId);
      for (const clip of ['idle', 'attack1', 'death']) {
        play(clip, 0.4);
        expect(placeOf(`weapon_${kitId}_r_pivot`).distanceTo(placeOf('RightHand'))).toBeLessThan(0.14);
        scene.traverse(({ matrixWorld }) => expect(matrixWorld.elements.every(Number.isFinite)).toBe(true));
      }
      // A kit without a left weapon adds one undefined entry here, which counts toward the limit
      // of three.
      const parts = [weapons.right, weapons.left].flatMap((weapon) =>
        weapon?.getObjectsByProperty('isMesh', true),
      );
      expect(parts.length).toBeLessThan(4);
      expect('setRangedForm' in weapons).toBe(kitId === 'shenji');
      weapons.dispose();
      expect(scene.getObjectByName(`weapon_${kitId}_r`)).toBeUndefined();
    },
  );

  it("closes the hand of a single copy, once, and keeps the weapon's size on a larger model", async () => {
    const { scene } = await load('libai');
    const open = bodyOf(scene).geometry.getAttribute('position').clone().array;
    const copy = copyModel(scene);
    copy.scale.setScalar(2);
    attachHeroWeapons(copy, 'libai');
    // Copied with slice() so that the second attach below cannot change the array it is compared
    // with.
    const closed = bodyOf(copy).geometry.getAttribute('position').array.slice();
    const { right } = attachHeroWeapons(copy, 'libai')!;
    const isSame = (model: Object3D, array: ArrayLike<number>) =>
      bodyOf(model)
        .geometry.getAttribute('position')
        .clone()
        .array.every((value, k) => value === array[k]);
    // The source model keeps its open hand, the copy's hand has closed, and attaching again has
    // not closed it further.
    expect([isSame(scene, open), isSame(copy, open), isSame(copy, closed)]).toEqual([true, false, true]);
    expect(right!.getWorldScale(new Vector3()).x).toBeCloseTo(1);
  });

  it('holds a polearm upright at rest however long that lasts, and a floating item level during an attack', async () => {
    const { weapons, play } = await armed('vagner');
    play('idle', 8);
    // A y of 0.97 allows a lean of about 14° from vertical; the z of 0.8 below allows about 37°
    // from straight ahead.
    expect(axisOf(weapons.right, new Vector3(0, 1, 0)).y).toBeGreaterThan(0.97);
    play('attack_crit', 0.35);
    expect(axisOf(weapons.right, new Vector3(0, 1, 0)).z).toBeGreaterThan(0.8);
    expect(axisOf(weapons.left, new Vector3(0, 1, 0)).y).toBeCloseTo(1);
  });

  it('puts a two-handed staff into the second hand too', async () => {
    const { weapons, play, placeOf } = await armed('wukong_jade');
    play('run', 1);
    const toLeft = placeOf('LeftHand').sub(placeOf('weapon_wukong_jade_r_pivot'));
    // Removing the part along the staff leaves the left hand's distance from the staff's line,
    // wherever along it the hand holds.
    expect(toLeft.projectOnPlane(axisOf(weapons.right, new Vector3(0, 1, 0))).length()).toBeLessThan(0.13);
  });

  it('draws the bow for a shot, and shows the arrow only then', async () => {
    const { scene, weapons, play } = await armed('aeria_frost_archer');
    const string = scene.getObjectByName('houyi_bowstring_upper') as Mesh;
    play('attack1', 0.27);
    expect(weapons.right!.visible).toBe(true);
    expect(axisOf(weapons.right, new Vector3(0, 0, 1)).z).toBeGreaterThan(0.9);
    // A string half is placed by its middle. With the tip at -0.15, a middle beyond -0.3 means
    // that the nock is pulled past -0.45.
    expect(string.position.z).toBeLessThan(-0.3);
    play('idle', 0.5);
    expect(weapons.right!.visible).toBe(false);
    expect(string.position.z).toBeCloseTo(-0.15);

    const [first, second] = [new Group(), new Group()];
    weapons.swapLeftWeaponModel!(first);
    weapons.swapLeftWeaponModel!(second);
    // The strings' group and the bow models are siblings. After two swaps only the strings and the
    // newest model may be visible.
    const shown = string.parent!.parent!.children.filter(({ visible }) => visible);
    expect(shown.map(({ name }) => name)).toEqual(['houyi_bowstring_both', '']);
    expect(shown[1]).toBe(second);
  });

  it('lets a cape stream during a run, and moves it along with a teleport', async () => {
    const { scene, play, placeOf } = await armed('pk_jianxian');
    play('idle', 2);
    const hanging = placeOf('Cape_r5_c2');
    play('run', 2);
    expect(placeOf('Cape_r5_c2').z).toBeLessThan(hanging.z - 0.3);
    scene.position.x = 80;
    // Two short steps after a jump of 80 units: cape points left at their old world positions
    // would be far from the hips.
    play('idle', 0.02);
    expect(placeOf('Cape_r5_c2').distanceTo(placeOf('Hips'))).toBeLessThan(1.2);
  });
});
