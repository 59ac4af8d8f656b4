/*
 * Connects the touch battle's quick chat and emote wheel to the running session. The drawer offers
 * ready-made messages, stickers and a text field, and passes what the player picks to the
 * session's chat functions. It closes only when they report success, so a message that was not
 * sent leaves it open. The emote button swaps the drawer for the wheel, which is a battle panel of
 * its own.
 */
import { type SyntheticEvent, useState } from 'react';
import { setBattlePanel } from '#app/battle/battle-panels';
import { MatchVoice } from '#app/battle/screen/match-voice.tsx';
import { BattleEmoteWheel } from '#app/battle/screen/mobile/battle-emote-wheel.tsx';
import { isLeftHandedLayout } from '#app/battle/screen/mobile/overlay-layout';
import type { BattlePartProps } from '#app/battle/screen/part-props';
import { sendPlayerChat, sendQuickChat } from '#app/battle/session/battle-chat';
import { QuickChatPanel } from '#app/online/chat/quick-chat-panel.tsx';
import { useSettings } from '#app/settings/settings-model';
import { getModeRules } from '#core/map/mode-rules';
import { isSaidIn } from '#shared/chat/quick-chat';
import { MAX_CHAT_LENGTH } from '#shared/transport/battle-transport';
import { Button, IconButton } from '#ui/controls/button.tsx';
import { TextField } from '#ui/controls/fields.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { useStrayClickGuard } from '#ui/layers/use-stray-click-guard';
import { Panel } from '#ui/surfaces/panel.tsx';
import styles from './mobile-overlay.module.css';

/** Sends one ready-made message to the team and closes. The battle remains visible beside it. */
export function QuickChatDrawer({ session, onClose }: BattlePartProps) {
  const { say } = useI18n();
  const isLeftHanded = useSettings((state) => isLeftHandedLayout(state.hudLayoutStore.mobile));
  const { modeId, placeNameMap } = session.client;
  const [typed, setTyped] = useState('');
  // Shared by stickers and typed text. After a failed attempt the typed text is still in the
  // field, because only closing the drawer discards it.
  const send = (text: string) => {
    if (sendPlayerChat(session, 'team', text)) onClose();
  };
  const submit = (event: SyntheticEvent) => {
    // Without this, the browser would submit the form itself and load the page anew, which would
    // end the match on it.
    event.preventDefault();
    // Text of nothing but spaces is ignored, and the drawer stays open.
    if (typed.trim()) send(typed.trim());
  };
  const openEmotes = () => {
    // Closes the drawer before the wheel is opened, so the two are not asked to be open together.
    onClose();
    setBattlePanel('emote_wheel', true);
  };
  const placeholder = say('输入队内消息...', 'Team chat...');
  return (
    <Panel className={styles.drawer} data-left-handed={isLeftHanded} onClickCapture={useStrayClickGuard()}>
      <header>
        <MatchVoice popoverPlacement="bottom-left" />
        <Button size="small" glyph="smile" onClick={openEmotes}>
          {say('表情轮盘', 'Emotes')}
        </Button>
        <IconButton glyph="close" label={say('关闭快捷聊天', 'Close Quick Chat')} onClick={onClose} />
      </header>
      <QuickChatPanel
        compact
        isSayable={(message) => isSaidIn(getModeRules(modeId), placeNameMap, message)}
        onSendQuick={(message) => {
          if (sendQuickChat(session, message)) onClose();
        }}
        onSendSticker={send}
      />
      <form onSubmit={submit}>
        <TextField
          label={placeholder}
          hideLabel
          placeholder={placeholder}
          maxLength={MAX_CHAT_LENGTH}
          value={typed}
          onChange={setTyped}
        />
        <Button type="submit" variant="gold" size="small">
          {say('发送', 'Send')}
        </Button>
      </form>
    </Panel>
  );
}

/**
 * Passes on only the emote's id. The wheel calls onClose itself after each choice, so nothing
 * needs closing here.
 */
export function EmoteWheel({ session, onClose }: BattlePartProps) {
  return <BattleEmoteWheel onSelect={({ id }) => session.client.triggerLocalEmote(id)} onClose={onClose} />;
}
