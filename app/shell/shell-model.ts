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

/** The windows that open over a screen. */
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

interface ShellState {
  screen: AppScreen;
  panel: AppPanel | null;
  /** What the open window is asked to show: a tab, or whose profile. */
  panelSubject: string | undefined;
}

/** One screen, and at most one window over it. */
export const useShell = create<ShellState>(() => ({ screen: 'gate', panel: null, panelSubject: undefined }));

// A toast does not outlive its screen or window: tell why they change after changing them.
useShell.subscribe((now, before) => {
  if (now.screen !== before.screen || now.panel !== before.panel) clearToast();
});

export function showScreen(screen: AppScreen): void {
  useShell.setState({ screen });
}

export function openPanel(panel: AppPanel, panelSubject?: string): void {
  useShell.setState({ panel, panelSubject });
}

export function closePanel(): void {
  useShell.setState({ panel: null, panelSubject: undefined });
}

/** Shows what a failed call says of itself. */
export function showFailure(error: unknown, otherwise = String(error)): void {
  showToast(failureText(error, otherwise), { tone: 'cinnabar' });
}

export function failureText(error: unknown, otherwise: string): string {
  return translate((error instanceof Error && error.message) || otherwise);
}
