/*
 * Small labels that the hub's views share for stars, stamina, power and stone rewards. They hold
 * no state and draw what they are given; `FreeStones` builds on `Stones` and can add the daily
 * limit.
 */
import type { ReactNode } from 'react';
import { FULL_STARS } from '#adventure/save/stage-profile';
import { PROGRESSION_CONFIG } from '#shared/economy/progression';
import { Icon } from '#ui/icons/icons.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { classNames } from '#ui/theme/class-names';
import styles from './hub.module.css';

/**
 * Taken from the shared economy settings, so the text in `FreeStones` changes with them.
 */
const { dailyCap } = PROGRESSION_CONFIG.matchReward;

/**
 * `stars` must be a whole number from 0 to `FULL_STARS`. Beyond either end one of the `repeat`
 * calls gets a negative count and throws a `RangeError`.
 */
export function StarRow({ stars }: { stars: number }) {
  return (
    <span className={styles.stars} role="img" aria-label={`${stars}/${FULL_STARS}`}>
      <b>{'★'.repeat(stars)}</b>
      {'☆'.repeat(FULL_STARS - stars)}
    </span>
  );
}

export function Stamina({ children }: { children: ReactNode }) {
  return (
    <span className={styles.fact}>
      <i className={styles.drop} />
      {children}
    </span>
  );
}

export function Power({ children }: { children: ReactNode }) {
  return (
    <span className={styles.fact}>
      <Icon folder="ui" name="menu_battle" size={18} />
      {children}
    </span>
  );
}

/** A reward in spirit stones. */
export function Stones({ children }: { children: ReactNode }) {
  const { say } = useI18n();
  return (
    <span className={classNames(styles.fact, styles.stones)}>
      <Icon folder="ui" name="currency_spirit_stone" size={16} alt={say('灵石', 'Stones')} />
      {children}
    </span>
  );
}

/** The reward of a stage that costs no stamina. Some of these rewards share a daily limit, but only for accounts. */
export function FreeStones({ children, isLimited }: { children: number; isLimited: boolean }) {
  // The caller decides `isLimited`, including the check for an account.
  const { say } = useI18n();
  return (
    <Stones>
      {children}
      {isLimited && <small>{say(`（每日合计至多 ${dailyCap}）`, `(up to ${dailyCap} a day in all)`)}</small>}
    </Stones>
  );
}
