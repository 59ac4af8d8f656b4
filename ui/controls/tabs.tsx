/*
 * Draws one button per option and marks the one whose value equals `value`. The selection stays
 * with the caller: a click only reports the option's value through `onChange`, and `rail` changes
 * nothing but the styling and the announced orientation.
 */
import { type ChoiceProps, selectByArrowKey } from '#ui/controls/choice';
import { CountBadge } from '#ui/marks/badge.tsx';
import { classNames } from '#ui/theme/class-names';
import styles from './tabs.module.css';

interface TabsProps<Value> extends ChoiceProps<Value> {
  /** Stacks the tabs down the left side instead of laying them out in a row. */
  rail?: boolean;
}

/**
 * Each value doubles as the React key of its tab, which has to be a string or a number, so no
 * value may occur twice in `options`.
 */
export function Tabs<Value extends string | number>({ rail, ...choice }: TabsProps<Value>) {
  const { label, options, value, onChange, className } = choice;
  return (
    <div
      role="tablist"
      aria-label={label}
      aria-orientation={rail ? 'vertical' : 'horizontal'}
      className={classNames(rail ? styles.rail : styles.row, className)}
      onKeyDown={selectByArrowKey}
    >
      {options.map((option) => (
        <button
          key={option.value}
          type="button"
          role="tab"
          aria-selected={option.value === value}
          disabled={option.disabled}
          className={styles.tab}
          onClick={() => onChange(option.value)}
        >
          {option.icon}
          <span className={styles.label}>{option.label}</span>
          <CountBadge count={option.badge} inline />
        </button>
      ))}
    </div>
  );
}
