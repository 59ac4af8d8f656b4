/*
 * Draws one inscription as a hexagonal badge, or an empty socket if the id is not in the catalog.
 * A known inscription is shown as its picture under an SVG frame, with a drawn gem as the
 * picture's fallback. Size and glow reach the style sheet as custom properties, while the frame
 * colours come from the shared palette. Being selected overrides the look of the top level, which
 * in turn overrides the inscription's own colour.
 */
import { type CSSProperties, useId } from 'react';
import { getInscription } from '#core/catalogs/inscription-catalog';
import type { InscriptionColor, InscriptionDefinition } from '#core/model/inscriptions';
import { iconUrl } from '#ui/icons/icon-keys';
import { useI18n } from '#ui/language/use-i18n';
import { Picture } from '#ui/pictures/picture.tsx';
import { classNames } from '#ui/theme/class-names';
import { rem } from '#ui/theme/rem';
import styles from './badges.module.css';
import {
  HEXAGON,
  INSCRIPTION_BADGE_PALETTE,
  INSCRIPTION_PICTURES,
  TIER_NUMERALS,
  TOP_LEVEL,
} from './inscription-art';
import { InscriptionGlyph } from './inscription-glyph.tsx';

/**
 * Lies inside `HEXAGON` with the same centre: it spans 3.8 to 28.2 from top to bottom, against 1.2
 * to 30.8, which leaves 2.6 units at either end.
 */
const INNER_RIM = 'M16 3.8l10.6 6.1v12.2L16 28.2 5.4 22.1V9.9z';
const PALE_GOLD = '#fde68a';

interface InscriptionBadgeProps {
  id: string | undefined;
  /** Colour of the empty slot that is shown if there is no inscription with this `id`. */
  color?: InscriptionColor;
  /**
   * Affects only the frame, the numeral and the tooltip. It is not clamped, and without it the
   * badge looks like one of the top level.
   */
  level?: number;
  size?: number;
  selected?: boolean;
  /**
   * Shown as a number on the badge only if it is above 0, so leaving it out hides it.
   */
  count?: number;
  showTier?: boolean;
  className?: string;
}

export function InscriptionBadge(props: InscriptionBadgeProps) {
  const { translate } = useI18n();
  const {
    id = '',
    color = 'red',
    level = TOP_LEVEL,
    size = 42,
    selected,
    count = 0,
    showTier = true,
  } = props;
  const inscription = getInscription(id);
  // The inscription's own colour wins; the `color` property matters only for an empty socket.
  const { outer, rim, glow } = INSCRIPTION_BADGE_PALETTE[inscription?.color ?? color];
  const className = classNames(styles.badge, props.className);
  // The cast is needed because `CSSProperties` does not know custom properties such as `--size`.
  const look = { '--size': rem(size), '--glow': selected ? PALE_GOLD : glow } as CSSProperties;
  if (!inscription) {
    return (
      <span className={className} style={look}>
        <EmptySocket outline={outer} selected={selected} />
      </span>
    );
  }
  const { nameZh, tagZh } = inscription;
  const isTop = level === TOP_LEVEL;
  // The first match decides. At level 5 a selected badge gets a line of 2.2 and an unselected one
  // a gold line of 1.7; an unselected badge of level 3 gets 1.3 in its palette colour.
  const [stroke, strokeWidth] = selected ? ['#fef08a', 2.2] : isTop ? ['#f5cb66', 1.7] : [outer, 1.3];
  return (
    <span
      className={classNames(className, styles.glowing)}
      style={look}
      title={`${translate(nameZh)} Lv.${level} (${translate(tagZh)})`}
    >
      <Picture
        src={iconUrl('inscriptions', id)}
        alt={translate(nameZh)}
        className={styles.art}
        fallback={<DrawnGem {...{ inscription, isTop, selected }} />}
      />
      <svg viewBox="0 0 32 32" fill="none" strokeLinejoin="round" aria-hidden="true">
        <path d={HEXAGON} {...{ stroke, strokeWidth }} />
        <path d={INNER_RIM} stroke={rim} strokeWidth={0.7} opacity={selected ? 0.65 : 0.32} />
      </svg>
      {showTier && (
        <b className={styles.tier} data-tone={isTop ? 'gold' : 'azure'} data-small={size <= 32}>
          {TIER_NUMERALS[level]}
        </b>
      )}
      {count > 0 && <b className={styles.count}>{count}</b>}
    </span>
  );
}

/**
 * Draws a plus sign in a hexagon over the socket picture. The outline is dashed, 3 units of line
 * and 2 of gap, and becomes solid, thicker and opaque when the socket is selected.
 */
function EmptySocket({ outline, selected }: { outline: string; selected?: boolean }) {
  return (
    <>
      <Picture src={INSCRIPTION_PICTURES.socket} className={styles.socket} />
      <svg
        viewBox="0 0 32 32"
        stroke={selected ? PALE_GOLD : outline}
        strokeOpacity={selected ? 1 : 0.55}
        aria-hidden="true"
      >
        <path
          d={HEXAGON}
          className={styles.hollow}
          strokeWidth={selected ? 2.1 : 1.2}
          strokeDasharray={selected ? undefined : '3 2'}
        />
        <path d="M16 11v10m-5-5h10" strokeWidth={1.6} />
      </svg>
    </>
  );
}

interface DrawnGemProps {
  inscription: InscriptionDefinition;
  isTop: boolean;
  selected?: boolean;
}

/** Includes its own frame, which hides the one for the picture. */
function DrawnGem({ inscription, isTop, selected }: DrawnGemProps) {
  // Ids are shared by the whole page. With a fixed one, `url(#…)` could find the gradient of
  // another badge and fill this gem with the wrong colour.
  const gradient = useId();
  // `glyph` is set as the `color` of the SVG, which is how it reaches `InscriptionGlyph`: that
  // draws in `currentColor`.
  const { top, mid, bot, glyph, outer, rim } = INSCRIPTION_BADGE_PALETTE[inscription.color];
  // Chosen in the same order as the frame over the picture, with slightly different gold and
  // widths for the unselected cases.
  const [stroke, strokeWidth] = selected ? ['#fef08a', 2.2] : isTop ? ['#f5d06e', 1.65] : [outer, 1.35];
  return (
    <svg viewBox="0 0 32 32" color={glyph} strokeLinejoin="round" aria-hidden="true">
      <linearGradient id={gradient} x2="0" y2="1">
        <stop stopColor={top} />
        <stop offset="0.55" stopColor={mid} />
        <stop offset="1" stopColor={bot} />
      </linearGradient>
      <path d={HEXAGON} fill={`url(#${gradient})`} {...{ stroke, strokeWidth }} />
      <path d={INNER_RIM} fill="none" stroke={rim} strokeWidth={0.7} opacity={0.34} />
      <path d="M16 1.2l12.8 7.4H3.2z" fill="#fff" opacity={0.12} />
      <InscriptionGlyph glyph={inscription.glyph} />
    </svg>
  );
}
