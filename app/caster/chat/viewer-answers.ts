/*
 * Lets the casters answer a viewer's message about the match. answerViewer checks that an answer
 * is possible now and that the last one is long enough ago, then hands the message to the language
 * model if it is online, or else tries the rules in order. The rule functions share one Asked
 * object and return turns under ids, which answerByRule queues as one sequence. A true result
 * means that an answer was requested or queued, not that it has been spoken.
 */
import type { CasterDirector } from '#app/caster/caster-director';
import { findName } from '#app/caster/chat/names-in-text';
import type { Turn } from '#app/caster/desk/exchange';
import { firstBigItemName, hpPercent } from '#app/caster/facts/hero-facts';
import { bestOf } from '#app/caster/facts/ranking';
import { describeGoldLead, describeRecord, describeStanding, signatureOf } from '#app/caster/facts/wording';
import type { Hero, Moment } from '#app/caster/moment';
import { type Draw, drawFrom } from '#app/caster/script/bank';
import type { CasterScript } from '#app/caster/script/script';

interface Asked {
  text: string;
  moment: Moment;
  draw: Draw<CasterScript['answerLines']>;
  standing: Record<'score' | 'goldPhrase', string>;
}

/** The lines of an answer, each under a key of its own. */
type Answer = Record<string, Turn>;

/**
 * A rule whose `answer` returns undefined is passed over, and the search goes on with the next
 * one.
 */
interface Rule {
  /** The list of words of which the message must contain one; without a list, any message matches. */
  words?: keyof CasterScript['viewerWords'];
  answer(asked: Asked): Answer | undefined;
  maxAgeMs?: number;
}

const ANSWER_GAP_MS = 6000;

/**
 * The first rule with a reply is used. The lead caster has a hero's name, so jokes about casters are
 * checked before heroes.
 */
const RULES: readonly Rule[] = [
  { words: 'jinx', answer: jinx },
  { answer: aboutHero },
  { words: 'leadCaster', answer: jinx },
  { words: 'mvp', answer: mostValuable },
  { words: 'win', answer: whoWins },
  { words: 'next', answer: nextPlay },
  {
    words: 'cheer',
    answer: ({ draw, standing }) => ({ qa_cheer: ['xuanxiao', 'hype', draw('qa_cheer', standing)] }),
    maxAgeMs: 9000,
  },
];

/** Returns whether the casters respond to the message. */
export function answerViewer(desk: CasterDirector, text: string): boolean {
  const { state, wallMs } = desk;
  const moment = state.latest;
  // Every interruption clears `state.latest`, so questions are refused until a new moment has been
  // stored.
  if (!text || !moment || moment.hud.winner || !desk.canBroadcast() || desk.instantReplay) return false;
  if (wallMs - state.lastViewerReplyWallMs < ANSWER_GAP_MS) return false;
  if (desk.localLlmOnline) {
    desk.writer.queueOrDispatchLocal4b(moment, {
      event: 'viewer_qa',
      detail: desk.script.briefs.viewer + text,
      zone: moment.zoneNameAt(moment.camera),
      priority: 3,
      viewerQuestion: text,
    });
  } else if (!answerByRule(desk, moment, text)) return false;
  // Reached only when the message was accepted; one that no rule can answer does not start the
  // gap.
  state.lastViewerReplyWallMs = wallMs;
  return true;
}

function answerByRule({ state, queue, script }: CasterDirector, moment: Moment, text: string): boolean {
  const { hud, nowSec } = moment;
  const standing = {
    score: script.words.score(hud.blueKills, hud.redKills),
    goldPhrase: describeStanding(moment),
  };
  const asked = {
    text,
    moment,
    standing,
    draw: drawFrom(script.answerLines, state.discourse, nowSec * 1000),
  };
  for (const { words, answer, maxAgeMs = 10_000 } of RULES) {
    // False if the words do not match, undefined if the rule has nothing to say; both lead on to
    // the next rule.
    const lines = (!words || script.viewerWords[words].test(text)) && answer(asked);
    if (!lines) continue;
    // The turns keep the order in which the answer lists its keys. Each later turn may wait 3
    // seconds longer, since it follows the others: 10 and 13 seconds for the two jinx lines.
    queue.enqueueSequence(
      Object.entries(lines).map(([id, [casterId, emotion, line]], turn) => ({
        casterId,
        emotion,
        text: line,
        priority: 2,
        key: `${id}_${Math.round(nowSec)}`,
        maxAgeMs: maxAgeMs + 3000 * turn,
        // Otherwise the reply would be dropped whenever somebody is speaking.
        headlineKey: turn === 0 ? `${id}_${Math.round(nowSec)}` : undefined,
      })),
    );
    return true;
  }
  return false;
}

function jinx({ draw, standing }: Asked): Answer {
  return {
    qa_jinx_1: ['xuanxiao', 'hype', draw('qa_jinx_1', standing)],
    qa_jinx_2: ['lingxi', 'calm', draw('qa_jinx_2', standing, 1)],
  };
}

/**
 * Matches a hero by its own name or by the one that nameOf gives. If a message mentions two
 * heroes, the first in the roster is the subject, not the first in the text.
 */
function aboutHero({ text, moment, draw }: Asked): Answer | undefined {
  const { script } = moment;
  const { words, remarks } = script;
  const unit = moment.roster.find((hero) =>
    [hero.name, moment.nameOf(hero)].some((name) => findName(text, name) >= 0),
  );
  if (!unit) return undefined;
  const key = `qa_hero_${unit.id}`;
  const known = script.heroTalk(unit.heroId);
  const { level, cs } = unit;
  const [hero, state, record] = [
    moment.nameOf(unit),
    whereabouts(moment, unit),
    describeRecord(script, unit),
  ];
  // A question about skills needs the hero's talk entry; without one, the general line below is
  // used, with `touch` undefined.
  if (known && script.viewerWords.skills.test(text)) {
    const { passive, passiveNote: note, comboLine: combo } = known;
    const form = words.leveledRecord({ level, record });
    return { [key]: ['lingxi', 'calm', remarks.kitLesson({ hero, passive, note, combo, form, state })] };
  }
  const touch = known && words.signature(known.combo);
  const form = words.form({ level, record, cs });
  const facts = { hero, state, touch, form, item: firstBigItemName(unit) };
  return { [key]: ['lingxi', 'calm', draw('qa_hero', facts)] };
}

function whereabouts(moment: Moment, hero: Hero): string {
  const { words } = moment.script;
  if (!hero.alive) return words.respawning;
  // Place and health are told only of a visible hero, so the answer does not reveal where an
  // unseen one is.
  return hero.visible ? words.seen({ zone: moment.zoneNameAt(hero), hpPct: hpPercent(hero) }) : words.unseen;
}

function mostValuable({ moment, draw }: Asked): Answer | undefined {
  // 2500 damage weighs as much as one assist: 6 kills, 4 assists, 2 deaths and 15,000 damage give
  // 18 + 4 - 4 + 6 = 24. Missing damage counts as 0.
  const best = bestOf(
    moment.roster,
    ({ kills, assists, deaths, damageToHeroes = 0 }) =>
      3 * kills + assists - 2 * deaths + damageToHeroes / 2500,
  );
  if (!best) return undefined;
  const damage = Math.round(best.damageToHeroes ?? 0);
  const facts = {
    team: moment.teamName(best.team),
    hero: moment.nameOf(best),
    level: best.level,
    record: describeRecord(moment.script, best),
    damage: moment.knowsTotals && damage >= 1200 ? moment.script.words.dealt(damage) : undefined,
    cue: signatureOf(best, moment),
  };
  return { qa_mvp: ['lingxi', 'hype', draw('qa_mvp', facts)] };
}

function whoWins({ moment, draw, standing }: Asked): Answer {
  const { blueTowers, redTowers, blueDragons, redDragons } = moment.hud;
  const { words } = moment.script;
  // An unknown gold gap is treated like an even match, so no team is named as the favourite.
  const leader = moment.goldGap === undefined ? 'even' : describeGoldLead(moment).leader;
  const verdict = leader === 'even' ? words.openVerdict : words.verdict(moment.teamName(leader));
  const facts = {
    ...standing,
    verdict,
    towers: words.score(blueTowers, redTowers),
    dragons: words.score(blueDragons, redDragons),
  };
  return { qa_win: ['moyuan', 'calm', draw('qa_win', facts)] };
}

function nextPlay({ moment: { hud, isClassicMap, isSoulTaken, script }, draw, standing }: Asked): Answer {
  // A missing timer becomes 999, which is beyond the 45-second limit, so that objective is not
  // mentioned.
  const { baronRespawnSec = 999, dragonRespawnSec = 999, blueDragons, redDragons } = hud;
  const { point } = script.words;
  // The order sets the priority: with the baron due in 40 seconds and the dragon in 10, the baron
  // is named. If neither is near, the map type decides.
  const pointOf = (): string => {
    if (hud.royaleZone) return point.ring;
    if (baronRespawnSec <= 45) return point.baron(baronRespawnSec);
    if (dragonRespawnSec <= 45 && isSoulTaken) return point.elder(dragonRespawnSec);
    if (dragonRespawnSec <= 45)
      return point.dragon({ leftSec: dragonRespawnSec, blue: blueDragons, red: redDragons });
    return isClassicMap ? point.river : point.towers;
  };
  return { qa_next: ['moyuan', 'calm', draw('qa_next', { ...standing, point: pointOf() })] };
}
