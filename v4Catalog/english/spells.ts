/** Name and text of each summoner spell, by spell id; the texts name numbers of the spell's `params`. */
export const ENGLISH_SPELLS: ReadonlyMap<string, readonly [name: string, text: string]> = new Map([
  ['s_flash', ['Flash', 'Blinks up to {range} toward the pointer, through thin walls too.']],
  [
    's_ignite',
    [
      'Ignite',
      'Burns and reveals an enemy hero within {range} for {duration} s: {baseDmg} (+{dmgPerLevel} a level) true damage and {grievous%} less healing.',
    ],
  ],
  [
    's_tp',
    [
      'Teleport',
      'Travels to an allied turret, minion or ward after {channelSec} s. From level {minHeroLevel} and {unlockSec} s into the match.',
    ],
  ],
  [
    's_heal',
    [
      'Heal',
      'Restores {baseHeal} (+{healPerLevel} a level) health to the caster and the weakest ally within {range}, with {msPct%} move speed for {msDuration} s.',
    ],
  ],
  ['s_barrier', ['Barrier', 'A shield of {baseShield} (+{shieldPerLevel} a level) for {duration} s.']],
  [
    's_exhaust',
    [
      'Exhaust',
      'For {duration} s an enemy hero within {range} is {slowPct%} slower and deals {dmgReduce%} less damage.',
    ],
  ],
  [
    's_cleanse',
    [
      'Cleanse',
      'Ends crowd control, but for suppression and displacement, and gives {tenacity%} tenacity for {duration} s.',
    ],
  ],
  [
    's_ghost',
    ['Ghost', 'Passes through units and moves {msPct%} to {maxMsPct%} faster, by level, for {duration} s.'],
  ],
  [
    's_smite',
    ['Smite', 'Deals {tier1Dmg}/{tier2Dmg}/{tier3Dmg} true damage, by level, to a monster within {range}.'],
  ],
  [
    's_clarity',
    ['Clarity', "Restores {selfPct%} of the caster's mana, and {allyPct%} of that of allies within {range}."],
  ],
  [
    's_snowball',
    [
      'Dash Mark',
      'Throws a mark {range} far. Cast again within {markDuration} s to dash to whom it hit and regain {refundPct%} of the cooldown.',
    ],
  ],
]);
