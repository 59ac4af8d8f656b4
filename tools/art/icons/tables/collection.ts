/*
 * Assigns a glyph and colours to the keys of game icons, in one constant table per area of the
 * game. A row starts with the name of the glyph, followed by one colour name or two; IconTable
 * accepts both lengths, and WORLD_GOODS mixes them. Nothing is computed here. A glyph doesn't
 * identify an icon, because tables reuse it: 'crossed-swords' serves `kill`, `menu_battle` and
 * three medals. The key does that, so renaming a key breaks any lookup that still uses the old
 * string.
 */
import type { IconTable } from '../icon-row.ts';

/**
 * Rows here carry a glyph and two colours. `hero_fragment` and `exp_double_card` both use 'frost'
 * and 'azure', so the glyph alone tells them apart; the same holds for `hero_trial_card` and
 * `sect_crest_1` with 'gold' and 'azure'. A new row needs a glyph that its colour twins don't use.
 */
export const BAG: IconTable = {
  hero_choice_pack: ['present', 'gold', 'blood'],
  spirit_chest: ['locked-chest', 'gold', 'teal'],
  exp_double_card: ['book-aura', 'frost', 'azure'],
  gold_double_card: ['two-coins', 'gold', 'amber'],
  rename_scroll: ['quill-ink', 'pearl', 'earth'],
  forget_potion: ['magic-potion', 'jade', 'violet'],
  hero_fragment: ['shatter', 'frost', 'azure'],
  skin_fragment: ['robe', 'rose', 'violet'],
  honor_crystal: ['floating-crystal', 'gold', 'violet'],
  draw_voucher: ['ticket', 'gold', 'blood'],
  honor_points: ['star-medal', 'gold', 'night'],
  skin_trial_card: ['duality-mask', 'rose', 'night'],
  hero_trial_card: ['swordman', 'gold', 'azure'],
  sect_crest_1: ['sea-dragon', 'gold', 'azure'],
  sect_crest_2: ['tiger-head', 'pearl', 'amber'],
  sect_crest_3: ['eagle-emblem', 'gold', 'blood'],
  sect_crest_4: ['tortoise', 'jade', 'night'],
  sect_crest_5: ['swords-emblem', 'steel', 'teal'],
  sect_crest_6: ['lotus-flower', 'rose', 'violet'],
};

/** Materials, brews and equipment of the open world. */
export const WORLD_GOODS: IconTable = {
  spirit_herb: ['herbs-bundle', 'leaf'],
  demon_core: ['dragon-orb', 'rose', 'violet'],
  star_iron: ['fragmented-meteor', 'steel', 'night'],
  jade_essence: ['gems', 'jade', 'teal'],
  qi_elixir: ['round-potion', 'jade', 'leaf'],
  breakthrough_pill: ['potion-ball', 'amber', 'fire'],
  golden_pill: ['concentration-orb', 'gold', 'blood'],
  frost_sword: ['shining-sword', 'frost', 'azure'],
  bagua_mirror: ['mirror-mirror', 'gold', 'teal'],
  taiji_charm: ['yin-yang', 'pearl', 'violet'],
};

/**
 * The five `gift_` rows differ from each other in colour, and so do the five `rel_` rows. The two
 * groups overlap, though: 'frost', 'rose' and 'jade' occur in both.
 */
export const SOCIAL: IconTable = {
  gift_spirit_dew: ['dew', 'frost'],
  gift_immortal_lotus: ['lotus', 'rose'],
  gift_jade_pendant: ['gem-pendant', 'jade'],
  gift_phoenix_lantern: ['round-lantern', 'fire'],
  gift_oath_seal: ['wax-seal', 'gold'],
  rel_dao_partner: ['nested-hearts', 'rose'],
  rel_sworn_sibling: ['shaking-hands', 'amber'],
  rel_confidant: ['harp', 'frost'],
  rel_mentor: ['wisdom', 'violet'],
  rel_fellow_disciple: ['three-friends', 'jade'],
};

/**
 * These keys begin with a capital, unlike those of the other tables in this module. Property
 * lookup is case-sensitive, so 'Tank' finds the steel shield and 'tank' finds nothing.
 */
export const ROLES: IconTable = {
  Fighter: ['axe-sword', 'amber'],
  Assassin: ['daggers', 'violet'],
  Mage: ['fire-spell-cast', 'azure'],
  Marksman: ['high-shot', 'leaf'],
  Tank: ['bordered-shield', 'steel'],
  Support: ['lotus', 'jade'],
};

/**
 * In the row `gold`, the key names the icon while the last entry names a colour. Its contents
 * equal those of `currency_spirit_stone` in INTERFACE, so a change to one picture doesn't reach
 * the other by itself.
 */
export const OBJECTIVES: IconTable = {
  lane_top: ['lane-top', 'gold'],
  lane_jungle: ['three-leaves', 'leaf'],
  lane_mid: ['lane-mid', 'frost'],
  lane_bot: ['lane-bottom', 'rose'],
  lane_sup: ['winged-shield', 'violet'],
  tower: ['white-tower', 'steel'],
  inhibitor: ['crystal-shrine', 'frost'],
  nexus: ['floating-crystal', 'azure'],
  dragon: ['sea-dragon', 'amber'],
  elder: ['double-dragon', 'fire'],
  herald: ['spiked-shell', 'rose'],
  baron: ['daemon-skull', 'violet'],
  minion: ['light-helm', 'steel'],
  ward: ['semi-closed-eye', 'leaf'],
  kill: ['crossed-swords', 'gold'],
  gold: ['two-coins', 'gold'],
  thumbs_up: ['thumb-up', 'gold'],
};

/**
 * The last three medals share one glyph, which leaves their colours to carry the whole difference.
 * Keep those three colour pairs distinct.
 */
export const MEDALS: IconTable = {
  medal_mvp: ['crown', 'gold', 'blood'],
  medal_svp: ['round-star', 'pearl', 'violet'],
  medal_gold: ['crossed-swords', 'gold', 'amber'],
  medal_silver: ['crossed-swords', 'steel', 'azure'],
  medal_bronze: ['crossed-swords', 'bronze', 'earth'],
};

/** Currencies, and the emblems of the screens that players can open. */
export const INTERFACE: IconTable = {
  currency_spirit_stone: ['two-coins', 'gold'],
  currency_jade: ['cut-diamond', 'frost'],
  currency_coupon: ['ticket', 'amber'],
  currency_dust: ['powder', 'violet'],
  /** Pays for a support's wave command. */
  spirit_power: ['energise', 'azure'],
  hud_attack: ['broadsword', 'gold'],
  hud_speaker: ['speaker', 'pearl'],
  hud_microphone: ['old-microphone', 'pearl'],
  hud_expand: ['expand', 'pearl'],
  hud_shrink: ['contract', 'pearl'],
  hud_lock: ['padlock', 'steel'],
  shop_pouch: ['swap-bag', 'gold'],
  experience: ['book-aura', 'azure'],
  chest_closed: ['locked-chest', 'gold'],
  chest_open: ['open-treasure-chest', 'gold'],

  menu_battle: ['crossed-swords', 'gold'],
  menu_ranked: ['laurels-trophy', 'gold'],
  menu_adventure: ['mountain-road', 'gold'],
  menu_world: ['treasure-map', 'gold'],
  menu_training: ['archery-target', 'gold'],
  menu_heroes: ['samurai-helmet', 'gold'],
  menu_skins: ['robe', 'gold'],
  menu_inscriptions: ['rune-stone', 'gold'],
  menu_bag: ['knapsack', 'gold'],
  menu_store: ['swap-bag', 'gold'],
  menu_events: ['round-lantern', 'gold'],
  menu_rewards: ['present', 'gold'],
  menu_sect: ['pagoda', 'gold'],
  menu_friends: ['three-friends', 'gold'],
  menu_watch: ['crystal-ball', 'gold'],
  menu_notices: ['gong', 'gold'],
};

/**
 * Both sides have the same six suffixes, so a new kind of soldier needs a row under `blue_` and
 * one under `red_`. Colour doesn't reveal the side, since both mages are 'gold'; the glyphs do,
 * and no glyph occurs on both sides.
 */
export const SOLDIERS: IconTable = {
  blue_melee: ['shield-bash', 'steel'],
  blue_ranged: ['flying-dagger', 'frost'],
  blue_mage: ['asian-lantern', 'gold'],
  blue_healer: ['meditation', 'jade'],
  blue_cannon: ['catapult', 'azure'],
  blue_warlord: ['samurai-helmet', 'amber'],
  red_melee: ['minotaur', 'bronze'],
  red_ranged: ['ninja-head', 'rose'],
  red_mage: ['fox-head', 'gold'],
  red_healer: ['cauldron', 'leaf'],
  red_cannon: ['siege-ram', 'fire'],
  red_warlord: ['oni', 'blood'],
};
