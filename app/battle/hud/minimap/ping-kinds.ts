import { PingType } from '#shared/wire/wire-enums';
import type { LineGlyphName } from '#ui/ornaments/line-glyphs';

interface PingWheelEntry {
  type: PingType;
  zh: string;
  en: string;
  glyph: LineGlyphName;
  /** Distance in pixels from the place where the wheel was opened. */
  dx: number;
  dy: number;
}

export const PING_WHEEL_ENTRIES: readonly PingWheelEntry[] = [
  { type: PingType.Danger, zh: '危险', en: 'Danger', glyph: 'warning', dx: 0, dy: -74 },
  { type: PingType.Attack, zh: '进攻', en: 'Attack', glyph: 'sword_clash', dx: 54, dy: -54 },
  { type: PingType.OnMyWay, zh: '正在赶来', en: 'OMW', glyph: 'forward', dx: 76, dy: 0 },
  { type: PingType.Rally, zh: '集合', en: 'Rally', glyph: 'flag', dx: 54, dy: 54 },
  { type: PingType.Assist, zh: '请求支援', en: 'Assist', glyph: 'people', dx: 0, dy: 74 },
  { type: PingType.Retreat, zh: '撤退', en: 'Retreat', glyph: 'back', dx: -54, dy: 54 },
  { type: PingType.Missing, zh: '敌人不见了', en: 'Missing', glyph: 'help', dx: -76, dy: 0 },
  { type: PingType.Normal, zh: '注意', en: 'Ping', glyph: 'bell', dx: -54, dy: -54 },
];
