/*
 * Replays the levelling of each hero in the default roster and compares the recommended slots with
 * the order printed in his guide, so that the text and the upgrade button cannot drift apart.
 */
import { expect, test } from 'vitest';
import { HERO_GUIDE_PROFILES } from '#catalog/heroes/hero-guides';
import { pickAutoLevelUpSlot } from '#client/targeting/level-up-choice';
import { DEFAULT_HERO_ROSTER_IDS } from '#core/heroes/hero-roster';
import { SKILL_KEYS } from '#core/model/basics';
import type { SelfHeroHudDetail } from '#shared/view/self-hero-hud-detail';

test.each(DEFAULT_HERO_ROSTER_IDS)(
  'the guide of %s names the skill whose button is recommended',
  (heroId) => {
    // Shared by all steps and raised after each pick, because the next recommendation depends on
    // the ranks taken so far.
    const skillLevels = [0, 0, 0, 0];
    const recommended = HERO_GUIDE_PROFILES.get(heroId)!.skillMaxOrder.levels.map((_, index) => {
      // Each step has one point to spend at the next level, starting from level 1. The cast hides
      // that the other HUD fields are absent.
      const self = { heroId, level: index + 1, skillPoints: 1, skillLevels } as unknown as SelfHeroHudDetail;
      const slot = pickAutoLevelUpSlot(self)!;
      skillLevels[slot]! += 1;
      return SKILL_KEYS[slot];
    });
    expect(HERO_GUIDE_PROFILES.get(heroId)!.skillMaxOrder.levels).toEqual(recommended);
  },
);
