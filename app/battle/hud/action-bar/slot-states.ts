/*
 * Derives from the hero state what the slots and tooltips show, without React and without changing
 * anything. skillOf merges the live values with the hero's definition, and skillSlotState builds
 * on it to decide look, availability and glow; the skill tooltip starts from the same function, so
 * both agree on rank and cost. The remaining functions turn seconds into short texts, where an
 * empty or missing text means that no time should be shown.
 */
import { SKILL_SLOT_KEYS } from '#catalog/skill-labels';
import { canLevelUpSlot, pickAutoLevelUpSlot } from '#client/targeting/level-up-choice';
import { sharedHeroRegistry } from '#core/heroes/hero-roster';
import { skillOfForm } from '#core/model/hero-definition';
import { minutesAndSeconds } from '#shared/text/clock';
import type { HudBuffEntry } from '#shared/view/hud-buffs';
import type { SelfHeroHudDetail } from '#shared/view/self-hero-hud-detail';

/** Shorter cooldowns are shown as ready. */
export const READY_SEC = 0.05;
/**
 * At one decimal, less than this would read as 0.0 or 0.1, so the time is dropped and not printed.
 */
const NOTICEABLE_SEC = 0.1;

/** Returns a skill of the hero's current form at its current rank. */
export function skillOf(self: SelfHeroHudDetail, slot: number) {
  const letter = SKILL_SLOT_KEYS[slot]!;
  const hero = sharedHeroRegistry.get(self.heroId);
  const record = skillOfForm(hero, self.formId, slot);
  const rank = self.skillLevels[slot] ?? 0;
  // Rank 3 reads index 2 of the tables. An unlearned skill has rank 0 and reads index 0, which
  // shows the values of its first rank.
  const step = Math.max(0, rank - 1);
  // Values in the hero state win over the definition, and a cost of 0 there counts as a value,
  // since ?? skips just null and undefined.
  return {
    letter,
    record,
    rank,
    maxRank: record?.maxRank ?? (letter === 'R' ? 3 : 5),
    cost: self.skillCosts[slot] ?? record?.cost[step] ?? 0,
    fullCooldownSec: self.skillMaxCooldownsSec[slot] ?? record?.cooldown[step] ?? 10,
    usesEnergy: hero?.resourceType === 'energy',
  };
}

export function skillSlotState(self: SelfHeroHudDetail, slot: number) {
  const { letter, rank, maxRank, cost, fullCooldownSec, usesEnergy } = skillOf(self, slot);
  const recast = secondCastText(self.recastRemainSec?.[slot]);
  const isCooling = (self.cooldownsSec[slot] ?? 0) > READY_SEC;
  const isShort = self.mp < cost;
  // An open second cast makes the skill available despite a cooldown or too little resource, but
  // an unlearned skill never is.
  const isAvailable = rank > 0 && (Boolean(recast) || !(isCooling || isShort));
  const isRecommended = pickAutoLevelUpSlot(self) === slot;
  // The look checks the resource before its kind, so a skill that is too expensive is "short" for
  // energy heroes too. The cost becomes 0 during a cooldown, which makes the slot hide it.
  return {
    letter,
    rank,
    maxRank,
    fullCooldownSec,
    isAvailable,
    isRecommended,
    heroId: self.heroId,
    look: rank === 0 ? 'unlearned' : isShort ? 'short' : usesEnergy ? 'energy' : 'mana',
    cost: isCooling ? 0 : Math.round(cost),
    recast,
    glows: isRecommended || (letter === 'R' && isAvailable),
    mayRankUp: canLevelUpSlot(self, slot),
  };
}

/** How long a skill or spell can still be cast a second time, if it can. */
export function secondCastText(leftSec = 0): string | undefined {
  return leftSec > READY_SEC ? `${leftSec.toFixed(1)}s` : undefined;
}

/** Returns the hero's passive while it has an effect. */
export function passiveOf({ heroId, buffs }: SelfHeroHudDetail) {
  // The passive is recognised by its key, the hero's id followed by "_p_". Debuffs are skipped,
  // and the first match counts.
  const buff = buffs?.find(({ key, isDebuff }) => !isDebuff && key.startsWith(`${heroId}_p_`));
  // The fallback color also covers an empty one, since PassiveSlot takes a color as the sign that
  // the passive is active.
  return (
    buff && {
      color: buff.color || '#2dd4bf',
      left: buff.remainingSec > NOTICEABLE_SEC ? buff.remainingSec.toFixed(1) : '',
    }
  );
}

export function buffTimeText({
  remainingSec: left,
  maxDurationSec = 0,
}: Pick<HudBuffEntry, 'remainingSec' | 'maxDurationSec'>): string {
  if (left <= NOTICEABLE_SEC) return '';
  if (left >= 60) return minutesAndSeconds(left);
  // Whole seconds are rounded up and decimals are kept for short effects: 12.2 gives "13s"; 9.4
  // gives "9.4s" for an effect of 20 s, but "10s" for one of 30 s, which would otherwise switch
  // format near its end.
  return `${left >= 10 || maxDurationSec > 25 ? Math.ceil(left) : left.toFixed(1)}s`;
}
