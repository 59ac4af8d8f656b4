/*
 * Carries out what players and officers do in a sect. Each action hands a request to change, which
 * adds the region, a marker, a failure text and a reload of the sect data, and leaves the running
 * to perform. The request returns the success message as a Chinese and English pair, and throws to
 * refuse. Requests that answer with new balances go through pay, so they take turns and an older
 * answer doesn't replace a newer balance. Callbacks from forms run only after the server has
 * answered without an error.
 */
import { setBalances } from '#app/account/account-model';
import { apiClient } from '#app/account/api-client';
import { getSelectedRegionId } from '#app/account/region-choice';
import { perform } from '#app/shell/server-actions';
import { takeTurns } from '#client/platform/patience';
import type { SectCharter, SectMember, SectSettings, SectSummary } from '#shared/account-api/sects';
import { SECT_TEXT_LIMITS, type SectMemberAction } from '#shared/social/sect-rules';
import type { TextPair } from '#shared/text/text-pair';
import { say } from '#ui/language/i18n';
import { SECT_PRESETS } from './preset-texts';
import { reloadSectData, showSectTab, useSects } from './sect-model';

/** The latest answer tells what is left in the wallet. On a dead line, the next payment doesn't wait for it. */
const pay = takeTurns(3000);

export function applyToJoinSect(
  { sectId, nameZh }: SectSummary,
  message: string,
  onSent?: () => void,
): Promise<void> {
  // The sect's id is part of the marker, so that one application being sent doesn't mark the
  // others as running.
  return change(`join:${sectId}`, ['加入宗门失败', 'Failed to join sect'], async (regionId) => {
    requireSignIn(say('请先登录天命账号后加入宗门', 'Sign in first to join a sect'));
    // A message of spaces only is left out of the request rather than sent as an empty text.
    const { status } = await apiClient.joinSocialSect(regionId, sectId, message.trim() || undefined);
    // Runs whether the player was admitted or only applied, since the message has been delivered
    // in both cases.
    onSent?.();
    // Without instant admission there is no sect to show yet, so the player stays in the
    // directory.
    if (status !== 'joined')
      return [`已向【${nameZh}】递交拜山帖，请静候宗主审批`, `Application sent to ${nameZh}`];
    showSectTab('my_sect');
    return [`恭喜加入【${nameZh}】！`, `Joined ${nameZh}!`];
  });
}

export function createSect(form: SectCharter, onFounded?: () => void): Promise<void> {
  return change('create', ['创建宗门失败', 'Failed to create sect'], async (regionId) => {
    // Checked before pay, so that a form that is refused neither takes a turn in the queue nor
    // reaches the server.
    const charter = checkCharter(form);
    const { sect, balances } = await pay(() => apiClient.createSocialSect(regionId, charter));
    setBalances(balances);
    onFounded?.();
    showSectTab('my_sect');
    return [`开宗立派大吉！已创立【${sect.nameZh}】`, `Sect ${sect.nameZh} founded!`];
  });
}

export function startFormingSect(form: SectCharter, onStarted?: () => void): Promise<void> {
  return change('start_forming', ['创建宗门失败', 'Failed to create sect'], async (regionId) => {
    // The same check as for a sect that is paid for, but outside pay, since no balance comes back.
    await apiClient.startSectForming(regionId, checkCharter(form));
    onStarted?.();
    showSectTab('forming');
    return ['已发起筹备，快邀道友响应吧！', 'Now forming: call others to support it!'];
  });
}

/**
 * One call both gives and withdraws support; the answer tells which of the two happened.
 */
export function toggleFormingSupport(formingId: string): Promise<void> {
  return change(`form:${formingId}`, ['响应失败', 'Action failed'], async (regionId) => {
    requireSignIn(say('请先登录后响应筹备宗门', 'Sign in first to support'));
    const { forming, promotedSect, supported } = await apiClient.supportSectForming(regionId, formingId);
    // The list from the answer is shown at once, without waiting for the reload.
    useSects.setState({ forming });
    // promotedSect is set when this support completed the group. Then the sect exists, and the
    // player is taken to it.
    if (!promotedSect)
      return supported
        ? ['已响应共建筹备宗门！', 'Supported forming sect!']
        : ['已取消响应', 'Support withdrawn'];
    showSectTab('my_sect');
    return [
      `众志成城！【${promotedSect.nameZh}】筹备圆满，正式晋升为仙门宗派！`,
      `${promotedSect.nameZh} officially founded!`,
    ];
  });
}

export function leaveSect(): Promise<void> {
  return change('leave', ['退出宗门失败', 'Failed to leave sect'], async (regionId) => {
    await apiClient.leaveSocialSect(regionId);
    showSectTab('directory');
    return ['已正式退出当前宗门', 'Left sect'];
  });
}

export function checkInToSect(): Promise<void> {
  return change('checkin', ['签到失败', 'Check-in failed'], async (regionId) => {
    const { reward, balances } = await pay(() => apiClient.socialSectCheckIn(regionId));
    setBalances(balances);
    return [
      `宗门签到成功！获 ${reward.spiritStone} 灵石 + ${reward.sectActivity} 宗门活跃贡献`,
      `Check-in! +${reward.spiritStone} stones`,
    ];
  });
}

export function donateToSect(amount: number): Promise<void> {
  // The amount is in the marker, so each donation button shows its own progress. Two donations of
  // different amounts can both be started, but pay still sends them in turn.
  return change(`donate:${amount}`, ['捐献失败', 'Donation failed'], async (regionId) => {
    const { leveledUp, sect, balances } = await pay(() => apiClient.socialSectDonate(regionId, amount));
    setBalances(balances);
    return leveledUp
      ? [
          `捐献 ${amount} 灵石成功！宗门灵脉突破至 Lv.${sect.level}！`,
          `Donated ${amount}! Sect leveled up to Lv.${sect.level}!`,
        ]
      : [`已向宗门灵脉捐献 ${amount} 灵石`, `Donated ${amount} spirit stones`];
  });
}

export function claimSectWeeklyQuest(questId: string): Promise<void> {
  return change(`quest:${questId}`, ['领取失败', 'Claim failed'], async (regionId) => {
    setBalances((await pay(() => apiClient.claimSectQuest(regionId, questId))).balances);
    return ['宗门周常奖励已入账！', 'Weekly sect quest claimed!'];
  });
}

export function reviewSectApplication(applicationId: string, approve: boolean): Promise<void> {
  return change(`review:${applicationId}`, ['审批失败', 'Review failed'], async (regionId) => {
    await apiClient.reviewSectApp(regionId, applicationId, approve);
    return approve
      ? ['已批准该道友加入宗门', 'Application approved']
      : ['已婉拒该入宗申请', 'Application rejected'];
  });
}

export function applySectMemberAction(
  { roleId, name, role }: SectMember,
  action: SectMemberAction,
): Promise<void> {
  return change(`manage:${roleId}:${action}`, ['管理操作失败', 'Action failed'], async (regionId) => {
    // The role sent is the one from the member list on screen, not one read anew.
    await apiClient.manageSectMember(regionId, roleId, action, role);
    // All four texts are built and one is picked. The Record type makes the compiler ask for a
    // text when a new action is added.
    const news: Record<SectMemberAction, TextPair> = {
      promote: [`已晋升 ${name}`, `Promoted ${name}`],
      demote: [`已调整 ${name} 职务`, `Demoted ${name}`],
      kick: [`已将 ${name} 请离宗门`, `Removed ${name}`],
      transfer_leader: [`已将宗主之位禅让给 ${name}`, `Transferred leadership to ${name}`],
    };
    return news[action];
  });
}

export function saveSectSettings(form: SectSettings): Promise<void> {
  return change('settings', ['保存设置失败', 'Failed to update settings'], async (regionId) => {
    await apiClient.updateSectSettings(regionId, trimTexts(form));
    return ['宗门公告与招新设置已更新', 'Sect settings updated'];
  });
}

/**
 * Works on a full form and on a few edited fields alike, as it keeps just the keys it is given: {
 * mottoZh: ' Hi ', minLevel: 3 } becomes { mottoZh: 'Hi', minLevel: 3 }. The settings form uses it
 * too, so that its edits compare equal to what is saved.
 */
export function trimTexts<Form extends Partial<SectSettings>>(form: Form): Form {
  const trimmed = Object.entries(form).map(([name, value]) => [
    name,
    typeof value === 'string' ? value.trim() : value,
  ]);
  return Object.fromEntries(trimmed);
}

/** Runs beside other changes, so that an officer who works through a list need not wait for each answer. */
function change(
  id: string,
  failure: TextPair,
  request: (regionId: string) => Promise<TextPair>,
): Promise<void> {
  // The region is read when the request starts, so every action uses the one selected at that
  // moment.
  const run = () => request(getSelectedRegionId());
  return perform({ marker: `sect:${id}`, failure, run, reload: reloadSectData });
}

/**
 * Must be called inside a request: there the error rejects the promise that perform handles, while
 * elsewhere it would be thrown at the click handler.
 */
function requireSignIn(refusal: string): void {
  if (!apiClient.loggedIn) throw new Error(refusal);
}

/**
 * Returns a trimmed copy and leaves the form as typed. The length is measured after trimming, so
 * spaces don't help a short name. An empty realm becomes the Chinese preset, which sectText shows
 * in each reader's language.
 */
function checkCharter(form: SectCharter): SectCharter {
  requireSignIn(say('请先登录天命账号后创建宗门', 'Sign in first to create a sect'));
  const nameZh = form.nameZh.trim();
  if (nameZh.length < SECT_TEXT_LIMITS.minName)
    throw new Error(say('宗门名号至少需要 2 个字符', 'Sect name must be at least 2 characters'));
  return {
    ...form,
    nameZh,
    mottoZh: form.mottoZh.trim(),
    regionTag: form.regionTag.trim() || SECT_PRESETS.regionTag[0],
  };
}
