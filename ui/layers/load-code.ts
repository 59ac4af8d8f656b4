/** Pauses before the further attempts. */
const PAUSES_MS = [700, 2000, 4000];

/** All files requested so far, by path. */
const arrivals = new Map<string, Promise<unknown>>();

/**
 * Every dynamic import of the built game goes through this function, with the paths of all scripts and style
 * sheets it needs. Some browsers never request a module again that has failed once, so it is only imported
 * when the browser has stored all files. Short interruptions of the network thus only delay it.
 */
export async function loadCode<Part>(load: () => Promise<Part>, paths: string[] = []): Promise<Part> {
  await Promise.all(paths.map(requestOnce));
  return load();
}

function requestOnce(path: string): Promise<unknown> {
  let arrival = arrivals.get(path);
  if (!arrival) {
    const cameWithPage = document.querySelector(`[src="/${path}"], [href="/${path}"]`);
    arrival = cameWithPage ? Promise.resolve() : path.endsWith('.css') ? addSheet(path) : readyScript(path);
    arrivals.set(path, arrival);
    arrival.catch(() => arrivals.delete(path));
  }
  return arrival;
}

/** Sheets apply in the order in which they are requested, whichever arrives first. */
async function addSheet(path: string): Promise<void> {
  const sheet = document.head.appendChild(document.createElement('style'));
  sheet.textContent = await request(path);
}

/** The browser already compiles the script while others are arriving. */
async function readyScript(path: string): Promise<void> {
  await request(path);
  const link = document.createElement('link');
  link.rel = 'modulepreload';
  link.href = `/${path}`;
  document.head.append(link);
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
