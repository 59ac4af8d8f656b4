import { createStore } from 'zustand';
import {
  bansAfter,
  fillBotLineup,
  type Lineup,
  LOCAL_PLAYER_ID,
  orderRoster,
  ROSTER,
} from '#app/battle/launch/bot-lineup';
import { buildVsMatchPreview, type MatchFlowLaunchRequest } from '#app/battle/launch/versus-preview';
import { type OwnPages, pageInUse, presetPages } from '#app/lobby/loadout/loadout-choices';
import type { LocalMatch } from '#app/shell/lobby-model';
import { rememberSpells, startingSpells } from '#app/shell/spell-choice';
import { getUiSkin } from '#catalog/heroes/hero-catalog';
import { Mulberry32Random, shuffled } from '#core/kernel/random-streams';
import { getModeRules } from '#core/map/mode-rules';
import type { SeatRole } from '#core/model/systems';
import { hasLaneRoles, laneOfSpells, laneOn, teamLanesOn } from '#shared/lanes/lane-defaults';
import type { LobbyChatLine } from '#shared/lobby/lobby-records';
import { spellsForLane } from '#shared/lobby/mode-spells';

const LANE_SEC = 4;
const KEPT_LINES = 30;

export interface MatchFlowInputs extends LocalMatch {
  aiTier: string;
  initialHeroId: string;
  initialLane?: SeatRole;
  initialSkinId?: string;
  initialSpells: readonly string[];
  inscriptionStore: OwnPages;
  playerName: string;
  /** Determines which heroes the bots play. */
  seed: number;
  onCommitLaunch: (request: MatchFlowLaunchRequest) => void;
  onOpenRuneWorkshop: (heroId: string) => void;
  onCancel: () => void;
}

export interface MatchFlowState {
  phase: 'lanes' | 'ban' | 'pick' | 'loading';
  lane: SeatRole;
  laneSecondsLeft: number;
  /** All heroes in the order in which the bots get them. */
  roster: string[];
  bans: string[];
  heroId: string;
  skinId?: string;
  spells: string[];
  pageId?: string;
  /** Heroes and lanes from a ranked draft. */
  lineup?: Lineup;
  chat: LobbyChatLine[];
}

export type MatchFlow = ReturnType<typeof createMatchFlow>;

/** The steps from an accepted match against bots to its launch: lane, ban in some modes, and pick. */
export function createMatchFlow(inputs: MatchFlowInputs) {
  const { modeId, aiTier, playerName } = inputs;
  const { isTrainingMode, teamSize, mapVariant } = getModeRules(modeId);
  const isDrafted = inputs.isRankedBp && !isTrainingMode;
  const hasLanes = !isTrainingMode && teamSize >= 5 && hasLaneRoles(modeId);
  const wishedLane = laneOn(mapVariant, inputs.initialLane ?? 'mid');
  const random = new Mulberry32Random(inputs.seed);
  const store = createStore<MatchFlowState>(() => ({
    phase: isDrafted ? 'ban' : hasLanes ? 'lanes' : 'pick',
    lane: wishedLane,
    laneSecondsLeft: LANE_SEC,
    roster: shuffled(ROSTER, random),
    bans: [],
    heroId: inputs.initialHeroId,
    skinId: inputs.initialSkinId,
    spells: spellsOn(wishedLane),
    chat: [],
  }));
  const { getState, setState } = store;
  let linesSaid = 0;

  /**
   * The player's usual spells, except that Smite belongs to the jungle: few survive there without it. Where no lane is
   * chosen, it leads there.
   */
  function spellsOn(lane: SeatRole): string[] {
    const usual = startingSpells(modeId, inputs.initialSpells);
    const hasSmite = usual.includes('s_smite');
    const isFitting = isTrainingMode || (lane === 'jungle' ? hasSmite : !hasSmite || !hasLanes);
    return isFitting ? usual : spellsForLane(modeId, lane);
  }

  /** Small teams choose no lane, so the spells tell it. */
  function laneFor({ lane, spells }: MatchFlowState): SeatRole {
    if (hasLanes || isTrainingMode || !hasLaneRoles(modeId)) return lane;
    const told = laneOfSpells(spells);
    return told && teamLanesOn(mapVariant).includes(told) ? told : wishedLane;
  }

  /** Applies a choice of the player and updates the bots' heroes. */
  function choose(choice: Partial<MatchFlowState>): void {
    const chosen = { ...getState(), ...choice };
    const next = { ...chosen, lane: laneFor(chosen), modeId };
    const roster = orderRoster(next.roster, (order) => ({ ...next, roster: order }), random);
    setState({ ...choice, lane: next.lane, roster });
  }

  /** Whoever had the hero gets the player's old one, so that the others can keep theirs. */
  function selectHero(heroId: string): void {
    const { heroId: old, roster: before } = getState();
    if (heroId === old) return;
    const roster = before.map((id) => (id === heroId ? old : id === old ? heroId : id));
    choose({ heroId, roster, skinId: undefined, pageId: undefined });
  }

  /** The player's own pages, followed by the presets for the hero. */
  function offeredPages(): OwnPages {
    const { pages, activePageId } = inputs.inscriptionStore;
    return { pages: [...pages, ...presetPages(getState().heroId)], activePageId };
  }

  function request(): MatchFlowLaunchRequest {
    const { heroId, lane, skinId, spells, pageId, lineup } = getState();
    const choice = {
      modeId,
      aiTier,
      localHeroId: heroId,
      localLane: lane,
      skinId: getUiSkin(heroId, skinId).id,
      spells,
      runePage: pageInUse(offeredPages(), heroId, pageId).runePage,
      ...(lineup ?? fillBotLineup({ ...getState(), modeId })),
    };
    return { ...choice, vsMatchPreview: buildVsMatchPreview(choice, playerName) };
  }

  choose({});

  return {
    ...store,
    inputs,
    isDrafted,
    isTraining: isTrainingMode,
    selectHero,
    offeredPages,
    request,
    selectSpells(spells: string[]): void {
      choose({ spells });
    },
    selectLane(lane: SeatRole): void {
      choose({ lane, spells: spellsOn(lane), laneSecondsLeft: LANE_SEC });
    },
    passLaneSecond(): void {
      const laneSecondsLeft = getState().laneSecondsLeft - 1;
      setState(laneSecondsLeft > 0 ? { laneSecondsLeft } : { laneSecondsLeft, phase: 'pick' });
    },
    ban(banned: string): void {
      const state = getState();
      /** If the player's hero was banned, the first remaining one is selected. */
      const afterBans = (roster: readonly string[]) => {
        const bans = bansAfter(banned, roster);
        const left = roster.find((id) => !bans.includes(id))!;
        return { ...state, modeId, roster, bans, heroId: bans.includes(state.heroId) ? left : state.heroId };
      };
      const roster = orderRoster(state.roster, afterBans, random);
      const { bans, heroId } = afterBans(roster);
      setState({ roster, bans, phase: 'pick' });
      selectHero(heroId);
    },
    addLine(text: string, fromName = playerName): void {
      const fromRoleId = fromName === playerName ? LOCAL_PLAYER_ID : 'system';
      const line = { channel: 'draft', fromRoleId, fromName, text, at: Date.now() + ++linesSaid } as const;
      setState({ chat: [...getState().chat.slice(-KEPT_LINES), line] });
    },
    lockIn(): void {
      if (getState().phase === 'loading') return;
      setState({ phase: 'loading' });
      const { lane, spells } = getState();
      rememberSpells(modeId, spells, spellsOn(hasLanes ? lane : wishedLane));
      inputs.onCommitLaunch(request());
    },
  };
}
