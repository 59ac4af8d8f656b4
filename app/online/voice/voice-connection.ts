import type { VoiceSignalPayload } from '#shared/lobby/lobby-messages';

/**
 * Another server can be set with `VITE_VOICE_STUN_URL` at build time. Players in the same network need none.
 */
const VOICE_ICE_CONFIG: RTCConfiguration = {
  iceServers: [{ urls: import.meta.env.VITE_VOICE_STUN_URL || 'stun:stun.cloudflare.com:3478' }],
};

/**
 * The audio connection to one teammate. It is set up for both directions from the start, so a microphone can
 * be added later without negotiating again. If a step fails, the connection stays as it was.
 */
export class VoiceConnection {
  private readonly link = new RTCPeerConnection(VOICE_ICE_CONFIG);
  private readonly output = new Audio();
  private track: MediaStreamTrack | null = null;

  /** `onFailure` is called if the two networks don't let the players through to each other. */
  constructor(
    private readonly signal: (payload: VoiceSignalPayload) => void,
    onFailure: () => void,
  ) {
    this.link.onconnectionstatechange = () => {
      if (this.hasFailed) onFailure();
      // What is interrupted later, as by a page that sleeps, connects again by itself.
      if (this.link.connectionState === 'connected') this.link.onconnectionstatechange = null;
    };
    this.link.onicecandidate = ({ candidate: found }) => {
      if (found)
        signal({
          kind: 'ice',
          candidate: found.candidate,
          sdpMid: found.sdpMid,
          sdpMLineIndex: found.sdpMLineIndex,
        });
    };
    this.link.ontrack = ({ track }) => {
      this.output.srcObject = new MediaStream([track]);
      this.output.play().catch(ignore);
    };
  }

  get hasFailed(): boolean {
    return this.link.connectionState === 'failed';
  }

  offer(): void {
    this.link.addTransceiver('audio');
    this.describe('offer').catch(ignore);
  }

  receive(payload: VoiceSignalPayload): void {
    this.apply(payload).catch(ignore);
  }

  speakThrough(track: MediaStreamTrack | null): void {
    this.track = track;
    this.link.getSenders()[0]?.replaceTrack(track).catch(ignore);
  }

  setMuted(muted: boolean): void {
    this.output.muted = muted;
  }

  close(): void {
    this.link.close();
    this.output.srcObject = null;
  }

  private async apply(payload: VoiceSignalPayload): Promise<void> {
    if (payload.kind === 'ice') return this.link.addIceCandidate(payload);
    // The platform rejects answers for which there is no open offer.
    await this.link.setRemoteDescription({ type: payload.kind, sdp: payload.sdp });
    if (payload.kind === 'offer') await this.describe('answer');
  }

  private async describe(kind: 'offer' | 'answer'): Promise<void> {
    for (const line of this.link.getTransceivers()) line.direction = 'sendrecv';
    this.speakThrough(this.track);
    await this.link.setLocalDescription();
    this.signal({ kind, sdp: this.link.localDescription!.sdp });
  }
}

function ignore(): void {}
