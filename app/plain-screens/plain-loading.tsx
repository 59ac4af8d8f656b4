/*
 * Shows how far the battle has loaded, from the loading state in the battle model. Chinese names
 * the present step, while English gives the percentage instead.
 */
import { useState } from 'react';
import { useBattle } from '#app/battle/battle-model';
import { pickLoadingTip } from '#app/battle/screen/loading-tables';
import { useI18n } from '#ui/language/use-i18n';
import { Progress } from '#ui/surfaces/progress.tsx';
import { Screen } from '#ui/surfaces/screen.tsx';
import text from '#ui/theme/text.module.css';
import styles from './plain-screens.module.css';

export function PlainLoading() {
  const { say } = useI18n();
  const { percent, text: step } = useBattle((battle) => battle.loading);
  const isSpectator = useBattle((battle) => battle.launch?.spectate);
  // The function itself is passed, not its result: React calls it on the first render only, so the
  // tip stays the same while the percentage climbs. Only spectators see it.
  const [tip] = useState(pickLoadingTip);
  return (
    <Screen className={styles.centred}>
      <h1 className={text.lettering}>{say('穹沙冲突', 'Vantor Rift')}</h1>
      <Progress
        label={say('载入战场', 'Loading the battle')}
        value={percent}
        max={100}
        className={styles.bar}
      />
      <p className={text.soft}>{say(step, `Entering the rift ${percent} %`)}</p>
      {isSpectator && <p className={text.faint}>{tip}</p>}
    </Screen>
  );
}
