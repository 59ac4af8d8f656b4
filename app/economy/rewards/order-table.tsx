/*
 * Shows store orders that the parent has loaded. `OrderTable` first settles whether there is a
 * list at all, then draws a hint for an empty one or a table with one `OrderRow` per order, in the
 * sequence received. It keeps no data of its own, and a retry after a failure goes back to the
 * parent.
 */
import { currencyDisplayName } from '#app/economy/currency-labels';
import type { ShopOrder } from '#shared/account-api/store';
import { formatDate } from '#ui/language/amounts';
import { useI18n } from '#ui/language/use-i18n';
import { Badge } from '#ui/marks/badge.tsx';
import { Empty, Failed, Loading } from '#ui/surfaces/list.tsx';
import { Heading } from '#ui/surfaces/panel.tsx';
import text from '#ui/theme/text.module.css';
import styles from './rewards.module.css';

/**
 * Chinese and English header texts. Their sequence must match the cells in `OrderRow`, because
 * nothing else ties the two together. The English text is also the React key, so it has to be
 * unique.
 */
const COLUMNS = [
  ['订单号', 'Order ID'],
  ['商品 ID', 'Product'],
  ['消耗', 'Price'],
  ['渠道', 'Channel'],
  ['状态', 'Status'],
  ['时间', 'Created'],
] as const;

export interface OrderTableProps {
  /** Undefined while they are loading, null if that failed. */
  orders: readonly ShopOrder[] | null | undefined;
  onReloadOrders: () => unknown;
}

export function OrderTable({ orders, onReloadOrders }: OrderTableProps) {
  const { say } = useI18n();
  // An empty array is truthy and passes this check, so a list without orders is not mistaken for
  // one that is loading or has failed.
  if (!orders)
    return orders === null ? (
      <Failed message={say('未能载入', "This couldn't be loaded")} onRetry={onReloadOrders} />
    ) : (
      <Loading />
    );
  const count = (
    <span className={text.faint}>{say(`共 ${orders.length} 笔记录`, `${orders.length} orders`)}</span>
  );
  return (
    <section>
      <Heading tools={count}>{say('最近商城购买与订单流水', 'Recent Store Orders')}</Heading>
      {orders.length === 0 ? (
        <Empty
          title={say('暂无商城订单记录，前往「商品 -> 道具/礼包」选购心仪道具吧！', 'No store orders yet.')}
        />
      ) : (
        <table className={styles.orders}>
          <thead>
            <tr>
              {COLUMNS.map(([zh, en]) => (
                <th key={en}>{say<string>(zh, en)}</th>
              ))}
            </tr>
          </thead>
          <tbody>
            {orders.map((order) => (
              <OrderRow key={order.orderId} order={order} />
            ))}
          </tbody>
        </table>
      )}
    </section>
  );
}

function OrderRow({ order }: { order: ShopOrder }) {
  const { say, zh } = useI18n();
  // The wallet channel and the delivered status have translated texts; other values appear as they
  // were received. A status of 'refunded' gets the cinnabar badge, and one such as 'pending' would
  // get the gold one.
  const { channel, status } = order;
  return (
    <tr>
      <td>{order.orderId}</td>
      <td>{order.productId}</td>
      <td>{`${order.priceAmount} ${currencyDisplayName(order.priceCurrency, zh)}`}</td>
      <td>{channel === 'wallet' ? say('游戏钱包', 'Wallet') : channel}</td>
      <td>
        {status === 'delivered' ? (
          <Badge tone="jade">{say('已发货', 'Delivered')}</Badge>
        ) : (
          <Badge tone={status === 'refunded' ? 'cinnabar' : 'gold'}>{status}</Badge>
        )}
      </td>
      <td>{formatDate(order.createdAt)}</td>
    </tr>
  );
}
