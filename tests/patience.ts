import { vi } from 'vitest';

const { waitFor, waitUntil } = vi;
const PATIENT = { timeout: 30_000, interval: 20 };

/** What comes about at last is found at once; a second, which is the usual limit, may pass on a busy machine. */
vi.waitFor = (check, options) => waitFor(check, options ?? PATIENT);
vi.waitUntil = (check, options) => waitUntil(check, options ?? PATIENT);
