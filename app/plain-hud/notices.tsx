import { clock, isZh, say } from '#app/plain-hud/texts';
import { getModeRules } from '#core/map/mode-rules';
import type { HudSnapshot, KillFeedEntry } from '#shared/view/hud-snapshot';

export function ScoreBar({ snapshot }: { snapshot: HudSnapshot }) {
  const { blueKills, redKills, blueTowers, redTowers, blueDragons, redDragons, matchTimeSec, fps } = snapshot;
  return (
    <header className="score">
      <span className="score-side blue" title={say('推塔 / 龙', 'Towers / dragons')}>
        {say('塔', 'Towers')} {blueTowers} · {say('龙', 'Dragons')} {blueDragons}
      </span>
      <strong className="blue">{blueKills}</strong>
      <time>{clock(matchTimeSec)}</time>
      <strong className="red">{redKills}</strong>
      <span className="score-side red">
        {say('龙', 'Dragons')} {redDragons} · {say('塔', 'Towers')} {redTowers}
      </span>
      <small>{Math.round(fps)} fps</small>
    </header>
  );
}

export function KillFeed({ snapshot }: { snapshot: HudSnapshot }) {
  return (
    <ol className="feed">
      {snapshot.killFeed.map((entry) => (
        <li key={entry.id}>
          <span className={entry.killerTeam}>{entry.killerName || say('峡谷', 'The rift')}</span>
          <span className="feed-deed">{deedOf(entry)}</span>
          <span className={entry.victimTeam}>{entry.victimName}</span>
        </li>
      ))}
    </ol>
  );
}

const MULTI_KILLS: readonly (readonly [string, string])[] = [
  ['双杀', 'Double kill'],
  ['三杀', 'Triple kill'],
  ['四杀', 'Quadra kill'],
  ['五杀', 'Penta kill'],
];

function deedOf({ kind, multiKill, isFirstBlood, isAce }: KillFeedEntry): string {
  const [zh, en] = MULTI_KILLS[multiKill - 2] ?? [];
  if (zh && en) return say(zh, en);
  if (isFirstBlood) return say('第一滴血', 'First blood');
  if (isAce) return say('团灭', 'Ace');
  return kind === 'kill' ? say('击杀', 'slew') : say('摧毁', 'took');
}

/** Nobody leaves the fountain at first: time to learn a skill and to shop. */
export function GateNotice({ snapshot }: { snapshot: HudSnapshot }) {
  const { openingIntroDurationSec, fountainBarrierDurationSec } = getModeRules(snapshot.modeId);
  const leftSec = openingIntroDurationSec + fountainBarrierDurationSec - snapshot.matchTimeSec;
  if (fountainBarrierDurationSec === 0 || leftSec <= 0) return null;
  return (
    <p className="gate">
      {say('泉水结界开启', 'The fountain opens in')} <b>{clock(Math.ceil(leftSec))}</b>
      <small>{say('先学习技能，购买装备', 'Learn a skill and buy your first item')}</small>
    </p>
  );
}

export function Toast({ snapshot }: { snapshot: HudSnapshot }) {
  const { hudToast } = snapshot;
  if (!hudToast) return null;
  return (
    <p key={hudToast.id} className={`toast ${hudToast.tone}`} role="status">
      {isZh ? hudToast.messageZh : hudToast.messageEn}
    </p>
  );
}
