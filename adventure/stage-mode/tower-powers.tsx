import type { StageAffix, StageBlessing } from '#adventure/stage/catalog/affixes-and-blessings';
import { useI18n } from '#ui/language/use-i18n';
import { Badge } from '#ui/marks/badge.tsx';
import styles from './tower-powers.module.css';

interface TowerPowersProps {
  affixes: readonly StageAffix[];
  blessings?: readonly StageBlessing[];
}

/** What makes the enemies of a floor, and the hero who climbs it, stronger. */
export function TowerPowers({ affixes, blessings = [] }: TowerPowersProps) {
  const { say } = useI18n();
  const badges = [
    ...affixes.map((affix) => ({ ...affix, tone: 'cinnabar' }) as const),
    ...blessings.map((blessing) => ({ ...blessing, tone: 'jade' }) as const),
  ];
  if (badges.length === 0) return null;
  return (
    <div className={styles.powers}>
      {/* The same blessing can be taken several times. */}
      {[...badges.entries()].map(([index, { tone, nameZh, nameEn, descZh, descEn }]) => (
        <Badge key={index} tone={tone}>
          {say(`${nameZh} · ${descZh}`, `${nameEn} · ${descEn}`)}
        </Badge>
      ))}
    </div>
  );
}
