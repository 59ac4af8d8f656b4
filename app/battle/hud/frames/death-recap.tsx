import { unitName } from '#app/battle/hud/hud-texts';
import { HeroFace } from '#app/battle/hud/pieces.tsx';
import { useHud } from '#app/battle/hud/use-hud';
import { ObjectiveIcon } from '#ui/icons/icons.tsx';
import { formatNumber } from '#ui/language/amounts';
import { useI18n } from '#ui/language/use-i18n';
import text from '#ui/theme/text.module.css';
import styles from './death-recap.module.css';

/** Shows who hurt the player's hero before its death and with what kinds of damage, most first. */
export function DeathRecap() {
  const { say } = useI18n();
  const recap = useHud(({ deathRecap = [] }) => deathRecap.map((entry) => ({ ...entry })));
  if (recap.length === 0) return null;
  const total = recap.reduce((sum, entry) => sum + entry.total, 0);
  const kinds = [
    { kind: 'physical', label: say('物理', 'Physical') },
    { kind: 'magical', label: say('法术', 'Magic') },
    { kind: 'trueDmg', label: say('真实', 'True') },
  ] as const;
  const title = say('死亡回顾', 'Death recap');
  return (
    <section className={styles.recap} data-tone="cinnabar" aria-label={title}>
      <header>
        <b>{title}</b>
        {kinds
          .filter(({ kind }) => recap.some((entry) => entry[kind] >= 1))
          .map(({ kind, label }) => (
            <small key={kind} data-kind={kind}>
              {label}
            </small>
          ))}
      </header>
      {recap.map((entry) => (
        <div key={entry.sourceId} className={styles.source}>
          {entry.heroId ? (
            <HeroFace heroId={entry.heroId} size={30} />
          ) : (
            <span className={styles.emblem}>
              <ObjectiveIcon kind="kill" size={22} />
            </span>
          )}
          <span className={text.oneLine}>{unitName(entry.sourceName)}</span>
          <b>{formatNumber(Math.round(entry.total))}</b>
          <small>{Math.round((100 * entry.total) / total)}%</small>
          <span className={styles.parts}>
            {kinds.map(({ kind }) => (
              <i key={kind} data-kind={kind} style={{ width: `${(100 * entry[kind]) / recap[0]!.total}%` }} />
            ))}
          </span>
        </div>
      ))}
    </section>
  );
}
