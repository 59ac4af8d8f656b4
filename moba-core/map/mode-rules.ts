/*
 * Builds the rule set of a match from one complete classic set and a short list of differences for
 * each mode. A lookup lays the differences over the classic values, so a field that a mode leaves
 * out follows the classic one, including the map to play on. The result is a new object with its
 * own list of banned spells, which a match may change.
 */
import type { ModeRules } from '#core/model/map-layout';

/** Rules of a mode; an unknown id gets the classic five-a-side rules under that id. */
export function getModeRules(modeId: string): ModeRules {
  // Later spreads win: classic values, then the mode's, then the id. An unknown id finds nothing
  // in the Map and spreading undefined adds nothing, so classic rules remain under the requested
  // id.
  const rules = { ...CLASSIC_RULES, ...MODE_OVERRIDES.get(modeId), id: modeId };
  // The spread above copies only the reference to this array. Without a copy, banning a spell in
  // one match would ban it in later ones as well.
  return { ...rules, bannedSpells: [...rules.bannedSpells] };
}

/** The match time at which heroes can leave their fountains. */
export function gatesOpenSec({
  openingIntroDurationSec,
  fountainBarrierDurationSec,
}: Pick<ModeRules, 'openingIntroDurationSec' | 'fountainBarrierDurationSec'>): number {
  // Classic gates open at 10 + 15 = 25 seconds. Without a barrier the intro does not count either,
  // and the answer is 0.
  return fountainBarrierDurationSec > 0 ? openingIntroDurationSec + fountainBarrierDurationSec : 0;
}

/**
 * Has to be complete, as every mode starts from it. The pioneer leaves at 1185, 15 seconds before
 * baron comes at 1200; modes that move one of these times move the other too.
 */
const CLASSIC_RULES: Readonly<ModeRules> = {
  id: 'classic_5v5',
  mapVariant: 'classic_5v5',
  teamSize: 5,
  startingGold: 500,
  startingLevel: 1,
  goldMult: 1,
  xpMult: 1,
  passiveGoldStartSec: 110,
  passiveGoldPer10s: 20.4,
  firstWaveSec: 65,
  waveIntervalSec: 30,
  minionScaleIntervalSec: 90,
  turretFortifyDurationSec: 300,
  openingIntroDurationSec: 10,
  fountainBarrierDurationSec: 15,
  turretHpMult: 1,
  allowRecall: true,
  fountainHeals: true,
  isAramShopLock: false,
  urfMode: false,
  zeroSkillCost: false,
  isCloneMode: false,
  isDoomMode: false,
  isTrainingMode: false,
  isRoyaleMode: false,
  duelWinConditions: false,
  bannedSpells: [],
  smiteCdMult: 1,
  aramMeleeMrBonus: 0,
  maxRespawnSec: 90,
  maxRespawnMult: 1.6,
  dragonFirstSpawnSec: 300,
  baronFirstSpawnSec: 1200,
  pioneerFirstSpawnSec: 480,
  pioneerDespawnSec: 1185,
};

/**
 * Values replace the classic ones and are not multiplied with them. Modes without a mapVariant,
 * such as 'urf' and 'royale', are played on the classic map. The infinite first wave time of
 * 'royale' is one that no match clock reaches.
 */
const MODE_OVERRIDES: ReadonlyMap<string, Partial<ModeRules>> = new Map([
  [
    'classic_1v1',
    {
      mapVariant: 'classic_1v1',
      teamSize: 1,
      turretFortifyDurationSec: 0,
      duelWinConditions: true,
      bannedSpells: ['s_smite', 's_tp'],
    },
  ],
  [
    'classic_3v3',
    {
      mapVariant: 'classic_3v3',
      teamSize: 3,
      startingGold: 600,
      goldMult: 1.25,
      xpMult: 1.25,
      firstWaveSec: 45,
      maxRespawnSec: 55,
      dragonFirstSpawnSec: 240,
      pioneerFirstSpawnSec: 360,
      pioneerDespawnSec: 705,
      baronFirstSpawnSec: 720,
    },
  ],
  [
    'classic_10v10',
    {
      teamSize: 10,
      goldMult: 1.4,
      xpMult: 1.4,
      passiveGoldStartSec: 90,
      passiveGoldPer10s: 30,
      waveIntervalSec: 25,
      minionScaleIntervalSec: 60,
      pioneerFirstSpawnSec: 420,
      pioneerDespawnSec: 885,
      baronFirstSpawnSec: 900,
      maxRespawnSec: 55,
      maxRespawnMult: 1.2,
    },
  ],
  [
    'aram',
    {
      mapVariant: 'aram',
      startingGold: 1400,
      startingLevel: 3,
      goldMult: 1.3,
      xpMult: 1.35,
      passiveGoldStartSec: 0,
      passiveGoldPer10s: 55,
      firstWaveSec: 45,
      waveIntervalSec: 25,
      turretFortifyDurationSec: 0,
      allowRecall: false,
      fountainHeals: false,
      isAramShopLock: true,
      bannedSpells: ['s_smite', 's_tp'],
      aramClarityCd: 144,
      aramMeleeMrBonus: 15,
      maxRespawnSec: 40,
      maxRespawnMult: 1.25,
    },
  ],
  [
    'urf',
    {
      goldMult: 1.5,
      xpMult: 1.5,
      passiveGoldStartSec: 60,
      passiveGoldPer10s: 45,
      firstWaveSec: 60,
      turretFortifyDurationSec: 180,
      urfMode: true,
      zeroSkillCost: true,
      smiteCdMult: 0.5,
      maxRespawnSec: 40,
      maxRespawnMult: 1.25,
      dragonFirstSpawnSec: 210,
      pioneerFirstSpawnSec: 360,
      pioneerDespawnSec: 705,
      baronFirstSpawnSec: 720,
    },
  ],
  [
    'clone',
    {
      startingGold: 650,
      goldMult: 1.15,
      xpMult: 1.15,
      turretHpMult: 1.15,
      isCloneMode: true,
      smiteCdMult: 0.5,
    },
  ],
  ['doom', { goldMult: 1.15, xpMult: 1.15, isDoomMode: true, doomTier: 1 }],
  [
    'training',
    {
      startingGold: 50000,
      openingIntroDurationSec: 0,
      fountainBarrierDurationSec: 0,
      isTrainingMode: true,
    },
  ],
  [
    'royale',
    {
      startingGold: 0,
      startingLevel: 3,
      firstWaveSec: Number.POSITIVE_INFINITY,
      openingIntroDurationSec: 0,
      fountainBarrierDurationSec: 0,
      isRoyaleMode: true,
      allowRecall: false,
    },
  ],
] satisfies [string, Partial<ModeRules>][]);

/** Every mode with its own rules. */
export const MODE_IDS: readonly string[] = [CLASSIC_RULES.id, ...MODE_OVERRIDES.keys()];
