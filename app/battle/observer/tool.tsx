import { LineGlyphIcon } from '#ui/ornaments/line-glyph-icon.tsx';
import type { LineGlyphName } from '#ui/ornaments/line-glyphs';
import { Picture } from '#ui/pictures/picture.tsx';
import styles from './controls.module.css';

interface ToolProps {
  label: string;
  glyph?: LineGlyphName;
  /** A picture to show instead of the icon. */
  art?: string;
  /** Hides the text. */
  bare?: boolean;
  isOn?: boolean;
  disabled?: boolean;
  onClick: () => unknown;
}

/** A low button for use in rows above the battlefield. */
export function Tool({ label, glyph, art, bare, isOn, disabled, onClick }: ToolProps) {
  return (
    <button
      type="button"
      className={styles.tool}
      aria-label={label}
      title={label}
      aria-pressed={isOn}
      disabled={disabled}
      onClick={onClick}
    >
      {art ? <Picture src={art} /> : glyph && <LineGlyphIcon name={glyph} size={16} />}
      {!bare && label}
    </button>
  );
}
