/*
 * Builds the open-world view of a hero and keeps it for later calls. The id is resolved to a known
 * hero, then its registry stats are converted from map units to metres and its skills and
 * signature combos are derived. Profiles are built on first use and stay for the life of the
 * module, so later changes to the hero's data do not reach them.
 */
import { getKnownHeroDef } from '#adventure/common/known-heroes';
import { fixed2 } from '#adventure/common/run-arithmetic';
import { perSkill } from '#adventure/world/characters/skill-points';
import { type SignatureCombo, signatureCombosOf } from '#adventure/world/heroes/signature-combos';
import { deriveWorldSkill, resourceTypeOf } from '#adventure/world/heroes/skill-derivation';
import type { WorldSkill } from '#adventure/world/heroes/world-skill';
import type { HeroData } from '#core/heroes/data/hero-data';
import { sharedHeroRegistry } from '#core/heroes/hero-roster';
import type { ResourceType, SkillKey } from '#core/model/basics';
import { coreToMeters } from '#core/sessions/arena-scene';

/** A hero's data as displayed in the open world. Units are metres and seconds. */
export interface WorldHeroProfile {
  readonly heroId: string;
  readonly nameZh: string;
  readonly titleZh: string;
  readonly roleZh: string;
  readonly isRanged: boolean;
  readonly resourceType: ResourceType;
  readonly attackRangeM: number;
  /**
   * Derived from attacks per second: 0.8 gives 1.25 seconds. Rates below 0.4 count as 0.4, so the
   * wait is at most 2.5 seconds and a rate of 0 cannot divide by zero.
   */
  readonly attackCooldownSec: number;
  /**
   * 0 for melee heroes.
   */
  readonly projectileSpeed: number;
  readonly moveSpeedMps: number;
  readonly baseHp: number;
  readonly baseMp: number;
  readonly baseAd: number;
  readonly primaryColor: string;
  readonly accentColor: string;
  readonly skills: Readonly<Record<SkillKey, WorldSkill>>;
  readonly signatureCombos: readonly SignatureCombo[];
}

const profiles = new Map<string, WorldHeroProfile>();

export function getWorldHeroProfile(heroId: string): WorldHeroProfile {
  const hero = getKnownHeroDef(heroId);
  // The key is the id of the hero found, not the argument, so that arguments leading to the same
  // hero share one profile.
  const profile = profiles.get(hero.id) ?? deriveProfile(hero);
  profiles.set(hero.id, profile);
  // Callers share this object, so it must not be modified.
  return profile;
}

function deriveProfile(hero: HeroData): WorldHeroProfile {
  // The registry answers for every hero of the data table.
  const { name, baseStats } = sharedHeroRegistry.get(hero.id)!;
  const isRanged = baseStats.rangeType === 'ranged';
  return {
    heroId: hero.id,
    nameZh: name,
    titleZh: hero.title ?? hero.name,
    roleZh: hero.role,
    isRanged,
    resourceType: resourceTypeOf(hero),
    attackRangeM: fixed2(coreToMeters(baseStats.range)),
    attackCooldownSec: fixed2(1 / Math.max(0.4, baseStats.as)),
    projectileSpeed: isRanged ? 22 : 0,
    moveSpeedMps: fixed2(coreToMeters(baseStats.ms)),
    baseHp: baseStats.hp,
    baseMp: baseStats.mp,
    baseAd: Math.round(baseStats.ad),
    primaryColor: hero.primaryColor ?? '#38bdf8',
    accentColor: hero.accentColor ?? '#fde047',
    skills: perSkill((slot) => deriveWorldSkill(hero, slot)),
    signatureCombos: signatureCombosOf(hero),
  };
}
