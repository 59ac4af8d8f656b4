/*
 * Checks how tier ids, realm ids, old rank names and ratings turn into a bot profile, from the
 * static tables up to the resolved difficulty of a seat. Most expected numbers are worked out from
 * table columns, so retuning a column or a realm threshold means recalculating them here. The seat
 * cases build on the layers tested before them and compare `params` with those same profiles.
 */
import { describe, expect, it } from 'vitest';
import {
  blendBotProfiles,
  deriveBotCognition,
  profileSkillScalar,
  TUNING_FIELDS,
} from '#core/bots/difficulty/difficulty-profile';
import { BotRealmIds, BotRealmProfiles } from '#core/bots/difficulty/realm-profiles';
import { profileForMmr, realmForMmr, realmProfile, resolveTierSpec } from '#core/bots/difficulty/realms';
import { type BotDifficultySpec, resolveBotDifficulty } from '#core/bots/difficulty/seat-difficulty';
import { BotTierIds, BotTierProfiles, tierProfileWithDoom } from '#core/bots/difficulty/tier-profiles';

/**
 * The order is stat multiplier, growth per minute, cooldown bonus, gold and XP multiplier; the
 * arrays expected below depend on it.
 */
const doomOf = (p: {
  doomStatMult: number;
  doomGrowthPerMin: number;
  doomCdrBonus: number;
  doomGoldXpMult: number;
}) => [p.doomStatMult, p.doomGrowthPerMin, p.doomCdrBonus, p.doomGoldXpMult];

describe('tiers', () => {
  it('have a value in every field and grow stronger', () => {
    const all = [
      ...BotTierIds.map((id) => BotTierProfiles[id]),
      ...BotRealmIds.map((id) => BotRealmProfiles[id]),
    ];
    // Table rows are plain number arrays, so the compiler accepts one that is too short. Its last
    // profiles would then read undefined, which this loop detects.
    for (const profile of all) {
      for (const field of TUNING_FIELDS)
        expect(profile[field], `${profile.name} ${field}`).toBeTypeOf('number');
    }
    const skills = BotRealmIds.map((id) => profileSkillScalar(BotRealmProfiles[id]));
    // Sorting works in place, so it needs a copy; otherwise the array would be compared with
    // itself and pass in any order.
    expect(skills).toEqual([...skills].sort((a, b) => a - b));
  });

  it('carry the doom bonus of the level only where it is on', () => {
    // The level 3 bonus has no growth value, so 0.025 comes from the doom tier itself.
    expect(doomOf(tierProfileWithDoom('doom', 3))).toEqual([1.45, 0.025, 0.3, 1.55]);
    expect(doomOf(tierProfileWithDoom('doom', 9))).toEqual([1.7, 0.025, 0.4, 1.8]);
    // `toBe` demands the shared object itself: level 2 has no bonus entry, so no copy is made.
    expect(tierProfileWithDoom('doom', 2)).toBe(BotTierProfiles.doom);
    expect(doomOf(tierProfileWithDoom('doom', 9, false))).toEqual([1, 0, 0, 1]);
    expect(tierProfileWithDoom('hard', 9)).toBe(BotTierProfiles.hard);
    // A realm takes its bonus from the doom tier, although jindan belongs to "hard".
    expect(doomOf(realmProfile('jindan', 3, true))).toEqual([1.45, 0.025, 0.3, 1.55]);
    expect(doomOf(realmProfile('xianzun', 3))).toEqual([1, 0, 0, 1]);
  });

  it('blend their tuning and keep the labels of the first', () => {
    const blend = blendBotProfiles(BotTierProfiles.novice, BotTierProfiles.normal, 0.5);
    // Halfway between 600 and 380 ms is 490. `situationalSlots` is not interpolated, so it stays
    // at novice's 0 instead of becoming 1.
    expect(blend).toMatchObject({ reactionMs: 490, situationalSlots: 0, name: '入门' });
    expect(blend.decisionHz).toBeCloseTo(4.15);
  });

  it('give the commander its abilities', () => {
    const novice = deriveBotCognition(BotTierProfiles.novice);
    // 0.55 * 0.05 + 0.45 * 0.06, from novice's facecheck and vision skills.
    expect(novice.fogInference).toBeCloseTo(0.0545);
    expect(novice.utilityNoise).toBeCloseTo(7.92);
    // (0.52 - 0.12) * 1.9. For doom, with a macro skill of 0.99, the same term is negative and
    // gets clamped to 0.
    expect(novice.aramTunnelBias).toBeCloseTo(0.76);
    expect(deriveBotCognition(BotTierProfiles.doom)).toMatchObject({ aramTunnelBias: 0, utilityNoise: 0 });
  });
});

describe('realms', () => {
  it('read difficulty labels', () => {
    expect(resolveTierSpec('dujie')).toEqual({ tier: 'nightmare', rankRealm: 'dujie' });
    expect(resolveTierSpec('hard')).toEqual({ tier: 'hard' });
    expect(resolveTierSpec('challenger')).toEqual({ tier: 'doom', rankRealm: 'xianzun' });
    // "constructor" would find an inherited member if the labels were looked up in a plain object;
    // arrays and a Map do not have that problem.
    for (const label of ['', undefined, 'constructor', 'platinum']) {
      expect(resolveTierSpec(label)).toEqual({ tier: 'normal' });
    }
  });

  it('correspond to the rating', () => {
    // NaN fails each comparison and so ends in the lowest realm, as does a rating below the first
    // threshold.
    expect([NaN, 799, 1000, 2349, 2350, 9999].map(realmForMmr)).toEqual([
      'fanchen',
      'fanchen',
      'lianqi',
      'dujie',
      'dacheng',
      'xianzun',
    ]);
    // 1100 is halfway from lianqi to zhuji, which gives a blend of 0.85 * 0.5 = 0.425: 500 - 120 *
    // 0.425 = 449 ms.
    expect(profileForMmr(1100)).toMatchObject({ reactionMs: 449, name: '炼气', situationalSlots: 0 });
    expect(profileForMmr(1100).decisionHz).toBeCloseTo(4.425);
    expect(profileForMmr(1200)).toEqual(BotRealmProfiles.zhuji);
    expect(profileForMmr(2600)).toEqual(BotRealmProfiles.xianzun);
    // Halfway through the peak range of 2680 to 2820, 91.5 and 562.5 ms are rounded up.
    expect(profileForMmr(2750)).toMatchObject({ reactionMs: 92, dodgeLeadWindowMs: 563, smiteErrorMs: 16 });
    // The peak blend is capped at 1. `decisionHz` and `gankSkill` have no peak value and keep
    // those of xianzun.
    expect(profileForMmr(3000)).toMatchObject({
      reactionMs: 75,
      mistakeRate: 0,
      decisionHz: 10,
      gankSkill: 0.985,
    });
  });
});

describe('seat difficulty', () => {
  // Each `expected` lists only the fields that matter to its case. A rating of 1500 alone would
  // mean jindan, so the case with zhuji shows that the label and the profile can differ.
  const cases: [why: string, spec: BotDifficultySpec, expected: object][] = [
    [
      'a taken-over seat plays at "normal" in any match',
      { controller: 'AI_TAKEOVER', source: 'doomsday', tier: 'doom', doomLevel: 9 },
      {
        source: 'takeover',
        tier: 'normal',
        doomLevel: 1,
        doomBuffEnabled: false,
        params: BotTierProfiles.normal,
      },
    ],
    [
      'a doom boss has the bonus of its level',
      { source: 'doomsday', doomLevel: 3 },
      { source: 'doomsday', tier: 'doom', doomBuffEnabled: true, params: { doomStatMult: 1.45 } },
    ],
    [
      'a plain tier never has the bonus',
      { source: 'tier', tier: 'doom', doomBuffEnabled: true },
      { source: 'tier', doomBuffEnabled: false, params: { doomStatMult: 1 } },
    ],
    [
      'a realm seat without a realm plays its tier',
      { source: 'realm', tier: 'hard' },
      { source: 'tier', tier: 'hard' },
    ],
    [
      'a rating picks realm and profile',
      { source: 'decision_mmr', mmr: 1500, decisionMmr: 2100 },
      { rankRealm: 'lianxu', tier: 'nightmare', displayMmr: 2100, params: profileForMmr(2100) },
    ],
    [
      'an endless rating falls back to the realm',
      { source: 'decision_mmr', decisionMmr: Number.POSITIVE_INFINITY, rankRealm: 'jindan' },
      { source: 'realm', tier: 'hard' },
    ],
    [
      'without a source the rating wins, and the given realm names the seat',
      { tier: 'normal', rankRealm: 'zhuji', mmr: 1500 },
      { source: 'decision_mmr', rankRealm: 'zhuji', tier: 'normal', params: profileForMmr(1500) },
    ],
    [
      'without a source or a rating the realm decides how it plays',
      { tier: 'hard', rankRealm: 'dujie' },
      { source: 'realm', tier: 'hard', params: BotRealmProfiles.dujie },
    ],
    ['a bare doom tier has the bonus', { tier: 'doom' }, { params: { doomStatMult: 1.25 } }],
    ['unless it is switched off', { tier: 'doom', doomBuffEnabled: false }, { params: { doomStatMult: 1 } }],
  ];
  it.each(cases)('%s', (_why, spec, expected) => {
    expect(resolveBotDifficulty(spec)).toMatchObject(expected);
  });
});
