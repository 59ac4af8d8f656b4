/*
 * Describes the signals for the player as lists of layers, which are data until something calls
 * their play method. Each layer carries its own start time: layers listed side by side begin
 * together, run spaces notes by a fixed step, and after delays whole groups, also when nested. The
 * table is built while the module loads, so the climbing notes must be defined above it. Its type
 * allows cues to be absent, so a lookup can come back undefined.
 */
import {
  after,
  air,
  bell,
  blip,
  buzz,
  crack,
  drum,
  flute,
  hiss,
  horn,
  type Layer,
  metal,
  pluck,
  type Recipes,
  run,
  sine,
  thud,
  triangle,
} from '#client/sound/recipes/layers';
import {
  A3,
  A4,
  A5,
  A6,
  C4,
  C5,
  C6,
  D3,
  D4,
  D5,
  D6,
  D7,
  F5,
  F6,
  G3,
  G4,
  G5,
  G6,
} from '#client/sound/recipes/pitches';

/** Each further kill of a series adds a higher note. */
const CLIMB = [D5, F5, G5, A5, D6];

/**
 * For a count of 3, D5, F5 and G5 are plucked at 0, 0.1 and 0.2 seconds over a first drum. At 0.3
 * seconds a second drum follows, with a horn at 392 Hz for 1.55 seconds and metal at 783.99 Hz.
 */
function killsInARow(count: number): Layer[] {
  // The count must be from 1 to 5. With 0 there would be no top note to derive the horn from, and
  // beyond 5 no notes are left to add.
  const notes = CLIMB.slice(0, count);
  // The highest note of the series is repeated by the metal, and an octave lower by the horn, so
  // the ending rises with the count.
  const top = notes.at(-1)!;
  return [
    ...drum(0.3),
    ...run(pluck, notes, [0.1, 0.7, 0.2]),
    ...after(0.1 * count, ...drum(0.34), horn(top / 2, [0.8 + 0.25 * count, 0.15]), metal(top, [1.5, 0.1])),
  ];
}

/**
 * Sounds that inform the player: short melodies, pings and the interface. Good news has rising notes, bad
 * news falling ones.
 */
// biome-ignore format: a table
export const SIGNAL_RECIPES: Recipes = {
  kill: [...drum(0.36), metal(A4, [1, 0.13]), ...after(0.1, pluck(A5, [0.7, 0.18]))],
  multikill: [...drum(0.34), ...run(horn, [D4, A4, D5], [0.12, 0.9, 0.14])],
  stinger_first_blood: [...drum(0.36), metal(D3, [2.2, 0.18]), ...after(0.2, ...drum(0.3), horn(D4, [1.5, 0.15]), horn(A4, [1.5, 0.12]))],
  stinger_double_kill: killsInARow(2),
  stinger_triple_kill: killsInARow(3),
  stinger_quadra_kill: killsInARow(4),
  stinger_penta_kill: [...killsInARow(5), ...after(0.5, metal(D3, [2.8, 0.16]), hiss([5000, 8000], [1.8, 0.08]))],
  stinger_shutdown: [air([5000, 700], [0.25, 0.5, 0.08]), ...after(0.1, ...drum(0.4), metal(G3, [1.4, 0.16]), horn(G4, [0.8, 0.14]))],
  stinger_ace: [...drum(0.3), ...after(0.14, ...drum(0.3)), ...after(0.28, ...drum(0.34), metal(D4, [2.2, 0.14]), ...run(horn, [A3, D4, A4], [0.03, 1.8, 0.1]))],
  announcer_loss_toll: [metal(A3, [2, 0.22]), ...after(0.3, metal(155.56, [2.2, 0.22]))],
  announcer_match_horn: [...drum(0.3), horn(D3, [1.4, 0.2]), ...after(0.4, horn(A3, [2.6, 0.22]), horn(D4, [2.6, 0.12]))],
  victory: [...drum(0.32), ...run(pluck, [440, 554, 659, 880], [0.12, 1, 0.18]), ...after(0.5, ...drum(0.34), metal(A3, [3.2, 0.14]), ...run(horn, [A3, 329.63, A4], [0.02, 3, 0.09]), flute(A5, [1.6, 0.09]))],
  defeat: [...run(pluck, [392, 349, 311, 261], [0.12, 1.3, 0.2]), ...after(0.5, thud(100, [1.2, 0.3]), metal(130.81, [3.2, 0.2]), flute(C4, [1.8, 0.1]))],

  ping: [bell(D6, [1, 0.28]), blip(D7, [0.8, 0.17])],
  ping_danger: run(buzz, [988, 988, 988], [0.1, 0.28, 0.28]),
  ping_retreat: run(blip, [C6, G5, D5], [0.09, 0.3, 0.28]),
  ping_missing: [blip(G5, [0.2, 0.32]), ...after(0.13, triangle([D5, G6], [0.45, 0.32, 0.04]))],
  ping_on_my_way: run(blip, [D5, G5, C6], [0.065, 0.25, 0.3]),
  ping_assist: run(bell, [A5, D6, A5, D6], [0.1, 0.4, 0.22]),
  ping_attack: [crack(3600, 0.2), ...run(metal, [A5, F6], [0.08, 0.45, 0.16])],
  ping_rally: run(horn, [G4, G4, C5], [0.13, 0.45, 0.24]),

  ui_click: [sine([1250, 880], [0.09, 0.24, 0.002]), crack(2800, 0.08)],
  ui_error: run(buzz, [A3, 165], [0.09, 0.2, 0.16]),
  ui_queue_start: run(pluck, [G4, C5, G5], [0.08, 0.7, 0.22]),
  ui_match_found: [...drum(0.36), metal(G3, [2.4, 0.18]), ...after(0.12, ...run(bell, [G5, C6, G6], [0.12, 1.2, 0.13]))],
  ui_match_accept: [thud(220, [0.25, 0.25]), ...run(bell, [C5, G5], [0.08, 0.8, 0.17])],
  ui_draft_your_turn: [...drum(0.25), ...run(bell, [A5, D6, A6], [0.12, 0.9, 0.15])],
  ui_draft_ban: [air([4200, 600], [0.22, 0.5, 0.05]), ...after(0.06, thud(140, [0.6, 0.42]), metal(155.56, [0.9, 0.14]))],
  ui_draft_lock: [crack(1800, 0.3), ...drum(0.34), ...after(0.05, metal(D5, [1.2, 0.15]), pluck(A5, [0.8, 0.12]))],
  ui_countdown_tick: [sine([A5, 830], [0.16, 0.3, 0.002]), crack(1700, 0.18)],
};
