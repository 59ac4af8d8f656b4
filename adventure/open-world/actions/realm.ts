import { claimWorldReward } from '#adventure/open-world/actions/claims';
import type { OpenWorld } from '#adventure/open-world/open-world';
import type { CoopRealmPort } from '#adventure/visit/realm/coop-realm';

/** Connects the panel of cooperative realms with the server. Only players with an account can use it. */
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
