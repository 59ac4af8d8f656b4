/*
 * Shows the hit picked in the list under a header with a switch between charts and text and a
 * button for copying. The text on screen and the copied text come from the same function, so they
 * can't differ. In the chart mode a resistance card follows the details, but only for hits that
 * carry a resistance breakdown.
 */
import { useEffect, useState } from 'react';
import { hitSummary } from '#app/battle/inspector/hits/hit-summary';
import { ArmorCalcCard } from '#app/battle/inspector/hits/resistance-card.tsx';
import { DamageTraceDetail } from '#app/battle/inspector/hits/trace-detail.tsx';
import styles from '#app/battle/inspector/inspector.module.css';
import type { HitSides } from '#app/battle/inspector/inspector-data';
import { optionsOf } from '#app/battle/inspector/inspector-labels';
import { TypeBadge } from '#app/battle/inspector/marks.tsx';
import { inspectedName } from '#app/battle/inspector/unit-names';
import { explained } from '#app/battle/inspector/value-texts';
import { buildDamageVerificationReport } from '#core/combat/inspector/trace-report';
import type { DamageTrace } from '#core/model/damage-trace';
import { Button } from '#ui/controls/button.tsx';
import { Segmented } from '#ui/controls/segmented.tsx';
import { copyTextToClipboard } from '#ui/files/copy-text';
import { say } from '#ui/language/i18n';

const MODES = optionsOf({ visual: '图解', report: '文本' });
const COPIED_MS = 1600;

/** Explains one hit, with charts or as a report that can be copied. */
export function HitExplanation({ trace, attacker, defender }: HitSides & { trace: DamageTrace }) {
  const [mode, setMode] = useState<'visual' | 'report'>('visual');
  // Holds a new object for each copy, so copying the same hit again restarts the timer: copies at
  // 0 and 1000 ms keep the word "Copied" until 2600 ms. The id ties the word to its hit, so it
  // vanishes at once when another hit is shown.
  const [copied, setCopied] = useState<{ id: number } | null>(null);
  useEffect(() => {
    if (!copied) return;
    const timer = setTimeout(() => setCopied(null), COPIED_MS);
    return () => clearTimeout(timer);
  }, [copied]);

  // A function rather than a value, so the report is only built when it is displayed or copied.
  const report = () => explained(buildDamageVerificationReport(trace, attacker, defender, hitSummary(trace)));
  const copy = async () => {
    // The confirmation appears only if the copying reports success; otherwise the button keeps its
    // label.
    if (await copyTextToClipboard(report())) setCopied({ id: trace.id });
  };
  const { resistance, postCritDamage, postResistDamage } = trace;
  // Looks for the item in the attacker's list and counts as false when the attacker is unknown.
  const hasCleaver = attacker?.items.some(({ itemId }) => itemId === 'i_bc') ?? false;
  return (
    <>
      <div className={styles.controls}>
        <b className={styles.grow}>
          <TypeBadge type={trace.damageType} /> {inspectedName(trace.sourceName)} →{' '}
          {inspectedName(trace.targetName)} · {explained(trace.sourceLabel)}
        </b>
        <Segmented label={say('显示方式', 'Shown as')} options={MODES} value={mode} onChange={setMode} />
        <Button size="small" glyph="copy" onClick={copy}>
          {copied?.id === trace.id ? say('已复制', 'Copied') : say('复制报告', 'Copy report')}
        </Button>
      </div>
      {mode === 'report' ? (
        <pre className={styles.box}>{report()}</pre>
      ) : (
        <>
          <DamageTraceDetail {...{ trace, attacker, defender }} />
          {resistance && (
            <ArmorCalcCard
              {...{ resistance, postCritDamage, postResistDamage, attacker, defender, hasCleaver }}
            />
          )}
        </>
      )}
    </>
  );
}
