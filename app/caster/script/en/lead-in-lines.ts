import { at, own } from '#app/caster/script/en/grammar';
import type { CasterScript } from '#app/caster/script/script';

/**
 * Said a few seconds before something happens in a delayed broadcast. The lines direct attention and must not
 * give anything away.
 */
export const LEAD_IN_LINES: CasterScript['leadInLines'] = {
  closing: [
    (c) => `Look ${at(c.zone)}! ${c.hero} and ${c.victim}!`,
    (c) => `${c.victim} is in range of ${c.hero} there!`,
    (c) => `Don't look away, ${c.hero} is awfully close to ${c.victim}!`,
    (c) => `Something's about to happen ${at(c.zone)}! Careful, ${c.victim}!`,
    (c) => `${c.hero} has an idea, and it's called ${c.victim}!`,
    (c) => `Can ${c.victim} get out ${at(c.zone)}?`,
    (c) => `Stay with ${c.hero}, ${c.victim} is just ahead!`,
    (c) => `${c.victim} hasn't backed off yet. Will ${c.hero} let that go?`,
    (c) => `${c.hero} is creeping up, this could be good!`,
    (c) => `At that distance ${c.victim} should think about the exit!`,
    (c) => `Forget the rest of the map, ${c.hero} is ${at(c.zone)}!`,
    (c) => `${c.hero}, ${c.victim}, who moves first?`,
  ],
  stalking: [
    (c) => `Keep an eye on ${c.hero}, with ${c.victim} still ${at(c.zone)}!`,
    (c) => `We see ${c.victim} ${at(c.zone)}, but where's ${c.hero}?`,
    (c) => `Watch ${c.zone}! ${c.victim} may not be safe!`,
    (c) => `${c.victim} can't see ${c.hero}, and that's worth watching!`,
    (c) => `Camera's on ${c.victim}, and I don't like the quiet ${at(c.zone)}!`,
  ],
  assault: [
    (c) => `${c.team} keep walking, they want that nexus!`,
    (c) => `Look where ${c.team} are heading, straight for the front door!`,
    (c) => `There's no turning back in ${own(c.team)} minds!`,
  ],
};
