/*
 * Checks which sounds and announcements a client starts for what the match tells it. Each test
 * connects a staged battle, spies on the client's audio, then feeds it wire events or steps the
 * soundtrack by hand, and compares the recorded calls. The spies go in after connecting, so sounds
 * from before that are not counted.
 */
import { expect, test, vi } from 'vitest';
import { StagedBattle } from '#client/testing/staged-battle';
import type { Unit } from '#core/model/unit';
import { laneMinion } from '#core/testing/lane-scenario';
import { DamageFlags, PingType, WireEventType } from '#shared/wire/wire-enums';

const blow = (sourceId: number, targetId: number) =>
  ({
    type: WireEventType.Damage,
    sourceId,
    targetId,
    amount: 1,
    damageType: 0,
    flags: DamageFlags.AUTO_ATTACK,
  }) as const;

test('a ping from another lane is heard wherever the player looks', async () => {
  const battle = await new StagedBattle().connect();
  const playSfx = vi.spyOn(battle.client.audio, 'playSfx');
  const ping = { senderId: 0, pingType: PingType.Danger, flags: 0, x: 14_000, y: 14_000, targetId: 0 };
  battle.tell({ type: WireEventType.Ping, ...ping });
  // The cue comes without a place, although the event has one.
  expect(playSfx.mock.calls).toEqual([['ping_danger', undefined]]);
});

test('a team is warned of heroes at its turrets, and of anybody in its base', async () => {
  const battle = await new StagedBattle({
    enemy: { x: 8000, y: 7400 },
    hero: { x: 7400, y: 7400 },
  }).connect();
  const { world } = battle.host;
  const minion = laneMinion({ world }, 'red', 'melee', { x: 7700, y: 7700 });
  // The minion joined the world after the client connected, so the match runs on before a blow
  // names it.
  battle.play(1);
  const announce = vi.spyOn(battle.client.audio, 'enqueueAnnouncement');
  const warningsOf = (attacker: Unit) =>
    ['tw_top_1_b', 'nexus_blue'].map((name) => {
      // A minute passes before every blow, so that no warning depends on how recently the last one
      // was given.
      battle.platform.advanceTime(60_000);
      battle.play(0.1);
      // Forgets what was announced while time passed; the first call left is the blow's.
      announce.mockClear();
      battle.tell(blow(attacker.id, world.allStructures.find((structure) => structure.name === name)!.id));
      return announce.mock.calls[0]?.[0];
    });
  // One row for each attacker, turret before nexus: the minion's blow at the turret announces
  // nothing.
  expect([battle.enemy, minion].map(warningsOf)).toEqual([
    ['turret_under_attack', 'nexus_under_attack'],
    [undefined, 'nexus_under_attack'],
  ]);
});

test('a player hears only the own hero rise to a level', async () => {
  // The enemy stands just 300 units away, so distance does not explain its silence.
  const battle = await new StagedBattle({
    hero: { x: 7400, y: 7400 },
    enemy: { x: 7700, y: 7400 },
  }).connect();
  const playSfx = vi.spyOn(battle.client.audio, 'playSfx');
  for (const { id: entityId } of [battle.enemy, battle.hero])
    battle.tell({ type: WireEventType.LevelUp, entityId, level: 2 });
  expect(playSfx.mock.calls).toEqual([['level_up']]);
});

test('an enemy that is not visible makes no sound', async () => {
  const battle = await new StagedBattle().connect();
  const playSfx = vi.spyOn(battle.client.audio, 'playSfx');
  const { id, x, y } = battle.enemy;
  // The unseen enemy is first the caster, then the one struck.
  battle.tell({ type: WireEventType.Cast, casterId: id, skillId: 4, slot: 3, x, y, angle: 0 });
  battle.tell(blow(0, id));
  expect(playSfx).not.toHaveBeenCalled();
});

test.each([
  ['classic_5v5', ['welcome', 'thirty_seconds_to_minions', 'minions_spawned']],
  ['training', ['welcome']],
])('in %s, minions are only announced if they come', async (modeId, lines) => {
  const { client } = await new StagedBattle({ modeId }).connect();
  const announce = vi.spyOn(client.audio, 'enqueueAnnouncement');
  for (const sec of [1, 35, 65]) {
    // Sets the match clock by hand, so three steps cover the first 65 seconds.
    vi.spyOn(client.session, 'getMatchTimeSec').mockReturnValue(sec);
    client.soundtrack.step();
  }
  expect(announce.mock.calls.map(([id]) => id)).toEqual(lines);
});
