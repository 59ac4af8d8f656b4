/*
 * Lets the player set how each ability or item key casts, and which key triggers each action. The
 * two panels store their values apart: cast modes are part of the settings and go through the
 * editor, whereas key bindings are handed to the host's onUpdateKeybinds. Resetting the bindings
 * therefore leaves the cast modes as they are.
 */
import type { SettingsTabProps } from '#app/menu/settings/setting-controls.tsx';
import styles from '#app/menu/settings/settings.module.css';
import type { CastMode, CastModeKey } from '#app/settings/client-settings';
import { useKeyCapture } from '#app/settings/use-key-capture';
import {
  DEFAULT_KEYBINDS,
  formatKeyCodeLabel,
  KEYBIND_LABELS,
  resolveKeybinds,
} from '#shared/input/keybinds';
import type { TextPair } from '#shared/text/text-pair';
import { Button } from '#ui/controls/button.tsx';
import { SettingRow } from '#ui/controls/fields.tsx';
import { Segmented } from '#ui/controls/segmented.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Panel } from '#ui/surfaces/panel.tsx';

const CAST_MODE_OPTIONS: readonly [mode: CastMode, zh: string, en: string][] = [
  ['normal', '普通施法', 'Normal'],
  ['quick', '快捷施法', 'Quick'],
  ['quickIndicator', '指示器快捷', 'Quick+Ind'],
];

/** In the order of the keys on the keyboard, where the trinket comes fourth among the items. */
const CAST_KEY_LABELS: Record<CastModeKey, TextPair> = {
  q: ['Q', 'Q'],
  w: ['W', 'W'],
  e: ['E', 'E'],
  r: ['R', 'R'],
  d: ['D (仙术1)', 'D (spell 1)'],
  f: ['F (仙术2)', 'F (spell 2)'],
  item1: ['物品 1', 'Item 1'],
  item2: ['物品 2', 'Item 2'],
  item3: ['物品 3', 'Item 3'],
  trinket: ['饰品 4', 'Trinket (4)'],
  item5: ['物品 5', 'Item 5'],
  item6: ['物品 6', 'Item 6'],
  item7: ['物品 7', 'Item 7'],
};

/**
 * Object.keys keeps the order in which the table was written, because none of its keys looks like
 * an integer; keys such as '1' would be moved to the front. The Record type makes the compiler
 * demand a label for each CastModeKey, so no key can lack a row.
 */
const CAST_KEYS = Object.keys(CAST_KEY_LABELS) as CastModeKey[];
const ACTIONS = Object.keys(KEYBIND_LABELS) as (keyof typeof KEYBIND_LABELS)[];

export function KeybindSettingsPanel(tab: SettingsTabProps) {
  return (
    <>
      <CastModes {...tab} />
      <Keys {...tab} />
    </>
  );
}

function CastModes({ editor, host }: SettingsTabProps) {
  const { say } = useI18n();
  // Each change sends the full record with one entry replaced. Setting q to 'quick' thus passes on
  // the modes of w, e and the others as they were.
  const { castModes } = host.settings;
  const options = CAST_MODE_OPTIONS.map(([value, zh, en]) => ({ value, label: say(zh, en) }));
  return (
    <Panel
      inset
      data-tone="azure"
      title={say(
        'PC 每键独立施法模式（Shift 临时翻转 / Alt 自我施法）',
        'Per-Key Cast Modes (Shift: other mode, Alt: self-cast)',
      )}
    >
      {CAST_KEYS.map((key) => (
        <SettingRow key={key} label={say(...CAST_KEY_LABELS[key])}>
          <Segmented
            label={say(...CAST_KEY_LABELS[key])}
            options={options}
            value={castModes[key]}
            onChange={(mode) => editor.applySettingsChange({ castModes: { ...castModes, [key]: mode } })}
          />
        </SettingRow>
      ))}
    </Panel>
  );
}

function Keys({ host: { keybinds, onUpdateKeybinds, onToast } }: SettingsTabProps) {
  const { say } = useI18n();
  // Holds the one action that waits for a key. Clicking another button replaces it, so two actions
  // can't wait at once.
  const [waiting, setWaiting] = useKeyCapture(keybinds, onUpdateKeybinds);
  // The labels need a key for each action, so they are read from the resolved bindings, while the
  // capture above works on the host's own record.
  const keys = resolveKeybinds(keybinds);
  const reset = () => {
    // A copy is handed over, so that a later change to the player's bindings can't alter the
    // shared defaults.
    onUpdateKeybinds({ ...DEFAULT_KEYBINDS });
    onToast(say('已恢复默认 PC 键位', 'Reset default keybinds'));
  };
  return (
    <Panel
      inset
      title={say('点击键位后按键盘新键（自动无冲突互换）', 'Click to Rebind Keys')}
      tools={
        <Button size="small" onClick={reset}>
          {say('恢复默认键位', 'Reset Defaults')}
        </Button>
      }
    >
      {ACTIONS.map((action) => (
        <SettingRow key={action} label={say(KEYBIND_LABELS[action].zh, KEYBIND_LABELS[action].en)}>
          <button
            type="button"
            className={styles.key}
            aria-pressed={action === waiting}
            onClick={() => setWaiting(action)}
          >
            {action === waiting ? say('请按键...', 'Press...') : formatKeyCodeLabel(keys[action])}
          </button>
        </SettingRow>
      ))}
    </Panel>
  );
}
