import type { LobbyClient } from '#app/online/link/lobby-client';
import { captureMicrophone, type Microphone } from '#app/online/voice/microphone';
import { VoiceMesh } from '#app/online/voice/voice-mesh';
import type { VoicePeer } from '#shared/lobby/lobby-messages';
import { say } from '#ui/language/i18n';
import { showToast } from '#ui/layers/toast-store';

/** Not connected, only listening, talking while a button or key is held, or always talking. */
export type VoiceMode = 'off' | 'listen' | 'ptt' | 'open';

export interface VoiceSnapshot {
  connected: boolean;
  roomId: string | null;
  scope: string | null;
  mode: VoiceMode;
  /** Whether no sound is being sent, for any reason. */
  muted: boolean;
  pttActive: boolean;
  speaking: boolean;
  micAvailable: boolean;
  /** Explains why the chosen mode is not in use. */
  statusNote: string | null;
  /** All members of the room, including the local player. */
  peers: (VoicePeer & { localMuted: boolean })[];
}

/** The player's settings for team voice: mode, microphone, and the messages about both. */
export class TeamVoiceChat {
  private mode: VoiceMode = 'off';
  private scope: string | null = null;
  /** With whom the player will talk once the microphone is there. */
  private nextScope = '';
  private pttActive = false;
  private speaking = false;
  private micAvailable = true;
  private statusNote: string | null = null;
  private microphone: Microphone | undefined;
  /**
   * Increased with every choice of a mode. A choice is abandoned if the player makes another one while being
   * asked for the microphone.
   */
  private choice = 0;
  private snapshot: VoiceSnapshot;
  private readonly mesh: VoiceMesh;
  private readonly listeners = new Set<(snapshot: VoiceSnapshot) => void>();

  constructor(private readonly lobby: LobbyClient) {
    this.mesh = new VoiceMesh(lobby);
    this.snapshot = this.takeSnapshot();
    lobby.subscribeVoice((push) => {
      if (this.mode === 'off') return;
      this.mesh.receive(push);
      this.publish();
    });
    // The server treats a new socket as a new member, so the voice room must be joined again.
    lobby.subscribeWelcome(() => {
      this.mesh.clear();
      void this.join();
    });
  }

  /** Also calls the listener immediately. */
  subscribe = (listener: (snapshot: VoiceSnapshot) => void): (() => void) => {
    this.listeners.add(listener);
    listener(this.snapshot);
    return () => void this.listeners.delete(listener);
  };

  getSnapshot = (): VoiceSnapshot => this.snapshot;

  async setMode(mode: VoiceMode, scope: string): Promise<void> {
    if (mode === 'off') return this.leave();
    const choice = ++this.choice;
    this.nextScope = scope;
    const speaks = mode !== 'listen';
    const capture = () => captureMicrophone(this.noteSpeech, this.replaceMicrophone);
    const microphone = speaks ? (this.microphone ?? (await capture())) : undefined;
    if (choice !== this.choice) return microphone?.release();
    const lacksMicrophone = speaks && !microphone;
    if (speaks) this.micAvailable = !lacksMicrophone;
    this.statusNote = lacksMicrophone
      ? say('未检测到可用麦克风，已切换为仅收听模式', 'No microphone was found. You are listening only.')
      : null;
    this.enter(lacksMicrophone ? 'listen' : mode, this.nextScope, microphone);
    await this.join();
  }

  /** Talks to others from now on, without a change of the mode. */
  moveTo(scope: string): void {
    this.nextScope = scope;
    if (this.mode === 'off' || this.scope === scope) return;
    this.scope = scope;
    this.publish();
    void this.join();
  }

  leave(): void {
    this.choice++;
    if (this.mode !== 'off') this.lobby.voiceLeave();
    this.statusNote = null;
    this.mesh.clear();
    this.enter('off', null, undefined);
  }

  setPttActive(active: boolean): void {
    if (this.mode !== 'ptt' || this.pttActive === active) return;
    this.pttActive = active;
    this.tellState(false);
  }

  /** Mutes the player on this device only. */
  setPeerLocalMuted(roleId: string, muted: boolean): void {
    this.mesh.setLocalMuted(roleId, muted);
    this.publish();
  }

  private get isMuted(): boolean {
    return !this.microphone || (this.mode === 'ptt' && !this.pttActive);
  }

  private enter(mode: VoiceMode, scope: string | null, microphone: Microphone | undefined): void {
    if (microphone !== this.microphone) this.microphone?.release();
    this.microphone = microphone;
    this.mode = mode;
    this.scope = scope;
    this.pttActive = this.speaking = false;
    this.mesh.speakThrough(microphone?.track ?? null);
    this.publish();
  }

  private async join(): Promise<void> {
    if (this.scope === null || !this.lobby.isReady) return;
    await this.lobby.voiceJoin(this.scope, this.isMuted).catch(() => {
      this.statusNote ??= say(
        '已开启本地语音频道（联机入队后自动连麦）',
        'Voice is on, and connects once you are in an online team',
      );
      this.publish();
    });
  }

  /** The device may have another one. */
  private readonly replaceMicrophone = async (): Promise<void> => {
    this.microphone?.release();
    this.microphone = undefined;
    if (this.scope !== null) await this.setMode(this.mode, this.scope);
    if (this.statusNote) showToast(this.statusNote);
  };

  private readonly noteSpeech = (hearsSpeech: boolean): void => {
    const speaking = hearsSpeech && !this.isMuted;
    if (speaking !== this.speaking) this.tellState(speaking);
  };

  private tellState(speaking: boolean): void {
    this.speaking = speaking;
    this.lobby.voiceSetState(this.isMuted, speaking);
    this.publish();
  }

  /** Every change ends here, which keeps the microphone consistent with the published state. */
  private publish(): void {
    if (this.microphone) this.microphone.track.enabled = !this.isMuted;
    this.snapshot = this.takeSnapshot();
    for (const listener of this.listeners) listener(this.snapshot);
  }

  private takeSnapshot(): VoiceSnapshot {
    const { mode, scope, pttActive, speaking, micAvailable, statusNote, isMuted: muted, mesh } = this;
    const peers = [...mesh.peers.values()].map((peer) => ({
      ...peer,
      ...(peer.roleId === this.lobby.currentRoleId && { muted, speaking }),
      localMuted: mesh.localMutedPeers.has(peer.roleId),
    }));
    const connected = mode !== 'off';
    return {
      connected,
      roomId: mesh.roomId,
      scope,
      mode,
      muted,
      pttActive,
      speaking,
      micAvailable,
      statusNote,
      peers,
    };
  }
}
