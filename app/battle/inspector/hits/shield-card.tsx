import type { HitSides } from '#app/battle/inspector/inspector-data';
import { DAMAGE_TYPE_STYLES, SHIELD_TYPE_LABELS } from '#app/battle/inspector/inspector-labels';
import { Bar, Box, Line } from '#app/battle/inspector/marks.tsx';
import { shieldDisplayName } from '#app/battle/inspector/value-texts';
import { formatNum as num } from '#core/content/catalogs/number-format';
import type { ShieldAbsorbDetail } from '#core/model/damage';
import type { DamageTrace } from '#core/model/damage-trace';
import type { ExplainedShield } from '#core/model/unit-stats';
import { Badge } from '#ui/surfaces/badge.tsx';

export function ShieldCalcCard({ trace, defender }: Pick<HitSides, 'defender'> & { trace: DamageTrace }) {
  const { shieldAbsorbed, finalHpDamage, shieldDetails } = trace;
  const pending = Math.max(0, trace.postMitigationDamage);
  const part = (words: string, amount: number, color: string) => {
    const share = pending > 1e-6 ? amount / pending : 0;
    return { share, color, title: `${words} ${num(amount, 1)} (${(100 * share).toFixed(1)}%)` };
  };
  const untouched =
    defender?.shields.filter(
      ({ id, amount }) => amount > 0 && !shieldDetails.some(({ shieldId }) => shieldId === id),
    ) ?? [];
  return (
    <Box
      title="🛡️ 护盾吸收与生命扣血详细结算"
      figure={`命中前总盾 ${num(trace.targetShieldBefore, 1)} · 本击吸收 ${num(shieldAbsorbed, 1)} · 实扣血 -${num(finalHpDamage, 1)}`}
    >
      <p>
        {`结算公式：折后待承伤 ${num(pending, 2)} − 护盾吸收 ${num(shieldAbsorbed, 2)} = 实际扣血 ${num(finalHpDamage, 2)}`}
        {`（生命 ${num(trace.targetHpBefore, 1)} → ${num(trace.targetHpAfter, 1)} / ${num(trace.targetMaxHp, 0)}）`}
      </p>
      {pending > 0 && shieldAbsorbed > 0 && (
        <Bar
          parts={[
            part('护盾吸收', shieldAbsorbed, 'var(--azure)'),
            part('穿透护盾扣血', finalHpDamage, 'var(--cinnabar)'),
          ]}
        />
      )}
      {trace.lifelineTriggered && (
        <p>{`⚡ 触发救主灵刃：${trace.lifelineTriggered}（生命将跌破 30% 时即时生成护盾并截断本击剩余伤害）`}</p>
      )}
      {shieldDetails.length > 0 && <p>本击消耗护盾明细（按专属盾优先 + 剩余时长最短优先）：</p>}
      {shieldDetails.map((shield) => (
        <ConsumedShield key={shield.shieldId} shield={shield} />
      ))}
      {untouched.length > 0 && <p>未参与吸收的现有护盾：</p>}
      {untouched.map((shield) => (
        <Line key={shield.id} quiet figure={whyUntouched(shield, trace)}>
          {`[${SHIELD_TYPE_LABELS[shield.type]}] ${shieldDisplayName(shield.key)} · 盾值 ${num(shield.amount, 1)}`}
          {shield.remainingSec !== null && ` (剩 ${shield.remainingSec.toFixed(1)}s)`}
        </Line>
      ))}
      <small>
        {trace.flags.ignoresShield
          ? '规则：本次伤害标记为「无视护盾」，直接跳过所有护盾扣除生命值。'
          : '规则：物理盾仅挡物理、法术盾仅挡法术、全能盾可挡物理/法术/真实伤害；先消耗专属盾再消耗全能盾，同类按剩余时长最短优先消耗。'}
      </small>
    </Box>
  );
}

function ConsumedShield({ shield }: { shield: ShieldAbsorbDetail }) {
  const { beforeAmount, afterAmount } = shield;
  return (
    <>
      <Line
        figure={`盾值 ${num(beforeAmount, 1)} → ${num(afterAmount, 1)} (吸收 -${num(shield.absorbed, 1)})`}
      >
        <Badge tone="azure">{SHIELD_TYPE_LABELS[shield.shieldType]}</Badge>{' '}
        {shieldDisplayName(shield.key, shield.fromLifeline)} #{shield.shieldId}{' '}
        {shield.broken && <Badge tone="cinnabar">已击破</Badge>}
      </Line>
      <Bar parts={[{ share: beforeAmount > 1e-6 ? afterAmount / beforeAmount : 0, color: 'var(--azure)' }]} />
    </>
  );
}

function whyUntouched({ type }: ExplainedShield, { flags, damageType }: DamageTrace): string {
  const { label } = DAMAGE_TYPE_STYLES[damageType];
  if (flags.ignoresShield) return '本击无视护盾，未触发吸收';
  if (type === 'physical' && damageType !== 'physical') return `物理护盾不挡${label}伤害，跳过`;
  if (type === 'magic' && damageType !== 'magical') return `法术护盾不挡${label}伤害，跳过`;
  return '排在更短时长护盾之后，未被消耗';
}
