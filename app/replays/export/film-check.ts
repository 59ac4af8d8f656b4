const LOOK = { width: 32, height: 18 };
const LONGEST_LOOK_MS = 10_000;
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
    setTimeout(resolve, LONGEST_LOOK_MS);
    video.onloadedmetadata = () => Object.assign(video, { currentTime: timeSec });
    video.onseeked = video.onerror = resolve;
    Object.assign(video, { preload: 'auto', src: url });
  });
  const surface = Object.assign(document.createElement('canvas'), LOOK).getContext('2d')!;
  surface.drawImage(video, 0, 0, LOOK.width, LOOK.height);
  URL.revokeObjectURL(url);
  const { data } = surface.getImageData(0, 0, LOOK.width, LOOK.height);
  // Without a picture, the surface is still transparent.
  return !data.some((value, index) => (index % 4 === 3 ? value < 255 : value > BRIGHTEST_BLACK));
}
