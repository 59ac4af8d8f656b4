import { createStore } from 'zustand';
import { type OwnPages, pageInUse, presetPages } from '#app/lobby/loadout/loadout-choices';
import { startingSpells } from '#app/lobby/loadout/spell-choice';
import { getUiSkin } from '#catalog/heroes/hero-catalog';
import { getModeRules } from '#core/map/mode-rules';
import type { SeatRole } from '#core/model/systems';
import type { LobbyChatLine } from '#shared/lobby/lobby-records';
import { bansAfter, fillBotLineup, type Lineup, LOCAL_PLAYER_ID, ROSTER } from './bot-lineup';
import { buildVsMatchPreview, type MatchFlowLaunchRequest } from './versus-preview';

const LANE_SEC = 4;
const KEPT_LINES = 30;

export interface MatchFlowInputs {
  modeId: string;
  aiTier: string;
  isRankedBp: boolean;
  initialHeroId: string;
  initialLane?: SeatRole;
  initialSkinId?: string;
  initialSpells: readonly string[];
  inscriptionStore: OwnPages;
  playerName: string;
  onCommitLaunch: (request: MatchFlowLaunchRequest) => void;
  onOpenRuneWorkshop: (heroId: string) => void;
  onCancel: () => void;
}

export interface MatchFlowState {
  phase: 'lanes' | 'ban' | 'pick' | 'loading';
  lane: SeatRole;
  laneSecondsLeft: number;
  bans: string[];
  heroId: string;
  skinId?: string;
  spells: string[];
  pageId?: string;
  /** What a ranked draft has settled. */
  lineup?: Lineup;
  chat: LobbyChatLine[];
}

export type MatchFlow = ReturnType<typeof createMatchFlow>;

/** From an accepted match against bots to its launch: lanes, perhaps a ban, the pick. */
export function createMatchFlow(inputs: MatchFlowInputs) {
  const { modeId, aiTier, playerName } = inputs;
  const { isTrainingMode, teamSize } = getModeRules(modeId);
  const isDrafted = inputs.isRankedBp && !isTrainingMode;
  const hasLanes = !isTrainingMode && teamSize >= 5 && modeId !== 'aram';
  const store = createStore<MatchFlowState>(() => ({
    phase: isDrafted ? 'ban' : hasLanes ? 'lanes' : 'pick',
    lane: inputs.initialLane ?? 'mid',
    laneSecondsLeft: LANE_SEC,
    bans: [],
    heroId: inputs.initialHeroId,
    skinId: inputs.initialSkinId,
    spells: startingSpells(modeId, inputs.initialSpells),
    chat: [],
  }));
  const { getState, setState } = store;
  let linesSaid = 0;

  function selectHero(heroId: string): void {
    if (heroId !== getState().heroId) setState({ heroId, skinId: undefined, pageId: undefined });
  }

  /** The player's own pages, and the hero's presets after them. */
  function offeredPages(): OwnPages {
    const { pages, activePageId } = inputs.inscriptionStore;
    return { pages: [...pages, ...presetPages(getState().heroId)], activePageId };
  }

  function request(): MatchFlowLaunchRequest {
    const { heroId, lane, skinId, spells, pageId, bans, lineup } = getState();
    const choice = {
      modeId,
      aiTier,
      localHeroId: heroId,
      localLane: lane,
      skinId: getUiSkin(heroId, skinId).id,
      spells,
      runePage: pageInUse(offeredPages(), heroId, pageId).runePage,
      ...(lineup ?? fillBotLineup(modeId, heroId, bans)),
    };
    return { ...choice, vsMatchPreview: buildVsMatchPreview(choice, playerName) };
  }

  return {
    ...store,
    inputs,
    isDrafted,
    isTraining: isTrainingMode,
    selectHero,
    offeredPages,
    request,
    selectLane: (lane: SeatRole) => setState({ lane, laneSecondsLeft: LANE_SEC }),
    passLaneSecond(): void {
      const laneSecondsLeft = getState().laneSecondsLeft - 1;
      setState(laneSecondsLeft > 0 ? { laneSecondsLeft } : { laneSecondsLeft, phase: 'pick' });
    },
    ban(heroId: string): void {
      const bans = bansAfter(heroId);
      if (bans.includes(getState().heroId)) selectHero(ROSTER.find((id) => !bans.includes(id))!);
      setState({ bans, phase: 'pick' });
    },
    addLine(text: string, fromName = playerName): void {
      const fromRoleId = fromName === playerName ? LOCAL_PLAYER_ID : 'system';
      const line = { channel: 'draft', fromRoleId, fromName, text, at: Date.now() + ++linesSaid } as const;
      setState({ chat: [...getState().chat.slice(-KEPT_LINES), line] });
    },
    lockIn(): void {
      if (getState().phase === 'loading') return;
      setState({ phase: 'loading' });
      inputs.onCommitLaunch(request());
    },
  };
}
