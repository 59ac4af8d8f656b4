/*
 * Shows what a stat is made of, as a card with its formula, a bar of shares and a chip for each
 * contribution. The bar and the name of a contribution also work on their own, outside the card.
 * Categories supply the colours and labels, so a contribution looks alike in bar and chip.
 */
import styles from '#app/battle/inspector/inspector.module.css';
import { categoryStyle } from '#app/battle/inspector/inspector-labels';
import { Bar, Line } from '#app/battle/inspector/marks.tsx';
import { explained, formatContributionValue, formatStatLineValue } from '#app/battle/inspector/value-texts';
import { formatPercent as pct } from '#core/catalogs/number-format';
import type { StatContribution, StatExplanationLine } from '#core/model/unit-stats';
import { say } from '#ui/language/i18n';
import { Badge } from '#ui/marks/badge.tsx';

interface CompositionProps {
  line: StatExplanationLine | undefined;
  /**
   * Replaces the label only; the key in brackets is shown either way.
   */
  titleOverride?: string;
  compact?: boolean;
}

export function StatCompositionCard({ line, titleOverride, compact }: CompositionProps) {
  // A missing line renders nothing, so callers need not check for it.
  if (!line) return null;
  return (
    <div className={styles.box} data-compact={compact}>
      <Line
        figure={formatStatLineValue(line)}
      >{`${titleOverride ?? explained(line.labelZh)} (${line.key})`}</Line>
      <small>
        {say('总公式：', '')}
        {explained(line.formula)}
      </small>
      <CompositionBar line={line} />
      <p className={styles.chips}>
        {line.contributions.length === 0 && say('当前为 0（无加成来源）', '0: nothing adds to it')}
        {line.contributions.map((part, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: two copies of an item contribute alike
          <span key={index} title={[part.source, part.detail ?? []].flat().map(explained).join(': ')}>
            <ContributionName part={part} /> <b>{formatContributionValue(part, line.format)}</b>{' '}
            {part.detail && <small>({explained(part.detail)})</small>}
          </span>
        ))}
      </p>
    </div>
  );
}

export function ContributionName({ part }: { part: StatContribution }) {
  const { label, tone } = categoryStyle(part.category);
  return (
    <>
      <Badge tone={tone}>{explained(label)}</Badge> {explained(part.source)}
    </>
  );
}

/**
 * Only values that are added up can be shown as shares, so this shows either the flat values or the
 * percentages.
 */
export function CompositionBar({ line: { format, contributions } }: { line: StatExplanationLine }) {
  // Zero and negative contributions have no place in a bar of shares; the card still lists them as
  // chips.
  const positive = (...ops: StatContribution['op'][]) =>
    contributions.filter(({ op, value }) => ops.includes(op) && value > 0);
  // Takes the first group with at least two parts, as a single part would just fill the bar. A
  // base of 60 with two additions of 20 gives shares of 0.6, 0.2 and 0.2, and a percentage beside
  // them is ignored. With one flat value and two percentages, the percentages are shown.
  const parts =
    [positive('base', 'add'), positive('pct', 'mult_comp')].find(({ length }) => length >= 2) ?? [];
  const sum = parts.reduce((total, { value }) => total + value, 0);
  // With no suitable group the sum is 0, so this also prevents the division below from yielding
  // NaN.
  if (format === 'mult' || sum <= 1e-6) return null;
  const shares = parts.map((part) => {
    const { label, color } = categoryStyle(part.category);
    const share = part.value / sum;
    return {
      share,
      color,
      title: `${explained(label)} · ${explained(part.source)}: ${formatContributionValue(part, format)} (${pct(share, 1)})`,
    };
  });
  return <Bar parts={shares} />;
}
