import { canRankUpSkill } from '#core/combat/skill-ranks';
import { GUEST_HEROES } from '#core/heroes/guest-heroes/guest-heroes';
import type { SelfHeroHudDetail } from '#shared/view/self-hero-hud-detail';

const [Q, W, E, R] = [0, 1, 2, 3];

/** Heroes whose basic skills are not levelled in the order Q, W, E. */
const SKILL_LEVEL_ORDER = new Map<string, readonly number[] | undefined>([
  ['pk_jianxian', [E, Q, W]],
  ['vagner', [Q, E, W]],
  ['lyra', [W, Q, E]],
  ['aeria_frost_archer', [W, Q, E]],
  ['orik', [Q, E, W]],
  ['kazar', [Q, E, W]],
  ['vespera', [W, Q, E]],
  ['wukong_jade', [Q, E, W]],
  ['lan_zephyr', [Q, E, W]],
  ...GUEST_HEROES.map(({ id, levelOrder }) => [id, levelOrder] as const),
]);

export function canLevelUpSlot(self: SelfHeroHudDetail | null | undefined, slot: number): boolean {
  return !!self && self.skillPoints > 0 && canRankUpSkill(self.level, slot, self.skillLevels[slot] ?? 0);
}

/** Prefers the ultimate, then a skill that is not learned yet, then the order of the hero. */
export function pickAutoLevelUpSlot(self: SelfHeroHudDetail | null | undefined): number | null {
  if (!self) return null;
  if (canLevelUpSlot(self, R)) return R;
  const open = (SKILL_LEVEL_ORDER.get(self.heroId) ?? [Q, W, E]).filter((slot) => canLevelUpSlot(self, slot));
  return open.find((slot) => !self.skillLevels[slot]) ?? open[0] ?? null;
}
