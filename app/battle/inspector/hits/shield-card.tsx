/*
 * Accounts for the last stretch of a hit, where the damage left after all reductions is split
 * between shields and health. The amounts come from the trace; the defender's stats add the
 * shields that took no part. Each shield used gets a line and a bar of what remains, and each one
 * left alone gets a reason worked out from its type and the damage type. An unknown defender
 * merely empties that second list.
 */
import type { HitSides } from '#app/battle/inspector/inspector-data';
import { DAMAGE_TYPE_STYLES, SHIELD_TYPE_LABELS } from '#app/battle/inspector/inspector-labels';
import { Bar, Box, Line } from '#app/battle/inspector/marks.tsx';
import { explained, shieldDisplayName } from '#app/battle/inspector/value-texts';
import { formatNum as num } from '#core/catalogs/number-format';
import type { ShieldAbsorbDetail } from '#core/model/damage';
import type { DamageTrace } from '#core/model/damage-trace';
import type { ExplainedShield } from '#core/model/unit-stats';
import { translate } from '#shared/text/translate';
import { say } from '#ui/language/i18n';
import { Badge } from '#ui/marks/badge.tsx';

export function ShieldCalcCard({ trace, defender }: Pick<HitSides, 'defender'> & { trace: DamageTrace }) {
  const { shieldAbsorbed, finalHpDamage, shieldDetails } = trace;
  // The damage that shields and health have to share. It is the divisor for the bar, so it is kept
  // from going negative.
  const pending = Math.max(0, trace.postMitigationDamage);
  // Builds one bar segment with its tooltip. Of 300 pending damage, 120 absorbed gives a share of
  // 0.4 and the text "40.0%".
  const part = (words: string, amount: number, color: string) => {
    const share = pending > 1e-6 ? amount / pending : 0;
    return { share, color, title: `${words} ${num(amount, 1)} (${(100 * share).toFixed(1)}%)` };
  };
  // Shields that still hold something and don't appear among the used ones, matched by id because
  // one unit can have several of the same type. Empty shields are dropped, as they had nothing to
  // offer.
  const untouched =
    defender?.shields.filter(
      ({ id, amount }) => amount > 0 && !shieldDetails.some(({ shieldId }) => shieldId === id),
    ) ?? [];
  // The bar needs both pending damage and an absorbed part; without a shield it would have nothing
  // to compare. A shield type with no label shows its raw name, and a shield whose remaining time
  // is null shows no time.
  return (
    <Box
      title={say('🛡️ 护盾吸收与生命扣血详细结算', '⑤ Shields and health')}
      figure={say(
        `命中前总盾 ${num(trace.targetShieldBefore, 1)} · 本击吸收 ${num(shieldAbsorbed, 1)} · 实扣血 -${num(finalHpDamage, 1)}`,
        `Shield ${num(trace.targetShieldBefore, 1)} · absorbed ${num(shieldAbsorbed, 1)} · HP -${num(finalHpDamage, 1)}`,
      )}
    >
      <p>
        {say(
          `结算公式：折后待承伤 ${num(pending, 2)} − 护盾吸收 ${num(shieldAbsorbed, 2)} = 实际扣血 ${num(finalHpDamage, 2)}`,
          `${num(pending, 2)} damage − ${num(shieldAbsorbed, 2)} shielded = ${num(finalHpDamage, 2)} HP lost`,
        )}
        {say(
          `（生命 ${num(trace.targetHpBefore, 1)} → ${num(trace.targetHpAfter, 1)} / ${num(trace.targetMaxHp, 0)}）`,
          ` (HP ${num(trace.targetHpBefore, 1)} → ${num(trace.targetHpAfter, 1)} / ${num(trace.targetMaxHp, 0)})`,
        )}
      </p>
      {pending > 0 && shieldAbsorbed > 0 && (
        <Bar
          parts={[
            part(say('护盾吸收', 'Shielded'), shieldAbsorbed, 'var(--azure)'),
            part(say('穿透护盾扣血', 'HP lost'), finalHpDamage, 'var(--cinnabar)'),
          ]}
        />
      )}
      {trace.lifelineTriggered && (
        <p>
          {say(
            `⚡ 触发救主灵刃：${trace.lifelineTriggered}（生命将跌破 30% 时即时生成护盾并截断本击剩余伤害）`,
            `⚡ ${explained(trace.lifelineTriggered)}: a shield the moment health would fall below 30%`,
          )}
        </p>
      )}
      {shieldDetails.length > 0 && (
        <p>
          {say('本击消耗护盾明细（按专属盾优先 + 剩余时长最短优先）：', 'Shields used, the shortest first:')}
        </p>
      )}
      {shieldDetails.map((shield) => (
        <ConsumedShield key={shield.shieldId} shield={shield} />
      ))}
      {untouched.length > 0 && <p>{say('未参与吸收的现有护盾：', 'Shields left alone:')}</p>}
      {untouched.map((shield) => (
        <Line key={shield.id} quiet figure={whyUntouched(shield, trace)}>
          {`[${translate(SHIELD_TYPE_LABELS[shield.type] ?? shield.type)}] ${shieldDisplayName(shield.key)} · ${say('盾值 ', '')}${num(shield.amount, 1)}`}
          {shield.remainingSec !== null &&
            ` (${say('剩 ', '')}${shield.remainingSec.toFixed(1)}s${say('', ' left')})`}
        </Line>
      ))}
      <small>
        {trace.flags.ignoresShield
          ? say(
              '规则：本次伤害标记为「无视护盾」，直接跳过所有护盾扣除生命值。',
              'This damage ignores shields.',
            )
          : say(
              '规则：物理盾仅挡物理、法术盾仅挡法术、全能盾可挡物理/法术/真实伤害；先消耗专属盾再消耗全能盾，同类按剩余时长最短优先消耗。',
              'Physical and magic shields stop only their own kind and go first; then those against everything.',
            )}
      </small>
    </Box>
  );
}

/**
 * The bar measures against the amount just before this hit, not against the shield's original
 * size: going from 80 to 20 fills a quarter. A shield that was practically empty before gets an
 * empty bar instead of a division by zero.
 */
function ConsumedShield({ shield }: { shield: ShieldAbsorbDetail }) {
  const { beforeAmount, afterAmount } = shield;
  return (
    <>
      <Line
        figure={`${say('盾值', 'Shield')} ${num(beforeAmount, 1)} → ${num(afterAmount, 1)} (${say('吸收 ', '')}-${num(shield.absorbed, 1)})`}
      >
        <Badge tone="azure">{translate(SHIELD_TYPE_LABELS[shield.shieldType] ?? shield.shieldType)}</Badge>{' '}
        {shieldDisplayName(shield.key)} #{shield.shieldId}{' '}
        {shield.broken && <Badge tone="cinnabar">{say('已击破', 'Broken')}</Badge>}
      </Line>
      <Bar parts={[{ share: beforeAmount > 1e-6 ? afterAmount / beforeAmount : 0, color: 'var(--azure)' }]} />
    </>
  );
}

/**
 * The trace records no reason, so it is found by elimination, and the order of the checks counts.
 * Ignoring shields comes first because it applies whatever the type. A shield that could have
 * stopped this damage reaches the last line.
 */
function whyUntouched({ type }: ExplainedShield, { flags, damageType }: DamageTrace): string {
  // A Chinese label, so it goes into the Chinese wording alone.
  const { label } = DAMAGE_TYPE_STYLES[damageType];
  if (flags.ignoresShield) return say('本击无视护盾，未触发吸收', 'Ignored by this hit');
  if (type === 'physical' && damageType !== 'physical')
    return say(`物理护盾不挡${label}伤害，跳过`, 'Stops physical damage only');
  // Shields say "magic" where damage says "magical", so the two types can't be compared with each
  // other directly. True damage ends up here too.
  if (type === 'magic' && damageType !== 'magical')
    return say(`法术护盾不挡${label}伤害，跳过`, 'Stops magic damage only');
  return say('排在更短时长护盾之后，未被消耗', 'A shorter one went first');
}
