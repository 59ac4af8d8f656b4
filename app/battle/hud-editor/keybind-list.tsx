/*
 * Lists the actions with their keys and lets the player reassign them. A press on a row makes it
 * wait, the capture hook receives the current keys together with the function that saves them, and
 * the list redraws from the settings.
 */
import { setKeybinds, useSettings } from '#app/settings/settings-model';
import { useKeyCapture } from '#app/settings/use-key-capture';
import {
  DEFAULT_KEYBINDS,
  formatKeyCodeLabel,
  KEYBIND_LABELS,
  resolveKeybinds,
} from '#shared/input/keybinds';
import { Button } from '#ui/controls/button.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { KeyCap } from '#ui/marks/badge.tsx';
import { Heading } from '#ui/surfaces/panel.tsx';
import styles from './hud-editor.module.css';

type Action = keyof typeof KEYBIND_LABELS;

/**
 * Follows the labels, so an action with a label gets a row, in the order of the labels.
 */
const ACTIONS = Object.keys(KEYBIND_LABELS) as Action[];

/** The keys of the desktop HUD. After a press on a row, the next key is assigned to it; Escape cancels. */
export function KeybindList() {
  const { say } = useI18n();
  const keys = resolveKeybinds(useSettings((state) => state.keybinds));
  const [waiting, setWaiting] = useKeyCapture(keys, setKeybinds);
  // Stores a copy, so that the settings do not hold the shared default object itself.
  const reset = (
    <Button size="small" variant="quiet" onClick={() => setKeybinds({ ...DEFAULT_KEYBINDS })}>
      {say('恢复默认', 'Reset')}
    </Button>
  );
  // Another press on the waiting row ends the waiting; a press on a different row moves it there.
  return (
    <section>
      <Heading tools={reset}>{say('按键', 'Keys')}</Heading>
      {ACTIONS.map((action) => (
        <button
          key={action}
          type="button"
          className={styles.key}
          aria-pressed={action === waiting}
          onClick={() => setWaiting(action === waiting ? null : action)}
        >
          {say(KEYBIND_LABELS[action].zh, KEYBIND_LABELS[action].en)}
          <KeyCap>
            {action === waiting ? say('请按键…', 'Press a key…') : formatKeyCodeLabel(keys[action])}
          </KeyCap>
        </button>
      ))}
    </section>
  );
}
