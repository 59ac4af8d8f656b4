/*
 * Shows short-lived messages in two places: match news below the score and the hero's own state
 * above the action bar. Nothing here keeps a timer; each banner is derived from the current
 * snapshot, or from the battle store for the attack modes, and goes away when its condition stops
 * holding. ChannelBar gets its bar from channelOf, which sorts the channel into one of the entries
 * in CHANNELS and works out how full it is.
 */
import { useBattle } from '#app/battle/battle-model';
import { featOf } from '#app/battle/hud/frames/kill-feed.tsx';
import { unitName } from '#app/battle/hud/hud-texts';
import { HudToasts } from '#app/battle/hud/hud-toasts.tsx';
import { Gauge, HeroFace, shareOf } from '#app/battle/hud/pieces.tsx';
import { useHud, useSelf } from '#app/battle/hud/use-hud';
import { clamp } from '#core/kernel/geometry';
import { getModeRules } from '#core/map/mode-rules';
import { enemyTeam } from '#core/model/basics';
import type { HudSnapshot } from '#shared/view/hud-snapshot';
import { isOutOfMatch } from '#shared/view/out-of-match';
import type { SelfHeroHudDetail } from '#shared/view/self-hero-hud-detail';
import { useI18n } from '#ui/language/use-i18n';
import { Badge } from '#ui/marks/badge.tsx';
import text from '#ui/theme/text.module.css';
import styles from './messages.module.css';

const HIGHLIGHT_SEC = 3.5;
const LOW_HEALTH = 0.25;
const EMPOWERED_RECALL_SEC = 4.5;
const CHANNELS = {
  teleport: { zh: '缩地传送', en: 'Teleport', tone: 'violet', usualSec: 3.5 },
  empowered: { zh: '御剑强化回城', en: 'Empowered Recall', tone: 'gold', usualSec: 4 },
  recall: { zh: '归元回城', en: 'Recall', tone: 'jade', usualSec: 8 },
  other: { zh: '灵脉引导', en: 'Channeling', tone: 'gold', usualSec: 2.5 },
} as const;

/**
 * Shown below the score: the countdown of the barrier at the fountain, and special kills of the enemy team.
 */
export function MatchNotices() {
  const { say } = useI18n();
  const barrierSec = useHud(barrierCountdown);
  // The newest special kill of either team is found first and its team is checked after that. A
  // later feat of the viewer's own team therefore takes an enemy banner away early.
  const kill = useHud(({ killFeed, matchTimeSec, viewerTeam }) => {
    // Entries without a kind count as kills, and other kinds are passed over even if they were
    // steals. At match time 100, an entry from 96.5 is still shown.
    const last = killFeed.findLast(
      (entry) =>
        (entry.kind ?? 'kill') === 'kill' && featOf(entry) && matchTimeSec - entry.timeSec <= HIGHLIGHT_SEC,
    );
    return last?.killerTeam === enemyTeam(viewerTeam) ? last : undefined;
  });
  return (
    <div className={styles.matchNotices}>
      {barrierSec > 0 && (
        <p className={styles.banner} data-tone="gold">
          <span className={text.lettering}>{say('泉水结界开启', 'Gates open in')}</span>
          <b>{barrierSec}</b>
        </p>
      )}
      {kill && (
        <p key={kill.id} className={styles.banner} data-tone="cinnabar">
          {kill.killerHeroId && <HeroFace heroId={kill.killerHeroId} size={28} />}
          {unitName(kill.killerName)}
          <span className={text.lettering}>
            {/* Without a verb, the Chinese words for an ace would say that the enemies were wiped out. */}
            {say('敌方拿下', 'Enemy ')}
            {featOf(kill)}
          </span>
        </p>
      )}
    </div>
  );
}

/** Shown above the action bar: refused orders, channels and the active attack mode. */
export function HeroNotices() {
  const { say } = useI18n();
  const isArmed = useBattle((battle) => battle.attackMoveArmed);
  const isChoosy = useBattle((battle) => battle.championsOnlyActive);
  // Rounding up keeps the banner at 1 until the hero is back. Zero hides it, which covers a living
  // hero, a decided match and a viewer without a hero.
  const respawnSec = useSelf((self, { winner }) => (winner ? 0 : Math.ceil(self.respawnSec))) ?? 0;
  const isOut = useSelf((self, hud) => !hud.winner && isOutOfMatch(self, hud.royaleZone));
  // A dead hero gives no warning. Exactly a quarter is not low: 250 of 1000 passes, 249 warns. The
  // lower bound of 1 avoids a division by zero.
  const isLow = useSelf(({ hp, maxHp }) => hp > 0 && hp / Math.max(1, maxHp) < LOW_HEALTH);
  return (
    <>
      {isLow && <div className={styles.lowHealth} role="alert" aria-label={say('气血垂危', 'Low health')} />}
      <div className={styles.heroNotices}>
        <div className={styles.message} role="status">
          <HudToasts />
        </div>
        {isArmed && <Badge tone="cinnabar">{say('攻击移动', 'Attack move')}</Badge>}
        {isChoosy && <Badge tone="gold">{say('仅选中英雄', 'Heroes only')}</Badge>}
        {respawnSec > 0 && (
          <p className={styles.banner} data-tone="cinnabar">
            <span className={text.lettering}>{say('复活倒计时', 'Respawn in')}</span>
            <b>{respawnSec}</b>
          </p>
        )}
        {isOut && (
          <p className={styles.banner} data-tone="cinnabar">
            <span className={text.lettering}>
              {say('已出局 · 末圈不再复活', 'You are out: no respawns in the last ring')}
            </span>
          </p>
        )}
        <ChannelBar />
      </div>
    </>
  );
}

function ChannelBar() {
  const { say } = useI18n();
  const channel = useSelf(channelOf);
  if (!channel) return null;
  const { zh, en, tone } = CHANNELS[channel.kind];
  return (
    <div className={styles.channel} data-tone={tone}>
      <b>{say(zh, en)}</b>
      <span>{channel.left}</span>
      <Gauge share={channel.share} />
    </div>
  );
}

/** The bar fills while travelling and empties during any other channel. */
function channelOf({ channelKind, recalling, castMaxSec, castRemainSec, hp }: SelfHeroHudDetail) {
  // A named channel wins over the plain recalling flag. Death ends the bar even if the snapshot
  // still carries a channel.
  const given = channelKind ?? (recalling ? 'recall' : undefined);
  if (!given || hp <= 0) return undefined;
  // Kinds without their own entry share the general one, so a new channel kind still gets a bar.
  const kind = given === 'recall' || given === 'teleport' ? given : 'other';
  // The usual length stands in when the snapshot has none. The lower bound keeps the divisor above
  // zero.
  const fullSec = Math.max(0.25, castMaxSec ?? CHANNELS[kind].usualSec);
  // With no remaining time given, the channel counts as just begun. Clamping keeps the bar and the
  // text within the full length.
  const leftSec = clamp(castRemainSec ?? fullSec, 0, fullSec);
  // A recall of 8 seconds with 6 left has 2 of 8 done and reads "6.0s"; another channel would show
  // the part that is left. A recall is recognised as empowered by its length alone: 4 seconds is
  // within the limit of 4.5, 8 is not.
  return {
    kind: kind === 'recall' && fullSec <= EMPOWERED_RECALL_SEC ? 'empowered' : kind,
    share: shareOf(kind === 'other' ? leftSec : fullSec - leftSec, fullSec),
    left: `${leftSec.toFixed(1)}s`,
  } as const;
}

/**
 * Counts down from the end of the intro to the opening of the barrier. With an intro of 5 and a
 * barrier of 10 seconds, match time 7.2 leaves 7.8 and shows 8. Training, the intro itself and the
 * time after the opening give 0, which hides the banner.
 */
function barrierCountdown({ modeId, matchTimeSec }: HudSnapshot): number {
  const {
    openingIntroDurationSec: intro,
    fountainBarrierDurationSec: barrier,
    isTrainingMode,
  } = getModeRules(modeId);
  return isTrainingMode || matchTimeSec < intro ? 0 : Math.max(0, Math.ceil(intro + barrier - matchTimeSec));
}
