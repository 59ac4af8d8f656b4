/*
 * Plays a series of simulated lane duels between two bots and prints how each farmed, then the
 * mean for each side. The options are read first, and the loop runs one match per seed. In
 * playDuel the world is stepped tick by tick while the lane's minions are tracked until they die.
 * The seat function creates each hero and overrides its commander, so that it stays on the lane.
 */
import { parseArgs } from 'node:util';
import { getLaneAnchor } from '#core/bots/command/lane-anchors';
import { DEFAULT_HERO_ROSTER_IDS } from '#core/heroes/hero-roster';
import { getBotHeroProfile } from '#core/heroes/profiles/bot-hero-profiles';
import { type LaneId, type PlayTeam, TICKS_PER_SECOND } from '#core/model/basics';
import type { SeatRole } from '#core/model/systems';
import type { Unit } from '#core/model/unit';
import { MatchWorld } from '#core/world/match-world';
import { BOT_TIERS } from './matches/match-seats';
import { known, orFail, wholeNumber } from './terminal/cli-options';
import { print } from './terminal/report-text';

/*
 * Two bots alone on a lane, with nobody else on the map: shows how well they farm without interference.
 *
 *   npx tsx tools/lane-duel.ts --role mid --duels 6 --minutes 10 --blue hard --red hard
 *
 * Each duel has different heroes. For each of them, a line shows the minions it killed, and those it missed
 * by where it was at the time.
 */

const LANES: Readonly<Record<string, LaneId>> = { top: 'top', mid: 'mid', bot: 'bot' };
/**
 * The greatest distance at which a dying minion still counts as near the hero.
 */
const NEAR = 1100;

const { role, duels, from, minutes, blue, red } = orFail(
  () =>
    parseArgs({
      options: {
        role: { type: 'string', default: 'mid' },
        duels: { type: 'string', default: '6' },
        from: { type: 'string', default: '1' },
        minutes: { type: 'string', default: '10' },
        blue: { type: 'string', default: 'hard' },
        red: { type: 'string', default: 'hard' },
      },
    }).values,
);
/**
 * The role does two jobs: it names the lane here, and it filters the heroes by their primary role
 * below.
 */
const lane = LANES[known('role', role, Object.keys(LANES))]!;
const tiers = { blue: known('tier', blue, BOT_TIERS), red: known('tier', red, BOT_TIERS) };
const lastTick = wholeNumber('minutes', minutes) * 60 * TICKS_PER_SECOND;
const firstSeed = wholeNumber('from', from);

interface Laner {
  hero: Unit;
  deaths: number;
  /** Minions that others killed while the hero was near, away or dead. */
  missed: { near: number; away: number; dead: number };
}

/**
 * The functions below read this list, lane, tiers and lastTick from the module. They are hoisted
 * but these constants are not, so the loop has to come after them.
 */
const roster = DEFAULT_HERO_ROSTER_IDS.filter((id) => getBotHeroProfile(id).primaryRole === role);
const totals = { blue: 0, red: 0 };
const count = wholeNumber('duels', duels);
for (let index = 0; index < count; index++) {
  const laners = playDuel(firstSeed + index);
  for (const team of ['blue', 'red'] as const) totals[team] += laners[team].hero.cs;
}
print(`mean: blue ${(totals.blue / count).toFixed(1)}, red ${(totals.red / count).toFixed(1)}`);

function playDuel(seed: number): Record<PlayTeam, Laner> {
  const world = new MatchWorld({ modeId: 'classic_5v5', seed });
  const laners = { blue: seat(world, 'blue', seed), red: seat(world, 'red', seed) };
  // Holds the lane's minions that were seen alive. Keeping the references means that a death is
  // noticed even if the world no longer lists the unit.
  const minions = new Set<Unit>();
  while (world.tick < lastTick) {
    world.stepTick();
    for (const event of world.drainEvents()) {
      if (event.type !== 'Kill') continue;
      for (const laner of Object.values(laners)) if (event.victimId === laner.hero.id) laner.deaths++;
    }
    for (const unit of world.units) if (unit.minionData?.lane === lane && unit.alive) minions.add(unit);
    // Deleting from a Set during iteration is allowed in JavaScript, and it makes each death count
    // once.
    for (const minion of minions) {
      if (minion.alive) continue;
      minions.delete(minion);
      // A minion is prey for the other side, so a blue one is counted for the red laner.
      noteDeath(minion, laners[minion.team === 'blue' ? 'red' : 'blue']);
    }
  }
  // The near count includes the hero's own kills, because noteDeath does not ask who killed the
  // minion. The printed line therefore subtracts cs: 50 near with 38 cs leaves 12 taken by others.
  for (const { hero, deaths, missed } of Object.values(laners)) {
    const { near, away, dead } = missed;
    const gold = Math.round(hero.totalGoldEarned);
    const name = `${seed} ${hero.team} ${hero.heroId}`.padEnd(30);
    print(
      `${name} cs ${hero.cs}, others took ${near - hero.cs} near, ${away} away, ${dead} dead; ${deaths} deaths, level ${hero.level}, ${gold} gold`,
    );
  }
  return laners;
}

/**
 * Being dead is checked first, so the place of a dead hero does not matter. Offsets of 600 and 900
 * give about 1082, which is near; 800 and 800 give about 1131, which is away. Exactly 1100 is
 * still near.
 */
function noteDeath({ x, y }: Unit, { hero, missed }: Laner): void {
  if (!hero.alive) missed.dead++;
  else if (Math.hypot(hero.x - x, hero.y - y) > NEAR) missed.away++;
  else missed.near++;
}

/** The commander may order nothing except this lane. */
function seat(world: MatchWorld, team: PlayTeam, seed: number): Laner {
  // Each seed takes the next two heroes, blue the even place and red the odd one, wrapping at the
  // end. With four heroes, seed 1 takes places 2 and 3, and seed 2 takes 0 and 1.
  const heroId = roster[(2 * seed + (team === 'blue' ? 0 : 1)) % roster.length]!;
  const { defaultSpells: spells } = getBotHeroProfile(heroId);
  const hero = world.spawnHero({ playerId: team, team, heroId, spells });
  world.ai.attachBot(hero, { role: role as SeatRole, tier: tiers[team] });
  const commander = world.ai.commanders[team];
  // The method is bound because it is called below as a plain function and would otherwise lose
  // its "this".
  const update = commander.update.bind(commander);
  // The commander's own update runs first, and then its orders are replaced; the rest of its plan
  // is kept. The anchor is computed again at each update, since it is taken from the current world
  // and tactical map.
  commander.update = (...input) => {
    update(...input);
    const anchor = getLaneAnchor(world, team, lane, world.ai.tacticalMaps[team]);
    const assignment = { order: 'LANING', lane, anchor, urgency: 0.5 } as const;
    commander.plan = {
      ...commander.plan,
      primaryOrder: 'LANING',
      memberAssignments: new Map([[hero.id, assignment]]),
    };
    // The changed plan is both stored and returned, so a caller sees the same orders either way.
    return commander.plan;
  };
  return { hero, deaths: 0, missed: { near: 0, away: 0, dead: 0 } };
}
