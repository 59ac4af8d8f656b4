/*
 * Supplies wordings for the wider state of the match: a buff running out, late deaths, ward
 * counts, a strong carry, the overall score and recalls. Situations with two voices have an
 * opening table and a second one for the answer, and the second often turns the talk to c.nextObj.
 * The functions are stateless and work purely from the facts in c. The meaning of c.countStr
 * depends on the key: players waiting to respawn in lateDeathCrisisLead, wards in
 * visionControlLead, but the turret score in macroTempoAnalyst, where it goes to turrets() instead
 * of few().
 */
import { and, at, dear, few, own, tally } from '#app/caster/script/en/grammar';
import type { CasterScript } from '#app/caster/script/script';

/** Lines about the state of the match, for quiet periods. */
export const MACRO_LINES: CasterScript['macroLines'] = {
  baronPowerplayAnalyst: [
    (c) =>
      `That Abyssal Dragon is worth ${c.goldText} gold to ${c.team} so far, and ${c.enemyTeam} are still paying.`,
    (c) =>
      `The balance of that Abyssal Dragon reads plus ${c.goldText} for ${c.team}. Every turret ${c.enemyTeam} keep is a win.`,
  ],
  baronPowerplayFemale: [
    (c) => `Just don't fight it, ${dear(c.enemyTeam)}. Sit tight until ${c.team} lose the buff.`,
    (c) => `${c.team} should hurry, because ${c.enemyTeam} are watching that clock too.`,
  ],
  lateDeathCrisisLead: [
    (c) =>
      `${c.clock} in, and ${c.enemyTeam} have ${few(c.countStr)} waiting to respawn! ${c.team} won't get a better shot at ${c.nextObj}!`,
    (c) =>
      `You can't die this late! ${c.enemyTeam} are ${few(c.countStr)} down at ${c.clock}, so who's stopping ${c.team} at ${c.nextObj}?`,
  ],
  visionControlLead: [
    (c) =>
      `${few(c.countStr)} wards for ${c.team}. Their half of the map is lit up next to ${own(c.enemyTeam)}.`,
    (c) =>
      `Somebody's been busy! ${c.team} have ${few(c.countStr)} wards down, and ${c.enemyTeam} walk in the dark.`,
    (c) =>
      `Look at the minimap. With ${few(c.countStr)} wards from ${c.team}, ${c.enemyTeam} are fighting shadows.`,
    (c) => `Time to buy some wards, ${dear(c.enemyTeam)}. ${c.team} have ${few(c.countStr)}.`,
    (c) => `${c.enemyTeam} can't take a step unseen. That's ${few(c.countStr)} wards for ${c.team}.`,
    (c) => `Who turned the lights off on ${c.enemyTeam}? ${c.team} have ${few(c.countStr)} wards out there.`,
  ],
  visionControlFollow: [
    (c) => `Those wards pay off when we get to ${c.nextObj}.`,
    (c) => `You can only fight what you can see, so before ${c.nextObj} this isn't optional.`,
    (c) => `Vision first, bodies second. That's how you take ${c.nextObj}.`,
    (c) => `Cheapest thing in the shop, and it wins you ${c.nextObj}.`,
    (c) => `Sweep first, then talk about ${c.nextObj}.`,
    (c) => `Nobody gets to ${c.nextObj} by surprise, that's what this buys.`,
  ],
  carrySpotlightLead: [
    (c) =>
      `A word on ${own(c.team)} ${c.hero}: ${c.kdaFrag}${and(c.itemName && `with ${c.itemName}`)}. ${c.detail}.`,
    (c) =>
      `${c.hero} is up to ${c.kdaFrag}${and(c.itemName && `${c.itemName} done`)}, and ${c.team} are leaning on that. ${c.detail}.`,
  ],
  carrySpotlightCounter: [
    (c) => `${c.enemyTeam} have to save their stuns for ${c.hero}. Anyone else is a waste.`,
    (c) => `Until they deal with ${c.hero}, fights will be hard for ${c.enemyTeam}.`,
    (c) => `Someone on ${own(c.enemyTeam)} side needs one job, and it's ${c.hero}.`,
  ],
  macroTempoAnalyst: [
    (c) =>
      `${c.clock} on the clock, with ${tally(c.scoreFrag, 'kills')}${turrets(c.countStr)}. ${c.goldPhrase}, and ${c.detail}.`,
    (c) =>
      `Let's zoom out at ${c.clock}. ${c.goldPhrase}, with ${tally(c.scoreFrag, 'kills')}${turrets(c.countStr)}, and ${c.detail}.`,
    (c) =>
      `If you're just joining us, ${c.goldPhrase} after ${c.clock}, with ${tally(c.scoreFrag, 'kills')}${turrets(c.countStr)}. And ${c.detail}.`,
  ],
  macroTempoReply: [
    (c) => `Which means the next big thing is ${c.nextObj}.`,
    (c) => `I bet both teams are thinking about ${c.nextObj}.`,
    (c) => `First to set up for ${c.nextObj} gets to dictate it.`,
    (c) => `So there's no dodging it, ${c.nextObj} is where they meet.`,
  ],
  recallBrief: [
    (c) => `${c.hero} recalls ${at(c.zone)}.`,
    (c) => `Going home, that's ${c.hero} ${at(c.zone)}.`,
    (c) => `${c.hero} has seen enough ${at(c.zone)}, back to base.`,
    (c) => `And there's the recall from ${c.hero} ${at(c.zone)}.`,
  ],
  recallCalm: [
    (c) => `${c.hero} recalls ${at(c.zone)}, ${c.detail}.`,
    (c) => `Time to head home for ${c.hero} ${at(c.zone)}, ${c.detail}.`,
  ],
};

/** Nobody counts turrets before one has fallen. */
function turrets(score: string | number): string {
  // The comparison is with the exact text "0 to 0", so a score written in another form, or a bare
  // number, is spoken even when it means nothing has fallen. "3 to 1" becomes " and 3 to 1 in
  // turrets". The leading space is part of the result because the macroTempoAnalyst templates put
  // this call straight after the kill tally; without it the words would run together, and an empty
  // result leaves the following comma or full stop in place.
  return score === '0 to 0' ? '' : ` and ${score} in turrets`;
}

/**
 * Each entry is a fragment in lower case without a closing mark, so it can follow a colon inside a
 * sentence that brings its own punctuation. An added entry needs the same shape, or the
 * surrounding line gets a capital in the middle or two end marks.
 */
export const TEMPO_ADVICE = [
  "patience, it's a long game",
  'tempo beats kills',
  "when you're ahead, slow down",
  'let them make the first mistake',
];
