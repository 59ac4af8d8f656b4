/*
 * Links the enemies of the adventures to their generated figures through their English names. The
 * table is written by display name and rekeyed once, on loading, by asset id. figureOf builds its
 * id with the same helper, so both sides agree on the spelling. The resulting id later leads back
 * to the look: fetchActorModel passes it on when loading the model, and SculptedMotion chooses the
 * attack movement by its shape. Renaming an enemy elsewhere without renaming its entry here raises
 * no error at runtime; the enemy just appears with the figure of its model id.
 */
import type { CreatureLook } from '#client/assets/fallback/creature-models';

/**
 * How the enemies of the adventures look, by their English names. An enemy that is missing here, such as a dragon,
 * uses the figure that the battle map has for its model id.
 */
const LOOKS: Readonly<Record<string, CreatureLook>> = {
  // Peach Blossom Vale
  'Mist Wolf': { shape: 'monsters/wolf', hide: 0x8494a8, glow: 0xc4e4f4 },
  'Jadepool Toad': { shape: 'monsters/toad', hide: 0x3c9c68, glow: 0x9cf4c0 },
  'Brookstone Crab': { shape: 'monsters/crab', hide: 0x5c8ca4, glow: 0xa4ecff },
  'Moonhowl Alpha': { shape: 'monsters/wolf', hide: 0xd4d0e4, glow: 0xa48cff },
  'Ancient Peach Treant': { shape: 'beasts/treant', hide: 0x6c4c38, glow: 0xff5c3c },

  // Yujing Capital
  'Jade Automaton': { shape: 'beasts/construct', hide: 0xd4e8dc, belly: 0x8cc8ac, glow: 0x5cf0c0 },
  'Drill Sentinel': { shape: 'beasts/puppetBow', hide: 0xb83c2c, glow: 0xffc45c },
  'Ironbite Crab': { shape: 'monsters/crab', hide: 0x5c5c68, glow: 0xff944c },
  'Bronze Captain': { shape: 'minions/super', hide: 0xa87038, belly: 0x3c7c6c, glow: 0xffc45c },
  'Gilded Citadel Golem': { shape: 'beasts/construct', hide: 0xe0ac3c, belly: 0xb0542c, glow: 0xff6c3c },

  // Cloud Sea Peaks
  'Gale Fiend': { shape: 'monsters/bird', hide: 0x5ca4cc, glow: 0xd4f4ff },
  'Cloud Wisp': { shape: 'beasts/spirit', hide: 0xc4dcf4, belly: 0xf4faff, glow: 0x7cc4ff },
  'Snowstep Wolf': { shape: 'monsters/wolf', hide: 0xf0f4fa, glow: 0x8cd8ff },
  'Peak Warden': { shape: 'monsters/crystalGiant', hide: 0x8c98a8, glow: 0x5cb4ff, size: 1.2 },
  'Celestial Thunder Roc': { shape: 'beasts/eagle', hide: 0x4c58a4, belly: 0xe4e4f8, glow: 0xb4a4ff },

  // Crimson Demon Wastes
  'Magma Warlord': { shape: 'beasts/fiendAxe', hide: 0x9c3424, glow: 0xff8c2c },
  'Abyssal Archer': { shape: 'beasts/fiendBow', hide: 0x5c3c84, glow: 0xd08cff },
  'Cinder Hound': { shape: 'monsters/wolf', hide: 0x3c2c30, belly: 0xc84420, glow: 0xff7c24 },
  'Ashen Envoy': { shape: 'beasts/overlord', hide: 0x5c5460, belly: 0xa89c9c, glow: 0xff4c5c },
  'Chaotic Rift Sovereign': { shape: 'monsters/hydra', hide: 0x7c2c8c, glow: 0xff7cf0, size: 2.2 },

  // Activities
  'Iron Training Dummy': { shape: 'beasts/construct', hide: 0x6c707c, belly: 0x4c505c, glow: 0x5cc4ff },
  'Moving Target Dummy': { shape: 'beasts/puppetBlade', hide: 0x3c7cb4, glow: 0x8cd8ff },
  'Golden Treasure Sprite': { shape: 'monsters/toad', hide: 0xf0b42c, glow: 0xfff08c },
  'Tide Warlord': { shape: 'beasts/fiendAxe', hide: 0xa42c3c, glow: 0xff5c7c },
  'Tide Healer': { shape: 'minions/healer', hide: 0x5c2c54, belly: 0x3c7c5c, glow: 0x5cf4a4 },
  'Rift Archer': { shape: 'beasts/fiendBow', hide: 0x84304c, glow: 0xff7c9c },
  'Tide Swarmer': { shape: 'monsters/wolf', hide: 0x743044, glow: 0xff5c7c },
  'Relic Guardian': { shape: 'beasts/fiendAxe', hide: 0x3c7c6c, glow: 0xffd45c },

  // Trials, chapter by chapter
  'Rift Wolf': { shape: 'monsters/wolf', hide: 0x6c5c94, glow: 0xd48cff },
  'Hill Fiend Archer': { shape: 'beasts/fiendBow', hide: 0x5c7c44, glow: 0xffc45c },
  'Fiend Captain': { shape: 'beasts/fiendAxe', hide: 0x84342c, glow: 0xffb43c },
  'Demon King of Havoc': { shape: 'beasts/overlord', hide: 0x2c2c34, belly: 0xb4543c, glow: 0xff6c2c },
  'Colossus Spirit Shade': { shape: 'minions/super', hide: 0x3c64a4, belly: 0xc8a044, glow: 0x8ce4ff },
  'Quicksand Crab': { shape: 'monsters/crab', hide: 0xc49c5c, glow: 0xffe49c },
  'Blackwind Toad': { shape: 'monsters/toad', hide: 0x34343c, glow: 0x9cf03c },
  'River Guard': { shape: 'beasts/fiendBlade', hide: 0x2c6c74, glow: 0x5ce4e4 },
  'Iron Colossus Shade': { shape: 'beasts/construct', hide: 0x5c6474, belly: 0x3c4454, glow: 0xff8c3c },
  'South Gate Golem Shade': { shape: 'beasts/construct', hide: 0xb43c34, belly: 0xe0b04c, glow: 0xffe48c },
  'Netherbone Soldier': { shape: 'beasts/bonesBlade', hide: 0x4c4464, glow: 0x8cffb4 },
  'Soulrot Archer': { shape: 'beasts/bonesBow', hide: 0x5c3c6c, glow: 0xb4ff5c },
  'Bone Guard': { shape: 'beasts/bonesAxe', hide: 0x6c747c, glow: 0x7ce4ff },
  'Withered Bone General': { shape: 'beasts/bonesAxe', hide: 0x94342c, glow: 0xffa43c },
  'Crimson Blade Shade': { shape: 'beasts/overlord', hide: 0x9c2034, belly: 0xf0e8d8, glow: 0xff3c5c },
  Flamewing: { shape: 'monsters/bird', hide: 0xc8442c, glow: 0xffc43c },
  'Lava Golem': { shape: 'monsters/crystalGiant', hide: 0x3c3034, glow: 0xff6c1c },
  'Tushita Fire Sprite Shade': { shape: 'beasts/spirit', hide: 0xe8542c, belly: 0xffb43c, glow: 0xffe45c },
  'Eclipse Hound Sovereign Shade': { shape: 'monsters/wolf', hide: 0x24202c, glow: 0xb45cff, size: 1.4 },
  'Lion-Camel Wolf': { shape: 'monsters/wolf', hide: 0xb4844c, glow: 0xffd46c },
  Thunderwing: { shape: 'beasts/eagle', hide: 0x5c5ca4, belly: 0xc4c4e4, glow: 0xffe45c },
  'Horde Champion': { shape: 'beasts/fiendAxe', hide: 0x5c7438, glow: 0xffc43c },
  'Azure Lion & White Elephant': {
    shape: 'beasts/lion',
    hide: 0x3c7ca8,
    belly: 0xf0f0ec,
    glow: 0x8ce4f4,
    size: 1.2,
  },
  'Golden Peng Shade': { shape: 'beasts/eagle', hide: 0xd89c2c, belly: 0xfff0c4, glow: 0xffe46c, size: 1.2 },
  'Rift Vanguard': { shape: 'beasts/fiendBlade', hide: 0x6c3c94, glow: 0xf08cff },
  'Starfall Crossbow': { shape: 'beasts/fiendBow', hide: 0x34549c, glow: 0x8ce4ff },
  'Chaos Guard': { shape: 'beasts/fiendAxe', hide: 0x4c2c64, glow: 0xff7cf0 },
  'Solar Valkyrie Shade': { shape: 'beasts/valkyrie', hide: 0xe8e0cc, belly: 0xffffff, glow: 0xffc43c },

  // The tower and the heroes' trials
  'Tower Fiend': { shape: 'beasts/fiendBlade', hide: 0x3c7494, glow: 0x8ce4ff },
  'Soulfire Archer': { shape: 'beasts/fiendBow', hide: 0x6c3c84, glow: 0xff8c3c },
  'Tower Captain': { shape: 'beasts/fiendAxe', hide: 0x34546c, glow: 0xffc45c },
  'Wooden Soldier': { shape: 'beasts/puppetBlade', hide: 0xb4442c, glow: 0xffd48c },
  'Wooden Archer': { shape: 'beasts/puppetBow', hide: 0x3c7c5c, glow: 0xffd48c },
};

/**
 * Only the case changes, while spaces and signs stay: "Mist Wolf" becomes "beast_mist wolf", and
 * "Azure Lion & White Elephant" becomes "beast_azure lion & white elephant". Lower case is needed
 * because MmoActor normalizes asset ids before they are looked up, and a key with capitals would
 * never be found again. Names that differ only in case would share one id, and the later entry
 * would win. The prefix also keeps heroIdOfAsset from taking an enemy for a hero.
 */
const assetIdOf = (nameEn: string) => `beast_${nameEn.toLowerCase()}`;

/** By asset id. */
export const beastLooks: ReadonlyMap<string, CreatureLook> = new Map(
  Object.entries(LOOKS).map(([nameEn, look]) => [assetIdOf(nameEn), look]),
);

/** The asset id with which an enemy is shown. */
export function figureOf({ nameEn = '', modelId }: { nameEn?: string; modelId: string }): string {
  // The name has to match its entry exactly apart from case. A trailing space, for instance, is
  // not trimmed here and makes the lookup miss. An enemy without an English name takes the same
  // path as one that is not in the table.
  const assetId = assetIdOf(nameEn);
  // With the name "Lava Golem", the result is "beast_lava golem", whatever the model id is, so an
  // entry in the table takes precedence over the model. For a name without an entry, the model id
  // is returned unchanged, including its capitals; MmoActor normalizes it later. Callers therefore
  // get an id in both cases and cannot tell from a failure that a look is absent, which is why the
  // test compares the table with the names in use.
  return beastLooks.has(assetId) ? assetId : modelId;
}
