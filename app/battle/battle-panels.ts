import { type BattlePanel, useBattle } from '#app/battle/battle-model';
import { closePanel, useShell } from '#app/shell/shell-model';
import { getModeRules } from '#core/map/mode-rules';

export function setBattlePanel(panel: BattlePanel, isOpen: boolean): void {
  const { panels: before, scoreboardPinned } = useBattle.getState();
  if (before.has(panel) === isOpen) return;
  const panels = new Set(before);
  if (isOpen) panels.add(panel);
  else panels.delete(panel);
  useBattle.setState({ panels, scoreboardPinned: scoreboardPinned && panels.has('scoreboard') });
}

/** Pauses a match without other human players while its player has left the page. */
export function pauseInAbsence(): void {
  const { launch, ready, result } = useBattle.getState();
  if (ready && !result && launch?.kind === 'local' && !launch.spectate) setBattlePanel('pause', true);
}

export function toggleBattlePanel(panel: BattlePanel): void {
  setBattlePanel(panel, !useBattle.getState().panels.has(panel));
}

/** Shows the scoreboard while its key is held. A pinned scoreboard stays open. */
export function holdScoreboard(isHeld: boolean): void {
  setBattlePanel('scoreboard', isHeld || useBattle.getState().scoreboardPinned);
}

export function toggleScoreboardPin(): void {
  const scoreboardPinned = !useBattle.getState().scoreboardPinned;
  // Pinned first: on phones, opening a panel releases all keys, which would close a scoreboard that is not
  // pinned.
  useBattle.setState({ scoreboardPinned });
  setBattlePanel('scoreboard', scoreboardPinned);
}

/** Whether the HUD offers to command the waves. A duel is decided too early for that. */
export function offersWaveCommand(modeId: string): boolean {
  const { firstWaveSec, duelWinConditions } = getModeRules(modeId);
  return firstWaveSec < Infinity && !duelWinConditions;
}

export function toggleStats(): void {
  useBattle.setState(({ statsExpanded }) => ({ statsExpanded: !statsExpanded }));
}

/** Called for the phone's Back when no window is open. */
export function goBackInBattle(): void {
  const { ready, failure, result } = useBattle.getState();
  if (ready && !failure && !result && !closeTopPanel()) setBattlePanel('pause', true);
}

const ESCAPE_ORDER: readonly BattlePanel[] = [
  'hud_editor',
  'settings',
  'shop',
  'skill_details',
  'doctrine',
  'scoreboard',
  'quick_chat',
  'pause',
];

/**
 * Called for Escape. Closes the top window, first those of the app and then those of the battle. Returns
 * whether anything was open.
 */
export function closeTopPanel(): boolean {
  if (useShell.getState().panel) {
    closePanel();
    return true;
  }
  const { panels, scoreboardPinned } = useBattle.getState();
  const top = ESCAPE_ORDER.find((panel) => panels.has(panel) && (panel !== 'scoreboard' || scoreboardPinned));
  if (top) setBattlePanel(top, false);
  return top !== undefined;
}
