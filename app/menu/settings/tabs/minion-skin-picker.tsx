/*
 * Shows one card per minion skin set, previewed in the colours of both teams. The choice is kept
 * twice: in storage, from which the first render reads it, and in the component's state, which
 * moves the mark to the new card.
 */
import { useState } from 'react';
import styles from '#app/menu/settings/settings.module.css';
import {
  loadMinionSkinChoice,
  MINION_SKIN_SETS,
  type MinionSkinId,
  saveMinionSkinChoice,
} from '#core/catalogs/minion-skins';
import { Card } from '#ui/controls/card.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { LineGlyphIcon } from '#ui/ornaments/line-glyph-icon.tsx';
import { Panel } from '#ui/surfaces/panel.tsx';
import text from '#ui/theme/text.module.css';

/** Lets the player choose the colours of both teams' minions. They only change on this device. */
export function MinionSkinPicker() {
  const { say } = useI18n();
  // The function itself is passed, not its result, so React reads the storage for the first render
  // and not again on later ones.
  const [chosen, setChosen] = useState(loadMinionSkinChoice);
  const choose = (id: MinionSkinId) => {
    saveMinionSkinChoice(id);
    setChosen(id);
  };
  const reach = say('仅自己可见，下一局生效', 'Only you see it, from the next match on');
  return (
    <Panel inset title={say('小兵皮肤', 'Minion skins')} tools={<span className={text.faint}>{reach}</span>}>
      <div className={styles.armies}>
        {MINION_SKIN_SETS.map(({ id, nameZh, nameEn, bluePreviewHex, redPreviewHex }) => {
          // One text holds the name and the armies, parted by a dot: 'Classic · Blue and red'
          // gives 'Classic' and 'Blue and red'. The space before the dot may be absent, the one
          // after it may not. Without a dot, armies is undefined and its line stays empty.
          const [name, armies] = say(nameZh, nameEn).split(/ ?· /);
          return (
            <Card key={id} selected={id === chosen} className={styles.preset} onClick={() => choose(id)}>
              <span
                className={styles.banner}
                style={{ background: `linear-gradient(100deg, ${bluePreviewHex} 49%, ${redPreviewHex} 51%)` }}
              />
              <strong>
                {id === chosen && <LineGlyphIcon name="check" size={14} />}
                {name}
              </strong>
              <span className={text.faint}>{armies}</span>
            </Card>
          );
        })}
      </div>
    </Panel>
  );
}
