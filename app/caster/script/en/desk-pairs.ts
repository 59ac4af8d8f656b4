/*
 * Builds exchanges of two lines, in which one caster leads and another replies. The pair function
 * fixes the two speakers when the tables are built and returns a function that fills in the text
 * once a context arrives. Hero pairs draw on facts about a single hero, while the phase and banter
 * pairs draw on the state of the match. Lead and reply are written together and often refer to
 * each other, so they have to be spoken together and in that order.
 */
import type { CasterId } from '#app/caster/desk/personas';
import { a, own, sentence } from '#app/caster/script/en/grammar';
import { inEnglish } from '#app/caster/script/en/names';
import type { CasterScript } from '#app/caster/script/script';
import type { DeskContext, DeskPair } from '#app/caster/script/zh/desk-pairs';

/**
 * Taken from the first parameter of the heroPairs functions, so it follows any change in
 * CasterScript. The hero pairs name it explicitly, since the default context of pair is
 * DeskContext.
 */
type HeroContext = Parameters<CasterScript['heroPairs'][number]>[0];

/** One caster names a hero's strength, another one answers. */
export const HERO_DESK_PAIRS: CasterScript['heroPairs'] = [
  pair<HeroContext>('xuanxiao', 'moyuan', (c) => [
    `What I love about ${c.hero} is the ${c.combo}.`,
    c.counterplay,
  ]),
  pair<HeroContext>('lingxi', 'xuanxiao', (c) => [
    `They call ${c.hero} ${c.epithet}. Is it deserved?`,
    `One good ${c.ultimate} and you'll never ask again!`,
  ]),
  pair<HeroContext>('moyuan', 'lingxi', (c) => [
    `You can tell a good ${c.hero} by how they use ${c.passive}.`,
    `Noted. I mostly just watch whether ${c.ultimate} is up.`,
  ]),
  pair<HeroContext>('lingxi', 'moyuan', (c) => [
    `Moyuan, what do I do when I run into ${c.hero} in ranked?`,
    c.counterplay,
  ]),
  pair<HeroContext>('xuanxiao', 'lingxi', (c) => [
    `I practiced ${own(c.hero)} ${c.combo} all night.`,
    `I saw. Lovely ${c.ultimate}. Next time, aim it at somebody.`,
  ]),
  pair<HeroContext>('moyuan', 'xuanxiao', (c) => [
    `${own(c.hero)} ${c.ultimate} is at its scariest before you see it.`,
    `The threat is stronger than the blow! That's ${c.epithet} for you!`,
  ]),
];

/**
 * Nothing here checks that a pair suits the moment, so the caller must choose the key by the state
 * of the game: evenDeadlock lines claim that gold is level, and underdogRedemption lines need a
 * struggleHero. The article before an amount comes from the helper, giving "an 8k gold lead" but
 * "a 2.5k gold lead". A spotlightFlavor follows a question mark, so sentence gives it a capital,
 * and if it brings its own full stop, the doubled one is reduced.
 */
export const PHASE_DESK_PAIRS: CasterScript['phasePairs'] = {
  evenDeadlock: [
    pair('xuanxiao', 'moyuan', (c) => [
      `${c.clock} gone, and you can't fit a coin between them in gold.`,
      "Games like this aren't won by the smarter team, but by the one that slips up later.",
    ]),
    pair('lingxi', 'xuanxiao', (c) => [
      `It's like ${c.blueTeam} and ${c.redTeam} are looking in a mirror.`,
      "It's always this quiet before it kicks off. Don't blink.",
    ]),
    pair('moyuan', 'lingxi', () => [
      'In an even game, whoever blinks first gives ground.',
      "I'll blink for them, then. My eyes hurt.",
    ]),
    pair('xuanxiao', 'lingxi', (c) => [
      `Dead level at ${c.clock}? Something's about to happen, I can feel it.`,
      'You felt it eight times last game.',
    ]),
  ],
  leadDiscipline: [
    pair('xuanxiao', 'lingxi', (c) => [
      `${a(c.goldText)} gold lead? I think ${c.leadTeam} have this.`,
      `On behalf of ${c.trailTeam}, thank you for that jinx.`,
    ]),
    pair('moyuan', 'xuanxiao', (c) => [
      `The only thing ${c.leadTeam} have to fear is their own greed.`,
      `One step too far, that's all ${c.trailTeam} are waiting for.`,
    ]),
    pair('lingxi', 'moyuan', (c) => [
      `So what can ${c.trailTeam} do, with ${c.goldText} gold missing?`,
      'Not front to back, for a start. Find a flank, or wait for somebody to wander off.',
    ]),
    pair('xuanxiao', 'moyuan', (c) => [
      `If you had ${c.goldText} gold in hand like ${c.leadTeam}, how would you spend it?`,
      'On turrets and vision. Gold is a number, ground is what wins.',
    ]),
  ],
  underdogRedemption: [
    pair('lingxi', 'moyuan', (c) => [
      `Rough one for ${c.struggleHero}, but I think there's a big play coming.`,
      "The score may be bad, but stuns don't get shorter. One teamfight is enough.",
    ]),
    pair('xuanxiao', 'lingxi', (c) => [
      `Still nothing on the board for ${c.struggleHero}. That's hard.`,
      'Give it time. The ones who start worst often finish best.',
    ]),
    pair('moyuan', 'xuanxiao', (c) => [
      `What ${c.struggleHero} needs right now is to forget the scoreboard.`,
      'Lingxi believes too! Every hero gets beaten up in the first act.',
    ]),
  ],
  lateGameLegacy: [
    pair('xuanxiao', 'moyuan', (c) => [
      `${c.clock}, and those respawn timers are getting long.`,
      'From here on, one bad step can be the game.',
    ]),
    pair('moyuan', 'lingxi', (c) => [
      `At ${c.clock} everything that came before can be wiped clean.`,
      "Which is why the leaders' hands shake, and the others' eyes light up.",
    ]),
    pair('lingxi', 'xuanxiao', (c) => [
      `It's ${c.clock}, I don't even dare to take a sip of water.`,
      "Don't. The fight that ends it never knocks.",
    ]),
  ],
  casterChemistry: [
    pair('xuanxiao', 'lingxi', (c) => [
      `If I were playing, I'd pick ${c.spotlightHero}.`,
      'The other team would second that.',
    ]),
    pair('lingxi', 'moyuan', (c) => [
      `You know what scares me about ${c.spotlightHero}? ${c.spotlightFlavor}.`,
      'It should. When it hits.',
    ]),
    pair('moyuan', 'xuanxiao', (c) => [
      `Xuanxiao, ${c.blueTeam} or ${c.redTeam}?`,
      "Can't say. Both sets of fans have asked me to keep quiet.",
    ]),
    pair('lingxi', 'xuanxiao', () => [
      'Production gave Xuanxiao a bell. One ring for every jinx.',
      "It's called reverse forecasting, and it's a science.",
    ]),
  ],
};

/**
 * Unlike the phase pairs, these are not tied to a stage of the match, and some use no facts at
 * all. Others still need the clock, the teams or a spotlightHero from the context.
 */
export const DESK_BANTER_PAIRS: CasterScript['banterPairs'] = [
  pair('xuanxiao', 'lingxi', (c) => [
    `I have a feeling ${c.spotlightHero} is about to do something big.`,
    `Run, ${c.spotlightHero}! He said your name!`,
  ]),
  pair('lingxi', 'moyuan', () => [
    'Moyuan, which players impress you most?',
    'The ones who go home when they are low.',
  ]),
  pair('xuanxiao', 'moyuan', (c) => [
    `Who's feeling the pressure at ${c.clock}, ${c.leadTeam} or ${c.trailTeam}?`,
    'Whoever thinks about the result first.',
  ]),
  pair('lingxi', 'xuanxiao', () => [
    'On big nights like this I get more nervous than the players.',
    "I noticed. You're holding your notes upside down.",
  ]),
  pair('moyuan', 'lingxi', (c) => [
    `${c.blueTeam} against ${c.redTeam}, ${c.clock} in, and I want to see more of ${c.spotlightHero}.`,
    "Moyuan asking for somebody by name? That's rare.",
  ]),
  pair('xuanxiao', 'moyuan', (c) => [
    `Before the game, ${c.blueTeam} and ${c.redTeam} both said they'd stay calm.`,
    "People who say that haven't slept.",
  ]),
  pair('lingxi', 'xuanxiao', () => ['Do you think the players can hear us?', 'Thank goodness, no.']),
  pair('moyuan', 'xuanxiao', () => [
    "What separates good from great is the minutes when there's no fight.",
    'Same for casters. This is where we earn our money.',
  ]),
];

function pair<Context = DeskContext>(
  leadCaster: CasterId,
  replyCaster: CasterId,
  write: (context: Context) => [lead: string, reply: string],
): (context: Context) => DeskPair {
  // Done once for each pair. CASTER_SCRIPT takes the three tables over without inEnglish, so the
  // step has to happen here.
  const inWords = inEnglish(write);
  return (context) => {
    // Mapping a tuple yields a plain string array, so the cast restores the two elements; it holds
    // because map keeps the length. As map also passes the index, a second parameter added to
    // sentence would receive 0 for the lead and 1 for the reply.
    const [leadText, replyText] = inWords(context).map(sentence) as [string, string];
    // A new object for each call, so the result of one call does not change with the next context.
    return { leadCaster, leadText, replyCaster, replyText };
  };
}
