/*
 * Holds the store's state in a zustand store and carries out its purchases and exchanges. An
 * action on the server goes through ask, which admits one at a time, has agree put the question to
 * the player, sends the request and reports a failure. The action itself tells of its success and
 * has the holdings read again. Without an account, the wallet on the device takes the server's
 * place for packs of currency. Results reach the views through the state and the host's callbacks,
 * not through return values.
 */
import { createStore, type StoreApi } from 'zustand/vanilla';
import type { AssetsPatch } from '#app/account/account-profile';
import { apiClient } from '#app/account/api-client';
import { isApiError, orNothing } from '#app/account/api-error';
import { currencyDisplayName, formatRewards } from '#app/economy/currency-labels';
import { changeDeviceWallet, loadDeviceWallet } from '#app/economy/device-wallet';
import type { EarnAction } from '#app/economy/rewards/earning-guide';
import { failureText } from '#app/shell/shell-model';
import { appAudio } from '#client/interface-audio/app-audio';
import type { ShopProduct } from '#shared/account-api/store';
import { isForGood } from '#shared/account-api/wallet';
import type { CrystalExchangeOffer } from '#shared/economy/crystal-offers';
import type { CurrencyBalances, CurrencyId } from '#shared/economy/currencies';
import { FRAGMENT_ITEM_IDS, type Price, type WareKind } from '#shared/economy/hero-offers';
import { addGrants, item, type RewardGrant } from '#shared/economy/reward-grants';
import { translate } from '#shared/text/translate';
import { say } from '#ui/language/i18n';
import type { Bargain, StorePlace, StoreState } from './store-state';

/** Callbacks of the component that shows the store. */
export interface StoreHost {
  onToast: (text: string) => void;
  /** Called without a patch if anything may have changed. */
  onAssetsUpdated?: (patch?: AssetsPatch) => void;
  onSelectHeroSkin?: (heroId: string, skinId: string) => void;
  onEarnAction?: (action: EarnAction) => void;
  onOpenRuneWorkshop?: () => void;
}

/** A hero or a skin, with the name used in messages. */
export interface Ware {
  kind: WareKind;
  id: string;
  name: string;
}

interface Action extends Bargain {
  id: string;
  /**
   * `signIn` is shown to players without an account, `failure` for errors that have no message of their own.
   */
  signIn: string;
  failure: string;
}

const signInToBuy = () => say('请先登录账号后再购买商品', 'Please sign in before purchasing');

/** State and actions of the store while its window is open. */
export class StoreModel {
  readonly store: StoreApi<StoreState>;
  /**
   * Number of the newest reading of the holdings. Replies that belong to a lower number are
   * dropped.
   */
  private lastReading = 0;
  /** The latest reading got no answer, so something may have been paid since the one that is shown. */
  private isOutdated = false;

  constructor(
    public host: StoreHost,
    opening: StoreState,
  ) {
    this.store = createStore(() => opening);
  }

  /**
   * Only the fields given are replaced, since zustand merges a partial state; a call with a rail
   * alone keeps the rest of the place.
   */
  go(place: Partial<StorePlace>): void {
    this.store.setState(place);
  }

  openEarnGuide(currencyFocus: CurrencyId): void {
    this.store.setState({ tab: 'welfare', rewards: 'earn', currencyFocus, shortage: undefined });
  }

  /** Parts that cannot be loaded stay as they are. */
  async refreshStore(): Promise<void> {
    await Promise.all([this.readShelves(), this.readHoldings()]);
  }

  /**
   * Called after a reward or a payment. Loads the player's possessions again, so that answers to earlier
   * requests are ignored.
   */
  adoptBalances(balances: CurrencyBalances, owned?: AssetsPatch): void {
    // Merged, so that a currency absent from the new balances keeps its amount. The reading
    // started below raises lastReading, which discards replies that may predate this payment.
    this.store.setState(({ wallet }) => ({ wallet: { ...wallet, ...balances } }));
    this.host.onAssetsUpdated?.({ balances, ...owned });
    void this.readHoldings();
  }

  purchaseStoreOffer({ kind, id, name }: Ware, { currency, amount }: Price): Promise<void> {
    const failure = say('购买失败，余额不足或已拥有', 'Purchase failed');
    // The id also tells the price buttons which of them shows the spinner, so both spellings have
    // to agree.
    return this.ask(
      {
        id: `buy:${kind}:${id}:${currency}`,
        signIn: signInToBuy(),
        failure,
        name,
        cost: { type: 'currency', currency, amount },
      },
      async () => {
        // The ware counts as owned at once, without waiting for the next reading. A shortage left
        // by an earlier refusal is cleared only after the purchase has succeeded.
        const { balances } = await apiClient.buy(kind, id, currency);
        this.gain({ kind, id }, balances);
        this.store.setState({ shortage: undefined });
        this.tellSuccess(say(`购买成功！已获得【${name}】`, `Purchased ${name}!`));
      },
    );
  }

  async purchaseShopProduct(product: ShopProduct): Promise<void> {
    const { id, name, price, grants } = product;
    const bargain: Bargain = { name: translate(name), cost: { type: 'currency', ...price } };
    if (!apiClient.loggedIn) {
      // The device has no bag for items.
      if (grants.some(({ type }) => type !== 'currency')) return this.host.onToast(signInToBuy());
      // No busy id is set on this path. A second press is turned away by agree as long as the
      // first question is open.
      if (await this.agree(bargain)) this.host.onToast(this.purchaseOnDevice(product));
      return;
    }
    const failure = say('购买失败，请检查余额或限购次数', 'Purchase failed');
    return this.ask({ id: `prod:${id}`, signIn: signInToBuy(), failure, ...bargain }, async () => {
      const { order } = await apiClient.createOrder(id);
      // An order with another status is not announced, but the holdings are still read again.
      if (order.status === 'delivered')
        this.tellSuccess(
          say(`购买成功！【${name}】已发放：${formatRewards(grants, true)}`, `Purchased ${translate(name)}!`),
        );
      this.host.onAssetsUpdated?.();
      // Awaited, so the store stays busy until the new balances and limits are in. The toast has
      // been sent by then and does not wait for them.
      await this.readHoldings();
    });
  }

  exchangeCrystalOffer({
    id,
    nameZh,
    nameEn,
    crystal: crystalId,
    cost: count,
  }: CrystalExchangeOffer): Promise<void> {
    const signIn = say('请先登录账号后再使用水晶兑换', 'Please sign in to redeem crystals');
    const failure = say('水晶不足或已拥有该珍宝', 'Crystal redemption failed');
    const bargain: Bargain = { name: say(nameZh, nameEn), cost: item(crystalId, count) };
    return this.ask({ id: `crystal:${id}`, signIn, failure, ...bargain }, async () => {
      const { crystal, remainingCrystals, kind, targetId, balances } = await apiClient.exchangeCrystal(id);
      // The count from the reply replaces the old one. Subtracting the cost instead would carry on
      // any error in a count that was out of date.
      this.setItemCount(crystal, remainingCrystals);
      this.gain({ kind, id: targetId }, balances);
      this.tellSuccess(say(`水晶兑换成功！已获得【${nameZh}】`, `Redeemed ${nameEn}!`));
    });
  }

  exchangeWithFragments({ kind, id, name }: Ware, fragments: number): Promise<void> {
    const signIn = say('请先登录账号后再进行碎片兑换', 'Please sign in to exchange fragments');
    const failure = say('碎片数量不足或已拥有', 'Exchange failed');
    const cost = item(FRAGMENT_ITEM_IDS[kind], fragments);
    return this.ask({ id: `ex:${kind}:${id}`, signIn, failure, name, cost }, async () => {
      const { fragmentItemId, remainingFragments, balances } = await apiClient.exchangeStore(kind, id);
      this.setItemCount(fragmentItemId, remainingFragments);
      this.gain({ kind, id }, balances);
      this.tellSuccess(say(`碎片兑换成功！已获得【${name}】`, `Exchanged for ${name}!`));
    });
  }

  /** Runs one action at a time. It tells of its success; a failure is told here. */
  private async ask(action: Action, request: () => Promise<void>): Promise<void> {
    if (!apiClient.loggedIn) return this.host.onToast(action.signIn);
    // This return lies before the try block, so a second press never reaches finally and cannot
    // clear the busy id of the action that is still running.
    if (this.store.getState().busyActionId) return;
    this.store.setState({ busyActionId: action.id });
    const { cost } = action;
    try {
      // Declining ends the action without a message, and finally still frees the store for the
      // next one.
      if (!(await this.agree(action))) return;
      await request();
    } catch (error) {
      appAudio.playSfx('ui_error');
      const refusal = failureText(error, action.failure);
      const isShort = isApiError(error, 'INSUFFICIENT_BALANCE') || /不足|insufficient/i.test(refusal);
      // Only a shortage of currency is recorded. Missing items such as fragments get the message
      // alone.
      if (isShort && cost.type === 'currency') this.store.setState({ shortage: cost.currency });
      this.host.onToast(refusal);
      // It may have been paid, and only the reply was lost.
      void this.readHoldings();
    } finally {
      this.store.setState({ busyActionId: undefined });
    }
  }

  private tellSuccess(news: string): void {
    this.host.onToast(news);
    appAudio.playBuy();
  }

  /**
   * Asks the player before anything is spent. Who cannot pay is not asked: the refusal says what is missing. What
   * seems to be missing may only not have been loaded yet.
   */
  private async agree({ name, cost }: Bargain): Promise<boolean> {
    // Reads first if the last reading failed or the amount seems too small. Holding 1680 at a cost
    // of 120 needs no reading and leaves 1560.
    if (this.isOutdated || this.amountHeld(cost) < cost.amount) await this.readHoldings();
    // A second question would replace the first, whose promise might then never be settled.
    if (this.store.getState().question) return false;
    const left = this.amountHeld(cost) - cost.amount;
    // There is too little even after the reading. True lets the purchase go on to the place that
    // refuses it: the server, or purchaseOnDevice for a player without an account.
    if (left < 0) return true;
    return new Promise((resolve) => {
      // The question is removed before the waiting purchase goes on, so the state holds no open
      // question when the request is sent.
      const answer = (isAgreed: boolean) => {
        this.store.setState({ question: undefined });
        resolve(isAgreed);
      };
      this.store.setState({ question: { name, cost, left, answer } });
    });
  }

  private amountHeld(cost: RewardGrant): number {
    const { wallet, itemCounts } = this.store.getState();
    // An item or currency that the state does not know counts as 0.
    return (cost.type === 'item' ? itemCounts.get(cost.id) : wallet[cost.currency]) ?? 0;
  }

  /** A demonstration, without limits. Returns the message to show. */
  private purchaseOnDevice({ name, price: { currency, amount }, grants }: ShopProduct): string {
    // Checked against the wallet stored on the device and not the one in the state, which may be
    // older.
    if (loadDeviceWallet()[currency] < amount) {
      appAudio.playSfx('ui_error');
      this.store.setState({ shortage: currency });
      return say(
        `${currencyDisplayName(currency)}不足，点击上方提示查看全部免费获取途径`,
        'Insufficient balance',
      );
    }
    const gains = grants.filter((grant) => grant.type === 'currency');
    // The price is taken off and the gains are added in one change, so the wallet is never stored
    // with the payment made and the goods missing.
    const { balances } = changeDeviceWallet((wallet) => ({
      balances: addGrants({ ...wallet, [currency]: wallet[currency] - amount }, gains),
    }));
    appAudio.playBuy();
    this.adoptBalances(balances);
    return say(`离线演示购买成功：【${name}】`, `Purchased ${translate(name)} (offline)`);
  }

  private gain(
    { kind, id }: { kind: CrystalExchangeOffer['kind']; id: string },
    balances: CurrencyBalances,
  ): void {
    const { ownedHeroIds, ownedSkinIds } = this.store.getState();
    // A new Set is made because subscribers compare by reference; adding to the old one would
    // change it without their noticing.
    if (kind === 'hero') this.store.setState({ ownedHeroIds: new Set(ownedHeroIds).add(id) });
    if (kind === 'skin') this.store.setState({ ownedSkinIds: new Set(ownedSkinIds).add(id) });
    // The patch names the new possession for the host. For an item it is empty, and the host gets
    // the balances alone.
    this.adoptBalances(balances, { hero: { ownedHeroId: id }, skin: { ownedSkinId: id }, item: {} }[kind]);
  }

  private setItemCount(itemId: string, count: number): void {
    this.store.setState(({ itemCounts }) => ({ itemCounts: new Map(itemCounts).set(itemId, count) }));
  }

  private async readShelves(): Promise<void> {
    // Each reply is applied on its own, so one failure does not hold up the others. An empty list
    // of products or crystals keeps the former one, but a catalog replaces heroes and skins even
    // with empty lists.
    const [catalog, shelf, videos] = await Promise.all([
      orNothing(apiClient.storeCatalog()),
      orNothing(apiClient.shopProducts()),
      apiClient.loggedIn ? orNothing(apiClient.adStatus()) : undefined,
    ]);
    if (videos) this.store.setState({ hasVideos: videos.wechatReady || videos.adFreeActive });
    if (shelf?.products.length) this.store.setState({ products: shelf.products });
    if (catalog?.crystalVault?.length) this.store.setState({ crystalOffers: catalog.crystalVault });
    if (catalog)
      this.store.setState({
        serverHeroes: catalog.heroes ?? [],
        serverSkins: catalog.skins ?? [],
        weeklyFree: new Set(catalog.weeklyFree?.heroIds),
      });
  }

  private async readHoldings(): Promise<void> {
    // Taken before any request is sent, so that the numbers follow the order in which the readings
    // began and not that of their replies.
    const reading = ++this.lastReading;
    if (!apiClient.loggedIn) {
      // Without an account only the wallet is read, and at once. The raised number still discards
      // a server reply that is on its way.
      return this.store.setState({ wallet: loadDeviceWallet() });
    }
    const [assets, limits, orders] = await Promise.all([
      orNothing(apiClient.assets()),
      orNothing(apiClient.shopLimits()),
      orNothing(apiClient.shopOrders()),
    ]);
    // A newer reading has begun, and these replies may predate a payment. The flag isOutdated is
    // left for the newer reading to decide.
    if (reading !== this.lastReading) return;
    this.isOutdated = !assets;
    // Orders are kept up to date even when the assets fail to load. If neither the reply nor the
    // state has any, the result is null and not undefined.
    this.store.setState((before) => ({ orders: orders?.orders ?? before.orders ?? null }));
    if (!assets) return;
    // Heroes and skins that do not pass isForGood are left out, so the store goes on offering
    // them. Limits that failed to load keep their former values.
    this.store.setState((before) => ({
      wallet: assets.balances,
      ownedHeroIds: new Set(assets.heroes.filter(isForGood).map(({ heroId }) => heroId)),
      ownedSkinIds: new Set(assets.skins.filter(isForGood).map(({ skinId }) => skinId)),
      itemCounts: new Map(assets.items.map(({ itemId, quantity }) => [itemId, quantity])),
      limits: limits?.limits ?? before.limits,
    }));
  }
}
