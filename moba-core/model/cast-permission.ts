import {
  CC_FLAGS,
  CC_MASK_BLOCKS_DASH,
  type CcState,
  canCast,
  canFlash,
  canSmite,
  canUseCleanseSpell,
  canUseStasisActive,
  canUseTacticalSpells,
  ccMaskWhere,
  isAliveOutsideStasis,
} from '#core/model/crowd-control';
import type { SkillDefinition } from '#core/model/hero-definition';

/*
 * What crowd control lets a hero use. The match asks before it obeys an order, and so do the buttons, which
 * would otherwise refuse what the match allows.
 */

export type SkillCcRules = Pick<SkillDefinition, 'isMobility' | 'castableWhileCC' | 'canCastWhileSilenced'>;

export function mayCastSkill(hero: CcState, skill: SkillCcRules): boolean {
  return canCast(hero, skill.isMobility, skill.castableWhileCC, skill.canCastWhileSilenced);
}

export function mayCastSpell(hero: CcState, spellId: string | undefined): boolean {
  switch (spellId) {
    case 's_flash':
      return canFlash(hero);
    case 's_smite':
      return canSmite(hero);
    case 's_cleanse':
      return canUseCleanseSpell(hero);
    default:
      return canUseTacticalSpells(hero);
  }
}

/** Whether a dead hero may use the item does not depend on crowd control, so it is not asked here. */
export function mayUseItemActive(hero: CcState, activeId: string | undefined): boolean {
  const { ccMask } = hero;
  switch (activeId) {
    case 'act_stasis':
      return canUseStasisActive(hero);
    case 'act_qss':
    case 'act_msci':
      return isAliveOutsideStasis(hero);
    case 'act_redemption':
      return !hero.alive || (ccMask & (CC_FLAGS.stasis | CC_FLAGS.suppression)) === 0;
    case 'act_protobelt':
      return (ccMask & (CC_MASK_BLOCKS_ITEMS | CC_MASK_BLOCKS_DASH)) === 0;
    default:
      return (ccMask & CC_MASK_BLOCKS_ITEMS) === 0;
  }
}

/** What would interrupt a recall also prevents it. */
export function mayRecall({ alive, ccMask }: CcState): boolean {
  return alive && (ccMask & CC_MASK_INTERRUPTS_RECALL) === 0;
}

const CC_MASK_INTERRUPTS_RECALL = ccMaskWhere((cc) => cc.interruptsRecall);
const CC_MASK_BLOCKS_ITEMS =
  CC_FLAGS.stasis |
  CC_FLAGS.suppression |
  CC_FLAGS.stun |
  CC_FLAGS.freeze |
  CC_FLAGS.airborne |
  CC_FLAGS.sleep |
  CC_FLAGS.fear |
  CC_FLAGS.charm |
  CC_FLAGS.taunt;
