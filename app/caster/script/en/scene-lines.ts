/*
 * Turns facts about the hero or heroes on camera into English sentences. Each key holds an array
 * of templates that take one facts object and return a string, so a caller picks a wording and
 * passes in names and numbers. The clauses of the first constant end without a full stop, because
 * the lane lines of the second set a gist between their own words and close the sentence
 * themselves. Facts that may be absent go through `and`, `more` or `farm`, which supply the
 * joining text too. A template therefore puts no space or comma in front of `and` and `more`.
 */
import { a, and, at, counted, few, own, tally } from '#app/caster/script/en/grammar';
import type { CasterScript } from '#app/caster/script/script';

/**
 * Splits the keys of `sceneLines` between the two constants: `Pick` demands exactly these keys
 * from the first, and `Omit` demands the rest from the second. A key added to the script type but
 * named here by nobody becomes a compile error in SCENE_LINES until it has lines. Moving a key
 * means changing this union and the place of its bank together. If `cmp_wave` were dropped here,
 * SCENE_CLAUSES would reject it as an unknown property and SCENE_LINES would report it as missing.
 */
type Clauses = 'cmp_hp' | 'cmp_lvl' | 'cmp_cs' | 'cmp_wave' | 'cmp_footsie';

/** Comparisons of two heroes, used inside the first lines below. */
export const SCENE_CLAUSES: Pick<CasterScript['sceneLines'], Clauses> = {
  cmp_hp: [
    (c) => `${c.hero} is healthier, ${c.other} has ${c.hpPct}% left`,
    (c) => `${c.other} is down to ${c.hpPct}%, so ${c.hero} has the upper hand`,
    (c) => `the health bars favor ${c.hero}, with ${c.other} on ${c.hpPct}%`,
    (c) => `at ${c.hpPct}% ${c.other} has to give ${c.hero} some room`,
  ],
  cmp_lvl: [
    (c) => `${c.hero} reached level ${c.level} first`,
    (c) => `${c.hero} has the level lead at ${c.level}`,
    (c) => `levels go to ${c.hero}, already ${c.level}`,
  ],
  cmp_cs: [
    (c) => `${c.hero} is ${few(c.lead)} up in CS with ${c.cs}`,
    (c) => `it's ${c.cs} CS for ${c.hero}, ${few(c.lead)} clear`,
    (c) => `the farm goes to ${c.hero}, ${few(c.lead)} ahead with ${c.cs}`,
  ],
  cmp_wave: [
    (c) => `${own(c.team)} wave is crashing in, ${counted(c.count, 'minion')} strong`,
    (c) => `${c.team} have the push with ${counted(c.count, 'minion')}`,
    (c) => `it's ${counted(c.count, 'minion')} on the march for ${c.team}`,
  ],
  cmp_footsie: [
    (c) => `they're both level ${c.level}, both testing the distance`,
    (c) => `it's level ${c.level} on level ${c.level}, and nobody takes the extra step`,
    (c) => `neither has the edge at level ${c.level}, so it's all footwork`,
  ],
};

/** Lines about what the camera shows: two heroes, or what a single hero is doing. */
export const SCENE_LINES: Omit<CasterScript['sceneLines'], Clauses> = {
  cmp_lane_st: [
    (c) => `Our tale turns to ${c.zone}, where ${c.hero}, ${c.epithet}, meets ${c.other}. ${c.gist}.`,
    (c) => `Two roads, one story. ${at(c.zone)} it is ${c.hero} against ${c.other}, and ${c.gist}.`,
    (c) => `On a narrow path ${at(c.zone)} ${c.hero} and ${c.other} meet, and ${c.gist}.`,
  ],
  cmp_lane_tc: [
    (c) => `Matchup ${at(c.zone)}, ${c.hero} into ${c.other}: ${c.gist}.`,
    (c) => `Breaking down ${c.hero} and ${c.other} ${at(c.zone)}, ${c.gist}.`,
    (c) => `Details matter ${at(c.zone)}. ${c.hero} against ${c.other}, ${c.gist}.`,
  ],
  cmp_lane_tr: [
    (c) => `We've got ${c.hero} and ${c.other} ${at(c.zone)}, and ${c.gist}.`,
    (c) => `Let's look at ${c.zone}. ${c.hero} runs into ${c.other}, ${c.gist}.`,
    (c) => `${c.hero} and ${c.other} are having a little war ${at(c.zone)}, ${c.gist}.`,
    (c) => `On screen now, ${c.hero} up against ${c.other} ${at(c.zone)}. ${c.gist}.`,
    (c) => `${c.other} has ${c.hero} to worry about ${at(c.zone)}, and ${c.gist}.`,
  ],
  cmp_f_jg: [
    (c) => `${c.hero} isn't far from ${c.zone}, so don't push too far up.`,
    (c) => `Heads up, don't go too deep. That's ${c.hero}, the jungler, near ${c.zone}.`,
  ],
  cmp_f_mac: [
    (c) => `${tally(c.score, 'kills')}, ${c.goldPhrase}, and whoever wins ${c.zone} gets to move first.`,
    (c) =>
      `As it stands ${c.goldPhrase}, with ${tally(c.score, 'kills')}, but a win ${at(c.zone)} opens up the map.`,
  ],
  duelBrief: [
    (c) => `${c.hero} lines up against ${c.other} ${at(c.zone)}.`,
    (c) => `${c.hero} and ${c.other}, both ${at(c.zone)}. Who goes first?`,
    (c) => `We'll stay ${at(c.zone)} with ${c.hero} and ${c.other}.`,
    (c) => `If ${c.other} wants through ${at(c.zone)}, there's ${c.hero} to ask.`,
    (c) => `${c.hero} and ${c.other}, a few steps apart ${at(c.zone)}, waiting for a mistake.`,
    (c) => `I like this pairing ${at(c.zone)}, ${c.hero} into ${c.other}.`,
    (c) => `Nobody is closer right now than ${c.hero} and ${c.other} ${at(c.zone)}.`,
    (c) => `${c.hero} stares at ${c.other} ${at(c.zone)}. ${c.other} stares back.`,
    (c) => `Over to ${c.zone} first, where ${c.hero} faces ${c.other}.`,
  ],
  duelHurtBrief: [
    (c) => `${c.hero} meets ${c.other} ${at(c.zone)} with ${c.hpPct}% health.`,
    (c) => `On ${c.hpPct}%, ${c.hero} is looking straight at ${c.other} ${at(c.zone)}.`,
    (c) => `Quick health check ${at(c.zone)}: ${c.hero} ${c.hpPct}%, with ${c.other} next door.`,
  ],
  soloLevelBrief: [
    (c) => `${c.hero} is level ${c.level}, currently ${at(c.zone)}.`,
    (c) => `Here's ${c.hero} ${at(c.zone)}, level ${c.level}.`,
    (c) => `Level ${c.level} for ${c.hero}, who's passing time ${at(c.zone)}.`,
  ],
  soloFarmBrief: [
    (c) => `${c.hero} shows up ${at(c.zone)} with ${c.cs} CS.`,
    (c) => `${c.cs} CS by now for ${c.hero} ${at(c.zone)}.`,
    (c) => `Farm report ${at(c.zone)}: ${c.hero}, ${c.cs}.`,
  ],
  soloHurtBrief: [
    (c) => `Look at ${own(c.hero)} health ${at(c.zone)}, ${c.hpPct}%.`,
    (c) => `${c.hero} has been better, ${c.hpPct}% health ${at(c.zone)}.`,
  ],
  soloHeadingBrief: [
    (c) => `${c.hero} leaves ${c.zone} and heads for ${c.heading}.`,
    (c) => `On the move from ${c.zone}, ${c.hero}, toward ${c.heading}.`,
    (c) => `Next stop for ${c.hero} after ${c.zone}: ${c.heading}.`,
  ],
  soloBushBrief: [
    (c) => `${c.hero} slips into a bush ${at(c.zone)}. Got a ward?`,
    (c) => `A bush ${at(c.zone)} just gained ${a(c.hero)}. Mind the vision.`,
  ],
  solo_low: [
    (c) => `${c.hero} has ${c.hpPct}% left, time to play it safe.`,
    (c) => `On ${c.hpPct}% every step counts for ${c.hero}.`,
    (c) => `Not looking great for ${c.hero}, ${c.hpPct}%. No heroics, please.`,
  ],
  solo_hot: [
    (c) =>
      `${own(c.team)} ${c.hero} is ${c.kills} and ${c.deaths}${and(c.item && `with ${c.item}`)}!${more(c.cue)}`,
    (c) =>
      `At ${c.kills} and ${c.deaths}${and(c.item && `${c.item} in hand`)}, ${c.hero} is ${own(c.team)} ace!${more(c.cue)}`,
  ],
  solo_clr: [
    (c) =>
      `${c.hero} deals with ${few(c.count)} minions ${at(c.zone)}, level ${c.level}, ${c.cs} CS${and(c.kit && `all thanks to ${c.kit}`)}.`,
    (c) =>
      `${few(c.count)} minions line up ${at(c.zone)} for ${c.hero}, level ${c.level}, ${c.cs} CS${and(c.kit && `with ${c.kit}`)}.`,
    (c) =>
      `Level ${c.level} ${c.hero} tidies up ${few(c.count)} minions ${at(c.zone)}, ${c.cs} CS${and(c.kit && `so beware of ${c.kit}`)}.`,
    (c) =>
      `Nobody's bothering ${c.hero} ${at(c.zone)}, so that's ${few(c.count)} free minions. Level ${c.level}, ${c.cs} CS${and(c.kit && `and ${c.kit}`)}.`,
  ],
  solo_psh: [
    (c) => `${c.hero} brings ${few(c.count)} minions along ${at(c.zone)}, level ${c.level}, ${c.cs} CS.`,
    (c) =>
      `With ${few(c.count)} minions for company, level ${c.level} ${c.hero} keeps pushing ${at(c.zone)}, ${c.cs} CS.`,
    (c) =>
      `That wave ${at(c.zone)} belongs to ${c.hero}, ${few(c.count)} strong. Level ${c.level}, ${c.cs} CS on the counter.`,
  ],
  solo_jg_inv: [
    (c) =>
      `${c.cs ? `${c.cs} CS isn't` : "The lane isn't"} enough for ${c.hero}, who goes shopping in the enemy jungle at level ${c.level}.`,
    (c) => `${c.hero} pops over to the neighbors' jungle. Level ${c.level}, ${farm(c.cs)}, no shame.`,
  ],
  solo_jg: [
    (c) => `${c.hero} ${c.route}, level ${c.level}, ${farm(c.cs)}.`,
    (c) => `Follow the path: level ${c.level} ${c.hero} ${c.route}, ${farm(c.cs)}.`,
    (c) => `Level ${c.level} now, ${farm(c.cs)}, and ${c.hero} ${c.route}.`,
  ],
  solo_riv: [
    (c) => `${c.hero} wanders the river, and brings ${c.kit}.`,
    (c) => `Looking for something in the river, ${c.hero}. Beware of ${c.kit}.`,
    (c) => `${c.hero} drifts into the river with ${c.kit} at the ready.`,
  ],
};

/**
 * Appends a further sentence to one that has already been closed. The space belongs to the result,
 * so a template writes `!${more(c.cue)}` with nothing in between, and an absent cue leaves the
 * line ending on its exclamation mark. The text must bring its own end mark, since none is added
 * here. With the cue "Watch out." a line ends in "! Watch out.", while undefined and an empty
 * string both add nothing. This differs from `and`, which continues the same sentence with a
 * clause.
 */
function more(sentence: string | number | undefined): string {
  return sentence ? ` ${sentence}` : '';
}

/**
 * Words a CS count so that a hero without any still gets a natural phrase. The number 0 and an
 * empty string both count as nothing farmed: `farm(42)` gives "42 CS" and `farm(0)` gives "nothing
 * farmed yet". The result has no punctuation, because the jungle lines use it both between commas
 * and right before the full stop. The first `solo_jg_inv` wording tests `c.cs` itself instead,
 * since this phrase would not fit in front of "isn't enough".
 */
function farm(cs: string | number): string {
  return cs ? `${cs} CS` : 'nothing farmed yet';
}
