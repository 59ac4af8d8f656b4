/*
 * Draws the identity block, the calling card and the row of figures from plain props, without
 * reading a profile model. That lets the same components serve a profile from any source. The
 * calling card wraps the identity block and adds art, lanes and badges around it, turning stored
 * words into the chosen language.
 */
import type { ReactNode } from 'react';
import { getAvatarFrame } from '#app/account/tab/avatar-frames';
import layout from '#app/shell/window-layout.module.css';
import { heroCardImageUrl } from '#catalog/heroes/hero-art';
import { type CallingCard, type RoleLooks, shownSignature } from '#shared/account-api/roles';
import { playerTitleName } from '#shared/economy/player-titles';
import { KNOWN_LANE_IDS } from '#shared/lanes/lane-roles';
import { HeroAvatar } from '#ui/icons/hero-avatar.tsx';
import { LaneIcon } from '#ui/icons/icons.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Badge } from '#ui/marks/badge.tsx';
import { Picture } from '#ui/pictures/picture.tsx';
import { Panel } from '#ui/surfaces/panel.tsx';
import { PLAY_STYLE_TAGS, PLAY_TIMES } from './calling-card';
import styles from './profile.module.css';

/* Components shared by the player's own profile and those of others. */

interface IdentityProps {
  name: string;
  /**
   * Stored ids, resolved to a frame, a title name and a signature to show when rendered.
   */
  looks: RoleLooks;
  /**
   * Placed below the signature, inside the text column.
   */
  children?: ReactNode;
}

export function Identity({ name, looks, children }: IdentityProps) {
  const { zh } = useI18n();
  return (
    <div className={styles.identity}>
      <HeroAvatar heroId={looks.avatarHeroId} frame={getAvatarFrame(looks.avatarFrame).id} size={60} />
      <div className={layout.fill}>
        <div className={layout.wrap}>
          <h3>{name}</h3>
          <Badge tone="gold">{playerTitleName(looks.equippedTitle, zh)}</Badge>
        </div>
        <p className={layout.prose}>{shownSignature(looks.signature)}</p>
        {children}
      </div>
    </div>
  );
}

/**
 * `children` is taken out before the rest is passed to `Identity`, so it appears at the bottom of
 * the card instead of under the signature. Without a `card` the row of lanes and badges is left
 * out.
 */
export function CallingCardFace({
  card,
  heroId,
  children,
  ...identity
}: IdentityProps & { card?: CallingCard; heroId: string }) {
  const { say } = useI18n();
  // The Chinese word is what is stored, and it doubles as the key to its English form. A word
  // missing from the table is shown unchanged in both languages.
  const worded = (table: ReadonlyMap<string, string>, words: string) => say(words, table.get(words) ?? words);
  // Lanes with unknown ids are skipped before an icon is drawn. Lanes and tags serve as React
  // keys, so neither list may contain duplicates.
  return (
    <Panel className={styles.callingCard}>
      <Picture src={heroCardImageUrl(heroId)} className={styles.art} />
      <Identity {...identity} />
      {card && (
        <div className={layout.wrap}>
          {card.lanes
            .filter((lane) => KNOWN_LANE_IDS.has(lane))
            .map((lane) => (
              <LaneIcon key={lane} lane={lane} size={22} />
            ))}
          <Badge tone="azure">{worded(PLAY_TIMES, card.playTime)}</Badge>
          {card.tags.map((tag) => (
            <Badge key={tag} tone="jade">
              {worded(PLAY_STYLE_TAGS, tag)}
            </Badge>
          ))}
        </div>
      )}
      {children}
    </Panel>
  );
}

/**
 * The label is the React key of its entry, so labels within one call must differ. Values may be
 * any renderable node, not just numbers.
 */
export function Figures({ figures }: { figures: readonly (readonly [label: string, value: ReactNode])[] }) {
  return (
    <dl className={styles.figures}>
      {figures.map(([label, value]) => (
        <div key={label}>
          <dt className={layout.note}>{label}</dt>
          <dd>{value}</dd>
        </div>
      ))}
    </dl>
  );
}
