import { VICTORY_KEY } from '#app/caster/calls/headline-keys';
import type { CasterDirector } from '#app/caster/caster-director';
import { type Turn, talk } from '#app/caster/desk/exchange';
import {
  describeGoldLead,
  describeRecord,
  formatCasterClock,
  formatGoldZh,
  labelTeamComp,
} from '#app/caster/facts/wording';
import type { Hero, Moment } from '#app/caster/moment';
import type { PlayTeam } from '#core/model/basics';

const OPENING_SEC = 40;
const COMEBACK_GOLD = 2500;
const WARNING = { fromSec: 40, untilSec: 15, everySec: 90 };
const TALK_AGE_MS = 20_000;

/** The welcome, and then the line-ups. */
export function tryCallOpening(desk: CasterDirector, moment: Moment): boolean {
  const { narrative } = desk.state;
  const { nowSec, teamNames, roster } = moment;
  if (nowSec > OPENING_SEC || roster.length === 0) return false;
  if (narrative.consumeMilestone('welcome')) {
    return announce(desk, 'welcome', [
      ['xuanxiao', 'hype', `各位观众好！蓝方${teamNames.blue}，对阵红方${teamNames.red}！`],
      ['lingxi', 'calm', '我是灵汐，和玄霄、墨渊一起陪大家看这一局。'],
    ]);
  }
  if (!narrative.consumeMilestone('line_ups')) return false;
  const lineUp = (team: PlayTeam) => {
    const heroes = roster.filter((hero) => hero.team === team);
    const names = [...new Set(heroes.map((hero) => moment.nameOf(hero)))].slice(0, 5).join('、');
    const label = heroes.length >= 3 ? `，是一套${labelTeamComp(heroes.map(({ heroId }) => heroId))}` : '';
    return `${teamNames[team]}派出${names}${heroes.length > 5 ? '等人' : ''}${label}。`;
  };
  return announce(desk, 'line_ups', [
    ['moyuan', 'calm', lineUp('blue')],
    ['lingxi', 'calm', `另一边，${lineUp('red')}`],
  ]);
}

/** Once, and over whatever else was being said. */
export function callVictory(desk: CasterDirector, moment: Moment, winner: PlayTeam): void {
  const planned = desk.schedule.takeVictoryLines(winner);
  if (!desk.reserveHeadline(VICTORY_KEY)) return;
  const { hud, roster, nowSec } = moment;
  const { discourse } = desk.state;
  const worthOf = ({ kills, deaths, assists }: Hero) => 2 * kills + assists - deaths;
  const [best] = roster.filter(({ team }) => team === winner).sort((a, b) => worthOf(b) - worthOf(a));
  const praise = best && best.kills > 0 ? `，${moment.nameOf(best)}交出${describeRecord(best)}` : '';
  const both = { priority: 4, maxAgeMs: TALK_AGE_MS };
  const lead = `比赛结束！恭喜${moment.teamName(winner)}拿下胜利！`;
  const follow = `鏖战${formatCasterClock(nowSec)}，人头${hud.blueKills}比${hud.redKills}${praise}。${discourse.pickPoem(nowSec)}，感谢收看！`;
  desk.queue.waiting = [];
  desk.playback.stopCurrentPlaybackOnly();
  if (planned.length > 0) {
    desk.queue.enqueueSequence(
      planned.map((line, turn) => ({ ...line, headlineKey: turn === 0 ? VICTORY_KEY : undefined })),
    );
    return;
  }
  if (desk.localLlmOnline) {
    const piece = { event: 'victory', detail: lead + follow, zone: '', priority: 4, triggerCheer: true };
    desk.writer.queueOrDispatchLocal4b(moment, { ...piece, headlineKey: VICTORY_KEY });
    return;
  }
  desk.queue.enqueueSequence([
    {
      ...both,
      key: 'victory',
      headlineKey: VICTORY_KEY,
      casterId: 'xuanxiao',
      emotion: 'climax',
      text: lead,
      triggerCheer: true,
    },
    { ...both, key: 'victory_f', casterId: 'moyuan', emotion: 'poetic', text: follow },
  ]);
}

export function tryCallComeback(desk: CasterDirector, moment: Moment): boolean {
  const { state } = desk;
  const { diff, leader } = describeGoldLead(moment);
  const peak = state.peakGoldLead;
  if (leader === 'even' || moment.hud.fogViewMode !== 'all') return false;
  const isComeback = peak && peak.leader !== leader && peak.gold >= COMEBACK_GOLD;
  if (isComeback || Math.abs(diff) > (peak?.gold ?? 0)) state.peakGoldLead = { leader, gold: Math.abs(diff) };
  if (!isComeback) return false;
  const verse = state.discourse.pickClimaxVerse('comeback', moment.nowSec);
  const text = `${verse}！${moment.teamName(leader)}一度落后${formatGoldZh(peak.gold)}经济，如今完成经济反超！`;
  return announce(desk, 'comeback', [['moyuan', 'poetic', text]]);
}

export function tryWarnOfObjective(desk: CasterDirector, { hud, nowSec, map }: Moment): boolean {
  const { discourse } = desk.state;
  if (map.pits.length < 2) return false;
  for (const [pit, leftSec = 0] of [
    ['大龙坑', hud.baronRespawnSec],
    ['灵龙坑', hud.dragonRespawnSec],
  ] as const) {
    if (leftSec > WARNING.fromSec || leftSec < WARNING.untilSec) continue;
    if (!discourse.takeTopic(`spawn:${pit}`, nowSec, WARNING.everySec)) continue;
    const wait = `${Math.round(leftSec / 5) * 5}秒左右`;
    const lines = [
      `${pit}还有${wait}刷新，该去布置视野了。`,
      `留意时间，再过${wait}，${pit}就有东西可争了。`,
      `离${pit}刷新还有${wait}，要回家补给得趁现在。`,
    ];
    const casterId = discourse.pickAlternateCaster('moyuan', ['moyuan', 'lingxi']);
    return announce(desk, 'spawn', [[casterId, 'calm', discourse.pick('spawn', lines, nowSec)]]);
  }
  return false;
}

export function tryPraiseSurvivor(desk: CasterDirector, moment: Moment): boolean {
  const reply = desk.state.narrative.resolveExpiredCallouts(moment, desk.state.discourse);
  return reply !== null && announce(desk, 'survivor', [[reply.casterId, 'calm', reply.text]]);
}

function announce(desk: CasterDirector, key: string, turns: readonly Turn[]): boolean {
  return talk(desk, turns, { key, priority: 2, maxAgeMs: TALK_AGE_MS });
}
