/*
 * Builds the page from which runs are started. Chapter tabs, floor buttons and the trial pager
 * only change fields of the session, and the next build reads them back; the other taps start,
 * sweep, claim or read something through the functions for stage runs. Stars, chests and cleared
 * trials come from the saved progress. The groups are stacked at fixed heights, the campaign above
 * the tower and the trials at the bottom.
 */
import { chapterStars, chestIdOf, dateKeyOf, FULL_STARS } from '#adventure/save/stage-profile';
import { climbFloor, losesBlessings } from '#adventure/save/tower-climb';
import type { AdventureSession } from '#adventure/session/adventure-session';
import { openTowerFloor } from '#adventure/session/stage-progress';
import {
  claimChest,
  climbTower,
  readLeaderboard,
  startStage,
  sweepStage,
} from '#adventure/session/stage-runs';
import { stageChapters } from '#adventure/stage/catalog/campaign-stages';
import { heroTrials } from '#adventure/stage/catalog/hero-trials';
import type { StageDefinition } from '#adventure/stage/catalog/stage-records';
import {
  buildTowerFloorStage,
  DAILY_STAGE_FLOOR,
  getTowerLayerKind,
} from '#adventure/stage/catalog/tower-floors';
import { buildPanelHeader, cellAt, type PanelCell } from '#adventure/visit/panel-cell';
import { isNativeRosterHero } from '#core/catalogs/native-roster';
import { clamp } from '#core/kernel/geometry';
import { translate } from '#shared/text/translate';

/**
 * Filtered once when the module loads. The page count is taken from this shorter list, so a trial
 * that is left out leaves no hole on a page.
 */
const TRIALS = heroTrials.filter(({ heroId }) => isNativeRosterHero(heroId));
const TRIALS_SHOWN = 3;

/**
 * Lists everything that can be started: a chapter's stages and chests, the tower, the daily stage and the
 * trials.
 */
export function buildStageSelect(session: AdventureSession): PanelCell[] {
  const { online } = session.progress;
  // The purse depends on the online part of the saved progress, whereas the cells below ask the
  // session whether it is online.
  const purse = online ? `   ·   仙露 ${online.stamina}/${online.maxStamina}` : '';
  return [
    ...buildPanelHeader(`渡劫闯关${purse}`, () => session.closePanel()),
    ...chapterCells(session),
    ...towerCells(session),
    ...trialCells(session),
  ];
}

// ---------------------------------------------------------------- the campaign

function chapterCells(session: AdventureSession): PanelCell[] {
  const { progress, online } = session;
  // session.chapter is a position in the list and has to be within it. The chapter's own number is
  // a separate value, used for the ids of tabs and chests.
  const shown = stageChapters[session.chapter]!;
  const { chapter, stages, chests } = shown;
  return [
    ...stageChapters.map((one, index) =>
      cellAt(`chapter_${one.chapter}`, [10 + 111 * index, 44, 106, 36], {
        title: translate(one.titleZh).split(' · ').at(-1)!,
        detail: `★ ${chapterStars(progress, one)}/${FULL_STARS * one.stages.length}`,
        active: index === session.chapter,
        tap: () => {
          session.chapter = index;
        },
      }),
    ),
    ...stages.flatMap((stage, index) => stageCells(session, stage, index)),
    // Only the server pays chests.
    ...(online ? chests : []).map(({ starsRequired, rewardSpiritStones, rewardJade }, index) => {
      // Chests are numbered from 1, both in the cell id and in the claim.
      const chestNumber = index + 1;
      // Capped at what the chest requires, so that the equality below also holds with stars to
      // spare: 12 stars for a chest of 9 show as 9/9 and make it ready, while 7 stay at 7/9.
      const stars = Math.min(starsRequired, chapterStars(progress, shown));
      // Without online progress a chest counts as not claimed.
      const isClaimed = progress.online?.claimedChests.includes(chestIdOf(chapter, chestNumber)) ?? false;
      const isReady = !isClaimed && stars === starsRequired;
      return cellAt(`chest_${chestNumber}`, [10 + 222 * index, 178, 216, 32], {
        title: isClaimed
          ? `已领取 ★ ${stars}/${starsRequired}`
          : `星匣 ★ ${stars}/${starsRequired} · ${rewardSpiritStones} 灵石 · ${rewardJade} 仙玉`,
        active: isReady,
        tap: isReady ? () => void claimChest(session, shown, chestNumber) : undefined,
      });
    }),
  ];
}

function stageCells(session: AdventureSession, stage: StageDefinition, index: number): PanelCell[] {
  const { progress, online } = session;
  const { id, titleZh, staminaCost } = stage;
  const stars = progress.starsByStage[id] ?? 0;
  // Sweeping needs a full rating and an online session.
  const canSweep = online && stars === FULL_STARS;
  const x = 10 + 222 * (index % 3);
  // Three stages to a row: index 4 lands at x 232 and y 131. Two rows end at 174, just above the
  // chests at 178.
  const y = 84 + 47 * Math.floor(index / 3);
  const cost = online ? ` · 仙露 ${staminaCost}` : '';
  // With a sweep button the stage shrinks to 160; 160 + 4 + 52 is again 216, so the columns stay
  // aligned.
  return [
    cellAt(id, [x, y, canSweep ? 160 : 216, 43], {
      title: titleZh,
      detail: `${'★'.repeat(stars)}${'☆'.repeat(FULL_STARS - stars)}${cost}`,
      tap: () => void startStage(session, stage),
    }),
    ...(canSweep
      ? [
          cellAt(`sweep_${id}`, [x + 164, y, 52, 43], {
            title: '扫荡',
            tap: () => void sweepStage(session, id),
          }),
        ]
      : []),
  ];
}

// ---------------------------------------------------------------- tower and trials

function towerCells(session: AdventureSession): PanelCell[] {
  const { progress, online, floor, enhanced, climb } = session;
  const top = openTowerFloor(progress);
  // Returns a function so that it can serve directly as a tap. The clamp keeps the floor between 1
  // and the highest open one, whatever is asked for.
  const stepTo = (wanted: number) => () => {
    session.floor = clamp(wanted, 1, top);
  };
  // Blessings can only be lost in enhanced mode. The flag changes both the detail and the tap, so
  // the warning appears before the player is asked.
  const isCostly = enhanced && losesBlessings(climb, floor);
  const y = 214;
  return [
    cellAt('floor_down', [10, y, 40, 46], { title: '−', disabled: floor <= 1, tap: stepTo(floor - 1) }),
    cellAt('tower', [54, y, 188, 46], {
      title: `镇妖塔 · 第 ${floor} 层`,
      detail: isCostly ? `将失去第 ${climb.floor} 层的祝福` : getTowerLayerKind(floor).titleZh,
      active: floor === top,
      // The question page opens here without a stage running, which makes it ask about the
      // blessings.
      tap: () => (isCostly ? session.open('quitStage') : climbTower(session)),
    }),
    cellAt('floor_up', [246, y, 40, 46], { title: '+', disabled: floor >= top, tap: stepTo(floor + 1) }),
    cellAt('enhanced', [290, y, 110, 46], {
      title: enhanced ? '强化挑战' : '标准挑战',
      detail: enhanced ? '携祝福登塔' : '无祝福',
      active: enhanced,
      tap: () => {
        session.enhanced = !enhanced;
        // The mode has to be switched first, because this line reads the new value. Enhanced mode
        // goes to the floor of the climb, standard mode to the highest open floor. The second pair
        // of parentheses runs the step at once.
        stepTo(session.enhanced ? climbFloor(climb) : top)();
      },
    }),
    cellAt('board', [404, y, 82, 46], {
      title: '登塔榜',
      disabled: !online,
      tap: () => void readLeaderboard(session),
    }),
    cellAt('daily', [490, y, 180, 46], {
      title: '每日秘境',
      detail: dateKeyOf(Date.now()),
      // The stage is built when tapped and started under the tag 'daily', not through climbTower.
      tap: () => void startStage(session, buildTowerFloorStage(DAILY_STAGE_FLOOR, 0).stage, 'daily'),
    }),
  ];
}

function trialCells(session: AdventureSession): PanelCell[] {
  const { progress, trialPage } = session;
  const pages = Math.ceil(TRIALS.length / TRIALS_SHOWN);
  // With several pages the cells are narrower to make room for the pager: three of them start at
  // 10, 198 and 386 and end at 568, before the button at 574. A single page uses the full 216.
  const width = pages > 1 ? 182 : 216;
  const shown = TRIALS.slice(TRIALS_SHOWN * trialPage, TRIALS_SHOWN * (trialPage + 1));
  return [
    ...shown.map(({ heroId, heroNameZh, stage }, index) => {
      // The local stars are consulted only if there is no online progress. When the server's list
      // exists and lacks the hero, the answer stays false even if the stage has local stars.
      const isCleared =
        progress.online?.heroTrialsCleared.includes(heroId) ?? progress.starsByStage[stage.id] !== undefined;
      return cellAt(stage.id, [10 + (width + 6) * index, 264, width, 46], {
        title: `${heroNameZh} · 试炼`,
        detail: isCleared ? '已通过' : '零仙露',
        active: heroId === session.hero,
        tap: () => void startStage(session, stage, 'hero_trial'),
      });
    }),
    ...(pages > 1
      ? [
          cellAt('trials_next', [574, 264, 96, 46], {
            title: '换一页',
            detail: `${trialPage + 1}/${pages}`,
            tap: () => {
              // Wraps round to the first page: with 3 pages, page 2 is followed by (2 + 1) % 3 =
              // 0.
              session.trialPage = (trialPage + 1) % pages;
            },
          }),
        ]
      : []),
  ];
}
