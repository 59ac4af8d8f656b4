/*
 * Shows a draft's seats, clock, hero pool, loadout and buttons, and turns presses into draft
 * actions. DraftBoard works out one heroId from the draft and the player's last press, and gives
 * it to Centre, Loadout and DraftButtons, so the hero described, equipped and locked in is the
 * same one. Looking at a hero is local, while bans, picks and loadouts are only asked for through
 * the actions and shown once the draft prop contains them. Several short pauses after a change
 * keep late presses from hitting something new.
 */
import { useState } from 'react';
import { LOCAL_PLAYER_ID } from '#app/battle/launch/bot-lineup';
import { NO_FILTER } from '#app/collection/heroes/hero-filter';
import { TeamChatButton } from '#app/lobby/chat/team-chat.tsx';
import { BuildInUse, LoadoutButton } from '#app/lobby/loadout/loadout-button.tsx';
import { draftBuilds, pageInUse } from '#app/lobby/loadout/loadout-choices';
import { SpellSlots } from '#app/lobby/loadout/spell-slots.tsx';
import { VoiceControlButton } from '#app/online/voice/voice-control-button.tsx';
import { useLobby } from '#app/shell/lobby-model';
import { startingSpells } from '#app/shell/spell-choice';
import { useSecondsLeft } from '#app/shell/use-now';
import { getUiSkin } from '#catalog/heroes/hero-catalog';
import { LANE_QUICK_CHAT_LINES } from '#shared/lanes/lane-roles';
import { IconButton } from '#ui/controls/button.tsx';
import { ASLEEP_MS, useRecentChange } from '#ui/controls/use-recent-change';
import { useI18n } from '#ui/language/use-i18n';
import { ConfirmDialog } from '#ui/layers/confirm-dialog.tsx';
import { DraftButtons } from './draft-buttons.tsx';
import { DraftHall } from './draft-hall.tsx';
import { DraftNotices } from './draft-notices.tsx';
import {
  type DraftReading,
  isBanned,
  isWantedByUs,
  NO_WAY_OUT,
  shownHeroOf,
  tileOfHero,
} from './draft-reading';
import styles from './draft-screen.module.css';
import { DraftSeats } from './draft-seats.tsx';
import { useTurnSounds } from './draft-sounds';
import { draftHint, draftTitle } from './draft-titles';
import { HeroBrief, HeroShow } from './hero-brief.tsx';
import { HeroPool, playTileClick } from './hero-pool.tsx';
import type { OnlineDraftScreenProps } from './online-draft-screen.tsx';
import { useHeroWarmup } from './use-hero-warmup';

/**
 * How long the title and the hall present the bans once picking begins.
 */
const BAN_RESULT_MS = 2600;
/**
 * From this second on, the clock changes its tone and the turn sounds get the remaining time.
 */
const URGENT_SEC = 5;

/**
 * The board works on a DraftReading in place of the raw draft, and takes all other props of the
 * screen as they are.
 */
type BoardProps = Omit<OnlineDraftScreenProps, 'draft'> & { draft: DraftReading };

/**
 * Shows all phases of a draft except the choice of lanes. Its own state is only which hero the player is
 * looking at.
 */
export function DraftBoard(props: BoardProps) {
  const { draft, seatsMeta, chatLines, ...actions } = props;
  const { say } = useI18n();
  const { phase, bans, me } = draft;
  // The hero last pressed outside the ban phase. He may since have become unavailable, so the hero
  // shown is always taken from heroId.
  const [previewId, setPreviewId] = useState<string>();
  // The hero last pressed during the ban phase. It is not cleared afterwards, and banTarget
  // ignores it in other phases.
  const [targetId, setTargetId] = useState<string>();
  const [isLeaving, setIsLeaving] = useState(false);
  const isCutOff = useLobby((lobby) => lobby.line !== 'connected');
  // One other human on either side is enough. If this is false and the draft is not ranked,
  // leaving needs no confirmation.
  const isAmongPeople = draft.seats.some((seat) => seat !== me && !seat.isBot);
  // A draft that the page hosts can be repeated at any time.
  const hasStakes = isAmongPeople || (draft.isRanked && me.playerId !== LOCAL_PLAYER_ID);
  // Remembers that this board was open during the bans. Whoever opens it only in the pick phase
  // gets no presentation of them.
  const [sawBanning, setSawBanning] = useState(false);
  // Set while rendering, which React allows for a component's own state. The check for the old
  // value keeps it from rendering forever.
  if (phase === 'ban' && !sawBanning) setSawBanning(true);
  // The condition turns true when picking follows a ban phase seen here, and only if at least one
  // hero was banned.
  const revealsBans = useRecentChange(
    sawBanning && phase === 'pick' && bans.blue.length + bans.red.length > 0,
    BAN_RESULT_MS,
  );

  // A target lapses as soon as either side has banned him, so the same hero is not offered for a
  // second ban.
  const banTarget = phase === 'ban' && targetId && !isBanned(draft, targetId) ? targetId : undefined;
  // During bans the target goes before the preview. Without either, shownHeroOf still yields a
  // hero to show.
  const heroId = shownHeroOf(draft, banTarget ?? previewId);
  // A press meant for a hero whom somebody has just taken must not lock in the one who is shown instead.
  const isUnasked = useRecentChange(heroId !== previewId && heroId, ASLEEP_MS);
  // Includes the intents of players who have not picked yet, as these heroes are likely to be
  // needed next.
  useHeroWarmup([heroId, ...draft.seats.map((seat) => seat.heroId ?? seat.intent)]);
  // If the draft still says lyra and the player presses orik, then lyra again, the intent equals
  // lyra but the preview is orik. The second condition therefore sends lyra once more.
  const select = (id: string) => {
    playTileClick();
    // A hero who was looked at to be banned must not wait under the button that locks heroes in.
    if (phase === 'ban') setTargetId(id);
    else setPreviewId(id);
    // On a slow line, whoever comes back to a hero still sees the old intent, while the one in between is on its way.
    if (draft.isChoosing && (me.intent !== id || previewId !== id)) actions.onIntent(id);
  };
  // Both sides are built alike and get the same actions.
  const seatsOf = (side: 'blue' | 'red') => <DraftSeats {...{ draft, side, seatsMeta, actions }} />;
  return (
    <DraftHall
      side={me.side}
      title={revealsBans ? say('禁用结果', 'The bans') : draftTitle(draft)}
      hint={draftHint(draft)}
      clock={<Countdown {...draft} />}
      leaveLabel={say('退出选将', 'Leave the draft')}
      onLeave={hasStakes ? () => setIsLeaving(true) : actions.onLeave}
      {...{ bans, revealsBans }}
      banSlots={draft.bansPerTeam}
      blue={seatsOf('blue')}
      red={seatsOf('red')}
      footer={
        <>
          <VoiceControlButton scope="match" compact onlyInUse={draft.mates.every(({ isBot }) => isBot)} />
          {draft.mates.length > 0 && (
            <TeamChatButton
              lines={chatLines}
              onSend={actions.onSendChat}
              readyLines={LANE_QUICK_CHAT_LINES}
              className={styles.chat}
            />
          )}
          <Loadout {...props} heroId={heroId} />
          <DraftButtons {...{ draft, heroId, isUnasked, banTarget, actions }} />
        </>
      }
    >
      <Centre
        {...props}
        heroId={heroId}
        selectedId={phase === 'ban' ? banTarget : heroId}
        onSelect={select}
      />
      <DraftNotices {...{ draft, banTarget, actions }} />
      {isLeaving && (
        <ConfirmDialog
          title={say('退出选将', 'Leave the draft')}
          danger
          onConfirm={actions.onLeave}
          onCancel={() => setIsLeaving(false)}
        >
          {isCutOff ? say(...NO_WAY_OUT) : say('退出后本局将被取消。', 'The match will be called off.')}
        </ConfirmDialog>
      )}
    </DraftHall>
  );
}

/**
 * A component of its own, so that the ticking clock does not render the whole board each second.
 */
function Countdown(draft: DraftReading) {
  const seconds = useSecondsLeft(draft);
  // With six seconds left the sounds get 0, with five they get 5.
  useTurnSounds(draft, seconds <= URGENT_SEC ? seconds : 0);
  return (
    <strong role="timer" data-tone={seconds <= URGENT_SEC ? 'cinnabar' : 'jade'}>
      {seconds}
    </strong>
  );
}

/**
 * The two ids differ during bans: selectedId may be undefined because nothing is marked yet, while
 * heroId still names a hero for the brief.
 */
type CentreProps = BoardProps & {
  heroId: string;
  selectedId: string | undefined;
  onSelect: (heroId: string) => void;
};

/**
 * Shows either the hero pool with a brief or one hero large. The filters are kept here, so they
 * survive a look at the showcase.
 */
function Centre({ draft, heroId, selectedId, onSelect, onBan, onPick, onLoadout }: CentreProps) {
  const { say } = useI18n();
  const [showsHero, setShowsHero] = useState(false);
  const [onlyFree, setOnlyFree] = useState(false);
  const [filter, setFilter] = useState(NO_FILTER);
  // True for a moment after each change of phase, so that a confirming press begun in one phase
  // does not act in the next.
  const hasJustBegun = useRecentChange(draft.phase, ASLEEP_MS);
  const isBanning = draft.phase === 'ban';
  const toggle = (
    <IconButton
      glyph="eye"
      label={say('英雄展示', 'Showcase')}
      aria-pressed={showsHero}
      onClick={() => setShowsHero(!showsHero)}
    />
  );
  // Once locked in, the player has no more heroes to choose, so the showcase stays and its toggle
  // disappears. During bans the pool is shown even if the showcase was switched on.
  if (draft.me.locked || (showsHero && !isBanning))
    return (
      <HeroShow
        heroId={heroId}
        skinId={getUiSkin(heroId, draft.me.skinId).id}
        onSelectSkin={(skinId) => onLoadout({ skinId })}
      >
        {!draft.me.locked && toggle}
      </HeroShow>
    );
  // Blocked heroes are marked as hidden only outside the ban phase, where the switch for it is
  // offered too.
  const tileOf = (id: string) => {
    const tile = tileOfHero(draft, id);
    return { ...tile, hidden: onlyFree && !isBanning && tile.blockReason !== undefined };
  };
  // Confirming in the pool bans or picks at once, without the buttons of the footer. Outside the
  // player's turn it does nothing.
  const confirm = (id: string) => {
    if (hasJustBegun) return;
    // A hero whom the own side wants is not banned by this shortcut.
    if (draft.isMyBanTurn && !isWantedByUs(draft, id)) onBan(id);
    else if (draft.isMyPickTurn) onPick(id);
  };
  const tools = !isBanning && (
    <>
      <IconButton
        glyph="check"
        label={say('仅看可选', 'Only available')}
        aria-pressed={onlyFree}
        onClick={() => setOnlyFree(!onlyFree)}
      />
      {toggle}
    </>
  );
  return (
    <>
      <HeroPool
        {...{ filter, selectedId, tileOf, onSelect, tools }}
        onFilter={setFilter}
        onConfirm={confirm}
      />
      <HeroBrief heroId={heroId} />
    </>
  );
}

/**
 * Offers build, spells and inscription page for the hero shown. Each choice sends only its own
 * field, so the others stay out of the request.
 */
function Loadout({
  draft,
  heroId,
  localInscriptionPages,
  activeInscriptionPageId,
  onLoadout,
}: BoardProps & { heroId: string }) {
  const { say } = useI18n();
  const { modeId, me } = draft;
  const offered = { pages: localInscriptionPages, activePageId: activeInscriptionPageId };
  // The page depends on the hero as well as on the player's choice, so it is worked out anew when
  // another hero is shown.
  const page = pageInUse(offered, heroId, me.runePageId);
  return (
    <>
      <BuildInUse heroId={heroId} name={say('推荐出装', 'Recommended')} />
      <SpellSlots
        modeId={modeId}
        spells={me.spells ?? startingSpells(modeId)}
        onChange={(spells) => onLoadout({ spells })}
      />
      <LoadoutButton
        {...{ heroId, page }}
        pages={offered.pages}
        presetBuilds={draftBuilds(heroId)}
        onSelectBuild={(buildPresetId) => onLoadout({ buildPresetId })}
        onSelectPage={(runePageId) => onLoadout({ runePageId })}
      />
    </>
  );
}
