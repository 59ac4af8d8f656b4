import { getUiHero } from '#catalog/heroes/hero-catalog';
import type { DraftLoadout } from '#shared/draft/draft-state';
import type { DraftView, DraftViewSeat } from '#shared/draft/draft-view';
import type { ChatOptions } from '#shared/lobby/lobby-messages';
import { getGameMode } from '#shared/matchmaking/game-modes';
import { shownPlayerName } from '#shared/text/shown-player';
import type { TextPair } from '#shared/text/text-pair';
import { say } from '#ui/language/i18n';
import type { HeroTile } from './hero-pool.tsx';

/**
 * The requests that the draft screen can make to the host of the draft. What they return must reach the buttons and
 * the spell slots, which wait for the server's answer.
 */
export interface DraftActions {
  onIntent(heroId: string): unknown;
  onBanSuggest(heroId: string): unknown;
  onBan(heroId: string | null): unknown;
  onPick(heroId: string): unknown;
  onHelpPick(heroId: string | null): unknown;
  onFulfillHelpPick(playerId: string): unknown;
  onOrderSwap(playerId: string): unknown;
  onOrderSwapAccept(playerId: string): unknown;
  onOrderSwapDecline(playerId: string): unknown;
  onOrderSwapCancel(): unknown;
  onSwap(playerId: string): unknown;
  onSwapAccept(playerId: string): unknown;
  onSwapDecline(playerId: string): unknown;
  onSwapCancel(): unknown;
  onLoadout(loadout: DraftLoadout): unknown;
  onReady(): unknown;
  onLeave(): unknown;
  onSendChat(text: string, options?: ChatOptions): unknown;
}

/** Shown while the player asks to leave and the host can't hear it. */
export const NO_WAY_OUT: TextPair = [
  '连接中断，重连后才能退出选将。',
  'The connection is lost. You can leave the draft once it is back.',
];

/** A draft as one player sees it, with all names in that player's language. */
export interface DraftReading extends DraftView {
  modeId: string;
  me: DraftViewSeat;
  mates: DraftViewSeat[];
  isDuel: boolean;
  isRanked: boolean;
  isMyBanTurn: boolean;
  isMyPickTurn: boolean;
  /** Whether the player can still mark a hero they want to play. */
  isChoosing: boolean;
}

export function readDraft(draft: DraftView, modeId: string): DraftReading {
  const { phase, mySeat } = draft;
  const seats = draft.seats.map(withShownName);
  const me = seats[mySeat]!;
  const mates = seats.filter((seat) => seat !== me && seat.side === me.side);
  return {
    ...draft,
    seats,
    modeId,
    me,
    mates,
    isDuel: mates.length === 0,
    isRanked: draft.kind === 'ranked',
    isMyBanTurn: phase === 'ban' && me.acting,
    isMyPickTurn: phase === 'pick' && me.acting && !me.locked,
    isChoosing: (phase === 'intent' || phase === 'pick') && !me.locked,
  };
}

function withShownName(seat: DraftViewSeat): DraftViewSeat {
  const name = shownPlayerName(seat.name, seat.isBot);
  return name === seat.name ? seat : { ...seat, name };
}

export function isBanned({ bans }: DraftReading, heroId: string): boolean {
  return bans.blue.includes(heroId) || bans.red.includes(heroId);
}

export function isPickable(draft: DraftReading, heroId: string): boolean {
  return !isBanned(draft, heroId) && (draft.myPickable.length === 0 || draft.myPickable.includes(heroId));
}

/** If it is unknown which heroes the player owns, none counts as missing. */
export function lacksHero({ myPool, myPickable }: DraftReading, heroId: string): boolean {
  const owned = myPool.length > 0 ? myPool : myPickable;
  return owned.length > 0 && !owned.includes(heroId);
}

/** Whether the player or a teammate plans to play the hero, so that it should not be banned. */
export function isWantedByUs({ me, mates }: DraftReading, heroId: string): boolean {
  return [me, ...mates].some(({ locked, intent }) => !locked && intent === heroId);
}

/** The hero shown on the screen. `previewId` is the one that the player selected last. */
export function shownHeroOf(draft: DraftReading, previewId: string | undefined): string {
  const { me, myPickable, phase } = draft;
  if (phase !== 'ban' && me.heroId) return me.heroId;
  const fits = (heroId: string | null | undefined) =>
    heroId && (!draft.isChoosing || isPickable(draft, heroId));
  return getUiHero([previewId, me.intent].find(fits) ?? myPickable[0]).id;
}

export function tileOfHero(draft: DraftReading, heroId: string): HeroTile {
  const { me, mates, phase, modeId } = draft;
  const banned = isBanned(draft, heroId);
  const blockReason = blockReasonOf(draft, heroId);
  const choosing = banned ? [] : mates.filter(({ locked }) => !locked);
  const votes =
    modeId === 'clone_5v5'
      ? [me, ...mates].filter((seat) => (seat.heroId ?? seat.intent) === heroId).length
      : 0;
  const badges = [];
  if (choosing.some(({ helpPickHeroId }) => helpPickHeroId === heroId)) badges.push(say('帮抢', 'Asked'));
  else if (choosing.some(({ intent }) => intent === heroId)) badges.push(say('友预选', 'Wanted'));
  if (votes > 0) badges.push(say(`${votes}票`, `×${votes}`));
  return {
    blockReason,
    badges,
    disabled: phase === 'ban' ? banned : blockReason !== undefined || !isPickable(draft, heroId),
  };
}

function blockReasonOf(draft: DraftReading, heroId: string): HeroTile['blockReason'] {
  const { me, mates, seats, phase } = draft;
  const told = (zh: [string, string], en: [string, string]) => {
    const [overlay, tooltip] = say(zh, en);
    return { overlay, tooltip };
  };
  if (isBanned(draft, heroId)) return told(['已禁', '该英雄已被禁用'], ['Banned', 'This hero is banned']);
  // In modes where the whole team plays one hero, the host still offers a hero that a teammate has locked.
  const isOffered = me.heroId === heroId || draft.myPickable.includes(heroId);
  if (!isOffered && mates.some((seat) => seat.heroId === heroId))
    return told(['友选', '队友已锁定该英雄'], ['Ally', 'A teammate has locked this hero']);
  if (
    draft.isRanked &&
    !draft.allowEnemyMirror &&
    seats.some((seat) => seat.side !== me.side && seat.heroId === heroId)
  )
    return told(['敌选', '敌方已锁定该英雄'], ['Enemy', 'The enemy has locked this hero']);
  if (phase !== 'ban' && !isOffered && lacksHero(draft, heroId))
    // Where heroes are dealt, the pool says nothing about what the player owns.
    return getGameMode(draft.modeId)?.draft === 'aram_random'
      ? told(['未抽到', '本局没有抽到该英雄'], ['Not dealt', "You weren't dealt this hero"])
      : told(['未拥有', '尚未拥有该英雄（非本周免费）'], ['Not owned', 'Not owned, and not free this week']);
  return undefined;
}

/**
 * Whether the draft starts by telling players their lane. Only blind drafts of full teams on maps with three
 * lanes do.
 */
export function wantsLaneHint({ isRanked, phase, me, seats, modeId }: DraftReading): boolean {
  return (
    !isRanked &&
    phase === 'pick' &&
    me.lane !== null &&
    !me.locked &&
    seats.length >= 10 &&
    !/aram|clone/.test(modeId)
  );
}
