/*
 * A search box that shows its label as the placeholder, because the label itself is hidden.
 */
import { TextField } from '#ui/controls/fields.tsx';
import styles from './workshop.module.css';

export function SearchField(field: { label: string; value: string; onChange: (value: string) => void }) {
  return (
    <TextField hideLabel glyph="search" placeholder={field.label} className={styles.search} {...field} />
  );
}
