/*
 * Obtains the right to play a stage and puts the resulting launch into the hub's state.
 * startStageRun builds a wish and gets a grant for it: from practice, from a start already paid
 * for, from the server or from the device. The grant is laid over the wish to form the ticket.
 * climbTower enters by the same way but shows an open blessing offer first, and closeOffer can
 * drop a start that is still waiting for the server.
 */
import { isVersionConflict } from '#adventure/save/save-revision-writer';
import type { StageBlessing } from '#adventure/stage/catalog/affixes-and-blessings';
import type { StageDefinition, StageKind } from '#adventure/stage/catalog/stage-records';
import {
  isEnhancedTower,
  STAGE_RULES,
  type StageTicket,
  stageOfTicket,
} from '#adventure/stage/run/run-from-ticket';
import { buildStartLoadout } from '#adventure/stage/run/stage-loadout';
import { towerPreview } from '#adventure/stage-mode/hub/hub-choices';
import { keepPaidStart, recallPaidStart } from '#adventure/stage-mode/hub/paid-starts';
import { DROPPED, type StageHub, type StageLaunch } from '#adventure/stage-mode/hub/stage-hub';
import { PICTURE_TROUBLES } from '#client/render/picture-troubles';
import { say } from '#ui/language/i18n';

export interface StageStartOptions {
  floor?: number;
  seed?: number;
  practiceReplay?: boolean;
  overrideHeroId?: string;
  blessings?: readonly StageBlessing[];
  towerChoice?: string;
}

/**
 * What is asked for, before the build is known.
 */
type Wish = Omit<StageTicket, 'build'>;
/**
 * What was allowed. Its fields replace those of the wish, so a server can change the seed, hero,
 * blessings or party.
 */
type Grant = Pick<StageLaunch, 'build' | 'runId'> & Partial<StageTicket>;

/** Starts a run. On success, the arena is shown. */
export async function startStageRun(
  hub: StageHub,
  kind: StageKind,
  stage: StageDefinition,
  options: StageStartOptions = {},
): Promise<void> {
  // A second click during a request, or while a run is open, must not start or charge another run.
  if (hub.gate.inFlight || hub.state.launch) return;
  if (!hub.services.canDraw()) {
    hub.services.onToast(say(...PICTURE_TROUBLES.no_webgl.advice));
    return;
  }
  const { floor = stage.index, practiceReplay = false, blessings = [] } = options;
  // Without a given seed, the last six digits of the clock are shifted by the floor: a time ending
  // in 123456 on floor 3 gives 123456 + 291 = 123747.
  const wish: Wish = {
    kind,
    floor,
    blessings,
    stageId: stage.id,
    seed: options.seed ?? (Date.now() % 1_000_000) + 97 * floor,
    heroId: options.overrideHeroId ?? stage.requiredHeroId ?? hub.state.heroId,
    partyNames: hub.services.coopPartyNames,
  };
  let grant: Grant | undefined;
  // Practice repeats the build of the settled run if one is still shown, and passes by both the
  // stamina check and the server.
  if (practiceReplay)
    grant = { build: hub.state.settlement?.session.build ?? buildStartLoadout(stage.id, wish.heroId) };
  else
    grant =
      recallPaidStart(hub, wish) ??
      (hub.isSignedIn
        ? await askServer(hub, wish, options.towerChoice)
        : askDevice(hub, wish, stage.staminaCost));
  // The player has already been told why, or has dropped the start, so nothing is shown here.
  if (!grant) return;
  const ticket = { ...wish, ...grant };
  // A recalled start brings its own stage and practiceReplay. Both are set anew, the stage being
  // derived from the final ticket.
  const launch = { ...ticket, practiceReplay, stage: stageOfTicket(ticket).stage };
  // Storing a recalled start again makes no duplicate, because keepPaidStart first removes the
  // entry with the same stage and hero.
  if (stage.staminaCost > 0 && !practiceReplay) keepPaidStart(hub, launch);
  hub.set({ launch, settlement: null, isResultShown: false });
  // Saves the blessings in use and empties the offer; otherwise climbTower would show the offer
  // again instead of starting this floor.
  if (isEnhancedTower(ticket) && !practiceReplay)
    hub.changeClimb({ floor, blessings: ticket.blessings ?? [], offer: [] });
}

/**
 * Continues the tower with the current floor and blessings. An open offer of blessings must be answered
 * first.
 */
export async function climbTower(hub: StageHub): Promise<void> {
  const { towerMode, climb } = hub.state;
  const { stage, floor, seed } = towerPreview(hub.state, hub.todayKey);
  // A saved climb counts only for its own floor. With a climb on floor 7 and floor 6 selected,
  // both lists are empty and the run starts without blessings.
  const { blessings = [], offer = [] } = towerMode === 'enhanced' && climb?.floor === floor ? climb : {};
  if (offer.length > 0) showOffer(hub);
  else await startStageRun(hub, 'tower', stage, { floor, seed, blessings });
}

/** Shows the blessings with the result that earned them, unless another run has been played since. */
export function showOffer(hub: StageHub): void {
  const { settlement } = hub.state;
  hub.set({ isResultShown: true, settlement: settlement?.earnedBlessing ? settlement : null });
}

/** Also takes back the blessing whose floor has not started yet. */
export function closeOffer(hub: StageHub): void {
  // Rejects the waiting start with DROPPED, which askServer turns into an undefined grant, so no
  // launch follows.
  hub.dropStart();
  hub.set({ isResultShown: false });
}

async function askServer(
  hub: StageHub,
  wish: Wish,
  towerChoice: string | undefined,
): Promise<Grant | undefined> {
  const { stageId, kind, floor, heroId, blessings = [] } = wish;
  const { account } = hub.services;
  const mode = kind === 'tower' ? hub.state.towerMode : undefined;
  // The same fields identify the request at the gate and form the message to the server.
  const body = {
    stageId,
    kind,
    floor,
    heroId,
    blessingIds: blessings.map(({ id }) => id),
    towerChoice,
    mode,
    rules: STAGE_RULES,
  };
  try {
    // The ticket is checked here, so that a retry uses the same key and is not charged again.
    return await hub.gate.request({ ...body, accountId: account.accountId }, async (idempotencyKey) => {
      const { run, profile } = await hub.awaitStart(account.stageStart({ ...body, idempotencyKey }));
      if (!run.build)
        throw new Error(say('未收到挑战配装，请重新同步', 'The stage loadout was missing. Please resync.'));
      // Takes over only the stamina; the other progress fields stay as they are.
      hub.changeProgress({ stamina: profile.stamina });
      return {
        runId: run.runId,
        seed: run.seed,
        build: run.build,
        heroId: run.heroId ?? heroId,
        blessings: (run.blessings as StageBlessing[] | undefined) ?? blessings,
        // The server replays the run with the party it has chosen, so the run must use the same one.
        partyNames: run.allies,
      };
    });
  } catch (error) {
    // Dropping was the player's own choice, so it gives no message.
    if (error === DROPPED) return undefined;
    const failure = isVersionConflict(error)
      ? new Error(say('闯关已更新，请重新加载页面', 'The trials were updated. Reload the page to play them.'))
      : error;
    hub.toastFailure(
      failure,
      say('挑战未能开始，请重试', 'Could not start the challenge. Please try again.'),
    );
    return undefined;
  }
}

function askDevice(hub: StageHub, { kind, stageId, heroId }: Wish, staminaCost: number): Grant | undefined {
  // The balance may reach zero but not go below it: 6 - 6 starts the run, while 5 - 6 is refused
  // with nothing written.
  const stamina = hub.state.progress.stamina - staminaCost;
  if (stamina < 0) {
    hub.services.onToast(say('仙露体力不足，请稍候恢复！', 'Insufficient Stamina!'));
    return undefined;
  }
  hub.changeProgress({ stamina });
  const mode = kind === 'tower' ? hub.state.towerMode : 'standard';
  // Has no runId, which later makes settleStageRun book the result on the device.
  return { build: buildStartLoadout(stageId, heroId, mode) };
}
