/*
 * Gives the skills of heroes and the spells that belong to no hero their glyphs and two colours. A
 * key in SKILLS is the id of a hero plus a suffix, and every hero has the same five: `_P`, `_Q`,
 * `_W`, `_E` and `_R`. Ids may contain underscores themselves, so the suffix starts at the last
 * one: `aeria_frost_archer_Q` belongs to `aeria_frost_archer`, not to `aeria`. Within a hero no
 * glyph repeats, but a pair of colours can, as 'frost' and 'teal' do for that hero's `_Q` and
 * `_E`.
 */
import type { IconTable } from '../icon-row.ts';

/** The skills of a hero have related colours, but different shapes and shades. */
export const SKILLS: IconTable = {
  pk_jianxian_P: ['meditation', 'jade', 'blood'],
  pk_jianxian_Q: ['sparkling-sabre', 'steel', 'blood'],
  pk_jianxian_W: ['shield-echoes', 'gold', 'blood'],
  pk_jianxian_E: ['spinning-sword', 'rose', 'blood'],
  pk_jianxian_R: ['zeus-sword', 'gold', 'fire'],

  vagner_P: ['concentration-orb', 'violet', 'night'],
  vagner_Q: ['fire-spell-cast', 'fire', 'violet'],
  vagner_W: ['fire-shield', 'gold', 'violet'],
  vagner_E: ['fire-ring', 'fire', 'blood'],
  vagner_R: ['magic-portal', 'frost', 'violet'],

  lyra_P: ['star-swirl', 'frost', 'night'],
  lyra_Q: ['falling-star', 'gold', 'azure'],
  lyra_W: ['spinning-ribbons', 'rose', 'night'],
  lyra_E: ['spider-web', 'frost', 'azure'],
  lyra_R: ['angel-wings', 'gold', 'night'],

  libai_P: ['lotus', 'jade', 'teal'],
  libai_Q: ['falcon-moon', 'pearl', 'night'],
  libai_W: ['quick-slash', 'pearl', 'teal'],
  libai_E: ['two-shadows', 'teal', 'night'],
  libai_R: ['sword-array', 'frost', 'teal'],

  aeria_frost_archer_P: ['snowflake-2', 'frost', 'night'],
  aeria_frost_archer_Q: ['high-shot', 'frost', 'teal'],
  aeria_frost_archer_W: ['striking-arrows', 'pearl', 'azure'],
  aeria_frost_archer_E: ['wind-hole', 'frost', 'teal'],
  aeria_frost_archer_R: ['frozen-arrow', 'frost', 'azure'],

  valeria_hex_sheriff_P: ['eye-target', 'gold', 'teal'],
  valeria_hex_sheriff_Q: ['supersonic-bullet', 'frost', 'azure'],
  valeria_hex_sheriff_W: ['wolf-trap', 'amber', 'night'],
  valeria_hex_sheriff_E: ['fishing-net', 'pearl', 'teal'],
  valeria_hex_sheriff_R: ['lightning-bow', 'gold', 'azure'],

  agis_P: ['energy-tank', 'frost', 'teal'],
  agis_Q: ['robot-grab', 'gold', 'teal'],
  agis_W: ['energy-shield', 'frost', 'azure'],
  agis_E: ['magnet-blast', 'amber', 'teal'],
  agis_R: ['lightning-dome', 'jade', 'azure'],

  orik_P: ['burning-embers', 'fire', 'earth'],
  orik_Q: ['fire-wave', 'fire', 'blood'],
  orik_W: ['hammer-drop', 'steel', 'fire'],
  orik_E: ['furnace', 'amber', 'earth'],
  orik_R: ['eruption', 'gold', 'blood'],

  kazar_P: ['rune-stone', 'frost', 'violet'],
  kazar_Q: ['lightning-helix', 'gold', 'violet'],
  kazar_W: ['circle-cage', 'frost', 'night'],
  kazar_E: ['magic-palm', 'violet', 'azure'],
  kazar_R: ['obelisk', 'gold', 'night'],

  vespera_P: ['mirror-mirror', 'pearl', 'violet'],
  vespera_Q: ['shattered-glass', 'rose', 'violet'],
  vespera_W: ['shadow-follower', 'violet', 'night'],
  vespera_E: ['andromeda-chain', 'gold', 'violet'],
  vespera_R: ['crystal-eye', 'rose', 'night'],

  kazim_P: ['crenulated-shield', 'bronze', 'earth'],
  kazim_Q: ['earth-crack', 'amber', 'earth'],
  kazim_W: ['shield-bash', 'steel', 'amber'],
  kazim_E: ['quake-stomp', 'gold', 'earth'],
  kazim_R: ['charging-bull', 'amber', 'blood'],

  wukong_jade_P: ['monkey', 'gold', 'jade'],
  wukong_jade_Q: ['bo', 'gold', 'blood'],
  wukong_jade_W: ['acrobatic', 'jade', 'teal'],
  wukong_jade_E: ['fluffy-cloud', 'gold', 'azure'],
  wukong_jade_R: ['tornado-discs', 'gold', 'fire'],

  lan_zephyr_P: ['wing-cloak', 'teal', 'night'],
  lan_zephyr_Q: ['wind-slap', 'pearl', 'teal'],
  lan_zephyr_W: ['whirlwind', 'jade', 'azure'],
  lan_zephyr_E: ['running-ninja', 'frost', 'teal'],
  lan_zephyr_R: ['tornado', 'pearl', 'azure'],
};

/**
 * Keys here name the spell alone, without a hero, so one row serves whoever carries it.
 * `act_recall` has its own prefix; code that filters on `s_` will pass over it. It shares 'frost'
 * and 'azure' with `s_clarity`, which leaves the glyph to separate the two. The digit in
 * 'snowflake-1' is part of the glyph's name: 'snowflake-2' is another glyph, used by
 * `aeria_frost_archer_P` in SKILLS.
 */
export const SPELLS: IconTable = {
  s_flash: ['blink-star', 'gold', 'amber'],
  s_ignite: ['flame', 'fire', 'blood'],
  s_tp: ['teleport', 'rose', 'violet'],
  s_heal: ['health-normal', 'leaf', 'jade'],
  s_barrier: ['bell-shield', 'gold', 'earth'],
  s_exhaust: ['oppression', 'amber', 'earth'],
  s_cleanse: ['sparkles', 'pearl', 'teal'],
  s_ghost: ['sprint', 'frost', 'teal'],
  s_smite: ['focused-lightning', 'gold', 'fire'],
  s_clarity: ['water-drop', 'frost', 'azure'],
  s_snowball: ['snowflake-1', 'pearl', 'azure'],
  act_recall: ['pagoda', 'frost', 'azure'],
};
