/*
 * Draws small SVG brackets, each made of two nested lines and a round gem, at the corners of the
 * parent. The two exported components hold no drawing of their own: they look up colours by tone,
 * choose line widths and corners, and pass these to the private `Corners`. That one renders the
 * same top-left drawing for each corner name and leaves placing and turning it to the class of
 * that name.
 */
import { BRACKET_TONES, ORNAMENT_TONES, type OrnamentProps } from '#ui/ornaments/ornament-tones';
import { classNames } from '#ui/theme/class-names';
import { square } from '#ui/theme/rem';
import styles from './corners.module.css';

/**
 * The viewBox stays at 28 units, so "md" shows the drawing at 20/28 of its size, line widths
 * included.
 */
const SIDES = { sm: 16, md: 20, lg: 26 };
/**
 * Each name is both the React key and a class in the style sheet. "bottomRight" must stay last,
 * because `omitBottomRight` cuts it off with `slice(0, 3)`.
 */
const CORNERS = ['topLeft', 'topRight', 'bottomLeft', 'bottomRight'];

/** A bracket in each corner of the positioned parent element. */
export function CornerFrame({ tone = 'gold', ...frame }: OrnamentProps) {
  const { main, hi, gem } = BRACKET_TONES[tone];
  return (
    <Corners
      {...frame}
      corners={CORNERS}
      outer={{ stroke: main, strokeWidth: 1.7 }}
      inner={{ stroke: hi, strokeWidth: 1 }}
      gem={{ fill: gem, stroke: main }}
    />
  );
}

/** Like `CornerFrame`, with the bright line on the outside. */
export function CornerOrnament({
  tone = 'gold',
  omitBottomRight,
  ...frame
}: OrnamentProps & { omitBottomRight?: boolean }) {
  const { bright, main, gem } = ORNAMENT_TONES[tone];
  return (
    <Corners
      {...frame}
      corners={omitBottomRight ? CORNERS.slice(0, 3) : CORNERS}
      outer={{ stroke: bright, strokeWidth: 1.6 }}
      inner={{ stroke: main, strokeWidth: 1.15 }}
      gem={{ fill: gem, stroke: main }}
    />
  );
}

type Paint = { stroke: string; strokeWidth?: number; fill?: string };
type CornersProps = OrnamentProps & Record<'outer' | 'inner' | 'gem', Paint> & { corners: string[] };

function Corners({ size = 'md', className, corners, outer, inner, gem }: CornersProps) {
  return (
    <span className={classNames(styles.corners, className)}>
      {corners.map((corner) => (
        <svg
          key={corner}
          viewBox="0 0 28 28"
          className={styles[corner]}
          style={square(SIDES[size])}
          aria-hidden="true"
        >
          <path d="M2 26V6a4 4 0 0 1 4-4h20" {...outer} />
          <path d="M6 20v-8a6 6 0 0 1 6-6h8" opacity={0.82} {...inner} />
          <circle cx={5.6} cy={5.6} r={1.7} strokeWidth={0.6} {...gem} />
        </svg>
      ))}
    </span>
  );
}
