/*
 * Runs a ranked draft in the page and passes its outcome to the match flow. One draft state is
 * built from the seats and then changed in place, both by the player's requests and by a regular
 * poll. Both ways end in the same tick, which publishes a fresh view to the store or, once the
 * phase is 'done', writes the picks into the flow and locks it in. No timer is started here, so
 * the caller has to keep calling poll. Chat lines go to the flow and not to the store.
 */
import { createStore } from 'zustand';
import { heroName } from '#app/battle/hud/hud-texts';
import { botSeat, LOCAL_PLAYER_ID, ROSTER } from '#app/battle/launch/bot-lineup';
import { actionsAsRequests } from '#app/lobby/draft/actions-as-requests';
import { type DraftActions, type DraftReading, readDraft } from '#app/lobby/draft/draft-reading';
import { UI_HEROES } from '#catalog/heroes/hero-catalog';
import { ROLE_NAMES_ZH } from '#catalog/heroes/hero-record';
import { Mulberry32Random } from '#core/kernel/random-streams';
import { getModeRules } from '#core/map/mode-rules';
import type { PlayTeam } from '#core/model/basics';
import { draftSetIntent } from '#shared/draft/draft-actions';
import { tickDraft } from '#shared/draft/draft-clock';
import { applyDraftRequest, type DraftRequest } from '#shared/draft/draft-requests';
import { createDraftState, type DraftSeatInput, type DraftState } from '#shared/draft/draft-state';
import { getDraftSeatView } from '#shared/draft/draft-view';
import { teamLanesOn } from '#shared/lanes/lane-defaults';
import { LANE_ROLE_IDS } from '#shared/lanes/lane-roles';
import type { DraftSeatMeta } from '#shared/lobby/lobby-records';
import { spellsForLane } from '#shared/lobby/mode-spells';
import { say } from '#ui/language/i18n';
import type { MatchFlow } from './match-flow';

export const DRAFT_POLL_MS = 250;
/**
 * Upper limit per team; a small roster lowers it, so that every seat still finds a hero. With 10
 * seats and 14 heroes, floor((14 - 10) / 2) gives 2 bans per team, which leaves 10 heroes; from 16
 * heroes on, the limit of 3 holds.
 */
const MOST_BANS = 3;

/**
 * Hosts a ranked draft in the page, with the player in seat 0 and bots in the others. The store holds the
 * draft as the player sees it.
 */
export function createLocalDraft(flow: MatchFlow) {
  const { initialHeroId, onCancel } = flow.inputs;
  const seats = seatsOf(flow);
  const state = createDraftState({
    kind: 'ranked',
    seats,
    bansPerTeam: Math.min(MOST_BANS, Math.floor((ROSTER.length - seats.length) / 2)),
    allHeroes: ROSTER,
    heroRoles: Object.fromEntries(UI_HEROES.map(({ id, role }) => [id, ROLE_NAMES_ZH[role]])),
    now: performance.now(),
  });
  const random = new Mulberry32Random(flow.inputs.seed);
  // The draft has a clock of its own, because the player may set back the device's.
  const view = () => ({
    ...getDraftSeatView(state, 0),
    deadline: Date.now() + state.deadline - performance.now(),
  });
  // A view moves the deadline from the page's running clock to the device's clock. With a deadline
  // of 30000, a running clock at 10000 and a device clock at 1000000, the view says 1020000, still
  // 20 seconds ahead.
  const store = createStore(view);

  function tick(hasActed = false): void {
    // Taken before tickDraft, which changes the state in place; afterwards there would be nothing
    // old to compare with.
    const before = signatureOf(state);
    // Also read before the tick, so that the wanted hero is sent on the very tick that leaves the
    // lanes. Later ticks don't send it again and so can't overwrite what the player wants by then.
    const wasShowingLanes = state.phase === 'lanes';
    tickDraft(state, performance.now(), () => random.next());
    // The draft does not accept a wanted hero while it shows the lanes.
    if (wasShowingLanes) draftSetIntent(state, 0, initialHeroId);
    // A poll that changes nothing publishes nothing, which spares the screen a render. The `true`
    // replaces the whole stored view instead of merging, so no key of an older view lingers.
    if (state.phase === 'done') finish(flow, state);
    else if (hasActed || signatureOf(state) !== before) store.setState(view(), true);
  }

  // A refused request adds no chat line, except a ban suggestion, which is announced either way.
  // The tick is told that the player acted, because changes such as another loadout are not part
  // of the signature and would otherwise stay unseen.
  function ask(request: DraftRequest): void {
    const { ok } = applyDraftRequest(state, 0, request, performance.now());
    if (ok || request.t === 'draft.banSuggest')
      announce(flow, readDraft(view(), flow.inputs.modeId), request);
    tick(true);
  }

  const actions: DraftActions = {
    ...actionsAsRequests(ask),
    onSendChat: (text) => flow.addLine(text),
    onLeave: onCancel,
  };
  // Made once, so a bot's portrait stays the same whatever it picks.
  const seatsMeta: DraftSeatMeta[] = seats.map(({ playerId, name, side, lane, isBot }, index) => ({
    playerId,
    name,
    side,
    lane: lane ?? undefined,
    isBot,
    rank: null,
    avatarHeroId: isBot ? flow.getState().roster[index % ROSTER.length]! : initialHeroId,
  }));
  return { store, actions, seatsMeta, poll: () => tick() };
}

/**
 * Blue comes first and starts with the player's lane, so the player is seat 0, on which the
 * requests, the view and finish rely. The chosen lane must be one that the mode's map uses;
 * otherwise blue would have one seat more than red.
 */
function seatsOf({ inputs, getState }: MatchFlow): DraftSeatInput[] {
  const { lane, skinId, spells } = getState();
  const played = teamLanesOn(getModeRules(inputs.modeId).mapVariant);
  const lanes = LANE_ROLE_IDS.filter((id) => played.includes(id));
  const seats = (side: PlayTeam, sideLanes: typeof lanes) =>
    sideLanes.map((seatLane, place) => ({
      ...botSeat(side, place),
      side,
      lane: seatLane,
      isBot: true,
      pool: ROSTER,
      loadout: { spells: spellsForLane(inputs.modeId, seatLane) },
    }));
  const [first, ...others] = [
    ...seats('blue', [lane, ...lanes.filter((id) => id !== lane)]),
    ...seats('red', lanes),
  ];
  // Keeps the side, lane and pool of the first blue seat and replaces who sits there. That uses up
  // place 0, so the bots beside the player are named from 1.
  return [
    {
      ...first!,
      playerId: LOCAL_PLAYER_ID,
      name: inputs.playerName,
      isBot: false,
      loadout: { skinId, spells },
    },
    ...others,
  ];
}

/** Everything that can change without a request, for finding out whether the screen needs an update. */
function signatureOf({ phase, stepIndex, bans, seats }: DraftState): string {
  // A seat with a locked and ready 'lyra' reads 'lyraLR', an empty one ''. The separator keeps the
  // seats apart, so a hero who moves to another seat changes the text too.
  const picks = seats.map(
    ({ heroId, locked, ready }) => `${heroId ?? ''}${locked ? 'L' : ''}${ready ? 'R' : ''}`,
  );
  return [phase, stepIndex, bans, picks.join('|')].join(':');
}

function announce({ addLine }: MatchFlow, { seats }: DraftReading, request: DraftRequest): void {
  const nameOf = (id: string) => seats.find(({ playerId }) => playerId === id)?.name;
  const system = say('系统', 'System');
  if (request.t === 'draft.banSuggest' && request.heroId) {
    const hero = heroName(request.heroId);
    addLine(say(`【想禁】建议禁用「${hero}」`, `Let's ban ${hero}`));
  } else if (request.t === 'draft.helpPick') {
    // The hero may be empty here, which means that the player withdraws the request.
    const hero = heroName(request.heroId);
    addLine(
      request.heroId
        ? say(`【帮抢】请先选队友帮抢「${hero}」`, `Please pick ${hero} for me`)
        : say('已取消帮抢请求', 'Never mind that pick'),
    );
  } else if (request.t === 'draft.fulfillHelpPick') {
    const name = nameOf(request.forPlayerId);
    addLine(say(`已帮 ${name} 抢下英雄！`, `Picked it for ${name}!`));
  } else if (request.t === 'draft.orderSwap') {
    const name = nameOf(request.toPlayerId);
    addLine(say(`已与 ${name} 交换选人楼层（换楼）`, `Traded places with ${name}`), system);
  } else if (request.t === 'draft.swap') {
    const name = nameOf(request.toPlayerId);
    addLine(say(`已与 ${name} 互换英雄`, `Traded heroes with ${name}`), system);
  }
}

/**
 * Expects a draft in which each seat has a hero and a lane. Heroes and lanes are listed in the
 * same seat order, so equal indexes belong to the same bot.
 */
function finish(flow: MatchFlow, { seats }: DraftState): void {
  const { heroId, loadout } = seats[0]!;
  const [allies, enemies] = (['blue', 'red'] as const).map((side) =>
    seats.filter((seat) => seat.isBot && seat.side === side),
  );
  // Has to come before lockIn, whose launch carries these picks. The spells already in the flow
  // stay unless the draft has exactly two.
  flow.setState({
    heroId: heroId!,
    skinId: loadout.skinId,
    pageId: loadout.runePageId,
    lineup: {
      allyHeroes: allies!.map((seat) => seat.heroId!),
      enemyHeroes: enemies!.map((seat) => seat.heroId!),
      allyLanes: allies!.map((seat) => seat.lane!),
      enemyLanes: enemies!.map((seat) => seat.lane!),
    },
    ...(loadout.spells?.length === 2 && { spells: [...loadout.spells] }),
  });
  flow.lockIn();
}
