/*
 * Checks which animation, status flags, crowd control icons and shield type a unit is shown with.
 * One scenario supplies the heroes, and the cases override only the fields they are about. Several
 * cases give a hero two reasons at once, such as being dead while recalling, to pin down which one
 * wins.
 */
import { expect, it } from 'vitest';
import { applyCc } from '#core/combat/crowd-control-effects';
import { CC_FLAGS } from '#core/model/crowd-control';
import type { Unit } from '#core/model/unit';
import { scenario } from '#core/testing/scenario';
import { unitToWireBuffs } from '#shared/projection/unit-buffs';
import { dominantShieldType, unitAnimState, unitToWireCcFlags } from '#shared/projection/unit-status';
import { BUFF_ICON_CC_BASE } from '#shared/wire/id-tables';
import { AnimState, ShieldType, WireCcFlags } from '#shared/wire/wire-enums';

const match = scenario();
/**
 * Starts from a complete record, so the fields a case does not name keep a hero's values.
 */
const attack = (changes: Partial<Unit['autoAttack']>) => {
  return { ...match.hero('red').autoAttack, ...changes };
};
/**
 * The functions tested with it read only `kind`; the times are filler.
 */
const channel = (kind: string) => ({ kind, startTime: 0, endTime: 9 }) as Unit['channelState'];

// The last number is the playback rate. Walking gives 345 / 345 = 1, while racing gives 5000 /
// 345, about 14.5, and is capped at 2.2. Creeping at exactly 18 still stands, because a unit must
// be faster than MOVING_SPEED to run.
it.each<[string, Partial<Unit>, number, number]>([
  ['dead', { alive: false, channelState: channel('recall') }, AnimState.Death, 1],
  ['recalling', { channelState: channel('recall') }, AnimState.Recall, 1],
  ['teleporting', { channelState: channel('teleport') }, AnimState.Channel, 1],
  ['casting the ultimate', { castState: { slot: 3 } as Unit['castState'] }, AnimState.Cast2, 1],
  [
    'stunned in an attack',
    { ccMask: CC_FLAGS.stun, autoAttack: attack({ phase: 'windup' }) },
    AnimState.Stun,
    1,
  ],
  ['walking', { vx: 345 }, AnimState.Run, 1],
  ['racing', { vy: 5000 }, AnimState.Run, 2.2],
  ['creeping', { vx: 18 }, AnimState.Idle, 1],
  ['rooted', { vx: 345, ccMask: CC_FLAGS.root }, AnimState.Idle, 1],
])('shows a hero that is %s', (_, set, animState, animRate) => {
  expect(unitAnimState(match.hero('blue', { set }), 1)).toEqual({ animState, animRate });
});

it('alternates attacks, and follows through only when standing', () => {
  // With a period of 1, the swing is shown while more than 0.42 of cooldown remains: 0.9 still
  // shows it, 0.4 no longer does.
  const backswing = { phase: 'backswing', cooldownRemaining: 0.9, totalAttackPeriod: 1 } as const;
  // Odd attack numbers show Attack1 and even ones Attack2. Each animState is read inside the map
  // because `unitAnimState` reuses its record; collected records would all show the last result.
  const states = [
    { autoAttack: attack({ phase: 'windup', attackSeq: 1 }) },
    { autoAttack: attack({ phase: 'windup', attackSeq: 2 }) },
    { autoAttack: attack({ ...backswing, attackSeq: 2 }) },
    { autoAttack: attack({ ...backswing, cooldownRemaining: 0.4 }) },
    { autoAttack: attack(backswing), vx: 345 },
  ].map((set) => unitAnimState(match.hero('blue', { set })).animState);
  const { Attack1, Attack2, Idle, Run } = AnimState;
  expect(states).toEqual([Attack1, Attack2, Attack2, Idle, Run]);
});

it('gathers the status word of a unit', () => {
  const { STUN, STEALTH, REVEALED, IN_BUSH, RECALLING, CHANNELING, AI_TAKEOVER } = WireCcFlags;
  const ccMask = CC_FLAGS.stun | CC_FLAGS.stealth | CC_FLAGS.true_sight;
  const hero = match.hero('blue', { set: { ccMask, bushId: 3, channelState: channel('recall') } });
  // Comparing with the exact sum also fails on an extra flag: a recall must not set CHANNELING
  // too.
  expect(unitToWireCcFlags(hero)).toBe(STUN + STEALTH + REVEALED + IN_BUSH + RECALLING);
  const taken = match.hero('blue', { set: { channelState: channel('ability') } });
  expect(unitToWireCcFlags(taken, true)).toBe(CHANNELING + AI_TAKEOVER);
});

it("does not show a hero's own leap as a knockback", () => {
  const [hero, foe] = [match.hero('blue'), match.hero('red')];
  const shownAfter = (sourceId: number) => {
    applyCc(hero, { type: 'knockback', duration: 0.2, sourceId, key: `${sourceId}` }, 0);
    const icons = unitToWireBuffs(hero, 0).filter(({ iconId }) => iconId >= BUFF_ICON_CC_BASE);
    return [unitAnimState(hero).animState, unitToWireCcFlags(hero), icons.length];
  };
  // The own leap goes first. `isLeaping` requires every knockback on the hero to be its own, so a
  // foe's entry still present would turn Dash into Stun.
  expect(shownAfter(hero.id)).toEqual([AnimState.Dash, 0, 0]);
  expect(shownAfter(foe.id)).toEqual([AnimState.Stun, WireCcFlags.KNOCKBACK, 1]);
});

// Rows alternate type and amount. Magic wins its tie at 50 and physical its tie at 30, whereas
// generic has to be larger, as with 31 to 30. The amount of -99 is skipped, not subtracted.
it.each([
  [['magic', 50, 'physical', 50], ShieldType.Magic],
  [['physical', 30, 'generic', 30], ShieldType.Physical],
  [['generic', 31, 'physical', 30, 'magic', -99], ShieldType.Generic],
  [['magic', 0], ShieldType.None],
] as const)('names the kind of the shields %o', (row, kind) => {
  const shields = Array.from({ length: row.length / 2 }, (_, i) => ({
    type: row[i * 2],
    amount: row[i * 2 + 1],
  }));
  expect(dominantShieldType(shields as Parameters<typeof dominantShieldType>[0])).toBe(kind);
});
