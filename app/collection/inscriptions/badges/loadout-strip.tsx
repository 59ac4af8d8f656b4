/*
 * Draws a page of inscriptions as one strip: a medallion with its summed levels, then a badge,
 * count and name for each group. Both helpers read the same `matrix`, but only the groups are cut
 * to `maxGroups`, so the medallion still counts the levels of groups left out.
 */
import { getInscription } from '#core/catalogs/inscription-catalog';
import { groupInscriptionPage, sumInscriptionLevels } from '#core/catalogs/inscription-page';
import type { InscriptionPage } from '#core/model/inscriptions';
import { useI18n } from '#ui/language/use-i18n';
import { classNames } from '#ui/theme/class-names';
import styles from './badges.module.css';
import { InscriptionBadge } from './inscription-badge.tsx';
import { InscriptionLevelMedallion } from './level-medallion.tsx';

interface LoadoutStripProps {
  matrix: InscriptionPage | undefined;
  compact?: boolean;
  /**
   * Limits different inscriptions, not copies: ten copies of one take a single place of the six.
   */
  maxGroups?: number;
  className?: string;
}

/** Shows all inscriptions of a page in one line. */
export function InscriptionLoadoutStrip({ matrix, compact, maxGroups = 6, className }: LoadoutStripProps) {
  const { say } = useI18n();
  const groups = Object.values(groupInscriptionPage(matrix)).flat().slice(0, maxGroups);
  return (
    <div className={classNames(styles.strip, className)}>
      <InscriptionLevelMedallion level={sumInscriptionLevels(matrix)} size={compact ? 30 : 38} />
      {groups.length === 0 && say('尚未装配铭文', 'No Inscriptions')}
      {groups.map(({ id, count, maxLevel }) => {
        // An id without a catalog entry draws nothing, yet it has used up a place and keeps the
        // empty text away.
        const inscription = getInscription(id);
        return (
          inscription && (
            <span key={id} className={styles.group}>
              <InscriptionBadge id={id} level={maxLevel} size={compact ? 28 : 34} />
              {/* Where room is short, the line may break after the number. */}
              <span>
                <b>{count}</b>
                {`\u200b${say(inscription.nameZh, inscription.nameEn)}`}
              </span>
            </span>
          )
        );
      })}
    </div>
  );
}
