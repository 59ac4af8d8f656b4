/*
 * Shapes what the language model is told and tidies what it answers. The scoreboard part is built
 * by a function whose return type the request extends, so the two can't drift apart. The request
 * builder spreads that part into each request and quotes earlier lines for context. On the way
 * back, the line writer passes the model's turns through the sanitizer before it checks their
 * language and facts.
 */
import type { ActiveCasterLine } from '#app/caster/desk/caster-line';
import { CASTER_PERSONAS } from '#app/caster/desk/personas';
import type { CasterScript } from '#app/caster/script/script';
import type { CasterTurn } from '#battle/services/local-ai-client';
import type { PlayTeam } from '#core/model/basics';

export const LLM_SOURCE = 'local-4b-llm';

export type ScenePhase = 'fountain_start' | 'lv1_setup' | 'live_combat' | 'peaceful_farm';
export type BroadcastMode = 'opening_chat' | 'match_recap' | 'burst_combat' | 'desk_flow';

/** A moment of the match, worded for the language model. */
export interface CasterLlmRequest extends ReturnType<typeof describeScoreboard> {
  style: string;
  phase: 'early' | 'mid' | 'late';
  scenePhase: ScenePhase;
  combatActive: boolean;
  minionsInLane: boolean;
  minHeroHpPct: number;
  goldDiff: number;
  goldTrend2m: number;
  zone: string;
  event: string;
  eventDetail: string;
  cameraHeroes: CasterCameraHero[];
  rosterHeroNames: string[];
  laneBoard?: string[];
  summonerAlerts?: string[];
  objectiveClock: string;
  analysisGoal?: string;
  dialoguePattern?: string;
  killerName?: string;
  victimName?: string;
  killSkillName?: string;
  escaped?: boolean;
  isMatchOver?: boolean;
  broadcastMode: BroadcastMode;
  maxTurns: number;
  storyChain?: string[];
  futureTimeline?: string[];
  prevDialogue: string[];
  itemNotes?: string[];
  tacticalSignals?: string[];
  tierKey?: string;
  tierTitle?: string;
  storyline: string;
  recentLines: string[];
  viewerQuestion?: string;
}

export interface CasterCameraHero {
  hero: string;
  player: string;
  persona: string;
  team: string;
  role: string;
  lv: number;
  hpPct: number;
  kda: string;
  cs: number;
  gold: number;
  ultReady: boolean;
  flashCd: number;
  hasTp?: boolean;
  skills: string[];
}

type Tally = Record<`${PlayTeam}${'Kills' | 'Towers' | 'Dragons'}`, number>;

const MOST_TURNS = 3;
/**
 * Matches one label at the very start, with a full-width or plain colon, in either letter case. A
 * speaker's name without a colon after it is part of the sentence and stays.
 */
const SPEAKER_LABEL = /^(玄霄|灵汐|墨渊|xuanxiao|lingxi|moyuan)\s*[：:]\s*/i;

/**
 * A field added here also becomes a field of every request, since CasterLlmRequest extends this
 * return type.
 */
export function describeScoreboard(
  { locale: language, words }: CasterScript,
  tally: Tally,
  atSec: number,
  teamNames: Readonly<Record<PlayTeam, string>>,
) {
  return {
    /** The language in which the model must answer. */
    language,
    clock: words.clock(atSec),
    matchSec: Math.round(atSec),
    blueTeam: teamNames.blue,
    redTeam: teamNames.red,
    totalKills: tally.blueKills + tally.redKills,
    score: `${tally.blueKills}:${tally.redKills}`,
    towers: `${tally.blueTowers}:${tally.redTowers}`,
    dragons: `${tally.blueDragons}:${tally.redDragons}`,
  };
}

export function quoteLine(
  { briefs }: CasterScript,
  { casterId, text }: Pick<ActiveCasterLine, 'casterId' | 'text'>,
): string {
  return briefs.quote(CASTER_PERSONAS[casterId].nameZh) + text;
}

/**
 * Keeps a few plain sentences that fit into a subtitle. Sentences that are too long are dropped, since half a
 * sentence may say something false.
 */
export function sanitizeLlmTurns({ longestLine }: CasterScript, turns: readonly CasterTurn[]): CasterTurn[] {
  // The order matters: text is cleaned first, so markup does not count towards the length, and
  // long or empty turns go before the cut, so they take none of the three places.
  return turns
    .map((turn) => ({ ...turn, text: plainWords(turn.text) }))
    .filter(({ text }) => text && text.length <= longestLine)
    .slice(0, MOST_TURNS);
}

/**
 * The label is removed last because its pattern is anchored to the start: "**Lingxi**: hello"
 * first becomes "Lingxi: hello", then "hello". Line breaks and control characters collapse into
 * single spaces.
 */
function plainWords(text: string): string {
  return text
    .replace(/<[^>]*>|[*`#]/g, '')
    .replace(/[\s\p{C}]+/gu, ' ')
    .trim()
    .replace(SPEAKER_LABEL, '');
}
