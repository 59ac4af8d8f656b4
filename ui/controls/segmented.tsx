/*
 * Draws one button per option and keeps no selection itself: a press reports the value, and the
 * owner passes it back to mark the button as pressed. Arrow keys bubble up to the fieldset, whose
 * handler focuses and clicks a neighbouring enabled button, so both ways end in the same onChange.
 */
import { type ChoiceProps, selectByArrowKey } from '#ui/controls/choice';
import { classNames } from '#ui/theme/class-names';
import styles from './segmented.module.css';

/** A few options side by side, for a setting or a filter. */
export function Segmented<Value extends string | number>(props: ChoiceProps<Value>) {
  const { label, options, value, onChange, className } = props;
  return (
    <fieldset
      aria-label={label}
      className={classNames(styles.segments, className)}
      onKeyDown={selectByArrowKey}
    >
      {options.map((option) => (
        <button
          key={option.value}
          type="button"
          aria-pressed={option.value === value}
          disabled={option.disabled}
          className={styles.segment}
          onClick={() => onChange(option.value)}
        >
          {option.icon}
          {option.label}
        </button>
      ))}
    </fieldset>
  );
}
