/*
 * Stages battles with a real client and writes down the calls its view makes to the sound, with
 * their times, so that they can be replayed elsewhere. Each scenario sets up its battle, starts
 * listening, lets time pass and disposes of the client. `listenTo` wraps the audio methods in
 * place and hands back a list that keeps growing while the battle plays.
 */
import { StagedBattle } from '#client/testing/staged-battle';
import { SKILL_KEYS } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import { PingType, WireEventType } from '#shared/wire/wire-enums';

/**
 * The names recorded; they also form the type of `SoundCall.name`.
 */
const HEARD = ['playSfx', 'playBgm', 'enqueueAnnouncement', 'setListenerPosition', 'update'] as const;

export interface SoundCall {
  atSec: number;
  name: (typeof HEARD)[number];
  args: unknown[];
}

const SECONDS = 10;
const LEVEL = 11;
/** Low enough that some heroes die and the announcer speaks. */
const HEALTH_LEFT = 0.6;
const ORDER_EVERY_SEC = 0.3;
const FIELD = { x: 7400, y: 7400 };
const OTHERS = {
  blue: ['pk_jianxian', 'aeria_frost_archer', 'orik', 'kazar'],
  red: ['wukong_jade', 'valeria_hex_sheriff', 'kazim', 'vespera'],
};

/**
 * Five or ten heroes against as many in a real match, each casting all skills at the nearest enemy. Returns
 * all calls that the view makes to its sound.
 */
export async function listenToTeamfight(teamSize: 5 | 10): Promise<SoundCall[]> {
  // The teams face each other 600 units apart. Ranks share a line of 650 whatever the team size:
  // with five they stand 130 apart, with ten 65.
  const placeOf = (side: number, rank: number) => ({
    x: FIELD.x + 300 * side,
    y: FIELD.y + (650 / teamSize) * (rank - teamSize / 2),
    level: LEVEL,
  });
  const battle = new StagedBattle({
    modeId: 'royale',
    hero: placeOf(-1, teamSize - 1),
    enemy: placeOf(1, teamSize - 1),
  });
  const { world } = battle.host;
  for (const team of ['blue', 'red'] as const) {
    for (let rank = 0; rank < teamSize - 1; rank++) {
      // Four names fill up to nine places, so they repeat, and the rank in `playerId` keeps the
      // ids distinct.
      const heroId = OTHERS[team][rank % OTHERS[team].length]!;
      world.spawnHero({
        playerId: `${heroId}${rank}`,
        heroId,
        team,
        ...placeOf(team === 'blue' ? -1 : 1, rank),
      });
    }
  }
  for (const hero of world.heroes) hero.hp *= HEALTH_LEFT;
  await battle.connect();
  battle.client.soundtrack.start();
  // Listening begins after the soundtrack has started, so calls made during `start` itself are not
  // in the list.
  const calls = listenTo(battle);
  // Rounds 0 to 33 are played, which makes 10.2 seconds.
  for (let round = 0; round * ORDER_EVERY_SEC < SECONDS; round++) {
    for (const [index, hero] of world.heroes.entries()) {
      const distanceTo = ({ x, y }: Unit) => Math.hypot(x - hero.x, y - hero.y);
      const [target] = world.heroes
        .filter(({ team, alive }) => alive && team !== hero.team)
        .sort((a, b) => distanceTo(a) - distanceTo(b));
      if (!target) continue;
      // Half of the cycle casts and the other half attacks. Adding the index shifts each hero by
      // one step, so neighbours don't do the same thing at once.
      const slot = (round + index) % (2 * SKILL_KEYS.length);
      const aim = { targetId: target.id, x: target.x, y: target.y };
      if (slot < SKILL_KEYS.length) {
        world.applyUnitCommand(hero, { type: 'LevelUp', slot });
        world.applyUnitCommand(hero, { type: 'Cast', slot, targetKind: 'point', ...aim });
      } else world.applyUnitCommand(hero, { type: 'AttackUnit', targetId: target.id });
    }
    battle.play(ORDER_EVERY_SEC);
  }
  battle.client.dispose();
  return calls;
}

/** An ally warns from the other end of the map. */
export async function listenToDistantPing(): Promise<SoundCall[]> {
  const battle = await new StagedBattle().connect();
  const calls = listenTo(battle);
  const ping = { senderId: 0, pingType: PingType.Danger, flags: 0, x: 14_000, y: 14_000, targetId: 0 };
  battle.play(0.1);
  battle.tell({ type: WireEventType.Ping, ...ping });
  battle.client.dispose();
  return calls;
}

function listenTo({ client, platform }: StagedBattle): SoundCall[] {
  const calls: SoundCall[] = [];
  const startMs = platform.now();
  for (const name of HEARD) {
    const operation = client.audio[name];
    client.audio[name] = (...args: unknown[]) => {
      // Arguments are cloned, as the caller may change an object after the call. Times count from
      // the moment listening began.
      calls.push({ atSec: (platform.now() - startMs) / 1000, name, args: structuredClone(args) });
      // The real method still runs, with the audio as its `this`.
      Reflect.apply(operation, client.audio, args);
    };
  }
  return calls;
}
