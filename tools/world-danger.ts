/*
 * Every hero of a fitting level fights each group of the open world's beasts: elites and bosses once standing still and
 * once leaving marked areas as a person would.
 *
 *   npx tsx tools/world-danger.ts [region ...]
 *
 * Fails if an ordinary group kills a hero, an elite one who dodges, or if dodging hardly matters against a boss.
 */
import { REGION_IDS, type RegionId, type RegionMobSpawn } from '#adventure/world/catalog/region-records';
import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';
import { percent, print } from './terminal/report-text';
import { fightGroup, groupsOf, type Manner } from './world-journey/danger';

const HEROES = [...HERO_DATA_TABLE.keys()];
/** Of all heroes, against a boss. */
const BOSS = { mostStanding: 6, leastDodging: 11 };

let faults = 0;
const wanted = process.argv.slice(2);
for (const regionId of REGION_IDS.filter((id) => wanted.length === 0 || wanted.includes(id))) {
  for (const group of groupsOf(regionId)) {
    const isBoss = group.some(({ isWorldBoss }) => isWorldBoss);
    const isMarking = isBoss || group.some(({ isElite }) => isElite);
    const standing = fightAll(regionId, group, 'stands');
    const dodging = isMarking ? fightAll(regionId, group, 'dodges') : standing;
    const isRight = isBoss
      ? standing <= BOSS.mostStanding && dodging >= BOSS.leastDodging
      : dodging === HEROES.length;
    if (isRight) continue;
    faults++;
    print('  WRONG');
  }
}
print(faults === 0 ? 'As intended' : `${faults} groups went wrong`);
process.exitCode = faults === 0 ? 0 : 1;

/** Returns how many heroes have won. */
function fightAll(regionId: RegionId, group: RegionMobSpawn[], manner: Manner): number {
  const level = Math.max(...group.map((mob) => mob.level));
  const fights = HEROES.map((heroId) => fightGroup(heroId, { regionId, group, level, manner }));
  const wins = fights.filter(({ hasWon }) => hasWon).length;
  const health = fights.map((fight) => fight.health).sort((a, b) => a - b);
  const [worst, median] = [health[0]!, health[Math.floor(health.length / 2)]!];
  print(
    `${group.map(({ nameEn }) => nameEn).join(' + ')}, level ${level} ${manner}: ${wins} of ${HEROES.length} win, health falls to ${percent(median)}, at worst ${percent(worst)}`,
  );
  return wins;
}
