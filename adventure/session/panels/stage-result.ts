/*
 * Builds the page after a run and the leaderboard of the tower. The result page moves through
 * stages that depend on the session: no result yet, a result waiting for its receipt, and a booked
 * result. Only a booked result in the enhanced tower leads on to the blessings, and tapping one of
 * them starts the next climb.
 */
import type { AdventureSession } from '#adventure/session/adventure-session';
import { climbTower, settleStage } from '#adventure/session/stage-runs';
import { buildPanelHeader, cellAt, type PanelCell } from '#adventure/visit/panel-cell';
import { nativeRosterHeroNames } from '#core/catalogs/native-roster';
import { tell, translate } from '#shared/text/translate';

/**
 * The seventh row starts at 46 + 38 * 6 = 274 and ends at 308, still inside the page.
 */
const BOARD_ROWS = 7;

/**
 * The result and rewards of a run. If the server has not confirmed them, the player can try again. Whoever has left
 * it without choosing a blessing is asked again before the next floor.
 */
export function buildStageResult(session: AdventureSession): PanelCell[] {
  const { stage, run, receipt, online, busy, floor } = session;
  const title = stage ? tell(stage.stage.titleZh, stage.stage.titleEn) : `镇妖塔 · 第 ${floor} 层`;
  const header = buildPanelHeader(title, () => session.closePanel());
  // This covers both a missing stage and one that has no result so far; the header then falls back
  // to the tower floor if there is no stage.
  if (!stage?.result) return [...header, ...blessingCells(session)];
  const { victory, stars, elapsedSec, kills, remainingHpPct } = stage.result;
  // Offline there is no receipt to wait for, so the result counts as booked at once.
  const isBooked = !online || receipt !== null;
  // Null without a receipt. A receipt worth 0 stones gives 0, which is why the reward line
  // compares with null instead of testing for a truthy value.
  const stones = receipt && receipt.rewardSpiritStones + (receipt.firstClearBonus ?? 0);
  // The bonus is left out of this comparison. If the run earned 120 and the receipt grants 80 plus
  // a bonus of 50, the page shows 130 and still mentions the limit.
  const isLimited = receipt && receipt.rewardSpiritStones < stage.result.rewardSpiritStones;
  const limit = isLimited ? ' · 今日已达上限' : '';
  return [
    ...header,
    cellAt('outcome', [10, 46, 660, 56], {
      title: victory ? `破关成功 ${'★'.repeat(stars)}` : '挑战失败',
      detail: `用时 ${Math.round(elapsedSec)} 秒 · 击破 ${kills} · 余血 ${remainingHpPct}%`,
      active: victory,
    }),
    cellAt('lesson', [10, 108, 660, 44], {
      title: stage.result.completedSummaryZh,
      detail: stage.result.topPracticeItemZh,
    }),
    cellAt('reward', [10, 158, 660, 36], {
      title:
        stones !== null ? `已获得 ${stones} 灵石${limit}` : isBooked ? '进度已保存在本机' : '战果等待确认',
    }),
    ...(isBooked
      ? run?.modeTag === 'enhanced'
        ? blessingCells(session)
        : []
      : [
          cellAt('retry', [230, 220, 220, 60], {
            title: busy || '重新结算',
            active: true,
            tap: () => void settleStage(session),
          }),
        ]),
  ];
}

/** In the enhanced tower, the next floor starts with a blessing of the player's choice. */
function blessingCells(session: AdventureSession): PanelCell[] {
  const { climb } = session;
  // Without a climb or an offer there are no cells, so callers need no check of their own.
  return (climb?.offer ?? []).map((blessing, index) =>
    cellAt(`blessing_${blessing.id}`, [10 + 222 * index, 200, 216, 50], {
      title: `第 ${climb!.floor} 层 · ${blessing.nameZh}`,
      detail: blessing.descZh,
      active: true,
      tap: () => climbTower(session, blessing),
    }),
  );
}

export function buildLeaderboard(session: AdventureSession): PanelCell[] {
  const { board, enhanced } = session;
  const title = `登塔榜 · ${enhanced ? '强化' : '标准'}`;
  // The title is marked as typed because of the player's name, so the hero's name in it is
  // translated beforehand.
  return [
    ...buildPanelHeader(title, () => session.closePanel()),
    ...board.slice(0, BOARD_ROWS).map(({ rank, playerName, heroId, floor, elapsedSec }, index) =>
      cellAt(`rank_${rank}`, [10, 46 + 38 * index, 660, 34], {
        title: `${rank}   ${playerName} · ${translate(nativeRosterHeroNames.get(heroId) ?? heroId)}`,
        isTyped: true,
        detail: `第 ${floor} 层 · ${Math.round(elapsedSec)} 秒`,
        active: playerName === session.name,
      }),
    ),
    ...(board.length === 0 ? [cellAt('empty', [60, 130, 560, 60], { title: '榜上无人，等你登塔' })] : []),
  ];
}
