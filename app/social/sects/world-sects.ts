/*
 * Holds the world sects, the player's own one and his check-ins, and carries out the actions on
 * them. Each action hands act a step that returns the text for its outcome. With an account the
 * server does the work and a reload brings the result into the store; without one the step changes
 * the store itself. The demonstration therefore needs loadWorldSects to have supplied a list
 * first.
 */
import { create } from 'zustand';
import { setBalances } from '#app/account/account-model';
import { apiClient } from '#app/account/api-client';
import { orNothing } from '#app/account/api-error';
import { perform } from '#app/shell/server-actions';
import type { WorldSectRecord } from '#shared/account-api/sects';
import { growSect, MAX_SECT_MEMBERS } from '#shared/social/sect-rules';
import type { TextPair } from '#shared/text/text-pair';
import { say } from '#ui/language/i18n';
import { showToast } from '#ui/layers/toast-store';
import { DEFAULT_SECTS } from './default-sects';
import { reloadSectData } from './sect-model';

/*
 * Quick actions for sects: join, check in and donate. Without an account they are only a demonstration and
 * cost nothing.
 */

interface WorldSectState {
  sectDirectory: readonly WorldSectRecord[];
  /**
   * The same sect usually stands in the directory too, so a local change has to reach both places;
   * update sees to that.
   */
  mySect: WorldSectRecord | null;
  checkedInToday: boolean;
  totalCheckIns: number;
}

/**
 * The thanks below spell out 100 in their texts, so they have to change together with this amount.
 */
export const DONATION = 100;

export const useWorldSects = create<WorldSectState>(() => ({
  sectDirectory: [],
  mySect: null,
  checkedInToday: false,
  totalCheckIns: 0,
}));

export function forgetWorldSects(): void {
  useWorldSects.setState(useWorldSects.getInitialState());
}

/**
 * The login is read once before waiting, so the requests and the handling of their answers go by
 * the same state even if it changes meanwhile.
 */
export async function loadWorldSects(): Promise<void> {
  const { loggedIn } = apiClient;
  // Samples appear at once, without waiting for the server. Filling only an empty list keeps the
  // changes made during a demonstration.
  if (!loggedIn && useWorldSects.getState().sectDirectory.length === 0)
    useWorldSects.setState({ sectDirectory: DEFAULT_SECTS });
  const [listed, status] = await Promise.all([
    orNothing(apiClient.worldSects()),
    loggedIn ? orNothing(apiClient.sectStatus()) : null,
  ]);
  const { sects = [] } = listed ?? {};
  // An empty list counts as an answer only with an account. Without one the samples stay.
  const isListed = listed && (loggedIn || sects.length > 0);
  useWorldSects.setState({ ...status, ...(isListed && { sectDirectory: sects }) });
}

export function joinWorldSect(wished: WorldSectRecord): Promise<void> {
  return act(['加入宗门失败', 'Join failed'], async () => {
    if (apiClient.loggedIn) {
      const { sect } = await apiClient.joinSect(wished.sectId);
      return [`已成功加入【${sect.nameZh}】！`, `Joined ${sect.nameEn}!`];
    }
    const { mySect, totalCheckIns } = useWorldSects.getState();
    // Joining the same sect again must not count the player twice. A full sect keeps its member
    // count.
    if (mySect?.sectId !== wished.sectId) {
      const joined = { ...wished, memberCount: Math.min(MAX_SECT_MEMBERS, wished.memberCount + 1) };
      // At this point update changes just the entry in the directory, since the player's sect has
      // another id or is null; the next line makes the joined record his own.
      update(joined);
      useWorldSects.setState({ mySect: joined });
    }
    // Joining counts as at least one day: 0 becomes 1, while 5 stays 5.
    useWorldSects.setState({ totalCheckIns: Math.max(1, totalCheckIns) });
    return [`演示：已成功加入战队【${wished.nameZh}】！`, `Demo: Joined ${wished.nameEn}!`];
  });
}

export function checkInWorldSect(): Promise<void> {
  return act(['今日已签到或尚未加入宗门', 'Check-in failed'], async () => {
    if (apiClient.loggedIn) {
      const { reward, balances } = await apiClient.sectCheckIn();
      setBalances(balances);
      return [
        `宗门签到成功：灵石 +${reward.spiritStone}，宗门活跃 +${reward.sectActivity}`,
        `Sect check-in: +${reward.spiritStone} Stones`,
      ];
    }
    // Checking in without a sect makes the first listed one the player's own. With an empty list
    // it stays null, but the day still counts.
    useWorldSects.setState(({ mySect, sectDirectory, totalCheckIns }) => ({
      mySect: mySect ?? sectDirectory[0] ?? null,
      checkedInToday: true,
      totalCheckIns: totalCheckIns + 1,
    }));
    return ['演示：宗门签到成功：灵石 +200，贡献 +50', 'Demo: Sect check-in: +200 Stones'];
  });
}

export function donateToWorldSect(): Promise<void> {
  const thanks: TextPair = ['已向宗门捐献 100 灵石，灵气贡献 +100！', 'Donated 100 Spirit Stones to sect!'];
  return act(['捐献失败（请先加入宗门）', 'Donate failed'], async () => {
    if (apiClient.loggedIn) {
      const { sect, leveledUp, balances } = await apiClient.donateSect(DONATION);
      setBalances(balances);
      return leveledUp
        ? [
            `捐献 100 灵石成功！【${sect.nameZh}】晋升至 Lv.${sect.level}！`,
            `Donated 100 Stones! ${sect.nameEn} leveled up!`,
          ]
        : thanks;
    }
    // Unlike a check-in, a gift to the first listed sect does not make it the player's own,
    // because update replaces mySect only where the ids match.
    const { mySect, sectDirectory } = useWorldSects.getState();
    const sect = mySect ?? sectDirectory[0];
    if (!sect) return ['请先加入或创建一支战队后再进行捐献！', 'Join a clan before donating!'];
    const growth = growSect(sect, DONATION);
    // The store gets a new object, so sect still holds the old level for the comparison that
    // follows.
    update({ ...sect, ...growth });
    const [zh, en] =
      growth.level > sect.level
        ? [
            `捐献 100 灵石成功！【${sect.nameZh}】已晋升新等级！`,
            `Donated 100 Stones! ${sect.nameEn} leveled up!`,
          ]
        : thanks;
    return [`演示：${zh}`, `Demo: ${en}`];
  });
}

/**
 * Only the membership is cleared, and no request is sent. Member count and check-ins stay as they
 * were.
 */
export function leaveSectLocally({ nameZh, nameEn }: WorldSectRecord): void {
  useWorldSects.setState({ mySect: null });
  showToast(say(`已退出战队【${nameZh}】，可随时加入或创建新战队。`, `Left ${nameEn}.`));
}

function update(changed: WorldSectRecord): void {
  useWorldSects.setState(({ mySect, sectDirectory }) => ({
    mySect: mySect?.sectId === changed.sectId ? changed : mySect,
    sectDirectory: sectDirectory.map((sect) => (sect.sectId === changed.sectId ? changed : sect)),
  }));
}

/** Only one runs at a time. */
function act(failure: TextPair, run: () => Promise<TextPair>): Promise<void> {
  // Both stores are read again because the server's change also shows in the tabs. Without an
  // account there is nothing to fetch, and a reload would be pointless after a local change.
  const reload = async () => apiClient.loggedIn && Promise.all([loadWorldSects(), reloadSectData()]);
  // The three actions share this marker, so a donation also holds off a check-in, not just a
  // second donation.
  return perform({ marker: 'world_sect', failure, run, reload });
}
