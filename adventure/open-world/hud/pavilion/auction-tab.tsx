/*
 * Lets the player offer materials for sale, buy those of others and withdraw their own. Opening
 * the tab calls `visitAuction`, and the component then reads the market from `auction` in the
 * store, which is separate from the snapshot. With a cloud the listings come from the store,
 * without one from the snapshot, and both go through the same rows. `OfferForm` holds the
 * unfinished offer and reports it through `onList`; the price and the buttons here are only the
 * first hurdle before the actions.
 */
import { useEffect, useState } from 'react';
import { useStore } from 'zustand';
import {
  buyAuctionListing,
  cancelListing,
  listMaterial,
  visitAuction,
} from '#adventure/open-world/actions/auction';
import type { WorldPanelProps } from '#adventure/open-world/hud/panel-props';
import { MATERIAL_IDS, type MaterialId, worldMaterials } from '#adventure/world/catalog/economy';
import { Button } from '#ui/controls/button.tsx';
import { Select, TextField } from '#ui/controls/fields.tsx';
import { onFirstClick } from '#ui/controls/steady-press';
import { Icon } from '#ui/icons/icons.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Empty, List, Row } from '#ui/surfaces/list.tsx';
import { Heading } from '#ui/surfaces/panel.tsx';
import styles from './pavilion.module.css';

/** A new offer costs this much more than the minimum price. */
const USUAL_MARGIN = 10;

/**
 * Returned as text because it fills an input field: a minimum price of 20 gives "30".
 */
const usualPrice = (id: MaterialId) => String(worldMaterials[id].minPrice + USUAL_MARGIN);

/** Materials that players sell to each other. */
export function AuctionTab({ open, snapshot }: Pick<WorldPanelProps, 'open' | 'snapshot'>) {
  const { say, translate } = useI18n();
  const auction = useStore(open.store, (state) => state.auction);
  const [error, setError] = useState<string | null>(null);
  // Serves both the first load and the retry button. The braces matter: an effect may return
  // nothing but a cleanup function, so the promise must not be returned.
  const visit = () => {
    // Removes the message of an earlier failure before the next attempt starts.
    setError(null);
    // A rejected visit becomes a message for the list. It is stored as finished text, so it stays
    // in the language that was in use at that moment.
    visitAuction(open).catch(() => setError(say('未能读取拍卖行', "The auction house couldn't be read")));
  };
  // biome-ignore lint/correctness/useExhaustiveDependencies: once, as the market opens.
  useEffect(visit, [open]);
  const { player } = snapshot;
  // Means that the game has a cloud to talk to, not that the socket is connected at this moment.
  const isOnline = open.setup.cloud !== null;
  // With a cloud, the wallet that came with the auction counts for both stones and materials.
  // Until it is there, or without a cloud, the snapshot's player fills in, so the form and the
  // buttons always have numbers to work with.
  const { stones, materials } = (isOnline && auction?.wallet) || {
    stones: player.spiritStones,
    materials: player.materials,
  };
  return (
    <>
      <OfferForm
        materials={materials}
        onList={(id, unitPrice) => listMaterial(open, id, { quantity: 1, unitPrice })}
      />
      <List
        items={isOnline ? auction?.listings : snapshot.auctionListings}
        error={error}
        onRetry={visit}
        keyOf={({ id }) => id}
        empty={
          <Empty
            title={say('当前拍卖行暂无挂单，成为第一位上架仙材的道友吧！', 'No active auction listings yet.')}
          />
        }
      >
        {({ id, itemId, nameZh, nameEn, quantity, unitPrice, sellerName, isPlayerOwned, ...band }) => {
          // A listing is bought whole: 3 pieces at 12 cost 36, and the buy button is disabled for
          // a player with 35 stones.
          const total = unitPrice * quantity;
          // The band is the listing's own and comes with it, unlike the limits in the form, which
          // are read from the catalog.
          const { minAllowedPrice: least, maxAllowedPrice: most } = band;
          // With a cloud a seller's name is shown exactly as it came. Without one, names go
          // through `translate`, except the player's own.
          return (
            <Row
              picture={<Icon folder="bag" name={itemId} size={36} />}
              title={`${say(nameZh, nameEn)} ×${quantity}`}
              detail={`${say('卖家：', 'Seller: ')}${isOnline || isPlayerOwned ? sellerName : translate(sellerName)} · ${say('限价区间', 'Band')} ${least}-${most}`}
              highlighted={isPlayerOwned}
            >
              <b className={styles.price}>
                {total} {say('灵石', 'Stones')}
              </b>
              {isPlayerOwned ? (
                <Button size="small" onClick={onFirstClick(() => cancelListing(open, id))}>
                  {say('下架', 'Cancel')}
                </Button>
              ) : (
                <Button
                  size="small"
                  variant="jade"
                  disabled={stones < total}
                  onClick={onFirstClick(() => buyAuctionListing(open, id))}
                >
                  {say('购入', 'Buy')}
                </Button>
              )}
            </Row>
          );
        }}
      </List>
    </>
  );
}

interface OfferFormProps {
  /**
   * Holds counts by material id. An id may be absent, which means that the player has none.
   */
  materials: Readonly<Record<string, number>>;
  onList(materialId: MaterialId, unitPrice: number): Promise<void>;
}

/** The caller checks the limits of the price. */
function OfferForm({ materials, onList }: OfferFormProps) {
  const { say } = useI18n();
  // The price stays text while it is being edited, so the field can be empty or half typed. It
  // becomes a number only on listing, where "12.7" is rounded down to 12. Choosing another
  // material also resets the price, because a price typed for one material has no meaning for the
  // next.
  const [offer, setOffer] = useState({ id: MATERIAL_IDS[0]!, price: usualPrice(MATERIAL_IDS[0]!) });
  // Read from the chosen material on every render, so the label and the limits of the field change
  // together with the choice.
  const { minPrice, maxPrice } = worldMaterials[offer.id];
  const held = (id: MaterialId) => materials[id] ?? 0;
  return (
    <>
      <Heading tools={say('交易税率 5% · 严格隔离竞技数值', '5% Tax · PvE Market Only')}>
        {say('上架材料（系统限价防刷金）', 'List Material (Price-Band Protected)')}
      </Heading>
      <div className={styles.offer}>
        <Select
          label={say('材料', 'Material')}
          value={offer.id}
          onChange={(id) => setOffer({ id, price: usualPrice(id) })}
          options={MATERIAL_IDS.map((id) => ({
            value: id,
            label: `${say(worldMaterials[id].nameZh, worldMaterials[id].nameEn)} (×${held(id)})`,
          }))}
        />
        <TextField
          type="number"
          label={say(`合规定价 (${minPrice}–${maxPrice} 灵石)`, `Allowed Price (${minPrice}-${maxPrice})`)}
          min={minPrice}
          max={maxPrice}
          value={offer.price}
          onChange={(price) => setOffer({ ...offer, price })}
        />
        <Button
          variant="gold"
          disabled={held(offer.id) <= 0}
          onClick={() => onList(offer.id, Math.floor(Number(offer.price)))}
        >
          {say('上架 1 件', 'List ×1')}
        </Button>
      </div>
    </>
  );
}
