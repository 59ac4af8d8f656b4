/*
 * Turns the descriptions of settings into rows with a switch, a slider or a row of options. Values
 * are read from the host's settings, and changes go to the editor, which passes them to the host.
 * The controls keep no value of their own, so a row moves only once the host hands down new
 * settings.
 */
import type { ClientSettings } from '#app/settings/client-settings';
import { SettingRow } from '#ui/controls/fields.tsx';
import { Segmented } from '#ui/controls/segmented.tsx';
import { Slider } from '#ui/controls/slider.tsx';
import { Switch } from '#ui/controls/switch.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { LineGlyphIcon } from '#ui/ornaments/line-glyph-icon.tsx';
import { Panel } from '#ui/surfaces/panel.tsx';
import type { FieldGroup, FieldOption, SettingField } from './setting-fields';
import styles from './settings.module.css';
import type { SettingsEditor, SettingsHost } from './settings-editor';

/** Props of all tabs of the settings. */
export interface SettingsTabProps {
  editor: SettingsEditor;
  host: SettingsHost;
  isMobile: boolean;
}

export function SettingsSwitch({
  checked,
  onChange,
  ariaLabel,
}: {
  checked: boolean;
  onChange: (checked: boolean) => void;
  ariaLabel: string;
}) {
  const { say } = useI18n();
  // The visible on/off text is hidden from screen readers because the switch itself carries the
  // label and the state.
  return (
    <span className={styles.switch} data-tone={checked ? 'jade' : 'plain'}>
      {checked && <LineGlyphIcon name="check" size={12} />}
      <span aria-hidden>{checked ? say('开启', 'On') : say('关闭', 'Off')}</span>
      <Switch label={ariaLabel} {...{ checked, onChange }} />
    </span>
  );
}

export function Fields({ group, ...tab }: SettingsTabProps & { group: FieldGroup }) {
  const { say } = useI18n();
  // The English label is the key of a row, so it has to be unique within its group.
  return (
    <Panel inset title={say(...group.title)}>
      {group.fields.map((field) => (
        <Field key={field.label[1]} field={field} {...tab} />
      ))}
    </Panel>
  );
}

export function Field({ field, editor, host: { settings } }: SettingsTabProps & { field: SettingField }) {
  const { say } = useI18n();
  const label = say(...field.label);
  // Sends the field's prefs along with every change, which is how touching the picture quality
  // also records the "custom" preset.
  const change = (patch: Partial<ClientSettings>) => editor.applySettingsChange(patch, field.prefs);
  // Compares only the settings named in the patch and ignores the others. An option with an empty
  // patch would therefore always count as selected.
  const holds = ({ patch }: FieldOption) =>
    Object.entries(patch).every(([key, value]) => settings[key as keyof ClientSettings] === value);
  // Exactly one of the three branches applies, since kind tells the variants apart and narrows the
  // type of the key. For a choice, the first option that holds wins; a frame cap of 45 would match
  // none and give -1, so no option is marked.
  return (
    <SettingRow label={label}>
      {field.kind === 'flag' && (
        <SettingsSwitch
          ariaLabel={label}
          checked={settings[field.key]}
          onChange={(isOn) => change({ [field.key]: isOn })}
        />
      )}
      {field.kind === 'range' && (
        <Slider
          className={styles.slider}
          label={label}
          min={field.min}
          max={field.max}
          format={String}
          value={settings[field.key]}
          onChange={(value) => change({ [field.key]: value })}
        />
      )}
      {field.kind === 'choice' && (
        <Segmented
          label={label}
          options={field.options.map((option, value) => ({ value, label: say(...option.label) }))}
          value={field.options.findIndex(holds)}
          onChange={(index) => change(field.options[index]!.patch)}
        />
      )}
    </SettingRow>
  );
}
