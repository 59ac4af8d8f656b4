/*
 * Checks that swings and casts appear within the call that gives the order, and disappear again
 * when the order is refused or replaced. Each test stages a connected battle, sends orders through
 * the client and reads the clip that locks the hero's record. The stage plays 0.3 s first, so that
 * the client knows both units before the first order.
 */
import { expect, test, vi } from 'vitest';
import { StagedBattle } from '#client/testing/staged-battle';
import { CastTargetKind, CmdRejectCode, WireCommandType } from '#shared/wire/wire-enums';

async function stage({ heroId = 'lyra', gap = 200 } = {}) {
  const hero = { heroId, level: 3, x: 7400, y: 7400 };
  const battle = await new StagedBattle({ hero, enemy: { x: 7400 + gap, y: 7400 } }).connect();
  const { client } = battle;
  battle.play(0.3);
  return {
    battle,
    client,
    clip: () => client.units.records.get(battle.hero.id)?.actionLockClip,
    attack: () =>
      client.sendCommand({ type: WireCommandType.AttackUnit, targetId: battle.enemy.id, flags: 0 }),
    cast: () =>
      client.sendCommand({
        type: WireCommandType.Cast,
        slot: 0,
        flags: 0,
        target: { kind: CastTargetKind.Unit, targetId: battle.enemy.id },
      }),
  };
}

test.each(['lyra', 'pk_jianxian'])(
  '%s swings with the press, once, and learns when it may again',
  async (heroId) => {
    const { battle, client, clip, attack } = await stage({ heroId });
    const record = client.units.records.get(battle.hero.id)!;
    attack();
    const startedAt = record.lastActionTriggerAt;
    expect(clip()).toMatch(/^attack/);
    battle.play(0.1);
    attack();
    battle.play(0.9);
    expect(record.lastActionTriggerAt).toBe(startedAt);
    // The client's remaining wait minus the match's. With 700 ms left on the client and a
    // cooldownRemaining of 0.65, the lag is 50 ms. A clearly negative lag would mean that the
    // client shows swings too early.
    const lagMs =
      client.touch.hands.blow.readyAtMs -
      battle.platform.now() -
      1000 * battle.hero.autoAttack.cooldownRemaining;
    expect(lagMs).toBeGreaterThan(-35);
    expect(lagMs).toBeLessThan(150);
  },
);

test('nothing is shown of an attack out of range or of a skill not learned', async () => {
  const { clip, attack, cast } = await stage({ gap: 900 });
  attack();
  cast();
  expect(clip()).toBeNull();
});

test.each(['refusal', 'walk'])('a %s takes the swing back, and the next is shown again', async (cause) => {
  const { client, clip, attack } = await stage();
  const seq = attack();
  // No time passes between the two attacks, so the second swing can only appear if taking back the
  // first also clears the wait for the next.
  if (cause === 'walk') client.sendCommand({ type: WireCommandType.Move, x: 7000, y: 7400, flags: 0 });
  else client.commands.takeAck({ seq, code: CmdRejectCode.NoTarget, extra: 0 });
  expect(clip()).toBeNull();
  attack();
  expect(clip()).toMatch(/^attack/);
});

test('a cast replaces a swing, blocks the next, and its event does not start it again', async () => {
  const { battle, client, clip, attack, cast } = await stage();
  client.sendCommand({ type: WireCommandType.LevelUp, slot: 0 });
  battle.play(0.3);
  const casts = vi.spyOn(client.units, 'triggerCastAnimation');
  attack();
  cast();
  // The predicted cast is still live here, so this attack must leave the cast clip alone.
  attack();
  expect(clip()).toMatch(/^cast/);
  battle.play(1);
  expect(client.session.getSelfHeroHudDetail()?.cooldownsSec[0]).toBeGreaterThan(0);
  expect(casts).toHaveBeenCalledTimes(1);
});

test.each([
  ['lyra', 'spawnDryRangedShot'],
  ['pk_jianxian', 'spawnAttackSlash'],
] as const)('%s strikes at nothing with %s, no faster than it attacks', async (heroId, effect) => {
  const { battle, client } = await stage({ heroId, gap: 2000 });
  const shown = vi.spyOn(client.vfx, effect);
  // The refused press doesn't restart the interval: the third comes 2000 ms after the first, more
  // than the 1818 ms that the lowest clamped speed, 0.55, requires.
  const answers = [0, 0.5, 1.5].map((pauseSec) => {
    battle.play(pauseSec);
    return client.prediction.triggerLocalDryBasicAttack(1);
  });
  expect(answers).toEqual([true, false, true]);
  expect(shown).toHaveBeenLastCalledWith(expect.objectContaining({ heroId, angle: 1 }));
});
