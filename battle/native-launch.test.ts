/*
 * Runs launches against a stubbed global bridge object in place of the app's shell. The table
 * covers which launches are accepted; the last test reads what the shell was given and calls the
 * global end function as the shell would.
 */
import { afterEach, expect, test, vi } from 'vitest';
import type { BattleLaunchConfig } from '#battle/launch-config';
import { startNativeBattle } from '#battle/native-launch';

// Without this, the bridge stubbed by one test would still be there in the next.
afterEach(() => vi.unstubAllGlobals());

/**
 * Accepted as it stands, so a refused case is refused because of its change.
 */
const LAUNCH: BattleLaunchConfig = {
  kind: 'local',
  modeId: 'aram',
  localHeroId: 'lyra',
  aiTier: 'jindan',
  wsToken: 't',
};

function shell(answer: () => unknown = () => true) {
  const startBattle = vi.fn<(json: string) => unknown>(answer);
  vi.stubGlobal('__QIONGSHA_ANDROID__', { startBattle });
  return startBattle;
}

// An online player needs both matchId and wsUrl, so 'm' alone is refused; a spectator needs
// neither, nor a hero.
test.each<[Partial<BattleLaunchConfig>, boolean]>([
  [{ modeId: 'classic_10v10' }, false],
  [{ localHeroId: 'nobody' }, false],
  [{ kind: 'online', matchId: 'm' }, false],
  [{ kind: 'online', spectate: true, localHeroId: undefined }, true],
  [{ spectate: true }, false],
  [{ modeId: 'training' }, false],
  [{ kind: 'replay', spectate: true }, false],
])('a launch with %j is passed to the shell: %s', (change, isTaken) => {
  shell();
  expect(startNativeBattle({ ...LAUNCH, ...change }, () => {})).toBe(isTaken);
});

test("the shell gets the module's names, and whatever it says of the end arrives as a result", () => {
  const startBattle = shell();
  const onEnd = vi.fn();
  startNativeBattle(LAUNCH, onEnd);
  expect(JSON.parse(startBattle.mock.calls[0]![0])).toMatchObject({
    hero: 'lyra',
    token: 't',
    aiTier: 'hard',
  });
  // A missing or null report still ends the battle, with an empty result.
  for (const json of ['{"result":"win","aborted":true}', 'null', undefined])
    Reflect.get(globalThis, '__QIONGSHA_ON_BATTLE_END__')(json);
  expect(onEnd.mock.calls.flat()).toEqual([
    { result: 'win', aborted: true },
    { result: '', aborted: false },
    { result: '', aborted: false },
  ]);

  // JSON.parse throws inside the shell's method; the launch then counts as not accepted.
  shell(() => JSON.parse('{'));
  expect(startNativeBattle(LAUNCH, onEnd)).toBe(false);
});
