/*
 * Draws two marks shared by sect views: a crest picture chosen by number, and a bar of
 * contribution against what the next level requires.
 */
import { SECT_CRESTS, type SectGrowth } from '#shared/social/sect-rules';
import { type IconProps, InventoryItemIcon } from '#ui/icons/icons.tsx';
import { formatNumber } from '#ui/language/amounts';
import { useI18n } from '#ui/language/use-i18n';
import { Progress } from '#ui/marks/progress.tsx';
import styles from './sects.module.css';

/**
 * Numbers outside the range from 1 to the count of crests go to the nearest end, so 0 draws
 * sect_crest_1.
 */
export function Crest({ crestId, ...icon }: IconProps & { crestId: number }) {
  return (
    <InventoryItemIcon
      itemId={`sect_crest_${Math.min(SECT_CRESTS.length, Math.max(1, crestId))}`}
      {...icon}
    />
  );
}

export function SectGrowthBar({ contribution, nextLevelReq }: SectGrowth) {
  const { say } = useI18n();
  return (
    <Progress
      label={say('宗门灵脉', 'Sect growth')}
      value={contribution}
      max={nextLevelReq}
      className={styles.growth}
    >
      {`${formatNumber(contribution)} / ${formatNumber(nextLevelReq)}`}
    </Progress>
  );
}
