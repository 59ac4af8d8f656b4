import type { ComponentProps } from 'react';
import { classNames } from '#ui/theme/class-names';
import type { Tone } from '#ui/theme/tone';
import styles from './card.module.css';

/**
 * A tile that can be pressed and selected: a hero, a game mode, an item for sale, a mail. The tone shows its
 * rarity or its team.
 */
export function Card({
  selected,
  tone,
  className,
  ...button
}: ComponentProps<'button'> & { selected?: boolean; tone?: Tone }) {
  return (
    <button
      type="button"
      aria-pressed={selected}
      data-tone={tone ?? 'plain'}
      className={classNames(styles.card, className)}
      {...button}
    />
  );
}
