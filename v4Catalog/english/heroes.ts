/*
 * Supplies the English words for every hero: a name, a title and five abilities, each a pair of
 * name and template. describeHeroAbility looks a hero up by id, takes the pair by its key and has
 * fillText put the numbers of the hero data into the braces, so no balance value is written here.
 * The pair is read by position, and as both parts are strings, swapping them would still compile.
 * Phrases that recur are constants, inserted while the map is built as the module loads, so they
 * have to be declared above it.
 */
import type { HeroId } from '#core/heroes/data/hero-data-table';
import type { SkillKey } from '#core/model/basics';

/** Name and description. Placeholders in braces are the same as in the Chinese text; see `fillText`. */
type Ability = readonly [name: string, text: string];

/**
 * One pair for the passive and one for each skill key, so an entry that lacks an ability doesn't
 * compile. The texts are tested against the Chinese ones: both must show the same numbers once
 * filled. A digit typed here, as in "Adds 1 rune", therefore needs its twin in the Chinese text,
 * while a number spelled out, as in "three icy feathers", isn't counted. A lone Q, W, E or R, as
 * in Kazar's passive, is what tellSkillKeys takes for a skill key and replaces, so such a letter
 * should stand for nothing else.
 */
export interface EnglishHero extends Readonly<Record<SkillKey | 'passive', Ability>> {
  /**
   * The name alone, without the title. describeHeroAbility doesn't read it, and the templates
   * don't take it from here: where a text names its own hero, as in Vagner's Exchange or the
   * Magnetic Claw of A.G.I.S., the name is typed out. Renaming a hero therefore means searching
   * the texts of that entry too. The same holds for the name of an ability that another text
   * mentions, such as Wheel of Swords, which Sword of Heaven ends.
   */
  readonly name: string;
  /**
   * An epithet in title case that brings its own article where it needs one: "The Astral Weaver",
   * but "Keeper of the Stele". Whatever joins it to the name shouldn't add another "the".
   */
  readonly title: string;
}

/**
 * Follows "is" or "are", or a list that began with one: "is knocked up for {knockupDuration} s and
 * slowed by …". It has no verb and no full stop, so a sentence can go on after it, as in Kazim's
 * Rockbreaker. The braces are plain text to JavaScript, because only a dollar sign before them
 * starts an insertion; they survive until fillText. The ability's numbers must be called
 * slowAmount and slowDuration. Aeria's passive calls its duration slowSec, which is why it spells
 * the phrase out.
 */
const SLOWS = 'slowed by {slowAmount%} for {slowDuration} s';
/**
 * Begins with the amount, so it needs "gains" before it, directly or earlier in the list: "Gains a
 * shield … and {hasteAmount%} move speed …". It fits only where the speed has a duration of its
 * own called hasteDuration. Xuanxiao's Windbreaker uses hasteSec, and Vagner's Ward and Haste
 * gives one duration for shield and speed together, so both write the words themselves. The
 * percent sign belongs inside the braces, and the tests tell 30% from 30, so the placeholder has
 * to be written as in the Chinese text.
 */
const HASTE = '{hasteAmount%} move speed for {hasteDuration} s';
/**
 * Starts with a small letter and an article, so it can be the object of "gains" or "gives", or
 * stand after a colon as in Lan's Gathered Wind. It leaves no room between the amount and the
 * duration. Shields that name an extra share there, such as "(+{shieldApRatio%} AP)" in Kazar's
 * passive, are written out, and so are those for allies, which have placeholders of their own such
 * as allyShields and allyShieldSec. Changing the wording here changes it for each ability that
 * inserts the constant, but not for those.
 */
const SHIELD = 'a shield of {shield} for {shieldSec} s';
/**
 * Follows "loses" or "lose", which the sentence supplies to suit its subject: "it loses ${SHRED}."
 * becomes "it loses {armorShredAmount%} armor for {armorShredDuration} s." before any number is
 * filled in. The insertion works only in a string with backticks; in ordinary quotes the player
 * would read the constant's name. Wheel of Swords keeps its own wording, because its numbers are
 * called shred and shredSec. A placeholder renamed in the hero data has to be renamed here as
 * well, for every ability that shares the phrase.
 */
const SHRED = '{armorShredAmount%} armor for {armorShredDuration} s';

/** English texts by hero id. Contains every hero of the hero data table. */
export const ENGLISH_HEROES: ReadonlyMap<string, EnglishHero> = new Map(
  Object.entries<EnglishHero>({
    pk_jianxian: {
      name: 'Xuanxiao',
      title: 'River-Cleaving Sword Saint',
      passive: [
        'Resting Blade',
        'After {quietSec} s without damage from heroes, turrets or epic monsters, restores {regenAtLevel1%} to {regenAtLevel18%} of maximum health each second, by level.',
      ],
      Q: [
        'Windbreaker',
        'Shakes off all slows, gains {hasteAmount%} move speed for {hasteSec} s and may attack at once. The next attack within {empowerSec} s deals {damage} extra physical damage and silences for {silenceDuration} s.',
      ],
      W: [
        'Dark Armor',
        'For {durations} s gains {resists} armor and magic resist and {resistBonus%} on top, takes {damageReduction%} less damage and has {tenacity%} tenacity. Also gains a shield of {shields} (+{bonusHpRatio%} bonus health) for {shieldSec} s. Passive: each minion or monster slain adds {resistPerKill} armor and magic resist for good, up to {maxKillResist}.',
      ],
      E: [
        'Wheel of Swords',
        'Spins for {spinSec} s, passing through units and striking nearby enemies {minPulses} to {maxPulses} times, by attack speed. Each strike deals {damages} (+{adRatios%} AD) physical damage, {nearestMult%} of it to the nearest enemy. Enemies struck {shredHits} times lose {shred%} armor for {shredSec} s.',
      ],
      R: [
        'Sword of Heaven',
        'Calls a sword down on the enemy within {range} that is nearest to the aim, heroes first, for {damages} (+{missingHpRatios%} of missing health) true damage. Ends Wheel of Swords.',
      ],
    },
    vagner: {
      name: 'Vagner',
      title: 'The Arcane Reforger',
      passive: ['Arcane Orb', 'Attacks hurl an orb that deals {damage} (+{apRatio%} AP) extra magic damage.'],
      Q: [
        'Kindle',
        'Sets an enemy ablaze for {damage} magic damage each second, {burnDuration} times in all.',
      ],
      W: [
        'Ward and Haste',
        'Gains a shield of {shields} (+{apRatio%} AP) and {hasteAmount%} move speed, both for {hasteDuration} s.',
      ],
      E: [
        'Ring of Flame',
        `Lights a ring of radius {radius} for {burnDuration} s. Enemies that touch it take {damage} magic damage every {hitIntervalSec} s and are ${SLOWS}. Its inside does not burn.`,
      ],
      R: [
        'Exchange',
        'Tears the space under his feet: enemies within {radius} take {damage} magic damage and are pulled to the spot, while Vagner blinks {range} toward the aim.',
      ],
    },
    lyra: {
      name: 'Lyra',
      title: 'The Astral Weaver',
      passive: [
        'Starlit Thread',
        'Attacks trail a thread that deals {damage} (+{apRatio%} AP) extra magic damage.',
      ],
      Q: [
        'Dream Shuttle',
        'Throws a seeking shuttle at an enemy for {damage} magic damage. Its threads then leap to the {threads} nearest other enemies within {radius} for the same damage.',
      ],
      W: [
        'Celestial Ribbon',
        'Ties a ribbon round an ally or herself: a shield of {shields} (+{apRatio%} AP) for {duration} s.',
      ],
      E: [
        'Woven Snare',
        'Weaves a net that closes after a moment. Enemies in it take {damage} magic damage and are rooted for {rootDuration} s.',
      ],
      R: [
        'Fates Entwined',
        'Spreads her wings. She and her allies within {radius} gain a shield of {shields} (+{shieldApRatio%} AP) for {duration} s; enemies there take {damage} magic damage and are rooted for {rootDuration} s.',
      ],
    },
    libai: {
      name: 'Li Bai',
      title: 'The Banished Immortal',
      passive: [
        'Azure Lotus',
        'Each attack adds 1 petal for {lotusSec} s. With {lotusPetals} petals he has {adBonus%} more attack damage, and his next hit makes the lotus bloom for {bloomDamage} (+{bloomBonusAdRatio%} bonus AD) extra physical damage, spending the petals.',
      ],
      Q: ['Moonlit Stride', 'Dashes to a place and deals {damage} physical damage to the enemies round it.'],
      W: [
        'Ten Paces',
        'Flings a blade of ink. The first enemy hit takes {damage} physical damage and is stunned for {stunDuration} s.',
      ],
      E: [
        'Dance with Shadows',
        `Dances with moon and shadow. Nearby enemies take {damage} physical damage and are ${SLOWS}. Adds {petals} petals.`,
      ],
      R: [
        'Without a Trace',
        "Can't be targeted for {untargetableSec} s and appears at a place of his choice, dealing {damage} physical damage to nearby enemies.",
      ],
    },
    aeria_frost_archer: {
      name: 'Aeria',
      title: 'The Froststring Huntress',
      passive: [
        'Rime',
        'Attacks slow by {slowAmount%} for {slowSec} s. Against slowed targets they deal {adRatio%} AD as extra physical damage.',
      ],
      Q: [
        'Frost on the String',
        `Holds her breath and gains {asBoostAmount%} attack speed for {asBoostDuration} s and ${HASTE}.`,
      ],
      W: [
        'Tide of Feathers',
        `Looses three icy feathers in a fan. Enemies in their way take {damage} physical damage and are ${SLOWS}.`,
      ],
      E: [
        'North Wind',
        'Shoots an arrow wrapped in wind. The first enemy hit takes {damage} physical damage and is knocked back {knockbackDist}.',
      ],
      R: [
        'Winter Star',
        'Shoots an arrow that flies {range} across the field. The first enemy hit takes {damage} physical damage and is stunned for {stunDuration} s.',
      ],
    },
    valeria_hex_sheriff: {
      name: 'Valeria',
      title: 'The Thunder Marshal',
      passive: [
        'Steady Aim',
        'One attack in {shots}, each within {focusSec} s of the last, deals {adRatio%} AD as extra physical damage. Attacks on rooted targets always do.',
      ],
      Q: [
        'Piercing Thunder',
        'Steadies her rifle and fires a round that deals {damage} physical damage to all enemies in its path.',
      ],
      W: [
        'Thunder Shackle',
        'Lays a shackle that springs after {delay} s. Enemies in it take {damage} magic damage and are rooted for {rootDuration} s.',
      ],
      E: [
        'Recoil Net',
        `Fires a net and leaps back {hopDist}. The first enemy caught takes {damage} physical damage and is ${SLOWS}.`,
      ],
      R: [
        "Heaven's Warrant",
        'Takes aim, then fires a swift bolt that deals {damage} physical damage to all enemies in its path, up to {range} away.',
      ],
    },
    agis: {
      name: 'A.G.I.S.',
      title: 'The Clockwork Guardian',
      passive: [
        'Reserve Cell',
        'When a hit leaves it at {healthShare%} health or less, gains a shield of {shield} (+{maxHpRatio%} maximum health) for {duration} s. Recharges in {rechargeSec} s.',
      ],
      Q: [
        'Magnetic Claw',
        'Shoots its claw. The first enemy hit takes {damage} magic damage, is stunned for {stunDuration} s and pulled up to {pullDist} toward A.G.I.S.',
      ],
      W: [
        'Kinetic Bulwark',
        `Gains ${SHIELD} and ${HASTE}. The weakest ally within {allyRange} gains a shield of {allyShields} (+{allyMaxHpRatio%} of its own maximum health, +{allyApRatio%} AP) for {allyShieldSec} s.`,
      ],
      E: [
        'Repulsion',
        'Slams the ground. Enemies within {radius} take {damage} magic damage, are knocked up for {knockupDuration} s and pushed {knockbackDist} away.',
      ],
      R: ['Rescue Dome', `Gives itself or a chosen ally ${SHIELD}.`],
    },
    orik: {
      name: 'Orik',
      title: 'The Furnace Shield',
      passive: [
        'Banked Embers',
        'Has {resistBonus%} more armor and magic resist. Attacks brand enemy heroes for {brandSec} s; hit number {brandHits} bursts the brand for {brandDamage} (+{brandMaxHpRatio%} maximum health) magic damage and a stun of {brandStunSec} s.',
      ],
      Q: [
        'Molten Surge',
        `Sends lava forward. The first enemy hit takes {damage} magic damage and is ${SLOWS}.`,
      ],
      W: [
        "Guardian's Leap",
        `Gains ${SHIELD} and leaps to a place, dealing {damage} physical damage round it. The nearest ally within {allyRange} of his start gains a shield of {allyShields} (+{allyBonusHpRatio%} of his bonus health) for {allyShieldSec} s.`,
      ],
      E: ['Furnace Wall', `Stokes the fire and gains ${SHIELD} and ${HASTE}.`],
      R: [
        'Riven Earth',
        `Splits the ground. The first enemy that the rift reaches takes {damage} magic damage, is knocked up for {knockupDuration} s and ${SLOWS}.`,
      ],
    },
    kazar: {
      name: 'Kazar',
      title: 'Keeper of the Stele',
      passive: [
        'Resonance',
        'W and E each add 1 rune for {runeSec} s, up to {maxRunes}. With all of them Q resonates: he gains {hasteAmount%} move speed for {hasteSec} s and a shield of {shield} (+{shieldApRatio%} AP) for {shieldSec} s.',
      ],
      Q: [
        'Thunder Talisman',
        'Throws a talisman that deals {damage} magic damage to the first enemy hit. Full runes resonate.',
      ],
      W: [
        'Prison of Signs',
        'Draws a prison that closes after {delay} s. Enemies in it take {damage} magic damage and are rooted for {rootDuration} s. Adds 1 rune.',
      ],
      E: ['Warding Seal', `Drains an enemy for {damage} magic damage and gains ${SHIELD}. Adds 1 rune.`],
      R: [
        'Falling Stele',
        `Calls down a stele that lands after {delay} s. Enemies under it take {damage} magic damage and are ${SLOWS}.`,
      ],
    },
    vespera: {
      name: 'Vespera',
      title: 'The Mirror Empress',
      passive: [
        'Empty Mirror',
        'When a hit leaves her at {healthShare%} health or less, she vanishes for {stealthSec} s, gains {hasteAmount%} move speed for {hasteSec} s and a shield of {shield} (+{shieldApRatio%} AP) for {duration} s. Cooldown {rechargeSec} s.',
      ],
      Q: [
        'Mirror Shard',
        'Deals {damage} magic damage to an enemy and marks it for {sigilSec} s. Her next skill that hits it shatters the mark for {sigilDamage} (+{sigilApRatio%} AP) more.',
      ],
      W: [
        'Phantom Step',
        'Dashes to a place as a gleam and deals {damage} magic damage to the enemies round it.',
      ],
      E: [
        'Chain of Illusion',
        `Throws a chain. The first enemy hit takes {damage} magic damage, is rooted for {rootDuration} s and ${SLOWS}.`,
      ],
      R: [
        'Shattered Echo',
        'Raises a mirror that bursts after {delay} s. Enemies near it take {damage} magic damage and are blinded for {blindDuration} s.',
      ],
    },
    kazim: {
      name: 'Kazim',
      title: 'The Unbowed Rampart',
      passive: [
        'Steadfast',
        'After {hits} hits by enemy heroes, each within {windowSec} s of the last, gains a shield of {maxHpRatio%} maximum health for {duration} s. Rests for {rechargeSec} s afterward.',
      ],
      Q: [
        'Rockbreaker',
        `Sends three cracks forward in a fan. Enemies in their way take {damage} physical damage, are ${SLOWS} and lose ${SHRED}.`,
      ],
      W: [
        'Unbowed Charge',
        'Charges to a place behind his shield. Enemies round it take {damage} physical damage, are knocked back {knockbackDist} and stunned for {stunDuration} s.',
      ],
      E: [
        "Warden's Leap",
        `Gains ${SHIELD} and leaps to a place. Enemies round it take {damage} physical damage and are taunted for {tauntDuration} s.`,
      ],
      R: [
        'Break the Line',
        `Shakes off slows and for {rampageSec} s is unstoppable, has {armor} more armor and magic resist, takes {damageReduction%} less damage and moves {hasteAmount%} faster. Gains ${SHIELD}; nearby enemies take {damage} physical damage and are knocked up for {knockupDuration} s.`,
      ],
    },
    wukong_jade: {
      name: 'Wukong',
      title: 'The Great Sage',
      passive: [
        'Diamond Body',
        'Each hit on an enemy hero adds 1 stack for {stackSec} s, up to {maxStacks}. By stacks he gains {armorByStacks} armor and at once restores {healByStacks%} of maximum health.',
      ],
      Q: [
        'Sky-Splitting Blow',
        `Strikes an enemy for {damage} physical damage; it loses ${SHRED}. He may attack again at once.`,
      ],
      W: ['Feint', 'Tumbles to a place and deals {damage} magic damage to the enemies round it.'],
      E: [
        'Somersault Cloud',
        'Rides his cloud to a place, deals {damage} physical damage to the enemies round it and gains {asBoostAmount%} attack speed for {asBoostDuration} s.',
      ],
      R: [
        'Storm of Heaven and Earth',
        `Whirls his staff. Nearby enemies take {damage} physical damage and are knocked up for {knockupDuration} s. Gains ${HASTE}.`,
      ],
    },
    lan_zephyr: {
      name: 'Lan',
      title: 'The Gale Swordsman',
      passive: [
        'Mantle of Wind',
        'When an enemy hero hits him, the wind forms a shield of {shield} (+{shieldPerLevel} a level) for {duration} s. Cooldown {rechargeSec} s.',
      ],
      Q: [
        'Gale Thrust',
        'Thrusts a gust. The first enemy hit takes {damage} physical damage and is knocked up for {knockupDuration} s. One thrust in {stormCasts}, each within {stormSec} s of the last, also looses a whirlwind: all enemies in its way take {tornadoDamages} (+{tornadoAdRatio%} AD) physical damage and are knocked up for {tornadoKnockupSec} s.',
      ],
      W: ['Gathered Wind', `Gathers the wind round himself: ${SHIELD}.`],
      E: ['Chasing the Wind', 'Dashes to a place and deals {damage} magic damage to the enemies round it.'],
      R: [
        'Eye of the Storm',
        `Gains ${SHIELD} and appears at the target. Nearby enemies take {damage} physical damage, are knocked up for {knockupDuration} s and lose ${SHRED}.`,
      ],
    },
  } satisfies Record<HeroId, EnglishHero>),
);
