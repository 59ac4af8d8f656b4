import { type ReactNode, useId } from 'react';
import { IconButton } from '#ui/controls/button.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Layer } from '#ui/layers/layer.tsx';
import { useWindowKeys } from '#ui/layers/use-window-keys';
import { classNames } from '#ui/theme/class-names';
import text from '#ui/theme/text.module.css';
import styles from './window.module.css';

export interface WindowProps {
  title: string;
  /** What assistive technology calls the window, if that is not its title. */
  label?: string;
  subtitle?: ReactNode;
  /** Without it the window has no close button, and neither Escape nor a press beside it does anything. */
  onClose?: () => void;
  /** "small" and "medium" are as high as their content; "large" and "full" keep their height, for tabs and lists. */
  size?: 'small' | 'medium' | 'large' | 'full';
  /** Nothing closes it for now: an answer is awaited. */
  locked?: boolean;
  closeLabel?: string;
  /** Stands before the title: a way back, a sign. */
  lead?: ReactNode;
  /** Stands in the head, before the close button: a wallet, a search field. */
  tools?: ReactNode;
  /** Stands at the left of the body: side tabs. */
  rail?: ReactNode;
  /** The buttons at the foot. */
  footer?: ReactNode;
  /** The body has no padding and does not scroll: its content lays itself out. */
  flush?: boolean;
  /** Goes to the body. */
  className?: string;
  children?: ReactNode;
}

/** A modal window. It is open for as long as it is rendered. */
export function Window(props: WindowProps) {
  const {
    title,
    label,
    subtitle,
    onClose,
    locked,
    closeLabel,
    lead,
    size = 'medium',
    tools,
    rail,
    footer,
    flush,
    className,
    children,
  } = props;
  const { say } = useI18n();
  const titleId = useId();
  return (
    <Modal
      onClose={locked ? undefined : onClose}
      aria-label={label}
      aria-labelledby={label ? undefined : titleId}
      className={classNames(styles.window, styles[size])}
    >
      <header className={styles.head}>
        {lead}
        <h2 id={titleId} className={classNames(styles.title, text.lettering)}>
          {title}
        </h2>
        <p className={classNames(styles.subtitle, text.oneLine)}>{subtitle}</p>
        {tools}
        {onClose && (
          <IconButton
            glyph="close"
            label={closeLabel ?? say('关闭', 'Close')}
            disabled={locked}
            onClick={onClose}
          />
        )}
      </header>
      <div className={styles.middle}>
        {rail}
        <div className={classNames(styles.body, flush && styles.flush, className)}>{children}</div>
      </div>
      {footer && <footer className={styles.foot}>{footer}</footer>}
    </Modal>
  );
}

interface ModalProps {
  onClose?: () => void;
  'aria-label'?: string;
  'aria-labelledby'?: string;
  className?: string;
  children: ReactNode;
}

/** A window without a frame, centred over the darkened screen: for a reward's moment, a ready check, a page. */
export function Modal({ onClose, className, ...dialog }: ModalProps) {
  const ref = useWindowKeys(onClose);
  return (
    <Layer>
      <div className={styles.stage} data-tone="gold">
        <div className={styles.scrim} aria-hidden onClick={onClose} />
        <section
          ref={ref}
          role="dialog"
          aria-modal
          className={classNames(styles.modal, className)}
          {...dialog}
        />
      </div>
    </Layer>
  );
}
