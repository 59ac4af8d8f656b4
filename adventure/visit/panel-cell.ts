/** A button or label of an adventure's panel. Panels are laid out on a page of 680 by 316. */
export interface PanelCell {
  /** Stays the same as long as the cell has the same meaning. */
  id: string;
  x: number;
  y: number;
  w: number;
  h: number;
  title: string;
  /** Whether the title is a player's name, which must not be translated. */
  isTyped?: boolean;
  detail?: string;
  /** Whether the detail is a player's name. */
  isDetailTyped?: boolean;
  /** Absent for labels. */
  tap?: () => void;
  /** Selected or recommended. */
  active?: boolean;
  disabled?: boolean;
  /** Id of the item whose icon is shown before the text. */
  icon?: string;
}

export type CellBounds = readonly [x: number, y: number, w: number, h: number];

/** The title and the close button with which every panel begins. */
export function buildPanelHeader(title: string, close: () => void): PanelCell[] {
  return [
    cellAt('title', [12, 7, 560, 31], { title }),
    cellAt('close', [591, 6, 79, 34], { title: '关闭', tap: close }),
  ];
}

export function cellAt(
  id: string,
  [x, y, w, h]: CellBounds,
  content: Omit<PanelCell, 'id' | 'x' | 'y' | 'w' | 'h'>,
): PanelCell {
  return { id, x, y, w, h, ...content };
}
