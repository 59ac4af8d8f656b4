/*
 * Looks for one match-wide topic and turns it into a short exchange between the casters. The
 * finders run in list order, and the first one that returns a Story ends the search; its turns are
 * then keyed and handed to talk. A finder gives undefined when its conditions fail. Finding is not
 * free of side effects: a finder may take its topic in the shared discourse memory or write a key
 * into the match state before anything is spoken. The plain conditions therefore stand ahead of
 * those steps.
 */
import type { CasterDirector } from '#app/caster/caster-director';
import { type Turn, talk } from '#app/caster/desk/exchange';
import { firstBigItemName } from '#app/caster/facts/hero-facts';
import { bestOf } from '#app/caster/facts/ranking';
import { describeGoldLead, describeRecord, signatureOf } from '#app/caster/facts/wording';
import { type MatchState, praiseOf } from '#app/caster/match-state';
import type { Moment } from '#app/caster/moment';
import { type Draw, drawFrom } from '#app/caster/script/bank';
import type { CasterScript } from '#app/caster/script/script';
import type { PlayTeam } from '#core/model/basics';

interface Story {
  name: string;
  /** Ends the keys of the lines; by default the time. */
  suffix?: string;
  turns: Turn[];
  /**
   * Falls back to 1 when the story is unpacked; the two more urgent topics set 2.
   */
  priority?: number;
  maxAgeMs?: number;
}

type StoryFinder = (
  state: MatchState,
  moment: Moment,
  draw: Draw<CasterScript['macroLines']>,
) => Story | undefined;

/**
 * The order is the ranking. macroTempo takes no topic and stores no key, so with a large gold gap
 * it fits on call after call; placed higher, it would keep the finders below it from being asked.
 */
const STORY_FINDERS: readonly StoryFinder[] = [
  baronPowerplay,
  deathCrisis,
  vision,
  carrySpotlight,
  macroTempo,
];
/** All other topics lead to turrets and dragons, which nobody fights for in the shrinking ring. */
const RING_STORY_FINDERS: readonly StoryFinder[] = [carrySpotlight];

/** Talks about the match as a whole, using the first of its topics that applies. */
export function tryNarrateMacroStoryline(desk: CasterDirector, moment: Moment): boolean {
  const draw = drawFrom(moment.script.macroLines, desk.state.discourse, moment.nowSec);
  for (const find of moment.hud.royaleZone ? RING_STORY_FINDERS : STORY_FINDERS) {
    const story = find(desk.state, moment, draw);
    if (!story) continue;
    // The fallback suffix is the rounded second. At 905.4 s a deathCrisis story, having one turn,
    // gets the key dc_905, while a bpp story with two turns gets the turn number between bpp and
    // 905, so its keys differ.
    const { name, suffix = Math.round(moment.nowSec), turns, priority = 1, maxAgeMs = 10_000 } = story;
    // The result of talk is final. If it reports false, the remaining finders are not tried,
    // although the chosen one may already have taken its topic.
    return talk(desk, turns, {
      keyOf: (turn) => `${name}${turns.length > 1 ? `_${turn}` : ''}_${suffix}`,
      priority,
      maxAgeMs,
      stepMs: 3000,
    });
  }
  return false;
}

function baronPowerplay(...[{ discourse }, moment, draw]: Parameters<StoryFinder>): Story | undefined {
  const play = moment.hud.spectateAnalytics?.baronPowerplay;
  if (!play || play.remainSec <= 0 || play.goldDiffDelta < 800 || moment.goldGap === undefined)
    return undefined;
  // Asked after the plain tests, so a powerplay that is over or earned less than 800 gold does not
  // touch the topic.
  if (!discourse.takeTopic('baron_powerplay', moment.nowSec, 45)) return undefined;
  const facts = { ...moment.sidesOf(play.team), goldText: moment.script.words.gold(play.goldDiffDelta) };
  const turns: Turn[] = [
    ['moyuan', 'hype', draw('baronPowerplayAnalyst', facts)],
    ['lingxi', 'tension', draw('baronPowerplayFemale', facts)],
  ];
  return { name: 'bpp', turns, priority: 2, maxAgeMs: 11_000 };
}

function deathCrisis(...[{ discourse }, moment, draw]: Parameters<StoryFinder>): Story | undefined {
  const { roster, nowSec } = moment;
  // Counts the dead who stay away for at least 12 more seconds. Respawn times of 30, 14 and 5 give
  // 2, because the third hero is back too soon to matter.
  const deadOf = (side: PlayTeam) =>
    roster.filter(({ team, alive, respawnSec }) => team === side && !alive && respawnSec >= 12).length;
  const [blue, red] = [deadOf('blue'), deadOf('red')];
  // The short circuit matters: takeTopic is reached only from 660 s on and with two or more long
  // deaths on one side.
  if (nowSec < 660 || Math.max(blue, red) < 2 || !discourse.takeTopic('death_crisis', nowSec, 55))
    return undefined;
  // The sides are seen from the team with fewer dead, while countStr is the larger count, the
  // losses of the other team. Blue 1 and red 3 gives blue with a count of 3. On a tie the choice
  // falls to red.
  const text = draw('lateDeathCrisisLead', {
    ...moment.sidesOf(red > blue ? 'blue' : 'red'),
    countStr: Math.max(blue, red),
    nextObj: nextObjective(moment, 20, 20),
    clock: moment.script.words.clock(nowSec),
  });
  return { name: 'dc', turns: [['xuanxiao', 'tension', text]], priority: 2 };
}

function vision(...[{ discourse }, moment, draw]: Parameters<StoryFinder>): Story | undefined {
  // Without analytics both counts are 0, which the minimum of four wards below turns into no
  // story. Counts of 3 and 1 are enough to go on; 5 and 4 are too close.
  const { blueWards: blue = 0, redWards: red = 0 } = moment.hud.spectateAnalytics ?? {};
  // In the view of one team, few of the other team's wards are visible.
  if (blue + red < 4 || Math.abs(blue - red) < 2 || moment.hud.fogViewMode !== 'all') return undefined;
  if (!discourse.takeTopic('vision', moment.nowSec, 65)) return undefined;
  const facts = { ...moment.sidesOf(blue > red ? 'blue' : 'red'), countStr: Math.max(blue, red) };
  const turns: Turn[] = [
    ['lingxi', 'calm', draw('visionControlLead', facts)],
    ['moyuan', 'calm', draw('visionControlFollow', { nextObj: nextObjective(moment, 60) })],
  ];
  return { name: 'vis', turns };
}

function carrySpotlight(...[state, moment, draw]: Parameters<StoryFinder>): Story | undefined {
  // Kills weigh most, yet assists can decide. Five kills, one death and four assists make 15 + 4 -
  // 2 = 17, and three kills, no deaths and nine assists make 18, so the second hero is chosen.
  const carry = bestOf(
    moment.roster.filter(({ kills, deaths }) => kills >= 3 && deaths <= 2),
    ({ kills, assists, deaths }) => 3 * kills + assists - 2 * deaths,
  );
  // The key changes with every second kill, or when another hero takes over. Hero 7 has the key
  // 7:2 at four and at five kills and 7:3 at six, so the fifth kill brings no new spotlight.
  const key = carry && `${carry.id}:${Math.floor(carry.kills / 2)}`;
  if (!carry || !key || key === state.lastCarrySpotlightKey) return undefined;
  // Stored as soon as the story is found, so the same key is refused on the next call whether or
  // not the lines were aired.
  state.lastCarrySpotlightKey = key;
  const { words } = moment.script;
  const cue = signatureOf(carry, moment, state.recentTranscript);
  // The shrinking ring has no minions.
  const figures = carry.cs > 0 ? words.farmed(carry.cs) : words.dealt(Math.round(carry.damageToHeroes ?? 0));
  const facts = {
    ...moment.sidesOf(carry.team),
    hero: moment.nameOf(carry),
    kdaFrag: describeRecord(moment.script, carry),
    itemName: firstBigItemName(carry),
    detail: cue ? words.clause(cue) : figures,
  };
  // Passed along with the lead's turn instead of being run here, so that the prediction belongs to
  // a line that was said. It names lingxi because she speaks that turn.
  const praise = () => {
    state.activePrediction = praiseOf(moment, carry, 'lingxi');
  };
  const turns: Turn[] = [
    ['lingxi', 'hype', draw('carrySpotlightLead', facts), praise],
    ['moyuan', 'calm', draw('carrySpotlightCounter', facts)],
  ];
  return { name: 'mvp', suffix: key, turns };
}

function macroTempo(...[, moment, draw]: Parameters<StoryFinder>): Story | undefined {
  // An unknown gold gap counts as 0 and so fails the minimum of 1400 below.
  const { nowSec, hud, goldGap = 0 } = moment;
  if (nowSec < 180 || goldGap < 1400) return undefined;
  const { leader, phrase: goldPhrase } = describeGoldLead(moment);
  // Tower lead from the view of the team that leads in gold. With 3 blue and 5 red towers and red
  // ahead in gold, (3 - 5) * -1 gives 2, so the gold was converted. Level towers count as
  // unconverted.
  const towerLead = (hud.blueTowers - hud.redTowers) * (leader === 'blue' ? 1 : -1);
  const { words } = moment.script;
  const converted = words.tempo[towerLead > 0 ? 'converted' : 'unconverted'];
  // Covers the time before 840 s: laning up to 360 s, then the wording by tower lead. From 840 s
  // on, the late wording replaces both.
  const early = nowSec >= 360 ? converted : words.tempo.laning;
  const facts = {
    clock: words.clock(nowSec),
    scoreFrag: words.score(hud.blueKills, hud.redKills),
    countStr: words.score(hud.blueTowers, hud.redTowers),
    goldPhrase,
    detail:
      nowSec >= 840 ? words.tempo[moment.missing.includes('dragons') ? 'lateWithoutPits' : 'late'] : early,
  };
  const turns: Turn[] = [
    ['moyuan', 'calm', draw('macroTempoAnalyst', facts)],
    ['lingxi', 'calm', draw('macroTempoReply', { nextObj: nextObjective(moment, 75) })],
  ];
  return { name: 'mac', turns };
}

/**
 * The order of the tests is the preference: baron goes before a dragon when both are due, and a
 * turret is the answer when neither is. Where dragons are missing, the turret is returned before
 * baron is looked at. Left out, the dragon limit is Infinity, so a caller that wants a near dragon
 * has to pass one.
 */
function nextObjective(moment: Moment, baronWithinSec: number, dragonWithinSec = Infinity): string {
  const { nextTurret } = moment.script.words;
  if (moment.missing.includes('dragons')) return nextTurret;
  if (moment.isBaronDue(baronWithinSec)) return '九渊大龙';
  if (!moment.isDragonDue(dragonWithinSec)) return nextTurret;
  return moment.isSoulTaken ? '远古巨龙' : '元素灵龙';
}
