/* The names of all short sounds. Files and recipes have the same names. */

const CUE_NAMES = [
  // Basic attack, by weapon
  ...([
    'aa_sword_slash',
    'aa_halberd_sweep',
    'aa_staff_impact',
    'aa_heavy_cleave',
    'aa_claw_rend',
    'aa_bow_release',
    'aa_blowgun_dart',
    'aa_fire_bolt',
    'aa_arcane_orb',
    'aa_wind_fan',
  ] as const),
  // Hit, by element or weapon
  ...([
    'hit_blade',
    'hit_blunt',
    'hit_arrow',
    'hit_fire',
    'hit_ice',
    'hit_lightning',
    'hit_wind',
    'hit_shadow',
    'hit_arcane',
    'hit_heavy',
    'hit_minion_death',
  ] as const),
  // Skill cast, by element
  ...([
    'cast_dash',
    'cast_fire',
    'cast_lightning',
    'cast_wind',
    'cast_shadow',
    'cast_holy',
    'cast_earth',
    'cast_bow',
    'cast_blade',
    'cast_buff',
  ] as const),
  // Ultimate
  ...([
    'ult_impact_slam',
    'ult_solar_arrow',
    'ult_inferno',
    'ult_blade_reforge',
    'ult_tempest',
    'ult_arcane_sanctuary',
    'ult_phantom_charm',
  ] as const),
  // General combat
  ...(['attack_melee', 'attack_ranged', 'attack_crit', 'skill_cast', 'skill_hit', 'skill_ult'] as const),
  // Crowd control
  ...(['cc_stun', 'cc_knockup', 'cc_silence', 'cc_root', 'cc_charm'] as const),
  // Status and defence
  ...([
    'freeze',
    'ice_shatter',
    'shield_gain',
    'shield_hit',
    'shield_break',
    'spell_block',
    'invuln_clang',
    'heal',
    'cleanse',
    'buff_acquire',
  ] as const),
  // Summoner spells
  ...(['flash', 'smite', 'ignite', 'exhaust', 'ghost'] as const),
  // Vision
  ...(['ward_place', 'ward_destroy', 'sweeper_activate', 'sweeper_detect', 'bush_enter'] as const),
  // Economy and progress
  ...([
    'gold_lasthit',
    'buy_item',
    'sell_item',
    'level_up',
    'skill_level_up',
    'recall_start',
    'recall_complete',
    'respawn',
    'move_click',
    'taunt',
  ] as const),
  // Structures and objectives
  ...([
    'turret_warn',
    'turret_fire',
    'turret_hit_brick',
    'turret_plate_fall',
    'tower_fall',
    'inhibitor_fall',
    'nexus_explode',
    'dragon_kill',
    'baron_kill',
    'herald_kill',
  ] as const),
  // Kills and match end
  ...(['kill', 'multikill', 'victory', 'defeat'] as const),
  // Stingers
  ...([
    'stinger_first_blood',
    'stinger_double_kill',
    'stinger_triple_kill',
    'stinger_quadra_kill',
    'stinger_penta_kill',
    'stinger_shutdown',
    'stinger_ace',
    'announcer_loss_toll',
    'announcer_match_horn',
  ] as const),
  // Pings
  ...([
    'ping',
    'ping_danger',
    'ping_retreat',
    'ping_missing',
    'ping_on_my_way',
    'ping_assist',
    'ping_attack',
    'ping_rally',
  ] as const),
  // Interface
  ...([
    'ui_click',
    'ui_hover',
    'ui_error',
    'ui_queue_start',
    'ui_match_found',
    'ui_match_accept',
    'ui_draft_your_turn',
    'ui_draft_ban',
    'ui_draft_lock',
    'ui_countdown_tick',
  ] as const),
];

/**
 * The union is read off the array above, so a name added there is at once a valid cue. The `as
 * const` on each inner list keeps the literal names: a single list without it would widen this
 * type to plain string, and misspelled keys in the tables below would compile.
 */
export type SfxCue = (typeof CUE_NAMES)[number];

/**
 * The same names at run time, when the type no longer exists: normalizeSfxCue() tests free text
 * against this set before the text may pass as a cue.
 */
export const KNOWN_SFX_CUES: ReadonlySet<SfxCue> = new Set(CUE_NAMES);

/** General words, and the ids of spells, items and consumables. */
const SFX_CUE_ALIASES = byMember({
  attack_melee: ['attack', 'melee'],
  attack_ranged: ['ranged'],
  attack_crit: ['crit', 'i_hydra'],
  skill_cast: ['skill', 'cast'],
  skill_ult: ['ult', 'ultimate'],
  skill_hit: ['hit', 'impact'],
  turret_fire: ['turret', 'turret_shot'],
  tower_fall: ['tower_destroy', 'tower_destroyed'],
  dragon_kill: ['dragon'],
  baron_kill: ['baron'],
  herald_kill: ['herald'],
  buy_item: ['buy'],
  sell_item: ['sell'],
  level_up: ['levelup'],
  recall_start: ['recall', 's_tp'],
  ping_danger: ['danger_ping'],
  ping_retreat: ['retreat_ping'],
  ping: ['ping_normal'],
  move_click: ['move'],
  ui_click: ['click'],
  taunt: ['emote'],
  shield_gain: ['shield', 's_barrier', 'i_gargoyle', 'i_locket', 'c_el_iron'],
  ignite: ['s_ignite'],
  flash: ['s_flash', 'i_protobelt'],
  heal: ['s_heal', 's_clarity', 'i_redemption', 'c_hp', 'c_mp'],
  cleanse: ['s_cleanse', 'i_qss', 'i_msci', 'i_mikael'],
  exhaust: ['s_exhaust'],
  ghost: ['s_ghost', 'i_youmuu', 'i_shurelya'],
  smite: ['s_smite'],
  freeze: ['s_snowball', 'i_rand'],
  invuln_clang: ['i_qiankun'],
  hit_shadow: ['i_botrk'],
  aa_sword_slash: ['i_tiamat'],
  cast_buff: ['c_el_sorc', 'c_el_wrath'],
  gold_lasthit: ['gold'],
});

/** The order matters: "multi" contains "ult", and "skill" contains "kill". */
const CUES_BY_WORD: readonly (readonly [RegExp, SfxCue])[] = [
  [/danger|warning/, 'ping_danger'],
  [/retreat/, 'ping_retreat'],
  [/ping/, 'ping'],
  [/multi/, 'multikill'],
  [/ult/, 'skill_ult'],
  [/crit/, 'attack_crit'],
  [/turret/, 'turret_fire'],
  [/tower/, 'tower_fall'],
  [/dragon/, 'dragon_kill'],
  [/baron|hydra/, 'baron_kill'],
  [/skill/, 'skill_cast'],
  [/kill/, 'kill'],
  [/cast/, 'skill_cast'],
  [/hit/, 'skill_hit'],
  [/ranged|arrow|missile/, 'attack_ranged'],
  [/attack/, 'attack_melee'],
];

/**
 * Leads from a specific cue to its general one: 'hit_fire' gives 'skill_hit' and 'ui_error' gives
 * 'ping_retreat'. coarseSfxCue() looks only once, so the key of one group must not be a member of
 * another; none is at present. A cue outside every group, such as 'ice_shatter', has no substitute
 * and needs a recipe of its own to be heard. The compiler checks the keys but not the members,
 * which are plain strings: a misspelled member would just never be found.
 */
const COARSE_CUES = byMember({
  attack_melee: ['aa_sword_slash', 'aa_halberd_sweep', 'aa_staff_impact', 'aa_heavy_cleave', 'aa_claw_rend'],
  attack_ranged: ['aa_bow_release', 'aa_blowgun_dart', 'aa_fire_bolt', 'aa_arcane_orb', 'aa_wind_fan'],
  skill_hit: [
    'hit_blade',
    'hit_blunt',
    'hit_arrow',
    'hit_fire',
    'hit_ice',
    'hit_lightning',
    'hit_wind',
    'hit_shadow',
    'hit_arcane',
    'hit_heavy',
    'hit_minion_death',
    'cc_stun',
    'cc_knockup',
    'cc_silence',
    'cc_root',
  ],
  heal: ['cc_charm'],
  skill_cast: [
    'cast_dash',
    'cast_fire',
    'cast_lightning',
    'cast_wind',
    'cast_shadow',
    'cast_holy',
    'cast_earth',
    'cast_bow',
    'cast_blade',
    'cast_buff',
  ],
  skill_ult: [
    'ult_impact_slam',
    'ult_solar_arrow',
    'ult_inferno',
    'ult_blade_reforge',
    'ult_tempest',
    'ult_arcane_sanctuary',
    'ult_phantom_charm',
  ],
  ping: [
    'ping_missing',
    'ping_on_my_way',
    'ping_assist',
    'ping_attack',
    'ping_rally',
    'ward_place',
    'ui_queue_start',
    'ui_match_accept',
    'ui_draft_your_turn',
    'ui_countdown_tick',
  ],
  shield_break: ['ward_destroy'],
  buy_item: ['gold_lasthit', 'turret_plate_fall'],
  level_up: ['skill_level_up', 'respawn', 'recall_complete', 'buff_acquire'],
  dragon_kill: ['herald_kill'],
  tower_fall: ['inhibitor_fall', 'nexus_explode', 'ui_draft_ban'],
  multikill: [
    'stinger_first_blood',
    'stinger_double_kill',
    'stinger_triple_kill',
    'stinger_quadra_kill',
    'stinger_penta_kill',
    'stinger_shutdown',
    'stinger_ace',
    'announcer_match_horn',
    'ui_match_found',
    'ui_draft_lock',
  ],
  defeat: ['announcer_loss_toll'],
  move_click: ['ui_click', 'ui_hover'],
  ping_retreat: ['ui_error'],
});

/** Signals and melodies must be recognisable by their pitch. All other sounds vary slightly each time. */
export const UNJITTERED_SFX_CUES: ReadonlySet<string> = new Set<SfxCue>([
  'ping',
  'ping_danger',
  'ping_retreat',
  'ping_missing',
  'ping_on_my_way',
  'ping_assist',
  'ping_attack',
  'ping_rally',
  'sweeper_activate',
  'sweeper_detect',
  'level_up',
  'skill_level_up',
  'kill',
  'multikill',
  'stinger_first_blood',
  'stinger_double_kill',
  'stinger_triple_kill',
  'stinger_quadra_kill',
  'stinger_penta_kill',
  'stinger_shutdown',
  'stinger_ace',
  'buff_acquire',
  'inhibitor_fall',
  'nexus_explode',
  'victory',
  'defeat',
  'turret_warn',
  'announcer_loss_toll',
  'announcer_match_horn',
  'ui_match_found',
  'ui_match_accept',
  'ui_draft_your_turn',
  'ui_draft_ban',
  'ui_draft_lock',
  'ui_countdown_tick',
]);

/** Finds the sound that belongs to an informal name. */
export function normalizeSfxCue(name: string | undefined): SfxCue | undefined {
  // Case and outer spaces do not count. A missing name goes through all the lookups below without
  // a match and ends as undefined.
  const word = name?.trim().toLowerCase() ?? '';
  // Exact names must come first, because the word patterns would blur them: 'turret_plate_fall'
  // contains "turret" and would turn into 'turret_fire'.
  if (KNOWN_SFX_CUES.has(word as SfxCue)) return word as SfxCue;
  // Aliases go before the patterns because some contradict them: 'i_hydra' is listed under
  // 'attack_crit', while the pattern for "hydra" would give 'baron_kill'. Among the patterns the
  // first match wins, so 'critical_hit' gives 'attack_crit' and never reaches "hit". The patterns
  // carry no global flag, so test() keeps no position between calls and these shared objects can
  // be reused.
  return SFX_CUE_ALIASES.get(word) ?? CUES_BY_WORD.find(([pattern]) => pattern.test(word))?.[1];
}

/** The general sound that replaces a specific one without a recipe of its own. */
export function coarseSfxCue(cue: SfxCue): SfxCue {
  // A cue without a group comes back unchanged, so the result is a valid cue but not proof of a
  // recipe. SynthesizedCues.play() therefore checks again and stays silent if neither name has
  // one.
  return COARSE_CUES.get(cue) ?? cue;
}

/** The volume setting that applies to a sound. */
export function channelOfCue(cue: string): 'ping' | 'ui' | 'sfx' {
  // Pass the cue that was asked for, not its coarse form. 'ui_error' belongs to 'ui', but its
  // general sound 'ping_retreat' would be put under 'ping'; likewise 'ward_place' is 'sfx'
  // although it can borrow the sound of 'ping'.
  if (cue.startsWith('ping')) return 'ping';
  return cue.startsWith('ui_') ? 'ui' : 'sfx';
}

/**
 * Turns groups that are easy to read into a map that is quick to search. It must stay a function
 * declaration: the tables above call it while the module loads, and a const arrow function would
 * not be initialised yet.
 */
function byMember(groups: Partial<Record<SfxCue, readonly string[]>>): ReadonlyMap<string, SfxCue> {
  // For example, { attack_crit: ['crit', 'i_hydra'] } becomes the pairs 'crit' → 'attack_crit' and
  // 'i_hydra' → 'attack_crit'. If a name stood in two groups, the later group would win without a
  // warning.
  return new Map(
    Object.entries(groups).flatMap(([cue, members]) => members.map((name) => [name, cue as SfxCue] as const)),
  );
}
