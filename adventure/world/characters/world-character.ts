import { resolveKnownHeroId } from '#adventure/stage/catalog/known-heroes';
import { defaultKeystone, defaultSummonerSpells } from '#adventure/world/characters/build-defaults';
import { HERO_LEVEL_CAP, HERO_XP_THRESHOLDS } from '#core/combat/rewards';
import { canRankUpSkill } from '#core/combat/skill-ranks';
import { getItemDef } from '#core/content/catalogs/item-catalog';
import { sharedHeroRegistry } from '#core/heroes/hero-roster';
import { clamp } from '#core/kernel/geometry';
import { SKILL_KEYS, type SkillKey } from '#core/model/basics';
import { ECONOMY_CONFIG } from '#core/model/economy-config';
import { INVENTORY_SLOT_COUNT } from '#core/model/items';
import type { EquipmentState } from '#core/sessions/equipment-state';

/** What an adventure's character fights with. */
export interface CharacterBuild {
  heroId: string;
  level: number;
  /** All experience since level 1. */
  exp: number;
  gold: number;
  skillRanks: Record<SkillKey, number>;
  items: (string | null)[];
  equipment?: EquipmentState;
  spells: [string, string];
  keystone: string;
}

export interface CharacterTemplate {
  readonly level: number;
  readonly gold?: number;
  readonly spells?: readonly [string, string];
  readonly skillPlan?: readonly SkillKey[];
  readonly items?: readonly string[];
}

/** Skills that the level does not allow and items that do not exist are passed over. */
export function createCharacterFromTemplate(
  requestedId: string,
  template: CharacterTemplate,
): CharacterBuild {
  const heroId = resolveKnownHeroId(requestedId);
  const level = clamp(template.level, 1, HERO_LEVEL_CAP);
  const { spells, gold = ECONOMY_CONFIG.startGold, skillPlan = [], items = [] } = template;
  const knownItems = items.filter((itemId) => getItemDef(itemId));
  const character: CharacterBuild = {
    heroId,
    level,
    exp: HERO_XP_THRESHOLDS[level - 1]!,
    gold: Math.max(0, Math.floor(gold)),
    skillRanks: { Q: 0, W: 0, E: 0, R: 0 },
    items: Array.from({ length: INVENTORY_SLOT_COUNT }, (_, slot) => knownItems[slot] ?? null),
    spells: spells && spells[0] !== spells[1] ? [...spells] : defaultSummonerSpells(heroId),
    keystone: defaultKeystone(heroId),
  };
  for (const key of skillPlan) if (canLevelCharacterSkill(character, key)) character.skillRanks[key]++;
  return character;
}

export function unspentSkillPoints({
  level,
  skillRanks,
}: Pick<CharacterBuild, 'level' | 'skillRanks'>): number {
  return Math.max(0, level - SKILL_KEYS.reduce((spent, key) => spent + skillRanks[key], 0));
}

export function canLevelCharacterSkill(character: CharacterBuild, key: SkillKey): boolean {
  const { heroId, level, skillRanks } = character;
  const maxRank = sharedHeroRegistry.get(heroId)?.skills[key].maxRank;
  return (
    unspentSkillPoints(character) > 0 &&
    canRankUpSkill(level, SKILL_KEYS.indexOf(key), skillRanks[key], maxRank)
  );
}
