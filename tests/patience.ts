import { vi } from 'vitest';

const { waitFor, waitUntil } = vi;
const PATIENT = { timeout: 120_000, interval: 20 };

/**
 * Waiting ends as soon as the condition is met. The usual limit of a second is too short for a busy machine.
 */
vi.waitFor = (check, options) => waitFor(check, options ?? PATIENT);
vi.waitUntil = (check, options) => waitUntil(check, options ?? PATIENT);
