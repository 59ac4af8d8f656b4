/*
 * Stages one fight per hero and seed, and turns the logs into one table row per hero. The options
 * become a staging shared by all fights, to which the loop adds the hero and a seed counted from
 * 1. Each fight returns logs of the tested hero from both sides, so a row mixes blue and red, even
 * when their tiers differ. Only the kills are kept by side, and they run on across all heroes
 * until the last line.
 */
import { parseArgs } from 'node:util';
import { DEFAULT_HERO_ROSTER_IDS } from '#core/heroes/hero-roster';
import { SKILL_KEYS } from '#core/model/basics';
import { type FightRequest, fight, type HeroLog } from './bot-fights/staged-fight';
import { BOT_TIERS } from './matches/match-seats';
import { known, orFail, wholeNumber } from './terminal/cli-options';

/*
 * Lets each hero fight an equal opponent on open ground, alone or in teams of the same heroes, and reports
 * how it used its skills: casts, share of hits, and damage.
 *
 *   npx tsx tools/bot-fights.ts --size 1 --seeds 4 --level 9 --blue hard --red hard --heroes libai,lyra
 */

const { heroes, size, seeds, level, blue, red, seconds } = orFail(
  () =>
    parseArgs({
      options: {
        heroes: { type: 'string', default: DEFAULT_HERO_ROSTER_IDS.join() },
        size: { type: 'string', default: '1' },
        seeds: { type: 'string', default: '4' },
        level: { type: 'string', default: '9' },
        seconds: { type: 'string', default: '30' },
        blue: { type: 'string', default: 'hard' },
        red: { type: 'string', default: 'hard' },
      },
    }).values,
);
const heroIds = heroes.split(',').map((id) => known('hero', id, DEFAULT_HERO_ROSTER_IDS));
const staging = {
  size: wholeNumber('size', size),
  level: wholeNumber('level', level),
  seconds: wholeNumber('seconds', seconds),
  tiers: { blue: known('tier', blue, BOT_TIERS), red: known('tier', red, BOT_TIERS) },
};

/**
 * With a size above 1 these include kills by team mates, who have no log of their own.
 */
const kills = { blue: 0, red: 0 };
console.log(
  'hero'.padEnd(20),
  'sec '.padEnd(4),
  ...SKILL_KEYS.map((key) => `${key} casts hit dmg`.padEnd(17)),
  'attacks dmg',
  'spells',
);
for (const heroId of heroIds) {
  const logs: HeroLog[] = [];
  let length = 0;
  for (let seed = 1; seed <= wholeNumber('seeds', seeds); seed++) {
    const request: FightRequest = { ...staging, heroId, seed };
    const result = fight(request);
    logs.push(...result.logs);
    length += result.seconds;
    kills.blue += result.kills.blue;
    kills.red += result.kills.red;
  }
  // Seconds are averaged over fights, not logs: four fights of 100 s in total show as 25.
  printHero(heroId, logs, length / Number(seeds));
}
console.log(`kills: blue ${kills.blue}, red ${kills.red}`);

/** Averages for one hero and fight. */
function printHero(heroId: string, logs: readonly HeroLog[], length: number): void {
  // The divisor is the number of logs: at size 1, four seeds give eight, so 12 casts show as 1.5.
  const mean = (read: (log: HeroLog) => number) =>
    logs.reduce((sum, log) => sum + read(log), 0) / logs.length;
  // A cell takes 4 + 1 + 4 + 1 + 5 = 15 characters, padded to 17 like its heading.
  const skills = SKILL_KEYS.map((key) => {
    const casts = mean(({ skills }) => skills[key].casts);
    const hits = mean(({ skills }) => skills[key].hits);
    // A skill that was never cast shows a dash, which avoids dividing by zero.
    const share = casts > 0 ? `${Math.round((100 * hits) / casts)}%` : '-';
    return `${casts.toFixed(1).padStart(4)} ${share.padStart(4)} ${mean(({ skills }) => skills[key].damage)
      .toFixed(0)
      .padStart(5)}`.padEnd(17);
  });
  // Each use adds its part of the mean: four uses in eight logs give 0.5.
  const spells = new Map<string, number>();
  for (const log of logs)
    for (const spell of log.spells) spells.set(spell, (spells.get(spell) ?? 0) + 1 / logs.length);
  const attacks = `${mean((log) => log.attacks)
    .toFixed(1)
    .padStart(5)} ${mean((log) => log.attackDamage)
    .toFixed(0)
    .padStart(5)}`;
  // Cuts the two-character prefix, so that "s_item" prints as "item".
  const casts = [...spells].map(([id, count]) => `${id.slice(2)} ${count.toFixed(1)}`).join(', ');
  console.log(heroId.padEnd(20), length.toFixed(0).padStart(3), ...skills, attacks, casts);
}
