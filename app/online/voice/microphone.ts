const LOOK_MS = 100;
/** Amplitude above which sound counts as speech. Samples range from 0 to 128 away from silence. */
const SPEECH_LEVEL = 10;

/** A captured microphone. It reports ten times a second whether it picks up speech. */
export interface Microphone {
  track: MediaStreamTrack;
  release(): void;
}

/**
 * Returns undefined if the device has no microphone, the player refuses, or the page may not ask for it, as
 * with plain HTTP. `onLoss` is called if the microphone is taken away, such as a headset that is switched off.
 */
export async function captureMicrophone(
  onLook: (hearsSpeech: boolean) => void,
  onLoss: () => void,
): Promise<Microphone | undefined> {
  const audio = { echoCancellation: true, noiseSuppression: true, autoGainControl: true };
  const stream = await globalThis.navigator?.mediaDevices?.getUserMedia({ audio }).catch(() => undefined);
  const track = stream?.getAudioTracks()[0];
  if (!stream || !track) return undefined;
  track.onended = onLoss;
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
