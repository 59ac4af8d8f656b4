/*
 * Lays the loading notice, the camera row and the animation row over the 3D view. It keeps no
 * state of its own: what is highlighted follows `state`, while a press goes out through `handle`
 * or `onTurntable`. The props decide which rows appear, and the clips found in the loaded model
 * decide which animations can be chosen.
 */
import type {
  HeroShowcaseHandle,
  HeroShowcaseProps,
  HeroShowcaseState,
} from '#app/collection/showcase/showcase-state';
import {
  HERO_ANIM_BUTTONS,
  HERO_CAMERA_PRESETS,
  SHOWCASE_BAR_CLIPS,
} from '#app/collection/showcase/showcase-tables';
import { useSkillGuide } from '#app/shell/use-skill-guide';
import { IconButton } from '#ui/controls/button.tsx';
import { Segmented } from '#ui/controls/segmented.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Spinner } from '#ui/marks/progress.tsx';
import { classNames } from '#ui/theme/class-names';
import styles from './hero-showcase.module.css';

interface ShowcaseHudProps extends HeroShowcaseProps {
  state: HeroShowcaseState;
  handle: HeroShowcaseHandle;
  /**
   * The button for automatic rotation reports here and does not call `handle` itself.
   */
  onTurntable(): void;
}

/** The controls above the 3D view: camera presets, automatic rotation and animations. */
export function ShowcaseHud({ state, handle, onTurntable, ...props }: ShowcaseHudProps) {
  const { say } = useI18n();
  const tell = useSkillGuide();
  // The props are used as given: an undefined `variant` gets the short list of clips, and an
  // undefined `showAnimControls` hides them.
  const { variant, hideTopHud, showAnimControls, paused } = props;
  const { loading, turntable, camPreset, availableClips, activeClip } = state;
  // A button needs a clip in the model and, outside the codex, a place in the short list. With
  // idle, run and victory, the lobby offers idle and victory, and the codex adds run. The order is
  // that of the table.
  const clips = HERO_ANIM_BUTTONS.filter(
    ({ id }) => availableClips.includes(id) && (variant === 'codex' || SHOWCASE_BAR_CLIPS.has(id)),
  );
  return (
    <>
      {loading && (
        <output className={styles.loading}>
          <Spinner />
          {say('3D 模型加载中', 'Loading the 3D model')}
        </output>
      )}
      {!hideTopHud && (
        <div className={styles.top}>
          <Segmented
            className={styles.presets}
            label={say('镜头', 'Camera')}
            options={HERO_CAMERA_PRESETS.map(({ id, zh, en }) => ({ value: id, label: say(zh, en) }))}
            value={camPreset}
            onChange={(id) => handle.applyCameraPreset(id)}
          />
          <IconButton
            className={classNames(turntable && !paused && styles.turning)}
            glyph="refresh"
            label={turntable ? say('暂停自动旋转', 'Stop turning') : say('开启自动旋转', 'Start turning')}
            onClick={onTurntable}
          />
        </div>
      )}
      <div className={styles.bottom}>
        {variant === 'lobby' && <p className={styles.hint}>{say('拖拽旋转 360°', 'Drag to turn 360°')}</p>}
        {showAnimControls && clips.length > 0 && (
          <Segmented
            className={styles.clips}
            label={say('动作', 'Animations')}
            options={clips.map(({ id, zh, en }) => ({
              value: id,
              label: tell(say(zh, en)),
              icon: id === activeClip && <i className={styles.playMark} />,
            }))}
            value={activeClip}
            onChange={(id) => handle.playClip(id)}
          />
        )}
      </div>
    </>
  );
}
