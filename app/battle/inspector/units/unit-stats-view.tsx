/*
 * Shows one unit with its condition, its temporary effects and its stats, whose rows open to
 * reveal their contributions. The group, the zero switch and the set of open rows are local state,
 * and the visible rows are worked out from them on each render. Rows hold no state themselves: a
 * click is passed up and flips the row's key in the shared list.
 */
import { useState } from 'react';
import styles from '#app/battle/inspector/inspector.module.css';
import { optionsOf, SHIELD_TYPE_LABELS } from '#app/battle/inspector/inspector-labels';
import { Box, Line, RowButton, UnitName } from '#app/battle/inspector/marks.tsx';
import { inspectedName } from '#app/battle/inspector/unit-names';
import { CompositionBar, ContributionName } from '#app/battle/inspector/units/stat-composition.tsx';
import {
  explained,
  formatContributionValue,
  formatStatLineValue,
  isStatLineNonZero,
  sideAndKind,
} from '#app/battle/inspector/value-texts';
import { formatNum as num, formatPercent as pct } from '#core/catalogs/number-format';
import type { StatExplanationLine, UnitStatExplanation } from '#core/model/unit-stats';
import { translate } from '#shared/text/translate';
import { Segmented } from '#ui/controls/segmented.tsx';
import { Checkbox } from '#ui/controls/switch.tsx';
import { say } from '#ui/language/i18n';
import { Badge } from '#ui/marks/badge.tsx';
import { LineGlyphIcon } from '#ui/ornaments/line-glyph-icon.tsx';
import type { Tone } from '#ui/theme/tone';

type Group = StatExplanationLine['group'] | 'all';

const GROUPS = optionsOf<Group>({
  all: '全部',
  offense: '进攻',
  defense: '防御',
  sustain: '续航',
  utility: '功能',
});
/**
 * Keys of stats, not of units: the list is only the starting state, so while the view stays
 * mounted, rows opened for one unit are also open for the next.
 */
const EXPANDED_AT_FIRST = ['ad', 'ap', 'armor', 'mr', 'maxHp', 'damageReductionPct'];

interface UnitStatsProps {
  breakdown: UnitStatExplanation | undefined;
  title?: string;
  /**
   * Read on the first render only; changing it later does not move the selected group.
   */
  defaultGroup?: Group;
  compact?: boolean;
}

export function UnitStatBreakdownView({
  breakdown: unit,
  title,
  defaultGroup = 'all',
  compact,
}: UnitStatsProps) {
  const [group, setGroup] = useState(defaultGroup);
  const [showsZero, setShowsZero] = useState(false);
  const [expanded, setExpanded] = useState(EXPANDED_AT_FIRST);
  // Must stay below the useState calls, because React needs the same hooks in the same order on
  // every render.
  if (!unit)
    return (
      <p className={styles.nothing}>{say('暂无该单位的属性计算快照', 'Nothing is known of this unit yet')}</p>
    );

  // Builds a new array, as React would take the changed old one for the same state. With "ad" and
  // "ap" open, flipping "ad" leaves "ap", and flipping "mr" adds it at the end.
  const flip = (key: string) =>
    setExpanded(expanded.includes(key) ? expanded.filter((open) => open !== key) : [...expanded, key]);
  // A row has to pass both filters. Hiding a row does not remove its key from the open ones, so it
  // comes back as it was left.
  const lines = unit.lines.filter(
    (line) => (group === 'all' || line.group === group) && (showsZero || isStatLineNonZero(line)),
  );
  return (
    <div className={styles.stack} data-compact={compact}>
      <UnitHeader unit={unit} title={title} />
      <div className={styles.controls}>
        <Segmented label={say('属性分组', 'Stats')} options={GROUPS} value={group} onChange={setGroup} />
        <Checkbox checked={showsZero} onChange={setShowsZero}>
          {say('显示零值项', 'Show zeros')}
        </Checkbox>
      </div>
      {lines.map((line) => (
        <StatRow
          key={line.key}
          line={line}
          isExpanded={expanded.includes(line.key)}
          onFlip={() => flip(line.key)}
        />
      ))}
    </div>
  );
}

function UnitHeader({ unit, title }: { unit: UnitStatExplanation; title: string | undefined }) {
  // Units without a mana pool get no MP text, rather than 0/0.
  const mana = unit.maxMp > 0 ? ` · MP ${Math.round(unit.mp)}/${Math.round(unit.maxMp)}` : '';
  const chips = chipsOf(unit);
  return (
    <Box
      title={
        <>
          <UnitName name={[title ?? [], inspectedName(unit.name)].flat().join(' ')} team={unit.team} /> Lv.
          {unit.level}
        </>
      }
      figure={`HP ${Math.round(unit.hp)}/${Math.round(unit.maxHp)}${mana}`}
    >
      <Line
        quiet
        figure={
          unit.adaptiveType === 'physical'
            ? say('适应:物理(×0.6)', 'Adaptive: AD (×0.6)')
            : say('适应:法术(×1.0)', 'Adaptive: AP (×1.0)')
        }
      >
        {`${sideAndKind(unit)} #${unit.unitId} (r${unit.statRevision})`}
      </Line>
      {chips.length > 0 && (
        <p className={styles.chips}>
          {chips.map(([tone, text], index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: two copies of an item read alike
            <Badge key={index} tone={tone}>
              {text}
            </Badge>
          ))}
        </p>
      )}
    </Box>
  );
}

/**
 * Lists the chips in a fixed order of kinds, each with its own tone, and in the given order within
 * a kind. Parts that may be absent, such as an enchantment, are replaced by an empty array that
 * flat() drops, so no stray separator remains. A shield type without a label is shown by its own
 * key.
 */
function chipsOf({
  items,
  activeUniquePassives,
  shields,
  buffs,
  ccs,
}: UnitStatExplanation): [Tone, string][] {
  // Null means that there is no time to show. The space in front belongs to the result, so that
  // nothing trails the text when it is empty.
  const left = (seconds: number | null) => (seconds === null ? '' : ` ${num(seconds, 1)}s`);
  // In a .tsx file the comma after Entry is needed to have it read as a type parameter and not as
  // a JSX tag. The annotated return type keeps each pair a tuple instead of an array of mixed
  // strings.
  const chips = <Entry,>(tone: Tone, entries: Entry[], word: (entry: Entry) => string) =>
    entries.map((entry): [Tone, string] => [tone, word(entry)]);
  return [
    ...chips('gold', items, ({ name, enchantName }) =>
      [name, enchantName ?? []].flat().map(explained).join('·'),
    ),
    ...chips(
      'violet',
      activeUniquePassives,
      ({ nameZh }) => `${say('唯一:', 'Unique: ')}${explained(nameZh)}`,
    ),
    ...chips(
      'azure',
      shields,
      ({ type, amount, remainingSec }) =>
        `${translate(SHIELD_TYPE_LABELS[type] ?? type)} ${num(amount, 0)}${remainingSec === null ? '' : ` (${num(remainingSec, 1)}s)`}`,
    ),
    ...chips(
      'jade',
      buffs,
      ({ key, stacks, remainingSec }) => `${key}${stacks > 1 ? `×${stacks}` : ''}${left(remainingSec)}`,
    ),
    ...chips(
      'cinnabar',
      ccs,
      ({ type, magnitude, remainingSec }) =>
        `CC:${type}${magnitude > 0 ? `(${pct(magnitude, 0)})` : ''}${left(remainingSec)}`,
    ),
  ];
}

/**
 * Being open is decided by the parent, which may also list a stat as open that has no
 * contributions.
 */
function StatRow({
  line,
  isExpanded,
  onFlip,
}: {
  line: StatExplanationLine;
  isExpanded: boolean;
  onFlip(): void;
}) {
  // Without contributions the row cannot be clicked and is announced as closed. Its arrow is made
  // invisible rather than left out, so that it keeps its space and the labels stay aligned.
  const hasParts = line.contributions.length > 0;
  return (
    <RowButton disabled={!hasParts} aria-expanded={hasParts && isExpanded} onClick={onFlip}>
      <Line figure={formatStatLineValue(line)}>
        <span style={{ visibility: hasParts ? 'visible' : 'hidden' }}>
          <LineGlyphIcon name={isExpanded ? 'down' : 'forward'} size={12} />
        </span>{' '}
        {explained(line.labelZh)} <small>{explained(line.formula)}</small>
      </Line>
      <CompositionBar line={line} />
      {line.note && <small>{explained(line.note)}</small>}
      {isExpanded &&
        line.contributions.map((part, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: two copies of an item contribute alike
          <Line key={index} quiet figure={formatContributionValue(part, line.format)}>
            <ContributionName part={part} /> <small>{part.detail && explained(part.detail)}</small>
          </Line>
        ))}
    </RowButton>
  );
}
