import type { CharacterBuild } from '#adventure/world/characters/world-character';
import type { UnitStats } from '#core/model/unit-stats';
import { coreToMeters } from '#core/sessions/arena-scene';
import { CombatSandbox } from '#core/sessions/combat-sandbox';
import { runePageWithKeystone } from '#core/sessions/rune-page-choice';

export type FlatCombatStats = ReturnType<typeof flattenCombatStats>;

/** Builds a whole sandbox unless it is given one: call it when the build changes, never once a step. */
export function computeCharacterStats(
  character: CharacterBuild,
  sandbox = createPreviewSandbox(character),
): FlatCombatStats {
  return flattenCombatStats(sandbox.hero.stats);
}

function createPreviewSandbox(character: CharacterBuild): CombatSandbox {
  const { heroId, level, gold, skillRanks, spells, items, equipment, keystone } = character;
  const runePage = runePageWithKeystone(heroId, keystone);
  return new CombatSandbox({
    seed: 1,
    arena: { id: 'build_preview', halfExtentM: 8 },
    hero: { heroId, level, gold, skillRanks, spells, items, equipment, runePage },
  });
}

/** A hero's stats in the adventures' units: metres and seconds. */
function flattenCombatStats(stats: UnitStats) {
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
