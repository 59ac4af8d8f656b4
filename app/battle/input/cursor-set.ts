import { pictureOf } from '#app/battle/input/cursor-pictures';

export type CursorKind =
  | 'default'
  | 'champ_only'
  | 'hover_enemy'
  | 'hover_ally'
  | 'attack_move'
  | 'attack_move_enemy'
  | 'skill_aim'
  | 'ping'
  | 'pan_drag'
  | 'disabled'
  | EdgePanKind;

export type EdgePanKind = `edge_pan_${'n' | 'ne' | 'e' | 'se' | 's' | 'sw' | 'w' | 'nw'}`;

/** Sets the cursor of the battle view. */
export class CursorManager {
  private current: CursorKind | undefined;
  private readonly element: HTMLElement | null;

  constructor(element: HTMLElement | null) {
    this.element = element;
  }

  getCurrent(): CursorKind | undefined {
    return this.current;
  }

  setCursor(kind: CursorKind): void {
    if (kind === this.current) return;
    this.current = kind;
    if (this.element) this.element.style.cursor = pictureOf(kind);
  }

  /** Restores the normal cursor. */
  reset(): void {
    this.current = undefined;
    if (this.element) this.element.style.cursor = '';
  }
}

const EDGE_MARGIN = 0.035;

/**
 * Returns the direction in which the camera moves if the pointer is at an edge. The position runs from 0 to
 * 1.
 */
export function edgePanCursorKind(nx: number, ny: number, margin = EDGE_MARGIN): EdgePanKind | undefined {
  const row = ny < margin ? 'n' : ny > 1 - margin ? 's' : '';
  const column = nx < margin ? 'w' : nx > 1 - margin ? 'e' : '';
  return row || column ? (`edge_pan_${row}${column}` as EdgePanKind) : undefined;
}
