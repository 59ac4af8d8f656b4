export type NativePlatform = 'android' | 'windows';

/** The interface that a native app provides to its web page. */
interface NativeBattleBridge {
  /** Receives the battle as JSON and returns whether the app will run it. */
  startBattle?(json: string): unknown;
  getPlatform?(): unknown;
  platform?: unknown;
}

type BridgeName = '__QIONGSHA_NATIVE__' | '__QIONGSHA_ANDROID__' | '__QIONGSHA_WINDOWS__';
const page = globalThis as Partial<Record<BridgeName, NativeBattleBridge>>;

function getNativeBattleBridge(): NativeBattleBridge | undefined {
  return page.__QIONGSHA_NATIVE__ ?? page.__QIONGSHA_ANDROID__ ?? page.__QIONGSHA_WINDOWS__;
}

/** The shell around this page; nothing in a browser. */
export function getNativePlatform(): NativePlatform | undefined {
  const bridge = getNativeBattleBridge();
  if (typeof bridge?.startBattle !== 'function') return undefined;
  const told = typeof bridge.getPlatform === 'function' ? bridge.getPlatform() : bridge.platform;
  if (told === 'android' || told === 'windows') return told;
  if (page.__QIONGSHA_ANDROID__) return 'android';
  return page.__QIONGSHA_WINDOWS__ ? 'windows' : undefined;
}

export function isNativeBattleAvailable(): boolean {
  return getNativePlatform() !== undefined;
}

export interface NativeBattleEndResult {
  result: string;
  aborted: boolean;
}

/** Returns whether the app has accepted the battle. Only the latest call is informed about its end. */
export function handToShell(request: object, onEnd: (end: NativeBattleEndResult) => void): boolean {
  Object.assign(globalThis, { __QIONGSHA_ON_BATTLE_END__: (json?: string) => onEnd(readBattleEnd(json)) });
  try {
    return Boolean(getNativeBattleBridge()?.startBattle?.(JSON.stringify(request)));
  } catch {
    return false;
  }
}

function readBattleEnd(json = ''): NativeBattleEndResult {
  try {
    const { result, aborted } = JSON.parse(json);
    return { result: typeof result === 'string' ? result : '', aborted: aborted === true };
  } catch {
    return { result: '', aborted: false };
  }
}
