import { LANE_NAMES, nearestLane, zoneNameAt } from '#app/caster/facts/zones';
import type { DiscourseMemory } from '#app/caster/memory/discourse-memory';
import type { Hero, Moment } from '#app/caster/moment';
import { getHeroCasterFlavor, getHeroCommentaryKit } from '#catalog/heroes/hero-commentary';
import type { CasterArchetype } from '#catalog/heroes/hero-meta';
import { getItemByNumericId } from '#core/content/catalogs/item-catalog';
import { TURRET_NAMES_ZH } from '#core/match-facts/objective-narration';
import type { PlayTeam } from '#core/model/basics';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import type { TeamfightSummary } from '#shared/view/spectate-records';

const EVEN_GOLD = 500;
const SIGNATURE_GAP_SEC = 300;
export const MULTI_KILL_WORDS = ['双杀', '三杀', '四杀', '五杀'];

/** The first that holds names a line-up. */
const TEAM_COMPS: readonly [
  label: string,
  holds: (count: (archetype: CasterArchetype) => number) => boolean,
][] = [
  ['强开冲阵体系', (n) => n('engage') >= 2 && n('skirmisher') + n('assassin') >= 1],
  ['前排保核大阵', (n) => n('engage') >= 1 && n('hypercarry') >= 1],
  ['长手阵地消耗核', (n) => n('poke') >= 2 && n('hypercarry') >= 1],
  ['长手消耗拉扯阵', (n) => n('poke') >= 2],
  ['多核快攻抓单流', (n) => n('assassin') + n('skirmisher') >= 3],
  ['边野强压滚雪球阵', (n) => n('skirmisher') >= 2 && n('engage') >= 1],
  ['硬控先手团战阵', (n) => n('engage') >= 2],
  ['双核后期收割阵', (n) => n('hypercarry') >= 2],
];

export function labelTeamComp(heroIds: readonly (string | undefined)[]): string {
  const count = (archetype: CasterArchetype) =>
    heroIds.filter((id) => getHeroCasterFlavor(id)?.archetype === archetype).length;
  return TEAM_COMPS.find(([, holds]) => holds(count))?.[0] ?? '均衡多核体系';
}

/** As a caster says it: "2300", "1.2万". */
export function formatGoldZh(amount: number): string {
  const hundreds = Math.round(amount / 100);
  return hundreds < 100 ? String(hundreds * 100) : `${Math.round(hundreds / 10) / 10}万`;
}

export function formatCasterClock(seconds: number): string {
  const whole = Math.max(0, Math.floor(seconds));
  return `${Math.floor(whole / 60)}分${String(whole % 60).padStart(2, '0')}秒`;
}

export function describeGoldLead({ hud, teamNames }: Moment): {
  diff: number;
  leader: PlayTeam | 'even';
  phrase: string;
} {
  const { blueTotalGold = 0, redTotalGold = 0 } = hud.spectateAnalytics ?? {};
  const diff = Math.round(blueTotalGold - redTotalGold);
  if (Math.abs(diff) < EVEN_GOLD) return { diff, leader: 'even', phrase: '两边经济基本持平' };
  const leader = diff > 0 ? 'blue' : 'red';
  return { diff, leader, phrase: `${teamNames[leader]}经济领先${formatGoldZh(Math.abs(diff))}` };
}

/** The gold lead; a team's view shows nothing of the other's purses, so there the score stands in. */
export function describeStanding(moment: Moment): string {
  const { fogViewMode, blueKills, redKills } = moment.hud;
  if (fogViewMode === 'all') return describeGoldLead(moment).phrase;
  if (blueKills === redKills) return '场面难分高下';
  return `${moment.teamName(blueKills > redKills ? 'blue' : 'red')}在人头上占先`;
}

/** What a debate or a banter knows of the match. While gold is even, blue stands for the leader. */
export function describeTeams(moment: Moment) {
  const { diff } = describeGoldLead(moment);
  const { team: leadTeam, enemyTeam: trailTeam } = moment.sidesOf(diff < 0 ? 'red' : 'blue');
  const { blue: blueTeam, red: redTeam } = moment.teamNames;
  const goldText = moment.goldGap ? formatGoldZh(Math.max(100, moment.goldGap)) : '一点经济';
  return { blueTeam, redTeam, leadTeam, trailTeam, goldText, clock: formatCasterClock(moment.nowSec) };
}

/**
 * The hero's cue tells of a play as if it were happening, so out of a fight it is quoted as what to fear. It is long
 * enough to be recognised, so it is not heard again soon.
 */
export function drawSignature(
  discourse: DiscourseMemory,
  hero: Hero,
  { nowSec }: Moment,
): string | undefined {
  const cue = getHeroCasterFlavor(hero.heroId)?.carryCue;
  if (!cue || !discourse.takeTopic(`signature:${hero.id}`, nowSec, SIGNATURE_GAP_SEC)) return undefined;
  return `对面最怕的就是${cue}`;
}

export function multiKillWord(count: number): string {
  return MULTI_KILL_WORDS[Math.min(5, count) - 2] ?? '';
}

/** As much of a skill's description as fits into a breath, short of its figures; it may be nothing. */
export function gistOf(description: string): string {
  return /^[^\d。；：（]{6,26}(?=[，。；：]|$)/.exec(description)?.[0] ?? '';
}

/** What the hero's ultimate brings, as far as it fits into a breath; it may be nothing. */
export function levelSixGist(heroId: string | undefined): string {
  const spike = getHeroCommentaryKit(heroId)?.level6SpikeZh ?? '';
  return gistOf(spike.replace(/^六级(解锁|习得)【.*?】，/, ''));
}

export function describeRecord({ kills, deaths, assists }: Hero): string {
  return `${kills}杀${deaths}死${assists}助攻`;
}

export function describeHpStateZh(percent: number): string {
  if (percent <= 15) return '一丝血';
  if (percent <= 35) return '残血';
  if (percent <= 65) return '半血左右';
  return percent < 95 ? '大半管血' : '满血';
}

export function fightTrade({ blueKills, redKills }: TeamfightSummary, { teamNames }: Moment): string {
  if (blueKills === redKills) return `双方${blueKills}换${redKills}打平`;
  const winner = teamNames[blueKills > redKills ? 'blue' : 'red'];
  return `${winner}打出${Math.min(blueKills, redKills)}换${Math.max(blueKills, redKills)}`;
}

export function describeStructureZh(
  structure: Pick<InterpolatedUnit, 'kind' | 'team' | 'x' | 'y' | 'turretTier'>,
  moment: Moment,
): string {
  const { kind, turretTier } = structure;
  const team = moment.teamName(structure.team);
  if (kind === 'nexus') return `${team}主水晶`;
  // By its lane: some turrets stand within the circle that is named after a camp.
  const isInBase = zoneNameAt(moment.map, structure).includes('高地');
  const zone = isInBase ? '' : LANE_NAMES[nearestLane(moment.map, structure).lane];
  if (kind === 'inhibitor') return `${team}${zone}高地水晶`;
  return `${team}${zone}${turretTier ? TURRET_NAMES_ZH[turretTier] : '防御塔'}`;
}

export function describeItemSpikeZh(numericId: number): string {
  const stats = getItemByNumericId(numericId)?.stats;
  if (!stats) return '属性明显提升';
  const { ad = 0, ap = 0, crit = 0, as = 0, armor = 0, mr = 0, hp = 0 } = stats;
  const gains = [
    ad >= 35 && '物理攻击',
    ap >= 45 && '法术强度',
    (crit > 0 || as >= 0.2) && '攻速暴击',
    (armor >= 35 || mr >= 35 || hp >= 300) && '坦度血量',
  ].filter(Boolean);
  return gains.length > 0 ? `补足了${gains.slice(0, 2).join('和')}` : '装备已经成型';
}
