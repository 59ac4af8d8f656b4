import { predictHits } from '#core/bots/lane/creep-forecast';
import { castAt, isAffordable } from '#core/bots/lane/wave-clear';
import type { WaveView } from '#core/bots/lane/wave-view';
import { estimateSkillDamage } from '#core/bots/skills/skill-damage';
import { getKitSkillRecord, skillCastRange } from '#core/bots/skills/skills';
import type { BotActionContext } from '#core/bots/turn/bot-contexts';
import { dist } from '#core/kernel/geometry';
import type { SkillKey } from '#core/model/basics';
import type { Unit } from '#core/model/unit';

const SKILLED = 0.6;
const SLOTS: readonly SkillKey[] = ['Q', 'E', 'W'];
/** Minions do not dodge, so the aim is exact. */
const SURE_AIM = { aimLeadAccuracy: 1 };

/**
 * Uses a skill for a last hit when a basic attack would be too late. Only for bots that can estimate skill
 * damage.
 */
export function takeWithSkill(context: BotActionContext, view: WaveView, minion: Unit): boolean {
  const { world, hero, tier } = context;
  const { skills, castState } = hero;
  if (tier.lastHitRate < SKILLED || !skills || castState) return false;
  const distance = dist(hero.x, hero.y, minion.x, minion.y);
  const blows = predictHits(context, view, minion);
  for (const slot of SLOTS) {
    const skill = skills[slot];
    if (skill.def.isMobility || !isAffordable(hero, slot, skill, false)) continue;
    const record = getKitSkillRecord(hero, slot);
    if (!record || distance > skillCastRange(skill)) continue;
    const { castTime = 0, delay = 0, speed, width = 0, behavior } = record;
    const landSec = castTime + delay + (speed ? distance / speed : 0);
    // Damage over time is ignored, because the minion would die to others first.
    const damage = estimateSkillDamage(hero, minion, skill, record, SURE_AIM);
    if (blows.timeOf(minion.hp - damage) > landSec || blows.timeOf(minion.hp) <= landSec) continue;
    if (behavior === 'skillshot' && isShielded(hero, minion, view.enemies, width)) continue;
    if (castAt(world, hero, slot, minion)) return true;
  }
  return false;
}

/** Whether another minion would block the shot. */
function isShielded(hero: Unit, minion: Unit, wave: readonly Unit[], width: number): boolean {
  const length = Math.max(1, dist(hero.x, hero.y, minion.x, minion.y));
  const dirX = (minion.x - hero.x) / length;
  const dirY = (minion.y - hero.y) / length;
  for (const other of wave) {
    const along = (other.x - hero.x) * dirX + (other.y - hero.y) * dirY;
    const aside = Math.abs((other.x - hero.x) * dirY - (other.y - hero.y) * dirX);
    if (other !== minion && along > 0 && along < length && aside < other.radius + width / 2) return true;
  }
  return false;
}
