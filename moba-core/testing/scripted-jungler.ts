import { RUNE_PAGE_PRESETS } from '#core/catalogs/rune-presets';
import { getBotHeroProfile } from '#core/heroes/profiles/bot-hero-profiles';
import type { JungleCamp } from '#core/jungle/camp/camps';
import { dist } from '#core/kernel/geometry';
import { SKILL_KEYS } from '#core/model/basics';
import type { MapPit } from '#core/model/map-layout';
import type { Unit } from '#core/model/unit';
import { FIRST_SPELL_SLOT } from '#core/model/unit-command';
import { castOrderAt } from '#core/testing/cast-order';
import { jungleScenario, monstersOf } from '#core/testing/jungle-scenario';
import type { Scenario } from '#core/testing/scenario';

/** Radius around a camp's centre in which its monsters are searched. */
const CAMP_RADIUS = 900;
const ORDERS_EVERY_TICKS = 3;
/**
 * Measured between the edges of the bodies. Well below the spell's range, because ordering it from farther
 * away would interrupt attacks.
 */
const SMITE_RANGE = 350;
/** Skills are cast when the next attack is at least this far away. */
const CAST_WHILE_ATTACK_WAITS_SEC = 0.2;
const PLENTY_OF_GOLD = 50_000;

/** The camps of the blue side in the shortest order. */
export const BLUE_CLEAR: readonly string[] = [
  'camp_gromp',
  'camp_blue',
  'camp_wolf',
  'camp_krug',
  'camp_bird',
  'camp_red',
  'camp_golem',
];

export interface CampClear {
  campId: string;
  clearedAt: number;
  level: number;
  /** Percent. */
  healthLeft: number;
}

/**
 * Spawns a jungler at its fountain as at the start of a match: with Smite, the jungle item and suitable
 * runes.
 */
export function spawnJungler(match: Scenario, heroId: string): Unit {
  const jungler = match.hero('blue', {
    ...match.world.map.fountain.blue,
    heroId,
    spells: ['s_smite', 's_flash'],
    runePage: runesForFighters(),
  });
  buy(match, jungler, 'i_jg');
  return jungler;
}

export interface PitFight {
  match: Scenario;
  heroes: Unit[];
  monster: Unit;
}

/**
 * Places blue heroes in front of a pit's monster, each with this many items of its usual build; the first
 * one has Smite.
 */
export function gatherAtPit(
  pitId: MapPit['id'],
  heroIds: readonly string[],
  { atSec, level, items }: { atSec: number; level: number; items: number },
): PitFight {
  const match = jungleScenario({ map: 'real', structures: true, atSec });
  const { world } = match;
  const { center, mouthTarget } = world.map.pits.find(({ id }) => id === pitId)!;
  match.ticks(1);
  const heroes = heroIds.map((heroId, index) => {
    const hero = match.hero('blue', {
      ...world.map.fountain.blue,
      heroId,
      level,
      gold: PLENTY_OF_GOLD,
      spells: [index === 0 ? 's_smite' : 's_ignite', 's_flash'],
      runePage: runesForFighters(),
    });
    const [, ...build] = getBotHeroProfile(heroId).buildOrder;
    for (const itemId of build.slice(0, items)) buy(match, hero, itemId);
    const aside = 80 * index;
    const x = (center.x + mouthTarget.x) / 2 + aside;
    world.setUnitPosition(hero.id, x, (center.y + mouthTarget.y) / 2 - aside);
    return hero;
  });
  match.run(0.2);
  return { match, heroes, monster: monstersOf(match, pitId)[0]! };
}

function runesForFighters() {
  return RUNE_PAGE_PRESETS.find(({ roles }) => roles.includes('Fighter'))!.runePage;
}

function buy(match: Scenario, hero: Unit, itemId: string): void {
  const { ok, code } = match.order(hero, { type: 'Buy', itemId });
  if (!ok) throw new Error(`${hero.name} cannot buy ${itemId}: ${code}`);
}

/**
 * A simple jungler that walks from camp to camp, attacks, uses every skill that is ready, and smites. Ends
 * when the last camp is cleared, the hero is dead or the time is up; returns the camps it cleared.
 */
export function clearCamps(
  match: Scenario,
  hero: Unit,
  campIds: readonly string[] = BLUE_CLEAR,
  maxSeconds = 400,
): CampClear[] {
  const { world } = match;
  const clears: CampClear[] = [];
  const endsAt = world.timeSec + maxSeconds;
  for (const campId of campIds) {
    const camp = world.jungle.camps.get(campId);
    if (!camp) throw new Error(`the map has no camp ${campId}`);
    while (!camp.spawnedOnce || camp.aliveIds.size > 0) {
      if (!hero.alive || world.timeSec >= endsAt) return clears;
      hunt(match, hero, camp);
      match.ticks(ORDERS_EVERY_TICKS);
    }
    const healthLeft = Math.round((100 * hero.hp) / hero.stats.maxHp);
    clears.push({ campId, clearedAt: world.timeSec, level: hero.level, healthLeft });
  }
  return clears;
}

/** Runs the fight until the monster or all heroes are dead; returns the duration in seconds. */
export function fightItOut({ match, heroes, monster }: PitFight, maxSeconds = 180): number {
  const startedAt = match.world.timeSec;
  while (monster.alive && heroes.some((hero) => hero.alive)) {
    if (match.world.timeSec - startedAt >= maxSeconds) break;
    for (const hero of heroes) if (hero.alive) fight(match, hero, monster);
    match.ticks(ORDERS_EVERY_TICKS);
  }
  return match.world.timeSec - startedAt;
}

function hunt(match: Scenario, hero: Unit, camp: JungleCamp): void {
  const prey = choosePrey(match, hero, camp);
  if (prey && dist(hero.x, hero.y, prey.x, prey.y) <= CAMP_RADIUS) fight(match, hero, prey);
  else match.order(hero, { type: 'Move', x: camp.x, y: camp.y });
}

/** Prefers the large monster, because area damage also kills its companions. */
function choosePrey({ world }: Scenario, hero: Unit, { aliveIds }: JungleCamp): Unit | undefined {
  const monsters = [...aliveIds].map((id) => world.getUnit(id)!);
  const fromHero = (monster: Unit) => dist(hero.x, hero.y, monster.x, monster.y);
  return (
    monsters.find((monster) => monster.monsterData?.isLarge) ??
    monsters.sort((a, b) => fromHero(a) - fromHero(b))[0]
  );
}

function fight(match: Scenario, hero: Unit, target: Unit): void {
  if (hero.castState || hero.activeDash) return;
  learnSkills(match, hero);
  const distance = dist(hero.x, hero.y, target.x, target.y) - hero.radius - target.radius;
  const isInReach = distance < hero.stats.range + 60;
  const hasSmite = hero.spells?.[0]?.spellId === 's_smite' && hero.spells[0].charges! > 0;
  if (hasSmite && distance < SMITE_RANGE && target.monsterData?.isLarge) {
    match.order(hero, { type: 'Cast', slot: FIRST_SPELL_SLOT, targetKind: 'unit', targetId: target.id });
  }
  if (isInReach && hero.autoAttack.cooldownRemaining > CAST_WHILE_ATTACK_WAITS_SEC) {
    for (const key of SKILL_KEYS) {
      const { rank, cooldownRemaining } = hero.skills![key];
      if (rank > 0 && cooldownRemaining <= 0 && match.order(hero, castOrderAt(hero, key, target)).ok) return;
    }
  }
  if (hero.autoAttack.targetId !== target.id) match.order(hero, { type: 'AttackUnit', targetId: target.id });
}

function learnSkills(match: Scenario, hero: Unit): void {
  const { skillOrder } = getBotHeroProfile(hero.heroDef!.id);
  while (hero.skillPoints > 0) {
    const skill = skillOrder[hero.level - hero.skillPoints]!;
    if (!match.order(hero, { type: 'LevelUp', slot: SKILL_KEYS.indexOf(skill) }).ok) return;
  }
}
