/*
 * Shows one skill or summoner spell with its cooldown, cost, ranks and tip, and passes clicks and
 * hovering on to the input. Everything is worked out afresh from the hero detail by slot number. A
 * rank count of 0 marks a spell, which has no ranks to learn and its own list of recast times.
 */
import type { CSSProperties } from 'react';
import { FIRST_SPELL } from '#app/battle/input/cast-slots';
import type { BattleSession } from '#app/battle/session/battle-session';
import { Sign, type SignName } from '#app/plain-hud/signs.tsx';
import { tinted } from '#app/plain-hud/tiles.tsx';
import type { AbilityText } from '#catalog/ability-texts';
import { canRankUpSkill } from '#core/combat/skill-ranks';
import type { SelfHeroHudDetail } from '#shared/view/self-hero-hud-detail';
import { say } from '#ui/language/i18n';

/** A skill or summoner spell as its button shows it. */
export interface Ability {
  text: AbilityText | undefined;
  sign: SignName;
  color: string;
  keyLabel: string;
  /** 0 for spells. */
  ranks: number;
}

/**
 * Names the rank marks; a skill shows the first few of them, six at most.
 */
const RANKS = [1, 2, 3, 4, 5, 6];

interface SkillButtonProps {
  session: BattleSession;
  self: SelfHeroHudDetail;
  slot: number;
  ability: Ability;
}

export function SkillButton({ session: { input }, self, slot, ability }: SkillButtonProps) {
  const { text, sign, color, keyLabel, ranks } = ability;
  const isSpell = ranks === 0;
  const rank = self.skillLevels[slot] ?? 0;
  const cost = self.skillCosts[slot] ?? 0;
  // The spells' list starts at 0 while their slots start at FIRST_SPELL, hence the subtraction;
  // skills use the slot as it is.
  const recastSec = isSpell ? self.spellRecastRemainSec?.[slot - FIRST_SPELL] : self.recastRemainSec?.[slot];
  // While a recast is open the cooldown counts as 0, so the button stays lit and shows no number.
  const cooldown = recastSec ? 0 : (self.cooldownsSec[slot] ?? 0);
  // The fallbacks keep the divisor above 0. With 2 of 8 seconds left the dial covers 90 degrees;
  // if the full length is unknown it starts from a full circle.
  const whole = self.skillMaxCooldownsSec[slot] || cooldown || 1;
  // An open recast is not held against the mana at all.
  const isDry = !recastSec && cost > self.mp;
  // Below 0.05 seconds the number would read 0.0, so such a rest counts as ready. Being off
  // changes only the look: the button is not disabled, and a click still goes to the input.
  const isOff = (!isSpell && rank === 0) || cooldown > 0.05 || isDry || self.respawnSec > 0;
  return (
    <div className="skill-slot">
      {!isSpell && self.skillPoints > 0 && canRankUpSkill(self.level, slot, rank) && (
        <button
          type="button"
          className="level-up"
          aria-label={say('升级技能', 'Learn')}
          onClick={() => input.triggerLevelUpFromHud(slot)}
        >
          +
        </button>
      )}
      <button
        type="button"
        className={`skill ${isSpell ? 'spell' : ''} ${isOff ? 'off' : ''} ${isDry ? 'dry' : ''}`}
        style={tinted(color)}
        aria-label={text?.name}
        onClick={() => input.triggerSkillFromHud(slot)}
        onPointerEnter={() => input.setHoveredSkillSlot(slot)}
        onPointerLeave={() => input.setHoveredSkillSlot(undefined)}
      >
        <Sign name={sign} tint={isOff ? undefined : color} />
        {cooldown > 0.05 && (
          <b style={{ '--cooling': `${Math.min(1, cooldown / whole) * 360}deg` } as CSSProperties}>
            {cooldown >= 1 ? Math.ceil(cooldown) : cooldown.toFixed(1)}
          </b>
        )}
        <kbd>{keyLabel}</kbd>
      </button>
      <span className="ranks">
        {RANKS.slice(0, ranks).map((step) => (
          <i key={step} className={step <= rank ? 'learnt' : ''} />
        ))}
      </span>
      <Tip text={text} note={cost > 0 ? `${say('消耗', 'Cost')} ${Math.round(cost)}` : ''} />
    </div>
  );
}

/** Shown while the pointer rests on its parent. */
export function Tip({ text, note = '' }: { text: AbilityText | undefined; note?: string }) {
  // An ability without a text gets no tip, not an empty box.
  if (!text) return null;
  return (
    <p className="tip" role="tooltip">
      <strong>{text.name}</strong> <small>{note}</small>
      <span>{text.description}</span>
    </p>
  );
}
