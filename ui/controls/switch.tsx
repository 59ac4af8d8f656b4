/*
 * Draws two on/off controls that keep no state: a press reports the opposite of `checked`, and the
 * caller has to pass the new value back.
 */
import type { ReactNode } from 'react';
import { LineGlyphIcon } from '#ui/ornaments/line-glyph-icon.tsx';
import styles from './switch.module.css';

interface OnOffProps {
  checked: boolean;
  onChange: (checked: boolean) => void;
  disabled?: boolean;
}

/**
 * `label` is for screen readers only. The text that players see belongs to the `SettingRow` around the
 * switch.
 */
export function Switch({ label, checked, onChange, disabled }: OnOffProps & { label: string }) {
  return (
    <button
      type="button"
      role="switch"
      aria-label={label}
      aria-checked={checked}
      disabled={disabled}
      className={styles.switch}
      onClick={() => onChange(!checked)}
    />
  );
}

/**
 * The input sits inside the label, so a press on `children` toggles it too, and that text also
 * becomes its accessible name.
 */
export function Checkbox({ checked, onChange, disabled, children }: OnOffProps & { children: ReactNode }) {
  return (
    <label className={styles.checkbox}>
      <input type="checkbox" checked={checked} disabled={disabled} onChange={() => onChange(!checked)} />
      <LineGlyphIcon name="check" size={14} className={styles.tick} />
      <span>{children}</span>
    </label>
  );
}
