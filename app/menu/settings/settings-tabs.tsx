/*
 * Lists the tabs of the settings, draws the rail to choose one, and holds the simpler tab views.
 * The window asks for the tabs that suit the controls, passes them to the rail and renders the
 * view of the chosen one. Each view gets the same props and mostly just picks groups of fields,
 * depending on whether the controls are mobile. The larger views are imported.
 */
import type { ComponentType } from 'react';
import { AudioTab } from '#app/menu/settings/tabs/audio-tab.tsx';
import { BasicTab } from '#app/menu/settings/tabs/basic-tab.tsx';
import { GraphicsTab } from '#app/menu/settings/tabs/graphics-tab.tsx';
import { KeybindSettingsPanel } from '#app/menu/settings/tabs/keybind-settings-panel.tsx';
import type { TextPair } from '#shared/text/text-pair';
import { Button } from '#ui/controls/button.tsx';
import { SettingRow } from '#ui/controls/fields.tsx';
import { Tabs } from '#ui/controls/tabs.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { LineGlyphIcon } from '#ui/ornaments/line-glyph-icon.tsx';
import type { LineGlyphName } from '#ui/ornaments/line-glyphs';
import { Empty } from '#ui/surfaces/list.tsx';
import { Panel } from '#ui/surfaces/panel.tsx';
import { Fields, type SettingsTabProps } from './setting-controls.tsx';
import { BATTLE_INFORMATION, CAMERA, DESKTOP_LAYOUT, MOUSE, TOUCH, TOUCH_LAYOUT } from './setting-fields';
import styles from './settings.module.css';

export interface SettingsTab {
  id: string;
  label: TextPair;
  glyph: LineGlyphName;
  isNew?: boolean;
  View: ComponentType<SettingsTabProps>;
}

/**
 * The order is that of the rail. The window starts at "basic" and falls back to the first entry,
 * so these should remain the same tab. The views declared further down can be named here because
 * function declarations are hoisted.
 */
const TABS: readonly SettingsTab[] = [
  { id: 'basic', label: ['基础', 'Basic'], glyph: 'settings', isNew: true, View: BasicTab },
  { id: 'graphics', label: ['图像', 'Graphics'], glyph: 'eye', View: GraphicsTab },
  { id: 'battle', label: ['战斗', 'Battle'], glyph: 'sword_clash', View: BattleTab },
  { id: 'controls', label: ['操作', 'Controls'], glyph: 'compass', View: ControlsTab },
  { id: 'layout', label: ['布局', 'Layout'], glyph: 'fullscreen', View: LayoutTab },
  { id: 'audio', label: ['声音', 'Audio'], glyph: 'sound', isNew: true, View: AudioTab },
  { id: 'recording', label: ['录像', 'Record'], glyph: 'camera', View: RecordingTab },
  { id: 'keybinds', label: ['键位', 'Keybinds'], glyph: 'desktop', View: KeybindSettingsPanel },
];

export function offeredSettingsTabs(isMobile: boolean): readonly SettingsTab[] {
  // Gives eight tabs with mouse and keys and seven on mobile. The first tab passes the filter in
  // both cases, and the window relies on the list never being empty.
  return TABS.filter(({ id }) => id !== 'keybinds' || !isMobile);
}

export function SettingsTabRail({
  tabs,
  value,
  onChange,
}: {
  tabs: readonly SettingsTab[];
  value: string;
  onChange: (id: string) => void;
}) {
  const { say } = useI18n();
  // The badge is undefined for tabs without isNew, so only marked tabs get one.
  const options = tabs.map(({ id, label, glyph, isNew }) => ({
    value: id,
    label: say(...label),
    icon: <LineGlyphIcon name={glyph} size={18} />,
    badge: isNew && say('新', 'NEW'),
  }));
  return (
    <Tabs rail className={styles.rail} label={say('设置', 'Settings')} {...{ options, value, onChange }} />
  );
}

/**
 * Ignores isMobile, as both groups apply to either kind of controls.
 */
function BattleTab(tab: SettingsTabProps) {
  return (
    <div className={styles.columns}>
      <Fields group={BATTLE_INFORMATION} {...tab} />
      <Fields group={CAMERA} {...tab} />
    </div>
  );
}

/**
 * The tab props go on whole to the fields, which need the editor and the host from them.
 */
function ControlsTab(tab: SettingsTabProps) {
  return <Fields group={tab.isMobile ? TOUCH : MOUSE} {...tab} />;
}

/**
 * The button leaves for the layout editor through a callback of the host, the one way out that
 * both the lobby and an adventure provide. The rows after it change plain settings and go through
 * the editor.
 */
function LayoutTab(tab: SettingsTabProps) {
  const { say } = useI18n();
  return (
    <>
      <Panel inset>
        <SettingRow
          label={say('自定义布局', 'Custom layout')}
          hint={say('调整每个按键与面板的位置、大小和透明度', 'Move, size and fade every button and panel')}
        >
          <Button variant="gold" onClick={tab.host.onOpenHudLayoutEditor}>
            {say('编辑布局', 'Edit layout')}
          </Button>
        </SettingRow>
      </Panel>
      <Fields group={tab.isMobile ? TOUCH_LAYOUT : DESKTOP_LAYOUT} {...tab} />
    </>
  );
}

/**
 * Has no settings to edit. The button depends on the callback being there: the lobby passes one,
 * while an adventure does not, so only the explanation remains.
 */
function RecordingTab({ host: { onOpenReplays } }: SettingsTabProps) {
  const { say } = useI18n();
  return (
    <Empty
      glyph="camera"
      title={say('对局会自动录制', 'Matches are recorded for you')}
      hint={say('结算后即可观看回放', 'Watch the replay from the result screen')}
    >
      {onOpenReplays && (
        <Button glyph="replay" onClick={onOpenReplays}>
          {say('观战与回放', 'Watch and replays')}
        </Button>
      )}
    </Empty>
  );
}
