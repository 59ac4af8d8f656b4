/*
 * Draws the sound settings as one row per channel, with a switch and a slider, followed by the
 * choice of voice language. Mute flags are read from the editor's store and volumes from the
 * host's settings, and a row joins the two into the one number it shows. Switches and sliders
 * report back through the editor's switchSound and setVolume, while the language goes out as an
 * ordinary settings change.
 */
import { useStore } from 'zustand';
import { SettingsSwitch, type SettingsTabProps } from '#app/menu/settings/setting-controls.tsx';
import styles from '#app/menu/settings/settings.module.css';
import { volumeOf } from '#app/menu/settings/settings-editor';
import type { AudioChannel } from '#app/settings/ui-prefs';
import { SettingRow } from '#ui/controls/fields.tsx';
import { Segmented } from '#ui/controls/segmented.tsx';
import { Slider } from '#ui/controls/slider.tsx';
import { LANGUAGES } from '#ui/language/i18n';
import { useI18n } from '#ui/language/use-i18n';
import { Panel } from '#ui/surfaces/panel.tsx';

/**
 * Rows appear in this order. 'master' is no AudioChannel, so the type has to add it.
 */
const CHANNELS: readonly [channel: AudioChannel | 'master', zh: string, en: string][] = [
  ['master', '总音量', 'Master'],
  ['bgm', '大厅音乐', 'Lobby music'],
  ['battleBgm', '战斗音乐', 'Battle music'],
  ['sfx', '战斗音效', 'Effects'],
  ['voice', '英雄语音', 'Hero voices'],
  ['announcer', '战场播报', 'Announcer'],
  ['ui', '界面音效', 'Interface'],
  ['ping', '信号提示', 'Pings'],
];

export function AudioTab(tab: SettingsTabProps) {
  const { say } = useI18n();
  // A change of language sends this whole record with voiceLang replaced, so the volumes in it
  // travel along unchanged.
  const { audio } = tab.host.settings;
  const language = say('语音语言', 'Voice language');
  return (
    <Panel inset title={say('音量', 'Volume')}>
      {CHANNELS.map(([channel, zh, en]) => (
        <AudioChannelRow key={channel} channel={channel} label={say(zh, en)} {...tab} />
      ))}
      <SettingRow label={language}>
        <Segmented
          label={language}
          options={LANGUAGES}
          value={audio.voiceLang}
          onChange={(voiceLang) =>
            tab.editor.applySettingsChange({ audio: { ...audio, voiceLang }, voiceLangChosen: true })
          }
        />
      </SettingRow>
    </Panel>
  );
}

function AudioChannelRow({
  channel,
  label,
  editor,
  host,
}: SettingsTabProps & { channel: AudioChannel | 'master'; label: string }) {
  const isMuted = useStore(editor.store, ({ prefs }) =>
    channel === 'master' ? prefs.masterMuted : prefs.channelMuted[channel],
  );
  // With a volume of 70, a muted row shows 0% and its switch is off; unmuted, it shows 70% again.
  // A volume of 0 turns the switch off as well, since the switch tests this number and not the
  // mute flag.
  const shown = isMuted ? 0 : volumeOf(host.settings, channel);
  return (
    <SettingRow
      label={label}
      lead={
        <SettingsSwitch
          ariaLabel={label}
          checked={shown > 0}
          onChange={(isOn) => editor.switchSound(channel, isOn)}
        />
      }
    >
      <Slider
        className={styles.slider}
        label={label}
        value={shown}
        format={(value) => `${value}%`}
        onChange={(volume) => editor.setVolume(channel, volume)}
      />
    </SettingRow>
  );
}
