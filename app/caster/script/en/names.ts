/*
 * Turns the Chinese names inside facts into the English that casters use, and wraps a whole script
 * so that its lines receive those names. inEnglish walks through the nested script and replaces
 * its functions; when such a function runs, sayNames goes through the arguments and hands each
 * string to nameInEnglish. That looks for an exact entry in CASTER_NAMES first, then tries to read
 * a hero with a side, and falls back on translate. The same table feeds NAMED_PLACES, which
 * line-forms.ts uses to ignore names when it compares lines.
 */
import { translate } from '#shared/text/translate';

/** Chinese names of places and monsters → what English casters call them, including the article. */
const CASTER_NAMES = new Map(
  Object.entries({
    CELESTIAL: 'the Celestials',
    DEMON: 'the Demons',
    蓝方: 'Blue',
    红方: 'Red',

    上路: 'top lane',
    中路: 'mid lane',
    下路: 'bot lane',
    大桥: 'the bridge',
    野区: 'the jungle',
    河道: 'the river',
    上半河道: 'the top river',
    下半河道: 'the bot river',
    灵龙坑: 'the dragon pit',
    九渊大龙坑: 'the Abyssal pit',
    大龙坑: 'the Abyssal pit',
    蓝方高地: "Blue's base",
    红方高地: "Red's base",
    蓝方蓝区: "Blue's top jungle",
    蓝方红区: "Blue's bot jungle",
    红方蓝区: "Red's bot jungle",
    红方红区: "Red's top jungle",
    蓝方蓝BUFF区: "Blue's blue buff",
    蓝方红BUFF区: "Blue's red buff",
    红方蓝BUFF区: "Red's blue buff",
    红方红BUFF区: "Red's red buff",
    蓝方蓝区苍狼点: "Blue's wolves",
    红方蓝区苍狼点: "Red's wolves",
    蓝方蓝区金蟾点: "Blue's toad",
    红方蓝区金蟾点: "Red's toad",
    蓝方红区食铁雀点: "Blue's raptors",
    红方红区食铁雀点: "Red's raptors",
    蓝方红区石甲点: "Blue's golems",
    红方红区石甲点: "Red's golems",
    敌方半区方向: 'enemy territory',

    九渊大龙: 'the Abyssal Dragon',
    元素灵龙: 'the dragon',
    裂隙先锋: 'the Pioneer',
    远古巨龙: 'the Elder Dragon',
    青冥石灵: 'blue buff',
    石灵幼崽: 'blue buff',
    赤焰妖猿: 'red buff',
    赤焰小猿: 'red buff',
    苍狼王: 'the wolves',
    苍狼: 'the wolves',
    食铁大雀: 'the raptors',
    食铁雀: 'the raptors',
    山岩力士: 'the golems',
    小石人: 'the golems',
    金蟾: 'the toad',
    河道蟹仙: 'the crab',
    河道蟹: 'the crab',
    小兵: 'the minions',
    防御塔: 'the turret',
    高地水晶: 'the inhibitor',

    主解说: 'Play-by-play',
    副解说: 'Co-host',
    分析师: 'Analyst',
  }),
);
/**
 * Splits a label into side and hero, while an optional lane or role and a trailing number such as
 * #2 are matched but not captured. The hero part is lazy so that the number is left to the last
 * group. It needs at least one character, so a side on its own does not match.
 */
const SIDED_HERO = /^(蓝方|红方)(?:上路|打野|中路|下路|辅助)?(.+?)(?:#\d+)?$/;
/**
 * There is no g flag, so test() keeps no position between calls and the one expression can be
 * shared.
 */
const CHINESE = /\p{Script=Han}/u;

/**
 * Holds every value of the table, monsters, sides and caster roles as well as places, with repeats
 * such as "the Abyssal pit". line-forms.ts builds a pattern from them, so a new entry in
 * CASTER_NAMES also changes which lines count as alike.
 */
export const NAMED_PLACES: readonly string[] = [...CASTER_NAMES.values()];

export function nameInEnglish(text: string): string {
  // The exact lookup has to come before the pattern below. 蓝方高地 is "Blue's base" here, but it also
  // starts with a side and would otherwise be read as a hero called 高地.
  const known = CASTER_NAMES.get(text);
  // Text without Chinese characters, such as a score or a name already in English, is returned
  // unchanged. Keys like DEMON contain none either, which is why the table is asked first.
  if (known || !CHINESE.test(text)) return known ?? text;
  // exec gives null when the text does not start with a side; the empty array and the defaults
  // then leave hero empty, and the text goes on to plain translation.
  const [, side = '', hero = ''] = SIDED_HERO.exec(text) ?? [];
  // The pattern captures just 蓝方 or 红方 as the side, and both are keys of the table, so this lookup
  // finds "Blue" or "Red". Removing either key would put "undefined" into the spoken name.
  if (hero) return `${CASTER_NAMES.get(side)}'s ${translate(hero)}`;
  const name = translate(text);
  // Names ending in 灵龙 get an article, to match the table's own entries, which bring theirs. The
  // general 元素灵龙 has been answered by the table before this point.
  return text.endsWith('灵龙') ? `the ${name}` : name;
}

/**
 * Rules pass facts with the game's Chinese names. This wraps the functions of a script so that they receive
 * English names; `finish` can then correct the finished text.
 */
export function inEnglish<Part>(part: Part, finish?: (text: string) => string): Part {
  // The wrapper translates at call time, because the facts exist only then. A line without
  // arguments still works, as there is simply nothing to convert.
  if (typeof part === 'function') {
    return ((...facts: unknown[]) => {
      const said = part(...facts.map(sayNames));
      // finish is applied to text alone; a function that returns something else has its result
      // passed on as it is.
      return finish && typeof said === 'string' ? finish(said) : said;
    }) as Part;
  }
  // Arrays need their own branch before the isPlain check, which rejects them and would leave the
  // wordings inside unwrapped.
  if (Array.isArray(part)) return part.map((entry) => inEnglish(entry, finish)) as Part;
  // Fixed strings in a script end here and are returned untouched, so finish does not reach them,
  // unlike text that comes out of a function.
  if (!isPlain(part)) return part;
  return Object.fromEntries(
    Object.entries(part).map(([key, entry]) => [key, inEnglish(entry, finish)]),
  ) as Part;
}

/**
 * Converts strings at any depth of arrays and plain objects and builds new containers, so the
 * caller's facts keep their Chinese names. Object keys stay as they are, since the lines read
 * their facts by key. Numbers, booleans, undefined and class instances pass through.
 */
function sayNames(fact: unknown): unknown {
  if (typeof fact === 'string') return nameInEnglish(fact);
  if (Array.isArray(fact)) return fact.map(sayNames);
  if (!isPlain(fact)) return fact;
  return Object.fromEntries(Object.entries(fact).map(([key, value]) => [key, sayNames(value)]));
}

/**
 * Accepts objects whose direct prototype is Object.prototype. Maps, dates and class instances
 * fail, which keeps them from being rebuilt by Object.entries and losing their methods or
 * contents.
 */
function isPlain(value: unknown): value is Record<string, unknown> {
  return typeof value === 'object' && value !== null && Object.getPrototypeOf(value) === Object.prototype;
}
