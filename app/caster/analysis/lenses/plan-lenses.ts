import { debate, type LensExchange, type LensView } from '#app/caster/analysis/lenses/lens';
import { heroSkillName, ULTIMATE_SLOT } from '#app/caster/facts/hero-facts';
import { bestOf } from '#app/caster/facts/ranking';
import { describeStanding, labelTeamComp, levelSixGist } from '#app/caster/facts/wording';
import { and } from '#app/caster/lines/bank';
import type { PLAYBOOK_DEBATES } from '#app/caster/lines/debates';
import type { Moment } from '#app/caster/moment';
import type { PlayTeam } from '#core/model/basics';

/* How each team means to win. */

type Side = ReturnType<typeof describeSide>;

const PHASES = [
  {
    untilSec: 360,
    name: '前期发育',
    verdict: (blue: Side, red: Side) =>
      `看${blue.hero}能不能把线权变成第一份资源${and(blue.spike && `到了六级——${blue.spike}——就更好打`)}，${red.team}要围着${red.hero}稳住。`,
  },
  {
    untilSec: 780,
    name: '中期争资源',
    verdict: (blue: Side, red: Side) =>
      `视野，再加两个大招：${blue.hero}的${blue.ultimate}，${red.hero}的${red.ultimate}。`,
  },
  {
    untilSec: Infinity,
    name: '后期决胜',
    verdict: (blue: Side, red: Side) =>
      `一波团。看是${blue.hero}的${blue.ultimate}先到，还是${red.hero}先开起来。`,
  },
];

export function playbookDebate(view: LensView): LensExchange | undefined {
  const { blueDragons, redDragons } = view.moment.hud;
  const topic = topicOf(view.moment);
  if (!topic || !view.isNew(`pb_${topic}`, 110)) return undefined;
  return { turns: debate(view, topic, { dragonScore: `${blueDragons}比${redDragons}` }) };
}

export function winCondition({ moment, style, narrative }: LensView): LensExchange | undefined {
  const { name, verdict } = PHASES.find(({ untilSec }) => moment.nowSec < untilSec)!;
  if (moment.roster.length < 4 || !narrative.consumeMilestone(`draft_qa_${name}`)) return undefined;
  const [blue, red] = [describeSide(moment, 'blue'), describeSide(moment, 'red')];
  const clash = `${blue.team}的${blue.label}对${red.team}的${red.label}`;
  const question =
    style === 'storyteller'
      ? `书到${name}，${clash}，敢问墨渊先生，胜负手何在？`
      : `${name}，${clash}，${describeStanding(moment)}，墨渊你看关键在哪？`;
  return {
    turns: [
      ['lingxi', 'calm', question],
      ['moyuan', 'calm', verdict(blue, red)],
      ['xuanxiao', 'hype', style === 'tactical' ? '控住河道，大招留给对面核心！' : '那就下一波团见真章！'],
    ],
  };
}

function topicOf({ nowSec, hud, map, goldGap }: Moment): keyof typeof PLAYBOOK_DEBATES | undefined {
  const isBaronNear = map.pits.length >= 2 && (hud.baronRespawnSec ?? 999) <= 25 && nowSec >= 1080;
  // Before the baron's time its pit holds the pioneer.
  const isPioneers = hud.units.some(
    ({ kind, alive, name }) => kind === 'monster' && alive && name.includes('先锋'),
  );
  if (isBaronNear && !isPioneers && goldGap) return 'baron_bait';
  const isSoulOpen = !hud.spectateAnalytics?.dragonSoulTeam;
  if (isSoulOpen && Math.max(hud.blueDragons, hud.redDragons) >= 3) return 'dragon_soul_point';
  if (goldGap === undefined) return undefined;
  if (nowSec < 480 && goldGap >= 1600)
    return Math.floor(nowSec / 90) % 2 === 0 ? 'early_snowball' : 'early_mitigate';
  return nowSec >= 300 && goldGap < 1000 ? 'mid_deadlock' : undefined;
}

function describeSide(moment: Moment, side: PlayTeam) {
  const heroes = moment.roster.filter(({ team }) => team === side);
  const key = bestOf(heroes, ({ kills, cs }) => 3 * kills + cs / 15);
  const ultimate = heroSkillName(key?.heroId, ULTIMATE_SLOT);
  return {
    team: moment.teamName(side),
    label: labelTeamComp(heroes.map(({ heroId }) => heroId)),
    hero: key ? moment.nameOf(key) : '核心',
    spike: levelSixGist(key?.heroId),
    ultimate: ultimate ? `【${ultimate}】` : '大招',
  };
}
