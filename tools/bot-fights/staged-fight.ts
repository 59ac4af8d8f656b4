import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';
import { DEFAULT_HERO_ROSTER_IDS } from '#core/heroes/hero-roster';
import { getBotHeroProfile } from '#core/heroes/profiles/bot-hero-profiles';
import { dist } from '#core/kernel/geometry';
import { getFountainRadius } from '#core/map/fountain';
import { type PlayTeam, SKILL_KEYS, type SkillKey } from '#core/model/basics';
import type { DamageEvent, MatchEvent } from '#core/model/match-events';
import type { Unit } from '#core/model/unit';
import { type BotScenario, botScenario } from '#core/testing/bot-scenario';

export interface FightRequest {
  heroId: string;
  /** Number of heroes on each side: the tested hero and those that follow it in the roster. */
  size: number;
  level: number;
  /** Time limit of the fight. */
  seconds: number;
  seed: number;
  tiers: Record<PlayTeam, string>;
}

export interface SkillLog {
  casts: number;
  /** Casts that damaged an enemy hero or helped an ally. */
  hits: number;
  damage: number;
}

/** What one hero did in one fight. */
export interface HeroLog {
  team: PlayTeam;
  skills: Record<SkillKey, SkillLog>;
  attacks: number;
  attackDamage: number;
  spells: string[];
}

export interface FightResult {
  seconds: number;
  /** Heroes that each side killed. */
  kills: Record<PlayTeam, number>;
  /** Logs of the tested hero, one for each side. */
  logs: HeroLog[];
}

const CENTRE = 3000;
const START_GAP = 700;
const SPACING = 160;

export function fight(request: FightRequest): FightResult {
  const match = botScenario({ seed: request.seed });
  const heroes = (['blue', 'red'] as const).flatMap((team) => placeTeam(match, team, request));
  const logs = heroes.filter(({ heroId }) => heroId === request.heroId).map((hero) => new FightWatch(hero));
  const { world } = match;
  const isBeaten = (team: PlayTeam) => heroes.every((hero) => hero.team !== team || isOut(match, hero));
  while (world.timeSec < request.seconds && !isBeaten('blue') && !isBeaten('red')) match.ticks(1);
  for (const watch of logs) watch.read(match.events, world.getUnit);
  const kills = { blue: 0, red: 0 };
  for (const { killerId } of match.eventsOf('Kill')) {
    const killer = heroes.find(({ id }) => id === killerId);
    if (killer) kills[killer.team as PlayTeam]++;
  }
  return { seconds: world.timeSec, kills, logs };
}

/**
 * Heroes who reach a fountain have left the fight, whether they retreat to their own or chase somebody to the
 * enemy's.
 */
function isOut({ world: { map } }: BotScenario, { alive, x, y }: Unit): boolean {
  const radius = getFountainRadius(map);
  return !alive || [map.fountain.blue, map.fountain.red].some((home) => dist(x, y, home.x, home.y) <= radius);
}

/** Places the heroes of a side in a row, equipped for the fight. */
function placeTeam(match: BotScenario, team: PlayTeam, { heroId, size, level, tiers }: FightRequest): Unit[] {
  const first = DEFAULT_HERO_ROSTER_IDS.indexOf(heroId);
  const side = team === 'blue' ? -1 : 1;
  return Array.from({ length: size }, (_, index) => {
    const picked = DEFAULT_HERO_ROSTER_IDS[(first + index) % DEFAULT_HERO_ROSTER_IDS.length]!;
    const { primaryRole, defaultSpells, buildOrder } = getBotHeroProfile(picked);
    const hero = match.bot(team, {
      heroId: picked,
      role: primaryRole,
      tier: tiers[team],
      level,
      spells: defaultSpells,
      x: CENTRE + (side * START_GAP) / 2,
      y: CENTRE + SPACING * (index - (size - 1) / 2),
      gold: GOLD_PER_LEVEL * level,
    });
    equip(match, hero, buildOrder);
    return hero;
  });
}

/** Gold that a hero has typically earned by each level. */
const GOLD_PER_LEVEL = 650;

function equip(match: BotScenario, hero: Unit, itemIds: readonly string[]): void {
  match.world.setCustomShopZone(() => true);
  for (const itemId of itemIds) match.order(hero, { type: 'Buy', itemId });
  match.world.setCustomShopZone(null);
  Object.assign(hero, { gold: 0, hp: hero.stats.maxHp, mp: hero.stats.maxMp });
}

/** A cast without any effect by then has failed. */
const EFFECT_SEC = 5;

class FightWatch implements HeroLog {
  readonly team: PlayTeam;
  readonly skills = Object.fromEntries(
    SKILL_KEYS.map((key) => [key, { casts: 0, hits: 0, damage: 0 }]),
  ) as Record<SkillKey, SkillLog>;
  readonly spells: string[] = [];
  attacks = 0;
  attackDamage = 0;
  /** For each skill, the time of the last cast that has had no effect yet. */
  private readonly pending = new Map<SkillKey, number>();

  constructor(private readonly hero: Unit) {
    this.team = hero.team as PlayTeam;
  }

  read(events: readonly MatchEvent[], getUnit: (id: number) => Unit | undefined): void {
    for (const event of events) {
      if (event.type === 'Cast' && event.casterId === this.hero.id) this.noteCast(event.slot, event.timeSec);
      else if (event.type === 'Damage' && getUnit(event.targetId)?.kind === 'hero') this.noteDamage(event);
    }
  }

  private noteCast(slot: SkillKey | number, timeSec: number): void {
    if (typeof slot === 'number') {
      this.spells.push(this.hero.spells?.[slot - SKILL_KEYS.length]?.spellId ?? 's_item');
      return;
    }
    this.skills[slot].casts++;
    this.pending.set(slot, timeSec);
  }

  private noteDamage({
    sourceId,
    targetId,
    amount,
    shieldAbsorbed,
    causeId = '',
    ...hit
  }: DamageEvent): void {
    const damage = amount + shieldAbsorbed;
    if (sourceId !== this.hero.id) {
      // A shield counts as useful when it is attacked.
      if (targetId === this.hero.id)
        for (const key of SKILL_KEYS) if (!this.harms(key)) this.noteHit(key, hit.timeSec);
      return;
    }
    if (hit.isAutoAttack) {
      this.attacks++;
      this.attackDamage += damage;
      return;
    }
    const key = SKILL_KEYS.find((slot) => causeId.startsWith(this.hero.heroDef!.skills[slot].id));
    if (!key) return;
    this.skills[key].damage += damage;
    this.noteHit(key, hit.timeSec);
  }

  private noteHit(key: SkillKey, timeSec: number): void {
    const castAt = this.pending.get(key);
    if (castAt === undefined || timeSec - castAt > EFFECT_SEC) return;
    this.pending.delete(key);
    this.skills[key].hits++;
  }

  private harms(key: SkillKey): boolean {
    const { behavior } = HERO_DATA_TABLE.get(this.hero.heroId!)!.skills[key];
    return behavior !== 'buff_heal' && behavior !== 'sanctuary';
  }
}
