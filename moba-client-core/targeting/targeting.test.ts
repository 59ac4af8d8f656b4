/*
 * Stages small scenes of units, or the detail of one hero, and compares the id or slot that the
 * targeting functions choose. Units come from unitsOf and hero details from detail and bag, so a
 * row names only what matters to its case. Item numbers and skill orders come from the real
 * catalogs, so a change of content can fail these tests too.
 */
import { describe, expect, it } from 'vitest';
import { pickBestTarget, type TargetSearch } from '#client/targeting/attack-targets';
import { findActiveEquipItems, findBagConsumable, findBagWard } from '#client/targeting/bag-lookups';
import {
  pickAllyInNeed,
  pickBestUnitByFilter,
  pickUnitNearAimPoint,
  type TargetFilter,
} from '#client/targeting/cast-targets';
import { pickAutoLevelUpSlot } from '#client/targeting/level-up-choice';
import { stagedUnit } from '#client/testing/staged-units';
import { getItemNumericId } from '#core/catalogs/item-catalog';
import type { HudBuffEntry } from '#shared/view/hud-buffs';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import type { SelfHeroHudDetail } from '#shared/view/self-hero-hud-detail';
import { SummonTemplate } from '#shared/wire/template-visuals';
import { WireCcFlags } from '#shared/wire/wire-enums';

type Row = Partial<InterpolatedUnit>;

/**
 * At the origin, the x of a unit with y 0 is also its distance. The id 99 stays clear of the ids
 * that unitsOf gives out.
 */
const caster = stagedUnit({ id: 99, x: 0, y: 0 });
/** Creates a unit for each row, with ids from 1. By default they are enemy minions. */
const unitsOf = (rows: Row[]) => [
  caster,
  ...rows.map((row, index) =>
    stagedUnit({ id: index + 1, kind: 'minion', team: 'red', x: 300, y: 0, ...row }),
  ),
];

describe('attack buttons', () => {
  // Each row holds a title, changes to the search, the units and the expected id, which is the
  // position of the unit counted from 1. Undefined means that no target is found.
  it.each<[string, Partial<TargetSearch>, Row[], number | undefined]>([
    ['prefer heroes', {}, [{ hp: 1 }, { kind: 'hero', x: 600 }], 2],
    ['strike what is in reach before a hero who is not', {}, [{ kind: 'hero', x: 700 }, {}], 2],
    ['walk a little farther for a hero', {}, [{ x: 700 }, { kind: 'hero', x: 760 }], 2],
    ['mind health only when it is low', {}, [{ hp: 500 }, { hp: 300, x: 400 }], 2],
    ['else go by distance', {}, [{ hp: 600, x: 400 }, { hp: 800 }], 2],
    ['stay on their target', { preferredId: 2 }, [{ hp: 100 }, {}], 2],
    [
      'leave it for a far weaker one when asked to',
      { preferredId: 1, priority: 'lowest_hp' },
      [{}, { hp: 700 }],
      2,
    ],
    ['follow the lock out of reach', { lockedId: 2 }, [{ kind: 'hero' }, { x: 900 }], 2],
    [
      'last-hit whatever is locked',
      { mode: 'lasthit', lockedId: 1, preferredId: 1, attackDamage: 90 },
      [{ hp: 100 }, { hp: 90, maxHp: 400 }],
      2,
    ],
    [
      'last-hit a minion before a ward that takes several blows',
      { mode: 'lasthit', attackDamage: 90 },
      [{ kind: 'ward', hp: 3 }, { hp: 60 }],
      2,
    ],
    ['last-hit no hero', { mode: 'lasthit' }, [{ kind: 'hero' }], undefined],
    [
      'push the most precious structure',
      { mode: 'tower' },
      [{ kind: 'turret' }, { kind: 'inhibitor' }, { kind: 'nexus', turretInvulnerable: true }],
      2,
    ],
    [
      'aim no skill at structures or wards',
      { mode: 'skill' },
      [{ kind: 'turret' }, { kind: 'ward' }],
      undefined,
    ],
    [
      'ignore what cannot be hit',
      {},
      [
        { visible: false },
        { ccFlags: WireCcFlags.STASIS },
        { kind: 'summon', templateIdx: SummonTemplate.SpiritCrystal },
        { team: 'blue' },
      ],
      undefined,
    ],
  ])('%s', (_, search, rows, id) => {
    // The row's search is spread last, so it can replace the mode. Distances are to be read
    // against these ranges: a hero at 600 still wins over a nearer minion, but one at 700 yields
    // to it.
    expect(
      pickBestTarget(caster, unitsOf(rows), { mode: 'normal', range: 1000, attackRange: 500, ...search })?.id,
    ).toBe(id);
  });
});

describe('casts', () => {
  it.each<[TargetFilter, Row[], number]>([
    [
      'monster',
      [
        { kind: 'monster', hp: 1 },
        { kind: 'monster', isLarge: true },
      ],
      2,
    ],
    [
      'ally',
      [
        { team: 'blue', hp: 1 },
        { team: 'blue', kind: 'hero' },
      ],
      2,
    ],
    ['ally', [{ team: 'blue', kind: 'hero', x: 2000 }], 99],
    ['allyTp', [{ team: 'blue' }, { team: 'blue', kind: 'turret', x: 900 }], 2],
    ['any', [{ team: 'blue', kind: 'hero', hp: 1 }, {}], 2],
  ])('on %s find their unit', (filter, rows, id) => {
    // The caster is in the pool as well. That is why 'ally' falls back to 99 once the other hero
    // stands at 2000, and why 'allyTp', which takes the farthest unit, expects the turret at 900
    // and not the minion at 300.
    expect(pickBestUnitByFilter(caster, unitsOf(rows), { filter, range: 1000 })?.id).toBe(id);
  });

  it('of items that help an ally pass over one who is being revived', () => {
    const ally: Row = { kind: 'hero', team: caster.team };
    const units = unitsOf([
      { ...ally, hp: 1, ccFlags: WireCcFlags.STASIS },
      { ...ally, hp: 300 },
    ]);
    // With 1 health the first ally would have the greater need, but alliesWithin drops him because
    // stasis makes him untargetable.
    expect(pickAllyInNeed(caster, units, 700).id).toBe(2);
  });

  it('select the unit nearest to the aim, and keep it for a while', () => {
    const units = unitsOf([
      { x: 600, y: 40 },
      { x: 600, y: -120 },
    ]);
    const search = { aim: { x: 600, y: 0 }, filter: 'enemy', range: 800 } as const;
    // Unit 1 misses the aim by 40 and unit 2 by 120. With the 220 added for minions they score 260
    // and 340, and the lower score wins.
    expect(pickUnitNearAimPoint(caster, units, search)?.id).toBe(1);
    // Being held takes 95 off unit 2, so its 245 now beats 260.
    expect(pickUnitNearAimPoint(caster, units, { ...search, stickyId: 2 })?.id).toBe(2);
    // An aim of 20 is shorter than LEAST_AIM, so the cone does not count, and both units are too
    // far from the aimed point.
    expect(pickUnitNearAimPoint(caster, units, { ...search, aim: { x: 20, y: 0 } })).toBeNull();
  });

  it('aimed toward an allied hero mean him, and the caster only if nobody else is there', () => {
    const units = unitsOf([
      { team: 'blue', x: 640, y: 10 },
      { team: 'blue', kind: 'hero', x: 650, y: 110 },
      { team: 'blue', kind: 'turret', x: -600 },
    ]);
    const towards = (x: number, range = 700) =>
      pickUnitNearAimPoint(caster, units, { aim: { x, y: 0 }, filter: 'ally', range })?.id;
    // Aimed at 245, the hero is far from the point but within the cone. Aimed at -700, he is
    // behind the caster, and the turret there is no hero, so only the caster is left.
    expect([towards(245), towards(700), towards(-700)]).toEqual([2, 2, 99]);
    // A little out of range, he is walked to, unless another one is in range.
    expect([towards(160, 560), towards(160, 400)]).toEqual([2, 99]);
    // Added only now, because at range 400 above this ally would have been chosen instead of the
    // caster.
    units.push(stagedUnit({ id: 4, team: 'blue', x: 400, y: 200 }));
    // By aim alone unit 2 would win, with about 217 against 312. It stands about 659 away, beyond
    // the range of 560, and the 5000 added for that puts unit 4 first.
    expect(towards(160, 560)).toBe(4);
  });
});

describe('of a hero', () => {
  // The cast hides fields that are not set. Bag tests must pass items and level-up tests
  // skillLevels, since the code indexes both without checking that they exist.
  const detail = (fields: Partial<SelfHeroHudDetail>) =>
    ({
      skillPoints: 1,
      hp: 100,
      maxHp: 100,
      mp: 100,
      maxMp: 100,
      cooldownsSec: [],
      ...fields,
    }) as SelfHeroHudDetail;
  // The position in the list decides the cast slot: the first item is in slot 6. An id without a
  // number becomes 0 and still takes up its place.
  const bag = (...ids: string[]) => ids.map((id) => getItemNumericId(id) ?? 0);

  it.each([
    ['pk_jianxian', 1, [0, 0, 0, 0], 2],
    ['vagner', 3, [1, 0, 1, 0], 1],
    ['vagner', 6, [3, 1, 1, 0], 3],
    ['lyra', 18, [5, 5, 5, 3], null],
  ])('%s at level %i with %j learns %s', (heroId, level, skillLevels, slot) => {
    expect(pickAutoLevelUpSlot(detail({ heroId, level, skillLevels }))).toBe(slot);
  });

  // Slots 6 to 8 hold the two potions and the ward, 9 and 10 the same item twice. When both health
  // and mana are low, health comes first.
  it('the bag offers the potion that is needed, its ward, and the item that is ready', () => {
    const items = bag('c_hp', 'c_mp', 'c_vward', 'i_redemption', 'i_redemption', '', 't_yellow');
    expect(
      [{}, { mp: 10 }, { hp: 10, mp: 10 }].map((lack) => findBagConsumable(detail({ items, ...lack }))?.slot),
    ).toEqual([6, 7, 6]);
    const withElixir = bag('c_hp', 'c_mp', 'c_el_iron');
    expect(
      [{}, { mp: 10 }].map((lack) => findBagConsumable(detail({ items: withElixir, ...lack }))?.slot),
    ).toEqual([8, 7]);
    const buffs = [{ key: 'elixir_wrath' }] as HudBuffEntry[];
    // An elixir at work rules out another one: the full bag falls back to the health potion in 6,
    // and the bag with nothing else offers none.
    expect(
      [withElixir, bag('c_el_iron')].map((held) => findBagConsumable(detail({ items: held, buffs }))?.slot),
    ).toEqual([6, undefined]);
    expect(findBagWard(detail({ items }))?.slot).toBe(8);
    // Cooldowns are indexed by cast slot, not by place in the bag. Slots without an entry count as
    // ready, so 10 comes before 9.
    const cooldownsSec = Object.assign([], { 9: 20 });
    expect(findActiveEquipItems(detail({ items, cooldownsSec }), false).map(({ slot }) => slot)).toEqual([
      10, 9,
    ]);
    const withSupportWards = detail({ items: bag('i_sup1', 'c_vward') });
    // The support item stays in the list only because findBagWard does not pick it; the slot on
    // the ward button is left out here.
    expect(findActiveEquipItems(withSupportWards, false).map(({ slot }) => slot)).toEqual([6]);
  });
});
