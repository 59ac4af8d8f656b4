import { CASTER_IDS, CASTER_PERSONAS, type CasterEmotion, type CasterId } from '#app/caster/desk/personas';
import type { HighlightExportCue } from '#app/replays/export/export-cues';
import type { HighlightKind, HighlightMoment } from '#shared/view/spectate-records';

/** The live view's last seconds, filmed as if they were a highlight. */
export const MANUAL_HIGHLIGHT_ID = 'manual_now';
/** How far into its film a highlight's moment falls. */
export const MOMENT_FRACTION = 0.6;

/** Who speaks when, in parts of the film's length: the scene, the approach, the moment, its meaning. */
const TURNS: readonly (readonly [CasterId, CasterEmotion, from: number, until: number])[] = [
  ['moyuan', 'calm', 0.03, 0.27],
  ['lingxi', 'tension', 0.29, 0.55],
  ['xuanxiao', 'climax', 0.57, 0.78],
  ['lingxi', 'poetic', 0.8, 0.97],
];

const CLOSINGS: Record<HighlightKind, string> = {
  first_blood: '一剑破晓，先声夺人。',
  solo_kill: '狭路相逢，勇者胜。',
  multi_kill: '十步杀一人，千里不留行。',
  epic_objective: '得此一物，风云为之变色。',
  teamfight: '尘埃落定，胜负已分。',
};

const MANUAL_LINES = [
  '我们回看一下刚才的局面。',
  '双方都在找机会，注意站位。',
  '就是这里，看这一下的处理！',
  '峡谷风云，只在转瞬之间。',
];

/** A first draft from what is known of the highlight, for the player to edit. */
export function draftCues(highlight: HighlightMoment, durationSec: number): HighlightExportCue[] {
  const texts = highlight.id === MANUAL_HIGHLIGHT_ID ? MANUAL_LINES : linesOf(highlight);
  return TURNS.map(([speakerId, emotion, from, until], index) => ({
    id: `cue_${index + 1}`,
    speakerId,
    emotion,
    gender: CASTER_PERSONAS[speakerId].gender,
    text: texts[index]!,
    startSec: from * durationSec,
    endSec: until * durationSec,
  }));
}

export function withNextCaster({ speakerId: before }: HighlightExportCue): Partial<HighlightExportCue> {
  const speakerId = CASTER_IDS[(CASTER_IDS.indexOf(before) + 1) % CASTER_IDS.length]!;
  return { speakerId, gender: CASTER_PERSONAS[speakerId].gender };
}

function linesOf({ kind, heroName, victimName, summaryZh, facts = {} }: HighlightMoment): string[] {
  const skill = facts.lethalSkillName ?? facts.skillsUsed?.[0];
  const approach = victimName ? `${heroName}盯上了${victimName}` : `${heroName}已经到位`;
  return [
    `镜头给到${facts.zoneZh ?? '正面战场'}，注意双方的站位。`,
    `${approach}，${skill ? `就看这一手${skill}！` : '要动手了！'}`,
    summaryZh,
    CLOSINGS[kind],
  ];
}
