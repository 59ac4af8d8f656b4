/*
 * Draws one row of a list of people: a portrait that opens the profile, a name with the status
 * below it, and whatever controls the caller passes as children. The row keeps no state and knows
 * nothing of invitations. Its bond mark is shared with the cards of party members, which show it
 * without asking whether the relation is active.
 */
import type { ReactNode } from 'react';
import type { Friend } from '#shared/account-api/friends';
import { RELATION_TYPE_BY_ID } from '#shared/social/relation-types';
import { HeroAvatar } from '#ui/icons/hero-avatar.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Picture } from '#ui/pictures/picture.tsx';
import text from '#ui/theme/text.module.css';
import type { Tone } from '#ui/theme/tone';
import styles from './friend-row.module.css';
import { isPlayerRoleId } from './presence';

/** A friend or a member of the player's sect. Less is known about sect members. */
export type ListedPlayer = Pick<Friend, 'roleId' | 'name' | 'avatarHeroId'> &
  Partial<Pick<Friend, 'remark' | 'relationStatus' | 'relationType'>> & { status: string };

/**
 * The caller works out `status` and `tone`. The row doesn't read `friend.status` itself.
 */
interface FriendRowProps {
  friend: ListedPlayer;
  status: string;
  tone: Tone;
  square?: boolean;
  /** Shown beside the name. */
  tag?: ReactNode;
  /**
   * Without it the name is a disabled button, and of the row's own two buttons just the portrait
   * can be pressed.
   */
  onName?: { title: string; press: () => unknown };
  onInspect: (roleId: string) => void;
  children: ReactNode;
}

export function FriendRow({
  friend,
  status,
  tone,
  square,
  tag,
  onName,
  onInspect,
  children,
}: FriendRowProps) {
  const { say } = useI18n();
  // A remark replaces the name, in the tooltip as well. `||` lets an empty remark fall back to the
  // name, which `??` would not.
  const name = friend.remark || friend.name;
  return (
    <div className={styles.row}>
      <button
        type="button"
        className={styles.face}
        data-tone={tone}
        title={say(`查看 ${name} 仙友名片`, `View ${name}'s profile`)}
        disabled={!isPlayerRoleId(friend.roleId)}
        onClick={() => onInspect(friend.roleId)}
      >
        <HeroAvatar
          heroId={friend.avatarHeroId}
          size={square ? 30 : 34}
          shape={square ? 'square' : 'circle'}
        />
      </button>
      <button
        type="button"
        className={styles.words}
        title={onName?.title}
        disabled={!onName}
        onClick={onName?.press}
      >
        <span>
          <span className={text.oneLine}>{name}</span>
          {friend.relationStatus === 'active' && <BondIcon relationType={friend.relationType} />}
          {tag}
        </span>
        <small data-tone={tone}>{status}</small>
      </button>
      {children}
    </div>
  );
}

/**
 * Draws nothing for a missing or unknown relation type, because the lookup then gives undefined.
 * Callers may pass the field unchecked.
 */
export function BondIcon({ relationType }: { relationType?: string | null }) {
  const { say } = useI18n();
  const bond = RELATION_TYPE_BY_ID.get(relationType ?? '');
  const name = bond && say(bond.nameZh, bond.nameEn);
  return bond && <Picture src={bond.iconUrl} alt={name} title={name} className={styles.bond} />;
}
