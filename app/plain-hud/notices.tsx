/*
 * Shows the short messages over the battle: score, kills, the opening wait, death or channelling,
 * and toasts. The components keep no state of their own: each draws from the snapshot, or the hero
 * detail, that it is handed. Those for passing events return null when there is nothing to tell.
 */
import { clock, sayName, sideName } from '#app/plain-hud/texts';
import { getModeRules } from '#core/map/mode-rules';
import type { HudSnapshot, KillFeedEntry } from '#shared/view/hud-snapshot';
import type { SelfHeroHudDetail } from '#shared/view/self-hero-hud-detail';
import { say } from '#ui/language/i18n';

export function ScoreBar({ snapshot }: { snapshot: HudSnapshot }) {
  const { blueKills, redKills, blueTowers, redTowers, blueDragons, redDragons, matchTimeSec, self } =
    snapshot;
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
      {self && (
        <small>
          {self.kills} / {self.deaths} / {self.assists} · {say('补刀', 'CS')} {self.cs}
          {snapshot.isLocalSession ? '' : ` · ${snapshot.rttMs} ms`}
        </small>
      )}
    </header>
  );
}

export function KillFeed({ snapshot }: { snapshot: HudSnapshot }) {
  // A killer whose name comes out empty is shown by the name of its side.
  return (
    <ol className="feed">
      {snapshot.killFeed.map((entry) => (
        <li key={entry.id}>
          <span className={entry.killerTeam}>{sayName(entry.killerName) || sideName(entry.killerTeam)}</span>
          <span className="feed-deed">{deedOf(entry)}</span>
          <span className={entry.victimTeam}>{sayName(entry.victimName)}</span>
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

/**
 * One deed per entry, the rarest wording first: a penta kill that is also an ace reads as a penta
 * kill. The kind of victim counts only when nothing special happened.
 */
function deedOf({ kind, multiKill, isFirstBlood, isAce }: KillFeedEntry): string {
  // The table starts at two kills, so 2 reads index 0 and 5 reads index 3. With 1 or 6 the index
  // falls outside, both words are undefined and the next tests decide.
  const [zh, en] = MULTI_KILLS[multiKill - 2] ?? [];
  if (zh && en) return say(zh, en);
  if (isFirstBlood) return say('第一滴血', 'First blood');
  if (isAce) return say('团灭', 'Ace');
  return kind === 'tower' ? say('摧毁', 'destroyed') : say('击杀', 'slew');
}

/** Nobody leaves the fountain at first: time to learn a skill and to shop. */
export function GateNotice({ snapshot }: { snapshot: HudSnapshot }) {
  const { openingIntroDurationSec, fountainBarrierDurationSec } = getModeRules(snapshot.modeId);
  // The barrier's time is added to the intro's: with 10 and 15 seconds, at 7.5 there are 17.5
  // left, shown as 0:18. Rounding up matters because clock rounds down and would show 0:00 through
  // the last second.
  const leftSec = openingIntroDurationSec + fountainBarrierDurationSec - snapshot.matchTimeSec;
  if (fountainBarrierDurationSec === 0 || leftSec <= 0) return null;
  return (
    <p className="gate">
      {say('泉水结界开启', 'The fountain opens in')} <b>{clock(Math.ceil(leftSec))}</b>
      <small>
        {say('点 + 学习技能，打开商店购买装备', 'Learn a skill with +, and buy your first item in the shop')}
      </small>
      <small className="mouse-only">
        {say('右键移动与攻击 · Q W E R 施放技能', 'Right click walks and attacks · Q W E R cast')}
      </small>
    </p>
  );
}

const CHANNELS: ReadonlyMap<string, readonly [string, string]> = new Map([
  ['recall', ['回城', 'Recall']],
  ['teleport', ['传送', 'Teleport']],
]);

/** What keeps the hero from the player's hands: death, or a spell that takes its time. */
export function HeroNotice({ self }: { self: SelfHeroHudDetail }) {
  const { respawnSec, channelKind, castRemainSec = 0, castMaxSec = 0 } = self;
  // Death goes first, so a dead hero never shows a channel gauge.
  if (respawnSec > 0) {
    return (
      <p className="respawn">
        {say('复活倒计时', 'Respawn in')} <b>{Math.ceil(respawnSec)}</b>
      </p>
    );
  }
  // A length of 0 must stop here, as the gauge divides by it. With 2 of 8 seconds remaining the
  // bar is 75% full.
  if (!channelKind || castMaxSec <= 0) return null;
  return (
    <div className="gauge channel">
      <div style={{ width: `${100 * (1 - castRemainSec / castMaxSec)}%` }} />
      <span>
        {say(...(CHANNELS.get(channelKind) ?? ['引导', 'Channelling']))} {castRemainSec.toFixed(1)}
      </span>
    </div>
  );
}

export function Toast({ snapshot }: { snapshot: HudSnapshot }) {
  const { hudToast } = snapshot;
  if (!hudToast) return null;
  // The key makes React build a new element for a new toast, even if it says the same as the last.
  return (
    <p key={hudToast.id} className={`toast ${hudToast.tone}`} role="status">
      {say(hudToast.messageZh, hudToast.messageEn)}
    </p>
  );
}
