/*
 * Draws one medal panel per honour, each with a title, a line of text and a progress bar. The
 * honours are computed afresh on render from the profile state and the display rank, so nothing is
 * stored here.
 */
import { useDisplayRank } from '#app/account/account-model';
import layout from '#app/shell/window-layout.module.css';
import { MedalIcon } from '#ui/icons/icons.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Progress } from '#ui/marks/progress.tsx';
import { Panel } from '#ui/surfaces/panel.tsx';
import { classNames } from '#ui/theme/class-names';
import text from '#ui/theme/text.module.css';
import { MissingMatches } from './history/history-section.tsx';
import { honoursOf } from './honours';
import styles from './profile.module.css';
import { type SectionProps, useOwnProfile } from './use-own-profile';

export function HonoursSection({ model }: SectionProps) {
  const { say } = useI18n();
  const { profile, lacksMatches } = useOwnProfile(model);
  // The rank hook has to run before the early return below, since React needs the same hooks in
  // the same order on each render.
  const honours = honoursOf(profile, useDisplayRank());
  if (lacksMatches) return <MissingMatches model={model} />;
  // An honour with no progress gets the `missing` style. Progress beyond the target fills the bar
  // but stays readable in the text, so 7 of 5 reads 7/5.
  return (
    <div className={styles.honours}>
      {honours.map(({ id, kind, title, line, current, target }) => (
        <Panel key={id} inset>
          <MedalIcon
            kind={kind}
            size={88}
            className={classNames(styles.medal, current === 0 && styles.missing)}
          />
          <b className={text.lettering}>{say(...title)}</b>
          <p className={layout.note}>{say(...line)}</p>
          <Progress
            label={say(...title)}
            value={Math.min(current, target)}
            max={target}
            className={styles.progress}
          >
            {`${current}/${target}`}
          </Progress>
        </Panel>
      ))}
    </div>
  );
}
