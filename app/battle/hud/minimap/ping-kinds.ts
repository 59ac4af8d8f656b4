/*
 * Lists the pings of the wheel with their names and places, clockwise from the top.
 */
import { PingType } from '#shared/wire/wire-enums';

interface PingWheelEntry {
  type: PingType;
  zh: string;
  en: string;
  /** Distance in pixels from the place where the wheel was opened. */
  dx: number;
  /**
   * Positive values point down. The diagonal entries use 54 on both axes, which puts them about 76
   * pixels from the centre, close to the 74 and 76 of the others.
   */
  dy: number;
}

export const PING_WHEEL_ENTRIES: readonly PingWheelEntry[] = [
  { type: PingType.Danger, zh: '危险', en: 'Danger', dx: 0, dy: -74 },
  { type: PingType.Attack, zh: '进攻', en: 'Attack', dx: 54, dy: -54 },
  { type: PingType.OnMyWay, zh: '正在赶来', en: 'OMW', dx: 76, dy: 0 },
  { type: PingType.Rally, zh: '集合', en: 'Rally', dx: 54, dy: 54 },
  { type: PingType.Assist, zh: '请求支援', en: 'Assist', dx: 0, dy: 74 },
  { type: PingType.Retreat, zh: '撤退', en: 'Retreat', dx: -54, dy: 54 },
  { type: PingType.Missing, zh: '敌人不见了', en: 'Missing', dx: -76, dy: 0 },
  { type: PingType.Normal, zh: '注意', en: 'Ping', dx: -54, dy: -54 },
];
