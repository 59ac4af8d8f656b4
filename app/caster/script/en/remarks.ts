/*
 * Produces one-off remarks, callbacks to earlier statements, payoffs for earlier warnings and a
 * plan for each phase of the match. Most entries are functions that fit facts into one fixed
 * sentence; some wrap a sentence that is already finished, and a few are constant strings. Because
 * of this, punctuation is shared between template and fact: a fact followed by a mark in the
 * template must come without one, and a fact followed by a space and a new sentence must bring its
 * own. Nothing is stored between calls, so references to the past rest entirely on the facts
 * passed in.
 */
import {
  at,
  counted,
  few,
  fewOrNone,
  lasting,
  ordinal,
  own,
  rounded,
  times,
} from '#app/caster/script/en/grammar';
import type { CasterScript } from '#app/caster/script/script';

/** Lines with only one wording, and sentences built around another line. */
export const REMARKS: CasterScript['remarks'] = {
  // Set pieces
  welcome: (c) => `Hello and welcome, everybody! On the blue side, ${c.blue}! On the red side, ${c.red}!`,
  introduction: "I'm Lingxi, here with Xuanxiao and Moyuan, and we'll be with you all the way.",
  lineUp: (c) =>
    `${c.team} bring ${listOf(c.heroes)}${c.hasMore ? ' and more' : ''}${c.comp ? `. I'd call that ${c.comp}` : ''}.`,
  otherLineUp: (lineUp) =>
    `And across from them, ${lineUp.replace(/^The /, 'the ').replace("I'd call that", 'That looks like')}`,
  victory: (team) => `That's the game! ${team} win it! Congratulations!`,
  // parseInt stops at the first character that is not a digit, so a clock of "32:15" is counted as
  // 32 minutes and the seconds are dropped. The clock therefore has to begin with the minutes.
  // c.record is used just when there is a c.hero, and the poem comes without a closing full stop
  // because the template adds it.
  farewell: (c) =>
    `${counted(Number.parseInt(c.clock, 10), 'minute')} of hard work, ${c.score} in kills${c.hero ? `, and ${c.hero} finishes ${c.record}` : ''}. "${c.poem}." Thank you for watching!`,
  comeback: (c) => `${c.team} were ${c.gold} gold behind, and now they lead!`,
  // The length of the line picks the opener, so the same line gets the same one each time without
  // a random source: 40 characters leave a remainder of 1 and give "Meanwhile". All three openers
  // are also listed in line-forms.ts, where lineStem removes them before comparing; a new opener
  // belongs in that list too.
  elsewhere: (line) => `${['Elsewhere', 'Meanwhile', 'Across the map'][line.length % 3]}: ${line}`,

  // Kills and what they bring
  fell: (victim) => `${victim} goes down!`,
  // The line must already be a complete sentence, as fell() produces, because the ace is simply
  // added after it.
  teamWiped: (line) => `${line} That's an ace!`,
  superMinions: (enemyTeam) => `With the inhibitor gone, ${enemyTeam} have super minions to deal with.`,
  // c.verse is quoted without an end mark, while c.standing closes the remark and has to bring its
  // own. epicStanding gives text of that form.
  stealFollow: (c) =>
    `"${c.verse}." ${c.team} take ${c.epicName} from right under their noses! ${c.standing}`,
  crownFollow: (c) => `"${c.verse}." ${c.team} hold their nerve and keep ${c.epicName}! ${c.standing}`,
  // c.goldPhrase opens the sentence here but sits in the middle of multiKillTactical and
  // rivalKill, and no capital is set in any of them.
  epicStanding: (c) => `${c.goldPhrase}, kills ${c.scoreFrag}, turrets ${c.towers}.`,
  multiKillTactical: (c) =>
    `Textbook ${c.multiLabel}. Full damage, clean finish. ${c.hero} is ${c.record}, ${c.goldPhrase}, and their formation is gone.`,
  rivalKill: (c) => `Ha! ${c.pairLine} After that one ${c.hero} is ${c.record}, and ${c.goldPhrase}.`,

  // Skills and clashes
  ultimateStory: (c) => `And lo, ${at(c.zone)} ${c.hero}, ${c.epithet}, calls upon ${c.skill}!`,
  ultimateTactical: (c) => `${c.hero} uses ${c.skill} ${at(c.zone)}, and ${c.gist}.`,
  // c.detail follows the victim's name directly, so it has to start with a verb, while c.pairLine
  // is a full sentence, as it is in rivalKill and grudge.
  rivalTrade: (c) => `Ha! ${c.pairLine} ${c.victim} ${c.detail}, and ${c.hero} keeps ${c.atkHpPct}%.`,
  invasion: (c) => `The nerve! ${c.hero} is in the enemy jungle, with ${c.epicName} on ${c.hpPct}%!`,
  invaderForm: (c) =>
    `${c.hero} is level ${c.level} on ${c.hpPct}%${c.hasSmite ? ' and has Smite' : ''}. If the owner doesn't turn up, that camp is gone!`,

  // The picture
  earlyPost: (c) => `${c.hero} takes up position ${at(c.zone)}. They might come and look.`,
  grudge: (pairLine) => `${pairLine} No wonder they can't leave each other alone.`,
  // c.own is a fact, the hero's available ability, and has nothing to do with the imported own(),
  // which forms the possessive of c.other.
  ultimateWindow: (c) =>
    `${c.hero} has ${c.own}, and ${own(c.other)} ${c.theirs} is ${lasting(c.seconds)} away. That's a window.`,
  flashDown: (c) => `No Flash on ${c.other} for ${lasting(c.seconds)}, so not too far forward.`,
  // c.counterplay stands as a sentence of its own and needs its closing mark, while c.passive is a
  // bare name.
  passiveTip: (c) => `${c.other} has to respect ${own(c.hero)} ${c.passive}. ${c.counterplay}`,
  waveStory: (c) =>
    `Alone ${at(c.zone)} stands ${c.hero}, ${c.epithet}, before ${few(c.count)} foot soldiers. ${c.cs} have fallen already.`,

  // Lenses
  teleportGap: (c) =>
    `${c.hero} has Teleport ${at(c.zone)}. ${c.other} has to wait ${lasting(c.seconds)} for theirs.`,
  teleportGapTactical: (c) =>
    `Teleport advantage: ${c.hero} has it ${at(c.zone)}, ${c.other} doesn't for ${lasting(c.seconds)}.`,
  bushStory: (c) =>
    `Every leaf ${at(c.zone)} hides a blade. There waits ${c.party}, and ${c.victim} draws near!`,
  bushNoFlash: (c) =>
    `${c.victim} has no Flash for ${lasting(c.seconds)}. Go in there and you don't come out.`,
  ultimatesTactical: (c) =>
    `Ultimate window: ${few(c.count)} ready for ${c.team}, ${fewOrNone(c.enemyCount)} for ${c.enemyTeam}.`,
  unspentTactical: (c) => `${c.hero} is carrying ${rounded(c.gold)} gold that isn't an item yet.`,
  // Both facts become separate sentences here, but lens_build_1 joins the same kind of pair with
  // commas, so they should arrive without a full stop.
  buildsTactical: (c) => `${c.blue}. ${c.red}.`,
  armored: (c) => `${c.hero} has ${c.armor} armor, so physical burst won't do it.`,
  warded: (c) => `${c.hero} has ${c.mr} magic resist, so magic burst won't do it.`,
  // Takes a bare boolean instead of a facts object; it decides whether the closing words may
  // mention a dragon fight.
  noDefences: (hasDragons) =>
    `First one to some penetration or a bit of armor ${hasDragons ? 'wins the next dragon fight' : 'has the better of the next fight'}.`,
  splitStory: (c) => `${c.team} beat their drums in mid, while ${c.hero} takes the quiet road ${at(c.lane)}.`,
  laneSwap: (c) => `${c.hero} has left ${c.from} for ${c.to}. ${c.team} are rotating.`,
  minionsHurt: "Don't laugh at minions this early. A full volley hurts like a spell.",

  // How each team means to win
  winQuestion: (c) => `${c.phase}, ${c.clash}, and ${c.standing}. Moyuan, what decides it?`,
  // The phase follows an article, so it must be a plain noun phrase like the names in PHASE_PLANS.
  // This version leaves out c.standing, which winQuestion does use.
  winQuestionStory: (c) => `So opens the ${c.phase}, ${c.clash}. Master Moyuan, what will decide it?`,
  winAnswer: "Then let's see it in the next teamfight!",
  winAnswerTactical: 'Own the river, and save the ultimates for their carry!',

  // Viewers
  kitLesson: (c) =>
    `${own(c.hero)} passive is ${c.passive}: ${c.note} The combo goes ${c.combo} Right now, ${c.form}, ${c.state}.`,
};

/** Lines that refer to something said earlier, and others that belong to no other table. */
export const CALLBACK_LINES: CasterScript['callbackLines'] = {
  trade: [
    () => "Straight back at them! That one didn't go unanswered!",
    () => 'You take one, I take one! Nobody backs down!',
    () => 'An eye for an eye! Bodies on both sides!',
  ],
  nemesis: [
    (c) => `That's the ${ordinal(c.count)} time ${c.killer} has killed ${c.victim}`,
    (c) => `${c.victim} has now lost to ${c.killer} ${times(c.count)}`,
    (c) => `Somebody keep ${c.victim} away from ${c.killer}, that's ${few(c.count)} already`,
  ],
  survivor: [
    (c) => `I was worried about ${c.hero} ${c.danger}, but that was handled with a cool head.`,
    (c) => `${c.hero} never gave them a chance, not even ${c.danger}.`,
    (c) => `All that time ${c.danger}, and ${c.hero} is still standing.`,
    (c) => `Everybody was hunting ${c.hero} ${c.danger}, and not one step was wrong.`,
  ],
  jinx: [
    (c) => `${c.caller} had just finished praising ${c.hero}. That's some jinx.`,
    (c) => `Never compliment ${c.hero}, ${c.caller}. You see what happens.`,
  ],
  spawn: [
    (c) => `About ${c.seconds} seconds until ${c.pit} wakes up. Time for some wards.`,
    (c) => `Check the clock. In ${c.seconds} seconds or so there's something to fight for ${at(c.pit)}.`,
    (c) => `If you need to shop, shop now. ${c.seconds} seconds or so, and then it's ${c.pit}.`,
  ],
};

/**
 * Each key names what was pointed out before, and its line is meant for the moment that remark
 * comes true. Most speak about c.victim; underdog is the exception and praises c.killer. no_tp,
 * bush and bounty do not name a caller, so c.caller matters for the other keys alone.
 */
export const PAYOFF_LINES: CasterScript['payoffLines'] = {
  no_flash: (c) => `${c.caller} said it! No Flash, too far up, and ${c.victim} pays!`,
  no_ult: (c) => `${c.caller} pointed it out! No ultimate on ${c.victim}, and that's when they struck!`,
  no_tp: (c) => `We'd only just mentioned ${own(c.victim)} missing Teleport, and look who's caught!`,
  unspent_gold: (c) =>
    `All that gold, ${c.caller} said, and ${c.victim} never spent it! One item might have been enough!`,
  bush: (c) => `We told you about that bush! ${c.victim} never made it out!`,
  bounty: (c) => `Ka-ching! ${own(c.victim)} head was made of gold!`,
  underdog: (c) => `${c.caller} believed in ${c.killer} when it looked bleak, and there's the kill! Love it!`,
};

/**
 * Every phase pairs a spoken name with a verdict on both sides. The arguments are not
 * interchangeable, since the early and late plans give blue and red different roles in the
 * sentence.
 */
export const PHASE_PLANS: CasterScript['phasePlans'] = {
  early: {
    name: 'early game',
    // Reads the ultimate of blue alone and takes the team name from red alone, so swapping the
    // sides changes the advice and not just the names.
    verdict: (blue, red) =>
      `${blue.hero} must turn lane into objectives, with ${blue.ultimate} at 6. ${red.team} play round ${red.hero}.`,
  },
  mid: {
    name: 'mid game',
    verdict: (blue, red) =>
      `Vision, and two ultimates: ${own(blue.hero)} ${blue.ultimate} and ${own(red.hero)} ${red.ultimate}.`,
  },
  late: {
    name: 'late game',
    // The third argument matters in this phase only; the other verdicts leave it out, which
    // TypeScript allows for a function with fewer parameters. When it is false the sentence starts
    // with a plain "One fight."
    verdict: (blue, red, hasPits) =>
      `One fight${hasPits ? ' at the Abyssal pit' : ''}. ${blue.hero} lands ${blue.ultimate} first, or ${red.hero} gets the engage.`,
  },
};

/**
 * Joins names the way they are spoken, with commas and a final "and" that has no comma before it.
 * Three names give "A, B and C": slice(0, -1) joins the first two and at(-1) adds the last. Two
 * give "A and B", one is returned alone, and an empty list gives an empty string instead of
 * "undefined".
 */
function listOf(names: readonly string[]): string {
  return names.length > 1 ? `${names.slice(0, -1).join(', ')} and ${names.at(-1)}` : (names[0] ?? '');
}
