/*
 * Shows what the player is engaged in, next to a style meter, and offers the buttons that lead on
 * from there. The header's measurements decide whether this stands in the header or below it. The
 * content is chosen in a fixed order from the store, the realm and the snapshot: a duel, an
 * invitation, a realm, an activity, and last a shared event together with a targeted peer. Since
 * different buttons can thus appear in the same place, new invitations are disabled for a while
 * and each line guards against stray clicks.
 */
import type { CSSProperties, ReactNode } from 'react';
import { useStore } from 'zustand';
import { refreshDojo, startWorldActivity } from '#adventure/open-world/actions/activities';
import { answerInvitation, challengeWorldPeer } from '#adventure/open-world/actions/duels';
import { StyleMeter } from '#adventure/open-world/hud/style-meter.tsx';
import type { HeaderPlace } from '#adventure/open-world/hud/use-header-layout';
import type { OpenWorld } from '#adventure/open-world/open-world';
import { isClaimable, PARTY_SIZE } from '#adventure/visit/realm/coop-cells';
import { realmTextsOf } from '#adventure/visit/realm/coop-texts';
import { SHARED_EVENT_KINDS, type WorldDuel, type WorldSharedEvent } from '#adventure/visit/world-messages';
import { worldActivities } from '#adventure/world/catalog/activities';
import type { WorldActivityRun } from '#adventure/world/state/world-records';
import type { WorldSnapshot } from '#adventure/world/state/world-snapshot';
import { Button } from '#ui/controls/button.tsx';
import { ASLEEP_MS, useRecentChange } from '#ui/controls/use-recent-change';
import { HeroAvatar } from '#ui/icons/hero-avatar.tsx';
import { formatNumber, plural } from '#ui/language/amounts';
import { useI18n } from '#ui/language/use-i18n';
import { useStrayClickGuard } from '#ui/layers/use-stray-click-guard';
import { Badge } from '#ui/marks/badge.tsx';
import { Progress } from '#ui/marks/progress.tsx';
import { rem } from '#ui/theme/rem';
import styles from './company.module.css';

interface CompanyProps {
  open: OpenWorld;
  snapshot: WorldSnapshot;
  header: HeaderPlace;
}

/** Width of the widest content, a duel. */
const ROOM_PX = 470;

/**
 * Compares the space between the info button and the right-hand buttons with the widest content.
 * On a 1280 by 720 screen without insets, about 1074 - 439 = 635 pixels remain, so it fits; at 844
 * by 390 there are about 296, so it doesn't. The chat news asks the same question and takes the
 * other row, so both must keep using this function.
 */
export function fitsIntoHeader({ infoLeft, infoWidth, actions }: HeaderPlace): boolean {
  return actions - infoLeft - infoWidth >= ROOM_PX;
}

/**
 * The player's current activity, alone or with others. Shown in the header if there is space, otherwise
 * below it.
 */
export function Company({ open, snapshot, header }: CompanyProps) {
  // These are positions from the left edge, whereas the CSS property right counts from the right
  // edge, hence the subtractions from the width below.
  const { width, infoLeft, infoWidth, actions, end, y, hit } = header;
  const gap = infoLeft + infoWidth;
  const hasRoom = fitsIntoHeader(header);
  // In the header the box must stop where the buttons begin. Below it, nothing of the header is in
  // the way, so it may reach the header's right end.
  const place: CSSProperties = hasRoom
    ? { top: rem(y), left: rem(gap), right: rem(width - actions), alignItems: 'center' }
    : { top: rem(y + hit + 6), left: rem(gap), right: rem(width - end), alignItems: 'end' };
  return (
    <div className={styles.company} style={place}>
      <Business {...{ open, snapshot }} />
      <StyleMeter style={snapshot.style} />
    </div>
  );
}

/** Shows only the most important activity. During an event of all players, others can still be challenged. */
function Business({ open, snapshot }: Omit<CompanyProps, 'header'>) {
  // Each return shuts out the cases after it, so their order is the order of importance. Moving
  // one changes what a player sees when several apply at once.
  const { say, translate } = useI18n();
  const { duel, invitations, sharedEvent, panel, socket } = useStore(open.store);
  const { player, activity } = snapshot;
  // The latest invitation comes first; an earlier one appears when those after it have left the
  // list. An empty list gives undefined.
  const invitation = invitations.at(-1);
  if (duel)
    return (
      <Line label={say('切磋', 'Duel')}>
        <HeroAvatar heroId={player.heroId} size={36} />
        <Progress label={player.name} tone="jade" value={duel.myHp} max={duel.maxHp} />
        <b>{say('切磋', 'Duel')}</b>
        <Progress label={duel.peerName} tone="cinnabar" value={duel.peerHp} max={duel.maxHp} />
        <HeroAvatar heroId={duel.peerHeroId} size={36} />
      </Line>
    );
  if (invitation) return <Invitation {...{ open, invitation }} />;
  // Read from the open world at each drawing, not from the store's state.
  const realm = open.realm.state?.instance;
  const isWon = realm !== undefined && isClaimable(open.realm, realm);
  // A realm is shown while its reward can be claimed or as long as it has no receipt. With a
  // receipt and nothing to claim it is passed over, and so it is while its own panel is open,
  // where the button would lead nowhere new.
  if (realm && (isWon || !realm.receipt) && panel?.kind !== 'realm')
    return (
      <Line label={say('组队秘境', 'Co-op realm')}>
        <p>{translate(realmTextsOf(realm.realmType).nameZh)}</p>
        <Badge tone="gold">
          {isWon
            ? say('已通关', 'Won')
            : realm.status === 'lobby'
              ? `${realm.members.length}/${PARTY_SIZE}`
              : `${Math.floor(realm.elapsedSec)}s`}
        </Badge>
        <Button variant="gold" size="small" onClick={() => open.showPanel('realm')}>
          {isWon ? say('前往领奖', 'Collect') : say('重返秘境', 'Return')}
        </Button>
      </Line>
    );
  if (activity)
    return (
      <div className={styles.pair}>
        <Line label={say('奇遇', 'Activity')}>
          <p>{say(activity.nameZh, activity.nameEn)}</p>
          <Badge tone="gold">{Math.ceil(activity.timeRemainingSec)}s</Badge>
          <Badge>{say(`${Math.round(activity.score)} 分`, `${Math.round(activity.score)} pts`)}</Badge>
          {activity.kind === 'combo_dojo' && <DojoTally {...activity} />}
          {activity.kind === 'combo_dojo' && !activity.dojoInfiniteCd && (
            <Button variant="jade" size="small" onClick={() => refreshDojo(open)}>
              {say('刷新冷却', 'Reset cooldowns')}
            </Button>
          )}
        </Line>
      </div>
    );
  // The target's id is looked up among the visible peers. No target, or one that isn't a visible
  // peer, gives undefined and no line.
  const peer = open.socket.getVisiblePeers().find(({ id }) => id === player.activeTargetId);
  return (
    <div className={styles.pair}>
      {sharedEvent && socket.mode === 'online' && <SharedEvent {...{ open }} event={sharedEvent} />}
      {peer && (
        <Line>
          <HeroAvatar heroId={peer.heroId} skinId={peer.skinId} size={36} />
          <p>
            {peer.name} <Badge>Lv.{peer.level}</Badge>
            <small>{say(peer.sectNameZh, peer.sectNameEn)}</small>
          </p>
          <Button variant="jade" size="small" onClick={() => challengeWorldPeer(open, peer)}>
            {say('切磋', 'Duel')}
          </Button>
        </Line>
      )}
    </div>
  );
}

/** Takes the place of other buttons, such as the one with which the player was about to challenge this very friend. */
function Invitation({ open, invitation }: { open: OpenWorld; invitation: WorldDuel }) {
  const { say } = useI18n();
  // Depends on the duel's id, so a newer invitation that replaces this one in the same place puts
  // the buttons to sleep again.
  const isUnread = useRecentChange(invitation.duelId, ASLEEP_MS);
  // Builds a click handler for each answer. Calling it while drawing sends nothing; the click
  // does.
  const answer = (isAccepted: boolean) => () => answerInvitation(open, invitation.duelId, isAccepted);
  return (
    <Line>
      <p>
        {say(
          `${invitation.challengerName} 邀你切磋`,
          `${invitation.challengerName} challenges you to a duel`,
        )}
      </p>
      <Button variant="gold" size="small" disabled={isUnread} onClick={answer(true)}>
        {say('应战', 'Accept')}
      </Button>
      <Button size="small" disabled={isUnread} onClick={answer(false)}>
        {say('婉拒', 'Decline')}
      </Button>
    </Line>
  );
}

/**
 * The damage is rounded once for both languages. The other figures are shown as the run holds
 * them.
 */
function DojoTally({ totalDamage, peakDps, fastQaCount, combosCompleted }: WorldActivityRun) {
  const { say } = useI18n();
  const damage = Math.round(totalDamage);
  return (
    <small className={styles.tally}>
      {say(
        `总伤 ${damage} · 峰值 ${peakDps}/秒 · 光速QA ${fastQaCount} · 连招 ${combosCompleted}`,
        `${formatNumber(damage)} damage · best ${formatNumber(peakDps)}/s · ${plural(fastQaCount, 'quick attack')} · ${plural(combosCompleted, 'combo')}`,
      )}
    </small>
  );
}

/** An event started by another player for everyone; doing the same activity contributes to it. */
function SharedEvent({ open, event }: { open: OpenWorld; event: WorldSharedEvent }) {
  const { say } = useI18n();
  // The kind comes with an event from another player, so it is looked up among the known kinds
  // first. An unknown one yields undefined, matches no activity and leaves the line out.
  const kind = SHARED_EVENT_KINDS.find((known) => known === event.kind);
  const activity = worldActivities.find(({ id }) => id === kind);
  if (!activity) return null;
  return (
    <Line label={say('全线共斗', 'Shared event')}>
      <p>
        {say(activity.nameZh, activity.nameEn)}
        <small>{event.starterName}</small>
      </p>
      <Button variant="gold" size="small" onClick={() => startWorldActivity(open, activity.id)}>
        {say('立即支援', 'Join in')}
      </Button>
    </Line>
  );
}

/** A double click that declines a friend's challenge must not send him one with the button that follows there. */
function Line({ label, children }: { label?: string; children: ReactNode }) {
  // The guard listens in the capture phase and so sees a click before the button inside does.
  return (
    <section data-covers className={styles.line} aria-label={label} onClickCapture={useStrayClickGuard()}>
      {children}
    </section>
  );
}
