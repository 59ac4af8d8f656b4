/*
 * Shows the settings of the film as dropdowns and checkboxes built from two tables. Each control
 * reads its value from the studio's choices and sends a change of just that one field back through
 * the studio, which merges it into the rest.
 */
import { useStore } from 'zustand';
import { DIRECTOR_STYLE_WORDS, viewOptions } from '#app/battle/observer/view-words';
import { Select } from '#ui/controls/fields.tsx';
import { Checkbox } from '#ui/controls/switch.tsx';
import { say } from '#ui/language/i18n';
import { Heading } from '#ui/surfaces/panel.tsx';
import styles from './studio.module.css';
import type { Studio } from './studio-model';

/**
 * The unit goes only into the label, and the value keeps its type: ' fps' with 30 gives the value
 * 30 and the label '30 fps'.
 */
const withUnit = (unit: string, values: (string | number)[]) => () =>
  values.map((value) => ({ value, label: value + unit }));

/**
 * The first entry of a row must be a key of the film choices, because it both reads and writes the
 * value. The options are functions called at each render, so the camera words are looked up then
 * and not once at loading.
 */
const FIELDS = [
  ['aspect', '画幅', 'Shape', withUnit('', ['16:9', '9:16'])],
  ['quality', '清晰度', 'Quality', withUnit('', ['1080p', '720p'])],
  ['fps', '帧率', 'Frames', withUnit(' fps', [30, 60])],
  ['durationSec', '时长', 'Length', withUnit(' s', [12, 16, 20, 28])],
  ['rate', '播放倍率', 'Speed', withUnit('x', [0.65, 0.8, 1])],
  ['style', '运镜', 'Camera', () => viewOptions(DIRECTOR_STYLE_WORDS)],
] as const;

/**
 * These keys must name boolean choices, since they feed the checked state directly.
 */
const SOUNDS = [
  ['includeCasterVoice', '解说配音', "Casters' voices"],
  ['includeGameSound', '游戏原声', 'Game sound'],
  ['includeMicVoiceover', '麦克风', 'Microphone'],
] as const;

export function FilmChoiceFields({ studio }: { studio: Studio }) {
  // Selecting only the choices spares this part the renders that recording progress or edited
  // lines would cause.
  const choices = useStore(studio.store, (state) => state.choices);
  return (
    <section>
      <Heading>{say('成片设置', 'Video settings')}</Heading>
      <div className={styles.fields}>
        {FIELDS.map(([field, zh, en, options]) => (
          <Select<string | number>
            key={field}
            label={say(zh, en)}
            options={options()}
            value={choices[field]}
            onChange={(value) => studio.choose({ [field]: value })}
          />
        ))}
      </div>
      <div className={styles.sounds}>
        {SOUNDS.map(([field, zh, en]) => (
          <Checkbox
            key={field}
            checked={choices[field]}
            onChange={(isOn) => studio.choose({ [field]: isOn })}
          >
            {say(zh, en)}
          </Checkbox>
        ))}
      </div>
    </section>
  );
}
