import type { CasterDirector } from '#app/caster/caster-director';
import type { Turn } from '#app/caster/desk/exchange';
import { firstBigItemName, hpPercent } from '#app/caster/facts/hero-facts';
import { bestOf } from '#app/caster/facts/ranking';
import { describeGoldLead, describeRecord, describeStanding, drawSignature } from '#app/caster/facts/wording';
import { type Draw, drawFrom } from '#app/caster/lines/bank';
import { ANSWER_LINES } from '#app/caster/lines/chat-lines';
import type { DiscourseMemory } from '#app/caster/memory/discourse-memory';
import type { Hero, Moment } from '#app/caster/moment';
import { getHeroCommentaryKit } from '#catalog/heroes/hero-commentary';

interface Asked {
  text: string;
  moment: Moment;
  discourse: DiscourseMemory;
  draw: Draw<typeof ANSWER_LINES>;
  standing: Record<'score' | 'goldPhrase', string>;
}

interface Rule {
  id: string;
  words: RegExp;
  answer(asked: Asked): Turn[] | undefined;
  maxAgeMs?: number;
}

const ANSWER_GAP_MS = 6000;
const KIT_WORDS = /技能|大招|连招|怎么玩|机制|被动/;

/** The first that has an answer gives it. The lead caster has a hero's name, so a jinx goes before the heroes. */
const RULES: readonly Rule[] = [
  { id: 'qa_jinx', words: /毒奶|闭嘴|预言|乌鸦嘴|木鱼|jinx/i, answer: jinx },
  { id: 'qa_hero', words: /./, answer: aboutHero },
  { id: 'qa_jinx', words: /玄霄/, answer: jinx },
  { id: 'qa_mvp', words: /mvp|最肥|谁c|carry|核心|大腿|输出/i, answer: mostValuable },
  { id: 'qa_win', words: /赢|胜率|优势|经济|局势|谁强|who|edge/i, answer: whoWins },
  { id: 'qa_next', words: /下波|节奏|大龙|灵龙|先锋|怎么打|next|macro/i, answer: nextPlay },
  {
    id: 'qa_cheer',
    words: /666|翻盘|牛|帅|绝了|秀|加油|起飞/,
    answer: ({ draw, standing }) => [['xuanxiao', 'hype', draw('qa_cheer', standing)]],
    maxAgeMs: 9000,
  },
];

/** Answers whether the desk takes the message up. */
export function answerViewer(desk: CasterDirector, text: string): boolean {
  const { state, wallMs } = desk;
  const moment = state.latest;
  if (!text || !moment || moment.hud.winner || !desk.canBroadcast() || desk.instantReplay) return false;
  if (wallMs - state.lastViewerReplyWallMs < ANSWER_GAP_MS) return false;
  if (desk.localLlmOnline) {
    desk.writer.queueOrDispatchLocal4b(moment, {
      event: 'viewer_qa',
      detail: `直播间观众发弹幕提问/吐槽：${text}`,
      zone: moment.describeLiveZoneZh(moment.camera),
      priority: 3,
      viewerQuestion: text,
    });
  } else if (!answerByRule(desk, moment, text)) return false;
  state.lastViewerReplyWallMs = wallMs;
  return true;
}

function answerByRule({ state, queue }: CasterDirector, moment: Moment, text: string): boolean {
  const { hud, nowSec } = moment;
  const standing = { score: `${hud.blueKills}比${hud.redKills}`, goldPhrase: describeStanding(moment) };
  const asked = {
    text,
    moment,
    standing,
    discourse: state.discourse,
    draw: drawFrom(ANSWER_LINES, state.discourse, nowSec * 1000),
  };
  for (const { id, words, answer, maxAgeMs = 10_000 } of RULES) {
    const turns = words.test(text) && answer(asked);
    if (!turns) continue;
    const key = `${id}_${Math.round(nowSec)}`;
    queue.enqueueSequence(
      turns.map(([casterId, emotion, line], turn) => ({
        ...{
          casterId,
          emotion,
          text: line,
          priority: 2,
          key: `${key}_${turn + 1}`,
          maxAgeMs: maxAgeMs + 3000 * turn,
        },
        // Without a headline it would be thrown away whenever somebody is speaking.
        headlineKey: turn === 0 ? key : undefined,
      })),
    );
    return true;
  }
  return false;
}

function jinx({ draw, standing }: Asked): Turn[] {
  return [
    ['xuanxiao', 'hype', draw('qa_jinx_1', standing)],
    ['lingxi', 'calm', draw('qa_jinx_2', standing, 1)],
  ];
}

function aboutHero({ text, moment, draw }: Asked): Turn[] | undefined {
  const unit = moment.roster.find((hero) => text.includes(hero.name) || text.includes(moment.nameOf(hero)));
  if (!unit) return undefined;
  const kit = getHeroCommentaryKit(unit.heroId);
  const [hero, state, form] = [
    moment.nameOf(unit),
    whereabouts(moment, unit),
    `${unit.level}级${describeRecord(unit)}`,
  ];
  if (kit && KIT_WORDS.test(text)) {
    const lesson = `${hero}的被动是【${kit.passiveName}】：${kit.passiveNoteZh}连招是${kit.signatureComboZh}。`;
    return [['lingxi', 'calm', `${lesson}现在${form}，${state}。`]];
  }
  const touch = kit && `招牌是${kit.comboTrigger.comboNameZh}`;
  const facts = { hero, state, touch, form: `${form}，${unit.cs}刀`, item: firstBigItemName(unit) };
  return [['lingxi', 'calm', draw('qa_hero', facts)]];
}

function whereabouts(moment: Moment, hero: Hero): string {
  if (!hero.alive) return '正在等复活';
  return hero.visible ? `在${moment.describeLiveZoneZh(hero)}，${hpPercent(hero)}%的血` : '人在迷雾里';
}

function mostValuable({ moment, draw, discourse }: Asked): Turn[] | undefined {
  const best = bestOf(
    moment.roster,
    ({ kills, assists, deaths, damageToHeroes = 0 }) =>
      3 * kills + assists - 2 * deaths + damageToHeroes / 2500,
  );
  if (!best) return undefined;
  const damage = Math.round(best.damageToHeroes ?? 0);
  const facts = {
    ...{ team: moment.teamName(best.team), hero: moment.nameOf(best), level: best.level },
    record: describeRecord(best),
    damage: damage >= 1200 ? `打了${damage}伤害` : undefined,
    cue: drawSignature(discourse, best, moment),
  };
  return [['lingxi', 'hype', draw('qa_mvp', facts)]];
}

function whoWins({ moment, draw, standing }: Asked): Turn[] {
  const { blueTowers, redTowers, blueDragons, redDragons } = moment.hud;
  const leader = moment.goldGap === undefined ? 'even' : describeGoldLead(moment).leader;
  const verdict =
    leader === 'even' ? '下一波正面团说了算' : `${moment.teamName(leader)}守好视野不被抓，赢面更大`;
  const facts = {
    ...standing,
    verdict,
    towers: `${blueTowers}比${redTowers}`,
    dragons: `${blueDragons}比${redDragons}`,
  };
  return [['moyuan', 'calm', draw('qa_win', facts)]];
}

function nextPlay({ moment: { hud, map }, draw, standing }: Asked): Turn[] {
  const { baronRespawnSec = 999, dragonRespawnSec = 999, blueDragons, redDragons } = hud;
  const due = (leftSec: number) => (leftSec <= 1 ? '已经刷新' : `还有${Math.ceil(leftSec)}秒刷新`);
  const pointOf = (): string => {
    if (map.pits.length < 2) return '先把兵线推过去，再找机会磨塔';
    if (baronRespawnSec <= 45) return `大龙坑${due(baronRespawnSec)}，先占住那里的视野`;
    if (dragonRespawnSec <= 45)
      return `小龙${due(dragonRespawnSec)}，龙数${blueDragons}比${redDragons}，得提前落位`;
    return '抢中路线权，把视野铺进河道，等下一条龙';
  };
  return [['moyuan', 'calm', draw('qa_next', { ...standing, point: pointOf() })]];
}
