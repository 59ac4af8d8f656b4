/*
 * Draws the controls that decide which hits are listed and in what order. The chosen values live
 * in the model: a control shows its field from the store and writes a change back through
 * model.filter. Two small helpers build the selects and text fields, so that adding a filter takes
 * one line. Only the folding of the extra filters is local state.
 */
import { useState } from 'react';
import styles from '#app/battle/inspector/inspector.module.css';
import {
  DAMAGE_TYPE_STYLES,
  DAMAGE_TYPES,
  option,
  optionsOf,
  SOURCE_TAG_LABELS,
  TEAM_LABELS,
  UNIT_KIND_LABELS,
} from '#app/battle/inspector/inspector-labels';
import { type InspectorModel, NO_FILTERS, type TraceFilters } from '#app/battle/inspector/inspector-model';
import { useInspector, useUnitChoices } from '#app/battle/inspector/inspector-selections';
import { Button } from '#ui/controls/button.tsx';
import { Select, TextField } from '#ui/controls/fields.tsx';
import { Checkbox } from '#ui/controls/switch.tsx';
import { say } from '#ui/language/i18n';

type Options = readonly { value: string | number; label: string }[];

/**
 * Put in front of the lists of kinds, sides, types, tags and units as the choice that stands for
 * no restriction.
 */
const ALL = option('all', '全部');
const KINDS = [ALL, ...optionsOf(UNIT_KIND_LABELS)];
const TEAMS = [ALL, ...optionsOf(TEAM_LABELS)];
const TYPES = [ALL, ...DAMAGE_TYPES.map((value) => option(value, DAMAGE_TYPE_STYLES[value].label))];
const TAGS = [ALL, ...optionsOf(SOURCE_TAG_LABELS)];
/**
 * The values are seconds, with 0 for the whole match.
 */
const RECENT = [option(0, '全场'), ...[5, 10, 30, 60, 180].map((value) => option(value, `最近 ${value}s`))];
const PERSPECTIVES = optionsOf<TraceFilters['perspective']>({
  all: '全战场',
  me_any: '与我有关',
  me_dealt: '我造成的',
  me_taken: '我承受的',
  hero_vs_hero: '英雄对英雄',
  hero_any: '涉及英雄',
});
const SORT_KEYS = optionsOf<TraceFilters['sortBy']>({
  time: '时间',
  finalHpDamage: '实际扣血',
  postMitigationDamage: '折后伤害',
  rawAmount: '原始伤害',
  shieldAbsorbed: '护盾吸收',
  mitigationPct: '抗性减伤',
});
const DIRECTIONS = optionsOf<TraceFilters['sortDir']>({ desc: '降序', asc: '升序' });
/**
 * The keys double as names of boolean fields in the filters: the checkboxes below read
 * filters[value] and write back under the same name.
 */
const FLAGS = optionsOf({
  onlyCrit: '仅暴击',
  onlyShielded: '仅护盾',
  onlyKilled: '仅击杀',
  onlyBlockedOrMissed: '仅免疫/落空',
});

export function FilterBar({ model }: { model: InspectorModel }) {
  const filters = useInspector(model, (state) => state.filters);
  const units = [ALL, ...useUnitChoices(model)];
  // Folding only hides the controls. Filters set in the hidden part stay in force.
  const [showsAll, setShowsAll] = useState(false);
  // Builds a select bound to one filter field. A field that is null or undefined is shown as 0,
  // which for the time window is the entry for the whole match. The cast is needed because the
  // filters also hold booleans, and it means the compiler won't object to a boolean field passed
  // as key.
  const choice = (key: keyof TraceFilters, label: string, options: Options) => (
    <Select
      label={label}
      options={options}
      value={(filters[key] ?? 0) as string | number}
      onChange={(value) => model.filter({ [key]: value })}
    />
  );
  // Limited to the three fields that hold text. The input is stored as typed, and nothing here
  // checks that something like "1:30.5" is a time.
  const text = (key: 'searchText' | 'timeFromText' | 'timeToText', label: string, placeholder: string) => (
    <TextField
      label={label}
      placeholder={placeholder}
      value={filters[key]}
      onChange={(value) => model.filter({ [key]: value })}
    />
  );
  // Reset is disabled by identity, not by comparing contents: it needs the state to hold the
  // NO_FILTERS object itself. For that reason resetting stores this very object, and a copy of it
  // would leave the button enabled.
  return (
    <div className={styles.fields}>
      {choice('perspective', say('视角', 'Show'), PERSPECTIVES)}
      {choice('sourceId', say('释放者', 'Attacker'), units)}
      {choice('targetId', say('受击者', 'Target'), units)}
      {text('searchText', say('搜索', 'Search'), say('名称、技能、算式', 'Name, skill, formula'))}
      <Button
        size="small"
        glyph={showsAll ? 'up' : 'down'}
        aria-expanded={showsAll}
        onClick={() => setShowsAll(!showsAll)}
      >
        {say('更多筛选', 'More filters')}
      </Button>
      <Button
        size="small"
        disabled={filters === NO_FILTERS}
        onClick={() => model.set({ filters: NO_FILTERS })}
      >
        {say('重置筛选', 'Reset')}
      </Button>
      {showsAll && (
        <>
          {choice('sourceKind', say('释放者类型', 'Attacker type'), KINDS)}
          {choice('sourceTeam', say('释放者阵营', 'Attacker side'), TEAMS)}
          {choice('targetKind', say('受击者类型', 'Target type'), KINDS)}
          {choice('targetTeam', say('受击者阵营', 'Target side'), TEAMS)}
          {choice('damageType', say('伤害类型', 'Damage type'), TYPES)}
          {choice('sourceKindTag', say('来源', 'Source'), TAGS)}
          {choice('recentWindowSec', say('时间窗', 'Time'), RECENT)}
          {text('timeFromText', say('从', 'From'), '0:00')}
          {text('timeToText', say('到', 'To'), '1:30.5')}
          {choice('sortBy', say('排序', 'Sort by'), SORT_KEYS)}
          {choice('sortDir', say('方向', 'Order'), DIRECTIONS)}
          {FLAGS.map(({ value, label }) => (
            <Checkbox
              key={value}
              checked={filters[value]}
              onChange={(isOn) => model.filter({ [value]: isOn })}
            >
              {label}
            </Checkbox>
          ))}
        </>
      )}
    </div>
  );
}
