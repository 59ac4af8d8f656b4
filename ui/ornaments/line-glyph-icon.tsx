/*
 * Finds a glyph by name and draws up to four paths in one SVG. They are painted in the order wash,
 * line, dashed, solid, so a later one covers an earlier one.
 */
import { LINE_GLYPHS, type LineGlyph } from '#ui/ornaments/line-glyphs';
import { classNames } from '#ui/theme/class-names';
import { square } from '#ui/theme/rem';
import styles from './line-glyph-icon.module.css';

/**
 * A `Map` finds only the listed names, whereas indexing the plain object with "constructor" would
 * return an inherited property.
 */
const GLYPHS = new Map<string, LineGlyph>(Object.entries(LINE_GLYPHS));

/** A small icon in the colour of the text around it. An unknown name draws nothing. */
export function LineGlyphIcon({
  name,
  size = 15,
  className,
}: {
  /**
   * Any string is accepted, so a wrong name shows up only at run time, as a missing icon.
   */
  name: string;
  size?: number;
  className?: string;
}) {
  const glyph = GLYPHS.get(name);
  if (!glyph) return null;
  return (
    <svg
      viewBox="0 0 24 24"
      style={square(size)}
      className={classNames(styles.glyph, className)}
      aria-hidden="true"
    >
      {glyph.wash && <path d={glyph.wash} fill="currentColor" fillOpacity={0.18} />}
      {glyph.line && <path d={glyph.line} />}
      {glyph.dashed && <path d={glyph.dashed} strokeDasharray="1.5 3.4" />}
      {glyph.solid && <path d={glyph.solid} fill="currentColor" />}
    </svg>
  );
}
