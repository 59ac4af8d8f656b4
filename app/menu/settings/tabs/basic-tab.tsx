/*
 * Lays out the general settings: language, control mode, the growth guard query and the resource
 * panel. The control mode passes through the shared field component with the tab's editor and
 * host. The growth guard query and the resource panel are both handed the host's onToast for their
 * messages.
 */
import { showGrowthGuardStatus } from '#app/account/tab/growth-guard';
import { Field, type SettingsTabProps } from '#app/menu/settings/setting-controls.tsx';
import { CONTROL_MODE } from '#app/menu/settings/setting-fields';
import { ResourcePanel } from '#app/release/resource-panel.tsx';
import { Button } from '#ui/controls/button.tsx';
import { SettingRow } from '#ui/controls/fields.tsx';
import { Segmented } from '#ui/controls/segmented.tsx';
import { LANGUAGES, setLocale } from '#ui/language/i18n';
import { useI18n } from '#ui/language/use-i18n';
import { Panel } from '#ui/surfaces/panel.tsx';

export function BasicTab(tab: SettingsTabProps) {
  // The language row takes its value from this hook and not from the host's settings, matching
  // setLocale, which bypasses the editor.
  const { say, locale } = useI18n();
  const { onToast } = tab.host;
  return (
    <>
      <Panel inset title={say('通用', 'General')}>
        <SettingRow label="语言 / Language">
          <Segmented label="语言 / Language" options={LANGUAGES} value={locale} onChange={setLocale} />
        </SettingRow>
        <Field field={CONTROL_MODE} {...tab} />
        <SettingRow
          label={say('成长守护', 'Growth guard')}
          hint={say('未成年人游戏时间保护', 'Play-time protection for minors')}
        >
          <Button size="small" onClick={() => showGrowthGuardStatus(onToast)}>
            {say('查询状态', 'Check status')}
          </Button>
        </SettingRow>
      </Panel>
      <ResourcePanel onToast={onToast} />
    </>
  );
}
