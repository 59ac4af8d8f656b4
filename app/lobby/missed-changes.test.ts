/*
 * Checks against a running test server that keepCurrent reloads the account only after changes
 * from outside this page. The steps build on each other: the name set by the second device is
 * still expected when the friend request arrives.
 */
import { afterAll, expect, it, vi } from 'vitest';
import { useAccount } from '#app/account/account-model';
import { enterRegion } from '#app/account/entry';
import { keepCurrent } from '#app/lobby/missed-changes';
import { playMatch } from '#server/testing/acquaintances';
import { enterLobby } from '#server/testing/lobby-player';
import { startTestServer } from '#server/testing/test-server';

const server = await startTestServer();
afterAll(() => server.close());

it('shows what another device has changed, was told or has won, but loads nothing again for changes made here', async () => {
  const player = await server.pagePlayer();
  const { regionId, roleId } = player.role;
  await enterRegion(regionId);
  const other = await enterLobby(server, await server.otherDevice(player));
  // The spy is set after entering the region, so that loading there doesn't count. It still calls
  // the real method.
  const load = vi.spyOn(player.client, 'assets');
  const shown = () => {
    const { profile, badges } = useAccount.getState();
    return [profile.summonerName, badges.friendRequests];
  };

  await player.client.dailyCheckIn();
  await keepCurrent(regionId);
  expect(load).not.toHaveBeenCalled();
  // keepCurrent doesn't wait for the reload it starts, hence the polling from here on.
  await other.client.renameRole({ regionId, name: '手机上的名字' });
  await keepCurrent(regionId);
  await expect.poll(shown).toEqual(['手机上的名字', 0]);

  const friend = await server.player();
  await friend.client.friendRequest(regionId, { roleId });
  await keepCurrent(regionId);
  await expect.poll(shown).toEqual(['手机上的名字', 1]);

  // Read before the match is played, as the test only expects an increase and no fixed amount.
  const { blueEssence } = useAccount.getState().profile;
  playMatch(server.server, player, 'blue');
  await keepCurrent(regionId);
  await expect.poll(() => useAccount.getState().profile.blueEssence).toBeGreaterThan(blueEssence);
  other.lobby.disconnect();
});
