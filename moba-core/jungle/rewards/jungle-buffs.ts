/*
 * Grants a hero the blue or red camp buff for the same time; the blue modifiers are computed from
 * the hero when it is granted, the red ones take no input.
 */
import { buildBlueBuffModifiers, buildRedBuffModifiers } from '#core/combat/jungle-buff-modifiers';
import { applyBuff } from '#core/content/buffs/apply-buff';
import type { Unit } from '#core/model/unit';

const CAMP_BUFF_SEC = 120;

export function grantBlueBuff(hero: Unit, now: number): void {
  const modifiers = buildBlueBuffModifiers(hero);
  applyBuff(hero, { key: 'buff_blue', sourceId: hero.id, now, duration: CAMP_BUFF_SEC, modifiers });
}

export function grantRedBuff(hero: Unit, now: number): void {
  const modifiers = buildRedBuffModifiers();
  applyBuff(hero, { key: 'buff_red', sourceId: hero.id, now, duration: CAMP_BUFF_SEC, modifiers });
}
