import { create } from 'zustand';
import { translate } from '#shared/text/translate';
import { clearToast, showToast } from '#ui/layers/toast-store';

export type AppScreen =
  | 'gate'
  | 'title'
  | 'ranked_hall'
  | 'party'
  | 'online_draft'
  | 'draft'
  | 'battle'
  | 'open_world'
  | 'stage_mode';

/** They have no chat of the lobby. */
export const ADVENTURES: readonly AppScreen[] = ['open_world', 'stage_mode'];

/** They have no room for the lobby's banners. */
export const MATCH_SCREENS: readonly AppScreen[] = ['draft', 'online_draft', 'battle'];

/** Windows that are opened above a screen. */
export type AppPanel =
  | 'hero_codex'
  | 'runes'
  | 'store'
  | 'sect'
  | 'bag'
  | 'tasks'
  | 'social'
  | 'tribunal'
  | 'settings'
  | 'profile'
  | 'play_modes'
  | 'rooms'
  | 'watch_center'
  | 'download'
  | 'hud_editor';

export interface PanelProps {
  /** The second argument of `openPanel`. */
  subject: string | undefined;
  onClose: () => void;
}

interface ShownPanel {
  panel: AppPanel;
  /** What the window shows first, such as a tab or a player's profile. */
  panelSubject: string | undefined;
  /** Another number each time a window is opened, but the same when the player returns to it. */
  opening: number;
}

interface ShellState {
  screen: AppScreen;
  panel: AppPanel | null;
  panelSubject: string | undefined;
  opening: number;
  /** The windows that led to the open one. Closing it returns to the last of them. */
  openers: readonly ShownPanel[];
}

/** The current screen and the window above it, if there is one. */
export const useShell = create<ShellState>(() => ({
  screen: 'gate',
  panel: null,
  panelSubject: undefined,
  opening: 0,
  openers: [],
}));

let openings = 0;

// Messages disappear when the screen or window changes. A message about the change must be shown after it.
useShell.subscribe((now, before) => {
  if (now.screen !== before.screen || now.panel !== before.panel) clearToast();
});

export function useIsInAdventure(): boolean {
  return useShell(({ screen }) => ADVENTURES.includes(screen));
}

export function showScreen(screen: AppScreen): void {
  useShell.setState({ screen });
}

export function openPanel(panel: AppPanel, panelSubject?: string): void {
  const { panel: opener, panelSubject: openerSubject, opening, openers } = useShell.getState();
  const path = opener ? [...openers, { panel: opener, panelSubject: openerSubject, opening }] : [];
  const known = path.findIndex((shown) => shown.panel === panel);
  useShell.setState({
    panel,
    panelSubject,
    opening: ++openings,
    openers: known < 0 ? path : path.slice(0, known),
  });
}

/** Closes the window and returns to the one from which it was opened, if any. */
export function leavePanel(): void {
  const { openers } = useShell.getState();
  const nothing = { panel: null, panelSubject: undefined };
  useShell.setState({ ...(openers.at(-1) ?? nothing), openers: openers.slice(0, -1) });
}

/** Closes the window and those that led to it, because the player goes elsewhere. */
export function closePanel(): void {
  useShell.setState({ panel: null, panelSubject: undefined, openers: [] });
}

/** Shows the message of an error, or `otherwise` if it has none. */
export function showFailure(error: unknown, otherwise = String(error)): void {
  showToast(failureText(error, otherwise), { tone: 'cinnabar' });
}

export function failureText(error: unknown, otherwise: string): string {
  return translate((error instanceof Error && error.message) || otherwise);
}
