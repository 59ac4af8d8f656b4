import { setImmediate } from 'node:timers/promises';
import { parseArgs } from 'node:util';
import { CasterDirector } from '#app/caster/caster-director';
import { loadCasterScript } from '#app/caster/script/script';
import { teamNamesOf } from '#app/shell/team-names';
import { botMatchConfig } from '#battle/bot-match';
import { systemClock } from '#battle/host/local-core-host';
import { WorkerBattleTransport } from '#battle/worker/worker-battle-transport';
import { GameClient } from '#client/game-client/game-client';
import { HeadlessPlatformAdapter } from '#client/platform/headless-adapter';
import { i18n, setLocale } from '#ui/language/i18n';
import { installStandInModel } from './commentary/stand-in-model';
import { Transcript } from './commentary/transcript';

/*
 * Prints the commentary on a whole match of bots next to the events, with the real camera but without drawing
 * or sound, followed by a list of weaknesses that a viewer would notice. With `--model`, a stand-in writes
 * lines in place of the language model.
 *
 *   npx tsx tools/commentary.ts --seed 3 --mode classic_5v5 --style storyteller --language en-US --delay 30 --view blue
 */

const FRAME_SEC = 1 / 10;
const SNAPSHOT_SEC = 0.2;
const FAREWELL_SEC = 12;

const text = (fallback: string) => ({ type: 'string', default: fallback }) as const;
const { values: options } = parseArgs({
  options: {
    seed: text('1'),
    mode: text('classic_5v5'),
    style: text('trio_finals'),
    delay: text('0'),
    view: text('all'),
    minutes: text('60'),
    language: text('zh-CN'),
    model: { type: 'boolean', default: false },
  },
});
const modeId = options.mode;
await setLocale(options.language === 'en-US' ? 'en-US' : 'zh-CN');
const { blueTeamName, redTeamName } = teamNamesOf({});
const teamNames = [blueTeamName, redTeamName] as const;
const script = await loadCasterScript(i18n.getLocale());
if (options.model) installStandInModel();
const view = options.view === 'blue' || options.view === 'red' ? options.view : 'all';

const platform = new HeadlessPlatformAdapter({ useRealClock: false });
// The host limits the real time that it spends computing ahead. With a simulated clock, the broadcast cannot
// catch up with it on a busy machine.
systemClock.monotonicMs = () => platform.now();
// Real timers would end lines too early. Instead, the desk checks its own clock with every snapshot.
platform.setTimeout = () => 0;
const transport = new WorkerBattleTransport({
  ...botMatchConfig({ modeId, seed: Number(options.seed), tiers: { blue: 'hard', red: 'hard' } }),
  broadcastDelaySec: Number(options.delay),
  initialFogView: view,
  useWorker: false,
});
const client = new GameClient({ platform, transport, modeId, cameraMode: 'free', quality: 'low' });
const { session, camera, director } = client;
client.matchEvents.effects.show = () => {};
await session.connect();
client.adoptSession();
client.applyConfirmedFogViewMode(view);

const transcript = new Transcript(script);
const desk = new CasterDirector(client, (line) => transcript.hear(line, desk.state.lastMatchTimeSec), script);
desk.setStyle(options.style);
transport.onLookaheadBeat((beat) => desk.ingestLookaheadBeat(beat, ...teamNames));
client.subscribeHudState((hud) => {
  transcript.watch(hud, camera.getFocusCore());
  const startMs = cpuMs();
  desk.ingestHud(hud, ...teamNames);
  transcript.costsMs.push(cpuMs() - startMs);
});

while (!session.getWinner() && session.getMatchTimeSec() < 60 * Number(options.minutes)) await stepFrame();
for (let sec = 0; sec < FAREWELL_SEC; sec += FRAME_SEC) await stepFrame();
transcript.conclude(desk);
desk.dispose();
process.exit();

/** Unlike elapsed time, processor time does not include what other processes do. */
function cpuMs(): number {
  const { user, system } = process.cpuUsage();
  return (user + system) / 1000;
}

/** Answers that the desk awaits arrive between two frames. */
async function stepFrame(): Promise<void> {
  platform.advanceTime(1000 * FRAME_SEC);
  session.update(FRAME_SEC);
  client.sampleUnits();
  const { latestUnits: units } = client;
  const frame = { timeSec: session.getMatchTimeSec(), units, objectives: session.getObjectiveRespawnSec() };
  const pose = director.update(FRAME_SEC, frame);
  if (pose) camera.driveDirectorPose(pose, FRAME_SEC);
  camera.update(FRAME_SEC, null, units);
  client.chronicle.step();
  client.hud.publishWhenDue(FRAME_SEC, SNAPSHOT_SEC, false);
  await setImmediate();
}
