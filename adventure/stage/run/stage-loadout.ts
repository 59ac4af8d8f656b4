import { stageSupplyPoint } from '#adventure/common/arena-geometry';
import { resolveStageStartTemplate } from '#adventure/stage/catalog/start-templates';
import { computeCharacterStats, type FlatCombatStats } from '#adventure/world/characters/character-sandbox';
import {
  createCharacterFromTemplate,
  type WorldCharacter,
} from '#adventure/world/characters/world-character';
import type { SkillKey } from '#core/model/basics';
import type { RangeType } from '#core/model/unit-stats';
import type { CombatSandboxOptions } from '#core/sessions/combat-sandbox';
import { runePageWithKeystone } from '#core/sessions/rune-page-choice';
import type { TowerMode } from '#shared/account-api/stages';

/** The hero used in a run, as plain JSON. Missing stats are taken from the hero's base stats. */
export interface StageLoadout {
  /** The build of a hero with full rules. Without it, the stats below are used for a simplified hero. */
  combat?: CombatSandboxOptions['hero'];
  level?: number;
  maxHp?: number;
  ad?: number;
  ap?: number;
  armor?: number;
  mr?: number;
  as?: number;
  crit?: number;
  critMult?: number;
  cdr?: number;
  lifesteal?: number;
  moveSpeedMps?: number;
  attackRangeM?: number;
  rangeType?: RangeType;
  /** Set for training tickets, with which everyone starts with the same hero. */
  skillRanks?: Record<SkillKey, number>;
  spells?: readonly string[];
}

export function buildStageLoadout(character: WorldCharacter, stats: FlatCombatStats): StageLoadout {
  const { heroId, level, skillRanks, spells } = character;
  const { maxHp, ad, ap, armor, mr, crit, critMult, cdr, moveSpeedMps, attackRangeM, rangeType } = stats;
  return {
    combat: {
      heroId,
      level,
      xp: character.exp,
      gold: character.gold,
      skillRanks: { ...skillRanks },
      spells: [...spells],
      items: [...character.items],
      equipment: character.equipment,
      runePage: runePageWithKeystone(heroId, character.keystone),
      spawnM: { x: stageSupplyPoint.x, z: stageSupplyPoint.z },
    },
    level,
    maxHp,
    ad,
    ap,
    armor,
    mr,
    as: stats.as,
    crit,
    critMult,
    cdr,
    lifesteal: stats.lifesteal + stats.omnivamp,
    moveSpeedMps,
    attackRangeM,
    rangeType,
    skillRanks: { ...skillRanks },
    spells: [...spells],
  };
}

/**
 * The hero with the initial level and gold of a stage, which are the same for all players. Without the ranks of
 * a training ticket, the tower's enemies grow much faster.
 */
export function buildStartLoadout(
  stageId: string,
  heroId: string,
  mode: TowerMode = 'standard',
): StageLoadout {
  const character = createCharacterFromTemplate(heroId, resolveStageStartTemplate(stageId));
  const loadout = buildStageLoadout(character, computeCharacterStats(character));
  return mode === 'enhanced' ? { ...loadout, skillRanks: undefined } : loadout;
}
