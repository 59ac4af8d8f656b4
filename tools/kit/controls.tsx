/*
 * Renders a sample page of the interface controls: buttons, fields, settings, badges, progress
 * bars and a message box. Four pieces of local state drive the samples, and some controls share
 * one, so that moving one shows up in another. Many texts pass through say as a Chinese and an
 * English variant, while others, such as the labels of the icon buttons, are written directly in
 * English. The state lasts only as long as the component stays mounted.
 */
import { useState } from 'react';
import { Button, IconButton } from '#ui/controls/button.tsx';
import { Select, SettingRow, TextArea, TextField } from '#ui/controls/fields.tsx';
import { Segmented } from '#ui/controls/segmented.tsx';
import { Slider } from '#ui/controls/slider.tsx';
import { Checkbox, Switch } from '#ui/controls/switch.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Badge, KeyCap } from '#ui/marks/badge.tsx';
import { Progress } from '#ui/marks/progress.tsx';
import { Panel } from '#ui/surfaces/panel.tsx';
import styles from './kit.module.css';

/**
 * Each tone is the React key, the tone and the caption of a badge, so entries have to differ.
 * Without the const assertion they would widen to plain strings.
 */
const TONES = ['gold', 'jade', 'cinnabar', 'azure', 'violet', 'plain'] as const;

export function Controls() {
  const { say } = useI18n();
  // The name field and the message box both show this value, so typing in one also changes the
  // other.
  const [name, setName] = useState('');
  // An index into qualities, so 1 selects Balanced at first.
  const [quality, setQuality] = useState(1);
  // The switch for damage numbers and the checkbox show this value, the vibration switch its
  // opposite. Turning vibration on therefore turns the other two off.
  const [on, setOn] = useState(true);
  // Also feeds the Experience bar, whose maximum is 100: moving the slider from 70 to 40 makes the
  // bar read 40 / 100.
  const [volume, setVolume] = useState(70);
  // The position in the list becomes the value, so both languages need the same order, or a
  // quality would change its meaning with the language.
  const qualities = say(['流畅', '均衡', '极致'], ['Smooth', 'Balanced', 'Ultra']).map((label, value) => ({
    label,
    value,
  }));
  // Select and Segmented both receive this object, so a choice made in one is shown by the other,
  // and a property added here reaches both.
  const choice = { label: say('画质', 'Quality'), options: qualities, value: quality, onChange: setQuality };
  return (
    <>
      <Panel title={say('号令', 'Buttons')}>
        <div className={styles.flow}>
          <Button variant="gold" size="large" glyph="sword_clash">
            {say('开始对战', 'Battle')}
          </Button>
          <Button>{say('返回大厅', 'Lobby')}</Button>
          <Button variant="jade" onClick={() => new Promise((done) => setTimeout(done, 1500))}>
            {say('领取', 'Claim')}
          </Button>
          <Button variant="cinnabar">{say('投降', 'Surrender')}</Button>
          <Button variant="quiet">{say('稍后', 'Later')}</Button>
          <Button variant="gold" waiting>
            {say('购买', 'Buy')}
          </Button>
          <Button variant="gold" disabled>
            {say('未解锁', 'Locked')}
          </Button>
          <Button size="small" glyph="plus">
            {say('邀请', 'Invite')}
          </Button>
          <IconButton glyph="mail" label="Mail" count={12} />
          <IconButton glyph="bell" label="Notices" />
          <IconButton glyph="microphone" label="Voice" aria-pressed />
          <IconButton glyph="settings" label="Settings" disabled />
        </div>
      </Panel>
      <Panel title={say('名帖', 'Fields')}>
        <div className={styles.stack}>
          <TextField
            label={say('道号', 'Name')}
            glyph="person"
            placeholder={say('二至十二字', '2 to 12 letters')}
            value={name}
            onChange={setName}
          />
          <TextField
            label={say('密码', 'Password')}
            type="password"
            glyph="lock"
            value="abc"
            onChange={setName}
            error={say('密码至少八位', 'At least 8 characters')}
          />
          <Select {...choice} />
        </div>
      </Panel>
      <Panel title={say('设置', 'Settings')}>
        <SettingRow label={choice.label}>
          <Segmented {...choice} />
        </SettingRow>
        <SettingRow label={say('音乐', 'Music')}>
          <Slider label="Music" value={volume} onChange={setVolume} format={(value) => `${value}%`} />
        </SettingRow>
        <SettingRow
          label={say('伤害数字', 'Damage numbers')}
          hint={say('在目标头顶显示', 'Shown over the target')}
        >
          <Switch label="Numbers" checked={on} onChange={setOn} />
        </SettingRow>
        <SettingRow label={say('震动', 'Vibration')}>
          <Switch label="Vibration" checked={!on} onChange={() => setOn(!on)} />
        </SettingRow>
        <Checkbox checked={on} onChange={setOn}>
          {say('记住我的选择', 'Remember my choice')}
        </Checkbox>
      </Panel>
      <Panel title={say('印记', 'Badges')}>
        <div className={styles.flow}>
          {TONES.map((tone) => (
            <Badge key={tone} tone={tone}>
              {tone}
            </Badge>
          ))}
          <KeyCap>Q</KeyCap>
          <KeyCap>Esc</KeyCap>
        </div>
      </Panel>
      <Panel title={say('修为', 'Progress')}>
        <div className={styles.stack}>
          <Progress label="Experience" value={volume} max={100}>
            {volume} / 100
          </Progress>
          <Progress label="Health" value={0.4} tone="jade" />
          <Progress label="Waiting" tone="azure" />
        </div>
      </Panel>
      <Panel>
        <TextArea label={say('留言', 'Message')} hint="0 / 200" value={name} onChange={setName} />
      </Panel>
    </>
  );
}
