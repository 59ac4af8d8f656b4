/*
 * Offers the two ways of walking and a table that compares the battle keys with those of the open
 * world. The chosen scheme lives in the store: a choice goes out through `open.setScheme`, and the
 * panel renders again when the store's value changes. The rows are worked out anew from the key
 * bindings and that scheme on each render, so the table can't lag behind the choice.
 */
import { useStore } from 'zustand';
import type { WorldPanelProps } from '#adventure/open-world/hud/panel-props';
import { buildKeybindHelpRows, type KeyScheme } from '#shared/input/key-actions';
import { Segmented } from '#ui/controls/segmented.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Window } from '#ui/layers/window.tsx';
import { KeyCap } from '#ui/marks/badge.tsx';
import styles from './keys-panel.module.css';

/** Lets the player choose between moving by mouse and by keys, and lists the keys. */
export function KeysPanel({ open }: WorldPanelProps) {
  const { say, translate } = useI18n();
  const scheme = useStore(open.store, (state) => state.scheme);
  // An empty result is a normal case, and a sentence then takes the place of the table. Each row
  // is keyed by its `actionZh`, so no two rows may share that text.
  const rows = buildKeybindHelpRows(open.setup.keybinds, scheme);
  return (
    <Window
      title={say('键位', 'Keys')}
      tools={
        <Segmented<KeyScheme>
          label={say('走法', 'Walking')}
          value={scheme}
          onChange={(choice) => open.setScheme(choice)}
          options={[
            { value: 'wasd_explore', label: say('WASD 行走', 'WASD') },
            { value: 'moba', label: say('右键行走', 'Right click') },
          ]}
        />
      }
      onClose={() => open.closePanel()}
    >
      {rows.length === 0 ? (
        <p>{say('键位与对战相同。', 'The keys are those of your battles.')}</p>
      ) : (
        <table className={styles.keys}>
          <thead>
            <tr>
              <th />
              <th>{say('对战', 'Battle')}</th>
              <th>{say('九州', 'World')}</th>
            </tr>
          </thead>
          <tbody>
            {rows.map(({ actionZh, battleKey, exploreKey }) => (
              <tr key={actionZh}>
                <th>{translate(actionZh)}</th>
                <td>{translate(battleKey)}</td>
                <td>
                  <KeyCap>{exploreKey}</KeyCap>
                </td>
              </tr>
            ))}
          </tbody>
        </table>
      )}
    </Window>
  );
}
