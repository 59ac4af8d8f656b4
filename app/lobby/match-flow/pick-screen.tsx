/*
 * Shows the ban and pick phases of the match flow and turns presses into calls on it. Heroes,
 * spells and bans go through the flow's own methods, which also reorder the bots' roster, while a
 * skin or a page is written straight into the store and leaves that roster alone. The chosen hero
 * has no copy here: components read it from the store, and only the filter and the choice between
 * pool and hero view are local. A confirmed tile and the footer's button both end in the flow's
 * lockIn, which commits the launch.
 */
import { useState } from 'react';
import { useStore } from 'zustand';
import { heroName } from '#app/battle/hud/hud-texts';
import { localMatchTitle } from '#app/battle/launch/local-ready-check';
import { NO_FILTER } from '#app/collection/heroes/hero-filter';
import { CommitButton } from '#app/lobby/draft/commit-button.tsx';
import { DraftHall, Seat } from '#app/lobby/draft/draft-hall.tsx';
import { HeroBrief, HeroShow } from '#app/lobby/draft/hero-brief.tsx';
import { HeroPool, playTileClick } from '#app/lobby/draft/hero-pool.tsx';
import { useHeroWarmup } from '#app/lobby/draft/use-hero-warmup';
import { BuildInUse, LoadoutButton } from '#app/lobby/loadout/loadout-button.tsx';
import { pageInUse, pickBuilds } from '#app/lobby/loadout/loadout-choices';
import { SpellSlots } from '#app/lobby/loadout/spell-slots.tsx';
import { useViewport } from '#app/shell/viewport-model';
import { getUiHero, getUiSkin } from '#catalog/heroes/hero-catalog';
import { HERO_COMMENTARY_KITS } from '#catalog/heroes/hero-commentary';
import { ROLE_NAMES_ZH } from '#catalog/heroes/hero-record';
import { appAudio } from '#client/interface-audio/app-audio';
import { getModeRules } from '#core/map/mode-rules';
import { hasLaneRoles } from '#shared/lanes/lane-defaults';
import type { MatchRosterEntry } from '#shared/lobby/lobby-records';
import { IconButton } from '#ui/controls/button.tsx';
import { ASLEEP_MS, useRecentChange } from '#ui/controls/use-recent-change';
import { SpellBadge } from '#ui/icons/layered-icons.tsx';
import { say } from '#ui/language/i18n';
import { useI18n } from '#ui/language/use-i18n';
import text from '#ui/theme/text.module.css';
import type { MatchFlow } from './match-flow';
import styles from './match-flow.module.css';

/**
 * How long the bans count as just revealed, in milliseconds, from the moment the list stops being
 * empty.
 */
const BAN_BANNER_MS = 2400;
/**
 * The time allowed between the two halves of a double click. It is added to ASLEEP_MS, so
 * confirming stays blocked 500 ms longer than selecting.
 */
const DOUBLE_CLICK_MS = 500;
/**
 * Also the index at which the flat list of bans is split: of six bans, entries 0 to 2 go to blue
 * and 3 to 5 to red.
 */
const BANS_PER_SIDE = 3;

/** The ban and pick screen of a match against bots. The bots' heroes follow the player's choice. */
export function PickScreen({ flow }: { flow: MatchFlow }) {
  // Without a selector this subscribes to the whole state, so any change to the flow renders the
  // screen again and the seats below are worked out anew.
  const { phase, bans } = useStore(flow);
  // The seats come from the same request() that lockIn commits, so both the screen and the launch
  // derive their teams from the flow's state in one way.
  const { roster } = flow.request().vsMatchPreview;
  useHeroWarmup(roster.map(({ heroId }) => heroId));
  const isBanning = phase === 'ban';
  const isTouch = useViewport((viewport) => viewport.controlMode === 'mobile');
  const mode = localMatchTitle(flow.inputs);
  return (
    <DraftHall
      title={isBanning ? say('请您禁用英雄', 'Ban 1 Hero') : say(`${mode} · 选将`, `${mode} · Pick`)}
      hint={
        isBanning
          ? say('点击英雄即可禁用', 'Choose the hero to ban')
          : isTouch
            ? say('点击英雄预览，双击直接锁定', 'Double-tap a hero to lock in')
            : say('点击英雄预览，双击直接锁定', 'Double-click a hero to lock in')
      }
      leaveLabel={say('返回大厅', 'Back to lobby')}
      onLeave={flow.inputs.onCancel}
      bans={{ blue: bans.slice(0, BANS_PER_SIDE), red: bans.slice(BANS_PER_SIDE) }}
      banSlots={isBanning || bans.length > 0 ? BANS_PER_SIDE : 0}
      revealsBans={useRecentChange(bans.length > 0, BAN_BANNER_MS)}
      blue={roster
        .filter(({ team }) => team === 'blue')
        .map((seat) => <AllySeat key={seat.playerId} {...{ flow, seat }} />)}
      red={roster
        .filter(({ team }) => team === 'red')
        .map((seat) => <EnemySeat key={seat.playerId} {...seat} />)}
      footer={<Footer flow={flow} />}
    >
      <Heroes flow={flow} />
    </DraftHall>
  );
}

/**
 * The middle of the screen: either the pool with a brief on the hero, or the large view with the
 * skins. All hooks must stay above the early return for that view, since React needs them in the
 * same order on every render.
 */
function Heroes({ flow }: { flow: MatchFlow }) {
  const { translate } = useI18n();
  // The flow counts laneSecondsLeft from 4 down to 0 and enters the pick phase at 0. Picking
  // another lane sets it back to 4, so the two checks for 0 below concern the end of the countdown
  // and not each second.
  const { phase, bans, heroId, skinId, laneSecondsLeft } = useStore(flow);
  // When the time for the lanes is over, a press may already be on its way to one of them.
  const isUnasked = useRecentChange(laneSecondsLeft === 0, ASLEEP_MS);
  // A double click that began then would lock in whoever lies under its second half.
  const mayBeHalfway = useRecentChange(laneSecondsLeft === 0, ASLEEP_MS + DOUBLE_CLICK_MS);
  const [showsHero, setShowsHero] = useState(false);
  // Kept here and not in the pool, which is unmounted while the hero view is open. The filter is
  // therefore still set when the player returns.
  const [filter, setFilter] = useState(NO_FILTER);
  const isBanning = phase === 'ban';
  // This is false during the ban, so the hero view can't be opened then. Both views receive the
  // same button, as it is also the way back.
  const toggle = !isBanning && (
    <IconButton
      glyph="eye"
      label={say('英雄与皮肤', 'Hero and skins')}
      aria-pressed={showsHero}
      onClick={() => setShowsHero(!showsHero)}
    />
  );
  if (showsHero)
    return (
      <HeroShow
        heroId={heroId}
        skinId={getUiSkin(heroId, skinId).id}
        onSelectSkin={(id) => flow.setState({ skinId: id })}
      >
        {toggle}
      </HeroShow>
    );
  // One ban is all the player gets: flow.ban adds the others through bansAfter, moves on to the
  // pick phase and replaces the player's own hero if it was among them.
  const ban = (id: string) => {
    appAudio.playDraftBan(id);
    flow.ban(id);
  };
  // An ignored press makes no sound either, so nothing suggests that a hero was chosen.
  const select = (id: string) => {
    if (isUnasked) return;
    playTileClick();
    flow.selectHero(id);
  };
  // Bans stay in the state after the ban phase, so these tiles remain blocked while picking.
  const banned = {
    disabled: true,
    blockReason: { overlay: say('已禁', 'Banned'), tooltip: say('该英雄已被禁用', 'This hero is banned') },
  };
  // During the ban no tile is marked as selected, because a press there bans a hero and doesn't
  // choose one. The brief still describes the player's current hero.
  return (
    <>
      <HeroPool
        filter={filter}
        onFilter={setFilter}
        selectedId={isBanning ? undefined : heroId}
        tileOf={(id) => (bans.includes(id) ? banned : {})}
        onSelect={isBanning ? ban : select}
        onConfirm={() => !mayBeHalfway && lockIn(flow)}
        tools={toggle}
      />
      <HeroBrief heroId={heroId}>
        <p className={text.faint}>{translate(HERO_COMMENTARY_KITS.get(heroId)?.level6SpikeZh ?? '')}</p>
      </HeroBrief>
    </>
  );
}

/**
 * A seat on the player's side. Swapping needs no method of its own: selecting a bot's hero makes
 * selectHero hand the player's old one to whoever had it. With the player on A and the bot on B,
 * the button leaves the player on B and puts A in B's place in the roster. Clone modes offer no
 * swap. The spell badge belongs to the player's seat and expects at least one spell there.
 */
function AllySeat({ flow, seat }: { flow: MatchFlow; seat: MatchRosterEntry }) {
  const { heroId = '', skinId, isBot, spells } = seat;
  const { modeId } = flow.inputs;
  const hero = heroName(heroId);
  return (
    <Seat
      {...{ heroId, skinId }}
      lane={hasLaneRoles(modeId) ? seat.lane : undefined}
      name={seat.name}
      frame={isBot ? 'blue' : 'gold'}
      choice="locked"
      status={hero}
      isMe={!isBot}
    >
      {!isBot && <SpellBadge spellId={spells![0]!} shape="circle" className={styles.spell} />}
      {isBot && !getModeRules(modeId).isCloneMode && (
        <IconButton
          glyph="swap"
          label={say(`与队友互换「${hero}」`, `Swap with ${hero}`)}
          onClick={() => flow.selectHero(heroId)}
        />
      )}
    </Seat>
  );
}

/**
 * Takes nothing but the hero from the entry, so the bot's lane and spells stay off the screen. The
 * English status is the role's own identifier.
 */
function EnemySeat({ heroId = '' }: MatchRosterEntry) {
  const { role } = getUiHero(heroId);
  return (
    <Seat
      heroId={heroId}
      frame="red"
      choice="locked"
      name={heroName(heroId)}
      status={say<string>(ROLE_NAMES_ZH[role], role)}
    />
  );
}

/**
 * Spells, rune page and the button to lock in. The page is resolved from the same offered pages
 * and pageId as in the flow's request(), so what is shown here is what gets launched. Selecting
 * another hero clears pageId, which keeps a page picked for one hero from being carried over to
 * the next.
 */
function Footer({ flow }: { flow: MatchFlow }) {
  const { phase, heroId, spells, pageId } = useStore(flow);
  const offered = flow.offeredPages();
  const page = pageInUse(offered, heroId, pageId);
  return (
    <>
      <BuildInUse heroId={heroId} name={say('核心推荐', 'Core')} />
      <SpellSlots modeId={flow.inputs.modeId} spells={spells} onChange={flow.selectSpells} />
      <LoadoutButton
        {...{ heroId, page }}
        presetBuilds={pickBuilds(heroId)}
        pages={offered.pages}
        onSelectPage={(id) => flow.setState({ pageId: id })}
        onOpenRuneWorkshop={() => flow.inputs.onOpenRuneWorkshop(heroId)}
      />
      <CommitButton disabled={phase === 'ban'} onClick={() => lockIn(flow)}>
        {say('锁定', 'Lock in')}
      </CommitButton>
    </>
  );
}

/**
 * Shared by the double click and the footer. A repeated call can't launch twice, because the flow
 * returns early once its phase is 'loading'.
 */
function lockIn(flow: MatchFlow): void {
  appAudio.playDraftLock(flow.getState().heroId);
  flow.lockIn();
}
