import { a, and, at, counted, own, rounded } from '#app/caster/script/en/grammar';
import type { CasterScript } from '#app/caster/script/script';

/** Lines about fights, casts and how single heroes are doing. */
export const HERO_LINES: CasterScript['heroLines'] = {
  fightLead: [
    (c) => `It's kicking off ${at(c.zone)}!`,
    (c) => `${c.hero} steps up ${at(c.zone)}, it's ${a(c.matchUp)}!`,
    (c) => `Here we go! ${c.hero} pulls the trigger ${at(c.zone)}!`,
    (c) => `${counted(c.count, 'hero', 'heroes')} collide ${at(c.zone)}, ${c.matchUp}!`,
    (c) =>
      c.skill
        ? `${c.hero} opens with ${c.skill}! Fight ${at(c.zone)}!`
        : `A ${c.fightWord} breaks out ${at(c.zone)}!`,
    (c) => `Oh, they're going! ${c.hero} takes the fight ${at(c.zone)}, ${c.matchUp}!`,
    (c) => `Eyes on ${c.zone}! It's ${a(c.matchUp)}, and nobody's leaving!`,
    (c) => `That's the spark! We've got ${a(c.matchUp)} ${at(c.zone)}!`,
    (c) => `${c.hero} is done waiting! They throw down ${at(c.zone)}!`,
    (c) => `No feeling it out, just a ${c.fightWord} ${at(c.zone)}!`,
    (c) => `First blows landed ${at(c.zone)}, and they're from ${c.hero}!`,
    (c) => `Don't blink! ${c.matchUp} ${at(c.zone)}!`,
    (c) => `Nobody gives an inch! ${c.hero} is right in it, ${c.matchUp}!`,
    (c) => `Cooldowns are flying ${at(c.zone)}, ${c.matchUp}!`,
    (c) => `No walking away from this one! ${c.hero} steps up ${at(c.zone)}!`,
    (c) => `Swords out! ${c.hero} ${at(c.zone)}, ${c.matchUp}!`,
  ],
  fightRecap: [
    (c) => `So that one ends with ${c.trade}.`,
    (c) => `Dust settles, and it's ${c.trade}.`,
    (c) => `${counted(c.count, 'hero', 'heroes')} had a hand in that, and the bill is ${c.trade}.`,
    (c) => `Final count, ${c.trade}. Now see who gets back to their lanes first.`,
    (c) => `${c.seconds} seconds of madness, and what's left is ${c.trade}.`,
    (c) => `And breathe. It comes out at ${c.trade}.`,
    (c) => `It's ${c.trade}, and nobody hit harder than ${c.hero}.`,
    (c) => `That's ${c.trade}, with ${rounded(c.damage)} damage from ${c.hero}.`,
    (c) => `They scrapped for ${c.seconds} seconds there. The result: ${c.trade}.`,
    (c) => `Smoke clears on ${c.trade}, and everyone limps home.`,
  ],
  fightCarried: [
    (c) => `It ends with ${c.trade}, and ${c.hero} did ${rounded(c.damage)} damage alone.`,
    (c) => `Do the math: ${c.trade}, and ${rounded(c.damage)} damage of it is all ${c.hero}.`,
    (c) => `Top of the damage chart, ${c.hero} with ${rounded(c.damage)}. The fight goes ${c.trade}.`,
    (c) => `We finish on ${c.trade}, with ${rounded(c.damage)} damage from ${c.hero}. Nobody did more.`,
    (c) => `Weapons down. That's ${c.trade}, and nobody hit harder than ${c.hero} with ${rounded(c.damage)}.`,
    (c) => `Run it back in your head: ${c.trade}, and ${c.hero} everywhere for ${rounded(c.damage)} damage.`,
  ],
  escapeBrief: [
    (c) => `${c.hero} gets out ${at(c.zone)}, and was as low as ${c.hpPct}%!`,
    (c) => `Close! ${c.hero} dropped to ${c.hpPct}% ${at(c.zone)} and still walked away!`,
    (c) => `How is ${c.hero} alive? That was ${c.hpPct}% ${at(c.zone)}!`,
    (c) => `By a thread! ${c.hpPct}% ${at(c.zone)}, and ${c.hero} is still with us!`,
  ],
  narrowEscapeLead: [
    (c) => `Gone! ${c.hero} slips away ${at(c.zone)} on ${c.hpPct}%, and ${c.victim} can't believe it!`,
    (c) => `${c.hpPct}%! ${c.hero} lives ${at(c.zone)}, right under ${own(c.victim)} nose!`,
    (c) => `One more hit! That's all ${c.victim} needed! ${c.hero} escapes ${at(c.zone)} on ${c.hpPct}%!`,
  ],
  narrowEscapeFemale: [
    (c) => `${c.victim} is going to see ${own(c.hero)} health bar in every dream.`,
    (c) => `My hands are shaking. ${c.hero} just stole a life back from ${c.victim}.`,
    (c) => `All that work from ${c.victim}, and ${c.hero} just walks off.`,
    (c) => `The one that got away! ${c.victim} can only wave at ${c.hero}.`,
    (c) => `Someone up there likes ${c.hero}. ${c.victim} had that one gift-wrapped.`,
  ],
  teleportRescue: [
    (c) => `Teleport! ${c.hero} is coming home to defend ${c.zone}!`,
    (c) => `They need bodies at home, and here's ${c.hero}, teleporting to ${c.zone}!`,
  ],
  teleportFlank: [
    (c) => `Teleport's up! ${c.hero} will land ${at(c.zone)}, and there are enemies there!`,
    (c) => `Check behind you! ${c.hero} is teleporting in for the flank ${at(c.zone)}!`,
  ],
  skillTpLead: [
    (c) => `${c.hero} spends Teleport to get to ${c.zone}.`,
    (c) => `There's a Teleport ${at(c.zone)}, that'll be ${c.hero}.`,
    (c) => `Why walk? ${c.hero} takes the Teleport to ${c.zone}.`,
    (c) => `Incoming ${at(c.zone)}, and it's ${c.hero} off the Teleport.`,
  ],
  smite: [
    (c) => `Smite! ${c.hero} goes for ${c.epicName} ${at(c.zone)}!`,
    (c) => `${c.hero} smites ${at(c.zone)}! It's all on this one button!`,
    (c) => `There's the Smite ${at(c.zone)}! ${c.hero} gambles on that last sliver of ${c.epicName}!`,
  ],
  ultimate: [
    (c) => `${c.hero} ults ${at(c.zone)}! ${c.skill}!`,
    (c) => `${c.skill}! ${c.hero} lets it go ${at(c.zone)}!`,
    (c) => `There it is ${at(c.zone)}, ${own(c.hero)} ${c.skill}!`,
    (c) => `The ultimate's out ${at(c.zone)}! ${c.hero}, ${c.skill}!`,
    (c) => `Held it, held it, and now ${c.skill} from ${c.hero} ${at(c.zone)}!`,
    (c) => `No saving it for later! ${c.hero} fires off ${c.skill} ${at(c.zone)}!`,
    (c) => `The whole screen lights up ${at(c.zone)}! ${c.skill} from ${c.hero}!`,
  ],
  flashBrief: [
    (c) => `${c.hero} flashes ${at(c.zone)}!`,
    (c) => `Flash is gone! That's ${c.hero} ${at(c.zone)}!`,
    (c) => `A blink of gold ${at(c.zone)}, and ${c.hero} has no Flash!`,
    (c) => `${c.hero} burns the Flash ${at(c.zone)}!`,
    (c) => `They've forced the Flash! ${c.hero} needs to be careful ${at(c.zone)}!`,
    (c) => `Quick hands! ${c.hero} flashes clear ${at(c.zone)}!`,
  ],
  skillFlashFemale: [
    (c) => `${c.hero} ${c.detail} ${at(c.zone)}!`,
    (c) => `Remember this one: ${c.hero} ${c.detail} ${at(c.zone)}.`,
    (c) => `Ooh, pricey. ${c.hero} ${c.detail} ${at(c.zone)}.`,
  ],
  skillIgniteLead: [
    (c) => `Ignite's down! ${c.hero} wants blood ${at(c.zone)}, careful, ${c.victim}!`,
    (c) => `${c.hero} lights the Ignite right in ${own(c.victim)} face ${at(c.zone)}!`,
    (c) => `Even the Ignite goes in! ${c.hero} has ${c.victim} in danger ${at(c.zone)}!`,
    (c) => `Something's burning ${at(c.zone)}! That's ${own(c.hero)} Ignite, and ${c.victim} is closest!`,
  ],
  basicSkill: [
    (c) => `${c.hero} throws out ${c.skill} ${at(c.zone)}.`,
    (c) => `No warning ${at(c.zone)}, just ${own(c.hero)} ${c.skill}.`,
    (c) => `There's ${c.skill} from ${c.hero}. What's the answer, ${c.victim}?`,
    (c) => `${c.hero} spends ${c.skill} first.`,
    (c) => `Which way do you dodge, ${c.victim}? ${c.skill} is coming.`,
    (c) => `Write that down: ${own(c.hero)} ${c.skill} is on cooldown.`,
    (c) => `A little look at ${c.skill} from ${c.hero}, and ${c.victim} thinks twice.`,
    (c) => `With ${c.skill} gone, ${c.victim} has a few seconds on ${c.hero}.`,
    (c) => `That ${c.skill} is all about space. ${c.hero} wants ${c.victim} to move.`,
    (c) => `Trading cooldowns now, ${c.hero} starts with ${c.skill}.`,
  ],
  helpfulSkill: [
    (c) => `${c.hero} uses ${c.skill} ${at(c.zone)}.`,
    (c) => `${c.skill} first, and ${c.hero} is ready.`,
    (c) => `Not now, ${c.victim}! ${c.hero} has just used ${c.skill}.`,
    (c) => `That's ${c.skill} from ${c.hero}. ${c.victim} can wait until it fades.`,
    (c) => `Good time for ${c.skill}, ${c.hero} will be glad of it.`,
  ],
  gankLead: [
    (c) => `${c.matchUp} ${at(c.zone)}! ${c.hero} is right there, and ${c.victim} ${c.escape}!`,
    (c) => `${c.victim} has ${c.hero} and friends to deal with ${at(c.zone)}, ${c.matchUp}, and ${c.escape}!`,
    (c) => `Count the heads ${at(c.zone)}! It's ${c.matchUp} with ${c.hero}, and ${c.victim} ${c.escape}!`,
    (c) =>
      `Bad spot! ${c.victim} is staring at ${c.hero} and ${a(c.matchUp)} ${at(c.zone)}, and ${c.escape}!`,
    (c) => `Decision time ${at(c.zone)}! ${c.hero} has ${a(c.matchUp)}, and ${c.victim} ${c.escape}!`,
    (c) =>
      `Outnumbered, never a good idea! ${c.hero}, ${c.matchUp} ${at(c.zone)}, and ${c.victim} ${c.escape}!`,
    (c) => `Numbers advantage for ${c.hero}, ${c.matchUp} ${at(c.zone)}! ${c.victim} ${c.escape}!`,
  ],
  gankCaught: [
    (c) => `${c.victim} is sandwiched!`,
    (c) => `They're all over ${c.victim}!`,
    (c) => `Enemies on every side! Where does ${c.victim} go?`,
    (c) => `Surrounded, and low already! This looks bad for ${c.victim}!`,
    (c) => `The net closes, and ${c.victim} is in it!`,
  ],
  trade: [
    (c) => `Trading ${at(c.zone)}, ${c.victim} down to ${c.hpPct}%!`,
    (c) => `${c.victim} drops to ${c.hpPct}%!`,
    (c) => `${c.hero} and ${c.victim} go toe to toe ${at(c.zone)}!`,
    (c) => `${c.hero} is right on top of ${c.victim}, and that hurt!`,
    (c) => `Look at that health bar! ${c.victim} has ${c.hpPct}% left!`,
    (c) => `Huge damage! ${c.victim} is sinking fast!`,
    (c) => `Ouch! Just like that ${c.victim} is on ${c.hpPct}%!`,
    (c) => `${c.victim} loses that trade, ${c.hpPct}% now!`,
    (c) => `${c.hero} smells it! ${c.victim} has ${c.hpPct}%!`,
    (c) => `That bar is falling way too quickly! ${c.victim}, ${c.hpPct}%!`,
    (c) => `Who won that one? Not ${c.victim}, on ${c.hpPct}% now!`,
    (c) => `${c.victim} felt that one! Careful now, ${c.hpPct}%!`,
    (c) => `That connected! ${c.victim} is on ${c.hpPct}% ${at(c.zone)}!`,
  ],
  burstTradeLead: [
    (c) =>
      `${c.hero} ${c.skill ? `lands ${c.skill}` : 'walks them down'} ${at(c.zone)}, and ${c.victim} has ${c.hpPct}%!`,
    (c) =>
      `${c.victim} is chunked to ${c.hpPct}% ${at(c.zone)}! ${c.hero} ${c.skill ? `just used ${c.skill}` : 'wants more'}!`,
    (c) =>
      c.skill
        ? `That stings! After ${own(c.hero)} ${c.skill} ${at(c.zone)}, ${c.victim} is left with ${c.hpPct}%!`
        : `That stings! ${c.hero} leaves ${c.victim} with ${c.hpPct}% ${at(c.zone)}!`,
  ],
  burstTradeFemale: [
    (c) => `${c.victim} ${c.detail}, while ${c.hero} came out with ${c.atkHpPct}%.`,
    (c) => `After all that ${c.hero} is still on ${c.atkHpPct}%. ${c.victim} ${c.detail}.`,
    (c) => `I'm nervous for ${c.victim}, who ${c.detail}, with ${c.hero} still on ${c.atkHpPct}%.`,
  ],
  levelBrief: [
    (c) => `${c.hero} hits level ${c.level} first. Careful, ${c.victim}.`,
    (c) => `There's the level gap, ${c.hero} is ${c.level}. Mind yourself, ${c.victim}.`,
    (c) => `Level ${c.level} for ${c.hero}. ${c.victim} shouldn't trade here.`,
  ],
  levelSpikeFemale: [
    (c) => `${c.hero} is a level up on ${c.victim} ${at(c.zone)}. ${c.detail}`,
    (c) => `Back up a bit, ${c.victim}. ${c.hero} got there first ${at(c.zone)}. ${c.detail}`,
  ],
  itemSpike: [
    (c) => `${c.hero} finishes ${c.itemName}, and that means ${c.gain}.`,
    (c) => `Shopping's done! ${c.itemName} for ${c.hero}, which brings ${c.gain}.`,
    (c) => `All that farm pays off. ${c.hero} has ${c.itemName}, so look out for ${c.gain}.`,
    (c) => `Check ${own(c.hero)} bag, there's ${c.itemName} in it. Hello, ${c.gain}.`,
    (c) => `A different hero walks out of that shop. ${c.hero} with ${c.itemName} means ${c.gain}.`,
  ],
  turret_dive_swap: [
    (c) => `The turret swaps! ${c.hero} takes the shots off ${c.other ?? 'a teammate'}!`,
    (c) => `Lovely tag team under the turret! It's ${c.hero} tanking now!`,
  ],
  cc_chain: [
    (c) => `${c.hero} can't move${and(c.seconds && `locked down for ${counted(c.seconds, 'second')}`)}!`,
    (c) => `Chain it, chain it! ${c.hero} gets to stand there and watch!`,
    (c) => `So much crowd control! ${c.hero} hates every second!`,
  ],
  parry_block: [
    (c) => `Blocked! What a reaction from ${c.hero}!`,
    (c) => `${c.hero} reads it, and ${c.other ?? 'the enemy'} hits nothing but steel!`,
  ],
};
