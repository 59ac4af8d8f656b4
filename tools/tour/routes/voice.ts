/*
 * Proves with real audio statistics that sound travels both ways between two guests. Both enter
 * the lobby through their pages, but the party is made directly in the server's memory. Each then
 * opens a training battle and its voice panel, and the microphones are switched in both orders
 * before push-to-talk is tried. A script put into each page beforehand supplies the sound
 * measurements.
 */
import { lobbyOf } from '#server/lobby/lobby';
import { createParty, joinPartyByCode } from '#server/lobby/parties';
import type { Route } from '../route.ts';
import type { Visitor } from '../visitor.ts';

/** Keeps the page's audio connections, and returns how much sound has arrived through the open one. */
const EAR = `const links = [];
  globalThis.RTCPeerConnection = class extends RTCPeerConnection {
    constructor(config) { super(config); links.push(this); }
  };
  globalThis.heardSoFar = async () => {
    const stats = await links.findLast((link) => link.connectionState === 'connected')?.getStats();
    return [...(stats?.values() ?? [])].find(({ type }) => type === 'inbound-rtp')?.totalAudioEnergy ?? 0;
  };`;
/**
 * The least rise of the connection's total audio energy that counts as hearing: from 0.02, it must
 * pass 0.03.
 */
const A_BEEP = 0.01;
const PATIENCE_MS = 40_000;

/** Two members of a party hear each other, whoever turns on the microphone first. */
export const route: Route = {
  async walk(visitor) {
    const mate = await visitor.companion();
    for (const each of [visitor, mate]) await enter(each);
    // `enter` waits for each guest to be listed before the next one comes, so the visitor is first
    // and leads.
    const [leader, member] = lobbyOf(visitor.server.server).players.values();
    createParty(leader!, 'match_5v5');
    joinPartyByCode(member!, leader!.party!.code);
    for (const each of [visitor, mate]) await openVoiceInBattle(each);
    await visitor.stop('off');

    // In each round, one member speaks while the other only listens, then the other answers. Both
    // end with voice off, so the second round starts from the same state with the roles swapped.
    for (const [first, second] of [
      [visitor, mate],
      [mate, visitor],
    ] as const) {
      await first.press('自由麦', 'Open mic');
      await second.press('仅收听', 'Listening');
      await hears(second);
      await second.press('自由麦', 'Open mic');
      await hears(first);
      for (const each of [first, second]) await each.press('语音已关', 'Voice off');
    }

    await mate.press('仅收听', 'Listening');
    await visitor.press(/^按(V|住)说话$/, /^(V to |Push-)talk$/);
    await visitor.see('频道成员 (2)', 'In the channel (2)');
    // The key is not released here, so the talking lasts through the check and the picture.
    await visitor.page.keyboard.down('v');
    await hears(mate);
    await visitor.stop('talking');
    await mate.page.close();
  },
};

async function enter(visitor: Visitor): Promise<void> {
  const { players } = lobbyOf(visitor.server.server);
  const before = players.size;
  // This must come before `open`: the page has to find the replaced connection class when its own
  // scripts start.
  await visitor.page.addInitScript(EAR);
  await visitor.open();
  await visitor.press('游客进入', 'Play as guest');
  await until(visitor, 'nobody enters the lobby', () => players.size > before);
}

async function openVoiceInBattle(visitor: Visitor): Promise<void> {
  const { page } = visitor;
  await visitor.open('?autostart=training&quality=low');
  await page.waitForFunction('window.battle?.getHudSnapshot() && battle.running');
  if (visitor.isPhone) await page.evaluate('battle.mobileUiHandlers.onToggleQuickChat()');
  await visitor.press('闭麦', /^Off$/);
}

/**
 * The energy is a running total, so only its growth after this call proves new sound. It reads 0
 * while no connection is open.
 */
async function hears(visitor: Visitor): Promise<void> {
  const heard = () => visitor.page.evaluate<number>('heardSoFar()');
  const before = await heard();
  await until(visitor, 'the teammate is not heard', async () => (await heard()) > before + A_BEEP);
}

/**
 * Checks about five times a second and throws `fault` once the patience has run out. The condition
 * is tested before the deadline, so one that already holds passes without any wait.
 */
async function until(
  { page }: Visitor,
  fault: string,
  holds: () => boolean | Promise<boolean>,
): Promise<void> {
  const deadline = Date.now() + PATIENCE_MS;
  while (!(await holds())) {
    if (Date.now() > deadline) throw new Error(fault);
    await page.waitForTimeout(200);
  }
}
