import { CASTER_IDS, CASTER_PERSONAS, type CasterEmotion, type CasterId } from '#app/caster/desk/personas';
import { nameInEnglish } from '#app/caster/script/en/names';
import { CLIMAX_FRACTION, type HighlightExportCue } from '#app/replays/export/export-cues';
import type { TextPair } from '#shared/text/text-pair';
import { translate } from '#shared/text/translate';
import type { HighlightKind, HighlightMoment } from '#shared/view/spectate-records';
import { say } from '#ui/language/i18n';

/** Id of the entry for recording the last seconds of a live match, which is treated like a highlight. */
export const MANUAL_HIGHLIGHT_ID = 'manual_now';

/**
 * Speaker, mood and time of each line, as shares of the video's length: the scene, the approach, the moment
 * itself, and what it means.
 */
const TURNS: readonly (readonly [CasterId, CasterEmotion, from: number, until: number])[] = [
  ['moyuan', 'calm', 0.02, 0.17],
  ['lingxi', 'tension', 0.18, 0.33],
  ['xuanxiao', 'climax', CLIMAX_FRACTION, 0.58],
  ['lingxi', 'poetic', 0.62, 0.95],
];

const CLOSINGS: Record<HighlightKind, TextPair> = {
  first_blood: ['一剑破晓，先声夺人。', 'First blood, and the whole rift heard it.'],
  solo_kill: ['狭路相逢，勇者胜。', 'Two went in. One walked out.'],
  multi_kill: ['十步杀一人，千里不留行。', 'Ten steps, ten falls, and never a look back.'],
  epic_objective: ['得此一物，风云为之变色。', 'Take a prize like that, and the wind turns.'],
  teamfight: ['尘埃落定，胜负已分。', 'The dust settles, and we know who won.'],
};

const MANUAL_LINES: readonly TextPair[] = [
  ['我们回看一下刚才的局面。', "Let's see that again."],
  ['双方都在找机会，注意站位。', 'Both sides want a way in. Watch where they stand.'],
  ['就是这里，看这一下的处理！', 'Here it comes. Look at that!'],
  ['峡谷风云，只在转瞬之间。', 'Blink, and the rift has changed.'],
];

/** Creates lines from the facts about the highlight. The player can edit them. */
export function draftCues(highlight: HighlightMoment, durationSec: number): HighlightExportCue[] {
  const texts = highlight.id === MANUAL_HIGHLIGHT_ID ? MANUAL_LINES : linesOf(highlight);
  return TURNS.map(([speakerId, emotion, from, until], index) => ({
    id: `cue_${index + 1}`,
    speakerId,
    emotion,
    gender: CASTER_PERSONAS[speakerId].gender,
    text: say(...texts[index]!),
    startSec: from * durationSec,
    endSec: until * durationSec,
  }));
}

export function withNextCaster({ speakerId: before }: HighlightExportCue): Partial<HighlightExportCue> {
  const speakerId = CASTER_IDS[(CASTER_IDS.indexOf(before) + 1) % CASTER_IDS.length]!;
  return { speakerId, gender: CASTER_PERSONAS[speakerId].gender };
}

/**
 * What happened. The English text of a match still contains Chinese hero names, which are translated here.
 */
export function storyOf({
  summaryZh,
  summaryEn,
}: Pick<HighlightMoment, 'summaryZh' | 'summaryEn'>): TextPair {
  return [summaryZh, summaryEn.replace(/[\p{Script=Han}·]+(?: \d+)?/gu, translate)];
}

function linesOf(highlight: HighlightMoment): TextPair[] {
  const { kind, heroName, victimName, facts = {} } = highlight;
  const skill = facts.lethalSkillName ?? facts.skillsUsed?.[0];
  const [hero, victim] = [translate(heroName), translate(victimName)];
  const approach = victimName
    ? [`${heroName}盯上了${victimName}`, `${hero} has eyes on ${victim}`]
    : [`${heroName}已经到位`, `${hero} is in position`];
  const action = skill
    ? [`就看这一手${skill}！`, `now for ${translate(skill)}!`]
    : ['要动手了！', 'and here we go!'];
  return [
    [
      `镜头给到${facts.zoneZh ?? '正面战场'}，注意双方的站位。`,
      `Over to ${nameInEnglish(facts.zoneZh ?? '正面战场')}. Watch where they stand.`,
    ],
    [`${approach[0]}，${action[0]}`, `${approach[1]}, ${action[1]}`],
    storyOf(highlight),
    CLOSINGS[kind],
  ];
}
