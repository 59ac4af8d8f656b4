/*
 * Lists the casters' lines for the highlight chosen in the studio, one row per line, where the
 * player can switch the speaker, reword the line or hear it. The rows keep no state of their own:
 * an edit goes through the studio into its store, and the list reads the store again and passes
 * the changed line back down. The mark on a row comes from the same store, where the previews set
 * it.
 */
import type { CSSProperties } from 'react';
import { useStore } from 'zustand';
import { CASTER_EMOTION_LABELS, CASTER_PERSONAS } from '#app/caster/desk/personas';
import type { HighlightExportCue } from '#app/replays/export/export-cues';
import { useViewport } from '#app/shell/viewport-model';
import { translate } from '#shared/text/translate';
import { Button, IconButton } from '#ui/controls/button.tsx';
import { TextField } from '#ui/controls/fields.tsx';
import { say } from '#ui/language/i18n';
import { RibbonLabel } from '#ui/ornaments/plaques.tsx';
import { Heading } from '#ui/surfaces/panel.tsx';
import { withNextCaster } from './caster-lines';
import styles from './studio.module.css';
import type { Studio } from './studio-model';

/**
 * Looked up by a line's emotion, so an emotion without an entry here would have no ribbon variant.
 */
const RIBBONS = { climax: 'cinnabar', hype: 'gold', tension: 'jade', calm: 'jade', poetic: 'jade' } as const;

export function CueRows({ studio }: { studio: Studio }) {
  // There is no selector, so the list renders again on every change of the store, not just when
  // the lines change.
  const { cues, markedCueId } = useStore(studio.store);
  const listen = (
    <Button variant="quiet" size="small" glyph="lotus_play" onClick={() => studio.previewAll()}>
      {say('连续试听', 'Hear all')}
    </Button>
  );
  return (
    <section>
      <Heading tools={listen}>{say('解说台词', "Casters' lines")}</Heading>
      {cues.map((cue) => (
        <CueRow key={cue.id} studio={studio} cue={cue} isMarked={cue.id === markedCueId} />
      ))}
    </section>
  );
}

function CueRow({ studio, cue, isMarked }: { studio: Studio; cue: HighlightExportCue; isMarked: boolean }) {
  const { emblem, nameZh, accentColor } = CASTER_PERSONAS[cue.speakerId];
  // In English, the first letter of this translated name takes the place of the emblem on the
  // button.
  const name = translate(nameZh);
  const emotion = translate(CASTER_EMOTION_LABELS[cue.emotion]);
  // In mobile control mode the emotion is plain small text instead of a ribbon.
  const isTouch = useViewport(({ controlMode }) => controlMode === 'mobile');
  return (
    <div className={styles.cue} data-marked={isMarked}>
      <button
        type="button"
        className={styles.caster}
        style={{ '--accent': accentColor } as CSSProperties}
        title={say('点击切换该句解说角色 (玄霄/灵汐/墨渊)', 'Click to switch caster')}
        onClick={() => studio.editCue(cue.id, withNextCaster(cue))}
      >
        <i>{say(emblem, name[0])}</i>
        {name}
      </button>
      {isTouch ? (
        <small>{emotion}</small>
      ) : (
        <RibbonLabel label={emotion} variant={RIBBONS[cue.emotion]} size="xs" />
      )}
      <TextField
        hideLabel
        label={say(`${nameZh}的台词`, `Line of ${name}`)}
        className={styles.line}
        value={cue.text}
        onChange={(text) => studio.editCue(cue.id, { text })}
      />
      <IconButton
        glyph="sound"
        label={say('试听本句解说真声', 'Preview Voice')}
        onClick={() => studio.previewCue(cue)}
      />
    </div>
  );
}
