import { findRosterHero, heroSkillName } from '#app/caster/facts/hero-facts';
import { describeStructureZh } from '#app/caster/facts/wording';
import type { MatchState } from '#app/caster/match-state';
import type { Meaning } from '#app/caster/memory/kill-ledger';
import type { Hero, Moment } from '#app/caster/moment';
import type { CasterScript } from '#app/caster/script/script';
import { isWithin } from '#core/kernel/geometry';
import { MINION_TYPES } from '#core/lanes/commander/doctrine-model';
import type { Vec2 } from '#core/model/basics';
import type { KillFeedEntry } from '#shared/view/hud-snapshot';

/** An entry of the kill feed with the names that the casters use. */
export interface FeedFacts {
  entry: KillFeedEntry;
  kind: NonNullable<KillFeedEntry['kind']>;
  killer: Hero | undefined;
  victim: Hero | undefined;
  /** Empty if the killer is unknown. */
  killerName: string;
  victimName: string;
  team: string;
  enemyTeam: string;
  /** Position and zone are unknown for a kill in the fog. */
  place: Vec2 | undefined;
  zone: string;
  lethalSkillName: string | undefined;
  isInhibitor: boolean;
  /** True when a whole team is dead. In a duel, this is not worth mentioning. */
  isTeamWiped: boolean;
}

const SITE_REACH = 200;
/** Their names could be those of heroes. What has not been shown yet names them by their type. */
const MINION_NAMES = new Set(
  Object.values(MINION_TYPES).flatMap(({ blueNameZh, redNameZh }) => [blueNameZh, redNameZh]),
);
const isMinion = (name: string) => MINION_NAMES.has(name) || name.startsWith('minion_');

export function readFeedEntry(moment: Moment, entry: KillFeedEntry): FeedFacts {
  const { words } = moment.script;
  const { kind = 'kill', coreX: x, coreY: y, killerTeam, victimTeam } = entry;
  const heroOf = (side: 'killer' | 'victim') =>
    findRosterHero(moment.roster, {
      entityId: entry[`${side}EntityId`],
      heroId: entry[`${side}HeroId`],
      name: entry[`${side}Name`],
      team: entry[`${side}Team`],
    });
  const killer = heroOf('killer');
  const victim = kind === 'kill' ? heroOf('victim') : undefined;
  const place = x === undefined || y === undefined ? undefined : { x, y };
  const skill = heroSkillName(killer?.heroId, entry.lethalSkillSlot);
  const striker = isMinion(entry.killerName) ? words.minion : entry.killerName;
  const isInhibitor = kind === 'tower' && entry.victimName.includes('水晶');
  const structure =
    kind === 'tower' &&
    place &&
    describeStructureZh(
      {
        ...place,
        kind: isInhibitor ? 'inhibitor' : 'turret',
        team: victimTeam,
        turretTier: moment.map.turrets.find(({ pos }) => isWithin(pos, place, SITE_REACH))?.tier,
      },
      moment,
    );
  return {
    entry,
    kind,
    killer,
    victim,
    place,
    isInhibitor,
    killerName: killer ? moment.nameOf(killer) : striker,
    victimName: structure || (victim ? moment.nameOf(victim) : entry.victimName || words.target),
    isTeamWiped: entry.isAce === true && moment.roster.length > 2,
    team: moment.teamName(killerTeam),
    enemyTeam: moment.teamName(killerTeam === 'blue' ? 'red' : 'blue'),
    zone: place ? moment.describeLiveZoneZh(place) : '',
    lethalSkillName: skill && moment.hud.fogViewMode === 'all' ? moment.script.name(skill) : undefined,
  };
}

/** Records an entry in the memories the first time it is asked for, and returns what the entry means. */
export function recordFeedEntry(state: MatchState, facts: FeedFacts, script: CasterScript): Meaning {
  const meaning = state.kills.meanings.get(facts.entry.id) ?? record(state, facts, script);
  state.kills.meanings.set(facts.entry.id, meaning);
  return meaning;
}

function record(
  { kills, narrative, storyline, liveStory, discourse }: MatchState,
  facts: FeedFacts,
  { words, briefs }: CasterScript,
): Meaning {
  const { entry, kind, killer, victim, killerName, victimName, team, zone } = facts;
  const { timeSec: matchSec, killerTeam } = entry;
  liveStory.pushLiveStoryEvent(`kill_${entry.id}`, {
    matchSec,
    zone,
    heroIds: [killer, victim].flatMap((hero) => hero?.id ?? []),
    summary: briefs.took({ killer: killerName, zone, victim: victimName }),
  });
  if (kind !== 'kill') {
    const isTower = kind === 'tower';
    const label = words.took({ team, site: entry.victimName, victim: victimName, isTower });
    return team ? { tradeDetail: kills.recordAndDetectResourceTrade(matchSec, killerTeam, label) } : {};
  }
  if (!victim) return {};
  storyline.recordKill({
    t: matchSec,
    killer: killerName || words.someTurret,
    victim: victimName,
    zone: zone || briefs.inTheFog,
  });
  const ids = { killerId: killer?.id ?? null, victimId: victim.id };
  return {
    ...kills.recordKill(killer?.id, victim.id, entry.scored !== false),
    ...narrative.recordKill({ ...ids, matchSec, killerTeam, killerName, victimName, zone }, discourse),
  };
}
