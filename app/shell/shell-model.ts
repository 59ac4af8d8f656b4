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

export const LOBBY_SCREENS: readonly AppScreen[] = ['title', 'party', 'ranked_hall'];

/** They have no chat of the lobby. */
export const ADVENTURES: readonly AppScreen[] = ['open_world', 'stage_mode'];

/** They have no room for the lobby's banners until they show the results. */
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

interface ShellState {
  screen: AppScreen;
  panel: AppPanel | null;
  /** What the window shows first, such as a tab or a player's profile. */
  panelSubject: string | undefined;
  /** Another number each time a window is opened. */
  opening: number;
}

/** The current screen and the window above it, if there is one. */
export const useShell = create<ShellState>(() => ({
  screen: 'gate',
  panel: null,
  panelSubject: undefined,
  opening: 0,
}));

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
  useShell.setState(({ opening }) => ({ panel, panelSubject, opening: opening + 1 }));
}

export function closePanel(): void {
  useShell.setState({ panel: null, panelSubject: undefined });
}

/** Shows the message of an error, or `otherwise` if it has none. */
export function showFailure(error: unknown, otherwise = String(error)): void {
  showToast(failureText(error, otherwise), { tone: 'cinnabar' });
}

export function failureText(error: unknown, otherwise: string): string {
  return translate((error instanceof Error && error.message) || otherwise);
}
