/*
 * Renders two views of the inspector for a pair of units: one puts their stat breakdowns side by
 * side, the other calculates what an attack between them would do. The pair is kept in the
 * inspector model as two unit ids. The pickers write these ids through model.set, and
 * useInspectedUnits turns them into breakdowns, so both tabs follow the same selection. The
 * what-if inputs are local to the preview tab and reach the calculation only through its memo.
 */
import { useMemo, useState } from 'react';
import { ArmorCalcCard } from '#app/battle/inspector/hits/resistance-card.tsx';
import styles from '#app/battle/inspector/inspector.module.css';
import { option, optionsOf } from '#app/battle/inspector/inspector-labels';
import type { InspectorModel } from '#app/battle/inspector/inspector-model';
import { useInspector, useUnitChoices } from '#app/battle/inspector/inspector-selections';
import { Box, Line, TypeBadge } from '#app/battle/inspector/marks.tsx';
import { UnitStatBreakdownView } from '#app/battle/inspector/units/unit-stats-view.tsx';
import { explained } from '#app/battle/inspector/value-texts';
import { formatNum as num } from '#core/catalogs/number-format';
import { type MatchupDamagePreview, previewMatchupDamage } from '#core/combat/inspector/matchup-preview';
import { Select, TextField } from '#ui/controls/fields.tsx';
import { Checkbox } from '#ui/controls/switch.tsx';
import { say } from '#ui/language/i18n';

/** Compares the stats of the two selected units. */
export function UnitsTab({ model }: { model: InspectorModel }) {
  const { attacker, defender } = useInspectedUnits(model);
  return (
    <>
      <div className={styles.fields}>
        <UnitPickers model={model} />
      </div>
      <div className={styles.halves}>
        <UnitStatBreakdownView breakdown={attacker} title={say('释放者', 'Attacker')} />
        <UnitStatBreakdownView breakdown={defender} title={say('受击者', 'Target')} />
      </div>
    </>
  );
}

/**
 * The values double as keys of the typed state in PreviewTab, where each field reads and writes
 * typed[value]. A further entry also needs a starting text there and a place in the extras given
 * to the calculation.
 */
const EXTRAS = optionsOf({ resist: '额外抗性', pctPen: '额外百分比穿透', flatPen: '额外固定穿透' });
/** The damage used as an example in the two resistance cards. */
const SAMPLE_HIT = 100;

/** Shows how much damage one selected unit would deal to the other. */
export function PreviewTab({ model }: { model: InspectorModel }) {
  const { attacker, defender } = useInspectedUnits(model);
  const [isWhatIf, setWhatIf] = useState(false);
  // Kept as text, so that an emptied field or an unfinished number is not rewritten during typing.
  // Each edit replaces the whole object, which is how the memo below notices it.
  const [typed, setTyped] = useState({ resist: '0', pctPen: '0', flatPen: '0' });
  const preview = useMemo(() => {
    // Unticking the box makes the extras 0 but keeps the typed texts, so ticking it again brings
    // them back. Text that is not a number gives NaN, which also falls back to 0. Negative numbers
    // pass through.
    const extra = (text: string) => (isWhatIf && Number(text)) || 0;
    // Percentage penetration is typed in percent but passed on as a fraction: "35" becomes 0.35.
    // The other two keep their typed size.
    const extras = {
      extraResist: extra(typed.resist),
      extraPctPen: extra(typed.pctPen) / 100,
      extraFlatPen: extra(typed.flatPen),
    };
    // Without both breakdowns there is no preview, and the hint is rendered instead. The cards can
    // therefore rely on both units.
    return attacker && defender && previewMatchupDamage(attacker, defender, extras);
  }, [attacker, defender, isWhatIf, typed]);
  // Both cards start from the same sample hit, so a multiplier of 0.8 shows 100 before resistance
  // and 80 after it. They appear whatever damage type the attack itself has.
  return (
    <>
      <div className={styles.fields}>
        <UnitPickers model={model} />
        <Checkbox checked={isWhatIf} onChange={setWhatIf}>
          {say('假设推演', 'What if')}
        </Checkbox>
        {EXTRAS.map(({ value, label }) => (
          <TextField
            key={value}
            type="number"
            label={label}
            disabled={!isWhatIf}
            value={typed[value]}
            onChange={(text) => setTyped({ ...typed, [value]: text })}
          />
        ))}
      </div>
      {preview ? (
        <div className={styles.scroller}>
          <AttackPreview preview={preview} />
          {[preview.physMatchup, preview.magicMatchup].map((resistance) => (
            <ArmorCalcCard
              key={resistance.resistType}
              {...{ resistance, attacker, defender }}
              postCritDamage={SAMPLE_HIT}
              postResistDamage={SAMPLE_HIT * resistance.multiplier}
            />
          ))}
        </div>
      ) : (
        <p className={styles.nothing}>
          {say('选择释放者与受击者后显示伤害预览。', 'Choose an attacker and a target.')}
        </p>
      )}
    </>
  );
}

function AttackPreview({ preview }: { preview: MatchupDamagePreview }) {
  // The words also serve as React keys below, so no two labels may be equal in any language.
  const figures: [string, number][] = [
    [say('普攻原始', 'Raw'), preview.aaRawBase],
    [say('普攻折后', 'Dealt'), preview.aaNormalPostMit],
    [say('暴击折后', 'Dealt on a crit'), preview.aaCritPostMit],
    [say('期望每击', 'Average hit'), preview.aaExpectedPostMit],
    [say('期望 DPS', 'Average DPS'), preview.aaExpectedDps],
    [say('护盾吸收', 'Shielded'), preview.aaShieldAbsorbEst],
    [say('实际扣血', 'HP lost'), preview.aaFinalHpEst],
    [say('吸血回复', 'Healed'), preview.aaVampHealEst],
    [say('每 100 物理', 'Of 100 physical'), preview.phys100PostMit],
    [say('每 100 法术', 'Of 100 magic'), preview.magic100PostMit],
    [say('每 100 真实', 'Of 100 true'), preview.true100PostMit],
  ];
  return (
    <Box
      title={
        <>
          <TypeBadge type={preview.aaDamageType} /> {say('普通攻击', 'Attack')}
        </>
      }
    >
      <div className={styles.cells}>
        {figures.map(([words, value]) => (
          <Line key={words} figure={num(value, 1)}>
            {words}
          </Line>
        ))}
      </div>
      <small>{preview.activeModifierNotes.map(explained).join(say('；', '; '))}</small>
    </Box>
  );
}

/**
 * An id without an entry in the live breakdowns gives undefined, so callers have to cope with a
 * missing unit on either side.
 */
function useInspectedUnits(model: InspectorModel) {
  return useInspector(model, ({ data, attackerId, targetId }) => ({
    attacker: data.liveBreakdowns[attackerId],
    defender: data.liveBreakdowns[targetId],
  }));
}

function UnitPickers({ model }: { model: InspectorModel }) {
  const { attackerId, targetId } = useInspector(model, ({ attackerId, targetId }) => ({
    attackerId,
    targetId,
  }));
  // The id 0 stands for no selection. Both pickers share this list and neither leaves out the
  // other's choice, so one unit can be attacker and target at once.
  const options = [option(0, '未选择'), ...useUnitChoices(model)];
  return (
    <>
      <Select
        label={say('释放者', 'Attacker')}
        options={options}
        value={attackerId}
        onChange={(attackerId) => model.set({ attackerId })}
      />
      <Select
        label={say('受击者', 'Target')}
        options={options}
        value={targetId}
        onChange={(targetId) => model.set({ targetId })}
      />
    </>
  );
}
