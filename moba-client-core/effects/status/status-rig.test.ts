/*
 * Tests the status effects without a renderer, by looking at the scene objects they create.
 * `openRig` gives a rig under an empty parent and a `sync` that fills in the default state and
 * advances a clock. `wearEverything` then makes the rig build its parts, which the tests for
 * hiding, freeing and shader coverage rely on. The tests at the end check single helpers: the
 * haste trail, the ice shard, the eye and the weapon tip.
 */
import { Group, Object3D, Sprite } from 'three';
import { describe, expect, it, vi } from 'vitest';
import { HasteTrail } from '#client/effects/status/haste-trail';
import { createIceShardGeometry } from '#client/effects/status/ice-prison';
import { createStatusKeeper } from '#client/effects/status/status-keeper';
import { StatusVfxRig, type StatusVfxRigOptions } from '#client/effects/status/status-rig';
import { createDefaultStatusVfxState, type StatusVfxState } from '#client/effects/status/status-state';
import { createTrueSightVisionRig } from '#client/effects/status/true-sight-eye';
import { findWeaponTipWorldPosition } from '#client/effects/status/weapon-tip';
import { createIcosphereGeometry } from '#client/effects/toolkit/body-geometries';
import { collectObjectResources } from '#client/render/object-resources';

type Status = Partial<StatusVfxState>;

/**
 * Ribbons and column are off by default. Without these options, `wearEverything` could not make
 * the rig build them.
 */
const FULL = { enableChannelColumn: true, enableShieldOrbitRibbons: true };

function openRig(options?: StatusVfxRigOptions) {
  const parent = new Group();
  const rig = new StatusVfxRig(parent, options);
  let clock = 0;
  // Each call starts from the default state, so a status that is not named is switched off again.
  const sync = (status: Status, dtSec = 0) => {
    clock += dtSec;
    rig.sync({ ...createDefaultStatusVfxState(), ...status }, clock, dtSec);
  };
  return { parent, rig, sync };
}

/** Activates every status once, so that the rig builds all its parts. */
function wearEverything(sync: (status: Status) => void): void {
  // Picks the fields that are `false` by default, so a new flag is covered without a change here.
  // Fields of other kinds have to be listed by hand below.
  const flags = Object.entries(createDefaultStatusVfxState()).filter(([, value]) => value === false);
  // One flag at a time, because stasis or ice would keep other parts from being built.
  for (const [flag] of flags) sync({ [flag]: true });
  for (const overheadCcKind of ['stun', 'fear', 'taunt', 'silence'] as const) sync({ overheadCcKind });
  sync({
    shieldType: 'magic',
    channelMode: 'teleport',
    dragonSouls: ['fire', 'ocean', 'mountain', 'cloud', 'thunder'],
  });
}

/**
 * Looks at direct children only. The names are sorted, so expected lists must be in alphabetical
 * order.
 */
const shownIn = ({ children }: Object3D) =>
  children
    .filter(({ visible }) => visible)
    .map(({ name }) => name)
    .sort();

describe('a status rig', () => {
  const HARMED: Status = { isSlowed: true, isRooted: true, overheadCcKind: 'stun' };

  it.each<[string, Status, string[]]>([
    ['nothing', {}, []],
    ['harms', HARMED, ['vuz_overhead_cc_group', 'vuz_root_snare_group', 'vuz_slow_frost_group']],
    ['ice over harms', { ...HARMED, isFrozen: true, isBurning: true }, ['ice_prison', 'vuz_burn_body_group']],
    [
      'invulnerability over a shield',
      { isInvulnerable: true, shieldType: 'physical' },
      ['vfx_lib_invuln_dome'],
    ],
    [
      'stasis over all but blessings',
      {
        ...HARMED,
        isStasis: true,
        isInvulnerable: true,
        shieldType: 'magic',
        isPoisoned: true,
        hasSpellShield: true,
        dragonSouls: ['fire'],
      },
      ['golden_stasis_aura', 'vfx_lib_spell_shield', 'vuz_orbiting_buff_group'],
    ],
  ])('shows %s, builds no more than that, and hides what it had', (_, status, names) => {
    const { parent, sync } = openRig();
    sync(status);
    // On a fresh rig, each child is a part that this status needed. The second `sync` below then
    // has to hide the rest.
    expect(parent.children).toHaveLength(names.length);
    wearEverything(sync);
    sync(status);
    expect(shownIn(parent)).toEqual(names);
  });

  it('shows the ice with its animation, also after it was hidden', () => {
    const { rig, sync } = openRig();
    const sizeAfter = (dtSec: number) => {
      sync({ isFrozen: true }, dtSec);
      return Number(rig.getIceShell()!.scale.x.toFixed(3));
    };
    // The steps add up to 0, 0.098, 0.14 and 1.14 seconds. With a pop of 0.14 seconds, 0.098 is 70
    // percent of it, where the ice is largest.
    expect([0, 0.098, 0.042, 1].map(sizeAfter)).toEqual([0.58, 1.06, 1, 1]);
    rig.hideAll();
    // `hideAll` forgets that the unit was frozen, so the same status starts the growth again.
    expect(sizeAfter(0)).toBe(0.58);
  });

  it('grows new vines for each root', () => {
    const { parent, sync } = openRig();
    const heights = [true, true, false, true].map((isRooted) => {
      sync({ isRooted }, 1);
      return parent.children[0]!.children[1]!.scale.y;
    });
    // The third value is still 1 because hidden vines are not updated. Only the next root starts
    // at 0.16 again.
    expect(heights).toEqual([0.16, 1, 1, 0.16]);
  });

  it('frees all that it made, and nothing that it borrowed', () => {
    const sharedDomeGeo = createIcosphereGeometry();
    const { parent, rig, sync } = openRig({ ...FULL, sharedDomeGeo });
    wearEverything(sync);
    // Has to happen before `dispose`, which empties the parent.
    const { geometries, materials, textures } = collectObjectResources(parent);
    const left = new Set([...geometries, ...materials, ...textures]);
    // The real `dispose` is replaced by one that only crosses the resource off, so what is left in
    // the set was never freed.
    for (const one of left) vi.spyOn(one, 'dispose').mockImplementation(() => void left.delete(one));
    rig.dispose();
    expect(parent.children).toEqual([]);
    // All sprites in three.js share one geometry, which a new sprite gives access to. It must
    // survive, as must the borrowed sphere and the textures.
    expect(left).toEqual(new Set([sharedDomeGeo, new Sprite().geometry, ...textures]));
    vi.restoreAllMocks();
  });

  it('needs no shader that is not kept ready', () => {
    // Materials are compared by name, or by type if they have none.
    const kindsIn = (root: Object3D) =>
      [...collectObjectResources(root).materials].map(({ name, type }) => name || type);
    const { parent, sync } = openRig(FULL);
    wearEverything(sync);
    expect(kindsIn(createStatusKeeper(FULL).group)).toEqual(expect.arrayContaining(kindsIn(parent)));
  });
});

it('leaves a trail of haste along the path, but not across a blink', () => {
  const trail = new HasteTrail();
  const tailAfter = (z: number) => {
    trail.follow({ x: 0, y: 0, z }, 0, 0);
    return Number(trail.group.geometry.getAttribute('position').getZ(31).toFixed(2));
  };
  // Until the path is long enough, the tail is a straight 2.33 behind the unit. At 0.2 and 0.5 it
  // lies at the path's start, seen from the unit. The step from 0.5 to 6 counts as a blink and
  // starts a new path, so at 6.3 the tail is only 0.3 behind.
  expect([0, 0.1, 0.2, 0.5, 6, 6.3].map(tailAfter)).toEqual([-2.33, -2.33, -0.2, -0.5, -2.33, -0.3]);
});

it('turns every facet of an ice shard outward', () => {
  const { position, normal } = createIceShardGeometry().attributes;
  expect(position!.count).toBe(54);
  // Every third vertex is the first corner of a facet, which makes 18 facets. A positive product
  // means that the normal points away from the vertical axis.
  for (let k = 0; k < 54; k += 3) {
    expect(position!.getX(k) * normal!.getX(k) + position!.getZ(k) * normal!.getZ(k)).toBeGreaterThan(0);
  }
});

it('animates the eye in steps of at most a tenth of a second', () => {
  const rig = createTrueSightVisionRig();
  const eye = rig.group.children[0]!;
  rig.update(5);
  const size = eye.scale.x;
  rig.reset();
  // A negative step must count as none, so the eye keeps its starting size.
  rig.update(-1);
  expect(eye.scale.x).toBeCloseTo(0.216);
  rig.update(0.1);
  // The first update of 5 seconds must have had the same effect as one of 0.1.
  expect(eye.scale.x).toBe(size);
});

it('finds the first weapon tip that has a position', () => {
  const model = new Group();
  expect(findWeaponTipWorldPosition(model)).toBeNull();
  const [hand, tip] = ['Weapon_R', 'VFX_WeaponTip'].map((name) => Object.assign(new Object3D(), { name }));
  // `add` returns the model, so it is the model that moves, and both nodes with it.
  model.add(hand!, tip!).position.x = 3;
  expect(findWeaponTipWorldPosition(model)?.toArray()).toEqual([3, 0, 0]);
  // An invalid position must lead to the next candidate, the hand, from which the tip is estimated
  // with a fixed offset.
  tip!.position.y = Number.NaN;
  expect(findWeaponTipWorldPosition(model)?.toArray()).toEqual([3, -0.025, 1.005]);
});
