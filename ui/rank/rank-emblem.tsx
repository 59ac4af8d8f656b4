/*
 * Shows a rank as a picture, with an optional division numeral and stars. `resolveRankTier` turns
 * the rank, even a missing one, into a realm, which supplies the name, the colours and the
 * picture's key. If the picture is absent or fails to load, `DrawnCrest` draws a crest in the
 * realm's colours with one character on it. The colours are also set as CSS variables on the outer
 * element, so everything inside can use them.
 */
import { type CSSProperties, useId } from 'react';
import { divisionNumeral, resolveRankTier, type ShownRank } from '#shared/ranks/rank-labels';
import type { RankRealmStyle } from '#shared/ranks/rank-realms';
import { iconUrl } from '#ui/icons/icon-keys';
import { useI18n } from '#ui/language/use-i18n';
import { Picture } from '#ui/pictures/picture.tsx';
import { RankStars } from '#ui/rank/rank-stars.tsx';
import { classNames } from '#ui/theme/class-names';
import { square } from '#ui/theme/rem';
import styles from './rank.module.css';

interface RankEmblemProps {
  rank?: ShownRank | null;
  /**
   * The side of the emblem. The stars are 1.45 times as wide but at least 84: a size of 64 gives
   * 92.8, while 48 would give 69.6 and gets 84.
   */
  size?: number;
  className?: string;
  showDivision?: boolean;
  animated?: boolean;
  showStars?: boolean;
  /**
   * Has an effect only together with `showStars`, and not during placement.
   */
  starDelta?: number;
}

export function RankEmblem(props: RankEmblemProps) {
  const { rank, size = 64, className, showDivision, animated, showStars, starDelta } = props;
  const { say } = useI18n();
  const realm = resolveRankTier(rank);
  const name = say(realm.name, realm.english);
  // During placement there is no settled rank to show. The picture gets a null `src`, which makes
  // `Picture` return its fallback at once, and the numeral and the stars are left out.
  const placing = Boolean(rank?.placement);
  // Can be `false` instead of a numeral; the badge is drawn only for a truthy value.
  const numeral = showDivision && !placing && divisionNumeral(rank?.division);
  const colours = {
    '--primary': realm.primary,
    '--accent': realm.accent,
    '--glow': realm.glow,
  } as CSSProperties;
  return (
    <span className={classNames(styles.emblem, className)} style={{ ...square(size), ...colours }}>
      <span className={classNames(styles.face, animated && styles.floating)}>
        <Picture
          src={placing ? null : iconUrl('ranks', realm.id)}
          alt={name}
          fallback={
            placing ? (
              <DrawnCrest realm={realm} sign={say('定', '?')} signSize={16} />
            ) : (
              <DrawnCrest realm={realm} sign={name.charAt(0)} signSize={15} />
            )
          }
        />
      </span>
      {showStars && !placing && (
        <RankStars
          stars={rank?.stars ?? 0}
          maxStars={rank?.starsMax ?? 5}
          width={Math.max(84, 1.45 * size)}
          delta={starDelta}
          className={styles.above}
        />
      )}
      {numeral && (
        <span className={styles.division} style={{ background: realm.badgeBg }}>
          {numeral}
        </span>
      )}
    </span>
  );
}

interface DrawnCrestProps {
  realm: RankRealmStyle;
  sign: string;
  /**
   * In units of the 120-unit viewBox, so the character scales with the emblem.
   */
  signSize: number;
}

/**
 * Paints from back to front: wings, crown, shield, dark face, core, character. One pair of wings
 * is always there; a `wingCount` of 3 adds the dashed ring and 4 adds a second pair.
 */
function DrawnCrest({ realm, sign, signSize }: DrawnCrestProps) {
  // Prefix for the three gradient ids, so that crests of different realms on one page keep their
  // own colours.
  const id = useId();
  const { primary, secondary, accent, wingCount } = realm;
  const body = `url(#${id}-body)`;
  // The stops shared by the body and the core. `middle` is where the primary colour is reached:
  // 0.45 for the body and 0.55 for the core.
  const metal = (middle: number) => (
    <>
      <stop stopColor={accent} />
      <stop offset={middle} stopColor={primary} />
      <stop offset={1} stopColor={secondary} />
    </>
  );
  // The origin is at the centre, so `scale(-1 1)` mirrors the right wings to the left and only one
  // side needs path data.
  return (
    <svg
      viewBox="-60 -60 120 120"
      className={styles.crest}
      strokeLinejoin="round"
      role="img"
      aria-label={sign}
    >
      <linearGradient id={`${id}-body`} x2={1} y2={1}>
        {metal(0.45)}
      </linearGradient>
      <linearGradient id={`${id}-face`} x2={0} y2={1}>
        <stop stopColor="#1b2638" />
        <stop offset={1} stopColor="#080e1a" />
      </linearGradient>
      <radialGradient id={`${id}-core`} cy={0.35}>
        {metal(0.55)}
      </radialGradient>
      {wingCount >= 3 && <circle r={46} fill="none" stroke={primary} strokeDasharray="4 4" />}
      {[1, -1].map((side) => (
        <g key={side} transform={`scale(${side} 1)`} fill={body}>
          <path d="M24-12 58-20 47-5l8 1L42 9l5 3-23 12z" />
          {wingCount >= 4 && <path d="m16-24 32-23-7 16 6-1-21 18z" />}
        </g>
      ))}
      <path d="m-15-30-3-18 10 7 8-14 8 14 10-7-3 18z" fill={body} stroke={accent} />
      <path d="M0-38 29-20v40L0 42-29 20v-40z" fill={body} stroke={accent} strokeWidth={1.5} />
      <path d="M0-30 23-16v33L0 34-23 17v-33z" fill={`url(#${id}-face)`} stroke={primary} />
      <path d="M0-22 19 1 0 24-19 1z" fill={`url(#${id}-core)`} stroke={accent} />
      <path d="m0-19 8 10-8 10-8-10z" fill="#fff" opacity={0.34} />
      <path d="m0 45 4 6-4 7-4-7z" fill={body} />
      <text y={6.5} fontSize={signSize}>
        {sign}
      </text>
    </svg>
  );
}
