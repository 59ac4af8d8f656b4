/*
 * Lays out the draft screen without knowing the rules of a draft. The caller hands in finished
 * nodes for both teams, the clock, the middle and the footer, and DraftHall puts them in place. It
 * draws the bans itself through Bans, in the header and once more in the middle while revealsBans
 * is set. Seat renders a list item, so seats belong in the blue and red nodes, which DraftHall
 * wraps in lists.
 */
import type { ReactNode } from 'react';
import type { PlayTeam } from '#core/model/basics';
import { IconButton } from '#ui/controls/button.tsx';
import { HeroAvatar } from '#ui/icons/hero-avatar.tsx';
import { LaneIcon } from '#ui/icons/icons.tsx';
import { LineGlyphIcon } from '#ui/ornaments/line-glyph-icon.tsx';
import { Backdrop } from '#ui/surfaces/backdrop.tsx';
import { Screen } from '#ui/surfaces/screen.tsx';
import { classNames } from '#ui/theme/class-names';
import text from '#ui/theme/text.module.css';
import styles from './draft-hall.module.css';

export const DRAFT_HALL_PAINTING = '/assets/ui/pc-xianxia/bg_pc_draft_hall.webp';

interface DraftHallProps {
  /** The player's own side, whose seats need more room. */
  side?: PlayTeam;
  title: string;
  hint: string;
  clock?: ReactNode;
  leaveLabel: string;
  onLeave: () => void;
  bans: Record<PlayTeam, readonly string[]>;
  /**
   * The number of places in the header for each team, filled or not. Bans beyond this number are
   * not drawn there.
   */
  banSlots: number;
  /** Shows the bans in large pictures for a moment. */
  revealsBans: boolean;
  blue: ReactNode;
  red: ReactNode;
  footer: ReactNode;
  children: ReactNode;
}

/** The layout of a draft: the teams' seats at the sides, the bans at the top and the heroes in the middle. */
export function DraftHall(props: DraftHallProps) {
  // Only red adds a class, so blue and a missing side share the plain layout. The blue team comes
  // first in the markup on either side.
  const { side, title, hint, bans, banSlots } = props;
  return (
    <Screen
      backdrop={<Backdrop dim src={DRAFT_HALL_PAINTING} />}
      className={classNames(styles.hall, side === 'red' && styles.fromRight)}
    >
      <header className={styles.head}>
        <div>
          <IconButton glyph="back" data-way-back="" label={props.leaveLabel} onClick={props.onLeave} />
          <Bans heroIds={bans.blue} slots={banSlots} side="blue" />
        </div>
        <hgroup>
          <h1 className={text.lettering}>{title}</h1>
          {props.clock}
          <p className={text.oneLine}>{hint}</p>
        </hgroup>
        <div>
          <Bans heroIds={bans.red} slots={banSlots} side="red" />
        </div>
      </header>
      <ul className={styles.team} data-tone="azure">
        {props.blue}
      </ul>
      <div className={styles.centre}>
        {props.children}
        {props.revealsBans && (
          <div className={styles.reveal}>
            <Bans heroIds={bans.blue} slots={bans.blue.length} side="blue" size={56} />
            <Bans heroIds={bans.red} slots={bans.red.length} side="red" size={56} />
          </div>
        )}
      </div>
      <ul className={styles.team} data-tone="cinnabar">
        {props.red}
      </ul>
      <footer className={styles.foot}>{props.footer}</footer>
    </Screen>
  );
}

/**
 * Draws exactly as many places as slots says and fills them in the order of heroIds. With 3 slots
 * and 2 heroes, places 0 and 1 get a picture, and place 2 gets only the ban glyph. The large row
 * passes the length of its list as slots, so it shows every ban and no empty place.
 */
function Bans({
  heroIds,
  slots,
  side,
  size = 28,
}: {
  heroIds: readonly string[];
  slots: number;
  side: PlayTeam;
  size?: number;
}) {
  return (
    <span className={styles.bans}>
      {[...Array(slots).keys()].map((slot) => (
        <span key={slot} data-filled={slot < heroIds.length}>
          {heroIds[slot] && <HeroAvatar heroId={heroIds[slot]} frame={side} size={size} />}
          <LineGlyphIcon name="ban" size={size} />
        </span>
      ))}
    </span>
  );
}

interface SeatProps {
  heroId: string;
  skinId?: string;
  frame: 'gold' | 'select' | PlayTeam;
  /** "none" shows the player's avatar, "open" a hero who may still change, "locked" the final hero. */
  choice: 'none' | 'open' | 'locked';
  name: ReactNode;
  status: string;
  lane?: string | null;
  badge?: string;
  isMe?: boolean;
  acting?: boolean;
  children?: ReactNode;
}

/**
 * The player's own seat stays lit when it isn't acting, so data-acting is what tells a turn apart
 * from data-lit. React writes a false data attribute as the text "false" and leaves out an
 * undefined one, so a style has to test for the value "true", not for the attribute.
 */
export function Seat({
  heroId,
  skinId,
  frame,
  choice,
  name,
  status,
  lane,
  badge,
  isMe,
  acting,
  children,
}: SeatProps) {
  return (
    <li
      className={styles.seat}
      data-tone={isMe ? 'gold' : undefined}
      data-lit={acting || isMe}
      data-acting={acting}
    >
      <span className={styles.portrait} data-choice={choice}>
        <HeroAvatar {...{ heroId, skinId, frame }} className={styles.avatar} size={54} />
        {lane && <LaneIcon lane={lane} size={18} className={styles.lane} />}
        {badge && <small>{badge}</small>}
      </span>
      <span className={styles.words}>
        <span className={text.oneLine}>{name}</span>
        <small className={text.oneLine}>{status}</small>
      </span>
      {children}
    </li>
  );
}
