import { type ReactNode, useId } from 'react';
import { IconButton } from '#ui/controls/button.tsx';
import { useSleep } from '#ui/controls/use-recent-change';
import { useI18n } from '#ui/language/use-i18n';
import { Layer } from '#ui/layers/layer.tsx';
import { useStrayClickGuard } from '#ui/layers/use-stray-click-guard';
import { useWindowKeys } from '#ui/layers/use-window-keys';
import { classNames } from '#ui/theme/class-names';
import text from '#ui/theme/text.module.css';
import styles from './window.module.css';

export interface WindowProps {
  title: string;
  /** The accessible name of the window, if it differs from the title. */
  label?: string;
  subtitle?: ReactNode;
  /** A second line below the title and the subtitle. */
  note?: ReactNode;
  /** Without it the window has no close button, and neither Escape nor a press outside closes it. */
  onClose?: () => void;
  /**
   * "small" and "medium" are as high as their content. "large" and "full" keep their height while tabs or
   * lists change.
   */
  size?: 'small' | 'medium' | 'large' | 'full';
  /** The player cannot close the window for now, because a request is running. */
  locked?: boolean;
  closeLabel?: string;
  /** Placed before the title: a back button or an icon. */
  lead?: ReactNode;
  /** Placed in the header, before the close button: a wallet or a search field. */
  tools?: ReactNode;
  /** Placed to the left of the body, for side tabs. */
  rail?: ReactNode;
  /** The buttons at the bottom. */
  footer?: ReactNode;
  /** The body has no padding and does not scroll; its content does its own layout. */
  flush?: boolean;
  /** See `ModalProps`. */
  unasked?: boolean;
  /** Set on the window itself, for a size of its own. */
  frame?: string;
  /** Set on the body. */
  className?: string;
  children?: ReactNode;
}

/** A modal window. It is open as long as it is rendered. */
export function Window(props: WindowProps) {
  const {
    title,
    label,
    subtitle,
    note,
    onClose,
    locked,
    closeLabel,
    lead,
    size = 'medium',
    tools,
    rail,
    footer,
    flush,
    unasked,
    frame,
    className,
    children,
  } = props;
  const { say } = useI18n();
  const titleId = useId();
  const names = (
    <>
      <h2 id={titleId} className={classNames(styles.title, text.lettering)}>
        {title}
      </h2>
      <p className={styles.subtitle}>{subtitle}</p>
    </>
  );
  return (
    <Modal
      onClose={locked ? undefined : onClose}
      unasked={unasked}
      aria-label={label}
      aria-labelledby={label ? undefined : titleId}
      className={classNames(styles.window, styles[size], frame)}
    >
      <header className={styles.head}>
        {lead}
        {note ? (
          <div className={styles.names}>
            {names}
            <p className={styles.note}>{note}</p>
          </div>
        ) : (
          names
        )}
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
  /** Appears in the middle of a fight. At first it takes no click or key, because that was meant for the fight. */
  unasked?: boolean;
  'aria-label'?: string;
  'aria-labelledby'?: string;
  className?: string;
  children: ReactNode;
}

/**
 * A window without a frame, centred over the darkened screen, for a reward, a ready check or a single
 * picture.
 */
export function Modal({ onClose, unasked = false, className, ...dialog }: ModalProps) {
  const isAsleep = useSleep(unasked);
  const ref = useWindowKeys(isAsleep ? undefined : onClose);
  const guard = useStrayClickGuard(isAsleep);
  return (
    <Layer>
      <div className={styles.stage} data-tone="gold" onClickCapture={guard}>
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
