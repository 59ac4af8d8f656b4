/*
 * Puts simulated units on a stage with made-up model files and checks what their visual records
 * hold once models have been installed, swapped or released. A test shows units, lets loading
 * settle, and runs frames for some seconds. A unit object stays shared with the stage, so changing
 * its fields between two runs is how a test makes something happen. Loading goes on between
 * frames, so the order of awaits and runs decides which case is tested.
 */
import { BoxGeometry, type Mesh, type MeshStandardMaterial } from 'three';
import { afterEach, describe, expect, it, vi } from 'vitest';
import { StagedUnits, stagedUnit } from '#client/testing/staged-units';
import { swapRecordLod } from '#client/units/models/model-installer';
import { AnimState, WireCcFlags } from '#shared/wire/wire-enums';

/**
 * The value for death is later compared with the time of the action, so it marks the end of that
 * clip.
 */
const RIG = { idle: 2, run: 1, attack1: 1, death: 1 };
/**
 * The undefined heroId overrides whatever the staged unit has by default. The changes come last,
 * so they win.
 */
const soldier = (changes = {}) => stagedUnit({ kind: 'minion', heroId: undefined, ...changes });

// Otherwise a muted console.warn would stay muted in the tests that follow.
afterEach(() => vi.restoreAllMocks());

describe('real models', () => {
  it('replace the sculpted figure, and follow a skin that changed during loading', async () => {
    const hero = stagedUnit();
    const stage = new StagedUnits({ hero_libai: { idle: 1 }, hero_libai_moon: { idle: 1, dance: 1 } });
    await stage.assets.loadManifest();
    const record = stage.show(hero).recordOf(hero);
    expect([record.currentLod, record.isFallback]).toEqual(['fallback', true]);
    // Gives the load a chance to get past its wait for the manifest and ask for hero_libai, so
    // that the new skin comes in the middle of a download.
    await Promise.resolve();
    stage.visuals.setMatchHeroSkins(new Map([[hero.id, 'libai_moon']]));
    stage.run(0.02);
    await stage.settle();
    // Only the moon model has a dance clip. The swap is not started separately while
    // upgradingModel is set; the loop in loadWantedModel notices the other assetId and loads
    // again.
    expect([record.clips.has('dance'), record.activeClipName]).toEqual([true, 'idle']);
  });

  it('have the right skin although the catalog arrived after the unit', async () => {
    const hero = stagedUnit({ skinId: 'libai_moon' });
    // The manifest is not loaded beforehand, so the right asset is known only when loadWantedModel
    // asks for the skin again after waiting for it.
    const stage = await new StagedUnits({ hero_libai: {}, hero_libai_moon: {} }).show(hero).settle();
    expect(stage.recordOf(hero).assetId).toBe('hero_libai_moon');
  });

  it('are asked for again after their download has failed', async () => {
    const hero = stagedUnit();
    const stage = new StagedUnits({ hero_libai: {} });
    const { files } = stage.platform;
    const path = '/assets/hero_libai.glb';
    const offline = Array.from({ length: 3 }, () => new TypeError('Failed to fetch'));
    // The answers are used in order: three failures, then the file itself.
    files.set(path, [...offline, files.get(path)]);
    vi.spyOn(console, 'warn').mockImplementation(() => {});
    await stage.show(hero).settle();
    stage.run(3);
    // The flag must be false again after a failure, because loadWantedModel returns at once while
    // it is set and no later attempt could start.
    expect([stage.recordOf(hero).isFallback, stage.recordOf(hero).upgradingModel]).toEqual([true, false]);
    stage.platform.advanceTime(8000);
    stage.run(0.1);
    await stage.settle();
    expect(stage.recordOf(hero).isFallback).toBe(false);
  });

  it('lie where their heroes were dead before, without falling once more', async () => {
    const hero = stagedUnit({ alive: false });
    const stage = await new StagedUnits({ hero_libai: RIG }).show(hero).settle();
    const { activeClipName, activeAction } = stage.recordOf(hero);
    // The time equals the end of the clip, so the body is already lying instead of starting to
    // fall at zero.
    expect([activeClipName, activeAction?.time]).toEqual(['death', RIG.death]);
  });

  it('are armed and tinted, again for another skin', async () => {
    // There is no model file for this skin, so frost and classic are both tints of hero_libai.
    const hero = stagedUnit({ skinId: 'libai_frost' });
    const stage = await new StagedUnits({ hero_libai: RIG }).show(hero).settle();
    const record = stage.recordOf(hero);
    const weapons = record.weaponAttachment!;
    // A change of tint keeps the attachment. If it were rebuilt, this spy would miss the later
    // updates.
    const update = vi.spyOn(weapons, 'update');
    const frostColor = record.materials[0]!.origColor.getHex();
    // Stasis recolours the materials, and they still have those colours when the skin changes.
    // refreshSkin therefore restores the originals before it applies the tint and takes new
    // snapshots.
    hero.ccFlags = WireCcFlags.STASIS;
    stage.run(0.1);
    stage.visuals.setMatchHeroSkins(new Map([[hero.id, 'libai_classic']]));
    hero.ccFlags = 0;
    stage.run(0.1);
    // The colours of the freeze and stasis effects must not become part of the new skin.
    expect(frostColor).not.toBe(0xffffff);
    expect(record.materials[0]!.origColor.getHex()).toBe(0xffffff);
    stage.visuals.dispose();
    // The two runs of 0.1 s add up to an elapsed time of 0.2 s, in frames of 1/60 s.
    expect(update).toHaveBeenLastCalledWith(1 / 60, expect.closeTo(0.2), 'idle');
    expect(weapons.right!.parent).toBeNull();
  });

  it("have their template's size once, and stand on the ground and fall without clips", async () => {
    const cub = stagedUnit({ kind: 'monster', heroId: undefined, templateIdx: 2 });
    const stage = new StagedUnits({ mob_blue_buff: {} });
    // Lowers the template before it is copied, so that the copy would sink into the ground without
    // a correction.
    (await stage.templateOf('mob_blue_buff')).children[0]!.position.y = -1;
    const { modelRoot, modelHolder } = (await stage.show(cub).settle()).recordOf(cub);
    stage.run(1);
    // The product shows that the scale is applied once; on both objects it would give 0.36.
    expect(modelRoot.scale.z * modelHolder.scale.z).toBeCloseTo(0.6);
    // A lowest point 1 below the origin is 0.6 below the ground at a scale of 0.6, so the holder
    // is raised by 0.6.
    expect(modelHolder.position.y).toBeCloseTo(0.6);
    cub.alive = false;
    stage.run(0.9);
    // Without a death clip the holder itself is tipped over, here almost by a right angle, which
    // is 1.57 rad.
    expect(modelHolder.rotation.x).toBeLessThan(-1.4);
  });

  it('are replaced by a sheep, and return afterwards although they arrived in the meantime', async () => {
    const hero = stagedUnit({ ccFlags: WireCcFlags.POLYMORPH });
    const stage = new StagedUnits({ hero_libai: RIG, polymorph_sheep: RIG });
    await stage.assets.loadManifest();
    const record = (await stage.show(hero).settle()).recordOf(hero);
    await vi.waitFor(() => expect(record.sheep?.model.getObjectByName('body')).toBeDefined());
    // Installing the hero's model makes its root visible even during the polymorph, so it is the
    // holder that has to hide it. Both must be visible for the hero to be seen.
    const shown = () => [record.sheep?.model.visible, record.modelHolder.visible && record.modelRoot.visible];
    expect(shown()).toEqual([true, false]);
    hero.ccFlags = 0;
    stage.run(0.02);
    expect(shown()).toEqual([false, true]);
  });
});

describe('levels of detail', () => {
  it('change with the quality, no oftener than the cooldown, and a loop goes on where it was', async () => {
    const hero = stagedUnit({ animState: AnimState.Run, vx: 345 });
    const stage = await new StagedUnits({ hero_libai: RIG }).show(hero).settle();
    const record = stage.recordOf(hero);
    stage.assets.setQuality('low');
    stage.run(0.4);
    await stage.settle();
    expect([record.currentLod, record.activeClipName]).toEqual(['lod1', 'run']);
    // The run clip of the new model takes over the time of the old one, 0.4, instead of starting
    // at zero.
    expect(record.activeAction?.time).toBeCloseTo(0.4);
    stage.assets.setQuality('high');
    // The cooldown of 2.5 s began when the last swap ended: after 2.4 s nothing may be pending,
    // and after 2.6 s the swap is allowed.
    stage.run(2.4);
    expect(record.lodSwapPending).toBe(false);
    stage.run(0.2);
    await stage.settle();
    expect(record.currentLod).toBe('lod0');
  });

  it('are not asked for again at once when one fails', async () => {
    const hero = stagedUnit();
    const stage = await new StagedUnits({ hero_libai: RIG }).show(hero).settle();
    const record = stage.recordOf(hero);
    const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
    vi.spyOn(stage.assets, 'instantiateModel').mockRejectedValue('broken');
    await swapRecordLod(stage.visuals.stage, record, 'lod1');
    // The error is caught, so the await does not throw. The old model stays, and the cooldown
    // starts after a failure too.
    expect([record.currentLod, record.lodCooldownSec]).toEqual(['lod0', 2.5]);
    expect(warn).toHaveBeenCalledWith(
      '[UnitVisualManager] swapRecordLod(lod1) failed for hero_libai:',
      'broken',
    );
  });
});

describe("minions' models", () => {
  it('are reused by the next waves, up to twelve of a kind, as if new', async () => {
    const stage = new StagedUnits({ minion_melee: RIG });
    // One more than the twelve that are kept, so exactly one model of this wave is not used again.
    const wave = Array.from({ length: 13 }, () => soldier());
    await stage.show(...wave).settle();
    const worn = new Set(wave.map((unit) => stage.recordOf(unit).modelRoot));
    stage.visuals.triggerVictoryAnimation('blue');
    // Showing no units removes the whole wave, and three seconds give the records time to go and
    // their models to be kept.
    stage.show().run(3);
    // The first soldier is dead from the start, which shows that a reused model begins with the
    // clip its new unit needs.
    const next = Array.from({ length: 13 }, (_, index) => soldier({ alive: index > 0 }));
    stage.show(...next);
    const reused = next.map((unit) => stage.recordOf(unit)).filter(({ modelRoot }) => worn.has(modelRoot));
    // The list follows the order of the new wave: one dead soldier and eleven living ones make
    // twelve reused models.
    expect(reused.map(({ activeClipName }) => activeClipName)).toEqual(['death', ...Array(11).fill('idle')]);
    expect(reused[1]!.materials[0]!.material.opacity).toBe(1);
  });

  it('are not kept while they load, and are released if they arrive too late', async () => {
    const minion = soldier();
    const stage = new StagedUnits({ minion_melee: RIG });
    await stage.assets.loadManifest();
    const first = stage.show(minion).recordOf(minion);
    await Promise.resolve();
    stage.show().run(3);
    await vi.waitFor(() => expect(first.upgradingModel).toBe(false));
    // The stage no longer holds the record when the model arrives, so it is not installed and the
    // sculpted figure remains.
    expect(first.isFallback).toBe(true);
    expect(stage.show(minion).recordOf(minion)).not.toBe(first);
  });

  it("carry one weapon of its own size, whatever the skeleton's, also in their next life", async () => {
    const stage = new StagedUnits({ minion_ranged: RIG, weapon_minion_staff: {} });
    // The weapon hangs from this socket and inherits its scale, so it must be enlarged to make up
    // for it.
    (await stage.templateOf('minion_ranged')).getObjectByName('socket_weapon_r')!.scale.setScalar(0.01);
    // The second soldier comes after the first is gone and may get its model. A weapon left on it
    // would appear as a second entry.
    for (const minion of [soldier({ subType: 1 }), soldier({ subType: 1 })]) {
      const { minionWeaponRoots } = (await stage.show(minion).settle()).recordOf(minion);
      await vi.waitFor(() => expect(minionWeaponRoots).not.toEqual([]));
      // In a socket scaled by 0.01, a scale of 92 results in 0.92.
      expect(minionWeaponRoots.map(({ name, scale }) => [name, scale.x])).toEqual([
        ['minion_weapon_weapon_minion_staff', expect.closeTo(92)],
      ]);
      stage.show().run(3);
    }
  });
});

it('prepares the ruin of a damaged turret, with the right height and a glow on the red side', async () => {
  // Just above the limit: at 401 no ruin is prepared, at 400 it is.
  const turret = stagedUnit({ kind: 'turret', team: 'red', heroId: undefined, hp: 401 });
  const stage = new StagedUnits({ tower_celestial_red_ruin: {} });
  // A cube with sides of 1 around the origin makes the expected numbers easy to derive.
  ((await stage.templateOf('tower_celestial_red_ruin')).children[0] as Mesh).geometry = new BoxGeometry();
  const record = stage.show(turret).recordOf(turret);
  expect(record.turretRuinModel).toBeNull();
  turret.hp = 400;
  stage.run(0.02);
  await vi.waitFor(() => expect(record.turretRuinIsReal).toBe(true));
  const { scale, position, visible, children } = record.turretRuinModel!;
  // The cube is stretched to a height of 2.35 and raised by half of that, 1.175, to stand on the
  // ground. It stays hidden while the turret is alive.
  expect([scale.y, position.y, visible]).toEqual([2.35, 1.175, false]);
  // finishRuinSurfaces mixes a quarter of a reddish colour into the emissive one.
  expect(((children[0] as Mesh).material as MeshStandardMaterial).emissive.r).toBeGreaterThan(0);
});
