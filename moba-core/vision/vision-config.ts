import { describedTable } from '#core/model/described-table';

/** The numbers that the match uses for vision and wards, in map units and seconds. */
const rules = {
  grid: { cell: 100 },
  updateEveryTicks: 3,
  radius: { hero: 1350, minion: 1200, structure: 1095, ward: 900 },
  bush: { closeReveal: 400 },
  stealth: { closeReveal: 700 },
  revealAfterAttackSec: 4.5,
  wards: {
    stealth: { maxPerPlayer: 3, hp: 3 },
    control: { hp: 4 },
    killGold: 30,
  },
};

/**
 * Descriptions only: changing a number here changes nothing in the match. Charges, ranges and durations of wards belong
 * to the items that place them.
 */
const description = {
  grid: { step: 50 },
  wards: {
    stealth: { charges: 2, rechargeSec: 120, lifeBaseSec: 90, lifePerLevelSec: 1.765, placeRange: 600 },
    control: { cost: 75, maxStock: 2, maxOnMapPerPlayer: 1, placeRange: 600 },
    sweep: { radius: 800, durationSec: 10, cooldownSec: 90 },
  },
};

export const VISION_CONFIG = describedTable(rules, description);

export const HERO_VISION_RADIUS = VISION_CONFIG.radius.hero;
export const MINION_VISION_RADIUS = VISION_CONFIG.radius.minion;
export const STRUCTURE_VISION_RADIUS = VISION_CONFIG.radius.structure;
export const WARD_VISION_RADIUS = VISION_CONFIG.radius.ward;
/** How much room a ward needs between walls. */
export const WARD_TERRAIN_RADIUS = 15;
export const CONTROL_WARD_RADIUS = VISION_CONFIG.radius.ward;
export const FARSIGHT_VISION_RADIUS = 500;
/** Vision radius of a farsight ward during its initial pulse. */
export const FARSIGHT_PULSE_RADIUS = 800;
export const NEARSIGHT_RADIUS = 400;
export const FOUNTAIN_VISION_RADIUS = 1500;
export const STEALTH_CLOSE_REVEAL = VISION_CONFIG.stealth.closeReveal;
export const BUSH_CLOSE_REVEAL = VISION_CONFIG.bush.closeReveal;
/** How long a visible unit stays visible after entering a bush. */
export const BUSH_ENTER_GRACE_SEC = 0.15;
/** Revealed bushes up to this number are stored as bits in two words; real maps have fewer. */
export const MASKED_BUSHES = 64;
export const STEALTH_WARD_FADE_SEC = 2;
export const WARD_KILL_GOLD = VISION_CONFIG.wards.killGold;
