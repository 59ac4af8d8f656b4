/*
 * Builds a hero and enters it into the match. The definition is resolved first, then the bare unit
 * is created and given its progress, runes, spells, skills and trinket; only after that are its
 * stats computed and its health filled. Values in the spawn options win over the defaults of the
 * mode, the definition and the catalogs, in that order of fallback for each field. The hero joins
 * the world's hero lists near the end, before its passive is told of the spawn.
 */
import { DEFAULT_RUNE_PAGE } from '#core/catalogs/rune-catalog';
import { HERO_XP_THRESHOLDS } from '#core/combat/rewards';
import { createInventoryItem } from '#core/content/items/item-charges';
import { createRuneState } from '#core/content/runes/rune-state';
import { createPlaceholderHeroDef } from '#core/heroes/hero-registry';
import { clamp } from '#core/kernel/geometry';
import { fixRecordLayout } from '#core/kernel/record-shape';
import type { SkillKey } from '#core/model/basics';
import type { HeroDefinition, SkillDefinition } from '#core/model/hero-definition';
import { DEFAULT_SPELLS, SMITE_CHARGES } from '#core/model/spells';
import type { SkillSlotState, SpawnHeroOptions, SummonerSpellSlot, Unit } from '#core/model/unit';
import { lockHeroAtFountain } from '#core/world/fountain-barrier';
import type { MatchWorld } from '#core/world/match-world';
import { createUnitInternal, finishNewUnit } from '#core/world/spawning/create-unit';

/** Distance from the fountain on both axes, towards the middle of the map. */
const FOUNTAIN_OFFSET = 180;
const HERO_MASS = 3;

export function spawnHero(world: MatchWorld, options: SpawnHeroOptions): Unit {
  const { team, playerId } = options;
  const definition = findDefinition(world, options);
  const fountain = world.map.fountain[team];
  // Blue is shifted by plus 180 and red by minus 180 on both axes; a coordinate given in the
  // options replaces the shifted one.
  const offset = team === 'blue' ? FOUNTAIN_OFFSET : -FOUNTAIN_OFFSET;
  const hero = createUnitInternal(world, {
    kind: 'hero',
    team,
    name: definition.name,
    x: options.x ?? fountain.x + offset,
    y: options.y ?? fountain.y + offset,
    baseStats: definition.baseStats,
    resourceType: definition.resourceType,
    mass: HERO_MASS,
    playerId,
    heroDef: definition,
    jumpTarget: true,
  });

  hero.level = options.level ?? world.mode.startingLevel;
  // Entry 0 belongs to level 1, so level 3 reads entry 2. Levels beyond the table use its last
  // entry.
  hero.xp = HERO_XP_THRESHOLDS[clamp(hero.level - 1, 0, HERO_XP_THRESHOLDS.length - 1)] ?? 0;
  hero.skillPoints = hero.level;
  hero.gold = options.gold ?? world.mode.startingGold;
  hero.totalGoldEarned = hero.gold;
  hero.runePage = options.runePage ?? definition.defaultRunePage ?? DEFAULT_RUNE_PAGE;
  hero.runeState = createRuneState();
  const spells = options.spells ?? definition.defaultSpells ?? DEFAULT_SPELLS;
  // Each slot falls back by itself, so a list with one spell still yields two slots.
  hero.spells = [
    createSpellSlot(spells[0] ?? DEFAULT_SPELLS[0]),
    createSpellSlot(spells[1] ?? DEFAULT_SPELLS[1]),
  ];
  hero.skills = createSkillSlots(definition.skills);
  hero.trinket = createInventoryItem('t_yellow', world.timeSec);
  finishNewUnit(world, hero);
  lockHeroAtFountain(world, hero);

  world.heroByPlayerId.set(playerId, hero);
  world.heroes.push(hero);
  world.visionDirty = true;
  // The passive may look the hero up, since it is already in the world's lists with finished
  // stats.
  definition.passive?.onSpawn?.(world, hero);
  return hero;
}

/** A fresh slot of a summoner spell. */
export function createSpellSlot(spellId: string): SummonerSpellSlot {
  const charges = spellId === 's_smite' ? SMITE_CHARGES : undefined;
  // Stays undefined for a spell without charges and becomes 0 for one that has them.
  const chargeTimer = charges && 0;
  return fixRecordLayout({ spellId, cooldownRemaining: 0, charges, maxCharges: charges, chargeTimer });
}

/**
 * An unknown or absent hero id leads to a placeholder definition, so spawning does not fail on it.
 */
function findDefinition(world: MatchWorld, options: SpawnHeroOptions): HeroDefinition {
  if (options.heroDef) return options.heroDef;
  const heroId = options.heroId ?? '';
  return world.heroRegistry.get(heroId) ?? createPlaceholderHeroDef(heroId);
}

function createSkillSlots(skills: HeroDefinition['skills']): Record<SkillKey, SkillSlotState> {
  return {
    Q: createSkillSlot(skills.Q),
    W: createSkillSlot(skills.W),
    E: createSkillSlot(skills.E),
    R: createSkillSlot(skills.R),
  };
}

/**
 * The slot refers to the shared definition but keeps its own counters. Replacing def, as
 * closeRecastWindow does, therefore changes one hero only. With maxCharges at 0 the skill runs on
 * its cooldown.
 */
function createSkillSlot(def: SkillDefinition): SkillSlotState {
  const slot: SkillSlotState = {
    def,
    rank: 0,
    cooldownRemaining: 0,
    charges: 0,
    maxCharges: 0,
    chargeTimer: 0,
    altCooldowns: undefined,
    recastKey: undefined,
    recastExpireAt: undefined,
    recastFallbackCdEndAt: undefined,
  };
  return fixRecordLayout(slot, ['rank', 'charges', 'maxCharges']);
}
