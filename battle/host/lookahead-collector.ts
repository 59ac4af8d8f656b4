/*
 * Turns the running simulation into the beats that the commentary of a delayed broadcast reads. On
 * each tick the fact extractor and the fight watch see the new events, their findings gather in
 * pendingEvents, and the end of the match is added once. A beat is then either held back or built
 * by summarize, which fills team totals, hero facts and lane progress in one pass over the units.
 * State is kept between ticks, so the collector must follow one match tick by tick and be reset
 * for another, which a changed matchId in the options does by itself.
 */
import { FightWatch } from '#battle/host/fight-watch';
import type { LookaheadBeat, LookaheadEvent, LookaheadHeroFact } from '#battle/host/lookahead-beat';
import { LANES } from '#core/bots/awareness/lanes/lane-waves';
import { getItemDef } from '#core/catalogs/item-catalog';
import { getBotHeroProfile } from '#core/heroes/profiles/bot-hero-profiles';
import { isWithin } from '#core/kernel/geometry';
import { MAP_EXTENT } from '#core/map/layout-geometry';
import { MatchFactExtractor } from '#core/match-facts/match-fact-extractor';
import { enemyTeam, PLAY_TEAMS, type PlayTeam } from '#core/model/basics';
import type { MatchEvent } from '#core/model/match-events';
import type { SeatRole } from '#core/model/systems';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/**
 * Without displayTimeSec the beat shows the simulated time, and without roleResolver, or where it
 * returns undefined, a hero gets the primary role of its profile.
 */
export interface LookaheadOptions {
  matchId?: string;
  displayTimeSec?: number;
  delaySec?: number;
  prerollDone?: boolean;
  roleResolver?: (unitId: number) => SeatRole | undefined;
}

const DEFAULT_DELAY_SEC = 30;
const QUIET_INTERVAL_SEC = 1;
/**
 * A collector that meets a new match up to this tick still counts as having followed it from the
 * start.
 */
const FROM_START_TICKS = 30;
/** The fallen nexus on the largest map, when the team wins. */
const FALLEN_NEXUS = { blue: { x: 13_650, y: 13_650 }, red: { x: 1220, y: 1220 } };
const BASE_RADIUS = 2600;
/**
 * With fewer living minions than this, a lane's mean position says too little and the lane stays
 * even.
 */
const PRIORITY_MINIONS = 3;
const COMPLETED_ITEM_COST = 1800;

/**
 * Summarises the simulated match for the commentary of its delayed broadcast: once a second, and
 * immediately after important events.
 */
export class LookaheadBeatCollector {
  matchId = 'local';
  private readonly factExtractor = new MatchFactExtractor();
  private readonly fights = new FightWatch();
  /**
   * Lies far enough before the start that the first tick gives a beat at once, even at time 0.
   */
  private lastEmitSec = -99;
  private matchOverEmitted = false;
  private pendingEvents: LookaheadEvent[] = [];

  reset(matchId = this.matchId, consumedFromMatchStart = true): void {
    this.matchId = matchId;
    this.factExtractor.reset({ matchId, consumedFromMatchStart });
    this.fights.reset();
    this.lastEmitSec = -99;
    this.matchOverEmitted = false;
    this.pendingEvents = [];
  }

  /** Once for every simulated tick. */
  ingestTick(
    world: World,
    events: readonly MatchEvent[],
    options: LookaheadOptions = {},
  ): LookaheadBeat | undefined {
    const { matchId } = options;
    // Must come before the events are ingested, or facts and fights of the previous match would
    // mix with the new one. Without a matchId in the options the current match simply goes on.
    if (matchId !== undefined && matchId !== this.matchId)
      this.reset(matchId, world.tick <= FROM_START_TICKS);
    const facts = this.factExtractor.ingestEvents(world, events);
    // The watch gets the facts of this same tick, so the extractor has to run first. It also
    // receives the pending list itself.
    this.fights.watch(world, events, facts, this.pendingEvents);
    this.noteEnd(world);
    const isQuiet = this.pendingEvents.length === 0;
    if (isQuiet && world.timeSec - this.lastEmitSec < QUIET_INTERVAL_SEC) return undefined;
    // Beats caused by events restart the interval too: after one at 10.4 s, the next quiet beat
    // comes at about 11.4 s.
    this.lastEmitSec = world.timeSec;
    const beat = summarize(world, options, this.pendingEvents);
    // The beat now holds the old array, so a new one is started; emptying the old one would take
    // the events out of the beat already returned.
    this.pendingEvents = [];
    return beat;
  }

  private noteEnd({ winner, winReason, timeSec, map, heroes }: World): void {
    // The world keeps its winner after the end, so the flag is what stops a second match_over.
    if (!winner || this.matchOverEmitted) return;
    this.matchOverEmitted = true;
    // FALLEN_NEXUS is indexed by the winner, but map.nexus by the owner, hence the enemy of the
    // winner there.
    const fallenNexus = map.size === MAP_EXTENT ? FALLEN_NEXUS[winner] : map.nexus[enemyTeam(winner)];
    // Duels and the shrinking ring are decided among heroes, wherever they are.
    const isDecidedAtNexus = !winReason || winReason === 'nexus_destroyed';
    const champions = isDecidedAtNexus ? [] : heroes.filter(({ team }) => team === winner);
    // A living winner is preferred; if the whole team is dead, its first hero gives the place.
    const champion = champions.find(({ alive }) => alive) ?? champions[0];
    const { x, y } = champion ?? fallenNexus;
    this.pendingEvents.push({
      kind: 'match_over',
      timeSec,
      team: winner,
      winner,
      x,
      y,
      detail: `${winner === 'blue' ? '蓝方' : '红方'}${champion ? '' : '摧毁敌方水晶枢纽'}拿下整局胜利！`,
    });
  }
}

function summarize(world: World, options: LookaheadOptions, events: LookaheadEvent[]): LookaheadBeat {
  const { timeSec, jungle, map } = world;
  const { displayTimeSec = timeSec, delaySec = DEFAULT_DELAY_SEC, prerollDone = true } = options;
  const { dragonSec, baronSec } = jungle.getObjectiveRespawnSec(timeSec);
  const beat: LookaheadBeat = {
    simTimeSec: toHundredths(timeSec),
    displayTimeSec: toHundredths(displayTimeSec),
    delaySec,
    prerollDone,
    blueKills: 0,
    redKills: 0,
    blueGold: 0,
    redGold: 0,
    blueTowers: 0,
    redTowers: 0,
    blueDragons: countDragons(world, 'blue'),
    redDragons: countDragons(world, 'red'),
    dragonRespawnSec: Math.round(dragonSec),
    baronRespawnSec: Math.round(baronSec),
    dragonAlive: false,
    baronAlive: false,
    pioneerAlive: false,
    minionsInLane: false,
    lanePrio: { top: 'even', mid: 'even', bot: 'even' },
    heroes: [],
    events,
  };
  // Both teams' minions share one sum per lane, since priority depends on where they stand and not
  // on whose they are.
  const progress = { top: newProgress(), mid: newProgress(), bot: newProgress() };
  for (const unit of world.units) {
    if (unit.kind === 'hero') addHero(beat, unit, options.roleResolver?.(unit.id));
    else if (unit.kind === 'turret' && !unit.alive) {
      // A fallen turret counts for the other team, because the beat tells what each team has
      // destroyed.
      if (unit.team === 'red') beat.blueTowers++;
      else beat.redTowers++;
    } else if (unit.kind === 'minion' && unit.alive) {
      // One living minion outside the radius of both fountains is enough, and once found the flag
      // stays true for this beat.
      beat.minionsInLane ||= PLAY_TEAMS.every((team) => !isWithin(unit, map.fountain[team], BASE_RADIUS));
      const lane = unit.minionData && progress[unit.minionData.lane];
      if (lane) {
        // Distance along the diagonal between the bases. On a map of 10,000 by 10,000, a minion at
        // (1000, 4000) gives 5000 / 20,000 = 0.25.
        lane.sum += (unit.x + unit.y) / (map.width + map.height);
        lane.count++;
      }
    } else if (unit.alive && unit.monsterData?.isEpic) {
      // Epic monsters other than baron and pioneer all count as the dragon.
      const { monsterType } = unit.monsterData;
      if (monsterType === 'baron') beat.baronAlive = true;
      else if (monsterType === 'pioneer') beat.pioneerAlive = true;
      else beat.dragonAlive = true;
    }
  }
  // Has to wait until the loop has seen all minions. While none has left the bases, the lanes keep
  // their initial 'even'.
  if (beat.minionsInLane) for (const lane of LANES) beat.lanePrio[lane] = priorityOf(progress[lane]);
  return beat;
}

function newProgress(): { sum: number; count: number } {
  return { sum: 0, count: 0 };
}

/** From 0 at the blue base to 1 at the red one. */
function priorityOf({ sum, count }: { sum: number; count: number }): PlayTeam | 'even' {
  if (count < PRIORITY_MINIONS) return 'even';
  // Progress of 0.5, 0.6 and 0.7 has a mean of 0.6 and gives the lane to blue; 0.5, 0.5 and 0.6
  // give about 0.53, inside the even band between 0.44 and 0.56.
  const mean = sum / count;
  if (mean >= 0.56) return 'blue';
  return mean <= 0.44 ? 'red' : 'even';
}

function addHero(beat: LookaheadBeat, hero: Unit, role: SeatRole | undefined): void {
  // Rounded before it is added, so that a team's gold equals the sum of the gold shown for its
  // heroes.
  const gold = Math.round(hero.totalGoldEarned);
  if (hero.team === 'red') {
    beat.redKills += hero.kills;
    beat.redGold += gold;
  } else {
    beat.blueKills += hero.kills;
    beat.blueGold += gold;
  }
  beat.heroes.push(describeHero(hero, gold, role));
}

function describeHero(hero: Unit, gold: number, role: SeatRole | undefined): LookaheadHeroFact {
  const { heroId = '', skills, spells, stats, level, alive } = hero;
  const profile = getBotHeroProfile(heroId);
  // Returns whole seconds, or the value of `without` when the hero doesn't carry the spell.
  const cooldownOf = (spellId: string, without: number): number => {
    const slot = spells?.find((spell) => spell.spellId === spellId);
    return slot ? Math.round(slot.cooldownRemaining) : without;
  };
  const hasUltimate = level >= 6 && skills !== null && skills !== undefined && skills.R.rank > 0;
  // The -1 also keeps ultReady false, which needs a cooldown from 0 to 2 seconds.
  const ultCd = hasUltimate ? Math.round(skills.R.cooldownRemaining) : -1;
  return {
    id: hero.id,
    heroId,
    name: hero.name,
    team: hero.team === 'red' ? 'red' : 'blue',
    role: role ?? profile.primaryRole,
    archetype: profile.archetype,
    alive,
    x: Math.round(hero.x),
    y: Math.round(hero.y),
    lv: level,
    hpPct: alive ? Math.round((hero.hp / Math.max(1, stats.maxHp)) * 100) : 0,
    kills: hero.kills,
    deaths: hero.deaths,
    assists: hero.assists,
    cs: hero.cs,
    gold,
    ultCd,
    ultReady: ultCd >= 0 && ultCd <= 2,
    flashCd: cooldownOf('s_flash', 0),
    tpCd: cooldownOf('s_tp', -1),
    completedItems: hero.inventory.flatMap((held) => {
      const item = held && getItemDef(held.itemId);
      return item && item.cost >= COMPLETED_ITEM_COST ? [item.name] : [];
    }),
    inBush: hero.bushId > 0,
    recalling: hero.channelState?.kind === 'recall',
  };
}

function countDragons({ jungle }: World, team: PlayTeam): number {
  // The counts are kept separately by kind of dragon; the beat needs just their total.
  return Object.values(jungle.teamDragonCounts[team]).reduce((total, count) => total + count, 0);
}

function toHundredths(seconds: number): number {
  return Math.round(seconds * 100) / 100;
}
