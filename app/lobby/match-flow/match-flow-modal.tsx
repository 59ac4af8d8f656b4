/*
 * Takes the player from an accepted bot match to its launch. One flow is created from the current
 * selections and holds the state that the screens share; its kind and phase decide which screen is
 * shown. The lane step and the ranked draft each run an interval while they are mounted, which
 * drives the flow or the draft forward. When the flow commits, the choices are saved and the
 * battle is launched.
 */
import { useEffect, useState } from 'react';
import { useStore } from 'zustand';
import { useAccount } from '#app/account/account-model';
import { localMatchTitle } from '#app/battle/launch/local-ready-check';
import { commitLocalLaunch } from '#app/battle/launch/player-launches';
import type { MatchFlowLaunchRequest } from '#app/battle/launch/versus-preview';
import { pagesForBattle, useInscriptions } from '#app/collection/inscriptions/inscription-model';
import { OnlineDraftScreen } from '#app/lobby/draft/online-draft-screen.tsx';
import { useLobby } from '#app/shell/lobby-model';
import { selectHero, selectSkin, useSelections } from '#app/shell/selections-model';
import { openPanel, showScreen } from '#app/shell/shell-model';
import { LanePicker } from '#ui/lanes/lane-picker.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { createLocalDraft, DRAFT_POLL_MS } from './local-draft';
import { createMatchFlow, type MatchFlow, type MatchFlowInputs } from './match-flow';
import { PickScreen } from './pick-screen.tsx';
import { TrainingSelect } from './training-select.tsx';

/**
 * Prepares the match against bots that the player has just accepted. Its launch shows the battle, with the
 * versus screen on top.
 */
export function MatchFlowModal() {
  // The initializer runs once per mount, so later changes to the selections don't restart the
  // preparation.
  const [flow] = useState(() => createMatchFlow(presentInputs()));
  // The value is unused on purpose: the subscription renders this tree again when the pages
  // change, and the screens then read the new ones through the getter in the inputs.
  useInscriptions(({ store }) => store);
  const isAtLanes = useStore(flow, ({ phase }) => phase === 'lanes');
  if (flow.isTraining) return <TrainingSelect flow={flow} />;
  if (flow.isDrafted) return <LocalDraftScreen flow={flow} />;
  // The 'ban' phase ends up at the pick screen as well, since only 'lanes' has a step of its own.
  return isAtLanes ? <LaneStep flow={flow} /> : <PickScreen flow={flow} />;
}

function presentInputs(): MatchFlowInputs {
  const { modeId, aiTier, heroId, skins, spells, laneWishes } = useSelections.getState();
  const { profile } = useAccount.getState();
  return {
    ...(useLobby.getState().localMatch ?? { modeId, isRankedBp: false }),
    aiTier,
    initialHeroId: heroId,
    initialLane: laneWishes[0],
    initialSkinId: skins.get(heroId),
    initialSpells: spells,
    // Read each time, because the pages may be edited in the workshop during the pick.
    get inscriptionStore() {
      // Must stay a getter. Spreading these inputs into another object would read it once and
      // freeze the pages.
      return pagesForBattle();
    },
    playerName: profile.summonerName,
    seed: Date.now(),
    onCommitLaunch: launch,
    onOpenRuneWorkshop: (heroId) => openPanel('runes', heroId),
    onCancel: () => showScreen('title'),
  };
}

/**
 * Skins are kept per hero while selectSkin names no hero, so the hero is selected first. The
 * preview is in the lobby before the launch is committed, ready for the versus screen.
 */
function launch(request: MatchFlowLaunchRequest): void {
  const { localHeroId, skinId, vsMatchPreview } = request;
  selectHero(localHeroId);
  selectSkin(skinId);
  useLobby.setState({ matchStart: vsMatchPreview });
  commitLocalLaunch(request);
}

function LaneStep({ flow }: { flow: MatchFlow }) {
  const { say } = useI18n();
  const { lane, laneSecondsLeft, chat } = useStore(flow);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another lane begins a whole new second.
  useEffect(() => {
    // Choosing a lane 0.9 seconds into a second clears this timer and starts a new one, so the
    // first second of the new lane isn't cut to a tenth.
    const timer = setInterval(flow.passLaneSecond, 1000);
    return () => clearInterval(timer);
  }, [flow, lane]);
  // Worked out anew on each render, and this component renders on every change of the flow, so
  // names, heroes and lanes follow the player's choice at once.
  const { roster } = flow.request().vsMatchPreview;
  const allies = roster
    .filter(({ team }) => team === 'blue')
    .map(({ name, heroId, lane: seatLane, isBot }, place) => ({
      id: `lane-ally-${place}`,
      name,
      avatarHeroId: heroId,
      lane: seatLane,
      isMe: !isBot,
    }));
  return (
    <LanePicker
      myLane={lane}
      mySide="blue"
      modeLabel={localMatchTitle(flow.inputs)}
      remSec={laneSecondsLeft}
      allies={allies}
      chatLines={chat}
      onSendChat={flow.addLine}
      onSelectLane={flow.selectLane}
      onConfirmProceed={() => flow.setState({ phase: 'pick' })}
      confirmLabel={say('确认分路 · 进入选将', 'Choose a hero')}
      onSecondaryAction={() => flow.setState({ phase: 'ban' })}
      secondaryLabel={say('进入禁用环节 (BP)', 'Ban first')}
    />
  );
}

function LocalDraftScreen({ flow }: { flow: MatchFlow }) {
  // The draft's clock starts with this call, so it must happen once per mount and not on each
  // render.
  const [{ store, actions, seatsMeta, poll }] = useState(() => createLocalDraft(flow));
  useEffect(() => {
    const timer = setInterval(poll, DRAFT_POLL_MS);
    return () => clearInterval(timer);
  }, [poll]);
  // The getter is read once per render, so the list of pages and the active id come from the same
  // reading.
  const { modeId, inscriptionStore } = flow.inputs;
  return (
    <OnlineDraftScreen
      {...{ modeId, seatsMeta, ...actions }}
      draft={useStore(store)}
      chatLines={useStore(flow, ({ chat }) => chat)}
      localInscriptionPages={inscriptionStore.pages}
      activeInscriptionPageId={inscriptionStore.activePageId}
    />
  );
}
