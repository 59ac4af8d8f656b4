import { and, at, few, own } from '#app/caster/script/en/grammar';
import type { CasterScript } from '#app/caster/script/script';

/** Lines about epic monsters, camps and structures that are still alive. */
export const OBJECTIVE_LINES: CasterScript['objectiveLines'] = {
  epicContestLead: [
    (c) => `${c.countStr} ${at(c.zone)}! ${c.epicName} is on ${c.hpPct}%${and(c.detail)}!`,
    (c) => `Both teams are ${at(c.zone)} for ${c.epicName}, ${c.hpPct}% left, ${c.countStr}${and(c.detail)}!`,
    (c) =>
      `Nobody backs off! ${c.countStr} ${at(c.zone)}, and ${c.epicName} has ${c.hpPct}%${and(c.detail)}!`,
  ],
  contestBrief: [
    (c) => `They're fighting over ${c.epicName}, ${c.hpPct}% left!`,
    (c) => `Neither team gives it up! ${c.epicName} is down to ${c.hpPct}%!`,
    (c) => `${c.hpPct}% on ${c.epicName}! Who wants it more?`,
    (c) => `It's a race for ${c.epicName}! ${c.hpPct}%!`,
  ],
  sneakBrief: [
    (c) => `${c.team} are on ${c.epicName}, ${c.countStr} in there, ${c.hpPct}% to go.`,
    (c) => `${c.epicName} has company. It's ${c.team}, ${c.countStr}, and there's ${c.hpPct}% left.`,
    (c) => `Is nobody going to stop this? ${c.team} have ${c.epicName} on ${c.hpPct}%, with ${c.countStr}.`,
    (c) => `${c.team} are in a hurry. ${c.epicName}, ${c.hpPct}%, and that's ${c.countStr} doing the work.`,
  ],
  epicSneakFemale: [
    (c) => `Psst, ${c.team} are sneaking ${c.epicName} ${at(c.zone)}. ${c.countStr}, ${c.hpPct}% left.`,
    (c) => `I hear something ${at(c.zone)}. ${c.team} have ${c.epicName} on ${c.hpPct}%, ${c.countStr}.`,
    (c) => `Only ${c.team} to be seen ${at(c.zone)}, ${c.countStr}, and ${c.epicName} is on ${c.hpPct}%.`,
  ],
  standoffBrief: [
    (c) => `It's a standoff ${at(c.zone)}, everyone staring at ${c.epicName}.`,
    (c) => `Nobody wants to go first. ${c.epicName} is just waiting ${at(c.zone)}.`,
  ],
  epicStandoffLead: [
    (c) => `They're circling ${c.epicName} ${at(c.zone)}, ${c.countStr}, and ${c.detail}!`,
    (c) =>
      `You can feel the storm coming ${at(c.zone)}! ${c.countStr} in front of ${c.epicName}, and ${c.detail}!`,
  ],
  epicStandoffAnalyst: [
    (c) =>
      `Whoever starts ${c.epicName} turns their back on the other team. ${c.goldPhrase}, and ${c.detail}.`,
    (c) => `${c.epicName} is just the excuse here. ${c.goldPhrase}, and what matters is that ${c.detail}.`,
    (c) => `This is a test of patience. ${c.goldPhrase}, ${c.detail}, and ${c.epicName} can wait.`,
  ],
  monsterBrief: [
    (c) => `${c.hero} is busy with ${c.epicName} ${at(c.zone)}.`,
    (c) => `Over to ${c.zone}, where ${c.hero} works on ${c.epicName}.`,
    (c) => `${c.epicName} won't last, ${c.hero} is clearing ${at(c.zone)}.`,
    (c) => `No rest for ${c.hero} ${at(c.zone)}. There's gold in ${c.epicName}, too.`,
    (c) => `Got to keep farming, so ${c.hero} starts ${c.epicName} ${at(c.zone)}.`,
  ],
  invasionBrief: [
    (c) => `${c.hero} is invading ${at(c.zone)}, and goes straight for ${c.epicName}!`,
    (c) => `Counter-jungling ${at(c.zone)}! ${c.hero} wants somebody else's ${c.epicName}!`,
    (c) => `What nerve! ${c.hero} takes on ${c.epicName} ${at(c.zone)}, and that's enemy land!`,
  ],
  invadedBuff: [
    (c) =>
      `${c.hero} is ${at(c.zone)} to steal ${c.detail}, ${c.hpPct}% left! Somebody's jungler goes hungry!`,
    (c) => `Thief ${at(c.zone)}! ${c.hero} has ${c.detail} on ${c.hpPct}%, and losing it would hurt!`,
  ],
  ownBuff: [
    (c) => `${c.hero} takes ${c.detail} ${at(c.zone)}, that's ${c.extra}.`,
    (c) => `${c.hpPct}% more ${at(c.zone)} and ${c.hero} has ${c.detail}, which means ${c.extra}.`,
  ],
  monsterFightAnalyst: [
    (c) =>
      `${c.hero} has ${c.epicName} ${at(c.zone)} on ${c.hpPct}%. Little by little, that's how a lead is built.`,
    (c) => `${c.epicName} ${at(c.zone)}, ${c.hpPct}% left. The question is where ${c.hero} shows up next.`,
    (c) => `Quietly doing the work ${at(c.zone)}, ${c.hero}, with ${c.epicName} down to ${c.hpPct}%.`,
  ],
  monsterFightFemale: [
    (c) => `${c.hero} is level ${c.level}, ${c.detail}, and sits on ${c.hpPct}% health${and(c.extra)}.`,
    (c) => `Level ${c.level}, ${c.hpPct}% health, ${c.detail}. All good for ${c.hero}${and(c.extra)}.`,
  ],
  siege: [
    (c) => `${c.hero} steps up, ${c.towerLabel} has ${c.hpPct}% left!`,
    (c) => `${c.towerLabel} is in trouble, only ${c.hpPct}%!`,
    (c) => `${c.count === 1 ? 'One hero' : `${few(c.count)} heroes`} on the push! Can ${c.towerLabel} hold?`,
    (c) => `Somebody needs to get there! ${c.towerLabel} is down to ${c.hpPct}%!`,
    (c) => `${c.hero} is hitting ${c.towerLabel}, ${c.hpPct}%!`,
    (c) => `It's wobbling! ${c.towerLabel}, ${c.hpPct}%!`,
  ],
  turretSiegeFemale: [
    (c) => `${c.towerLabel} is on ${c.hpPct}%! ${c.hero} is there, ${c.detail}, and ${c.extra}!`,
    (c) => `Here's ${c.hero}, ${c.detail}! ${c.towerLabel} drops to ${c.hpPct}%, and ${c.extra}!`,
  ],
  pioneerSummonLead: [
    (c) => `${c.team} let the Pioneer loose ${at(c.zone)}! Mind the turret!`,
    (c) => `Here comes the battering ram! ${own(c.team)} Pioneer charges ${at(c.zone)}!`,
  ],
  buffInvadeAnalyst: [
    (c) =>
      `${c.hero} is strolling about ${at(c.zone)} with ${c.detail}, and that isn't home! Level ${c.level}, ${c.cs} CS, why not?`,
    (c) => `Level ${c.level}, ${c.cs} CS, ${c.detail} on. ${c.hero} treats ${c.zone} like the living room!`,
  ],
};
