/*
 * Draws the voice control: a pill that tells the current mode and, while open, a popover with the
 * modes, a talk button, a note and the members. The voice state lives in the shared `teamVoice`,
 * which is read as a snapshot and changed through its methods; whether the popover is open is the
 * one thing kept here. A chosen mode goes to `teamVoice` together with the scope, and the toast is
 * worded from the snapshot that follows. The key listeners in `team-voice` act on the same object,
 * so the talk button follows the key as well as the pointer.
 */
import { useEffect, useState, useSyncExternalStore } from 'react';
import { useAccount } from '#app/account/account-model';
import { teamVoice } from '#app/online/voice/team-voice';
import type { VoiceMode, VoiceSnapshot } from '#app/online/voice/team-voice-chat';
import { lookOf, VOICE_MODES } from '#app/online/voice/voice-modes';
import { useLobby } from '#app/shell/lobby-model';
import { hasCoarsePointer } from '#client/viewport/device-kind';
import { IconButton } from '#ui/controls/button.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { showToast } from '#ui/layers/toast-store';
import { LineGlyphIcon } from '#ui/ornaments/line-glyph-icon.tsx';
import { Heading } from '#ui/surfaces/panel.tsx';
import styles from './voice-control.module.css';

interface VoiceControlProps {
  /** "match" for the voice chat of a team, "party" for that of a party. */
  scope: string;
  /**
   * Shows the short name of the mode on the pill; the popover keeps the long names.
   */
  compact?: boolean;
  /** For places without anybody to call: who is already talking must be able to close the microphone. */
  onlyInUse?: boolean;
  popoverPlacement?: 'top-left' | 'top-right' | 'bottom-left' | 'bottom-right' | 'right-bottom';
  /**
   * Takes the message after a change of mode. Without it, the message goes to the app's common
   * toast.
   */
  onToast?: (text: string) => void;
}

/** Shows the player's voice mode; a press opens the choice of modes. Only accounts have teammates to talk to. */
export function VoiceControlButton({
  scope,
  compact = false,
  onlyInUse = false,
  popoverPlacement = 'top-left',
  onToast = showToast,
}: VoiceControlProps) {
  const { say } = useI18n();
  // React calls both functions detached from `teamVoice`, so they must work without being called
  // as methods. `getSnapshot` must also return the same object until something changes, or React
  // would keep rendering.
  const voice = useSyncExternalStore(teamVoice.subscribe, teamVoice.getSnapshot);
  const [isOpen, setOpen] = useState(false);
  const isOnline = useAccount((account) => account.online);
  const { label, short, tone, glyph } = lookOf(voice.mode);
  // The popover stays open after a choice, because push to talk shows its button there and a
  // problem shows its note.
  const choose = async (mode: VoiceMode) => {
    await teamVoice.setMode(mode, scope);
    // The snapshot is read again because `voice` still belongs to the render in which the button
    // was pressed. The toast then names the mode now in force, which need not be the one that was
    // asked for, and a status note takes its place if there is one.
    const after = teamVoice.getSnapshot();
    onToast(after.statusNote ?? say(...lookOf(after.mode).chosen));
  };
  // The hooks must stay above this return, since React expects the same ones in each render. The
  // component stays mounted while it shows nothing, so a popover that was open is open again when
  // the control comes back.
  if (!isOnline || (onlyInUse && !voice.connected)) return null;
  return (
    <div className={styles.control}>
      <button
        type="button"
        className={styles.pill}
        title={say('队伍实时语音设置（WebRTC）', 'Team voice settings')}
        aria-expanded={isOpen}
        data-tone={tone}
        data-compact={compact}
        data-speaking={voice.speaking}
        onClick={() => setOpen(!isOpen)}
      >
        <LineGlyphIcon name={glyph} size={16} />
        {say(...(compact ? short : label))}
        {voice.peers.length > 0 && <small>{voice.peers.length}</small>}
      </button>
      {isOpen && (
        <section className={styles.popover} data-placement={popoverPlacement}>
          <Heading
            tools={
              <IconButton
                glyph="close"
                label={say('关闭语音设置', 'Close voice settings')}
                onClick={() => setOpen(false)}
              />
            }
          >
            {say('队伍传音 · 实时语音', 'Team voice')}
          </Heading>
          <ModeChoice current={voice.mode} onChoose={choose} />
          {voice.mode === 'ptt' && <TalkButton isHeld={voice.pttActive} />}
          {voice.statusNote && (
            <p data-tone="cinnabar" className={styles.note}>
              {voice.statusNote}
            </p>
          )}
          <Members peers={voice.peers} />
        </section>
      )}
    </div>
  );
}

/**
 * One button for each mode, in the order of `VOICE_MODES`. The current mode can be pressed too,
 * which runs `onChoose` again with the same mode.
 */
function ModeChoice({ current, onChoose }: { current: VoiceMode; onChoose: (mode: VoiceMode) => void }) {
  const { say } = useI18n();
  return (
    <div className={styles.modes}>
      {VOICE_MODES.map((mode) => {
        const { label, tone, glyph } = lookOf(mode);
        return (
          <button
            key={mode}
            type="button"
            data-tone={tone}
            aria-pressed={mode === current}
            onClick={() => onChoose(mode)}
          >
            <LineGlyphIcon name={glyph} size={18} />
            {say(...label)}
          </button>
        );
      })}
    </div>
  );
}

/**
 * One function for three endings: the pointer is lifted, it slides off the button, or the button
 * goes away because the mode or the popover changed.
 */
const release = () => teamVoice.setPttActive(false);

/**
 * `isHeld` comes from the voice state and not from this button's own events, so the button cannot
 * disagree with what `teamVoice` reports.
 */
function TalkButton({ isHeld }: { isHeld: boolean }) {
  const { say } = useI18n();
  // The letter V is written into the text by hand, while the listener compares with `TALK_KEY`. If
  // the key changes, this text and those in `voice-modes` must change with it.
  const invitation = hasCoarsePointer()
    ? say('按住此处传音', 'Hold here to talk')
    : say('按住说话（或按住键盘 V）', 'Hold to talk (or hold V)');
  // A button that disappears while it is pressed receives no release event.
  useEffect(() => release, []);
  // The context menu is kept shut because a long press can open it on touch screens, in the middle
  // of talking.
  return (
    <button
      type="button"
      className={styles.talk}
      data-tone={isHeld ? 'jade' : 'gold'}
      onPointerDown={() => teamVoice.setPttActive(true)}
      onPointerUp={release}
      onPointerLeave={release}
      onContextMenu={(event) => event.preventDefault()}
    >
      {isHeld ? say('正在传音中...', 'Talking...') : invitation}
    </button>
  );
}

/**
 * Two kinds of muting meet here: `muted` colours a member's dot, while `localMuted` is this
 * player's own choice not to hear that member, and a press on the button turns it around.
 */
function Members({ peers }: Pick<VoiceSnapshot, 'peers'>) {
  const { say } = useI18n();
  // The list can contain the player, whose row gets no mute button.
  const self = useLobby((lobby) => lobby.roleId);
  return (
    <>
      <p className={styles.note} data-tone="plain">
        {say(`频道成员 (${peers.length})`, `In the channel (${peers.length})`)}
      </p>
      {peers.length === 0 && (
        <p className={styles.hint}>
          {say('开启语音后与同队道友自动连麦', 'Turn voice on to talk with your team')}
        </p>
      )}
      <ul className={styles.members}>
        {peers.map(({ roleId, name, muted, speaking, localMuted }) => (
          <li key={roleId}>
            <i data-tone={muted ? 'plain' : 'jade'} data-speaking={speaking} />
            <span>{name}</span>
            {roleId !== self && (
              <IconButton
                glyph={localMuted ? 'sound_off' : 'sound'}
                label={
                  localMuted
                    ? say('取消屏蔽该队友', 'Hear this teammate again')
                    : say('单独屏蔽该队友', 'Mute this teammate')
                }
                onClick={() => teamVoice.setPeerLocalMuted(roleId, !localMuted)}
              />
            )}
          </li>
        ))}
      </ul>
    </>
  );
}
