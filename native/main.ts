import { adventureNames } from '#adventure/adventure-names';
import { AdventureSession } from '#adventure/session/adventure-session';
import { BattleRun } from '#native/battle-run';
import { layOutControls } from '#native/control-layout';
import { hostCatalogJson } from '#native/host-catalog';
import { NO_BATTLE } from '#native/host-frame';
import type { HostRun } from '#native/host-run';
import { HostPlatformShim } from '#native/platform-shim';
import { readStartConfig } from '#native/start-config';
import { DEFAULT_LOCALE, type Locale } from '#shared/text/locale';
import { PhraseBook } from '#shared/text/phrase-book';
import { translateBy } from '#shared/text/translate';
import { SHELL_PHRASES } from '#ui/language/phrases/shell-phrases';

/*
 * The battle module for native apps, which load it into their own script engine as the global object
 * `Battle`. The module never calls the app: the app calls it for every frame, and all requests to the app
 * are included in the frame.
 */

const platform = new HostPlatformShim();
let run: HostRun | null = null;
let english: PhraseBook | null = null;

// These engines only provide the language itself, so browser functions are added here.
Object.assign(globalThis, {
  setTimeout: (callback: () => void, delayMs?: number) => platform.setTimeout(callback, delayMs),
  clearTimeout: (timer: unknown) => platform.clearTimeout(timer),
  performance: { now: () => platform.now() },
});

/** Ends what was running before. Throws if the new battle or adventure cannot be started. */
export function start(json: string): void {
  const config = readStartConfig(json);
  run?.stop?.();
  run = null;
  platform.reset();
  speak(config.locale);
  run = config.adventure ? new AdventureSession(config.given) : new BattleRun(config, platform);
}

/** Changes the language of frames and catalog. */
function speak(locale: Locale): void {
  if (locale !== DEFAULT_LOCALE) english ??= new PhraseBook([...SHELL_PHRASES, adventureNames()]);
  translateBy(locale === DEFAULT_LOCALE ? null : english);
}

/** The state of the battle or adventure as JSON, `dtSec` after the last one. */
export function frame(dtSec: number): string {
  return run?.frame(finite(dtSec)) ?? JSON.stringify(NO_BATTLE);
}

/** An input of the player; invalid numbers are ignored. */
export function action(kind: string, x = 0, y = 0, n = 0): unknown {
  const isSound = Number.isFinite(x) && Number.isFinite(y) && Number.isInteger(n);
  return isSound ? run?.action(kind, x, y, n) : undefined;
}

/** What the shell's socket has to tell: "open", "close" or a message. */
export function incoming(kind: string, data = ''): void {
  run?.incoming(kind, String(data));
}

/** The reply to a request that an adventure's frame has asked for. */
export function adventureResponse(id: number, text: string): void {
  run?.response?.(id, text);
}

export function updateAccess(token: string): void {
  run?.updateAccess(token);
}

export function catalog(): string {
  return hostCatalogJson();
}

export function controlLayout(
  width: number,
  height: number,
  sceneMode?: string,
  left?: number,
  right?: number,
  bottom?: number,
): string {
  return layOutControls({
    width: finite(width),
    height: finite(height),
    sceneMode,
    safeInsets: { top: 0, left: finite(left), right: finite(right), bottom: finite(bottom) },
  });
}

function finite(value: number | undefined): number {
  return value !== undefined && Number.isFinite(value) ? value : 0;
}
