/*
 * Chooses the words for the draft: a title, a hint and a status for each seat. The title and the
 * hint both go by shownPhase, not by the phase itself, so they can't disagree about a duel. Within
 * a phase, and throughout seatStatus, the first test that fits decides the text, so the order of
 * the tests ranks the messages.
 */
import { heroName } from '#app/battle/hud/hud-texts';
import type { DraftReading } from '#app/lobby/draft/draft-reading';
import type { DraftViewSeat } from '#shared/draft/draft-view';
import type { ShownRank } from '#shared/ranks/rank-labels';
import { say } from '#ui/language/i18n';
import { rankLabel } from '#ui/rank/rank-label';

/** In a duel there is nobody to trade with, so the time for it is for the last changes, too. */
function shownPhase({ phase, isDuel }: DraftReading): DraftReading['phase'] {
  return phase === 'swap' && isDuel ? 'final' : phase;
}

export function draftTitle(draft: DraftReading): string {
  const { banLocked, locked } = draft.me;
  switch (shownPhase(draft)) {
    case 'intent':
      return say('预选意向英雄', 'Declare your hero');
    case 'ban':
      if (draft.isMyBanTurn) return say('请您禁用英雄', 'Ban a hero');
      return banLocked
        ? say('已禁用 · 等待其他玩家', 'Banned · waiting')
        : say('队友禁用中 · 可点击想禁', 'Your team is banning');
    case 'pick':
      // Comes before the test for ranked drafts, so this mode speaks of votes whatever the kind of
      // draft.
      if (draft.modeId === 'clone_5v5')
        return locked
          ? say('全队英雄已锁定', 'Your vote is in')
          : say('克隆大作战 · 投票选将', 'Vote for a hero');
      if (!draft.isRanked)
        return locked
          ? say('已锁定 · 等待队友', 'Locked · waiting')
          : say('自由选将 · 请选择英雄', 'Choose your hero');
      // A locked player never gets this title, since isMyPickTurn is already false once the seat
      // is locked.
      if (draft.isMyPickTurn) return say('轮到您锁定英雄', 'Your turn to pick');
      return locked
        ? say('已锁定 · 等待其余楼层', 'Locked · waiting')
        : say('等待当前楼层选将', 'Others are picking');
    case 'swap':
      return say('交换英雄与确认阵容', 'Trade heroes');
    case 'final':
      return say('最后调整 · 准备出战', 'Last changes');
    default:
      return say('请您选择英雄', 'Choose your hero');
  }
}

/**
 * In a duel the hints about teammates make no sense, so the intent phase and the wait for the
 * other player's ban give an empty string.
 */
export function draftHint(draft: DraftReading): string {
  const { isDuel } = draft;
  switch (shownPhase(draft)) {
    case 'intent':
      return isDuel
        ? ''
        : say(
            '点击英雄立即预选（队友可见，防止误禁），排位可点击队友换楼',
            'Choose a hero to show your team, so nobody bans it by mistake',
          );
    case 'ban':
      if (draft.isMyBanTurn)
        return say('选择英雄点击「禁用」或点击「空禁」放弃禁用', 'Choose a hero to ban, or pass');
      return isDuel
        ? ''
        : say(
            '可点击英雄发送「想禁」提醒，或点击队友「换楼」',
            'Suggest a ban, or trade places with a teammate',
          );
    case 'pick':
      return draft.isRanked && !isDuel
        ? wavePrefix(draft) + rankedPickHint(draft)
        : say('点击英雄即刻预览，确认无误后点击「锁定」', 'Look at a hero, then lock it in');
    case 'swap':
      return say(
        '点击队友互换英雄（与 AI 队友可即时互换），确认无误可提前进入调整',
        'Trade with a teammate (bots agree at once), or get ready',
      );
    case 'final':
      return say(
        '调整皮肤、灵技、铭文与出装，点击「准备就绪」立即开战',
        'Set your skin, spells, runes and build, then get ready',
      );
    default:
      return '';
  }
}

/**
 * The text ends with its own separator, so the caller can simply put the hint after it: wave 2 of
 * 5 gives "Round 2/5 · ". If either number is missing or 0, nothing is put in front.
 */
function wavePrefix({ pickWave, totalPickWaves }: DraftReading): string {
  return pickWave && totalPickWaves
    ? say(`第 ${pickWave}/${totalPickWaves} 轮 · `, `Round ${pickWave}/${totalPickWaves} · `)
    : '';
}

function rankedPickHint({ isMyPickTurn, me }: DraftReading): string {
  if (isMyPickTurn)
    return say(
      '点击英雄预选并点击「锁定」（可一键帮队友抢英雄）',
      'Lock in your hero, or one that a teammate asks for',
    );
  return me.locked
    ? say('点击已锁定队友右侧图标可立即互换英雄', 'You can trade with teammates who have locked in')
    : say(
        '可预选、点击「请求帮抢」或与先选队友「换楼」',
        'Declare a hero, ask for it to be picked, or trade places',
      );
}

/**
 * A seat can fit several of these tests at once. One that has banned and also marked a hero reads
 * "Has banned" during the ban phase and "Wants" with the hero's name only later. The rank is the
 * last resort, for a seat with no hero and nothing to report.
 */
export function seatStatus({ phase }: DraftReading, seat: DraftViewSeat, rank?: ShownRank | null): string {
  const heroId = seat.heroId ?? seat.intent;
  // Looked up even when there is no hero, but used only where heroId has been tested.
  const hero = heroName(heroId);
  const isBanning = phase === 'ban';
  if (isBanning && seat.banSuggest) return `${say('想禁', 'Ban')} ${heroName(seat.banSuggest)}`;
  // Once the seat is locked, an open request no longer counts and the locked hero is shown.
  if (!seat.locked && seat.helpPickHeroId)
    return `${say('求帮抢', 'Asks for')} ${heroName(seat.helpPickHeroId)}`;
  if (seat.locked) return heroId ? say(`${hero} · 已锁定`, hero) : say('已锁定', 'Locked');
  if (seat.acting && isBanning) return say('正在禁用...', 'Banning…');
  // Acting during the ban phase has already returned above, so this can only mean picking.
  if (seat.acting)
    return heroId ? say(`选将中 · ${hero}`, `Picking · ${hero}`) : say('正在选择...', 'Picking…');
  if (isBanning && seat.banLocked) return say('已禁用', 'Has banned');
  if (heroId) return `${say('预选', 'Wants')} ${hero}`;
  return rank ? rankLabel(rank, { compact: true }) : say('等待中', 'Waiting');
}
