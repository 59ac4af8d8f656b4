/*
 * Connects saved characters with the combat simulation, for playing in the world and for showing
 * stats. A character becomes a hero without items; the items are then given to it separately, and
 * refused ones are moved to quarantine. The world path makes this change on the character passed
 * in, while the preview path works on a copy. Stats are read from the finished hero and converted
 * to flat values in metres and seconds.
 */
import type { RegionId } from '#adventure/world/catalog/region-records';
import { worldRegions } from '#adventure/world/catalog/regions';
import type { WorldCharacter } from '#adventure/world/characters/world-character';
import { getItemDef } from '#core/catalogs/item-catalog';
import { HERO_XP_THRESHOLDS } from '#core/combat/rewards';
import type { UnitStats } from '#core/model/unit-stats';
import { coreToMeters, type ScenePoint } from '#core/sessions/arena-scene';
import { BuildRejection } from '#core/sessions/build-sync';
import { CombatSandbox, type CombatSandboxOptions } from '#core/sessions/combat-sandbox';
import { runePageWithKeystone } from '#core/sessions/rune-page-choice';

/**
 * Derived from the function, so a stat added there appears in this type without a second
 * declaration.
 */
export type FlatCombatStats = ReturnType<typeof flattenCombatStats>;

export interface ActiveItemInfo {
  slotIdx: number;
  itemId: string;
  activeId: string;
  name: string;
  cooldownSec: number;
}

export interface CharacterCombatStats extends FlatCombatStats {
  activeItems: ActiveItemInfo[];
  hasGuardianAngel: boolean;
  hasBansheeShield: boolean;
  hasSunfireAura: boolean;
  hasThornmail: boolean;
  hasBotrkOnHit: boolean;
  hasLichBane: boolean;
}

export const WORLD_SEED = 20261201;

export function createWorldCombatSandbox(
  character: WorldCharacter,
  regionId: RegionId,
  spawnM: ScenePoint,
): CombatSandbox {
  // The region's own spawn point serves as the supply point. The hero may stand elsewhere, at
  // spawnM.
  const { halfSize, playableRadius, spawnPoint } = worldRegions[regionId];
  const arena = {
    id: `world_${regionId}`,
    halfExtentM: halfSize,
    playableRadiusM: playableRadius,
    supplyPointM: spawnPoint,
  };
  return bringIntoScene(character, { seed: WORLD_SEED, inShopZone: false, arena }, spawnM);
}

/** Creates the character's hero with its items, in its own scene or in a shared one. */
export function bringIntoScene(
  character: WorldCharacter,
  scene: Omit<CombatSandboxOptions, 'hero'>,
  spawnM: ScenePoint,
): CombatSandbox {
  const sandbox = new CombatSandbox({ ...scene, hero: { ...toCombatHeroBuild(character), spawnM } });
  return syncCombatInventory(sandbox, character);
}

/** Used to calculate stats. Does not change the character. */
function createPreviewSandbox(character: WorldCharacter): CombatSandbox {
  // Experience is set to the start of the level, so the progress within a level plays no part in a
  // preview. Level 1 reads index 0.
  const sandbox = new CombatSandbox({
    seed: 1,
    arena: { id: 'build_preview', halfExtentM: 8 },
    hero: { ...toCombatHeroBuild(character), xp: HERO_XP_THRESHOLDS[character.level - 1] },
  });
  // A shallow copy is enough, because syncCombatInventory assigns new arrays to items and
  // quarantinedItems and does not write into the old ones.
  return syncCombatInventory(sandbox, { ...character, quarantinedItems: [] });
}

/** Does not include items, because some may be refused and must be handled separately. */
function toCombatHeroBuild(character: WorldCharacter): CombatSandboxOptions['hero'] {
  const { heroId, level, exp, gold, spells, skillRanks, keystone } = character;
  return {
    heroId,
    level,
    xp: exp,
    gold,
    spells,
    skillRanks,
    runePage: runePageWithKeystone(heroId, keystone),
  };
}

/**
 * Gives the character's items to the sandbox's hero. Refused items are moved to the character's quarantined
 * items.
 */
function syncCombatInventory(sandbox: CombatSandbox, character: WorldCharacter): CombatSandbox {
  // The complete inventory is tried first. If it is accepted, the character's items stay as they
  // are and the slow search below is skipped.
  if (!acceptsItems(sandbox, character.items)) {
    const kept: (string | null)[] = character.items.map(() => null);
    for (const [slot, itemId] of character.items.entries()) {
      if (itemId === null) continue;
      // Adds one item at a time to those already kept, so a conflict is charged to the later slot.
      // With two pairs of boots in slots 0 and 1, slot 1 is refused. The others keep their slot
      // numbers, leaving a gap.
      if (acceptsItems(sandbox, kept.with(slot, itemId))) kept[slot] = itemId;
      else
        character.quarantinedItems = [
          ...(character.quarantinedItems ?? []),
          { slot, itemId, reason: 'invalid_combat_inventory' },
        ];
    }
    character.items = kept;
  }
  // Equipment follows the items, so that it is applied to the inventory that was finally accepted.
  if (character.equipment) sandbox.syncBuild({ equipment: character.equipment });
  const { hero } = sandbox;
  // Full health and mana are set last, because items can raise the maximum. The hero therefore
  // enters each new sandbox fully restored.
  hero.hp = hero.stats.maxHp;
  hero.mp = hero.stats.maxMp;
  return sandbox;
}

/**
 * This is more than a test: on success, the hero has these items. Only a BuildRejection means that
 * the items are refused; other errors are passed on, as otherwise a programming error would send
 * items into quarantine.
 */
function acceptsItems(sandbox: CombatSandbox, items: readonly (string | null)[]): boolean {
  try {
    sandbox.syncBuild({ items });
    return true;
  } catch (error) {
    if (error instanceof BuildRejection) return false;
    throw error;
  }
}

/** Creates a complete sandbox unless one is given, so call it only when the build changes. */
export function computeCharacterStats(
  character: WorldCharacter,
  sandbox = createPreviewSandbox(character),
): CharacterCombatStats {
  const { stats, inventory, activeUniquePassives } = sandbox.hero;
  const has = (passiveId: string) => activeUniquePassives?.has(passiveId) ?? false;
  return {
    ...flattenCombatStats(stats),
    activeItems: inventory.flatMap((held, slotIdx) => {
      // Empty slots and items without an active effect give no entry, but slotIdx still counts
      // them. With an empty slot 0 and an active item in slot 1, the only entry has slotIdx 1.
      const item = held && getItemDef(held.itemId);
      if (!item?.active) return [];
      return {
        slotIdx,
        itemId: item.id,
        activeId: item.active.id,
        name: item.name,
        cooldownSec: item.active.cooldown,
      };
    }),
    hasGuardianAngel: has('p_ga'),
    hasBansheeShield: has('p_banshee'),
    hasSunfireAura: has('p_sun'),
    hasThornmail: has('p_thorn'),
    hasBotrkOnHit: has('p_botrk'),
    hasLichBane: has('p_lich'),
  };
}

/** Converts a hero's stats to metres and seconds. */
export function flattenCombatStats(stats: UnitStats) {
  // Regeneration is stored per five seconds, so 10 becomes 2 per second. Movement speed is given
  // twice, in core units as msUnits and in metres per second.
  return {
    maxHp: stats.maxHp,
    maxMp: stats.maxMp,
    hpRegenPerSec: stats.hpRegen5 / 5,
    mpRegenPerSec: stats.mpRegen5 / 5,
    baseAd: stats.baseAd,
    bonusAd: stats.bonusAd,
    ad: stats.ad,
    ap: stats.ap,
    as: stats.as,
    crit: stats.crit,
    critMult: stats.critMult,
    armor: stats.armor,
    mr: stats.mr,
    armorPenFlat: stats.armorPenFlat,
    armorPenPct: stats.armorPenPct,
    magicPenFlat: stats.magicPenFlat,
    magicPenPct: stats.magicPenPct,
    cdr: stats.cdr,
    lifesteal: stats.ls,
    omnivamp: stats.omnivamp,
    tenacity: stats.tenacity,
    msUnits: stats.ms,
    moveSpeedMps: coreToMeters(stats.ms),
    attackRangeM: coreToMeters(stats.range),
    rangeType: stats.rangeType,
  };
}
