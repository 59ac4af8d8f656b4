const LOOK_MS = 100;
/** Of the 128 steps that a sample may stray from silence. */
const SPEECH_LEVEL = 10;

/** A captured microphone, which tells ten times a second whether it hears speech. */
export interface Microphone {
  track: MediaStreamTrack;
  release(): void;
}

/** None when the device has none, the page may not ask (as over plain HTTP), or the player refuses. */
export async function captureMicrophone(
  onLook: (hearsSpeech: boolean) => void,
): Promise<Microphone | undefined> {
  const audio = { echoCancellation: true, noiseSuppression: true, autoGainControl: true };
  const stream = await globalThis.navigator?.mediaDevices?.getUserMedia({ audio }).catch(() => undefined);
  const track = stream?.getAudioTracks()[0];
  if (!stream || !track) return undefined;
  const stopDetecting = detectSpeech(stream, onLook);
  return {
    track,
    release() {
      stopDetecting?.();
      track.stop();
    },
  };
}

function detectSpeech(stream: MediaStream, onLook: (hearsSpeech: boolean) => void): (() => void) | undefined {
  if (!globalThis.AudioContext) return undefined;
  const context = new AudioContext();
  const analyser = new AnalyserNode(context, { fftSize: 256 });
  const samples = new Uint8Array(analyser.frequencyBinCount);
  context.createMediaStreamSource(stream).connect(analyser);
  const timer = setInterval(() => {
    analyser.getByteTimeDomainData(samples);
    onLook(samples.some((sample) => Math.abs(sample - 128) >= SPEECH_LEVEL));
  }, LOOK_MS);
  return () => {
    clearInterval(timer);
    context.close().catch(() => {});
  };
}
