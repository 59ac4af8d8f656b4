/** One button or label of an adventure's panel. Whoever draws it has a page of 680 by 316 for all of them. */
export interface PanelCell {
  /** The same for as long as the cell means the same. */
  id: string;
  x: number;
  y: number;
  w: number;
  h: number;
  title: string;
  /** The title is what a player is called, and nothing else that needs a translation. */
  isTyped?: boolean;
  detail?: string;
  /** A cell without one is a label. */
  tap?: () => void;
  /** Chosen, or advised. */
  active?: boolean;
  disabled?: boolean;
  /** The item whose picture stands before the text. */
  icon?: string;
}

export type CellBounds = readonly [x: number, y: number, w: number, h: number];

/** Every panel begins with these two. */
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
