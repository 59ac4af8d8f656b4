/*
 * Exercises crowd control from its arrival on a unit to its end, by calling the real functions on
 * units built by a fixture and reading back the entries, the mask and the fields they change.
 * Effects go in through one helper, which starts them at second 0 unless a test says otherwise, so
 * an entry's end time usually equals its duration. No clock runs: each test passes the time
 * itself, and effects expire only when the expiry step is called. Where one test applies several
 * effects, their order matters, because earlier entries decide whether later ones are blocked,
 * refreshed or added.
 */
import { describe, expect, test, vi } from 'vitest';
import {
  applyCc,
  applyTenacity,
  cleanseCcs,
  removeCcByKey,
  stepCcExpiry,
  wakeFromSleep,
} from '#core/combat/crowd-control-effects';
import { type CcRequest, type CcType, hasCc } from '#core/model/crowd-control';
import type { ChannelState, DashMotion } from '#core/model/skills';
import type { Unit } from '#core/model/unit';
import type { BufferedCommand } from '#core/model/unit-command';
import { makeUnit } from '#core/testing/fixtures';

/**
 * The request is spread last, so it overrides the defaults, even with an explicit undefined: a
 * duration of undefined replaces the 2 and gives an entry that never expires.
 */
const put = (unit: Unit, type: CcType, request: Partial<CcRequest> = {}, now = 0) =>
  applyCc(unit, { type, duration: 2, sourceId: 99, ...request }, now);

/**
 * Entries are appended as they land, so the result also shows the order in which the survivors
 * were applied.
 */
const typesOf = (unit: Unit) => unit.ccs.map((entry) => entry.type);

describe('whether crowd control lands', () => {
  const epic = () => {
    const unit = makeUnit({ kind: 'monster', team: 'neutral' });
    unit.monsterData = { isEpic: true } as Unit['monsterData'];
    return unit;
  };
  // Returns a builder rather than a unit, so that each table row gets a fresh unit and no effect
  // carries over from another row.
  const heroWith = (flag: 'unstoppable' | 'slowImmunity') => () => {
    const unit = makeUnit();
    unit.stats[flag] = true;
    return unit;
  };
  const unstoppable = heroWith('unstoppable');
  test.each<[string, () => Unit, CcType, boolean]>([
    ['turrets take nothing', () => makeUnit({ kind: 'turret' }), 'stun', false],
    ['wards take no stun', () => makeUnit({ kind: 'ward' }), 'stun', false],
    ['wards can be invulnerable', () => makeUnit({ kind: 'ward' }), 'invulnerable', true],
    ['epic monsters cannot be slowed', epic, 'slow', false],
    ['epic monsters can be seen', epic, 'true_sight', true],
    ['the unstoppable cannot be stunned', unstoppable, 'stun', false],
    ['the unstoppable can be suppressed', unstoppable, 'suppression', true],
    ['the unstoppable can be silenced', unstoppable, 'silence', true],
    ['whoever is immune to slows cannot be slowed', heroWith('slowImmunity'), 'slow', false],
    ['the dead take nothing', () => makeUnit({ set: { alive: false } }), 'stun', false],
  ])('%s', (_rule, build, type, lands) => {
    // The returned entry and the mask are checked separately, since a refused effect must neither
    // return an entry nor leave its type set on the unit.
    const unit = build();
    expect(put(unit, type) !== null).toBe(lands);
    expect(hasCc(unit, type)).toBe(lands);
  });

  // A second stasis passes the immunity check and finds the held entry, but the refresh leaves it
  // alone: the end stays at 2, not 1 + 10 = 11.
  test('stasis keeps everything else out and is not prolonged', () => {
    const unit = makeUnit();
    const stasis = put(unit, 'stasis');
    expect(put(unit, 'stun')).toBeNull();
    expect(put(unit, 'stasis', { duration: 10 }, 1)).toBe(stasis);
    expect(stasis?.expiresAt).toBe(2);
  });

  // The shield reacts only to hostile requests marked as an enemy ability, so the plain stun lands
  // beside it and the silence uses it up. With the item held, the rearm time is 40 * (1 - 0.25) =
  // 30.
  test('a spell shield blocks one control effect of an enemy ability and is then used up', () => {
    const unit = makeUnit();
    unit.inventory[0] = { itemId: 'i_banshee', stacks: 1, cooldownRemaining: 0, purchasedAt: 0 };
    unit.stats.cdr = 0.25;
    put(unit, 'spell_shield', { duration: undefined, sourceId: unit.id });

    expect(put(unit, 'stun')).not.toBeNull();
    expect(put(unit, 'silence', { fromEnemyAbility: true })).toBeNull();
    expect(typesOf(unit)).toEqual(['stun']);
    expect(unit.spellShieldCooldown).toBe(30);
  });
});

describe('how long it lasts', () => {
  // In the third row 0.6 * 0.15 gives 0.09, which is raised to the floor of 0.5. The first row
  // starts at the floor and is returned unchanged.
  test.each([
    [0.5, 0.5, 0.5],
    [2, 0.5, 1],
    [0.6, 0.85, 0.5],
    [2, 0, 2],
  ])('%d s at %d tenacity become %d s', (duration, tenacity, expected) => {
    expect(applyTenacity(duration, tenacity, true)).toBe(expected);
  });

  // Grounded is the control case: 2 * 0.5 ends it at 1, while the other three keep their full 2
  // seconds.
  test('tenacity does not shorten displacement, zones and the cost of own skills', () => {
    const unit = makeUnit();
    unit.stats.tenacity = 0.5;
    const ends = [
      put(unit, 'grounded'),
      put(unit, 'airborne'),
      put(unit, 'root', { isZone: true }),
      put(unit, 'slow', { isSelfSlow: true }),
    ].map((entry) => entry?.expiresAt);
    expect(ends).toEqual([1, 2, 2, 2]);
  });

  // A request without a key matches any stun. The one at 0.5 would end at 1.5, so the later end of
  // 2 stays; the one at 1 moves it to 3. Key "b" matches nothing and adds an entry.
  test('a second stun prolongs the first; stuns with different keys stand side by side', () => {
    const unit = makeUnit();
    const first = put(unit, 'stun', { key: 'a' });
    expect(put(unit, 'stun', { duration: 1 }, 0.5)).toBe(first);
    expect(first?.expiresAt).toBe(2);
    expect(put(unit, 'stun', {}, 1)).toBe(first);
    expect(first?.expiresAt).toBe(3);
    put(unit, 'stun', { key: 'b' });
    expect(unit.ccs).toHaveLength(2);
  });

  // The newer strength wins even when it is weaker. Another source adds a second entry, and the
  // two slows without a key never match anything, not even each other, which makes four.
  test('a slow is renewed only by its own source and key, and takes the new strength', () => {
    const unit = makeUnit();
    const first = put(unit, 'slow', { key: 'frost', magnitude: 0.5 });
    put(unit, 'slow', { key: 'frost', magnitude: 0.2 });
    expect(first?.magnitude).toBe(0.2);
    put(unit, 'slow', { key: 'frost', sourceId: 98 });
    put(unit, 'slow');
    put(unit, 'slow');
    expect(unit.ccs).toHaveLength(4);
  });
});

describe('what it breaks', () => {
  const busy = () => {
    const unit = makeUnit({ set: { vx: 5, moveWaypoints: [{ x: 1, y: 1 }] } });
    unit.autoAttack.phase = 'windup';
    unit.bufferedCmds = [{} as BufferedCommand];
    unit.bufferedCmd = unit.bufferedCmds[0] ?? null;
    return unit;
  };

  test("a stun cancels a unit's order, a root only interrupts it", () => {
    const stunned = busy();
    put(stunned, 'stun');
    expect(stunned).toMatchObject({ vx: 0, moveWaypoints: [], bufferedCmd: null, bufferedCmds: [] });
    expect(stunned.autoAttack.phase).toBe('idle');

    // The root zeroes the velocity but leaves the waypoints, so the unit can walk on afterwards;
    // its attack windup and buffered command survive too.
    const rooted = busy();
    put(rooted, 'root');
    expect(rooted).toMatchObject({ vx: 0, moveWaypoints: [{ x: 1, y: 1 }] });
    expect(rooted.autoAttack.phase).toBe('windup');
    expect(rooted.bufferedCmds).toHaveLength(1);
  });

  // The silence flag matters only to a silence, which is why a root leaves an ability channel
  // running even with the flag set. A teleport breaks on a root by a rule of its own.
  test.each<[CcType, ChannelState['kind'], boolean, boolean]>([
    ['silence', 'ability', false, false],
    ['silence', 'ability', true, true],
    ['silence', 'recall', false, true],
    ['root', 'ability', true, false],
    ['root', 'teleport', false, true],
    ['slow', 'recall', true, false],
  ])('%s on a channel "%s" (open to silence: %s)', (type, kind, interruptibleBySilence, breaks) => {
    const onInterrupt = vi.fn();
    const unit = makeUnit();
    unit.channelState = { kind, startTime: 0, endTime: 9, interruptibleBySilence, onInterrupt };
    put(unit, type);
    expect(unit.channelState === null).toBe(breaks);
    expect(onInterrupt.mock.calls).toEqual(breaks ? [['cc']] : []);
  });

  // The stun is already refused as immunity, because an unstoppable dash counts like the
  // unstoppable stat. The suppression gets past that check and also overrides the dash's own
  // protection.
  test('only a suppression ends an unstoppable dash', () => {
    const onInterrupted = vi.fn();
    const unit = makeUnit({ x: 7, y: 8 });
    unit.activeDash = { unstoppable: true, onInterrupted } as unknown as DashMotion;
    put(unit, 'stun');
    expect(unit.activeDash).not.toBeNull();
    put(unit, 'suppression');
    expect(unit.activeDash).toBeNull();
    expect(unit.pendingSnapOutOfWall).toBe(true);
    expect(onInterrupted).toHaveBeenCalledWith({ x: 7, y: 8 });
  });
});

describe('how it ends', () => {
  // The zone root and the sight entry not marked as a debuff stay; the other sight entry, the slow
  // and the suppression make the count of 3. The two sight entries exist side by side because
  // their source teams differ.
  test('quicksilver frees from a suppression and breaks the channel that holds it', () => {
    const suppressor = makeUnit();
    const unit = makeUnit();
    // A channel removes its own effects when it is interrupted, as in the heroes' kits.
    const onInterrupt = () => void removeCcByKey(unit, 'grip');
    suppressor.channelState = { kind: 'ability', startTime: 0, endTime: 9, onInterrupt };
    put(unit, 'root', { isZone: true });
    put(unit, 'true_sight', { sourceTeam: 'red', isDebuff: true });
    put(unit, 'true_sight', { sourceTeam: 'blue' });
    put(unit, 'slow', { key: 'grip' });
    put(unit, 'suppression', { key: 'grip', channelSourceId: suppressor.id });

    // The channel is broken only after the entries are gone, so its hook finds nothing left under
    // "grip" and the count is unaffected. Without the lookup, the suppressor's id would still be
    // reported but its channel would go on.
    const result = cleanseCcs(unit, 'qss', (id) => (id === suppressor.id ? suppressor : null));
    expect(result).toEqual({ removedCount: 3, interruptedSuppressors: [suppressor.id] });
    expect(typesOf(unit)).toEqual(['root', 'true_sight']);
    expect(unit.ccs[1]?.sourceTeam).toBe('blue');
    expect(suppressor.channelState).toBeNull();
  });

  // The marked sight entry and the marked buff give the count of 2. The suppression carries no
  // such mark and is not open to this mode, so it stays.
  test('a cleanse also removes spell debuffs, whatever their type', () => {
    const unit = makeUnit();
    put(unit, 'true_sight', { isSpellDebuff: true });
    put(unit, 'suppression');
    unit.buffs.push({ cleansableSpellDebuff: true } as Unit['buffs'][number]);
    expect(cleanseCcs(unit, 'cleanse').removedCount).toBe(2);
    expect(typesOf(unit)).toEqual(['suppression']);
  });

  // All three would last until 2, so at 1 only the state of the source can remove any. Being
  // untargetable takes it out of play while it is still alive; fear then runs out at 2, since an
  // end time equal to now counts as over.
  test('taunt and charm end with their source, fear does not', () => {
    const source = makeUnit();
    const unit = makeUnit();
    for (const type of ['taunt', 'charm', 'fear'] as const) put(unit, type, { sourceId: source.id });
    stepCcExpiry(unit, 1, () => source);
    expect(unit.ccs).toHaveLength(3);
    put(source, 'untargetable');
    stepCcExpiry(unit, 1, () => source);
    expect(typesOf(unit)).toEqual(['fear']);
    stepCcExpiry(unit, 2, () => source);
    expect(unit.ccMask).toBe(0);
  });

  // A span of 1 second gives a peak of 180. Halfway, 180 * 4 * 0.5 * 0.5 is 180; at 0.75 it is 180
  // * 4 * 0.75 * 0.25 = 135; at 1 the entry has expired and the height returns to 0.
  test('an airborne unit rises and comes down', () => {
    const unit = makeUnit();
    put(unit, 'airborne', { duration: 1 });
    const heights = [0.5, 0.75, 1].map((now) => {
      stepCcExpiry(unit, now, () => null);
      return unit.z;
    });
    expect(heights).toEqual([180, 135, 0]);
  });

  // Waking removes the entry long before its end at 2 and rebuilds the mask; the result tells
  // whether there was a sleep to end.
  test('a sleeper wakes', () => {
    const unit = makeUnit();
    expect(wakeFromSleep(unit)).toBe(false);
    put(unit, 'sleep');
    expect(wakeFromSleep(unit)).toBe(true);
    expect(unit.ccMask).toBe(0);
  });
});
