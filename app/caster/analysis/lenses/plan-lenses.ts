/*
 * Talks about the larger plans of both teams in two ways. One lens maps the state of the match to
 * the topic of a scripted debate, and the other asks once in each phase how the teams can win,
 * with a verdict built from both line-ups. Neither names a single event, so their topics rest on
 * time, gold, dragons and the chosen heroes.
 */
import { debate, type LensExchange, type LensView } from '#app/caster/analysis/lenses/lens';
import { heroSkillName } from '#app/caster/facts/hero-facts';
import { bestOf } from '#app/caster/facts/ranking';
import { describeStanding, labelTeamComp } from '#app/caster/facts/wording';
import type { Moment } from '#app/caster/moment';
import type { CasterScript } from '#app/caster/script/script';
import type { PlayTeam } from '#core/model/basics';
import { ULTIMATE_SLOT } from '#core/model/unit-command';

/* Lenses for how each team plans to win. */

const PHASES = [
  { id: 'early', untilSec: 360 },
  { id: 'mid', untilSec: 780 },
  { id: 'late', untilSec: Infinity },
] as const;

export function playbookDebate(view: LensView): LensExchange | undefined {
  const { blueDragons, redDragons } = view.moment.hud;
  const topic = topicOf(view.moment);
  const key = topic && view.newKey(`pb_${topic}`, 110);
  if (!key) return undefined;
  return {
    key,
    turns: debate(view, topic, { dragonScore: view.moment.script.words.score(blueDragons, redDragons) }),
  };
}

export function winCondition({ moment, style, narrative }: LensView): LensExchange | undefined {
  // The last phase has no end, so a match is found for any time. The limits belong to the later
  // phase: 360 seconds is already mid.
  const { id } = PHASES.find(({ untilSec }) => moment.nowSec < untilSec)!;
  // The closing ring is won by surviving, not by lanes and objectives.
  if (moment.hud.royaleZone || moment.roster.length < 4) return undefined;
  const key = `draft_qa_${id}`;
  // Spent only after the mode and the roster have passed, so a match that is still filling up does
  // not lose its question.
  if (!narrative.consumeMilestone(key)) return undefined;
  const { phasePlans, remarks, words } = moment.script;
  const { name: phase, verdict } = phasePlans[id];
  const [blue, red] = [describeSide(moment, 'blue'), describeSide(moment, 'red')];
  const clash = words.clash({
    blue: blue.team,
    blueComp: blue.label,
    red: red.team,
    redComp: red.label,
  });
  const question =
    style === 'storyteller'
      ? remarks.winQuestionStory({ phase, clash })
      : remarks.winQuestion({ phase, clash, standing: describeStanding(moment) });
  return {
    key,
    turns: [
      ['lingxi', 'calm', question],
      ['moyuan', 'calm', verdict(blue, red, !moment.missing.includes('dragons'))],
      [
        'xuanxiao',
        'hype',
        remarks[style === 'tactical' && moment.isClassicMap ? 'winAnswerTactical' : 'winAnswer'],
      ],
    ],
  };
}

function topicOf(moment: Moment): keyof CasterScript['debates'] | undefined {
  const { nowSec, hud, goldGap, isClassicMap } = moment;
  // The order sets the priority, with the most urgent objective first. A gap of 0 or an unknown
  // one gives nobody a reason to bait, so it falls through.
  if (moment.isBaronDue(25) && goldGap) return 'baron_bait';
  if (!moment.isSoulTaken && Math.max(hud.blueDragons, hud.redDragons) >= 3) return 'dragon_soul_point';
  if (goldGap === undefined) return undefined;
  // Takes turns every 90 seconds between the view of the leader and that of the team behind: 200
  // seconds gives 2 and the first, 300 gives 3 and the second.
  if (nowSec < 480 && goldGap >= 1600)
    return Math.floor(nowSec / 90) % 2 === 0 ? 'early_snowball' : 'early_mitigate';
  return isClassicMap && nowSec >= 300 && goldGap < 1000 ? 'mid_deadlock' : undefined;
}

function describeSide(moment: Moment, side: PlayTeam) {
  const { script } = moment;
  const heroes = moment.roster.filter(({ team }) => team === side);
  // Finds the hero the plan depends on: 4 kills and 90 cs score 12 + 6 = 18. A side without heroes
  // has none, and general words stand in below.
  const key = bestOf(heroes, ({ kills, cs }) => 3 * kills + cs / 15);
  const ultimate = heroSkillName(key?.heroId, ULTIMATE_SLOT);
  return {
    team: moment.teamName(side),
    label: labelTeamComp(
      script,
      heroes.map(({ heroId }) => heroId),
    ),
    hero: key ? moment.nameOf(key) : script.words.coreHero,
    ultimate: ultimate ? script.words.named(ultimate) : script.words.ultimate,
  };
}
