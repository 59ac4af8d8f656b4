/*
 * Draws the cards of the skill window: one for the passive and one for each active skill. A card
 * combines a prepared row of skill data with the shared codex, which supplies the hero's state,
 * the keys and the way to level up. Descriptions lose the skill's name at their start, since the
 * heading shows it, and then go through tellGuide so that they mention the player's own controls.
 * RankedValueList prints the numbers that depend on rank.
 */
import type { Codex } from '#app/battle/panels/skill-details/codex';
import { tellGuide } from '#app/battle/panels/skill-details/key-words';
import type { SkillDetailRow } from '#app/battle/panels/skill-details/skill-rows';
import { describeHeroAbility } from '#catalog/ability-texts';
import { getUiHero } from '#catalog/heroes/hero-catalog';
import { HERO_COMMENTARY_KITS } from '#catalog/heroes/hero-commentary';
import { SKILL_SLOT_NAMES, skillOrderKeyLabel, stripSkillNamePrefix } from '#catalog/skill-labels';
import { canLevelUpSlot, pickAutoLevelUpSlot } from '#client/targeting/level-up-choice';
import { getModeRules } from '#core/map/mode-rules';
import { skillKeyLabels } from '#shared/input/keybinds';
import { Button } from '#ui/controls/button.tsx';
import { SkillIcon } from '#ui/icons/layered-icons.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Badge, KeyCap } from '#ui/marks/badge.tsx';
import styles from './skill-details.module.css';

/**
 * Takes the codex itself as its props, so the caller spreads it. The name comes from the
 * commentary in Chinese, else from the ability texts, else it is a general word for a passive. The
 * commentary's note is shown in Chinese only.
 */
export function PassiveCard(codex: Codex) {
  const { heroId, isMobile } = codex;
  const { say, zh } = useI18n();
  const kit = HERO_COMMENTARY_KITS.get(heroId);
  const name =
    (zh ? kit?.passiveName : undefined) ??
    describeHeroAbility(heroId, 'passive', zh ? 'zh' : 'en')?.name ??
    say('天生道体', 'Passive');
  const { passiveDescZh, passiveDescEn } = getUiHero(heroId);
  return (
    <article className={styles.card}>
      <div className={styles.icon}>
        <SkillIcon heroId={heroId} slot="P" size={48} />
        <KeyCap>{isMobile && zh ? '被' : 'P'}</KeyCap>
      </div>
      <div className={styles.words}>
        <h3 className={styles.line}>
          {name}
          <Badge tone="jade">{say('天生被动', 'Passive')}</Badge>
          {zh && kit && <small className={styles.roomy}>{kit.passiveNoteZh}</small>}
        </h3>
        <p>{tellGuide(stripSkillNamePrefix(say(passiveDescZh, passiveDescEn), name), codex, zh)}</p>
      </div>
    </article>
  );
}

export function SkillCard({ row, codex }: { row: SkillDetailRow; codex: Codex }) {
  const { heroId, self, keybinds, isMobile, onLevelUpSkill } = codex;
  const { slot, slotIdx, name, rank, maxRank, roleTag, liveMaxCd } = row;
  const { say, zh } = useI18n();
  const key = skillKeyLabels(keybinds)[slotIdx];
  // False without a callback, as well as when the slot cannot be raised now. The button below is
  // drawn only if this holds, so it can call onLevelUpSkill without a further check.
  const mayRaise = onLevelUpSkill !== undefined && canLevelUpSlot(self, slotIdx);
  // The picker returns a single slot, so at most one card is marked as recommended.
  const isRecommended = mayRaise && self !== null && pickAutoLevelUpSlot(self) === slotIdx;
  // A learned R stays highlighted even when it is not recommended. The pips pad the rank to its
  // maximum: rank 2 of 5 gives ◆◆◇◇◇. Without a hero, the level counts as 1, so the hint about
  // level 6 appears. The current cooldown is shown only if it differs from the base by at least
  // 0.2 s: 9.9 against 10 is left out, 9 against 10 is shown. In modes without skill costs, a lone
  // 0 replaces the costs, which RankedValueList prints as none.
  return (
    <article className={styles.card} data-active={isRecommended || (slot === 'R' && rank > 0)}>
      <div className={styles.icon} data-unlearned={rank === 0}>
        <SkillIcon heroId={heroId} slot={slot} size={48} />
        <KeyCap>{isMobile ? skillOrderKeyLabel(slot, true, zh) : key}</KeyCap>
        <span className={styles.pips} aria-hidden>
          {'◆'.repeat(rank).padEnd(maxRank, '◇')}
        </span>
      </div>
      <div className={styles.words}>
        <h3 className={styles.line}>
          {name}
          <Badge>{`${isMobile ? SKILL_SLOT_NAMES[zh ? 'zh' : 'en'][slotIdx] : key} · Lv.${rank}/${maxRank}`}</Badge>
          {slot === 'R' && rank === 0 && (self?.level ?? 1) < 6 && (
            <small>{say('Lv.6 解锁', 'Lv.6 Unlock')}</small>
          )}
          {roleTag && (
            <Badge tone={roleTag.tone} className={styles.roomy}>
              {roleTag.label}
            </Badge>
          )}
          <Badge tone="gold" className={styles.roomy}>
            {row.targetLabel}
          </Badge>
        </h3>
        <p className={styles.numbers}>
          <RankedValueList label={say('冷却', 'CD')} values={row.cooldowns} rank={rank} unit="s" />
          {Math.abs(liveMaxCd - row.baseCd) >= 0.2 && (
            <Badge tone="jade" className={styles.roomy}>{`${say('实效 ', 'Now ')}${liveMaxCd}s`}</Badge>
          )}
          <RankedValueList
            label={row.resourceLabel}
            values={getModeRules(codex.modeId).zeroSkillCost ? [0] : row.costs}
            rank={rank}
            unit=""
          />
          <span>{`${say('距离', 'Range')} ${row.rangeText}`}</span>
          <span className={styles.roomy}>{`${say('前摇', 'Cast')} ${row.castTimeText}`}</span>
        </p>
        <p>{tellGuide(stripSkillNamePrefix(row.description, name), codex, zh)}</p>
        {row.mechanicFlags.length > 0 && (
          <p className={styles.line}>
            {row.mechanicFlags.map((flag) => (
              <Badge key={flag}>{flag}</Badge>
            ))}
          </p>
        )}
      </div>
      {mayRaise && (
        <Button
          size="small"
          variant={isRecommended ? 'gold' : 'jade'}
          onClick={() => onLevelUpSkill(slotIdx)}
        >
          {isRecommended ? say('推荐升级', 'Rec +1') : say('升级', '+1')}
        </Button>
      )}
    </article>
  );
}

/**
 * Prints the values of all ranks, separated by slashes, with the current one in bold.
 */
function RankedValueList({
  label,
  values,
  rank,
  unit,
}: {
  label: string;
  values: readonly number[];
  rank: number;
  unit: string;
}) {
  const { say } = useI18n();
  // A value that is the same at each rank is printed once, and a constant zero becomes 无 in
  // Chinese.
  if (new Set(values).size === 1)
    return <span>{`${label} ${values[0] === 0 ? say('无', '0') : values[0] + unit}`}</span>;
  // For 10, 9, 8 at rank 2, this gives 10 before and 8 after, printed as 10/9/8s with the 9 in
  // bold. At rank 0 nothing is bold, all values fall into the second part and the slash before
  // them is left out. Math.max matters there: slice(0, -1) would put all but the last value in
  // front and print them twice.
  const [before, after] = [values.slice(0, Math.max(0, rank - 1)), values.slice(rank)];
  return (
    <span>
      {`${label} ${before.map((value) => `${value}/`).join('')}`}
      <b>{values[rank - 1]}</b>
      {(rank > 0 && after.length > 0 ? '/' : '') + after.join('/') + unit}
    </span>
  );
}
