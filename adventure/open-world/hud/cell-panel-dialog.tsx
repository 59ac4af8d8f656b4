/*
 * Draws a dialog from a list of positioned cells which the caller produces anew for each drawing.
 * Cells with a tap action become buttons, the others plain text. The dialog holds no copy of the
 * panel's state: a tap changes that state in the caller, then a redraw asks for the cells again.
 */
import { useReducer } from 'react';
import type { PanelCell } from '#adventure/visit/panel-cell';
import { iconUrl } from '#ui/icons/icon-keys';
import { useI18n } from '#ui/language/use-i18n';
import { Modal } from '#ui/layers/window.tsx';
import { Picture } from '#ui/pictures/picture.tsx';
import styles from './cell-panel-dialog.module.css';

/** Size of the page on which the cells are placed. */
const PAGE = { width: 680, height: 316 };
/**
 * One per cent of the page in each direction, 6.8 and 3.16 units. A cell at x 340 gets 340 / 6.8 =
 * 50%, so the cells keep their places when the page is shown at another size.
 */
const PER_CENT = { x: PAGE.width / 100, y: PAGE.height / 100 };

interface CellPanelProps {
  /** Called whenever the dialog is drawn. */
  render(): readonly PanelCell[];
  onClose(): void;
}

/** Shows a panel that is made of cells, as the native shells do. */
export function CellPanelDialog({ render, onClose }: CellPanelProps) {
  const { translate } = useI18n();
  // The count itself is never read. Raising it merely makes React draw the dialog again, which
  // calls render() once more.
  const [, redraw] = useReducer((count: number) => count + 1, 0);
  const cells = render();
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only keeps the browser's menu away, also beside the page.
    <div onContextMenu={(event) => event.preventDefault()}>
      <Modal
        className={styles.page}
        aria-label={translate(cells.find(({ id }) => id === 'title')?.title ?? '')}
        onClose={onClose}
      >
        <div className={styles.cells}>
          {cells.map((cell) => (
            <Cell key={cell.id} cell={cell} onTapped={redraw} />
          ))}
        </div>
      </Modal>
    </div>
  );
}

function Cell({ cell, onTapped }: { cell: PanelCell; onTapped(): void }) {
  const { translate } = useI18n();
  const { id, x, y, w, h, icon, tap, active, disabled } = cell;
  // Text marked as typed is shown as it stands; other text goes through the translation. The
  // detail has a mark of its own and may be missing.
  const title = cell.isTyped ? cell.title : translate(cell.title);
  const detail = cell.isDetailTyped ? cell.detail : cell.detail && translate(cell.detail);
  const box = {
    className: styles.cell,
    'data-cell': id,
    'data-active': active,
    style: {
      left: `${x / PER_CENT.x}%`,
      top: `${y / PER_CENT.y}%`,
      width: `${w / PER_CENT.x}%`,
      height: `${h / PER_CENT.y}%`,
    },
  };
  const content = (
    <>
      {icon && <Picture src={iconUrl('items', icon)} />}
      <span>
        <b>{title}</b>
        {detail && <small>{detail}</small>}
      </span>
    </>
  );
  if (!tap) return <p {...box}>{content}</p>;
  return (
    <button
      type="button"
      {...box}
      data-pve={id}
      disabled={disabled}
      title={detail ? `${title} · ${detail}` : title}
      onClick={() => {
        // The redraw shows what the tap has changed by the time it returns. A change that arrives
        // later, such as after a request, needs another redraw.
        tap();
        onTapped();
      }}
    >
      {content}
    </button>
  );
}
