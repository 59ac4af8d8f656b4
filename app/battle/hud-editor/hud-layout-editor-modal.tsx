/*
 * Puts the editor window together: it picks the device and the screen to imitate, builds the
 * elements from the saved profile and hands them to the stage and the panels. The elements are
 * built again on each render, so an edit made anywhere in the window reaches the stage and the
 * sliders by way of the settings. Device and selection live in the editor store, which outlasts
 * the window and is therefore reset on opening.
 */
import { useLayoutEffect } from 'react';
import { buildHudEditorElements, buildPcEditorElements } from '#app/battle/hud-editor/editor-elements';
import {
  choosePreset,
  editDevice,
  HUD_PRESET_OPTIONS,
  useHudEditor,
} from '#app/battle/hud-editor/editor-model';
import { ActionPadPanel, SelectionPanel, SharePanel } from '#app/battle/hud-editor/editor-panels.tsx';
import { EditorStage } from '#app/battle/hud-editor/editor-stage.tsx';
import { KeybindList } from '#app/battle/hud-editor/keybind-list.tsx';
import { useSettings } from '#app/settings/settings-model';
import { useViewport } from '#app/shell/viewport-model';
import { readSafeAreaInsets } from '#client/viewport/safe-area';
import type { HudLayoutProfile } from '#shared/hud/hud-layout-profile';
import { REFERENCE_SCREEN } from '#shared/hud/hud-scene-config';
import { Segmented } from '#ui/controls/segmented.tsx';
import { Checkbox } from '#ui/controls/switch.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Window } from '#ui/layers/window.tsx';
import { LineGlyphIcon } from '#ui/ornaments/line-glyph-icon.tsx';
import styles from './hud-editor.module.css';

/**
 * Imitated screen for editing the desktop layout while the game runs with touch controls.
 */
const DESKTOP = { width: 1280, height: 720 };

/**
 * Lets the player move, scale and hide the parts of the HUD, for desktop and touch. Works without a battle.
 */
export function HudLayoutEditorModal({ onClose }: { onClose: () => void }) {
  const { say } = useI18n();
  const viewport = useViewport();
  const { device, selectedId } = useHudEditor();
  const profile = useSettings((state) => state.hudLayoutStore[device]);
  const { wheelEdgeMargin, skillEdgeMargin, minimapSize } = useSettings((state) => state.settings);
  // Starts with the device in use and clears selection, code and notice left from the last time.
  // As a layout effect it runs before the browser paints, so the previous device does not flash
  // up.
  useLayoutEffect(() => editDevice(useViewport.getState().controlMode), []);
  const isMobile = device === 'mobile';
  // The real viewport fits only the device in use. On a desktop, the touch layout is shown on the
  // reference screen; the other way round, 1280 by 720 gives an aspect of about 1.78.
  const { width, height } =
    device === viewport.controlMode ? viewport : isMobile ? REFERENCE_SCREEN : DESKTOP;
  const safeInsets = readSafeAreaInsets();
  // The computed size is a string such as 16px, from which parseFloat takes the 16.
  const remPx = Number.parseFloat(getComputedStyle(document.documentElement).fontSize);
  const elements = isMobile
    ? buildHudEditorElements(profile, { width, height, safeInsets, wheelEdgeMargin, skillEdgeMargin })
    : buildPcEditorElements(profile, { width, height, minimapSize, remPx });
  // Switching also drops the selection, since the two devices have different elements.
  const devices = (
    <Segmented
      label={say('设备', 'Device')}
      value={device}
      onChange={editDevice}
      options={[
        { value: 'mobile', label: say('手机端', 'Mobile'), icon: <LineGlyphIcon name="phone" size={14} /> },
        { value: 'pc', label: say('PC端', 'PC'), icon: <LineGlyphIcon name="desktop" size={14} /> },
      ]}
    />
  );
  // The selected id is looked up in the current elements, so the panel gets the latest values, or
  // undefined if there is no such element. The pad exists just in the touch layout, the keys just
  // on desktop.
  return (
    <Window
      title={say('自定义布局', 'HUD Layout')}
      size="full"
      flush
      onClose={onClose}
      tools={devices}
      className={styles.editor}
    >
      <div className={styles.room}>
        <EditorStage profile={profile} elements={elements} aspect={width / height} />
      </div>
      <PresetBar profile={profile} />
      <aside className={styles.side}>
        <SelectionPanel element={elements.find(({ id }) => id === selectedId)} />
        {isMobile && <ActionPadPanel profile={profile} />}
        <SharePanel />
        {!isMobile && <KeybindList />}
      </aside>
    </Window>
  );
}

/**
 * After an edit the profile's preset is `custom`, which matches none of the options. Choosing one
 * replaces the whole layout of this device.
 */
function PresetBar({ profile }: { profile: HudLayoutProfile }) {
  const { say } = useI18n();
  // Applies to later drags: switching it on does not move anything, and the sliders ignore it.
  const snapsToGrid = useHudEditor((editor) => editor.snapsToGrid);
  return (
    <div className={styles.presets}>
      <Segmented
        label={say('预设方案', 'Presets')}
        value={profile.preset}
        options={HUD_PRESET_OPTIONS.map(({ preset, zh, en }) => ({ value: preset, label: say(zh, en) }))}
        onChange={choosePreset}
      />
      <Checkbox checked={snapsToGrid} onChange={(snaps) => useHudEditor.setState({ snapsToGrid: snaps })}>
        {say('网格吸附', 'Snap to grid')}
      </Checkbox>
    </div>
  );
}
