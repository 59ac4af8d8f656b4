const LONGEST_WAIT_MS = 10_000;
/** The picture may appear only some time after the player has reported it. */
const LOOKS = { times: 10, everyMs: 200, width: 32, height: 18 };
/** Black frames have a trace of blue, and all others show at least the scoreboard. */
const BRIGHTEST_BLACK = 40;

/**
 * Whether the finished video is black at this time. An overloaded device may draw all frames, but record none after
 * the black beginning. A video that this device cannot play does not count as black.
 */
export async function isBlackAt(film: Blob, timeSec: number): Promise<boolean> {
  const url = URL.createObjectURL(film);
  const video = Object.assign(document.createElement('video'), { muted: true, playsInline: true });
  await new Promise((resolve) => {
    setTimeout(resolve, LONGEST_WAIT_MS);
    video.onloadedmetadata = () => Object.assign(video, { currentTime: timeSec });
    video.onseeked = video.onerror = resolve;
    Object.assign(video, { preload: 'auto', src: url });
  });
  const isBlack = await staysBlack(video);
  URL.revokeObjectURL(url);
  return isBlack;
}

async function staysBlack(video: HTMLVideoElement): Promise<boolean> {
  const { times, everyMs, width, height } = LOOKS;
  const surface = Object.assign(document.createElement('canvas'), { width, height }).getContext('2d')!;
  for (let look = 0; look < times; look++) {
    surface.drawImage(video, 0, 0, width, height);
    const { data } = surface.getImageData(0, 0, width, height);
    if (data.some((value, index) => index % 4 < 3 && value > BRIGHTEST_BLACK)) return false;
    await new Promise((resolve) => setTimeout(resolve, everyMs));
  }
  // Without any picture, the surface is still transparent.
  return surface.getImageData(0, 0, 1, 1).data[3] === 255;
}
