/*
 * Draws the window in which a player sells materials one at a time and buys or withdraws what is
 * on offer. Opening it calls visitAuction; in online play the purse and the listings then come
 * from the auction in the store, otherwise from the snapshot. The buttons hand the open world and
 * their choice to an action and keep no result here, so a change shows once the store or the
 * snapshot carries it. The panel's own state is just the message of a failed visit.
 */
import { useEffect, useState } from 'react';
import { useStore } from 'zustand';
import {
  buyAuctionListing,
  cancelListing,
  listMaterial,
  visitAuction,
} from '#adventure/open-world/actions/auction';
import type { WorldPanelProps } from '#adventure/open-world/hud/world-panel.tsx';
import { MATERIAL_IDS, worldMaterials } from '#adventure/world/catalog/economy';
import { Button } from '#ui/controls/button.tsx';
import { Icon } from '#ui/icons/icons.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Window } from '#ui/layers/window.tsx';
import { Badge } from '#ui/surfaces/badge.tsx';
import { Empty, List, Row } from '#ui/surfaces/list.tsx';
import { Heading } from '#ui/surfaces/panel.tsx';

/** Materials that players sell to each other. */
export function AuctionPanel({ open, snapshot }: WorldPanelProps) {
  const { say } = useI18n();
  const auction = useStore(open.store, (state) => state.auction);
  const [error, setError] = useState<string | null>(null);
  // Serves both the effect and the retry button. It clears the old message first, so a retry
  // doesn't leave it standing, and its braces keep the promise from being returned, because React
  // expects an effect to return nothing or a cleanup function.
  const visit = () => {
    setError(null);
    visitAuction(open).catch(() => setError(say('未能读取拍卖行', 'The auction house could not be read')));
  };
  // biome-ignore lint/correctness/useExhaustiveDependencies: once, as the window opens.
  useEffect(visit, [open]);
  const { player } = snapshot;
  const isOnline = open.setup.cloud !== null;
  // Offline, or online before a wallet has arrived, the player's own stones and materials stand
  // in, so the rows can be drawn at once.
  const { stones, materials } = (isOnline && auction?.wallet) || {
    stones: player.spiritStones,
    materials: player.materials,
  };
  // Unlike the wallet, online listings have no local substitute: they stay undefined until the
  // auction is there, so local goods are not shown as if they were online.
  const listings = isOnline ? auction?.listings : snapshot.auctionListings;
  return (
    <Window
      title={say('拍卖行', 'Auction house')}
      size="large"
      tools={
        <Badge tone="azure">
          <Icon folder="ui" name="currency_spirit_stone" size={14} /> {Math.floor(stones)}
        </Badge>
      }
      onClose={() => open.closePanel()}
    >
      <Heading>{say('出售材料', 'Sell materials')}</Heading>
      {MATERIAL_IDS.map((id) => {
        const { nameZh, nameEn, minPrice, maxPrice } = worldMaterials[id];
        const held = materials[id] ?? 0;
        // The asking price is the middle of the range, rounded to whole stones: a range of 10 to
        // 15 gives 12.5 and thus 13. The same number goes on the button and into the listing.
        const unitPrice = Math.round((minPrice + maxPrice) / 2);
        return (
          <Row key={id} title={`${say(nameZh, nameEn)} ×${held}`} detail={`${minPrice}–${maxPrice}`}>
            <Button
              size="small"
              disabled={held === 0}
              onClick={() => listMaterial(open, id, { quantity: 1, unitPrice })}
            >
              {say(`上架 ${unitPrice}`, `Sell for ${unitPrice}`)}
            </Button>
          </Row>
        );
      })}
      <Heading>{say('在售', 'On offer')}</Heading>
      <List
        items={listings}
        error={error}
        onRetry={visit}
        keyOf={({ id }) => id}
        empty={<Empty title={say('暂无在售货品', 'Nothing is on offer')} />}
      >
        {({ id, nameZh, nameEn, quantity, unitPrice, sellerName, isPlayerOwned }) => (
          <Row title={`${say(nameZh, nameEn)} ×${quantity}`} detail={sellerName} highlighted={isPlayerOwned}>
            {isPlayerOwned ? (
              <Button size="small" onClick={() => cancelListing(open, id)}>
                {say('下架', 'Cancel')}
              </Button>
            ) : (
              <Button
                size="small"
                variant="jade"
                disabled={stones < quantity * unitPrice}
                onClick={() => buyAuctionListing(open, id)}
              >
                {say('购入', 'Buy')} {quantity * unitPrice}
              </Button>
            )}
          </Row>
        )}
      </List>
    </Window>
  );
}
