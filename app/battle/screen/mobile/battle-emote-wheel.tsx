/*
 * Lays the battle emotes out in a circle around a close button. Choosing one reports it to the
 * caller and then closes the wheel. Closing by key and by button both go through the same
 * callback, and the wheel keeps no state of its own.
 */
import type { CSSProperties } from 'react';
import { BATTLE_EMOTES, type BattleEmote } from '#shared/chat/battle-emotes';
import { IconButton } from '#ui/controls/button.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { useStrayClickGuard } from '#ui/layers/use-stray-click-guard';
import { useWindowKeys } from '#ui/layers/use-window-keys';
import styles from './battle-emote-wheel.module.css';

const RADIUS_PX = 104;

export function BattleEmoteWheel({
  onSelect,
  onClose,
}: {
  onSelect: (emote: BattleEmote) => void;
  onClose: () => void;
}) {
  const { say, translate: inEnglish } = useI18n();
  const choose = (emote: BattleEmote) => {
    onSelect(emote);
    onClose();
  };
  return (
    <div ref={useWindowKeys(onClose)} className={styles.wheel} onClickCapture={useStrayClickGuard()}>
      <IconButton
        glyph="close"
        label={say('关闭表情轮盘', 'Close the emotes')}
        title={say('关闭表情轮盘 (Esc)', 'Close the emotes (Esc)')}
        onClick={onClose}
      />
      {BATTLE_EMOTES.map((emote, place) => {
        // Subtracting a quarter turn puts the first emote at the top: place 0 gives -90 degrees
        // and so "0px -104px". As y grows downward on the page, the others follow clockwise; the
        // one a quarter of the way round gets "104px 0px".
        const angle = (place / BATTLE_EMOTES.length - 0.25) * 2 * Math.PI;
        const translate = [Math.cos(angle), Math.sin(angle)]
          .map((share) => `${Math.round(share * RADIUS_PX)}px`)
          .join(' ');
        return (
          <button
            key={emote.id}
            type="button"
            className={styles.emote}
            style={{ translate, '--accent': emote.accent } as CSSProperties}
            title={say(
              `${emote.label}：${emote.shout}`,
              `${inEnglish(emote.label)}: ${inEnglish(emote.shout)}`,
            )}
            onClick={() => choose(emote)}
          >
            <strong>{say(emote.shortLabel[0], emote.glyph)}</strong>
            {inEnglish(emote.shortLabel)}
          </button>
        );
      })}
    </div>
  );
}
