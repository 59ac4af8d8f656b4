/** Pauses before the further attempts. */
const PAUSES_MS = [700, 2000, 4000];

/** The bundler requests each style sheet only once, even if that fails. */
const failedSheets = new Set<HTMLLinkElement>();
globalThis.addEventListener?.(
  'error',
  ({ target }) => {
    if (target instanceof HTMLLinkElement && target.rel === 'stylesheet') failedSheets.add(target);
  },
  true,
);

/** Loads a part of the game with its styles. Short interruptions of the network only delay it. */
export async function loadCode<Part>(load: () => Promise<Part>): Promise<Part> {
  for (const pauseMs of PAUSES_MS) {
    try {
      return await loadWithSheets(load);
    } catch {
      await new Promise((resolve) => setTimeout(resolve, pauseMs));
    }
  }
  return loadWithSheets(load);
}

async function loadWithSheets<Part>(load: () => Promise<Part>): Promise<Part> {
  await Promise.all([...failedSheets].map(requestAgain));
  return load();
}

function requestAgain(failed: HTMLLinkElement): Promise<unknown> {
  const sheet = failed.cloneNode() as HTMLLinkElement;
  failedSheets.delete(failed);
  return new Promise((resolve, reject) => {
    sheet.onload = resolve;
    sheet.onerror = reject;
    failed.replaceWith(sheet);
  });
}
