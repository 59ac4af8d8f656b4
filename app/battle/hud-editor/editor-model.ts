import { create } from 'zustand';
import { setHudLayoutStore, useSettings } from '#app/settings/settings-model';
import type { HudDevice } from '#shared/hud/hud-controls';
import {
  createHudLayoutProfile,
  type HudLayoutPreset,
  type HudLayoutProfile,
  withPresetSpeltOut,
} from '#shared/hud/hud-layout-profile';
import { decodeHudLayoutShareCode, encodeHudLayoutShareCode } from '#shared/hud/hud-share-code';
import { copyTextToClipboard } from '#ui/files/copy-text';
import { say } from '#ui/language/i18n';

export interface HudEditorState {
  device: HudDevice;
  selectedId: string | null;
  snapsToGrid: boolean;
  shareCode: string;
  notice: { text: string; isError: boolean } | null;
}

export const HUD_PRESET_OPTIONS = [
  { preset: 'classic', zh: '经典布局', en: 'Classic' },
  { preset: 'compact', zh: '紧凑视野', en: 'Compact' },
  { preset: 'left_handed', zh: '左手习惯', en: 'Left-Handed' },
  { preset: 'streamer', zh: '主播极简', en: 'Streamer' },
] as const;

const UNTOUCHED = { selectedId: null, shareCode: '', notice: null };

/**
 * State of the editor. The layouts belong to the settings, so every change is saved immediately and also
 * applies to a running battle.
 */
export const useHudEditor = create<HudEditorState>(() => ({
  device: 'mobile',
  snapsToGrid: true,
  ...UNTOUCHED,
}));

export function editDevice(device: HudDevice): void {
  useHudEditor.setState({ device, ...UNTOUCHED });
}

export function editProfile(edit: (profile: HudLayoutProfile) => HudLayoutProfile): void {
  const { device } = useHudEditor.getState();
  const { hudLayoutStore } = useSettings.getState();
  const profile = edit(hudLayoutStore[device]);
  // Most steps of a drag end at the same grid point and change nothing.
  if (JSON.stringify(profile) !== JSON.stringify(hudLayoutStore[device]))
    setHudLayoutStore({ ...hudLayoutStore, [device]: profile });
}

/** Also resets the elements that the player has moved. */
export function choosePreset(preset: HudLayoutPreset): void {
  const { device } = useHudEditor.getState();
  const wayBack = replaceProfile(createHudLayoutProfile(device, preset));
  if (wayBack) tell(wayBack, false);
}

export function importShareCode(): void {
  const { shareCode, device } = useHudEditor.getState();
  const profile = decodeHudLayoutShareCode(shareCode);
  if (!profile) tell(say('分享码格式无效', 'Invalid share code'), true);
  else if (profile.device !== device) {
    const zh = `该分享码为${profile.device === 'pc' ? 'PC端' : '手机端'}方案，请导入当前端分享码`;
    tell(say(zh, `Share code is for ${profile.device.toUpperCase()} layout.`), true);
  } else {
    const wayBack = replaceProfile(profile);
    tell(say(`已成功导入布局方案！${wayBack}`, `Layout imported! ${wayBack}`.trimEnd()), false);
  }
}

/**
 * A layout of the player's own that is lost stays in the text field as a code, since it may have been hard work.
 * Returns what to say about it.
 */
function replaceProfile(profile: HudLayoutProfile): string {
  const replaced = useSettings.getState().hudLayoutStore[profile.device];
  editProfile(() => profile);
  if (replaced.preset !== 'custom') return '';
  useHudEditor.setState({ selectedId: null, shareCode: encodeHudLayoutShareCode(replaced) });
  return say('导入此码可恢复原来的布局', 'Import this code to get your own layout back');
}

/** The code is also shown in the text field, for pages without access to the clipboard. */
export async function copyShareCode(): Promise<void> {
  const profile = useSettings.getState().hudLayoutStore[useHudEditor.getState().device];
  const shareCode = encodeHudLayoutShareCode(withPresetSpeltOut(profile));
  useHudEditor.setState({ shareCode });
  const isCopied = await copyTextToClipboard(shareCode);
  tell(
    isCopied
      ? say('分享码已复制', 'Share code copied')
      : say('请从输入框中手动复制分享码', 'Copy the code from the box'),
    false,
  );
}

function tell(text: string, isError: boolean): void {
  useHudEditor.setState({ notice: { text, isError } });
}
