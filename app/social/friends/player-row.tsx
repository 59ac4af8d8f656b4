/*
 * Renders one line of a player list: an avatar, the name with optional tags, a small second line
 * and whatever controls the caller passes as children. The avatar and the name are both buttons
 * that lead to the same `inspectPlayer` call with the player's `roleId`. The second line holds
 * either the caller's `detail` or presence, level and rank taken from the player. The row keeps no
 * state of its own, so it can be reused in lists with quite different buttons.
 */
import type { ReactNode } from 'react';
import { presenceStatusInfo } from '#app/lobby/party/presence';
import type { PlayerBrief } from '#shared/account-api/friends';
import { HeroAvatar } from '#ui/icons/hero-avatar.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { RankEmblem } from '#ui/rank/rank-emblem.tsx';
import { rankLabel } from '#ui/rank/rank-label';
import text from '#ui/theme/text.module.css';
import styles from './friends.module.css';
import { inspectPlayer } from './friends-model';

interface PlayerRowProps {
  /**
   * The `remark` goes before the real name: remark "Bo" on player "Lin" reads "Bo (Lin)". If it is
   * absent or empty, the name stands alone.
   */
  player: PlayerBrief & { remark?: string };
  size?: number;
  /** Shown beside the name. */
  tags?: ReactNode;
  /** Shows the emblem of the rank beside its name. */
  hasEmblem?: boolean;
  /** Shown instead of status, level and rank. The avatar then has no dot for the status either. */
  detail?: string;
  /**
   * Ends up as `aria-current` on the row, not as a class name.
   */
  highlighted?: boolean;
  children: ReactNode;
}

export function PlayerRow({
  player,
  size = 42,
  tags,
  hasEmblem,
  detail,
  highlighted,
  children,
}: PlayerRowProps) {
  const { say, zh } = useI18n();
  const { roleId, name, remark, avatarHeroId, status, level, rank } = player;
  const { label, tone } = presenceStatusInfo(status, zh);
  const inspectLabel = say('查看仙友名片', 'Inspect Profile');
  const inspect = () => inspectPlayer(roleId);
  return (
    <div className={styles.row} aria-current={highlighted}>
      <button
        type="button"
        className={styles.face}
        data-tone={detail ? undefined : tone}
        title={inspectLabel}
        aria-label={inspectLabel}
        onClick={inspect}
      >
        <HeroAvatar heroId={avatarHeroId} size={size} />
      </button>
      <div className={styles.words}>
        <p>
          <button type="button" className={text.oneLine} onClick={inspect}>
            {remark ? `${remark} (${name})` : name}
          </button>
          {tags}
        </p>
        <small>
          {detail ?? (
            <>
              <span data-tone={tone}>{label}</span>
              {`Lv.${level}`}
              {rank && hasEmblem && <RankEmblem rank={rank} size={18} />}
              {rank && <span>{rankLabel(rank, { compact: true })}</span>}
            </>
          )}
        </small>
      </div>
      {children}
    </div>
  );
}
