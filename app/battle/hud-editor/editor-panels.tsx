/*
 * Side panels of the editor, which read the selected element, the profile or the shared editor
 * state and write back through the edit functions. A slider or switch does not keep its value
 * here: each change goes through editProfile into the saved layout, and the new value returns as a
 * prop on the next render. The share panel works on the text field's content in the editor state,
 * which importing reads and copying overwrites.
 */
import type { HudEditorElement } from '#app/battle/hud-editor/editor-elements';
import {
  copyShareCode,
  editProfile,
  importShareCode,
  useHudEditor,
} from '#app/battle/hud-editor/editor-model';
import { editElement, padDistanceOf, shiftActionPad } from '#app/battle/hud-editor/layout-edits';
import type { HudControlPlacement, HudLayoutProfile } from '#shared/hud/hud-layout-profile';
import { Button } from '#ui/controls/button.tsx';
import { TextField } from '#ui/controls/fields.tsx';
import { Slider } from '#ui/controls/slider.tsx';
import { onFirstClick } from '#ui/controls/steady-press';
import { Switch } from '#ui/controls/switch.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Heading } from '#ui/surfaces/panel.tsx';
import text from '#ui/theme/text.module.css';
import styles from './hud-editor.module.css';

/**
 * For values that are already percentages, such as xPct: 41.5 is shown as 42%, although the slider
 * keeps the half.
 */
const asPercent = (value: number) => `${Math.round(value)}%`;
/**
 * For values stored as a share of one: a scale of 0.85 becomes 85%.
 */
const shareAsPercent = (share: number) => asPercent(100 * share);

/**
 * Each `field` is a key of both the element, which supplies the value, and the placement, which
 * takes the change. A new row therefore needs a field that exists under the same name in both.
 */
const SLIDERS = [
  { field: 'scale', zh: '大小', en: 'Size', min: 0.5, max: 1.5, step: 0.05, format: shareAsPercent },
  { field: 'opacity', zh: '不透明', en: 'Opacity', min: 0.2, max: 1, step: 0.02, format: shareAsPercent },
  { field: 'xPct', zh: '横向', en: 'Across', min: 3, max: 97, step: 0.5, format: asPercent },
  { field: 'yPct', zh: '纵向', en: 'Down', min: 3, max: 97, step: 0.5, format: asPercent },
] as const;

/**
 * Without an element, because nothing is selected or the selected id is not on the stage, the
 * panel explains how to use the editor.
 */
export function SelectionPanel({ element }: { element: HudEditorElement | undefined }) {
  const { say } = useI18n();
  if (!element) {
    return (
      <section>
        <Heading>{say('控件调整', 'Adjust')}</Heading>
        <p className={styles.hint}>
          {say(
            '拖动控件即可摆放；点选后可调大小与透明度。红色表示相互重叠。',
            'Drag a control to place it; select it for size and opacity. Red ones overlap.',
          )}
        </p>
      </section>
    );
  }
  // Takes just the changed values, so the other settings of the element stay as they are. The
  // profile is read at the time of the change, not taken from this render.
  const change = (values: Partial<HudControlPlacement>) =>
    editProfile((profile) => editElement(profile, element, values));
  // An element that must not be hidden locks the switch only while it is visible, so one that is
  // hidden can still be switched on.
  const shows = (
    <Switch
      label={say('显示', 'Visible')}
      checked={element.visible}
      disabled={element.visible && !element.allowHide}
      onChange={(visible) => change({ visible })}
    />
  );
  return (
    <section>
      <Heading tools={shows}>{say(element.labelZh, element.labelEn)}</Heading>
      {SLIDERS.map(({ field, zh, en, ...range }) => (
        <div key={field} className={styles.row}>
          <span>{say(zh, en)}</span>
          <Slider
            label={say(zh, en)}
            value={element[field]}
            onChange={(value) => change({ [field]: value })}
            {...range}
          />
        </div>
      ))}
    </section>
  );
}

/**
 * The distance is counted from the edge on the pad's own side. At the maximum of 40, a pad on the
 * right is asked to stand at 60, still in its own half.
 */
export function ActionPadPanel({ profile }: { profile: HudLayoutProfile }) {
  const { say } = useI18n();
  const label = say('离边距离', 'From edge');
  return (
    <section>
      <Heading>{say('技能轮盘', 'Action Pad')}</Heading>
      <div className={styles.row}>
        <span>{label}</span>
        <Slider
          label={label}
          value={padDistanceOf(profile)}
          min={8}
          max={40}
          format={asPercent}
          onChange={(distance) => editProfile((current) => shiftActionPad(current, distance))}
        />
      </div>
    </section>
  );
}

/**
 * Typing removes the notice, since that spoke about the previous code. An error is passed to the
 * field as its error, while the hint receives either kind of notice.
 */
export function SharePanel() {
  const { say } = useI18n();
  const { shareCode, notice } = useHudEditor();
  const label = say('分享码', 'Share Code');
  return (
    <section>
      <Heading>{label}</Heading>
      <TextField
        label={label}
        hideLabel
        placeholder="VRHUD1:…"
        spellCheck={false}
        autoCapitalize="off"
        value={shareCode}
        error={notice?.isError ? notice.text : null}
        hint={notice && <output className={text.soft}>{notice.text}</output>}
        onChange={(typed) => useHudEditor.setState({ shareCode: typed, notice: null })}
      />
      <div className={styles.pair}>
        <Button size="small" glyph="download" onClick={onFirstClick(importShareCode)}>
          {say('导入', 'Import')}
        </Button>
        <Button size="small" variant="jade" glyph="copy" onClick={copyShareCode}>
          {say('复制', 'Copy')}
        </Button>
      </div>
    </section>
  );
}
