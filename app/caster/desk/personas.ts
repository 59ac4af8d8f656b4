/*
 * Supplies the display data of the three casters, keyed by the ids that the turn type of the AI
 * client allows. Each entry goes through persona, which derives the border and background colours
 * from a single accent colour. The Record types let the compiler reject a missing caster or
 * emotion.
 */
import type { CasterTurn } from '#battle/services/local-ai-client';

export type CasterId = CasterTurn['caster'];
export type CasterEmotion = CasterTurn['emotion'];
export type CasterGender = 'male' | 'female';

export interface CasterPersona {
  id: CasterId;
  nameZh: string;
  roleZh: string;
  gender: CasterGender;
  emblem: string;
  accentColor: string;
  borderColor: string;
  bgTint: string;
}

export const CASTER_PERSONAS: Readonly<Record<CasterId, CasterPersona>> = {
  xuanxiao: persona(
    'xuanxiao',
    { nameZh: '玄霄', roleZh: '主解说', gender: 'male', emblem: '霄' },
    '#e3b659',
  ),
  lingxi: persona('lingxi', { nameZh: '灵汐', roleZh: '副解说', gender: 'female', emblem: '汐' }, '#f09ab4'),
  moyuan: persona('moyuan', { nameZh: '墨渊', roleZh: '分析师', gender: 'male', emblem: '渊' }, '#6fd0b8'),
};

/**
 * The compiler does not notice an id that is missing here, unlike in the records.
 */
export const CASTER_IDS: readonly CasterId[] = ['xuanxiao', 'lingxi', 'moyuan'];

export const CASTER_EMOTION_LABELS: Readonly<Record<CasterEmotion, string>> = {
  calm: '从容',
  tension: '紧张',
  hype: '激昂',
  climax: '高潮',
  poetic: '诗意',
};

function persona(
  id: CasterId,
  who: Pick<CasterPersona, 'nameZh' | 'roleZh' | 'gender' | 'emblem'>,
  accentColor: string,
): CasterPersona {
  // The suffixes are alpha digits, so the accent must be a six-digit hex colour: '#e3b659' gives
  // '#e3b65999', 60% opaque, and '#e3b6591f', about 12%.
  return { id, ...who, accentColor, borderColor: `${accentColor}99`, bgTint: `${accentColor}1f` };
}
