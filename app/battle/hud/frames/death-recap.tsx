/*
 * Builds the panel that names the killer and lists up to three sources of damage with their totals
 * and shares by damage kind. A single selector reduces the snapshot to the name and the sources,
 * and an empty list of sources hides the whole panel. The sources are taken in the order of the
 * snapshot, without sorting.
 */
import { unitName } from '#app/battle/hud/hud-texts';
import { useHud } from '#app/battle/hud/use-hud';
import { useI18n } from '#ui/language/use-i18n';
import text from '#ui/theme/text.module.css';
import styles from './unit-frames.module.css';

const MOST_SOURCES = 3;
const DAMAGE_KINDS = [
  ['physical', 'hud.death_recap.physical', 'gold'],
  ['magical', 'hud.death_recap.magic', 'azure'],
  ['trueDmg', 'hud.death_recap.true_dmg', 'plain'],
] as const;

/** Shows a dead player who killed him, and what hurt him most. */
export function DeathRecap() {
  const { t } = useI18n();
  // A decided match empties the list, so the recap does not remain on screen after the end. A
  // snapshot without a recap gives the same result.
  const { slayerName, sources } = useHud(({ winner, slayerName = '', deathRecap = [] }) => ({
    slayerName,
    sources: winner ? [] : deathRecap.slice(0, MOST_SOURCES),
  }));
  if (!sources[0]) return null;
  // A damage kind is listed from one percent of the source's total: of 400 damage, 4 physical
  // shows as 1%, while 3 is left out.
  return (
    <section className={styles.recap} data-tone="cinnabar" aria-label={t('hud.death_recap.title')}>
      <b className={text.oneLine}>{t('hud.death_recap.killed_by', { name: unitName(slayerName) })}</b>
      {sources.map(({ sourceId, sourceName, total, ...damage }) => (
        <p key={sourceId}>
          <span className={text.oneLine}>{unitName(sourceName)}</span>
          <span>{t('hud.death_recap.total', { value: Math.round(total) })}</span>
          <span className={styles.shares}>
            {DAMAGE_KINDS.filter(([kind]) => 100 * damage[kind] >= total).map(([kind, word, tone]) => (
              <span key={kind} data-tone={tone}>
                {t(word)} {Math.round((100 * damage[kind]) / total)}%
              </span>
            ))}
          </span>
        </p>
      ))}
    </section>
  );
}
