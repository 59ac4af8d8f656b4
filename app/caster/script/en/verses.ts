/*
 * Supplies quotations for the casters, once as a flat list and once grouped by the kind of climax.
 * Statements end without a full stop, while questions keep their question mark, so text placed
 * after a verse has to cope with both. Some verses stand in both constants as separate strings,
 * and a change to one leaves its twin as it was.
 */
import type { CasterScript } from '#app/caster/script/script';

/**
 * These verses carry no key for a situation, so nothing in the list tells a caller when one fits.
 * Verses tied to a certain moment belong in CLIMAX_VERSES.
 */
export const CASTER_VERSES: CasterScript['casterVerses'] = [
  'Once more unto the breach, dear friends, once more',
  'To strive, to seek, to find, and not to yield',
  'My head is bloody, but unbowed',
  'Uneasy lies the head that wears a crown',
  'The race is not to the swift, nor the battle to the strong',
  'What though the field be lost? All is not lost',
  'Some are born great, some achieve greatness',
  'Cowards die many times before their deaths; the valiant taste of death but once',
  'Ten years I ground a single sword, its frosty edge untried',
  'Climb one more floor, and see a thousand miles',
  'No wildfire ever burned the grass to its root; the spring wind wakes it again',
  'Sift the sand a thousand times, and gold is what stays',
  'One day the great bird rises with the wind',
  'Hills and streams, no road in sight; then willows, flowers, and a village',
  'To catch the thieves, first catch their king',
  'One sword to hold a million men',
  'The lamp still burns, the city stands, and dawn will name the blade that breaks',
  'They buried their names in the sand, and one battle taught the world to say them',
];

/**
 * The keys come from the script type, so a kind of climax cannot be added or dropped for English
 * alone. Some entries are shorter cuts of verses above, such as "Once more unto the breach", and
 * therefore are not equal to them as strings.
 */
export const CLIMAX_VERSES: CasterScript['climaxVerses'] = {
  solo_carry: [
    'One sword to hold a million men',
    'Ten steps, one kill, and a thousand miles without a trace',
    'He doth bestride the narrow world like a Colossus',
    'I came, I saw, I conquered',
    'A silver saddle on a white horse, swift as a falling star',
    'Into the jaws of Death, and out again',
  ],
  comeback: [
    'The spring wind wakes the grass again',
    'My head is bloody, but unbowed',
    'Past the sunken ship a thousand sails go by',
    'No road in sight, and then a village',
    'All is not lost; the unconquerable will',
    'It is always darkest before the dawn',
  ],
  epic_steal: [
    'The mantis stalks the cicada, and never sees the bird',
    'Food from the mouth of the tiger',
    'To the thief the spoils',
    'One hand in the dragon pit, and out comes the pearl',
  ],
  last_stand: [
    'Black clouds press on the city, and the city will not break',
    'Once more unto the breach',
    'Here they stand; they can do no other',
    'The lamp still burns, the city stands',
  ],
  rivalry: [
    'When Greek meets Greek, then comes the tug of war',
    'On a narrow road the brave one wins',
    'If there is me, why must there be you?',
    'Two stars keep not their motion in one sphere',
  ],
  coronation: [
    'Climb to the top, and all the mountains are small',
    'Uneasy lies the head that wears a crown',
    'Home across the waves with a dragon slain',
    'Look round the world, and who will match them now?',
  ],
};
