import {
  after,
  air,
  bell,
  blip,
  brass,
  buzz,
  crack,
  drum,
  flute,
  grit,
  hiss,
  metal,
  pluck,
  type Recipes,
  rumble,
  run,
  sine,
  thud,
  whistle,
} from '#client/sound/recipes/layers';
import { A3, A4, A5, A6, C6, C7, D3, D4, D5, D6, F5, G4, G5, G6 } from '#client/sound/recipes/pitches';

/** Wards, gold, level-ups, structures and epic monsters. */
// biome-ignore format: a table
export const WORLD_RECIPES: Recipes = {
  ward_place: [crack(900, 0.25), sine([G4, G5], [0.16, 0.16]), ...after(0.08, bell(G6, [0.4, 0.06]))],
  sweeper_activate: [sine([D4, D6], [0.7, 0.14, 0.15]), whistle([800, 3600], [0.7, 0.5, 0.2])],
  sweeper_detect: run(blip, [A6, A6], [0.11, 0.25, 0.22]),
  bush_enter: [hiss([2600, 4200], [0.3, 0.14, 0.04]), ...run(grit, [3600, 5200, 2900], [0.06, 0.12, 0.25])],

  gold_lasthit: run(metal, [2637, 3520], [0.06, 0.55, 0.18]),
  buy_item: [crack(1200, 0.2), ...run(metal, [C7, 2794, 2349, 3136], [0.05, 0.45, 0.14])],
  sell_item: [...run(metal, [3136, 2349, A6], [0.06, 0.4, 0.13]), ...after(0.17, thud(300, [0.14, 0.16]))],
  level_up: [...run(pluck, [D5, F5, G5, A5], [0.06, 0.7, 0.18]), ...after(0.25, bell(D6, [1.3, 0.15]), hiss([6000, 9000], [0.7, 0.04, 0.1]))],
  skill_level_up: [pluck(A5, [0.35, 0.2]), ...after(0.07, bell(D6, [0.55, 0.13]))],
  buff_acquire: [sine([D3, D4], [0.8, 0.2, 0.1]), ...run(bell, [A4, D5, G5], [0.09, 0.9, 0.11])],
  recall_start: [sine([A3, A4], [2, 0.13, 0.5]), sine([D4, D5], [2, 0.09, 0.7]), ...run(bell, [D5, G5, A5], [0.3, 1.2, 0.06])],
  recall_complete: [air([3600, 600], [0.5, 0.35, 0.05]), ...run(bell, [D6, A5, D5], [0.07, 0.9, 0.11])],
  respawn: [metal(D4, [1.6, 0.13]), ...run(flute, [A4, D5, A5], [0.17, 0.3, 0.11])],
  move_click: [sine([900, 620], [0.07, 0.14, 0.002]), crack(2600, 0.05)],
  taunt: run(pluck, [G5, D5, G5, C6], [0.09, 0.3, 0.2]),

  turret_warn: run(buzz, [A5, 622, A5, 622], [0.12, 0.4, 0.26]),
  turret_fire: [crack(1500, 0.3), brass([880, 100], [0.6, 0.24, 0.004]), thud(140, [0.5, 0.32]), whistle([3200, 700], [0.6, 0.6])],
  turret_hit_brick: [crack(1000, 0.45), thud(210, [0.16, 0.2]), ...after(0.05, ...run(grit, [1900, 1400], [0.05, 0.06, 0.3]))],
  turret_plate_fall: [crack(1500, 0.3), ...run(metal, [311, 466], [0.13, 0.6, 0.14]), ...after(0.26, metal(2637, [0.4, 0.08]))],
  tower_fall: [crack(800, 0.5), thud(120, [1.1, 0.42]), rumble([1700, 90], [2.6, 0.8, 0.02]), ...after(0.15, ...run(grit, [900, 1500, 620, 1150, 480], [0.14, 0.2, 0.5]))],
  inhibitor_fall: [crack(4200, 0.35), thud(135, [1, 0.4]), rumble([1500, 100], [2.2, 0.65]), ...run(bell, [C7, G6, D6, A5], [0.1, 0.9, 0.08])],
  nexus_explode: [whistle([400, 5000], [0.5, 1, 0.25]), ...after(0.25, crack(1200, 0.5), thud(105, [2, 0.45]), rumble([3600, 60], [3.6, 0.85]), metal(110, [3, 0.13]), ...run(blip, [3136, 2349, 2794, A6], [0.16, 0.7, 0.05]))],
  dragon_kill: [brass([210, 75], [1.8, 0.22, 0.14]), brass([221, 70], [1.8, 0.16, 0.2]), air([1300, 300], [1.6, 0.6, 0.15]), ...after(0.45, ...drum(0.3), metal(A3, [1.8, 0.12]))],
  baron_kill: [brass([125, 42], [2.6, 0.26, 0.2]), brass([133, 47], [2.6, 0.2, 0.25]), air([800, 160], [2.2, 0.8, 0.2]), ...after(0.6, ...drum(0.36), metal(D3, [2.6, 0.16]))],
};
