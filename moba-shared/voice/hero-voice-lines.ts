/*
 * Builds one table of what heroes say and how their synthesized voices sound, and looks up single
 * lines in it. Heroes written out here pass through `voice`, while those from templates get a
 * pitch derived from their other data. Both ways yield the same kind of row, so a lookup need not
 * know where a hero came from. The table is built once, when the module loads. The lookup does not
 * apply the fallbacks: a caller who wants them must ask again with the other line's name.
 */
import { HERO_TEMPLATES } from '#core/heroes/guest-heroes/guest-heroes';
import type { HeroTemplate } from '#core/heroes/guest-heroes/hero-template';
import type { Locale } from '#shared/text/locale';
import type { TextPair } from '#shared/text/text-pair';

/**
 * One hero's row in the table, in the same form for both sources.
 */
interface HeroVoice {
  /**
   * Repeated in the row because the table takes its keys from here.
   */
  heroId: string;
  /** Settings for speech synthesis; 1 is the voice's normal pitch and speed. */
  pitch: number;
  rate: number;
  /**
   * By the name of the line, such as 'pick'. A missing name is normal and makes the lookup return
   * undefined.
   */
  lines: ReadonlyMap<string, { zh: string; en: string }>;
}

/**
 * The lines that each hero written out below must have. Others, such as 'move1' or 'spawn', can
 * only come from a template, so even a fallback may find nothing.
 */
type Texts = Record<'pick' | 'ult' | 'kill' | 'death', TextPair>;

/** Lines used instead of those a hero does not have. */
export const VOICE_LINE_FALLBACKS: ReadonlyMap<string, string> = new Map([
  ['move2', 'move1'],
  ['victory', 'kill'],
  ['cheer', 'kill'],
  ['taunt', 'pick'],
  ['salute', 'spawn'],
  ['dance', 'spawn'],
  ['recall', 'move1'],
]);

/**
 * Templates come last, so one with the id of a hero above would replace his row. `voice` and
 * `voiceOfTemplate` stand further down and must remain function declarations: as constants they
 * would not be initialized yet when this runs.
 */
export const HERO_VOICE_LINES: ReadonlyMap<string, HeroVoice> = new Map(
  [
    voice('pk_jianxian', [0.88, 0.98], {
      pick: ['一剑在手，江河让路。', 'Even rivers part for this blade.'],
      ult: ['此剑，断江！', 'Let the river be cleft!'],
      kill: ['胜负已分，收剑。', 'It was over when I drew.'],
      death: ['剑未折……人先……', 'The blade holds... but I...'],
    }),
    voice('vagner', [0.82, 0.95], {
      pick: ['万法皆可熔而重铸。', 'Any law can be forged anew.'],
      ult: ['乾坤为炉，重铸！', 'The world is my crucible!'],
      kill: ['顽铁一块，不堪锤炼。', 'Poor ore. It broke at once.'],
      death: ['只差……一分火候……', 'A little more... heat...'],
    }),
    voice('lyra', [1.08, 0.96], {
      pick: ['星河为线，为君织命。', 'I have a thread for every star.'],
      ult: ['群星交织，天命已定！', 'Your fate is on my loom!'],
      kill: ['此线已尽，安眠吧。', 'Here your thread ends.'],
      death: ['星光……散了……', 'The stars... unravel...'],
    }),
    voice('libai', [0.96, 1.02], {
      pick: ['且携诗酒，仗剑同游。', 'Wine, a verse, a sword. Lead on.'],
      ult: ['事了拂衣去！', 'Gone before the ink is dry!'],
      kill: ['好句！当浮一大白。', 'A fine last line. I drink to it.'],
      death: ['这一杯……留给明月……', 'This cup... is for the moon...'],
    }),
    voice('aeria_frost_archer', [1.12, 0.98], {
      pick: ['弦上凝霜，箭下无声。', 'Winter is on my string.'],
      ult: ['寒星，贯日！', 'Cold star, pierce the sun!'],
      kill: ['雪落之处，再无踪迹。', 'The snow will cover you.'],
      death: ['原来雪……是暖的……', 'The snow... feels warm...'],
    }),
    voice('valeria_hex_sheriff', [1.06, 1], {
      pick: ['玄雷在此，宵小退避。', 'The law has come, with thunder.'],
      ult: ['天网恢恢，哪里走！', 'Nobody outruns the lightning!'],
      kill: ['人犯伏法，结案。', 'Justice is served.'],
      death: ['此案……未了……', 'This case... is still...'],
    }),
    voice('agis', [0.84, 0.94], {
      pick: ['机枢已启，誓护众生。', 'Core awake. All will be kept safe.'],
      ult: ['穹顶既张，万邪莫侵！', 'Dome raised. Stay close!'],
      kill: ['祸患已除。', 'Threat removed.'],
      death: ['机枢……将熄……', 'Core... going... dark...'],
    }),
    voice('orik', [0.8, 0.93], {
      pick: ['炉火不熄，此盾不倒。', 'Get behind me. It is warm here.'],
      ult: ['炉崩，地裂！', 'Let the furnace burst!'],
      kill: ['百炼之下，皆成炉渣。', 'Nothing left but slag.'],
      death: ['替我……添把火……', 'Keep the fire... going...'],
    }),
    voice('kazar', [0.86, 0.97], {
      pick: ['千年碑文，今日应验。', 'The stones foretold this day.'],
      ult: ['古碑为门，开！', 'Ancient stone, open!'],
      kill: ['汝名已刻于碑上。', 'Your name is carved.'],
      death: ['碑文……未曾写到……', 'This was not... written...'],
    }),
    voice('vespera', [1.14, 1], {
      pick: ['镜花水月，孰真孰幻？', 'Which of me will you trust?'],
      ult: ['入我镜中，永世沉沦！', 'Look deep, and be lost!'],
      kill: ['不过一场好梦。', 'You fell for a reflection.'],
      death: ['镜子……碎了……', 'My mirror... cracks...'],
    }),
    voice('kazim', [0.82, 0.95], {
      pick: ['我立之处，便是城垒。', 'Where I stand, there is a wall.'],
      ult: ['随我，破阵！', 'With me! Break their line!'],
      kill: ['撼山易，撼我难。', 'Try the mountain next time.'],
      death: ['阵线……不可退……', 'Hold... the line...'],
    }),
    voice('wukong_jade', [0.94, 1.04], {
      pick: ['俺老孙来也！', 'Make way for the Great Sage!'],
      ult: ['看俺搅他个天翻地覆！', 'Time to turn heaven upside down!'],
      kill: ['连一棒也吃不住？', 'Was one tap too many?'],
      death: ['不过……再等五百年……', 'What is another... five hundred years...'],
    }),
    voice('lan_zephyr', [0.92, 1.01], {
      pick: ['风起之时，剑已先至。', 'My blade arrives before the wind.'],
      ult: ['八方风雨，听我号令！', 'Step into the storm!'],
      kill: ['风过，无痕。', 'Only a passing breeze.'],
      death: ['风……停了……', 'The wind... has dropped...'],
    }),
    ...HERO_TEMPLATES.map(voiceOfTemplate),
  ].map((row) => [row.heroId, row]),
);

/** Undefined for lines that only exist as an audio file. */
export function spokenHeroLine(
  heroId: string,
  line: string,
  locale: Locale,
): { text: string; pitch: number; rate: number } | undefined {
  const row = HERO_VOICE_LINES.get(heroId);
  // An unknown hero and an unknown line both end as undefined here.
  const texts = row?.lines.get(line);
  // Every locale other than 'zh-CN' gets the English text. For 'lyra' and 'pick' the result
  // carries pitch 1.08 and rate 0.96 in either language.
  return row && texts && { text: locale === 'zh-CN' ? texts.zh : texts.en, pitch: row.pitch, rate: row.rate };
}

/**
 * Takes the settings in the order pitch, rate. Both are plain numbers, so the compiler would not
 * notice if they were swapped.
 */
function voice(heroId: string, [pitch, rate]: readonly [number, number], texts: Texts): HeroVoice {
  // Turns each pair into an object with named languages, Chinese first: `pick: [a, b]` becomes
  // 'pick' with `{ zh: a, en: b }`.
  const lines = new Map(Object.entries(texts).map(([line, [zh, en]]) => [line, { zh, en }]));
  return { heroId, pitch, rate, lines };
}

/**
 * Here `voice` is the template's own texts and hides the function of that name. A template without
 * texts still gets a row, but with no lines.
 */
function voiceOfTemplate({ id, pack, targetHeightM, voice = {} }: HeroTemplate): HeroVoice {
  // Without a `pack` only the id decides.
  const isHigh = pack?.startsWith('F_') || id === 'shuangling';
  // A height of exactly 2 still gets 0.96.
  const lowPitch = targetHeightM > 2 ? 0.84 : 0.96;
  // `isHigh` outweighs the height: a hero of 2.5 m whose pack begins with 'F_' gets 1.12, not
  // 0.84. The texts already have the form `{ zh, en }` and need no conversion.
  return { heroId: id, pitch: isHigh ? 1.12 : lowPitch, rate: 1, lines: new Map(Object.entries(voice)) };
}
