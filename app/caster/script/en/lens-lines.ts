/*
 * Builds the spoken text for each lens as a table of small functions, grouped under a lens key
 * with interchangeable wordings in an array. A function receives the facts of the moment as c,
 * passes counts, places, owners and durations through the grammar helpers, and returns the
 * finished text without keeping any state. Wordings under one key may read different facts: in
 * lens_surge_2 just the last one needs c.tempo. A field can also differ in form between keys,
 * since lens_gold_1 sends c.gold through rounded() while lens_rally_1 and lens_surge_1 print it
 * exactly as it arrives.
 */
import { and, at, counted, dear, few, fewOrNone, lasting, own, rounded } from '#app/caster/script/en/grammar';
import type { CasterScript } from '#app/caster/script/script';

/**
 * Names ending in 1 are observations of the tactical lenses, those ending in 2 the replies of another caster.
 */
export const LENS_LINES: CasterScript['lensLines'] = {
  lens_dive_1: [
    (c) =>
      `${c.team} are diving ${at(c.zone)}! ${c.hero} soaks shot number ${c.shots}, and ${c.victim} has ${few(c.count)} to deal with!`,
    (c) =>
      `${c.hero} takes turret shot ${c.shots} ${at(c.zone)}! ${c.team} send ${few(c.count)} after ${c.victim}!`,
    (c) =>
      `Under the turret ${at(c.zone)}! ${c.team} have ${few(c.count)} on ${c.victim}, with ${c.hero} tanking shot ${c.shots}!`,
  ],
  lens_dive_2: [
    (c) => `Swap the turret half a second late, and ${own(c.team)} ${c.hero} takes one of them along.`,
    (c) => `It's ${own(c.team)} turret, remember. ${c.hero} only has to hold the one who's tanking.`,
    (c) => `All down to who takes the next shot. ${own(c.team)} ${c.hero} still has a chance here.`,
  ],
  lens_bush_1: [
    (c) => `Shh! ${c.party} in the bush ${at(c.zone)}, and ${c.victim} is right there!`,
    (c) => `Hiding in that bush ${at(c.zone)}: ${c.party}. Does ${c.victim} know?`,
    (c) => `Careful where you step, ${c.victim}! The bush ${at(c.zone)} has ${c.party} in it!`,
  ],
  lens_bush_2: [
    (c) => `Please don't face-check, ${c.victim}. Throw something in first.`,
    (c) => `No ward, no walking in. The long way round is fine, ${c.victim}.`,
  ],
  lens_ult_1: [
    (c) =>
      `Count the ultimates: ${few(c.count)} for ${c.team}, ${fewOrNone(c.enemyCount)} for ${c.enemyTeam}${and(c.named)}.`,
    (c) =>
      `It's ${few(c.count)} ultimates to ${fewOrNone(c.enemyCount)}${and(c.named)}. ${c.team} have more in the tank than ${c.enemyTeam}.`,
  ],
  lens_ult_2: [
    (c) => `So ${c.enemyTeam} should clear waves and stall until theirs are back.`,
    (c) => `Good teams force something right now. Do ${c.team} dare?`,
  ],
  lens_nf_1: [
    (c) =>
      `${own(c.team)} ${c.hero} has no Flash for ${lasting(c.seconds)}, and ${c.enemyTeam} will know it.`,
    (c) =>
      `Start a timer. ${lasting(c.seconds)} without Flash for ${own(c.team)} ${c.hero}, plenty for ${c.enemyTeam}.`,
  ],
  lens_nf_fact: [
    (c) => `${own(c.hero)} Flash is ${lasting(c.seconds)} away.`,
    (c) => `No Flash on ${c.hero}, not for another ${lasting(c.seconds)}.`,
    (c) => `Start counting: ${lasting(c.seconds)} until ${c.hero} can flash.`,
    (c) => `${c.hero} should stand at the back, Flash is ${lasting(c.seconds)} out.`,
  ],
  lens_nf_2: [
    (c) => `No Flash, fewer steps forward. ${c.hero} should stick to teammates.`,
    (c) => `Miss a minion if you have to, ${c.hero}, just don't miss a step.`,
  ],
  lens_gold_1: [
    (c) => `${c.hero} has ${rounded(c.gold)} gold in the pocket and won't go home.`,
    (c) => `Is ${c.hero} saving up for a house? ${rounded(c.gold)} gold, unspent.`,
    (c) => `The shopkeeper's waiting. That's ${rounded(c.gold)} gold on ${c.hero}.`,
    (c) => `Heavy pockets on ${c.hero}, ${rounded(c.gold)} gold by now.`,
  ],
  lens_gold_2: [
    (c) => `You can't hit people with coins, ${c.hero}. Turn them into items.`,
    (c) => `Find a gap between two waves, ${c.hero}, and press recall.`,
    (c) => `Imagine dying with that on you. I'd cry if I were ${c.hero}.`,
    (c) => `Gold you can't use in a fight isn't gold, and ${c.hero} knows it.`,
  ],
  lens_rally_1: [
    (c) => `In ${c.span}, ${c.team} have clawed back ${c.gold} gold!`,
    (c) => `The graph has turned! ${c.gold} gold to ${c.team} in ${c.span}!`,
  ],
  lens_rally_2: [
    (c) => `They can breathe again! ${c.team} are back in this!`,
    (c) => `Who said it was over? Not ${c.team}!`,
  ],
  lens_surge_1: [
    (c) => `Over the last ${c.span}, ${c.team} have out-earned them by ${c.gold}.`,
    (c) => `Look at that gold graph, plus ${c.gold} for ${c.team} in ${c.span}.`,
  ],
  lens_surge_2: [
    (c) => `That's a snowball, and ${c.enemyTeam} have to stop it rolling!`,
    (c) => `A few more minutes like this and ${c.enemyTeam} can't keep up in items!`,
    (c) => `Same as ever: ${c.tempo}!`,
  ],
  lens_split_1: [
    (c) => `${c.team} hold mid together while ${c.hero} goes off alone ${at(c.lane)}.`,
    (c) => `A classic split. ${c.team} keep them busy in mid, ${c.hero} has ${c.lane}.`,
  ],
  lens_split_2: [
    (c) => `Answer the side and you lose mid. Hold mid, and the side goes. ${c.enemyTeam} have to pick.`,
    (c) => `Send one and they lose the duel, send two and they're short in mid. Poor ${dear(c.enemyTeam)}.`,
  ],
  lens_grp_1: [
    (c) => `${few(c.count)} of ${c.team} are in mid, and they want a fight!`,
    (c) => `Everybody to mid! ${c.team} have ${few(c.count)} there already!`,
  ],
  lens_grp_2: [
    (c) => `If you're not all there, don't take it. ${c.enemyTeam} can grab something on the side.`,
    (c) => `Grouping costs them waves. All ${c.enemyTeam} need to do is stall.`,
  ],
  lens_jgi_1: [
    (c) => `${c.hero} is ${at(c.zone)}, ${c.aim}, with ${c.other} ${at(c.otherZone)}.`,
    (c) => `While ${c.other} is ${at(c.otherZone)}, ${c.hero} turns up ${at(c.zone)}, ${c.aim}.`,
  ],
  lens_jgi_2: [
    (c) => `Even empty-handed, ${c.hero} now knows what's up in ${c.quarter}.`,
    (c) => `Easy to get into ${c.quarter}, harder to leave. ${c.hero} needs the lanes to follow.`,
  ],
  lens_jgc_1: [
    (c) => `Both junglers are ${at(c.zone)}, ${c.blue} and ${c.red}.`,
    (c) => `${c.blue} and ${c.red} are about to bump into each other ${at(c.zone)}.`,
  ],
  lens_jgc_2: [
    () => 'Awkward! Whose laners get there first?',
    (c) => `There's only room for one jungler ${at(c.zone)}!`,
  ],
  lens_jgm_1: [
    (c) => `${c.blue} is ${at(c.blueZone)}, ${c.red} is ${at(c.redZone)}. Half a map each.`,
    (c) => `The junglers have split up, ${c.blue} ${at(c.blueZone)} and ${c.red} ${at(c.redZone)}.`,
    (c) => `Miles between the two junglers. ${c.blue} works ${at(c.blueZone)}, ${c.red} ${at(c.redZone)}.`,
  ],
  lens_jgm_2: [
    () => 'So each side lane has a bad side. If your jungler is elsewhere, play it safe.',
    () => "That's a mirror. Either can go first without worrying about a counter-gank.",
    () => 'Laners, know which half has help coming, and which one is on its own.',
  ],
  lens_dmg_1: [
    (c) => `${c.hero} has dealt ${rounded(c.damage)} damage, that's ${c.share}% of the team!`,
    (c) => `${c.share}% of their damage comes from ${c.hero}! ${rounded(c.damage)} so far!${more(c.cue)}`,
  ],
  lens_dmg_2: [
    (c) => `Kills can lie, damage can't. Protect ${c.hero}.`,
    (c) => `The other way to read it: stop ${c.hero}, and half the damage is gone.`,
  ],
  lens_tank_1: [
    (c) => `Here's a stat people skip: ${c.hero} has soaked up ${rounded(c.taken)} damage.`,
    (c) =>
      `${rounded(c.taken)} damage taken by ${c.hero}, most in the game${and(c.share && `in on ${c.share}% of the kills`)}.`,
  ],
  lens_taken_fact: [
    (c) => `${c.hero} has taken ${rounded(c.taken)} damage by now.`,
    (c) => `Flipping through the stats, ${c.hero} has absorbed ${rounded(c.taken)} damage.`,
    (c) => `${rounded(c.taken)} damage, all of it into ${c.hero}.`,
    (c) => `It's been a painful game for ${c.hero}, ${rounded(c.taken)} damage taken and counting.`,
  ],
  lens_tank_2: [
    (c) => `Getting hit is a job too! Credit to ${c.hero}!`,
    (c) => `Somebody has to eat it all, so thank you, ${c.hero}!`,
  ],
  lens_sup_1: [
    (c) => `Let's give ${c.hero} some love, with ${c.detail}, in on ${c.share}% of the kills.`,
    (c) => `Don't forget ${c.hero}. That's ${c.detail} and ${c.share}% kill participation.`,
  ],
  lens_sup_2: [
    (c) => `None of what ${c.hero} does makes the highlight reel, but the team knows.`,
    (c) => `Show me a team that runs smoothly, and I'll show you somebody like ${c.hero}.`,
  ],
  lens_build_1: [
    (c) => `Check the items. ${c.blue}, ${c.red}.`,
    (c) => `Comparing the two carries, ${c.blue}, while ${c.red}.`,
    (c) => `Core against core: ${c.blue}, and ${c.red}.`,
  ],
  lens_plate_1: [
    (c) =>
      `${counted(c.plates, 'plate')} left on the outer turret ${at(c.zone)}! ${c.team} bring ${few(c.count)}, and ${c.defence}!`,
    (c) =>
      `${c.team} walk ${few(c.count)} up to the turret ${at(c.zone)}, ${counted(c.plates, 'plate')} to go, and ${c.defence}!`,
    (c) =>
      `There's plate gold on offer ${at(c.zone)}! ${counted(c.plates, 'plate')} left, ${c.team} send ${few(c.count)}, and ${c.defence}!`,
  ],
  lens_plate_2: [
    () => 'Every plate pays out, and it pays better than minions.',
    () => 'If the defenders could freeze that wave, none of this would happen.',
    () => 'Take it and leave. The last plate is where people get greedy.',
  ],
  lens_bty_1: [
    (c) => `${c.hero} is ${c.kills} and ${c.deaths}, and ${c.enemyTeam} dream about that bounty!`,
    (c) => `At ${c.kills} and ${c.deaths}, ${c.hero} is a walking bag of gold to ${c.enemyTeam}!`,
  ],
  lens_bty_2: [
    (c) => `The richer you are, the more you have to lose. ${c.hero} can't afford a death.`,
    (c) => `That's why ${c.hero} can't go in first. Wait for the stuns, then come in.`,
  ],
  lens_maggro_1: [
    (c) => `${c.hero} has upset the minions, and they're all chasing!`,
    (c) => `The whole wave is shooting ${c.hero}!`,
  ],
};

/**
 * Carries the optional c.cue at the end of the second lens_dmg_1 wording. The separating space
 * belongs to the result, so the template can place the call directly after its exclamation mark
 * and no stray blank stays behind when there is no cue. With the cue "Keep an eye on that." the
 * line ends "so far! Keep an eye on that."; with undefined, an empty string or 0 it ends at "so
 * far!". The text is inserted unchanged, so it has to be a whole sentence with its own capital and
 * closing mark.
 */
function more(sentence: string | number | undefined): string {
  return sentence ? ` ${sentence}` : '';
}
