/*
 * Gathers kills, towers, ally rows and the scoreboard from the client's units, the match feed and
 * damage events. `refresh` is given the current units and does its work at intervals of match
 * time, while hits are added up between refreshes as their events arrive. Ally rows and scoreboard
 * are cleared at the start of each call, so whoever calls `refresh` has to pick them up before the
 * next one.
 */
import type { BattleClient } from '#battle/client/battle-client';
import { getUnitSpellIds } from '#battle/client/hero-spells';
import { getItemByNumericId } from '#core/catalogs/item-catalog';
import { INVENTORY_SLOT_COUNT } from '#core/model/items';
import { type HostAllyRow, type HostScoreboardRow, twoDecimals } from '#native/host-frame';
import type { MatchFeed } from '#native/match-feed';
import { shownName } from '#native/shown-name';
import { type InterpolatedUnit, isAllyUltimateReady } from '#shared/view/interpolated-unit';
import { netWorthAmong } from '#shared/view/net-worth';
import type { WireEventRecord } from '#shared/wire/event-record';
import { WireEventType } from '#shared/wire/wire-enums';

/**
 * Both intervals are in seconds of match time, not of real time.
 */
const REFRESH_SEC = 0.12;
const SCOREBOARD_SEC = 0.5;

/** The state of the match, updated several times a second; the scoreboard only after changes. */
export class Standings {
  kills = { blue: 0, red: 0 };
  towers = { blue: 0, red: 0 };
  /** The hero that a spectator's view follows. */
  followedHeroId = 0;
  /** Null unless included in the last update. */
  allies: HostAllyRow[] | null = null;
  scoreboard: HostScoreboardRow[] | null = null;
  /**
   * Minus infinity makes the first refresh due whatever the match time is.
   */
  private refreshedSec = Number.NEGATIVE_INFINITY;
  private scoreboardSec = Number.NEGATIVE_INFINITY;
  private scoreboardKey = '';
  /** Damage dealt to heroes, added up from events because frames do not contain it. */
  private readonly damage = new Map<number, number>();

  constructor(
    private readonly client: BattleClient,
    private readonly feed: MatchFeed,
    private readonly spectate: boolean,
  ) {
    client.onEvent((record) => this.noteHit(record));
  }

  /** Damage of summoned units counts for their owner. */
  private noteHit({ event }: WireEventRecord): void {
    if (event.type !== WireEventType.Damage && event.type !== WireEventType.Crit) return;
    const { roster } = this.client;
    // A summoned unit is not in the roster itself, so its owner is looked up instead. If the
    // source is no longer known as a unit, its own id is tried.
    const source = this.client.getLastInterpolatedUnit(event.sourceId);
    const dealer = roster.get(source?.kind === 'summon' ? source.ownerId : event.sourceId);
    const target = roster.get(event.targetId);
    // Drops hits by or on anything that is not a hero of the roster, and those within a team.
    if (!dealer || !target || dealer.team === target.team) return;
    this.damage.set(dealer.entityId, (this.damage.get(dealer.entityId) ?? 0) + event.amount);
  }

  refresh(units: readonly InterpolatedUnit[], hasEnded: boolean): void {
    const { client, spectate } = this;
    const nowSec = client.getMatchTimeSec();
    this.allies = null;
    this.scoreboard = null;
    // The time of a spectated match may go backwards.
    if (!hasEnded && Math.abs(nowSec - this.refreshedSec) < REFRESH_SEC) return;
    const heroes = client.getAllMatchHeroes(units);
    // Leaves before the time is noted, so the next call tries again without waiting for the
    // interval.
    if (heroes.length === 0) return;
    this.refreshedSec = nowSec;
    const blue = heroes.filter(({ team }) => team === 'blue');
    // A spectator follows the first living blue hero, or the first hero of the list when no blue
    // one is alive.
    this.followedHeroId = spectate
      ? (blue.find(({ alive }) => alive) ?? heroes[0]!).id
      : client.getLocalHeroId();
    this.kills = { blue: killsOf(blue), red: killsOf(heroes.filter(({ team }) => team === 'red')) };
    // A team scores the ruins of the other side. The larger of two counts is taken: with one tower
    // in the feed and two ruins in view, the result is 2, and a ruin missing from the units does
    // not lower what the feed has counted.
    this.towers = {
      blue: Math.max(this.feed.towers.blue, countRuins(units, 'red')),
      red: Math.max(this.feed.towers.red, countRuins(units, 'blue')),
    };
    const viewer = client.getViewerTeam();
    // The followed hero is left out, so the rows hold the viewer's other team mates.
    this.allies = heroes
      .filter(({ id, team }) => team === viewer && id !== this.followedHeroId)
      .map(allyRowOf);
    this.refreshScoreboard(heroes, nowSec, hasEnded);
  }

  /**
   * Rebuilds the rows at once when a counter changes, and otherwise after half a second of match
   * time, which picks up values outside the key such as health and gold. After the end, each call
   * rebuilds them.
   */
  private refreshScoreboard(heroes: readonly InterpolatedUnit[], nowSec: number, hasEnded: boolean): void {
    const { kills, towers } = this;
    const counters = [kills.blue, kills.red, towers.blue, towers.red, hasEnded ? 1 : 0, heroes.length];
    // Three kills to five, one tower to none, in a running match of ten heroes, gives
    // "3:5:1:0:0:10".
    const key = counters.join(':');
    const isFresh = Math.abs(nowSec - this.scoreboardSec) < SCOREBOARD_SEC;
    if (!hasEnded && isFresh && key === this.scoreboardKey) return;
    this.scoreboardSec = nowSec;
    this.scoreboardKey = key;
    // With 0 as the id, a spectator's scoreboard is meant to mark no row as the viewer's own.
    const selfId = this.spectate ? 0 : this.client.getLocalHeroId();
    const worthOf = netWorthAmong(heroes);
    this.scoreboard = heroes.map((hero) => {
      const { id } = hero;
      // Heroes that have not hurt an enemy hero have no entry yet.
      const dmg = this.damage.get(id) ?? 0;
      return scoreboardRowOf(hero, { gold: worthOf(hero), dmg, self: id === selfId });
    });
  }
}

function killsOf(heroes: readonly InterpolatedUnit[]): number {
  return heroes.reduce((sum, { kills }) => sum + kills, 0);
}

/**
 * Counts the fallen turrets that belonged to `owner`, so the result is the score of the opposing
 * team.
 */
function countRuins(units: readonly InterpolatedUnit[], owner: 'blue' | 'red'): number {
  let count = 0;
  for (const { kind, alive, team } of units) if (kind === 'turret' && !alive && team === owner) count++;
  return count;
}

function allyRowOf(hero: InterpolatedUnit): HostAllyRow {
  const { id, heroId = '', level, alive } = hero;
  return {
    id,
    heroId,
    name: shownName(hero.name, heroId),
    level,
    hp: Math.round(hero.hp),
    maxHp: Math.round(hero.maxHp),
    mp: Math.round(hero.mp),
    maxMp: Math.round(hero.maxMp),
    alive,
    respawn: twoDecimals(hero.respawnSec),
    x: Math.round(hero.x),
    y: Math.round(hero.y),
    ultReady: isAllyUltimateReady(hero),
  };
}

/**
 * Gold, damage and the mark for the own row are handed in because they do not come from the unit
 * alone. Slots without a known item become empty strings, so the other items keep their positions.
 */
function scoreboardRowOf(
  hero: InterpolatedUnit,
  { gold, dmg, self }: Pick<HostScoreboardRow, 'gold' | 'dmg' | 'self'>,
): HostScoreboardRow {
  const { id, team, heroId = '', level, alive } = hero;
  return {
    id,
    team,
    heroId,
    hero: shownName(undefined, heroId),
    name: shownName(hero.name, heroId),
    level,
    k: hero.kills,
    d: hero.deaths,
    a: hero.assists,
    gold,
    cs: hero.cs,
    alive,
    respawn: twoDecimals(hero.respawnSec),
    hp: Math.round(hero.hp),
    maxHp: Math.round(hero.maxHp),
    mp: Math.round(hero.mp),
    maxMp: Math.round(hero.maxMp),
    dmg,
    items: hero.items.slice(0, INVENTORY_SLOT_COUNT).map((id) => getItemByNumericId(id)?.id ?? ''),
    spells: getUnitSpellIds(hero),
    self,
  };
}
