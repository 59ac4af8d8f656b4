/*
 * Builds short strategy conversations between the casters, grouped by the situation in the game.
 * Each entry is a writer function wrapped by debate when the module loads; the text itself is made
 * later, when the wrapped function gets a context. The writer returns its turns in speaking order,
 * and debate turns them into objects and tidies each text with sentence. Where hero or zone may be
 * absent, a default in the parameter list supplies words that still fit the sentence, and it
 * applies only to undefined, not to an empty string.
 */
import type { CasterEmotion, CasterId } from '#app/caster/desk/personas';
import { at, dear, sentence } from '#app/caster/script/en/grammar';
import { inEnglish } from '#app/caster/script/en/names';
import type { CasterScript } from '#app/caster/script/script';
import type { PlaybookContext } from '#app/caster/script/zh/debates';

/**
 * A compact form for writing the debates, which debate unpacks by position, so the order of the
 * three elements matters. The labels are only for the reader and do not affect the type. Turns may
 * be of any number, and one version of mid_deadlock has three.
 */
type Turn = [casterId: CasterId, emotion: CasterEmotion, text: string];

/** Debates about strategy, with two versions for each topic. */
export const PLAYBOOK_DEBATES: CasterScript['debates'] = {
  early_snowball: [
    debate((c) => [
      ['moyuan', 'calm', `${c.leadTeam} are ${c.goldText} gold up early. Now's the time to open the map.`],
      ['lingxi', 'calm', `Right, don't let ${c.trailTeam} farm in peace.`],
    ]),
    debate((c) => [
      ['lingxi', 'calm', `Only ${c.clock}, and ${c.leadTeam} have ${c.goldText} more. Is that it?`],
      ['moyuan', 'calm', 'Far from it. Get caught alone once, and the bounty pays it all back.'],
    ]),
  ],
  early_mitigate: [
    debate((c) => [
      [
        'moyuan',
        'calm',
        `${c.goldText} gold behind, ${c.trailTeam} shouldn't force it. Trade for something else.`,
      ],
      ['xuanxiao', 'tension', 'Easy to say! Sitting on your hands is the hardest thing in the game!'],
    ]),
    debate((c) => [
      ['lingxi', 'calm', `What's the plan for ${c.trailTeam}, ${c.goldText} gold down?`],
      ['moyuan', 'calm', 'Last-hit under the turret, get the key item, and talk again then.'],
    ]),
  ],
  mid_deadlock: [
    debate((c) => [
      ['xuanxiao', 'tension', `${c.clock}, and still nothing between them!`],
      ['lingxi', 'calm', 'So where does it crack?'],
      ['moyuan', 'calm', 'Mid priority. Clear your wave first, and the river is yours.'],
    ]),
    debate((c) => [
      [
        'moyuan',
        'calm',
        `${c.clock} in, this is a vision war in the river, ${c.blueTeam} against ${c.redTeam}.`,
      ],
      ['xuanxiao', 'tension', 'One wrong step here, and we get a teamfight!'],
    ]),
  ],
  baron_bait: [
    debate((c) => [
      ['lingxi', 'tension', `If ${c.leadTeam} start the Abyssal Dragon, do ${c.trailTeam} show up?`],
      ['moyuan', 'calm', "That's the trap. The dragon is the bait, heroes are the catch."],
    ]),
    debate((c) => [
      [
        'xuanxiao',
        'tension',
        `With ${c.goldText} gold in hand ${c.leadTeam} can force the fight at the Abyssal pit!`,
      ],
      ['lingxi', 'tension', `Whatever you do, ${dear(c.trailTeam)}, don't face-check that bush.`],
    ]),
  ],
  dragon_soul_point: [
    debate(({ dragonScore }) => [
      [
        'xuanxiao',
        'hype',
        `${dragonScore ? `Dragons are ${dragonScore}, and the` : 'The'} soul is right there!`,
      ],
      ['moyuan', 'calm', "There's no giving up the next one. Be there a minute early."],
    ]),
    debate((c) => [
      ['lingxi', 'tension', `${c.leadTeam} and ${c.trailTeam} both know what the next dragon means.`],
      ['xuanxiao', 'hype', 'A soul fight! Nobody gets to skip this one!'],
    ]),
  ],
  highground_siege: [
    debate(({ leadTeam, trailTeam, zone = 'the base' }) => [
      ['xuanxiao', 'hype', `${leadTeam} are knocking on the door of ${zone}!`],
      ['lingxi', 'tension', `There's nowhere left to run for ${trailTeam}.`],
    ]),
    debate((c) => [
      [
        'moyuan',
        'tension',
        `${c.goldText} gold between them, but under your own inhibitor turret you can always fight.`,
      ],
      ['xuanxiao', 'hype', 'So many won games have died on that ramp!'],
    ]),
  ],
  backdoor_crisis: [
    debate(({ hero = 'somebody', zone = 'the base' }) => [
      ['xuanxiao', 'climax', `Behind you! ${hero} is ${at(zone)}!`],
      ['lingxi', 'climax', 'Recall! Somebody recall, or it is too late!'],
    ]),
    debate(({ hero = 'the split-pusher', zone = 'the base' }) => [
      ['xuanxiao', 'climax', `${hero} is all alone ${at(zone)}! The backdoor is open!`],
      ['moyuan', 'hype', 'The others just have to stop those recalls!'],
    ]),
  ],
  lane_swap_rotation: [
    debate((c) => [
      ['moyuan', 'calm', `${c.leadTeam} have swapped, the duo is in mid.`],
      ['lingxi', 'calm', 'A new lane is a new matchup. Now the other side has to adjust.'],
    ]),
    debate(({ hero = 'the duo' }) => [
      ['lingxi', 'calm', `Why is ${hero} in another lane?`],
      ['moyuan', 'calm', "You take the pressure to where there's still something to win."],
    ]),
  ],
  tp_flank_split: [
    debate(({ hero = 'the split-pusher', zone = 'a side lane' }) => [
      ['moyuan', 'tension', `${hero} is pushing ${at(zone)}, and has Teleport.`],
      ['xuanxiao', 'hype', 'Miles away, and there in a heartbeat!'],
    ]),
    debate((c) => [
      ['lingxi', 'tension', `Splitting up like that, aren't ${c.leadTeam} a hero short?`],
      [
        'moyuan',
        'calm',
        "One Teleport and they're all together. It's the other side that can't be in two places.",
      ],
    ]),
  ],
  tower_dive_handoff: [
    debate(({ leadTeam, zone = 'the turret' }) => [
      ['xuanxiao', 'hype', `${leadTeam} are thinking about a dive ${at(zone)}!`],
      ['lingxi', 'tension', 'Who tanks first, who takes over? Agree on it before you go!'],
    ]),
    debate((c) => [
      [
        'moyuan',
        'tension',
        `Each shot hurts more. ${c.trailTeam} only need to lock down the one who's tanking.`,
      ],
      ['xuanxiao', 'hype', 'Half a beat late on the swap, and the hunter is the prey!'],
    ]),
  ],
  wave_freeze_punish: [
    debate(({ hero = 'one side', zone = 'lane' }) => [
      ['moyuan', 'calm', `${hero} has the wave frozen ${at(zone)}, right in front of the turret.`],
      ['lingxi', 'calm', 'Walk up and you get ganked, stay back and you starve.'],
    ]),
    debate(({ hero = 'one side' }) => [
      ['lingxi', 'calm', `Why isn't ${hero} pushing?`],
      ['moyuan', 'calm', "That's a freeze. You cost them gold without swinging a sword."],
    ]),
  ],
};

/**
 * The return type is read from the element type of one topic, mid_deadlock, and the function
 * serves all topics, so they need compatible element types. Because this is a hoisted declaration,
 * the table above can call it during loading. A writer should depend on its context alone, since
 * the same function can be called again with other facts.
 */
function debate(
  write: (context: PlaybookContext) => Turn[],
): CasterScript['debates']['mid_deadlock'][number] {
  // Wrapped once for each version, not on every call. CASTER_SCRIPT takes the debates over without
  // applying inEnglish, so this is where they get that step; leaving it out here would skip it
  // altogether.
  const inWords = inEnglish(write);
  // The text goes through sentence turn by turn, because sentence takes one string while the
  // writer returns tuples. It matters when a fact opens a sentence: in backdoor_crisis, a missing
  // hero and zone give "Behind you! somebody is in the base!", which becomes "Behind you! Somebody
  // is in the base!". Caster and emotion pass through untouched, and every call returns new
  // objects.
  return (context) => ({
    turns: inWords(context).map(([casterId, emotion, text]) => ({ casterId, emotion, text: sentence(text) })),
  });
}
