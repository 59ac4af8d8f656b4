/*
 * Renders a friend as a row with closeness chips, a bar of actions and, below it, the note editor
 * or gift panel when open. Which panels are open and whose chat is shown is kept in the friends
 * model as one value each, so opening a panel for one friend closes the same panel of another.
 * Buttons either change that state or call an action. The note editor keeps its draft to itself
 * until it is submitted, and saveRemark closes it on success.
 */
import { useState } from 'react';
import { BondIcon } from '#app/lobby/party/friend-row.tsx';
import { presenceStatusInfo } from '#app/lobby/party/presence';
import { inviteFriend, reserveFriend } from '#app/lobby/party-actions';
import { useIsRunning } from '#app/shell/server-actions';
import { useIsInAdventure } from '#app/shell/shell-model';
import { type Friend, REMARK_MAX_LENGTH } from '#shared/account-api/friends';
import { DAILY_DEW_ID } from '#shared/social/friend-gifts';
import { intimacyLevelFor } from '#shared/social/intimacy-levels';
import { RELATION_TYPE_BY_ID } from '#shared/social/relation-types';
import { translate } from '#shared/text/translate';
import { Button, IconButton } from '#ui/controls/button.tsx';
import { TextField } from '#ui/controls/fields.tsx';
import { onFirstClick } from '#ui/controls/steady-press';
import { useI18n } from '#ui/language/use-i18n';
import { useWindowKeys } from '#ui/layers/use-window-keys';
import { removeFriend, saveRemark, sendGift } from './friend-actions';
import styles from './friends.module.css';
import { useFriends } from './friends-model';
import { GiftPanel } from './gift-panel.tsx';
import { PlayerRow } from './player-row.tsx';

/**
 * The daily dew button sends a gift directly, without the gift panel or a price dialog. It is
 * disabled by dailyDewSent, which comes with the friend, so it changes only when the friend's data
 * does.
 */
export function FriendEntry({ friend }: { friend: Friend }) {
  const { say } = useI18n();
  const { roleId, name, dailyDewSent } = friend;
  const { partner, giftsFor, remarkFor } = useFriends();
  // The status decides which of the two party buttons are offered; being in an adventure hides the
  // invitation but not the reservation.
  const { canInvite, canReserve } = presenceStatusInfo(friend.status);
  // The new party would end the adventure.
  const isInAdventure = useIsInAdventure();
  const isPartner = partner?.roleId === roleId;
  // Also decides what a click on the gift button does: if the panel is open for this friend the id
  // is cleared, otherwise it is replaced by this friend's. The note button works the same way on
  // its own field, so one gift panel and one editor can be open together.
  const hasGiftsOpen = giftsFor === roleId;
  const hasRemarkOpen = remarkFor === roleId;
  return (
    <PlayerRow player={friend} hasEmblem highlighted={isPartner} tags={<Closeness {...friend} />}>
      <div className={styles.controls}>
        <Button
          size="small"
          title={say('每日免费赠朝露灵液（+5仙缘，对方获10灵石）', 'Free daily Spirit Dew (+5 intimacy)')}
          disabled={dailyDewSent}
          onClick={() => sendGift(friend, DAILY_DEW_ID)}
        >
          {dailyDewSent ? say('已赠', 'Sent') : say('赠露', 'Dew')}
        </Button>
        <IconButton
          glyph="gift"
          label={say('赠送仙礼提升好友度', 'Send Gift')}
          aria-expanded={hasGiftsOpen}
          onClick={() => useFriends.setState({ giftsFor: hasGiftsOpen ? undefined : roleId })}
        />
        {canInvite && !isInAdventure && (
          <Button
            size="small"
            variant="jade"
            title={say('邀请组队', 'Invite to Party')}
            onClick={() => inviteFriend(roleId, name)}
          >
            {say('邀队', 'Inv')}
          </Button>
        )}
        {canReserve && (
          <Button
            size="small"
            title={say('预约下局一起开黑', 'Reserve Next Match')}
            onClick={() => reserveFriend(roleId, name)}
          >
            {say('预约', 'Res')}
          </Button>
        )}
        <IconButton
          glyph="lantern_chat"
          label={say('传音私聊', 'Whisper')}
          aria-pressed={isPartner}
          onClick={() => useFriends.setState({ partner: friend })}
        />
        <IconButton
          glyph="edit"
          label={say('修改备注', 'Edit Remark')}
          aria-expanded={hasRemarkOpen}
          onClick={() => useFriends.setState({ remarkFor: hasRemarkOpen ? undefined : roleId })}
        />
        <IconButton
          glyph="trash"
          label={say('删除好友', 'Remove Friend')}
          onClick={onFirstClick(() => removeFriend(friend))}
        />
      </div>
      {hasRemarkOpen && <RemarkEditor {...friend} />}
      {hasGiftsOpen && <GiftPanel friend={friend} />}
    </PlayerRow>
  );
}

/**
 * Shows the bond, if one is active, and then the intimacy level with its points, such as "Lv.3 ·
 * 420". The level's perk is the tooltip.
 */
function Closeness({ intimacy, intimacyLevel, relationStatus, relationType }: Friend) {
  const { say } = useI18n();
  // A level that comes with the friend takes precedence; it is derived from the points only if it
  // is null or undefined.
  const { level, color, perkZh } = intimacyLevel ?? intimacyLevelFor(intimacy);
  // The value is false for a relation that is not active and undefined for a type that is not in
  // the map. React renders nothing for either, so no chip appears.
  const bond = relationStatus === 'active' && RELATION_TYPE_BY_ID.get(relationType ?? '');
  return (
    <>
      {bond && (
        <span className={styles.chip} style={{ background: bond.badgeBg }}>
          <BondIcon relationType={bond.id} />
          {say(bond.nameZh, bond.nameEn)}
        </span>
      )}
      <span
        className={styles.chip}
        style={{ color }}
        title={translate(perkZh)}
      >{`Lv.${level} · ${intimacy}`}</span>
    </>
  );
}

/**
 * Mounted only while remarkFor names this friend, so cancelling discards the draft and opening it
 * again starts from the friend's current note.
 */
function RemarkEditor({ roleId, remark }: Friend) {
  const { say } = useI18n();
  // The note is only the initial value: if the friends are reloaded while the player is typing,
  // the draft is not overwritten.
  const [typed, setTyped] = useState(remark);
  // Must match the marker in saveRemark, or the save button would not show that it is waiting.
  const isSaving = useIsRunning(`remark:${roleId}`);
  const close = () => useFriends.setState({ remarkFor: undefined });
  const label = say('输入备注（留空清除）', 'Enter remark...');
  return (
    <form
      ref={useWindowKeys(close)}
      className={styles.remark}
      onSubmit={(event) => {
        // Without this the browser would submit the form itself and load the page anew.
        event.preventDefault();
        // The editor is not closed here. It stays open with the draft until saveRemark has
        // succeeded, so the text is still there after a failure.
        void saveRemark(roleId, typed);
      }}
    >
      <TextField
        autoFocus
        hideLabel
        label={label}
        placeholder={label}
        maxLength={REMARK_MAX_LENGTH}
        value={typed}
        onChange={setTyped}
      />
      <Button type="submit" size="small" variant="gold" waiting={isSaving}>
        {say('保存', 'Save')}
      </Button>
      <Button size="small" onClick={close}>
        {say('取消', 'Cancel')}
      </Button>
    </form>
  );
}
