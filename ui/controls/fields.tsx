/*
 * Labelled form fields that share one frame. TextField, TextArea and Select each hand Field a
 * function that draws their control; Field makes the id and passes back the attributes that tie
 * the control to its label and note. Typed text runs through useTyping and a selection through
 * useEarlyChoice, while the owner keeps the real value. SettingRow stands apart and does no such
 * wiring.
 */
import { type ComponentProps, type ReactNode, useId } from 'react';
import type { ChoiceProps } from '#ui/controls/choice';
import { letGoBeforeLeaving, useTyping } from '#ui/controls/input-method';
import { useEarlyChoice } from '#ui/controls/use-early-choice';
import { LineGlyphIcon } from '#ui/ornaments/line-glyph-icon.tsx';
import type { LineGlyphName } from '#ui/ornaments/line-glyphs';
import { classNames } from '#ui/theme/class-names';
import text from '#ui/theme/text.module.css';
import styles from './fields.module.css';

interface FieldProps {
  label: string;
  /** Keeps the label for screen readers only, as for a search box or the chat input. */
  hideLabel?: boolean;
  hint?: ReactNode;
  /**
   * Takes the place of the hint while it is set. Null and an empty string both mean that there is
   * no error.
   */
  error?: string | null;
  className?: string;
}

/**
 * The owner gets the text itself instead of an event, and must supply the value.
 */
type Typed<Tag extends 'input' | 'textarea'> = FieldProps &
  Omit<ComponentProps<Tag>, 'onChange' | 'value'> & { value: string; onChange: (value: string) => void };

/** `after` is placed inside the box, behind the text: a button or a unit. */
export function TextField(props: Typed<'input'> & { glyph?: LineGlyphName; after?: ReactNode }) {
  const { label, hideLabel, hint, error, className, glyph, after, value, onChange, ...input } = props;
  // Spread last on the input, so that its value and handlers win over anything passed in. Spread
  // earlier, a caller's onCompositionEnd could replace the one that ends an unfinished word.
  const typing = useTyping(value, onChange);
  return (
    <Field {...{ label, hideLabel, hint, error, className }}>
      {(wiring) => (
        <>
          {glyph && <LineGlyphIcon name={glyph} size={16} className={styles.glyph} />}
          <input ref={letGoBeforeLeaving} {...wiring} {...input} {...typing} />
          {after}
        </>
      )}
    </Field>
  );
}

export function TextArea(props: Typed<'textarea'>) {
  const { label, hideLabel, hint, error, className, value, onChange, ...area } = props;
  const typing = useTyping(value, onChange);
  return (
    <Field {...{ label, hideLabel, hint, error, className }}>
      {(wiring) => <textarea ref={letGoBeforeLeaving} rows={3} {...wiring} {...area} {...typing} />}
    </Field>
  );
}

/** A drop-down list. If `onChange` returns a promise, the choice is already shown until it settles. */
export function Select<Value extends string | number>(
  props: FieldProps & ChoiceProps<Value> & { disabled?: boolean },
) {
  // What remains, such as the label, the hint and the class name, belongs to the frame.
  const { options, value, onChange, disabled, ...field } = props;
  // The choice is looked up by its index, because the element's own value is a string and a number
  // such as 2 would come back as "2". This needs exactly one list entry per option, in the same
  // order.
  const [shown, choose] = useEarlyChoice(value, onChange);
  return (
    <Field {...field}>
      {(wiring) => (
        <>
          <select
            {...wiring}
            value={shown}
            disabled={disabled}
            onChange={(event) => choose(options[event.target.selectedIndex]!.value)}
          >
            {options.map((option) => (
              <option key={option.value} value={option.value} disabled={option.disabled}>
                {option.label}
              </option>
            ))}
          </select>
          <LineGlyphIcon name="down" size={14} className={styles.arrow} />
        </>
      )}
    </Field>
  );
}

/** One row of a settings list: its name on the left, its control on the right. */
export function SettingRow({
  label,
  hint,
  lead,
  children,
}: {
  label: string;
  hint?: ReactNode;
  /** Placed before the label. */
  lead?: ReactNode;
  /**
   * The label is a plain paragraph that is not linked to the control, so the control has to bring
   * its own accessible name.
   */
  children: ReactNode;
}) {
  return (
    <div className={styles.row}>
      {lead}
      <div>
        <p>{label}</p>
        {hint && <p className={text.faint}>{hint}</p>}
      </div>
      {children}
    </div>
  );
}

/**
 * Limited to attributes that an input, a textarea and a select all accept, as the same object is
 * spread on each.
 */
type Wiring = Pick<ComponentProps<'input'>, 'id' | 'className' | 'aria-invalid' | 'aria-describedby'>;

function Field(props: FieldProps & { children: (wiring: Wiring) => ReactNode }) {
  const { label, hideLabel, hint, error, className, children } = props;
  // Unique for each instance, so two fields with the same label on one page do not share an id.
  const id = useId();
  const note = error || hint;
  // Without a note there is no paragraph, and the control must not refer to a missing one.
  const noteId = note ? `${id}-note` : undefined;
  return (
    <div className={classNames(styles.field, className)}>
      <label htmlFor={id} className={hideLabel ? text.forReaders : text.soft}>
        {label}
      </label>
      <div className={styles.box}>
        {children({
          id,
          className: styles.entry,
          'aria-invalid': Boolean(error),
          'aria-describedby': noteId,
        })}
      </div>
      {note && (
        <p id={noteId} role={error ? 'alert' : undefined} className={error ? styles.error : text.faint}>
          {note}
        </p>
      )}
    </div>
  );
}
