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

/** Applies one picture of the set to the battle view's element. */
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

  /** The platform's own pointer shows again. */
  reset(): void {
    this.current = undefined;
    if (this.element) this.element.style.cursor = '';
  }
}

export const EDGE_MARGIN = 0.035;

/** The pan direction at the edge of the view, if the pointer is there; the position runs from 0 to 1. */
export function edgePanCursorKind(nx: number, ny: number, margin = EDGE_MARGIN): EdgePanKind | undefined {
  const row = ny < margin ? 'n' : ny > 1 - margin ? 's' : '';
  const column = nx < margin ? 'w' : nx > 1 - margin ? 'e' : '';
  return row || column ? (`edge_pan_${row}${column}` as EdgePanKind) : undefined;
}
