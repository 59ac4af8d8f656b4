/*
 * Lists the statistics that have a value, each as a label and a coloured number, in the order of
 * the stat catalog. Colours come from the catalog too, unless the caller asks for pale ones.
 */
import { INSCRIPTION_STAT_KEYS } from '#core/catalogs/inscription-catalog';
import { formatInscriptionStatValue } from '#core/catalogs/inscription-page';
import type { InscriptionStats } from '#core/model/inscriptions';
import { useI18n } from '#ui/language/use-i18n';
import styles from './stat-lines.module.css';

/** Lighter colours for small text. The expression matches the beginning of the stat's own colour. */
const PALE_TINTS: readonly (readonly [accent: RegExp, tint: string])[] = [
  [/^#(dc|ef|b9|e1|f4|c2|99|f87171|f97316)/i, '#fda4af'],
  [/^#(d9|ca|b4|eab308|f59e0b)/i, '#fde68a'],
  [/^#(05|16|10|22c55e)/i, '#86efac'],
  [/^#(02|25|1d|3b|0ea5e9|06b6d4)/i, '#7dd3fc'],
  [/^#(7c|93|6d|8b|a855f7)/i, '#d8b4fe'],
];

interface StatLinesProps {
  stats: InscriptionStats;
  /** Two columns, or everything in one line. */
  layout: 'grid' | 'inline';
  limit?: number;
  fullLabels?: boolean;
  pale?: boolean;
}

export function StatLines({ stats, layout, limit, fullLabels, pale }: StatLinesProps) {
  const { say } = useI18n();
  // Absent and zero values go before the cut, so the limit counts only visible entries. Without a
  // limit, slice keeps them all. The filter is also why stats[key] can be asserted below.
  const given = INSCRIPTION_STAT_KEYS.filter(({ key }) => stats[key]).slice(0, limit);
  return (
    <span className={styles[layout]}>
      {given.map(({ key, labelZh, labelEn, accent }) => (
        <span key={key}>
          {say(fullLabels ? labelZh : shortLabel(labelZh), labelEn)}{' '}
          <b style={{ color: pale ? paleTint(accent) : accent }}>
            {formatInscriptionStatValue(key, stats[key]!)}
          </b>
        </span>
      ))}
    </span>
  );
}

/**
 * Keeps four characters. Only the Chinese label is shortened, the English one is shown whole.
 */
function shortLabel(label: string): string {
  return label.slice(0, 4);
}

/**
 * The first matching row wins: "#f59e0b" misses the first and gets "#fde68a" from the second. A
 * colour that matches none becomes a near-white blue.
 */
function paleTint(accent: string): string {
  return PALE_TINTS.find(([start]) => start.test(accent))?.[1] ?? '#eef7ff';
}
