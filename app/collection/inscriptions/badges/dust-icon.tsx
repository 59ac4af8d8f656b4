/*
 * Draws the dust crystal at the given size, 18 by default, with a star glyph of the same size as
 * the picture's fallback.
 */
import { LineGlyphIcon } from '#ui/ornaments/line-glyph-icon.tsx';
import { Picture } from '#ui/pictures/picture.tsx';
import { square } from '#ui/theme/rem';
import styles from './badges.module.css';
import { INSCRIPTION_PICTURES } from './inscription-art';

export function InscriptionDustIcon({ size = 18 }: { size?: number }) {
  return (
    <span className={styles.dust} style={square(size)}>
      <Picture src={INSCRIPTION_PICTURES.dust} fallback={<LineGlyphIcon name="star" size={size} />} />
    </span>
  );
}
