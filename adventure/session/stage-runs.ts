/*
 * Takes a run from the player's choice to its reward. `startStage` turns the choice into a wish,
 * gets a ticket for it from the server or makes one locally, and enters the run created from that
 * ticket. When the run has finished, `settleStage` stores or submits the result, and `goUp`
 * prepares the next floor of an enhanced climb. Chests and sweeps share `takeReward`. The
 * session's `busy` state keeps these operations apart, and progress must be updated before `goUp`
 * reads it.
 */
import { readCount, readSeconds, readText } from '#adventure/common/stored-values';
import { isVersionConflict } from '#adventure/save/save-revision-writer';
import { chestIdOf, dateKeyOf, seedOfDay } from '#adventure/save/stage-profile';
import type { AdventureSession } from '#adventure/session/adventure-session';
import {
  openTowerFloor,
  readServerProgress,
  type SessionProgress,
  withVictory,
} from '#adventure/session/stage-progress';
import { pickBlessingChoices, type StageBlessing } from '#adventure/stage/catalog/affixes-and-blessings';
import type { StageChapter } from '#adventure/stage/catalog/campaign-stages';
import type { StageDefinition, StageKind } from '#adventure/stage/catalog/stage-records';
import { buildTowerFloorStage, DAILY_STAGE_FLOOR } from '#adventure/stage/catalog/tower-floors';
import { createRunFromTicket, STAGE_RULES, type StageTicket } from '#adventure/stage/run/run-from-ticket';
import { buildStartLoadout, type StageLoadout } from '#adventure/stage/run/stage-loadout';
import type { StageBoardEntry, StagePayment, StageRunTicket, TowerMode } from '#shared/account-api/stages';
import { fieldsOf, isRecord, listOf } from '#shared/text/outside-values';

/** The ticket of a run. Runs started without a server have no id. */
export interface SessionTicket extends StageTicket {
  runId: string;
  modeTag: TowerMode;
}

/**
 * Serves twice online: as the content of the request and as the measure for the returned ticket.
 * Blessings are kept whole here and sent as ids.
 */
interface Wish {
  kind: StageKind;
  stageId: string;
  heroId: string;
  floor: number;
  mode: TowerMode;
  blessings: readonly StageBlessing[];
}

export async function readProfile({ account }: AdventureSession): Promise<SessionProgress> {
  const { profile } = await account.stageProfile();
  // Throws rather than passing off a missing profile as real progress.
  if (!isRecord(profile)) throw new TypeError('未收到闯关进度');
  return readServerProgress(profile);
}

export async function startStage(
  session: AdventureSession,
  stage: StageDefinition,
  kind: StageKind = 'campaign',
  blessings: readonly StageBlessing[] = [],
): Promise<void> {
  // `starts` also carries sweeps, so a sweep still under way holds back a new run as well.
  if (session.busy || session.starts.inFlight) return;
  // Read once, so that the id and the local seed of a daily stage belong to the same day even if
  // midnight passes in between.
  const dateKey = dateKeyOf(Date.now());
  const isDaily = kind === 'daily';
  // A stage's required hero takes precedence over the chosen one. Outside the tower the mode is
  // standard even if the enhanced tower is selected.
  const wish: Wish = {
    kind,
    stageId: isDaily ? `daily_${dateKey}` : stage.id,
    heroId: stage.requiredHeroId ?? session.hero,
    floor: isDaily ? DAILY_STAGE_FLOOR : stage.index,
    mode: kind === 'tower' && session.enhanced ? 'enhanced' : 'standard',
    blessings,
  };
  await session.whileBusy('准备试炼', whyNotStarted, async () => {
    const ticket = session.online ? await askServer(session, wish) : grantAlone(wish, dateKey);
    session.enterStage(createRunFromTicket(ticket), ticket);
    const { floor, mode } = wish;
    // Stored only once the run has been entered. The empty offer marks the choice as made: with
    // [a] owned and b chosen, [a, b] is kept, and another attempt at this floor starts with both
    // without asking again.
    if (mode === 'enhanced') session.keepClimb({ floor, blessings: ticket.blessings ?? [], offer: [] });
  });
}

function whyNotStarted(error: unknown): string {
  return isVersionConflict(error) ? '闯关已更新，请更新应用' : '开启失败，请检查仙露和进度后重试';
}

/** Starts the chosen floor of the tower. An offer of blessings must be answered first. */
export function climbTower(session: AdventureSession, chosen?: StageBlessing): void {
  const { floor, enhanced, climb } = session;
  // Blessings count only on the floor for which the climb was kept. With a climb on floor 7,
  // choosing floor 5 starts without blessings and without an offer.
  const { blessings = [], offer = [] } = enhanced && climb?.floor === floor ? climb : {};
  if (offer.length > 0 && !chosen) session.open('result');
  else
    void startStage(session, buildTowerFloorStage(floor, 0).stage, 'tower', [
      ...blessings,
      ...(chosen ? [chosen] : []),
    ]);
}

/** After a victory in the enhanced tower, the climb continues on the next floor. */
function goUp(session: AdventureSession, { floor, seed, modeTag, blessings = [] }: SessionTicket): void {
  if (modeTag === 'standard') return;
  // Limited by the updated progress. Offline, winning floor 5 makes 5 the best and opens 6, so the
  // result is min(6, 6) = 6. On the top floor the limit equals the floor just won, so the climb
  // ends without a new offer.
  session.floor = Math.min(floor + 1, openTowerFloor(session.progress));
  if (session.floor === floor) return;
  const owned = blessings.map(({ id }) => id);
  // The won floor is added to the seed, so successive floors of runs with an equal seed draw from
  // different seeds.
  session.keepClimb({ floor: session.floor, blessings, offer: pickBlessingChoices(seed + floor, owned) });
}

async function askServer(session: AdventureSession, wish: Wish): Promise<SessionTicket> {
  const { blessings, ...choice } = wish;
  const body = { ...choice, blessingIds: blessings.map(({ id }) => id), rules: STAGE_RULES };
  // The ticket is checked here, so that a retry uses the same key and is not charged again.
  return session.starts.request(body, async (idempotencyKey) => {
    const { profile, run } = await session.account.stageStart({ ...body, idempotencyKey });
    // Comes before the ticket check, so the progress shown is up to date even if the ticket is
    // then rejected.
    adoptProfile(session, profile);
    return readTicket(run, wish);
  });
}

function readTicket(run: StageRunTicket | undefined, wish: Wish): SessionTicket {
  const { kind, stageId, floor, heroId, mode, blessings } = wish;
  const build: StageLoadout | undefined = run?.build;
  // Kind, stage and floor must match exactly, which also rules out a missing run. Hero and mode
  // may be absent from the reply and then count as those asked for.
  const isAsked =
    run?.kind === kind &&
    run.stageId === stageId &&
    run.floor === floor &&
    (run.heroId ?? heroId) === heroId &&
    (run.modeTag ?? mode) === mode;
  // `isSafeInteger` rejects a missing or fractional seed and one too large to be represented
  // exactly.
  if (!isAsked || !run.runId || !Number.isSafeInteger(run.seed) || !build?.combat)
    throw new Error('无效凭据');
  // An empty list from the server is kept as it is; the requested blessings stand in only if the
  // field is absent.
  const granted = run.blessings as readonly StageBlessing[] | undefined;
  return {
    kind,
    stageId,
    floor,
    heroId,
    build,
    modeTag: mode,
    runId: run.runId,
    seed: run.seed,
    blessings: granted ?? blessings,
    // The server replays the run with the party it has chosen, so the run must use the same one.
    partyNames: run.allies,
  };
}

/** Everyone gets the same stage on one day. */
function grantAlone({ mode, ...wish }: Wish, dateKey: string): SessionTicket {
  // `mode` is taken out of the wish because the ticket calls it `modeTag`. The daily stage uses 0
  // in its seed, other runs their floor, so floors 3 and 4 are seeded differently on the same day.
  const { stageId, heroId, kind, floor } = wish;
  return {
    ...wish,
    runId: '',
    modeTag: mode,
    seed: seedOfDay(dateKey, kind === 'daily' ? 0 : floor),
    build: buildStartLoadout(stageId, heroId, mode),
  };
}

/** Submits a finished run. If there is no reply, the run is kept and can be submitted again. */
export async function settleStage(session: AdventureSession): Promise<void> {
  const { stage, run, trace } = session;
  // The receipt blocks a second submission of a settled run. After a failed one it is still unset,
  // so calling this again sends the same run and trace.
  if (!stage?.result || !run || session.busy || session.receipt) return;
  const { victory, stars, elapsedSec, verificationHash } = stage.result;
  session.open('result');
  if (!session.online) {
    // An offline defeat changes neither progress nor climb, so the blessings remain for the next
    // attempt.
    if (!victory) return;
    // Must precede `goUp`, which would otherwise find the next floor still closed.
    session.keepProgress(withVictory(session.progress, run, stars));
    goUp(session, run);
    return;
  }
  const { runId, stageId, kind, floor } = run;
  await session.whileBusy('等待服务端复算', '结算未确认，重试将使用相同的挑战记录', async () => {
    // The trace lets the server recompute the run. The receipt is set only when the reply has
    // arrived.
    session.receipt = await session.account.stageComplete({
      runId,
      stageId,
      kind,
      floor,
      victory,
      stars,
      elapsedSec,
      verificationHash,
      trace,
      heroId: stage.player.heroId,
      playerName: session.name,
    });
    adoptProfile(session, session.receipt.profile);
    if (victory) goUp(session, run);
  });
}

export function claimChest(
  session: AdventureSession,
  { chapter, chests }: StageChapter,
  chestNumber: number,
): Promise<void> {
  const { account } = session;
  return takeReward(session, () =>
    account.stageClaimChest(chapter, chestNumber).catch(async (error) => {
      // The chest has been paid if only the reply was lost, now or before.
      const { profile } = await account.stageProfile();
      // If the chest is not listed as claimed, the original error is passed on and the claim
      // counts as failed.
      if (!profile.claimedChests.includes(chestIdOf(chapter, chestNumber))) throw error;
      // Chest numbers start at 1, so chest 1 is `chests[0]`. The amount comes from the chapter
      // because the lost reply can't supply it.
      return { profile, rewardSpiritStones: chests[chestNumber - 1]!.rewardSpiritStones };
    }),
  );
}

/** Claims a stage's reward without playing it. */
export function sweepStage(session: AdventureSession, stageId: string): Promise<void> {
  const body = { stageId, count: 1 };
  // Goes through `starts` like a run, so that repeating an unconfirmed sweep uses the same key.
  return takeReward(session, () =>
    session.starts.request(body, (key) => session.account.stageSweep(stageId, body.count, key)),
  );
}

/**
 * Takes a function instead of a promise, so that nothing is sent while the session is offline or
 * busy.
 */
async function takeReward(session: AdventureSession, ask: () => Promise<StagePayment>): Promise<void> {
  if (!session.online || session.busy) return;
  await session.whileBusy('确认奖励', '奖励未确认，请核对仙露与通关星数', async () => {
    const { profile, rewardSpiritStones } = await ask();
    adoptProfile(session, profile);
    session.say(`已获得 ${rewardSpiritStones} 灵石`);
  });
}

export async function readLeaderboard(session: AdventureSession): Promise<void> {
  if (!session.online || session.busy) return;
  await session.whileBusy('正在读取榜单', '未能读取排行榜', async () => {
    const mode = session.enhanced ? 'enhanced' : 'standard';
    const { entries } = await session.account.stageLeaderboard('tower', undefined, mode);
    // Assigned before the panel opens; if the request fails, the previous board and panel stay.
    session.board = listOf(entries).map(readBoardEntry);
    session.open('leaderboard');
  });
}

/**
 * Reads each field separately, so an entry with missing names still yields a row, with empty texts
 * in their place.
 */
function readBoardEntry(value: unknown): StageBoardEntry {
  const { rank, playerName, heroId, floor, stars, elapsedSec } = fieldsOf(value);
  return {
    rank: readCount(rank),
    playerName: readText(playerName, ''),
    heroId: readText(heroId, ''),
    floor: readCount(floor),
    stars: readCount(stars),
    elapsedSec: readSeconds(elapsedSec),
  };
}

/** Replies without a profile are ignored. */
function adoptProfile(session: AdventureSession, profile: unknown): void {
  if (isRecord(profile)) session.showProgress(readServerProgress(profile));
}
