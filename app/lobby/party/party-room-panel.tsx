/*
 * Lays out the party's screen: settings on top, a card for each place, a line of remarks, and a
 * footer with chat, lanes and the main button. `PartyRoomPanel` keeps what is open and the
 * player's early readiness, which it gives to both the card and the main button so that they
 * agree. `Settings` can be used by the leader alone, and not during a search. `partyRefusal`
 * decides both what `Remark` says and whether `MainButton` lets a search start.
 */
import { useState } from 'react';
import { TeamChatButton } from '#app/lobby/chat/team-chat.tsx';
import { BotDifficulty } from '#app/lobby/modes/bot-difficulty.tsx';
import { VoiceControlButton } from '#app/online/voice/voice-control-button.tsx';
import { PARTY_TITLE_MAX_LENGTH } from '#shared/lobby/lobby-messages';
import { getGameMode } from '#shared/matchmaking/game-modes';
import { Button, IconButton } from '#ui/controls/button.tsx';
import { Select, TextField } from '#ui/controls/fields.tsx';
import { onFirstClick } from '#ui/controls/steady-press';
import { useEarlyChoice } from '#ui/controls/use-early-choice';
import { copyTextToClipboard } from '#ui/files/copy-text';
import { useI18n } from '#ui/language/use-i18n';
import { ConfirmDialog } from '#ui/layers/confirm-dialog.tsx';
import { Drawer } from '#ui/layers/drawer.tsx';
import { Screen } from '#ui/surfaces/screen.tsx';
import { InviteLists } from './invite-lists.tsx';
import { LaneWishes } from './lane-wishes.tsx';
import { EmptySlot, MemberCard } from './member-card.tsx';
import styles from './party.module.css';
import { PARTY_MODES, partyModeInfo } from './party-modes';
import type { PartyRoomProps } from './party-props';
import { isFull, partyRefusal } from './party-rules';

/**
 * Limits the cards drawn, and serves as the party's limit for modes that don't state their own.
 */
const MOST_SLOTS = 5;
/**
 * From this value on, a mate counts as bonded even without a named relation: 99 isn't enough, 100
 * is.
 */
const BOND_INTIMACY = 100;

export function PartyRoomPanel(room: PartyRoomProps) {
  const { party, myRoleId, isQueuing, onToast } = room;
  const { code, members } = party;
  const { say } = useI18n();
  const [isInviting, setIsInviting] = useState(false);
  const [isLeaving, setIsLeaving] = useState(false);
  // Undefined if the player isn't among the members. Readiness then starts as false and the lanes
  // as an empty list.
  const me = members.find(({ roleId }) => roleId === myRoleId);
  const hasMates = members.length > 1;
  // `isReady` may run ahead of `me.ready`. The card and the main button must both use it, or they
  // would contradict each other until the server answers.
  const [isReady, setReady] = useEarlyChoice(me?.ready ?? false, room.onToggleReady);
  // Closes the drawer before asking, so that it doesn't cover the party that the player joins.
  const joinByCode = (joined: string) => {
    setIsInviting(false);
    return room.onJoinByCode(joined);
  };
  // Copying can fail. The message then carries the code, so the player can still pass it on.
  const copyCode = async () =>
    onToast(
      (await copyTextToClipboard(code))
        ? say(`房间号 ${code} 已复制，发给道友即可加入开黑`, `Code ${code} copied`)
        : say(`当前环境无法写入剪贴板，请手动复制房间号：${code}`, `Copy the code by hand: ${code}`),
    );
  // The drawer opens before the copying, which takes time and may fail. Inviting friends depends
  // on neither.
  const invite = () => {
    setIsInviting(true);
    return copyCode();
  };
  // Leaving asks for confirmation when it has a consequence: mates stay behind or a search ends. A
  // player who is alone and not searching leaves at once.
  const tools = (
    <>
      <Button
        size="small"
        variant="quiet"
        glyph="copy"
        onClick={copyCode}
      >{`${say('房号', 'Code')} ${code}`}</Button>
      <VoiceControlButton scope="party" compact popoverPlacement="bottom-right" />
      <IconButton
        glyph="globe"
        label={say('全服聊天', 'World chat')}
        count={room.unreadWhispers}
        onClick={room.onOpenGlobalChat}
      />
      <IconButton
        glyph="gate_exit"
        label={say('离开队伍', 'Leave the party')}
        onClick={hasMates || isQueuing ? () => setIsLeaving(true) : room.onLeaveParty}
      />
      <Button size="small" glyph="people" onClick={() => setIsInviting(true)}>
        {say('邀请', 'Invite')}
      </Button>
    </>
  );
  // The number of places is kept between 1 and 5: a `maxSize` of 3 gives the slots 0 to 2, and one
  // of 10 gives five slots. The drawer gets its own `onJoinByCode`, placed after the spread so
  // that it wins over the one in `room`.
  return (
    <Screen title={say('组队开黑', 'Party')} tools={tools} onBack={room.onBack} className={styles.room}>
      <Settings {...room} />
      <div className={styles.slots}>
        {[...Array(Math.min(MOST_SLOTS, Math.max(1, party.maxSize))).keys()].map((slot) => {
          const member = members[slot];
          if (!member) return <EmptySlot key={slot} onClick={invite} />;
          // Comparing by identity works because `me` was found in this same array. The card then
          // gets a copy, which leaves the member in the party's state untouched.
          const ready = member === me ? isReady : member.ready;
          return <MemberCard key={slot} room={room} member={{ ...member, ready }} />;
        })}
      </div>
      <Remark {...room} />
      <footer className={styles.line}>
        <TeamChatButton lines={room.chatLines} onSend={room.onSendChat} className={styles.filling} />
        <LaneWishes
          modeId={party.modeId}
          lanes={me?.lanes ?? []}
          disabled={isQueuing}
          onChange={room.onChangeLanes}
        />
        <MainButton {...room} isReady={isReady} onToggleReady={() => setReady(!isReady)} />
      </footer>
      {isInviting && (
        <Drawer title={say('邀请道友', 'Invite')} onClose={() => setIsInviting(false)}>
          <InviteLists {...room} onJoinByCode={joinByCode} />
        </Drawer>
      )}
      {isLeaving && (
        <ConfirmDialog
          title={say('离开队伍', 'Leave the party')}
          confirmLabel={say('离开', 'Leave')}
          onConfirm={room.onLeaveParty}
          onCancel={() => setIsLeaving(false)}
        >
          {hasMates && say('道友将留在房间。', 'The others stay. ')}
          {isQueuing && say('正在进行的匹配会随之结束。', 'The search ends when you leave.')}
        </ConfirmDialog>
      )}
    </Screen>
  );
}

function Settings({
  party,
  myRoleId,
  isQueuing,
  onChangeMode,
  onUpdateSettings,
  onRecruitParty,
  onToast,
}: PartyRoomProps) {
  const { say } = useI18n();
  const [typed, setTyped] = useState<string>();
  // `typed` is undefined unless the player is editing, so the field otherwise follows the server's
  // title. An emptied field is an empty string, which `??` keeps.
  const title = typed ?? party.title;
  const disabled = party.leaderRoleId !== myRoleId || isQueuing;
  // On a slow line, a new difficulty must not bring back the mode before.
  const [modeId, chooseMode] = useEarlyChoice(party.modeId, (wanted) => onChangeMode(wanted));
  const { members } = party;
  // The party's present mode may be missing from the menu. Adding it gives the select an option
  // for its value, and the `Set` drops the double if it was listed already.
  const modeIds = [...new Set([...PARTY_MODES.keys(), party.modeId])];
  // Runs when the field loses focus, and sends a title that differs after trimming: adding a space
  // at the end sends nothing. The typed text is dropped after the request rather than before, or
  // the old title could flash up in between.
  const saveTitle = async () => {
    if (title.trim() !== party.title) await onUpdateSettings({ title: title.trim() });
    // The player may have gone on typing meanwhile.
    setTyped((now) => (now === typed ? undefined : now));
  };
  const recruit = async () => {
    const { code } = party;
    // Copied before the request, because browsers may refuse the clipboard when the press was too
    // long ago.
    const isCopied = await copyTextToClipboard(code);
    // Without a true answer there is nothing to announce. Failures are shown by whoever supplies
    // the callback.
    if (!(await onRecruitParty(title.trim() || undefined))) return;
    onToast(
      isCopied
        ? say(`已发送招募喊话并复制房号 ${code}`, `Posted in the recruiting chat. Code ${code} copied`)
        : say(
            `已发布招募（未能自动复制房号，请手动复制：${code}）`,
            `Posted. Copy the code by hand: ${code}`,
          ),
    );
  };
  const titleLabel = say('招募标题', 'Party headline');
  // The difficulty appears for modes that offer at least two. It goes by the early `modeId`, so it
  // follows the select without waiting for the server.
  return (
    <div className={styles.settings} data-resting={isQueuing}>
      <Select
        label={say('模式', 'Mode')}
        hideLabel
        disabled={disabled}
        options={modeIds.map((value) => {
          // With four members, a mode for three stays visible but can't be chosen, and its label
          // says why. A party of exactly the limit still fits.
          const most = getGameMode(value)?.partyMax ?? MOST_SLOTS;
          const isTooSmall = members.length > most;
          // Friends who want to fight each other look for their duel here.
          const reason =
            value === 'match_1v1'
              ? say('（请开自定义房间）', ' (open a custom room)')
              : say(`（最多 ${most} 人）`, ` (max. party size: ${most})`);
          return {
            value,
            label: partyModeInfo(value).title + (isTooSmall ? reason : ''),
            disabled: isTooSmall,
          };
        })}
        value={modeId}
        onChange={chooseMode}
      />
      {(getGameMode(modeId)?.difficulties ?? []).length > 1 && (
        <BotDifficulty
          hideLabel
          disabled={disabled}
          value={party.aiTier ?? 'normal'}
          onChange={(aiTier) => onChangeMode(modeId, aiTier)}
        />
      )}
      <TextField
        label={titleLabel}
        hideLabel
        placeholder={titleLabel}
        maxLength={PARTY_TITLE_MAX_LENGTH}
        disabled={disabled}
        value={title}
        onChange={setTyped}
        onBlur={saveTitle}
      />
      <Button size="small" glyph="flag" disabled={disabled || isFull(party)} onClick={recruit}>
        {say('发布招募', 'Recruit')}
      </Button>
    </div>
  );
}

function Remark({ party, myRoleId, isQueuing, serverStats }: PartyRoomProps) {
  const { say } = useI18n();
  // A refusal replaces the facts instead of joining them, and gives the line its warning tone.
  const refusal = partyRefusal(party);
  // Missing statistics and a mode without an entry both read as 0.
  const waiting = serverStats?.queuesByMode?.[party.modeId] ?? 0;
  // One mate is enough. The player's own record is skipped, so it can't count as a bond.
  const isBonded = party.members.some(
    ({ roleId, relationType, intimacy = 0 }) =>
      roleId !== myRoleId && (relationType || intimacy >= BOND_INTIMACY),
  );
  const facts = [partyModeInfo(party.modeId).tag, say(`${waiting} 人匹配中`, `${waiting} in queue`)];
  // Read from the party's state, not from the early choice, so the hint about the leader waits
  // until the server has the player as ready.
  const isReady = party.members.some(({ roleId, ready }) => roleId === myRoleId && ready);
  if (isReady && party.leaderRoleId !== myRoleId && !isQueuing)
    facts.push(say('等待队长开始匹配', 'Waiting for your leader to start'));
  if (isBonded) facts.push(say('仙缘同队', 'Bonded teammates'));
  return (
    <p role="status" className={styles.remark} data-tone={refusal ? 'cinnabar' : 'plain'}>
      {refusal ?? facts.join(' · ')}
    </p>
  );
}

/**
 * Shows one of three buttons. Members switch their readiness, a leader whose mates aren't all
 * ready can remind them, and otherwise the leader can start the search.
 */
function MainButton({
  party,
  myRoleId,
  isQueuing,
  isReady,
  onStartQueue,
  onRemindReady,
  onToggleReady,
}: Omit<PartyRoomProps, 'onToggleReady'> & { isReady: boolean; onToggleReady: () => void }) {
  const { say } = useI18n();
  const { members, leaderRoleId } = party;
  if (leaderRoleId !== myRoleId)
    return (
      <Button
        variant={isReady ? 'ink' : 'gold'}
        size="large"
        disabled={isQueuing}
        onClick={onFirstClick(onToggleReady)}
      >
        {isReady ? say('取消准备', 'Not ready') : say('准备就绪', 'Ready')}
      </Button>
    );
  // The leader's own readiness doesn't count. For a leader alone, `some` finds nobody and the
  // start button follows.
  if (members.some(({ roleId, ready }) => roleId !== leaderRoleId && !ready))
    return (
      <Button size="large" glyph="bell" onClick={onRemindReady}>
        {say('提醒准备', 'Remind')}
      </Button>
    );
  // A party that can't queue keeps the button disabled, while the remark above gives the reason.
  return (
    <Button
      variant="gold"
      size="large"
      disabled={isQueuing || Boolean(partyRefusal(party))}
      onClick={onStartQueue}
    >
      {isQueuing ? say('匹配中', 'Searching') : say('开始匹配', 'Find match')}
    </Button>
  );
}
