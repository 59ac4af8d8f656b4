/*
 * Shows the highlight studio and switches between two faces: a window for choosing, editing and
 * downloading, and a small bar while an export runs. One Studio, made when the panel mounts, holds
 * the state that both faces read, and its phase decides which of them is shown. Actions that would
 * throw away a film that has not been downloaded pass through a confirmation first. Closing the
 * panel runs the cleanup that the studio returned when it was opened.
 */
import { useEffect, useState } from 'react';
import { useStore } from 'zustand';
import { SIDE_TONES } from '#app/battle/hud/hud-texts';
import type { BattlePartProps } from '#app/battle/screen/part-props';
import { clockOf } from '#shared/text/clock';
import { translate } from '#shared/text/translate';
import type { HighlightMoment } from '#shared/view/spectate-records';
import { Button } from '#ui/controls/button.tsx';
import { Card } from '#ui/controls/card.tsx';
import { warnBeforeLeaving } from '#ui/files/warn-before-leaving';
import { HeroAvatar } from '#ui/icons/hero-avatar.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { ConfirmDialog } from '#ui/layers/confirm-dialog.tsx';
import { Layer } from '#ui/layers/layer.tsx';
import { useWindowKeys } from '#ui/layers/use-window-keys';
import { Window } from '#ui/layers/window.tsx';
import { Progress } from '#ui/marks/progress.tsx';
import text from '#ui/theme/text.module.css';
import { storyOf } from './caster-lines';
import { CueRows } from './cue-rows.tsx';
import { FilmChoiceFields } from './film-choice-fields.tsx';
import styles from './studio.module.css';
import { Studio } from './studio-model';

/** Exports a highlight as a video. During the recording, the window is hidden. */
export function HighlightExportPanel({ session, onClose }: BattlePartProps) {
  const { say } = useI18n();
  // The initializer function makes one Studio per mount. A later change of the session prop would
  // not reach it.
  const [studio] = useState(() => new Studio(session));
  // open() returns its own undo function, which React calls as the cleanup on unmounting.
  useEffect(() => studio.open(), [studio]);
  const { phase, result, isFilmSaved, error } = useStore(studio.store);
  /** What the player is asked about, because it throws away the film. */
  const [loss, setLoss] = useState<() => void>();
  // A finished film counts as unsaved until downloadFilm() has marked it.
  const hasUnsavedFilm = result !== null && !isFilmSaved;
  // The return value of warnBeforeLeaving serves as the cleanup, so the warning ends as soon as
  // the film is saved or dropped.
  useEffect(() => (hasUnsavedFilm ? warnBeforeLeaving() : undefined), [hasUnsavedFilm]);
  // The action is wrapped in another function because React would call a bare function given to a
  // state setter as an updater, and so run it at once instead of storing it.
  const unlessFilmIsLost = (act: () => void) => (hasUnsavedFilm ? setLoss(() => act) : act());
  // This return must stay below the hooks above, which have to run in the same order at each
  // render. The panel itself stays mounted, so the studio survives the exchange of window and bar.
  if (phase !== 'idle') return <RecordingBar studio={studio} />;
  const footer = (
    <>
      <p role="alert" className={styles.error}>
        {error && translate(error)}
      </p>
      <Button glyph="scroll" onClick={() => studio.downloadSubtitles()}>
        {say('SRT 字幕', 'SRT subtitles')}
      </Button>
      <Button
        variant={result ? 'ink' : 'gold'}
        glyph="camera"
        onClick={() => unlessFilmIsLost(() => studio.record())}
      >
        {result ? say('重新录制', 'Record again') : say('录制视频', 'Record video')}
      </Button>
      {result && (
        <Button variant="gold" glyph="download" onClick={() => studio.downloadFilm()}>
          {say('下载视频', 'Download video')}
        </Button>
      )}
    </>
  );
  // The desk is keyed by the film's URL, so a new or dropped film mounts the video, the lines and
  // the settings afresh. The video opens at its middle: a film of 16 s shows the picture at 8 s.
  return (
    <Window
      title={say('高光工坊', 'Highlight studio')}
      size="large"
      flush
      footer={footer}
      className={styles.studio}
      onClose={() => unlessFilmIsLost(onClose)}
    >
      <HighlightRows
        studio={studio}
        onChoose={(other) => unlessFilmIsLost(() => studio.chooseHighlight(other))}
      />
      <div key={result?.url} className={styles.desk}>
        {result && (
          // biome-ignore lint/a11y/useMediaCaption: the subtitles are in the picture
          <video
            className={styles.film}
            src={`${result.url}#t=${result.durationSec / 2}`}
            controls
            playsInline
          />
        )}
        <CueRows studio={studio} />
        <FilmChoiceFields studio={studio} />
      </div>
      {loss && (
        <ConfirmDialog
          danger
          title={say('视频尚未下载', 'Video not downloaded')}
          onConfirm={() => {
            // The stored action is still at hand in this render after the state is cleared.
            setLoss(undefined);
            // Must come before the action. If the action closes the panel, the studio's cleanup
            // would otherwise find an unsaved film and download it, although the player has just
            // agreed to lose it.
            studio.dropResult();
            loss();
          }}
          onCancel={() => setLoss(undefined)}
        >
          {say('继续的话，这段视频将会丢失。', 'If you go on, it will be lost.')}
        </ConfirmDialog>
      )}
    </Window>
  );
}

interface HighlightRowsProps {
  studio: Studio;
  onChoose: (highlight: HighlightMoment) => void;
}

/**
 * Cards are compared with the chosen highlight by identity, which works because the studio takes
 * its choice from this same list. A click on the chosen card does nothing, so it cannot replace
 * lines that the player has edited with fresh drafts.
 */
function HighlightRows({ studio, onChoose }: HighlightRowsProps) {
  const { say } = useI18n();
  const chosen = useStore(studio.store, ({ highlight }) => highlight);
  return (
    <div className={styles.highlights}>
      {studio.highlights.map((highlight) => {
        // Without a hero id, the card shows the first character of the translated hero name
        // instead of a portrait.
        const { id, heroId, heroName, team, titleZh, titleEn, timeSec } = highlight;
        return (
          <Card
            key={id}
            tone={SIDE_TONES[team]}
            selected={highlight === chosen}
            className={styles.highlight}
            onClick={() => highlight !== chosen && onChoose(highlight)}
          >
            {heroId ? (
              <HeroAvatar heroId={heroId} size={40} frame={team === 'red' ? 'red' : 'blue'} />
            ) : (
              <i className={styles.initial}>{translate(heroName)[0]}</i>
            )}
            <b className={text.oneLine}>{say(titleZh, titleEn)}</b>
            <time>{clockOf(timeSec)}</time>
            <small>{say(...storyOf(highlight))}</small>
          </Card>
        );
      })}
    </div>
  );
}

function RecordingBar({ studio }: { studio: Studio }) {
  const { say } = useI18n();
  const { phase, elapsedSec, totalSec } = useStore(studio.store);
  // The running export is read at the moment of the click, since it is not part of the store. If
  // there is none, nothing happens.
  const cancel = () => studio.running?.cancel();
  const ref = useWindowKeys(cancel);
  // Only this phase has a measurable progress and can be finished early. In the others the bar
  // gets no value, and cancelling is the one way out. At 7.9 s of 16 s it reads "7 / 16 s".
  const isRecording = phase === 'recording';
  const waiting =
    phase === 'voices' ? say('正在合成配音', 'Preparing voices') : say('正在生成母版', 'Mastering');
  const label = isRecording ? say('录制中', 'Recording') : waiting;
  return (
    <Layer>
      <div className={styles.guard}>
        <section ref={ref} role="dialog" aria-modal aria-label={label} className={styles.recording}>
          <b>{label}</b>
          <Progress
            label={label}
            tone="cinnabar"
            value={isRecording ? elapsedSec : undefined}
            max={totalSec}
            className={styles.progress}
          >
            {isRecording && `${Math.floor(elapsedSec)} / ${Math.round(totalSec)} s`}
          </Progress>
          <Button size="small" disabled={!isRecording} onClick={() => studio.running?.stopEarly()}>
            {say('提前完成', 'Finish now')}
          </Button>
          <Button size="small" variant="cinnabar" onClick={cancel}>
            {say('取消', 'Cancel')}
          </Button>
        </section>
      </div>
    </Layer>
  );
}
