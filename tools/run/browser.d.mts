/**
 * Tells TypeScript that the search returns Chromium's path as a string.
 */
export function findOrInstallBrowser(): string;
