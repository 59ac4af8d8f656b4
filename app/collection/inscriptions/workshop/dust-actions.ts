/*
 * Changes inscription levels in exchange for dust, and tells the player the outcome in a toast.
 * Each exported function describes its action as a set of callbacks and passes it to moveDust,
 * which runs the server callback for a logged-in player and the device callback otherwise. Both
 * callbacks give either the new inscriptions and dust or a string, and a string means that nothing
 * changed. An object is stored through takeCopies before its success text is shown, so a new
 * action has to keep to this split between objects and strings.
 */
import { apiClient } from '#app/account/api-client';
import { isApiError } from '#app/account/api-error';
import { showFailure } from '#app/shell/shell-model';
import { getInscription } from '#core/catalogs/inscription-catalog';
import {
  type InscriptionUpgradeMode,
  recycleInscriptionCopies,
  resetInscriptionCopies,
  upgradeInscriptionCopies,
  upgradeInscriptionsForPage,
} from '#core/content/inscriptions/inscription-inventory';
import type { InscriptionsState, ResetReply, UpgradeReply } from '#shared/account-api/inscriptions';
import type { SavedRunePage } from '#shared/inscriptions/inscription-store';
import { formatNumber } from '#ui/language/amounts';
import { say } from '#ui/language/i18n';
import { showToast } from '#ui/layers/toast-store';
import { takeCopies, useInscriptions } from '../inscription-model';
import { currentMatrix, currentStore, whileBusy } from './workshop-model';

export function upgradePageToMax(): Promise<void> {
  const matrix = currentMatrix();
  // Shared by both callbacks, so the player reads the same text whether the server or the device
  // finds nothing to upgrade.
  const maxed = say('当前铭文页已全部达到 Lv.5 满级！', 'All slots already Lv.5!');
  return moveDust<UpgradeReply>({
    onServer: () =>
      apiClient.upgradeInscriptionPage(matrix).catch((error) => {
        // The server reports a finished page as an error. Turning it into a string makes it an
        // ordinary "nothing changed" reply, while other errors go on to the catch in moveDust.
        if (isApiError(error, 'ALREADY_OWNED')) return maxed;
        throw error;
      }),
    onDevice({ inventory, dust }) {
      const result = upgradeInscriptionsForPage(matrix, inventory, dust);
      if (result.ok) return result;
      if (result.reason === 'already_max') return maxed;
      return say(
        `铭文碎片不足：一键升满需 ${formatNumber(result.needed)}，当前拥有 ${formatNumber(dust)}（可在背包无损重置闲置铭文回收碎片）`,
        `Need ${result.needed} dust (have ${dust})`,
      );
    },
    done: ({ upgradedCount, spent }) =>
      say(
        `一键升级成功！共提升 ${upgradedCount} 枚铭文至 Lv.5（消耗 ${formatNumber(spent)} 碎片）`,
        `Upgraded ${upgradedCount} inscriptions to Lv.5 (-${spent} dust)`,
      ),
    failed: say('铭文升级失败或碎片不足', 'Upgrade failed'),
  });
}

export function upgradeOwnedInscription(id: string, mode: InscriptionUpgradeMode): Promise<void> {
  const name = nameOf(id);
  return moveDust<UpgradeReply>({
    onServer: () => apiClient.upgradeInscription(id, mode),
    onDevice({ inventory, dust }) {
      const result = upgradeInscriptionCopies(inventory, dust, id, mode);
      if (result.ok) return result;
      if (result.reason === 'already_max') return say('该铭文已全部满级', 'Already maxed');
      return say(`铭文碎片不足（需 ${formatNumber(result.needed)}）`, `Need ${result.needed} dust`);
    },
    done: ({ spent }) =>
      say(`【${name}】升级成功（-${formatNumber(spent)} 碎片）`, `Upgraded ${name} (-${spent} dust)`),
    failed: say('碎片不足或已满级', 'Upgrade failed'),
  });
}

export function resetOwnedInscription(id: string, mode: 'one' | 'all'): Promise<void> {
  const name = nameOf(id);
  const failed = say('该铭文已全为 Lv.1', 'Already Lv.1');
  return moveDust<ResetReply>({
    onServer: () => apiClient.resetInscription(id, mode),
    onDevice({ inventory, dust }) {
      const result = resetInscriptionCopies(inventory, dust, id, mode);
      // Every refusal gets the same text, which also serves as the fallback for errors below.
      return result.ok ? result : failed;
    },
    done: ({ resetCount, refunded }) =>
      say(
        `已无损重置【${name}】×${resetCount}，全额返还 +${formatNumber(refunded)} 铭文碎片！`,
        `Reset ${name} ×${resetCount}, refunded +${refunded} dust`,
      ),
    failed,
  });
}

/** Saved pages keep their levels, too, because the player may still discard the changes. */
export function recycleUnusedInscriptions(): Promise<void> {
  const { pages, inventory, dust } = currentStore();
  const matricesOf = (pages: readonly SavedRunePage[]) =>
    pages.flatMap(({ runePage }) => runePage.inscriptions ?? []);
  const shown = matricesOf(pages);
  const { lastSaved } = useInscriptions.getState();
  // A copy counts as used if either the shown pages or the last saved ones contain it. Without a
  // saved state, the shown pages alone decide.
  const matrices = [...shown, ...matricesOf(lastSaved?.pages ?? [])];
  const unlessNone = (reply: ResetReply) => {
    if (reply.resetCount > 0) return reply;
    // Tries the recycling again with the shown pages alone, just to choose the message; the result
    // is not stored. Suppose one Lv.5 copy was removed from the shown page but is still on the
    // saved one: with both sets the count is 0, with the shown set it is 1, so the player is asked
    // to save first.
    return lastSaved && recycleInscriptionCopies(inventory, dust, shown).resetCount > 0
      ? say(
          '已保存的铭文页仍在使用高级铭文，请先保存修改',
          'Your saved pages still use upgraded copies: save your changes first',
        )
      : say('当前没有未装配的高级闲置铭文可回收', 'No unused upgraded inscriptions to refund');
  };
  return moveDust<ResetReply>({
    onServer: async () => unlessNone(await apiClient.recycleInscriptions(matrices)),
    onDevice: ({ inventory, dust }) => unlessNone(recycleInscriptionCopies(inventory, dust, matrices)),
    done: ({ resetCount, refunded }) =>
      say(
        `已无损回收 ${resetCount} 枚闲置高级铭文，返还 +${formatNumber(refunded)} 铭文碎片！`,
        `Refunded ${resetCount} unused copies (+${refunded} dust)`,
      ),
    failed: say('回收失败', 'Recycle failed'),
  });
}

/**
 * Buys or sells inscriptions. Both functions return the new inscriptions and dust, or a message if nothing
 * changes.
 */
interface DustAction<Reply> {
  onServer(): Promise<Reply | string>;
  onDevice(owned: InscriptionsState): Reply | string;
  done(reply: Reply): string;
  /** Shown if the action fails with an error that has no message of its own. */
  failed: string;
}

function moveDust<Reply extends InscriptionsState>(action: DustAction<Reply>): Promise<void> {
  return whileBusy(async () => {
    // Read before the await, because the player may log out or change accounts while the request
    // runs.
    const { accountId, loggedIn } = apiClient;
    try {
      const reply = loggedIn ? await action.onServer() : action.onDevice(currentStore());
      // A reply for the earlier account must not overwrite the copies of the current one, so it is
      // dropped without a toast.
      if (apiClient.accountId !== accountId) return;
      if (typeof reply === 'string') return showToast(reply, { tone: 'cinnabar' });
      takeCopies(reply);
      showToast(action.done(reply), { tone: 'jade' });
    } catch (error) {
      // Also reached if storing the reply or building its success text throws, not just if the
      // request fails.
      showFailure(error, action.failed);
    }
  });
}

function nameOf(id: string): string {
  // An id that the catalog does not know is shown as it is, in both languages.
  const { nameZh = id, nameEn = id } = getInscription(id) ?? {};
  return say(nameZh, nameEn);
}
