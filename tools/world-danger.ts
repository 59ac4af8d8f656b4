/*
 * Every hero fights the open world's mobs, one at a time: once standing still, once leaving marked areas as a person
 * would, and once five levels too weak.
 *
 *   npx tsx tools/world-danger.ts [region ...]
 *
 * Fails if a boss is beaten by standing still or not beaten by dodging, a mob five levels above can be beaten, or an
 * ordinary mob of the first region hurts a new player much.
 */
import { REGION_IDS, type RegionMobSpawn } from '#adventure/world/catalog/region-records';
import { worldRegions } from '#adventure/world/catalog/regions';
import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';
import { percent, print } from './terminal/report-text';
import { type Duel, fightMob, type Manner } from './world-journey/danger';

const HEROES = [...HERO_DATA_TABLE.keys()];
const MOST_HURT_AT_FIRST = 0.2;

interface Trial {
  manner: Manner;
  level: number;
  isRight?(duel: Duel): boolean;
}

let faults = 0;
const wanted = process.argv.slice(2);
for (const regionId of REGION_IDS.filter((id) => wanted.length === 0 || wanted.includes(id))) {
  const { spawns } = worldRegions[regionId];
  const species = spawns.filter(
    ({ nameEn }, index) => spawns.findIndex((mob) => mob.nameEn === nameEn) === index,
  );
  for (const mob of species) for (const trial of trialsOf(mob, regionId === 'taoyuan')) report(mob, trial);
}
print(faults === 0 ? 'As intended' : `${faults} fights went wrong`);
process.exitCode = faults === 0 ? 0 : 1;

function trialsOf({ level, isWorldBoss, isElite }: RegionMobSpawn, isFirstRegion: boolean): Trial[] {
  const tooWeak: Trial = { manner: 'dodges', level: level - 5, isRight: ({ hasWon }) => !hasWon };
  const weaker = level > 5 ? [tooWeak] : [];
  if (isWorldBoss)
    return [
      { manner: 'stands', level, isRight: ({ hasWon }) => !hasWon },
      // Quests lead to the boss one level before its own.
      { manner: 'dodges', level: level - 1, isRight: ({ hasWon }) => hasWon },
      ...weaker,
    ];
  if (isElite)
    return [
      { manner: 'stands', level },
      { manner: 'dodges', level, isRight: ({ hasWon }) => hasWon },
      ...weaker,
    ];
  const isKind = ({ health }: Duel) => health > 1 - MOST_HURT_AT_FIRST;
  return isFirstRegion
    ? [{ manner: 'stands', level: 1, isRight: isKind }]
    : [{ manner: 'stands', level, isRight: ({ hasWon }) => hasWon }, ...weaker];
}

function report({ id, nameEn, level: mobLevel }: RegionMobSpawn, { manner, level, isRight }: Trial): void {
  const duels = HEROES.map((heroId) => fightMob(heroId, { level, mobId: id, manner }));
  const wrong = HEROES.filter((_, index) => isRight?.(duels[index]!) === false);
  faults += wrong.length;
  const wins = duels.filter(({ hasWon }) => hasWon).length;
  const healths = duels.map(({ health }) => health).sort((a, b) => a - b);
  const seconds = duels.map((duel) => Math.round(duel.seconds)).sort((a, b) => a - b);
  print(
    `${nameEn} (${mobLevel}), level ${level} ${manner}: ${wins} of ${duels.length} win in ${seconds[0]}-${seconds.at(-1)} s` +
      ` with ${percent(healths[0]!)}-${percent(healths.at(-1)!)} health${wrong.length > 0 ? `; WRONG: ${wrong.join(', ')}` : ''}`,
  );
}
