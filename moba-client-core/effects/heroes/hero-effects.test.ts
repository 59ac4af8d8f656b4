/*
 * Runs the effect system frame by frame on invented units, areas and missiles, and then inspects
 * the scene it has built. `match` creates one scene with its hero, `play` advances it, `cast`
 * releases a skill, and `drawn` lists the visible result. Tests change the hero's fields between
 * calls to `play`, as a running match would, and read positions and shader uniforms from the
 * meshes. Map units are divided by 100 in the scene, and the map's y becomes negative z.
 */
import { type Mesh, Scene, type ShaderMaterial, Vector3 } from 'three';
import { expect, test, vi } from 'vitest';
import { HERO_EFFECT_STYLES } from '#client/effects/heroes/roster/hero-effect-styles';
import { VFX_ALLY_RIM_HEX, VFX_ENEMY_RIM_HEX } from '#client/effects/system/effect-stage';
import { VfxSystem } from '#client/effects/system/vfx-system';
import { drawnMeshes } from '#client/testing/drawn-meshes';
import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';
import { DEFAULT_SKILL_SPEED, missileReachOf } from '#core/heroes/skills/skill-behaviors';
import { SKILL_KEYS } from '#core/model/basics';
import type { ClientProjectile, ZoneRecord } from '#shared/view/battle-objects';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { CAST_ZONE_SUBTYPE } from '#shared/wire/template-ids';

/**
 * In the scene this is x 50, z -50, which explains the expected positions near 50 below.
 */
const AT = { x: 5000, y: 5000 };
/**
 * Lies above and beside the hero's ground point, so that a shot starting at the weapon can be told
 * from one starting at the feet.
 */
const MUZZLE = new Vector3(50, 3, -50.5);

/**
 * The tested hero is blue and has id 1; the others count up from 2 and are red unless they say
 * otherwise. `units` and `hero` are the live objects that `play` passes on, so a change to them
 * shows in the next frame.
 */
function match(heroId: string, others: Partial<InterpolatedUnit>[] = []) {
  const scene = new Scene();
  const vfx = new VfxSystem(scene, 'low');
  const body = { ...AT, kind: 'hero', facing: 0, visible: true, alive: true, castSkillId: 0 };
  const units = [{ team: 'blue', heroId }, ...others].map(
    (unit, k) => ({ ...body, id: k + 1, team: 'red', ...unit }) as InterpolatedUnit,
  );
  // Advances in frames of 0.02 s, so `play(0.84)` is 42 frames. The same areas and missiles are
  // reported in each of them; leaving them out means that they have ended.
  const play = (seconds: number, told: { zones?: ZoneRecord[]; missiles?: ClientProjectile[] } = {}) => {
    for (let frame = 0; frame < Math.round(50 * seconds); frame += 1) {
      vfx.syncCasters(units, { getUnitMuzzleWorldPosition: () => MUZZLE });
      vfx.syncProjectiles(told.missiles ?? []);
      vfx.syncZones(told.zones ?? [], 0.02);
      vfx.update(0.02);
    }
  };
  // The aim is 500 map units along x from the starting point, at x 55 in the scene, even if the
  // hero has moved since.
  const cast = (slot: number) => {
    const caster = { heroId, casterEntityId: 1, casterCoreX: AT.x, casterCoreY: AT.y };
    vfx.spawnHeroAbilityVfx({ ...caster, team: 'blue', coreX: AT.x + 500, coreY: AT.y, angle: 0, slot });
  };
  const drawn = (name?: string) => drawnMeshes(vfx.stage.root, name).filter(({ isMesh }) => isMesh);
  // The caster is looked up among the units of an earlier frame, so one frame must pass before the
  // first cast.
  play(0.02);
  return { scene, vfx, units, hero: units[0]!, play, cast, drawn };
}

const zone = (subType: number, radius = 450): ZoneRecord => {
  return {
    ...AT,
    id: subType,
    subType,
    ownerId: 1,
    team: 'blue',
    radius,
    facing: 0,
    remainSec: 0.5,
    maxSec: 1,
  };
};
const placeOf = (mesh: Mesh | undefined) => mesh!.getWorldPosition(new Vector3());

/**
 * Two meshes count as sharing a shader if their fragment code is equal and both or neither have
 * normals. The vertex code is not compared.
 */
const programOf = ({ material, geometry }: Mesh) =>
  `${(material as ShaderMaterial).fragmentShader} ${'normal' in geometry.attributes}`;

/**
 * Returns the shaders that stay ready during a match with this hero, or in a view that shows only its skills.
 */
function keptPrograms({ scene, vfx }: ReturnType<typeof match>, heroId: string, isMatch = true): Set<string> {
  // The heroes must be set before the prewarming, because the shader samples are made for the
  // heroes known at that moment.
  if (isMatch) {
    vfx.setMatchHeroes([heroId]);
    vfx.prewarmLazyMaterials();
  } else vfx.prewarmSkills(heroId);
  const kept = new Set<string>();
  scene
    .getObjectByName('VfxPrewarmKeeper')!
    .traverse((part) => 'material' in part && kept.add(programOf(part as Mesh)));
  return kept;
}

test.each(['lyra', 'vagner', 'pk_jianxian'])('all that %s shows has its shader ready, and ends', (heroId) => {
  const shown = match(heroId);
  const { vfx, play, drawn } = shown;
  const ready = keptPrograms(shown, heroId);
  for (const key of ['hero_aa', 'hero_crit', 'hero_q', 'hero_w', 'hero_e', 'hero_r'] as const) {
    vfx.playLibraryEffect(key, { heroId, coreX: AT.x, coreY: AT.y });
  }
  // Only lyra gets an area here; for the others the filter leaves an empty list.
  play(0.04, { zones: [zone(40)].filter(() => heroId === 'lyra') });
  expect(drawn().length).toBeGreaterThan(8);
  // Comparing with an empty list, not a count, makes a failure print the meshes concerned.
  expect(drawn().filter((mesh) => !ready.has(programOf(mesh)))).toEqual([]);
  play(5);
  expect([drawn().length, vfx.heroes.getActiveParticleCount()]).toEqual([0, 0]);
});

test.each([...HERO_EFFECT_STYLES.keys()])(
  'every blow and skill of %s has its shader ready, and ends',
  (heroId) => {
    const shown = match(heroId);
    const { vfx, hero, play, cast, drawn } = shown;
    const ready = keptPrograms(shown, heroId);
    const missile = { ...AT, ownerId: 1, team: 'blue', vfxKey: `skill:${heroId}`, angle: 0, traveled: 200 };
    const { skills } = HERO_DATA_TABLE.get(heroId)!;
    vfx.spawnAttackSlash({ unitId: 1, heroId, coreX: AT.x, coreY: AT.y, angle: 0, isCrit: false });
    // Stays on through all the skills, so that effects which depend on a shield are drawn too. It
    // is removed before the last wait, or they could not end.
    hero.shield = 100;
    for (const [slot, key] of SKILL_KEYS.entries()) {
      const { speed = DEFAULT_SKILL_SPEED } = skills[key];
      cast(slot);
      const shot = { ...missile, id: slot, speed, maxRange: missileReachOf(skills[key]) } as ClientProjectile;
      // Five looks, 0.1 s apart, also catch pieces that appear only later in a skill.
      for (let step = 0; step < 5; step += 1) {
        play(0.1, { missiles: [shot] });
        expect(drawn().length).toBeGreaterThan(0);
        expect(drawn().filter((mesh) => !ready.has(programOf(mesh)))).toEqual([]);
      }
      vfx.heroes.spawnMissileImpact(heroId, shot, AT);
    }
    hero.shield = 0;
    play(4);
    expect(drawn()).toEqual([]);
  },
);

/**
 * `hasStruck` reduces `uSpent` to whether the mark has begun to fade after the hit, so tests need
 * no exact time.
 */
const markOf = (mesh: Mesh | undefined) => {
  const { uSide, uWide, uLong, uProgress, uSpent } = (mesh!.material as ShaderMaterial).uniforms;
  return {
    x: placeOf(mesh).x,
    side: uSide!.value.getHex(),
    wide: uWide!.value,
    long: uLong!.value,
    progress: uProgress!.value,
    hasStruck: uSpent!.value > 0,
  };
};

// `wide` is a length in the first two rows but an angle in the third, where PI / 12 is 15 degrees.
test.each([
  ['a whirl is round the caster', 'wukong_jade', 3, { x: 50, wide: 3.8 }],
  ['a shot endangers its whole way', 'orik', 3, { x: 50, wide: 1.1, long: 9.5 }],
  ['a volley opens from the caster', 'aeria_frost_archer', 1, { x: 50, wide: Math.PI / 12, long: 9 }],
])("%s, and red ones differ from an ally's", (_rule, heroId, slot, expected) => {
  const { vfx, hero, play, drawn } = match(heroId);
  for (const [viewer, side] of [
    ['blue', VFX_ALLY_RIM_HEX],
    ['red', VFX_ENEMY_RIM_HEX],
  ] as const) {
    vfx.setViewerTeam(viewer);
    // `castSkillId` is the slot plus one, since 0 means that no skill is being cast.
    Object.assign(hero, { castSkillId: slot + 1, castRemainSec: 0.2 });
    play(0.04);
    expect(markOf(drawn('GroundMark')[0])).toMatchObject({ ...expected, side });
    hero.castSkillId = 0;
    play(0.04);
    expect(drawn('GroundMark')).toEqual([]);
  }
});

// The warning belongs to the windup and the later mark to the released skill, yet the player must
// see one mark that keeps filling.
test('a storm fills its area from the first warning to the hit, and is shown once', () => {
  const { hero, play, cast, drawn } = match('kazar');
  const aim = { ...zone(CAST_ZONE_SUBTYPE), x: AT.x + 500 };
  const progress: number[] = [];
  const show = (told: ZoneRecord) => {
    play(0.02, { zones: [told] });
    play(0.02, { zones: [told] });
    const marks = drawn().filter(({ material }) =>
      /GroundMark|AreaFloor/.test((material as ShaderMaterial).name),
    );
    expect(marks).toHaveLength(1);
    expect(markOf(marks[0])).toMatchObject({ x: 55, wide: 4.2, hasStruck: false });
    progress.push(markOf(marks[0]).progress);
  };
  // Each step takes 0.04 s off, matching the two frames that `show` plays: 14 rounds of windup,
  // from 0.55 to 0.03.
  for (let leftSec = 0.55; leftSec > 0.02; leftSec -= 0.04) {
    Object.assign(hero, { castSkillId: 4, castRemainSec: leftSec });
    show(aim);
  }
  cast(3);
  // After the release the area is reported at the same place with another subtype. It must
  // continue the existing mark and not add a second one.
  for (let leftSec = 0.65; leftSec > 0.04; leftSec -= 0.04) show({ ...aim, subType: 0 });
  // Equal to its sorted copy only if the progress never falls, including at the change from windup
  // to release.
  expect(progress).toEqual([...progress].sort((a, b) => a - b));
  expect(progress.at(-1)).toBeGreaterThan(0.93);
  play(0.06);
  expect(markOf(drawn('GroundMark')[0])).toMatchObject({ progress: 1, hasStruck: true });
});

test.each([
  ['dash', 0],
  ['blink', 3],
])('the hit of a %s is shown where it has ended, but not for unseen heroes or after a seek', (_, slot) => {
  const { vfx, hero, play, cast, drawn } = match('libai');
  // The first second lets marks of the previous run disappear. `mishap` happens after the cast but
  // before the hit.
  const struckAfter = (mishap: () => unknown) => {
    play(1);
    cast(slot);
    mishap();
    play(0.84);
    return drawn('GroundMark').map((mark) => placeOf(mark).x);
  };
  // The hero moves from 5000 to 5200, so the hit belongs at 52 and not at the aimed 55. Hiding the
  // hero comes last because nothing makes him visible again.
  expect(struckAfter(() => (hero.x += 200))).toEqual([52]);
  expect(struckAfter(() => vfx.clear())).toEqual([]);
  expect(struckAfter(() => (hero.visible = false))).toEqual([]);
});

// Ten enemies and one ally stand ready, so eight links show both the upper limit and that more
// enemies than that are tolerated.
test("vagner's warning is followed by a swap that links eight enemies, and a portal where he has landed", () => {
  const { hero, play, drawn } = match('vagner', [...Array(10).fill({ kind: 'minion' }), { team: 'blue' }]);
  Object.assign(hero, { castSkillId: 4, castRemainSec: 0.2 });
  play(0.02);
  expect(drawn('vagner_warning')).toHaveLength(1);
  hero.castRemainSec = 0;
  play(0.02);
  // The hero has changed places and is in the recovery phase of the skill.
  Object.assign(hero, { x: hero.x + 300, castRemainSec: 0.25 });
  play(0.02);
  // The hero is already at 53, but the warning stays at 50, where the cast began.
  expect(drawn('vagner_warning').map((disk) => placeOf(disk).x)).toEqual([50]);
  play(0.04, { zones: [{ ...zone(37), y: AT.y + 10 }] });
  expect([drawn('vagner_warning').length, drawn('vagner_pull').length]).toEqual([0, 8]);
  expect(placeOf(drawn('vagner_portal')[0]).x).toBeCloseTo(53);
  hero.castSkillId = 0;
  play(0.02);
  expect(drawn()).toEqual([]);
});

test("lyra's warning has the right radius, and her wings follow her and disappear when she is not visible", () => {
  const { hero, play, drawn } = match('lyra');
  play(0.02, { zones: [zone(41)] });
  // The disc is scaled to about 4.76, and 0.945 of that is the 4.5 that a radius of 450 map units
  // requires.
  expect(0.945 * drawn('lyra_warning')[0]!.scale.x).toBeCloseTo(4.5);
  hero.x += 400;
  play(0.04, { zones: [zone(39)] });
  expect([drawn('lyra_warning').length, drawn('lyra_tapestry').length]).toEqual([0, 1]);
  // With 0 digits the check allows a difference below 0.5, as a wing sits beside the body and not
  // at its centre.
  expect(placeOf(drawn('lyra_wing')[0]).x).toBeCloseTo(54, 0);
  hero.visible = false;
  // The area is still reported, so only the hero's visibility can have removed the wings.
  play(0.02, { zones: [zone(39)] });
  expect(drawn('lyra_wing')).toEqual([]);
});

test.each([
  ['lyra', 'lyra_metal'],
  ['vagner', 'vagner_orb'],
])("%s's shot leaves the weapon, arrives on its path, and ends with its missile", (heroId, name) => {
  const { play, drawn } = match(heroId);
  const shot = {
    ...AT,
    id: 9,
    ownerId: 1,
    vfxKey: `hero_aa:${heroId}`,
    angle: 0,
    speed: 1800,
    maxRange: 500,
  };
  const fly = (traveled: number) =>
    play(0.02, { missiles: [{ ...shot, x: AT.x + traveled, traveled } as ClientProjectile] });
  fly(0);
  expect(placeOf(drawn(name)[0])).toEqual(MUZZLE);
  // At the full 500 units the shot is at z -50, so the sideways offset of the muzzle, half a unit,
  // is gone by then.
  fly(500);
  expect(placeOf(drawn(name)[0])).toMatchObject({ x: 55, z: -50 });
  play(0.02);
  expect(drawn(name)).toEqual([]);
});

test("the sword saint's storm lasts as long as its buff, and does not reveal him", () => {
  const { hero, play, drawn } = match('pk_jianxian');
  Object.assign(hero, { buffs: [{ key: 'pk_jianxian_e_spin' }] });
  // The buff stays set throughout, so the storm must outlast 3 s without being started again.
  play(3);
  expect([drawn('SlashArc').length, drawn('BastionPlate').length]).toEqual([3, 0]);
  hero.visible = false;
  play(0.02);
  expect(drawn()).toEqual([]);
});

test("a hero who isn't in the frames any more leaves no danger mark and no storm behind", () => {
  for (const [heroId, seen, name] of [
    ['wukong_jade', { castSkillId: 4, castRemainSec: 0.2 }, 'GroundMark'],
    ['pk_jianxian', { buffs: [{ key: 'pk_jianxian_e_spin' }] }, 'SlashArc'],
  ] as const) {
    const { units, hero, play, drawn } = match(heroId);
    Object.assign(hero, seen);
    play(0.1);
    expect(drawn(name).length).toBeGreaterThan(0);
    // Empties the very array that `play` passes on, as if the hero had dropped out of the frames.
    units.length = 0;
    play(0.04);
    expect(drawn().length).toBe(0);
  }
});

test('the sword from the sky falls on the target that the match selects, not on the position aimed at', () => {
  // The aim is at 500. The nearest unit is a minion and the next a hero out of sight, so the
  // visible hero at 150 must be chosen, which is 51.5 in the scene.
  const foes = [
    { x: AT.x + 480, kind: 'minion' as const },
    { x: AT.x + 150 },
    { x: AT.x + 400, visible: false },
  ];
  const { hero, play, cast, drawn } = match(
    'pk_jianxian',
    foes.map((foe) => ({ radius: 50, ...foe })),
  );
  Object.assign(hero, { castSkillId: 4, castRemainSec: 0.2 });
  play(0.04, { zones: [{ ...zone(CAST_ZONE_SUBTYPE), x: AT.x + 500 }] });
  expect(drawn('GroundRuneDisc').map((seal) => placeOf(seal).x)).toEqual([expect.closeTo(51.5)]);
  cast(3);
  play(0.04);
  expect(placeOf(drawn('ScorchCrater')[0]).x).toBeCloseTo(51.5);
});

test("only a shield given by an ally looks like that ally's", () => {
  const friend = { team: 'blue', heroId: 'libai', x: 5200, shield: 0 } as const;
  // One friend has no shield at the cast and gets one afterwards; the other had his before. Only
  // the first, at 52, may show the caster's plates.
  const { units, play, cast, drawn } = match('agis', [friend, { ...friend, x: 5400, shield: 90 }]);
  cast(1);
  play(0.1);
  units[1]!.shield = 90;
  play(0.5);
  expect(drawn('ProjectileBody').map((mesh) => placeOf(mesh).x)).toEqual([52]);
});

test('plates that circle a shielded hero hide nobody for long, but stay visible', () => {
  const { hero, play, cast, drawn } = match('agis');
  const opacities = () =>
    drawn('ProjectileBody').map(({ material }) => (material as ShaderMaterial).uniforms.uOpacity!.value);
  hero.shield = 100;
  cast(1);
  play(0.2);
  expect(opacities()).toEqual([expect.closeTo(1, 1)]);
  play(0.5);
  // 0.7 s after the cast the plates have faded to a quarter of their opacity, with a tolerance of
  // 0.05.
  expect(opacities()).toEqual([expect.closeTo(0.25, 1)]);
});

test('outside a match a shield follows its bearer as long as it lasts, and the ground fills while a stele falls', () => {
  const place = new Vector3(50, 0, -50);
  let isShielded = true;
  // Both functions are asked again while the effect runs, so moving `place` or changing
  // `isShielded` takes effect without a new call.
  const bearer = { follow: () => place, isShielded: () => isShielded };
  const show = (heroId: string, slot: number) => {
    const { vfx, play, drawn } = match(heroId);
    const aim = { coreX: 5300, coreY: 5000, casterCoreX: 5000, casterCoreY: 5000 };
    vfx.heroes.showHit({ heroId, slot, team: 'blue', ...aim }, 4, bearer);
    return { play, drawn, places: () => drawn('ProjectileBody').map(placeOf) };
  };
  const guard = show('agis', 1);
  place.x = 56;
  guard.play(1.5);
  expect(guard.places()).toEqual([place]);
  isShielded = false;
  guard.play(0.1);
  expect(guard.drawn()).toEqual([]);

  const stele = show('kazar', 3);
  const filled = () =>
    stele.drawn('GroundMark').map(({ material }) => (material as ShaderMaterial).uniforms.uProgress!.value);
  stele.play(0.3);
  // 0.3 s of a fall of about 0.65 s gives 0.46. The stele is then still more than 2 above the
  // ground.
  expect(filled()).toEqual([expect.closeTo(0.46, 1)]);
  expect(stele.places()).toEqual([expect.objectContaining({ x: 53 })]);
  expect(stele.places()[0]!.y).toBeGreaterThan(2);
  stele.play(0.5);
  expect(stele.places().map(({ x, y }) => [x, y])).toEqual([
    [53, 0],
    [53, 0],
  ]);
  expect(filled()).toEqual([1]);
  stele.play(3);
  expect(stele.drawn()).toEqual([]);
});

test('outside a match every skill has its shader ready, too, also after a change of hero', () => {
  // The spy records errors logged while the loop runs, so a complaint that throws nothing still
  // fails the test.
  const complaints = vi.spyOn(console, 'error');
  for (const heroId of HERO_DATA_TABLE.keys()) {
    const shown = match(heroId);
    // Another hero is prepared first, so that the samples for the tested hero are made after a
    // change.
    shown.vfx.prewarmSkills('orik');
    const ready = keptPrograms(shown, heroId, false);
    for (const slot of SKILL_KEYS.keys())
      shown.vfx.heroes.showHit({ heroId, slot, team: 'blue', coreX: 5300, coreY: 5000 }, 4);
    // 50 * 0.15 is 7.5 and rounds up to 8 frames, so the six steps cover 0.96 s.
    for (let step = 0; step < 6; step += 1) {
      shown.play(0.15);
      const late = shown.drawn().filter((mesh) => !ready.has(programOf(mesh)));
      expect(late.map(({ material }) => `${heroId} ${(material as ShaderMaterial).name}`)).toEqual([]);
    }
  }
  expect(complaints).not.toHaveBeenCalled();
  complaints.mockRestore();
});
