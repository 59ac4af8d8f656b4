import { getUiHero } from '#catalog/heroes/hero-catalog';
import type { DraftLoadout } from '#shared/draft/draft-state';
import type { DraftView, DraftViewSeat } from '#shared/draft/draft-view';
import type { ChatOptions } from '#shared/lobby/lobby-messages';
import { translate } from '#shared/text/translate';
import { isChinese, say } from '#ui/language/i18n';
import type { HeroTile } from './hero-pool.tsx';

/** What the draft's screen can ask of whoever hosts the draft. */
export interface DraftActions {
  onIntent(heroId: string): void;
  onBanSuggest(heroId: string): void;
  onBan(heroId: string | null): void;
  onPick(heroId: string): void;
  onHelpPick(heroId: string | null): void;
  onFulfillHelpPick(playerId: string): void;
  onOrderSwap(playerId: string): void;
  onOrderSwapAccept(playerId: string): void;
  onOrderSwapDecline(playerId: string): void;
  onOrderSwapCancel(): void;
  onSwap(playerId: string): void;
  onSwapAccept(playerId: string): void;
  onSwapDecline(playerId: string): void;
  onSwapCancel(): void;
  onLoadout(loadout: DraftLoadout): void;
  onReady(): void;
  onLeave(): void;
  onSendChat(text: string, options?: ChatOptions): unknown;
}

/** A view of a draft, with what follows from it for its viewer. */
export interface DraftReading extends DraftView {
  modeId: string;
  me: DraftViewSeat;
  mates: DraftViewSeat[];
  isRanked: boolean;
  isMyBanTurn: boolean;
  isMyPickTurn: boolean;
  /** The player may still name a hero for itself. */
  isChoosing: boolean;
}

export function readDraft(draft: DraftView, modeId: string): DraftReading {
  const { phase, mySeat } = draft;
  const seats = isChinese() ? draft.seats : draft.seats.map(withEnglishName);
  const me = seats[mySeat]!;
  return {
    ...draft,
    seats,
    modeId,
    me,
    mates: seats.filter((seat) => seat !== me && seat.side === me.side),
    isRanked: draft.kind === 'ranked',
    isMyBanTurn: phase === 'ban' && me.acting,
    isMyPickTurn: phase === 'pick' && me.acting && !me.locked,
    isChoosing: (phase === 'intent' || phase === 'pick') && !me.locked,
  };
}

/** Bots are named by whoever hosts the draft. */
function withEnglishName(seat: DraftViewSeat): DraftViewSeat {
  return seat.isBot ? { ...seat, name: translate(seat.name) } : seat;
}

export function heroName(heroId: string | null): string {
  const { nameZh, nameEn } = getUiHero(heroId);
  return say(nameZh, nameEn);
}

export function isBanned({ bans }: DraftReading, heroId: string): boolean {
  return bans.blue.includes(heroId) || bans.red.includes(heroId);
}

export function isPickable(draft: DraftReading, heroId: string): boolean {
  return !isBanned(draft, heroId) && (draft.myPickable.length === 0 || draft.myPickable.includes(heroId));
}

/** What is owned may be unknown: then nothing counts as lacking. */
export function lacksHero({ myPool, myPickable }: DraftReading, heroId: string): boolean {
  const owned = myPool.length > 0 ? myPool : myPickable;
  return owned.length > 0 && !owned.includes(heroId);
}

/** Banning it would spoil a plan of the player's own side. */
export function isWantedByUs({ me, mates }: DraftReading, heroId: string): boolean {
  return [me, ...mates].some(({ locked, intent }) => !locked && intent === heroId);
}

/** The hero that the screen shows, given the one that the player last looked at. */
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
  const hindrance = hindranceOf(draft, heroId);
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
    hindrance,
    badges,
    disabled: phase === 'ban' ? banned : hindrance !== undefined || !isPickable(draft, heroId),
  };
}

function hindranceOf(draft: DraftReading, heroId: string): HeroTile['hindrance'] {
  const { me, mates, seats, phase } = draft;
  const told = (zh: [string, string], en: [string, string]) => {
    const [overlay, tooltip] = say(zh, en);
    return { overlay, tooltip };
  };
  if (isBanned(draft, heroId)) return told(['已禁', '该英雄已被禁用'], ['Banned', 'This hero is banned']);
  // Where a team plays one hero, the host goes on offering what a teammate has locked.
  const isOffered = me.heroId === heroId || draft.myPickable.includes(heroId);
  if (!isOffered && mates.some((seat) => seat.heroId === heroId))
    return told(['友选', '队友已锁定该英雄'], ['Ally', 'A teammate has locked this hero']);
  if (
    draft.isRanked &&
    !draft.allowEnemyMirror &&
    seats.some((seat) => seat.side !== me.side && seat.heroId === heroId)
  )
    return told(['敌选', '敌方已锁定该英雄'], ['Enemy', 'The enemy has locked this hero']);
  if (phase !== 'ban' && lacksHero(draft, heroId))
    return told(['未拥有', '尚未拥有该英雄（非本周免费）'], ['Locked', 'Not owned, and not free this week']);
  return undefined;
}

/** A blind draft of full teams on three lanes begins by telling the player's lane. */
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
