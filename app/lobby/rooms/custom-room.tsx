/*
 * Shows the custom room the player is in: both teams side by side, then a line of controls for
 * leaving, choosing a hero, wishing for lanes, and starting or getting ready. The room arrives as
 * a prop and is only read here. Clicks go out through the party actions or the lobby client, and
 * the view follows whatever room it is given next. The hero list and the member rows share one
 * rule for whose hero counts. The start button alone keeps state, for the question about late
 * players.
 */
import { useState } from 'react';
import { useAccount } from '#app/account/account-model';
import { isApiError } from '#app/account/api-error';
import { LaneWishes } from '#app/lobby/party/lane-wishes.tsx';
import { presenceStatusInfo } from '#app/lobby/party/presence';
import { leaveRoom, updatePartyMember, warnIfBlind, wishForLanes } from '#app/lobby/party-actions';
import { lobbyClient } from '#app/online/link/lobby-client';
import { useLobby } from '#app/shell/lobby-model';
import { showFailure } from '#app/shell/shell-model';
import { resolveUiHeroId, UI_HERO_BY_ID, UI_HEROES } from '#catalog/heroes/hero-catalog';
import type { PlayTeam } from '#core/model/basics';
import type { CustomRoomMember, CustomRoomView } from '#shared/lobby/lobby-records';
import { modeIdFromMatchInfo, queueModeForMode } from '#shared/lobby/match-modes';
import { Button } from '#ui/controls/button.tsx';
import { Select } from '#ui/controls/fields.tsx';
import { onFirstClick } from '#ui/controls/steady-press';
import { HeroAvatar } from '#ui/icons/hero-avatar.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { ConfirmDialog } from '#ui/layers/confirm-dialog.tsx';
import { LineGlyphIcon } from '#ui/ornaments/line-glyph-icon.tsx';
import { Row } from '#ui/surfaces/list.tsx';
import { Panel } from '#ui/surfaces/panel.tsx';
import text from '#ui/theme/text.module.css';
import { freeSeatsIn, roomChoiceName } from './room-words';
import styles from './rooms.module.css';

/**
 * The host gets the start button where everybody else gets the ready toggle. Getting ready first
 * passes warnIfBlind, and a truthy answer stops the update; taking readiness back skips that
 * check. A hero is disabled only if the room's pool is known and lacks it and the player doesn't
 * own it. Without a heroPool, the optional call yields undefined, which is not false, so every
 * hero can be picked.
 */
export function CustomRoom({ room }: { room: CustomRoomView }) {
  const { t, say } = useI18n();
  const myId = useLobby((lobby) => lobby.roleId);
  const ownedHeroes = useAccount(({ profile }) => profile.ownedHeroes);
  // Undefined while the member list lacks the player's id. The code below therefore reads it with
  // optional chaining, and neither team offers to change sides.
  const me = room.members.find(({ playerId }) => playerId === myId);
  // Under the clone rules this can be a teammate. The list then shows the teammate's hero and is
  // disabled. The test against me compares object identity, which works because both come out of
  // the same members array; a copy of either would disable the list for everybody.
  const chooser = chooserFor(room, me);
  return (
    <>
      <p>
        {`${t('lobby.party.room_code_label')} ${room.roomCode} · ${roomChoiceName(room.mapMode)} · ${roomChoiceName(room.ruleset)}`}
      </p>
      <div className={styles.columns}>
        <Team room={room} team="blue" me={me} />
        <Team room={room} team="red" me={me} />
      </div>
      <div className={styles.line}>
        <Button onClick={leaveRoom}>{say('离开房间', 'Leave')}</Button>
        <Select
          label={t('lobby.party.switch_hero')}
          hideLabel
          options={UI_HEROES.map(({ id, nameZh, nameEn }) => ({
            value: id,
            label: say(nameZh, nameEn),
            // The room doesn't hear of heroes that are bought while it waits.
            disabled: room.heroPool?.includes(id) === false && !ownedHeroes.includes(id),
          }))}
          value={resolveUiHeroId(chooser?.heroId)}
          disabled={chooser !== me}
          onChange={(heroId) => updatePartyMember({ heroId })}
        />
        {room.lanes && (
          <LaneWishes
            modeId={queueModeForMode(modeIdFromMatchInfo(room.mapMode, room.ruleset))}
            lanes={room.lanes}
            onChange={wishForLanes}
          />
        )}
        {room.hostId === myId ? (
          <StartButton />
        ) : (
          <Button
            variant={me?.ready ? 'ink' : 'gold'}
            onClick={onFirstClick(
              () => (!me?.ready && warnIfBlind()) || updatePartyMember({ ready: !me?.ready }),
            )}
          >
            {me?.ready ? say('取消准备', 'Not ready') : say('准备就绪', 'Ready')}
          </Button>
        )}
      </div>
    </>
  );
}

/** Whoever has turned to something else holds nobody up: the host is asked whether to start without him. */
function StartButton() {
  const { t, say } = useI18n();
  // True while the host is being asked about players who aren't ready.
  const [isAsking, setIsAsking] = useState(false);
  const close = () => setIsAsking(false);
  // The gold button calls this without an argument, the dialog with true. Success closes the
  // dialog, which changes nothing if it was never open.
  const start = (withoutLate?: boolean) =>
    lobbyClient.startCustomRoom(withoutLate).then(close, (error) => {
      // The error opens the question only on the first attempt. If it comes back after the host
      // has agreed to start without the others, withoutLate is true, so isLate is false: the
      // dialog closes and the failure is shown, instead of the same question again.
      const isLate = isApiError(error, 'PARTY_NOT_READY') && !withoutLate;
      setIsAsking(isLate);
      if (!isLate) showFailure(error);
    });
  const title = t('lobby.button.start_match');
  return (
    <>
      <Button variant="gold" onClick={() => warnIfBlind() || start()}>
        {title}
      </Button>
      {isAsking && (
        <ConfirmDialog title={title} onConfirm={() => start(true)} onCancel={close}>
          {say('还有人未准备。不等他们，直接开始？', "Some players aren't ready. Start without them?")}
        </ConfirmDialog>
      )}
    </>
  );
}

/** Whose choice the member plays: in the clone mode, the whole team has the hero of its first member. */
function chooserFor(
  { ruleset, members }: CustomRoomView,
  member?: CustomRoomMember,
): CustomRoomMember | undefined {
  // The search takes the first match in the order of the room's members. If blue holds A and then
  // B, B plays A's choice, and A finds himself. Under other rules everybody is his own chooser,
  // and a missing member stays undefined.
  return ruleset === 'clone' ? members.find(({ team }) => team === member?.team) : member;
}

/**
 * The team is the side that is drawn or could be joined, which need not be the side that me is on.
 */
interface TeamProps {
  room: CustomRoomView;
  team: PlayTeam;
  /**
   * Undefined when the player isn't among the room's members.
   */
  me: CustomRoomMember | undefined;
}

/**
 * Draws one side of the room. The button to change sides appears only on the team that the player
 * is not on. An empty team shows the words for an empty slot; otherwise the free seats follow the
 * rows as marks that screen readers skip.
 */
function Team({ room, team, me }: TeamProps) {
  const { t, say, zh } = useI18n();
  const members = room.members.filter((member) => member.team === team);
  // With a team size of 5 and 3 members, 2 marks are drawn.
  const freeSeats = freeSeatsIn(room, team);
  return (
    <Panel
      inset
      data-tone={team === 'blue' ? 'azure' : 'cinnabar'}
      title={t(`lobby.party.team_${team}`)}
      tools={me && me.team !== team && <ChangeSides room={room} team={team} me={me} />}
    >
      {members.map((member) => {
        // An away member shows why he is away, and his ready mark is left out even if he is still
        // marked ready.
        const { playerId, name, ready, away, status, wantsSwap } = member;
        const { isInGame, label } = presenceStatusInfo(status, zh);
        // The search finds at least the member himself, so the fallback is there for the type.
        // Under the clone rules each row of a team shows the same hero.
        const { heroId } = chooserFor(room, member) ?? member;
        return (
          <Row
            key={playerId}
            picture={<HeroAvatar heroId={heroId} size={30} frame={team} />}
            title={playerId === room.hostId ? `${name} ${t('lobby.party.host')}` : name}
            detail={wantsSwap && say('想换边', 'Wants to swap')}
          >
            {away ? (
              <span className={text.soft}>{isInGame ? label : say('暂离', 'Away')}</span>
            ) : (
              ready && <LineGlyphIcon name="check" />
            )}
            {UI_HERO_BY_ID.get(heroId)?.[zh ? 'nameZh' : 'nameEn'] ?? heroId}
          </Row>
        );
      })}
      {members.length === 0 ? (
        <p className={styles.nobody}>{t('lobby.party.empty_slot')}</p>
      ) : (
        <div className={styles.seats} aria-hidden>
          {Array.from({ length: freeSeats }, (_, place) => place).map((seat) => (
            <i key={seat} className={styles.seat} />
          ))}
        </div>
      )}
    </Panel>
  );
}

/** Nobody joins a full team, but two players can trade places. */
function ChangeSides({ room, team, me }: TeamProps & { me: CustomRoomMember }) {
  const { t, say } = useI18n();
  // Counted on the team the player would move to, not on his own.
  const isFull = freeSeatsIn(room, team) === 0;
  // Older servers refuse that.
  if (isFull && me.wantsSwap === undefined) return null;
  // While a request is open, the click sends the player's present team instead of the other one. A
  // red player who has asked for blue sends red, and the button offers to cancel.
  const isWaiting = isFull && me.wantsSwap;
  // Somebody over there already wants to trade, so the label speaks of a swap rather than a
  // request. The click sends the same update for both labels. With a free seat, neither is shown
  // and the button offers to join.
  const hasPartner = room.members.some((member) => member.team === team && member.wantsSwap);
  const ask = hasPartner ? say('换边', 'Swap sides') : say('申请换边', 'Ask to swap');
  const trade = isWaiting ? say('取消换边', 'Cancel swap') : ask;
  return (
    <Button
      size="small"
      onClick={onFirstClick(() => updatePartyMember({ team: isWaiting ? me.team : team }))}
    >
      {isFull ? trade : t(`lobby.button.join_${team}`)}
    </Button>
  );
}
