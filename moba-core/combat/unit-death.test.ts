/*
 * Checks how a death is credited, paid and reported, what it strips from the victim, and how a
 * revive takes its place. The death cases go through `die`, which marks a unit dead, runs the
 * death handling and returns the emitted events; the lethal cause and the revive functions are
 * called directly. Units and context are rebuilt before each test, but inside one test streaks and
 * the clock carry over from death to death. The clock starts at 100 s, and the expected absolute
 * times build on that.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import { recordDamageCredit, recordHelpCredit } from '#core/combat/combat-credits';
import { resolveLethalCause } from '#core/combat/lethal-cause';
import { bufferCommand } from '#core/combat/order-buffer';
import { enterReviveStasis, tryReviveProtection } from '#core/combat/revive';
import { processUnitDeath } from '#core/combat/unit-death';
import type { BuffEntry } from '#core/model/buffs';
import { hasCc } from '#core/model/crowd-control';
import type { DamageRequest } from '#core/model/damage';
import type { Unit } from '#core/model/unit';
import type { DamageCtx } from '#core/model/world-contexts';
import { eventsOf, makeDamageCtx, passTime } from '#core/testing/damage-context';
import { makeUnit } from '#core/testing/fixtures';

let victim: Unit;
let killer: Unit;
let friend: Unit;
let healer: Unit;
let ctx: DamageCtx;

// Only the victim is red. The others keep the fixture's default team, which has to be the opposing
// one, since credits count for enemy heroes alone.
beforeEach(() => {
  victim = makeUnit({ team: 'red', name: 'victim', set: { level: 6, xp: 3000 } });
  killer = makeUnit({ name: 'killer', set: { level: 6, xp: 3000 } });
  friend = makeUnit({ name: 'friend', set: { level: 6, xp: 3000 } });
  healer = makeUnit({ name: 'healer', set: { level: 6, xp: 3000 } });
  ctx = makeDamageCtx([victim, killer, friend, healer]);
});

/**
 * `processUnitDeath` leaves `alive` untouched, so it is cleared here first. Draining empties the
 * queue, so `kill` belongs to this death; for a unit that is no hero it is undefined despite its
 * type.
 */
function die(source: Unit | null, unit = victim) {
  unit.alive = false;
  processUnitDeath(ctx, unit, source);
  const events = ctx.events.drain();
  return { events, kill: eventsOf(events, 'Kill')[0]! };
}

function buff(key: string, more: Partial<BuffEntry> = {}): BuffEntry {
  return { id: 1, key, sourceId: 1, appliedAt: 0, expireAt: 200, stacks: 1, maxStacks: 1, ...more };
}

describe('who killed a hero', () => {
  it('pays killer and assisters in order, and shares the experience of those near', () => {
    ctx.firstBloodTaken = false;
    ctx.goldMult = 2;
    // Too far from the victim for experience but still an assister: the friend is paid gold and
    // stays at 3000 xp, while killer and healer gain 254 each.
    friend.x = 1700;
    friend.deathStreak = 2;
    recordDamageCredit(victim, friend, 10, ctx.timeSec);
    // The healer never touched the victim and assists only by having helped the killer, so it
    // comes after the friend, who dealt damage.
    recordHelpCredit(killer, healer.id, ctx.timeSec);
    const { events, kill } = die(killer);
    expect(kill).toMatchObject({
      killerId: killer.id,
      assisterIds: [friend.id, healer.id],
      bountyGold: 400,
      isFirstBlood: true,
      isExecuted: false,
      multiKill: 1,
    });
    expect(events.map((event) => event.type)).toEqual([
      'Gold',
      'Gold',
      'Assist',
      'Gold',
      'Assist',
      'LevelUp',
      'LevelUp',
      'Kill',
    ]);
    // The killer gets 400 x 2 = 800. The assisters split 150 into 75 each, doubled to 150. The
    // event's `bountyGold` stays at 400 because it is taken before `goldMult`.
    expect([killer.gold, friend.gold, healer.gold]).toEqual([800, 150, 150]);
    expect([killer.xp, friend.xp, healer.xp].map(Math.round)).toEqual([3254, 3000, 3254]);
    // An assist takes one off a death streak, here 2 to 1, whereas a kill would reset it to 0.
    expect(friend).toMatchObject({ assists: 1, deathStreak: 1 });
    expect(victim).toMatchObject({ deaths: 1, deathStreak: 1, respawnAt: 116 });
    expect(ctx.firstBloodTaken).toBe(true);
  });

  it('credits the owner of a summon, after a minion the hero that hurt the victim last, and who healed another attacker', () => {
    const summon = makeUnit({ kind: 'summon', ownerId: friend.id });
    expect(die(summon).kill.killerId).toBe(friend.id);
    recordDamageCredit(victim, friend, 10, ctx.timeSec);
    recordDamageCredit(victim, killer, 10, ctx.timeSec);
    // The friend hit last and therefore gets the kill. The killer drops to assister and brings in
    // the healer, who helped only him.
    recordDamageCredit(victim, friend, 10, ctx.timeSec);
    recordHelpCredit(killer, healer.id, ctx.timeSec);
    expect(die(makeUnit({ kind: 'minion' })).kill).toMatchObject({
      killerId: friend.id,
      assisterIds: [killer.id, healer.id],
    });
  });

  it('forgets what lies more than 10 s back', () => {
    recordDamageCredit(victim, killer, 10, ctx.timeSec);
    recordDamageCredit(victim, friend, 10, ctx.timeSec);
    // At 110 s both hits are exactly 10 s old and still count; this help is one thirtieth of a
    // second older and does not.
    recordHelpCredit(friend, healer.id, ctx.timeSec - 1 / 30);
    passTime(ctx, 10);
    expect(die(null).kill).toMatchObject({ killerId: friend.id, assisterIds: [killer.id] });
    recordDamageCredit(victim, killer, 10, ctx.timeSec);
    passTime(ctx, 10.1);
    // An execution skips the bounty step, so this streak survives and the death streak stays at 1,
    // although `deaths` rises to 2.
    victim.killStreak = 3;
    ctx.firstBloodTaken = false;
    expect(die(null).kill).toMatchObject({
      killerId: null,
      isExecuted: true,
      bountyGold: 0,
      isFirstBlood: false,
    });
    expect(victim).toMatchObject({ deaths: 2, killStreak: 3, deathStreak: 1 });
  });

  it('counts kills in quick succession, with more time from the fourth on', () => {
    // After the fourth kill the window is 30 s, so 25 s still makes a fifth. 31 s starts over at
    // 1, and with the window back at 10 s, 11 s is too long again.
    const gaps = [0, 9, 9, 9, 25, 31, 11];
    const counts = gaps.map((gap) => {
      passTime(ctx, gap);
      return die(killer).kill.multiKill;
    });
    expect(counts).toEqual([1, 2, 3, 4, 5, 1, 1]);
  });

  it('names the item, spell or skill that killed', () => {
    const turret = makeUnit({ kind: 'turret' });
    // Slots count from 0, so E is 2. `x_e_burst` is not a skill id itself but extends `x_e`; `x_p`
    // matches no listed skill and gets no slot.
    const skills = { Q: { id: 'x_q' }, W: { id: 'x_w' }, E: { id: 'x_e' }, R: { id: 'x_r' } };
    killer.heroDef = { skills } as never;
    const cases: [Partial<DamageRequest>, Unit, object][] = [
      [{ isFountainLaser: true }, turret, { causeKind: 'fountain', causeId: 'fountain_laser' }],
      [{ isAutoAttack: true }, turret, { causeKind: 'turret', causeId: 'turret_shot' }],
      [{ isDoT: true, sourceKey: 's_ignite' }, killer, { causeKind: 'summoner_spell', causeId: 's_ignite' }],
      [
        { isAbility: true, sourceKey: 'x_e_burst' },
        killer,
        { causeKind: 'skill', causeId: 'x_e_burst', skillSlot: 2 },
      ],
      [{ isAbility: true, sourceKey: 'x_p' }, killer, { causeKind: 'skill', causeId: 'x_p' }],
      [{ isAutoAttack: true }, killer, { causeKind: 'auto_attack', causeId: 'auto_attack' }],
      [{ isProc: true }, killer, { causeKind: 'unknown' }],
    ];
    for (const [request, source, cause] of cases) {
      expect(resolveLethalCause(request as DamageRequest, source, killer)).toEqual(cause);
    }
  });
});

describe('what a death leaves', () => {
  it('hands the jungle buffs to a living killer', () => {
    victim.buffs.push(
      buff('buff_blue', { expireAt: ctx.timeSec + 60 }),
      buff('buff_red', { expireAt: ctx.timeSec }),
    );
    // The killer's own 90 s outlast the victim's 60 s, so the end stays at 190. The helper sets no
    // modifiers, so the expected `cdr` can only come from the takeover. The red buff has 0 s left
    // and is not handed over.
    killer.buffs.push(buff('buff_blue', { expireAt: ctx.timeSec + 90 }));
    victim.buffs.push(buff('keep', { persistThroughDeath: true }), buff('gone'));
    die(killer);
    expect(victim.buffs.map((one) => one.key)).toEqual(['keep']);
    expect(killer.buffs).toMatchObject([{ key: 'buff_blue', expireAt: 190, modifiers: { cdr: 0.1 } }]);
  });

  it('stops the victim and tells the world last; other kinds have no killer feed', () => {
    const told: unknown[] = [];
    ctx.onUnitDeath = (unit, by, assisters) => told.push([unit.name, by?.name, assisters.length]);
    const minion = makeUnit({ kind: 'minion', team: 'red', name: 'minion' });
    const pet = makeUnit({ kind: 'summon', ownerId: killer.id });
    minion.moveWaypoints.push({ x: 1, y: 1 });
    minion.channelState = {
      kind: 'ability',
      startTime: 0,
      endTime: 1,
      onInterrupt: (reason) => told.push(reason),
    };
    // The pet's owner is reported as the one responsible, yet gets no kill, because the victim is
    // no hero. The interrupt reason comes before the world's handler.
    expect(die(pet, minion).events).toEqual([]);
    expect(told).toEqual(['dead', ['minion', 'killer', 0]]);
    expect(minion.moveWaypoints).toEqual([]);
    expect(killer.kills).toBe(0);
  });
});

describe('revive', () => {
  const protection = (priority: number, key: string) =>
    buff(key, { reviveProtection: { priority, stasisDuration: 2, healAmount: 400, manaAmount: 50, key } });

  it('uses the buff of the lowest priority before the item', () => {
    victim.inventory[0] = { itemId: 'i_ga', stacks: 1, cooldownRemaining: 0, purchasedAt: 0 };
    // The list order is deliberately the reverse of the priorities, so taking simply the first
    // entry would fail.
    victim.buffs.push(protection(2, 'second'), protection(1, 'first'));
    expect(tryReviveProtection(victim, ctx)).toBe(true);
    expect(victim.buffs.map((one) => one.key)).toEqual(['second', 'pending_revive_restore']);
    expect(victim.gaCooldown).toBe(0);
    expect(victim.ccs).toMatchObject([{ type: 'stasis', key: 'first', expiresAt: 102 }]);
    victim.buffs = [];
    // Any cooldown left blocks the item, and with the buffs gone nothing else can save the hero.
    victim.gaCooldown = 0.1;
    expect(tryReviveProtection(victim, ctx)).toBe(false);
    victim.gaCooldown = 0;
    expect(tryReviveProtection(victim, ctx)).toBe(true);
    expect(victim).toMatchObject({ hp: 1, gaCooldown: 300 });
    expect(victim.buffs).toMatchObject([{ expireAt: 104, data: { reviveHp: 500, reviveMp: 150 } }]);
  });

  it('leaves no effect that would move, burn or kill the hero afterwards', () => {
    bufferCommand(victim, { type: 'Move', x: 5000, y: 5000 }, ctx.timeSec, 99);
    victim.activeDash = { unstoppable: true } as never;
    // One buff deals damage over time, the other is marked as a cleansable debuff; both have to
    // go, leaving only the pending restore.
    victim.buffs.push(buff('burn', { dot: {} as never }), buff('s', { cleansableSpellDebuff: true }));
    enterReviveStasis(victim, 4, 500, 0, 'revive_ga', ctx.timeSec);
    expect(victim.bufferedCmds).toEqual([]);
    expect(victim.bufferedCmd).toBeNull();
    expect(victim).toMatchObject({ activeDash: null, pendingSnapOutOfWall: true });
    expect(victim.buffs.map((one) => one.key)).toEqual(['pending_revive_restore']);
    expect(hasCc(victim, 'stasis')).toBe(true);
  });
});
