import { laneNameOn, nearestLane, zoneNameAt } from '#app/caster/facts/zones';
import type { Hero, Moment } from '#app/caster/moment';
import type { CasterScript, Speech } from '#app/caster/script/script';
import { getHeroCasterFlavor } from '#catalog/heroes/hero-commentary';
import type { CasterArchetype } from '#catalog/heroes/hero-meta';
import { getItemByNumericId } from '#core/catalogs/item-catalog';
import type { PlayTeam } from '#core/model/basics';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import type { TeamfightSummary } from '#shared/view/spectate-records';

/* Facts that many lines mention, worded by the script of the chosen language. */

export type TeamComp =
  'dive' | 'protect' | 'siege' | 'poke' | 'pick' | 'snowball' | 'engage' | 'late' | 'balanced';
export type ItemGain = 'ad' | 'ap' | 'speed' | 'defence';

const EVEN_GOLD = 500;

/** A line-up is named after the first entry that applies. */
const TEAM_COMPS: readonly [
  comp: TeamComp,
  holds: (count: (archetype: CasterArchetype) => number) => boolean,
][] = [
  ['dive', (n) => n('engage') >= 2 && n('skirmisher') + n('assassin') >= 1],
  ['protect', (n) => n('engage') >= 1 && n('hypercarry') >= 1],
  ['siege', (n) => n('poke') >= 2 && n('hypercarry') >= 1],
  ['poke', (n) => n('poke') >= 2],
  ['pick', (n) => n('assassin') + n('skirmisher') >= 3],
  ['snowball', (n) => n('skirmisher') >= 2 && n('engage') >= 1],
  ['engage', (n) => n('engage') >= 2],
  ['late', (n) => n('hypercarry') >= 2],
];

export function labelTeamComp({ words }: CasterScript, heroIds: readonly (string | undefined)[]): string {
  const count = (archetype: CasterArchetype) =>
    heroIds.filter((id) => getHeroCasterFlavor(id)?.archetype === archetype).length;
  return words.teamComps[TEAM_COMPS.find(([, holds]) => holds(count))?.[0] ?? 'balanced'];
}

/** Chinese clock time for the log. Lines use the clock of their own script. */
export function formatCasterClock(seconds: number): string {
  const whole = Math.max(0, Math.floor(seconds));
  return `${Math.floor(whole / 60)}分${String(whole % 60).padStart(2, '0')}秒`;
}

export function describeGoldLead({ hud, teamNames, script: { words } }: Moment): {
  diff: number;
  leader: PlayTeam | 'even';
  phrase: string;
} {
  const { blueTotalGold = 0, redTotalGold = 0 } = hud.spectateAnalytics ?? {};
  const diff = Math.round(blueTotalGold - redTotalGold);
  if (Math.abs(diff) < EVEN_GOLD) return { diff, leader: 'even', phrase: words.evenGold };
  const leader = diff > 0 ? 'blue' : 'red';
  const gold = words.gold(Math.abs(diff));
  return { diff, leader, phrase: words.goldLead({ team: teamNames[leader], gold }) };
}

/** The difference in gold. In a team's view the other team's gold is unknown, so the score is used. */
export function describeStanding(moment: Moment): string {
  const { words } = moment.script;
  const { fogViewMode, blueKills, redKills } = moment.hud;
  if (fogViewMode === 'all') return describeGoldLead(moment).phrase;
  if (blueKills === redKills) return words.evenScore;
  return words.killLead(moment.teamName(blueKills > redKills ? 'blue' : 'red'));
}

/**
 * Team names, gold difference and time for debates and banter. With even gold, blue is treated as the leader.
 */
export function describeTeams(moment: Moment) {
  const { words } = moment.script;
  const { diff } = describeGoldLead(moment);
  const { team: leadTeam, enemyTeam: trailTeam } = moment.sidesOf(diff < 0 ? 'red' : 'blue');
  const { blue: blueTeam, red: redTeam } = moment.teamNames;
  const goldText = moment.goldGap ? words.gold(Math.max(100, moment.goldGap)) : words.someGold;
  return { blueTeam, redTeam, leadTeam, trailTeam, goldText, clock: words.clock(moment.nowSec) };
}

/**
 * What makes a hero dominate a fight, as a possible danger: outside such a fight the text's present tense would
 * be wrong. Undefined if one of the given lines has already said it.
 */
export function signatureOf(
  { heroId }: Hero,
  { script }: Moment,
  heard: readonly { text: string }[] = [],
): string | undefined {
  const cue = script.heroTalk(heroId)?.carryCue;
  if (!cue || heard.some(({ text }) => text.includes(script.words.clause(cue)))) return undefined;
  return script.words.feared(cue);
}

export function multiKillWord({ multiKills }: Speech, count: number): string {
  return multiKills[Math.min(5, count) - 2] ?? '';
}

export function describeRecord({ words }: CasterScript, { kills, deaths, assists }: Hero): string {
  return words.record({ kills, deaths, assists });
}

export function describeHpStateZh({ words: { health } }: CasterScript, percent: number): string {
  if (percent <= 15) return health.dying;
  if (percent <= 35) return health.low;
  if (percent <= 65) return health.half;
  return percent < 95 ? health.most : health.full;
}

export function fightTrade(
  { blueKills, redKills }: TeamfightSummary,
  { teamNames, script: { words } }: Moment,
): string {
  if (blueKills === redKills) return words.evenTrade(blueKills);
  const [lost, taken] = [Math.min(blueKills, redKills), Math.max(blueKills, redKills)];
  return words.wonTrade({ team: teamNames[blueKills > redKills ? 'blue' : 'red'], lost, taken });
}

export function describeStructureZh(
  structure: Pick<InterpolatedUnit, 'kind' | 'team' | 'x' | 'y' | 'turretTier'>,
  moment: Moment,
): string {
  const { words } = moment.script;
  const { kind, turretTier: tier } = structure;
  const team = moment.teamName(structure.team);
  if (kind === 'nexus') return words.nexus(team);
  // Turrets are named after their lane, since some stand in a zone that is named after a jungle camp.
  const isInBase = zoneNameAt(moment.map, structure).includes('高地');
  const lane = isInBase ? '' : laneNameOn(moment.map, nearestLane(moment.map, structure).lane);
  return kind === 'inhibitor' ? words.inhibitor({ team, lane }) : words.turret({ team, lane, tier });
}

export function describeItemSpikeZh({ words }: CasterScript, numericId: number): string {
  const stats = getItemByNumericId(numericId)?.stats;
  if (!stats) return words.someGain;
  const { ad = 0, ap = 0, crit = 0, as = 0, armor = 0, mr = 0, hp = 0 } = stats;
  const gains: (ItemGain | false)[] = [
    ad >= 35 && 'ad',
    ap >= 45 && 'ap',
    (crit > 0 || as >= 0.2) && 'speed',
    (armor >= 35 || mr >= 35 || hp >= 300) && 'defence',
  ];
  return words.itemGains(gains.flatMap((gain) => gain || []).slice(0, 2));
}
