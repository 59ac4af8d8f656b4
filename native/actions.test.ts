import { expect, test } from 'vitest';
import { blankUnit } from '#battle/client/entity-view';
import { blankHeroDetail } from '#battle/client/hero-hud-detail';
import { StagedClient } from '#battle/client/testing/staged-client';
import { getItemNumericId } from '#core/catalogs/item-catalog';
import type { Vec2 } from '#core/model/basics';
import { PlayerInputs } from '#native/player-inputs';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import type { SelfHeroHudDetail } from '#shared/view/self-hero-hud-detail';
import type { WireOrder } from '#shared/wire/command-record';
import { SummonTemplate } from '#shared/wire/template-visuals';
import { CastTargetKind, WireCommandType } from '#shared/wire/wire-enums';

const unit = (id: number, fields: Partial<InterpolatedUnit>): InterpolatedUnit => ({
  ...blankUnit(id),
  ...fields,
});

const hero = unit(1, { kind: 'hero', team: 'blue', heroId: 'lyra', x: 5000, y: 5000, facing: 0, radius: 65 });
const minion = unit(2, { kind: 'minion', team: 'red', x: 5400, y: 5000, radius: 40, hp: 300, maxHp: 300 });
const rival = unit(3, { kind: 'hero', team: 'red', x: 5900, y: 5000, radius: 65, hp: 900, maxHp: 900 });
const turret = unit(4, {
  kind: 'turret',
  team: 'red',
  x: 5600,
  y: 5600,
  radius: 90,
  turretInvulnerable: true,
});
const ally = unit(5, { kind: 'hero', team: 'blue', x: 5000, y: 5500, vy: 80, radius: 65 });
const ownTurret = unit(6, { kind: 'turret', team: 'blue', x: 2000, y: 2000, radius: 90 });
/** A crystal at the hero's feet, which cannot be attacked. */
const crystal = unit(7, {
  kind: 'summon',
  team: 'neutral',
  x: 5050,
  y: 5000,
  templateIdx: SummonTemplate.SpiritCrystal,
});
const cub = unit(8, { kind: 'monster', team: 'neutral', x: 12_160, y: 12_000, hp: 450, maxHp: 450 });
const sentinel = unit(9, { ...cub, id: 9, x: 12_320, isLarge: true, hp: 2300, maxHp: 2300 });
const ownMinion = unit(10, { kind: 'minion', team: 'blue', x: 9500, y: 5000, radius: 40 });
const units = [hero, minion, rival, turret, ally, ownTurret, crystal, cub, sentinel, ownMinion];

interface Scene {
  stick?: Vec2;
  isLeaping?: boolean;
  hero?: Partial<InterpolatedUnit>;
  self?: Partial<SelfHeroHudDetail>;
}

/** What leaves after this input. */
function order(kind: string, [x = 0, y = 0, n = 0]: number[], { stick, isLeaping, ...scene }: Scene = {}) {
  const self = {
    ...blankHeroDetail(),
    heroId: 'lyra',
    attackRange: 500,
    skillLevels: [1, 0, 1, 0],
    ...scene.self,
  };
  const { client } = new StagedClient();
  const sent: WireOrder[] = [];
  const own = { ...hero, ...scene.hero };
  Object.assign(client, {
    sampler: { latest: units },
    leaps: { isLeaping: () => isLeaping === true },
    getLastInterpolatedUnit: () => own,
    getSelfHeroHudDetail: () => self,
    sendCommand: (sentOrder: WireOrder) => sent.push(sentOrder),
  });
  const inputs = new PlayerInputs(client, (sentOrder) => sent.push(sentOrder));
  if (stick) inputs.take('stick', stick.x, stick.y, 0);
  sent.length = 0;
  inputs.take(kind, x, y, n);
  return sent[0];
}

const { Move, AttackUnit, AttackMove, Cast, LevelUp, Sell, SwapItem, BuyWard, Ping } = WireCommandType;
const castAt = (slot: number, x: number, y: number) => ({
  type: Cast,
  slot,
  target: { kind: CastTargetKind.Point, x, y },
});
const castOn = (slot: number, targetId: number) => ({
  type: Cast,
  slot,
  target: { kind: CastTargetKind.Unit, targetId },
});

const shoot = (angle: number) => ({ slot: 0, target: { kind: CastTargetKind.Direction, angle } });

const VALERIA = { self: { heroId: 'valeria_hex_sheriff' } };
const LIBAI = { self: { heroId: 'libai' } };
const AT_CAMP = { hero: { x: 12_000, y: 12_000, spells: ['s_smite', 's_flash'] } };
const FARSIGHT_MIRROR = [0, 0, 0, 0, 0, 0, getItemNumericId('t_blue')];

test.each<[string, number[], object | undefined, Scene?]>([
  ['stick', [0.005, 0.005], undefined],
  ['stick', [2, 0], { type: Move, x: 5800, y: 5000, flags: 2 }],
  ['move', [-50, 99_999], { type: Move, x: 0, y: 14870, flags: 0 }],
  // A tap near the minion selects it; a tap on an invulnerable turret selects the ground.
  ['right_click', [5450, 5100], { type: AttackUnit, targetId: 2, flags: 1 }],
  ['right_click', [5200, 5000], { type: Move, x: 5200 }],
  ['right_click', [5600, 5600], { type: Move, x: 5600 }],
  ['attack', [5900, 5000], { type: AttackUnit, targetId: 3, flags: 1 }],
  ['attack', [5900, 5000], { type: AttackUnit, targetId: 2, flags: 2 }, { stick: { x: 1, y: 0 } }],
  ['attack', [9000, 9000], { type: AttackMove, x: 9000 }, { hero: { x: 9000, y: 12_000 } }],
  ['lasthit', [], { type: AttackUnit, targetId: 2 }],
  ['tower', [], undefined],
  ['ward', [5300, 5000], castAt(12, 5300, 5000)],
  ['ward', [5700, 5000], castAt(12, 5260, 5000)],
  ['ward', [8900, 5000], castAt(12, 8900, 5000), { self: { items: FARSIGHT_MIRROR } }],
  ['learn', [0, 0, 4], undefined],
  ['learn', [0, 0, 3], { type: LevelUp, slot: 3 }],
  // Cut to 16 bits for transmission, this would be item 1.
  ['buy', [0, 0, 65_537], undefined],
  ['sell', [0, 0, 6], undefined],
  ['sell', [0, 0, 5], { type: Sell, invSlot: 5 }],
  ['swap', [0, 0, 1 + 8 * 4], { type: SwapItem, slotA: 1, slotB: 4 }],
  ['swap', [0, 0, 3 + 8 * 3], undefined],
  ['buy_ward', [0, 0, 9], { type: BuyWard, wardKind: 3 }],
  ['ping', [10, 20, 0], { type: Ping, pingType: 1, x: 10, y: 20 }],
  // Lyra's Q needs an enemy, her W an ally or herself, her E a position.
  ['cast', [5000, 5000, 0], castOn(0, 2)],
  ['cast', [5000, 5000, 1], undefined],
  ['cast', [5000, 5500, 1], castOn(1, 5), { self: { skillLevels: [0, 1, 0, 0] } }],
  ['cast', [5010, 5000, 1], castOn(1, 1), { self: { skillLevels: [0, 1, 0, 0] } }],
  // A tap is for the weakest, a drag for the one in its direction.
  ['cast', [5000, 5000, 1], castOn(1, 5), { self: { skillLevels: [0, 1, 0, 0] } }],
  [
    'cast',
    [5060, 5250, 1],
    castOn(1, 5),
    { self: { skillLevels: [0, 1, 0, 0], skillRanges: [0, 300, 0, 0] } },
  ],
  // A shot flies in the direction of the thumb. A button that is only tapped means an enemy.
  ['cast', [5000, 6000, 0], shoot(Math.PI / 2), VALERIA],
  ['cast', [5000, 5000, 0], shoot(0), { ...VALERIA, hero: { facing: 2 } }],
  // Whoever leaps past him still hits him.
  ['cast', [5400, 5000, 0], castOn(0, 2), { ...VALERIA, isLeaping: true }],
  // No dash leads to an enemy from whom the hero flees.
  ['cast', [5000, 5000, 0], castAt(0, 5400, 5000), LIBAI],
  ['cast', [5000, 5000, 0], castAt(0, 4350, 5000), { ...LIBAI, stick: { x: -1, y: 0 } }],
  // A.G.I.S. protects an ally, also if the player points at nobody.
  ['cast', [5000, 5000, 3], castOn(3, 5), { self: { heroId: 'agis', skillLevels: [0, 0, 0, 1] } }],
  ['cast', [9000, 5000, 2], castAt(2, 5700, 5000), { self: { skillRanges: [0, 0, 700, 0] } }],
  // Flash; exhaust, which can target only heroes; and a teleport to the turret near the point, or on a tap to the front.
  ['cast', [9000, 5000, 4], castAt(4, 5400, 5000)],
  ['cast', [5000, 5000, 4], castAt(4, 5000, 4600), { stick: { x: 0, y: -1 } }],
  ['cast', [5400, 5000, 5], castOn(5, 3)],
  ['cast', [2300, 2300, 5], castOn(5, 6), { hero: { spells: ['s_flash', 's_tp'] } }],
  ['cast', [5000, 5000, 5], castOn(5, 10), { hero: { spells: ['s_flash', 's_tp'] } }],
  [
    'cast',
    [2300, 2300, 5],
    { slot: 5, target: { kind: CastTargetKind.Self } },
    { hero: { spells: ['s_flash', 's_tp'] }, self: { channelKind: 'teleport' } },
  ],
  // Smite is for the large monster of a camp, unless the player points at a small one.
  ['cast', [12_000, 12_000, 4], castOn(4, 9), AT_CAMP],
  ['cast', [12_320, 12_000, 4], castOn(4, 9), AT_CAMP],
  ['cast', [12_160, 12_000, 4], castOn(4, 8), AT_CAMP],
  // Among minions, only large ones are worth it.
  ['cast', [5400, 5000, 4], undefined, { hero: { spells: ['s_smite', 's_flash'] } }],
  // Whoever flashes to the camp smites there.
  ['cast', [11_450, 12_000, 4], undefined, { hero: { ...AT_CAMP.hero, x: 11_450 }, isLeaping: true }],
  ['cast', [0, 0, 6], undefined],
])('%s at %j is %j', (kind, numbers, expected, scene) => {
  const given = order(kind, numbers, scene);
  if (expected) expect(given).toMatchObject(expected);
  else expect(given).toBeUndefined();
});

test('an item helps allies or strikes enemies, and rests while it cools down', () => {
  const holding = (itemId: string, cooldownSec = 0) => {
    const cooldownsSec = [0, 0, 0, 0, 0, 0, 0, cooldownSec];
    return { self: { items: [0, getItemNumericId(itemId)], cooldownsSec } };
  };
  // The light falls ahead of an ally who runs.
  expect(order('item', [0, 0, 1], holding('i_redemption'))).toMatchObject(castAt(7, 5000, 5600));
  // The minion is nearer, but only heroes can be drained.
  expect(order('item', [0, 0, 1], { ...holding('i_botrk'), hero: { x: 5250 } })).toMatchObject(castOn(7, 3));
  expect(order('item', [0, 0, 1], holding('i_botrk'))).toBeUndefined();
  // The belt dashes towards the rival, who stands beyond its range, unless the hero flees from him.
  const belt = { ...holding('i_protobelt'), hero: { x: 5500 } };
  expect(order('item', [0, 0, 1], belt)).toMatchObject(castAt(7, 5800, 5000));
  expect(order('item', [0, 0, 1], { ...belt, stick: { x: -1, y: 0 } })).toMatchObject(castAt(7, 5200, 5000));
  expect(order('item', [0, 0, 1], holding('c_hp', 0.2))).toEqual({ type: WireCommandType.UseItem, slot: 7 });
  expect(order('item', [0, 0, 1], holding('c_hp', 3))).toBeUndefined();
  expect(order('item', [0, 0, 0], holding('c_hp'))).toBeUndefined();
});
