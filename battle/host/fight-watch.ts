/*
 * Turns the events and facts of each tick into entries with Chinese text for the commentary.
 * `watch` first takes the raw events, which open or extend the one fight that is followed, then
 * the facts, whose kills are counted for that fight; once a second it also judges the fight,
 * escapes and sieges. That order matters, because a victim joins the fight through the hit that
 * killed him, and only then can his death count for it. Entries are appended to the caller's list,
 * while the timers that limit repetition stay in the class until `reset`.
 */
import type { LookaheadEvent } from '#battle/host/lookahead-beat';
import { SUMMONER_SPELLS } from '#core/catalogs/spell-catalog';
import { dist } from '#core/kernel/geometry';
import { disambiguateHeroName, LaneRoleLabelsZh, TEAM_LABELS_ZH } from '#core/match-facts/hero-names';
import type { KillFact, MatchFact } from '#core/match-facts/match-fact-extractor';
import { narrateObjectiveKill, TURRET_NAMES_ZH } from '#core/match-facts/objective-narration';
import { enemyTeam, type PlayTeam, TICKS_PER_SECOND, type Vec2 } from '#core/model/basics';
import type { CastEvent, MatchEvent } from '#core/model/match-events';
import type { Unit } from '#core/model/unit';
import { ULTIMATE_SLOT } from '#core/model/unit-command';
import type { World } from '#core/model/world-api';

const FIGHT_RADIUS = 1700;
const FIGHT_OVER_SEC = 4;
const SKIRMISH_PAUSE_SEC = 12;
/** Number of heroes per team from which a fight counts as a teamfight. */
const TEAMFIGHT_HEROES = 3;
const PEAK_DAMAGE_SHARE = 1.2;
const TURN_LEAD = 2;
const ENGAGE_PAUSE_SEC = 25;
const SIEGE_RADIUS = 2400;
const SIEGE_HEROES = 3;
const SIEGE_PAUSE_SEC = 30;
const ESCAPE = { hpShare: 0.2, afterSec: 5, pursuerRadius: 1400 };

const OBJECTIVE_NAMES: ReadonlyMap<string, string> = new Map([
  ['dragon', '元素灵龙'],
  ['elder_dragon', '远古巨龙'],
  ['pioneer', '裂隙先锋'],
  ['baron', '九渊大龙'],
]);

/**
 * The one fight being followed. `place` stays where the first target was hit, and heroes are added
 * but not removed, so the sides count everyone who took part, including the fallen.
 */
interface Fight {
  place: Vec2;
  startSec: number;
  lastHitSec: number;
  heroes: Set<number>;
  damage: Record<PlayTeam, number>;
  kills: Record<PlayTeam, number>;
  /**
   * Stays true once set, even if heroes fall or leave.
   */
  isTeamfight: boolean;
  peaked: boolean;
  /**
   * The last team with a clear lead. It is kept while nobody leads, so that a turn can still be
   * recognised later.
   */
  leader: PlayTeam | undefined;
}

/** Finds events for the commentary: kills, objectives, and the start, turning point and end of fights. */
export class FightWatch {
  private fight: Fight | undefined;
  private lastSkirmishSec = -99;
  private readonly seenLevel6 = new Set<number>();
  private readonly lastEngageSec = new Map<string, number>();
  private readonly lastSiegeSec = new Map<PlayTeam, number>();
  /**
   * Match second of each hero's latest Flash, until `followEscapes` has judged it.
   */
  private readonly flashes = new Map<number, number>();

  reset(): void {
    this.fight = undefined;
    this.lastSkirmishSec = -99;
    this.seenLevel6.clear();
    this.lastEngageSec.clear();
    this.lastSiegeSec.clear();
    this.flashes.clear();
  }

  /** Adds the tick's events in the order in which they happened. */
  watch(
    world: World,
    events: readonly MatchEvent[],
    facts: readonly MatchFact[],
    into: LookaheadEvent[],
  ): void {
    for (const event of events) this.take(world, event, into);
    // Each kill gets all kills of the tick, because an ace depends on who else falls in it.
    const kills = facts.filter((fact) => fact.kind === 'kill');
    for (const fact of facts)
      into.push(fact.kind === 'kill' ? this.tellKill(world, fact, kills) : tellObjective(fact));
    // The rest runs on one tick per second, so a fight that went quiet may be ended up to a second
    // after its 4 s are over.
    if (world.tick % TICKS_PER_SECOND !== 0) return;
    this.followFight(world, into);
    this.followEscapes(world, into);
    this.followSieges(world, into);
  }

  private take(world: World, event: MatchEvent, into: LookaheadEvent[]): void {
    switch (event.type) {
      case 'Damage':
        this.takeHit(world, world.getUnit(event.sourceId), world.getUnit(event.targetId), event.amount, into);
        return;
      case 'LevelUp': {
        const hero = world.getUnit(event.unitId);
        // Levels above 6 count too, for a hero who skips past it; the set keeps later level-ups
        // silent.
        if (!hero || event.level < 6 || this.seenLevel6.has(hero.id)) return;
        this.seenLevel6.add(hero.id);
        into.push({
          ...tellOf(world, hero),
          kind: 'level_6',
          detail: `${nameOf(world, hero)}升至六级，终极技在手`,
        });
        return;
      }
      case 'TowerDestroy':
      case 'InhibitorDestroy': {
        const tower = world.getUnit(event.type === 'TowerDestroy' ? event.turretId : event.inhibitorId);
        if (!tower) return;
        const team = enemyTeam(tower.team as PlayTeam);
        const detail = `${TEAM_LABELS_ZH[team]}推倒${nameOfStructure(tower)}`;
        into.push({ kind: 'tower_destroy', timeSec: world.timeSec, x: tower.x, y: tower.y, team, detail });
        return;
      }
      case 'Cast':
        this.takeCast(world, event, into);
    }
  }

  private takeHit(
    world: World,
    source: Unit | undefined,
    target: Unit | undefined,
    amount: number,
    into: LookaheadEvent[],
  ): void {
    // Hits from sources that are not heroes are dropped, so a turret or minion neither opens nor
    // prolongs a fight.
    if (source?.kind !== 'hero' || !target) return;
    // Has to come before the check for a hero as target, which drops hits on monsters.
    if (target.monsterData?.isEpic) this.noteEngage(world, source, target, into);
    if (target.kind !== 'hero' || target.team === source.team) return;
    const { timeSec } = world;
    const fight = this.fight;
    if (!fight || dist(fight.place.x, fight.place.y, target.x, target.y) > FIGHT_RADIUS) {
      // Only one fight is followed: a hit more than 1700 away is ignored while the current fight
      // had a hit within the last 4 s, and opens a new fight after that.
      if (fight && timeSec - fight.lastHitSec < FIGHT_OVER_SEC) return;
      this.fight = newFight(target, timeSec);
    }
    const current = this.fight!;
    current.lastHitSec = timeSec;
    current.heroes.add(source.id).add(target.id);
    current.damage[source.team as PlayTeam] += amount;
  }

  private noteEngage(world: World, hero: Unit, monster: Unit, into: LookaheadEvent[]): void {
    const type = monster.monsterData?.monsterType ?? '';
    const key = `${type}_${hero.team}`;
    // The pause runs from the last announcement for this monster type and team, not from the last
    // hit, so a long attack is told again after 25 s.
    if (world.timeSec - (this.lastEngageSec.get(key) ?? -99) < ENGAGE_PAUSE_SEC) return;
    this.lastEngageSec.set(key, world.timeSec);
    const name = OBJECTIVE_NAMES.get(type) ?? '元素灵龙';
    const detail = `${TEAM_LABELS_ZH[hero.team as PlayTeam]}开始围攻${name}`;
    // The monster's position replaces the hero's, so it must come after the spread.
    into.push({ ...tellOf(world, hero), kind: 'epic_engage', x: monster.x, y: monster.y, detail });
  }

  private takeCast(world: World, { casterId, slot, skillId }: CastEvent, into: LookaheadEvent[]): void {
    const hero = world.getUnit(casterId);
    if (hero?.kind !== 'hero') return;
    if (skillId === 's_flash') this.flashes.set(hero.id, world.timeSec);
    const isUltimate = slot === ULTIMATE_SLOT || slot === 'R';
    // Ultimates are told only for heroes who have already dealt or taken a hit in a fight that
    // counts as a teamfight.
    if (!isUltimate || !this.fight?.isTeamfight || !this.fight.heroes.has(hero.id)) return;
    const detail = `${nameOf(world, hero)}在团战中放出终极技`;
    into.push({
      ...tellOf(world, hero),
      kind: 'key_cast',
      skillSlot: ULTIMATE_SLOT,
      heroIds: [...this.fight.heroes],
      detail,
    });
  }

  private tellKill(world: World, fact: KillFact, ofTick: readonly KillFact[]): LookaheadEvent {
    const { fight } = this;
    // Deaths elsewhere do not count for this fight.
    if (fight?.heroes.has(fact.targetId) && fact.team) fight.kills[fact.team]++;
    const victim = world.getUnit(fact.targetId);
    const mates = world.heroes.filter((hero) => hero.team === victim?.team && hero !== victim);
    // Of several heroes who fall at once, the last one completes the ace.
    const stillToFall = new Set(ofTick.slice(ofTick.indexOf(fact) + 1).map(({ targetId }) => targetId));
    // If the last two heroes of a team fall in one tick, the first kill finds the second victim in
    // `stillToFall` and is no ace; the second finds nobody left and is one. A hero without mates
    // never gives an ace, which rules it out in a duel mode.
    const isAce =
      fact.scored && mates.length > 0 && !mates.some(({ id, alive }) => alive || stillToFall.has(id));
    const feats = (fact.multiKill >= 2 ? `，${fact.multiKill}连杀` : '') + (isAce ? '，打出团灭' : '');
    const deed = fact.actorName ? `${fact.actorName}击杀${fact.targetName}` : `${fact.targetName}阵亡`;
    return {
      kind: 'kill',
      timeSec: fact.timeSec,
      ...fact.position,
      detail: `${deed}${fact.isFirstBlood ? '，拿下一血' : feats}！`,
      team: fact.team,
      eventId: fact.eventId,
      occurredTick: fact.occurredTick,
      actorId: fact.actorId,
      actorName: fact.actorName,
      actorHeroId: fact.actorHeroId,
      targetId: fact.targetId,
      targetName: fact.targetName,
      isFirstBlood: fact.isFirstBlood,
      isShutdown: fact.isShutdown,
      multiKill: fact.multiKill,
      isAce,
      lethalCauseKind: fact.causeKind,
      skillSlot: fact.skillSlot,
    };
  }

  private followFight(world: World, into: LookaheadEvent[]): void {
    const { fight } = this;
    if (!fight) return;
    const { timeSec } = world;
    // Holds on to `fight` itself, so the end can still be told after the field has been cleared.
    const tell = (kind: LookaheadEvent['kind'], detail: string, team?: PlayTeam): void => {
      into.push({ kind, timeSec, ...fight.place, detail, team, heroIds: [...fight.heroes] });
    };
    const winner = leaderOf(fight);
    if (timeSec - fight.lastHitSec >= FIGHT_OVER_SEC) {
      this.fight = undefined;
      const result = winner ? `${TEAM_LABELS_ZH[winner]}赢下团战` : '双方脱离，团战结束';
      if (fight.isTeamfight) tell('teamfight_end', result, winner);
      return;
    }
    const sides = countSides(world, fight);
    // Both sides need three heroes: four against two stays a skirmish.
    if (!fight.isTeamfight && Math.min(sides.blue, sides.red) >= TEAMFIGHT_HEROES) fight.isTeamfight = true;
    // A fight has a hero on each side from its first hit, so this leaves out duels: 2 against 1 is
    // told, 1 against 1 is not. The pause spans fights, and a long fight can be told again after
    // 12 s.
    if (timeSec - this.lastSkirmishSec >= SKIRMISH_PAUSE_SEC && sides.blue + sides.red >= 3) {
      this.lastSkirmishSec = timeSec;
      tell('skirmish_start', `${sides.blue}对${sides.red}，小规模交火爆发`);
    }
    const fallen = fight.kills.blue + fight.kills.red;
    if (fight.isTeamfight && !fight.peaked && (fallen >= 2 || isHeavy(world, fight))) {
      fight.peaked = true;
      const { blue, red } = fight.kills;
      tell(
        'teamfight_peak',
        `${sides.blue}对${sides.red}的团战进入白热化，这一波人头${blue}比${red}`,
        winner,
      );
    }
    // At 1:0 blue becomes the leader silently; at 1:1 and 1:2 nobody leads, so blue stays noted;
    // at 1:3 red leads and the turn is told.
    if (winner && winner !== fight.leader) {
      if (fight.leader) tell('combat_turn', `${TEAM_LABELS_ZH[winner]}扭转战局`, winner);
      fight.leader = winner;
    }
  }

  /** Finds heroes who escaped with Flash and little health. */
  private followEscapes(world: World, into: LookaheadEvent[]): void {
    // Deleting the current entry while iterating over a Map is allowed and skips no other.
    for (const [heroId, flashedAt] of this.flashes) {
      if (world.timeSec - flashedAt < ESCAPE.afterSec) continue;
      // Each Flash is judged once, at the first check at least 5 s after it, whatever the result.
      this.flashes.delete(heroId);
      const hero = world.getUnit(heroId);
      // With 2000 maximum health, 400 still qualifies and 401 does not.
      if (!hero?.alive || hero.hp / hero.stats.maxHp > ESCAPE.hpShare) continue;
      const isHunted = world.heroes.some(
        ({ alive, team, x, y }) =>
          alive && team !== hero.team && dist(x, y, hero.x, hero.y) <= ESCAPE.pursuerRadius,
      );
      if (isHunted) continue;
      const spellName = SUMMONER_SPELLS.get('s_flash')?.name ?? '';
      const detail = `${nameOf(world, hero)}残血${spellName}逃出生天`;
      into.push({ ...tellOf(world, hero), kind: 'clutch_escape', spellId: 's_flash', detail });
    }
  }

  private followSieges(world: World, into: LookaheadEvent[]): void {
    for (const team of ['blue', 'red'] as const) {
      // The pause is kept per team, so attacks on both bases can be told in the same second.
      if (world.timeSec - (this.lastSiegeSec.get(team) ?? -99) < SIEGE_PAUSE_SEC) continue;
      const { x, y } = world.map.nexus[enemyTeam(team)];
      const attackers = world.heroes.filter(
        (hero) => hero.team === team && hero.alive && dist(hero.x, hero.y, x, y) <= SIEGE_RADIUS,
      );
      if (attackers.length < SIEGE_HEROES) continue;
      this.lastSiegeSec.set(team, world.timeSec);
      const heroIds = attackers.map(({ id }) => id);
      const detail = `${TEAM_LABELS_ZH[team]}兵临城下，强攻水晶枢纽`;
      into.push({ kind: 'base_siege', timeSec: world.timeSec, x, y, team, heroIds, detail });
    }
  }
}

/**
 * The coordinates are copied, because the unit passed in keeps moving.
 */
function newFight({ x, y }: Vec2, timeSec: number): Fight {
  return {
    place: { x, y },
    startSec: timeSec,
    lastHitSec: timeSec,
    heroes: new Set(),
    damage: { blue: 0, red: 0 },
    kills: { blue: 0, red: 0 },
    isTeamfight: false,
    peaked: false,
    leader: undefined,
  };
}

function countSides(world: World, { heroes }: Fight): Record<PlayTeam, number> {
  const sides = { blue: 0, red: 0 };
  for (const id of heroes) {
    const team = world.getUnit(id)?.team;
    if (team === 'blue' || team === 'red') sides[team]++;
  }
  return sides;
}

/**
 * A team leads if it is ahead by two kills or if the other team has none: 1:0 and 3:1 have a
 * leader, 2:1 and 2:2 have none.
 */
function leaderOf({ kills }: Fight): PlayTeam | undefined {
  if (kills.blue === kills.red) return undefined;
  const leader = kills.blue > kills.red ? 'blue' : 'red';
  return Math.abs(kills.blue - kills.red) >= TURN_LEAD || Math.min(kills.blue, kills.red) === 0
    ? leader
    : undefined;
}

/** Whether more damage was dealt than one hero in the fight could survive. */
function isHeavy(world: World, { heroes, damage }: Fight): boolean {
  let mostHealth = 1;
  for (const id of heroes) mostHealth = Math.max(mostHealth, world.getUnit(id)?.stats.maxHp ?? 0);
  // If the highest maximum health in the fight is 2000, both teams together must have dealt more
  // than 1.2 × 2000 × 2 = 4800.
  return damage.blue + damage.red > PEAK_DAMAGE_SHARE * mostHealth * 2;
}

function tellObjective(fact: Extract<MatchFact, { kind: 'objective_kill' }>): LookaheadEvent {
  const name = OBJECTIVE_NAMES.get(fact.evidence.objectiveType) ?? '元素灵龙';
  return {
    kind: 'objective_kill',
    timeSec: fact.timeSec,
    ...fact.position,
    detail: narrateObjectiveKill(fact.objectiveEvidence, name, {}, fact.actorName),
    team: fact.team,
    eventId: fact.eventId,
    occurredTick: fact.occurredTick,
    actorId: fact.actorId,
    actorName: fact.actorName,
    actorHeroId: fact.actorHeroId,
  };
}

function tellOf(
  world: World,
  hero: Unit,
): Pick<LookaheadEvent, 'timeSec' | 'x' | 'y' | 'team' | 'actorId' | 'actorHeroId' | 'actorName'> {
  const team = hero.team === 'red' ? 'red' : 'blue';
  return {
    timeSec: world.timeSec,
    x: hero.x,
    y: hero.y,
    team,
    actorId: hero.id,
    actorHeroId: hero.heroId,
    actorName: nameOf(world, hero),
  };
}

function nameOf(world: World, hero: Unit): string {
  return disambiguateHeroName(hero, world.heroes);
}

/** Two turrets guard a nexus; every other structure has a name of its own. */
function nameOfStructure({ team, turretData, inhibitorData }: Unit): string {
  const lane = LaneRoleLabelsZh.get((turretData ?? inhibitorData)?.lane ?? '') ?? '';
  return `${TEAM_LABELS_ZH[team]}${lane}${turretData ? TURRET_NAMES_ZH[turretData.tier] : '高地水晶'}`;
}
