import { useStore } from 'zustand';
import { answerInvitation, challengeWorldPeer, cyclePkMode } from '#adventure/open-world/actions/duels';
import type { OpenWorld } from '#adventure/open-world/open-world';
import type { WorldSnapshot } from '#adventure/world/state/world-snapshot';
import { Button } from '#ui/controls/button.tsx';
import { HeroAvatar } from '#ui/icons/hero-avatar.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Badge } from '#ui/surfaces/badge.tsx';
import { Progress } from '#ui/surfaces/progress.tsx';
import styles from './company.module.css';

/** What the player is busy with: a duel, a challenge, an activity, or another player who is selected. */
export function Company({ open, snapshot }: { open: OpenWorld; snapshot: WorldSnapshot }) {
  const { say } = useI18n();
  const duel = useStore(open.store, (state) => state.duel);
  const invitation = useStore(open.store, (state) => state.invitation);
  const { player } = snapshot;
  if (duel)
    return (
      <section className={styles.duel} aria-label={say('切磋', 'Duel')}>
        <HeroAvatar heroId={player.heroId} size={36} />
        <Progress label={player.name} tone="jade" value={duel.myHp} max={duel.maxHp} />
        <b>{say('切磋', 'Duel')}</b>
        <Progress label={duel.peerName} tone="cinnabar" value={duel.peerHp} max={duel.maxHp} />
        <HeroAvatar heroId={duel.peerHeroId} size={36} />
      </section>
    );
  if (invitation)
    return (
      <section className={styles.peer}>
        <p>
          {say(
            `${invitation.challengerName} 邀你切磋`,
            `${invitation.challengerName} challenges you to a duel`,
          )}
        </p>
        <Button variant="gold" size="small" onClick={() => answerInvitation(open, true)}>
          {say('应战', 'Accept')}
        </Button>
        <Button size="small" onClick={() => answerInvitation(open, false)}>
          {say('婉拒', 'Decline')}
        </Button>
      </section>
    );
  const { activity } = snapshot;
  if (activity)
    return (
      <section className={styles.peer} aria-label={say('奇遇', 'Activity')}>
        <p>{say(activity.nameZh, activity.nameEn)}</p>
        <Badge tone="gold">{Math.ceil(activity.timeRemainingSec)}s</Badge>
        <Badge>{say(`${Math.round(activity.score)} 分`, `${Math.round(activity.score)} pts`)}</Badge>
      </section>
    );
  const peer = open.socket.getVisiblePeers().find(({ id }) => id === player.activeTargetId);
  return (
    peer && (
      <section className={styles.peer}>
        <HeroAvatar heroId={peer.heroId} skinId={peer.skinId} size={36} />
        <p>
          {peer.name} <Badge>Lv.{peer.level}</Badge>
          <small>{say(peer.sectNameZh, peer.sectNameEn)}</small>
        </p>
        <Button variant="jade" size="small" onClick={() => challengeWorldPeer(open, peer)}>
          {say('切磋', 'Duel')}
        </Button>
      </section>
    )
  );
}

const PK_LABELS = {
  peace: { tone: 'jade', label: ['和平', 'Peace'] },
  karma: { tone: 'gold', label: ['善恶', 'Karma'] },
  free: { tone: 'cinnabar', label: ['自由', 'Free'] },
} as const;

export function PkModeButton({ open, snapshot }: { open: OpenWorld; snapshot: WorldSnapshot }) {
  const { say } = useI18n();
  const { tone, label } = PK_LABELS[snapshot.player.pkMode];
  return (
    <button
      type="button"
      className={styles.pk}
      title={say('切换对战模式', 'Change the PvP mode')}
      onClick={() => cyclePkMode(open)}
    >
      <Badge tone={tone}>{say(label[0], label[1])}</Badge>
    </button>
  );
}
