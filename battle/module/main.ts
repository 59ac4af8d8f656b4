import { AdventureSession } from '#adventure/session/adventure-session';
import { adventureTwins } from '#adventure/session/adventure-twins';
import { BattleRun } from '#battle/module/battle-run';
import { layOutControls } from '#battle/module/control-layout';
import { hostCatalogJson } from '#battle/module/host-catalog';
import { NO_BATTLE } from '#battle/module/host-frame';
import type { HostRun } from '#battle/module/host-run';
import { HostPlatformShim } from '#battle/module/platform-shim';
import { readStartConfig } from '#battle/module/start-config';
import { DEFAULT_LOCALE, type Locale } from '#shared/text/locale';
import { PhraseBook } from '#shared/text/phrase-book';
import { translateBy } from '#shared/text/translate';
import { SHELL_PHRASES } from '#ui/language/phrases/shell-phrases';

/*
 * The battle for the native shells, which load it into a script engine of their own as the one object `Battle`. It
 * never calls them: they drive it frame by frame, and whatever it wants of them stands in the frame.
 */

const platform = new HostPlatformShim();
let run: HostRun | null = null;
let english: PhraseBook | null = null;

// The engine offers the language and nothing else.
Object.assign(globalThis, {
  setTimeout: (callback: () => void, delayMs?: number) => platform.setTimeout(callback, delayMs),
  clearTimeout: (timer: unknown) => platform.clearTimeout(timer),
  performance: { now: () => platform.now() },
});

/** Ends what ran before. Throws when the new battle or adventure can't be. */
export function start(json: string): void {
  const config = readStartConfig(json);
  run?.stop?.();
  run = null;
  platform.reset();
  speak(config.locale);
  run = config.adventure ? new AdventureSession(config.given) : new BattleRun(config, platform);
}

/** From now on frames and catalog are in that language. */
function speak(locale: Locale): void {
  if (locale !== DEFAULT_LOCALE) english ??= new PhraseBook([...SHELL_PHRASES, adventureTwins()]);
  translateBy(locale === DEFAULT_LOCALE ? null : english);
}

/** The state of the battle or adventure as JSON, `dtSec` after the last one. */
export function frame(dtSec: number): string {
  return run?.frame(finite(dtSec)) ?? JSON.stringify(NO_BATTLE);
}

/** One input of the player. One with a number that is none means nothing. */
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
