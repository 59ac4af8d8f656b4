/*
 * Shows what the page adds up to, either as plain totals or applied to a chosen hero. The panel
 * switches between the two with local state and computes the totals from the matrix on render, so
 * nothing has to be kept in step with slot edits. The hovered inscription comes in as `hoverDelta`
 * and gets its own line above, whichever view is open. The previewed hero belongs to the parent,
 * which receives changes through a callback.
 */
import { useState } from 'react';
import { useViewport } from '#app/shell/viewport-model';
import { UI_HEROES } from '#catalog/heroes/hero-catalog';
import { computeInscriptionPageStats } from '#core/catalogs/inscription-page';
import { getHeroDefinitionFromData } from '#core/heroes/hero-registry';
import type { InscriptionPage } from '#core/model/inscriptions';
import { Button } from '#ui/controls/button.tsx';
import { Select } from '#ui/controls/fields.tsx';
import { Segmented } from '#ui/controls/segmented.tsx';
import { HeroAvatar } from '#ui/icons/hero-avatar.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Heading } from '#ui/surfaces/panel.tsx';
import text from '#ui/theme/text.module.css';
import styles from './assembly.module.css';
import { previewHeroStats } from './hero-stat-preview';
import lines from './stat-lines.module.css';
import { StatLines } from './stat-lines.tsx';
import type { HoverStatDelta } from './workshop-model';

/**
 * Gives the two choices `Lv.1` and `Lv.15`, with the number itself as the value.
 */
const PREVIEW_LEVELS = [1, 15].map((level) => ({ value: level, label: `Lv.${level}` }));

interface AttributePanelProps {
  matrix: InscriptionPage;
  shards: readonly string[];
  previewHeroId: string;
  onChangePreviewHero: (heroId: string) => void;
  hoverDelta: HoverStatDelta | null;
}

export function InscriptionAttributePanel(props: AttributePanelProps) {
  const { say } = useI18n();
  const [isPreview, setIsPreview] = useState(false);
  // Held here and not in `HeroPreview`, which is unmounted while the summary shows. Otherwise a
  // chosen level 15 would fall back to 1 after each visit to the summary.
  const [level, setLevel] = useState(1);
  const stats = computeInscriptionPageStats(props.matrix);
  const toggle = (
    <Button size="small" variant="quiet" onClick={() => setIsPreview(!isPreview)}>
      {isPreview ? say('返回总览', 'Summary') : say('英雄实战预览', 'Hero Preview')}
    </Button>
  );
  // A page whose stats are all zero counts as empty and gets the hint on how to start instead of a
  // grid.
  const summary = Object.values(stats).some(Boolean) ? (
    <StatLines stats={stats} layout="grid" fullLabels />
  ) : (
    <p className={text.faint}>
      {say(
        '点击右侧铭文即可开始装配，凑齐 30 枚解锁 Lv.150 全套加成',
        'Click inscriptions to socket up to 30 slots.',
      )}
    </p>
  );
  return (
    <section className={styles.attributes}>
      <Heading tools={toggle}>{say('铭文总属性', 'Total Attributes')}</Heading>
      <HoverLine delta={props.hoverDelta} />
      <div className={styles.totals}>
        {isPreview ? <HeroPreview {...props} {...{ level, setLevel }} /> : summary}
      </div>
    </section>
  );
}

function HoverLine({ delta }: { delta: HoverStatDelta | null }) {
  const { say } = useI18n();
  const isTouch = useViewport(({ controlMode }) => controlMode === 'mobile');
  if (!delta) {
    // A finger can't hover.
    if (isTouch) return null;
    return (
      <p className={styles.hover}>
        {say(
          '悬停下方铭文或法阵槽位，实时预览单枚属性增益',
          'Hover any inscription or slot to preview stat delta',
        )}
      </p>
    );
  }
  // Only `add` marks the stats as a gain, in English as `+Name:`. Any other mode prints just the
  // name.
  const { name, stats, mode } = delta;
  return (
    <p className={styles.hover}>
      <b>{mode === 'add' ? say(`装配「${name}」:`, `+${name}:`) : name}</b>
      <StatLines stats={stats} layout="inline" />
    </p>
  );
}

interface HeroPreviewProps extends AttributePanelProps {
  level: number;
  setLevel: (level: number) => void;
}

function HeroPreview(props: HeroPreviewProps) {
  const { matrix, shards, previewHeroId, onChangePreviewHero, level, setLevel } = props;
  const { say } = useI18n();
  // A hero without a definition gives no rows, but the picker is still drawn, so another hero can
  // be chosen.
  const base = getHeroDefinitionFromData(previewHeroId)?.baseStats;
  const rows = base
    ? previewHeroStats(base, { level, shards, stats: computeInscriptionPageStats(matrix) })
    : [];
  // Rows are keyed by their English label, which must therefore differ from row to row. The bonus
  // is left out, brackets included, when it is empty.
  return (
    <>
      <div className={styles.bar}>
        <HeroAvatar heroId={previewHeroId} size={28} frame="gold" />
        <Select
          hideLabel
          className={styles.grows}
          label={say('选择预览英雄', 'Preview hero')}
          options={UI_HEROES.map(({ id, nameZh, nameEn }) => ({ value: id, label: say(nameZh, nameEn) }))}
          value={previewHeroId}
          onChange={onChangePreviewHero}
        />
        <Segmented label={say('等级', 'Level')} options={PREVIEW_LEVELS} value={level} onChange={setLevel} />
      </div>
      <div className={lines.grid}>
        {rows.map(({ label, total, bonus }) => (
          <span key={label[1]}>
            {say(...label)}
            <b className={styles.total}>
              {total} {bonus && <span>{`(${bonus})`}</span>}
            </b>
          </span>
        ))}
      </div>
    </>
  );
}
