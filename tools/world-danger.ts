/*
 * Every hero of a fitting level fights each of the open world's mobs, one at a time: elites and bosses once standing
 * still and once leaving marked areas as a person would.
 *
 *   npx tsx tools/world-danger.ts [region ...]
 *
 * Fails if a hero falls although he dodges, or to an ordinary mob.
 */
import { REGION_IDS, type RegionMobSpawn } from '#adventure/world/catalog/region-records';
import { worldRegions } from '#adventure/world/catalog/regions';
import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';
import { percent, print } from './terminal/report-text';
import { type Duel, fightMob, type Manner } from './world-journey/danger';

const HEROES = [...HERO_DATA_TABLE.keys()];

let faults = 0;
const wanted = process.argv.slice(2);
for (const regionId of REGION_IDS.filter((id) => wanted.length === 0 || wanted.includes(id))) {
  const { spawns } = worldRegions[regionId];
  const species = spawns.filter(
    ({ nameEn }, index) => spawns.findIndex((mob) => mob.nameEn === nameEn) === index,
  );
  for (const mob of species) {
    // The first region is where newcomers learn to fight.
    const isMarking = mob.isElite || mob.isWorldBoss;
    const level = regionId === 'taoyuan' && !isMarking ? 1 : mob.level;
    const stood = fightAll(mob, { level, manner: 'stands' });
    const duels = isMarking ? fightAll(mob, { level, manner: 'dodges' }) : stood;
    const fallen = HEROES.filter((_, index) => !duels[index]!.hasWon);
    faults += fallen.length;
    if (fallen.length > 0) print(`  WRONG: ${fallen.join(', ')}`);
  }
}
print(faults === 0 ? 'As intended' : `${faults} fights went wrong`);
process.exitCode = faults === 0 ? 0 : 1;

function fightAll(
  { id, nameEn, level: mobLevel }: RegionMobSpawn,
  { level, manner }: { level: number; manner: Manner },
): Duel[] {
  const duels = HEROES.map((heroId) => fightMob(heroId, { level, mobId: id, manner }));
  const wins = duels.filter(({ hasWon }) => hasWon).length;
  const range = (read: (duel: Duel) => number) => {
    const values = duels.map(read).sort((a, b) => a - b);
    return `${percent(values[0]!)}-${percent(values.at(-1)!)}`;
  };
  const blows =
    manner === 'stands' ? `, a marked blow takes ${range(({ heaviestBlow }) => heaviestBlow)}` : '';
  print(
    `${nameEn} (${mobLevel}), level ${level} ${manner}: ${wins} of ${duels.length} win with ${range(({ health }) => health)} health${blows}`,
  );
  return duels;
}
