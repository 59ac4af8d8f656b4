import { readStored, wholeOr, writeStored } from '#app/settings/stored-record';
import type { CallingCard } from '#shared/account-api/roles';
import { KNOWN_LANE_IDS } from '#shared/lanes/lane-roles';

/** The card as stored on the device. It also counts likes that the player gave without an account. */
export type LocalCallingCard = CallingCard & { likesLocalBoost: number };

/** Texts as they are stored, in Chinese → English. */
export const PLAY_TIMES: ReadonlyMap<string, string> = new Map([
  ['晚间 19:00–23:30', 'Evenings 19:00–23:30'],
  ['周末全天畅玩', 'All weekend'],
  ['午间摸鱼上分', 'Lunch breaks'],
  ['深夜修仙车队', 'Late nights'],
]);

export const PLAY_STYLE_TAGS: ReadonlyMap<string, string> = new Map([
  ['稳健上分', 'Steady climber'],
  ['野王带飞', 'Jungle carry'],
  ['意识指挥', 'Shot caller'],
  ['团战先手', 'Initiator'],
  ['保护射手', 'Protector'],
  ['全能补位', 'Fills any lane'],
  ['佛系开黑', 'Just for fun'],
  ['连胜冲星', 'On a streak'],
]);

export const MAX_TAGS = 4;
export const MAX_LANES = 2;

const STORAGE_KEY = 'vantor_rift_calling_card_v1';

const DEFAULT_CARD: LocalCallingCard = {
  playTime: '晚间 19:00–23:30',
  tags: ['稳健上分', '意识指挥', '团战先手'],
  lanes: ['mid', 'jungle'],
  likesLocalBoost: 0,
};

export function loadCallingCard(): LocalCallingCard {
  return overlayCard(DEFAULT_CARD, readStored(STORAGE_KEY));
}

export function saveCallingCard(card: LocalCallingCard): void {
  writeStored(STORAGE_KEY, card);
}

/** Replaces fields of the card with valid ones from stored or received data. */
export function overlayCard(card: LocalCallingCard, outside: unknown): LocalCallingCard {
  const { showcaseHeroId, playTime, tags, lanes, likesLocalBoost }: Record<string, unknown> = Object(outside);
  const listOr = (list: unknown, isSound: (entry: unknown) => boolean, otherwise: string[]) => {
    const sound = [...new Set<string>(Array.isArray(list) ? list.filter(isSound) : [])];
    return sound.length > 0 ? sound : otherwise;
  };
  return {
    showcaseHeroId: isText(showcaseHeroId) ? showcaseHeroId : card.showcaseHeroId,
    playTime: isText(playTime) ? playTime : card.playTime,
    tags: listOr(tags, isText, card.tags),
    lanes: listOr(lanes, (lane) => isText(lane) && KNOWN_LANE_IDS.has(lane), card.lanes),
    likesLocalBoost: wholeOr(likesLocalBoost, card.likesLocalBoost),
  };
}

/**
 * Adds or removes a choice. The last remaining one cannot be removed, and above the limit the oldest one is
 * dropped.
 */
export function toggled(held: string[], choice: string, limit: number): string[] {
  if (!held.includes(choice)) return [...held, choice].slice(-limit);
  return held.length > 1 ? held.filter((other) => other !== choice) : held;
}

function isText(value: unknown): value is string {
  return typeof value === 'string' && value !== '';
}
