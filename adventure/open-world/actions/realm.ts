import { claimWorldReward } from '#adventure/open-world/actions/claims';
import type { OpenWorld } from '#adventure/open-world/open-world';
import type { CoopRealmPort } from '#adventure/session/panels/coop-realm';

/** The way to the realms that a party fights on the server. Only a player with an account has one. */
export function createRealmPort(open: OpenWorld): CoopRealmPort {
  const { world, keeper, setup } = open;
  const account = () => setup.cloud!.use();
  return {
    name: setup.playerName,
    get heroId() {
      return world.player.heroId;
    },
    read: async () => account().worldCoopState(),
    post: async (op, body) => account().worldCoop(op, body),
    prepare: () => keeper.save(true),
    claim: (receiptId) => claimWorldReward(open, 'coop', receiptId),
  };
}
