/*
 * Turns the lobby's voice messages into a set of direct audio connections, one for each teammate
 * in the room. A roster sets the room and its members; joins, leaves and signals for that room
 * then adjust the set or go to the connection they concern. The microphone track and the muted
 * teammates are kept apart from the connections, so both can be set before anyone is there and
 * reach members who join later.
 */
import type { LobbyClient } from '#app/online/link/lobby-client';
import { VoiceConnection } from '#app/online/voice/voice-connection';
import type { VoicePeer, VoicePush } from '#shared/lobby/lobby-messages';
import { say } from '#ui/language/i18n';
import { showToast } from '#ui/layers/toast-store';

/**
 * Bounds the queue while no roster has come: the first hundred signals are kept and later ones
 * dropped.
 */
const MAX_EARLY_SIGNALS = 100;

/** Keeps one connection to every other member of the voice room. */
export class VoiceMesh {
  roomId: string | null = null;
  readonly peers = new Map<string, VoicePeer>();
  /**
   * Outlives members and rooms: a teammate who leaves and comes back is still muted.
   */
  readonly localMutedPeers = new Set<string>();
  private readonly connections = new Map<string, VoiceConnection>();
  /** Messages that arrived before the list of members. */
  private readonly early: VoicePush[] = [];
  private track: MediaStreamTrack | null = null;

  constructor(private readonly lobby: LobbyClient) {}

  /**
   * A roster is the full list, so whoever is missing from it is removed. Before the first one only
   * signals are worth keeping, as it will settle who is present.
   */
  receive(push: VoicePush): void {
    if (push.t === 'voice.roster') {
      // Taken out before `clear`, which empties the queue. They are replayed last, when the room
      // is set and the connections exist; otherwise they would be queued again or find no
      // receiver.
      const early = this.early.splice(0);
      if (push.roomId !== this.roomId) this.clear();
      this.roomId = push.roomId;
      // A Map allows the current key to be deleted during iteration, so no copy of the keys is
      // needed.
      for (const known of this.peers.keys())
        if (!push.peers.some(({ roleId }) => roleId === known)) this.remove(known);
      for (const peer of push.peers) this.add(peer);
      for (const signal of early) this.receive(signal);
    } else if (this.roomId === null) {
      if (push.t === 'voice.signal' && this.early.length < MAX_EARLY_SIGNALS) this.early.push(push);
    } else if (push.roomId !== this.roomId) return;
    else if (push.t === 'voice.signal') this.connections.get(push.fromRoleId)?.receive(push.payload);
    else if (push.action === 'leave') this.remove(push.peer.roleId);
    else this.add(push.peer);
  }

  clear(): void {
    for (const roleId of this.peers.keys()) this.remove(roleId);
    this.roomId = null;
    this.early.length = 0;
  }

  speakThrough(track: MediaStreamTrack | null): void {
    this.track = track;
    for (const connection of this.connections.values()) connection.speakThrough(track);
  }

  setLocalMuted(roleId: string, muted: boolean): void {
    if (muted) this.localMutedPeers.add(roleId);
    else this.localMutedPeers.delete(roleId);
    this.connections.get(roleId)?.setMuted(muted);
  }

  private add(peer: VoicePeer): void {
    const { roleId } = peer;
    const { currentRoleId } = this.lobby;
    // Stored even if a connection exists, so that a repeated message renews the member's data
    // without touching the audio. The player is listed too, but gets no connection.
    this.peers.set(roleId, peer);
    if (roleId === currentRoleId || this.connections.has(roleId) || !globalThis.RTCPeerConnection) return;
    const connection = new VoiceConnection(
      (payload) => this.lobby.voiceSignal(roleId, payload),
      () => this.tellFailures(),
    );
    this.connections.set(roleId, connection);
    // There is no sender yet, so the connection just remembers the track and attaches it when it
    // writes its offer or answer.
    connection.speakThrough(this.track);
    connection.setMuted(this.localMutedPeers.has(roleId));
    // In each pair, the player whose id comes later in the alphabet starts the connection.
    if (currentRoleId > roleId) connection.offer();
  }

  /** Several connections often fail together, and only the last message stays, so each names all of them. */
  private tellFailures(): void {
    // A failed connection stays in the map until its member is removed, so the second failure
    // still finds the first and the message names both.
    const unheard = [...this.peers.values()].filter(({ roleId }) => this.connections.get(roleId)?.hasFailed);
    const names = unheard.map(({ name }) => name);
    showToast(
      say(
        `与 ${names.join('、')} 的语音未能接通，你们听不到彼此`,
        `No voice connection to ${names.join(', ')}: you can't hear each other`,
      ),
    );
  }

  private remove(roleId: string): void {
    this.peers.delete(roleId);
    this.connections.get(roleId)?.close();
    this.connections.delete(roleId);
  }
}
