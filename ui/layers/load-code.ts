/** Pauses before the further attempts. */
const PAUSES_MS = [700, 2000, 4000];

/** All files requested so far, by path. */
const arrivals = new Map<string, Promise<void>>();

/**
 * Every dynamic import of the built game goes through this function, with the paths of all scripts and style
 * sheets it needs. Some browsers never request a module again that has failed once, so it is only imported
 * when the browser has stored all files. Short interruptions of the network thus only delay it.
 */
export async function loadCode<Part>(load: () => Promise<Part>, paths: string[] = []): Promise<Part> {
  await Promise.all(paths.map(requestOnce));
  return load();
}

function requestOnce(path: string): Promise<void> {
  let arrival = arrivals.get(path);
  if (!arrival) {
    arrival = fetchFile(path);
    arrivals.set(path, arrival);
    arrival.catch(() => arrivals.delete(path));
  }
  return arrival;
}

async function fetchFile(path: string): Promise<void> {
  const cameWithPage = document.querySelector(`[src="/${path}"], [href="/${path}"]`);
  if (cameWithPage) return;
  // Sheets apply in the order in which they are requested, whichever arrives first.
  const sheet = path.endsWith('.css') && document.head.appendChild(document.createElement('style'));
  const text = await request(path);
  if (sheet) sheet.textContent = text;
}

async function request(path: string): Promise<string> {
  for (const pauseMs of PAUSES_MS) {
    try {
      return await requestNow(path);
    } catch {
      await new Promise((resolve) => setTimeout(resolve, pauseMs));
    }
  }
  return requestNow(path);
}

async function requestNow(path: string): Promise<string> {
  const response = await fetch(`/${path}`);
  if (!response.ok) throw new Error(`/${path} could not be loaded (${response.status}).`);
  return response.text();
}
